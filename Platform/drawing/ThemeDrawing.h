// What the parts of the theme share.
#pragma once

#include "Platform/drawing/Theme.h"

namespace platform {

constexpr Color RGB(uint32_t inColor) { return (inColor & 0xFF) << 16 | (inColor & 0xFF00) | (inColor >> 16 & 0xFF); }

constexpr Color kBorder = RGB(0xC6C0BB);

bool IsHorizontal(const Rect& inRect);

} // namespace platform
