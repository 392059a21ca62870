// A document as host programs see it: numbered properties, options and page parameters, and the formatting of the
// selection in the units of the host's language. Setters that refuse a value change nothing.
#pragma once

#include "document/xVergoDocument.h"

// Colours have red first in the host's language, and last in properties; -1 is none. Both ways.
constexpr int32_t SwapColor(int32_t inColor) {
    return inColor == -1 ? -1 : (inColor & 0xFF) << 16 | (inColor & 0xFF00) | (inColor >> 16 & 0xFF);
}

struct xVergoDocumentProperty {
    enum : int32_t {
        kFirstPageNumber = 0,
        kViewMode, // xVergoDocParams::ViewMode
        kRulers,
        kFrames, // around the text of pages
        kHeader,
        kFooter,
        kPictures, // or their outlines
        kHorizontalScrollBar,
        kVerticalScrollBar,
        kStatusBar,
        kMenuToolBar = 10,
        kToolBar1,
        kToolBar2,
        kToolBar3,
        kToolBar4,
        kInvisibles,
        kReferences, // or the values of computed objects
        kColumnSeparator,
        kFirstPageSpecial,
        kLeftRightDifferent,
        kWidowControl = 20,
        kUnit, // xVergoDocParams::Unit
        kDefaultTab,
        kLanguage,
        kColumnCount,
        kColumnSpacing,
        kBinding,
        kFacingPages,
        kFirstPageRight,
        kLeftMargin,
        kRightMargin = 30,
        kTopMargin,
        kBottomMargin,
        kHeaderTop,
        kHeaderBodyTop,
        kFooterBodyBottom,
        kFooterBottom,
        kPaperWidth,
        kPaperHeight,
        kPrintableLeft, // from here to kUndoSize they are only read
        kPrintableTop = 40,
        kPrintableWidth,
        kPrintableHeight,
        kDataSize, // of the current text, in bytes
        kUndoSize,
        kHorizontalSplit, // can be made by hand
        kVerticalSplit,
        kLinkColor1,
        kLinkColor2,
        kBackground,
        kFirstHeader = 50, // as kHeader to kFooterBottom, on a special first page
        kFirstFooter,
        kFirstTopMargin,
        kFirstBottomMargin,
        kFirstHeaderTop,
        kFirstHeaderBodyTop,
        kFirstFooterBodyBottom,
        kFirstFooterBottom,
        kScreenMetrics,
        kTextWidth, // of the body; only read
        kCount
    };
};
int32_t GetDocumentProperty(const xVergoDocument& inDocument, int32_t inID, double& outValue);
int32_t SetDocumentProperty(xVergoDocument& ioDocument, int32_t inID, double inValue);

int32_t GetSelectionProperty(const xVergoDocument& inDocument, int32_t inID, int32_t inStored, double& outValue);
// Indents are held against other properties than those of the selection, when there are some.
int32_t ConvertPropertyValue(const xVergoDocument& inDocument, int32_t inID, double inValue, int32_t& outStored,
                             const xVergoProperties* inProperties = nullptr);
int32_t SetSelectionProperty(xVergoDocument& ioDocument, int32_t inID, double inValue);

struct xVergoOption {
    enum : int32_t {
        kAskToSave = 0,
        kBlankPicture, // in place of the first page, where a document is stored with that
        kUndo,
        kModified,
        kFixedHeight, // of the area on paper
        kLabel = 6,   // with a text
        kTitle,       // with a text
        kMinimumWidth,
        kMinimumHeight,
        kSaveTemplateInHost = 10,
        kOpenTemplateInHost,
        kKeepReferenceData, // for new documents alone
        kZoom,              // in percent
        kStartDrags,
        kAcceptDrops,
        kSpellAsTyped,
        kIdleInterval,
        kRestoreZoom,
    };
};
int32_t GetOption(const xVergoDocument& inDocument, int32_t inNumber, int16_t& outValue, oldpack::VString& outText);
int32_t SetOption(xVergoDocument& ioDocument, int32_t inNumber, int16_t inValue, const oldpack::VString& inText);

// False for a number that is none of them.
bool GetPageParameter(const xVergoDocument& inDocument, int32_t inNumber, double& outFirst, double& outSecond,
                      oldpack::VString& outText);
bool SetPageParameter(xVergoDocument& ioDocument, int32_t inNumber, double inFirst, double inSecond,
                      const oldpack::VString& inText);
