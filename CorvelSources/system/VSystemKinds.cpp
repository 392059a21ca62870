/*
 * Keeps the table that links a virtual file kind to a system type, an extension code and a
 * stationery flag. LoadFileKindMap fills it from the FMAP resources, and the Register methods add
 * kinds made while running. Searches take the first entry that fits, so the order of the table
 * decides between duplicates. Extension codes are normalised both when stored and when read from a
 * file name, which lets them be compared as plain numbers.
 */
#include "Platform/Bytes.h"
#include "core/VArrays.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

// Upper-cases a character of an extension, the same way in every language.
static uint8_t ToUpper(uint8_t inChar) {
    // Besides a to z these are the small letters of Latin-1, 0xE9 becoming 0xC9. 0xF7 is the
    // division sign in their midst and has no capital.
    const bool lower = (inChar >= 'a' && inChar <= 'z') || (inChar >= 0xE0 && inChar <= 0xFE && inChar != 0xF7);
    return lower ? inChar - 0x20 : inChar;
}

// Extension codes are upper-case, without a leading "." and padded with zeros.
static VCode NormalizeExtension(VCode inCode) {
    // Shifting the dot out makes room for a zero at the end: .txt becomes TXT and a zero.
    if (inCode >> 24 == '.') inCode <<= 8;
    VCode code = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const uint8_t character = uint8_t(inCode >> shift);
        // The bytes are taken from the last to the first, so spaces are dropped until a character
        // has been kept. Later ones are inside the extension and stay.
        if (code || character != ' ') code |= VCode(ToUpper(character)) << shift;
    }
    return code;
}

void VSystem::LoadFileKindMap() {
    constexpr size_t kRecordSize = 14;
    constexpr uint16_t kStationery = 0x8000;
    if (gPlugInResFile) {
        const auto ids = gPlugInResFile->GetResourceIDs("FMAP"_code);
        for (int32_t i = 1; ids && i <= ids->GetCount(); i++) {
            const StResource map(*gPlugInResFile, "FMAP"_code, ids->GetWord(i));
            const auto bytes = map.Bytes();
            if (bytes.size() < 2) continue;
            // The resource's own count is held to what its size can carry: 30 bytes have room for
            // (30 - 2) / 14 = 2 records, whatever the count says.
            const size_t count = std::min<size_t>(platform::GetU16(bytes.data()), (bytes.size() - 2) / kRecordSize);
            for (size_t k = 0; k < count; k++) {
                const uint8_t* record = bytes.data() + 2 + k * kRecordSize;
                fKinds.push_back({platform::GetU32(record), platform::GetU32(record + 4),
                                  NormalizeExtension(platform::GetU32(record + 8)),
                                  (platform::GetU16(record + 12) & kStationery) != 0});
            }
        }
    }
    // Last in the table, so entries from the resources are found first. It makes kAnyFile a known
    // kind even without a resource file.
    fKinds.push_back({kAnyFile, kAnyFile, 0, false});
}

const VSystem::FileKind* VSystem::FindKind(VCode inKind) const {
    const auto found = std::find_if(fKinds.begin(), fKinds.end(), [=](const FileKind& k) { return k.kind == inKind; });
    // The pointer leads into fKinds and is void after the next kind is added or removed.
    return found == fKinds.end() ? nullptr : &*found;
}

bool VSystem::IsKnownKind(VCode inKind) const { return FindKind(inKind) != nullptr; }

VCode VSystem::GetMacKindFromVirtualKind(VCode inKind) const {
    if (inKind == kAnyFile) return kAnyFile;
    const FileKind* found = FindKind(inKind);
    return found ? found->systemType : 0;
}

VCode VSystem::GetKindCodeFromVirtualKind(VCode inKind) const {
    // Needed because the table's own entry for kAnyFile has extension 0.
    if (inKind == kAnyFile) return kAnyFile;
    const FileKind* found = FindKind(inKind);
    return found ? found->extension : 0;
}

bool VSystem::IsStationeryKind(VCode inKind) const {
    const FileKind* found = inKind == kAnyFile ? nullptr : FindKind(inKind);
    return found && found->stationery;
}

VCode VSystem::GetVirtualKindFromMacKind(VCode inType, bool inStationery, const VString* inName) const {
    if (inType == kAnyFile) return kAnyFile;

    // Plain text says nothing of its contents, and a file system without attributes nothing at all; the name may.
    if ((inType == "TEXT"_code || !inType) && inName) {
        const VCode extension = GetExtensionCode(*inName);
        const auto found =
            std::find_if(fKinds.begin(), fKinds.end(), [=](const FileKind& k) { return k.extension == extension; });
        const bool known = extension && found != fKinds.end();
        // With no type the extension alone decides; for TEXT the stationery flag must agree too.
        // Otherwise the type itself is the answer, TEXT or 0, and the table isn't searched by
        // type.
        return known && (!inType || found->stationery == inStationery) ? found->kind : inType;
    }

    const auto ofType = [=](const FileKind& k) { return k.systemType == inType; };
    const auto first = std::find_if(fKinds.begin(), fKinds.end(), ofType);
    if (first == fKinds.end()) return 0;
    if (first->stationery == inStationery) return first->kind;
    const auto second = std::find_if(first + 1, fKinds.end(), ofType);
    // The second entry of the type is taken as the other half of a pair, without a look at its
    // flag.
    return second == fKinds.end() ? 0 : second->kind;
}

// "8" and three digits of the 36 that codes may have: enough never to use one twice.
VCode VSystem::NewKind() {
    constexpr char kDigits[] = "0123456789ABCDEFGHIJKLMNOPQRSTUVWXYZ";
    // Counting starts at 1, and three digits give 36 * 36 * 36 = 46656 codes. Number 37 is 0 *
    // 1296 + 1 * 36 + 1 and makes 8011.
    const uint32_t number = ++fMadeKinds;
    return VCode('8') << 24 | VCode(kDigits[number / 1296 % 36]) << 16 | VCode(kDigits[number / 36 % 36]) << 8 |
           VCode(kDigits[number % 36]);
}

VCode VSystem::RegisterFileKind(VCode inExtensionCode) {
    const VCode kind = NewKind();
    // The new kind is its own system type, so a search by that type leads back to it.
    fKinds.push_back({kind, kind, NormalizeExtension(inExtensionCode), false});
    return kind;
}

VCode VSystem::RegisterMacType(VCode inType) {
    const VCode kind = NewKind();
    // The new kind stands in as the extension, so it needs no normalising: its characters are
    // digits and capitals.
    fKinds.push_back({kind, inType, kind, false});
    return kind;
}

void VSystem::UnregisterKind(VCode inKind) {
    if (const FileKind* found = FindKind(inKind)) fKinds.erase(fKinds.begin() + (found - fKinds.data()));
}

VCode VSystem::GetExtensionCode(const VString& inName) const {
    const int32_t length = inName.GetLength();
    // Positions count from 1. The search runs back from the last character but one, so the last
    // dot wins and extensions have 1 to 4 characters. In ReadMe.txt, 10 long, the dot is found at
    // 7 and positions 8 to 11 give t, x, t and a zero.
    for (int32_t dot = length - 1; dot > 0 && dot >= length - 4; dot--) {
        if (inName.GetUniCharAt(dot) != u'.') continue;
        VCode code = 0;
        for (int32_t i = dot + 1; i <= dot + 4; i++)
            code = code << 8 | (i <= length ? uint8_t(inName.GetUniCharAt(i)) : 0);
        return NormalizeExtension(code);
    }
    return 0;
}

} // namespace oldpack
