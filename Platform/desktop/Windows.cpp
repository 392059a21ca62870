/*
 * Keeps a window's port in step with its size and scale, and tells the desktop and the back end
 * about changes. Setters return early when nothing changes, and store the new state before they
 * call a hook, so a hook can read it. A new size or scale replaces the port, so a reference from
 * GetPort doesn't outlast it.
 */
#include "Platform/desktop/Windows.h"

#include "Platform/desktop/Events.h"
#include "Platform/drawing/Theme.h"

namespace platform {

Window::Window(Desktop& inDesktop, const WindowSetup& inSetup, WindowClient& inClient, int32_t inScale)
    : fDesktop(inDesktop), fSetup(inSetup), fClient(inClient), fScale(inScale) {
    MakePort();
    fDesktop.Add(*this);
}

Window::~Window() { fDesktop.Remove(*this); }

bool Window::IsActive() const { return fDesktop.GetActiveWindow() == this; }

// Without the memory for its pixels a window stays as it is, but small.
void Window::MakePort() {
    // Empty bounds still get a port of one by one, since other methods use fPort without a check.
    const int32_t width = std::max(fSetup.bounds.Width(), 1), height = std::max(fSetup.bounds.Height(), 1);
    fPort = NewImagePort(width, height, GetThemeColor(ThemeColor::kBackground), fScale);
    if (!fPort) fPort = NewImagePort(1, 1);
    // A new port has none of the old drawing, so the whole of it needs an update.
    fUpdate = Region(fPort->Bounds());
}

void Window::SetTitle(std::u16string inTitle) {
    if (fSetup.title == inTitle) return;
    fSetup.title = std::move(inTitle);
    TitleChanged();
}

void Window::SetRemark(std::u16string inRemark) {
    if (fRemark == inRemark) return;
    fRemark = std::move(inRemark);
    TitleChanged();
}

// Doesn't call BoundsChanged, as the change came from outside. A mere move keeps the port and its
// pixels.
void Window::FollowBounds(const Rect& inBounds) {
    const bool isResized = inBounds.Width() != fSetup.bounds.Width() || inBounds.Height() != fSetup.bounds.Height();
    fSetup.bounds = inBounds;
    if (isResized) MakePort();
}

void Window::SetBounds(const Rect& inBounds) {
    if (fSetup.bounds == inBounds) return;
    FollowBounds(inBounds);
    BoundsChanged();
}

void Window::SetScale(int32_t inScale) {
    if (fScale == inScale) return;
    fScale = inScale;
    MakePort();
}

void Window::SetVisible(bool inVisible) {
    if (fVisible == inVisible) return;
    fVisible = inVisible;
    // fVisible is already false here, so the desktop sees this window as hidden when it picks the
    // next.
    if (!inVisible && IsActive()) fDesktop.ActivateFrontmost();
    VisibilityChanged();
    if (inVisible) BringToFront();
}

void Window::BringToFront() {
    fDesktop.MoveToFront(*this);
    OrderChanged();
    if (fVisible && CanBeActive()) fDesktop.Activate(fRef);
}

void Window::Invalidate(const Region& inRegion) {
    fUpdate.Unite(inRegion);
    fUpdate.Intersect(Region(fPort->Bounds()));
}

} // namespace platform
