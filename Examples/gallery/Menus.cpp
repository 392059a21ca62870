// The plug-in's menus, opened in a window by a user who clicks.
#include "Gallery.h"
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "controls/VKeySwitch.h"
#include "controls/VMenuBar.h"
#include "controls/VTextMenu.h"
#include "controls/VValueMenus.h"
#include "system/VResourceFile.h"
#include "views/VWindow.h"

#include <algorithm>
#include <functional>
#include <vector>

using namespace oldpack;
using platform::Desktop;
using platform::Event;

namespace {

constexpr int16_t kCommands = 12001, kMenuBar = 12100;
constexpr int32_t kBarHeight = 26, kMenus = 8;

// A window with the plug-in's commands, in which some are on and some can't be used.
class MenuWindow : public VWindow {
public:
    MenuWindow()
        : VWindow(nullptr, {.title = u"Letter", .bounds = {0, 0, Page::kWidth, Page::kHeight - Page::kTop}}),
          fBar(*new VMenuBar(this, *gPlugInResFile, kMenuBar)) {
        fCommands.LoadCommands(*gPlugInResFile, kCommands);
        LoadShortcuts(fShortcuts, *gPlugInResFile, kCommands);
        // Must come after LoadCommands; each number listed has to be among the commands loaded, as
        // the result of FindCommand is used directly.
        for (const int32_t on : {303, 310, 311, 320, 331, 332, 502, 606, 711, 721, 1021})
            fCommands.FindCommand(on)->SetValueLong(1, kNoRedraw);
        fCommands.FindCommand(503)->SetValueLong(2, kNoRedraw);
        fCommands.FindCommand(1002)->SetValue(VStr<80>("DejaVu Serif"), kNoRedraw);
        for (const int32_t off : {2, 5, 110}) fCommands.FindCommand(off)->SetState(0, kNoRedraw);
        SetVisible(true);
        fBar.SetBoundsRect({0, 0, Page::kWidth, kBarHeight});
    }
    // The list holds bare pointers, so the shortcuts have to be destroyed here.
    ~MenuWindow() override { fShortcuts.DestroyAll(false); }
    VMenuBar& GetBar() { return fBar; }

    VCommand* GetCommand(int32_t inNumber) const override { return fCommands.FindCommand(inNumber); }
    // Searches the list in order: the first shortcut for a command is given, and null if it has
    // none.
    const VShortcut* GetShortcutForCommand(int32_t inNumber) const override {
        const auto found = std::ranges::find(fShortcuts, inNumber, &VShortcut::GetCommand);
        return found == fShortcuts.end() ? nullptr : *found;
    }

private:
    VCommandMgr fCommands;
    VChainListPtrOf<VShortcut*> fShortcuts;
    VMenuBar& fBar;
};

// Is told, between the user's events, when to take a picture of the desktop.
class Camera : public platform::WindowClient {
public:
    // The window of one pixel is there to have a reference to which Show can address its event.
    explicit Camera(VPainter& ioPainter)
        : fPainter(ioPainter), fWindow(Desktop::Current().NewWindow({.bounds = {0, 0, 1, 1}}, *this)) {}
    platform::WindowRef GetRef() const { return fWindow->GetRef(); }

