// Takes a page apart into text and tags, as browsers do: what is no tag is text, what is damaged is passed over, and
// nothing behind it is lost. Comments, declarations and processing instructions are not seen.
//
//     for (xVergoHTMLScanner scanner(page); scanner.Next();)
//         if (scanner.IsText()) text += scanner.GetText();
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

class xVergoHTMLScanner {
public:
    explicit xVergoHTMLScanner(std::u16string_view inPage) : fPage(inPage) {}

    bool Next(); // to the next text or tag; false at the end
    size_t GetPosition() const { return fPosition; }

    bool IsText() const { return fKind == kText; }
    bool IsOpeningTag() const { return fKind == kOpening; }
    std::u16string_view GetText() const { return fText; }   // its references unresolved
    const std::string& GetName() const { return fTagName; } // of the tag, in lower case

    // The first of that name, which is given in lower case; its references are resolved.
    std::optional<std::u16string> GetAttributeValue(std::string_view inName) const;

    // Goes on behind the closing tag of the element whose opening tag is the last item. False, and nothing is
    // skipped, when it has none. The text is what stood between them.
    bool SkipElement();
    void SkipRest() { fPosition = fPage.size(); }

private:
    enum Kind : uint8_t { kText, kOpening, kClosing };
    struct Attribute {
        std::u16string_view name, value;
    };

    bool TakeMarkup(); // at a "<"; false when it is text
    void SkipComment();
    bool ReadTag();
    void TakeAttribute();
    std::u16string_view TakeValue();
    char16_t Peek(size_t inAhead = 0) const {
        return fPosition + inAhead < fPage.size() ? fPage[fPosition + inAhead] : u'\0';
    }
    void SkipSpaces();
    void SkipUntil(std::u16string_view inMark, size_t inFrom); // or to the end

    std::u16string_view fPage;
    size_t fPosition = 0;
    Kind fKind = kText;
    std::u16string_view fText;
    std::string fTagName;
    std::vector<Attribute> fAttributes;
    std::vector<std::string> fNeverClosed; // elements without a closing tag from here on
};

constexpr bool IsHTMLSpace(char16_t c) { return c == ' ' || (c >= '\t' && c <= '\r' && c != '\v'); }
constexpr char16_t ToHTMLLower(char16_t c) { return c >= 'A' && c <= 'Z' ? char16_t(c | 0x20) : c; }
bool EqualsHTMLName(std::u16string_view inText, std::string_view inLowerCase); // without regard to case
std::optional<int32_t> ToHTMLNumber(std::u16string_view inText);               // with which a text begins
