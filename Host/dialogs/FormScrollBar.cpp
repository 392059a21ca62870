/*
 * Turns presses and drags on a scroll bar into the value to scroll to. Press finds the part under
 * the mouse and remembers it until Release; in between, Drag either repeats that part's step or
 * follows the thumb. The value itself isn't kept here, so the owner must store each answer and
 * pass it in with the next range.
 */
#include "Host/dialogs/FormScrollBar.h"

#include "Platform/desktop/Clock.h"

#include <algorithm>

namespace host {

using platform::Rect;
using platform::ScrollPart;

int32_t FormScrollBar::Width() { return GetThemeMetric(platform::ThemeMetric::kScrollBarWidth); }

void FormScrollBar::Place(const Rect& beside) {
    fBounds = {beside.right - Width(), beside.top, beside.right, beside.bottom};
}

platform::ThemeScrollBar FormScrollBar::State(const Range& range) const {
    return {.maximum = range.Most(),
            .value = range.value,
            .visible = range.visible,
            .enabled = range.enabled,
            .pressed = fPressed};
}

void FormScrollBar::Draw(platform::Port& port, const Range& range) const {
    DrawThemeScrollBar(port, fBounds, State(range));
}

int32_t FormScrollBar::Step(const Range& range) const {
    const bool isBack = fPressed == ScrollPart::kLineBack || fPressed == ScrollPart::kPageBack;
    const bool isLine = fPressed == ScrollPart::kLineBack || fPressed == ScrollPart::kLineForward;
    // A page keeps one line of the old view in sight: 200 visible with lines of 18 moves by 182.
    // It never moves by less than a line, even when hardly more than one is visible.
    const int32_t step = isLine ? range.line : std::max(range.visible - range.line, range.line);
    return std::clamp(range.value + (isBack ? -step : step), 0, range.Most());
}

int32_t FormScrollBar::Press(platform::Point where, const Range& range) {
    constexpr int64_t pause = 20; // ticks, before the step is repeated
    fPressed = FindThemeScrollPart(fBounds, State(range), where);
    fNextStep = platform::Ticks() + pause;
    if (fPressed == ScrollPart::kNone) return range.value;
    if (fPressed != ScrollPart::kThumb) return Step(range);
    // Where in the thumb it was taken; without it the thumb would jump to put its start under the
    // mouse.
    fGrip = where.y - fBounds.top - PlaceThemeScrollBar(fBounds, State(range)).thumb;
    return range.value;
}

int32_t FormScrollBar::Drag(platform::Point where, const Range& range) {
    if (fPressed != ScrollPart::kThumb) {
        // Steps rest while the mouse is off the pressed part, so paging also ends once the thumb
        // arrives under it. fNextStep isn't moved on: after the first pause each call makes a
        // step.
        const bool isOver = FindThemeScrollPart(fBounds, State(range), where) == fPressed;
        return IsPressed() && isOver && platform::Ticks() >= fNextStep ? Step(range) : range.value;
    }
    const platform::ScrollBarPlaces places = PlaceThemeScrollBar(fBounds, State(range));
    const int32_t room = places.trackEnd - places.track - (places.thumbEnd - places.thumb);
    const int32_t thumb = where.y - fBounds.top - fGrip - places.track;
    // With a track of 100 and a thumb of 20 the room is 80; a thumb 40 along it, with Most at 50,
    // gives 25. The product is taken in 64 bits because it can exceed 32. Without room the value
    // stays.
    return room > 0 ? int32_t(std::clamp<int64_t>(int64_t(thumb) * range.Most() / room, 0, range.Most())) : range.value;
}

} // namespace host
