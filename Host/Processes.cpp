/*
 * Runs the host's processes as stacks within one thread and switches between them with
 * swapcontext. The constructor takes the stack it is called on as the first process and offers the
 * rest to plug-ins. Start only prepares a stack; the process first runs when a Yield reaches it
 * through Next and SwitchTo. Its wakeTime decides when it may run: Suspend, Wake and Delay set it,
 * and Next compares it with the clock. A process that has ended stays in the list until another
 * stack calls Reap.
 */
#include "Host/Processes.h"

#include "Platform/desktop/Clock.h"
#include "Platform/files/Resources.h"

#include <algorithm>
#include <limits>
#include <pthread.h>
#include <sys/mman.h>
#include <system_error>
#include <ucontext.h>

#if defined(__has_feature)
#define HAS_ADDRESS_SANITIZER __has_feature(address_sanitizer) // clang's way to tell
#elif defined(__SANITIZE_ADDRESS__)
#define HAS_ADDRESS_SANITIZER 1 // and that of g++
#endif

#if HAS_ADDRESS_SANITIZER
#include <sanitizer/common_interface_defs.h>
#else
// Without the sanitizer these do nothing, so SwitchTo and Body need no cases of their own.
static void __sanitizer_start_switch_fiber(void**, const void*, size_t) {}
static void __sanitizer_finish_switch_fiber(void*, const void**, size_t*) {}
#endif

namespace host {

// Whatever a plug-in asks for, today's text libraries need more. Only what is touched costs memory.
constexpr size_t kStackSize = 8 << 20;

// Later than any real time, so that Next prefers every sleeping process to a suspended one.
constexpr int64_t kSuspended = std::numeric_limits<int64_t>::max();

struct Stack {
    uint8_t* lowest = nullptr;
    size_t size = 0;
    bool mapped = false;

