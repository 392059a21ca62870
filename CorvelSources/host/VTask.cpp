/*
 * Runs a task in a host process of its own. Run starts the process and waits until OnStart is
 * done; RunProcess then handles events or steps until the state reaches kStopped or the host
 * aborts it. Both sides share the process number, where 0 means that no process runs, and Stop
 * waits for that 0.
 */
#include "host/VTask.h"

#include "HostCalls.h"
#include "views/VWindow.h"

namespace oldpack {

VEngineTaskRunner* VEngineTaskRunner::gCurrent = nullptr;

// Only one start is under way at a time; others wait here for their turn.
VEngineTaskRunner::VEngineTaskRunner(VTask& inTask) : fTask(inTask) {
    while (gCurrent) gEngine->DelayProcess(-1);
    gCurrent = this;
}

VTask::VTask(VObject* inOwner, const VString* inName, int32_t inStackSize, bool inLocal, bool inHasLoop)
    : VTask_Root(inOwner, inStackSize ? inStackSize : kStackSize, inHasLoop), fProcess(std::make_shared<QoProcess>(0)) {
    if (inLocal) fName.AppendUniChar(u'$');
    if (inName) fName.AppendString(*inName);
}

void VTask::Run() {
    // The runner lives on this stack, so Run must not return before the new process has finished
    // with it.
    VEngineTaskRunner runner(*this);
    *fProcess = gEngine->NewProcess(fName, GetID(), RunProcess, &runner);
    if (!*fProcess) return;
    // Windows added before the start had no process to be given to, as TakeWindow skips them while
    // the number is 0.
    for (const VFrame* frame : fObjects) TakeWindow(*frame);
    while (!runner.fStarted) gEngine->DelayProcess(-1);
}

void VTask::RunProcess(void* inRunner) {
    auto* runner = static_cast<VEngineTaskRunner*>(inRunner);
    VTask& task = runner->fTask;
    // The copy keeps the number alive even if the task is deleted in the meantime.
    const std::shared_ptr<QoProcess> process = task.fProcess;
    task.OnStart();
    runner->fStarted = true;
    while (VEngineTaskRunner::gCurrent == runner) gEngine->DelayProcess(-1);

    while (task.fState < kStopped) {
        if (task.HasLoop()) {
            task.TakeEvent();
        } else {
            gEngine->DelayProcess(1);
            if (!task.Step()) break;
        }
        if (Ask(kQoIsProcessAborted).flag1) task.fState = kStopped;
    }

    task.OnEnd();
    if (*process) { // the task has not deleted itself
        *process = 0;
        if (task.fDeleteWhenDone) delete &task;
    }
    Ask(kQoEndProcess);
}

void VTask::TakeEvent() {
    QoEventRecord event;
    Ask(kQoWaitProcessEvent, {.param2 = fEventDelay});
    // A zero in param2 means that there is an event to handle.
    if (!Ask(kQoGetProcessEvent, {.pointer = &event}).param2) HandleEvent(event);
}

void VTask::HandleEvent(const QoEventRecord& inEvent) {
    constexpr uint16_t kNothing = 0, kQuit = 33;
    if (inEvent.what == kQuit) fState = kStopped;
    if (inEvent.what != kNothing) return;
    OnNullEvent();
    IdleObjects();
}

void VTask::TakeWindow(const VFrame& inFrame) {
    const VWindow* window = inFrame.GetParentWindow();
    if (window && *fProcess) Ask(kQoSetWindowProcess, {.handle = window->GetWindowRef(), .param1 = *fProcess});
}

void VTask::AddObject(VFrame* inFrame) {
    VTask_Root::AddObject(inFrame);
    TakeWindow(*inFrame);
}

void VTask::ShowOwnedWindows(bool inShow) {
    for (const VFrame* frame : fObjects)
        if (VWindow* window = frame->GetParentWindow()) window->SetVisible(inShow);
}

void VTask::Stop() {
    VTask_Root::Stop();
    const std::shared_ptr<QoProcess> process = fProcess;
    // A task that stops itself only sets the state; waiting here for its own end would never
    // finish.
    if (!*process || *process == gEngine->CurrentProcessNumber()) return;
    Wake();
    while (*process) gEngine->DelayProcess(-1);
}

void VTask::Sleep(int32_t inMilliseconds) {
    // Milliseconds become ticks of a sixtieth of a second, rounded down: 1000 gives 60, 16 gives
    // 0. The 64-bit product can't overflow.
    Ask(kQoDelayProcess, {.param1 = *fProcess, .param2 = int32_t(inMilliseconds * int64_t(6) / 100)});
}

void VTask::Wake() { Ask(kQoWakeProcess, {.param1 = *fProcess}); }
void VTask::Suspend() { Ask(kQoSuspendProcess, {.param1 = *fProcess}); }

VFloaterTask::VFloaterTask(VWindow& inWindow) : VTask(&inWindow, &inWindow.GetTitle(), kStackSize, true, true) {
    fEventDelay = 10;
    VTask::AddObject(&inWindow);
}

void VFloaterTask::OnNullEvent() {
    // Once its last window is gone, the task ends itself.
    if (!CountObjects()) fState = kStopped;
}

} // namespace oldpack
