/*
 * Turns clicks on the selected picture into moves, new sizes or a question about its settings,
 * whether it stands on the page or in the text. EditPicture tests the click against the frame that
 * the view drew last, lets the host have a double click first, and leaves dragging to PullPicture.
 * That one runs the caller's tracker in pixels and applies the result in points. A selected
 * picture on the page goes before one in the text throughout.
 */
#include "document/xVergoPictureEditing.h"

#include "controls/VClic.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

static bool EditPictureInText(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    std::optional<xVergoPictureObject> picture = GetSelectedTextPictureInfo(text);
    if (!picture) return false;
    const xVergoPictureInfo before{picture->width, picture->height, picture->mode, picture->keep};
    std::unique_ptr<xVergoExpression> expression = GetSelectedExpression(text);
    const xVergoExpression* oldExpression = expression.get();
    if (!ioDocument.GetOwner().GetQuestions().EditPicture(*picture, expression)) return false;
    const xVergoPictureInfo info{picture->width, picture->height, picture->mode, picture->keep};
    // Confirmed without a change counts as success, but the text isn't touched.
    if (expression.get() == oldExpression && info == before) return true;
    const xVergoUpdate update(ioDocument);
    // With the same expression, the settings of the object in the text are enough; another one
    // needs a new object in its place.
    if (expression.get() == oldExpression) return SetSelectedTextPictureMode(text, *picture) == kDone;
    if (!expression || InsertObject(text, MakeExpression(*expression, nullptr, &*picture))) return false;
    // Selects the one character before the insertion point, which is the new object: with the
    // point at 8, from 7 to 8.
    text.Select(text.GetSelectionStart() - 1, text.GetSelectionStart()); // still
    return true;
}

static void PullPicture(xVergoDocument& ioDocument, const VRect& inFrame, int32_t inHorizontalEdge,
                        int32_t inVerticalEdge, const xVergoPictureTracker& inTrack) {
    VRect rect = inFrame;
    // The tracker changes rect; if it returns false, the picture stays as it is.
    if (!inTrack(inHorizontalEdge, inVerticalEdge, rect)) return;
    // Cuts off towards zero: at zoom 1.5, a pull of 10 pixels counts as 6 points.
    const auto unzoomed = [&](int32_t pixels) { return int32_t(pixels / ioDocument.GetZoom()); };
    const int32_t dx = unzoomed(rect.left - inFrame.left), dy = unzoomed(rect.top - inFrame.top);
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    // A picture in the text has no place of its own, so its new size is used and the shift is not.
    if (!pictures.HasSelection()) {
        const xVergoUpdate update(ioDocument);
        SetSelectedTextPictureScale(ioDocument.GetEngine(), unzoomed(rect.width), unzoomed(rect.height));
        return;
    }
    // No edge at all means that the whole picture is moved.
    if (inHorizontalEdge || inVerticalEdge)
        pictures.ResizeSelected(dx, dy, unzoomed(rect.width), unzoomed(rect.height));
    else
        pictures.MoveSelected(dx, dy);
}

// The edges that a handle pulls, in the order of the handles: 1 left, 3 right; 2 top, 4 bottom.
struct xVergoHandle {
    int32_t horizontalEdge, verticalEdge;
};
// 0 leaves that direction alone, so the last four, in the middle of the sides, pull one edge each.
static constexpr xVergoHandle kHandles[] = {{1, 2}, {3, 2}, {1, 4}, {3, 4}, {0, 2}, {0, 4}, {1, 0}, {3, 0}};

static const xVergoHandle* FindHandle(const xVergoPictureFrame& inFrame, const VPoint& inPoint) {
    for (size_t i = 0; i < std::size(kHandles); i++) {
        // The same condition as in DrawPictureHandles, so a handle that wasn't drawn can't be hit.
        // Where corners of a tiny picture overlap, the first in the order wins.
        const bool isShown = i < 4 || (i < 6 ? inFrame.hasTopAndBottom : inFrame.hasLeftAndRight);
        if (isShown && inFrame.handles[i].Contains(inPoint)) return &kHandles[i];
    }
    return nullptr;
}

int32_t EditSelectedPicture(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    // Whether the edit went through is told by the status variable; the return value is kDone
    // either way.
    ioDocument.SetStatusVariable(pictures.HasSelection() ? pictures.EditSelected() : EditPictureInText(ioDocument));
    return kDone;
}

bool EditPicture(xVergoDocument& ioDocument, const VClic& inClick, const std::optional<xVergoPictureFrame>& inPicture,
                 const xVergoPictureTracker& inTrack) {
    const bool isInPage = ioDocument.GetPicturesInPage().HasSelection();
    const bool isInText = !isInPage && ioDocument.GetEngine().IsPictureSelected();
    // False leaves the click to the caller, here and below.
    if (!inPicture || (!isInPage && !isInText)) return false;
    if (!ioDocument.IsEditable()) return false;

    const xVergoHandle* handle = FindHandle(*inPicture, inClick);
    if (!handle) {
        if (!inPicture->frame.Contains(inClick)) return false;
        if (inClick.IsDoubleClick()) {
            // The picture's own question comes up if the host's method doesn't take the double
            // click.
            if (!ioDocument.GetOwner().CallEventMethod(xVergoHostEvent::kDoubleClick, 1))
                EditSelectedPicture(ioDocument);
            return true;
        }
        // A plain click inside a picture in the text is left to the caller; a context click goes
        // on to the click event below without a drag.
        if (!isInPage && !inClick.IsContext()) return false;
    }
    if (handle)
        PullPicture(ioDocument, inPicture->frame, handle->horizontalEdge, handle->verticalEdge, inTrack);
    else if (isInPage)
        PullPicture(ioDocument, inPicture->frame, 0, 0, inTrack);
    ioDocument.GetOwner().CallEventMethod(xVergoHostEvent::kClick, 1);
    return true;
}
