/*
 * Implements the basic element of the view tree: its place, state, mouse handling, drops, focus
 * and commands. Questions about the window, the focus manager and commands climb from parent to
 * parent until one answers; at the top the answer is null, zero or false. Creation and SetParent
 * link a frame into its parent, and before a frame leaves for good FrameGone tells the chain
 * above. fOrigin caches the place in the window, so it has to follow changes of the bounds or the
 * parent.
 */
#include "views/VFrame.h"

#include "controls/VClic.h"
#include "controls/VCommand.h"
#include "controls/VFocusMgr.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"
#include "views/VCursor.h"
#include "views/VDragDrop.h"
#include "views/VView.h"

#include <cmath>

namespace oldpack {

VFrame::VFrame(VView* inParent)
    : VFrame(inParent, inParent ? VRect(0, 0, inParent->GetWidth(), inParent->GetHeight()) : VRect()) {}

VFrame::VFrame(VView* inParent, const VRect& inBounds) : fParent(inParent), fBounds(inBounds) {
    if (!fParent) return;
    fParent->AddChild(*this);
    fHidden = !fParent->IsShown();
    // Overrides in derived classes cannot run from a constructor, and the qualified names make
    // that plain. The origin comes first because Redraw marks the frame's place in the window.
    VFrame::UpdateOrigin();
    VFrame::Redraw(kRedrawLater);
}

VFrame::~VFrame() {
    fClosing = true;
    if (!fParent) return;
    // Told while the frame is still linked, so the parents hear of it before RemoveChild takes it
    // out.
    fParent->FrameGone(*this);
    fParent->RemoveChild(*this);
}

void VFrame::FrameGone(VFrame& inFrame) {
    if (fParent) fParent->FrameGone(inFrame);
}

VFrameRef::VFrameRef(VFrame& inFrame) {
    // Made for the first reference only; later ones share it.
    if (!inFrame.fSelf) inFrame.fSelf = std::make_shared<VFrame*>(&inFrame);
    fFrame = inFrame.fSelf;
}

// ---- Place ----

void VFrame::UpdateOrigin() {
    if (!fParent) return;
    const VPoint origin = fParent->GetOrigin(), scrolled = fParent->GetScrollOffset();
    // Window coordinates, with the parent's scrolling taken off: a parent at 100 scrolled by 50
    // puts a child with left 20 at 70.
    fOrigin = {origin.x + fBounds.left - scrolled.x, origin.y + fBounds.top - scrolled.y};
}

VPoint VFrame::GetScreenOrigin() const {
    const VPoint window = GetWindowPosition();
    return {window.x + fOrigin.x, window.y + fOrigin.y};
}

VPoint VFrame::FromWindow(const VPoint& inPoint) const {
    const VPoint scrolled = GetScrollOffset();
    // The frame's own scrolling is added here, as fOrigin holds only that of the parents: with an
    // origin of 70 and a scroll of 30, window place 100 is 60 inside.
    return {inPoint.x - fOrigin.x + scrolled.x, inPoint.y - fOrigin.y + scrolled.y};
}

VPoint VFrame::FromScreen(const VPoint& inPoint) const {
    const VPoint window = GetWindowPosition();
    return FromWindow({inPoint.x - window.x, inPoint.y - window.y});
}

VPoint VFrame::GetMouseLocal() const { return FromScreen(gSystem->GetGlobalMouse()); }

void VFrame::SetPosition(int32_t inX, int32_t inY, VRedraw inRedraw) {
    if (fBounds.left == inX && fBounds.top == inY) return;
    // The old place is marked before the move and the new one after it; otherwise the frame's old
    // image would stay behind.
    if (inRedraw) Redraw(kRedrawLater);
    fBounds.SetPosition(inX, inY);
    UpdateOrigin();
    Redraw(inRedraw);
}

void VFrame::SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) {
    if (fBounds.width == inWidth && fBounds.height == inHeight) return;
    // The old area is marked too, as a smaller frame uncovers part of it.
    if (IsShown() && inRedraw) Redraw(kRedrawLater);
    fBounds.SetSize(inWidth, inHeight);
    if (IsShown()) Redraw(inRedraw);
}

void VFrame::SetBoundsRect(const VRect& inBounds, VRedraw inRedraw) {
    SetPosition(inBounds.left, inBounds.top, inRedraw);
    SetSize(inBounds.width, inBounds.height, inRedraw);
}

int32_t VFrame::CompareByPosition(const VFrame& inOther) const {
    // Reading order: top decides, and left only between equal tops, so a frame at top 10, left 50
    // comes before one at top 20, left 0.
    const auto order = std::tie(fBounds.top, fBounds.left) <=> std::tie(inOther.fBounds.top, inOther.fBounds.left);
    return order < 0 ? -1 : order > 0;
}

