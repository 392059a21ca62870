// From points to text, and from line to line.
#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"
#include "text/xVergoResults.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

// The page goes in with the line, because a line of a header or footer stands on many pages and is
// measured with the numbers of the one asked for.
xVergoLineLayout Measure(const xVergoDocument& inDocument, const xVergoLineSpot& inSpot) {
    return inDocument.GetLines().Measure(inSpot.line, GetPageNumbers(inDocument, inSpot.page));
}

// The line at a height among some that stand below each other; the nearest one for a point outside. A line wholly
// inside an object's text has no place between characters: the line in which the object ends stands for it.
static int32_t FindLineAt(const xVergoLines& inLines, const xVergoLines::Place& inFirst, int32_t inCount, double inY) {
    // Heights in the list count from the start of the whole text, so the height before the first
    // line is added. A negative inY is taken as 0 and finds the first line; one below the group is
    // brought back to its last line, lest it land in the next column or page.
    xVergoLines::Place line = inLines.FindLineAtHeight(inFirst.before.height + std::max(0, int32_t(inY)));
    if (line.index >= inFirst.index + inCount) line = inLines.GetLine(inFirst.index + inCount - 1);
    while (line->nbUnits < line->nbUnitsAfter && line.index + 1 < inLines.GetNbLines()) inLines.GetList().Next(line);
    // Counted in units, as LocateLine gets it from HitLine.
    return line.before.units;
}

// Outside page view, pages lie below each other with their own heights, so they are added up one
// by one instead of divided. The loop stops at the last page, which also takes points below it. A
// point in the gap behind a page still belongs to that page and finds its last line.
static int32_t HitStrip(const xVergoDocument& inDocument, double inY) {
    const xVergoPages& pages = inDocument.GetPages();
    int32_t page = 0, top = kPageGap;
    for (; page + 1 < pages.GetPageCount() && inY >= top + pages.GetPage(page).height + kStripGap; page++)
        top += pages.GetPage(page).height + kStripGap;
    return FindLineAt(inDocument.GetLines(), pages.FindPageOfPosition(page, 0).first, pages.GetPage(page).nbLines,
                      inY - top);
}

static int32_t HitBody(const xVergoDocument& inDocument, int32_t inPage, double inX, double inY) {
    auto x = int32_t(inX);
    const int32_t column = inDocument.GetParams().GetColumnAt(inPage, x);
    // The answer names its own page and column, and the line count below is asked for those, so
    // that first line and count describe the same column.
    const xVergoPages::Column found = inDocument.GetPages().FindPageOfPosition(inPage, column);
    return FindLineAt(inDocument.GetLines(), found.first,
                      inDocument.GetPages().GetColumnLineCount(found.page, found.column),
                      inY - inDocument.GetParams().GetTopMargin(inPage));
}

// The text to which a place of a page belongs.
static xVergoTextArea& GetAreaAt(xVergoDocument& ioDocument, int32_t inPage, double inY) {
    // inY counts from the top of the page. The footer is measured from the bottom: on paper 800
    // high with 60 for the footer, it begins at 740. Both limits belong to the outer text, and the
    // header is asked first.
    const xVergoDocParams& params = ioDocument.GetParams();
    if (params.HasHeader(inPage) && inY <= params.GetHeaderBodyTop(inPage)) return ioDocument.GetHeaderArea(inPage);
    if (params.HasFooter(inPage) && inY >= params.paperRect.height - params.GetFooterBodyBottom(inPage))
        return ioDocument.GetFooterArea(inPage);
    return ioDocument.GetArea(kBody);
}

// MeasureLine counts from the start of the line, so its left edge is taken off. The page is -1
// where the view has no pages.
static xVergoTextHit HitLine(const xVergoDocument& inDocument, int32_t inPosition, int32_t inPage, double inX) {
    const xVergoLineSpot spot = LocateLine(inDocument, inPosition, inPage);
    return {spot, Measure(inDocument, spot).MeasureLine(inX - spot.left)};
}

static int32_t FindPageAt(const xVergoDocument& inDocument, double inY) {
    const double pageStep = GetPageTop(inDocument, 1) - GetPageTop(inDocument, 0);
    // Limited while still a double, so a point far outside can't overflow the integer. With a step
    // of 820, a height of 1700 behind the first gap gives page 2, or 1 if there are just two
    // pages.
    return int32_t(std::clamp((inY - kPageGap) / pageStep, 0.0, double(inDocument.GetPages().GetPageCount() - 1)));
}

// In the current text, where it stands on a page.
static xVergoTextHit HitOnPage(const xVergoDocument& inDocument, int32_t inPage, double inX, double inY) {
    const double y = inY - GetPageTop(inDocument, inPage);
    if (inDocument.IsBodyCurrent()) return HitLine(inDocument, HitBody(inDocument, inPage, inX, y), inPage, inX);
    // A header or footer is one column of lines, so all of them are searched, from the place where
    // its first one stands on this page.
    const xVergoLines& lines = inDocument.GetLines();
    const int32_t top = LocateOnPage(inDocument, 0, inPage).top;
    return HitLine(inDocument, FindLineAt(lines, lines.GetLine(0), lines.GetNbLines(), y - top), inPage, inX);
}

