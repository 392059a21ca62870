#include "area/xVergoPlugIn.h"

#include "area/xVergoDocMgr.h"
#include "area/xVergoMain.h"
#include "document/xVergoSpelling.h"
#include "formats/xVergoScrapData.h"
#include "spelling/xVergoWordCheck.h"
#include "text/xVergoResources.h"
#include "view/xVergoFrame.h"

#include "core/VScalars.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

using namespace oldpack;

xVergoPlugIn::xVergoPlugIn() : VPlugIn(kRoutine) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
    RegisterScrapFlavours();
    ReloadCommands();
}

xVergoPlugIn::xVergoPlugIn(const QoAreaBlock& inBlock) : VPlugIn(kRoutine, inBlock) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
    RegisterScrapFlavours();
    SetFocusable(true);
}

// What shows the document goes before it.
xVergoPlugIn::~xVergoPlugIn() {
    Close();
    UnregisterScrapFlavours();
}

VCode xVergoPlugIn::GetKindCode() const { return "XVGO"_code; }

// ---- The host's events ----

bool xVergoPlugIn::CallEventMethod(xVergoHostEvent inEvent, int32_t inArgument) {
    return xVergoMain::Current().CallEventMethod(GetRef(), inEvent, int16_t(inArgument));
}

// Whatever an event has changed is shown when it is over.
void xVergoPlugIn::HandleAreaEvent(QoAreaBlock& ioBlock) {
    VPlugIn::HandleAreaEvent(ioBlock);
    fDocument.GetPresentation().Update();
}

std::unique_ptr<VPlugInDocMgr> xVergoPlugIn::CreateDocMgr() { return std::make_unique<xVergoDocMgr>(&fDocument); }

void xVergoPlugIn::InitArea() {
    const xVergoDocumentOptions& options = fDocument.GetOptions();
    SetMinimumSize(options.minimumWidth, options.minimumHeight);
    ReloadCommands();
    auto& panes = Make<VViewSplitter>();
    panes.SetUserFrame(&panes.Make<xVergoFrame>(*this));
    SetClientView(&panes);
    GetFocusManager()->SetDefault(panes.GetUserFrame());
}

void xVergoPlugIn::ReloadCommands() { LoadCommands(*gPlugInResFile, GetInterfaceID()); }

void xVergoPlugIn::CloseArea() {
    CallEventMethod(xVergoHostEvent::kActivation, 0);
    CallEventMethod(xVergoHostEvent::kClosing, 0);
}

void xVergoPlugIn::GainFocus() {
    VPlugIn::GainFocus();
    CallEventMethod(xVergoHostEvent::kActivation, 1);
}

void xVergoPlugIn::LoseFocus(VFrame* inNext) {
    VPlugIn::LoseFocus(inNext);
    CallEventMethod(xVergoHostEvent::kActivation, 0);
}

void xVergoPlugIn::DrawCaption(VPainter& ioPainter) {
    VText text;
    if (const xVergoDocumentOptions& options = fDocument.GetOptions(); options.hasTitle)
        text.FromString(options.title);
    else
        GetPlugInText(kLabelTexts, 28, text);
    for (const VLookElement element : {kBackgroundElement, kSunkenElement})
        ioPainter.DrawFramedTextBox(element, kNormalState, 0, 0, GetWidth(), GetHeight());
    ioPainter.SetFont(kControlFont);
    ioPainter.DrawTextInBox(text, 1, 1, 3, 3, GetWidth() - 1, GetHeight() - 6, false);
}

// ---- Commands ----

int32_t xVergoPlugIn::ExecuteCommand(int32_t inCommand) {
    const bool asked = !fDocument.IsInCommand() && xVergoMain::Current().CallActionMethod(GetRef(), inCommand);
    if (!fDocument.IsInCommand() && xVergoMain::Current().CallCommandMethod(GetRef(), inCommand)) return kDone;
    if (asked) return kDone;
    if (inCommand < xVergoMenuCommand::kFirstSuggestion || inCommand > xVergoMenuCommand::kLast)
        return RunMenuCommand({fDocument, fSearch}, inCommand);
    const VCommand* suggestion = GetCommandMgr().FindCommand(inCommand);
    return suggestion ? CorrectWord(fDocument, suggestion->GetName().CreateCFString()) : int32_t(kNotRun);
}

void xVergoPlugIn::LockInterface(bool inLock) {
    if (inLock == fCommandStates.HasLock(xVergoMenuCommand::kAreaLock)) return;
    fCommandStates.SetLock(xVergoMenuCommand::kAreaLock, inLock);
    UpdateEditingLock();
    if (inLock)
        for (const int32_t bar : {xVergoBars::kMenuToolBar, 0, 1, 2, 3})
            if (GetAreaBars().IsBarShown(bar)) fLockedBars.push_back(bar);
    for (const int32_t bar : fLockedBars) GetAreaBars().ShowBar(bar, !inLock);
    if (!inLock) fLockedBars.clear();
}

void xVergoPlugIn::UpdateEditingLock() {
    fCommandStates.SetLock(xVergoMenuCommand::kEditingLock, !IsEnterable() || fDocument.GetInfos().locked);
}

// Choosers run what was chosen.
bool xVergoPlugIn::DoAction(VFrame*, int32_t inCommand, intptr_t) {
    const VCommand* command = GetCommandMgr().FindCommand(inCommand);
    return ExecuteCommand(command && command->LeadsGroup() ? command->GetLong() : inCommand) != kNotRun;
}

void xVergoPlugIn::DocumentChanged(const xVergoDocumentChange& inChange) {
    if (!fCommandsDue) fCommandsDue = gSystem->GetTicks() + 1;
    UpdateEditingLock();
    if (inChange.parameters) ArrangeBars();
    if (IsBelowMinimumSize()) Redraw(kRedrawLater); // its caption is all there is
}

// ---- What waits until there is nothing else to do ----

void xVergoPlugIn::Idle(bool inPrepare) {
    if (inPrepare) return;
    const int64_t now = gSystem->GetTicks();
    if (fCommandsDue && fCommandsDue <= now) {
        fCommandStates.Update(fDocument);
        fCommandsDue = 0;
    }
    if (fSpellingDue <= now) CheckChangedText(fDocument);
}

void xVergoPlugIn::ScheduleSpellCheck() {
    constexpr int64_t pause = 30;
    fSpellingDue = gSystem->GetTicks() + pause;
}

// ---- For the document ----

void xVergoPlugIn::TitleChanged() {
    VText title;
    fDocument.GetTitle(title);
    SetTitle(title);
}

void xVergoPlugIn::SetMinimumSize(int32_t inWidth, int32_t inHeight) {
    VPlugIn::SetMinimumSize(inWidth, inHeight);
    Redraw(kRedrawLater);
}

void xVergoPlugIn::FollowMethod(const xVergoHyperlink& inLink) {
    const VLong area(GetRef()), parameter(inLink.GetParameter());
    VEngineCallback(inLink.GetTarget()).Call({&area, &inLink.GetLabel(), &parameter});
}
