// Decides which characters may be typed into a text field, and where. A filter with a mask lets only some places of the
// text be changed: the caret is then one selected character, which steps from one such place to the next.
//
//     VCompositeInputFilter date;                 // __/__
//     date.AddPlaces(2, {{u'0', u'9'}});
//     date.AddText(u"/");
//     date.AddPlaces(2, {{u'0', u'9'}});
#pragma once

#include "views/VFrame.h"

#include <memory>
#include <string>
#include <vector>

namespace oldpack {

class VNatifEditFrame;

class VInputFilter {
public:
    virtual ~VInputFilter() = default;
    // For numbers, as the resources of controls ask for it; null for a kind that is none.
    static std::shared_ptr<const VInputFilter> Make(int16_t inKind);

    // Positions count from 0. The character may be replaced by another one.
    virtual bool AcceptChar(UniChar& ioChar, int32_t inPosition) const = 0;

    // What a field shows of a text, and what its text is for others.
    virtual void SetEditText(VText&) const {}
    virtual void GetEditText(VText&) const {}

    virtual std::u16string_view GetMask() const { return {}; } // with '_' where nothing is typed yet
    // From there on, itself included; -1 for none.
    virtual int32_t NextEditablePosition(int32_t inFrom) const { return inFrom; }
    virtual int32_t PreviousEditablePosition(int32_t inFrom) const { return inFrom; }

    VFrame::KeyAnswer HandleKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const;
    void AdjustSelection(VNatifEditFrame& ioField) const; // to one place of the mask, if there is one

private:
    VFrame::KeyAnswer HandleMaskedKey(VKeySwitch& ioKey, VNatifEditFrame& ioField) const;
};

// Numbers. Fractions may have a comma or a point, whatever the user's settings say.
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

// A mask of texts that stay and places for one character each.
class VCompositeInputFilter : public VInputFilter {
public:
    struct VCharRange {
        UniChar first, last;
    };
    using Ranges = std::vector<VCharRange>;
    void AddText(std::u16string_view inText);
    void AddPlaces(size_t inCount, const Ranges& inRanges);

    bool AcceptChar(UniChar& ioChar, int32_t inPosition) const override;
    void SetEditText(VText& ioText) const override; // takes what fits
    void GetEditText(VText& ioText) const override; // nothing, unless a place is filled
    std::u16string_view GetMask() const override { return fMask; }
    int32_t NextEditablePosition(int32_t inFrom) const override { return FindPlace(inFrom, 1); }
    int32_t PreviousEditablePosition(int32_t inFrom) const override { return FindPlace(inFrom, -1); }

private:
    int32_t FindPlace(int32_t inFrom, int32_t inStep) const;

    std::u16string fMask;
    std::vector<Ranges> fRanges; // of each character; none where the text stays
};

} // namespace oldpack
