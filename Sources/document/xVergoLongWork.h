// Work on a document that takes a while: it tells of its progress, and its user may stop it with Escape.
//
//     const int32_t result = document.GetWork().Run([&] {
//         const VProgressCallBack progress = document.GetWork().NewProgress(kReplacingProgress, size);
//         ...
//         if (progress) progress(done); // which doesn't return when the user has stopped it
//         return kDone;
//     });
//     if (result == kStopped) ... // what it did until then is for the caller to take back
#pragma once

#include "core/VProgressCallBack.h"
#include "document/xVergoOwner.h"
#include "text/xVergoResults.h"
#include "views/VCursor.h"

#include <utility>

class xVergoLongWork {
public:
    explicit xVergoLongWork(xVergoOwner& ioOwner) : fOwner(ioOwner) {}

    template <typename Work>
    int32_t Run(Work inWork); // int32_t inWork(); answers that, or kStopped
    bool IsStoppable() const { return fIsStoppable; }
    bool SetStoppable(bool inOn) { return std::exchange(fIsStoppable, inOn); } // answers whether it was

    oldpack::VProgressCallBack NewProgress(xVergoProgressText inText, int32_t inTotal); // may be null

    struct Stopped {}; // is thrown

private:
    xVergoOwner& fOwner;
    bool fIsStoppable = false;
};

template <typename Work>
int32_t xVergoLongWork::Run(Work inWork) {
    const bool wasStoppable = SetStoppable(true);
    const int32_t pointer = oldpack::gCursor->GetCurrentID();
    int32_t result;
    try {
        result = inWork();
    } catch (const Stopped&) {
        result = kStopped;
    }
    oldpack::gCursor->Set(pointer);
    fIsStoppable = wasStoppable;
    return result;
}