// Within one focus manager it keeps the focus.
void VFrame::SetParent(VView* inParent) {
    if (fParent == inParent) return;
    // Asked before fParent changes, since GetFocusManager climbs through the old parent. Two
    // places without a manager also count as staying.
    const bool stays = inParent && inParent->GetFocusManager() == GetFocusManager();
    if (fParent) {
        if (!stays) fParent->FrameGone(*this);
        // Has to come before the unlinking, because the request travels through the old parent.
        Redraw(kRedrawLater);
        fParent->RemoveChild(*this);
    }
    fParent = inParent;
    if (!fParent) return;
    fParent->AddChild(*this);
    // The manager is called directly, because the frame's own SetFocusable returns early when its
    // flag does not change.
    if (VFocusMgr* manager = GetFocusManager(); manager && !stays && fFocusable) manager->SetFocusable(*this, true);
    SetHidden(!fParent->IsShown());
    UpdateOrigin();
    Redraw(kRedrawLater);
}

VFrame* VFrame::Clone(VView& inParent, VPainter* inPainter) const {
    // Makes a plain VFrame. A derived class needs its own version to keep its type and its own
    // fields, as VFrameTextEdit has.
    VFrame& copy = inParent.Make<VFrame>();
    copy.CopyFrom(*this, inPainter);
    return &copy;
}

void VFrame::CopyFrom(const VFrame& inSource, VPainter*) {
    fBounds = inSource.fBounds;
    fOrigin = inSource.fOrigin;
    fVisible = inSource.fVisible;
    fEnabled = inSource.fEnabled;
    fAcceptsTarget = inSource.fAcceptsTarget;
    fLookKind = inSource.fLookKind;
    fCursorID = inSource.fCursorID;
    fResourceID = inSource.fResourceID;
    // Goes through the setter so that the copy's focus manager hears of it. The parent, the hidden
    // state and the references are not copied.
    SetFocusable(inSource.fFocusable);
    if (!inSource.fTitle.IsEmpty()) SetTitle(inSource.fTitle);
}

// ---- Window ----

VWindow* VFrame::GetParentWindow() const { return fParent ? fParent->GetParentWindow() : nullptr; }
platform::Port* VFrame::GetWindowPort() const { return fParent ? fParent->GetWindowPort() : nullptr; }
VPoint VFrame::GetWindowPosition() const { return fParent ? fParent->GetWindowPosition() : VPoint(); }
bool VFrame::HasGrowBox() const { return fParent && fParent->HasGrowBox(); }
bool VFrame::IsWindowActive() const { return fParent && fParent->IsWindowActive(); }

bool VFrame::TouchesGrowBox() const {
    constexpr int32_t near = 2;
    const platform::Port* port = HasGrowBox() ? GetWindowPort() : nullptr;
    if (!port) return false;
    const VRect bounds = GetWindowBounds();
    // The lower right corner may lie up to two pixels to either side of the port's corner.
    return std::abs(bounds.GetRight() - port->Bounds().right) <= near &&
           std::abs(bounds.GetBottom() - port->Bounds().bottom) <= near;
}

// ---- State ----

void VFrame::SetVisible(bool inVisible) {
    if (fVisible == inVisible) return;
    // fVisible is the frame's own wish, while fHidden says that a parent is not shown.
    fVisible = inVisible;
    SetHidden(fHidden); // tells what lies inside
    Redraw(kRedrawLater);
}

void VFrame::SetTitle(const VString& inTitle) {
    fTitle.FromString(inTitle);
    if (IsShown()) Redraw(kRedrawLater);
}

// ---- Mouse ----

bool VFrame::DispatchClick(VClic& ioClick) {
    if (ioClick.IsUp()) return ioClick.IsContext() ? ContextMouseUp(ioClick) : MouseUp(ioClick);
    return ioClick.IsContext() ? ContextClick(ioClick) : MouseDown(ioClick);
}

void VFrame::WheelStep(VClic& ioClick) {
    constexpr int32_t smallest = 5, pixels = 48;
    if (fBounds.height <= smallest) return;
    // Two steps ask for -96 pixels, down or, with Shift, across. The request climbs until a frame
    // that scrolls takes it.
    const int32_t distance = -pixels * ioClick.GetWheelSteps();
    ioClick.IsShiftKeyDown() ? RequestScroll(distance, 0) : RequestScroll(0, distance);
}

void VFrame::RequestScroll(int32_t inDX, int32_t inDY) {
    if (fParent) fParent->RequestScroll(inDX, inDY);
}

void VFrame::MouseMoved(const VPoint& inPoint, bool inEntered) {
    inEntered ? AdjustCursor(inPoint) : MouseMovedWithin(inPoint);
}

void VFrame::AdjustCursor(const VPoint&) { gCursor->Set(GetCursorID()); }

VFrame* VFrame::HitTest(const VPoint& inPoint) { return IsShown() && ContainsLocalPoint(inPoint) ? this : nullptr; }

