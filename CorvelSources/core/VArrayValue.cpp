#include "core/VArrayValue.h"

#include "core/VStream.h"
#include "core/VString.h"

#include <algorithm>
#include <numeric>

namespace oldpack {

VArrayValue::VArrayValue(const VArrayValue& inOther)
    : VValueMultiple(inOther), fCurrent(inOther.GetCount()), fSorted(inOther.fSorted) {}

VText VArrayValue::TextOf(const VValue& inValue) {
    VText text;
    inValue.GetString(text);
    return text;
}

int32_t VArrayValue::ToOffset(int32_t inIndex) const {
    const int32_t index = inIndex == -1 ? fCurrent : inIndex;
    return index >= 1 && index <= GetCount() ? index - 1 : -1;
}

void VArrayValue::SetCount(int32_t inCount) {
    const int32_t before = GetCount(), count = std::max(inCount, 0);
    if (count > before) InsertElements(before, count - before);
    if (count < before) DestroyElements(count, before - count);
    SetCurrent(fCurrent);
}

void VArrayValue::Insert(int32_t inPosition, int32_t inCount, bool inNoSort) {
    const int32_t count = GetCount();
    const bool inside = inPosition >= 1 && inPosition <= count;
    if (inCount < 1 || inCount > INT32_MAX - count) return;
    if (InsertElements(inside ? inPosition - 1 : count, inCount) && !inNoSort) KeepSorted();
}

void VArrayValue::Delete(int32_t inPosition, int32_t inCount) {
    const int32_t count = GetCount();
    if (inPosition < 1 || inPosition > count || inCount < 1) return;
    DestroyElements(inPosition - 1, std::min(inCount, count - inPosition + 1));
    SetCurrent(fCurrent);
}

int32_t VArrayValue::AppendEmpty(bool inAll) {
    const int32_t count = GetCount();
    Insert(count + 1, 1, true);
    if (GetCount() == count) return 0;
    if (fGroup && inAll)
        for (VArrayValue* member : *fGroup)
            if (member != this) member->Insert(count + 1, 1, true);
    return count + 1;
}

int32_t VArrayValue::AppendBoolean(bool inValue, bool inAll) {
    return AppendWith(inAll, [&] { FromBoolean(inValue); });
}
int32_t VArrayValue::AppendWord(int16_t inValue, bool inAll) {
    return AppendWith(inAll, [&] { FromWord(inValue); });
}
int32_t VArrayValue::AppendLong(int32_t inValue, bool inAll) {
    return AppendWith(inAll, [&] { FromLong(inValue); });
}
int32_t VArrayValue::AppendString(const VString& inText, bool inAll) {
    return AppendWith(inAll, [&] { FromString(inText); });
}

void VArrayValue::SetCurrent(int32_t inIndex) { fCurrent = std::clamp(inIndex, 0, GetCount()); }

void VArrayValue::SetSorted(bool inSorted) {
    if (!std::exchange(fSorted, inSorted)) KeepSorted();
}

void VArrayValue::Sort(bool inDescending) {
    const int32_t count = GetCount();
    if (count < 2) return;
    if (fGroup && std::ranges::any_of(*fGroup, [=](auto* member) { return member->GetCount() != count; })) return;
    const std::vector<int32_t> order = SortedOrder(inDescending);
    if (fCurrent) fCurrent = int32_t(std::ranges::find(order, fCurrent - 1) - order.begin()) + 1;
    if (!fGroup) return Reorder(order);
    for (VArrayValue* member : *fGroup) member->Reorder(order);
}

// Merges ever longer runs. std::sort won't do: NaN and pictures have no strict order.
std::vector<int32_t> VArrayValue::SortedOrder(bool inDescending) const {
    const size_t count = size_t(GetCount());
    std::vector<int32_t> order(count), merged(count);
    std::iota(order.begin(), order.end(), 0);
    const auto isAbove = [&](int32_t inA, int32_t inB) {
        const int32_t result = CompareElements(inA, inB);
        return inDescending ? result < 0 : result > 0;
    };
    for (size_t run = 1; run < count; run *= 2) {
        for (size_t start = 0; start < count; start += 2 * run) {
            const size_t middle = std::min(start + run, count), end = std::min(middle + run, count);
            size_t left = start, right = middle;
            const bool inOrder = middle == end || !isAbove(order[middle - 1], order[middle]);
            for (size_t i = start; i < end; i++) {
                const bool fromLeft = left < middle && (inOrder || right == end || !isAbove(order[left], order[right]));
                merged[i] = order[fromLeft ? left++ : right++];
            }
        }
        order.swap(merged);
    }
    return order;
}

void VArrayValue::Reverse() {
    std::vector<int32_t> order(static_cast<size_t>(GetCount()));
    std::iota(order.rbegin(), order.rend(), 0);
    Reorder(order);
}

void VArrayValue::SynchronizeWith(VArrayValue* inOther) {
    if (fGroup) {
        std::erase(*fGroup, this);
        if (fGroup->size() == 1) fGroup->front()->fGroup.reset();
        fGroup.reset();
    }
    if (!inOther || inOther == this) return;
    if (!inOther->fGroup) inOther->fGroup = std::make_shared<std::vector<VArrayValue*>>(1, inOther);
    fGroup = inOther->fGroup;
    fGroup->push_back(this);
}

VResult VArrayValue::ReadCount(VStream& inStream, int32_t inBitsPerElement) {
    SetCount(0);
    const int32_t count = inStream.GetLong();
    if (const VResult error = inStream.GetLastError()) return error;
    if (count < 0 || int64_t(count) * inBitsPerElement > int64_t(inStream.GetRemaining()) * 8) return VE_STREAM_EOF;
    SetCount(count);
    return GetCount() == count ? VE_OK : VE_NO_MEMORY;
}

} // namespace oldpack
