// The base of all controls. A control shows and changes the value of a command: every control of one command shows the
// same, and is enabled while the command is. What the user does with it sends the command's number up to whoever
// carries commands out.
//
//     auto& bold = bar.Make<VCheckBox>(kBoldCommand);   // its command is found by its number
//     bold.SetBoundsRect({10, 10, 120, 20});
//
// Controls are also made from resources, which know their place, their title and their command; another command number
// can be given instead. A missing resource leaves a small control without a command.
#pragma once

#include "controls/VCommand.h"
#include "views/VView.h"

#include <functional>

namespace oldpack {

class VControl : public VView, protected VCommandObserver {
public:
    explicit VControl(VView* inParent, int32_t inCommand = 0);
    ~VControl() override;

    void SetCommand(int32_t inNumber); // 0, or one that nobody knows: none
    VCommand* GetBoundCommand() const { return fCommand; }
    void GetCommandValueText(VString& outText) const; // empty without a command
    bool IsUsable() const { return fCommand && fCommand->GetState() && IsEnabled(); }

    void SetVisible(bool inVisible) override;
    bool MouseDown(VClic& ioClick) override;
    bool CanTakeFocus() const override { return VView::CanTakeFocus() && IsUsable(); }

    // The tip: the command's name and shortcut, once the mouse has rested on the control.
    void Idle(bool inPrepare) override;
    void MouseMoved(const VPoint& inPoint, bool inEntered) override;
    void MouseLeft() override;
    void Activate(bool inActive) override {
        if (!inActive && fTip != Tip::kNone) EndTip();
    }
    void SetShowsTips(bool inShows) { fTip = inShows ? Tip::kNone : Tip::kNever; }

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override; // a copy has the same command
    template <typename T>
    T* CloneAs(VView& inParent, VPainter* inPainter) const {
        T& copy = inParent.Make<T>();
        static_cast<VControl&>(copy).CopyFrom(*this, inPainter);
        return &copy;
    }

    // The command, as it tells of itself.
    void CommandValueChanged(VRedraw inWhen) override;
    void CommandStateChanged(uint8_t inState, VRedraw inWhen) override;
    void CommandGone() override;

    int32_t GetValue() const { return fCommand ? fCommand->GetValueLong() : 0; }
    // Sends the command's number. The control may be gone afterwards.
    intptr_t SendCommand(intptr_t inArgument = 0);
    // Follows a press until the button is released and tells each time the mouse leaves the control or comes back; the
    // first call is made at once. Answers whether it was released inside.
    bool TrackPress(const std::function<void(bool inInside)>& inShow);
    void EndTip(); // something was done with the control

private:
    enum class Tip : uint8_t { kNone, kWaiting, kShown, kDone, kNever };

    void Bind(VCommand* inCommand);
    void ShowTip();

    VCommand* fCommand = nullptr;
    Tip fTip = Tip::kNone;
    int64_t fTipStart = 0; // in ticks
};

} // namespace oldpack
