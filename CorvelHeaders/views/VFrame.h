// The base of everything that is drawn on screen: a rectangle placed inside a parent, in a window.
#pragma once

#include "core/VObject.h"
#include "graphics/VRegion.h"

namespace platform {
class Port;
}

namespace oldpack {

class VFrame : public VObject {
public:
    explicit VFrame(const VRect& inBounds = {}) : fBounds(inBounds) {}

    const VRect& GetBounds() const { return fBounds; } // in the parent's coordinates
    VPoint GetOrigin() const { return fOrigin; }       // of its top left corner, in the window
    VRect GetWindowBounds() const { return {fOrigin.x, fOrigin.y, fBounds.width, fBounds.height}; }
    virtual VRegion GetVisibleRegion() const { return GetWindowBounds(); } // what no parent cuts off, in the window
    virtual platform::Port* GetWindowPort() const { return nullptr; }      // null without a window

    virtual void SetVisible(bool inVisible) { fVisible = inVisible; }
    virtual bool IsShown() const { return fVisible && !fHidden; }
    virtual bool ScrollsChildren() const { return false; }
    virtual VPoint GetScrollOffset() const { return {}; } // by which its children are moved up and to the left

    virtual void Idle(bool inFlag) {}
    virtual void IdleTree(bool inFlag) { Idle(inFlag); } // the frame and what it holds

protected:
    VRect fBounds;
    VPoint fOrigin;
    bool fVisible = true;
    bool fHidden = false; // by an ancestor
};

} // namespace oldpack
