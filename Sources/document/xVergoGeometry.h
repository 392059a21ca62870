// Where text stands in a document, and what lies at a point.
//
// Pages lie one below the other, in points, with 4 points before each and after the last; in normal view the lines of
// the body follow one another, 3 points between pages. Views show this enlarged by the zoom.
#pragma once

#include "document/xVergoDocument.h"

// The line of a place in the current text.
struct xVergoLineSpot {
    xVergoLines::Place line;
    int32_t page = 0, column = 0;
    int32_t lineInColumn = 0;
    int32_t left = 0, top = 0; // of the text area; of the line
};
xVergoLineSpot LocateLine(const xVergoDocument& inDocument, int32_t inPosition);

// What lies at a point of the document. Outside the current text nothing is hit, or the text there becomes the current
// one.
struct xVergoTextHit {
    xVergoLineSpot spot;
    xVergoLineLayout::Hit hit;
};
std::optional<xVergoTextHit> HitTestPoint(xVergoDocument& ioDocument, double inX, double inY, bool inSwitchArea);

xVergoPageNumbers GetPageNumbers(const xVergoDocument& inDocument, int32_t inPage);
int32_t GetPageTop(const xVergoDocument& inDocument, int32_t inPage);
oldpack::VPoint GetDocumentSize(const xVergoDocument& inDocument);
int32_t GetAreaTextWidth(const xVergoDocument& inDocument, xVergoAreaNumber inArea);
int32_t GetMaxIndentation(const xVergoDocument& inDocument); // of all texts
bool FitsInCurrentArea(const xVergoDocument& inDocument, int32_t inHeight);

// Moving the insertion point.
int32_t GoToPage(xVergoDocument& ioDocument, int32_t inNumber); // as the page shows it
void MoveLineUpDown(xVergoDocument& ioDocument, bool inUp, bool inExtend);
void GetSelectionLineExtent(const xVergoDocument& inDocument, int32_t& outFirst, int32_t& outEnd); // characters
void GetSelectionPosition(const xVergoDocument& inDocument, double& outX, double& outY,
                          double& outHeight); // in its unit
