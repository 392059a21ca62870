/*
 * Builds the filter list of an open or save dialog from a resource, which holds a 42-byte header
 * and then a run of records. Read decodes the header and passes the remaining bytes to a callback,
 * which makes one filter per call and must move the span past the record it used; a null filter
 * ends the run. Each constructor supplies the callback for its own record layout and then unpacks
 * the flags that Read returns.
 */
#include "system/VFileDialogFilter.h"

#include "Platform/Bytes.h"
#include "graphics/VQuickTime.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

constexpr size_t kHeaderSize = 42;
constexpr size_t kFilterNameSize = 32;
constexpr size_t kGetRecordSize = 38; // and the further kinds
constexpr size_t kPutRecordSize = 44;

// A fixed field that holds a text or the reference of one.
static VText ReadText(VResourceFile& inFile, const uint8_t* inField) {
    VText resolved;
    inFile.ResolveStringReference(resolved, {inField, kFilterNameSize});
    return resolved;
}

VFileFilter* VFileDialogFilter::GetNthFilter(int32_t inIndex) const {
    return inIndex >= 1 && inIndex <= GetFilterCount() ? fFilters[size_t(inIndex - 1)].get() : nullptr;
}

// Falls back to the default when the chosen number is out of range; numbers start at 1, so a
// default of 0 gives null.
VFileFilter* VFileDialogFilter::GetChosenFilter() const {
    VFileFilter* chosen = GetNthFilter(fChosenFilter);
    return chosen ? chosen : GetNthFilter(fDefaultFilter);
}

VCode VFileDialogFilter::GetChosenKind() const {
    const VFileFilter* filter = GetChosenFilter();
    return filter ? filter->GetDefaultKind() : 0;
}

uint16_t VFileDialogFilter::Read(VResourceFile& inFile, VCode inType, int16_t inID, const FilterReader& inReadFilter) {
    const StResource resource(inFile, inType, inID);
    std::span<const uint8_t> data = resource.Bytes();
    if (!VCHECK(data.size() > kHeaderSize)) return 0;
    // The header holds the flags at 0, the position at 2 and 4, a 32-byte message field from 6 to
    // 37, the default filter at 38 and the count at 40.
    const uint8_t* header = data.data();
    fPosition = {platform::GetI16(header + 2), platform::GetI16(header + 4)};
    fMessage = ReadText(inFile, header + 6);

    data = data.subspan(kHeaderSize);
    for (int32_t count = platform::GetU16(header + 40); count > 0; count--) {
        auto filter = inReadFilter(data);
        if (!filter) break;
        fFilters.push_back(std::move(filter));
    }
    VCHECK(!fFilters.empty());
    fDefaultFilter = platform::GetI16(header + 38);
    if (fDefaultFilter < 0 || fDefaultFilter > GetFilterCount()) fDefaultFilter = 1;
    return platform::GetU16(header);
}

VGetFileDialogFilter::VGetFileDialogFilter(VResourceFile& inFile, int16_t inID) {
    const uint16_t flags = Read(inFile, "FGET"_code, inID, [&](std::span<const uint8_t>& ioData) {
        if (ioData.size() < kGetRecordSize) return std::unique_ptr<VFileFilter>();
        // Passing kind 0 keeps the constructor from adding one, so the AddKind below sets the
        // default.
        auto filter = std::make_unique<VFileFilter>(ReadText(inFile, ioData.data()), 0, 0);
        const VCode kind = platform::GetU32(ioData.data() + kFilterNameSize);
        filter->AddKind(kind);
        if (kind == "grip"_code) VQuickTime::ListImporters(*this, *filter);
        const int32_t count = platform::GetU16(ioData.data() + kFilterNameSize + 4);
        ioData = ioData.subspan(kGetRecordSize);
        // Each further kind takes 4 bytes, so a record with 3 of them spans 38 + 12 = 50. A list
        // cut short by the end of the data just ends early.
        for (int32_t i = 0; i < count && ioData.size() >= 4; i++, ioData = ioData.subspan(4))
            filter->AddKind(MakeKnown(platform::GetU32(ioData.data())));
        return filter;
    });
    fMatchExtensions = flags & 0x4000;
    fPreviews = flags & 0x2000;
    fMultipleFiles = flags & 0x0100;
}

VGetFileDialogFilter::~VGetFileDialogFilter() {
    for (const VCode kind : fRegisteredKinds) gSystem->UnregisterKind(kind);
}

// The code may be a kind, or the system type of one, or new to the table.
VCode VGetFileDialogFilter::MakeKnown(VCode inCode) {
    if (gSystem->IsKnownKind(inCode)) return inCode;
    if (const VCode kind = gSystem->GetVirtualKindFromMacKind(inCode, false)) return kind;
    // Noted here so that the destructor unregisters what this dialog registered and leaves alone
    // the kinds known before.
    return fRegisteredKinds.emplace_back(gSystem->RegisterMacType(inCode));
}

VPutFileDialogFilter::VPutFileDialogFilter(VResourceFile& inFile, int16_t inID) {
    const uint16_t flags = Read(inFile, "FPUT"_code, inID, [&](std::span<const uint8_t>& ioData) {
        if (ioData.size() < kPutRecordSize) return std::unique_ptr<VFileFilter>();
        const uint8_t* codes = ioData.data() + kFilterNameSize;
        const VCode defaultKind = platform::GetU32(codes);
        auto filter = std::make_unique<VFileFilter>(ReadText(inFile, ioData.data()), platform::GetU32(codes + 4),
                                                    platform::GetU32(codes + 8));
        // Offset 32 holds the default, 36 the kind and 40 the creator; a nonzero default overrides
        // the one taken from the kind.
        if (defaultKind) filter->SetDefaultKind(defaultKind);
        ioData = ioData.subspan(kPutRecordSize);
        return filter;
    });
    fStationery = flags & 0x8000;
    fMatchExtensions = flags & 0x4000;
    fHideSingleFilter = flags & 0x2000;
}

} // namespace oldpack
