#include "host/VEngine.h"

namespace oldpack {

QoCallEntry QoCall = nullptr;
QoCallExEntry QoCallEx = nullptr;
VEngine* gEngine = nullptr;

VEngine::VEngine(const QoStartBlock& inStart) {
    QoCall = inStart.call;
    QoCallEx = inStart.callEx;
}

VEngine::~VEngine() = default;

int32_t VEngine::StringToTime(const VString& inText) {
    QoCallExBlock block;
    inText.ToUniChars(block.name, 83);
    block.param1 = kHostTime;
    QoCallEx(kQoParseValue, &block);
    return block.param2;
}

int32_t VEngine::GetTwoDigitYearSettings(int32_t& outPivot, int32_t& outCentury) {
    QoCallExBlock block;
    const int32_t result = QoCallEx(kQoGetCentury, &block);
    outPivot = block.param1;
    outCentury = block.param2;
    return result;
}

const QoFormatters& VEngine::GetFormatters() {
    if (!fFormatters) {
        QoCallExBlock block;
        block.pointer = &fFormatters.emplace();
        QoCallEx(kQoGetFormatters, &block);
    }
    return *fFormatters;
}

} // namespace oldpack
