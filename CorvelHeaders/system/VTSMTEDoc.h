// The document to which an input method delivers its text while a text field has the focus. At most one is active.
#pragma once

#include "core/VObject.h"

namespace oldpack {

class VTSMTEDoc : public VObject {
public:
    explicit VTSMTEDoc(bool inUseInputWindow) : fUseInputWindow(inUseInputWindow) {}
    ~VTSMTEDoc() override { Deactivate(); }
    VTSMTEDoc(const VTSMTEDoc&) = delete;
    VTSMTEDoc& operator=(const VTSMTEDoc&) = delete;

    void Activate();
    void Deactivate(); // what is still being composed is committed
    void SetUseInputWindow(bool inUse, bool inApply);

private:
    bool fUseInputWindow; // composes in a window of its own, not in place
};

} // namespace oldpack
