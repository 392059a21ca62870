#include "area/xVergoPlugIn.h"

#include "area/xVergoDocMgr.h"
#include "area/xVergoMain.h"
#include "area/xVergoPrinting.h"
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoExecutor.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoSpelling.h"
#include "spelling/xVergoWordCheck.h"
#include "text/xVergoResources.h"

#include "core/VScalars.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

using namespace oldpack;

xVergoPlugIn::xVergoPlugIn() : VPlugIn(kRoutine) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
    ReloadCommands();
}

xVergoPlugIn::xVergoPlugIn(const QoAreaBlock& inBlock) : VPlugIn(kRoutine, inBlock) {
    xVergoMain::Current().GiveOptions(fDocument, GetKind());
    SetFocusable(true);
}

// What shows the document goes before it.
xVergoPlugIn::~xVergoPlugIn() { Close(); }

VCode xVergoPlugIn::GetKindCode() const { return "XVGO"_code; }

// ---- The host's events ----

enum EventMethod { kActivationEvent = 5, kPageSetupEvent = 8, kCloseEvent = 10 };

bool xVergoPlugIn::CallEventMethod(int32_t inEvent, int32_t inArgument) {
    return xVergoMain::Current().CallEventMethod(GetRef(), int16_t(inEvent), int16_t(inArgument));
}

std::unique_ptr<VPlugInDocMgr> xVergoPlugIn::CreateDocMgr() { return std::make_unique<xVergoDocMgr>(&fDocument); }

void xVergoPlugIn::InitArea() {
    const xVergoDocumentOptions& options = fDocument.GetOptions();
    SetMinimumSize(options.minimumWidth, options.minimumHeight);
    ReloadCommands();
}

void xVergoPlugIn::ReloadCommands() { LoadCommands(*gPlugInResFile, GetInterfaceID()); }

void xVergoPlugIn::CloseArea() {
    CallEventMethod(kActivationEvent, 0);
    CallEventMethod(kCloseEvent, 0);
}

void xVergoPlugIn::GainFocus() {
    VPlugIn::GainFocus();
    CallEventMethod(kActivationEvent, 1);
}

void xVergoPlugIn::LoseFocus(VFrame* inNext) {
    VPlugIn::LoseFocus(inNext);
    CallEventMethod(kActivationEvent, 0);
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

static int32_t Found(xVergoDocument& ioDocument, bool inFound) {
    if (inFound)
        ioDocument.Redraw();
    else
        gSystem->Beep();
    return kDone;
}

int32_t xVergoPlugIn::ExecuteCommand(int32_t inCommand) {
    const bool asked = !fDocument.IsInCommand() && xVergoMain::Current().CallActionMethod(GetRef(), inCommand);
    if (!fDocument.IsInCommand() && xVergoMain::Current().CallCommandMethod(GetRef(), inCommand)) return kDone;
    if (asked) return kDone;
    switch (inCommand) {
    case 102: OpenDocumentWithDialog(fDocument); return kDone;
    case 103: return SaveDocument(fDocument) ? kDone : kNotWritten;
    case 104: return SaveAsDialog(fDocument) ? kDone : kNotWritten;
    case 106: PageSetup(fDocument); return kDone;
    case 108: return Print(fDocument, true);
    case 109: return PrintMerge(fDocument, true, true, 0);
    case 209: return Found(fDocument, FindNext(fDocument, fSearch.parameters));
    case 211: return Found(fDocument, Replace(fDocument, fSearch.parameters));
    case 212: return Found(fDocument, ReplaceAll(fDocument, fSearch.parameters) > 0);
    case 805:
        if (!GetSpeller().IsAvailable()) break;
        GetSpeller().CheckRange(GetRef(), kQoSpellCommand);
        return kDone;
    case 1013: return IgnoreWord(fDocument);
    case 1014: return LearnWord(fDocument);
    default: break;
    }
    if (inCommand < kFirstSuggestion || inCommand > kLastSuggestion) return ::ExecuteCommand(fDocument, inCommand);
    const VCommand* suggestion = GetCommandMgr().FindCommand(inCommand);
    return suggestion ? CorrectWord(fDocument, suggestion->GetName().CreateCFString()) : kNotRun;
}

void xVergoPlugIn::LockInterface(bool inLock) {
    if (inLock == fCommandStates.HasLock(xVergoCommandStates::kAreaLock)) return;
    fCommandStates.SetLock(xVergoCommandStates::kAreaLock, inLock);
    UpdateEditingLock();
    if (inLock)
        for (const int32_t bar : {kMenuToolBar, 0, 1, 2, 3})
            if (IsBarShown(bar)) fLockedBars.push_back(bar);
    for (const int32_t bar : fLockedBars) ShowBar(bar, !inLock, false);
    if (!inLock) fLockedBars.clear();
    if (fDocument.GetParams().marginsShown) fDocument.ShowRulers(!inLock, false);
    ArrangeBars();
    fDocument.InvalidateViews();
    fDocument.Redraw();
}

void xVergoPlugIn::UpdateEditingLock() {
    fCommandStates.SetLock(xVergoCommandStates::kEditingLock, !IsEnterable() || fDocument.GetInfos().locked);
}

// Choosers run what was chosen.
bool xVergoPlugIn::DoAction(VFrame*, int32_t inCommand, intptr_t) {
    const VCommand* command = GetCommandMgr().FindCommand(inCommand);
    return ExecuteCommand(command && command->LeadsGroup() ? command->GetLong() : inCommand) != kNotRun;
}

void xVergoPlugIn::UpdateAllCommands() {
    if (!fCommandsDue) fCommandsDue = gSystem->GetTicks() + 1;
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

void xVergoPlugIn::PageSetupChanged() { CallEventMethod(kPageSetupEvent, 0); }

void xVergoPlugIn::TitleChanged() {
    VText title;
    fDocument.GetTitle(title);
    SetTitle(title);
}

void xVergoPlugIn::FollowMethod(const xVergoHyperlink& inLink) {
    const VLong area(GetRef()), parameter(inLink.GetParameter());
    VEngineCallback(inLink.GetTarget()).Call({&area, &inLink.GetLabel(), &parameter});
}
