// How the reader of RTF formats text, and the tables of fonts and colours that this refers to.
#include "Platform/text/FontFaces.h"
#include "Platform/text/Unicode.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/xVergoComplexLetters.h"
#include "formats/xVergoReadableColour.h"
#include "text/xVergoFontTable.h"

#include <algorithm>

using enum xVergoRTFMeaning;

// Colours lie between 0 and 0xFFFFFF, so -1 can't be one of them. Black, which is 0, stays a
// background like others.
constexpr int32_t kNoColour = -1; // for backgrounds

// Parts of a point are cut off: 39 twips, at 20 to a point, give 1. The limits let callers store
// the result in 16 bits.
static int32_t ToPoints(int32_t inTwips) { return std::clamp(inTwips / kTwips, INT16_MIN, INT16_MAX); }

// ---- Characters ----

void xVergoImportRTF::ResetCharacters() {
    // Must be set before SetColours at the end, which does nothing without it.
    fState.hasFormat = true;
    fState.complex.reset();
    fState.complexFont = -1;
    fState.textColour = fState.backColour = fState.highlight = 0;
    fState.isHidden = fState.isRelief = fState.isStruckTwice = fState.isDeleted = false;
    for (const int32_t id :
         {PROP_BOLD, PROP_ITALIC, PROP_SHADOW, PROP_STRIKE, PROP_UNDERLINE, PROP_VERTICAL, PROP_CAPS})
        Properties().SetProperty(id, 0);
    // RTF's own default, 24 half points.
    Properties().SetProperty(PROP_SIZE, 12);
    SelectFont(0);
    // SelectFont has just set the characters of font 0. Text that names no font is read by the
    // usual font's code page instead, unless font 0 has symbols, whose characters stay.
    if (fState.symbolFont < 0) fState.charset = GetCharset(GetUsualCodePage());
    SetColours();
}

void xVergoImportRTF::SetColours() {
    if (!fState.hasFormat) return;
    // A highlight goes before a background; number 0 means that there is none.
    const int32_t own = GetColour(fState.highlight ? fState.highlight : fState.backColour, kNoColour);
    // Text without a background of its own takes the shade of its cell as a property. The shade of
    // the row and the colour of the paragraph, looked at next, just help to choose a text colour
    // that can be read.
    const int32_t back = own == kNoColour && IsInTable() ? fRows.GetCellShade() : own;
    int32_t behind = back;
    if (behind == kNoColour && IsInTable()) behind = fRows.GetShade();
    if (behind == kNoColour) behind = Properties().GetProperty(PROP_PARA_BACK_COLOR);

    constexpr int32_t white = 0xFFFFFF, lightGrey = 0xCCCCCC;
    // The colour of text that names none. Without a background of its own it follows what lies
    // behind; on its own black it is white, on its own other colours black.
    const int32_t usual = own == kNoColour ? GetAutomaticColour(behind) : own == 0 ? white : 0;
    // Hidden text is grey where it is kept in view: in the body, and in areas whose text is shown.
    const bool isGrey = fState.isHidden && (fState.area == kBody || fShowsText[size_t(fState.area)]);
    int32_t colour = isGrey ? lightGrey : GetColour(fState.textColour, usual);
    if (fState.isRelief) colour = GetReliefColour(colour, behind);
    Properties().SetProperty(PROP_TEXT_COLOR, colour);
    Properties().SetProperty(PROP_BACK_COLOR, back);
}

static int32_t GetPointSize(int32_t inHalfPoints) {
    constexpr int32_t usual = 12;
    // 24 and 25 both give 12 points. 0, 1 and negative numbers give the usual size, and 255 is the
    // most.
    return inHalfPoints > 1 ? std::min(inHalfPoints / 2, UINT8_MAX) : usual;
}

