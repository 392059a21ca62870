/*
 * Shows a document in a scrolled view and keeps caret, rulers, scroll position and input method in
 * step with it. Places come in document units and pass through ToContent, which applies zoom and
 * page offset. The document reports changes to DocumentChanged, which hides the caret, adapts size
 * and scrolling, redraws and shows the caret again. That order matters, since the caret is
 * inverted pixels and must be wiped where it was drawn. Idle makes it blink and follows the
 * window's activity, while commands and composed text go on to the area and the document's undo
 * history.
 */
#include "view/xVergoFrame.h"

#include "controls/VCommand.h"
#include "controls/VFocusMgr.h"
#include "document/xVergoEditing.h"
#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"
#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "text/xVergoTextExtraction.h"
#include "view/xVergoFrameOwner.h"
#include "view/xVergoHRuler.h"
#include "view/xVergoKeys.h"
#include "view/xVergoTabSelector.h"
#include "view/xVergoVRuler.h"
#include "views/VCursor.h"

#include <cmath>

using namespace oldpack;

xVergoFrame::xVergoFrame(VView* inParent, xVergoDocument& ioDocument, xVergoFrameOwner& ioArea)
    : VScrolledView(inParent), fDocument(ioDocument), fArea(ioArea) {
    SetFocusable(true);
    SetCursorID(VCursor::kText);
    fDocument.GetPresentation().AttachView(*this);
    MakeRulers();
    FitContent(kNoRedraw);
}

xVergoFrame::~xVergoFrame() { fDocument.GetPresentation().DetachView(*this); }

VCode xVergoFrame::GetKindCode() const { return "XVGO"_code; }

VFrame* xVergoFrame::Clone(VView& inParent, VPainter* inPainter) const {
    xVergoFrame& copy = inParent.Make<xVergoFrame>(fDocument, fArea);
    copy.CopyFrom(*this, inPainter);
    return &copy;
}

// ---- What stands around it ----

VViewSplitter* xVergoFrame::GetPane() const { return dynamic_cast<VViewSplitter*>(GetParent()); }

void xVergoFrame::MakeRulers() {
    VViewSplitter* pane = GetPane();
    // Only a view within a splitter has rulers and bars; elsewhere this does nothing, as does
    // ApplyViewOptions.
    if (!pane) return;
    pane->SetSideFrame(kTopSideFrame, &pane->Make<xVergoHRuler>(*this));
    pane->SetSideFrame(kLeftSideFrame, &pane->Make<xVergoVRuler>(*this));
    pane->SetSideFrame(kTopLeftCorner, &pane->Make<xVergoTabSelector>(*this));
    pane->SetCornerRule(kTopLeftCorner, VCornerRule::kWithHorizontal);
    ApplyViewOptions();
}

// As far as the text can be edited.
void xVergoFrame::ShowRulers(VViewSplitter& ioPane) {
    const bool isShown = fDocument.GetPresentation().AreRulersShown();
    ioPane.ShowSideFrame(kTopSideFrame, isShown);
    ioPane.ShowSideFrame(kTopLeftCorner, isShown);
    ioPane.ShowSideFrame(kLeftSideFrame, isShown && fDocument.GetParams().viewMode == xVergoDocParams::kPageView);
}

// Rulers and bars that a program or the user wants.
void xVergoFrame::ApplyViewOptions() {
    VViewSplitter* pane = GetPane();
    if (!pane) return;
    const xVergoDocParams& params = fDocument.GetParams();
    ShowRulers(*pane);
    pane->ShowHorizontalBar(params.horizontalBarShown);
    pane->ShowVerticalBar(params.verticalBarShown);
    pane->SetHorizontalSplitArea(params.horizontalSplitShown);
    pane->SetVerticalSplitArea(params.verticalSplitShown);
}

// ---- Place ----