    void HandleEvent(const Event&) override {
        // Later windows are copied over earlier ones, so menus lie above the bar only if the
        // desktop lists its windows from back to front.
        for (const platform::Window* window : Desktop::Current().GetWindows()) {
            if (!window->IsVisible()) continue;
            const platform::Rect& bounds = window->GetBounds();
            // ToPort adds the origin that Show pushed, so the desktop's 0, 0 falls below the
            // page's title.
            const platform::Rect place = fPainter.ToPort(bounds.left, bounds.top, bounds.Width(), bounds.Height());
            platform::Port& port = const_cast<platform::Window*>(window)->GetPort();
            fPainter.GetPort().CopyImage(port.Image(), {0, 0, bounds.Width(), bounds.Height()}, place, {});
        }
    }

private:
    VPainter& fPainter;
    std::unique_ptr<platform::Window> fWindow;
};

// Virtual key codes of the Mac; kRight counts on to 124.
enum Keys : uint8_t { kEscape = 53, kLeft = 123, kRight };

// What the user does; the picture is taken before he lets all menus go.
void Show(VPainter& ioPainter, std::vector<Event> inEvents, const std::function<void()>& inOpen = {}) {
    // Throws std::bad_cast on a desktop that isn't scripted, before anything is queued.
    auto& user = dynamic_cast<platform::ScriptedDesktop&>(Desktop::Current());
    Camera camera(ioPainter);
    // All is queued before inOpen, because an open menu may take its events from the queue itself:
    // first the user's steps, then the picture, then the keys that close the menus.
    for (Event& event : inEvents) user.Post(std::move(event));
    user.Post({.kind = Event::kDragOver, .window = camera.GetRef(), .when = platform::Ticks() + 60});
    // Enough if each closes one level; the deepest page opens three: Format, More and the one
    // under Underline C.
    for (int32_t i = 0; i < 4; i++) user.Post({.kind = Event::kKeyDown, .where = {20, 10}, .key = kEscape});
    ioPainter.PushOrigin(0, Page::kTop);
    if (inOpen) inOpen();
    // Handles what inOpen left in the queue, or everything if it was not given; the origin must
    // stay pushed until here, as the picture may be taken in this loop.
    for (Event event; user.NextEvent(event, 60);) user.Dispatch(event);
    ioPainter.PopOrigin();
}

// Clicks on the first menu, walks back round the end to another, and types the names of items whose sub-menus then
// open.
void DrawMenu(VPainter& ioPainter, int32_t inMenu, std::initializer_list<const char16_t*> inSubMenus,
              int16_t inLook = VFrame::kInheritedLook, int32_t inWidth = Page::kWidth) {
    constexpr platform::Point kFirst{20, 10};
    MenuWindow window;
    window.SetLookKind(inLook);
    // Leaves the window just as high as its bar, so the camera copies no empty window below it.
    window.SetSize(inWidth, kBarHeight, kNoRedraw);
    std::vector<Event> events = {{.kind = Event::kMouseDown, .where = kFirst},
                                 {.kind = Event::kMouseUp, .where = kFirst}};
    const auto press = [&](uint8_t key) { events.push_back({.kind = Event::kKeyDown, .where = kFirst, .key = key}); };
    // From the first menu, one step left goes round to the eighth: menu 5 needs 4 steps, 8, 7, 6
    // and 5.
    for (int32_t i = kMenus; i >= inMenu; i--) press(kLeft);
    // Each name is typed letter by letter to choose its item, then the right arrow opens the
    // sub-menu, in which the next name is typed.
    for (const std::u16string name : inSubMenus) {
        for (const char16_t letter : name)
            events.push_back({.kind = Event::kKeyDown, .where = kFirst, .text = {letter}});
        press(kRight);
    }
    Show(ioPainter, std::move(events));
}

// Goes there by keys; the letters that choose are underlined.
void DrawMenuByKeys(VPainter& ioPainter, int32_t inMenu) {
    MenuWindow window;
    window.SetSize(Page::kWidth, kBarHeight, kNoRedraw);
    // The same way round, but the remainder spares menu 1 a full circle: 8 % 8 is 0 steps, while
    // menu 7 takes 2.
    const std::vector<Event> steps(size_t((kMenus + 1 - inMenu) % kMenus),
                                   {.kind = Event::kKeyDown, .where = {20, 10}, .key = kLeft});
    Show(ioPainter, steps, [&] { window.GetBar().Open(); });
}

// Pops up a menu; the mouse then goes to a point of it.
template <typename Menu, typename... Args>
void DrawPopUp(VPainter& ioPainter, platform::Point inMouse, Args&&... inArgs) {
    MenuWindow window;
    Menu menu(window, inArgs...);
    // Opening comes last, in Show, so the mouse event is already waiting when the menu appears.
    Show(ioPainter, {{.kind = Event::kMouseMoved, .where = inMouse}}, [&] { menu.PopUpSelect(VPoint(60, 40)); });
}

const Page kFile("Menus 1 - File", [](VPainter& painter) { DrawMenuByKeys(painter, 1); });
const Page kEdit("Menus 2 - Edit", [](VPainter& painter) { DrawMenuByKeys(painter, 2); });
const Page kView("Menus 3 - View", [](VPainter& painter) { DrawMenu(painter, 3, {u"Tool"}); });
const Page kInsert("Menus 4 - Insert", [](VPainter& painter) { DrawMenuByKeys(painter, 4); });
const Page kFormat("Menus 5 - Format", [](VPainter& painter) { DrawMenu(painter, 5, {u"More", u"Underline C"}); });
const Page kFonts("Menus 6 - Fonts", [](VPainter& painter) { DrawMenu(painter, 5, {u""}); });
const Page kParagraph("Menus 7 - Paragraph", [](VPainter& painter) { DrawMenu(painter, 6, {u"Paragraph C"}); });
const Page kTools("Menus 8 - Tools", [](VPainter& painter) { DrawMenuByKeys(painter, 7); });
const Page kClassic("Menus 9 - Windows", [](VPainter& painter) { DrawMenu(painter, 3, {u"Tool"}, 3); });
const Page kNarrow("Menus 9 - a narrow bar", [](VPainter& painter) { DrawMenu(painter, 8, {u"Para"}, 5, 300); });
const Page kText("Menus 9a - text", [](VPainter& p) { DrawPopUp<VTextMenu>(p, {90, 80}, *gPlugInResFile, 12015); });
const Page kNote("Menus 9b - header", [](VPainter& p) { DrawPopUp<VTextMenu>(p, {90, 80}, *gPlugInResFile, 12016); });
const Page kPict("Menus 9c - picture", [](VPainter& p) { DrawPopUp<VTextMenu>(p, {90, 80}, *gPlugInResFile, 12017); });
const Page kColors("Menus 9d - colours", [](VPainter& p) { DrawPopUp<VColorMenu>(p, {100, 100}, 139); });
const Page kPatterns("Menus 9e - patterns", [](VPainter& p) { DrawPopUp<VPatternMenu>(p, {100, 100}, 139); });

} // namespace