void xVergoImportRTF::FormatCharacters(const xVergoRTFWord& inWord, int32_t inNumber) {
    if (!fState.hasFormat) ResetCharacters();
    switch (inWord.meaning) {
    // The number 0 turns the property off. With another number the value comes from the table of
    // words, not from the file.
    case kCharacterProperty: return Properties().SetProperty(inWord.code, inNumber == 0 ? 0 : inWord.number);
    case kFont: return SelectFont(inNumber);
    case kSize: return Properties().SetProperty(PROP_SIZE, GetPointSize(inNumber));
    case kStruckTwice: // which leaves what is struck once, when it ends
        // After a single strike, an end of the double one changes nothing, as isStruckTwice is
        // false. After a double strike it clears PROP_STRIKE.
        if (inNumber || fState.isStruckTwice) Properties().SetProperty(PROP_STRIKE, inNumber != 0);
        fState.isStruckTwice = inNumber != 0;
        return;
    // Has no part in the choice of colours, so it returns; hidden, relief and the colours
    // themselves go on to SetColours.
    case kDeleted: fState.isDeleted = inNumber != 0; return;
    case kHidden: fState.isHidden = inNumber != 0; break;
    case kRelief: fState.isRelief = inNumber != 0; break;
    case kHighlight: fState.highlight = inNumber; break;
    default: (inWord.code == PROP_TEXT_COLOR ? fState.textColour : fState.backColour) = inNumber;
    }
    SetColours();
}

void xVergoImportRTF::FormatComplexLetters(const xVergoRTFWord& inWord, int32_t inNumber) {
    if (fState.letters != kComplexLetters) return;
    if (!fState.hasFormat) ResetCharacters();
    // Complex letters start with the look of the others at this moment, and differ from then on by
    // what is said of them.
    if (!fState.complex) fState.complex = Properties();
    if (inWord.code != PROP_FONT)
        return fState.complex->SetProperty(inWord.code,
                                           inWord.code == PROP_SIZE ? GetPointSize(inNumber) : inNumber != 0);
    const bool isInTable = size_t(inNumber) < fFontTable.size(); // where LibreOffice forgets some
    const bool hasLetters = isInTable && fFontTable[size_t(inNumber)].codePage != kSymbolCodePage;
    // With -1, GetLook leaves the font to CopyComplexLook. That happens for numbers outside the
    // font table and for fonts of symbols, which have no such letters.
    fState.complexFont = hasLetters ? inNumber : -1;
}

xVergoProperties xVergoImportRTF::GetLook() {
    xVergoProperties look = Properties();
    // The look for complex letters is kept for the whole state but applied just where the
    // paragraph runs from right to left.
    if (!fIsComplex || !fState.complex) return look;
    CopyComplexLook(*fState.complex, look);
    // complexFont is a number of the file's table and becomes one of the document here, when it is
    // needed.
    if (fState.complexFont >= 0) look.SetProperty(PROP_FONT, GetFontNumber(fState.complexFont));
    return look;
}

// For what is said of both kinds of letters. A font set this way takes the place of a complex one
// named before.
void xVergoImportRTF::SetLook(int32_t inID, int32_t inValue) {
    Properties().SetProperty(inID, inValue);
    if (fState.complex) fState.complex->SetProperty(inID, inValue);
    if (inID == PROP_FONT) fState.complexFont = -1;
}

// ---- Paragraphs ----

static int32_t GetLineSpacing(int32_t inTwips) { // in tenths of a line
    constexpr int32_t tenth = 24;
    // 240 twips are a single line, 10 tenths; 360 give 15. Negative numbers, for exact heights,
    // count by their size. INT32_MIN has no positive counterpart, so it is raised by one before
    // std::abs.
    return std::clamp(std::abs(std::max(inTwips, -INT32_MAX)) / tenth, kLeastLineSpacing, kMostLineSpacing);
}

