/*
 * Keeps an opened menu going in an event loop of its own until something is chosen or the user
 * leaves, and returns the choice. The open panels form a stack: each one after the first is the
 * sub-menu of the item selected in the one before, and the last takes the keys. Follow takes turns
 * between HandleTime, for what is due by the clock, and Handle, for events. Mouse and keys meet in
 * Select, which closes the deeper panels, and in OpenSubMenu and Choose. A time of 0 in a member
 * means that nothing is waiting.
 */
#include "VMenuTracker.h"

#include "Platform/desktop/Clock.h"
#include "controls/VKeySwitch.h"
#include "views/VCursor.h"
#include "views/VTip.h"

#include <algorithm>

namespace oldpack {

// In ticks.
constexpr int64_t kSubMenuDelay = 10, kPatience = 18, kScrollDelay = 3, kLongPress = 30;
constexpr int64_t kNobodyThere = 60 * 60 * 60;

VMenuChoice VMenuTracker::Run(VMenu& inMenu, const VRect& inBeside, VMenuSide inSide) {
    fPanels.push_back(std::make_unique<VMenuPanel>(inMenu, inBeside, inSide, false));
    return Follow();
}

VMenuChoice VMenuTracker::Run(VMenuTitles& inTitles, int32_t inTitle, bool inByKeys) {
    fTitles = &inTitles;
    // Set before the title opens, as the new panel takes it over.
    fShowsLetters = inByKeys;
    OpenTitle(inTitle, inByKeys);
    return Follow();
}

void VMenuTracker::OpenTitle(int32_t inTitle, bool inByKeys) {
    // The old menu goes before the new title opens. Until the new panel is added the stack is
    // empty, so nothing that asks for the last panel may run in between.
    CloseFrom(0);
    fTyping.Clear();
    fTitle = inTitle;
    VRect place;
    VMenu& menu = fTitles->OpenTitle(inTitle, place);
    fPanels.push_back(std::make_unique<VMenuPanel>(menu, place, fTitles->GetSide(), fShowsLetters));
    if (inByKeys) Step(0, 1);
}

VMenuChoice VMenuTracker::Follow() {
    platform::Desktop& desktop = platform::Desktop::Current();
    gCursor->Set(VCursor::kArrow);
    gTip->Hide();
    fMouse = fPressed = {desktop.Input().mouse.x, desktop.Input().mouse.y};
    fPressedAt = platform::Ticks();
    // A button still held down belongs to the press that opened the menu, and ReleaseMouse treats
    // its release differently.
    fFirstPress = desktop.Input().primaryDown || desktop.Input().secondaryDown;
    while (!fIsDone) {
        const int64_t due = HandleTime();
        Event event;
        // If something is due, running out of time just leads back to HandleTime. If nothing is,
        // the wait is kNobodyThere, and silence for that long ends the menu without a choice.
        if (desktop.NextEvent(event, due ? std::max<int64_t>(due - platform::Ticks(), 0) : kNobodyThere))
            Handle(event);
        else if (!due)
            break;
    }
    fPanels.clear();
    if (fTitles) fTitles->CloseTitle();
    // Comes after the panels and the title are closed, so that whoever gets the event no longer
    // finds a menu open.
    if (fLast) desktop.Dispatch(*fLast);
    return fChoice;
}

// Of something else than what the menu shows.
bool VMenuTracker::IsShortcut(const Event& inEvent) {
    return inEvent.modifiers & platform::kCommandModifier && !inEvent.text.empty() && inEvent.text[0] > u' ';
}

void VMenuTracker::Handle(const Event& inEvent) {
    switch (inEvent.kind) {
    case Event::kMouseMoved: return MoveMouse({inEvent.where.x, inEvent.where.y});
    case Event::kMouseDown: {
        // The move may open another title. Comparing tells PressMouse so, or it would take the
        // press for one on the open title and leave.
        const int32_t title = fTitle;
        MoveMouse({inEvent.where.x, inEvent.where.y});
        return PressMouse(title != fTitle);
    }
    case Event::kMouseUp: MoveMouse({inEvent.where.x, inEvent.where.y}); return ReleaseMouse();
    case Event::kWheel:
        if (size_t index; VMenuPanel* panel = FindPanel(index)) {
            // Sub-menus stand beside an item that is about to move, so they close first. One step
            // up scrolls two rows up, and the selection then follows what has come under the
            // mouse.
            CloseFrom(index + 1);
            panel->ScrollBy(-2 * inEvent.steps);
            SelectUnderMouse();
        }
        return;
    case Event::kKeyDown:
        if (!IsShortcut(inEvent)) return PressKey(inEvent);
        fLast = inEvent;
        return Leave();
    case Event::kText: return Type(inEvent.text);
    case Event::kKeyUp:
    case Event::kCompose: return;
    case Event::kDeactivated:
    case Event::kResized:
    // These concern more than the menu: it ends, and Follow passes the event on. Kinds that aren't
    // listed are passed on at once, and the menu stays.
    case Event::kCloseRequested: fLast = inEvent; return Leave();
    default: return platform::Desktop::Current().Dispatch(inEvent);
    }
}

int64_t VMenuTracker::HandleTime() {
    const int64_t now = platform::Ticks();
    // Goes first, as a new selection can cancel or restart the wait for a sub-menu.
    if (fLosesPatience && now >= fLosesPatience) SelectUnderMouse();
    if (fOpensSubMenu && now >= fOpensSubMenu) OpenSubMenu(false);
    size_t index;
    VMenuPanel* panel = FindPanel(index);
    const int32_t speed = panel ? panel->GetArrowSpeed(fMouse) : 0;
    if (speed && now >= fScrolls) {
        CloseFrom(index + 1);
        // The list moves under a resting mouse, so no item stays selected while an arrow scrolls.
        panel->Select(0, false);
        panel->ScrollBy(speed);
        fScrolls = now + kScrollDelay;
    }
    int64_t due = 0;
    // The earliest time that isn't 0 wins: of 0, 120 and 103 it is 103. Without any, the result is
    // 0.
    for (const int64_t when : {fLosesPatience, fOpensSubMenu, speed ? fScrolls : 0})
        if (when && (!due || when < due)) due = when;
    return due;
}

// ---- Mouse ----

VMenuPanel* VMenuTracker::FindPanel(size_t& outIndex) const {
    // From the last panel to the first, since a sub-menu may overlap the one it came from. When
    // null is returned, the index is of no use.
    for (outIndex = fPanels.size(); outIndex-- > 0;)
        if (fPanels[outIndex]->GetBounds().Contains(fMouse)) return fPanels[outIndex].get();
    return nullptr;
}

void VMenuTracker::MoveMouse(const VPoint& inWhere) {
    if (fMouse == inWhere) return;
    fMouse = inWhere;
    size_t index;
    const VMenuPanel* panel = FindPanel(index);
    const int32_t title = fTitles ? fTitles->FindTitle(inWhere) : 0;
    // True while the mouse is on the item or title whose menu is open; such points become fAim,
    // from which HeadsFor judges the way.
    const bool isOnOpen = panel ? panel->FindItem(fMouse) == panel->GetSelected() : title && title == fTitle;
    const size_t opened = panel ? index + 1 : 0; // from there
    const bool opensBeside = panel || (title && fTitles->GetSide() == VMenuSide::kRight);
    if (isOnOpen) {
        fAim = fMouse;
    } else if (opensBeside && opened < fPanels.size() && HeadsFor(fPanels[opened]->GetBounds())) {
        // The selection is held while the mouse is on its way, and each move starts the wait
        // again. If the mouse rests for 18 ticks, HandleTime selects what is under it.
        fLosesPatience = platform::Ticks() + kPatience;
        return;
    }
    SelectUnderMouse();
}

// The straight way to a menu that stands beside may lead over other items, or titles in a column. It lies between the
// lines to the ends of its near edge.
bool VMenuTracker::HeadsFor(const VRect& inMenu) const {
    constexpr int32_t kSlack = 6;
    const bool toRight = inMenu.left + inMenu.width / 2 > fAim.x;
    const double way = (toRight ? inMenu.left : inMenu.GetRight()) - fAim.x;
    // The share of the way already covered sideways. From 100, 100 to a menu at 200 that reaches
    // from 90 to 290, a mouse at x 150 has done half and may be anywhere from 91 to 199 in height.
    const double part = way ? (fMouse.x - fAim.x) / way : 0;
    if (part <= 0) return false;
    const double top = fAim.y + (inMenu.top - kSlack - fAim.y) * part;
    const double bottom = fAim.y + (inMenu.GetBottom() + kSlack - fAim.y) * part;
    return fMouse.y >= top - 1 && fMouse.y <= bottom + 1;
}

void VMenuTracker::SelectUnderMouse() {
    fLosesPatience = 0;
    size_t index;
    if (const VMenuPanel* panel = FindPanel(index)) return Select(index, panel->FindItem(fMouse), false);
    if (const int32_t title = fTitles ? fTitles->FindTitle(fMouse) : 0) {
        if (title != fTitle) OpenTitle(title, false);
        return;
    }
    // Outside everything, only the last panel loses its selection. The items before it must keep
    // theirs, as they hold the open sub-menus.
    if (fPanels.back()->GetSelected()) Select(fPanels.size() - 1, 0, false);
}

void VMenuTracker::PressMouse(bool inHasOpened) {
    fPressed = fMouse;
    fPressedAt = platform::Ticks();
    // A press that has just opened a title counts as an opening one, so a quick release leaves the
    // menu open.
    fFirstPress = inHasOpened;
    size_t index;
    if (FindPanel(index)) return SelectUnderMouse();
    if (!inHasOpened) Leave(); // also on the title of the open menu
}

void VMenuTracker::ReleaseMouse() {
    const bool isFirst = std::exchange(fFirstPress, false);
    const bool isStill = std::abs(fMouse.x - fPressed.x) < 4 && std::abs(fMouse.y - fPressed.y) < 4;
    if (isFirst && isStill && platform::Ticks() - fPressedAt < kLongPress) return; // a click; the next one chooses
    size_t index;
    if (const VMenuPanel* panel = FindPanel(index)) {
        SelectUnderMouse();
        // Asked only after selecting, which may have closed deeper panels. In a panel that still
        // has one open, a release chooses nothing.
        const bool isLast = panel == fPanels.back().get();
        // An item with a sub-menu opens it at once without waiting for the delay, and is not
        // chosen itself.
        if (isLast && panel->GetSelected() && !OpenSubMenu(false)) Choose();
    } else if (!fTitles || !fTitles->FindTitle(fMouse)) {
        Leave();
    }
}

// ---- Keys ----

void VMenuTracker::PressKey(const Event& inEvent) {
    const char16_t typed = inEvent.text.empty() ? u'\0' : inEvent.text[0];
    VMenuPanel& panel = *fPanels.back();
    switch (VKeySwitch::FromEvent(typed, inEvent.key, 0).GetKeyCode()) {
    case kUpKey: return Step(0, -1);
    case kDownKey: return Step(0, 1);
    case kLeftKey: return Step(-1, 0);
    case kRightKey: return Step(1, 0);
    // With the selection gone, the step starts from outside the list and finds the first item that
    // can be chosen; End does the same from below.
    case kHomeKey: panel.Select(0, false); return Step(0, 1);
    case kEndKey: panel.Select(0, false); return Step(0, -1);
    case kEscapeKey:
        if (fPanels.size() == 1) return Leave();
        return CloseFrom(fPanels.size() - 1);
    case kSpaceKey:
        // In the midst of typing, a space is part of the name sought; otherwise it chooses, like
        // Return.
        if (fTyping.IsInWord(platform::Ticks())) return Type(inEvent.text);
        [[fallthrough]];
    case kReturnKey:
    case kEnterKey:
        if (panel.GetSelected() && !OpenSubMenu(true)) Choose();
        return;
    default:
        // Keys without text arrive here as 0 and are dropped, so ChooseByLetter can count on a
        // first character.
        if (typed < u' ') return;
        if ((fShowsLetters || inEvent.modifiers & platform::kOptionModifier) && ChooseByLetter(inEvent.text)) return;
        Type(inEvent.text);
    }
}

// Within the menu if something lies there, else into a sub-menu or out of it, else to the next title.
void VMenuTracker::Step(int32_t inDX, int32_t inDY) {
    const size_t last = fPanels.size() - 1;
    if (const int32_t next = fPanels[last]->FindNeighbour(inDX, inDY)) return Select(last, next, true);
    if (inDX > 0 && last && !fPanels[last]->GetSelected()) return Step(0, 1); // the mouse has opened it
    // Up and down end here, having already gone round within the menu. To the right, a sub-menu is
    // tried before the next title.
    if (inDY || (inDX > 0 && OpenSubMenu(true))) return;
    if (inDX < 0 && last) return CloseFrom(last);
    if (!fTitles) return;
    const int32_t count = fTitles->CountTitles();
    // Titles count from 1 and go round: of 5, left from 1 gives (1 - 1 - 1 + 5) % 5 + 1 = 5.
    // Adding the count keeps the remainder from being negative.
    OpenTitle((fTitle - 1 + inDX + count) % count + 1, true);
}

void VMenuTracker::Type(const std::u16string& inText) {
    fTyping.Type(inText, platform::Ticks());
    const size_t last = fPanels.size() - 1;
    // If nothing matches, the selection stays where it was.
    if (const int32_t item = fPanels[last]->FindByText(VStr<80>(fTyping.GetText()), fTyping.SeeksNext()))
        Select(last, item, true);
}

bool VMenuTracker::ChooseByLetter(const std::u16string& inText) {
    const size_t last = fPanels.size() - 1;
    VMenu& menu = fPanels[last]->GetMenu();
    const int32_t item = menu.FindItemOf(inText[0]);
    if (!item) return false;
    // The letter of a disabled item counts as used, so that PressKey doesn't go on to type it.
    if (!menu.IsItemEnabled(item)) return true;
    Select(last, item, true);
    if (!OpenSubMenu(true)) Choose();
    return true;
}

// ---- Items ----

void VMenuTracker::Select(size_t inPanel, int32_t inItem, bool inByKeys) {
    VMenuPanel& panel = *fPanels[inPanel];
    VMenu& menu = panel.GetMenu();
    if (inItem && !menu.IsItemEnabled(inItem)) inItem = 0;
    // Returning here keeps the sub-menu of an unchanged item open, and a running delay as it is.
    if (inItem == panel.GetSelected()) return;
    CloseFrom(inPanel + 1);
    panel.Select(inItem, inByKeys);
    const bool opens = !inByKeys && inItem && menu.GetSubMenu(inItem);
    // Only the mouse starts the delay; by keys a sub-menu opens when asked for. Any other
    // selection cancels a wait that belonged to the former item.
    fOpensSubMenu = opens ? platform::Ticks() + kSubMenuDelay : 0;
}

bool VMenuTracker::OpenSubMenu(bool inByKeys) {
    fOpensSubMenu = 0;
    const VMenuPanel& panel = *fPanels.back();
    const int32_t item = panel.GetSelected();
    VMenu* menu = item ? panel.GetMenu().GetSubMenu(item) : nullptr;
    // False tells the callers that the item leads nowhere, and most of them then choose it.
    if (!menu) return false;
    // The way into the new menu is judged from here, even if the mouse doesn't move before it sets
    // out.
    fAim = fMouse;
    fTyping.Clear();
    fPanels.push_back(std::make_unique<VMenuPanel>(*menu, panel.GetItemBounds(item), VMenuSide::kRight, fShowsLetters));
    if (inByKeys) Step(0, 1);
    return true;
}

void VMenuTracker::Choose() {
    // Points to the menu and not to its panel, which Follow destroys before the choice is
    // returned.
    fChoice = {&fPanels.back()->GetMenu(), fPanels.back()->GetSelected()};
    Leave();
}

} // namespace oldpack
