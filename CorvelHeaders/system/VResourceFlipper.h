// Turns the numbers inside a resource's data from one byte order to the other, in place. Texts and single bytes stay.
#pragma once

#include "system/VResourceFile.h"

namespace oldpack {

// Direction 1: the data are in the other order and become big-endian, as everything is stored; 0: the reverse.
// False, and nothing changed, for a type that neither the library nor the package knows.
bool FlipResource(int32_t inDirection, VCode inType, uint32_t inSize, void* ioData);

// Asked for the types that the library does not know; the package sets it.
extern ResourceFlipProc gPackageFlipProc;

} // namespace oldpack