void xVergoImportRTF::ResetParagraph() {
    xVergoProperties& properties = Properties();
    for (const int32_t id : {PROP_ALIGNMENT, PROP_LEFT_INDENT, PROP_FIRST_INDENT, PROP_RIGHT_INDENT})
        properties.SetProperty(id, 0);
    properties.SetProperty(PROP_LINE_SPACING, 10);
    properties.SetProperty(PROP_PARA_BACK_COLOR, kNoColour);
    Text().format.tabs.Clear();
    Text().isRightToLeft = fIsComplex = false;
    fState.isInTable = false;
    // A border named after this belongs to the paragraph again, not to the row defined before.
    fRows.EndNamedLine();
    fState.tabKind = xVergoTab::kLeft;
    fState.tabLeader = 0;
}

void xVergoImportRTF::RestoreFormat(const xVergoProperties& inOld) {
    Properties().CopyCharacter(inOld);
    // CopyCharacter leaves out the paragraph's properties, so these follow one by one. Tabs and
    // borders stay as they are now.
    for (const int32_t id : {PROP_ALIGNMENT, PROP_LINE_SPACING, PROP_LEFT_INDENT, PROP_FIRST_INDENT, PROP_RIGHT_INDENT,
                             PROP_PARA_BACK_COLOR})
        Properties().SetProperty(id, inOld.GetProperty(id));
}

// A line that is drawn thinner or thicker is another style.
static int32_t GetBorderStyle(int32_t inStyle, int32_t inWidth) {
    // Numbers of the writer's kStyles. A plain line of 15 twips is style 0, one of 5 is 10, one of
    // 30 is 1, and without a width it is 11. Dotted lines go from 3 to 5 in the same way and are 4
    // without a width. Other styles have one width.
    constexpr int32_t single = 0, dotted = 3;
    if (inStyle == single)
        return inWidth < 1 ? 11 : inWidth <= 5 ? 10 : inWidth <= 10 ? 11 : inWidth <= 20 ? 0 : inWidth <= 40 ? 1 : 2;
    if (inStyle == dotted) return inWidth > 40 ? 5 : inWidth < 1 || inWidth > 20 ? 4 : 3;
    return inStyle;
}

void xVergoImportRTF::FormatBorder(const xVergoRTFWord& inWord, int32_t inNumber) {
    int32_t value = inNumber;
    // Kept as it was said, because the width comes in a later word and chooses among the lines of
    // this style. A second width starts from it again, not from the style that the first one led
    // to.
    if (inWord.meaning == kBorderStyle) fState.borderStyle = int8_t(inNumber);
    if (inWord.meaning == kBorderWidth) value = GetBorderStyle(fState.borderStyle, inNumber);
    if (inWord.meaning == kBorderSpacing) value = std::clamp(inNumber / kTwips, 0, UINT8_MAX);
    if (inWord.meaning == kBorderColour) value = GetColour(inNumber, 0);
    xVergoBorderLine* const line = fRows.GetNamedLine();
    // Without a named line of a row or cell, the word is about the paragraph. Such a line takes a
    // style and a colour; other values, like spacing, are dropped for it.
    if (!line) return Properties().SetProperty(inWord.code, value);
    if (inWord.code == PROP_BORDER_STYLE) line->style = value;
    if (inWord.code == PROP_BORDER_COLOR) line->colour = value;
}

// What stands before a stop is said of that alone.
void xVergoImportRTF::AddTabStop(int32_t inTwips) {
    // A stop exactly kBehindRTFBar behind the bar is its companion, as WriteTabStop writes it, and
    // becomes the bar itself. Stops elsewhere keep their own kind.
    const bool isBar = fState.tabBar >= 0 && inTwips == fState.tabBar + kBehindRTFBar;
    const uint8_t kind = isBar ? uint8_t(xVergoTab::kBar) : fState.tabKind;
    Text().format.tabs.AddTab({int16_t(ToPoints(inTwips)), fState.tabLeader, kind});
    // Kind, leader and bar are used up by this stop, whether it was a bar or not.
    fState.tabBar = -1;
    fState.tabKind = xVergoTab::kLeft;
    fState.tabLeader = 0;
}

