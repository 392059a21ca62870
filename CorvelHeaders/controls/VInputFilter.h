// Decides which characters may be typed into a text field, and where. A filter with a mask lets only some places of the
// text be changed: the caret is then one selected character, which steps from one such place to the next.
#pragma once

#include "views/VFrame.h"

#include <memory>

namespace oldpack {

class VNatifEditFrame;

class VInputFilter {
public:
    virtual ~VInputFilter() = default;
    // For numbers, as the resources of controls ask for it; null for a kind that is none.
    static std::shared_ptr<const VInputFilter> Make(int16_t inKind);

    // Positions count from 0. The character may be replaced by another one.
    virtual bool AcceptChar(UniChar& ioChar, int32_t inPosition) const = 0;

    virtual bool HasMask() const { return false; }
    virtual int32_t NextEditablePosition(int32_t inFrom) const { return inFrom; } // -1 for none
    virtual int32_t PreviousEditablePosition(int32_t inFrom) const { return inFrom; }

    VFrame::KeyAnswer HandleKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const;
    void AdjustSelectionAfterClick(VNatifEditFrame& ioField) const;

private:
    VFrame::KeyAnswer HandleMaskedKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const;
};

// Numbers, with the separators of the user's settings.
class VPositiveIntegerInputFilter : public VInputFilter {
public:
    bool AcceptChar(UniChar& ioChar, int32_t inPosition) const override;
};

class VIntegerInputFilter : public VPositiveIntegerInputFilter {
public:
    bool AcceptChar(UniChar& ioChar, int32_t inPosition) const override;
};

class VPositiveRealInputFilter : public VPositiveIntegerInputFilter {
public:
    bool AcceptChar(UniChar& ioChar, int32_t inPosition) const override;
};

class VRealInputFilter : public VPositiveRealInputFilter {
public:
    bool AcceptChar(UniChar& ioChar, int32_t inPosition) const override;
};

class VRangeInputFilter : public VInputFilter {
public:
    VRangeInputFilter(UniChar inFirst, UniChar inLast) : fFirst(inFirst), fLast(inLast) {}
    bool AcceptChar(UniChar& ioChar, int32_t) const override { return ioChar >= fFirst && ioChar <= fLast; }

private:
    UniChar fFirst, fLast;
};

} // namespace oldpack
