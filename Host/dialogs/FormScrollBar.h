// The scroll bar beside something that is higher than its room. Its owner keeps what it scrolls to and says so each
// time; presses answer where to scroll now. While one is held, it goes on as the owner calls Drag again and again.
#pragma once

#include "Platform/drawing/Theme.h"

namespace host {

class FormScrollBar {
public:
    struct Range {
        int32_t value, all, visible; // in one unit, say rows or points
        int32_t line = 1;
        bool enabled = true;

        int32_t Most() const { return all > visible ? all - visible : 0; }
    };

    static int32_t Width();
    void Place(const platform::Rect& beside); // at its right edge, inside
    const platform::Rect& GetBounds() const { return fBounds; }
    void Draw(platform::Port& port, const Range& range) const;

    int32_t Press(platform::Point where, const Range& range);
    int32_t Drag(platform::Point where, const Range& range);
    void Release() { fPressed = platform::ScrollPart::kNone; }
    bool IsPressed() const { return fPressed != platform::ScrollPart::kNone; }

private:
    platform::ThemeScrollBar State(const Range& range) const;
    int32_t Step(const Range& range) const;

    platform::Rect fBounds;
    platform::ScrollPart fPressed = platform::ScrollPart::kNone;
    int32_t fGrip = 0;     // from the thumb's start to where it was taken
    int64_t fNextStep = 0; // in ticks
};

} // namespace host
