// What a document view needs of the area in which it stands, beside what its document knows of that.
#pragma once

#include "Interface/QoHost.h"
#include "core/VTypes.h"

class xVergoFrameOwner {
public:
    virtual ~xVergoFrameOwner() = default;

    virtual int32_t ExecuteCommand(int32_t inCommand, int32_t inArgument = 0) = 0; // answers a code
    virtual uint32_t GetEditCommandsMask() const = 0; // what can be done to its document: VEditCommands
    virtual bool AcceptsScrapFlavour(oldpack::VCode inType) const = 0;
    virtual bool HasNewFocus() const = 0; // from another field of the form, by the click that is being handled
    virtual bool IsAsked() const = 0;     // what the host's program does now, a person has chosen
    virtual void SetDropInfo(const QoDrag& inDrag) = 0; // the host's variables that it carries
};
