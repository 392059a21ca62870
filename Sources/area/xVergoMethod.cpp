/*
 * Runs a named method of the host with a flag raised for as long as the call lasts, which makes
 * CanRun answer false to whoever tests it meanwhile.
 */
#include "area/xVergoMethod.h"

#include "host/VEngine.h"

using namespace oldpack;

namespace {

class StMark {
public:
    explicit StMark(bool& ioFlag) : fFlag(ioFlag) { fFlag = true; }
    ~StMark() { fFlag = false; }

private:
    bool& fFlag;
};

} // namespace

void xVergoMethod::Call(std::initializer_list<const VValue*> inParameters) {
    const StMark running(fRunning);
    VEngineCallback(fName).Call(inParameters);
}

bool xVergoMethod::Ask(std::initializer_list<const VValue*> inParameters) {
    const StMark running(fRunning);
    const std::unique_ptr<VValue> answer = VEngineCallback(fName).CallFunction(inParameters);
    // No answer and a null answer both count as 0.
    return answer && !answer->IsNull() && answer->GetLong() != 0;
}
