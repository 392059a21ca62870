#include "controls/VClic.h"

#include "system/VSystem.h"

namespace oldpack {

void VClic::UpdateClickCount() { fClickCount = gSystem->IsMultipleClick(*this, fTime, fUp); }

} // namespace oldpack
