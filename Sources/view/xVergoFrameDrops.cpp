// Dragging the selection out of a document view, and dropping into it.
#include "controls/VClic.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"
#include "formats/xVergoScrapData.h"
#include "host/VEngine.h"
#include "system/VSystem.h"
#include "text/xVergoTextExtraction.h"
#include "view/xVergoDragPicture.h"
#include "view/xVergoFrame.h"
#include "view/xVergoFrameOwner.h"
#include "views/VDragDrop.h"

using namespace oldpack;

constexpr VCode kTakenFlavours[] = {"xVg7"_code, "RTF "_code, "utxt"_code, "TEXT"_code, "PICT"_code};

// ---- Out of it ----

// The mouse has to leave the place of the press.
static bool BeginsDrag(const VPoint& inStart) {
    constexpr int32_t kFar = 4;
    while (gSystem->StillDown(true)) {
        const VPoint mouse = gSystem->GetGlobalMouse();
        if (std::abs(mouse.x - inStart.x) >= kFar || std::abs(mouse.y - inStart.y) >= kFar) return true;
    }
    return false;
}

// What was moved to another place is taken away here. A drop into the same document has done that itself, and says that
// it has copied.
bool xVergoFrame::DragSelection(const VClic& inClick) {
    const VPoint origin = FromScreen({});
    const VFrameRef self(*this);
    if (!BeginsDrag({inClick.x - origin.x, inClick.y - origin.y})) return false;
    const std::unique_ptr<platform::Port> picture = MakeDragPicture(*this);
    const int32_t actions = fDocument.IsEditable() ? kMoveAction | kCopyAction : int32_t(kCopyAction);
    const int32_t done = gEngine->RunDrag(fDocument.GetOwner().GetAreaRef(), actions, picture.get());
    if (done == kMoveAction && self.Get() && fDocument.IsEditable()) DeleteByHand(fDocument);
    return true;
}

// ---- Into it ----

const VDragDropProperties* xVergoFrame::GetDragDropProperties() const {
    static const VDragDropProperties properties{.actions = kMoveAction | kCopyAction};
    return fDocument.GetOptions().acceptDrops && fDocument.IsEditable() ? &properties : nullptr;
}

static bool HasTextOrPicture(VDragDropDragger& ioDrag) {
    return std::ranges::any_of(kTakenFlavours, [&](VCode type) { return ioDrag.GetDragScrap().HasFlavor(type); });
}

// Also fields and variables of the host, which have values in place of flavours.
bool xVergoFrame::CanAcceptDrop(VDragDropDragger& ioDrag, const VPoint&) {
    return HasTextOrPicture(ioDrag) ||
           gEngine->CanAreaAcceptDrag(fDocument.GetOwner().GetAreaRef(), ioDrag.GetDragRef());
}

// Any text of the document, the current one stays.
static std::optional<xVergoPresentation::Drop> FindDropPlace(xVergoDocument& ioDocument, double inX, double inY) {
    const xVergoAreaNumber area = ioDocument.GetCurrentAreaNumber();
    const int32_t page = ioDocument.GetCurrentAreaPage();
    const std::optional<xVergoTextHit> found = HitTestPoint(ioDocument, inX, inY, true);
    const xVergoAreaNumber over = ioDocument.GetCurrentAreaNumber();
    ioDocument.SetCurrentArea(area, page);
    if (!found) return std::nullopt;
    const int32_t place = FindPlaceToWrite(ioDocument.GetText(over), found->hit);
    return xVergoPresentation::Drop{over, place, found->spot.page};
}

// A drag that rests at an edge is on its way further; one that only crosses it isn't.
void xVergoFrame::ScrollUnderDrag(const VPoint& inPoint) {
    constexpr int64_t kRest = 15, kPause = 3; // ticks
    const VPoint scrolled = GetScrollOffset();
    const auto direction = [](int32_t place, int32_t length) {
        const int32_t edge = std::min(20, length / 4);
        return place < edge ? -1 : place >= length - edge ? 1 : 0;
    };
    const int32_t across = direction(inPoint.x - scrolled.x, GetWidth());
    const int32_t down = direction(inPoint.y - scrolled.y, GetHeight());
    const int64_t now = gSystem->GetTicks();
    if (!across && !down) fNextDragScroll = 0;
    if ((!across && !down) || now < fNextDragScroll) return;
    if (std::exchange(fNextDragScroll, now + (fNextDragScroll ? kPause : kRest)))
        RequestScroll(across * GetHorizontalLineStep(across < 0), down * GetVerticalLineStep(down < 0));
}

