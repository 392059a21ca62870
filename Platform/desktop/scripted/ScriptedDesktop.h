// A desktop whose user is a program: it posts what the user does, and answers the dialogs. Its windows are images in
// memory. It is the one that a process begins with.
#pragma once

#include "Platform/desktop/Events.h"

#include <deque>

namespace platform {

class ScriptedDesktop : public Desktop {
public:
    // An event's time may lie ahead; the clock jumps there when someone waits for it. 0 is as soon as possible. Its
    // window is found when it happens: keys go to the active one, the mouse's to where it is or was pressed.
    void Post(Event inEvent);
    void SetScale(int32_t inScale) { fScale = inScale; } // of windows that are still to come
    void SetScreens(std::vector<Rect> inScreens) { fScreens = std::move(inScreens); }
    void AnswerColors(std::function<std::optional<uint32_t>(uint32_t)> inAnswer) { fPickColor = std::move(inAnswer); }
    void AnswerFiles(std::function<std::optional<FileAnswer>(const FileQuestion&)> inAnswer) {
        fChooseFile = std::move(inAnswer);
    }
    Cursor GetCursor() const { return fCursor; }

    std::vector<Rect> Screens() const override { return fScreens; }
    void Beep() override {}
    void SetCursor(Cursor inCursor) override { fCursor = inCursor; }
    std::unique_ptr<Window> NewWindow(const WindowSetup& inSetup, WindowClient& inClient) override;
    bool NextEvent(Event& outEvent, int64_t inTicks) override;
    void TrackMouse(int64_t inTicks) override;
    void FlushEvents() override;
    bool TakeEscape() override { return TakeEscapeFrom(fEvents); }
    void BeginTextInput(bool) override {}
    void EndTextInput() override {}
    std::optional<uint32_t> PickColor(uint32_t inStart) override;
    std::optional<FileAnswer> ChooseFile(const FileQuestion& inQuestion) override;

private:
    bool PressActivates(const Event& inEvent);

    std::deque<Event> fEvents; // by time
    std::vector<Rect> fScreens{{0, 0, 1280, 800}};
    std::function<std::optional<uint32_t>(uint32_t)> fPickColor;
    std::function<std::optional<FileAnswer>(const FileQuestion&)> fChooseFile;
    int32_t fScale = 1;
    Cursor fCursor = Cursor::kArrow;
};

} // namespace platform
