// The mouse's pointer, one object for the process: gCursor. It begins as a watch, so that the library is seen to start.
#pragma once

#include "core/VObject.h"

namespace oldpack {

class VCursor : public VObject {
public:
    static constexpr int32_t kKeep = -1, kArrow = 0, kText = 1, kCross = 2, kPlus = 3, kWatch = 4;
    static constexpr int32_t kMoveAcross = 5, kMoveDown = 6; // over what can be dragged to and fro
    static constexpr int32_t kHand = 7, kGrab = 8;           // over a link, over a page that can be moved
    static constexpr int32_t kPullAcross = 9, kPullDown = 10, kPullFalling = 11, kPullRising = 12; // edges and corners
    static constexpr int32_t kItalicText = 13, kLine = 14; // to the left of a line that a click selects

    VCursor();

    int32_t GetCurrentID() const { return fCurrentID; }
    void Set(int32_t inID, bool inForce = false);
    void HideUntilMoved(); // while the user types

private:
    int32_t fCurrentID = kWatch;
};

extern VCursor* gCursor;

} // namespace oldpack
