// Word documents: the codes and tables that the reader and the writer share.
#pragma once

#include "text/xVergoProperties.h"

#include <cstdint>
#include <span>

// ---- The file information block ----

constexpr uint16_t kWord97Ident = 0xA5EC, kWord6Ident = 0xA5DC;

enum xVergoWordFlag : uint16_t { // at its offset 10
    kWordIsComplex = 0x0004,     // saved fast
    kWordHasPictures = 0x0008,
    kWordIsEncrypted = 0x0100,
    kWordUsesTable1 = 0x0200,
    kWordHasWideCharacters = 0x1000,
};

// Parts of the table stream in Word 97's list of places and lengths, which begins at this offset.
constexpr uint32_t kWordPlaces = 0x9A;
enum xVergoWordPlace : uint32_t {
    kWordStyleSheets = 1,
    kWordSections = 6,
    kWordHeaders = 11,
    kWordCharacterPages = 12,
    kWordParagraphPages = 13,
    kWordFonts = 15,
    kWordFields = 16,
    kWordHeaderFields = 17,
    kWordProperties = 31, // of the document
    kWordAssociatedStrings = 32,
    kWordPieces = 33,
    kWordAnchors = 40, // of what is drawn beside the text
    kWordHeaderAnchors = 41,
    kWordDrawings = 50,
    kWordTextBoxes = 56,
    kWordHeaderTextBoxes = 58,
    kWordSavers = 71,
    kWordLists = 73,
    kWordListOverrides = 74,
    kWordBoundaryPages = 86,
};

// ---- Formatting ----

// What changes a property (a "sprm"). The highest three bits give the size of what follows.
enum xVergoWordSprm : uint16_t {
    // Characters.
    kSprmDeleted = 0x0800,
    kSprmData = 0x0806,
    kSprmOle = 0x080A,
    kSprmBold = 0x0835,
    kSprmItalic = 0x0836,
    kSprmStrike = 0x0837,
    kSprmOutline = 0x0838,
    kSprmShadow = 0x0839,
    kSprmSmallCaps = 0x083A,
    kSprmCaps = 0x083B,
    kSprmHidden = 0x083C,
    kSprmEngraved = 0x0854,
    kSprmSpecial = 0x0855,
    kSprmEmbossed = 0x0858,
    kSprmCharset = 0xEA08, // in place of the font's
    kSprmObject = 0x0856,
    kSprmComplexBold = 0x085C, // what scripts such as Arabic and Hebrew have of their own
    kSprmComplexItalic = 0x085D,
    kSprmComplexFont = 0x4A5E,
    kSprmComplexSize = 0x4A61,
    kSprmHighlight = 0x2A0C,
    kSprmStruckTwice = 0x2A53,
    kSprmPlain = 0x2A32,
    kSprmPlainButFont = 0x2A33,
    kSprmUnderline = 0x2A3E,
    kSprmColour = 0x2A42,
    kSprmSizeSteps = 0x2A44,
    kSprmVertical = 0x2A48,
    kSprmLanguage = 0x486D,
    kSprmRaised = 0x4845, // by half points, or lowered
    kSprmCharacterStyle = 0x4A30,
    kSprmSize = 0x4A43,
    kSprmSizePercent = 0x4A4D,
    kSprmFont = 0x4A4F,
    kSprmFarEastFont = 0x4A50,
    kSprmOtherFont = 0x4A51,
    kSprmExactColour = 0x6870,
    kSprmCharacterShading = 0x4866,
    kSprmExactCharacterShading = 0xCA71,
    kSprmPicture = 0x6A03,
    kSprmSymbol = 0x6A09,
    kSprmNewSize = 0xCA49,
    kSprmSizeIncrement = 0xCA4A,

    // Paragraphs.
    kSprmAlignment = 0x2403,
    kSprmLeadingAlignment = 0x2461, // from where lines begin to be read
    kSprmRightToLeft = 0x2441,
    kSprmBreakBefore = 0x2407,
    kSprmBorderLine = 0x2408,
    kSprmBorderPlace = 0x2409,
    kSprmInTable = 0x2416,
    kSprmRowEnd = 0x2417,
    kSprmListLevel = 0x260A,
    kSprmShading = 0x442D,
    kSprmParagraphStyle = 0x4600,
    kSprmList = 0x460B,
    kSprmNest = 0x4610,
    kSprmLineSpacing = 0x6412,
    kSprmTopBorder = 0x6424,
    kSprmLeftBorder = 0x6425,
    kSprmBottomBorder = 0x6426,
    kSprmRightBorder = 0x6427,
    kSprmBetweenBorder = 0x6428,
    kSprmBarBorder = 0x6629,
    kSprmOldTopBorder = 0x461C, // as Word 2 has them
    kSprmOldLeftBorder = 0x461D,
    kSprmOldBottomBorder = 0x461E,
    kSprmOldRightBorder = 0x461F,
    kSprmOldBarBorder = 0x4621,
    kSprmFrameLeft = 0x8418,
    kSprmFrameWidth = 0x841A,
    kSprmFrameAnchor = 0x261B,
    kSprmExactShading = 0xC64D,
    kSprmExactTopBorder = 0xC64E,
    kSprmExactLeftBorder = 0xC64F,
    kSprmExactBottomBorder = 0xC650,
    kSprmExactRightBorder = 0xC651,
    kSprmExactBetweenBorder = 0xC652,
    kSprmOldLongParagraph = 0x6645, // what there is stands in the data stream
    kSprmLongParagraph = 0x6646,
    kSprmLongRow = 0x646B,
    kSprmTableDepth = 0x6649,
    kSprmInnerCell = 0x244B,
    kSprmInnerRowEnd = 0x244C,
    kSprmOldNumberLevel = 0x240D, // of Word 6
    kSprmOldNumbering = 0xC63E,
    kSprmRightIndent = 0x840E, // counted from the sides of the page
    kSprmLeftIndent = 0x840F,
    kSprmEndIndent = 0x845D, // from where lines end and begin
    kSprmStartIndent = 0x845E,
    kSprmFirstIndent = 0x8411,
    kSprmSpaceBefore = 0xA413,
    kSprmSpaceAfter = 0xA414,
    kSprmStyleTabs = 0xC60D, // tab stops as they differ from the style's
    kSprmTabs = 0xC615,
    kSprmNoSpaceBetween = 0x246D, // paragraphs of the same style

