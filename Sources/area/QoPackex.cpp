// The plug-in's one door. It brings the class library and the package up and down, refuses hosts that it can't work
// with, and hands everything else to the package. No exception leaves it.
#include "Interface/QoHost.h"

#include "area/xVergoMain.h"
#include "host/VEngine.h"
#include "system/VLibrary.h"
#include "system/VResourceFile.h"
#include "system/VScrap.h"
#include "system/VSystem.h"

#include "Platform/Bytes.h"

using namespace oldpack;

constexpr int16_t kEarlyAlerts = 12006; // the alerts, before the base is known

constexpr uint16_t kLastOldHost = 0x066F;
constexpr uint32_t kLastKnownResources = 0x06700000;

// The host's resources may tell the version that they were made for.
static bool HasNewerResources(int16_t inID) {
    VResourceFile* file = gEngine->GetHostResFile();
    if (!file) return false;
    const StResource version(*file, "xVER"_code, inID);
    return version.Size() >= 4 && platform::GetU32(version.Data()) > kLastKnownResources;
}

static void End(void*& outSlot) {
    if (gPackage && gClipScrap) gClipScrap->KeepPromises();
    delete gPackage;
    gPackage = nullptr;
    outSlot = nullptr;
    DeinitLibrary();
}

// A start that is refused leaves nothing behind.
static void Start(int32_t inSelector, QoStartBlock& ioStart, void*& outSlot) {
    const auto refuse = [&](int16_t inList, xVergoAlert inAlert) {
        if (inSelector == kQoStart) gSystem->AlertFromResource(*gPlugInResFile, inList, inAlert);
        End(outSlot);
    };
    InitLibrary(ioStart);
    if (gEngine->GetHostVersion() <= kLastOldHost) return refuse(kEarlyAlerts, kHostTooOldAlert);
    gPackage = new xVergoMain(ioStart);
    const int16_t base = gPackage->GetResourceBaseID();
    if (HasNewerResources(base)) return refuse(int16_t(base + kAlertTexts), kResourcesTooNewAlert);
    outSlot = gPackage;
}

extern "C" __attribute__((visibility("default"))) void QoPackex(int32_t selector, void* params, void** slot,
                                                                void* extra) {
    const bool starts = selector == kQoStart || selector == kQoStartQuietly;
    const bool ends = selector == kQoEnd || selector == kQoEndQuietly;
    if (starts && gPackage) return;
    try {
        if (starts) Start(selector, *static_cast<QoStartBlock*>(params), *slot);
        if (gPackage && *slot == gPackage) gPackage->Dispatch(selector, params, extra);
    } catch (...) {
        if (starts) End(*slot);
    }
    if (ends) End(*slot);
}
