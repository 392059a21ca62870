// The units of a text, with a gap where it was edited last: changes close to one another cost nothing that grows with
// the text.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>

class xVergoTextStore {
public:
    int32_t GetSize() const { return fSize; }

    // A part of the text in one piece. It stays where it is until text is replaced, or a part is asked for that has
    // some of it and more: the whole text stays, whoever reads it.
    std::u16string_view Get(int32_t inFrom, int32_t inTo) const;

    // Puts a text, not one of this store, in place of a part. False, and nothing has changed, when there is no memory.
    bool Replace(int32_t inFrom, int32_t inTo, std::u16string_view inText);
    void Clear();

    // What the text may grow to, in units.
    void SetMaxSize(int32_t inSize) { fMaxSize = inSize; }

private:
    void MoveGap(int32_t inPosition) const;
    bool Grow(int32_t inSize);

    struct Free {
        void operator()(char16_t* inUnits) const;
    };
    std::unique_ptr<char16_t, Free> fUnits;
    int32_t fCapacity = 0;
    int32_t fSize = 0;
    int32_t fMaxSize = 0x3FFFFFFF; // 2 GB
    mutable int32_t fGap = 0;      // where the gap begins; it has fCapacity - fSize units
};
