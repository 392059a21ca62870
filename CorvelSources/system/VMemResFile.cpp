/*
 * Keeps a whole resource file in one memory block, fImage, and works on it as a map sorted by type
 * and number. ReadImage only notes where the data of each entry lie; GetResource copies them into
 * a handle on demand, and fLoaded leads from that handle back to the entry. Save builds a new
 * image from the handles and from the parts of the old image that have none. An image may be in
 * either byte order: fSwapped tells which, and Convert turns the data round.
 */
#include "system/VMemResFile.h"

#include "Platform/Bytes.h"
#include "core/VArrays.h"
#include "core/VMemoryMgr.h"
#include "system/VResourceFlipper.h"

#include <new>
#include <random>

namespace oldpack {

// Begins every entry, and lets ReadImage find its place again in damaged data.
constexpr uint32_t kMark = 0x8E8EA1A1;
// The head is a tag, a version and a count of 4 bytes each. An entry head is the mark and the type
// (4 each), the name with its length byte (32), the size (4), the number and the attributes (2
// each), 48 in all.
constexpr size_t kHeadSize = 12, kEntryHeadSize = 48, kNameSize = 32;

// Numbers of an image in either order.
static uint32_t GetU32(const uint8_t* inBytes, bool inSwapped) {
    const uint32_t value = platform::GetU32(inBytes);
    return inSwapped ? __builtin_bswap32(value) : value;
}

static uint16_t GetU16(const uint8_t* inBytes, bool inSwapped) {
    const uint16_t value = platform::GetU16(inBytes);
    return inSwapped ? __builtin_bswap16(value) : value;
}

// The type of inValue picks between four bytes here and two in the other Append, so the casts at
// the calls decide the layout.
static void Append(std::string& ioImage, uint32_t inValue, bool inSwapped) {
    char bytes[4];
    platform::PutU32(bytes, inSwapped ? __builtin_bswap32(inValue) : inValue);
    ioImage.append(bytes, 4);
}

static void Append(std::string& ioImage, uint16_t inValue, bool inSwapped) {
    char bytes[2];
    platform::PutU16(bytes, inSwapped ? __builtin_bswap16(inValue) : inValue);
    ioImage.append(bytes, 2);
}

// Names are cut to 31 Mac characters, which together with the length byte fill the 32 bytes of an
// entry. The + 1 skips the length byte of the Pascal string.
static std::string ToName(const VString* inName) {
    if (!inName) return {};
    const VMacStr<kNameSize - 1> name(*inName);
    return {reinterpret_cast<const char*>(name.GetPString() + 1), size_t(name.GetLength())};
}

static void FromName(const std::string& inName, VString& outName) {
    outName.FromBlock(inName.data(), int32_t(inName.size()), kMacChars);
}

VMemResFile::VMemResFile(VBlockID inImage, bool inCreate)
    : fImage(inImage), fImageSize(gMemory->GetHandleSize(inImage)) {
    // fOpen stays false without a block, or if ReadImage does not accept the head.
    if (!inImage) return;
    // A new file counts as changed, so that even an empty one gets its head written.
    if (inCreate)
        fOpen = fChanged = true;
    else
        ReadImage();
}

// Saves before the handles go, because the new image is built from them. fImage itself is not
// disposed of here.
VMemResFile::~VMemResFile() {
    if (fOpen && fChanged) Save();
    for (const auto& [key, entry] : fEntries)
        if (entry.block) gMemory->DisposeHandle(entry.block);
}

// The image.

void VMemResFile::ReadImage() {
    // Keeps the image in place while spans point into it.
    VBlockLock lock(fImage);
    const std::span<const uint8_t> image = lock.Bytes();
    if (image.size() < kHeadSize) return;
    const VCode tag = platform::GetU32(image.data());
    if (tag != "VRES"_code && tag != "SERV"_code) return;
    fOpen = true;
    // SERV is VRES with its bytes in reverse, which shows that the image was written in the other
    // order.
    fSwapped = tag == "SERV"_code;
    fVersion = GetU32(&image[4], fSwapped);
    const uint32_t count = GetU32(&image[8], fSwapped);
    // In 64 bits, so that adding an entry's size cannot wrap round.
    uint64_t position = kHeadSize;
    // In a damaged image, words that begin no entry are passed over; each costs one of the count.
    for (uint32_t i = 0; i < count && position < image.size(); i++)
        if (!ReadEntry(image, position)) position += 4;
}

// On false ioPosition is unchanged, and ReadImage moves ahead by one word to look for the next
// mark.
bool VMemResFile::ReadEntry(std::span<const uint8_t> inImage, uint64_t& ioPosition) {
    const auto bytes = inImage.subspan(ioPosition);
    if (bytes.size() < kEntryHeadSize || GetU32(bytes.data(), fSwapped) != kMark) return false;
    VMemResource entry;
    // A length above 31 is cut, or the name would run into the size field.
    entry.name.assign(reinterpret_cast<const char*>(&bytes[9]), std::min<size_t>(bytes[8], kNameSize - 1));
    entry.size = GetU32(&bytes[40], fSwapped);
    // Attributes are in the same order in both kinds of image; BuildImage passes false for them to
    // match.
    entry.attributes = platform::GetU16(&bytes[46]);
    entry.offset = uint32_t(ioPosition + kEntryHeadSize);
    // The test at the top made sure of 48 bytes, so the subtraction cannot fall below zero.
    if (entry.size > bytes.size() - kEntryHeadSize) return false;
    // Data are filled up to whole words: a size of 5 moves the position by 48 + 8 = 56.
    ioPosition += kEntryHeadSize + (uint64_t(entry.size) + 3) / 4 * 4;
    const std::pair key(GetU32(&bytes[4], fSwapped), int16_t(GetU16(&bytes[44], fSwapped)));
    if (fEntries.try_emplace(key, std::move(entry)).second) fChanged = true;
    return true;
}

// Direction 1 turns data into normal order, 0 into swapped order. The file's own fFlipProc is
// asked before FlipResource, and empty data need no conversion.
bool VMemResFile::Convert(int32_t inDirection, VCode inType, void* ioData, uint32_t inSize) const {
    return !inSize || (fFlipProc && fFlipProc(inDirection, inType, inSize, ioData)) ||
           FlipResource(inDirection, inType, inSize, ioData);
}

// Appends the data in the order asked for; false when they had to stay as they were.
bool VMemResFile::AppendData(const VMemResource& inEntry, VCode inType, bool inSwapped, std::string& ioImage) {
    const size_t start = ioImage.size();
    // An entry without a handle still has its data in the old image, at its offset.
    VBlockLock source(inEntry.block ? inEntry.block : fImage);
    if (inEntry.size)
        ioImage.append(reinterpret_cast<const char*>(source.Data()) + (inEntry.block ? 0 : inEntry.offset),
                       inEntry.size);
    // Data in a handle are in normal order unless their conversion failed; data in the image
    // follow fSwapped.
    const bool isSwapped = inEntry.block ? inEntry.unconverted : fSwapped;
    // Converts the copy in ioImage, so the source stays as it was.
    return isSwapped == inSwapped || Convert(inSwapped ? 0 : 1, inType, &ioImage[start], inEntry.size);
}

// Goes on after a conversion that failed, so the image is complete in any case; the result only
// tells whether all data are in the order asked for.
bool VMemResFile::BuildImage(bool inSwapped, std::string& outImage, std::vector<uint32_t>& outOffsets) {
    bool converted = true;
    outImage.clear();
    outOffsets.clear();
    Append(outImage, "VRES"_code, inSwapped);
    Append(outImage, fVersion, inSwapped);
    Append(outImage, uint32_t(fEntries.size()), inSwapped);
    for (auto& [key, entry] : fEntries) {
        // The handle may have changed its size since it was loaded, so the size is read anew.
        if (entry.block) entry.size = gMemory->GetHandleSize(entry.block);
        Append(outImage, kMark, inSwapped);
        Append(outImage, key.first, inSwapped);
        outImage += char(entry.name.size());
        // Filled with zeros to 31 bytes: a name of 4 characters gets 27.
        outImage.append(entry.name).append(kNameSize - 1 - entry.name.size(), 0);
        Append(outImage, entry.size, inSwapped);
        Append(outImage, uint16_t(key.second), inSwapped);
        Append(outImage, entry.attributes, false);
        // Taken between head and data, where ReadEntry also puts the offset.
        outOffsets.push_back(uint32_t(outImage.size()));
        converted &= AppendData(entry, key.first, inSwapped, outImage);
        // Must round as ReadEntry does, or the next mark would not be where it is looked for.
        outImage.resize((outImage.size() + 3) / 4 * 4);
    }
    return converted;
}

VResult VMemResFile::Save() {
    if (!fOpen) return kNotOpen;
    if (!fChanged) return VE_OK;
    // Entries without a handle take their data from the old image, so nothing can be built without
    // it.
    if (!IsImageThere()) return VE_BAD_BLOCK;
    std::string image;
    std::vector<uint32_t> offsets;
    bool swapped = false;
    try {
        // Data that nobody can convert keep the whole image in its old order, where they are true.
        if (!BuildImage(false, image, offsets)) {
            swapped = true;
            BuildImage(true, image, offsets);
        }
    } catch (const std::bad_alloc&) {
        // The old image and fChanged are untouched at this point, so saving can be tried again.
        return VE_NO_MEMORY;
    }
    // The new image is complete before the block is resized, because the old one was among its
    // sources.
    if (image.size() > UINT32_MAX || !gMemory->SetHandleSize(fImage, uint32_t(image.size()))) return VE_NO_MEMORY;
    VMemoryMgr::CopyBlock(image.data(), VBlockLock(fImage).Data(), int64_t(image.size()));
    fImageSize = uint32_t(image.size());
    fChanged = false;
    fSwapped = swapped;
    auto offset = offsets.begin();
    // The offsets are in map order, one for each entry. Entries without a handle would otherwise
    // be read from their old places.
    for (auto& [key, entry] : fEntries) entry.offset = *offset++;
    return VE_OK;
}

// Adding and removing.

std::pair<VMemResFile::Entries::iterator, VMemResFile::Entries::iterator> VMemResFile::GetRange(VCode inType) {
    return {fEntries.lower_bound({inType, INT16_MIN}), fEntries.upper_bound({inType, INT16_MAX})};
}

int16_t VMemResFile::GetUniqueID(VCode inType) {
    if (!fOpen) return -1;
    if (fEntries.empty()) return 1;
    // Numbers drawn at random seldom meet when parts of documents are brought together.
    constexpr int16_t kLast = 31999;
    static std::minstd_rand random(std::random_device{}());
    const int16_t start = std::uniform_int_distribution<int16_t>(1, kLast)(random);
    int16_t id = start;
    // Goes up from the random start and from 31999 back to 1. Coming round to the start means that
    // every number is taken.
    while (ResourceExists(inType, id)) {
        id = id == kLast ? 1 : id + 1;
        if (id == start) return -1;
    }
    return id;
}

// A number already taken is exchanged for a free one, so the caller must go by the number
// returned. That is 0 if the file is not open and -1 on failure.
int16_t VMemResFile::AddResource(VCode inType, int16_t inID, const VString* inName, const void* inData,
                                 uint32_t inSize) {
    if (!fOpen) return 0;
    const int16_t id = inID == -1 || ResourceExists(inType, inID) ? GetUniqueID(inType) : inID;
    if (id == -1) return -1;
    const VBlockID block = inData ? gMemory->NewHandleFromData(inData, inSize) : gMemory->NewClearedHandle(inSize, 0);
    if (!block) return -1;
    VMemResource entry;
    entry.name = ToName(inName);
    entry.size = inSize;
    entry.block = block;
    // The image knows nothing of these data yet, so the handle must survive its last release.
    entry.keep = true;
    // fLoaded keeps an iterator, which relies on the map leaving it valid while other entries come
    // and go.
    fLoaded[block] = fEntries.emplace(std::pair(inType, id), std::move(entry)).first;
    fChanged = true;
    return id;
}

void VMemResFile::Remove(Entries::iterator inEntry) {
    // Comes before the block is read, so that a handle given back with the cache is not disposed
    // of twice.
    if (inEntry->first.first == "STR#"_code) DropStringCache();
    if (const VBlockID block = inEntry->second.block) {
        fLoaded.erase(block);
        gMemory->DisposeHandle(block);
    }
    fEntries.erase(inEntry);
    fChanged = true;
}

bool VMemResFile::RemoveResource(VCode inType, int16_t inID) {
    const auto found = fEntries.find({inType, inID});
    if (found == fEntries.end()) return false;
    Remove(found);
    return true;
}

bool VMemResFile::RemoveNamedResource(VCode inType, const VString& inName) {
    return RemoveResource(inType, GetIDFromName(inType, inName));
}

bool VMemResFile::RemoveResourceHandle(VBlockID inResource) {
    const auto found = FindHandle(inResource);
    if (found == fEntries.end()) return false;
    Remove(found);
    return true;
}

bool VMemResFile::RemoveAllResources(VCode inType) {
    if (!fOpen) return false;
    // The step to the next entry is taken before Remove erases this one and makes its iterator
    // invalid.
    for (auto [at, end] = GetRange(inType); at != end;) Remove(at++);
    return true;
}

// Reading.

VMemResFile::Entries::iterator VMemResFile::FindHandle(VBlockID inResource) {
    const auto found = fLoaded.find(inResource);
    return found == fLoaded.end() ? fEntries.end() : found->second;
}

// Each successful call adds a use and calls for one release. Only the first copies data; later
// ones share the handle.
VBlockID VMemResFile::GetResource(VCode inType, int16_t inID) {
    const auto found = fEntries.find({inType, inID});
    if (found == fEntries.end()) return 0;
    VMemResource& entry = found->second;
    if (!entry.block) {
        if (!IsImageThere()) return 0;
        // Holds the image in place while the new handle is filled from it.
        VBlockLock image(fImage);
        const VBlockID block = gMemory->NewHandleFromData(image.Data() + entry.offset, entry.size);
        if (!block) return 0;
        // Data that nobody can convert are handed out in their old order, and the flag tells
        // AppendData so. The temporary lock lasts to the end of the statement, and so for the
        // whole conversion.
        if (fSwapped) entry.unconverted = !Convert(1, inType, VBlockLock(block).Data(), entry.size);
        entry.block = block;
        fLoaded[block] = found;
    }
    entry.uses++;
    return entry.block;
}

VBlockID VMemResFile::GetIndResource(VCode inType, int32_t inIndex) {
    return GetResource(inType, GetIDByIndex(inType, inIndex));
}

void VMemResFile::Release(Entries::iterator inEntry) {
    VMemResource& entry = inEntry->second;
    // The order of the tests matters: the count is lowered only if it is above zero, and keep is
    // looked at only after the last use.
    if (!VCHECK(entry.uses > 0) || --entry.uses || entry.keep) return;
    fLoaded.erase(entry.block);
    // With the block at 0, the next GetResource copies the data from the image again.
    gMemory->DisposeHandle(std::exchange(entry.block, 0));
}

void VMemResFile::ReleaseResourceHandle(VBlockID inResource) {
    const auto found = FindHandle(inResource);
    if (VCHECK(found != fEntries.end())) Release(found);
}

void VMemResFile::ReleaseResource(VCode inType, int16_t inID) {
    const auto found = fEntries.find({inType, inID});
    if (found != fEntries.end()) Release(found);
}

VBlockID VMemResFile::DetachResource(VBlockID inResource) {
    const auto found = FindHandle(inResource);
    if (found == fEntries.end()) return 0;
    if (found->first.first == "STR#"_code) DropStringCache();
    VMemResource& entry = found->second;
    if (entry.uses > 0) entry.uses--;
    // The entry or other readers still need the handle, so the caller gets a copy. Otherwise the
    // handle itself changes owner and the entry falls back on the image.
    if (entry.keep || entry.uses) return gMemory->DuplicateHandle(inResource);
    fLoaded.erase(inResource);
    return std::exchange(entry.block, 0);
}

// Only handles listed in fLoaded are locked; for others the result is null.
void* VMemResFile::LoadResource(VBlockID inResource) {
    return VCHECK(fLoaded.contains(inResource)) ? gMemory->LockHandle(inResource) : nullptr;
}

void VMemResFile::UnlockResource(VBlockID inResource) {
    if (VCHECK(fLoaded.contains(inResource))) gMemory->UnlockHandle(inResource);
}

uint32_t VMemResFile::GetResourceDataSize(VBlockID inResource) {
    return fLoaded.contains(inResource) ? gMemory->GetHandleSize(inResource) : 0;
}

bool VMemResFile::SetResourceSize(VBlockID inResource, uint32_t inSize) {
    const auto found = FindHandle(inResource);
    if (found == fEntries.end()) return false;
    // From here on the handle differs from the image, so it must not be given up at the last
    // release.
    found->second.keep = true;
    if (!gMemory->SetHandleSize(inResource, inSize)) return false;
    found->second.size = inSize;
    return true;
}

// Copies nothing: keep holds the handle until Save takes the data from it. Save leaves keep set.
void VMemResFile::WriteResource(VBlockID inResource) {
    const auto found = FindHandle(inResource);
    if (found == fEntries.end()) return;
    found->second.keep = true;
    fChanged = true;
}

// Questions.

int32_t VMemResFile::CountResources(VCode inType) {
    const auto [first, end] = GetRange(inType);
    return int32_t(std::distance(first, end));
}

uint32_t VMemResFile::GetResourceSize(VCode inType, int16_t inID) {
    const auto found = fEntries.find({inType, inID});
    return found == fEntries.end() ? 0 : found->second.size;
}

// Stored names are Mac bytes, so each is turned into a string before it is compared. Of several
// equal names the one with the lowest number wins.
int16_t VMemResFile::GetIDFromName(VCode inType, const VString& inName) {
    VMacStr<kNameSize - 1> name;
    for (auto [at, end] = GetRange(inType); at != end; ++at) {
        FromName(at->second.name, name);
        if (name.CompareTextOptionOff(inName) == 0) return at->first.second;
    }
    return -1;
}

// Indexes start at 1 and follow the order of the numbers: with 5, 9 and 200, index 2 gives 9.
int16_t VMemResFile::GetIDByIndex(VCode inType, int32_t inIndex) {
    if (inIndex < 1 || inIndex > CountResources(inType)) return -1;
    return std::next(GetRange(inType).first, inIndex - 1)->first.second;
}

int16_t VMemResFile::GetResourceInfo(VBlockID inResource) {
    const auto found = FindHandle(inResource);
    return found == fEntries.end() ? int16_t(-1) : found->first.second;
}

void VMemResFile::GetHandleName(VString& outName, VBlockID inResource) {
    const auto found = FindHandle(inResource);
    FromName(found == fEntries.end() ? std::string() : found->second.name, outName);
}

void VMemResFile::GetResourceName(VString& outName, VCode inType, int16_t inID) {
    const auto found = fEntries.find({inType, inID});
    FromName(found == fEntries.end() ? std::string() : found->second.name, outName);
}

// The name is cut to 31 characters, like that of a new resource.
void VMemResFile::SetResourceInfo(VCode inType, int16_t inID, const VString& inName) {
    const auto found = fEntries.find({inType, inID});
    if (found == fEntries.end()) return;
    found->second.name = ToName(&inName);
    fChanged = true;
}

std::unique_ptr<VArrayLong> VMemResFile::GetResourceTypes() {
    if (fEntries.empty()) return nullptr;
    auto types = std::make_unique<VArrayLong>();
    // Jumps from each type to the first entry of the next, so a type is listed once however many
    // entries it has.
    for (auto at = fEntries.begin(); at != fEntries.end(); at = GetRange(at->first.first).second)
        types->AppendLong(int32_t(at->first.first));
    return types;
}

// Gives null, not an empty array, if there is nothing of this type. The order is that of
// GetResourceIDs.
std::unique_ptr<VArrayString> VMemResFile::GetResourceNames(VCode inType) {
    if (!CountResources(inType)) return nullptr;
    auto names = std::make_unique<VArrayString>();
    VMacStr<kNameSize - 1> name;
    for (auto [at, end] = GetRange(inType); at != end; ++at) {
        FromName(at->second.name, name);
        names->AppendString(name);
    }
    return names;
}

std::unique_ptr<VArrayWord> VMemResFile::GetResourceIDs(VCode inType) {
    if (!CountResources(inType)) return nullptr;
    auto ids = std::make_unique<VArrayWord>();
    for (auto [at, end] = GetRange(inType); at != end; ++at) ids->AppendWord(at->first.second);
    return ids;
}

} // namespace oldpack