int32_t xVergoFrame::GetPageOffset() const {
    const xVergoDocParams& params = fDocument.GetParams();
    if (params.viewMode != xVergoDocParams::kPageView) return 0;
    const auto pageWidth = int32_t(params.zoom * (params.paperRect.width + 2 * kPageGap));
    // The gap beside the page, and half of what the view has to spare. In a view 1000 wide, a page
    // that takes 800 with its gaps is moved by another 100; a page wider than the view by none.
    return int32_t(params.zoom * kPageGap) + std::max(0, (GetWidth() - pageWidth) / 2);
}

VPoint xVergoFrame::ToContent(double inX, double inY) const {
    const double zoom = fDocument.GetZoom();
    return {GetPageOffset() + int32_t(inX * zoom), int32_t(inY * zoom)};
}

xVergoFrame::DocumentPoint xVergoFrame::ToDocument(const VPoint& inContent) const {
    const double zoom = fDocument.GetZoom();
    return {(inContent.x - GetPageOffset()) / zoom, inContent.y / zoom};
}

void xVergoFrame::FitContent(VRedraw inRedraw) {
    const VPoint size = GetDocumentSize(fDocument);
    const double zoom = fDocument.GetZoom();
    // Rounded up, so that a last fraction of a pixel can still be scrolled to.
    SetContentSize(int32_t(std::ceil(size.x * zoom)), int32_t(std::ceil(size.y * zoom)), inRedraw);
}

// Pages stay in its middle, and the caret on them.
void xVergoFrame::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    const bool hadCaret = fCaret.IsOn();
    // The page offset depends on the width, so the caret has to go while its old place is still
    // right.
    fCaret.Hide();
    VScrolledView::SetSize(inWidth, inHeight, inRedraw);
    if (hadCaret) ShowCaret();
}

// What the user looks at stays where it is: the caret, or else the middle of the view.
void xVergoFrame::FollowZoom(const VPoint& inScrolled) {
    // fShownZoom is the zoom that the scroll position was last fitted to. Parameters may change
    // without it, and then nothing moves.
    const double zoom = fDocument.GetZoom(), before = std::exchange(fShownZoom, zoom);
    if (zoom == before) return;
    const auto& caret = fDocument.GetPresentation().GetCaret();
    const double place = caret ? caret->y * before - inScrolled.y : -1;
    const double kept = place >= 0 && place < GetHeight() ? place : GetHeight() / 2;
    const double ratio = zoom / before;
    // Keeps the chosen point at the same height in the view. With the caret at 300, scrolled by
    // 200, it stands 100 below the top; at twice the zoom (200 + 100) * 2 - 100 gives 500, and the
    // caret, now at 600, is again 100 below.
    SetScrollPosition(int32_t(inScrolled.x * ratio), int32_t((inScrolled.y + kept) * ratio - kept));
}

// ---- Drawing ----

void xVergoFrame::Draw(VPainter& ioPainter) {
    const VPoint scrolled = GetScrollOffset();
    VRect update(scrolled.x, scrolled.y, GetWidth(), GetHeight());
    update.Intersect(ioPainter.GetClipBounds());
    if (update.IsEmpty()) return;
    ioPainter.SetBackColor(kWhiteColor);
    ioPainter.EraseRect(update.left, update.top, update.width, update.height);
    DrawPage(fDocument, ioPainter,
             {.update = update, .pageLeft = GetPageOffset(), .hasFocus = HasFocus(), .picture = &fPicture});
    // Erasing took the caret's pixels within the clip along with the rest, so it is inverted once
    // more there and matches what fCaret believes to be on screen.
    fCaret.DrawIfOn(ioPainter);
}

