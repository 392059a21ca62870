/*
 * Walks over the page once and only forwards, stopping at each text or tag. TakeMarkup tells three
 * cases apart by its result and by whether fPosition has moved: a tag, something passed over, or a
 * "<" that is text. Texts and attributes are views into the page, which must outlive the scanner,
 * and what the last item left is replaced as Next goes on. References are resolved only when an
 * attribute is asked for.
 */
#include "formats/html/xVergoHTMLScanner.h"

#include "formats/html/xVergoHTMLReferences.h"

#include <algorithm>

static bool IsHTMLLetter(char16_t c) { return ToHTMLLower(c) >= 'a' && ToHTMLLower(c) <= 'z'; }

bool EqualsHTMLName(std::u16string_view inText, std::string_view inLowerCase) {
    return std::ranges::equal(inText, inLowerCase, {}, ToHTMLLower, [](char c) { return char16_t(uint8_t(c)); });
}

bool xVergoHTMLScanner::Next() {
    while (fPosition < fPage.size()) {
        const size_t start = fPosition;
        if (fPage[start] == '<') {
            if (TakeMarkup()) return true;
            if (fPosition > start) continue;
        }
        // The search begins behind the first character, as that may be a "<" which is no tag. So
        // "a < b" comes as two texts, "a " and "< b".
        fPosition = std::min(fPage.find(u'<', start + 1), fPage.size());
        fKind = kText;
        fText = fPage.substr(start, fPosition - start);
        return true;
    }
    return false;
}

void xVergoHTMLScanner::SkipUntil(std::u16string_view inMark, size_t inFrom) {
    const size_t found = fPage.find(inMark, inFrom);
    fPosition = found == fPage.npos ? fPage.size() : found + inMark.size();
}

void xVergoHTMLScanner::SkipSpaces() {
    while (IsHTMLSpace(Peek())) fPosition++;
}

// ---- Markup ----

// True at a tag. Otherwise it was passed over, or is text and still to be read.
bool xVergoHTMLScanner::TakeMarkup() {
    const char16_t next = Peek(1);
    fKind = next == '/' ? kClosing : kOpening;
    const size_t name = next == '/' ? 2 : 1;
    // A letter must follow directly: "<3" is text, while "</3>" is passed over as a comment.
    if (IsHTMLLetter(Peek(name))) {
        fPosition += name;
        return ReadTag();
    }
    if (next == '!' || next == '?' || next == '/') SkipComment();
    return false;
}

// Declarations, instructions and tags without a name count as comments, too.
void xVergoHTMLScanner::SkipComment() {
    if (fPage.substr(fPosition).starts_with(u"<!--"))
        SkipUntil(u"-->", fPosition + 2);
    else
        SkipUntil(u">", fPosition);
}

bool xVergoHTMLScanner::ReadTag() {
    fTagName.clear();
    fAttributes.clear();
    for (char16_t c; (c = Peek()) != '>' && c != '/' && !IsHTMLSpace(c); fPosition++) {
        // Peek gives 0 at the end of the page, which does not stop the loop by itself. A tag that
        // is cut off there is dropped.
        if (fPosition == fPage.size()) return false;
        fTagName += c < 0x80 ? char(ToHTMLLower(c)) : '?';
    }
    while (fPosition < fPage.size()) {
        const char16_t c = Peek();
        if (c == '>') return ++fPosition, true;
        if (c == '/' || IsHTMLSpace(c))
            fPosition++;
        else
            TakeAttribute();
    }
    return false;
}

void xVergoHTMLScanner::TakeAttribute() {
    // At least one character is taken, even a "=", or ReadTag would never get on.
    const size_t start = fPosition++; // whatever it is
    for (char16_t c; fPosition < fPage.size() && (c = Peek()) != '=' && c != '>' && c != '/' && !IsHTMLSpace(c);)
        fPosition++;
    Attribute attribute{fPage.substr(start, fPosition - start), {}};
    SkipSpaces();
    if (Peek() == '=') {
        fPosition++;
        SkipSpaces();
        attribute.value = TakeValue();
    }
    fAttributes.push_back(attribute);
}

std::u16string_view xVergoHTMLScanner::TakeValue() {
    const char16_t quote = Peek();
    if (quote == '"' || quote == '\'') {
        const size_t start = fPosition + 1, end = fPage.find(quote, start);
        // Without a closing quote the value is read as if unquoted, quote included, so that the
        // rest of the page is not swallowed.
        if (end != fPage.npos) {
            fPosition = end + 1;
            return fPage.substr(start, end - start);
        }
    }
    const size_t start = fPosition;
    while (fPosition < fPage.size() && Peek() != '>' && !IsHTMLSpace(Peek())) fPosition++;
    return fPage.substr(start, fPosition - start);
}

std::optional<std::u16string> xVergoHTMLScanner::GetAttributeValue(std::string_view inName) const {
    for (const Attribute& attribute : fAttributes) {
        if (!EqualsHTMLName(attribute.name, inName)) continue;
        std::u16string value;
        AppendHTMLText(attribute.value, true, value);
        // An attribute without a value gives an empty string, not nothing.
        return value;
    }
    return {};
}

bool xVergoHTMLScanner::SkipElement() {
    // The position never goes back, so a closing tag that was not found once cannot turn up later.
    // This saves a search to the end of the page for each such element.
    if (std::ranges::find(fNeverClosed, fTagName) != fNeverClosed.end()) return false;
    for (size_t at = fPosition; (at = fPage.find(u"</", at)) != fPage.npos; at += 2) {
        const size_t end = at + 2 + fTagName.size();
        if (!EqualsHTMLName(fPage.substr(at + 2, fTagName.size()), fTagName)) continue;
        // A longer name that begins the same way is another element's.
        if (end < fPage.size() && IsHTMLLetter(fPage[end])) continue;
        fText = fPage.substr(fPosition, at - fPosition);
        SkipUntil(u">", end);
        return true;
    }
    fNeverClosed.push_back(fTagName);
    return false;
}

std::optional<int32_t> ToHTMLNumber(std::u16string_view inText) {
    while (!inText.empty() && IsHTMLSpace(inText[0])) inText.remove_prefix(1);
    const bool isNegative = inText.starts_with(u'-');
    inText.remove_prefix(isNegative || inText.starts_with(u'+'));
    constexpr int32_t most = 1'000'000;
    std::optional<int32_t> number;
    for (const char16_t c : inText) {
        if (c < '0' || c > '9') break;
        // The limit applies at each digit, so the product stays far within 32 bits. "50%" gives
        // 50, and a text without digits gives nothing.
        number = std::min(number.value_or(0) * 10 + (c - '0'), most);
    }
    return number && isNegative ? -*number : number;
}
