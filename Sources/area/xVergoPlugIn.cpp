#include "area/xVergoPlugIn.h"

#include "area/xVergoMain.h"

bool xVergoPlugIn::CallEventMethod(int32_t inEvent, int32_t inArgument) {
    return xVergoMain::Current().CallEventMethod(GetRef(), int16_t(inEvent), int16_t(inArgument));
}

void xVergoPlugIn::PageSetupChanged() {
    constexpr int32_t kPageSetupEvent = 8;
    CallEventMethod(kPageSetupEvent, 0);
}
