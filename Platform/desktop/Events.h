// The desktop: what the machine's user sees and does. Screens, windows, mouse and keys as they are now, and the events
// that tell of them in order. scripted/ScriptedDesktop.h has a program for its user.
//
//     Event event;
//     while (!done)
//         if (desktop.NextEvent(event, ticks)) desktop.Dispatch(event);
//
// Whoever waits for something runs such a loop. Code that follows a press until it ends waits in TrackMouse on every
// round instead: only waiting lets anything happen.
#pragma once

#include "Platform/Geometry.h"
#include "Platform/desktop/Clipboard.h"
#include "Platform/desktop/Windows.h"
#include "Platform/drawing/Theme.h"
#include "Platform/files/Files.h"

#include <bitset>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <span>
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

// The numbers of keys by their place on the keyboard, whatever they type: those of Apple keyboards.
enum Key : uint8_t {
    kReturnKey = 36,
    kTabKey = 48,
    kSpaceKey = 49,
    kBackspaceKey = 51,
    kEscapeKey = 53,
    kCommandKey = 55,
    kShiftKey = 56,
    kCapsLockKey = 57,
    kOptionKey = 58,
    kControlKey = 59,
    kClearKey = 71,
    kEnterKey = 76, // of the keypad
    kF5Key = 96,
    kF6Key = 97,
    kF7Key = 98,
    kF3Key = 99,
    kF8Key = 100,
    kF9Key = 101,
    kF11Key = 103,
    kF10Key = 109,
    kF12Key = 111,
    kHelpKey = 114,
    kHomeKey = 115,
    kPageUpKey = 116,
    kDeleteKey = 117,
    kF4Key = 118,
    kEndKey = 119,
    kF2Key = 120,
    kPageDownKey = 121,
    kF1Key = 122,
    kLeftKey = 123,
    kRightKey = 124,
    kDownKey = 125,
    kUpKey = 126,
    kUnknownKey = 127,
};

// What a drag carries between windows and programs: flavours as on the clipboard.
struct Drag {
    enum Action : uint8_t { kRefused = 0, kMove = 1, kCopy = 2 };

    OfferedFlavours flavours;
    uint8_t allowed = kMove | kCopy;
    uint8_t action = kRefused; // chosen by the window that the drag is over
};

struct Event {
    enum Kind : uint8_t {
        kMouseMoved,
        kMouseDown,
        kMouseUp,
        kWheel,
        kKeyDown, // held keys repeat it
        kKeyUp,
        kCompose, // an input method shows what it has so far; with an empty text it has nothing any more
        kText,    // an input method has text for the document

        // What happens to a window.
        kUpdate, // there is something to draw
        kActivated,
        kDeactivated,
        kResized, // the user has moved or resized it; it has another port
        kCloseRequested,

        // A drag over a window, told again and again. Its client answers in the drag's action, each time.
        kDragOver,
        kDragLeft,
        kDropped,
    };

    Kind kind = kMouseMoved;
    WindowRef window = 0; // whose it is; 0 for the mouse outside all windows
    Point where{};        // of the mouse, on the desktop
    uint16_t modifiers = 0;
    bool secondary = false; // the other mouse button
    bool repeated = false;  // the key is held
    int32_t steps = 0;      // of the wheel; above 0 is up, or left with the shift key
    uint8_t key = 0;
    std::u16string text{}; // what a key or an input method typed
    int32_t caret = 0;     // in a text that is being composed
    std::shared_ptr<Drag> drag{};
    int64_t when = 0; // in ticks
};

struct InputState {
    Point mouse;
    bool primaryDown = false, secondaryDown = false;
    std::bitset<128> keys;
};

enum class Cursor {
    kArrow,
    kText,
    kCross,
    kPlus,
    kWatch,
    kMoveAcross, // to and fro
    kMoveDown,
    kHand, // on a link
    kGrab, // something that can be moved under the mouse
    kPullAcross,
    kPullDown,
    kPullFalling, // from the top left to the bottom right
    kPullRising,
    kItalicText,
    kLine, // to the left of a line that a click selects
    kNone, // it is in the way
};

// What a dialog for opening or saving a file offers.
struct FileQuestion {
    struct Type {
        std::u16string name;
        std::function<bool(const FileRef&)> shows; // when opening
        std::string extension{};                   // when saving, for names that have none
    };

    bool saving = false;
    std::u16string message{};
    std::u16string name{};    // proposed, when saving
    bool fixedEnding = false; // the file gets that of its type, whatever was typed
    std::vector<Type> types{};
    size_t type = 0;        // to begin with
    bool showsTypes = true; // to choose one
    FileRef folder{};       // to begin in; else where the last dialog ended
    bool previews = false;
    bool several = false;    // files can be opened at once
    bool stationery = false; // can be asked for, when saving
};

