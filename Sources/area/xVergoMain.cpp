/*
 * Creates the areas that the host asks for, runs commands on their documents, and passes errors,
 * events and chosen commands to the host's methods. A command goes from DoAreaCommand through
 * ResolveArea and Run to SetError. They share fCurrentArea, by which SetError finds the document
 * that gets the code. For events, actions and commands an area's own methods go before those in
 * fMethods, while the error method is one for all areas. HasStackForMethod is asked before a
 * method runs.
 */
#include "area/xVergoMain.h"

#include "area/xVergoOutputPlugIn.h"
#include "area/xVergoPlugIn.h"
#include "menus/xVergoActions.h"
#include "spelling/xVergoWordCheck.h"
#include "text/xVergoResources.h"
#include "text/xVergoResults.h"
#include "text/xVergoWordCharacters.h"

#include "core/VScalars.h"
#include "host/VEngine.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>
#include <exception>

using namespace oldpack;

constexpr int32_t kFirstError = 1000, kLastError = kStopped;

bool xVergoMain::Init() {
    InitOptions();
    StartSpelling();
    SetWordCharacters(StResource(*gPlugInResFile, "UchA"_code, GetResourceBaseID()).Bytes());
    return true;
}

// Another routine number gives null, so no area is made for it. The four creators below differ
// only in the class that they name here.
template <typename Area>
static std::unique_ptr<VArea> Create(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return inRoutine == xVergoPlugIn::kRoutine ? std::make_unique<Area>(ioBlock) : nullptr;
}

std::unique_ptr<VArea> xVergoMain::CreatePlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoPlugIn>(inRoutine, ioBlock);
}
std::unique_ptr<VArea> xVergoMain::CreateDesignPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoDesignPlugIn>(inRoutine, ioBlock);
}
std::unique_ptr<VArea> xVergoMain::CreateOutputPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoOutputPlugIn>(inRoutine, ioBlock);
}
std::unique_ptr<VArea> xVergoMain::CreatePrintingPlugIn(int32_t inRoutine, QoAreaBlock& ioBlock) {
    return Create<xVergoPrintingPlugIn>(inRoutine, ioBlock);
}

int32_t xVergoMain::QueryAreaRoutine(int32_t inRoutine, QoAreaBlock&) {
    return inRoutine == xVergoPlugIn::kRoutine ? 12137 : 0;
}

void xVergoMain::AreasClosed(int32_t) { ShowAlert(kAreasClosedAlert); }

void xVergoMain::ShowAlert(xVergoAlert inAlert) const {
    gSystem->AlertFromResource(*gPlugInResFile, GetResourceBaseID() + kAlertTexts, inAlert);
}

// ---- Areas, errors and methods ----

static xVergoArea* AsVergoArea(VArea* inArea) { return dynamic_cast<xVergoArea*>(inArea); }

xVergoDocument* xVergoMain::GetCurrentDocument() { return FindDocument(fCurrentArea); }

// The reference is stored before the lookup because GetCurrentDocument reads it from fCurrentArea.
// On failure it goes back to 0 before SetError, so the error method is told of area 0 and not of
// the bad reference.
xVergoDocument* xVergoMain::ResolveArea(QoAreaRef inArea) {
    fCurrentArea = inArea;
    xVergoDocument* document = GetCurrentDocument();
    if (document) return document;
    fCurrentArea = 0;
    SetError(kNoSuchArea);
    return nullptr;
}

// A std::exception becomes a code here, so that DoAreaCommand still records a result and reaches
// EndCommand, which closes what BeginCommand opened.
static int32_t Run(const std::function<int32_t(xVergoDocument&)>& inCommand, xVergoDocument& ioDocument) try {
    return inCommand(ioDocument);
} catch (const std::exception&) {
    return kNoMemory;
}

void xVergoMain::DoAreaCommand(QoAreaRef inArea, const std::function<int32_t(xVergoDocument&)>& inCommand) {
    xVergoDocument* document = ResolveArea(inArea);
    if (!document) return;
    document->GetUndo().ClosePending(); // what a program does is no typing
    document->BeginCommand();
    const int32_t code = Run(inCommand, *document);
    fCurrentArea = inArea; // a method that ran meanwhile may have used commands itself
    SetError(code);
    document->GetPresentation().RefreshView();
    document->EndCommand();
}

// The document gets the code even when it is 0, which replaces the error of an earlier command.
// Only other codes go on to the error method.
void xVergoMain::SetError(int32_t inCode) {
    if (xVergoDocument* document = GetCurrentDocument()) document->SetLastError(inCode);
    if (!inCode || !fErrorMethod.CanRun() || !HasStackForMethod()) return;
    VStr<255> text;
    GetErrorText(inCode, text);
    const VLong area(fCurrentArea), code(inCode);
    fErrorMethod.Call({&area, &code, &text});
}

