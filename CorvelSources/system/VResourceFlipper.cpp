/*
 * Turns the byte order of resources in place, in either direction. FlipResource looks the type up
 * in a table of layout strings and has a ResourceFlipper walk the data by the one it finds. Types
 * whose layout depends on their contents go to FlipTable, and what neither knows goes to
 * gPackageFlipProc if one is set. A single position, fAt, is carried through all steps of a walk,
 * and the walk ends once it reaches the size, so short data is turned as far as it goes.
 */
#include "system/VResourceFlipper.h"

#include "Platform/Bytes.h"

#include <algorithm>
#include <string_view>

namespace oldpack {

ResourceFlipProc gPackageFlipProc = nullptr;

// Layouts: l a 32-bit and w a 16-bit number, a number that many bytes without order, p a text after its length, * words
// to the end, n a count of records, each laid out as the rest of the text says.
struct Layout {
    VCode type;
    std::string_view fields;
};

constexpr Layout kLayouts[] = {
    {"XCHK"_code, "lllll32w"},
    {"XRAD"_code, "lllll32w"},
    {"XBUT"_code, "lllll32ww"},
    {"XEDT"_code, "lllll32www"},
    {"XMBU"_code, "lllll32wwlw"},
    {"XICO"_code, "lllll32w*"},
    {"XDRP"_code, "lllll32wwwl2nw64"},
    {"XKLI"_code, "lllllw"},
    {"XTXT"_code, "lllllww"},
    {"XCCH"_code, "lllllwww"},
    {"XEBT"_code, "ll"},
    {"XDRE"_code, "llw"},
    {"XBAR"_code, "2ll32nlw"},
    {"XMBA"_code, "2ll96nlw"},
    {"XMNU"_code, "32ln32wwll2w"},
    {"XMBR"_code, "64*"},
    {"XTHM"_code, "32wwnllw"},
    {"XPRO"_code, "32nl"},
    {"XPRF"_code, "lnlww"},
    {"XKEY"_code, "nl2"},
    {"XCOM"_code, "nl32"},
    {"XCAT"_code, "n32nlw"},
    {"XDLC"_code, "nlwwwwwll"},
    {"XDLN"_code, "nlp"},
    {"TIPS"_code, "nww"},
    {"BLFI"_code, "n2l"},
    {"FMAP"_code, "nlll2"},
    {"FPUT"_code, "2ww32wn32lll"},
    {"FGET"_code, "2ww32wn32lnl"},
    {"QSAM"_code, "ww"},
    {"DOCK"_code, ""},
    {"xVER"_code, "l"},
    {"XDVE"_code, "l"},
    {"XIC#"_code, "*"},
    {"XTH#"_code, "*"},
    {"XDOK"_code, "*"},
    {"char"_code, "*"},
    {"diac"_code, "*"},
    {"lowr"_code, "*"},
    {"lwra"_code, "*"},
    {"lwrn"_code, "*"},
    {"sort"_code, "*"},
    {"uppr"_code, "*"},
    {"upra"_code, "*"},
    {"uprn"_code, "*"},
    {"uset"_code, "*"},
};

class ResourceFlipper {
public:
    ResourceFlipper(bool inToOurs, void* ioData, uint32_t inSize)
        : fData(static_cast<uint8_t*>(ioData)), fSize(inSize), fToOurs(inToOurs) {}

    void Flip(std::string_view inLayout);
    bool FlipTable(VCode inType); // the conversion tables, whose layout depends on their contents

private:
    bool AtEnd() const { return fAt >= fSize; }
    uint16_t FlipWord(); // answers it as a plain number, 0 past the end
    void FlipWords(uint32_t inCount) {
        while (inCount-- && !AtEnd()) FlipWord();
    }

