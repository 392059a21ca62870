/*
 * Ties a view with docked bars to an area of the host. Messages from controls and menus come in
 * through ReceiveMessage, which sends edit commands to the focused frame and the others to
 * DoAction. The focus manager's state decides which edit commands are offered and whether floating
 * bars show. Redraw requests are gathered in one rectangle with a time. The area can move into an
 * expanded window and back, and Close always brings it back first.
 */
#include "host/VPlugIn.h"

#include "VExpandedWindow.h"
#include "VToolbarsUserDialog.h"
#include "controls/VClic.h"
#include "controls/VMenuToolBar.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "system/VScrap.h"
#include "system/VSystem.h"
#include "views/VTip.h"

#include <algorithm>

namespace oldpack {

// Made by a command and not by a form: it has no window of the host's and starts with a size of
// 200 by 200.
VPlugIn::VPlugIn(int32_t inRoutine) : VDockView(nullptr, VRect(0, 0, 200, 200)), VFormArea(kOffscreenArea, inRoutine) {}

VPlugIn::VPlugIn(int32_t inRoutine, const QoAreaBlock& inBlock)
    : VDockView(nullptr, BoundsIn(inBlock)), VFormArea(kRuntimeArea, inRoutine, inBlock) {
    // The host's window is wrapped so that it can be the parent. A block without a window leaves
    // the area without a parent, and GetPainter then only measures.
    if (inBlock.window) {
        fWindow = std::make_unique<VWindow>(nullptr, inBlock.window);
        SetParent(fWindow.get());
    }
    VPlugIn::UpdateOrigin();
}

VPlugIn::~VPlugIn() {
    VPlugIn::Close();
    // fWindow is a member and ends after this body, so the area must leave it first.
    SetParent(nullptr);
    fShortcuts.DestroyAll(false);
}

void VPlugIn::Close() {
    // Coming back from the expanded window still uses the menu bar, so it comes before the view
    // closes.
    ReturnFromExpandedWindow();
    VDockView::Close();
}

// It lies in its window without another frame around it.
void VPlugIn::UpdateOrigin() {
    fOrigin = {GetBounds().left, GetBounds().top};
    VDockView::UpdateOrigin();
}

void VPlugIn::SetMinimumSize(int32_t inWidth, int32_t inHeight) {
    fMinimumWidth = inWidth;
    fMinimumHeight = inHeight;
}

bool VPlugIn::IsBelowMinimumSize() const {
    // One side is enough: with a minimum of 200 by 100, an area of 150 by 300 is too small. Areas
    // without a table are never too small.
    return fTable > 0 && (GetWidth() < fMinimumWidth || GetHeight() < fMinimumHeight);
}

// ---- The expanded window ----

static VPlugIn* gExpandedArea = nullptr;

void VPlugIn::RequestExpandedWindow() {
    VDockBar* menus = GetMenuToolBar();
    // Only one area in the program can be expanded at a time, and it must be on a form and have a
    // menu bar.
    if (gExpandedArea || !fTable || !menus) return;
    gExpandedArea = this;
    // Noted before the bar is shown below, so that the return can restore what the user had.
    fHadMenus = menus->IsVisible();
    fExpandedWindow = std::make_unique<VExpandedWindow>(*this);
    ShowBar(*menus, true);
    EnterExpandedWindow();
    fExpandedWindow->ShowAlone();
    FloatBarsAgain();
}

void VPlugIn::ReturnFromExpandedWindow() {
    if (!IsExpanded()) return;
    gExpandedArea = nullptr;
    LoseFocus(nullptr);
    // The window's destructor puts the area back into its form. fExpandedWindow already reads null
    // while it runs.
    fExpandedWindow.reset();
    if (IsClosing()) return; // by a method that heard of it
    FloatBarsAgain();
    ShowBar(*GetMenuToolBar(), fHadMenus);
    LeaveExpandedWindow();
}

void VPlugIn::SetTitle(const VString& inTitle) {
    VDockView::SetTitle(inTitle);
    if (fExpandedWindow) fExpandedWindow->SetTitle(inTitle);
    // The host hears of the title only from an area without a table that has a window.
    if (fTable <= 0 && fWindow) gEngine->SetAreaTitle(GetRef(), inTitle);
}

// ---- Commands ----

VBarLayout& VPlugIn::GetBarLayout() {
    if (!fBarLayout) {
        VStr<255> kind;
        GetAreaKindName(kind);
        fBarLayout = std::make_unique<VBarLayout>(GetInterfaceID(), kind, GetObjectName(), GetDocMgr().GetCreator());
    }
    return *fBarLayout;
}

void VPlugIn::LoadCommands() {
    VResourceFile& layout = GetBarLayout().GetFile();
    const int16_t id = GetInterfaceID();
    // The file is chosen separately for commands and shortcuts, so the two may come from different
    // files.
    fCommandMgr.LoadCommands(ChooseFile("XCOM"_code, id, layout, *gPlugInResFile), id);
    LoadShortcuts(fShortcuts, ChooseFile("XKEY"_code, id, layout, *gPlugInResFile), id);
}

const VShortcut* VPlugIn::GetShortcutForCommand(int32_t inCommand) const {
    const auto found = std::ranges::find(fShortcuts, inCommand, &VShortcut::GetCommand);
    return found == fShortcuts.end() ? nullptr : *found;
}

void VPlugIn::LoadBars() {
    ShowFloatingBars(HasFocus());
    LoadDock(GetBarLayout().GetFile(), *gPlugInResFile, GetInterfaceID());
    if (VMenuToolBar* menus = GetMenuToolBar(); menus && !fTable) menus->SetSpecialButton(false);
}

void VPlugIn::SaveBars() {
    // If no layout was ever asked for, no bars were loaded from it and there is nothing to save.
    if (!fBarLayout) return;
    fBarLayout->Load(); // other windows and programs have changed it, too
    if (SaveDock(fBarLayout->GetFile(), GetInterfaceID())) fBarLayout->Store();
}

static bool CanPasteInto(const VFrame& inFrame) {
    // Flavours count from 1, so the loop runs from the number of them down to 1. An empty
    // clipboard answers false.
    for (int32_t index = gClipScrap->UpdateFlavors(); index > 0; index--)
        if (inFrame.AcceptsScrapFlavour(gClipScrap->GetPresentFlavor(index))) return true;
    return false;
}

// The first mask holds the commands that can be used, the second tells whose undo and redo count.
// A focused frame that handles undo, or the area alone, gives the same mask twice. Otherwise the
// area's undo and redo are added to the frame's other commands: a frame with copy and an area with
// undo give copy and undo. If neither handles undo, the second mask is 0.
VPlugIn::EditState VPlugIn::GetEditState() {
    constexpr uint32_t undoAndRedo = kCanUndo | kCanRedo;
    const VFrame* frame = HasFocus() ? fFocusMgr.GetFocus() : fFocusMgr.GetDefaultFocus();
    const bool isAlone = !frame; // without a window, nothing else has them
    if (isAlone) frame = this;
    uint32_t commands = frame->GetEditCommandsMask();
    if (commands & kCanPaste && !CanPasteInto(*frame)) commands &= ~uint32_t(kCanPaste);
    if (isAlone || frame->HandlesUndo()) return {commands, commands};
    commands &= ~undoAndRedo;
    if (!HandlesUndo()) return {commands, 0};
    const uint32_t own = GetEditCommandsMask();
    return {commands | (own & undoAndRedo), own};
}

void VPlugIn::UpdateEditCommands(bool inForce) {
    const auto [commands, undo] = GetEditState();
    const VFrame* const focus = fFocusMgr.GetFocus();
    const VFrame& frame = focus && focus != fFocusMgr.GetDefaultFocus() ? *focus : *this;
    VStr<255> undoName, redoName;
    // The second mask decides, so when undo isn't possible the menu gets the fixed name from the
    // resources.
    if (undo & kCanUndo)
        frame.GetUndoName(undoName);
    else
        gPlugInResFile->GetString(undoName, kUndoNames, kCannotUndoName);
    if (undo & kCanRedo)
        frame.GetRedoName(redoName);
    else
        gPlugInResFile->GetString(redoName, kUndoNames, kCannotRedoName);
    fCommandMgr.SetEditCommands(commands, undoName, redoName, inForce);
}

intptr_t VPlugIn::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    switch (inCode) {
    case kDialogOpens:
        gTip->Hide();
        ActivateTree(false);
        Redraw(kRedrawNow);
        return inCode;
    case kDialogClosed:
        ActivateTree(true);
        Redraw(kRedrawNow);
        return inCode;
    }
    // Tested before the range below, so that it reaches DoAction whatever its number is.
    if (inCode == kFloatingBarClosed) return DoAction(inSender, inCode, inArgument);
    if (inCode < VCommandMgr::kUndo) return 0;
    if (inCode == kChooseBars) return VToolbarsUserDialog(*this).DoModal();
    VFrame* focus = fFocusMgr.GetFocus();
    // Codes from kUndo to kSelectAll are the focused frame's and fall through to the last line,
    // which answers 0 without a focus. Higher ones are the area's own commands.
    if (inCode > VCommandMgr::kSelectAll) {
        // Whoever chooses something goes on to write. Boxes know themselves when their user is done.
        if (HasFocus() && inSender != focus) fFocusMgr.ReturnFocus();
        return DoAction(inSender, inCode, inArgument);
    }
    return focus ? focus->ReceiveMessage(inSender, inCode, inArgument) : 0;
}

