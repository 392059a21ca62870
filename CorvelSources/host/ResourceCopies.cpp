/*
 * Walks the entries of a description and copies the resources that each one names from the source
 * file to the target. An entry takes 8 bytes: the type, then the first and the last number.
 */
#include "ResourceCopies.h"

#include "core/VArrays.h"

#include "Platform/Bytes.h"

namespace oldpack {

static void CopyResources(VResourceFile& inSource, VResourceFile& ioTarget, VCode inType, int16_t inFirst,
                          int16_t inLast) {
    constexpr int16_t kAll = -1;
    // A first number of -1 means the whole type, and then the target's own resources of that type
    // go first. Otherwise both ends of the range are included.
    if (inFirst == kAll) ioTarget.RemoveAllResources(inType);
    const auto ids = inSource.GetResourceIDs(inType);
    for (const int16_t id : ids->GetElements()) {
        if (inFirst != kAll && (id < inFirst || id > inLast)) continue;
        const StResource resource(inSource, inType, id);
        VStr<255> name;
        inSource.GetResourceName(name, inType, id);
        ioTarget.AddResource(inType, id, &name, resource.Data(), resource.Size());
    }
}

void CopyDescribedResources(std::span<const uint8_t> inDescription, VResourceFile& inSource, VResourceFile& ioTarget) {
    constexpr size_t kHeaderSize = 6, kEntrySize = 8;
    if (inDescription.size() < kHeaderSize) return;
    std::span<const uint8_t> entries = inDescription.subspan(kHeaderSize);
    // The count sits at offset 4 of the header. Whole entries alone are read: 22 bytes with a
    // count of 3 hold (22 - 6) / 8 = 2 entries, and the loop ends after those.
    for (int32_t count = platform::GetU16(&inDescription[4]); count && entries.size() >= kEntrySize; count--) {
        CopyResources(inSource, ioTarget, platform::GetU32(&entries[0]), platform::GetI16(&entries[4]),
                      platform::GetI16(&entries[6]));
        entries = entries.subspan(kEntrySize);
    }
}

} // namespace oldpack
