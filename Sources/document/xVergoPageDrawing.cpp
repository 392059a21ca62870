/*
 * Draws a document's pages with one painter, as the part of a view that needs it or as a printed
 * sheet. DrawPage and PrintPage each build a short-lived PageDrawing, and its view pointer, null
 * on paper, settles zoom, left edge, update range, frames and selection. Page view goes from page
 * to page, drawing the paper's content and then the desk below it; normal view strings the body's
 * lines together without paper. Both end in DrawLines, which finds the lines that the update
 * touches. Heights travel in points and become pixels where something is painted.
 */
#include "document/xVergoPageDrawing.h"

#include "Platform/drawing/Theme.h"
#include "document/xVergoGeometry.h"
#include "graphics/VPainter.h"
#include "layout/xVergoLinePainter.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;
using platform::ThemeColor;

namespace {

constexpr int32_t kFrameColor = 2; // of the look
// DrawDesk and DrawGap spell these two pixels out as right + 1, right + 2 and top + 2, so another
// width has to be entered there too.
constexpr int32_t kShadow = 2;     // of paper, to the right and below

// What pages consist of, in a view and on paper.
class PageDrawing {
public:
    PageDrawing(xVergoDocument& ioDocument, VPainter& ioPainter, const xVergoViewDrawing* inView);

    void DrawInPageView();
    void DrawInNormalView();
    void DrawPaper(int32_t inPage, int32_t inTop); // its top in points

private:
    // Cuts off towards zero, so scaled parts needn't add up to the scaled whole: at zoom 1.5, 1
    // point gives 1 pixel but 2 points give 3. Edges that must meet are therefore converted from
    // the same position in points.
    int32_t Pixels(double inPoints) const { return int32_t(inPoints * fZoom); }
    int32_t X(double inPoints) const { return fLeft + Pixels(inPoints); }
    bool IsOnPaper() const { return !fView; }
    // False on paper and for a drag's selection image, so desk, frames and overflow marks stay out
    // of both.
    bool ShowsFrames() const { return fView && !fView->selectionImage; }

    void DrawLines(xVergoTextArea& ioArea, const xVergoLines::Place& inFirst, int32_t inCount, int32_t inPage,
                   double inX, int32_t inTop);
    void DrawZone(xVergoTextArea& ioArea, int32_t inPage, int32_t inTop, int32_t inBottom);
    void DrawOverflowMark(int32_t inX, int32_t inY);
    void DrawBody(int32_t inPage, int32_t inTop);
    void DrawSeparators(int32_t inPage, int32_t inTop);
    void DrawZoneFrames(int32_t inPage, int32_t inTop);
    void DrawDesk();
    void DrawTopEdge(int32_t inY);
    void DrawGap(int32_t inPage);
    void FillDesk(int32_t inLeft, int32_t inTop, int32_t inRight, int32_t inBottom);
    // The top arrives in points and is handed on in pixels, while the pictures scale their own
    // places with fZoom. A selection image leaves them out.
    void DrawPictures(int32_t inPage, int32_t inTop, bool inBehind) {
        if (fView && fView->selectionImage) return;
        fDocument.GetPicturesInPage().Draw(fPainter, {inPage, fLeft, Pixels(inTop), fZoom}, inBehind, fPictureSelected);
    }

