// The fonts and style sheets of a Word document, and what changes of formatting do to text.
#pragma once

#include "formats/word/xVergoWordLists.h"
#include "formats/xVergoForeignRow.h"
#include "text/xVergoFontTable.h"
#include "text/xVergoStyleSheet.h"

#include <functional>
#include <memory>
#include <optional>

struct xVergoWordCharacters {
    xVergoProperties look; // but for the font
    enum FontSlot : size_t { kLatin, kFarEastern, kOther, kComplex, kFontSlots };
    std::array<int32_t, kFontSlots> fonts{}; // places in the document's table
    std::optional<int32_t> codePage = {};    // in place of the first font's, in old documents
    // The look of Hebrew, Arabic and the like, where they have one of their own.
    std::optional<xVergoProperties> complex = {};

    bool isHidden = false, isDeleted = false;
    bool isSpecial = false; // a character that stands for something
    bool isObject = false;  // embedded: what it shows is a picture
    bool isData = false;    // of a program, with nothing to show
    int64_t picture = -1;   // where it begins in the data
    char16_t symbol = 0;    // in place of the character, in a font of its own
    int32_t symbolFont = 0;

    int32_t highlight = -1, shade = -1; // behind the text; the first wins
    void SetBackColour() { look.SetProperty(PROP_BACK_COLOR, highlight != -1 ? highlight : shade); }
    bool isRelief = false; // embossed or engraved
    bool isStruckTwice = false;
    bool hasColour = false; // or what can be read on that behind it
};

struct xVergoWordParagraph {
    xVergoFormat format; // but for characters
    int32_t style = 0;
    int32_t list = 0, listLevel = 0;         // 0: in none
    std::string_view oldNumbering = {};      // of Word 6
    int32_t oldLevel = 0;                    // likewise
    int32_t spaceBefore = 0, spaceAfter = 0; // in twips
    bool hasNoSpaceBetween = false;          // it and others of its style
    bool breaksPage = false, isRightToLeft = false;
    std::optional<uint32_t> alignment = 0; // from where lines begin to be read; nothing: it is known without that
    std::optional<int32_t> startIndent = {}, endIndent = {}; // likewise, in points
    enum Anchor : uint32_t { kColumn, kMargin, kPage } frameAnchor = kColumn;
    int32_t frameLeft = 0, frameWidth = 0; // from there, in points; a width of 0 is that of the text
    int32_t frameSide = 0;                 // 1: centred, 2: at the right

    // In tables. A cell ends with its paragraph when it lies in a cell itself.
    bool isInTable = false, endsInnerCell = false, endsRow = false;
    int32_t depth = 0;
    int32_t GetDepth() const { return isInTable ? std::max(depth, 1) : 0; }

    bool IsHeading() const { return style >= 1 && style <= 9; } // in every document
};

class xVergoWordFormatting {
public:
    xVergoWordFormatting(const xVergoWordFile& inFile, const xVergoWordLists& inLists, xVergoFontTable& ioFonts);
    ~xVergoWordFormatting();

    struct Style {
        std::u16string name;
        bool isParagraph = true;
        xVergoWordCharacters characters; // with all that it builds on
        xVergoWordParagraph paragraph;
        xVergoPropertiesStates given{true}; // what it gives: styles for characters leave the rest
        std::string_view changes = {};      // that such a style makes
        int32_t base = -1;
    };
    static constexpr size_t kPlainCharacters = 10; // a style that changes nothing, which every document has
    size_t CountStyles() const { return fStyles.size(); }
    const Style& GetStyle(size_t inIndex) const;   // that of ordinary paragraphs for one that isn't there
    const Style* FindStyle(size_t inIndex) const { // null when there is none
        return inIndex < fStyles.size() ? fStyles[inIndex].get() : nullptr;
    }
    static int16_t GetStyleSheetID(size_t inIndex) { return int16_t(inIndex + 1); }

    void ApplyChpSprms(xVergoWordSprms inChanges, xVergoWordCharacters& ioCharacters) const;
    void ApplyPapSprms(xVergoWordSprms inChanges, xVergoWordParagraph& ioParagraph) const;

    int32_t FontNumberOfFtc(int32_t inFont) const; // in our document, which has it from then on
    int32_t GetCodePage(int32_t inFont) const;
    bool HasSymbols(int32_t inFont) const; // that are characters in any font, too
    std::u16string_view GetFontName(int32_t inFont) const;
    int32_t FindFont(std::u16string_view inName) const; // -1: there is none

private:
    struct Font {
        std::u16string name;
        int32_t codePage = 0;
        bool hasSymbols = false;
        mutable int32_t number = 0; // 0: not used yet
    };
    struct Source;
    void ReadFonts();
    void ReadStyles();
    void ResolveStyles(const std::function<Source(size_t)>& inGetSource);
    void ResolveBasedOn(const std::function<Source(size_t)>& inGetSource, size_t inIndex, int32_t inDepth);
    xVergoPropertiesStates FindGiven(size_t inIndex) const;
    void ApplyStyle(size_t inIndex, xVergoWordCharacters& ioCharacters) const;

    const xVergoWordFile& fFile;
    const xVergoWordLists& fLists;
    xVergoFontTable& fDocumentFonts;
    std::vector<Font> fFonts;
    std::vector<std::unique_ptr<Style>> fStyles;
    Style fDefault;
};

// What shading looks like, -1 for none: of 16 bits, or of 10 bytes with exact colours.
int32_t GetWordShading(std::string_view inShading);

// A border as either version stores it, or with an exact colour.
xVergoBorderLine ReadWordLine(std::string_view inBorder);
xVergoBorderLine ReadOldWordLine(std::string_view inBorder); // of Word 2
