// An area in the host's form editor: a label that tells which field keeps the document, or how to give it one.
#pragma once

#include "Platform/Memory.h"
#include "host/VFormArea.h"

namespace oldpack {

// What the user of the form editor can set for an area: a dialog. This one says that there is nothing; a plug-in
// derives its own from it.
class VPlugInProperties : public VObject {
public:
    virtual void Run();
    platform::Buffer TakeResult() { return std::move(fResult); }

protected:
    platform::Buffer fResult; // empty for nothing; otherwise as VPlugInDocMgr::CanRead wants it
};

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

protected:
    virtual std::unique_ptr<VPlugInProperties> CreateProperties() { return std::make_unique<VPlugInProperties>(); }

private:
    void EditProperties(QoEventRecord& ioEvent);
    void Draw(const QoAreaBlock& inBlock);
};

} // namespace oldpack
