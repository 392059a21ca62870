// The host's part in printing.
#include "HostCalls.h"
#include "system/VPrinting.h"

namespace oldpack {

bool VEngine::AcquireHostPrinter(bool inStartJob, bool& outHostJob) {
    const QoCallExBlock answer = Ask(inStartJob ? kQoClaimPrinter : kQoGetPrinterOwner);
    const bool hostPrints = inStartJob && VCode(answer.param4) == "PJOB"_code;
    const bool isOwner = answer.param1 == CurrentProcessNumber();
    outHostJob = hostPrints || isOwner;
    if (inStartJob) return hostPrints || !isOwner;
    return answer.param1 == 0;
}

void VEngine::ReleaseHostPrinter() { Ask(kQoEndPrinting); }

platform::PrintJob* VEngine::GetHostPrintJob() {
    return static_cast<platform::PrintJob*>(Ask(kQoGetPrintSession).pointer);
}

bool VEngine::GetPrintFile(int32_t inDestination, const VString& inPath, VString& outPath, bool& outAdds) {
    if (inDestination != VPrintSession::kToPrinter) {
        const VText path(inPath);
        const StStringChars characters(path);
        const HostText text = {path.GetLength(), characters.Uni()};
        if (Ask(kQoSetPrintDestination, {.text = text, .param1 = inDestination}).error) return false;
    }
    const QoCallExBlock answer = Ask(kQoGetPrinting);
    if (answer.error) return false;
    TakeText(answer.text, outPath);
    outAdds = answer.param1 != 0;
    return true;
}

void VEngine::BeginPrintDialog() { Ask(kQoBeforePrintDialog); }

} // namespace oldpack
