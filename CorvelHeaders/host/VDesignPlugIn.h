// An area in the host's form editor: a label that tells which field keeps the document, or how to give it one.
#pragma once

#include "host/VFormArea.h"

namespace oldpack {

class VDesignPlugIn : public VFormArea {
public:
    VDesignPlugIn(int32_t inRoutine, const QoAreaBlock& inBlock) : VFormArea(kDesignArea, inRoutine, inBlock) {}

    void HandleAreaEvent(QoAreaBlock& ioBlock) override;
    void Close() override {}

    // How it stands with the field: the numbers of the messages.
    enum State : int32_t {
        kNoFields, // the plug-in keeps nothing in fields
        kBound,
        kNeedsAnyField, // the one there is has another type
        kNeedsPictureField,
        kNeedsBlobField,
        kUnbound, // there is none
        kUnboundPicture,
        kUnboundBlob,
    };
    State GetState();
    void BuildLabel(VString& outLabel);

private:
    void Draw(const QoAreaBlock& inBlock);
};

} // namespace oldpack
