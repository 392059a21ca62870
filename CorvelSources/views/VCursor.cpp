#include "views/VCursor.h"

#include "Platform/Events.h"

namespace oldpack {

VCursor* gCursor = nullptr;

VCursor::VCursor() { platform::Desktop::Current().SetCursor(platform::Cursor::kWatch); }

} // namespace oldpack
