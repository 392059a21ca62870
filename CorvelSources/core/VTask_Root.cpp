/*
 * Keeps a task's messages in a queue that owns them and hands them out in the order they came, and
 * passes idle time to the frames that are shown.
 */
#include "core/VTask_Root.h"

#include "views/VFrame.h"

#include <vector>

namespace oldpack {

void VTask_Root::PostMessage(std::unique_ptr<VMessage> inMessage) {
    if (VCHECK(!inMessage->Answered())) fMessages.push_back(std::move(inMessage));
}

std::unique_ptr<VMessage> VTask_Root::GetNextMessage() {
    if (fMessages.empty()) return nullptr;
    std::unique_ptr<VMessage> message = std::move(fMessages.front());
    fMessages.pop_front();
    return message;
}

void VTask_Root::IdleObjects() {
    // Idling can change fObjects, so the loop runs over a copy and looks each frame up again
    // before touching it.
    const std::vector<VFrame*> frames(fObjects.begin(), fObjects.end());
    for (VFrame* frame : frames)
        if (FindObject(frame) && frame->IsShown()) frame->IdleTree(false);
}

bool VTask_Root::Step() { return VCHECK(!"a task without an event loop has a step of its own"); }

} // namespace oldpack