VFrame* VFrame::FindTarget(const VPoint&, bool inAcceptingOnly) {
    return IsShown() && (fAcceptsTarget || !inAcceptingOnly) ? this : nullptr;
}

// ---- Drops ----

VFrame* VFrame::FindDropTarget(VDragDropDragger& ioDrag, const VPoint& inPoint) {
    const VDragDropProperties* takes = IsShown() ? GetDragDropProperties() : nullptr;
    if (!takes || !takes->actions) return nullptr;
    // The zone may reach beyond the frame: a width of 100 with 4 on the left and right gives a
    // zone from -4 that is 108 wide.
    const VRect zone(-takes->left, -takes->top, GetWidth() + takes->left + takes->right,
                     GetHeight() + takes->top + takes->bottom);
    return zone.Contains(inPoint) && CanAcceptDrop(ioDrag, inPoint) ? this : nullptr;
}

bool VFrame::CanAcceptDrop(VDragDropDragger& ioDrag, const VPoint&) {
    const VDragDropProperties* takes = GetDragDropProperties();
    return takes && takes->CanAccept(ioDrag);
}

// ---- Focus ----

VFocusMgr* VFrame::GetFocusManager() const { return fParent ? fParent->GetFocusManager() : nullptr; }

void VFrame::SetFocusable(bool inFocusable) {
    if (fFocusable == inFocusable) return;
    fFocusable = inFocusable;
    // Without a manager only the flag is kept; SetParent reports it once the frame gets under one.
    if (VFocusMgr* manager = GetFocusManager()) manager->SetFocusable(*this, inFocusable);
}

bool VFrame::HasFocus() const {
    const VFocusMgr* manager = GetFocusManager();
    return manager && manager->GetFocus() == this;
}

bool VFrame::RequestFocus() {
    if (HasFocus()) return true;
    VFocusMgr* manager = GetFocusManager();
    return manager && manager->Request(*this);
}

void VFrame::GainFocus() {
    // The manager learns of the change here, so an override has to call this version as well. The
    // same goes for LoseFocus.
    if (VFocusMgr* manager = GetFocusManager()) manager->FocusTaken(*this);
}

void VFrame::LoseFocus(VFrame*) {
    if (VFocusMgr* manager = GetFocusManager()) manager->FocusGivenUp(*this);
}

// ---- Editing ----

void VFrame::GetUndoName(VString& outName) const { gPlugInResFile->GetString(outName, kUndoNames, kUndoName); }
void VFrame::GetRedoName(VString& outName) const { gPlugInResFile->GetString(outName, kUndoNames, kRedoName); }

// ---- Messages and commands ----

intptr_t VFrame::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    // Climbs until an override handles the code; 0 means that nobody did.
    return fParent ? fParent->ReceiveMessage(inSender, inCode, inArgument) : 0;
}

// The state, name and value methods below all look up their command here. A number without a
// command gives 0 or an empty text, and setting does nothing.
VCommand* VFrame::GetCommand(int32_t inNumber) const { return fParent ? fParent->GetCommand(inNumber) : nullptr; }

const VShortcut* VFrame::GetShortcutForCommand(int32_t inNumber) const {
    return fParent ? fParent->GetShortcutForCommand(inNumber) : nullptr;
}

uint8_t VFrame::GetCommandState(int32_t inNumber) const {
    const VCommand* command = GetCommand(inNumber);
    return command ? command->GetState() : 0;
}

void VFrame::GetCommandName(int32_t inNumber, VString& outName) const {
    // Cleared first, so an unknown command does not leave the caller's old text in place.
    outName.ClearText(false);
    if (const VCommand* command = GetCommand(inNumber)) outName.AppendString(command->GetName());
}

int32_t VFrame::GetCommandLong(int32_t inNumber) const {
    const VCommand* command = GetCommand(inNumber);
    return command ? command->GetValueLong() : 0;
}

void VFrame::GetCommandString(int32_t inNumber, VString& outText) const {
    outText.ClearText(false);
    if (const VCommand* command = GetCommand(inNumber)) command->GetValueString(outText);
}

void VFrame::SetCommandState(int32_t inNumber, uint8_t inState, VRedraw inWhen) {
    if (VCommand* command = GetCommand(inNumber)) command->SetState(inState, inWhen);
}

void VFrame::SetCommandName(int32_t inNumber, const VString& inName) {
    if (VCommand* command = GetCommand(inNumber)) command->SetName(inName);
}

void VFrame::SetCommandLong(int32_t inNumber, int32_t inValue, VRedraw inWhen) {
    if (VCommand* command = GetCommand(inNumber)) command->SetValueLong(inValue, inWhen);
}

void VFrame::SetCommandValue(int32_t inNumber, const VString& inText, VRedraw inWhen) {
    if (VCommand* command = GetCommand(inNumber)) command->SetValue(inText, inWhen);
}

} // namespace oldpack
