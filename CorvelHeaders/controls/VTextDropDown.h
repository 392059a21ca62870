// A control that shows the command's value and opens a list of its choices (VCommand::SetChoiceList). It can be typed
// into, too; what is typed finds its place in the open list.
//
//     auto& size = bar.Make<VTextDropDown>(kSizeCommand);
//     size.SetEditable(true);
//     size.SetInputFilter(std::make_shared<VPositiveRealInputFilter>());
#pragma once

#include "controls/VEditBox.h"

namespace oldpack {

class ControlResource;

class VTextDropDown : public VEditControl {
public:
    explicit VTextDropDown(VView* inParent, int32_t inCommand = 0);
    VTextDropDown(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XDRP'

    void SetEditable(bool inEditable) { SetHasField(inEditable); }
    void SetListsFonts(bool inFonts); // those of the machine, each with a sample
    bool HasList() const;

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VTextDropDown>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    void WheelStep(VClic&) override {}

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    VRect GetContentRect() const override;

private:
    friend class VDropWindow; // the open list

    void ReadChoices(const ControlResource& inResource, VResourceFile& inFile);
    VRect GetArrowRect() const;
    void DrawContent(VPainter& ioPainter, const VRect& inRect); // where there is no field
    bool OpensList(const VKeySwitch& inKey) const;
    void OpenList(const VKeySwitch* inFirst = nullptr);                  // a key that is typed there at once
    std::optional<platform::Event> PopUpList(const VKeySwitch* inFirst); // answers what is still to be handled
    void TakeChoice(int32_t inChoice);
    void ApplyListSelection(int32_t inChoice); // in the field
    KeyAnswer TypeInField(VKeySwitch& ioKey);  // and completes what is typed
    int32_t FindShown() const;                 // the choice that the command has
    int32_t FindTyped() const;                 // the choice that begins with it; 0 for none

    int32_t fVisibleLines = 5;
    bool fListsFonts = false;
    bool fIsOpen = false;
};

} // namespace oldpack
