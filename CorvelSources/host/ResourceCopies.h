// Resources that are copied from the plug-in's own into the user's files, as an 'XPRF' describes them: its version, a
// count, and for each type of resources the type and the first and last number.
#pragma once

#include "system/VResourceFile.h"

#include <span>

namespace oldpack {

void CopyDescribedResources(std::span<const uint8_t> inDescription, VResourceFile& inSource, VResourceFile& ioTarget);

} // namespace oldpack
