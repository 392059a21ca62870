// Controls that pop up a menu: a button with a title or an icon, and choosers that show the command's value as a
// swatch.
#pragma once

#include "controls/VControl.h"
#include "graphics/VIcon.h"

namespace oldpack {

class VMenu;
class VTextMenu;
class VMenuItem;

class VMenuButton : public VControl {
public:
    explicit VMenuButton(VView* inParent, int32_t inCommand = 0) : VControl(inParent, inCommand) {}
    VMenuButton(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XMBU'

    const std::shared_ptr<VMenu>& GetMenu() const { return fMenu; } // may be null

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VMenuButton>(inParent, inPainter);
    }
    VCode GetKindCode() const override { return "XMBU"_code; }
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    void MouseMoved(const VPoint& inPoint, bool inEntered) override;
    void MouseLeft() override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    void DrawWithIcon(VPainter& ioPainter);

    std::shared_ptr<VMenu> fMenu;
    std::shared_ptr<const VIcon> fIcon; // in place of the title; below it the command's colour
    bool fIsOpen = false, fIsUnderMouse = false;
};

// The base of the choosers.
class VMenuChooser : public VControl {
public:
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    bool CanTakeFocus() const override { return false; }

protected:
    explicit VMenuChooser(VView* inParent, int32_t inCommand) : VControl(inParent, inCommand) {}
    VMenuChooser(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand); // an 'XCCH'

    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    virtual void DrawSwatch(VPainter& ioPainter, const VRect& inRect) = 0; // the command has a value
    virtual void PopUp(const VRect& inBeside) = 0;                         // on the desktop
    static void DrawSwatchText(VPainter& ioPainter, const VRect& inRect, const VString& inText);

private:
    std::shared_ptr<const VIcon> fIcon; // null for none
};

// A colour as painters have it, 0x00BBGGRR, or with a top byte of its own the index of one of the command's choices.
class VColorChooser : public VMenuChooser {
public:
    explicit VColorChooser(VView* inParent, int32_t inCommand = 0) : VMenuChooser(inParent, inCommand) {}
    VColorChooser(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0)
        : VMenuChooser(inParent, inFile, inID, inCommand) {}
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VColorChooser>(inParent, inPainter);
    }

protected:
    void DrawSwatch(VPainter& ioPainter, const VRect& inRect) override;
    void PopUp(const VRect& inBeside) override;
};

// 1 for no pattern; from 2 on, the patterns of the library's list.
class VPatternChooser : public VMenuChooser {
public:
    explicit VPatternChooser(VView* inParent, int32_t inCommand = 0) : VMenuChooser(inParent, inCommand) {}
    VPatternChooser(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0)
        : VMenuChooser(inParent, inFile, inID, inCommand) {}
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VPatternChooser>(inParent, inPainter);
    }

protected:
    void DrawSwatch(VPainter& ioPainter, const VRect& inRect) override;
    void PopUp(const VRect& inBeside) override;
};

// A width in pixels, from the arguments of its menu's items; 0 is shown as the item that has it.
class VLineWidthChooser : public VMenuChooser {
public:
    explicit VLineWidthChooser(VView* inParent, int32_t inCommand = 0) : VMenuChooser(inParent, inCommand) {}
    VLineWidthChooser(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0);
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VLineWidthChooser>(inParent, inPainter);
    }

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    void DrawSwatch(VPainter& ioPainter, const VRect& inRect) override;
    void PopUp(const VRect& inBeside) override;

private:
    const VMenuItem* FindItem(int32_t inWidth) const; // null for none

    std::shared_ptr<VTextMenu> fMenu;
};

} // namespace oldpack
