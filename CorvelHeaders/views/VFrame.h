// The base of everything that is drawn on screen: a rectangle placed inside a parent, in a window.
#pragma once

#include "graphics/VRect.h"

namespace oldpack {

class VFrame : public VObject {
public:
    explicit VFrame(const VRect& inBounds = {}) : fBounds(inBounds) {}

    const VRect& GetBounds() const { return fBounds; } // in the parent's coordinates
    VPoint GetOrigin() const { return fOrigin; }       // of its top left corner, in the window

    virtual void SetVisible(bool inVisible) { fVisible = inVisible; }
    virtual bool IsShown() const { return fVisible && !fHidden; }
    virtual bool ScrollsChildren() const { return false; }

    virtual void Idle(bool inFlag) {}
    virtual void IdleTree(bool inFlag) { Idle(inFlag); } // the frame and what it holds

protected:
    VRect fBounds;
    VPoint fOrigin;
    bool fVisible = true;
    bool fHidden = false; // by an ancestor
};

} // namespace oldpack
