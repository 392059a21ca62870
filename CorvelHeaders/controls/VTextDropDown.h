// A control that shows the command's value and opens a list of its choices (VCommand::SetChoices). It can be typed
// into, too; what is typed finds its place in the open list.
//
//     auto& size = bar.Make<VTextDropDown>(kSizeCommand);
//     size.SetEditable(true);
//     size.SetInputFilter(VNumberInputFilter::Make(VNumberInputFilter::kPositiveReal));
#pragma once

#include "controls/VEditBox.h"

namespace oldpack {

class VTextDropDownList;

class VTextDropDown : public VEditControl {
public:
    explicit VTextDropDown(VView* inParent, int32_t inCommand = 0);
    VTextDropDown(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XDRP'

    void SetEditable(bool inEditable) { fEditable = inEditable; }
    void SetVisibleLines(int32_t inLines) { fVisibleLines = inLines; }
    void SetListsFonts(bool inFonts) { fListsFonts = inFonts; } // each is written in itself
    bool HasChoices() const;

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VTextDropDown>(inParent, *this, inPainter);
    }
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    bool CanFocusLeave() override { return fOpen || Commit(); }
    void Activate(bool inActive) override;
    void AdjustCursor(const VPoint& inPoint) override;
    void WheelStep(VClic&) override {}

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    bool CanBeTypedInto() const override { return fEditable; }
    VRect GetFieldRect() const override;

private:
    // While the list is open. The list tells what happens in it.
    struct OpenList {
        VTextDropDownList* list = nullptr;
        bool done = false, cancelled = false;
    };
    friend class VTextDropDownList;
    void ChoiceMoved();    // in the list
    void ChoiceReleased(); // the mouse button was, in the list

    void ReadChoices(VResourceFile& inFile, std::span<const uint8_t> inResource);
    VRect GetArrowRect() const;
    VRect GetListRect() const; // on the desktop
    void Open(bool inByArrow);
    void RunList(OpenList& ioOpen);
    void TakeChoice();
    void FindTyped();

    OpenList* fOpen = nullptr; // null while it is closed
    int32_t fVisibleLines = 5;
    bool fEditable = false, fListsFonts = false;
    bool fArrowPressed = false;
};

} // namespace oldpack
