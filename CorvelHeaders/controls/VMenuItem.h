// The rows of a text menu. Each has the number of a command, by which it is enabled and checked, and which is sent when
// it is chosen.
#pragma once

#include "controls/VMenu.h"
#include "graphics/VIcon.h"

namespace oldpack {

// The widest of what stands in each column of a menu.
struct VMenuColumns {
    int32_t icon = 0;
    double text = 0, end = 0;

    int32_t GetTextLeft() const;
    int32_t GetWidth() const;
};

class VMenuItem {
public:
    explicit VMenuItem(const VMenu& inMenu, int32_t inCommand = 0) : fMenu(inMenu), fCommand(inCommand) {}
    virtual ~VMenuItem() = default;

    int32_t GetCommandNumber() const { return fCommand; }
    int32_t GetArgument() const { return fArgument; } // of the command's message
    void SetArgument(int32_t inArgument) { fArgument = inArgument; }
    // Shows the command's value, and flips it. Members of a group always do.
    bool IsCheckable() const { return fIsCheckable; }
    void SetCheckable(bool inCheckable) { fIsCheckable = inCheckable; }

    virtual bool IsSeparator() const { return false; }
    virtual bool IsEnabled() const { return fMenu.IsEnabled() && fMenu.IsCommandEnabled(fCommand); }
    virtual void GetText(VString& outText) const { outText.ClearText(false); }
    virtual VMenu* GetSubMenu() const { return nullptr; }

    virtual int32_t Measure(VPainter& ioPainter, VMenuColumns& ioColumns) const = 0; // answers its height
    // The letter is the place of the one to underline; -1 for none.
    virtual void Draw(VPainter& ioPainter, const VRect& inRow, const VMenuColumns& inColumns, bool inSelected,
                      int32_t inLetter) const = 0;

protected:
    const VMenu& fMenu;

private:
    int32_t fCommand;
    int32_t fArgument = 0;
    bool fIsCheckable = false;
};

class VMenuItemLine : public VMenuItem {
public:
    using VMenuItem::VMenuItem;

    bool IsSeparator() const override { return true; }
    bool IsEnabled() const override { return false; }
    int32_t Measure(VPainter& ioPainter, VMenuColumns& ioColumns) const override;
    void Draw(VPainter& ioPainter, const VRect& inRow, const VMenuColumns& inColumns, bool inSelected,
              int32_t inLetter) const override;
};

class VMenuItemText : public VMenuItem {
public:
    VMenuItemText(const VMenu& inMenu, int32_t inCommand, const VString& inText)
        : VMenuItem(inMenu, inCommand), fText(inText) {}
    void SetIcon(std::unique_ptr<const VIcon> inIcon) { fIcon = std::move(inIcon); }

    void GetText(VString& outText) const override { outText.FromString(fText); }
    int32_t Measure(VPainter& ioPainter, VMenuColumns& ioColumns) const override;
    void Draw(VPainter& ioPainter, const VRect& inRow, const VMenuColumns& inColumns, bool inSelected,
              int32_t inLetter) const override;

protected:
    void GetCommandName(VString& outText) const;
    // What stands at the end of the row: the command's shortcut.
    virtual double MeasureEnd(VPainter& ioPainter) const;
    virtual void DrawEnd(VPainter& ioPainter, const VRect& inBox) const;

private:
    UniChar GetMark() const; // of the font "%Menu"; 0 for none

    VStr<255> fText;
    std::unique_ptr<const VIcon> fIcon; // null for none
};

// Its text is the command's name.
class VMenuItemName : public VMenuItemText {
public:
    VMenuItemName(const VMenu& inMenu, int32_t inCommand) : VMenuItemText(inMenu, inCommand, VStr<1>()) {}
    void GetText(VString& outText) const override { GetCommandName(outText); }
};

// Opens a menu. Without a command, that is always possible.
class VMenuItemSub : public VMenuItemText {
public:
    VMenuItemSub(const VMenu& inMenu, int32_t inCommand, const VString& inText, std::shared_ptr<VMenu> inSubMenu)
        : VMenuItemText(inMenu, inCommand, inText), fSubMenu(std::move(inSubMenu)) {}

    bool IsEnabled() const override;
    VMenu* GetSubMenu() const override { return fSubMenu.get(); }

protected:
    double MeasureEnd(VPainter& ioPainter) const override;
    void DrawEnd(VPainter& ioPainter, const VRect& inBox) const override;

private:
    std::shared_ptr<VMenu> fSubMenu;
};

// Its text is the title of the menu, or the name of the command when that has none.
class VMenuItemSubText : public VMenuItemSub {
public:
    VMenuItemSubText(const VMenu& inMenu, int32_t inCommand, std::shared_ptr<VMenu> inSubMenu)
        : VMenuItemSub(inMenu, inCommand, VStr<1>(), std::move(inSubMenu)) {}
    void GetText(VString& outText) const override;
};

} // namespace oldpack
