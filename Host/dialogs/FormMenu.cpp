// The menu that a pop-up button opens.
#include "Host/dialogs/FormLists.h"
#include "Host/dialogs/HostWindow.h"
#include "Platform/desktop/TextField.h"

#include <algorithm>

namespace host {

using platform::Desktop;
using platform::Event;
using platform::Rect;
using platform::ThemeColor;

namespace {

constexpr int32_t kMenuRow = 24, kMenuMargin = 5, kMark = 22;

// A menu in a window of its own that runs its own event loop. The constructor sizes, scrolls and
// shows the window; Run then takes events until fDone is set and answers fMarked, where 0 stands
// for no choice. fCurrent keeps the check mark on the item chosen before, while fMarked follows
// the mouse and the keys.
class Menu : private platform::WindowClient {
public:
    Menu(const std::vector<FormItem>& items, int32_t current, const Rect& below);
    int32_t Run();

private:
    void HandleEvent(const Event& event) override {
        if (event.kind == Event::kUpdate) Draw();
    }
    void Draw();
    void Follow(const Event& event);
    void FollowMouse(const Event& event);
    void FollowKey(const Event& event);
    int32_t ItemAt(platform::Point where) const; // 0 outside
    void Mark(int32_t item);
    void Scroll(int32_t rows);
    int32_t Rows() const { return (fWindow->GetBounds().Height() - 2 * kMenuMargin) / kMenuRow; }