void xVergoImportRTF::ApplyProperty(const xVergoRTFWord& inWord, int32_t inNumber) {
    // Within the tables the word for a font begins an entry and other properties are passed over.
    // Otherwise the definitions would format the text of the document.
    if (fState.destination == Destination::kFontTable || fState.destination == Destination::kColourTable) {
        if (inWord.meaning == kFont) ReadTable(inWord, inNumber);
        return;
    }
    switch (inWord.meaning) {
    case kCharacterProperty:
    case kFont:
    case kSize:
        FormatCharacters(inWord, inNumber);
        // FormatCharacters changes just the look of ordinary letters. The value is read back from
        // there because it has been converted: a size is in points by now, and a font has its
        // number in the document.
        if (fState.letters != kLatinLetters) SetLook(inWord.code, Properties().GetProperty(inWord.code));
        return;
    case kComplexProperty: return FormatComplexLetters(inWord, inNumber);
    case kLettersNamed: fState.letters = xVergoRTFLetters(inWord.code); return;
    case kHidden:
    case kRelief:
    case kStruckTwice:
    case kDeleted:
    case kHighlight:
    case kColour: return FormatCharacters(inWord, inNumber);
    case kPlain:
        if (!fState.isLabel || !fIsParagraphFormatted) return ResetCharacters();
        // A label keeps its look once the paragraph is formatted. The first plain in it may call
        // FormatLabel, if the group around isn't part of the label; the flag is used up in either
        // case.
        if (std::exchange(fIsLabelPlain, false) && !fGroups.back().state.isLabel) FormatLabel();
        return;
    case kFrameSide:
    case kParagraphProperty: return Properties().SetProperty(inWord.code, inNumber);
    // Number 0 and unknown ones take the background away.
    case kParagraphColour: return Properties().SetProperty(inWord.code, GetColour(inNumber, kNoColour));
    case kIndent: return Properties().SetProperty(inWord.code, ToPoints(inNumber));
    case kLineSpacing: return Properties().SetProperty(inWord.code, GetLineSpacing(inNumber));
    case kPlainParagraph: // labels have one of their own, and belong to their paragraph
        if (fState.isLabel) break;
        ResetParagraph();
        fIsParagraphFormatted = true;
        break;
    case kRightToLeft: Text().isRightToLeft = fIsComplex = inNumber; break;
    case kInTable:
        fState.isInTable = true;
        // The row is looked for when no cells are known yet, and fSeeksRow is cleared by that, so
        // one search isn't repeated for every paragraph.
        if (!fRows.HasCells() && std::exchange(fSeeksRow, false)) FindRow();
        break;
    case kRow: {
        const auto part = xVergoRTFRowPart(inWord.code);
        // Shades of cells come as numbers of the colour table, which fRows doesn't have, so they
        // are looked up here.
        return fRows.Define(part, part == kCellShade ? GetColour(inNumber, kNoColour) : inNumber);
    }
    case kBorderSide:
        // Words about style and width that follow would otherwise still go to the last line named
        // in a row. The side is remembered so that kNoBorder can switch it off.
        fRows.EndNamedLine();
        fState.borderSide = inWord.code;
        return Properties().SetProperty(inWord.code, inNumber);
    case kNoBorder:
        if (xVergoBorderLine* const line = fRows.GetNamedLine())
            *line = {};
        else if (fState.borderSide)
            Properties().SetProperty(fState.borderSide, 0);
        break;
    case kTabKind: fState.tabKind = uint8_t(inNumber); break;
    case kTabLeader: fState.tabLeader = uint8_t(inNumber); break;
    case kTabStop: return AddTabStop(inNumber);
    case kOwnRow: return Text().format.tabs.MarkAsRow(std::clamp(inNumber, 1, 2));
    // -1 means that no bar waits for its stop. The upper limit keeps the sum in AddTabStop from
    // overflowing.
    case kTabBar: fState.tabBar = std::clamp(inNumber, -1, INT16_MAX); break;
    default: FormatBorder(inWord, inNumber);
    }
}

