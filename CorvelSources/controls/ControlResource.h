// What the resources of all controls begin with: a command's number and a rectangle. The rest is each kind's own; what
// lies beyond the end reads as 0.
#pragma once

#include "controls/VControl.h"
#include "graphics/VPainter.h"
#include "system/VResourceFile.h"

#include "Platform/Bytes.h"

namespace oldpack {

class ControlResource {
public:
    // Binds the control to the command that is given, or else to the resource's.
    ControlResource(VControl& ioControl, VResourceFile& inFile, VCode inType, int16_t inID, int32_t inCommand)
        : fFile(inFile), fResource(inFile, inType, inID) {
        ioControl.SetResourceID(inID);
        if (const int32_t command = inCommand ? inCommand : GetLong(0)) ioControl.SetCommand(command);
    }

    explicit operator bool() const { return bool(fResource); }
    VRect GetBounds() const { return {GetLong(4), GetLong(8), GetLong(12), GetLong(16)}; }
    int16_t GetWord(size_t inAt) const {
        return Has(inAt, 2) ? platform::GetI16(&fResource.Bytes()[inAt]) : int16_t(0);
    }
    int32_t GetLong(size_t inAt) const { return Has(inAt, 4) ? platform::GetI32(&fResource.Bytes()[inAt]) : 0; }
    uint8_t GetByte(size_t inAt) const { return Has(inAt, 1) ? fResource.Bytes()[inAt] : uint8_t(0); }

    // How many entries there are: as many as it says, if they are there.
    int32_t CountEntries(size_t inCountAt, size_t inEntriesAt, size_t inEntrySize) const {
        const size_t size = fResource.Bytes().size();
        const size_t most = size > inEntriesAt ? (size - inEntriesAt) / inEntrySize : 0;
        return int32_t(std::min(size_t(std::max<int16_t>(GetWord(inCountAt), 0)), most));
    }

    // A text with its length before it, in a field of that size. It may stand for a string resource.
    void GetText(VString& outText, size_t inAt, size_t inSize = 32) const {
        const std::span<const uint8_t> bytes = fResource.Bytes();
        fFile.ResolveStringReference(outText, Has(inAt, inSize) ? bytes.subspan(inAt, inSize) : bytes.first(0));
    }

private:
    bool Has(size_t inAt, size_t inSize) const { return inAt + inSize <= fResource.Bytes().size(); }

    VResourceFile& fFile;
    StResource fResource;
};

// Measures texts as a control draws them.
class ControlMeasure : public VComputingPainter {
public:
    ControlMeasure(const VFrame& inControl, int16_t inFont) {
        if (const int16_t look = inControl.GetResolvedLook(); look != VFrame::kInheritedLook) SetLook(look);
        SetFont(inFont);
    }
    int32_t WidthOf(const VString& inText) { return int32_t(GetStringWidth(inText) + 0.999); }
};

} // namespace oldpack