// ---- Focus ----

void VPlugIn::FrameGone(VFrame& inFrame) { fFocusMgr.FrameGone(inFrame); }

// A form's host gives it, from within the call.
bool VPlugIn::MayTakeFocus() {
    // An area that already has the focus answers true. Without a table, or in the expanded window,
    // there is no form's host to ask.
    if (HasFocus() || !fTable || IsExpanded()) return HasFocus();
    VText name;
    // The constructor cut the prefix off the object's name. It is put back here so that
    // PassAreaVariable reads the name as an interprocess one: "Editor" becomes "<>Editor".
    if (!fIsTiedToField) name.AppendUniChars(u"<>", 2);
    name.AppendString(fObjectName);
    gEngine->PassAreaVariable(name);
    return HasFocus();
}

void VPlugIn::GainFocus() {
    // The edit commands depend on who has the focus, so the manager is activated before they are
    // updated.
    fFocusMgr.Activate();
    UpdateEditCommands(true);
    ShowFloatingBars(true);
}

void VPlugIn::LoseFocus(VFrame*) {
    fFocusMgr.Deactivate();
    ShowFloatingBars(false);
}

// A click elsewhere has to wait until what was typed will do. Whoever takes the keys by it asks that itself, and can
// look first what was clicked: text may move when something takes effect.
bool VPlugIn::DispatchClick(VClic& ioClick) {
    VFrame* focus = ioClick.IsUp() ? nullptr : fFocusMgr.GetFocus();
    const VFrame* target = focus ? HitTest(ioClick) : nullptr;
    if (focus && !(target && target->CanTakeFocus())) {
        VRect place = focus->GetWindowBounds();
        // The focus has its place in the window, the click in the area. With an origin of 100, 50,
        // a focus at 120, 80 lies at 20, 30.
        place.Offset(-fOrigin.x, -fOrigin.y);
        // Answering true uses the click up: a focus that can't be left keeps it from every view.
        if (!place.Contains(ioClick) && !focus->CanFocusLeave()) return true;
    }
    return VDockView::DispatchClick(ioClick);
}

