/*
 * Ties a tree of views to a desktop window, which is either made and kept here or belongs to the
 * host and is known by its reference. Desktop events enter through HandleEvent, are turned into
 * clicks and keys in the window's own coordinates, and go on to the views or to the view that has
 * the focus. Drawing goes through a single painter that GetPainter lends and ReleasePainter takes
 * back. Messages and commands pass to the owner, and a list of windows leads from a desktop
 * reference back to its object.
 */
#include "views/VWindow.h"

#include "controls/VClic.h"
#include "controls/VKeySwitch.h"
#include "host/VPackage.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

// All windows, the newest last.
static std::vector<VWindow*>& AllWindows() {
    static std::vector<VWindow*> windows;
    return windows;
}

VWindow::VWindow(VFrame* inOwner, const platform::WindowSetup& inSetup)
    : VView(nullptr), fOwnWindow(platform::Desktop::Current().NewWindow(inSetup, *this)), fOwner(inOwner) {
    if (fOwnWindow) fWindow = fOwnWindow->GetRef();
    // Starts out as hidden: SetVisible does nothing when the flag already agrees, so this must be
    // false for the first SetVisible(true) to show the desktop window.
    fVisible = false;
    Register();
}

VWindow::VWindow(VFrame* inOwner, platform::WindowRef inHostWindow)
    : VView(nullptr), fWindow(inHostWindow), fOwner(inOwner) {
    Register();
}

void VWindow::Register() {
    VWindow::UpdateOrigin();
    AllWindows().push_back(this);
}

VWindow::~VWindow() {
    Close();
    std::erase(AllWindows(), this);
}

VWindow* VWindow::Find(platform::WindowRef inWindow) {
    const auto& windows = AllWindows();
    // From the newest back: if several objects share one host window, the last one made is found.
    const auto found = std::find_if(windows.rbegin(), windows.rend(),
                                    [inWindow](const VWindow* window) { return window->fWindow == inWindow; });
    return inWindow && found != windows.rend() ? *found : nullptr;
}

// ---- Place ----

void VWindow::UpdateOrigin() {
    if (const platform::Window* window = GetDesktopWindow()) {
        const platform::Rect& bounds = window->GetBounds();
        fBounds = VRect(bounds);
    }
    VView::UpdateOrigin();
}

VPoint VWindow::GetWindowPosition() const {
    const platform::Window* window = GetDesktopWindow();
    return window ? VPoint(window->GetBounds().left, window->GetBounds().top) : VPoint();
}

void VWindow::SetPosition(int32_t inX, int32_t inY, VRedraw) {
    // The host decides where its own window lies, so the call just reads the place back.
    if (!IsOwn()) return UpdateOrigin();
    fBounds.SetPosition(inX, inY);
    fOwnWindow->SetBounds(fBounds.ToPlatform());
}

void VWindow::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    if (!IsOwn()) return UpdateOrigin();
    fBounds.SetSize(inWidth, inHeight);
    fOwnWindow->SetBounds(fBounds.ToPlatform());
    FillWithChild(inRedraw);
}

void VWindow::FillWithChild(VRedraw inRedraw) {
    // A sole child fills the window; several keep their places. Its bounds start at 0, 0 because
    // fBounds is on the desktop while children are placed within the window.
    if (GetChildren().size() == 1) GetChildren()[0]->SetBoundsRect({0, 0, GetWidth(), GetHeight()}, inRedraw);
}

void VWindow::BringToFront() {
    if (platform::Window* window = GetDesktopWindow()) window->BringToFront();
}

void VWindow::SetVisible(bool inVisible) {
    if (fVisible == inVisible) return;
    fVisible = inVisible;
    SetHidden(fHidden);
    if (fOwnWindow) fOwnWindow->SetVisible(inVisible);
    if (inVisible) Redraw(kRedrawLater); // what changed while nobody saw it was not drawn
}

void VWindow::SetTitle(const VString& inTitle) {
    VView::SetTitle(inTitle);
    if (fOwnWindow) fOwnWindow->SetTitle(inTitle.CreateCFString());
}

bool VWindow::IsWindowActive() const {
    const platform::Window* window = GetDesktopWindow();
    // A window that can't be active itself counts as active while its owner does; without an owner
    // it doesn't.
    return window && (window->IsActive() || (!window->CanBeActive() && fOwner && fOwner->IsWindowActive()));
}

// ---- Drawing ----

platform::Port* VWindow::GetWindowPort() const {
    platform::Window* window = GetDesktopWindow();
    return window ? &window->GetPort() : nullptr;
}

void VWindow::InvalidateWindowRect(const VRect& inWindowRect, bool inIsDrawn) {
    platform::Window* window = GetDesktopWindow();
    if (!window) return;
    const platform::Region region(inWindowRect.ToPlatform());
    inIsDrawn ? window->Validate(region) : window->Invalidate(region);
}

void VWindow::PresentWindowRect(const VRect& inWindowRect) {
    if (platform::Window* window = GetDesktopWindow()) window->Present(platform::Region(inWindowRect.ToPlatform()));
}

