// A control with an arrow that opens a list of its command's choices (VCommand::SetChoiceList). It can be typed into,
// too; what is typed finds its place in the open list. What a choice looks like is up to the kind of drop-down.
#pragma once

#include "controls/VEditBox.h"

namespace oldpack {

class VTextDropDownList;
class VViewScroller;

class VDropDown : public VEditControl {
public:
    void SetEditable(bool inEditable) { SetHasField(inEditable); }
    bool HasList() const;

    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    void WheelStep(VClic&) override {}

protected:
    explicit VDropDown(VView* inParent, int32_t inCommand) : VEditControl(inParent, inCommand) { SetFocusable(true); }

    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    VRect GetContentRect() const override;
    virtual void DrawContent(VPainter& ioPainter, const VRect& inRect) = 0; // where there is no field
    virtual VTextDropDownList& CreateListView(VViewScroller& ioScroller, const VArrayValue& inChoices) = 0;
    int32_t FindShown() const; // the choice that the command has; 0 for none

    int32_t fVisibleLines = 5;

private:
    friend class VDropWindow; // the open list

    VRect GetArrowRect() const;
    bool OpensList(const VKeySwitch& inKey) const;
    // Whoever gives up the list goes on where the keys were. The first key is typed there at once.
    void OpenList(bool inHadFocus, const VKeySwitch* inFirst = nullptr);
    std::optional<platform::Event> PopUpList(bool inHadFocus, const VKeySwitch* inFirst); // what is still to be handled
    void TakeChoice(int32_t inChoice);
    void ApplyListSelection(int32_t inChoice); // in the field
    KeyAnswer TypeInField(VKeySwitch& ioKey);  // and completes what is typed
    int32_t FindTyped() const;                 // the choice that begins with it; 0 for none

    bool fIsOpen = false;
};

} // namespace oldpack
