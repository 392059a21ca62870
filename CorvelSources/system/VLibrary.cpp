/*
 * Brings up the library's global objects and takes them down again. gMemory also serves as the
 * sign that the library runs: a second InitLibrary, or a DeinitLibrary without a start, does
 * nothing.
 */
#include "system/VLibrary.h"

#include "core/VMemoryMgr.h"
#include "graphics/VLook.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "system/VIntlMgr.h"
#include "system/VScrap.h"
#include "system/VSystem.h"
#include "views/VCursor.h"
#include "views/VTip.h"

namespace oldpack {

static void NotifyHost(bool inStarts) {
    QoCallExBlock block;
    block.flag1 = inStarts;
    QoCallEx(kQoLibraryNotice, &block);
}

// The global is null before its object's destructor runs, so that nobody finds a half-dead one.
template <typename T>
static void Delete(T*& ioGlobal) {
    delete std::exchange(ioGlobal, nullptr);
}

static void MakeGlobals(const QoStartBlock& inStart, int32_t inLanguage) {
    VIntlManagerRoot::Create(inLanguage);
    gHostFormats = gEngine = new VEngine(inStart);
    gSystem = new VSystem;
    gSystem->LoadFileKindMap();
    gIntlRoot->Init();
    gSystem->ActivateFonts();
    SetImageValueFactory([](int32_t kind) -> std::unique_ptr<VValue> { return VImageData::Create(kind); });
    gCursor = new VCursor;
    gTip = new VTip;
    gClipScrap = new VClipScrap;
}

void InitLibrary(const QoStartBlock& inStart, int32_t inLanguage) {
    if (gMemory) return;
    // The host's pointers must be in place before NotifyHost, which calls through QoCallEx.
    QoCallEx = inStart.callEx;
    QoCall = inStart.call;
    NotifyHost(true);
    gMemory = new VMemoryMgr_Slot;
    try {
        MakeGlobals(inStart, inLanguage);
    } catch (...) {
        // Works on a half-made set too, since gMemory exists by now and deleting a null global
        // does nothing.
        DeinitLibrary();
        throw;
    }
}

void DeinitLibrary() {
    if (!gMemory) return;
    DeinitLooks();
    Delete(gClipScrap);
    Delete(gTip);
    Delete(gCursor);
    gHostFormats = nullptr;
    Delete(gEngine);
    Delete(gSystem);
    VIntlManagerRoot::Shutdown();
    // Goes after the other objects, so that it is still there while their destructors run. The
    // host is told before its pointers are cleared.
    Delete(gMemory);
    NotifyHost(false);
    QoCallEx = nullptr;
    QoCall = nullptr;
}

} // namespace oldpack
