// A mouse click or a turn of the wheel: a point, in the coordinates of the frame that receives it, and how mouse and
// modifier keys stood.
#pragma once

#include "Platform/desktop/Events.h"
#include "graphics/VRect.h"

namespace oldpack {

class VClic : public VPoint {
public:
    // The modifier keys are those of platform::Modifier. The secondary button passes for the control key.
    VClic(const VPoint& inWhere, int64_t inTime, bool inUp, uint16_t inModifiers = 0, int16_t inWheelSteps = 0)
        : VPoint(inWhere), fTime(inTime), fUp(inUp), fModifiers(inModifiers), fWheelSteps(inWheelSteps) {}
    static VClic Now(); // on the desktop

    bool IsUp() const { return fUp; } // the button was let go
    bool IsContext() const { return fModifiers & platform::kControlModifier; }
    bool IsCommandKeyDown() const { return fModifiers & platform::kCommandModifier; }
    bool IsOptionKeyDown() const { return fModifiers & platform::kOptionModifier; }
    bool IsShiftKeyDown() const { return fModifiers & platform::kShiftModifier; }
    int16_t GetWheelSteps() const { return fWheelSteps; } // above 0 is up, or left with the shift key

    // Counts the click as one of several in a row, if it is.
    void UpdateClickCount();
    bool IsDoubleClick() const { return fClickCount >= 2; }
    bool IsTripleClick() const { return fClickCount >= 3; }

private:
    int64_t fTime;
    bool fUp;
    uint16_t fModifiers;
    int16_t fWheelSteps;
    int32_t fClickCount = 0;
};

} // namespace oldpack