    // Sections.
    kSprmSectionBreak = 0x3009,
    kSprmTitlePage = 0x300A,
    kSprmPageNumbering = 0x300E,
    kSprmRestartPages = 0x3011,
    kSprmHeaderKinds = 0x3014,
    kSprmColumnLine = 0x3019,
    kSprmOrientation = 0x301D, // 2 is landscape
    kSprmColumns = 0x500B,
    kSprmFirstPageNumber = 0x501C,
    kSprmColumnSpacing = 0x900C,
    kSprmTopMargin = 0x9023,
    kSprmBottomMargin = 0x9024,
    kSprmHeaderTop = 0xB017,
    kSprmFooterBottom = 0xB018,
    kSprmPageWidth = 0xB01F,
    kSprmPageHeight = 0xB020,
    kSprmLeftMargin = 0xB021,
    kSprmRightMargin = 0xB022,
    kSprmGutter = 0xB025,

    // Rows of tables.
    kSprmMergeCells = 0x5624,
    kSprmDeleteCells = 0x5622,
    kSprmInsertCells = 0x7621,
    kSprmCellWidths = 0x7623,
    kSprmCellShading = 0x7627,
    kSprmOddCellShading = 0x7628,
    kSprmRowAlignment = 0x5400,
    kSprmRowSide = 0x548A, // 0 where rows begin, 1 centred, 2 where they end
    kSprmRowRightToLeft = 0x560B,
    kSprmRowLeft = 0x9601,
    kSprmRowHeight = 0x9407,
    kSprmCellGap = 0x9602,
    kSprmTableBorders = 0xD605,
    kSprmOldTable = 0xD606,
    kSprmTable = 0xD608,
    kSprmCellShadings = 0xD609,
    kSprmExactTableBorders = 0xD613,
    kSprmCellPadding = 0xD634,
    kSprmExactCellShadings = 0xD612,
};

// Properties whose value goes over as it is, but for its unit.
struct xVergoWordProperty {
    enum Form : uint8_t { kSwitch, kNumber, kTwips }; // 8, 8 and 16 bits
    xVergoWordSprm sprm;
    xVergoProperty property;
    Form form;
};
constexpr xVergoWordProperty kWordPropertyTable[] = {
    {kSprmBold, PROP_BOLD, xVergoWordProperty::kSwitch},
    {kSprmItalic, PROP_ITALIC, xVergoWordProperty::kSwitch},
    {kSprmStrike, PROP_STRIKE, xVergoWordProperty::kSwitch},
    {kSprmShadow, PROP_SHADOW, xVergoWordProperty::kSwitch},
    {kSprmVertical, PROP_VERTICAL, xVergoWordProperty::kNumber},
    {kSprmAlignment, PROP_ALIGNMENT, xVergoWordProperty::kNumber},
    {kSprmRightIndent, PROP_RIGHT_INDENT, xVergoWordProperty::kTwips},
    {kSprmLeftIndent, PROP_LEFT_INDENT, xVergoWordProperty::kTwips},
    {kSprmFirstIndent, PROP_FIRST_INDENT, xVergoWordProperty::kTwips},
};

// A line spacing of a tenth of a line, where lines are counted.
constexpr int32_t kWordTenthOfLine = 24;

// Bars are no stops there: ours is a bar with a stop so many twips behind it.
constexpr int32_t kBehindWordBar = 1;
// Rows of our tables are known by a stop that they take away, where none can be: so many twips further for each tab
// that leads from cell to cell.
constexpr int32_t kWordRowMark = -31680;

// ---- Colours ----

// Word's palette, by the numbers of its colours; 0 is automatic.
constexpr uint32_t kWordPalette[] = {0x000000, 0x000000, 0xFF9933, 0xFF9900, 0x19CC00, 0xFF00CC,
                                     0x0000FF, 0x00E6FF, 0xFFFFFF, 0x800000, 0x808000, 0x008000,
                                     0x800080, 0x000080, 0x008080, 0x666666, 0xCCCCCC};

constexpr uint32_t GetWordColour(uint32_t inNumber) {
    return inNumber < std::size(kWordPalette) ? kWordPalette[inNumber] : 0;
}
uint8_t FindWordColour(int32_t inColour); // the number of the same or a like one; 0 when there is none

// ---- Borders ----

struct xVergoWordBorder {
    uint8_t width; // in eighths of a point
    uint8_t type;  // 0: no border
};
constexpr xVergoWordBorder kWordBorders[] = { // by border style
    {6, 1}, {12, 1}, {18, 1}, {6, 1}, {12, 1}, {18, 1}, {6, 3}, {10, 12}, {10, 13}, {10, 11}, {1, 1}, {3, 1}};
int32_t GetWordBorderStyle(xVergoWordBorder inBorder); // -1 when there is none

// ---- Page numbers ----

// How they are written: ours by Word's number, and Word's by ours.
constexpr uint8_t kWordNumberings[] = {0, 4, 3, 2, 1};