void xVergoFrame::DragOver(VDragDropDragger& ioDrag, const VPoint& inPoint) {
    ioDrag.ChooseAction();
    ScrollUnderDrag(inPoint);
    const auto [x, y] = ToDocument(inPoint);
    fDocument.GetPresentation().drop = FindDropPlace(fDocument, x, y);
}

void xVergoFrame::DragLeft() {
    fNextDragScroll = 0;
    fDocument.GetPresentation().drop.reset();
}

// Inserts at a place by an operation that answers whether it could. The selection may move there: when it comes from
// the same text, the place moves with what was before it.
template <typename Paste>
static bool Drop(xVergoDocument& ioDocument, xVergoPresentation::Drop inPlace, bool inMovesSelection, Paste inPaste) {
    const xVergoAreaNumber area = ioDocument.GetCurrentAreaNumber();
    const int32_t page = ioDocument.GetCurrentAreaPage();

    ioDocument.GetUndo().BeginGroup(kDragGroup);
    bool isDone = true;
    if (inMovesSelection) {
        const xVergoEngine& text = ioDocument.GetEngine();
        const int32_t start = text.GetSelectionStart(), length = text.GetNbChars();
        isDone = DeleteByHand(ioDocument);
        if (inPlace.area == area && inPlace.position > start) inPlace.position -= length - text.GetNbChars();
    }
    ioDocument.SetCurrentArea(inPlace.area, inPlace.page);
    ioDocument.GetEngine().Select(inPlace.position, inPlace.position);
    isDone = isDone && inPaste();
    ioDocument.SetCurrentArea(area, page);
    if (ioDocument.GetUndo().EndGroup() && !isDone) ioDocument.GetUndo().Retract();
    return isDone;
}

static std::unique_ptr<VValue> GetDraggedValue(const QoDrag& inOrigin) {
    if (inOrigin.table) return gEngine->GetFieldValue(inOrigin.table, inOrigin.field);
    return inOrigin.variable ? gEngine->GetVariableValue(VText(inOrigin.variable)) : nullptr;
}

void xVergoFrame::ReceiveDrop(VDragDropDragger& ioDrag, const VPoint& inPoint) {
    const QoDrag& origin = ioDrag.GetDragOrigin();
    const auto [x, y] = ToDocument(inPoint);
    fDocument.GetPresentation().lastDrop = FindDropPlace(fDocument, x, y);
    fArea.SetDropInfo(origin);
    const VFrameRef self(*this);
    if (fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kDrop, 1) || !self.Get() || !fDocument.IsEditable())
        return ioDrag.Refuse();
    const std::optional<xVergoPresentation::Drop> place = FindDropPlace(fDocument, x, y);
    if (!place) return ioDrag.Refuse();

    const bool isOwn = origin.source == fDocument.GetOwner().GetAreaRef();
    const xVergoEngine& text = fDocument.GetEngine();
    const bool isOnItself = isOwn && place->area == fDocument.GetCurrentAreaNumber() &&
                            place->position >= text.GetSelectionStart() && place->position <= text.GetSelectionEnd();
    if (isOnItself) return ioDrag.Refuse();
    RequestFocus(); // of several panes, this one shows the caret; other areas may keep the keys

    const bool moves = ioDrag.ChooseAction() == kMoveAction;
    const bool isDone = Drop(fDocument, *place, isOwn && moves, [&] {
        if (HasTextOrPicture(ioDrag))
            return PasteFromScrap(fDocument, ioDrag.GetDragScrap(), xVergoAsker::kPerson) == kDone;
        const std::unique_ptr<VValue> value = GetDraggedValue(origin);
        return value && PasteValue(fDocument, *value, xVergoAsker::kPerson) == kDone;
    });
    if (!isDone) ioDrag.Refuse();
    if (isOwn) ioDrag.SetAction(kCopyAction);
}