struct FileAnswer {
    FileRef file;
    size_t type = 0;
    std::vector<FileRef> others{}; // besides the first
    bool stationery = false;
};

class Desktop {
public:
    static Desktop& Current();
    static void SetCurrent(std::unique_ptr<Desktop> inDesktop);
    static bool OpenReal(); // from now on it is that of the person at this machine; false where there is none

    virtual ~Desktop() = default;

    virtual std::vector<Rect> Screens() const = 0; // the main one first
    Rect ScreenOf(const Rect& inPlace) const;      // that shows most of it, or else the main one
    virtual void Beep() = 0;
    virtual void SetCursor(Cursor inCursor) = 0;

    const InputState& Input() const { return fInput; }
    void ChangeTheme(const Theme& inTheme); // all windows are drawn anew

    // Windows. Null when memory is out. The client stays alive at least as long.
    virtual std::unique_ptr<Window> NewWindow(const WindowSetup& inSetup, WindowClient& inClient) = 0;
    Window* FindWindow(WindowRef inWindow) const;
    Window* FindWindowAt(Point inWhere) const; // the one in front, if any
    Window* GetActiveWindow() const { return FindWindow(fActive); }
    Window* FindFrontWindow() const; // the active one, or the last one while another program has the keys
    std::span<Window* const> GetWindows() const { return fWindows; } // from back to front
    bool TakesInput(const Window& inWindow) const;                   // no dialog in front of it keeps it waiting

    // Takes the next event; false when none comes within that many ticks.
    virtual bool NextEvent(Event& outEvent, int64_t inTicks) = 0;
    // How long a loop waits for one before it does what else there is to do: seldom while nobody can see a window.
    virtual int64_t IdleTicks() { return 6; }
    void Dispatch(const Event& inEvent); // to the client of its window, if that still lives
    // Waits as long for the mouse to move or a button to be released. The release stays for NextEvent.
    virtual void TrackMouse(int64_t inTicks) = 0;
    // Forgets presses and keys that nobody has taken yet.
    virtual void FlushEvents() = 0;
    // Whether the user has pressed Escape. What takes long and can be given up asks now and then.
    virtual bool TakeEscape() = 0;

    // Input methods compose text between these two, in place or in a window of their own. The end commits the rest.
    virtual void BeginTextInput(bool inOwnWindow) = 0;
    virtual void EndTextInput() = 0;
    virtual void PlaceTextInput(const Rect& inCaret) {} // on the desktop, for their lists of choices

    // Drags what the user has pressed on, until it is dropped. Answers what became of it; for a move, the source
    // deletes its own. The mouse carries a picture, if there is one.
    virtual Drag::Action RunDrag(const std::shared_ptr<Drag>& inDrag, const Port* inPicture);

    // Packed colours: red in the lowest byte. Nothing when the user cancels.
    virtual std::optional<uint32_t> PickColor(uint32_t inStart) = 0;
    // The user has agreed to replace a file that is there.
    virtual std::optional<FileAnswer> ChooseFile(const FileQuestion& inQuestion) = 0;

protected:
    friend class Window;

    static bool TakeEscapeFrom(std::deque<Event>& ioEvents);
    void Follow(const Event& inEvent); // brings the state up to an event
    // Input belongs to who is there when it is taken: keys to the active window, the mouse's to where it was pressed,
    // or to what lay under it, if that is still there. A key that is held goes on where it was pressed, or nowhere.
    void Address(Event& ioEvent);
    void Activate(WindowRef inWindow);
    void MoveToFront(Window& inWindow);
    bool NextActivation(Event& outEvent); // false when there is none
    bool NextUpdate(Event& outEvent);     // of the frontmost window that has to be drawn

    InputState fInput;
    WindowRef fPressed = 0; // gets the mouse's events until the button is released

private:
    bool HasPopUp() const;
    void DispatchKey(const Event& inEvent);
    void Add(Window& inWindow);
    void Remove(Window& inWindow);
    void ActivateFrontmost();

    std::vector<Window*> fWindows; // from back to front
    WindowRef fActive = 0;
    std::deque<Event> fActivations;               // that nobody has taken yet
    WindowRef fTyped = 0;                         // got the last key that was pressed
    bool fTypedIntoPopUp = false;                 // or what was open in front of it did
    std::map<WindowRef, std::deque<Event>> fKeys; // one that is being handled, and those that came meanwhile
};

} // namespace platform
