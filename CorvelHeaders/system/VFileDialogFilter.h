// What an open or save dialog shows and allows, as described by a resource ('FGET', 'FPUT'), and what the user chose in
// it. Made for one dialog, on the stack.
#pragma once

#include "graphics/VRect.h"
#include "system/VFileFilter.h"

#include <functional>
#include <memory>
#include <span>

namespace oldpack {

class VResourceFile;

class VFileDialogFilter : public VObject {
public:
    const VPoint& GetPosition() const { return fPosition; } // -1, -1 leaves it to the system
    const VString& GetMessage() const { return fMessage; }

    int32_t GetFilterCount() const { return int32_t(fFilters.size()); }
    VFileFilter* GetNthFilter(int32_t inIndex) const; // 1-based; null outside
    int32_t GetDefaultFilter() const { return fDefaultFilter; }
    void SetChosenFilter(int32_t inIndex) { fChosenFilter = inIndex; }
    VFileFilter* GetChosenFilter() const; // the chosen one, else the default one, else null
    VCode GetChosenKind() const;          // that filter's default kind, 0 without a filter

    // Kinds that are always matched by the extension too; with the option all are.
    void AddExtensionKind(VCode inKind) { fExtensionKinds.push_back(inKind); }
    const std::vector<VCode>& GetExtensionKinds() const { return fExtensionKinds; }
    bool MatchesExtensions() const { return fMatchExtensions; }

    bool ShowsPreviews() const { return fPreviews; }
    bool AllowsMultipleFiles() const { return fMultipleFiles; }
    bool AllowsStationery() const { return fStationery; }
    // A single filter needs no pop-up.
    bool ShowsFilters() const { return GetFilterCount() > 1 || !fHideSingleFilter; }

protected:
    VFileDialogFilter() = default;

    // Reads what both resources begin with, and answers their flags. Then each call of inReadFilter takes one record
    // off the front of the data and answers its filter, or null when the record is cut off.
    using FilterReader = std::function<std::unique_ptr<VFileFilter>(std::span<const uint8_t>& ioData)>;
    uint16_t Read(VResourceFile& inFile, VCode inType, int16_t inID, const FilterReader& inReadFilter);

    VPoint fPosition{-1, -1};
    VText fMessage;
    std::vector<std::unique_ptr<VFileFilter>> fFilters;
    int32_t fDefaultFilter = 1;
    int32_t fChosenFilter = 0;
    std::vector<VCode> fExtensionKinds;
    bool fMatchExtensions = false;
    bool fPreviews = false;
    bool fMultipleFiles = false;
    bool fStationery = false;
    bool fHideSingleFilter = true;
};

class VGetFileDialogFilter : public VFileDialogFilter {
public:
    VGetFileDialogFilter(VResourceFile& inFile, int16_t inID);
    ~VGetFileDialogFilter() override;

private:
    VCode MakeKnown(VCode inCode);

    std::vector<VCode> fRegisteredKinds; // in the kind table for as long as the description lives
};

class VPutFileDialogFilter : public VFileDialogFilter {
public:
    VPutFileDialogFilter(VResourceFile& inFile, int16_t inID);
};

} // namespace oldpack
