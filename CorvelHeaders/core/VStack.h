// A last-in, first-out stack for nesting bookkeeping. Popping an empty one answers a default item.
#pragma once

#include "core/VTypes.h"

#include <utility>
#include <vector>

namespace oldpack {

template <typename T>
class VStack {
public:
    bool IsEmpty() const { return fItems.empty(); }
    void Clear() { fItems.clear(); }
    void Push(T inItem) { fItems.push_back(std::move(inItem)); }
    T Pop() {
        if (IsEmpty()) return T{};
        T item = std::move(fItems.back());
        fItems.pop_back();
        return item;
    }

private:
    std::vector<T> fItems;
};

using VByteStack = VStack<uint8_t>;
using VWordStack = VStack<int16_t>;
using VLongStack = VStack<int32_t>;
using VRealStack = VStack<double>;

} // namespace oldpack
