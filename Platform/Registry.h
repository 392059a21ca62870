// Gives out 32-bit ids for objects that others may hold by number only: a host program, a form, a process.
// An id carries a generation, so that one that has died finds nothing instead of its successor.
#pragma once

#include <cstddef>
#include <cstdint>
#include <utility>
#include <vector>

namespace platform {

template <typename T>
class Registry {
public:
    // The id of the new entry: positive, never 0.
    int32_t Add(T inItem) {
        uint32_t slot;
        if (fFree.empty()) {
            slot = uint32_t(fSlots.size());
            fSlots.push_back({});
        } else {
            slot = fFree.back();
            fFree.pop_back();
        }
        fSlots[slot].item = std::move(inItem);
        fSlots[slot].used = true;
        return int32_t(fSlots[slot].generation << kSlotBits | slot);
    }

    // The entry of an id, or null when it has died or never lived. Valid until the next Add.
    T* Find(int32_t inID) {
        const uint32_t slot = uint32_t(inID) & kSlotMask;
        if (inID <= 0 || slot >= fSlots.size() || !fSlots[slot].used) return nullptr;
        return fSlots[slot].generation == uint32_t(inID) >> kSlotBits ? &fSlots[slot].item : nullptr;
    }

    // Ends an id and hands its entry back; a default T when there is none.
    T Remove(int32_t inID) {
        T* item = Find(inID);
        if (!item) return T{};
        T removed = std::move(*item);
        *item = T{};
        Slot& slot = fSlots[uint32_t(inID) & kSlotMask];
        slot.used = false;
        slot.generation = slot.generation == kLastGeneration ? 1 : slot.generation + 1;
        fFree.push_back(uint32_t(inID) & kSlotMask);
        return removed;
    }

    size_t Count() const { return fSlots.size() - fFree.size(); }

    template <typename F>
    void ForEach(F inVisit) {
        for (uint32_t i = 0; i < fSlots.size(); i++)
            if (fSlots[i].used) inVisit(int32_t(fSlots[i].generation << kSlotBits | i), fSlots[i].item);
    }

private:
    static constexpr uint32_t kSlotBits = 20, kSlotMask = (1u << kSlotBits) - 1, kLastGeneration = 0x7FF;

    struct Slot {
        T item{};
        uint32_t generation = 1;
        bool used = false;
    };

    std::vector<Slot> fSlots;
    std::vector<uint32_t> fFree;
};

} // namespace platform
