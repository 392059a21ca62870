/*
 * Holds the plug-in's link to the host: the two entry points that calls go through, the facts
 * reported at start, and the resource files. The constructor must store the entry points before
 * Init, which already calls the host. The other methods here mostly pack their arguments into a
 * block, ask, and pick the result out of the answer.
 */
#include "host/VEngine.h"

#include "HostCalls.h"
#include "host/VDesignResFile.h"
#include "system/VMacResFile.h"

namespace oldpack {

QoCallEntry QoCall = nullptr;
QoCallExEntry QoCallEx = nullptr;
VEngine* gEngine = nullptr;

VEngine::VEngine(const QoStartBlock& inStart) {
    QoCall = inStart.call;
    QoCallEx = inStart.callEx;
    Init();
}

VEngine::~VEngine() {
    // The global only borrows the file owned here. It is cleared just if it still refers to this
    // engine's file, so one set by another owner is left alone.
    if (gPlugInResFile == fPlugInResFile.get()) gPlugInResFile = nullptr;
}

void VEngine::Init() {
    const QoCallBlock info = Ask(kQoStartupInfo);
    fHostText1.FromUniCString(info.text);
    fFlags = uint32_t(info.param1);
    fHostVersion = info.param2;

    auto hostFile = std::make_unique<VMacResFile>(platform::ResourceFileRef(info.number));
    hostFile->SetSearchChain(true);
    fHostResFile = std::move(hostFile);
    fDesignResFile = std::make_unique<VDesignResFile>();
    fPlugInResFile = std::make_unique<VMacResFile>(platform::CurrentResourceFile());
    // Code elsewhere reaches the file through this global, while fPlugInResFile keeps the
    // ownership.
    gPlugInResFile = fPlugInResFile.get();
}

void VEngine::Alert(const VString& inText) { Ask(kQoAlert, NamedExBlock(inText)); }

void VEngine::AlertFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex) {
    VStr<255> text;
    inFile.GetString(text, inList, inIndex);
    // A string that comes back empty shows no alert.
    if (!text.IsEmpty()) Alert(text);
}

bool VEngine::AskQuestion(const VString& inText) { return Ask(kQoAskQuestion, NamedBlock(inText)).param2 == 1; }

bool VEngine::AskQuestionFromResource(VResourceFile& inFile, int16_t inList, int32_t inIndex) {
    VStr<255> text;
    inFile.GetString(text, inList, inIndex);
    // Without a text nothing is asked, and the result is the same as for a refusal.
    return !text.IsEmpty() && AskQuestion(text);
}

void VEngine::BeginTrackingLoop() { Ask(kQoBeginTrackingLoop); }
void VEngine::EndTrackingLoop() { Ask(kQoEndTrackingLoop); }
void VEngine::BeginSystemDialog() { Ask(kQoBeginSystemDialog); }
void VEngine::EndSystemDialog() { Ask(kQoEndSystemDialog); }
int32_t VEngine::GetFreeStack(int32_t inNeeded) { return Ask(kQoFreeStack, {.param1 = inNeeded}).param2; }
int32_t VEngine::GetCurrentPort() { return Ask(kQoGetLook).param1; }
bool VEngine::GetHostMode() { return Ask(kQoGetMode).param1 == 2; }

void VEngine::DelayProcess(int32_t inCount) {
    // Zero or less yields once to all and skips the loop; 3 yields three times.
    if (inCount < 1) Ask(kQoYieldToAll);
    for (int32_t i = 0; i < inCount; i++) Ask(kQoYield);
}

void VEngine::PauseTicks(int32_t inTicks, QoProcess inProcess) {
    // A process of 0 stands for the calling one, whose number is then asked of the host.
    Ask(kQoDelayProcess, {.param1 = inProcess ? inProcess : CurrentProcessNumber(), .param2 = inTicks});
}

QoProcess VEngine::CurrentProcessNumber() { return Ask(kQoCurrentProcess).param1; }

QoProcess VEngine::NewProcess(const VString& inName, int32_t inStackSize, QoProcedure inRun, void* inArgument) {
    QoCallBlock block;
    inName.ToUniChars(block.name2, 256);
    block.procedure = inRun;
    // Only the address is handed over, so the argument must outlive this call for as long as the
    // new process uses it.
    block.pointer = inArgument;
    block.param3 = inStackSize;
    return Ask(kQoNewProcess, block).param1;
}

int32_t VEngine::StringToTime(const VString& inText) {
    QoCallExBlock block;
    // The text goes into the block with a limit of 83, not the 256 used for names.
    inText.ToUniChars(block.name, 83);
    block.param1 = kHostTime;
    return Ask(kQoParseValue, block).param2;
}

int32_t VEngine::GetTwoDigitYearSettings(int32_t& outPivot, int32_t& outCentury) {
    const QoCallExBlock answer = Ask(kQoGetCentury);
    outPivot = answer.param1;
    outCentury = answer.param2;
    // Both results are written even when an error is returned, so callers should look at the error
    // before using them.
    return answer.error;
}

const QoFormatters& VEngine::GetFormatters() {
    // Asked of the host at the first call only. The member is created before the call so that the
    // host can fill it in place; later calls return the same object.
    if (!fFormatters) Ask(kQoGetFormatters, {.pointer = &fFormatters.emplace()});
    return *fFormatters;
}

} // namespace oldpack
