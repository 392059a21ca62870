/*
 * Stands between the host, one document and the program's own methods. A command passes through
 * ExecuteCommand, which offers it to those methods before it runs it; an event passes through
 * HandleAreaEvent, which refreshes the view once the base class has handled it. Changes reported
 * by the document don't update the command states at once: they set a due time, and Idle does the
 * work when that has come, as it does for spelling. InitArea loads commands and bars before it
 * builds the panes, and CloseArea saves the bars before it tells the methods that the area closes.
 */
#include "area/xVergoPlugIn.h"

#include "Platform/Memory.h"
#include "Platform/drawing/ImageCache.h"
#include "area/xVergoMain.h"
#include "document/xVergoSpelling.h"
#include "formats/xVergoScrapData.h"
#include "menus/xVergoBoxes.h"
#include "spelling/xVergoWordCheck.h"
#include "text/xVergoResources.h"
#include "view/xVergoFrame.h"

#include "core/VScalars.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <cstring>

using namespace oldpack;
using M = xVergoMenuCommand;
using N = xVergoCommandNumber;

xVergoPlugIn::xVergoPlugIn() : VPlugIn(kRoutine) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
    RegisterScrapFlavours();
}

xVergoPlugIn::xVergoPlugIn(const QoAreaBlock& inBlock) : VPlugIn(kRoutine, inBlock) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
    RegisterScrapFlavours();
    SetFocusable(true);
}

// What shows the document goes before it.
xVergoPlugIn::~xVergoPlugIn() {
    // In the destructor's body all members still exist; fDocument, fBars and the others are
    // destroyed only after it.
    Close();
    UnregisterScrapFlavours();
}

// A program that makes one document after another may well use the same images.
xVergoPlugIn::Remains::~Remains() {
    // fRemains is the first member declared and so the last destroyed, when fDocument is gone
    // already. The VPlugIn base outlives the members, so its kind can still be asked.
    if (area.GetKind() == kOffscreenArea) return;
    platform::ForgetLargeImages();
    platform::ReturnMemory();
}

VCode xVergoPlugIn::GetKindCode() const { return "XVGO"_code; }

// ---- The host's events ----

// A method that closes the area has taken the event: there is no view left to handle it.
bool xVergoPlugIn::CallEventMethod(xVergoHostEvent inEvent, int32_t inArgument) {
    return xVergoMain::Current().CallEventMethod(GetRef(), inEvent, int16_t(inArgument)) || IsClosing();
}

// Whatever an event has changed is shown when it is over.
void xVergoPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    const QoEventRecord& event = *ioBlock.event;
    const bool isWithWindow = event.when == 1;
    // This is read before the base class handles the event, because HasFocus may answer
    // differently afterwards. Mouse down and draw leave the flag alone, so a click that follows
    // the activation can still learn that the focus is new; other events clear it.
    if (event.what == kQoActivate)
        fHasNewFocus = !HasFocus() && !isWithWindow;
    else if (event.what != kQoMouseDown && event.what != kQoDraw)
        fHasNewFocus = false;
    VPlugIn::HandleAreaEvent(ioBlock);
    // CloseArea reads this, so that a method which has heard of the deactivation isn't told a
    // second time.
    if (event.what == kQoActivate || event.what == kQoDeactivate) fWasLeft = event.when == 2 && !HasFocus();
    fDocument.GetPresentation().RefreshView();
}

std::unique_ptr<VPlugInDocMgr> xVergoPlugIn::CreateDocMgr() { return std::make_unique<xVergoDocMgr>(&fDocument); }

