// Check boxes and radio buttons. The command's value is 0 for off, 1 for on, and 2 where it is on for a part only.
// Radio buttons belong together when their commands form a group.
#pragma once

#include "controls/VControl.h"

namespace oldpack {

class VCheckRadioButton : public VControl {
public:
    void SetThreeStates(bool inThree) { fThreeStates = inThree; } // a click on "on" leads to "mixed"

    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override; // the space bar clicks

protected:
    VCheckRadioButton(VView* inParent, bool inIsRadio, int32_t inCommand);
    VCheckRadioButton(VView* inParent, bool inIsRadio, VResourceFile& inFile, int16_t inID, int32_t inCommand);

    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    int32_t GetNextValue() const;
    void TakeNextValue();

    bool fIsRadio;
    bool fThreeStates = false;
    bool fPressed = false;
};

class VCheckBox : public VCheckRadioButton {
public:
    explicit VCheckBox(VView* inParent, int32_t inCommand = 0) : VCheckRadioButton(inParent, false, inCommand) {}
    VCheckBox(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0) // an 'XCHK'
        : VCheckRadioButton(inParent, false, inFile, inID, inCommand) {}
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VCheckBox>(inParent, inPainter);
    }
};

class VRadioButton : public VCheckRadioButton {
public:
    explicit VRadioButton(VView* inParent, int32_t inCommand = 0) : VCheckRadioButton(inParent, true, inCommand) {}
    VRadioButton(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0) // an 'XCHK'
        : VCheckRadioButton(inParent, true, inFile, inID, inCommand) {}
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VRadioButton>(inParent, inPainter);
    }
};

} // namespace oldpack
