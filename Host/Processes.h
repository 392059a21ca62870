// The host's cooperative processes. One runs at a time, on a stack of its own, and the others get their turn only when
// it calls the host. Time that all of them sleep through is let pass at once.
#pragma once

#include "Host/Services.h"

#include <memory>
#include <string>
#include <vector>

namespace host {

class Processes {
public:
    explicit Processes(Services& services);
    ~Processes();

    QoProcess Start(QoProcedure procedure, void* context, std::u16string name);
    QoProcess Current() const;
    void Yield();
    void Suspend(QoProcess process);
    void Wake(QoProcess process);
    void Delay(QoProcess process, int32_t ticks);
    int32_t FreeStack() const;

    // Asks every process but the first to end and gives them time to; answers how many did not.
    size_t EndAll();

    bool Exists(QoProcess process) const { return Find(process) != nullptr; }
    size_t Count() const { return fProcesses.size(); }

private:
    struct Process;

    static void Body();
    Process* Find(QoProcess process) const; // 0 is the current one
    Process* Next() const;                  // whose turn it is
    void SwitchTo(Process& process);
    void Reap();

    std::vector<std::unique_ptr<Process>> fProcesses; // the first is the host itself
    Process* fCurrent;
    QoProcess fLastNumber = 1;
};

} // namespace host