// ---- Drawing ----

void VPlugIn::DrawTree(VPainter& ioPainter) {
    IsBelowMinimumSize() ? DrawCaption(ioPainter, {GetWidth(), GetHeight()}) : VDockView::DrawTree(ioPainter);
}

void VPlugIn::RequestRedrawRect(const VRect& inWindowRect) {
    fToRedraw.Union(inWindowRect);
    ScheduleRedraw();
}

void VPlugIn::ScheduleRedraw() {
    constexpr int64_t delay = 2;
    // Each request sets the time anew: one at tick 100 gives 102, another at 101 gives 103, while
    // the rectangle grows to cover both.
    fRedrawTime = gSystem->GetTicks() + delay;
}

// Below its minimum size only its caption is seen.
VRegion VPlugIn::GetVisibleRegion() const { return IsBelowMinimumSize() ? VRegion() : VDockView::GetVisibleRegion(); }

// Without a window it only measures.
VPainter* VPlugIn::GetPainter() {
    // Callers have to expect null, when the area is too small or the painter is still in use. Only
    // a painter that was really given may be released.
    if (IsBelowMinimumSize()) return nullptr;
    if (fPainterInUse) return nullptr;
    if (GetParent()) return VDockView::GetPainter();
    if (!fPainter) fPainter = std::make_unique<VComputingPainter>();
    fPainterInUse = true;
    return fPainter.get();
}

void VPlugIn::ReleasePainter() {
    if (GetParent()) return VDockView::ReleasePainter();
    fPainterInUse = false;
    fPainter->ResetPort();
}

} // namespace oldpack
