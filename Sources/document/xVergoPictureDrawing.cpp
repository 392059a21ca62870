// Pictures on pages, and what the selected picture is pulled by.
#include "document/xVergoPageDrawing.h"

#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "layout/xVergoLineMarks.h"

using namespace oldpack;

constexpr int32_t kPaperColor = 0, kHandleColor = 10; // of the look

// An expression is named by its reference.
static void DrawPlaceholder(VPainter& ioPainter, const VRect& inBox, const xVergoExpression* inExpression) {
    // Without an expression, as for pictures that are merely hidden, the box has no name in it.
    if (!inExpression) return DrawPicturePlaceholder(ioPainter, inBox);
    ioPainter.SetFillColorDirect(0xCCCCCC);
    ioPainter.FillRect(inBox);
    DrawPicturePlaceholder(ioPainter, inBox);
    ioPainter.SetFont(kSmallSystemFont);
    ioPainter.SetTextColor(kHandleColor);
    ioPainter.DrawTextInRect(VText(inExpression->GetLabel()), kAtLeft, kAtTop, inBox, false);
}

// Called twice for a page, for the pictures behind the text and for those in front. Within each
// turn the list's order counts, so later ones cover earlier ones.
void xVergoPicturesInPage::Draw(VPainter& ioPainter, const PagePlace& inPlace, bool inBehind,
                                const std::function<void(const VRect&)>& inSelected) {
    const xVergoDocParams& params = fDocument.GetParams();
    for (int32_t i = 0; i < GetCount(); i++) {
        xVergoPictureInPage& picture = fPictures[size_t(i)];
        if (picture.behind != inBehind || !picture.IsOnPage(params, inPlace.page)) continue;
        const auto scaled = [&](int32_t length) { return int32_t(length * inPlace.zoom); };
        // With a page left of 20 and zoom 1.5, a picture at 11 that is 101 wide gets a box from 20
        // + 16 = 36 that is 151 wide.
        const VRect box(inPlace.left + scaled(picture.left), inPlace.top + scaled(picture.top), scaled(picture.width),
                        scaled(picture.height));
        // Stands before any loading, so pictures out of sight cost no reading of their data.
        if (!ioPainter.IsRectObjectVisible(box)) continue;
        const bool asReference = params.referencesShown && picture.isExpression;
        if (!params.picturesShown || asReference) {
            // The expression is a temporary that lives until the call has returned, which is as
            // long as its pointer is needed.
            DrawPlaceholder(ioPainter, box, asReference ? LoadExpression(picture).get() : nullptr);
        } else {
            // Kept in the list for the next drawing; if it can't be made, it is tried again each
            // time.
            if (!picture.picture) picture.picture = MakePicture(ReadPictureData(picture));
            if (picture.picture) {
                // The corner is in pixels but the size is not, since DrawPicture gets the zoom
                // itself.
                picture.picture->SetBounds(box.left, box.top, picture.width, picture.height);
                picture.picture->SetDisplayMode(picture.mode);
                ioPainter.DrawPicture(*picture.picture, inPlace.zoom);
            }
        }
        // After the picture, so that the handles lie on top of it; a placeholder has them too.
        if (i == fSelected && inSelected) inSelected(box);
    }
}

xVergoPictureFrame DrawPictureHandles(VPainter& ioPainter, const VRect& inPicture) {
    constexpr int32_t side = 8, smallest = 24; // that has handles in its middle
    const int32_t left = inPicture.left, right = inPicture.GetRight(), middle = left + inPicture.width / 2;
    const int32_t top = inPicture.top, bottom = inPicture.GetBottom(), half = top + inPicture.height / 2;
    xVergoPictureFrame frame;
    frame.frame = inPicture;
    // A picture 30 by 20 gets handles in the middle of its top and bottom but not of its sides;
    // exactly 24 is still too small.
    frame.hasTopAndBottom = inPicture.width > smallest;
    frame.hasLeftAndRight = inPicture.height > smallest;

    // The same order as kHandles in xVergoPictureEditing.cpp, which finds the pulled edges by
    // index; change both together.
    const VPoint places[] = {{left, top},   {right, top},     {left, bottom}, {right, bottom},
                             {middle, top}, {middle, bottom}, {left, half},   {right, half}};
    ioPainter.SetLineColor(kHandleColor);
    ioPainter.SetFillColor(kPaperColor);
    ioPainter.FrameRect(inPicture);
    for (size_t i = 0; i < std::size(places); i++) {
        // Centred on its point: for a left edge at 100 the handle begins at 96. Handles that
        // aren't drawn get their rectangle too, so whoever tests them must look at the two flags.
        frame.handles[i] = {places[i].x - side / 2, places[i].y - side / 2, side, side};
        if (i < 4 || (i < 6 ? frame.hasTopAndBottom : frame.hasLeftAndRight))
            ioPainter.FillAndFrameRect(frame.handles[i]);
    }
    return frame;
}