void xVergoPlugIn::InitArea(std::span<const uint8_t>) {
    const xVergoDocumentOptions& options = fDocument.GetOptions();
    SetMinimumSize(options.minimumWidth, options.minimumHeight);
    ReloadCommands();
    if (!GetTable()) fMenuStates.SetEnabled(N::kSaveAsTemplate, false); // it bears the field's name
    LoadBars();
    if (!GetTable()) // such an area fills its window, and no record keeps its template
        for (const int32_t command : {N::kExpandWindow, N::kSaveAsTemplate}) fMenuStates.SetEnabled(command, false);
    constexpr int32_t kSmallestPane = 80;
    auto& panes = Make<VViewSplitter>();
    panes.SetMinimumPaneSize(kSmallestPane, kSmallestPane);
    panes.SetUserFrame(&panes.Make<xVergoFrame>(fDocument, *this));
    SetClientView(&panes);
    // ShowSelection depends on this: it looks for an xVergoFrame in the default focus and answers
    // nothing if there is none.
    GetFocusManager()->MakeDefaultFocus(panes.GetUserFrame());
}

void xVergoPlugIn::ReloadCommands() {
    // Commands come first: LoadStyleSheets fills the choice list of one of them and does nothing
    // if it can't find it.
    LoadCommands();
    fMenuStates.CommandsLoaded();
    LoadStyleSheets();
}

void xVergoPlugIn::CloseArea() {
    // SetAreaLocked passes a program's lock on to the bars. It has to be lifted before SaveBars,
    // or it could be kept as if it were the user's arrangement.
    fBars.SetLocked(false); // it is no wish of the user's
    SaveBars();
    if (!fWasLeft) CallEventMethod(xVergoHostEvent::kActivation, 0);
    CallEventMethod(xVergoHostEvent::kClosing, 0);
}

void xVergoPlugIn::GainFocus() {
    VPlugIn::GainFocus();
    UpdateCommandsLater(); // the clipboard may have changed
    CallEventMethod(xVergoHostEvent::kActivation, 1);
}

void xVergoPlugIn::LoseFocus(VFrame* inNext) {
    VPlugIn::LoseFocus(inNext);
    CallEventMethod(xVergoHostEvent::kActivation, 0);
}

bool xVergoPlugIn::IsCommandDisabled(int32_t inCommand) const {
    // Numbers outside 1 to kLast aren't judged here and are never reported as disabled.
    return inCommand > 0 && inCommand <= N::kLast && !fMenuStates.IsEnabled(inCommand);
}

void xVergoPlugIn::FillDrag(VDragDropDragger& ioDrag) {
    CopyToScrap(fDocument, ioDrag.GetDragScrap());
    MarkRecord(fDocument, ioDrag.GetDragScrap());
}

void xVergoPlugIn::SetDropInfo(const QoDrag& inDrag) {
    for (size_t i = 0; i < fDropPointers.size(); i++) {
        // Each place is emptied first, so a drop without a variable doesn't leave the one from the
        // drop before.
        fDropPointers[i].reset();
        const QoHandle pointer = inDrag.pointers[i]; // the host's own
        QoPointerRecord record;
        // A handle too small for a record counts as no variable, which also keeps the copy below
        // from reading past its end. What gets translated is the local copy, not the host's data.
        if (platform::HandleSize(pointer) < sizeof record) continue;
        std::memcpy(&record, platform::HandleData(pointer), sizeof record);
        gEngine->TranslatePointer(record);
        fDropPointers[i] = std::make_unique<VPointer>(record);
    }
}

void xVergoPlugIn::DrawCaption(VPainter& ioPainter, const VPoint& inSize) {
    VText text;
    if (const xVergoDocumentOptions& options = fDocument.GetOptions(); options.hasLabel)
        text.FromString(options.label);
    else
        GetPlugInText(kLabelTexts, kCaptionLabel, text);
    // The background is drawn first, then the sunken frame over it, and the text last, so that
    // neither covers it.
    for (const VLookElement element : {kBackgroundElement, kSunkenElement})
        ioPainter.DrawFramedTextBox(element, kNormalState, 0, 0, inSize.x, inSize.y);
    ioPainter.SetFont(kControlFont);
    ioPainter.DrawTextInBox(text, kCentered, kCentered, 3, 3, inSize.x - 1, inSize.y - 6, false);
}