    // Held by reference, so the items must outlive the menu; ChooseItem sees to that by running it
    // to its end before it returns.
    const std::vector<FormItem>& fItems;
    int32_t fCurrent, fMarked, fTop = 0; // fTop: the first that shows, from 0
    std::unique_ptr<platform::Window> fWindow;
    platform::TypeAhead fTyping;
    bool fMoved = false; // with the button down: its release chooses
    bool fDone = false;
};

Menu::Menu(const std::vector<FormItem>& items, int32_t current, const Rect& below)
    : fItems(items), fCurrent(current), fMarked(current) {
    int32_t width = below.Width();
    for (const FormItem& item : items)
        width = std::max(width, TextWidth(item.text) + (item.color ? 30 : 0) + kMark + 16);
    const Rect screen = Desktop::Current().ScreenOf(below);

    // Below the box, or above it when there is more room.
    const int32_t roomBelow = screen.bottom - below.bottom, roomAbove = below.top - screen.top;
    const int32_t wanted = int32_t(items.size()) * kMenuRow + 2 * kMenuMargin;
    const bool isAbove = wanted > roomBelow && roomAbove > roomBelow;
    // Keeps 8 pixels from the edge of the screen, but asks for at least four rows even where there
    // is less room.
    const int32_t most = std::max((isAbove ? roomAbove : roomBelow) - 8, 4 * kMenuRow);
    // A menu that is too long is cut to whole rows. 20 items want 490; if 292 are available, (292
    // - 10) / 24 gives 11 rows and a height of 274.
    const int32_t height = wanted <= most ? wanted : (most - 2 * kMenuMargin) / kMenuRow * kMenuRow + 2 * kMenuMargin;
    const int32_t top = isAbove ? below.top - height : below.bottom;
    fWindow = Desktop::Current().NewWindow(
        {.kind = platform::WindowKind::kPopUp, .bounds = {below.left, top, below.left + width, top + height}}, *this);
    // Puts the current item near the middle. It needs the window, from whose height Rows is worked
    // out, and comes before the window is shown so that the menu does not appear at the wrong
    // place first.
    Scroll(current - Rows() / 2);
    fWindow->SetVisible(true);
}

void Menu::Draw() {
    // The whole menu is drawn anew, but Present gets just the region that was due.
    const platform::Region update = fWindow->TakeUpdate();
    platform::Port& port = fWindow->GetPort();
    const Rect all = port.Bounds();
    DrawThemeMenuBackground(port, all);
    for (int32_t row = 0; row < Rows() && fTop + row < int32_t(fItems.size()); row++) {
        const int32_t item = fTop + row + 1, top = kMenuMargin + row * kMenuRow;
        const Rect box{1, top, all.right - 1, top + kMenuRow};
        const bool isMarked = item == fMarked;
        if (isMarked) DrawThemeMenuItem(port, box, platform::ThemeState::kPressed);
        const platform::Color color = GetThemeColor(isMarked ? ThemeColor::kSelectedMenuText : ThemeColor::kText);
        if (item == fCurrent) DrawLine(port, u"✓", {6, top, kMark, top + kMenuRow}, color);
        DrawItem(port, fItems[size_t(item) - 1], {kMark, top, all.right - 8, top + kMenuRow}, color);
    }
    fWindow->Present(update);
}

// Does not scroll. Items under the mouse are in view anyway, and FollowKey scrolls by itself
// afterwards.
void Menu::Mark(int32_t item) {
    if (item == fMarked) return;
    fMarked = item;
    fWindow->Invalidate(platform::Region(fWindow->GetPort().Bounds()));
}

void Menu::Scroll(int32_t rows) {
    // The inner maximum keeps the upper limit at 0 when all items fit, so that a short menu stays
    // where it is.
    fTop = std::clamp(fTop + rows, 0, std::max(int32_t(fItems.size()) - Rows(), 0));
    fWindow->Invalidate(platform::Region(fWindow->GetPort().Bounds()));
}

int32_t Menu::ItemAt(platform::Point where) const {
    const Rect& bounds = fWindow->GetBounds();
    if (!bounds.Contains(where)) return 0;
    // With fTop 3 and the window's top at 100, a point at 130 gives (130 - 100 - 5) / 24 = 1,
    // which is item 5. The point is on the screen, as the window's bounds are.
    const int32_t item = fTop + (where.y - bounds.top - kMenuMargin) / kMenuRow + 1;
    return item <= int32_t(fItems.size()) ? item : 0;
}

void Menu::FollowMouse(const Event& event) {
    const int32_t item = ItemAt(event.where);
    if (event.kind == Event::kWheel) return Scroll(-event.steps);
    if (event.kind == Event::kMouseMoved) {
        // Until the mouse has moved over an item, releases are ignored. A plain click thus leaves
        // the menu open, while pressing, dragging and letting go chooses at once.
        if (item) fMoved = true;
        return Mark(item);
    }
    if (event.kind == Event::kMouseUp && !fMoved) return; // of the press that opened it
    fMarked = item;
    // A release ends the menu with the item under it, or with 0 outside; a press ends it only when
    // outside.
    fDone = event.kind == Event::kMouseUp || !item;
}

void Menu::FollowKey(const Event& event) {
    const int32_t count = int32_t(fItems.size());
    switch (platform::TextKeyOf(event.key)) {
    // When nothing is marked, Up and Down both lead to item 1, as the limits catch the 0.
    case platform::TextKey::kUp: Mark(std::max(fMarked - 1, 1)); break;
    case platform::TextKey::kDown: Mark(std::min(fMarked + 1, count)); break;
    case platform::TextKey::kHome: Mark(1); break;
    case platform::TextKey::kEnd: Mark(count); break;
    default:
        // Clearing the mark makes Run answer 0, which callers take as no choice. Return, space and
        // Tab end the menu with the mark as it is.
        if (event.text == u"\x1B") fMarked = 0;
        fDone = event.text == u"\x1B" || event.text == u"\r" || event.text == u" " || event.text == u"\t";
        if (fDone || event.text.empty()) return;
        if (const int32_t found = FindTyped(fTyping, fItems, fMarked, event)) Mark(found);
    }
    // Scroll takes a distance, not a place. With fTop 7 and item 5 marked it moves by 5 - 1 - 7 =
    // -3, which makes item 5 the first row.
    if (fMarked <= fTop) Scroll(fMarked - 1 - fTop);
    if (fMarked > fTop + Rows()) Scroll(fMarked - fTop - Rows());
}

int32_t Menu::Run() {
    constexpr int64_t kRound = 6; // ticks
    while (!fDone) {
        Event event;
        // A round without an event is used to look whether anybody is still there and to scroll,
        // so a mouse that rests on the first or last row moves the menu one row each such round.
        if (!Desktop::Current().NextEvent(event, kRound)) {
            if (!HasPerson()) return 0; // nobody is left to choose
            // The mouse at an end of a long menu moves it on.
            const Rect& bounds = fWindow->GetBounds();
            const platform::Point mouse = Desktop::Current().Input().mouse;
            if (bounds.Contains(mouse) && mouse.y < bounds.top + kMenuRow && fTop) Scroll(-1);
            if (bounds.Contains(mouse) && mouse.y >= bounds.bottom - kMenuRow) Scroll(1);
            continue;
        }
        // Takes all kinds up to kWheel as the mouse's, and so depends on the order in which Event
        // lists them. Mouse and key events stay with the menu; the rest is dispatched, so that
        // windows can still be updated.
        if (event.kind <= Event::kWheel)
            FollowMouse(event);
        else if (event.kind == Event::kKeyDown)
            FollowKey(event);
        else if (event.kind != Event::kKeyUp)
            Desktop::Current().Dispatch(event);
        // Checked after the event has been dispatched, so that the window concerned still hears of
        // it.
        if (event.kind == Event::kDeactivated || event.kind == Event::kCloseRequested) return 0;
    }
    return fMarked;
}

} // namespace

// Expects the box in coordinates of the active window and adds that window's origin, because the
// menu is placed on the screen. Does not return before the menu is done.
int32_t ChooseItem(const std::vector<FormItem>& items, int32_t current, const Rect& below) {
    const platform::Window* window = Desktop::Current().GetActiveWindow();
    if (!window || items.empty()) return 0;
    const Rect& bounds = window->GetBounds();
    return Menu(
               items, current,
               {below.left + bounds.left, below.top + bounds.top, below.right + bounds.left, below.bottom + bounds.top})
        .Run();
}

} // namespace host
