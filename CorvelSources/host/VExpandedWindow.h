// A window of its own for an area that is small on its form. What happens there reaches the area as the host's events
// would.
#pragma once

#include "host/VPlugIn.h"

namespace oldpack {

class VExpandedWindow : public VWindow {
public:
    explicit VExpandedWindow(VPlugIn& ioArea);
    ~VExpandedWindow() override; // the area goes back to its form

protected:
    void HandleEvent(const platform::Event& inEvent) override;
    void CloseRequested() override { fArea.SetExpanded(false); } // which ends the window

private:
    void Send(const platform::Event& inEvent, QoAreaEvent inWhat);

    VPlugIn& fArea;
    VView* fForm;
    VRect fFormBounds;
};

} // namespace oldpack
