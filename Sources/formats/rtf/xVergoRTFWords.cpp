/*
 * Finds what a control word of RTF means, and which word to write for a meaning. Both directions
 * read one constant table. By name, a word is hashed to a place in a second table, which holds the
 * number of its row; that table is built by the compiler, which tries seeds until no two words
 * meet. By meaning, the rows are searched from the top, so their order decides which of several
 * equal words is written. Nothing here changes while the program runs.
 */
#include "formats/rtf/xVergoRTFWords.h"

#include "document/xVergoTextArea.h"
#include "formats/xVergoForeignRow.h"
#include "text/xVergoBlocks.h"
#include "text/xVergoProperties.h"
#include "text/xVergoTabs.h"

#include <algorithm>
#include <array>

using enum xVergoRTFMeaning;

// A row has name, meaning, code, number, and whether that number is fixed. The number holds where
// the text gives none: "b" alone is 1, while "b0" brings its own 0. A fixed one holds in any case,
// so "qc" is 1 whatever follows it. Names stand without their backslash and must be unique, since
// two equal ones would share a place under each seed and the search for a seed could not end.
// Among rows alike in meaning, code and number, the one to be written has to come first: "par"
// stands before "line", and "super" before "up".
static constexpr auto kWords = std::to_array<xVergoRTFWord>({
    {"par", kParagraphEnd},
    {"line", kParagraphEnd},
    {"row", kRowEnd},
    {"sect", kSectionEnd},
    {"sectd", kSection, kPageBreakObject},
    {"sbkpage", kSection, kPageBreakObject},
    {"sbkeven", kSection, kPageBreakObject},
    {"sbkodd", kSection, kPageBreakObject},
    {"sbkcol", kSection, kColumnBreakObject},
    {"sbknone", kSection},
    {"\r", kParagraphEnd},
    {"\n", kParagraphEnd},
    {"tab", kTab},
    {"cell", kCellEnd},
    {"nestcell", kTab},
    {"nesttableprops", kNestedRowEnd},
    {"bullet", kCharacter, 0x2022},
    {"lquote", kCharacter, 0x2018},
    {"rquote", kCharacter, 0x2019},
    {"ldblquote", kCharacter, 0x201C},
    {"rdblquote", kCharacter, 0x201D},
    {"endash", kCharacter, 0x2013},
    {"emdash", kCharacter, 0x2014},
    {"enspace", kCharacter, 0x2002},
    {"emspace", kCharacter, 0x2003},
    {"qmspace", kCharacter, 0x2005},
    {"zwnj", kCharacter, 0x200C},
    {"zwj", kCharacter, 0x200D},
    {"ltrmark", kCharacter, 0x200E},
    {"rtlmark", kCharacter, 0x200F},
    {"_", kCharacter, 0x2011},
    {"~", kCharacter, kNoBreakSpace},
    {"{", kCharacter, '{'},
    {"}", kCharacter, '}'},
    {"\\", kCharacter, '\\'},
    {"-", kHyphen},
    {"page", kBreak, kPageBreakObject},
    {"column", kBreak, kColumnBreakObject},
    {"pagebb", kBreakBefore, kPageBreakObject, 1},
    {"listtext", kLabel},
    {"chpgn", kPageNumber},
    {"u", kUnicode},
    {"'", kHexadecimal},

    {"b", kCharacterProperty, PROP_BOLD, 1},
    {"i", kCharacterProperty, PROP_ITALIC, 1},
    {"shad", kCharacterProperty, PROP_SHADOW, 1},
    {"strike", kCharacterProperty, PROP_STRIKE, 1},
    {"ul", kCharacterProperty, PROP_UNDERLINE, 1},
    {"ulnone", kCharacterProperty, PROP_UNDERLINE, 0},
    {"ulw", kCharacterProperty, PROP_UNDERLINE, 2},
    {"uldb", kCharacterProperty, PROP_UNDERLINE, 3},
    {"uld", kCharacterProperty, PROP_UNDERLINE, 4},
    {"nosupersub", kCharacterProperty, PROP_VERTICAL, 0},
    {"super", kCharacterProperty, PROP_VERTICAL, 1},
    {"sub", kCharacterProperty, PROP_VERTICAL, 2},
    {"up", kCharacterProperty, PROP_VERTICAL, 1},
    {"dn", kCharacterProperty, PROP_VERTICAL, 2},
    {"caps", kCharacterProperty, PROP_CAPS, 1},
    {"scaps", kCharacterProperty, PROP_CAPS, 2},
    {"v", kHidden, 0, 1},
    {"embo", kRelief, 0, 1},
    {"impr", kRelief, 0, 1},
    {"striked", kStruckTwice, 0, 1},
    {"deleted", kDeleted, 0, 1},
    {"f", kFont, PROP_FONT},
    {"fs", kSize, PROP_SIZE},
    {"cf", kColour, PROP_TEXT_COLOR},
    {"chcbpat", kColour, PROP_BACK_COLOR},
    {"highlight", kHighlight},
    {"cbpat", kParagraphColour, PROP_PARA_BACK_COLOR},
    {"plain", kPlain},
    {"cs", kKnown}, // StarOffice has it in the middle of a group, as optional
    {"ab", kComplexProperty, PROP_BOLD, 1},
    {"ai", kComplexProperty, PROP_ITALIC, 1},
    {"af", kComplexProperty, PROP_FONT},
    {"afs", kComplexProperty, PROP_SIZE},
    {"ltrch", kLettersNamed, kLatinLetters},
    {"loch", kLettersNamed, kLatinLetters},
    {"rtlch", kLettersNamed, kComplexLetters},
    {"fcs", kLettersNamed, kAllLetters}, // what has an a before it belongs to other text

    {"ql", kParagraphProperty, PROP_ALIGNMENT, 0, true},
    {"qc", kParagraphProperty, PROP_ALIGNMENT, 1, true},
    {"qr", kParagraphProperty, PROP_ALIGNMENT, 2, true},
    {"qj", kParagraphProperty, PROP_ALIGNMENT, 3, true},
    {"posxc", kFrameSide, PROP_ALIGNMENT, 1, true},
    {"posxr", kFrameSide, PROP_ALIGNMENT, 2, true},
    {"posxo", kFrameSide, PROP_ALIGNMENT, 2, true},
    {"brdrl", kBorderSide, PROP_BORDER_LEFT, 1, true},
    {"brdrr", kBorderSide, PROP_BORDER_RIGHT, 1, true},
    {"brdrt", kBorderSide, PROP_BORDER_TOP, 1, true},
    {"brdrb", kBorderSide, PROP_BORDER_BOTTOM, 1, true},
    {"li", kIndent, PROP_LEFT_INDENT},
    {"ri", kIndent, PROP_RIGHT_INDENT},
    {"fi", kIndent, PROP_FIRST_INDENT},
    {"lin", kIndent, PROP_LEFT_INDENT}, // where lines begin, whatever their direction
    {"rin", kIndent, PROP_RIGHT_INDENT},
    {"ltrpar", kRightToLeft, 0, 0, true},
    {"rtlpar", kRightToLeft, 0, 1, true},
    {"sl", kLineSpacing, PROP_LINE_SPACING},
    {"pard", kPlainParagraph},
    {"tx", kTabStop},
    {"tb", kTabBar},
    {"vergorow", kOwnRow},
    {"tqc", kTabKind, 0, xVergoTab::kCentred, true},
    {"tqr", kTabKind, 0, xVergoTab::kRight, true},
    {"tqdec", kTabKind, 0, xVergoTab::kDecimal, true},
    {"tldot", kTabLeader, 0, '.', true},
    {"tlhyph", kTabLeader, 0, '-', true},
    {"tlul", kTabLeader, 0, '_', true},

    {"intbl", kInTable},
    {"trowd", kRow, kRowStart},
    {"trleft", kRow, kRowLeft},
    {"trrh", kRow, kRowHeight},
    {"rtlrow", kRow, kRowRightToLeft, 1, true},
    {"ltrrow", kRow, kRowRightToLeft, 0, true},
    {"trql", kRow, kRowAlignment, 0, true},
    {"trqc", kRow, kRowAlignment, 1, true},
    {"trqr", kRow, kRowAlignment, 2, true},
    {"trgaph", kRow, kCellGap},
    {"trbrdrt", kRow, kRowLine, xVergoForeignRow::kTop, true},
    {"trbrdrl", kRow, kRowLine, xVergoForeignRow::kLeft, true},
    {"trbrdrb", kRow, kRowLine, xVergoForeignRow::kBottom, true},
    {"trbrdrr", kRow, kRowLine, xVergoForeignRow::kRight, true},
    {"trbrdrh", kRow, kRowLine, xVergoForeignRow::kInsideHorizontal, true},
    {"trbrdrv", kRow, kRowLine, xVergoForeignRow::kInsideVertical, true},
    {"clbrdrt", kRow, kCellLine, xVergoForeignRow::kTop, true},
    {"clbrdrl", kRow, kCellLine, xVergoForeignRow::kLeft, true},
    {"clbrdrb", kRow, kCellLine, xVergoForeignRow::kBottom, true},
    {"clbrdrr", kRow, kCellLine, xVergoForeignRow::kRight, true},
    {"clmrg", kRow, kCellMerged},
    {"clcbpat", kRow, kCellShade},
    {"cellx", kRow, kCellRight},

    {"brdrnone", kNoBorder},
    {"brdrnil", kNoBorder},
    {"brdrtbl", kNoBorder},
    {"brdrs", kBorderStyle, PROP_BORDER_STYLE, 0, true},
    {"brdrdot", kBorderStyle, PROP_BORDER_STYLE, 3, true},
    {"brdrdb", kBorderStyle, PROP_BORDER_STYLE, 6, true},
    {"brdrtnthsg", kBorderStyle, PROP_BORDER_STYLE, 7, true},
    {"brdrtnthtnsg", kBorderStyle, PROP_BORDER_STYLE, 8, true},
    {"brdrthtnsg", kBorderStyle, PROP_BORDER_STYLE, 9, true},
    {"brdrw", kBorderWidth, PROP_BORDER_STYLE},
    {"brsp", kBorderSpacing, PROP_BORDER_SPACING},
    {"brdrcf", kBorderColour, PROP_BORDER_COLOR},

    {"paperw", kPage, kPaperWidth, 12240},
    {"paperh", kPage, kPaperHeight, 15840},
    {"margl", kPage, kLeftMargin, 1800},
    {"margr", kPage, kRightMargin, 1800},
    {"margt", kPage, kTopMargin, 1440},
    {"margb", kPage, kBottomMargin, 1440},
    {"headery", kPage, kHeaderDistance, 720},
    {"footery", kPage, kFooterDistance, 720},
    {"gutter", kPage, kGutter},
    {"pgwsxn", kSectionPage, kPaperWidth},
    {"pghsxn", kSectionPage, kPaperHeight},
    {"marglsxn", kSectionPage, kLeftMargin},
    {"margrsxn", kSectionPage, kRightMargin},
    {"margtsxn", kSectionPage, kTopMargin},
    {"margbsxn", kSectionPage, kBottomMargin},
    {"guttersxn", kSectionPage, kGutter},
    {"cols", kPage, kColumns, 1},
    {"colsx", kPage, kColumnSpacing, 720},
    {"linebetcol", kPage, kColumnLine, 1},
    {"deftab", kPage, kDefaultTab, 720},
    {"pgnstart", kPage, kFirstPageNumber, 1},
    {"deflang", kPage, kLanguage, 1033},
    {"facingp", kPage, kDifferentPages, 1, true},
    {"margmirror", kPage, kFacingPages, 1, true},
    {"titlepg", kPage, kTitlePage, 1, true},
    {"widowctrl", kPage, kWidowControl, 1},
    {"widctlpar", kPage, kWidowControl, 1, true}, // of a paragraph, here it holds for all
    {"viewkind", kPage, kViewKind, 1},
    {"pgndec", kNumbering, 0, 0, true},
    {"pgnlcltr", kNumbering, 0, 1, true},
    {"pgnucltr", kNumbering, 0, 2, true},
    {"pgnlcrm", kNumbering, 0, 3, true},
    {"pgnucrm", kNumbering, 0, 4, true},
    {"header", kHeaderOrFooter, kDefaultHeader},
    {"headerr", kHeaderOrFooter, kDefaultHeader},
    {"headerl", kHeaderOrFooter, kLeftHeader},
    {"headerf", kHeaderOrFooter, kFirstHeader},
    {"footer", kHeaderOrFooter, kDefaultFooter},
    {"footerr", kHeaderOrFooter, kDefaultFooter},
    {"footerl", kHeaderOrFooter, kLeftFooter},
    {"footerf", kHeaderOrFooter, kFirstFooter},

    {"pict", kPicture},
    {"shppict", kKnown},
    {"macpict", kPictureFormat, 0, kMacPicture, true},
    {"emfblip", kPictureFormat, 0, kEnhancedMetafile, true},
    {"wmetafile", kPictureFormat, 0, kWindowsMetafile, true},
    {"jpegblip", kPictureFormat, 0, kJpegPicture, true},
    {"pngblip", kPictureFormat, 0, kPngPicture, true},
    {"dibitmap", kPictureFormat, 0, kDeviceIndependentBitmap, true},
    {"wbitmap", kPictureFormat, 0, kWindowsBitmap, true},
    {"picwgoal", kPictureSize, kGoalWidth},
    {"pichgoal", kPictureSize, kGoalHeight},
    {"picscalex", kPictureSize, kScaleX},
    {"picscaley", kPictureSize, kScaleY},
    {"shpinst", kShape},
    {"shpleft", kShapePart, kShapeLeft},
    {"shptop", kShapePart, kShapeTop},
    {"shpright", kShapePart, kShapeRight},
    {"shpbottom", kShapePart, kShapeBottom},
    {"shpbxpage", kShapePart, kAcross, kFromPaper, true},
    {"shpbxmargin", kShapePart, kAcross, kFromMargin, true},
    {"shpbxcolumn", kShapePart, kAcross, kFromText, true},
    {"shpbypage", kShapePart, kDown, kFromPaper, true},
    {"shpbymargin", kShapePart, kDown, kFromMargin, true},
    {"shpbypara", kShapePart, kDown, kFromText, true},
    {"shpwr", kShapePart, kWrapping},
    {"shpfblwtxt", kShapePart, kBehindText},
    {"posrelh", kShapePart, kAcross}, // these are names of properties
    {"posrelv", kShapePart, kDown},
    {"fBehindDocument", kShapePart, kBehindText},
    {"shptxt", kShapeText},
    {"shprslt", kShapeResult},

    {"fonttbl", kFontTable},
    {"deff", kUsualFont},
    {"fcharset", kFontCharset},
    {"cpg", kFontCodePage},
    {"colortbl", kColourTable},
    {"red", kRed},
    {"green", kGreen},
    {"blue", kBlue},
    {"field", kField},
    {"fldlock", kFieldLocked},
    {"fldinst", kFieldInstruction},
    {"fldrslt", kFieldResult},
    {"formfield", kFormField, kForm},
    {"ffres", kFormField, kFormChosen},
    {"ffdefres", kFormField, kFormStandard},
    {"ffl", kFormField, kFormEntry},

    {"ansi", kMacCharacters, 0, 0, true},
    {"pc", kMacCharacters, 0, 0, true},
    {"pca", kMacCharacters, 0, 0, true},
    {"mac", kMacCharacters, 0, 1, true},
    {"cchs", kMacCharacters},
    {"ansicpg", kCodePage},
    {"uc", kFallbackLength, 0, 1},
    {"bin", kBinary},
    {"*", kOptional},

    {"author", kSkipped},
    {"blipuid", kSkipped},
    {"buptim", kSkipped},
    {"comment", kSkipped},
    {"creatim", kSkipped},
    {"doccomm", kSkipped},
    {"footnote", kSkipped},
    {"ftncn", kSkipped},
    {"ftnsep", kSkipped},
    {"ftnsepc", kSkipped},
    {"info", kSkipped},
    {"keywords", kSkipped},
    {"nonshppict", kSkipped},
    {"nonesttables", kSkipped},
    {"operator", kSkipped},
    {"printim", kSkipped},
    {"private1", kSkipped},
    {"revtim", kSkipped},
    {"rxe", kSkipped},
    {"sn", kSkipped},
    {"stylesheet", kSkipped},
    {"subject", kSkipped},
    {"sv", kSkipped},
    {"tc", kSkipped},
    {"title", kSkipped},
    {"txe", kSkipped},
    {"xe", kSkipped},
});

