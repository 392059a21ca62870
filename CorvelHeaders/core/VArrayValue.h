// Arrays of values: elements of one kind, counted from 1, with a current element that index -1 stands for. An array can
// keep itself sorted, and several arrays can be synchronised, so that sorting one reorders all.
#pragma once

#include "core/VString.h"
#include "core/VValueMultiple.h"

#include <memory>
#include <span>
#include <vector>

namespace oldpack {

class VResourceFile;

class VArrayValue : public VValueMultiple {
public:
    ~VArrayValue() override;

    bool IsArray() const override { return true; }
    bool IsSortable() const override { return true; }
    void Clear(int32_t inIndex = -1) override { Delete(1, GetCount()); }
    int32_t GetCount() const override { return fCount; }

    virtual void SetCount(int32_t inCount, bool inForce = false);
    // The first element from inStart on that meets the mode (0 equal; the others compare by order), or -1.
    virtual int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true, int32_t inMode = 0) const = 0;
    virtual void Assign(const VArrayValue& inSource); // an array of the same class
    virtual void Sort(bool inDescending = false);
    virtual void Reverse();
    virtual int32_t GetElementKind() const = 0;
    virtual void Reorder(std::span<const int32_t> inSources); // 0-based
    virtual void MoveElements(int32_t inFrom, int32_t inTo, int32_t inCount);
    virtual void DuplicateElements() {}
    virtual void DestroyElements(int32_t inFrom, int32_t inCount) {}
    virtual int32_t CompareElements(const void* inA, const void* inB) const = 0;

    void Insert(int32_t inPosition, int32_t inCount, bool inNoSort = false);
    void Delete(int32_t inPosition, int32_t inCount);
    int32_t GetCurrent() const { return fCurrent; }
    void SetCurrent(int32_t inIndex);
    bool IsSorted() const { return fSorted; }
    void SetSorted(bool inSorted);
    void SynchronizeWith(VArrayValue* inOther); // null leaves the group

    // Each answers the index where the value now stands, 0 when there was no room. With inAll the other arrays of the
    // group get an element too.
    int32_t AppendBoolean(bool inValue, bool inAll = false);
    int32_t AppendWord(int16_t inValue, bool inAll = false);
    int32_t AppendLong(int32_t inValue, bool inAll = false);
    int32_t AppendString(const VString& inText, bool inAll = false);

protected:
    explicit VArrayValue(int32_t inElementSize);
    VArrayValue(const VArrayValue& inOther);
    VArrayValue& operator=(const VArrayValue&) = delete;

    int32_t ToIndex(int32_t inIndex) const; // -1 becomes the current element; 0 for what is outside
    int32_t AppendElement(bool inAll);

    int32_t fElementSize; // 0: bits
    int32_t fAllocated = 0;
    int32_t fCount = 0;
    int32_t fCurrent = 0;
    VBlockID fBlock;
    std::shared_ptr<std::vector<VArrayValue*>> fGroup;
    bool fSorted = false;
};

// Declared in VArrays.h: VArrayBoolean, VArrayWord, VArrayLong, VArrayReal, VArrayDate, VArrayString, VArrayImage.

} // namespace oldpack
