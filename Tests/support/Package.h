// The plug-in's entry for programs that have its code linked in, so that they can look at what it does.
#pragma once

#include "area/xVergoMain.h"

inline void EnterPackage(int32_t inSelector, void* inParams, void** ioSlot, void* ioExtra) {
    using oldpack::gPackage;
    if (inSelector == kQoStart) *ioSlot = gPackage = new xVergoMain(*static_cast<QoStartBlock*>(inParams));
    gPackage->Dispatch(inSelector, inParams, ioExtra);
    if (inSelector == kQoEnd) delete std::exchange(gPackage, nullptr);
}
