/*
 * Sets the desktop's cursor and remembers the last one asked for, so that asking for it again does
 * nothing unless forced.
 */
#include "views/VCursor.h"

#include "Platform/desktop/Events.h"

namespace oldpack {

VCursor* gCursor = nullptr;

VCursor::VCursor() { platform::Desktop::Current().SetCursor(platform::Cursor::kWatch); }

void VCursor::Set(int32_t inID, bool inForce) {
    if (inID == fCurrentID && !inForce) return;
    fCurrentID = inID;
    if (inID == kKeep || !VCHECK(inID >= kArrow && inID <= kLine)) return;
    platform::Desktop::Current().SetCursor(platform::Cursor(inID));
}

void VCursor::HideUntilMoved() {
    // With kKeep as the current ID, the next Set with a real shape shows it again.
    if (std::exchange(fCurrentID, kKeep) != kKeep) platform::Desktop::Current().SetCursor(platform::Cursor::kNone);
}

} // namespace oldpack
