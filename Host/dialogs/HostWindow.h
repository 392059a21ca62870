// A window of the host's own. Whatever its user does comes to the one operation that is about it, with points as they
// lie in the window.
#pragma once

#include "Platform/desktop/Events.h"

#include <memory>

namespace host {

bool HasPerson(); // at the desktop; else a program gives the input
platform::Rect CenteredOnScreen(int32_t width, int32_t height);

class HostWindow : protected platform::WindowClient {
protected:
    void HandleEvent(const platform::Event& event) final;

    virtual void Draw(platform::Port& port) = 0; // on the theme's background
    virtual void HandleMouse(const platform::Event& event, platform::Point where) = 0;
    virtual void HandleKey(const platform::Event& event) = 0;
    virtual void HandleDrag(const platform::Event& event, platform::Point where) {}
    virtual void HandleActivation(bool active) = 0;
    virtual void HandleSize() = 0;
    virtual void HandleCloseBox() = 0;

    void DrawUpdate(); // what waits to be drawn
    void Redraw();

    std::unique_ptr<platform::Window> fWindow;
};

} // namespace host
