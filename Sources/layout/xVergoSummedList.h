// A long list whose items have extents that add up, such as lines with their heights: the item at a distance from the
// start is found quickly, and changes in the middle touch a few items only.
//
// An Extent has operator+= for an item and for another extent.
#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <span>
#include <vector>

template <typename T, typename Extent>
class xVergoSummedList {
public:
    // An item, and what lies before it. Stepping on from one place to the next is quick. Any change ends all places.
    struct Place {
        int32_t index = 0;
        Extent before{};
        const T* item = nullptr; // null behind the last

        const T* operator->() const { return item; }
        const T& operator*() const { return *item; }
        explicit operator bool() const { return item != nullptr; }

    private:
        friend xVergoSummedList;
        size_t chunk = 0;
    };

    int32_t GetCount() const { return fCount; }
    const Extent& GetTotal() const { return fTotal; }

    Place At(int32_t inIndex) const {
        return Search([&](int32_t inEnd, const Extent&) { return inEnd > inIndex; });
    }
    // The first item for which the extent up to its own end meets a condition that all later ones meet as well.
    template <typename Condition>
    Place Find(Condition inCondition) const {
        return Search([&](int32_t, const Extent& inUpToEnd) { return inCondition(inUpToEnd); });
    }
    void Next(Place& ioPlace) const {
        ioPlace.index++;
        ioPlace.before += *ioPlace.item++;
        const std::vector<T>& items = fChunks[ioPlace.chunk].items;
        if (ioPlace.item != items.data() + items.size()) return;
        ioPlace.item = ++ioPlace.chunk < fChunks.size() ? fChunks[ioPlace.chunk].items.data() : nullptr;
    }

    void Replace(int32_t inFirst, int32_t inCount, std::span<T> inItems); // moves the new items in
    void Clear() { *this = {}; }

private:
    static constexpr size_t kChunkSize = 128;

    struct Chunk {
        std::vector<T> items; // never none
        Extent sum{};
    };

    template <typename Condition>
    Place Search(Condition inCondition) const;
    static Extent Sum(std::span<const T> inItems) {
        Extent sum{};
        for (const T& item : inItems) sum += item;
        return sum;
    }

    std::vector<Chunk> fChunks;
    Extent fTotal{};
    int32_t fCount = 0;
};

template <typename T, typename Extent>
template <typename Condition>
typename xVergoSummedList<T, Extent>::Place xVergoSummedList<T, Extent>::Search(Condition inCondition) const {
    Place place;
    for (; place.chunk < fChunks.size(); place.chunk++) {
        const Chunk& chunk = fChunks[place.chunk];
        Extent end = place.before;
        end += chunk.sum;
        if (inCondition(place.index + int32_t(chunk.items.size()), end)) break;
        place.before = end;
        place.index += int32_t(chunk.items.size());
    }
    if (place.chunk == fChunks.size()) return place;
    for (place.item = fChunks[place.chunk].items.data();; Next(place)) {
        Extent end = place.before;
        end += *place.item;
        if (inCondition(place.index + 1, end)) return place;
    }
}

template <typename T, typename Extent>
void xVergoSummedList<T, Extent>::Replace(int32_t inFirst, int32_t inCount, std::span<T> inItems) {
    // The chunks that are touched become one, and that is cut to size.
    size_t first = 0, offset = size_t(inFirst);
    while (first < fChunks.size() && offset >= fChunks[first].items.size() && first + 1 < fChunks.size())
        offset -= fChunks[first++].items.size();
    size_t last = first, end = offset + size_t(inCount);
    while (last < fChunks.size() && end > fChunks[last].items.size()) end -= fChunks[last++].items.size();

    std::vector<T> items;
    const auto take = [&items](auto inBegin, auto inEnd) {
        items.insert(items.end(), std::move_iterator(inBegin), std::move_iterator(inEnd));
    };
    if (first < fChunks.size()) {
        if (first == last && inItems.size() == size_t(inCount)) { // no item moves
            Chunk& chunk = fChunks[first];
            std::ranges::move(inItems, chunk.items.begin() + ptrdiff_t(offset));
            chunk.sum = Sum(chunk.items);
        } else {
            std::vector<T>& before = fChunks[first].items;
            std::vector<T> rest;
            if (last < fChunks.size()) {
                std::vector<T>& after = fChunks[last].items;
                rest.assign(std::move_iterator(after.begin() + ptrdiff_t(end)), std::move_iterator(after.end()));
            }
            take(before.begin(), before.begin() + ptrdiff_t(offset));
            take(inItems.begin(), inItems.end());
            take(rest.begin(), rest.end());
            fChunks.erase(fChunks.begin() + ptrdiff_t(first),
                          fChunks.begin() + ptrdiff_t(std::min(last + 1, fChunks.size())));
        }
    } else
        take(inItems.begin(), inItems.end());

    std::vector<Chunk> chunks;
    const size_t pieces = (items.size() + kChunkSize - 1) / kChunkSize;
    for (size_t i = 0; i < pieces; i++) {
        const auto begin = items.begin() + ptrdiff_t(items.size() * i / pieces);
        const auto stop = items.begin() + ptrdiff_t(items.size() * (i + 1) / pieces);
        Chunk chunk;
        chunk.items.assign(std::move_iterator(begin), std::move_iterator(stop));
        chunk.sum = Sum(chunk.items);
        chunks.push_back(std::move(chunk));
    }
    fChunks.insert(fChunks.begin() + ptrdiff_t(first), std::move_iterator(chunks.begin()),
                   std::move_iterator(chunks.end()));

    fTotal = {};
    for (const Chunk& chunk : fChunks) fTotal += chunk.sum;
    fCount += int32_t(inItems.size()) - inCount;
}