// "Undo Typing"
enum UndoPrefix : int32_t { kUndoPrefix = 1, kRedoPrefix };
// The two texts are joined with nothing between them, so the space in the finished name has to
// come from the texts themselves.
static void NameStep(UndoPrefix inPrefix, const xVergoUndo::Name& inStep, VString& outName) {
    VStr<255> text;
    GetPlugInText(kUndoTexts, inPrefix, outName);
    GetPlugInText(inStep.list, inStep.item, text);
    outName.AppendString(text);
}

void xVergoPlugIn::GetUndoName(VString& outName) const {
    NameStep(kUndoPrefix, fDocument.GetUndo().GetUndoText(), outName);
}
void xVergoPlugIn::GetRedoName(VString& outName) const {
    NameStep(kRedoPrefix, fDocument.GetUndo().GetRedoText(), outName);
}

void xVergoPlugIn::EnterExpandedWindow() { SetWindowCommands(kReturnToFormLabel, false); }
// The state is taken from fMenuStates and not simply set to true, so that a menu bar command which
// a program has disabled stays disabled after the return to the form.
void xVergoPlugIn::LeaveExpandedWindow() { SetWindowCommands(kOpenInWindowLabel, fMenuStates.IsEnabled(N::kMenuBar)); }

void xVergoPlugIn::SetWindowCommands(xVergoLabel inExpandName, bool inCanHideMenus) {
    VStr<31> name;
    GetPlugInText(kLabelTexts, inExpandName, name);
    SetCommandName(N::kExpandWindow, name);
    SetCommandState(N::kMenuBar, inCanHideMenus);
    fBars.SetMenuToolBarFlag(inCanHideMenus);
}

// ---- Commands ----

int32_t xVergoPlugIn::ExecuteCommand(int32_t inCommand, int32_t inArgument) {
    xVergoAsker asker = xVergoAsker::kPerson;
    const VCommand* command = GetCommandMgr().FindCommand(inCommand);
    VText value; // of a box
    // The value is read before the methods are asked, because the box may show the selection's
    // value again once they look at it.
    if (command) command->GetValueString(value);
    if (!fDocument.IsInCommand()) {
        // What was asked before is kept and put back after the calls, so that a command started
        // while another is being offered doesn't lose the outer one. Both methods are called, even
        // when the first has taken the command; either one is enough to end it here.
        const auto before = std::exchange(fAsked, {inCommand, inArgument, value});
        const bool hasAction = xVergoMain::Current().CallActionMethod(GetRef(), inCommand);
        const bool hasCommand = xVergoMain::Current().CallCommandMethod(GetRef(), inCommand);
        fAsked = before;
        if (hasAction || hasCommand) return kDone;
    } else if (fAsked.command == inCommand) {
        // A method runs the very command it was offered. If a person chose command 20 with
        // argument 3 and the method runs 20 with argument 0, the 3 and the typed value are used
        // and the asker remains the person. With any other number the program is the asker.
        inArgument = fAsked.argument;
        value = fAsked.value;
    } else
        asker = xVergoAsker::kProgram;
    if (inCommand == N::kExpandWindow) {
        IsExpanded() ? ReturnFromExpandedWindow() : RequestExpandedWindow();
        return kDone;
    }
    if (inCommand >= N::kFirstSuggestion && inCommand <= N::kLast)
        return command ? CorrectWord(fDocument, command->GetName().CreateCFString()) : int32_t(kNotRun);
    const xVergoMenuTarget target{fDocument, fSearch, inArgument, asker};
    const int32_t result = RunMenuCommand(target, inCommand);
    // A number that RunMenuCommand doesn't know may belong to a box, which then takes the value
    // read at the start.
    return result == kNotRun && command ? TakeBoxValue(target, inCommand, value) : result;
}