// The document has changed since it was drawn: the caret goes from its old place before anything else.
void xVergoFrame::DocumentChanged(const xVergoDocumentChange& inChange) {
    fCaret.Hide();
    // Read before the content gets its new size, because FollowZoom needs the offset that belongs
    // to the old zoom.
    const VPoint scrolled = GetScrollOffset();
    if (inChange.parameters) ApplyViewOptions();
    if (inChange.size || inChange.parameters) FitContent(kRedrawLater);
    if (inChange.parameters) FollowZoom(scrolled);
    if (inChange.redraw) {
        const double zoom = fDocument.GetZoom();
        const xVergoBand& band = *inChange.redraw;
        const int32_t reach = int32_t(std::ceil(fDocument.GetLetterReach() * zoom));
        const int32_t top = std::max(0, int32_t(band.top * zoom) - reach);
        // Limited while still a double, so that a band with a very large bottom is cut before it
        // becomes an integer.
        const double bottom = std::min(double(GetContentHeight() + GetHeight()), band.bottom * zoom + reach);
        RedrawRect({0, top, std::max(GetContentWidth(), GetWidth()), std::max(0, int32_t(bottom) - top)},
                   inChange.isLater ? kRedrawMerged : kRedrawNow);
    }
    const bool isOfProgram = fDocument.IsInCommand() && !fArea.IsAsked();
    // Beyond this point the view scrolls and shows its caret. Without the focus it does so only if
    // it lost the keys to a deactivation, and the change doesn't come from a program's command.
    if (!HasFocus() && (!fGetsKeysBack || isOfProgram)) return; // a program leaves it to its reader
    if (inChange.caret) ScrollToCaret();
    if (inChange.picture) ScrollToPicture();
    ShowCaret();
    if (inChange.caret && HasFocus()) PlaceTextInput();
}

// ---- The caret ----

VRect xVergoFrame::GetCaretRect() const {
    const auto& caret = fDocument.GetPresentation().GetCaret();
    if (!caret) return {};
    const double zoom = fDocument.GetZoom();
    const auto left = int32_t(std::lround(caret->x * zoom)) - caret->isBehindRightToLeft; // beside the letter before it
    // At least one pixel high at any zoom, since an empty rectangle means that there is no caret.
    return {GetPageOffset() + left, int32_t(caret->y * zoom), 1, std::max(1, int32_t(caret->height * zoom))};
}

void xVergoFrame::ShowCaret() {
    const auto& caret = fDocument.GetPresentation().GetCaret();
    const bool isDue = caret && caret->isShown && HasFocus() && IsWindowActive();
    // An empty place hides it, so this may be called whenever focus, window or document have
    // changed, without asking first whether it is due.
    fCaret.Show(isDue ? GetCaretRect() : VRect(), isDue && caret->slanted);
}

VRect xVergoFrame::GetCaretOnScreen() const {
    VRect caret = GetCaretRect();
    // The screen's origin, seen from the content. If that is (-100, -50), a caret at 10, 20 stands
    // at 110, 70 on the screen.
    const VPoint origin = FromScreen({});
    caret.Offset(-origin.x, -origin.y);
    return caret;
}

// For the lists that input methods open beside it.
void xVergoFrame::PlaceTextInput() const {
    platform::Desktop::Current().PlaceTextInput(GetCaretOnScreen().ToPlatform());
}

std::optional<VRect> xVergoFrame::ShowSelection() {
    if (GetCaretRect().IsEmpty()) return std::nullopt;
    // Scrolling moves the caret on the screen, so it comes before the place is taken.
    ScrollToCaret();
    return GetCaretOnScreen();
}

// The top of a page, when the caret is in its first line.
std::optional<int32_t> xVergoFrame::FindTopAboveCaret() const {
    if (fDocument.GetParams().viewMode != xVergoDocParams::kPageView) return {};
    const xVergoLineSpot spot = LocateLine(fDocument, GetCaretEnd(fDocument).position);
    // Only the first line of the first column has nothing but the page's top above it.
    if (spot.column || spot.lineInColumn) return {};
    return ToContent(0, GetPageTop(fDocument, spot.page) - kPageGap).y;
}