// ---- The tables ----

const xVergoCharset* xVergoImportRTF::GetCharset(int32_t inCodePage) {
    // Character sets are made at first use and belong to fCharsets. kAnsiCodePage stands for the
    // document's code page as it is now, so whoever changes fCodePage has to fetch the set again,
    // as ReadTable does.
    auto& charset = fCharsets[inCodePage == kAnsiCodePage ? fCodePage : inCodePage];
    if (!charset) charset = std::make_unique<xVergoCharset>(inCodePage == kAnsiCodePage ? fCodePage : inCodePage);
    return charset.get();
}

// Of text whose font isn't named: that of the usual one. Where there is none, a Western one tells nothing of it.
int32_t xVergoImportRTF::GetUsualCodePage() const {
    const auto usual = size_t(fUsualFont);
    const bool isKnown = usual < fFontTable.size() && !fFontTable[usual].name.empty();
    // If the usual font is missing or has no name, the first entry answers for it; a negative
    // number counts as missing. A font of symbols can't tell how text is encoded, so the
    // document's code page is taken.
    const int32_t codePage = fFontTable.empty() ? kAnsiCodePage : fFontTable[isKnown ? usual : 0].codePage;
    return codePage == kSymbolCodePage || (codePage == kWesternCodePage && !isKnown) ? kAnsiCodePage : codePage;
}

void xVergoImportRTF::ReadTable(const xVergoRTFWord& inWord, int32_t inNumber) {
    // Limits how far a number from the file can make the table grow: 2000000000 leads to 65537
    // entries.
    constexpr int32_t lastFont = UINT16_MAX + 1;
    switch (inWord.meaning) {
    case kFontTable: fState.destination = Destination::kFontTable; break;
    case kColourTable:
        fState.destination = Destination::kColourTable;
        fColours.clear();
        break;
    case kFont:
        // A name without its semicolon still belongs to the font before, so it must be stored
        // before fFontIndex moves on.
        EndFontName();
        fFontIndex = size_t(std::clamp(inNumber, 0, lastFont));
        if (fFontTable.size() <= fFontIndex) fFontTable.resize(fFontIndex + 1);
        // A font that is defined again starts empty, and its number in the document is looked up
        // anew.
        fFontTable[fFontIndex] = {};
        fState.charset = GetCharset(kAnsiCodePage);
        break;
    case kFontCharset:
    case kFontCodePage: {
        if (fState.destination != Destination::kFontTable || fFontIndex >= fFontTable.size()) break;
        int32_t& codePage = fFontTable[fFontIndex].codePage;
        codePage = inWord.meaning == kFontCharset ? GetFontCodePage(inNumber) : inNumber;
        fState.charset = GetCharset(codePage == kSymbolCodePage ? kAnsiCodePage : codePage); // of its name
        // Comes after the choice of fState.charset: the name is read by the code page of character
        // set 0, while text in this font follows the Western page that goes with the document's.
        if (inWord.meaning == kFontCharset && inNumber == 0) codePage = GetWesternCodePage(fCodePage);
        break;
    }
    case kUsualFont: fUsualFont = inNumber; break;
    // The three words replace a byte each, in whatever order they come: 51, 153 and 255 give
    // 0xFF9933. Of larger numbers the lowest byte counts.
    case kRed: fColour = (fColour.value_or(0) & 0xFFFF00) | uint8_t(inNumber); break;
    case kGreen: fColour = (fColour.value_or(0) & 0xFF00FF) | uint32_t(uint8_t(inNumber)) << 8; break;
    case kBlue: fColour = (fColour.value_or(0) & 0x00FFFF) | uint32_t(uint8_t(inNumber)) << 16; break;
    case kMacCharacters:
        // A code page that was named before has precedence; one named later replaces this in turn.
        if (inNumber && fCodePage == kAnsiCodePage) fCodePage = kMacCodePage;
        fState.charset = GetCharset(fCodePage);
        break;
    case kCodePage:
        if (inNumber > 0) fCodePage = inNumber;
        fState.charset = GetCharset(fCodePage);
        break;
    default: break;
    }
}

