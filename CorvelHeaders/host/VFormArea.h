// An area as the host's forms have it: what the host says of it when it is made, and the field that keeps its document.
#pragma once

#include "core/VString.h"
#include "graphics/VRect.h"
#include "host/VArea.h"
#include "host/VPlugInDocMgr.h"

#include <memory>

namespace oldpack {

class VPainter;

class VFormArea : public VArea {
public:
    int16_t GetTable() const { return fTable; } // whose form it is on; 0 for none
    const VString& GetObjectName() const { return fObjectName; }
    int16_t GetInterfaceID() const; // by which the plug-in's resources know it

    VPlugInDocMgr& GetDocMgr(); // made when it is first needed

protected:
    VFormArea(VAreaKind inKind, int32_t inRoutine) : VArea(inKind), fRoutine(inRoutine) {}
    VFormArea(VAreaKind inKind, int32_t inRoutine, const QoAreaBlock& inBlock);

    virtual std::unique_ptr<VPlugInDocMgr> CreateDocMgr() { return std::make_unique<VPlugInDocMgr>(); }

    // It was made, perhaps with what was set for it in the form editor.
    virtual void InitArea(std::span<const uint8_t> inData) {}
    std::span<const uint8_t> GetSavedData(const QoEventRecord& inEvent); // that; empty for what it can't read

    // Where the host has it now, and a painter there on what the host lends; null when it lends nothing.
    static VRect BoundsIn(const QoAreaBlock& inBlock);
    static std::unique_ptr<VPainter> NewPainter(const QoAreaBlock& inBlock);

    void GetAreaKindName(VString& outName) const; // the routine's, without its mark

    int32_t fRoutine;
    int16_t fTable = 0;
    int16_t fPage = -1;         // of the form; -1 without a table
    bool fIsTiedToField = true; // as far as there is one
    VText fObjectName;

private:
    std::unique_ptr<VPlugInDocMgr> fDocMgr;
};

} // namespace oldpack
