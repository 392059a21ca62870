// The desktop: what the machine's user sees and does. Screens, mouse and keys as they are now, and the events that tell
// of them in order. ScriptedDesktop has a program for its user.
//
// Code that follows a press until it ends waits in TrackMouse on every round: only waiting lets anything happen.
#pragma once

#include "Platform/Geometry.h"
#include "Platform/files/Files.h"

#include <bitset>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace platform {

enum Modifier : uint16_t {
    kCommandModifier = 0x0100,
    kShiftModifier = 0x0200,
    kCapsLockModifier = 0x0400,
    kOptionModifier = 0x0800,
    kControlModifier = 0x1000,
};

// The numbers of keys by their place on the keyboard, whatever they type.
enum Key : uint8_t {
    kCommandKey = 55,
    kShiftKey = 56,
    kCapsLockKey = 57,
    kOptionKey = 58,
    kControlKey = 59,
    kClearKey = 71,
};

struct Event {
    enum Kind : uint8_t { kMouseMoved, kMouseDown, kMouseUp, kWheel, kKeyDown, kKeyUp };

    Kind kind = kMouseMoved;
    Point where{}; // of the mouse, on the desktop
    uint16_t modifiers = 0;
    bool secondary = false; // the other mouse button
    int32_t steps = 0;      // of the wheel; above 0 is up
    uint8_t key = 0;
    std::u16string text{}; // what a key or an input method typed
    int64_t when = 0;      // in ticks
};

struct InputState {
    Point mouse;
    bool primaryDown = false, secondaryDown = false;
    std::bitset<128> keys;
};

enum class Cursor { kArrow, kText, kCross, kPlus, kWatch };

// What a dialog for opening or saving a file offers.
struct FileQuestion {
    struct Type {
        std::u16string name;
        std::function<bool(const FileRef&)> shows; // when opening
    };

    bool saving = false;
    std::u16string message;
    std::u16string name; // proposed, when saving
    std::vector<Type> types;
    size_t type = 0; // to begin with
};

struct FileAnswer {
    FileRef file;
    size_t type = 0;
};

class Desktop {
public:
    static Desktop& Current();
    static void SetCurrent(std::unique_ptr<Desktop> inDesktop);

    virtual ~Desktop() = default;

    virtual std::vector<Rect> Screens() const = 0; // the main one first
    virtual void Beep() = 0;
    virtual void SetCursor(Cursor inCursor) = 0;

    const InputState& Input() const { return fInput; }

    // Takes the next event; false when none comes within that many ticks.
    virtual bool NextEvent(Event& outEvent, int64_t inTicks) = 0;
    // Waits as long for the mouse to move or a button to be released. The release stays for NextEvent.
    virtual void TrackMouse(int64_t inTicks) = 0;
    // Forgets presses and keys that nobody has taken yet.
    virtual void FlushEvents() = 0;

    // Input methods compose text between these two, in place or in a window of their own. The end commits the rest.
    virtual void BeginTextInput(bool inOwnWindow) = 0;
    virtual void EndTextInput() = 0;

    // Packed colours: red in the lowest byte. Nothing when the user cancels.
    virtual std::optional<uint32_t> PickColor(uint32_t inStart) = 0;
    // The user has agreed to replace a file that is there.
    virtual std::optional<FileAnswer> ChooseFile(const FileQuestion& inQuestion) = 0;

protected:
    void Follow(const Event& inEvent); // brings the state up to an event

    InputState fInput;
};

class ScriptedDesktop : public Desktop {
public:
    // An event's time may lie ahead; the clock jumps there when someone waits for it. 0 is as soon as possible.
    void Post(Event inEvent);
    void SetScreens(std::vector<Rect> inScreens) { fScreens = std::move(inScreens); }
    void AnswerColors(std::function<std::optional<uint32_t>(uint32_t)> inAnswer) { fPickColor = std::move(inAnswer); }
    void AnswerFiles(std::function<std::optional<FileAnswer>(const FileQuestion&)> inAnswer) {
        fChooseFile = std::move(inAnswer);
    }
    int32_t CountBeeps() const { return fBeeps; }
    Cursor GetCursor() const { return fCursor; }

    std::vector<Rect> Screens() const override { return fScreens; }
    void Beep() override { fBeeps++; }
    void SetCursor(Cursor inCursor) override { fCursor = inCursor; }
    bool NextEvent(Event& outEvent, int64_t inTicks) override;
    void TrackMouse(int64_t inTicks) override;
    void FlushEvents() override;
    void BeginTextInput(bool) override {}
    void EndTextInput() override {}
    std::optional<uint32_t> PickColor(uint32_t inStart) override;
    std::optional<FileAnswer> ChooseFile(const FileQuestion& inQuestion) override;

private:
    std::deque<Event> fEvents; // by time
    std::vector<Rect> fScreens{{0, 0, 1280, 800}};
    std::function<std::optional<uint32_t>(uint32_t)> fPickColor;
    std::function<std::optional<FileAnswer>(const FileQuestion&)> fChooseFile;
    int32_t fBeeps = 0;
    Cursor fCursor = Cursor::kArrow;
};

} // namespace platform