void xVergoMain::GetErrorText(int32_t inCode, VString& outText) const {
    outText.ClearText(false);
    if (inCode < kFirstError || inCode > kLastError) return;
    // Strings count from 1, so code 1000 takes the first and 1004 the fifth. Codes outside the
    // range have left with an empty text.
    gPlugInResFile->GetString(outText, GetResourceBaseID() + kErrorTexts, inCode - kFirstError + 1);
}

// Callers ask this last, once they know that there is a method to run, so the alert doesn't appear
// for nothing.
bool xVergoMain::HasStackForMethod() const {
    constexpr int32_t kNeeded = 16000;
    if (gEngine->GetFreeStack() >= kNeeded) return true;
    ShowAlert(kStackAlert);
    return false;
}

static bool RunEventMethod(xVergoMethod& ioMethod, QoAreaRef inArea, xVergoHostEvent inEvent, int16_t inExtra) {
    const auto number = int16_t(inEvent);
    // A key comes as a UniChar and goes to the method as its Mac character. For other events the
    // extra value is passed on as it is.
    if (inEvent == xVergoHostEvent::kKey) inExtra = VKeySwitch(UniChar(inExtra), 0, false, false, false).GetMacChar();
    const VLong ref(inArea);
    const VWord shift(gSystem->IsShiftKeyDown()), option(gSystem->IsOptionKeyDown()),
        command(gSystem->IsCommandKeyDown()), event(number), extra(inExtra);
    // The method gets its parameters by position, so their order must stay as it is.
    return ioMethod.Ask({&ref, &shift, &option, &command, &event, &extra});
}

bool xVergoMain::CallEventMethod(QoAreaRef inArea, xVergoHostEvent inEvent, int16_t inExtra) {
    xVergoArea* area = AsVergoArea(FindArea(inArea));
    xVergoMethod* method = area ? area->GetMethods().events.Find(int16_t(inEvent)) : nullptr;
    if (!method) method = fMethods.events.Find(int16_t(inEvent));
    // False can mean that there is no method, that the stack is too small, or that the method
    // itself answered so.
    return method && HasStackForMethod() && RunEventMethod(*method, inArea, inEvent, inExtra);
}

static int32_t GetModifiers() {
    constexpr int32_t command = 256, shift = 512, capsLock = 1024, option = 2048;
    // Each key that is down adds its own bit, so command with shift gives 256 + 512 = 768.
    return gSystem->IsCommandKeyDown() * command + gSystem->IsShiftKeyDown() * shift +
           gSystem->IsCapsLockDown() * capsLock + gSystem->IsOptionKeyDown() * option;
}

static void RunActionMethod(xVergoMethod& ioMethod, QoAreaRef inArea, int32_t inAction) {
    const VLong ref(inArea), action(inAction), modifiers(GetModifiers());
    ioMethod.Call({&ref, &action, &modifiers});
}

bool xVergoMain::CallActionMethod(QoAreaRef inArea, int32_t inCommand) {
    const int32_t number = FindActionOfCommand(inCommand);
    xVergoArea* area = AsVergoArea(FindArea(inArea));
    // An area's method that can't run gives way to the one for all areas. Both branches name
    // existing objects, so the reference binds to the stored method and not to a copy.
    xVergoMethod& method = area && area->GetMethods().action.CanRun() ? area->GetMethods().action : fMethods.action;
    if (!number || !method.CanRun()) return false;
    // Without enough stack the method is skipped, but the answer is still true: there is a method
    // for this choice, and the user has seen the alert.
    if (HasStackForMethod()) RunActionMethod(method, inArea, number);
    return true;
}

static void RunCommandMethod(xVergoMethod& ioMethod, QoAreaRef inArea, int32_t inCommand) {
    const VLong ref(inArea), command(inCommand);
    ioMethod.Call({&ref, &command});
}

// Works as CallActionMethod does, but passes the command's own number and no modifiers, so it also
// serves commands that are no actions.
bool xVergoMain::CallCommandMethod(QoAreaRef inArea, int32_t inCommand) {
    xVergoArea* area = AsVergoArea(FindArea(inArea));
    xVergoMethod& method = area && area->GetMethods().command.CanRun() ? area->GetMethods().command : fMethods.command;
    if (!method.CanRun()) return false;
    if (HasStackForMethod()) RunCommandMethod(method, inArea, inCommand);
    return true;
}
