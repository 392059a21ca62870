/*
 * Receives the host's calls and sends them on: notices to HandleSystemEvent, area events to the
 * areas, the rest to DoCommand. Areas are owned by fAreas and known to the host by reference. An
 * area taken out of the list can't be found any more, but its object lives on until the outermost
 * StDispatch ends, so a method may delete the very area it runs in. fActiveArea remembers which
 * area is active, and FollowActivation keeps it right before an event reaches its area.
 */
#include "host/VPackage.h"

#include "system/VMacResFile.h"
#include "system/VResourceFlipper.h"

#include "Platform/Bytes.h"

#include <algorithm>

namespace oldpack {

VPackage* gPackage = nullptr;

constexpr int16_t kFirstMarkedVersion = 1536;
constexpr int32_t kPackageMark = 1632;

VPackage::VPackage(QoStartBlock& ioStart) {
    if (ioStart.version >= kFirstMarkedVersion) ioStart.packageMark = kPackageMark;
    ReadDescription();
    // The function can't hold a package of its own, so it goes through gPackage and answers false
    // while there is none.
    gPackageFlipProc = [](int32_t inDirection, VCode inType, uint32_t inSize, void* ioData) {
        return gPackage && gPackage->SwapResource(inDirection, inType, inSize, ioData);
    };
}

VPackage::~VPackage() { gPackageFlipProc = nullptr; }

// The name, the number and the routines. A routine whose name is marked stands for a kind of area, not for a command.
void VPackage::ReadDescription() {
    if (const StResource description(*gPlugInResFile, gPlugInResFile->GetIndResource("QBNX"_code, 1)); description) {
        constexpr uint32_t kNumberAt = 8;
        fResourceBase = gPlugInResFile->GetIDByIndex("QBNX"_code, 1);
        gPlugInResFile->GetResourceName(fName, "QBNX"_code, fResourceBase);
        // The resource's own ID is the base unless the description is long enough, at least 10
        // bytes, to hold a 16-bit number at offset 8.
        if (description.Size() >= kNumberAt + 2) fResourceBase = platform::GetI16(description.Data() + kNumberAt);
    }
    VStr<255> name;
    // The first empty string ends the list, so a gap would hide the routines after it. Numbers are
    // added in rising order, which the binary search in IsAreaRoutine needs: "Open", "_Calendar",
    // "%Editor" give 2 and 3.
    for (int16_t routine = 1; routine < INT16_MAX; routine++) {
        gPlugInResFile->GetString(name, fResourceBase, routine);
        if (name.IsEmpty()) return;
        const UniChar mark = name.GetUniCharAt(1);
        if (mark == u'_' || mark == u'%') fAreaRoutines.push_back(routine);
    }
}

bool VPackage::IsAreaRoutine(int32_t inSelector) const {
    return std::ranges::binary_search(fAreaRoutines, int16_t(inSelector));
}

// ---- Calls of the host ----

VPackage::StDispatch::StDispatch(VPackage* inPackage) : fPackage(inPackage) {
    if (fPackage) fPackage->fDispatches++;
}

VPackage::StDispatch::~StDispatch() {
    if (!fPackage) return;
    // Destructors may call DeleteLater again, so the list is swapped for an empty one before it is
    // cleared, and the loop goes on until nothing is added. If A's end deletes B, the first round
    // destroys A and the second B. The count stays at 1 meanwhile, so calls nested in a destructor
    // don't empty the list themselves.
    if (fPackage->fDispatches == 1)
        while (!fPackage->fDeleted.empty()) std::exchange(fPackage->fDeleted, {}).clear();
    fPackage->fDispatches--;
}

void VPackage::DeleteLater(std::shared_ptr<void> inObject) {
    // Outside a dispatch nothing keeps the object, and it goes with the parameter unless someone
    // else shares it.
    if (fDispatches) fDeleted.push_back(std::move(inObject));
}

void VPackage::Dispatch(int32_t inSelector, void* inParams, void* ioExtra) {
    const StDispatch dispatch(this);
    // The selector decides what inParams points to, so the casts below are right only in this
    // order of tests.
    if (inSelector < 0) return HandleSystemEvent(inSelector, static_cast<QoNotice*>(inParams));
    if (IsAreaRoutine(inSelector)) return HandleAreaEvent(int16_t(inSelector), *static_cast<QoAreaBlock*>(inParams));
    DoCommand(inSelector, static_cast<void* const*>(inParams), ioExtra);
}

void VPackage::HandleSystemEvent(int32_t inSelector, QoNotice* ioNotice) {
    switch (inSelector) {
    case kQoStart:
    case kQoStartQuietly:
        OpenPreferences();
        Init();
        break;
    case kQoEnd:
    case kQoEndQuietly:
        // DeInit still finds the areas; they are closed after it.
        DeInit();
        CloseAreas(true);
        break;
    case kQoCloseAreas:
        HostNotice4(*ioNotice);
        // Only the number 1 closes areas, and then only those that commands made.
        if (ioNotice->number1 != 1) break;
        if (const int32_t count = CloseAreas(false)) AreasClosed(count);
        break;
    case -3: HostNotice3(*ioNotice); break;
    case -201: NestingEntered(); break;
    case -202: NestingLeft(); break;
    case -205:
        // A query that nobody answers must not leave old numbers in the notice.
        if (!HostQuery205(*ioNotice)) ioNotice->number3 = ioNotice->number4 = 0;
        break;
    case -207: HostNotice207(*ioNotice); [[fallthrough]];
    case -206: HostNotice206(*ioNotice); break;
    }
}

// ---- Areas ----

QoAreaRef VPackage::AddArea(std::unique_ptr<VArea> inArea) {
    // The reference stays good after the move, since only the ownership changes hands.
    VArea& area = *inArea;
    return area.fRef = fAreas.Add(std::move(inArea));
}

void VPackage::DeleteArea(QoAreaRef inArea) {
    std::unique_ptr<VArea> area = fAreas.Remove(inArea);
    if (!area) return;
    // The object may still be running, so it loses its reference now and is destroyed later. Close
    // isn't called here; that is left to the caller.
    area->fRef = 0;
    if (fActiveArea == inArea) fActiveArea = 0;
    DeleteLater(std::move(area));
}

VArea* VPackage::FindArea(QoAreaRef inArea) {
    const std::unique_ptr<VArea>* area = fAreas.Find(inArea);
    return area ? area->get() : nullptr;
}

VAreaKind VPackage::GetObjectKind(QoAreaRef inArea) {
    const VArea* area = FindArea(inArea);
    return area ? area->GetKind() : kNoArea;
}

// All of them, or those that commands made. Answers how many there were.
int32_t VPackage::CloseAreas(bool inAll) {
    // Closing changes fAreas, so the references are gathered first. Each is looked up again
    // because closing one area may have deleted another, which still counts in the answer.
    std::vector<QoAreaRef> areas;
    fAreas.ForEach([&](QoAreaRef inRef, const std::unique_ptr<VArea>& inArea) {
        if (inAll || inArea->GetKind() == kOffscreenArea) areas.push_back(inRef);
    });
    for (const QoAreaRef ref : areas)
        if (VArea* area = FindArea(ref)) {
            area->Close();
            DeleteArea(ref);
        }
    return int32_t(areas.size());
}

void VPackage::HandleAreaEvent(int32_t inRoutine, QoAreaBlock& ioBlock) {
    QoEventRecord& event = *ioBlock.event;
    switch (event.what) {
    case kQoQueryRoutine:
        // A zero answer leaves the event as it came.
        if (const int32_t answer = QueryAreaRoutine(inRoutine, ioBlock)) {
            event.message = kQoQueryRoutine;
            event.when = answer;
        }
        return;
    case kQoDrawDesign:
    case kQoEditProperties:
    case kQoDisposeProperties:
    case kQoHasProperties: return HandleDesignEvent(inRoutine, ioBlock);
    case kQoInitArea:
    case kQoRestoreArea:
    case kQoOpenDesign: {
        // The new area's reference is written into the block, and then the same event goes on to
        // DispatchAreaEvent, which finds the area by it.
        std::unique_ptr<VArea> area = CreateArea(inRoutine, ioBlock);
        if (!area) return;
        *ioBlock.area = AddArea(std::move(area));
    }
    }
    DispatchAreaEvent(ioBlock);
}

void VPackage::DispatchAreaEvent(QoAreaBlock& ioBlock) {
    // VExpandedWindow comes here without passing through Dispatch, so the deletion has to be held
    // back here as well.
    const StDispatch dispatch(this);
    const QoEventRecord& event = *ioBlock.event;
    const QoAreaRef ref = *ioBlock.area;
    VArea* area = FindArea(ref);
    if (!area || area->GetKind() == kOffscreenArea) return;
    // This is noted before the area gets the event, since areas write their answers into the same
    // record.
    const bool closing = event.what == kQoCloseArea || event.what == kQoCloseDesign;
    if (area->GetKind() == kRuntimeArea) FollowActivation(*area, ioBlock);
    // The events that FollowActivation sends may have deleted the area. The pointer would still be
    // good, but the area is no longer to be called.
    if (!FindArea(ref)) return;
    area->HandleAreaEvent(ioBlock);
    if (closing && area->IsClosed()) DeleteArea(ref);
}

std::unique_ptr<VArea> VPackage::CreateArea(int32_t inRoutine, QoAreaBlock& ioBlock) {
    const QoEventRecord& event = *ioBlock.event;
    const QoSavedState* state = event.savedState;
    if (event.what == kQoOpenDesign) return CreateDesignPlugIn(inRoutine, ioBlock);
    if (state && state->printing) return CreatePrintingPlugIn(inRoutine, ioBlock);
    // A restored area is a runtime one if its saved state says so. A new one is if it has no state
    // and modifiers isn't zero; with modifiers 0 it becomes an output area.
    const bool isRuntime = event.what == kQoRestoreArea ? state && state->runtime : !state && event.modifiers;
    return isRuntime ? CreatePlugIn(inRoutine, ioBlock) : CreateOutputPlugIn(inRoutine, ioBlock);
}

// The area is made for this one event.
void VPackage::HandleDesignEvent(int32_t inRoutine, QoAreaBlock& ioBlock) {
    std::unique_ptr<VArea> created = CreateDesignPlugIn(inRoutine, ioBlock);
    if (!created) return;
    VArea& area = *created;
    const QoAreaRef ref = AddArea(std::move(created));
    area.HandleAreaEvent(ioBlock);
    area.Close();
    DeleteArea(ref);
}

// One area at a time is active. Not every host says that another one was left, or that a clicked one was entered. Where
// the wheel turns, the host decides: it may be over a window that isn't active.
void VPackage::FollowActivation(VArea& inArea, const QoAreaBlock& inBlock) {
    const QoAreaRef ref = inArea.GetRef();
    const bool wasActive = ref == fActiveArea;
    // A message of 1 means that the whole window changed, so the event itself neither sets nor
    // clears fActiveArea.
    const bool counts = inBlock.event->message != 1;
    switch (inBlock.event->what) {
    case kQoMouseDown:
        if (wasActive) break;
        // With area 7 active, a click in area 9 sends 7 a deactivation and 9 an activation before
        // 9 gets the click.
        DeactivateArea(inBlock);
        fActiveArea = ref;
        SendOwnEvent(kQoActivate, ref, inBlock);
        break;
    case kQoActivate:
        if (!wasActive) DeactivateArea(inBlock);
        if (counts) fActiveArea = ref;
        break;
    case kQoDeactivate:
        if (wasActive && counts) fActiveArea = 0;
        break;
    case kQoPageChange:
        if (wasActive) DeactivateArea(inBlock);
        break;
    }
}

void VPackage::DeactivateArea(const QoAreaBlock& inBlock) {
    // fActiveArea is already 0 when the area hears of it, so calls made from its handler see no
    // active area.
    SendOwnEvent(kQoDeactivate, std::exchange(fActiveArea, 0), inBlock);
}

// The block is a copy, so pointing it at another event and area leaves the caller's alone. The
// area is called directly, not by DispatchAreaEvent, or FollowActivation would run again.
void VPackage::SendOwnEvent(QoAreaEvent inEvent, QoAreaRef inArea, QoAreaBlock ioBlock) {
    VArea* area = FindArea(inArea);
    if (!area) return;
    QoEventRecord event;
    event.what = inEvent;
    ioBlock.event = &event;
    ioBlock.area = &inArea;
    area->HandleAreaEvent(ioBlock);
}

} // namespace oldpack