// A table in which no two words share a place, found when this is compiled.
constexpr uint32_t kPlaceBits = 14;

// The same name and seed give the same place when the table is filled and when it is asked, so
// both have to go through here. The result lies between 0 and 16383, and needs no check against
// the size of the table.
static constexpr uint32_t GetPlace(std::string_view inName, uint32_t inSeed) {
    uint32_t hash = inSeed;
    // This is the step of the FNV-1a hash, but it starts from the seed instead of the usual
    // constant, so that another seed scatters the names differently. The cast to uint8_t keeps
    // bytes above 127 from being extended with their sign where char is signed.
    for (const char c : inName) hash = (hash ^ uint8_t(c)) * 0x01000193;
    // The upper bits are taken because multiplying carries upwards: the lowest bits of the product
    // depend on nothing but the lowest bits of what went in. With seed 0, "b" (0x62) becomes
    // 0x62009A46, whose upper 14 bits are 6272, and "i" (0x69) comes to 6720.
    return hash >> (32 - kPlaceBits);
}

// Row numbers rather than pointers or names are kept, two bytes for each of the 16384 places,
// which makes 32 KB. That the places are many more than the words is what lets a seed without
// collisions be found soon.
struct Places {
    // The number is that of the row in kWords plus one, so that 0 can mean a place without a word.
    std::array<uint16_t, 1 << kPlaceBits> rows{}; // from 1
    uint32_t seed = 0;

