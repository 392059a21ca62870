// What clicks do in a document view.
#include "controls/VClic.h"
#include "document/xVergoCommandNumber.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoPictureEditing.h"
#include "document/xVergoWriting.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"
#include "view/xVergoCaretMoves.h"
#include "view/xVergoDocumentMenu.h"
#include "view/xVergoFrame.h"
#include "view/xVergoFrameOwner.h"
#include "view/xVergoPictureDraggers.h"
#include "view/xVergoSelectionDragger.h"
#include "views/VCursor.h"
#include "views/VDragger.h"

using namespace oldpack;

// What lies under a click on the text.
struct xVergoFrame::Click {
    xVergoLineLayout::Hit hit;
    // Set when the hit test of this click switched the current text, for instance from the body to
    // another area. Such a click can't extend or drag the old selection.
    bool isOtherText = false; // another text is the current one now
    bool IsOnObject() const { return hit.onObjectAfter || hit.onObjectBefore; }
};

// The comma yields true whatever happened, so the click counts as taken even when focus was
// refused or nothing was hit.
bool xVergoFrame::MouseDown(VClic& ioClick) { return HandleMouseDown(ioClick, false), true; }
bool xVergoFrame::ContextClick(VClic& ioClick) { return HandleMouseDown(ioClick, true), true; }

// The selected one.
bool xVergoFrame::ClickPicture(const VClic& inClick) {
    const auto track = [&](int32_t horizontal, int32_t vertical, VRect& frame) {
        // Tells whether the picture really changed: the dragger has to run to its end, and the
        // rectangle it leaves in frame has to differ from the one before.
        const auto run = [&](xVergoPictureDragger&& dragger) {
            return dragger.Run() && std::exchange(frame, dragger.GetFinalRect()) != dragger.GetFinalRect();
        };
        // With both directions 0 no handle is pulled, so the whole picture is moved.
        return horizontal || vertical ? run(xVergoPictResizeDragger(*this, inClick, frame, horizontal, vertical))
                                      : run(xVergoPagePictDragger(*this, inClick, frame));
    };
    return EditPicture(fDocument, inClick, fPicture, track);
}

bool xVergoFrame::SelectPictureInPage(const VClic& inClick) {
    if (fDocument.GetParams().viewMode != xVergoDocParams::kPageView) return false;
    const auto [x, y] = ToDocument(inClick);
    return fDocument.GetPicturesInPage().HitTest(int32_t(x), int32_t(y), inClick.IsCommandKeyDown(), true);
}

// What was typed into a box of a bar takes effect when the keys leave it: text grows, the zoom changes. The click is
// for what stood under the mouse before that.
bool xVergoFrame::TakeFocus(const VClic& inClick, std::optional<xVergoLineLayout::Hit>& outMoved) {
    // With the keys already here nothing can shift under the mouse, and outMoved stays empty.
    if (HasFocus()) return true;
    const auto find = [&]() -> std::optional<xVergoLineLayout::Hit> {
        const auto [x, y] = ToDocument(inClick);
        if (const auto found = HitTestPoint(fDocument, x, y, false)) return found->hit;
        return {};
    };
    // Scroll position and hit are taken before the focus request, which can reflow or scroll the
    // text; afterwards the old target couldn't be found again.
    const VPoint scrolled = GetScrollOffset();
    const std::optional<xVergoLineLayout::Hit> before = find();
    if (!RequestFocus()) return false;
    const std::optional<xVergoLineLayout::Hit> now = find();
    const bool isWhereItWas = scrolled == GetScrollOffset() && before && now && now->character == before->character;
    // When no text was hit before, outMoved stays empty too, and the caller goes on as with an
    // ordinary click.
    if (!isWhereItWas) outMoved = before;
    return true;
}

// Tries the targets in order: the selected picture, then pictures on the page, then text. Each one
// that takes the click ends the handling.
void xVergoFrame::HandleMouseDown(VClic& ioClick, bool inContext) {
    std::optional<xVergoLineLayout::Hit> moved;
    if (!IsShown() || !TakeFocus(ioClick, moved) || fArea.HasNewFocus()) return;
    fDocument.GetUndo().ClosePending();
    // The text moved while focus changed, so the point no longer means what was clicked. Only the
    // caret goes to the remembered place; no drag starts and no click event is sent.
    if (moved) {
        if (inContext) return ClickForMenu(ioClick, *moved);
        const int32_t place = FindPlaceToWrite(fDocument.GetEngine(), *moved);
        fDocument.GetEngine().Select(place, place);
        return fDocument.GetPresentation().RefreshView();
    }
    xVergoOwner& owner = fDocument.GetOwner();
    if (!inContext && ClickPicture(ioClick)) return;
    if (SelectPictureInPage(ioClick)) {
        // A context click goes to the host first, and the menu opens only if the host doesn't take
        // it.
        if (!inContext)
            owner.CallEventMethod(xVergoHostEvent::kClick, 1);
        else if (!owner.CallEventMethod(xVergoHostEvent::kContextClick, 1))
            PopUpMenu(ioClick, true);
        return;
    }
    fDocument.GetPicturesInPage().Deselect();

    // Has to be read before the hit test below, which may make another text the current one; the
    // comparison for isOtherText depends on it.
    const xVergoAreaNumber area = fDocument.GetCurrentAreaNumber();
    const auto [x, y] = ToDocument(ioClick);
    const std::optional<xVergoTextHit> found = HitTestPoint(fDocument, x, y, true);
    if (!found) return;
    const Click click{found->hit, area != fDocument.GetCurrentAreaNumber()};
    if (inContext) return ClickForMenu(ioClick, click.hit);

    // Repeated clicks count only within the text that was current already; in another one they act
    // as a first click. A double click before a line is left to SelectByClick, which takes the
    // paragraph.
    if (ioClick.IsTripleClick() && !click.isOtherText) {
        if (!owner.CallEventMethod(xVergoHostEvent::kTripleClick, 0)) SelectParagraph(fDocument);
    } else if (ioClick.IsDoubleClick() && !click.isOtherText && !click.hit.beforeText) {
        ClickTwice(click);
    } else {
        SelectByClick(ioClick, click);
    }
}

