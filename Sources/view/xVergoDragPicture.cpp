/*
 * Paints the beginning of the selection into a small image. FindFirstLines finds the rectangle
 * around the selected lines in content coordinates; MakeDragPicture cuts it to 400 by 100, adds a
 * margin of 4 on each side, so 408 by 108 at most, and has DrawPage paint that part alone.
 */
#include "view/xVergoDragPicture.h"

#include "Platform/drawing/Theme.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoPageDrawing.h"
#include "graphics/VPainter.h"
#include "view/xVergoFrame.h"

#include <algorithm>

using namespace oldpack;

// The first lines of the selection, in the content.
static VRect FindFirstLines(const xVergoFrame& inView, int32_t inHeight) {
    const xVergoDocument& document = inView.GetDocument();
    const xVergoEngine& text = document.GetEngine();
    const int32_t start = text.GetSelectionDataStart(), end = text.GetSelectionDataEnd();
    const xVergoLineSpot first = LocateLine(document, start);
    const int32_t top = inView.ToContent(0, first.top).y;
    VRect found;
    for (int32_t position = start; position < end && found.height < inHeight;) {
        const xVergoLineSpot spot = LocateLine(document, position);
        // One rectangle can't follow the text into another column or page, so it ends here.
        if (spot.page != first.page || spot.column != first.column) break;
        const xVergoLineLayout line = Measure(document, spot);
        const int32_t next = spot.line.before.units + spot.line->nbUnits;
        // Only a selection that starts within the line needs measuring; otherwise the line's left
        // edge will do. In text from right to left the start may lie right of the end, hence the
        // min and max below.
        const double from = position > spot.line.before.units ? line.MeasureToOffset(position).x : line.GetLeft();
        const double to = end < next ? line.MeasureToOffset(end).x : line.GetRight();
        const VPoint left = inView.ToContent(spot.left + std::min(from, to), spot.top);
        const VPoint right = inView.ToContent(spot.left + std::max(from, to), spot.top + spot.line->height);
        // Taken before left changes, because the right edge follows from left and width.
        const int32_t edge = std::max(found.GetRight(), right.x);
        found.left = position == start ? left.x : std::min(found.left, left.x);
        found.width = edge - found.left;
        found.top = top;
        found.height = right.y - top;
        // A line without units would leave the position where it is and the loop would never end.
        position = std::max(next, position + 1);
    }
    return found;
}

std::unique_ptr<platform::Port> MakeDragPicture(const xVergoFrame& inView) {
    constexpr int32_t kWidth = 400, kHeight = 100, kMargin = 4;
    VRect part = FindFirstLines(inView, kHeight);
    part.SetSize(std::min(part.width, kWidth), std::min(part.height, kHeight));
    part.Inset(-kMargin, -kMargin);

    const platform::Port* window = inView.GetWindowPort();
    std::unique_ptr<platform::Port> picture =
        platform::NewImagePort(part.width, part.height, 0xFFFFFF, window ? window->Scale() : 1);
    if (!picture) return nullptr;
    VPainter painter(picture.get());
    painter.SetLook(inView.GetResolvedLook());
    // Moves the part's corner, in content coordinates, to the corner of the image.
    painter.PushOrigin(-part.left, -part.top);
    painter.SetBackColor(kWhiteColor);
    painter.EraseRect(part);
    DrawPage(inView.GetDocument(), painter,
             {.update = part, .pageLeft = inView.GetPageOffset(), .selectionImage = true});
    painter.SetLineColorDirect(platform::GetThemeColor(platform::ThemeColor::kPaperEdge));
    painter.FrameRect(part);
    return picture;
}
