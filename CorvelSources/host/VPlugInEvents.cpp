// What the host tells an area.
#include "VExpandedWindow.h"
#include "controls/VClic.h"
#include "controls/VMenuBar.h"
#include "controls/VMenuToolBar.h"
#include "host/VEngine.h"
#include "host/VPackage.h"
#include "host/VPlugIn.h"
#include "system/VSystem.h"

#include "Platform/desktop/Keyboard.h"

#include <algorithm>

namespace oldpack {

// A new area is activated and loads its document at once. A restored one is only built here and
// answers kQoReadyToLoad; its document comes with a later kQoLoad, which calls LoadDocument.
void VPlugIn::Open(QoEventRecord& ioEvent) {
    const bool isRestored = ioEvent.what == kQoRestoreArea;
    // The saved look is one higher than the look to set: a stored 3 gives 2.
    const int32_t look = isRestored && ioEvent.savedState ? ioEvent.savedState->look - 1 : gEngine->GetCurrentPort();
    SetLookKind(int16_t(look));
    InitArea(GetSavedData(ioEvent));
    if (isRestored) {
        ioEvent.modifiers = kQoReadyToLoad;
        return;
    }
    ActivateTree(true);
    LoadDocument();
    ScheduleRedraw();
}

void VPlugIn::LoadDocument() {
    if (GetDocMgr().IsBound()) GetDocMgr().OpenDocument();
}

// What is kept in a field was saved before.
bool VPlugIn::AgreesToClose(bool inMustClose) {
    // A bound document closes without a question, except when the close is forced while changes
    // are unsaved.
    if (GetDocMgr().IsBound() && !(inMustClose && GetDocMgr().HasUnsaved())) return true;
    // A second request that arrives while CanClose still runs gets inMustClose as its answer: a
    // forced close goes ahead, an optional one is refused.
    if (std::exchange(fAsksToClose, true)) return inMustClose; // nobody is asked twice at once
    // CanClose stands first so that it runs even when the close is forced; its answer then no
    // longer matters.
    const bool agrees = CanClose(!inMustClose) || inMustClose;
    fAsksToClose = false;
    return agrees;
}

// The message brings the kind of request and takes back kQoStays if the area refuses. kQoMayClose
// only asks, kQoHasAgreed closes without asking again, and kQoMustClose asks but closes whatever
// the answer is.
void VPlugIn::RequestClose(QoEventRecord& ioEvent) {
    IdleTree(true);
    const int32_t request = ioEvent.message;
    // CanFocusLeave is called before the kind of request is looked at, so a value still being
    // typed is dealt with even when the area must close.
    const bool isTypingDone = CanFocusLeave() || request == kQoMustClose; // a size in a box is a change, too
    if (request != kQoHasAgreed && !(isTypingDone && AgreesToClose(request == kQoMustClose))) {
        ioEvent.message = kQoStays;
        return;
    }
    if (IsClosing() || request == kQoMayClose) return; // it may have been closed while its user was asked
    fFocusMgr.Deactivate();
    CloseArea();
    Close();
}

void VPlugIn::HandleIdle() {
    if (IsBelowMinimumSize()) return;
    IdleTree(false);
    // A time of 0 means that no redraw is due; otherwise the collected region waits until the tick
    // count reaches fRedrawTime.
    if (!fRedrawTime || gSystem->GetTicks() < fRedrawTime) return;
    // Cleared before the work below, so that a time set anew during it is kept for a later idle
    // event.
    fRedrawTime = 0;
    if (HasFocus()) UpdateEditCommands(false);
    // The region is moved out first: anything added to fToRedraw during the loop goes into an
    // empty region, not into the one being walked.
    const VRegion region = std::exchange(fToRedraw, {});
    for (const platform::Rect& rect : region.ToPlatform().Rects()) InvalidateWindowRect(VRect(rect), false);
}

void VPlugIn::HandleActivation(const QoAreaBlock& inBlock, bool inActive) {
    QoEventRecord& ioEvent = *inBlock.event;
    if (!fExpandedWindow && inBlock.bounds) FollowBounds(inBlock); // they may have made room for the keys
    if (IsBelowMinimumSize()) {
        ioEvent.message = kQoNotHandled;
        return;
    }
    IdleTree(true);
    // Only an event with 1 in when switches the whole tree; with another value just the focus
    // changes.
    if (ioEvent.when == 1) ActivateTree(inActive);
    // A focus that can't be taken, or below can't be given up, is reported in the message; if all
    // goes well the message stays as it came.
    if (inActive && !HasFocus()) CanTakeFocus() ? GainFocus() : void(ioEvent.message = kQoNotHandled);
    if (!inActive) CanFocusLeave() ? LoseFocus(nullptr) : void(ioEvent.message = kQoKeepsFocus);
}

// ---- Mouse ----

static VClic ClickOf(const QoEventRecord& inEvent, const VPoint& inOrigin) {
    // A press of the secondary button is passed on as a click with the control key held, so frames
    // need to test only the modifier.
    const uint16_t modifiers = inEvent.modifiers | (inEvent.secondary ? platform::kControlModifier : 0);
    // The message counts wheel steps only in a wheel event; in others it has another use and must
    // not be read as steps.
    const int16_t steps = int16_t(inEvent.what == kQoWheel ? inEvent.message : 0);
    return {{inEvent.where.x - inOrigin.x, inEvent.where.y - inOrigin.y},
            inEvent.time,
            inEvent.what == kQoMouseUp,
            modifiers,
            steps};
}

void VPlugIn::HandleClick(QoEventRecord& ioEvent) {
    // An area too small to work in reacts to the release of the button alone, by asking for its
    // expanded window.
    if (IsBelowMinimumSize()) return ioEvent.what == kQoMouseUp ? RequestExpandedWindow() : void();
    VClic click = ClickOf(ioEvent, fOrigin);
    if (!click.IsUp()) click.UpdateClickCount();
    IdleTree(true);
    if (!click.IsUp()) UpdateCommands(); // a menu may be what is pressed
    DispatchClick(click);
    if (!click.IsUp()) fMouse.CatchUp(*this);
    ScheduleRedraw();
    ioEvent.message = kQoConsumed;
}

void VPlugIn::HandleMouseMove(const QoEventRecord& inEvent) {
    // Unlike a click, the move is passed on with its point as the host gave it, with no origin
    // subtracted.
    if (!IsBelowMinimumSize()) fMouse.Move(*this, ClickOf(inEvent, {}), gSystem->EventButtonStillDown(false));
}

void VPlugIn::HandleDrag(QoEventRecord& ioEvent) {
    if (!ioEvent.drag) return;
    // Phase 1 ends the drag over this area: fDrop is told, and no answer is written.
    if (ioEvent.drag->phase == 1) return fDrop.Leave();
    VDragDropDragger drag(*ioEvent.drag);
    if (ioEvent.what == kQoFillDrag) return FillDrag(drag);
    const VPoint where = FromScreen({ioEvent.drag->point.x, ioEvent.drag->point.y});
    if (ioEvent.what == kQoDrop)
        fDrop.Drop(*this, drag, where);
    else if (!fDrop.Move(*this, drag, where))
        drag.Refuse();
    // The answer is read from the drag itself, so a refusal made inside fDrop counts as much as
    // the one above.
    ioEvent.modifiers = drag.IsRefused() ? kQoNo : kQoYes;
}

// ---- Keys ----

// To the focused frame, then to the area, then to whatever command the key stands for.
VFrame::KeyAnswer VPlugIn::TypeKey(VKeySwitch& ioKey) {
    KeyAnswer answer = fFocusMgr.HandleKeyDown(ioKey, false);
    // If the area itself has the focus, it has already seen the key through fFocusMgr; a second
    // KeyDown would handle the key twice.
    if (answer == kKeyPassedOn && fFocusMgr.GetFocus() != this) answer = KeyDown(ioKey);
    return answer == kKeyPassedOn ? RunShortcut(ioKey) : answer;
}

VFrame::KeyAnswer VPlugIn::RunShortcut(const VKeySwitch& inKey) {
    // If several shortcuts match the key, the first in fShortcuts wins.
    const auto found = std::ranges::find_if(fShortcuts, [&](const VShortcut* each) { return each->Matches(inKey); });
    if (found == fShortcuts.end()) return kKeyPassedOn;
    const int32_t number = (*found)->GetCommand();
    // The states are brought up to date before the test below, which would otherwise judge the
    // command by an old state.
    UpdateCommands();
    VCommand* command = GetCommand(number);
    // A key whose command can't run is swallowed, so that it does not end up as text. It is passed
    // on only if the command is disabled and GetHostMode() is not zero.
    if (!command || command->GetState() != 1)
        return IsCommandDisabled(number) && gEngine->GetHostMode() ? kKeyPassedOn : kKeyHandled;
    // The value is flipped before the message goes out, so the receiver finds the new value in the
    // command.
    if ((*found)->Toggles()) command->SetValueLong(!command->GetValueLong(), kRedrawLater);
    ReceiveMessage(this, number, 0);
    return kKeyHandled;
}

// F10 opens the first menu, the option key with the letter of its title any of them.
bool VPlugIn::OpenMenuByKey(const QoEventRecord& inEvent) {
    constexpr uint16_t kKeys = platform::kCommandModifier | platform::kOptionModifier | platform::kShiftModifier;
    // Modifiers outside kKeys are ignored: F10 with the control key still counts as plain F10,
    // while F10 with shift does not.
    const uint16_t modifiers = inEvent.modifiers & kKeys;
    const bool isF10 = inEvent.key == platform::kF10Key && !modifiers;
    if (!isF10 && (modifiers != platform::kOptionModifier || !inEvent.text || !*inEvent.text)) return false;
    const VMenuToolBar* menus = GetMenuToolBar();
    if (!menus || !menus->IsShown()) return false;
    UpdateCommands();
    VMenuBar& bar = menus->GetMenuBar();
    const char16_t latin = platform::Keyboard::Current().Translate(inEvent.key, 0); // the text may be of another script
    // The typed character is tried first, and the key's plain character only if no menu answers to
    // it, so at most one menu opens.
    if (!isF10) return bar.OpenMenuOf(VStr<1>(inEvent.text)) || bar.OpenMenuOf(VStr<1>({&latin, 1}));
    bar.Open();
    return true;
}

// A letter that the option key leaves as it is was meant for a menu or a shortcut, not for the text.
static bool IsNoText(const QoEventRecord& inEvent) {
    // Space and control characters such as tab and return are left out, so with the option key
    // they still go through TypeKey.
    if (!(inEvent.modifiers & platform::kOptionModifier) || !inEvent.text || *inEvent.text <= ' ') return false;
    // The same key is translated again without the option key. If option with G types a sign of
    // its own, the results differ and it is text; if it still types g, they agree and it is not.
    const auto others = uint16_t(inEvent.modifiers & ~platform::kOptionModifier);
    return platform::Keyboard::Current().Translate(inEvent.key, others) == *inEvent.text;
}

static int32_t ToAreaAnswer(VFrame::KeyAnswer inAnswer) {
    switch (inAnswer) {
    case VFrame::kKeyHandled: return kQoConsumed;
    case VFrame::kTabLeaves: return kQoTabLeaves;
    case VFrame::kShiftTabLeaves: return kQoShiftTabLeaves;
    // A key that was passed on lands here, which leaves it to the host.
    default: return kQoNotHandled;
    }
}

// A key that types several characters types them one by one.
void VPlugIn::HandleKey(QoEventRecord& ioEvent) {
    if (IsBelowMinimumSize()) {
        ioEvent.message = kQoNotHandled;
        return;
    }
    IdleTree(true);
    // A key that types nothing still gets one pass through the loop, with character 0; an empty
    // string would keep it from every handler.
    const std::u16string typed = ioEvent.text && *ioEvent.text ? ioEvent.text : std::u16string(1, u'\0');
    // The reference is copied now, because a menu or key handler may delete the area, and GetRef()
    // could then no longer be called.
    const QoAreaRef self = GetRef();
    KeyAnswer answer = kKeyHandled;
    if (OpenMenuByKey(ioEvent)) {
        if (gPackage->FindArea(self)) ScheduleRedraw();
        ioEvent.message = kQoConsumed;
        return;
    }
    for (const char16_t character : typed) {
        VKeySwitch key = VKeySwitch::FromEvent(character, ioEvent.key, ioEvent.modifiers);
        answer = IsNoText(ioEvent) ? RunShortcut(key) : TypeKey(key);
        // The area is gone, so neither its members nor the event may be touched from here on.
        if (!gPackage->FindArea(self)) return;
    }
    for (VDockBar* bar : GetBars()) bar->KeyTyped();
    ScheduleRedraw();
    // Only the answer to the last character is reported, even if an earlier one was handled
    // differently.
    ioEvent.message = ToAreaAnswer(answer);
}

void VPlugIn::HandleText(const QoEventRecord& inEvent) {
    VFrame* focus = fFocusMgr.GetFocus();
    if (!focus) return;
    // Text being composed is shown by the focused frame. When the final text arrives, the
    // composition is emptied first; otherwise it would stand beside the characters typed below.
    focus->ComposeText(VText(inEvent.what == kQoCompose ? inEvent.text : u""), inEvent.message);
    if (inEvent.what == kQoCompose) return;
    // The final text is replayed as a key press on a copy of the event, so it takes the same path
    // as typed characters; the answer in the copy is dropped.
    QoEventRecord typed = inEvent;
    typed.what = kQoKeyDown;
    HandleKey(typed);
}

// ---- Edit commands ----

void VPlugIn::HandleEditCommand(int32_t inCommand) {
    IdleTree(true);
    // The state tested below must fit the present focus and selection, which may have changed
    // since the last update.
    UpdateEditCommands(false);
    const VCommand* command = GetCommand(inCommand);
    if (!command || command->GetState() != 1) return;
    ScheduleRedraw();
    VFrame* target = fFocusMgr.GetFocus();
    const bool isUndo = inCommand == VCommandMgr::kUndo || inCommand == VCommandMgr::kRedo;
    // Undo and redo go to the focused frame if it handles them itself, else to the area if that
    // does, else to nobody. The other commands go straight to the focused frame.
    if (isUndo && !(target && target != this && target->HandlesUndo())) target = HandlesUndo() ? this : nullptr;
    if (target) target->ReceiveMessage(this, inCommand, 0);
}

// ---- Drawing ----

void VPlugIn::FollowBounds(const QoAreaBlock& inBlock) {
    // Done before the early return, so the window's origin is refreshed even when the bounds are
    // unchanged.
    if (fWindow) fWindow->UpdateOrigin();
    const VRect bounds = BoundsIn(inBlock);
    if (bounds == GetBounds()) return;
    fBounds.SetPosition(bounds.left, bounds.top);
    UpdateOrigin();
    SetSize(bounds.width, bounds.height, kNoRedraw);
}

void VPlugIn::DrawArea(const QoAreaBlock& inBlock) {
    // Only an event with 0 in when draws. 1 and 2 are accepted without drawing, and other values
    // are answered as not handled.
    if (const auto when = inBlock.event->when) {
        if (when != 1 && when != 2) inBlock.event->message = kQoNotHandled;
        return;
    }
    FollowBounds(inBlock);
    const std::unique_ptr<VPainter> painter = NewPainter(inBlock);
    if (!painter) return;
    // What is about to be drawn need not be invalidated again, so it leaves the region that
    // HandleIdle works through.
    fToRedraw.Difference(VRegion(painter->GetPort().Clip()));
    painter->BeginBuffering(*this);
    DrawTree(*painter);
    painter->FlushBuffer(false);
}

// A form that a program looks at meanwhile has a caption in the area's place.
bool VPlugIn::HandleFormEvent(const QoAreaBlock& inBlock) {
    // True means that the event is finished. A resize is swallowed because the area now follows
    // its expanded window, and the form's bounds would give it the wrong size.
    switch (inBlock.event->what) {
    case kQoResize: return true;
    case kQoDraw:
        if (const std::unique_ptr<VPainter> painter = NewPainter(inBlock))
            DrawCaption(*painter, {BoundsIn(inBlock).width, BoundsIn(inBlock).height});
        return true;
    case kQoMouseDown:
    case kQoMouseUp:
    case kQoMouseMoved:
    case kQoWheel:
    case kQoKeyDown:
    case kQoAutoKey:
    case kQoKeyUp:
    case kQoCompose:
    case kQoText:
    case kQoActivate:
    case kQoDeactivate:
    case kQoFocusChange:
    case kQoCanTakeFocus: inBlock.event->message = kQoNotHandled; return true;
    // The rest, such as saving, loading and closing, concerns the area wherever it is shown and
    // goes on through HandleEvent.
    default: return false;
    }
}

// Drawing changes nothing; else every event finds the keys with a frame that is seen, and leaves them so.
void VPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    if (ioBlock.event->what == kQoDraw) return HandleEvent(ioBlock);
    // Settle and HandleEvent may both delete the area; the reference tells whether it still exists
    // before a member is used again.
    const VFrameRef self(*this);
    fFocusMgr.Settle();
    if (self.Get()) HandleEvent(ioBlock);
    if (self.Get() && !IsClosing()) fFocusMgr.Settle();
}