std::optional<xVergoTextHit> HitTestPoint(xVergoDocument& ioDocument, double inX, double inY, bool inSwitchArea) {
    if (ioDocument.GetParams().viewMode != xVergoDocParams::kPageView)
        return HitLine(ioDocument, HitStrip(ioDocument, inY), -1, inX);
    const int32_t page = FindPageAt(ioDocument, inY);
    const xVergoTextArea& area = GetAreaAt(ioDocument, page, inY - GetPageTop(ioDocument, page));
    // Before the comparison: the clicked text becomes the current one and the point is then found
    // in it. Without switching, a point in another text gives nothing.
    if (inSwitchArea) ioDocument.SetCurrentArea(area.number, page);
    if (&area != &ioDocument.GetCurrentArea()) return std::nullopt;
    return HitOnPage(ioDocument, page, inX, inY);
}

// Unlike HitTestPoint, this stays in the current text and gives its nearest place, wherever the
// point is. A header or footer keeps to the page on which it is current, even if the point lies on
// another.
xVergoTextHit PositionFromPoint(const xVergoDocument& inDocument, double inX, double inY) {
    if (inDocument.GetParams().viewMode != xVergoDocParams::kPageView)
        return HitLine(inDocument, HitStrip(inDocument, inY), -1, inX);
    const int32_t page = inDocument.IsBodyCurrent() ? FindPageAt(inDocument, inY) : inDocument.GetCurrentAreaPage();
    return HitOnPage(inDocument, page, inX, inY);
}

// ---- Moving the insertion point ----

static int32_t GetMovingEnd(const xVergoDocument& inDocument) {
    // The end that moves when a selection is extended, brought to the start of the data there, so
    // that it does not lie inside an object's text.
    const int32_t end = inDocument.GetEngine().GetFreeEnd();
    return inDocument.GetEngine().DescribeCharacters(end, end).dataStart;
}

void GetSelectionLineExtent(const xVergoDocument& inDocument, int32_t& outFirst, int32_t& outEnd) {
    const xVergoLines::Place line = inDocument.GetLines().FindLine(GetMovingEnd(inDocument));
    outFirst = line.before.characters;
    outEnd = outFirst + line->nbChars;
}

int32_t GoToPage(xVergoDocument& ioDocument, int32_t inNumber) {
    // In 64 bits, as the difference of two numbers may not fit into 32. If numbering begins at 5,
    // page 7 has index 2. A wrong number returns before text or selection is touched.
    const int64_t page = int64_t(inNumber) - ioDocument.GetParams().firstPageNumber;
    if (page < 0 || page >= ioDocument.GetPages().GetPageCount()) return kNoSuchPage;
    ioDocument.SelectBodyArea();
    const int32_t first = ioDocument.GetPages().FindPageOfPosition(int32_t(page), 0).first.before.characters;
    ioDocument.GetEngine().Select(first, first);
    return kDone;
}

void MoveLineUpDown(xVergoDocument& ioDocument, bool inUp, bool inExtend) {
    const xVergoLines& lines = ioDocument.GetLines();
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t position = GetMovingEnd(ioDocument);
    const xVergoLineSpot spot = LocateLine(ioDocument, position);
    // The column kept from an earlier move comes first, so the way through short lines loses
    // nothing: from x 200 over a line that ends at 50, the next long line is entered at 200 again.
    const double x = text.GetColumn().value_or(Measure(ioDocument, spot).MeasureToOffset(position).x);

    // On the first line going up, or the last going down, the loop does not run: the insertion
    // point stays on its line and goes to the kept column.
    const int32_t last = inUp ? 0 : lines.GetNbLines() - 1;
    xVergoLines::Place line = spot.line;
    while (line.index != last) {
        line = lines.GetLine(line.index + (inUp ? -1 : 1));
        if (!line->nbUnitsAfter || line->nbChars > 1) break; // there is more than an object's text on it
    }
    xVergoLineLayout::Hit hit = Measure(ioDocument, LocateLine(ioDocument, line.before.units)).MeasureLine(x);
    // The end of one line and the start of the next can be the same character position. If the hit
    // counts as another line, it is moved by one character, back when it lies behind a character,
    // forward otherwise.
    if (lines.FindLine(text.DescribeCharacters(hit.character, hit.character).dataStart).index != line.index)
        hit.character += hit.isBehind ? -1 : 1; // it stays on that line
    const int32_t place = FindPlaceToWrite(text, hit);
    inExtend ? SelectByHand(text, text.GetAnchor(), hit.character) : text.Select(place, place);
    // Set after the selection, with the x that was aimed at and not the one that was reached.
    text.SetColumn(x);
}

// Counted from the page, not from the top of the view, and given in the document's own unit. x is
// cut to whole points before it is converted.
void GetSelectionPosition(const xVergoDocument& inDocument, double& outX, double& outY, double& outHeight) {
    const int32_t position = GetMovingEnd(inDocument);
    const xVergoLineSpot spot = LocateOnPage(inDocument, position);
    const xVergoDocParams& params = inDocument.GetParams();
    outX = params.FromPoints(int32_t(spot.left + Measure(inDocument, spot).MeasureToOffset(position).x));
    outY = params.FromPoints(spot.top);
    outHeight = params.FromPoints(spot.line->height);
}

int32_t GetMaxIndentation(const xVergoDocument& inDocument) {
    const int32_t columns = inDocument.GetParams().columnCount;
    // The body's value is for one column and is multiplied by their number: 200 in two columns
    // counts as 400, and wins over a header with 300. Negative values count as 0.
    int32_t largest = std::max(0, GetMaxIndentation(inDocument.GetText(kBody)) * columns);
    for (const xVergoAreaNumber number : kAreaOrder)
        if (number != kBody) largest = std::max(largest, GetMaxIndentation(inDocument.GetText(number)));
    return largest;
}