    xVergoDocument& fDocument;
    VPainter& fPainter;
    const xVergoViewDrawing* fView; // null: on paper
    // Must stay declared before fZoom, whose initial value reads the zoom from it: members are
    // initialised in the order of declaration.
    const xVergoDocParams& fParams;
    const double fZoom;
    const int32_t fLeft;                               // of the pages
    // The initial values suit paper, where nothing is skipped for lying outside an update.
    int32_t fUpdateTop = 0, fUpdateBottom = INT32_MAX; // in points, with the lines that reach into it
    // Captures this, so a copy of the object would still call back into the first one. Empty on
    // paper and for views that ask for no handles.
    std::function<void(const VRect&)> fPictureSelected;
    bool fHandlesDrawn = false;
};

PageDrawing::PageDrawing(xVergoDocument& ioDocument, VPainter& ioPainter, const xVergoViewDrawing* inView)
    : fDocument(ioDocument), fPainter(ioPainter), fView(inView), fParams(ioDocument.GetParams()),
      fZoom(inView ? fParams.zoom : 1), fLeft(inView ? inView->pageLeft : 0) {
    if (!inView) return;
    // Rounded outwards, so that a partly touched point counts. At zoom 1.5 an update from 100 to
    // 200 pixels becomes 66 to 134 points, and the letters' reach is then added on both sides.
    fUpdateTop = int32_t(std::floor(inView->update.top / fZoom)) - ioDocument.GetLetterReach();
    fUpdateBottom = int32_t(std::ceil(inView->update.GetBottom() / fZoom)) + ioDocument.GetLetterReach();
    if (!inView->picture) return;
    fPictureSelected = [this](const VRect& picture) { // one that stands on several pages has handles on one
        // A picture outside the painter's visible part doesn't use up the one set of handles, so a
        // later page where it can be seen still gets them.
        if (fHandlesDrawn || !fPainter.IsRectObjectVisible(picture)) return;
        xVergoPictureFrame& frame = fView->picture->emplace(DrawPictureHandles(fPainter, picture));
        frame.area = fDocument.GetCurrentAreaNumber();
        fHandlesDrawn = true;
    };
}

// ---- Text ----

void PageDrawing::DrawLines(xVergoTextArea& ioArea, const xVergoLines::Place& inFirst, int32_t inCount, int32_t inPage,
                            double inX, int32_t inTop) {
    // Draws a run of lines whose first one has its top at inTop, which is how columns, zones and
    // the strip share this code.
    xVergoLineStyle style;
    style.zoom = fZoom;
    style.printing = IsOnPaper();
    // Selection, focus and picture handles belong to the current area. A selection image needs
    // nothing from other areas, so they end here.
    if (fView && &ioArea == &fDocument.GetCurrentArea()) {
        ioArea.engine.GetSelection(style.selectionStart, style.selectionEnd);
        // While a selection is being tracked, it is shown in place of the engine's own.
        if (const auto& tracked = fDocument.GetPresentation().trackedSelection) {
            style.selectionStart = tracked->start;
            style.selectionEnd = tracked->end;
        }
        style.selectionImage = fView->selectionImage;
        style.hasFocus = fView->hasFocus;
        // With a picture on the page selected, one in the text must not claim the handles.
        if (!fDocument.GetPicturesInPage().HasSelection()) style.pictureSelected = fPictureSelected;
    } else if (fView && fView->selectionImage)
        return;
    const auto& drop = fDocument.GetPresentation().drop;
    if (fView && drop && drop->area == ioArea.number) style.dropPosition = drop->position;

    const xVergoLayoutSettings settings{fParams, fDocument.GetFonts(), ioArea.number == kBody};
    xVergoLinePainter painter(fPainter, settings, style);
    const xVergoPageNumbers pages = GetPageNumbers(fDocument, inPage);
    // Lines know their height from the start of the whole text, so this is where that start would
    // lie. If the first line has 1200 before it and belongs at 90, above is -1110, and a line with
    // 1212 before it lands at 102.
    const int32_t above = inTop - inFirst.before.height, end = inFirst.index + inCount; // above the text's first line
    xVergoLines::Place line = inFirst;
    // Skips straight to the update instead of walking there. With above at -1110 and an update
    // from 500, the line at height 1610 is looked up; if that lies behind the run, the index test
    // ends the loop at once.
    if (inTop < fUpdateTop) line = ioArea.lines.FindLineAtHeight(fUpdateTop - above);
    for (; line && line.index < end && above + line.before.height < fUpdateBottom; ioArea.lines.GetList().Next(line)) {
        // Compared by index, because a walk that begins further down at the update doesn't begin
        // with the column's first line.
        style.startsColumn = line.index == inFirst.index;
        painter.DrawLine(ioArea.engine, {*line, line.before.units, line.before.characters}, pages, inX,
                         (above + line.before.height) * fZoom);
    }
}

// A header or footer.
void PageDrawing::DrawZone(xVergoTextArea& ioArea, int32_t inPage, int32_t inTop, int32_t inBottom) {
    // An empty zone is left out, as is one that the update doesn't touch.
    if (inBottom <= inTop || fUpdateTop >= inBottom || fUpdateBottom <= inTop) return;
    const int32_t left = X(fParams.GetPageLeftMargin(inPage)), top = Pixels(inTop), bottom = Pixels(inBottom);
    const xVergoLines& lines = ioArea.lines;
    fPainter.PushClip(false);
    // Clips to the zone's height over the paper's whole width, so text that is too tall is cut off
    // instead of running into the body.
    fPainter.SetClipRect({fLeft, top, Pixels(fParams.paperRect.width), bottom - top}, true);
    const int32_t count = lines.FindLineAtHeight(inBottom - inTop).index + 1;
    DrawLines(ioArea, lines.GetLine(0), count, inPage, left, inTop);
    // An area without data gets no mark, even if its empty line is taller than the zone.
    if (ShowsFrames() && lines.GetTotalHeight() > inBottom - inTop && ioArea.engine.GetDataSize())
        DrawOverflowMark(left + Pixels(fParams.GetTextWidth(true)), bottom);
    fPainter.PopClip();
}

// A plus in a box: the text doesn't fit.
void PageDrawing::DrawOverflowMark(int32_t inX, int32_t inY) {
    // The box is 11 points wide with its middle at 5, so arms from 2 to 8 keep the same distance
    // from both sides.
    const int32_t left = inX - Pixels(10), top = inY - Pixels(10), side = Pixels(11);
    fPainter.SetLineColor(kBlackColor);
    fPainter.FrameRect(left, top, side, side);
    fPainter.DrawLine(left + Pixels(2), top + Pixels(5), left + Pixels(8), top + Pixels(5));
    fPainter.DrawLine(left + Pixels(5), top + Pixels(2), left + Pixels(5), top + Pixels(8));
}

void PageDrawing::DrawBody(int32_t inPage, int32_t inTop) {
    const xVergoPages& pages = fDocument.GetPages();
    for (int32_t column = 0; column < fParams.columnCount; column++) {
        const int32_t count = pages.GetColumnLineCount(inPage, column);
        // A column without lines has no first line to look up.
        if (count)
            DrawLines(fDocument.GetArea(kBody), pages.FindPageOfPosition(inPage, column).first, count, inPage,
                      X(fParams.GetColumnLeft(inPage, column)), inTop);
    }
}

// ---- Pages ----

void PageDrawing::DrawPaper(int32_t inPage, int32_t inTop) {
    const int32_t bottom = inTop + fParams.paperRect.height;
    // The order is what stacks the page: pictures behind, then text and rules, then pictures in
    // front.
    DrawPictures(inPage, inTop, true);
    if (fParams.HasHeader(inPage))
        DrawZone(fDocument.GetHeaderArea(inPage), inPage, inTop + fParams.GetHeaderTop(inPage),
                 inTop + fParams.GetHeaderBodyTop(inPage));
    DrawBody(inPage, inTop + fParams.GetTopMargin(inPage));
    // Footer distances count upwards from the paper's lower edge. On paper 842 high, a body bottom
    // of 60 and a bottom of 30 give a zone from 782 to 812.
    if (fParams.HasFooter(inPage))
        DrawZone(fDocument.GetFooterArea(inPage), inPage, bottom - fParams.GetFooterBodyBottom(inPage),
                 bottom - fParams.GetFooterBottom(inPage));
    if (fParams.columnSeparator && (IsOnPaper() || ShowsFrames())) DrawSeparators(inPage, inTop);
    if (fParams.framesShown && ShowsFrames()) DrawZoneFrames(inPage, inTop);
    DrawPictures(inPage, inTop, false);
}

// Between columns that have text.
void PageDrawing::DrawSeparators(int32_t inPage, int32_t inTop) {
    const int32_t top = Pixels(inTop + fParams.GetTopMargin(inPage) - 1),
                  height = Pixels(fParams.GetTextHeight(inPage));
    // The middle of the space between two columns: with columns 200 wide and a spacing of 20, it
    // lies 210 to the right of the column's left edge.
    const int32_t offset = fParams.GetTextWidth(false) + fParams.columnSpacing / 2;
    fPainter.SetLineColor(kBlackColor);
    for (int32_t column = 0; column + 1 < fParams.columnCount; column++) {
        // It is the column to the right that decides, so no line stands beside an empty one.
        if (!fDocument.GetPages().GetColumnLineCount(inPage, column + 1)) continue;
        const int32_t x = X(fParams.GetColumnLeft(inPage, column) + offset);
        fPainter.DrawLine(x, top, x, top + height);
    }
}

void PageDrawing::DrawZoneFrames(int32_t inPage, int32_t inTop) {
    const int32_t paperHeight = fParams.paperRect.height;
    const auto frame = [&](int32_t left, int32_t top, int32_t width, int32_t height) {
        // Sideways the frame lies a pixel outside the zone, clear of its text: a zone 200 pixels
        // wide gets a frame of 202.
        fPainter.FrameRect(X(left) - 1, Pixels(inTop + top - 1), Pixels(width) + 2, Pixels(height) + 2);
    };
    fPainter.SetLineColor(kFrameColor);
    if (fParams.binding) {
        // The binding is at the left of right pages and at the right of the others: on paper 595
        // wide, a binding of 20 puts the line at 20 or at 575.
        const int32_t x = X(fParams.IsRightPage(inPage) ? fParams.binding : fParams.paperRect.width - fParams.binding);
        fPainter.DrawLine(x, Pixels(inTop), x, Pixels(inTop + paperHeight));
    }
    for (int32_t column = 0; column < fParams.columnCount; column++)
        frame(fParams.GetColumnLeft(inPage, column), fParams.GetTopMargin(inPage), fParams.GetTextWidth(false),
              fParams.GetTextHeight(inPage));
    const int32_t left = fParams.GetPageLeftMargin(inPage), width = fParams.GetTextWidth(true);
    if (fParams.HasHeader(inPage))
        frame(left, fParams.GetHeaderTop(inPage), width,
              fParams.GetHeaderBodyTop(inPage) - fParams.GetHeaderTop(inPage));
    if (fParams.HasFooter(inPage))
        frame(left, paperHeight - fParams.GetFooterBodyBottom(inPage), width,
              fParams.GetFooterBodyBottom(inPage) - fParams.GetFooterBottom(inPage));
}

// ---- Views ----

void PageDrawing::FillDesk(int32_t inLeft, int32_t inTop, int32_t inRight, int32_t inBottom) {
    // Takes edges, not sizes, and ignores crossed ones, so callers needn't check whether the
    // update reaches the desk on a given side.
    if (inRight <= inLeft || inBottom <= inTop) return;
    fPainter.SetFillColorDirect(GetThemeColor(ThemeColor::kDesk));
    fPainter.FillRect(inLeft, inTop, inRight - inLeft, inBottom - inTop);
}

// What lies beside all pages and above the first.
void PageDrawing::DrawDesk() {
    const VRect& update = fView->update;
    const int32_t right = X(fParams.paperRect.width), bottom = update.GetBottom(), top = Pixels(kPageGap);
    FillDesk(update.left, update.top, fLeft, bottom);
    // The paper's edge is at right and its shadow on the next two pixels, so the desk begins at
    // right + 3.
    FillDesk(right + 3, update.top, update.GetRight(), bottom);
    fPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperEdge));
    // These lines run through the whole height of the update, across the gaps as well; DrawGap and
    // the fill below paint desk over them where there is no paper.
    for (const int32_t x : {fLeft, right}) fPainter.DrawLine(x, update.top, x, bottom);
    fPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperShadow));
    for (const int32_t x : {right + 1, right + 2}) fPainter.DrawLine(x, update.top, x, bottom);
    if (update.top > top + kShadow) return;
    FillDesk(update.left, update.top, update.GetRight(), top);
    DrawTopEdge(top);
}

