// A text field for the command's value. What was typed is handed over with Return, or when the focus leaves: the value
// is set and the command sent, and who carries it out answers 0 to refuse it. The old text then comes back, and the
// focus stays.
#pragma once

#include "controls/VControl.h"
#include "controls/VInputFilter.h"
#include "views/VNatifEditFrame.h"

namespace oldpack {

// A control that can be typed into. Edit boxes and drop-downs are such controls.
class VEditControl : public VControl {
public:
    void SetInputFilter(std::shared_ptr<const VInputFilter> inFilter);
    VNatifEditFrame* GetField() const { return fField; } // null while it can't be typed into
    bool Commit();                                       // false when it was refused

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    bool DispatchClick(VClic& ioClick) override;
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;
    bool CanFocusLeave() override { return Commit(); }
    void GainFocus() override;
    void LoseFocus(VFrame* inNext) override;
    void ComposeText(const VString& inText, int32_t inCaret) override;
    void MarkModified() override;
    bool AcceptsScrapFlavour(VCode inType) const override;
    uint32_t GetEditCommandsMask() const override;
    bool HandlesUndo() const override;

protected:
    using VControl::VControl;
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;
    void CommandValueChanged(VRedraw inWhen) override;
    void RemoveChild(VFrame& inChild) override;

    void SetHasField(bool inHas);
    virtual VRect GetContentRect() const = 0; // where the text is, within the control
    void DrawFrame(VPainter& ioPainter);
    // Return and Escape hand over or take back what was typed. The keys then go where they go by default: into a
    // document, if there is one.
    KeyAnswer EndTyping(const VKeySwitch& inKey);
    bool LeaveBy(const VKeySwitch& inTab); // false when there is no other control beside it

private:
    VNatifEditFrame* fField = nullptr; // a child
};

class VEditBox : public VEditControl {
public:
    explicit VEditBox(VView* inParent, int32_t inCommand = 0);
    VEditBox(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XEDT'

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VEditBox>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;

protected:
    VRect GetContentRect() const override { return {6, 2, GetWidth() - 12, GetHeight() - 4}; }
};

} // namespace oldpack
