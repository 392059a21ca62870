// Long work tells how far it is: in pages, characters or bytes, as whoever begins it says.
#pragma once

#include <cstdint>
#include <functional>

namespace oldpack {

using VProgressCallBack = std::function<void(int32_t)>;

} // namespace oldpack