void PageDrawing::DrawTopEdge(int32_t inY) { // the shadow begins a little lower
    const int32_t right = X(fParams.paperRect.width);
    fPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperEdge));
    fPainter.DrawLine(fLeft, inY, right, inY);
    // Puts desk over the first two pixels of the shadow at the right, which DrawDesk drew all the
    // way up.
    FillDesk(right + 1, inY, right + 1 + kShadow, inY + kShadow);
}

// The lower edge of a page, and the desk as far as the next one.
void PageDrawing::DrawGap(int32_t inPage) {
    const VRect& update = fView->update;
    const int32_t right = X(fParams.paperRect.width), next = Pixels(GetPageTop(fDocument, inPage + 1));
    // The page's lower edge is found from the top of the next one, so that both ends of the gap
    // come from the same value.
    const int32_t top = Pixels(GetPageTop(fDocument, inPage + 1) - kPageGap);
    const bool isLast = inPage + 1 == fDocument.GetPages().GetPageCount();
    // Below the last page the desk goes on to the end of the update. It must come after DrawPaper
    // and before the edge and shadow, which it would otherwise cover.
    FillDesk(update.left, top, update.GetRight(), isLast ? std::max(next, update.GetBottom()) : next);
    fPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperEdge));
    fPainter.DrawLine(fLeft, top, right, top);
    fPainter.SetLineColorDirect(GetThemeColor(ThemeColor::kPaperShadow));
    fPainter.DrawLine(fLeft + 2, top + 1, right + 2, top + 1);
    fPainter.DrawLine(fLeft + 2, top + 2, right + 2, top + 2);
    if (!isLast) DrawTopEdge(next);
}