void xVergoFrame::ClickForMenu(const VClic& inClick, const xVergoLineLayout::Hit& inHit) {
    xVergoEngine& text = fDocument.GetEngine();
    // The end counts as inside, so a context click right behind the selected text keeps the
    // selection.
    const bool isInside = inHit.character >= text.GetSelectionStart() && inHit.character <= text.GetSelectionEnd();
    const bool isOnObject = inHit.onObjectAfter || inHit.onObjectBefore;
    const int32_t place = FindPlaceToWrite(text, inHit);
    // The flags count as 0 or 1. With character 7, an object before it gives the selection 6 to 7,
    // an object after it 7 to 8. A longer selection isn't narrowed to the object.
    if (isOnObject && text.GetSelectionLength() <= 1)
        text.Select(inHit.character - inHit.onObjectBefore, inHit.character + inHit.onObjectAfter);
    else if (!isInside)
        text.Select(place, place);
    if (!fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kContextClick, isOnObject))
        PopUpMenu(inClick, inHit.isPicture);
}

void xVergoFrame::PopUpMenu(const VPoint& inWhere, bool inOnPicture) {
    // The screen's origin in content coordinates; subtracting it turns a content point into a
    // screen point. With the origin at (-100, -50), the point (30, 20) becomes (130, 70).
    const VPoint screen = FromScreen({});
    PopUpDocumentMenu(*this, fDocument, {inWhere.x - screen.x, inWhere.y - screen.y}, inOnPicture);
}

// The first click has selected the object.
void xVergoFrame::ClickTwice(const Click& inClick) {
    const xVergoEngine& text = fDocument.GetEngine();
    const int32_t character = inClick.hit.character;
    // The hit may lie on either side of the object, so its character can match the start or the
    // end of the selection.
    const bool isObject =
        inClick.IsOnObject() && (text.GetSelectionStart() == character || text.GetSelectionEnd() == character);
    if (fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kDoubleClick, isObject)) return;
    if (isObject)
        OpenSelectedObject();
    else
        SelectWord(fDocument);
}

// In the dialog that it was made with.
void xVergoFrame::OpenSelectedObject() {
    static constexpr std::pair<uint16_t, xVergoCommandNumber::Value> kCommands[] = {
        {kExpressionObject, xVergoCommandNumber::kExpression},
        {kHTMLObject, xVergoCommandNumber::kHTMLExpression},
        {kHyperlinkObject, xVergoCommandNumber::kHyperlink}};
    xVergoTextCursor cursor = fDocument.GetEngine().WalkFrom(fDocument.GetEngine().GetSelectionDataStart());
    // Skips property marks that stand in the data before the object itself.
    while (cursor.Next() && cursor.IsProperty()) {
    }
    if (!fDocument.IsEditable() || !cursor.IsObject()) return;
    const auto found = std::ranges::find(kCommands, cursor.GetTag(), [](const auto& entry) { return entry.first; });
    // Objects without an entry in the table do nothing, nor do those whose command is disabled at
    // the moment.
    if (found != std::end(kCommands) && GetCommandState(found->second)) fArea.ExecuteCommand(found->second);
}

static bool IsOnSelection(const xVergoEngine& inText, const xVergoLineLayout::Hit& inHit) {
    // Steps back to the object's own character when the hit is behind it. With 3 to 6 selected, a
    // hit at 6 is outside, but a hit at 6 on an object before it counts as 5 and is inside.
    const int32_t character = inHit.character - inHit.onObjectBefore;
    return character >= inText.GetSelectionStart() && character < inText.GetSelectionEnd();
}

