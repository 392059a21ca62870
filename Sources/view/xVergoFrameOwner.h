// What a document view needs of the area in which it stands, beside what its document knows of that.
#pragma once

#include "Interface/QoHost.h"

class xVergoFrameOwner {
public:
    virtual ~xVergoFrameOwner() = default;

    virtual int32_t ExecuteCommand(int32_t inCommand, int32_t inArgument = 0) = 0; // answers a code
    virtual bool IsCommandEnabled(int32_t inCommand) const = 0;                    // or has a host program disabled it?
    virtual bool HasNewFocus() const = 0; // from another field of the form, by the click that is being handled
    virtual void SetDropInfo(const QoDrag& inDrag) = 0; // the host's variables that it carries
};
