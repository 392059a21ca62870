/*
 * Puts the parts of the host together and hands a plug-in the start block, whose two functions
 * lead every call into fServices. As these are plain functions without a context, they find the
 * host through gHost, and so there can be only one at a time. Alerts and questions go through the
 * dialogs and are kept in fAlerts. What went wrong is gathered in gComplaints, which outlives the
 * host, so that it can still be taken after the destructor has added its last findings.
 */
#include "Host/StandInHost.h"

#include "Host/ExpressionEditor.h"
#include "Host/FormatServices.h"
#include "Host/HostDocuments.h"
#include "Host/HostPictures.h"
#include "Host/SpellingServices.h"

#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cstdio>
#include <filesystem>

namespace host {

static StandInHost* gHost = nullptr;
static std::vector<std::string> gComplaints;

// Control characters other than newline and tab would be obeyed by a terminal, so each becomes
// U+FFFD: an escape, 0x1B, is shown and starts no sequence.
std::string ToTerminal(std::u16string_view text) {
    std::u16string shown(text);
    const auto isObeyed = [](char16_t c) { return (c < 0x20 && c != '\n' && c != '\t') || (c >= 0x7F && c < 0xA0); };
    std::ranges::replace_if(shown, isObeyed, u'\uFFFD');
    return platform::ToUTF8(shown);
}

void PrintError(const std::string& error) {
    std::fprintf(stderr, "%s\n", ToTerminal(platform::ToUTF16(error)).c_str());
}

// The program comes before the database; with neither it is a file named "program".
platform::FileRef Setup::OwnFile() const {
    const std::string& file = program.empty() ? database : program;
    return platform::FromSystemPath(file.empty() ? "program" : file);
}

// Without a folder in the setup, files are looked for next to the executable, wherever it was
// started from.
static std::string Beside(const Setup& setup, const char* name) {
    const std::filesystem::path folder =
        setup.folder.empty() ? std::filesystem::read_symlink("/proc/self/exe").parent_path() : setup.folder.c_str();
    return std::filesystem::absolute(folder / name);
}

static platform::ResourceFileRef OpenResources(const Setup& setup, const char* name) {
    const std::string path = Beside(setup, name);
    const platform::ResourceFileRef file = platform::OpenResourceFile(platform::FileRef(path), false);
    if (file < 0) throw std::runtime_error("There are no resources in " + path);
    return file;
}

// The plug-in finds its own resources as the current file.
StandInHost::StandInHost(const Setup& setup)
    : fDialogs(fServices, fValues, fLanguage, Beside(setup, "Forms")),
      fPrinting(fServices, fValues, fProcesses, fLanguage, fDialogs, setup.OwnFile().Parent(), setup.hasPrinter),
      fDatabase(setup.database), fOwnResources(OpenResources(setup, "Host.rsrc")),
      fStructureResources(fServices, fValues, setup.database), fPlugInResources(OpenResources(setup, "Vergo.rsrc")),
      fPrintsAlerts(setup.printsAlerts) {
    // A throw here runs no destructor of this host, so gHost still points to the first one.
    if (gHost) throw std::logic_error("there is one host at a time");
    fStartBlock.version = int16_t(setup.version);
    // The answer is 0 even when a service fails; the plug-in reads the failure in the block's
    // error.
    fStartBlock.call = [](int16_t selector, QoCallBlock* block) {
        gHost->fServices.Run(selector, *block);
        return 0;
    };
    fStartBlock.callEx = [](int16_t selector, QoCallExBlock* block) {
        gHost->fServices.Run(selector, *block);
        return 0;
    };
    // A later offer of the same selector replaces an earlier one, so the order of these calls
    // matters wherever two parts offer the same.
    OfferStartup(setup);
    OfferFormats(fServices);
    OfferPictures(fServices, fValues);
    OfferFolders(fServices, fValues, setup.OwnFile(), setup.program);
    OfferDocuments(fServices, fDatabase);
    OfferSpelling(fServices);
    OfferExpressionEditor(fServices, fValues, fLanguage, fDialogs);
    OfferAbsentServices();
    // Set last, so that a constructor that throws leaves no pointer to half a host.
    gHost = this;
}

StandInHost::~StandInHost() {
    // The processes still call the host while they end, so gHost and the resource files must last
    // until then. Complain comes after them, because they may give back texts and pictures as they
    // end.
    if (const size_t left = fProcesses.EndAll()) gComplaints.push_back(std::to_string(left) + " processes did not end");
    Complain();
    platform::CloseResourceFile(fPlugInResources);
    platform::CloseResourceFile(fOwnResources);
    gHost = nullptr;
}

StandInHost* StandInHost::Current() { return gHost; }

// Where nobody is asked, questions are answered with yes.
bool StandInHost::ShowAlert(const char* form, std::u16string_view text, bool prints) {
    // Kept whether or not anybody sees it.
    fAlerts.emplace_back(text);
    const auto fill = [&](FormWindow& dialog) { dialog.At("text").SetText(text); };
    const Dialogs::Reply reply = fDialogs.Ask(form, {fill});
    if (reply == Dialogs::kNobody && prints) std::fprintf(stderr, "%s\n", ToTerminal(text).c_str());
    return reply != Dialogs::kCancelled;
}

void StandInHost::OfferStartup(const Setup& setup) {
    fServices.Offer(kQoLibraryNotice, [](QoCallExBlock&) {});
    // The setup is copied, since the service outlives the constructor's argument.
    fServices.Offer(kQoStartupInfo, [this, setup](QoCallBlock& block) {
        CopyName(u"Shared.rsrc", block.text);
        block.param1 = int32_t(setup.flags);
        block.param2 = setup.version;
        block.number = fOwnResources;
    });
    fServices.Offer(kQoAlert, [this, prints = setup.printsAlerts](QoCallExBlock& block) {
        ShowAlert("Alert", block.name, prints);
    });
    fServices.Offer(kQoAskQuestion, [this, prints = setup.printsAlerts](QoCallBlock& block) {
        block.param2 = ShowAlert("Question", block.text, prints);
    });
    fServices.Offer(kQoOpenURL, [this, opens = setup.opensTargets](QoCallBlock& block) {
        // Noted even when nothing is to be opened.
        fOpened.emplace_back(View(block.textValue));
        if (opens) OpenTarget(fOpened.back(), block.param1 != 0);
    });
    fServices.Offer(kQoGetLook, [](QoCallExBlock& block) { block.param1 = 6; });
    fServices.Offer(kQoGetMode, [](QoCallExBlock& block) { block.param1 = 2; });
    for (const auto selector : {kQoBeginTrackingLoop, kQoEndTrackingLoop, kQoBeginSystemDialog, kQoEndSystemDialog})
        fServices.Offer(selector, [](QoCallExBlock&) {});
}

// What a plug-in may ask for and this host has none of.
void StandInHost::OfferAbsentServices() {
    // Services::Run would give the same error for a selector that nobody offers, but would also
    // note a problem. Offered like this, the call fails without a complaint.
    for (const auto selector : {kQoGetConverterTables, kQoGetKeyboards, kQoGetKeyboardsObject, kQoSetKeyboards,
                                kQoRunDrag, kQoPassAreaVariable, kQoSetAreaTitle})
        fServices.Offer(selector, [](QoCallExBlock& block) { block.error = -1; });
}

void StandInHost::Complain() {
    // Tells only what was added since the last time: with 5 out and 3 told, it says 2. When the
    // count falls, told falls with it, so that a later rise is told again.
    const auto complain = [](size_t count, size_t& told, const char* what) {
        if (count > told) gComplaints.push_back(std::to_string(count - told) + what);
        told = count;
    };
    for (std::string& problem : fServices.TakeProblems()) gComplaints.push_back(std::move(problem));
    // Taking the error also clears it from the language, so it is either printed or kept as a
    // complaint, not both.
    if (std::string error = fLanguage.TakeMethodError(); !error.empty()) {
        if (fPrintsAlerts)
            PrintError(error);
        else
            gComplaints.push_back(std::move(error));
    }
    complain(fValues.CountTexts(), fToldTexts, " texts did not come back");
    complain(fValues.CountPictures(), fToldPictures, " pictures did not come back");
}

std::vector<std::string> StandInHost::TakeComplaints() {
    // Without a host, what its destructor left is still here. Each complaint is handed out once.
    if (gHost) gHost->Complain();
    return std::exchange(gComplaints, {});
}

} // namespace host
