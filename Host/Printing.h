// The host's part in printing: the printer belongs to one process at a time, and a program says where print jobs go.
//
//   host.printTo(path)                  later jobs write a PDF there, one behind the other; what was there before
//                                       goes. nil: they go to the printer, when there is one
//   host.printerPaper(height, width)    what the usual printer prints a sheet of so many points on: "same", "larger"
//                                       or, with smaller pages, "smaller", and the paper's name. nil: it doesn't tell
//
// Without a dialog nobody is asked about another paper; a program that minds looks before:
//
//   if host.printerPaper(CmdGetPrintParameter(area, 1)) == "same" then PrintDocument(area, 0, 1) end
//
// Its dialogs are the forms Print and PageSetup. Where nobody is asked, they are accepted as they stand.
#pragma once

#include "Host/Dialogs.h"
#include "Host/Language.h"
#include "Host/Processes.h"
#include "Platform/files/Files.h"

#include <array>

namespace host {

class Printing {
public:
    Printing(Services& services, Values& values, Processes& processes, Language& language, Dialogs& dialogs,
             const platform::FileRef& folder, bool hasPrinter); // where a plug-in's paths begin that aren't full
    ~Printing();

private:
    using FileVersion = std::array<int64_t, 3>;

    QoProcess Owner() const;
    static FileVersion VersionOf(const platform::FileRef& file);

    Processes& fProcesses;
    QoProcess fOwner = 0;
    platform::FileRef fFile;     // of all jobs
    FileVersion fBefore{};       // what was there before them
    platform::FileRef fNextFile; // of the next one
};

} // namespace host
