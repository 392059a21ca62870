// Keeps what is on the clipboard of a Wayland session. Only a window with the keys may copy there; programs without one
// have the "data control" that compositors offer to clipboard managers.
#pragma once

#include "Platform/desktop/Clipboard.h"

namespace platform {

// Returns when somebody else has copied something, or the session has ended. False, at once, where the compositor has
// no data control.
bool KeepOnWayland(const Flavours& inFlavours);

} // namespace platform
