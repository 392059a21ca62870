// Characters of one kind as another: what every string does on the way in and out.
#pragma once

#include "core/VString.h"

namespace oldpack {

struct VConversion {
    int32_t count; // of units written
    bool all;      // false: the room was too small, or the text is none
};

VConversion ConvertChars(const void* inChars, int32_t inCount, int32_t inFrom, void* outChars, int32_t inRoom,
                         int32_t inTo, VIntlMgr* inIntl = nullptr);

// A converted text, for a scope. Nothing is copied when the kinds are the same, and a short text stays on the stack.
class StConvertedChars {
public:
    StConvertedChars(const void* inChars, int32_t inCount, int32_t inFrom, int32_t inTo, VIntlMgr* inIntl = nullptr);
    StConvertedChars(const StConvertedChars&) = delete;
    StConvertedChars& operator=(const StConvertedChars&) = delete;

    explicit operator bool() const { return fChars != nullptr; } // false: it could not be converted
    const void* Data() const { return fChars; }
    int32_t Count() const { return fCount; }
    std::u16string_view View() const { return {static_cast<const UniChar*>(fChars), size_t(fCount)}; }

private:
    const void* fChars = nullptr;
    int32_t fCount = 0;
    std::unique_ptr<uint8_t[]> fHeap;
    alignas(UniChar) uint8_t fStack[1024];
};

// The characters of a string in the kind that is needed. The string is held meanwhile.
class StCharsAs : private StStringChars, public StConvertedChars {
public:
    StCharsAs(const VString& inText, int32_t inKind)
        : StStringChars(inText), StConvertedChars(Bytes(), inText.GetLength(), inText.GetCharKind(), inKind) {}
    using StConvertedChars::View;
};

} // namespace oldpack
