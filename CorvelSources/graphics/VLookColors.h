// The colours of a look as a table: groups of indexes that share one.
#pragma once

#include "core/VTypes.h"

#include <array>
#include <initializer_list>

namespace oldpack {

constexpr uint32_t FromRGB(uint32_t inRGB) { return (inRGB & 0xFF) << 16 | (inRGB & 0xFF00) | inRGB >> 16; }

class VLookColors {
public:
    struct Group {
        std::initializer_list<uint8_t> indexes;
        uint32_t rgb;
    };

    // All looks agree on 1 to 16: greys, black and the pure colours.
    constexpr VLookColors(std::initializer_list<Group> inGroups) {
        constexpr uint32_t kCommon[] = {0xE6E6E6, 0xCCCCCC, 0xB3B3B3, 0x999999, 0x808080, 0x686868, 0x4D4D4D, 0x343434,
                                        0x1A1A1A, 0x000000, 0xFF0000, 0x00FF00, 0x0000FF, 0xFFFF00, 0xFF0FFF, 0x00FFFF};
        fColors.fill(kNone);
        for (size_t i = 0; i < std::size(kCommon); i++) fColors[i + 1] = FromRGB(kCommon[i]);
        for (const Group& group : inGroups)
            for (uint8_t index : group.indexes) fColors[index] = FromRGB(group.rgb);
    }

    uint32_t Get(int32_t inIndex) const {
        const uint32_t color = inIndex >= 0 && size_t(inIndex) < fColors.size() ? fColors[size_t(inIndex)] : kNone;
        return VCHECK(color != kNone) ? color : 0;
    }

private:
    static constexpr uint32_t kNone = ~0u;
    std::array<uint32_t, 72> fColors{};
};

} // namespace oldpack
