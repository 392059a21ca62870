// The host's part in printing: the printer belongs to one process at a time, and a program says where print jobs go.
//
//   host.printTo(path)    later jobs write a PDF there; nil: they go to the printer, when there is one
//
// The dialogs of printing are answered as all others (see Language.h). Their tables have `dialog` ("print" or "page"),
// `paper`, `landscape`, `scale`, `firstPage`, `lastPage`, `pageCount` and `copies`.
#pragma once

#include "Host/Language.h"
#include "Host/Processes.h"
#include "Platform/files/Files.h"

namespace host {

class Printing {
public:
    Printing(Services& services, Values& values, Processes& processes, Language& language, bool hasPrinter);
    ~Printing();

private:
    QoProcess Owner() const;

    Processes& fProcesses;
    QoProcess fOwner = 0;
    platform::FileRef fFile;     // of all jobs
    platform::FileRef fNextFile; // of the next one
};

} // namespace host
