/*
 * Turns the bytes of a resource file into a map of resources and back. Read cuts its pieces with
 * Part, which stays inside the bytes whatever offset it is given, and checks their sizes before
 * using them. Write collects data, names, references and type list in separate strings, so that
 * their offsets are known before they are joined. The map is sorted by type and then number, and
 * Write, Types and OfType rely on that to find a type's resources side by side.
 */
#include "Platform/Bytes.h"
#include "Platform/files/Resources.h"
#include "Platform/text/Unicode.h"

#include <unicode/uchar.h>
#include <unicode/ustring.h>

namespace platform {

// The layout: a head of four offsets and lengths, the data, and the map, which holds the list of types, for each type a
// list of references, and the names. Data and names are found by their offsets.
constexpr size_t kHeadSize = 16, kDataOffset = 256;
constexpr size_t kTypeListField = 24, kNameListField = 26, kMapHeadSize = 28;
constexpr size_t kTypeSize = 8, kReferenceSize = 12;
constexpr uint16_t kNoName = 0xFFFF;
constexpr size_t kLastDataOffset = 0xFFFFFF, kLastMapOffset = 0xFFFF;

// The part of inBytes that an offset and a length name, cut at its end.
static std::span<const uint8_t> Part(std::span<const uint8_t> inBytes, uint64_t inOffset,
                                     uint64_t inLength = UINT64_MAX) {
    if (inOffset > inBytes.size()) return {};
    return inBytes.subspan(inOffset, std::min<uint64_t>(inLength, inBytes.size() - inOffset));
}

// A name is a length byte and that many Mac Roman characters: 3, 'A', 'B', 'C' gives "ABC".
static std::u16string NameAt(std::span<const uint8_t> inNames, uint16_t inOffset) {
    const auto name = Part(inNames, inOffset);
    if (inOffset == kNoName || name.empty()) return {};
    const auto text = Part(name, 1, name[0]);
    return FromMacRoman({reinterpret_cast<const char*>(text.data()), text.size()});
}

bool ResourceMap::Read(std::span<const uint8_t> inBytes) {
    fResources.clear();
    if (inBytes.size() < kHeadSize) return false;
    const uint8_t* head = inBytes.data();
    const auto data = Part(inBytes, GetU32(head), GetU32(head + 8));
    const auto map = Part(inBytes, GetU32(head + 4), GetU32(head + 12));
    // Part cuts at the end of the file, so a data size other than the stated one means that the
    // file is too short.
    if (map.size() < kMapHeadSize + 2 || data.size() != GetU32(head + 8)) return false;
    const auto types = Part(map, GetU16(&map[kTypeListField]));
    const auto names = Part(map, GetU16(&map[kNameListField]));
    if (types.size() < 2) return false;

    // Sound references and data never overlap, so these bounds cut off only what a damaged file repeats.
    size_t referencesLeft = map.size() / kReferenceSize, dataLeft = data.size();
    const uint16_t typeCount = uint16_t(GetU16(types.data()) + 1); // 0xFFFF: no types
    for (size_t i = 0; i < typeCount; i++) {
        const auto type = Part(types, 2 + i * kTypeSize, kTypeSize);
        if (type.size() < kTypeSize) break;
        // The list stores counts less one and offsets from its own start: a stored 2 means three
        // references, 36 bytes.
        const auto references = Part(types, GetU16(&type[6]), (GetU16(&type[4]) + uint64_t(1)) * kReferenceSize);
        for (size_t at = 0; at + kReferenceSize <= references.size() && referencesLeft; at += kReferenceSize) {
            referencesLeft--;
            const uint8_t* reference = &references[at];
            // The top byte holds the attributes, the low 24 bits the offset: 0x20000104 means
            // attributes 0x20 and offset 0x104.
            const auto item = Part(data, GetU32(reference + 4) & kLastDataOffset);
            // The first test keeps the subtraction after it from wrapping below zero.
            if (item.size() < 4 || GetU32(item.data()) > item.size() - 4 || GetU32(item.data()) > dataLeft) continue;
            const auto content = Part(item, 4, GetU32(item.data()));
            dataLeft -= content.size();
            Resource resource{GetU32(type.data()), GetI16(reference), reference[4],
                              NameAt(names, GetU16(reference + 2)), std::string(content.begin(), content.end())};
            // Of two entries with the same type and number the first one stays.
            fResources.try_emplace({resource.type, resource.id}, std::move(resource));
        }
    }
    return true;
}

// Writes big-endian in the width of T, so the cast at each call sets the size of the field.
template <typename T>
static void Append(std::string& ioBytes, T inValue) {
    ioBytes.resize(ioBytes.size() + sizeof(T));
    PutBE(&ioBytes[ioBytes.size() - sizeof(T)], inValue);
}

std::string ResourceMap::Write() const {
    const std::vector<uint32_t> types = Types();
    std::string data, names, references, typeList;
    // No types gives 0 - 1, which wraps to the 0xFFFF that Read takes as an empty list.
    Append(typeList, uint16_t(types.size() - 1));
    // With two types the references begin at 2 + 2 * 8 = 18; if the first type has three, those of
    // the second begin at 18 + 36 = 54.
    const size_t referencesOffset = 2 + types.size() * kTypeSize;
    for (uint32_t type : types) {
        const size_t typeStart = references.size();
        for (auto at = fResources.lower_bound({type, INT16_MIN}); at != fResources.end() && at->first.first == type;
             ++at) {
            const Resource& resource = at->second;
            // Both sizes are about to be stored as offsets. The data offset has 24 bits, and the
            // name offset must stay below 0xFFFF, which means no name.
            if (data.size() > kLastDataOffset || names.size() >= kNoName) return {};
            std::string name;
            ToMacRoman(resource.name, name);
            name.resize(std::min<size_t>(name.size(), 255));
            Append(references, resource.id);
            Append(references, name.empty() ? kNoName : uint16_t(names.size()));
            Append(references, uint32_t(resource.attributes) << 24 | uint32_t(data.size()));
            // Read passes over these four bytes; they fill the reference up to 12.
            Append(references, uint32_t(0));
            if (!name.empty()) names += char(name.size()) + name;
            Append(data, uint32_t(resource.data.size()));
            data += resource.data;
        }
        if (referencesOffset + typeStart > kLastMapOffset) return {};
        Append(typeList, type);
        Append(typeList, uint16_t((references.size() - typeStart) / kReferenceSize - 1));
        Append(typeList, uint16_t(referencesOffset + typeStart));
    }
    const size_t nameOffset = kMapHeadSize + typeList.size() + references.size();
    // The last resource may run far past the 24-bit limit, so the total is checked too, which
    // keeps the 32-bit sums below from overflowing.
    if (nameOffset > kLastMapOffset || data.size() > UINT32_MAX / 2) return {};

    std::string head;
    Append(head, uint32_t(kDataOffset));
    Append(head, uint32_t(kDataOffset + data.size()));
    Append(head, uint32_t(data.size()));
    Append(head, uint32_t(nameOffset + names.size()));
    std::string map = head; // the map begins with a copy of the head
    map.resize(kTypeListField);
    Append(map, uint16_t(kMapHeadSize));
    Append(map, uint16_t(nameOffset));
    head.resize(kDataOffset);
    return head + data + map + typeList + references + names;
}

Resource* ResourceMap::Find(uint32_t inType, int16_t inID) {
    const auto found = fResources.find({inType, inID});
    return found == fResources.end() ? nullptr : &found->second;
}

Resource* ResourceMap::Find(uint32_t inType, std::u16string_view inName) {
    for (Resource* resource : OfType(inType)) {
        const std::u16string& name = resource->name;
        UErrorCode error = U_ZERO_ERROR;
        // Zero means equal. The lengths are passed because a view need not end in a null.
        // Resources come by number, so the lowest match wins.
        if (!u_strCaseCompare(name.data(), int32_t(name.size()), inName.data(), int32_t(inName.size()),
                              U_FOLD_CASE_DEFAULT, &error))
            return resource;
    }
    return nullptr;
}

void ResourceMap::Put(Resource inResource) {
    const std::pair key(inResource.type, inResource.id);
    fResources.insert_or_assign(key, std::move(inResource));
}

bool ResourceMap::Remove(uint32_t inType, int16_t inID) { return fResources.erase({inType, inID}) != 0; }

std::vector<uint32_t> ResourceMap::Types() const {
    std::vector<uint32_t> types;
    for (const auto& [key, resource] : fResources)
        if (types.empty() || types.back() != key.first) types.push_back(key.first);
    return types;
}

std::vector<Resource*> ResourceMap::OfType(uint32_t inType) {
    std::vector<Resource*> resources;
    // Numbers are signed, so the range of a type begins at INT16_MIN.
    for (auto at = fResources.lower_bound({inType, INT16_MIN}); at != fResources.end() && at->first.first == inType;
         ++at)
        resources.push_back(&at->second);
    return resources;
}

} // namespace platform
