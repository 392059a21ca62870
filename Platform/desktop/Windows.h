// Windows on the desktop. A window is an image port that its client draws; the desktop shows it, keeps the windows'
// order, and tells the client what happens to it:
//
//     std::unique_ptr<Window> window = Desktop::Current().NewWindow({.title = u"Letter", .bounds = bounds}, client);
//     window->SetVisible(true);
//
// A client draws when it is told to (Event::kUpdate), or at any time; then it has the change shown by Present.
#pragma once

#include "Platform/Geometry.h"
#include "Platform/drawing/Port.h"
#include "Platform/drawing/Region.h"

#include <cstdint>
#include <memory>
#include <string>
#include <utility>

namespace platform {

class Desktop;
struct Event;

using WindowRef = int32_t; // an id that dies with its window; 0 is none

enum class WindowKind : uint8_t {
    kDocument,
    kDialog,   // while it is shown, the windows below it take no input
    kFloating, // bars: above the others, never active
    kPopUp,    // menus and lists: without a frame, above everything, never active; presses elsewhere are told, too
    kTip,
};

// Whoever a window belongs to. It may delete the window from within the call.
class WindowClient {
public:
    virtual ~WindowClient() = default;
    virtual void HandleEvent(const Event& inEvent) = 0;
};

struct WindowSetup {
    WindowKind kind = WindowKind::kDocument;
    std::u16string title{};
    Rect bounds{}; // of the content, on the desktop
    bool closes = true, grows = true;
    int32_t minimumWidth = 1, minimumHeight = 1;
    WindowRef over = 0; // the window that it stays in front of
};

class Window {
public:
    virtual ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    WindowRef GetRef() const { return fRef; }
    WindowKind GetKind() const { return fSetup.kind; }
    WindowClient& GetClient() const { return fClient; }
    bool CanBeActive() const { return fSetup.kind <= WindowKind::kDialog; }
    bool CanGrow() const { return fSetup.grows; }
    const std::u16string& GetTitle() const { return fSetup.title; }
    void SetTitle(std::u16string inTitle);
    void SetRemark(std::u16string inRemark); // stands behind its title, whatever that is
    std::u16string GetShownTitle() const { return fSetup.title + fRemark; }

    const Rect& GetBounds() const { return fSetup.bounds; }
    void SetBounds(const Rect& inBounds);

    // Showing a window brings it to the front and makes it active, if it can be.
    bool IsVisible() const { return fVisible; }
    void SetVisible(bool inVisible);
    void BringToFront();
    bool IsActive() const;

    // Its pixels: one unit is one point, from the content's top left corner. Another size brings another port.
    Port& GetPort() { return *fPort; }
    int32_t GetScale() const { return fScale; } // pixels in a point

    // What has to be drawn anew. The client is told in time, takes it, draws it and presents it.
    void Invalidate(const Region& inRegion);
    void Validate(const Region& inRegion) { fUpdate.Subtract(inRegion); }
    const Region& GetUpdate() const { return fUpdate; }
    Region TakeUpdate() { return std::exchange(fUpdate, {}); }
    virtual void Present(const Region& inRegion) {} // shows what was drawn there, once its program waits for events
    virtual void PresentNow() {}                    // all of that, for those who don't wait yet

protected:
    Window(Desktop& inDesktop, const WindowSetup& inSetup, WindowClient& inClient, int32_t inScale = 1);

    // What a back end does about it. The state is already the new one.
    virtual void TitleChanged() {}
    virtual void BoundsChanged() {}
    virtual void VisibilityChanged() {}
    virtual void OrderChanged() {}

    void FollowBounds(const Rect& inBounds); // the user has moved or resized it
    void SetScale(int32_t inScale);

private:
    friend class Desktop;

    void MakePort();

    Desktop& fDesktop;
    WindowSetup fSetup;
    std::u16string fRemark;
    WindowClient& fClient;
    WindowRef fRef = 0;
    int32_t fScale;
    std::unique_ptr<Port> fPort;
    Region fUpdate;
    bool fVisible = false;
};

} // namespace platform
