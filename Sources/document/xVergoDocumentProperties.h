// A document as host programs see it: numbered properties, options and page parameters, and the formatting of the
// selection in the units of the host's language. Setters that refuse a value change nothing.
#pragma once

#include "document/xVergoDocument.h"

#include <optional>

// Colours have red first in the host's language, and last in properties; -1 is none. Both ways.
constexpr int32_t SwapColor(int32_t inColor) {
    return inColor == -1 ? -1 : (inColor & 0xFF) << 16 | (inColor & 0xFF00) | (inColor >> 16 & 0xFF);
}

struct xVergoDocumentProperty {
    enum : int32_t {
        kFirstPageNumber = 0,
        kViewMode, // 0 pages, 1 the text alone
        kRulers,
        kFrames, // around the text of pages
        kHeader,
        kFooter,
        kPictures, // or their outlines
        kHorizontalScrollBar,
        kVerticalScrollBar,
        kStatusBar, // this and the bars below are those of an area on a form
        kMenuToolBar = 10,
        kToolBar1, // standard
        kToolBar2, // formats
        kToolBar3, // style sheets
        kToolBar4, // borders
        kInvisibles,
        kReferences, // or the values of computed objects
        kColumnSeparator,
        kFirstPageSpecial,   // has a header, a footer and margins of its own
        kLeftRightDifferent, // left pages have a header and footer of their own
        kWidowControl = 20,  // no line of a paragraph stands alone on a page
        kUnit,               // of lengths: 0 centimetres, 1 inches, 2 points
        kDefaultTab,
        kLanguage, // as Windows numbers them: 1033 is American English
        kColumnCount,
        kColumnSpacing,
        kBinding,
        kFacingPages, // binding and margins change sides
        kFirstPageRight,
        kLeftMargin,       // at least what the printer leaves blank, as on the right
        kRightMargin = 30, // 50 points must stay for the text of each column
        kTopMargin,        // at least to the end of the header
        kBottomMargin,     // at least to the start of the footer
        kHeaderTop,        // from the paper's top
        kHeaderBodyTop,    // end of the header, from the paper's top
        kFooterBodyBottom, // start of the footer, from the paper's bottom
        kFooterBottom,     // from the paper's bottom
        kPaperWidth,       // lengths, up to the height of what can be printed
        kPaperHeight,
        kPrintableLeft, // from here to the undo size they are only read
        kPrintableTop = 40,
        kPrintableWidth,
        kPrintableHeight,
        kDataSize,        // of the current text, in bytes
        kUndoSize,        // in bytes
        kHorizontalSplit, // can be made by hand
        kVerticalSplit,   // can be made by hand
        kLinkColor1,
        kLinkColor2,       // of links that were followed
        kBackground,       // behind the area
        kFirstHeader = 50, // from here on as on other pages, for a special first page
        kFirstFooter,
        kFirstTopMargin,
        kFirstBottomMargin,
        kFirstHeaderTop,
        kFirstHeaderBodyTop,
        kFirstFooterBodyBottom,
        kFirstFooterBottom,
        kScreenMetrics, // kept for older programs: lines break alike on the screen and on paper
        kTextWidth,     // of the body; setting it changes nothing and leaves 0
        kCount
    };
};

struct xVergoPropertyRange {
    enum Form : uint8_t { kNumber, kLength, kColor };
    Form form = kNumber;
    int32_t min = 0, max = 1; // but for lengths
};
std::optional<xVergoPropertyRange> GetDocumentPropertyRange(int32_t inID); // none for what is only read, or an area's

int32_t GetDocumentProperty(const xVergoDocument& inDocument, int32_t inID, double& outValue);
int32_t SetDocumentProperty(xVergoDocument& ioDocument, int32_t inID, double inValue);

int32_t GetSelectionProperty(const xVergoDocument& inDocument, int32_t inID, int32_t inStored, double& outValue);
// Indents are held against other properties than those of the selection, when there are some.
int32_t ConvertPropertyValue(const xVergoDocument& inDocument, int32_t inID, double inValue, int32_t& outStored,
                             const xVergoProperties* inProperties = nullptr);
int32_t SetSelectionProperty(xVergoDocument& ioDocument, int32_t inID, double inValue);

struct xVergoOption {
    enum : int32_t {
        kAskToSave = 0,           // before changes are lost
        kFirstPagePicture,        // documents that are saved as a picture show their first page; 0: a blank one
        kUndo,                    // 0 forgets everything and records nothing
        kModified,                // since it was saved
        kFixedHeight,             // of the area on paper
        kAskConversion,           // before documents of the older format are converted; for new documents alone
        kLabel,                   // what an area that is too small shows, as a text; only on forms with a record
        kTitle,                   // of the document's window, as a text
        kMinimumWidth,            // of the area, in points
        kMinimumHeight,           // of the area, in points
        kSaveTemplateInHost = 10, // in its folder for all users, where it has one
        kOpenTemplateInHost,      // from there
        kKeepReferenceData,       // of variables in documents of the older format; for new documents alone
        kZoom,                    // in percent; other values than 25 to 500 change nothing
        kStartDrags,              // of selected text
        kAcceptDrops,
        kSpellAsTyped, // checks everything at once, too
        kIdleInterval, // between two idle events, in sixtieths of a second
        kRestoreZoom,  // that the document was saved with
    };
};
int32_t GetOption(const xVergoDocument& inDocument, int32_t inNumber, int16_t& outValue, oldpack::VString& outText);
int32_t SetOption(xVergoDocument& ioDocument, int32_t inNumber, int16_t inValue, const oldpack::VString& inText);

// False for a number that is none of them.
bool GetPageParameter(const xVergoDocument& inDocument, int32_t inNumber, double& outFirst, double& outSecond,
                      oldpack::VString& outText);
bool SetPageParameter(xVergoDocument& ioDocument, int32_t inNumber, double inFirst, double inSecond,
                      const oldpack::VString& inText);
