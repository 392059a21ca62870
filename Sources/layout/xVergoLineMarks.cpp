/*
 * Draws the grey marks for characters that can't be seen, and the crossed box in place of a
 * picture. Callers give places and sizes that are already zoomed, except for the break mark, which
 * takes the zoom itself. Line width, pattern and mode go back to plain values after use, and the
 * font is pushed and popped, but colours stay changed.
 */
#include "layout/xVergoLineMarks.h"

#include "graphics/VPainter.h"
#include "text/xVergoResources.h"

#include <cmath>

using namespace oldpack;

constexpr uint32_t kMarkColor = 0x999999;

// Rounds down below zero too, where a cast would round towards it: -0.5 becomes -1, so marks keep
// their spacing across the edge.
static int32_t ToPixel(double inPlace) { return int32_t(std::floor(inPlace)); }

static void SetUpLines(VPainter& ioPainter, double inWidth, uint32_t inPattern) {
    ioPainter.SetLineColorDirect(kMarkColor);
    // Whole pixels, and at least one: 2.7 gives 2, and 0.4 gives 1.
    ioPainter.SetLineWidth(std::max(std::trunc(inWidth), 1.0));
    ioPainter.SetLinePattern(inPattern);
    ioPainter.SetDrawingMode(inPattern == kSolidPattern ? kCoverMode : kSetBitsMode);
}

// Sets fixed values, not those that the caller had.
static void ResetLines(VPainter& ioPainter) {
    ioPainter.SetLineWidth(1);
    ioPainter.SetLinePattern(kSolidPattern);
    ioPainter.SetDrawingMode(kCoverMode);
}

void DrawSpaceMark(VPainter& ioPainter, double inX, double inY, double inSize) {
    const int32_t side = std::max(ToPixel(inSize), 1);
    ioPainter.SetFillColorDirect(kMarkColor);
    // Centred on the place: a side of 3 around 10 begins at 8 and covers 8 to 10.
    ioPainter.FillRect(ToPixel(inX - side / 2.0), ToPixel(inY - side / 2.0), side, side);
}

void DrawTabMark(VPainter& ioPainter, double inX, double inY, double inUnit, bool inToLeft) {
    const int32_t unit = std::max(ToPixel(inUnit), 1), x = ToPixel(inX), y = ToPixel(inY);
    SetUpLines(ioPainter, inUnit, kSolidPattern);
    ioPainter.DrawLine(x - 3 * unit, y, x + 3 * unit, y);
    // The sign turns only the head, as the shaft is the same both ways. With a unit of 2 at 50 it
    // runs from 44 to 56; to the left, the head goes from 44 back to 48, 4 up and 4 down.
    const int32_t way = inToLeft ? -unit : unit;
    ioPainter.DrawLine(x + 3 * way, y, x + way, y - 2 * unit);
    ioPainter.DrawLine(x + 3 * way, y, x + way, y + 2 * unit);
    ResetLines(ioPainter);
}

void DrawSoftHyphenMark(VPainter& ioPainter, int32_t inX, int32_t inTop, int32_t inHeight, double inWidth) {
    SetUpLines(ioPainter, inWidth, kDottedPattern);
    ioPainter.DrawLine(inX, inTop, inX, inTop + inHeight - 1);
    ResetLines(ioPainter);
}

// In the interface's small font: the text's own may have none.
static void SetUpText(VPainter& ioPainter, double inSize) {
    // Whoever calls this must call PopFont() when done.
    ioPainter.PushFont();
    ioPainter.SetFont(kSmallSystemFont);
    ioPainter.SetFontSize(inSize);
    ioPainter.SetFontBold(false);
    ioPainter.SetFontItalic(false);
    ioPainter.SetTextColorDirect(kMarkColor);
}

// Measures with the same set-up as DrawReturnMark(), so the width fits when both get the same
// size.
double GetReturnMarkWidth(VPainter& ioPainter, double inSize) {
    SetUpText(ioPainter, inSize);
    const double width = ioPainter.GetCharWidth(u'¶');
    ioPainter.PopFont();
    return width;
}

void DrawReturnMark(VPainter& ioPainter, double inX, double inBaseline, double inSize) {
    SetUpText(ioPainter, inSize);
    ioPainter.MoveTo(inX, inBaseline);
    ioPainter.DrawTextRun(u"¶");
    ioPainter.PopFont();
}

void DrawPicturePlaceholder(VPainter& ioPainter, const VRect& inBox) {
    constexpr int32_t edges = 10; // of the look's colours
    // The last pixels inside the box, so that the diagonals don't reach beyond its frame.
    const int32_t right = inBox.GetRight() - 1, bottom = inBox.GetBottom() - 1;
    ioPainter.SetLineColor(edges);
    ioPainter.FrameRect(inBox);
    ioPainter.DrawLine(inBox.left, inBox.top, right, bottom);
    ioPainter.DrawLine(inBox.left, bottom, right, inBox.top);
}

void DrawBreakMark(VPainter& ioPainter, const VRect& inBox, bool inPageBreak, double inZoom) {
    constexpr double size = 9, gap = 2, drop = 4;
    VText label;
    GetPlugInText(kLabelTexts, inPageBreak ? kPageBreakLabel : kColumnBreakLabel, label);
    // The font must be set before the label is measured, as the gap in the line depends on its
    // width.
    SetUpText(ioPainter, size * inZoom);
    const double half = ioPainter.GetStringWidth(label) / 2, middle = inBox.left + inBox.width / 2.0;
    const int32_t y = inBox.top + inBox.height / 2;
    // In a box from 0 to 200 at zoom 1, a label 60 wide leaves a gap from 68 to 132.
    const int32_t end = ToPixel(middle - half - gap * inZoom), next = ToPixel(middle + half + gap * inZoom);

    SetUpLines(ioPainter, 1, kDottedPattern);
    // No room for a line beside the label: it is left out, and the line goes right across.
    if (end - inBox.left < 1) {
        ioPainter.DrawLine(inBox.left, y, inBox.GetRight() - 1, y);
    } else {
        ioPainter.DrawLine(inBox.left, y, end - 1, y);
        ioPainter.DrawLine(next, y, inBox.GetRight() - 1, y);
        ioPainter.MoveTo(middle - half, y + drop * inZoom);
        ioPainter.DrawTextAt(label);
    }
    ResetLines(ioPainter);
    ioPainter.PopFont();
}
