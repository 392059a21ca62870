// The control words of RTF and what each stands for. The reader finds them by their names, the writer by their meaning.
#pragma once

#include <cstdint>
#include <string_view>

enum class xVergoRTFMeaning : uint8_t {
    // Parts of the text. The code is the character, or the tag of a break.
    kCharacter,
    kTab,
    kParagraphEnd,
    kCellEnd,
    kRowEnd,
    kSectionEnd,
    kSection, // the break that it begins with, or none
    kBreak,
    kBreakBefore, // the paragraph
    kNestedRowEnd,
    kLabel, // of a paragraph in a list
    kHyphen,
    kPageNumber,
    kUnicode, // the last of these
    kHexadecimal,

    // Formatting. The code is the property.
    kCharacterProperty, // the number is its value, and 0 takes it away
    kFont,
    kSize,
    kHidden,
    kRelief, // embossed or engraved
    kStruckTwice,
    kDeleted,
    kColour, // the number stands for a colour of the table
    kHighlight,
    kParagraphColour,
    kPlain,
    kComplexProperty, // what Hebrew, Arabic and the like have of their own
    kLettersNamed,    // to whom the words behind it belong; the code is an xVergoRTFLetters
    kParagraphProperty,
    kFrameSide, // at which a frame as wide as its text stands
    kIndent,
    kLineSpacing,
    kBorderSide,
    kNoBorder, // on the side that was named last
    kBorderStyle,
    kBorderWidth,
    kBorderSpacing,
    kBorderColour,
    kPlainParagraph,
    kRightToLeft, // the number says whether the paragraph is
    kTabKind,     // the number is what a tab stop has
    kTabLeader,
    kTabStop,
    kTabBar, // a line, which for others is no stop
    kOwnRow, // of a table of ours: the number is how many tabs lead from cell to cell. Others pass over it
    kInTable,
    kRow, // the code is an xVergoRTFRowPart, the number of a line its side

    // The document. The code is an xVergoRTFPageNumber, an area, or what a picture's number is.
    kPage,
    kSectionPage, // the same of a section
    kNumbering,   // the number is a style of page numbers
    kHeaderOrFooter,
    kPicture,
    kPictureFormat, // the number is an xVergoRTFPictureFormat
    kPictureSize,
    kShape,
    kShapeText,
    kShapeResult, // the same, for those who can't read it
    kShapePart,   // the code is an xVergoRTFShapePart

    // Tables and fields.
    kFontTable,
    kUsualFont,
    kFontCharset,
    kFontCodePage,
    kColourTable,
    kRed,
    kGreen,
    kBlue,
    kField,
    kFieldLocked,
    kFieldInstruction,
    kFieldResult,
    kFormField, // the code is an xVergoRTFFormPart

    // How to go on reading.
    kCodePage,
    kMacCharacters,
    kFallbackLength,
    kBinary,
    kOptional, // a group that begins with a word that is not known is skipped
    kSkipped,
    kKnown, // and nothing more
};

enum xVergoRTFLetters : int16_t { kAllLetters, kLatinLetters, kComplexLetters };

enum xVergoRTFPageNumber : int16_t {
    kPaperWidth,
    kPaperHeight,
    kLeftMargin,
    kRightMargin,
    kTopMargin,
    kBottomMargin,
    kHeaderDistance,
    kFooterDistance,
    kGutter,
    kColumns,
    kColumnSpacing,
    kColumnLine,
    kDefaultTab,
    kFirstPageNumber,
    kLanguage,
    kFacingPages, // left and right margins are mirrored
    kDifferentPages,
    kTitlePage,
    kWidowControl,
    kViewKind,
    kPageNumberCount,
};

enum xVergoRTFRowPart : int16_t {
    kRowStart,
    kRowLeft,
    kRowHeight,
    kRowAlignment,
    kRowRightToLeft,
    kRowLine,
    kCellGap,
    kCellLine,
    kCellMerged, // with the one before
    kCellShade,
    kCellRight,
};

enum xVergoRTFFormPart : int16_t { kForm, kFormChosen, kFormStandard, kFormEntry };

enum xVergoRTFPictureFormat : int32_t {
    kNoPictureFormat = 0,
    kMacPicture = 1,
    kEnhancedMetafile = 2,
    kWindowsMetafile = 3,
    kJpegPicture = 103,
    kPngPicture = 107,
    kDeviceIndependentBitmap = 109,
    kWindowsBitmap = 110,
};

enum xVergoRTFPictureSize : int16_t { kGoalWidth, kGoalHeight, kScaleX, kScaleY, kPictureSizeCount };

enum xVergoRTFShapePart : int16_t {
    kShapeLeft,
    kShapeTop,
    kShapeRight,
    kShapeBottom,
    kAcross, // from where its places count (xVergoRTFShapeOrigin)
    kDown,
    kBehindText,
    kWrapping, // 3: the text goes on behind or over it
    kShapePartCount
};

enum xVergoRTFShapeOrigin : int16_t { kFromMargin, kFromPaper, kFromText };

struct xVergoRTFWord {
    std::string_view name;
    xVergoRTFMeaning meaning;
    int16_t code = 0;
    int32_t number = 0;   // when none is given
    bool isFixed = false; // or whatever is given
};

const xVergoRTFWord* FindRTFWord(std::string_view inName); // null for a word that is not known

// A stop that is a line in our texts is two for others: the line, and a stop so far behind it, in twips.
constexpr int32_t kBehindRTFBar = 1;

// The first word of a meaning, for a number or with a number of its own. Empty when there is none.
std::string_view GetRTFWord(xVergoRTFMeaning inMeaning, int16_t inCode, int32_t inNumber);