// Each name ends with a semicolon, or with its group.
void xVergoImportRTF::ReadFontNames(std::u16string_view inText) {
    for (const char16_t c : inText) {
        if (c == ';')
            EndFontName();
        else
            fFontName += c;
    }
}

void xVergoImportRTF::EndFontName() {
    // As much as the VStr<63> in GetFontNumber takes.
    constexpr size_t longest = 63;
    const size_t start = fFontName.find_first_not_of(u' ');
    // Emptied before the check, so that text without a font doesn't become the start of the next
    // name.
    const std::u16string name = std::exchange(fFontName, {});
    if (fFontIndex >= fFontTable.size()) return;
    Font& font = fFontTable[fFontIndex];
    // An empty name changes nothing. This is the usual case when the next font begins, as the
    // semicolon has already stored the name of the last.
    if (start != name.npos) font.name = name.substr(start, longest);
    if (platform::SymbolsOf(font.name)) font.codePage = kSymbolCodePage; // whether it is said or not
    const std::string family = platform::ToUTF8(font.name);
    if (font.codePage == kWesternCodePage && platform::WithoutCharacterSet(family) != family)
        font.codePage = kAnsiCodePage; // as its name says
}

int16_t xVergoImportRTF::GetFontNumber(int32_t inIndex) {
    // Fonts that aren't in the table, or that the document gives no number, become font 1.
    if (inIndex < 0 || size_t(inIndex) >= fFontTable.size()) return 1;
    Font& font = fFontTable[size_t(inIndex)];
    // 0 means not looked up yet. Waiting until a font is used spares the document those that the
    // table just lists.
    if (font.number == 0 && !font.name.empty())
        font.number = int16_t(fFonts.GetFontNumber(oldpack::VStr<63>(std::u16string_view(font.name))));
    return font.number > 0 ? font.number : int16_t(1);
}

void xVergoImportRTF::SelectFont(int32_t inIndex) {
    const int16_t number = GetFontNumber(inIndex);
    int32_t codePage = kAnsiCodePage;
    bool hasSymbols = false;
    if (inIndex >= 0 && size_t(inIndex) < fFontTable.size()) {
        const Font& font = fFontTable[size_t(inIndex)];
        codePage = font.codePage;
        hasSymbols = codePage == kSymbolCodePage && platform::SymbolsOf(font.name);
    }
    // Remembers the font of a paragraph's first letters, so that symbols can stand in it.
    if (codePage != kSymbolCodePage && Text().IsAtParagraphStart()) fTextFont = number;
    // Symbols that the platform can translate are shown in the font of the text. symbolFont keeps
    // the number of their own font, by which they are still known as symbols.
    Properties().SetProperty(PROP_FONT, hasSymbols ? fTextFont : number);
    fState.charset = GetCharset(codePage);
    fState.symbolFont = codePage == kSymbolCodePage ? inIndex : -1;
}

void xVergoImportRTF::ReadColours(std::u16string_view inText) {
    // A semicolon ends an entry, with or without a colour before it. The empty first one is stored
    // as 0 to keep the numbers right, and the exchange lets the next begin without a colour.
    for (size_t i = size_t(std::ranges::count(inText, u';')); i > 0; i--)
        fColours.push_back(int32_t(std::exchange(fColour, std::nullopt).value_or(0)));
}

int32_t xVergoImportRTF::GetColour(int32_t inIndex, int32_t inNone) const {
    // Number 0 is the automatic colour, so it gives inNone although the table has an entry for it.
    return inIndex > 0 && size_t(inIndex) < fColours.size() ? fColours[size_t(inIndex)] : inNone;
}