uint32_t xVergoPlugIn::GetEditCommandsMask() const {
    const xVergoUndo& undo = fDocument.GetUndo();
    const bool isEditable = fDocument.IsEditable();
    const bool hasSelection = fDocument.GetEngine().HasRangeSelected() || fDocument.GetPicturesInPage().HasSelection();
    uint32_t commands = 0;
    if (hasSelection) commands |= kCanCopy;
    if (fDocument.GetEngine().GetNbChars()) commands |= kCanSelectAll;
    if (isEditable) commands |= kCanPaste;
    if (isEditable && undo.CanUndo()) commands |= kCanUndo;
    if (isEditable && undo.CanRedo()) commands |= kCanRedo;
    if (isEditable && hasSelection) commands |= kCanCut | kCanClear;
    // Command number n has bit n - 1, so number 1 clears 1u << 0. This comes last: a command
    // disabled in fMenuStates is withheld even if the document would allow it.
    for (int32_t number = VCommandMgr::kUndo; number <= VCommandMgr::kSelectAll; number++)
        if (!fMenuStates.IsEnabled(number)) commands &= ~(1u << (number - 1));
    return commands;
}

bool xVergoPlugIn::AcceptsScrapFlavour(VCode inType) const {
    constexpr VCode kTypes[] = {"PICT"_code, "RTF "_code, "TEXT"_code, "utxt"_code, "xRul"_code, "xVg7"_code};
    return std::ranges::count(kTypes, inType) != 0;
}

void xVergoPlugIn::SetCommandEnabled(int32_t inCommand, bool inEnabled) {
    fMenuStates.SetEnabled(inCommand, inEnabled);
    if (inCommand == N::kMenuBar) fBars.SetMenuToolBarFlag(inEnabled);
    // kToolBars switches all four bars and kToolBar1 + 2 only bar 2, which needs the four numbers
    // to be consecutive.
    for (int32_t bar = 0; bar < 4; bar++)
        if (inCommand == N::kToolBars || inCommand == N::kToolBar1 + bar) fBars.SetToolBarFlag(bar, inEnabled);
}

void xVergoPlugIn::SetAreaLocked(bool inLock) {
    if (inLock == fMenuStates.HasLock(M::kAreaLock)) return;
    // The lock is set before the editing lock is worked out, since IsEnterable answers the
    // document from it.
    fMenuStates.SetLock(M::kAreaLock, inLock);
    UpdateEditingLock();
    fBars.SetLocked(inLock);
}

void xVergoPlugIn::UpdateEditingLock() { fMenuStates.SetLock(M::kEditingLock, !fDocument.IsEditable()); }

// Choosers run what was chosen, boxes take what was typed.
bool xVergoPlugIn::DoAction(VFrame*, int32_t inCommand, intptr_t inArgument) {
    if (inCommand == kFloatingBarClosed) {
        // A negative number means that the closed bar isn't one of the tool bars, and the action
        // is left unhandled.
        const int32_t bar = GetToolBarNumber(int32_t(inArgument));
        return bar >= 0 && ExecuteCommand(N::kHideToolBar1 + bar) != kNotRun;
    }
    const VCommand* command = GetCommandMgr().FindCommand(inCommand);
    // The command that leads a group holds the number of the chosen one as its value, and that
    // number is what runs.
    return ExecuteCommand(command && command->LeadsGroup() ? command->GetValueLong() : inCommand,
                          int32_t(inArgument)) != kNotRun;
}

intptr_t xVergoPlugIn::ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) {
    if (inCode == kBarsChanged) UpdateCommandsLater();
    return VPlugIn::ReceiveMessage(inSender, inCode, inArgument);
}

void xVergoPlugIn::LoadStyleSheets() {
    VCommand* command = GetCommandMgr().FindCommand(N::kStyleSheet);
    if (!command) return;
    auto names = std::make_shared<VArrayString>();
    fDocument.GetStyleSheets().GetStyleSheetNames(*names, true);
    command->SetChoiceList(std::move(names));
}

