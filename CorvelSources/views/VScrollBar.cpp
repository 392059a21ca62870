/*
 * Draws a scroll bar and turns presses on it into requests to its scroller. The mouse code does
 * not write fValue: ScrollTo asks fScroller to move, and here the value changes only in SetRange.
 * Dragging and repeating run in loops inside MouseDown until the button is up. Scrolling may
 * destroy the bar meanwhile, so the loops hold a VFrameRef and ask it before going on.
 */
#include "views/VScrollBar.h"

#include "controls/VClic.h"
#include "controls/VFocusMgr.h"
#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "views/VWindow.h"

#include <algorithm>

namespace oldpack {

using platform::ScrollPart;

VScrollBar::VScrollBar(VScrollingView& inScroller, bool inHorizontal, bool inSmall)
    : VFrame(&inScroller, VRect()), fScroller(inScroller), fHorizontal(inHorizontal), fSmall(inSmall) {}

int32_t VScrollBar::GetThickness() const {
    return GetLookHandler().GetMetric(fSmall ? kSmallScrollBarWidth : kScrollBarWidth);
}

void VScrollBar::SetRange(int32_t inValue, int32_t inMaximum, int32_t inVisible, VRedraw inRedraw) {
    // A negative maximum counts as 0, and a value of 120 with a maximum of 100 is kept as 100. The
    // comparison below uses these corrected numbers, so a repeated report does not redraw.
    const int32_t maximum = std::max(inMaximum, 0), value = std::clamp(inValue, 0, maximum);
    if (fValue == value && fMaximum == maximum && fShows == inVisible) return;
    fValue = value;
    fMaximum = maximum;
    fShows = inVisible;
    Redraw(inRedraw);
}

void VScrollBar::SetActive(bool inActive) {
    if (fActive == inActive) return;
    fActive = inActive;
    Redraw(kRedrawLater);
}

// ---- Drawing ----

platform::ThemeScrollBar VScrollBar::GetState() const {
    const VLookHandler& look = GetLookHandler();
    // An inactive bar pretends there is nothing to scroll, while fMaximum is kept for when it is
    // active again.
    return {.maximum = fActive ? fMaximum : 0,
            .value = fValue,
            .visible = look.GetMetric(kProportionalThumbs) ? fShows : 0,
            .smallestThumb = look.GetMetric(kSmallestThumb),
            .enabled = IsWindowActive(),
            .pressed = fPressed};
}

void VScrollBar::Draw(VPainter& ioPainter) {
    const platform::ThemeScrollBar bar = GetState();
    const int32_t state = bar.enabled ? kNormalState : kInactiveState;
    if (!GetLookHandler().GetMetric(kWholeScrollBars)) return DrawParts(ioPainter, state);
    const VScrollBarInfo info{bar.maximum, bar.value, bar.visible, int32_t(bar.pressed)};
    const bool isPressed = bar.enabled && bar.pressed != ScrollPart::kNone;
    DrawFramedTextBox(ioPainter, kScrollBarElement, isPressed ? kPressedState : state, nullptr, intptr_t(&info));
}

void VScrollBar::DrawParts(VPainter& ioPainter, int32_t inState) const {
    const platform::ThemeScrollBar bar = GetState();
    const platform::ScrollBarPlaces places = PlaceThemeScrollBar(GetBox(), bar);
    const int32_t length = fHorizontal ? GetWidth() : GetHeight(), thickness = fHorizontal ? GetHeight() : GetWidth();
    const auto draw = [&](ScrollPart part, int32_t across, int32_t down, int32_t from, int32_t to) {
        // A thumbEnd of zero means there is no thumb, and then all parts look disabled.
        const int32_t state = !places.thumbEnd                              ? kDisabledState
                              : bar.pressed == part && part != ScrollPart{} ? kPressedState
                                                                            : inState;
        const VRect box = fHorizontal ? VRect(from, 0, to - from, thickness) : VRect(0, from, thickness, to - from);
        DrawFramedTextBoxInRect(ioPainter, fHorizontal ? across : down, state, box);
    };
    // Without a thumb this one piece covers the whole track; with one it ends there, and a second
    // piece follows behind it.
    const int32_t trackEnd = places.thumbEnd ? places.thumb : places.trackEnd;
    draw(ScrollPart::kPageBack, kHorizontalTrackElement, kVerticalTrackElement, places.track, trackEnd);
    if (places.thumbEnd) {
        draw(ScrollPart::kPageForward, kHorizontalTrackElement, kVerticalTrackElement, places.thumbEnd,
             places.trackEnd);
        draw(ScrollPart::kThumb, kHorizontalThumbElement, kVerticalThumbElement, places.thumb, places.thumbEnd);
    }
    draw(ScrollPart::kLineBack, kLeftArrowElement, kUpArrowElement, 0, places.track);
    draw(ScrollPart::kLineForward, kRightArrowElement, kDownArrowElement, places.trackEnd, length);
}

void VScrollBar::ShowPressed(ScrollPart inPart) {
    // Drawn at once, because the mouse loops do not return before the button is released.
    if (std::exchange(fPressed, inPart) != inPart) Redraw(kRedrawNow);
}

// ---- The mouse ----

// Whoever scrolls looks at the text, and goes on there.
bool VScrollBar::MouseDown(VClic& ioClick) {
    const VFrameRef self(*this);
    if (VFocusMgr* manager = GetFocusManager()) manager->ReturnFocus();
    // Returning the focus can run other code, so the bar makes sure it still exists before it
    // reads its fields.
    if (!self.Get()) return true;
    const ScrollPart part = FindThemeScrollPart(GetBox(), GetState(), {ioClick.x, ioClick.y});
    const bool scrolls = fActive && fMaximum > 0;
    if (!scrolls || part == ScrollPart::kNone) return true;
    part == ScrollPart::kThumb ? DragThumb(ioClick) : RepeatSteps(part);
    if (self.Get()) ShowPressed(ScrollPart::kNone);
    return true;
}

// Far from the bar the thumb waits for the mouse to come back.
void VScrollBar::DragThumb(const VPoint& inStart) {
    constexpr int32_t reach = 32;
    // Measured once, together with the starting value, so that the whole drag is reckoned from the
    // same state.
    const platform::ScrollBarPlaces places = PlaceThemeScrollBar(GetBox(), GetState());
    const int32_t thickness = fHorizontal ? GetHeight() : GetWidth(), start = fValue;
    const int32_t free = places.trackEnd - places.track + 2 - (places.thumbEnd - places.thumb);
    const VFrameRef self(*this);
    ShowPressed(ScrollPart::kThumb);
    while (gSystem->StillDown(true) && self.Get()) {
        const VPoint mouse = GetMouseLocal();
        // Without free pixels the thumb cannot travel, and the division below needs a positive
        // number.
        if (free <= 0 || Across(mouse) < -reach || Across(mouse) > thickness + reach) continue;
        // From a value of 20, with a maximum of 200 and 100 free pixels, moving by 15 gives 20 +
        // 15 * 200 / 100 = 50. Reckoning from the start keeps rounding from adding up, and 64 bits
        // hold the product.
        const int64_t place = start + (int64_t(Along(mouse)) - Along(inStart)) * fMaximum / free;
        if (IsNearer(place)) ScrollTo(place);
    }
}

// What scrolls by whole lines would otherwise go to and fro around the place.
bool VScrollBar::IsNearer(int64_t inValue) const {
    const auto distance = int32_t(std::clamp<int64_t>(inValue, 0, fMaximum) - fValue);
    if (!distance) return false;
    // Asks which step the scroller would really make. With lines of 20, a wish for 8 that is
    // answered with 20 misses by 12 and is refused; a wish for 12 misses by 8 and goes ahead.
    const VPoint step = fScroller.GetBarStep(fHorizontal ? VPoint(distance, 0) : VPoint(0, distance));
    return std::abs(distance - Along(step)) < std::abs(distance);
}

// Steps while the mouse stays on the part; paging ends when the thumb has come to it.
void VScrollBar::RepeatSteps(ScrollPart inPart) {
    constexpr int64_t delay = 10, pause = 2; // ticks
    const VFrameRef self(*this);
    int64_t due = 0;
    do {
        const VPoint mouse = GetMouseLocal();
        const bool isOver = FindThemeScrollPart(GetBox(), GetState(), {mouse.x, mouse.y}) == inPart;
        ShowPressed(isOver ? inPart : ScrollPart::kNone);
        const int64_t now = gSystem->GetTicks();
        // In a do loop continue still checks the condition, so releasing the button ends the loop
        // off the part as well.
        if (!isOver || now < due) continue;
        // Zero marks the first step, which is followed by the longer wait: steps at ticks 100,
        // 110, 112 and 114.
        due = now + (due ? pause : delay);
        Step(inPart);
    } while (gSystem->StillDown(true) && self.Get());
}

void VScrollBar::Step(ScrollPart inPart) {
    const bool isBack = inPart == ScrollPart::kLineBack || inPart == ScrollPart::kPageBack;
    const bool isLine = inPart == ScrollPart::kLineBack || inPart == ScrollPart::kLineForward;
    const int32_t step = Along(isLine ? fScroller.GetBarLineStep(isBack) : fScroller.GetBarPageStep(isBack));
    // The scroller gives steps without direction, so the sign is added here. The sum may pass
    // either end, since ScrollTo clamps it.
    ScrollTo(int64_t(fValue) + (isBack ? -step : step));
}

void VScrollBar::ScrollTo(int64_t inValue) {
    // From 90 of 100, a page of 40 asks for just 10.
    const auto distance = int32_t(std::clamp<int64_t>(inValue, 0, fMaximum) - fValue);
    if (!distance) return;
    const VFrameRef self(*this);
    fHorizontal ? fScroller.RequestScroll(distance, 0) : fScroller.RequestScroll(0, distance);
    // The request may have destroyed the bar, so its window is looked up only while self still
    // answers.
    if (VWindow* window = self.Get() ? GetParentWindow() : nullptr)
        window->DrawWaiting(); // what else shows the position
}

} // namespace oldpack