// Lends the painter to one user at a time. A nested call gets null, as does one without a desktop
// window, so the result must be tested; each painter lent needs a ReleasePainter, or later calls
// keep getting null.
VPainter* VWindow::GetPainter() {
    platform::Port* port = GetWindowPort();
    if (fPainterInUse || !port) return nullptr;
    fClipBefore = port->Clip();
    port->SetClip(platform::Region(port->Bounds()));
    fPainter = std::make_unique<VScreenPainter>(port);
    if (const int16_t look = GetResolvedLook(); look != kInheritedLook) fPainter->SetLook(look);
    fPainterInUse = true;
    return fPainter.get();
}

// In the middle of an update, the host goes on with its own.
void VWindow::ReleasePainter() {
    // The painter ends first, so that nothing it still does to the port can disturb the clip put
    // back after it.
    fPainter.reset();
    if (platform::Port* port = GetWindowPort()) port->SetClip(fClipBefore);
    fPainterInUse = false;
}

void VWindow::DrawWaiting() {
    const platform::Window* window = GetDesktopWindow();
    if (!window || window->GetUpdate().IsEmpty()) return;
    const VRegion waiting(window->GetUpdate());
    for (VFrame* child : GetChildren()) child->RedrawRegion(waiting, kRedrawNow);
}

void VWindow::DrawUpdate() {
    const platform::Region update = fOwnWindow->TakeUpdate();
    VPainter* painter = GetPainter();
    if (!painter) return;
    // Narrows the whole-port clip set by GetPainter to what needs drawing. The buffer must be
    // flushed into the port before Present, which shows the same region.
    painter->GetPort().SetClip(update);
    painter->BeginBuffering(*this);
    DrawTree(*painter);
    painter->FlushBuffer(false);
    ReleasePainter();
    fOwnWindow->Present(update);
}

// ---- Focus, messages and commands ----

void VWindow::GainFocus() {
    GetFocusManager()->Activate();
    ActivateTree(true);
}

void VWindow::LoseFocus(VFrame*) {
    // The reverse of GainFocus, so the views hear of both changes while the focus manager is
    // active.
    ActivateTree(false);
    GetFocusManager()->Deactivate();
}

// What takes the keys here joins the others there.
void VWindow::SetFocusManager(VFocusMgr* inManager) {
    if (inManager) inManager->TakeOver(*GetFocusManager());
    fSharedFocusMgr = inManager;
}

void VWindow::FrameGone(VFrame& inFrame) { GetFocusManager()->FrameGone(inFrame); }

intptr_t VWindow::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    return fOwner ? fOwner->ReceiveMessage(inSender, inCode, inArgument) : 0;
}

VCommand* VWindow::GetCommand(int32_t inNumber) const { return fOwner ? fOwner->GetCommand(inNumber) : nullptr; }

bool VWindow::DispatchClick(VClic& ioClick) {
    VFrame* focus = ioClick.IsUp() ? nullptr : GetFocusManager()->GetFocus();
    // A focus in another window is elsewhere too, since a manager can be shared. If the focused
    // view refuses to let go, the press is reported as handled and reaches no view; releases skip
    // the question.
    const bool isElsewhere = focus && !(focus->GetParentWindow() == this && focus->GetWindowBounds().Contains(ioClick));
    if (isElsewhere && !focus->CanFocusLeave()) return true;
    return VView::DispatchClick(ioClick);
}

// ---- Events ----

void VWindow::HandleEvent(const platform::Event& inEvent) {
    using platform::Event;
    const VPackage::StDispatch dispatch(gPackage); // a bar may close its own area
    const VFrameRef self(*this);                   // any of these may end it
    // With the window at 100 and the event at 130, the click is at 30.
    const VPoint where(inEvent.where.x - fBounds.left, inEvent.where.y - fBounds.top);
    const bool isUp = inEvent.kind == Event::kMouseUp;
    const uint16_t modifiers = inEvent.modifiers | (inEvent.secondary ? platform::kControlModifier : 0);
    VClic click(where, inEvent.when, isUp, modifiers, int16_t(inEvent.steps));
    switch (inEvent.kind) {
    case Event::kMouseDown: click.UpdateClickCount(); [[fallthrough]];
    case Event::kMouseUp:
        IdleTree(true);
        if (self.Get()) DispatchClick(click);
        if (self.Get() && !isUp) fMouse.CatchUp(*this);
        return;
    case Event::kMouseMoved: return fMouse.Move(*this, click, platform::Desktop::Current().Input().primaryDown);
    case Event::kWheel: return DispatchWheel(click);
    case Event::kCompose:
    case Event::kText:
        // Plain text first empties the focused view's composition, then arrives as keys below;
        // composed text stops here.
        if (VFrame* focus = GetFocusManager()->GetFocus())
            focus->ComposeText(VText(inEvent.kind == Event::kCompose ? inEvent.text : u""), inEvent.caret);
        if (inEvent.kind == Event::kCompose) return;
        [[fallthrough]];
    case Event::kKeyDown:
        // A key may close the window, so it is looked for again before the next one.
        for (VKeySwitch& key : VKeySwitch::AllFromEvent(inEvent))
            if (self.Get()) KeyDown(key);
        return;
    case Event::kUpdate: return DrawUpdate();
    case Event::kActivated: return GainFocus();
    case Event::kDeactivated: return LoseFocus(nullptr);
    case Event::kResized:
        UpdateOrigin();
        FillWithChild(kRedrawLater);
        return BoundsChanged();
    case Event::kCloseRequested: return CloseRequested();
    default: return;
    }
}

} // namespace oldpack