void xVergoFrame::SelectByClick(const VClic& inClick, const Click& inHit) {
    xVergoOwner& owner = fDocument.GetOwner();
    xVergoEngine& text = fDocument.GetEngine();
    // Has to be known before SelectByHand replaces the selection.
    const bool isOnSelection = IsOnSelection(text, inHit.hit);
    const bool mayDrag = fDocument.GetOptions().startDrags && !inHit.isOtherText && !inClick.IsShiftKeyDown();
    // If the mouse is released without moving far enough, this answers false and the press goes on
    // as a plain click, which gives up the old selection.
    if (isOnSelection && mayDrag && DragSelection(inClick)) return;
    const bool extends = inClick.IsShiftKeyDown() && !inHit.isOtherText;
    int32_t free = FindPlaceToWrite(text, inHit.hit), anchor = extends ? text.GetAnchor() : free;
    if (inHit.hit.beforeText) {
        if (inClick.IsDoubleClick()) {
            if (!owner.CallEventMethod(xVergoHostEvent::kDoubleClick, 0)) SelectParagraph(fDocument);
            return;
        }
        // Before a line, whole lines are selected. For a line from 40 to 52, a plain click gives
        // 40 to 52; with Shift and an anchor at 60, the free end goes to 40, so the line is
        // included from either side.
        if (!extends) anchor = inHit.hit.lineStart;
        free = anchor < inHit.hit.lineEnd ? inHit.hit.lineEnd : inHit.hit.lineStart;
    }
    SelectByHand(text, anchor, free);
    xVergoSelectionDragger dragger(*this, inClick, anchor, free, inHit.hit.beforeText);
    fDocument.GetPresentation().RefreshView(); // scrolls to a line that is half in sight
    if (!dragger.Run()) return;

    const int32_t place = text.GetSelectionStart();
    // A click that selected no range takes the object under it, which GetSelectedHyperlink below
    // relies on.
    if (!text.HasRangeSelected() && inHit.IsOnObject())
        text.Select(place - inHit.hit.onObjectBefore, place + inHit.hit.onObjectAfter);
    // The host comes first: if it takes the click, the link isn't followed.
    if (owner.CallEventMethod(xVergoHostEvent::kClick, inHit.IsOnObject())) return;
    xVergoHyperlink link;
    if (inHit.IsOnObject() && inHit.hit.isLink && GetSelectedHyperlink(fDocument.GetEngine(), link))
        FollowHyperlink(fDocument, link);
}

// ---- The cursor ----

// Corners and sides of the selected picture show where they can be pulled.
static int32_t FindHandleCursor(const xVergoPictureFrame& inPicture, const VPoint& inPoint) {
    using C = VCursor;
    // In the order of the picture's handles: four corners, then two that need hasTopAndBottom,
    // then two that need hasLeftAndRight.
    constexpr int32_t kCursors[] = {C::kPullFalling, C::kPullRising, C::kPullRising, C::kPullFalling,
                                    C::kPullDown,    C::kPullDown,   C::kPullAcross, C::kPullAcross};
    for (size_t i = 0; i < std::size(kCursors); i++) {
        const bool isShown = i < 4 || (i < 6 ? inPicture.hasTopAndBottom : inPicture.hasLeftAndRight);
        if (isShown && inPicture.handles[i].Contains(inPoint)) return kCursors[i];
    }
    return inPicture.frame.Contains(inPoint) ? VCursor::kPlus : VCursor::kKeep;
}

void xVergoFrame::AdjustCursor(const VPoint& inPoint) {
    const auto find = [&]() -> int32_t {
        const bool hasPicture =
            fDocument.GetPicturesInPage().HasSelection() || fDocument.GetEngine().IsPictureSelected();
        // The stored picture is from the last drawing, so it counts only while a picture is still
        // selected.
        if (fPicture && hasPicture)
            if (const int32_t cursor = FindHandleCursor(*fPicture, inPoint); cursor != VCursor::kKeep) return cursor;
        const auto [x, y] = ToDocument(inPoint);
        const xVergoDocParams& params = fDocument.GetParams();
        if (params.viewMode == xVergoDocParams::kPageView) {
            // A click passes true as the last argument here; the cursor only asks what is under
            // the mouse.
            if (fDocument.GetPicturesInPage().HitTest(int32_t(x), int32_t(y), gSystem->IsCommandKeyDown(), false))
                return VCursor::kPlus;
            if (x < 0 || x > params.paperRect.width) return VCursor::kArrow;
        }
        const std::optional<xVergoTextHit> found = HitTestPoint(fDocument, x, y, false);
        if (!found) return VCursor::kText;
        // Tested before links, pictures and the space before a line, so that the arrow shows over
        // the whole selection.
        if (IsOnSelection(fDocument.GetEngine(), found->hit)) return VCursor::kArrow;
        if (found->hit.beforeText) return VCursor::kLine;
        if (found->hit.isPicture) return VCursor::kPlus;
        if (found->hit.isLink) return VCursor::kHand;
        if (found->hit.onObjectAfter || found->hit.onObjectBefore) return VCursor::kArrow;
        return found->hit.isItalic ? VCursor::kItalicText : VCursor::kText;
    };
    gCursor->Set(find());
}
