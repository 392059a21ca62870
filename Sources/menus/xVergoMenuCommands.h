// The commands of menus, tool bars and their keys. Each is one row of a table: its number, what it does, what disables
// it, and the property that it changes and whose state it shows. Their names stand in Resources/MenuCommands.txt.
//
// A command that switches something looks at the document, not at the mark that a menu shows: the marks follow the
// document.
#pragma once

#include "document/xVergoFindReplace.h"

// What the commands work on: the document of an area, and what its dialogs for searching remember.
struct xVergoMenuTarget {
    xVergoDocument& document;
    xVergoFindReplace& search;
    int32_t argument = 0; // of what sent the command: where on a ruler the tab stop is that its dialog begins with
};

struct xVergoMenuCommand {
    enum Number : int16_t {
        kUndo = 1,
        kRedo,
        kCut,
        kCopy,
        kPaste,
        kClear,
        kSelectAll,
        kAbout = 10,
        kExpandWindow = 20,
        kCheckDocument = 49,

        kNew = 101,
        kOpen,
        kSave,
        kSaveAs,
        kPreferences,
        kPageSetup,
        kPrintPreview,
        kPrint,
        kPrintMerge,
        kSaveAsTemplate,
        kZoom = 139, // a box
        kLayOutAgain,

        kFind = 208,
        kFindNext,
        kReplace,
        kReplaceNext,
        kReplaceAll,
        kCase = 220,
        kLowerCase,
        kUpperCase,
        kTitleCase,
        kSwapCase,

        kView = 301, // leads those below
        kNormalView,
        kPageView,
        kScreenMetrics,
        kShowCaret = 309,
        kMenuBar,
        kRulers,
        kHeader,
        kFooter,
        kReferences,
        kPictures,
        kInvisibles,
        kFrames,
        kHorizontalScrollBar,
        kVerticalScrollBar,
        kStatusBar,
        kEditBody,
        kEditHeader,
        kEditFooter,
        kToolBars = 330,
        kToolBar1, // the first of four
        kToolBar2,
        kToolBar3,
        kToolBar4,
        kHideToolBar1,
        kHideToolBar2,
        kHideToolBar3,
        kHideToolBar4,

        kInsertDateTime = 401,
        kInsertPageNumber,
        kSoftHyphen = 404,
        kNoBreakSpace,
        kPageBreak,
        kExpression,
        kTable,
        kSpecialCharacter,
        kColumnBreak,
        kCurrentTime,
        kCurrentDate,
        kHyperlink,
        kHTMLExpression,
        kPageNumber,

        kPlain = 501,
        kBold,
        kItalic,
        kShadow,
        kStrikethrough,
        kSuperscript,
        kSubscript,
        kAllCapitals,
        kSmallCapitals,
        kUnderline = 520, // leads those below
        kNoUnderline,
        kSingleUnderline,
        kUnderlined = 530,

        // Colours: what leads them, the first of them, and the dialog for others.
        kTextColour = 601,
        kBlackText,
        kOtherTextColour = 613,
        kBackColour = 615,
        kWhiteBack,
        kOtherBackColour = 627,
        kNoBackColour,
        kStrikeColour = 631,
        kStrikeAsText,
        kBlackStrike,
        kOtherStrikeColour = 644,
        kUnderlineColour,
        kUnderlineAsText,
        kBlackUnderline,
        kOtherUnderlineColour = 658,
        kShadowColour = 661,
        kLightShadow,
        kOtherShadowColour = 665,
        kParagraphColour = 671,
        kWhiteParagraph,
        kOtherParagraphColour = 683,
        kNoParagraphColour,
        kBorderColour,
        kBlackBorder,
        kOtherBorderColour = 697,

        kCopyRuler = 701,
        kPasteRuler,
        kAlignment = 710, // leads those below
        kAlignLeft,
        kAlignJustified = 714,
        kLineSpacing = 720, // leads those below
        kSingleSpacing,
        kOtherSpacing = 724,
        kFontDialog = 751,
        kParagraphDialog,
        kTabDialog,
        kBorderDialog,
        kStyleSheetDialog,
        kColumnDialog,
        kPictureDialog,

        kDocumentInformation = 801,
        kStatistics,
        kRecompute,
        kFreeze,
        kSpelling,
        kGoToPage = 807,

        kStyleSheet = 1000, // boxes
        kSize,
        kFont,
        kPage,
        kLineAndColumn,
        kLeftBorder,
        kTopBorders,
        kRightBorder,
        kBottomBorders,
        kOutsideBorders,
        kAllBorders,
        kNoBorders,
        kBullets,
        kIgnoreWord,
        kAddWord,
        kBorderAbove,
        kBorderBelow,
        kBullet = 1020, // leads those below
        kNoBullet,
        kOtherBullet = 1028,
        kLeftTab = 1031,
        kCentredTab,
        kRightTab,
        kDecimalTab,
        kBarTab,
        kFirstSuggestion = 1040, // for a marked word, made by its menu while that is open
        kLast = 1090
    };

    // Disables what edits and formats, or what belongs to files and views, whatever the document would let be.
    enum Lock : uint8_t { kNoLock = 0, kEditingLock = 1, kAreaLock = 2 };

    enum Kind : uint8_t {
        kRuns,     // a function
        kSwitches, // gives a property of the text a value, or takes it away
        kChooses,  // the command and those behind it give a property of the text one of several values
        kPicks,    // gives a property of the text a colour that the user picks
        kLeads,    // shows which of the choices holds
        kShows,    // switches a property of the document
    };

    Number number;
    Lock lock;
    Kind kind = kRuns;
    int32_t (*run)(const xVergoMenuTarget& inTarget) = nullptr; // answers a code; null where a dialog or box does it

    int32_t property = -1;
    int32_t value = 1;
    bool offWhenMixed = false;            // otherwise what the selection begins with decides
    std::span<const int32_t> values = {}; // of choices
    Number other = {};                    // shown by a leader for values that are none of the choices
    int32_t mixed = 2;                    // shown by a leader for several values

    int32_t GetLast() const { return number + std::max(int32_t(values.size()), 1) - 1; }
};
extern const std::span<const xVergoMenuCommand> kAllMenuCommands;

const xVergoMenuCommand* FindMenuCommand(int32_t inNumber); // null for a number that stands for nothing

// Answers a code; kNotRun for a number that stands for nothing.
int32_t RunMenuCommand(const xVergoMenuTarget& inTarget, int32_t inNumber);