// An area without a window gets its commands when somebody asks for them: most never do.
void xVergoPlugIn::UpdateCommands() {
    if (!GetCommandMgr().FindCommand(VCommandMgr::kUndo)) ReloadCommands();
    fMenuStates.UpdateAllCommands(fDocument);
    UpdateEditCommands(false);
    // Cleared at the end, so a request that comes up during the update doesn't lead to another
    // one.
    fCommandsDue = 0;
}

void xVergoPlugIn::UpdateCommandsLater() {
    // The first request fixes the time and later ones don't move it: many changes at tick 500 give
    // one update, due at 501. The added 1 also keeps a tick of 0 from reading as nothing due.
    if (!fCommandsDue) fCommandsDue = gSystem->GetTicks() + 1;
}

void xVergoPlugIn::DocumentChanged(const xVergoDocumentChange& inChange) {
    UpdateCommandsLater();
    UpdateEditingLock();
    if (inChange.styleSheets) LoadStyleSheets();
    if (inChange.parameters) ArrangeBars();
    if (IsBelowMinimumSize()) Redraw(kRedrawLater); // its caption is all there is
}

// ---- What waits until there is nothing else to do ----

void xVergoPlugIn::Idle(bool inPrepare) {
    if (inPrepare) return;
    const int64_t now = gSystem->GetTicks();
    if (fCommandsDue && fCommandsDue <= now) UpdateCommands();
    // The time isn't cleared, so once it has passed each idle call checks again until
    // ScheduleSpellCheck moves it.
    if (fSpellingDue <= now) CheckChangedText(fDocument);
}

void xVergoPlugIn::ScheduleSpellCheck() {
    constexpr int64_t pause = 30;
    // Unlike the commands' time, this one moves with every call: calls at ticks 100 and 120 make
    // the check due at 150, not 130, so it waits for a pause in the changes.
    fSpellingDue = gSystem->GetTicks() + pause;
}

// ---- For the document ----

// What isn't saved has a star.
void xVergoPlugIn::TitleChanged() {
    VText title;
    fDocument.GetFiling().GetTitle(title);
    if (fDocument.GetFiling().IsModified()) title.InsertUniChar(u'*', 1);
    SetTitle(title);
}

std::optional<VPoint> xVergoPlugIn::FindInViews(VPoint inPoint) {
    const auto* view = dynamic_cast<xVergoFrame*>(FindTarget(inPoint, false));
    if (!view) return std::nullopt;
    // The point is relative to the area: the origin makes it one of the window, the view turns
    // that into its content, and the page offset is taken off x alone.
    const VPoint content = view->FromWindow({GetOrigin().x + inPoint.x, GetOrigin().y + inPoint.y});
    return VPoint(content.x - view->GetPageOffset(), content.y);
}

std::optional<VRect> xVergoPlugIn::ShowSelection() {
    // Pending changes are brought into the view first, so that the selection isn't looked for in
    // an outdated one.
    fDocument.GetPresentation().RefreshView();
    auto* view = dynamic_cast<xVergoFrame*>(GetFocusManager()->GetDefaultFocus());
    return view ? view->ShowSelection() : std::nullopt;
}

void xVergoPlugIn::SetMinimumSize(int32_t inWidth, int32_t inHeight) {
    VPlugIn::SetMinimumSize(inWidth, inHeight);
    Redraw(kRedrawLater);
}

void xVergoPlugIn::FollowMethod(const xVergoHyperlink& inLink) {
    // The parameters go by address, so these two have to live until the call is over. The method
    // gets the area, the link's label and its parameter, in that order.
    const VLong area(GetRef()), parameter(inLink.GetParameter());
    VEngineCallback(inLink.GetTarget()).Call({&area, &inLink.GetLabel(), &parameter});
}