    uint8_t* fData;
    size_t fSize, fAt = 0;
    bool fToOurs;
};

uint16_t ResourceFlipper::FlipWord() {
    const size_t at = fAt;
    fAt += 2;
    // An odd last byte stays as it is. fAt is past the end by now, so AtEnd stops the callers'
    // loops.
    if (fAt > fSize) return 0;
    uint8_t* word = fData + at;
    const uint16_t before = platform::GetU16(word);
    std::swap(word[0], word[1]);
    // GetU16 reads our order: on the way to ours the bytes are right after the swap, on the way
    // out they were right before it. Counts that steer the walk so come out the same in both
    // directions.
    return fToOurs ? platform::GetU16(word) : before;
}

void ResourceFlipper::Flip(std::string_view inLayout) {
    const auto isDigit = [](char inChar) { return inChar >= '0' && inChar <= '9'; };
    while (!inLayout.empty() && !AtEnd()) {
        const char field = inLayout.front();
        inLayout.remove_prefix(1);
        switch (field) {
        case 'l':
            // The loop has found fAt below fSize, so the subtraction can't wrap.
            if (fSize - fAt >= 4) std::reverse(fData + fAt, fData + fAt + 4);
            fAt += 4;
            break;
        case 'w': FlipWord(); break;
        case 'p': fAt += 1 + size_t(fData[fAt]); break;
        case '*': FlipWords(UINT32_MAX); break;
        case 'n':
            // The records use up the rest of the text, so each pass walks it afresh and nothing is
            // left to do after the last. For XPRF, lnlww, a count of 2 makes 4 + 2 + 2 * 8 = 22
            // bytes.
            for (uint16_t count = FlipWord(); count && !AtEnd(); count--) Flip(inLayout);
            return;
        default: {
            size_t raw = size_t(field - '0');
            for (; !inLayout.empty() && isDigit(inLayout.front()); inLayout.remove_prefix(1))
                raw = raw * 10 + size_t(inLayout.front() - '0');
            fAt += raw;
        }
        }
    }
}

bool ResourceFlipper::FlipTable(VCode inType) {
    // Entries fill whole words: a width of 1 takes 2 bytes, a width of 3 takes 4.
    const auto even = [](uint16_t inWidth) { return (size_t(inWidth) + 1) / 2 * 2; };
    switch (inType) {
    case "umac"_code:
    case "uwin"_code: {
        const size_t width = even(FlipWord());
        for (uint16_t count = FlipWord(); count && !AtEnd(); count--) {
            const uint16_t first = FlipWord(), last = FlipWord();
            // Both ends belong to the range: 32 to 126 at width 1 skips 95 * 2 = 190 bytes, which
            // keep their order. A range that ends before it starts skips none.
            if (last >= first) fAt += (size_t(last - first) + 1) * width;
        }
        return true;
    }
    case "macu"_code:
    case "winu"_code: {
        const uint16_t width = FlipWord();
        // Width 1 comes without a count; 256 words follow at once.
        if (width == 1) return FlipWords(256), true;
        for (uint16_t count = FlipWord(); count && !AtEnd(); count--) FlipWord(), fAt += even(width);
        return true;
    }
    case "MACU"_code:
    case "WINU"_code:
    case "UMAC"_code:
    case "UWIN"_code: {
        Flip("l2w");
        const uint16_t kind = FlipWord();
        const bool fromUnicode = inType == "UMAC"_code || inType == "UWIN"_code;
        // Kind 2 has a word for each 16-bit value. Other kinds have 256 words in MACU and WINU and
        // nothing more to turn in UMAC and UWIN.
        FlipWords(kind == 2 ? 65536 : fromUnicode ? 0 : 256);
        return true;
    }
    }
    return false;
}

bool FlipResource(int32_t inDirection, VCode inType, uint32_t inSize, void* ioData) {
    ResourceFlipper flipper(inDirection == 1, ioData, inSize);
    const auto layout = std::find_if(std::begin(kLayouts), std::end(kLayouts),
                                     [&](const Layout& inLayout) { return inLayout.type == inType; });
    if (layout != std::end(kLayouts)) return flipper.Flip(layout->fields), true;
    // FlipTable touches nothing in a type it doesn't know, so the package's proc gets the data as
    // it came.
    if (flipper.FlipTable(inType)) return true;
    return gPackageFlipProc && gPackageFlipProc(inDirection, inType, inSize, ioData);
}

} // namespace oldpack
