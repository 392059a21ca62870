// Arrays of values: elements of one kind, counted from 1, with a current element that index -1 stands for. An array can
// keep itself sorted, and several arrays can be synchronised, so that sorting one reorders all.
//
// What is read outside an array is 0, false or empty; what is written there is dropped.
#pragma once

#include "core/VValueMultiple.h"

#include <compare>
#include <memory>
#include <span>
#include <utility>
#include <vector>

namespace oldpack {

class VStream;
class VString;
class VText;

class VArrayValue : public VValueMultiple {
public:
    VArrayValue& operator=(const VArrayValue&) = delete;
    ~VArrayValue() override { SynchronizeWith(nullptr); }

    bool IsArray() const override { return true; }
    bool IsSortable() const override { return true; }
    int32_t GetValueKind() const override { return kArrayValue + GetElementKind(); }
    virtual int32_t GetElementKind() const = 0;

    // Elements come and go in this array only, never in its group. Without memory for new ones nothing changes.
    void SetCount(int32_t inCount);
    void Insert(int32_t inPosition, int32_t inCount, bool inNoSort = false); // at the end for a position outside
    void Delete(int32_t inPosition, int32_t inCount);
    void Clear(int32_t inIndex = -1) override { SetCount(0); }

    // Each answers the index where the value now stands, 0 when there was no room. With inAll the other arrays of the
    // group get an element too.
    int32_t AppendBoolean(bool inValue, bool inAll = false);
    int32_t AppendWord(int16_t inValue, bool inAll = false);
    int32_t AppendLong(int32_t inValue, bool inAll = false);
    int32_t AppendString(const VString& inText, bool inAll = false);

    int32_t GetCurrent() const { return fCurrent; } // 0: none
    void SetCurrent(int32_t inIndex);

    // Equal elements keep their order, and the current element stays the current one. A group sorts only while all its
    // arrays have the same count.
    void Sort(bool inDescending = false);
    virtual void Reverse();
    void SetSorted(bool inSorted);
    void SynchronizeWith(VArrayValue* inOther); // null leaves the group

    // The first element from inStart on that meets the mode, or -1. Modes, here and in each Find: -2 at least the
    // value, -1 above it, 0 equal, 1 below it, 2 at most the value. Texts are the other way round: -2 at most, 2 at
    // least.
    virtual int32_t FindValue(const VValue& inValue, int32_t inStart = 1, bool inForward = true,
                              int32_t inMode = 0) const = 0;

protected:
    VArrayValue() = default;
    VArrayValue(const VArrayValue& inOther); // the copy is in no group, its last element is the current one

    // The elements themselves, counted from 0.
    virtual bool InsertElements(int32_t inAt, int32_t inCount) = 0;
    virtual void DestroyElements(int32_t inAt, int32_t inCount) = 0;
    virtual void Reorder(std::span<const int32_t> inSources) = 0; // where each new element comes from
    virtual int32_t CompareElements(int32_t inA, int32_t inB) const = 0;

    static VText TextOf(const VValue& inValue);
    int32_t ToOffset(int32_t inIndex) const; // from 0; -1 for an index outside
    void KeepSorted() {
        if (fSorted) Sort();
    }

    // inSet gives the new element, which is the current one meanwhile, its value.
    template <typename Set>
    int32_t AppendWith(bool inAll, Set inSet) {
        const int32_t last = AppendEmpty(inAll);
        if (!last) return 0;
        const int32_t current = std::exchange(fCurrent, last);
        inSet();
        return std::exchange(fCurrent, current);
    }

    // inOrder answers how the element at an offset compares with what is sought.
    template <typename Order>
    int32_t Search(int32_t inStart, bool inForward, int32_t inMode, Order inOrder) const;

    // Reads a stored count and makes that many elements, if the stream can hold them.
    VResult ReadCount(VStream& inStream, int32_t inBitsPerElement);

private:
    int32_t AppendEmpty(bool inAll);
    std::vector<int32_t> SortedOrder(bool inDescending) const;

    int32_t fCurrent = 0;
    bool fSorted = false;
    std::shared_ptr<std::vector<VArrayValue*>> fGroup;
};

template <typename Order>
int32_t VArrayValue::Search(int32_t inStart, bool inForward, int32_t inMode, Order inOrder) const {
    const int32_t count = GetCount();
    if (inStart < 1 || inStart > count) return -1;
    if (fSorted && inStart == 1 && inForward && inMode == 0) {
        for (int32_t low = 0, high = count; low < high;) {
            const int32_t middle = low + (high - low) / 2;
            const std::partial_ordering order = inOrder(middle);
            if (order == 0) return middle + 1;
            (order < 0 ? low : high) = order < 0 ? middle + 1 : middle;
        }
        // Not every change sorts anew, so a miss says little.
    }
    const auto meets = [inMode](std::partial_ordering order) {
        switch (inMode) {
        case -2: return order >= 0;
        case -1: return order > 0;
        case 0: return order == 0;
        case 1: return order < 0;
        case 2: return order <= 0;
        default: return true;
        }
    };
    for (int32_t i = inStart - 1; i >= 0 && i < count; i += inForward ? 1 : -1)
        if (meets(inOrder(i))) return i + 1;
    return -1;
}

} // namespace oldpack
