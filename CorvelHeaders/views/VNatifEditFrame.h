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
    VNatifEditFrame(VControl& inControl, const VRect& inBounds, std::shared_ptr<const VInputFilter> inFilter);

    void SetInputFilter(std::shared_ptr<const VInputFilter> inFilter) { fFilter = std::move(inFilter); }
    void LoadFromCommand();

    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    KeyAnswer HandleKey(VKeySwitch& ioKey); // past the filter
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override;
    uint32_t GetEditCommands() const override;
    bool OwnsUndo() const override { return IsModified(); }

private:
    VControl& fControl;
    std::shared_ptr<const VInputFilter> fFilter;
};

} // namespace oldpack
