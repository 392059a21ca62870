#include "views/VTip.h"

namespace oldpack {

VTip* gTip = nullptr;

} // namespace oldpack
