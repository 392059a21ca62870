/*
 * Gives access to the resources of the design's structure file by asking the host for each
 * operation. Numbered, Named and Handled fill a call block that tells which resource is meant, and
 * AskFile adds the file's reference and makes the call. Handles that the host loaded for a request
 * are remembered in fLoadedHandles until they are given back. Methods that return a resource
 * number use -1 for failure, and those that return a handle use 0.
 */
#include "host/VDesignResFile.h"

#include "HostCalls.h"
#include "core/VArrays.h"
#include "core/VMemoryMgr.h"
#include "system/VMacResFile.h"

namespace oldpack {

VDesignResFile::VDesignResFile() {
    const QoCallExBlock answer = Ask(kQoOpenStructureResources);
    fReference = answer.error ? int16_t(-1) : answer.table;
}

// A file that isn't open answers with an error and the host isn't called, so the methods here
// needn't test for it themselves. The block is a copy, which leaves the caller's unchanged.
QoCallExBlock VDesignResFile::AskFile(QoCallExSelector inSelector, QoCallExBlock inBlock) const {
    if (!IsOpen()) return {.error = -1};
    inBlock.table = fReference;
    return Ask(inSelector, inBlock);
}

// What a service is about: a resource by its number, its name or its handle.

static QoCallExBlock Numbered(VCode inType, int32_t inID) { return {.param1 = int32_t(inType), .param2 = inID}; }

static QoCallExBlock Named(VCode inType, const VString& inName) {
    QoCallExBlock block = NamedExBlock(inName);
    block.param1 = int32_t(inType);
    return block;
}

static QoCallExBlock Handled(VBlockID inResource) { return {.handle = QoHandle(inResource)}; }

// Adding and removing.

int16_t VDesignResFile::AddResource(VCode inType, int16_t inID, const VString* inName, const void* inData,
                                    uint32_t inSize) {
    // Changes to the resources drop the cached strings first, as these could be out of date
    // afterwards.
    DropStringCache();
    // Without data the resource is filled with inSize zero bytes. The string must live until the
    // call is done, because the block just points to it.
    const std::string empty(inData ? 0 : inSize, '\0');
    QoCallExBlock block = inName ? Named(inType, *inName) : Numbered(inType, inID);
    block.param2 = inID;
    block.flag1 = inID == -1;
    block.pointer = const_cast<void*>(inData ? inData : empty.data());
    block.param3 = int32_t(inSize);
    const QoCallExBlock answer = AskFile(kQoAddStructureResource, block);
    // The number comes from the answer and not from inID, which may have been -1.
    return answer.error ? int16_t(-1) : int16_t(answer.param2);
}

bool VDesignResFile::Remove(const QoCallExBlock& inResource) {
    DropStringCache();
    return AskFile(kQoRemoveStructureResource, inResource).error == 0;
}

bool VDesignResFile::RemoveResource(VCode inType, int16_t inID) { return Remove(Numbered(inType, inID)); }
bool VDesignResFile::RemoveResourceHandle(VBlockID inResource) { return inResource && Remove(Handled(inResource)); }

bool VDesignResFile::RemoveNamedResource(VCode inType, const VString& inName) {
    // An empty name is refused, as the block would then carry the type and no name to go by.
    return !inName.IsEmpty() && Remove(Named(inType, inName));
}

bool VDesignResFile::RemoveAllResources(VCode inType) {
    const std::unique_ptr<VArrayWord> ids = GetResourceIDs(inType);
    bool removed = ids != nullptr;
    // The numbers were listed beforehand, so removing doesn't disturb the walk. The array counts
    // from 1, the first failure ends the loop, and a type without resources counts as removed.
    for (int32_t i = 1; removed && i <= ids->GetCount(); i++) removed = RemoveResource(inType, ids->GetWord(i));
    return removed;
}

// Reading.

VBlockID VDesignResFile::Take(const QoCallExBlock& inAnswer) {
    if (inAnswer.error) return 0;
    // An unset flag1 in the answer marks a handle that has to be given back; others are passed on
    // without a record.
    if (!inAnswer.flag1) fLoadedHandles.insert(inAnswer.handle);
    return VBlockID(inAnswer.handle);
}

void VDesignResFile::GiveBack(QoHandle inResource) {
    // erase tells whether the handle was on record, so it is given back once and unknown handles
    // are ignored.
    if (fLoadedHandles.erase(inResource)) AskFile(kQoReleaseLoadedHandle, {.handle = inResource});
}

VBlockID VDesignResFile::GetResource(VCode inType, int16_t inID) {
    return Take(AskFile(kQoGetStructureResource, Numbered(inType, inID)));
}

VBlockID VDesignResFile::GetIndResource(VCode inType, int32_t inIndex) {
    return Take(AskFile(kQoGetIndexedStructureResource, Numbered(inType, inIndex)));
}

void VDesignResFile::ReleaseResourceHandle(VBlockID inResource) {
    if (!inResource) return;
    GiveBack(QoHandle(inResource));
    AskFile(kQoReleaseStructureResource, Handled(inResource));
}

void VDesignResFile::ReleaseResource(VCode inType, int16_t inID) {
    if (!fLoadedHandles.empty()) {
        // The handle is needed to find it in fLoadedHandles, but the lookup must not load the
        // resource just to release it. Loading is therefore switched off for the one call, and the
        // answer's flag1 serves to restore the former setting. With nothing on record all this is
        // skipped.
        const bool loads = AskFile(kQoSetStructureResourceLoading, {.flag1 = false}).flag1;
        const QoHandle handle = AskFile(kQoGetStructureResource, Numbered(inType, inID)).handle;
        AskFile(kQoSetStructureResourceLoading, {.flag1 = loads});
        GiveBack(handle);
    }
    AskFile(kQoReleaseStructureResource, Numbered(inType, inID));
}

VBlockID VDesignResFile::DetachResource(VBlockID inResource) {
    const QoCallExBlock answer = AskFile(kQoDetachStructureResource, Handled(inResource));
    if (answer.error) return 0;
    // The detached handle is a separate one, so the resource itself can be released; gMemory takes
    // charge of the new handle. After a failure the resource is left as it was.
    ReleaseResourceHandle(inResource);
    return gMemory->AttachHandle(answer.handle);
}

void* VDesignResFile::LoadResource(VBlockID inResource) {
    // An empty resource gives null before anything is locked, so UnlockResource is due just for a
    // pointer that isn't null.
    if (!GetResourceDataSize(inResource)) return nullptr; // which nobody unlocks
    QoCallExBlock block = Handled(inResource);
    block.flag1 = true;
    // The address is fetched after the call, when the data is loaded and locked.
    return AskFile(kQoLoadStructureResource, block).error ? nullptr : platform::HandleData(block.handle);
}

// The same service as in LoadResource, but with flag1 left unset, which undoes the lock.
void VDesignResFile::UnlockResource(VBlockID inResource) { AskFile(kQoLoadStructureResource, Handled(inResource)); }
uint32_t VDesignResFile::GetResourceDataSize(VBlockID inResource) {
    return uint32_t(platform::HandleSize(QoHandle(inResource)));
}

bool VDesignResFile::SetResourceSize(VBlockID inResource, uint32_t inSize) {
    return platform::SetHandleSize(QoHandle(inResource), inSize);
}

void VDesignResFile::WriteResource(VBlockID inResource) { AskFile(kQoWriteStructureResource, Handled(inResource)); }
VResult VDesignResFile::Save() {
    // Tested here as well, so that a closed file reports kNotOpen and not the -1 of AskFile.
    return IsOpen() ? VResult(AskFile(kQoSaveStructureResources).error) : VMacResFile::kNotOpen;
}

// Questions.

int32_t VDesignResFile::CountResources(VCode inType) {
    return AskFile(kQoCountStructureResources, Numbered(inType, 0)).param3;
}

bool VDesignResFile::ResourceExists(VCode inType, int16_t inID) {
    return AskFile(kQoGetStructureResourceInfo, Numbered(inType, inID)).error == 0;
}

uint32_t VDesignResFile::GetResourceSize(VCode inType, int16_t inID) {
    return uint32_t(AskFile(kQoGetStructureResourceInfo, Numbered(inType, inID)).param3);
}

static int16_t GetID(const QoCallExBlock& inAnswer) { return inAnswer.error ? int16_t(-1) : int16_t(inAnswer.param2); }

int16_t VDesignResFile::GetIDFromName(VCode inType, const VString& inName) {
    return inName.IsEmpty() ? int16_t(-1) : GetID(AskFile(kQoGetStructureResourceInfo, Named(inType, inName)));
}

int16_t VDesignResFile::GetIDByIndex(VCode inType, int32_t inIndex) {
    // The resource is fetched just to learn its number and released again. For an index without a
    // resource both following calls accept the 0, and the result is -1.
    const VBlockID resource = GetIndResource(inType, inIndex);
    const int16_t id = GetResourceInfo(resource);
    ReleaseResourceHandle(resource);
    return id;
}

int16_t VDesignResFile::GetResourceInfo(VBlockID inResource) {
    return inResource ? GetID(AskFile(kQoGetStructureResourceInfo, Handled(inResource))) : int16_t(-1);
}

int16_t VDesignResFile::GetUniqueID(VCode inType) {
    return GetID(AskFile(kQoGetUniqueStructureResourceID, Numbered(inType, 0)));
}

void VDesignResFile::GetHandleName(VString& outName, VBlockID inResource) {
    outName.FromUniCString(AskFile(kQoGetStructureResourceInfo, Handled(inResource)).name);
}

void VDesignResFile::GetResourceName(VString& outName, VCode inType, int16_t inID) {
    outName.FromUniCString(AskFile(kQoGetStructureResourceInfo, Numbered(inType, inID)).name);
}

void VDesignResFile::SetResourceInfo(VCode inType, int16_t inID, const VString& inName) {
    QoCallExBlock block = Named(inType, inName);
    // Named leaves param2 free, so the block can hold the resource's number along with the name to
    // set.
    block.param2 = inID;
    AskFile(kQoSetStructureResourceInfo, block);
}

// Reads the array that a service has filled; null when it failed.
template <typename Array>
static std::unique_ptr<Array> TakeArray(const QoCallExBlock& inAnswer) {
    // On failure there is no host value to release. Otherwise it is converted first and released
    // after, and the cast relies on the caller naming the array type that its service fills.
    if (inAnswer.error) return nullptr;
    std::unique_ptr<VValue> array = gEngine->HostToValue(*inAnswer.value);
    gEngine->ReleaseHostValue(*inAnswer.value);
    return std::unique_ptr<Array>(static_cast<Array*>(array.release()));
}

std::unique_ptr<VArrayLong> VDesignResFile::GetResourceTypes() {
    // The host writes into this variable through the block's pointer, so it has to exist until
    // TakeArray has read it.
    HostValue types;
    return TakeArray<VArrayLong>(AskFile(kQoGetStructureResourceTypes, {.value = &types}));
}

std::unique_ptr<VArrayString> VDesignResFile::GetResourceNames(VCode inType) {
    HostValue names;
    return TakeArray<VArrayString>(AskFile(kQoGetStructureResourceNames, {.value = &names, .param1 = int32_t(inType)}));
}

std::unique_ptr<VArrayWord> VDesignResFile::GetResourceIDs(VCode inType) {
    HostValue ids;
    return TakeArray<VArrayWord>(AskFile(kQoGetStructureResourceIDs, {.value = &ids, .param1 = int32_t(inType)}));
}

void VDesignResFile::BeginUse() {
    // The answer's table is the file that was in use before. Kept on a stack, it lets uses be
    // nested, each EndUse undoing the latest BeginUse.
    if (IsOpen()) fUseStack.push_back(AskFile(kQoUseStructureResources).table);
}

void VDesignResFile::EndUse() {
    if (fUseStack.empty()) return;
    // Asked directly, because AskFile would replace the table with this file's own reference.
    Ask(kQoUseStructureResources, {.table = fUseStack.back()});
    fUseStack.pop_back();
}

} // namespace oldpack
