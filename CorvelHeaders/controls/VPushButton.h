// A button with a title, an icon or both. It sends its command when it is pressed; it can do so again and again while
// it is held, stay down until it is pressed once more, or be one of a group of which one is down:
//
//     auto& left = bar.Make<VPushButton>(file, kLeftButton);
//     left.SetGroupCommand(kAlignment);   // its value is the command number of the button that is down
#pragma once

#include "controls/VControl.h"
#include "graphics/VIcon.h"

#include <array>

namespace oldpack {

class VPushButton : public VControl {
public:
    explicit VPushButton(VView* inParent, int32_t inCommand = 0) : VControl(inParent, inCommand) {}
    VPushButton(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand = 0); // an 'XBUT'
    ~VPushButton() override;

    void SetRepeats(bool inRepeats) { fRepeats = inRepeats; }
    void SetStaysDown(bool inStays) { fStaysDown = inStays; }
    void SetGroupCommand(int32_t inNumber);                       // the buttons of a group lie in one view
    void SetRollover(bool inRollover) { fRollover = inRollover; } // as on tool bars: flat until the mouse is over it

    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        return CloneAs<VPushButton>(inParent, inPainter);
    }
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override; // the space bar presses
    void MouseMoved(const VPoint& inPoint, bool inEntered) override;
    void MouseLeft() override;

protected:
    void CopyFrom(const VFrame& inSource, VPainter* inPainter) override;

private:
    enum IconRole : uint8_t { kNormalIcon, kDownIcon, kMixedIcon, kDisabledIcon };
    using Icons = std::array<std::unique_ptr<VIcon>, 4>;

    // The group's command tells the button whether it is the chosen one. Its own command then says the same.
    struct GroupLink : VCommandObserver {
        explicit GroupLink(VPushButton& inButton) : button(inButton) {}
        void CommandValueChanged(VRedraw inWhen) override { button.FollowGroup(inWhen); }
        void CommandGone() override { command = nullptr; }

        VPushButton& button;
        VCommand* command = nullptr;
    };

    void LoadIcons(VResourceFile& inFile, int16_t inID, bool inIsList);
    const VIcon* GetIcon(IconRole inRole) const { return fIcons ? (*fIcons)[inRole].get() : nullptr; }
    void JoinGroup(VCommand* inCommand);
    int32_t GetDrawnState() const;
    void DrawIcon(VPainter& ioPainter, int32_t inState);
    void ShowPressed(bool inPressed);
    void Push();
    void PressRepeatedly();
    void PressGroup();
    void FollowGroup(VRedraw inWhen);
    void Choose();
    VPushButton* FindInGroup(const VPoint& inInParent) const;

    std::shared_ptr<const Icons> fIcons;
    GroupLink fGroup{*this};
    bool fRepeats = false, fStaysDown = false, fRollover = false;
    bool fHasFace = true, fSmallTitle = false;
    bool fUnderMouse = false, fPressed = false;
};

} // namespace oldpack
