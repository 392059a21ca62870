// Brings the class library up and down inside the host's process. Between the two calls its global objects exist and
// everything else of it may be used; before and after, they are null. Both run on the host's thread.
#pragma once

#include "Interface/QoHost.h"

namespace oldpack {

// The language is a Windows language identifier; -2 takes the system's. Does nothing when the library is up. When an
// object can't be made, what was made before goes again and the exception passes on.
void InitLibrary(const QoStartBlock& inStart, int32_t inLanguage = -2);

void DeinitLibrary(); // does nothing when the library is down

} // namespace oldpack
