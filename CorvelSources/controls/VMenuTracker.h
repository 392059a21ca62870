// Follows the user through open menus until he has chosen, or turned away. It has the events to itself meanwhile: only
// windows that have to be drawn hear of theirs.
#pragma once

#include "Platform/desktop/TypeAhead.h"
#include "VMenuPanel.h"

#include <optional>

namespace oldpack {

// A menu bar, whose menus are open one at a time.
class VMenuTitles {
public:
    virtual ~VMenuTitles() = default;
    virtual int32_t CountTitles() const = 0;
    virtual int32_t FindTitle(const VPoint& inOnDesktop) const = 0;     // from 1; 0 for none
    virtual VMenu& OpenTitle(int32_t inTitle, VRect& outOnDesktop) = 0; // and shows it so
    virtual void CloseTitle() = 0;
    virtual VMenuSide GetSide() const = 0; // of a title, where its menu opens
};

class VMenuTracker {
public:
    VMenuChoice Run(VMenu& inMenu, const VRect& inBeside, VMenuSide inSide);
    VMenuChoice Run(VMenuTitles& inTitles, int32_t inTitle, bool inByKeys);

    using Event = platform::Event;
    static bool IsShortcut(const Event& inEvent); // which ends menus and lists

private:
    VMenuChoice Follow();
    void Handle(const Event& inEvent);
    int64_t HandleTime(); // answers when there is something to do again
    void OpenTitle(int32_t inTitle, bool inByKeys);

    void MoveMouse(const VPoint& inWhere);
    void PressMouse(bool inHasOpened);
    void ReleaseMouse();
    bool HeadsFor(const VRect& inMenu) const;
    VMenuPanel* FindPanel(size_t& outIndex) const; // under the mouse; null for none
    void SelectUnderMouse();

    void PressKey(const Event& inEvent);
    void Step(int32_t inDX, int32_t inDY);
    void Type(const std::u16string& inText);
    bool ChooseByLetter(const std::u16string& inText); // false when no item has it

    void Select(size_t inPanel, int32_t inItem, bool inByKeys);
    bool OpenSubMenu(bool inByKeys); // of what is selected last; false when it has none
    void CloseFrom(size_t inPanel) { fPanels.resize(std::min(inPanel, fPanels.size())); }
    void Choose(); // what is selected last
    void Leave() { fIsDone = true; }

    std::vector<std::unique_ptr<VMenuPanel>> fPanels; // each a sub-menu of the one before
    VMenuTitles* fTitles = nullptr;
    int32_t fTitle = 0;
    VMenuChoice fChoice;
    bool fIsDone = false;
    std::optional<Event> fLast; // what made it end, for its window

    VPoint fMouse, fPressed;
    VPoint fAim; // where the mouse last was on the item whose sub-menu is open
    int64_t fPressedAt = 0;
    bool fFirstPress = false;   // the one that opened the menu has not ended yet
    int64_t fLosesPatience = 0; // with a mouse on its way to the sub-menu; 0 when it is not
    int64_t fOpensSubMenu = 0;  // 0 when there is none to open
    int64_t fScrolls = 0;

    bool fShowsLetters = false; // as the keyboard has opened it

    platform::TypeAhead fTyping;
};

} // namespace oldpack
