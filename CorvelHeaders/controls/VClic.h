// A mouse click: a point, in the coordinates of the frame that receives it, and how the mouse stood.
#pragma once

#include "graphics/VRect.h"

namespace oldpack {

class VClic : public VPoint {
public:
    VClic(const VPoint& inWhere, int64_t inTime, bool inUp) : VPoint(inWhere), fTime(inTime), fUp(inUp) {}

    int64_t GetTime() const { return fTime; } // in ticks
    bool IsUp() const { return fUp; }         // the button was let go

    // Counts the click as one of several in a row, if it is.
    void UpdateClickCount();
    bool IsDoubleClick() const { return fClickCount >= 2; }
    bool IsTripleClick() const { return fClickCount >= 3; }

private:
    int64_t fTime;
    bool fUp;
    int32_t fClickCount = 0;
};

} // namespace oldpack
