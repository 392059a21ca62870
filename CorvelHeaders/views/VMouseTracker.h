// Tells the frames of a tree when the mouse comes over them, moves there, and leaves.
#pragma once

#include "views/VFrame.h"

namespace oldpack {

class VMouseTracker {
public:
    // The mouse is at a point of the window. With a button down, the frame that follows presses keeps it.
    void Move(VFrame& ioRoot, const VClic& inInWindow, bool inIsDown);
    void Leave();
    // Whoever followed a press until the button was let go has kept the moves to itself.
    void CatchUp(VFrame& ioRoot);

    VFrame* GetFrame() const { return fUnder.Get(); } // the one under the mouse; null for none

private:
    VFrameRef fUnder;
};

} // namespace oldpack