    // Tries the present seed, and gives false at the first two words that meet. The table is then
    // half filled and of no use until a later call succeeds.
    constexpr bool Fill() {
        // What a failed seed has left must go, or its rows would look like collisions under the
        // next one.
        rows.fill(0);
        for (size_t i = 0; i < kWords.size(); i++) {
            uint16_t& row = rows[GetPlace(kWords[i].name, seed)];
            if (row != 0) return false;
            // Being 16 bits wide, this has room for 65535 rows.
            row = uint16_t(i + 1);
        }
        return true;
    }
};

static constexpr Places kPlaces = [] {
    Places places;
    while (!places.Fill()) places.seed++;
    return places;
}();

// One hash and one comparison, however many words there are. The result points into the constant
// table: it stays valid as long as the program runs, and the caller must not free it. Case
// matters, as the names are compared byte by byte.
const xVergoRTFWord* FindRTFWord(std::string_view inName) {
    const uint16_t row = kPlaces.rows[GetPlace(inName, kPlaces.seed)];
    // Row 0 has to be ruled out first, since 0 - 1u would be an index far outside the table. The
    // names must be compared too, because a word that is not known can fall on the place of one
    // that is.
    return row != 0 && kWords[row - 1u].name == inName ? &kWords[row - 1u] : nullptr;
}

// The number must be just that of the row, and not one that the word could be given in the text.
// Bold with 1 gives "b", but with 0 it gives nothing, as no row says so, while underline with 0
// has "ulnone". For kDefaultHeader and 0 this gives "header", not "headerr", which stands below
// it.
std::string_view GetRTFWord(xVergoRTFMeaning inMeaning, int16_t inCode, int32_t inNumber) {
    // This goes through the rows one by one, unlike the way by name.
    const auto word = std::ranges::find_if(kWords, [&](const xVergoRTFWord& row) {
        return row.meaning == inMeaning && row.code == inCode && row.number == inNumber;
    });
    // The caller has to be ready for an empty name. One that is found is a view of a literal and
    // needs no copy.
    return word == kWords.end() ? std::string_view() : word->name;
}
