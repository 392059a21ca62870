// The smallest host application in which the plug-in runs for real. There is one at a time. A program makes it, hands
// its start block to the plug-in or to the library, and keeps it until they have ended:
//
//     host::StandInHost host;
//     oldpack::InitLibrary(host.StartBlock());
#pragma once

#include "Host/Database.h"
#include "Host/Dialogs.h"
#include "Host/Drags.h"
#include "Host/Language.h"
#include "Host/Printing.h"
#include "Host/Processes.h"
#include "Host/Services.h"
#include "Host/StructureResources.h"
#include "Host/SystemDialogs.h"
#include "Host/Tables.h"
#include "Host/Values.h"
#include "Platform/files/Resources.h"

#include <string>
#include <vector>

namespace host {

struct Setup {
    uint16_t version = 0x0900;
    uint32_t flags = 0;        // QoStartupFlag
    std::string database;      // a file, with resources in another of its name and .rsrc; empty: none that stays
    std::string program;       // the file of the program that runs, when there is one
    std::string folder;        // where the resource files lie; empty: beside this executable
    bool opensTargets = false; // URLs and documents, with the desktop's programs
    bool hasPrinter = false;   // the system's, for jobs that no file is named for
    bool printsAlerts = false; // that nobody answers, to the error output

    // The program, or else the database. Paths that a plug-in gets and that aren't full begin beside it.
    platform::FileRef OwnFile() const;
};

// A text as it can be written to a terminal, which obeys control characters.
std::string ToTerminal(std::u16string_view text);
void PrintError(const std::string& error);

class StandInHost {
public:
    explicit StandInHost(const Setup& setup = {});
    ~StandInHost();
    StandInHost(const StandInHost&) = delete;
    StandInHost& operator=(const StandInHost&) = delete;

    static StandInHost* Current(); // null when there is none

    QoStartBlock& StartBlock() { return fStartBlock; }
    Services& GetServices() { return fServices; }
    Values& GetValues() { return fValues; }
    Processes& GetProcesses() { return fProcesses; }
    Language& GetLanguage() { return fLanguage; }
    Drags& GetDrags() { return fDrags; }
    Tables& GetTables() { return fTables; }
    void Idle() { fDatabase.WriteBack(); }
    void EndLog() { fDatabase.EndLog(); }
    void SetPatient(bool patient) { fDatabase.SetPatient(patient); }
    Dialogs& GetDialogs() { return fDialogs; }
    platform::ResourceMap* GetPlugInResources() { return platform::ResourcesOf(fPlugInResources); }

    void ShowAlert(std::u16string_view text) { ShowAlert("Alert", text, false); }
    std::vector<std::u16string> TakeAlerts() { return std::exchange(fAlerts, {}); } // shown since the last call

    std::vector<std::u16string> TakeOpened() { return std::exchange(fOpened, {}); } // URLs and documents, likewise

    void OfferAbsentServices(); // those that a host may lack: they answer an error

    // What a plug-in did wrong: services that don't exist, lent things that never came back, processes that didn't end.
    // Of this host and of those before it, each told once.
    static std::vector<std::string> TakeComplaints();

private:
    bool ShowAlert(const char* form, std::u16string_view text, bool prints); // false when a question is answered so
    void OfferStartup(const Setup& setup);
    void Complain();

    Services fServices;
    Values fValues{fServices};
    Processes fProcesses{fServices};
    Language fLanguage{fServices, fValues, fProcesses};
    Drags fDrags{fServices};
    Dialogs fDialogs;
    Printing fPrinting;
    SystemDialogs fSystemDialogs{fLanguage};
    Database fDatabase;
    Tables fTables{fServices, fValues, fLanguage, fDatabase, fDialogs};
    platform::ResourceFileRef fOwnResources;
    StructureResources fStructureResources;
    platform::ResourceFileRef fPlugInResources;
    std::vector<std::u16string> fAlerts, fOpened;
    const bool fPrintsAlerts;
    QoStartBlock fStartBlock;
    size_t fToldTexts = 0, fToldPictures = 0;
};

} // namespace host
