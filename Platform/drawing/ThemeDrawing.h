// What the parts of the theme share.
#pragma once

#include "Platform/drawing/Theme.h"

namespace platform {

bool IsHorizontal(const Rect& inRect);

} // namespace platform
