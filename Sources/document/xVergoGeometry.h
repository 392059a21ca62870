// Where text stands in a document, and what lies at a point.
//
// Pages lie one below the other, in points, with 4 points before each and after the last; in normal view the lines of
// the body follow one another, 3 points between pages. Views show this enlarged by the zoom.
#pragma once

#include "document/xVergoDocument.h"

constexpr int32_t kPageGap = 4, kStripGap = 3; // in page view, in normal view

// The line of a place in the current text. A header or footer stands on the page given, or on that on which it is
// edited.
struct xVergoLineSpot {
    xVergoLines::Place line;
    int32_t page = 0, column = 0;
    int32_t lineInColumn = 0;
    double left = 0; // of the text area
    int32_t top = 0; // of the line
};
xVergoLineSpot LocateLine(const xVergoDocument& inDocument, int32_t inPosition, int32_t inPage = -1);
xVergoLineSpot LocateBodyLine(const xVergoDocument& inDocument,
                              const xVergoLines::Place& inLine); // any text may be current
xVergoLineSpot LocateOnPage(const xVergoDocument& inDocument, int32_t inPosition,
                            int32_t inPage = -1); // from the paper's corner, whatever views show
xVergoLineLayout Measure(const xVergoDocument& inDocument, const xVergoLineSpot& inSpot);

// The caret stands where the selection begins or ends, on the side that moves. Page and column are counted from 0, the
// other two from 1.
struct xVergoCaretPosition {
    int32_t page = 0, column = 0;
    int32_t line = 1, character = 1; // the line in its column, the character in its line
};
struct xVergoCaretEnd {
    int32_t position, character; // in the text
};
xVergoCaretPosition GetCaretPosition(const xVergoDocument& inDocument);
xVergoCaretEnd GetCaretEnd(const xVergoDocument& inDocument);
bool IsCaretOnSpecialPage(const xVergoDocument& inDocument); // on the first, when that has zones of its own

// What lies at a point of the document. Outside the current text nothing is hit, or the text there becomes the current
// one.
struct xVergoTextHit {
    xVergoLineSpot spot;
    xVergoLineLayout::Hit hit;
};
std::optional<xVergoTextHit> HitTestPoint(xVergoDocument& ioDocument, double inX, double inY, bool inSwitchArea);
xVergoTextHit PositionFromPoint(const xVergoDocument& inDocument, double inX, double inY); // of the current one

xVergoPageNumbers GetPageNumbers(const xVergoDocument& inDocument, int32_t inPage);
int32_t GetPageTop(const xVergoDocument& inDocument, int32_t inPage);
oldpack::VPoint GetDocumentSize(const xVergoDocument& inDocument);
int32_t GetAreaTextWidth(const xVergoDocument& inDocument, xVergoAreaNumber inArea);
int32_t GetMaxIndentation(const xVergoDocument& inDocument); // of all texts
bool FitsInCurrentArea(const xVergoDocument& inDocument, int32_t inHeight);

// The text where a picture lies on a page.
struct xVergoCoveredText {
    int32_t words = 0;
    bool isHidden = false; // by a picture in front of it; and none of its shades would hide that if it lay behind
};
xVergoCoveredText FindCoveredText(xVergoDocument& ioDocument, const oldpack::VRect& inPicture, int32_t inPage);

// Moving the insertion point.
int32_t GoToPage(xVergoDocument& ioDocument, int32_t inNumber); // as the page shows it
void MoveLineUpDown(xVergoDocument& ioDocument, bool inUp, bool inExtend);
void GetSelectionLineExtent(const xVergoDocument& inDocument, int32_t& outFirst, int32_t& outEnd); // characters
void GetSelectionPosition(const xVergoDocument& inDocument, double& outX, double& outY,
                          double& outHeight); // in its unit
