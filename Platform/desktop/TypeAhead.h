// What somebody types to reach an item of a list or menu by its first letters. Letters that follow quickly belong to
// one word; one letter again and again goes through all items that begin with it.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace platform {

class TypeAhead {
public:
    void Type(std::u16string_view inText, int64_t inWhen) { // in ticks
        if (!IsInWord(inWhen)) fText.clear();
        fWhen = inWhen;
        if (fText != inText) fText += inText;
    }
    void Clear() { fText.clear(); }

    const std::u16string& GetText() const { return fText; }
    bool SeeksNext() const { return fText.size() == 1; } // behind the chosen item; a longer word may mean that one
    bool IsInWord(int64_t inWhen) const { return !fText.empty() && inWhen - fWhen <= kPause; }

private:
    static constexpr int64_t kPause = 60;

    std::u16string fText;
    int64_t fWhen = 0;
};

} // namespace platform
