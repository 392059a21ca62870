/*
 * Answers questions about the machine: screens, keys, mouse buttons, time and random numbers. Most
 * answers are read afresh from the platform's desktop, settings or theme and converted to the
 * program's own types. The screen methods build on GetDesktopBounds and GetGreatestDevice, and the
 * button methods on Buttons, which also gives a tracking loop its pause.
 */
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/Events.h"
#include "Platform/desktop/Settings.h"
#include "Platform/drawing/Theme.h"
#include "system/VSystem.h"

#include <cstdlib>
#include <random>

namespace oldpack {

using platform::Desktop;

static VRect ToVRect(const platform::Rect& inRect) {
    return {inRect.left, inRect.top, inRect.Width(), inRect.Height()};
}

int32_t VSystem::GetMenuBarHeight(bool inFixed) const {
    return inFixed ? 18 : platform::CurrentSettings().menuBarHeight;
}

// The first screen in the list counts as the main one.
VRect VSystem::GetMainScreenRect() const { return ToVRect(Desktop::Current().Screens().front()); }

VRect VSystem::GetGreatestDevice(const VRect& inRect) const {
    return ToVRect(Desktop::Current().ScreenOf({inRect.left, inRect.top, inRect.GetRight(), inRect.GetBottom()}));
}

VRect VSystem::GetWindowScreenRect(const VRect& inWindow, const VMargins& inMargins) const {
    const VRect screen = GetGreatestDevice(inWindow);
    // Margins on both sides come off the size: a screen 1000 wide with margins of 10 left and 20
    // right gives a width of 970, starting 10 further in.
    return {screen.left + inMargins.left, screen.top + inMargins.top, screen.width - inMargins.left - inMargins.right,
            screen.height - inMargins.top - inMargins.bottom};
}

VRect VSystem::GetDeviceAtPoint(const VPoint& inPoint) const {
    VRect screen;
    // A point outside all screens falls back to the main one.
    return GetDesktopBounds(screen, &inPoint) ? screen : GetMainScreenRect();
}

bool VSystem::GetDesktopBounds(VRect& outBounds, const VPoint* inPoint) const {
    platform::Rect bounds;
    for (const platform::Rect& screen : Desktop::Current().Screens()) {
        // Without a point the result grows to enclose all screens; with one, the first screen that
        // contains it ends the search.
        if (!inPoint) {
            bounds = Union(bounds, screen);
        } else if (screen.Contains({inPoint->x, inPoint->y})) {
            bounds = screen;
            break;
        }
    }
    outBounds = ToVRect(bounds);
    // False means that no screen was found; outBounds is overwritten even then.
    return !bounds.IsEmpty();
}

int32_t VSystem::GetScreenWidth(const VPoint* inPoint) const {
    VRect bounds;
    // The answer is ignored: for a point on no screen the width is that of the rectangle the
    // search started with.
    GetDesktopBounds(bounds, inPoint);
    return bounds.width;
}

int32_t VSystem::GetScreenHeight(const VPoint* inPoint) const {
    VRect bounds;
    GetDesktopBounds(bounds, inPoint);
    return bounds.height;
}

static bool IsKeyDown(platform::Key inKey) { return Desktop::Current().Input().keys[inKey]; }

bool VSystem::IsCommandKeyDown() const { return IsKeyDown(platform::kCommandKey); }
bool VSystem::IsShiftKeyDown() const { return IsKeyDown(platform::kShiftKey); }
bool VSystem::IsCapsLockDown() const { return IsKeyDown(platform::kCapsLockKey); }
bool VSystem::IsOptionKeyDown() const { return IsKeyDown(platform::kOptionKey); }
bool VSystem::IsClearKeyDown() const { return IsKeyDown(platform::kClearKey); }

bool VSystem::IsAnyKeyDown(bool inIgnoreModifiers) const {
    // A copy, so that taking the modifiers out doesn't change the desktop's own state.
    auto keys = Desktop::Current().Input().keys;
    if (inIgnoreModifiers)
        for (int key : {56, 57, 58, 59, 60, 61, 62, 63, 65}) keys.reset(key);
    return keys.any();
}

VPoint VSystem::GetGlobalMouse() const {
    const platform::Point mouse = Desktop::Current().Input().mouse;
    return {mouse.x, mouse.y};
}

// The buttons, after giving the mouse its time when a loop asks for it.
static const platform::InputState& Buttons(bool inWait) {
    constexpr int64_t kTrackingTicks = 2;
    Desktop& desktop = Desktop::Current();
    const platform::InputState& input = desktop.Input();
    // The pause is made only while a button is held, so a loop that is about to end isn't delayed.
    if (inWait && (input.primaryDown || input.secondaryDown)) desktop.TrackMouse(kTrackingTicks);
    // This refers to the desktop's state and is no copy: whoever needs the state from before the
    // pause must save it first, as StillDown does.
    return input;
}

// A release is told in the next round, so that the loop sees where it happened.
bool VSystem::StillDown(bool inWait) const {
    // Read before the pause, unlike in the two methods below, which answer with the state after
    // it.
    const bool down = Buttons(false).primaryDown;
    Buttons(inWait);
    return down;
}

bool VSystem::EventButtonStillDown(bool inWait) const {
    const platform::InputState& input = Buttons(inWait);
    // In a waiting loop, the primary button with Control held belongs to the secondary one, so
    // this answers false where EventSecondaryButtonStillDown answers true. Without waiting Control
    // plays no part.
    return input.primaryDown && !(inWait && IsKeyDown(platform::kControlKey));
}

bool VSystem::EventSecondaryButtonStillDown(bool inWait) const {
    const platform::InputState& input = Buttons(inWait);
    return input.secondaryDown || (inWait && input.primaryDown && IsKeyDown(platform::kControlKey));
}

int64_t VSystem::GetTicks() const { return platform::Ticks(); }
int32_t VSystem::GetDoubleClickTime() const { return platform::CurrentSettings().doubleClickTicks; }
int32_t VSystem::GetCaretBlinkTime() const { return platform::CurrentSettings().caretBlinkTicks; }
void VSystem::Beep() const { Desktop::Current().Beep(); }
int32_t VSystem::GetSystemFontSize() const { return platform::CurrentTheme().fontSize; }

int32_t VSystem::Random(int32_t inMinimum, int32_t inMaximum) const {
    // Seeded once, at the first call, and then shared by all calls.
    static std::minstd_rand numbers(std::random_device{}());
    // Taken in 64 bits, since the distance between two 32-bit numbers may not fit in 32.
    const int64_t range = std::abs(int64_t(inMaximum) - inMinimum);
    // The maximum itself is not reached: 1 and 7 give 1 to 6. Equal bounds give the minimum and
    // avoid a division by zero.
    return int32_t(inMinimum + (range ? int64_t(numbers()) % range : 0));
}

void VSystem::GetLocalDateTime(VDateTimeRecord& outNow) const {
    const platform::DateTime now = platform::LocalDateTime();
    outNow = {uint16_t(now.year), uint16_t(now.month),  uint16_t(now.day),    uint16_t(now.weekday),
              uint16_t(now.hour), uint16_t(now.minute), uint16_t(now.second), 0};
}

void VSystem::GetDateTimeSeconds(uint32_t& outHigh, uint32_t& outLow) const {
    const int64_t seconds = platform::SecondsSince1904();
    // The high half stays 0 until the count passes 4294967295 seconds.
    outHigh = uint32_t(uint64_t(seconds) >> 32);
    outLow = uint32_t(seconds);
}

} // namespace oldpack
