// Clicks on the selected picture, in a text or on a page.
#include "document/xVergoEditing.h"

#include "controls/VClic.h"
#include "document/xVergoPicturesInPage.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

enum xVergoPictureEvent { kPictureDoubleClicked = 1, kPictureChanged = 2 };

static bool EditPictureInPage(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    xVergoPictureInPage edited = pictures.GetPicture(pictures.GetSelection());
    edited.NormalizeRecord();
    std::unique_ptr<xVergoExpression> expression = pictures.LoadExpression(edited);
    const xVergoExpression* oldExpression = expression.get();
    if (!ioDocument.GetOwner()->EditPicture(edited, expression) || !pictures.HasSelection()) return false;
    if (expression.get() != oldExpression) {
        edited.picture = nullptr;
        pictures.StoreExpression(edited, *expression);
    }
    pictures.GetPicture(pictures.GetSelection()) = edited;
    ioDocument.SetModified(true);
    ioDocument.InvalidateViews();
    return true;
}

static bool EditPictureInText(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    std::optional<xVergoPictureObject> picture = GetSelectedTextPictureInfo(text);
    if (!picture) return false;
    std::unique_ptr<xVergoExpression> expression = GetSelectedExpression(text);
    const xVergoExpression* oldExpression = expression.get();
    if (!ioDocument.GetOwner()->EditPicture(*picture, expression)) return false;
    const xVergoUpdate update(ioDocument);
    if (expression.get() == oldExpression) return SetSelectedTextPictureMode(text, *picture) == kDone;
    const xVergoPictureInfo info{picture->width, picture->height, picture->mode, picture->keep};
    return InsertExpression(text, expression.get(), nullptr, &info) == kDone;
}

// Edges 0 move it as a whole.
static void PullPicture(xVergoDocument& ioDocument, const VClic& inClick, int32_t inHorizontalEdge,
                        int32_t inVerticalEdge) {
    const VRect old = ioDocument.pictureFrame->frame;
    VRect rect = old;
    if (!ioDocument.GetOwner()->TrackPicture(inClick, inHorizontalEdge, inVerticalEdge, rect)) return;
    const auto unzoomed = [&](int32_t pixels) { return int32_t(pixels / ioDocument.GetZoom()); };
    const int32_t dx = unzoomed(rect.left - old.left), dy = unzoomed(rect.top - old.top);
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    if (!pictures.HasSelection()) {
        const xVergoUpdate update(ioDocument);
        SetSelectedTextPictureScale(ioDocument.GetEngine(), unzoomed(rect.width), unzoomed(rect.height));
        return;
    }
    if (inHorizontalEdge || inVerticalEdge)
        pictures.ResizeSelected(dx, dy, unzoomed(rect.width), unzoomed(rect.height));
    else
        pictures.MoveSelected(dx, dy);
    ioDocument.SetModified(true);
    ioDocument.InvalidateViews();
}

// The edges that a handle pulls, in the order of the handles: 1 left, 3 right; 2 top, 4 bottom.
struct xVergoHandle {
    int32_t horizontalEdge, verticalEdge;
};
static constexpr xVergoHandle kHandles[] = {{1, 2}, {3, 2}, {1, 4}, {3, 4}, {0, 2}, {0, 4}, {1, 0}, {3, 0}};

static const xVergoHandle* FindHandle(const xVergoDocument::PictureFrame& inFrame, const VPoint& inPoint) {
    for (size_t i = 0; i < std::size(kHandles); i++) {
        const bool isShown = i < 4 || (i < 6 ? inFrame.hasTopAndBottom : inFrame.hasLeftAndRight);
        if (isShown && inFrame.handles[i].Contains(inPoint)) return &kHandles[i];
    }
    return nullptr;
}

bool EditPicture(xVergoDocument& ioDocument, const VClic& inClick) {
    xVergoOwner* owner = ioDocument.GetOwner();
    const bool isInPage = ioDocument.GetPicturesInPage().HasSelection();
    const bool isInText = !isInPage && ioDocument.GetEngine().IsPictureSelected();
    if (!isInPage && !isInText) return false;
    if (!owner || !owner->IsEnterable() || ioDocument.GetInfos().locked || !ioDocument.pictureFrame) return false;

    if (const xVergoHandle* handle = FindHandle(*ioDocument.pictureFrame, inClick)) {
        PullPicture(ioDocument, inClick, handle->horizontalEdge, handle->verticalEdge);
    } else if (!ioDocument.pictureFrame->frame.Contains(inClick)) {
        return false;
    } else if (inClick.IsDoubleClick()) {
        if (owner->CallEventMethod(kPictureDoubleClicked, 1)) return true;
        const bool edited = ioDocument.GetPicturesInPage().HasSelection() ? EditPictureInPage(ioDocument)
                                                                          : EditPictureInText(ioDocument);
        ioDocument.SetStatusVariable(edited);
        ioDocument.Redraw();
        return true;
    } else if (isInPage) {
        PullPicture(ioDocument, inClick, 0, 0);
    } else if (!inClick.IsContext()) {
        return false;
    }
    ioDocument.Redraw();
    owner->CallEventMethod(kPictureChanged, 1);
    return true;
}