void PageDrawing::DrawInPageView() {
    if (ShowsFrames()) DrawDesk();
    constexpr int32_t kEdges = 3; // at the top of a page, drawn with the gap above it
    const int32_t step = fParams.paperRect.height + kPageGap;
    // Page 0 begins a gap below the top, and a page's upper edge is drawn by the page before it.
    // With paper 800 high and a gap of 10, page 1 begins at 820: an update from 822 gives 809 /
    // 810 = 0, so page 0 draws that edge again, while 823 gives page 1.
    for (int32_t page = std::max(fUpdateTop - kPageGap - kEdges, 0) / step; page < fDocument.GetPages().GetPageCount();
         page++) {
        const int32_t top = GetPageTop(fDocument, page);
        if (top >= fUpdateBottom) return;
        DrawPaper(page, top);
        if (ShowsFrames()) DrawGap(page);
    }
}

// The body alone, in one strip.
void PageDrawing::DrawInNormalView() {
    const xVergoPages& pages = fDocument.GetPages();
    xVergoTextArea& body = fDocument.GetArea(kBody);
    int32_t top = kPageGap, line = 0;
    for (int32_t i = 0; i < pages.GetPageCount() && top < fUpdateBottom; i++) {
        const xVergoPage& page = pages.GetPage(i);
        const int32_t next = top + page.height + kStripGap;
        if (next > fUpdateTop) {
            DrawLines(body, body.lines.GetLine(line), page.nbLines, i, fLeft + fParams.GetViewTextLeft(), top);
            // A page that ends with a page break in the text gets no rule below it, and neither
            // does the last page.
            const bool endsWithLabel = body.lines.GetLine(line + page.nbLines - 1)->Has(kEndsWithPageBreak);
            if (ShowsFrames() && i + 1 < pages.GetPageCount() && !endsWithLabel) {
                const int32_t y = Pixels(next - kStripGap);
                fPainter.SetLineColor(kFrameColor);
                fPainter.DrawLine(fView->update.left, y, fView->update.GetRight(), y);
            }
        }
        top = next;
        line += page.nbLines;
    }
}

} // namespace

