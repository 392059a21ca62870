// The help tip, one object for the process: gTip. It knows whether a tip is showing.
#pragma once

#include "core/VObject.h"

namespace oldpack {

class VTip : public VObject {
public:
    void SetVisible(bool inVisible) { fVisible = inVisible; }
    bool IsVisible() const { return fVisible; }

private:
    bool fVisible = false;
};

extern VTip* gTip;

} // namespace oldpack