// Answers go back in the event itself, and the field depends on the kind: mostly the message, but
// modifiers for loading, drags and queries, and when for the edit state.
void VPlugIn::HandleEvent(QoAreaBlock& ioBlock) {
    QoEventRecord& event = *ioBlock.event;
    // While an expanded window exists, an event that names another window comes from the form the
    // area was taken out of.
    const bool isFromForm = fExpandedWindow && ioBlock.window != fExpandedWindow->GetWindowRef();
    if (isFromForm && HandleFormEvent(ioBlock)) return;
    switch (event.what) {
    case kQoIdle: return HandleIdle();
    case kQoMouseDown:
    case kQoMouseUp: return HandleClick(event);
    case kQoMouseMoved: return HandleMouseMove(event);
    case kQoWheel: {
        VClic click = ClickOf(event, fOrigin);
        DispatchWheel(click);
        return ScheduleRedraw();
    }
    case kQoCanDrop:
    case kQoDragOver:
    case kQoDrop:
    case kQoFillDrag: return HandleDrag(event);
    case kQoKeyDown:
    case kQoAutoKey: return HandleKey(event);
    case kQoKeyUp: return fFocusMgr.SendKeyUp();
    case kQoCompose:
    case kQoText: return HandleText(event);
    case kQoDraw: return DrawArea(ioBlock);
    case kQoResize: return FollowBounds(ioBlock);
    case kQoIgnored: return;
    case kQoUndo: return HandleEditCommand(VCommandMgr::kUndo);
    case kQoRedo: return HandleEditCommand(VCommandMgr::kRedo);
    case kQoCut:
    case kQoCopy:
    case kQoPaste:
    case kQoClear:
    // This needs the edit events and the commands from kCut on to be numbered in the same order:
    // an event two above kQoCut becomes the command two above kCut.
    case kQoSelectAll: return HandleEditCommand(event.what - kQoCut + VCommandMgr::kCut);
    case kQoInitArea:
    case kQoRestoreArea: return Open(event);
    case kQoCloseArea: return RequestClose(event);
    case kQoCanTakeFocus: event.message = CanTakeFocus() ? kQoTakesFocus : 0; return;
    case kQoActivate:
    case kQoDeactivate: return HandleActivation(ioBlock, event.what == kQoActivate);
    case kQoFocusChange:
        if (event.modifiers == 1) return GainFocus();
        CanFocusLeave() ? LoseFocus(nullptr) : void(event.message = kQoKeepsFocus);
        return;
    case kQoGetEditState: event.when = int32_t(GetEditState().commands); return;
    case kQoMarkModified: return fFocusMgr.MarkFocusModified();
    case kQoLoad:
        // Message 0 opens the document; another value asks a bound one to catch up, and kQoStays
        // reports that it could not.
        if (!event.message)
            LoadDocument();
        else if (GetDocMgr().IsBound() && !GetDocMgr().CatchUp())
            event.message = kQoStays;
        event.modifiers = 1;
        return;
    case kQoReload:
        GetDocMgr().OpenDocument();
        event.modifiers = kQoReady;
        return;
    case kQoSave:
        if (!GetDocMgr().IsBound()) return;
        // Message 2 saves nothing and only announces that the field will be read. Of the others, 0
        // passes true to SaveDocument and the rest pass false.
        if (event.message == 2) return GetDocMgr().WillBeRead();
        if (!GetDocMgr().SaveDocument(!event.message)) event.message = kQoStays;
        return;
    case kQoPageChange:
        // An area without a page number is left as it is on every page; one with a number shows
        // only on that page.
        if (fTable && fPage) SetVisible(fPage == int16_t(event.when));
        return;
    case kQoQuery: event.modifiers = AnswerQuery(event.when, event.message); return;
    default: event.message = kQoNotHandled;
    }
}

} // namespace oldpack
