// An area of the plug-in as its package sees it: something that takes the host's events until the package deletes it.
// What it shows, and in which window, is its own business.
#pragma once

#include "Interface/QoHost.h"

namespace oldpack {

enum VAreaKind : int32_t {
    kNoArea = 0,
    kDesignArea = 1,    // while a form is edited
    kRuntimeArea = 2,   // on a form
    kOffscreenArea = 3, // made by a command, without a form
    kOutputArea = 4,    // on a form that is only shown
    kPrintingArea = 5,  // on a form that is printed
};

class VArea {
public:
    explicit VArea(VAreaKind inKind) : fKind(inKind) {}
    virtual ~VArea() = default;
    VArea(const VArea&) = delete;
    VArea& operator=(const VArea&) = delete;

    VAreaKind GetKind() const { return fKind; }
    QoAreaRef GetRef() const { return fRef; } // from when the package took the area over until it lets it go

    // The area answers in the event record.
    virtual void HandleAreaEvent(QoAreaBlock& ioBlock) = 0;

    // Whether it agreed to the close request that it was just sent.
    virtual bool IsClosed() const { return true; }

    // Its last call before it is deleted, unless it was a close request.
    virtual void Close() = 0;

private:
    friend class VPackage;

    VAreaKind fKind;
    QoAreaRef fRef = 0;
};

} // namespace oldpack
