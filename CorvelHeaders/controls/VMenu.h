// The base of all menus. A menu pops up, the user chooses one of its items or turns away, and the choice reaches the
// frame that the menu belongs to as the number of a command, like those that controls send:
//
//     VTextMenu menu(view, *gPlugInResFile, kBodyMenu);
//     menu.PopUpSelect(where);
//
// The user presses, drags and releases, or clicks twice, or uses the keys: arrows, Return, Escape, or an item's first
// letters. One that was opened by keys underlines a letter in each item, which chooses it. A menu looks its commands up
// by their numbers whenever it needs them; the frame and they may end before it.
#pragma once

#include "controls/VCommand.h"

namespace oldpack {

enum class VMenuSide : uint8_t { kBelow, kRight }; // the other side when there is more room

class VMenu;

struct VMenuChoice {
    VMenu* menu = nullptr; // it or one of its sub-menus; null when the user has turned away
    int32_t item = 0;      // from 1
};

class VMenu : public VObject {
public:
    VMenu(VFrame& inOwner, int32_t inCommand) : fOwner(inOwner), fCommand(inCommand) {}

    // Points and boxes are on the desktop. Both return when the menu has closed: with what was chosen, or after its
    // command has run, which may have ended the menu.
    VMenuChoice Ask(const VRect& inBeside, VMenuSide inSide = VMenuSide::kBelow);
    bool PopUpSelect(const VRect& inBeside, VMenuSide inSide = VMenuSide::kBelow); // whether something was chosen
    bool PopUpSelect(const VPoint& inWhere) { return PopUpSelect(VRect(inWhere.x, inWhere.y, 0, 0)); }

    const VString& GetTitle() const { return fTitle; }
    void SetTitle(const VString& inTitle) { fTitle.FromString(inTitle); }
    VFrame* GetOwner() const { return fOwner.Get(); } // null when it is gone
    virtual void SetOwner(VFrame& inOwner) { fOwner = VFrameRef(inOwner); }

    // Its own command: what a menu of values sets, and what disables a whole menu. 0 for none.
    int32_t GetCommandNumber() const { return fCommand; }
    VCommand* GetOwnCommand() const { return FindCommand(fCommand); }
    bool IsEnabled() const { return !fCommand || IsCommandEnabled(fCommand); }

    void ShowLetters(bool inShow) { fShowsLetters = inShow; } // underlined, while it is open

    // What it offers. Items count from 1; their places are measured from its top left corner, and hold for the painter
    // that it was last laid out with.
    virtual VPoint ComputeSize(VPainter& ioPainter) = 0; // answers its width and height
    virtual void DrawItems(VPainter& ioPainter, int32_t inSelected) = 0;
    virtual int32_t CountItems() const = 0;
    virtual VRect GetItemRect(int32_t inItem) const = 0;
    virtual int32_t FindItemAt(const VPoint& inPoint) const; // 0 for none
    virtual bool IsItemEnabled(int32_t inItem) const { return IsEnabled(); }
    virtual void GetItemText(int32_t inItem, VString& outText) const { outText.ClearText(false); }
    virtual VMenu* GetSubMenu(int32_t inItem) const { return nullptr; }
    virtual int32_t FindItemOf(UniChar inLetter) const { return 0; } // by the letter that can be underlined in it
    virtual int32_t GetCurrentItem() const { return 0; }             // the one whose value the command has
    virtual void SelectItem(int32_t inItem) = 0;                     // as if the user had chosen it

    // For its items: the owner's commands, by their numbers, and their shortcuts. Null for none.
    VCommand* FindCommand(int32_t inNumber) const;
    bool IsCommandEnabled(int32_t inNumber) const;
    const VShortcut* FindShortcut(int32_t inCommand) const;

    static constexpr int32_t kMarkWidth = 22; // rows begin with room for a mark
    // Rows have a common look: this fills one that is selected, and sets font and colour for its text.
    static void BeginRow(VPainter& ioPainter, const VRect& inRow, bool inSelected, bool inEnabled);
    static void DrawSymbol(VPainter& ioPainter, UniChar inSymbol, const VRect& inBox); // of the font "%Menu"

protected:
    void SendMessage(int32_t inCommand, int32_t inArgument = 0); // may end the menu

    VStr<255> fTitle;
    bool fShowsLetters = false;

private:
    friend class VTextMenu; // takes its command from its resource

    VFrameRef fOwner;
    int32_t fCommand;
};

} // namespace oldpack
