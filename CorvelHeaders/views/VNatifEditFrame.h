// The one line of text in a control that is typed into. It leaves to the control what ends the typing: Tab, Return and
// the keys that go up and down. Undo brings back the value of the control's command.
#pragma once

#include "views/VFrameTextEdit.h"

#include <memory>

namespace oldpack {

class VControl;
class VInputFilter;

class VNatifEditFrame : public VFrameTextEdit {
public:
    VNatifEditFrame(VControl& inControl, const VRect& inBounds);

    void SetInputFilter(std::shared_ptr<const VInputFilter> inFilter) { fFilter = std::move(inFilter); }
    const std::shared_ptr<const VInputFilter>& GetInputFilter() const { return fFilter; }
    void LoadFromCommand();

    // The control has the focus for it, and a copy of the control has a field of its own.
    VFocusMgr* GetFocusManager() const override { return nullptr; }
    bool HasFocus() const override;
    bool RequestFocus() override;
    VFrame* Clone(VView&, VPainter*) const override { return nullptr; }
    void MouseMoved(const VPoint& inPoint, bool inEntered) override;
    void MouseLeft() override;

    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    KeyAnswer HandleKey(VKeySwitch& ioKey); // past the filter
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;
    uint32_t GetEditCommandsMask() const override;
    bool HandlesUndo() const override { return IsModified(); }

protected:
    void Changed() override;

private:
    VControl& fControl;
    std::shared_ptr<const VInputFilter> fFilter;
};

} // namespace oldpack