// It stays away from the edges of the view. Where it can, a wide page keeps its left margin in sight, and what stands
// above the text comes with its first line.
void xVergoFrame::ScrollToCaret() {
    constexpr int32_t kMargin = 20, kBelow = 5;
    const VRect caret = GetCaretRect();
    if (!IsShown() || caret.IsEmpty()) return;
    const VPoint scrolled = GetScrollOffset();
    VPoint to = scrolled;
    if (caret.left < scrolled.x) to.x = caret.left - kMargin;
    if (caret.left > scrolled.x + GetWidth()) to.x = caret.left + kMargin - GetWidth();
    if (caret.top < scrolled.y) {
        to.y = caret.top - kBelow;
        // The page's top is taken only if the caret and the space below it still fit in the view
        // from there; otherwise the caret would be out of sight again.
        if (const auto top = FindTopAboveCaret(); top && caret.GetBottom() + kBelow <= *top + GetHeight()) to.y = *top;
    }
    // In a view 300 high, scrolled by 100, a caret that ends at 420 needs 425 and so scrolls to
    // 125.
    if (caret.GetBottom() + kBelow > scrolled.y + GetHeight()) to.y = caret.GetBottom() + kBelow - GetHeight();
    if (to != scrolled) SetScrollPosition(to.x, to.y);
}

// Only when nothing of it can be seen. One that stands on many pages is near anyway.
void xVergoFrame::ScrollToPicture() {
    constexpr int32_t kMargin = 20;
    const xVergoPicturesInPage& pictures = fDocument.GetPicturesInPage();
    const xVergoPictureInPage& picture = pictures.GetPicture(pictures.GetSelection());
    if (!IsShown() || picture.pageCode < 0) return;
    const int32_t top = GetPageTop(fDocument, picture.pageCode) + picture.top;
    const VPoint start = ToContent(picture.left, top), scrolled = GetScrollOffset();
    const VPoint end = ToContent(picture.left + picture.width, top + picture.height);
    const VRect seen(scrolled.x, scrolled.y, GetWidth(), GetHeight());
    // A picture that is partly in sight stays where it is. The max keeps the margin from leading
    // to a negative position near the top or left.
    if (!seen.Intersects({start.x, start.y, end.x - start.x, end.y - start.y}))
        SetScrollPosition(std::max(start.x - kMargin, 0), std::max(start.y - kMargin, 0));
}

// Now and then the host's method may do something. True: nothing else happens, or the view has gone meanwhile.
bool xVergoFrame::TellHostOfIdleTime() {
    static int64_t last = gSystem->GetTicks(); // of all views
    const int64_t now = gSystem->GetTicks();
    const int32_t interval = fDocument.GetOptions().idleInterval;
    // With an interval of 60 and a last call at 1000, the next is due at 1060. Should the ticks
    // fall behind the last call, it is due at once instead of waiting for them to catch up.
    if (now >= last && now - last < interval) return false;
    last = now;
    // The method may close the document and with it this view. The reference tells, and after a
    // true answer the caller must not touch its members.
    const VFrameRef self(*this);
    return fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kIdle, interval) || !self.Get();
}

void xVergoFrame::Idle(bool inPrepare) {
    // The host comes last in this test, as it is asked only for a view that is shown, and nothing
    // of the view may be used once it answers true.
    if (inPrepare || !IsShown() || TellHostOfIdleTime()) return;
    const bool isActive = IsWindowActive();
    // Acts once for each change of the window's state.
    if (std::exchange(fWasActive, isActive) != isActive) {
        isActive ? ShowCaret() : fCaret.Hide();
        if (fDocument.GetEngine().HasRangeSelected()) Redraw(kRedrawLater);
    }
    // Each showing sets the time of the next blink anew, so a caret that has just moved stays on
    // for a full interval.
    if (HasFocus() && fCaret.Blink()) fCaret.IsOn() ? fCaret.Hide() : ShowCaret();
}

// ---- Focus ----

