// The help tip, one object for the process: gTip. A frame shows its text when the mouse has rested on it.
#pragma once

#include "core/VObject.h"

#include <memory>

namespace oldpack {

class VFrame;
class VString;
class VWindow;

class VTip : public VObject {
public:
    VTip();
    ~VTip() override;

    void Show(const VFrame& inFrame, const VString& inText); // below the frame
    void Hide();
    bool IsVisible() const { return fWindow != nullptr; }
    bool WasJustVisible() const; // then the next one needn't wait

private:
    std::unique_ptr<VWindow> fWindow; // while it shows
    int64_t fHiddenAt = -1000;        // in ticks
};

extern VTip* gTip;

} // namespace oldpack