void DrawPage(xVergoDocument& ioDocument, VPainter& ioPainter, const xVergoViewDrawing& inDrawing) {
    // Leaves the view's picture frame as it was, too.
    if (ioDocument.IsInUpdate()) return;
    const bool hasPicture = ioDocument.GetPicturesInPage().HasSelection() || ioDocument.GetEngine().IsPictureSelected();
    // The frame is dropped when no picture is selected. If one is but lies outside this update,
    // the frame from an earlier drawing stays for clicks.
    if (inDrawing.picture && !hasPicture) inDrawing.picture->reset();
    PageDrawing drawing(ioDocument, ioPainter, &inDrawing);
    if (ioDocument.GetParams().viewMode == xVergoDocParams::kPageView)
        drawing.DrawInPageView();
    else
        drawing.DrawInNormalView();
}

void PrintPage(xVergoDocument& ioDocument, VPainter& ioPainter, int32_t inPage) {
    // Keeps whatever reaches over the paper's edge off the print, and gives the painter back with
    // the clip it came with.
    ioPainter.PushClip(false);
    ioPainter.SetClipRect({0, 0, ioDocument.GetParams().paperRect.width, ioDocument.GetParams().paperRect.height},
                          true);
    PageDrawing(ioDocument, ioPainter, nullptr).DrawPaper(inPage, 0);
    ioPainter.PopClip();
}
