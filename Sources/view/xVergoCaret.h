// The bar at the insertion point of a document view. It inverts its pixels: what drew it once, wipes it out again.
#pragma once

#include "views/VFrame.h"

class xVergoCaret {
public:
    explicit xVergoCaret(oldpack::VFrame& inView) : fView(inView) {}

    // In the view's content, at once and until the next blink. An empty place hides it.
    void Show(const oldpack::VRect& inPlace, bool inSlanted);
    void Hide() { MoveTo({}, false); }

    bool IsOn() const { return !fPlace.IsEmpty(); }
    bool Blink();                                      // whether it is time that it comes or goes
    void DrawIfOn(oldpack::VPainter& ioPainter) const; // with what the view draws anew

private:
    void MoveTo(const oldpack::VRect& inPlace, bool inSlanted);

    oldpack::VFrame& fView;
    oldpack::VRect fPlace; // where it is drawn; empty while it isn't
    bool fIsSlanted = false;
    int64_t fNextBlink = 0; // in ticks
};
