// A window of its own for an area, with nothing beside it. What happens there reaches the area as the host's events
// would.
#pragma once

#include "host/VPlugIn.h"

#include <vector>

namespace oldpack {

class VExpandedWindow : public VWindow {
public:
    explicit VExpandedWindow(VPlugIn& ioArea);
    ~VExpandedWindow() override; // the area goes back to its form
    void ShowAlone();            // until it ends, but for floating bars and what is opened later

protected:
    void HandleEvent(const platform::Event& inEvent) override;
    void CloseRequested() override { fArea.ReturnFromExpandedWindow(); } // which ends the window

private:
    void Send(const platform::Event& inEvent, QoAreaEvent inWhat);

    VPlugIn& fArea;
    VView* fForm;
    VRect fFormBounds;
    std::vector<platform::WindowRef> fHidden; // from back to front
};

} // namespace oldpack
