/*
 * Answers the print dialogs and the printing services that a plug-in asks its host for. The
 * dialogs fill a form from the choices and read it back into them. A destination can come from
 * three sides: a file that a program set for all jobs, one for the next job only, from a service
 * or the dialog, or else a printer. Printing keeps these files and the process that owns the
 * printer. The functions that it hands out refer to it and run long after its constructor.
 */
#include "Host/Printing.h"

#include "Host/dialogs/FormFields.h"
#include "Platform/desktop/Events.h"
#include "Platform/desktop/Papers.h"
#include "Platform/desktop/PrintJob.h"
#include "Platform/text/Unicode.h"

#include <cmath>
#include <sys/stat.h>

namespace host {

using platform::PrintChoices;
using platform::PrintDialog;

// ---- Dialogs ----

static void FillPapers(FormObject& list, int16_t current) {
    for (const platform::Paper& each : platform::Papers()) list.GetItems()->push_back({std::u16string(each.name)});
    if (const platform::Paper* now = platform::FindPaper(current)) list.SetText(now->name);
}

static int16_t ChosenPaper(const FormObject& list) {
    // The list answers the place of the chosen item from 1, or 0 for none, and has the order of
    // Papers() from FillPapers.
    const auto chosen = size_t(list.GetNumber());
    return chosen ? platform::Papers()[chosen - 1].number : int16_t(0);
}

// The current one, or else the usual one, or else any.
static void FillPrinters(FormObject& list, const std::vector<platform::Printer>& printers, const std::string& current) {
    for (const platform::Printer& printer : printers) list.GetItems()->push_back({printer.title});
    // Printers are remembered by name but shown by title.
    auto chosen = std::ranges::find(printers, current, &platform::Printer::name);
    if (chosen == printers.end()) chosen = std::ranges::find(printers, true, &platform::Printer::isDefault);
    if (chosen == printers.end()) chosen = printers.begin();
    if (chosen != printers.end()) list.SetText(chosen->title);
}

constexpr int32_t kMostPages = 32767;

// For a whole number within limits.
static void SetUpField(FormWindow& dialog, const char* name, int32_t least, int32_t most) {
    // The cast throws when the form has another kind of object under this name.
    auto& field = dynamic_cast<FormField&>(dialog.At(name));
    field.SetFormat(u"0");
    field.minimum = least, field.maximum = most;
}

// What the chosen printer prints the pages on.
static std::optional<platform::PrinterPaper> TakePaper(PrintChoices& choices) {
    platform::Paper sheet = {.width = choices.width, .height = choices.height};
    // A known paper number wins over the width and height in the choices, which serve for sheets
    // without one.
    if (const platform::Paper* chosen = platform::FindPaper(choices.paper)) sheet = *chosen;
    const auto paper = platform::FindPrinterPaper(choices.printer, sheet.width, sheet.height);
    // The edges change only when the printer has this very paper. Those of another sheet would not
    // fit the pages.
    if (paper && paper->fit == platform::PrinterPaper::kSame) choices.edges = paper->edges;
    return paper;
}

static std::u16string NameOf(const platform::PrinterPaper& paper) {
    // Lengths are in hundredths of a millimetre, so sizes less than half a millimetre apart count
    // as the same paper. Without a match, they are rounded: a width of 21590 becomes "216".
    constexpr int32_t kRounding = 50;
    for (const platform::Paper& each : platform::Papers())
        if (std::abs(each.width - paper.width) < kRounding && std::abs(each.height - paper.height) < kRounding)
            return std::u16string(each.name);
    const auto millimetres = [](int32_t length) { return platform::ToUTF16(std::to_string((length + 50) / 100)); };
    return millimetres(paper.width) + u" × " + millimetres(paper.height) + u" mm";
}

// A sheet's height and width in points, as programs have them from the plug-in.
static std::optional<platform::PrinterPaper> ReadPrinterPaper(lua_State* lua) {
    constexpr double kLargest = 14400;
    const auto length = [=](int index) {
        // Points become hundredths of a millimetre: 595 gives 20990 and 842 gives 29704. The
        // limits come first, so that the result fits the integer; fmax also turns a NaN into 1.
        return int32_t(std::lround(std::fmin(std::fmax(ReadReal(lua, index), 1), kLargest) * 2540 / 72));
    };
    // The shorter side becomes the width, so a sheet on its side asks for the same paper as an
    // upright one.
    const auto [width, height] = std::minmax({length(1), length(2)});
    return platform::FindPrinterPaper("", width, height);
}

// False when the user doesn't want that.
static bool AcceptPaper(Dialogs& dialogs, const platform::PrinterPaper& paper) {
    using platform::PrinterPaper;
    if (paper.fit == PrinterPaper::kSame) return true;
    const auto fill = [&](FormWindow& dialog) {
        const bool isSmaller = paper.fit == PrinterPaper::kSmaller;
        dialog.At("paper").SetText(u"The pages are printed on " + NameOf(paper) +
                                   (isSmaller ? u", and smaller, to go on it." : u", in their own size."));
    };
    return dialogs.Ask("OtherPaper", {fill}) != Dialogs::kCancelled;
}

static bool AskForPage(Dialogs& dialogs, PrintChoices& choices, bool hasPrinter) {
    const std::vector<platform::Printer> printers =
        hasPrinter ? platform::FindPrinters() : std::vector<platform::Printer>();
    const auto fill = [&](FormWindow& dialog) {
        FillPrinters(dialog.At("printer"), printers, choices.printer);
        dialog.At("printer").visible = !printers.empty();
        FillPapers(dialog.At("paper"), choices.paper);
        dialog.At(choices.landscape ? "landscape" : "portrait").SetNumber(1);
        SetUpField(dialog, "scale", 10, 1000);
        dialog.At("scale").SetNumber(choices.scale);
    };
    const auto read = [&](FormWindow& dialog) {
        choices.paper = ChosenPaper(dialog.At("paper"));
        choices.landscape = dialog.At("landscape").GetNumber() != 0;
        choices.scale = int32_t(dialog.At("scale").GetNumber());
        if (const auto chosen = size_t(dialog.At("printer").GetNumber())) choices.printer = printers[chosen - 1].name;
        // This is only for the edges, and comes last because it needs the paper and the printer
        // just read.
        if (!printers.empty()) TakePaper(choices);
    };
    return dialogs.Ask("PageSetup", {fill, read}) != Dialogs::kCancelled;
}

// It is proposed under the name of the window that is printed. That may be a file's, with a star when it isn't saved:
// the document itself must not be the one that is replaced.
static platform::FileRef AskForFile() {
    std::string name;
    for (const platform::Window* window : platform::Desktop::Current().GetWindows())
        if (window->GetKind() == platform::WindowKind::kDocument && !window->GetTitle().empty())
            name = platform::ToUTF8(window->GetTitle()); // the last is in front
    if (name.starts_with('*')) name.erase(0, 1);
    // "*Offer.txt" is proposed as "Offer.pdf", and a lone star as "Document.pdf". A slash would
    // divide the name into folders, so it becomes a dash below.
    name = (name.empty() ? "Document" : name.substr(0, platform::FindEnding(name))) + ".pdf";
    std::ranges::replace(name, '/', '-');
    const auto isPDF = [](const platform::FileRef& file) { return file.Path().ends_with(".pdf"); };
    const platform::FileQuestion question = {.saving = true,
                                             .message = u"Print to a File",
                                             .name = platform::ToUTF16(name),
                                             .fixedEnding = true,
                                             .types = {{u"PDF", isPDF, "pdf"}}};
    const auto answer = platform::Desktop::Current().ChooseFile(question);
    return answer ? answer->file : platform::FileRef();
}

// Below the printers stands a file, unless a program has said where jobs go.
static bool AskForPages(Dialogs& dialogs, PrintChoices& choices, bool hasPrinter, bool offersFile,
                        platform::FileRef& outFile) {
    static constexpr char16_t kFileTitle[] = u"PDF File…";
    // The list lives out here because reading the form needs the same printers, in the same order,
    // as filling it.
    std::vector<platform::Printer> printers;
    bool isToFile = false;
    const auto fill = [&](FormWindow& dialog) {
        if (hasPrinter) printers = platform::FindPrinters();
        FillPrinters(dialog.At("printer"), printers, choices.printer);
        // The file must stay behind all printers: with two of them it is item 3, and reading takes
        // every number above the count of printers for it.
        if (offersFile) dialog.At("printer").GetItems()->push_back({kFileTitle});
        if (offersFile && printers.empty()) dialog.At("printer").SetText(kFileTitle);
        dialog.At("printer").enabled = !printers.empty() || offersFile;
        FillPapers(dialog.At("paper"), choices.paper);
        const bool isAll = choices.firstPage <= 1 && choices.lastPage < 0;
        dialog.At(isAll ? "allPages" : "somePages").SetNumber(1);
        for (const char* page : {"firstPage", "lastPage"}) SetUpField(dialog, page, 1, kMostPages);
        SetUpField(dialog, "copies", 1, 999);
        dialog.At("firstPage").SetNumber(choices.firstPage);
        dialog.At("copies").SetNumber(choices.copies);
        dialog.At("of").visible = choices.pageCount > 0;
        if (choices.pageCount > 0) dialog.At("pageCount").SetNumber(choices.pageCount);
        // An open end is shown as the last page when the count is known. Otherwise the field stays
        // empty.
        const int32_t last = choices.lastPage < 0 ? choices.pageCount : choices.lastPage;
        if (last > 0) dialog.At("lastPage").SetNumber(last);
    };
    // Whoever changes a page number wants some pages, so the choice moves there by itself.
    const auto follow = [](FormWindow& dialog, const std::string& object) {
        if (object != "firstPage" && object != "lastPage") return;
        dialog.At("allPages").SetNumber(0);
        dialog.At("somePages").SetNumber(1);
    };
    const auto read = [&](FormWindow& dialog) {
        choices.paper = ChosenPaper(dialog.At("paper"));
        const bool isAll = dialog.At("allPages").GetNumber() != 0;
        const auto last = int32_t(dialog.At("lastPage").GetNumber()); // 0 when nothing is typed
        choices.firstPage = isAll ? 1 : int32_t(dialog.At("firstPage").GetNumber());
        // -1 stands for up to the end.
        choices.lastPage = isAll || last < 1 ? -1 : last;
        // Pages 8 to 3 become 3 to 8. This comes before the check below, so that of 5 pages, 9 to
        // 4 passes as 4 to 9, while 7 to 9 is refused.
        if (choices.lastPage > 0 && last < choices.firstPage) std::swap(choices.firstPage, choices.lastPage);
        if (choices.pageCount > 0 && choices.firstPage > choices.pageCount)
            throw std::runtime_error("The document has no such pages.");
        choices.copies = int32_t(dialog.At("copies").GetNumber());
        const auto chosen = size_t(dialog.At("printer").GetNumber());
        isToFile = chosen > printers.size();
        if (chosen && !isToFile) choices.printer = printers[chosen - 1].name;
    };
    if (dialogs.Ask("Print", {fill, read, follow}) == Dialogs::kCancelled) return false;
    // A file takes any size of page, so no printer's paper is looked up. Cancelling the choice of
    // a file cancels the printing.
    if (isToFile) {
        outFile = AskForFile();
        return outFile.IsSet();
    }
    // Without a printer, or a paper found for it, there is nothing to ask. The choices have been
    // changed by now, even if the user declines the paper.
    const auto paper = printers.empty() ? std::nullopt : TakePaper(choices);
    return !paper || AcceptPaper(dialogs, *paper);
}

// ---- Services ----

// The same as long as nobody replaces it: a number may come back, but not at once.
Printing::FileVersion Printing::VersionOf(const platform::FileRef& file) {
    // Zeros stand for a file that isn't there, so one that is made later has another version.
    struct stat info {};
    stat(file.Path().c_str(), &info);
    return {int64_t(info.st_ino), info.st_ctim.tv_sec, info.st_ctim.tv_nsec};
}

Printing::Printing(Services& services, Values& values, Processes& processes, Language& language, Dialogs& dialogs,
                   const platform::FileRef& folder, bool hasPrinter)
    : fProcesses(processes) {
    services.Offer(kQoClaimPrinter, [this](QoCallExBlock& block) {
        while (Owner() && Owner() != fProcesses.Current()) fProcesses.Yield();
        block.param1 = Owner();
        fOwner = fProcesses.Current();
    });
    services.Offer(kQoGetPrinterOwner, [this](QoCallExBlock& block) { block.param1 = Owner(); });
    services.Offer(kQoEndPrinting, [this](QoCallExBlock&) { fOwner = 0; });
    services.Offer(kQoGetPrintSession, [](QoCallExBlock&) {}); // this host prints nothing of its own
    services.Offer(kQoBeforePrintDialog, [](QoCallExBlock&) {});

    services.Offer(kQoSetPrintDestination, [this, folder](QoCallExBlock& block) {
        constexpr int32_t kToFile = 2;
        // Every other destination drops a file that was still waiting, and is answered with an
        // error.
        fNextFile = block.param1 == kToFile ? platform::FromOutsidePath(View(block.text), folder) : platform::FileRef();
        if (!fNextFile.IsSet()) block.error = -1;
    });
    // The number of processes' printer flag is copied, as that parameter ends with the
    // constructor; the values are a reference to an object outside it.
    services.Offer(kQoGetPrinting, [&, this, hasPrinter](QoCallExBlock& block) {
        // A file for the next job is taken out here, so it serves once and goes before the lasting
        // one. The first parameter is 1 only for the lasting file, when it exists and has changed
        // since host.printTo named it. An empty text means the printer.
        const platform::FileRef file = std::exchange(fNextFile, {});
        const platform::FileRef& target = file.IsSet() ? file : fFile;
        block.param1 = !file.IsSet() && fFile.Exists() && VersionOf(fFile) != fBefore;
        if (target.IsSet() || hasPrinter)
            block.text = values.NewText(target.IsSet() ? platform::ToColonPath(target) : u"");
        else
            block.error = -1;
    });

    language.Define("host.printTo", [this](lua_State* lua, int) {
        // The old file goes first, so a path that is refused leaves none set.
        fFile = {};
        if (!lua_isnoneornil(lua, 1)) {
            fFile = platform::FromSystemPath(ReadBytes(lua, 1));
            if (!fFile.IsSet()) throw ProgramError("a path expected");
        }
        fBefore = VersionOf(fFile);
        return 0;
    });
    language.Define("host.printerPaper", [hasPrinter](lua_State* lua, int) {
        const auto paper = hasPrinter ? ReadPrinterPaper(lua) : std::nullopt;
        if (!paper) return 0;
        // The fit is the index, so the words must keep the order of its enumeration.
        constexpr const char* kFits[] = {"same", "larger", "smaller"};
        lua_pushstring(lua, kFits[paper->fit]);
        PushText(lua, NameOf(*paper));
        return 2;
    });
    platform::AnswerPrintDialogs([&dialogs, hasPrinter, this](PrintDialog dialog, PrintChoices& choices) {
        if (dialog == PrintDialog::kPageSetup) return AskForPage(dialogs, choices, hasPrinter);
        // A file left from before must not outlive a cancelled dialog. What the user picks now
        // waits here for kQoGetPrinting.
        fNextFile = {};
        return AskForPages(dialogs, choices, hasPrinter, !fFile.IsSet(), fNextFile);
    });
}

// The answer to the dialogs refers to this object, so it has to go with it.
Printing::~Printing() { platform::AnswerPrintDialogs({}); }

// A process that ended without giving the printer back no longer counts as its owner, so nobody
// waits for it forever.
QoProcess Printing::Owner() const { return fOwner && fProcesses.Exists(fOwner) ? fOwner : 0; }

} // namespace host