void xVergoFrame::GainFocus() {
    fGetsKeysBack = false;
    VScrolledView::GainFocus();
    if (VFocusMgr* manager = GetFocusManager()) manager->MakeDefaultFocus(this);
    platform::Desktop::Current().BeginTextInput(false);
    // DrawPage is told whether the view has the focus, so a selected range must be drawn again
    // when that changes. The same holds in LoseFocus.
    if (fDocument.GetEngine().HasRangeSelected()) Redraw(kRedrawLater);
    ShowCaret();
}

void xVergoFrame::LoseFocus(VFrame* inNext) {
    fCaret.Hide();
    VScrolledView::LoseFocus(inNext);
    platform::Desktop::Current().EndTextInput();
    if (fDocument.GetEngine().HasRangeSelected()) Redraw(kRedrawLater);
}

void xVergoFrame::Activate(bool inActive) {
    if (!HasFocus()) return;
    // Remembers that the keys were here when the area became inactive, so that DocumentChanged
    // goes on following the caret meanwhile.
    fGetsKeysBack = !inActive;
    inActive ? platform::Desktop::Current().BeginTextInput(false) : platform::Desktop::Current().EndTextInput();
}

// ---- Keys and commands ----

VFrame::KeyAnswer xVergoFrame::KeyDown(VKeySwitch& ioKey) {
    return IsShown() && HandleAreaKey(*this, ioKey) ? kKeyHandled : kKeyPassedOn;
}

// What an input method has so far stands in the text, underlined, until it is replaced.
void xVergoFrame::ComposeText(const VString& inText, int32_t) {
    if (!fDocument.IsEditable()) return;
    xVergoUndo& undo = fDocument.GetUndo();
    // Whatever a program wrote since then stays, and so does what was shown.
    if (const auto composed = std::exchange(fComposed, {}); composed && composed->stamp == undo.GetStamp()) {
        // The same stamp means that the last action is still the composed text. It is taken out
        // without a trace, and the new version is typed in its place.
        undo.Retract();
        xVergoEngine& text = fDocument.GetEngine();
        if (text.GetTypingProperties() != composed->typing) text.SetTypingProperties(composed->typing);
    }
    if (inText.IsEmpty()) return;
    constexpr int32_t kDotted = 4;
    // Makes the composed text an action of its own. If it joined the typing before it, the next
    // Retract would remove those characters, too.
    undo.ClosePending();
    std::u16string text;
    AppendProperty(text, PROP_UNDERLINE, kDotted);
    text += ConvertTextToData(inText.CreateCFString());
    // Kept from before the underlined text is typed, to be put back if typing has left other
    // properties behind.
    const xVergoProperties typing = fDocument.GetEngine().GetTypingProperties();
    const StRoomToWrite room(fDocument);
    // Only text that went in is remembered; after a failure there is nothing to retract.
    if (!Edit(fDocument, [&](xVergoEngine& engine) { return engine.Type(text); }))
        fComposed = {undo.GetStamp(), typing};
}

// The edit commands are carried out here. The area knows the others, and what is chosen in a group.
intptr_t xVergoFrame::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    // Any command ends the run of typing, so that what is typed afterwards is undone separately.
    fDocument.GetUndo().ClosePending();
    return inCode >= VCommandMgr::kUndo && inCode <= VCommandMgr::kSelectAll
               ? fArea.ExecuteCommand(inCode)
               : VScrolledView::ReceiveMessage(inSender, inCode, inArgument);
}

void xVergoFrame::WheelStep(VClic& ioClick) {
    if (!ioClick.IsCommandKeyDown()) return VScrolledView::WheelStep(ioClick);
    // A quarter for each step: two steps lead from 1 to 1.5, and one from 4.9 stops at 5.
    fDocument.SetZoom(std::clamp(fDocument.GetZoom() + 0.25 * ioClick.GetWheelSteps(), 0.25, 5.0));
}