    // The first process runs on the thread's own stack, which isn't ours to unmap.
    ~Stack() {
        if (mapped) munmap(lowest, size);
    }
};

struct Processes::Process {
    QoProcess number = 1;
    std::u16string name;
    QoProcedure procedure = nullptr;
    void* procedureContext = nullptr;
    Stack stack;
    ucontext_t context{};
    int64_t wakeTime = 0;                        // in ticks
    platform::ResourceFileRef resourceFile = -1; // its current one
    // Only a request: EndAll sets it, and the procedure has to ask for it and return by itself.
    bool aborted = false;
    bool ended = false;
};

// What a new stack finds when it begins to run.
static Processes* gStarting = nullptr;

Processes::Processes(Services& services) {
    auto& main = *fProcesses.emplace_back(std::make_unique<Process>());
    fCurrent = &main;
    pthread_attr_t attributes;
    if (pthread_getattr_np(pthread_self(), &attributes)) throw std::system_error(errno, std::generic_category());
    // FreeStack needs these bounds, and so does the sanitizer when SwitchTo comes back to this
    // stack.
    void* lowest = nullptr;
    pthread_attr_getstack(&attributes, &lowest, &main.stack.size);
    pthread_attr_destroy(&attributes);
    main.stack.lowest = static_cast<uint8_t*>(lowest);

    services.Offer(kQoNewProcess,
                   [this](QoCallBlock& block) { block.param1 = Start(block.procedure, block.pointer, block.name2); });
    services.Offer(kQoCurrentProcess, [this](QoCallExBlock& block) { block.param1 = Current(); });
    services.Offer(kQoYield, [this](QoCallExBlock&) { Yield(); });
    services.Offer(kQoYieldToAll, [this](QoCallExBlock&) { Yield(); });
    services.Offer(kQoSuspendProcess, [this](QoCallExBlock& block) { Suspend(block.param1); });
    services.Offer(kQoWakeProcess, [this](QoCallExBlock& block) { Wake(block.param1); });
    services.Offer(kQoDelayProcess, [this](QoCallExBlock& block) { Delay(block.param1, block.param2); });
    // Nothing happens to a process here but that its time passes.
    services.Offer(kQoWaitProcessEvent, [this](QoCallExBlock& block) { Delay(0, block.param2); });
    services.Offer(kQoGetProcessEvent, [](QoCallExBlock& block) {
        *static_cast<QoEventRecord*>(block.pointer) = {};
        block.param2 = 0;
    });
    // Here the desktop hands out the events of windows, whose process ever has them.
    services.Offer(kQoSetWindowProcess, [this](QoCallExBlock& block) { block.error = Exists(block.param1) ? 0 : -1; });
    services.Offer(kQoIsProcessAborted, [this](QoCallExBlock& block) { block.flag1 = fCurrent->aborted; });
    services.Offer(kQoEndProcess, [](QoCallExBlock&) {});
    services.Offer(kQoFreeStack, [this](QoCallExBlock& block) { block.param2 = FreeStack(); });
}

Processes::~Processes() = default;

// Answers 0 when there is no memory for a stack, and then the list is unchanged. Otherwise the new
// process is awake at once, but the caller runs on until it yields.
QoProcess Processes::Start(QoProcedure procedure, void* context, std::u16string name) {
    auto process = std::make_unique<Process>();
    void* memory = mmap(nullptr, kStackSize, PROT_READ | PROT_WRITE, MAP_PRIVATE | MAP_ANONYMOUS | MAP_STACK, -1, 0);
    if (memory == MAP_FAILED) return 0;
    process->stack.lowest = static_cast<uint8_t*>(memory);
    process->stack.size = kStackSize;
    // From here on the Stack owns the memory, so an early exit below gives it back.
    process->stack.mapped = true;
    process->number = ++fLastNumber;
    process->name = std::move(name);
    process->procedure = procedure;
    process->procedureContext = context;
    process->resourceFile = platform::CurrentResourceFile();
    // makecontext needs a context that getcontext has filled in. No uc_link is set, so Body must
    // not return.
    getcontext(&process->context);
    process->context.uc_stack.ss_sp = memory;
    process->context.uc_stack.ss_size = kStackSize;
    makecontext(&process->context, Body, 0);
    return fProcesses.emplace_back(std::move(process))->number;
}

QoProcess Processes::Current() const { return fCurrent->number; }

Processes::Process* Processes::Find(QoProcess process) const {
    if (!process) return fCurrent;
    const auto found = std::ranges::find(fProcesses, process, [](const auto& each) { return each->number; });
    return found == fProcesses.end() ? nullptr : found->get();
}

// The first one after the current that is awake; when none is, the one to wake next, once its time has come. When
// nobody is left who could wake another, one that was suspended goes on.
Processes::Process* Processes::Next() const {
    // The position is searched anew each time, because Reap moves the entries. With three
    // processes and the current one at 1, the loop looks at 2, 0 and then 1, so the current one
    // gets its turn last.
    const size_t current = size_t(std::ranges::find(fProcesses, fCurrent, [](const auto& each) { return each.get(); }) -
                                  fProcesses.begin());
    Process* next = nullptr;
    for (size_t i = 1; i <= fProcesses.size(); i++) {
        Process* process = fProcesses[(current + i) % fProcesses.size()].get();
        if (process->ended) continue;
        if (process->wakeTime <= platform::Ticks()) return process;
        if (!next || process->wakeTime < next->wakeTime) next = process;
    }
    // There is a next one here, because the first process never runs Body and so never ends. If it
    // wakes at tick 130 and it is 100 now, 30 ticks pass. For a suspended one the difference would
    // be without meaning.
    if (next->wakeTime != kSuspended) platform::LetTimePass(next->wakeTime - platform::Ticks());
    return next;
}

void Processes::Yield() {
    Process& next = *Next();
    // One that was suspended and goes on for want of others must count as awake from now on.
    next.wakeTime = 0;
    if (&next != fCurrent) SwitchTo(next);
}

void Processes::SwitchTo(Process& process) {
    Process& from = *fCurrent;
    fCurrent = &process;
    // The current resource file is one for the whole program, so each process has its own put back
    // with its turn.
    from.resourceFile = platform::CurrentResourceFile();
    platform::UseResourceFile(process.resourceFile);
    // Body gets no arguments and finds its host here.
    gStarting = this;
    void* fakeStack = nullptr;
    // A null pointer tells the sanitizer that this stack is left for good.
    __sanitizer_start_switch_fiber(from.ended ? nullptr : &fakeStack, process.stack.lowest, process.stack.size);
    // This returns only when some process switches back to this one, perhaps many turns later; for
    // an ended one it never does.
    swapcontext(&from.context, &process.context);
    __sanitizer_finish_switch_fiber(fakeStack, nullptr, nullptr);
    Reap();
}

// The first turn of a process begins here and not behind swapcontext, so the steps that follow a
// switch in SwitchTo are done here too.
void Processes::Body() {
    __sanitizer_finish_switch_fiber(nullptr, nullptr, nullptr);
    Processes& processes = *gStarting;
    Process& self = *processes.fCurrent;
    processes.Reap();
    self.procedure(self.procedureContext);
    self.ended = true;
    // This doesn't come back: Next passes over ended processes, and the first one is always left
    // to take over.
    processes.Yield();
}

// An ended process goes when another one runs: it can't free the stack under its own feet.
void Processes::Reap() {
    // Only the pointers move within the vector; the processes stay where they are, and so fCurrent
    // holds.
    std::erase_if(fProcesses, [](const auto& process) { return process->ended; });
}

void Processes::Suspend(QoProcess process) {
    Process* found = Find(process);
    if (!found) return;
    found->wakeTime = kSuspended;
    if (found == fCurrent) Yield();
}

// Ends a delay early as well as a suspension, but doesn't switch: the process waits for its turn.
void Processes::Wake(QoProcess process) {
    if (Process* found = Find(process)) found->wakeTime = 0;
}

void Processes::Delay(QoProcess process, int32_t ticks) {
    Process* found = Find(process);
    if (!found) return;
    // With 0 or fewer ticks the process stays awake, and the current one merely lets the others go
    // first.
    found->wakeTime = platform::Ticks() + std::max(ticks, 0);
    if (found == fCurrent) Yield();
}

int32_t Processes::FreeStack() const {
    // Stacks grow downwards, so what lies between this frame and the lowest address is free.
    const auto* here = static_cast<const uint8_t*>(__builtin_frame_address(0));
    return int32_t(std::min<ptrdiff_t>(here - fCurrent->stack.lowest, std::numeric_limits<int32_t>::max()));
}

size_t Processes::EndAll() {
    for (int32_t turns = 0; fProcesses.size() > 1 && turns < 1000; turns++) {
        // Repeated at each turn, because a process may have gone to sleep again since. The loop is
        // over before Yield, in which Reap may change the list.
        for (const auto& process : fProcesses) {
            if (process.get() == fCurrent) continue;
            process->aborted = true;
            process->wakeTime = 0;
        }
        Yield();
    }
    return fProcesses.size() - 1;
}

} // namespace host
