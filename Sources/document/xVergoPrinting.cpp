/*
 * Prints a document once, or once for each record of a table, and runs the page setup dialog.
 * Print and PrintMerge each build a PrintRun, which sets up session and metrics, starts the job
 * with the first page that is really printed, and puts range, copies and metrics back when it is
 * destroyed. Their usual ways out pass through End, which closes the job and sets the host's
 * status variable. The page counter is shared by all runs and starts again with each.
 */
#include "document/xVergoPrinting.h"

#include "document/xVergoEditing.h"
#include "document/xVergoPageDrawing.h"
#include "document/xVergoPrintSettings.h"
#include "document/xVergoScopes.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "system/VPrinting.h"
#include "text/xVergoResources.h"
#include "text/xVergoResults.h"

#include <algorithm>

using namespace oldpack;

// Goes up after each printed page, so it is 4 after a run of three pages and still 1 when none was
// printed. PrintMerge uses the latter to notice an empty range.
static int32_t gPrintingPage = 1;

int32_t GetPrintingPage() { return gPrintingPage; }

namespace {

// Holds the printer and the document's settings for one run. What changes them for the run alone is taken back.
class PrintRun {
public:
    PrintRun(xVergoDocument& ioDocument, char16_t inSeparator);
    PrintRun(const PrintRun&) = delete;
    PrintRun& operator=(const PrintRun&) = delete;
    ~PrintRun();

    bool ConfirmSettings(); // in the print dialog
    void TellHost(int32_t inTable);
    void SetTotal(int64_t inPages);
    bool PrintPage(int32_t inPage, bool inOnNewSheet = false); // false when the printer refuses it
    int32_t End(int32_t inResult);                             // every run ends with it

private:
    bool UseMetrics(bool inOn);
    bool CheckPaperChange(const PageSetupRecord& inBefore); // false: the user doesn't want to print on that

    xVergoDocument& fDocument;
    VPrintSession& fSession;
    // The session's values from before the run, which the destructor gives back. They are
    // initialised from fSession, so they must be declared after it.
    const int32_t fFirstPage, fLastPage, fCopies;
    VStr<255> fName;
    // Null until the first page begins the job; End and the destructor leave the session's job
    // alone while it is.
    VPrinterPainter* fPainter = nullptr;
    VProgressCallBack fProgress;
    // Whether this run acquired the printer and switched the metrics, so that it undoes only what
    // it did itself.
    bool fHasPrinter, fMetricsChanged;
    bool fHasAsked = false; // a person, who also hears of a failure
};

} // namespace

// The area's name and the document's title on one line; a document without a title has that of its area.
static VText MakeJobName(const xVergoDocument& inDocument, char16_t inSeparator) {
    VText area, title;
    inDocument.GetOwner().GetAreaName(area);
    inDocument.GetFiling().GetTitle(title);
    std::u16string name = title.CreateCFString();
    // An area "A" with the title "Letter" gives "A-Letter" or "A:Letter", depending on the
    // separator.
    if (!area.IsEmpty() && area.CreateCFString() != name) name = area.CreateCFString() + inSeparator + name;
    std::ranges::replace_if(
        name, [](char16_t character) { return character < u' '; }, u' ');
    return VText(name);
}

PrintRun::PrintRun(xVergoDocument& ioDocument, char16_t inSeparator)
    : fDocument(ioDocument), fSession(ioDocument.GetPrintSession()), fFirstPage(fSession.GetFirstPage()),
      fLastPage(fSession.GetLastPage()), fCopies(fSession.GetCopies()), fName(MakeJobName(ioDocument, inSeparator)),
      fHasPrinter(fSession.AcquirePrinter()) {
    gPrintingPage = 1;
    SetPrintPage(fDocument);
    fMetricsChanged = UseMetrics(true);
}

// The job is cancelled before the printer is released, and the session gets its old range and
// copies back whichever way the run ended.
PrintRun::~PrintRun() {
    if (fPainter) fSession.CancelDocument(); // when memory ran short on a page
    if (fMetricsChanged) UseMetrics(false);
    fSession.SetFirstPage(fFirstPage);
    fSession.SetLastPage(fLastPage);
    fSession.SetCopies(fCopies);
    if (fHasPrinter) fSession.ReleasePrinter();
}

bool PrintRun::UseMetrics(bool inOn) { return SetPrinterMetrics(fDocument, inOn); }

bool PrintRun::ConfirmSettings() {
    // The dialog changes the session itself, so the setup to go back to is taken first.
    const PageSetupRecord before = fSession.GetPageSetup();
    fHasAsked = true;
    return fSession.DoPrintDialog() && CheckPaperChange(before);
}

// Keeping prints with the dialog's setup and leaves the page as it is, cancelling gives the
// session its old setup, and using makes the page take the new one. A document that can't be
// edited counts as kept without a question.
bool PrintRun::CheckPaperChange(const PageSetupRecord& inBefore) {
    if (VPrintSession::IsSamePageSetup(inBefore, fSession.GetPageSetup()) && fSession.AreMarginsValid()) return true;

    using Answer = xVergoQuestions::PaperAnswer;
    const bool canChange = fDocument.IsEditable();
    const Answer answer = canChange ? fDocument.GetOwner().GetQuestions().AskPaperChange() : Answer::kKeep;
    if (answer == Answer::kCancel) fSession.SetPageSetup(inBefore);
    if (answer != Answer::kUse) return answer == Answer::kKeep;
    const int32_t pages = fSession.GetPageCount();
    // With 5 pages and a range up to 5, the new paper may make 7; -1 then stands for the end,
    // wherever it falls. A smaller last page was chosen on purpose and stays.
    if (pages > 0 && fSession.GetLastPage() >= pages) fSession.SetLastPage(-1); // the end may move
    fSession.ClampMargins();
    return TakePageSetup(fDocument, inBefore);
}

void PrintRun::TellHost(int32_t inTable) { fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kPrinting, inTable); }

void PrintRun::SetTotal(int64_t inPages) {
    // The count for letters is a 64-bit estimate that can fall below 1 or pass 32 bits, hence the
    // limits.
    fProgress = fDocument.GetWork().NewProgress(kPrintingProgress, int32_t(std::clamp<int64_t>(inPages, 1, INT32_MAX)));
}

// The job begins with the first page and a sheet with each that follows, so that none stays blank.
bool PrintRun::PrintPage(int32_t inPage, bool inOnNewSheet) {
    // Here inPage counts from 0. The first page ignores inOnNewSheet, as the job begins with it.
    if (!fPainter)
        fPainter = fSession.BeginDocument(&fName);
    else if (!fSession.NextPage(inOnNewSheet))
        return false;
    if (!fPainter) return false;
    ::PrintPage(fDocument, *fPainter, inPage);
    if (fProgress) fProgress(gPrintingPage);
    gPrintingPage++;
    return true;
}

// A cancelled dialog ends with kDone but without a painter, so the status variable becomes false
// although no error is returned. A job that fails to close turns any result into kNotPrinted.
int32_t PrintRun::End(int32_t inResult) {
    // Without a painter a job that may be running is somebody else's.
    const VResult ended = fPainter ? fSession.EndDocument() : VE_OK;
    if (ended != VE_OK) inResult = kNotPrinted;
    fDocument.SetStatusVariable(fPainter && inResult == kDone);
    if (inResult && fHasAsked && ended != VE_REFUSED) ShowPlugInError(inResult);
    return inResult;
}

// ---- A document ----

int32_t Print(xVergoDocument& ioDocument, bool inWithDialog, int32_t inFirstPage, int32_t inLastPage) {
    PrintRun run(ioDocument, u'-');
    VPrintSession& session = ioDocument.GetPrintSession();
    if (inFirstPage) session.SetFirstPage(inFirstPage);
    if (inLastPage) session.SetLastPage(inLastPage);
    // Set before the dialog, since CheckPaperChange compares the chosen last page with it.
    session.SetPageCount(ioDocument.GetPages().GetPageCount());
    if (inWithDialog && !run.ConfirmSettings()) return run.End(kDone);

    run.TellHost(0);
    // Counted again, because new paper or the host's method may have changed the number of pages.
    const int32_t count = ioDocument.GetPages().GetPageCount();
    const int32_t last = session.GetLastPage() < 1 ? count : std::min(session.GetLastPage(), count);
    // With 5 pages, a range of 8 to 9 becomes 5 to 5 and prints the last page. The clamp needs
    // last to be at least 1.
    const int32_t first = std::clamp(session.GetFirstPage(), 1, last);
    session.SetFirstPage(first);
    session.SetLastPage(last);
    run.SetTotal(last - first + 1);
    for (int32_t page = first; page <= last; page++)
        if (!run.PrintPage(page - 1)) return run.End(kNotPrinted);
    return run.End(kDone);
}

// ---- Letters ----

// What a method should have done for a letter would be that for the one before.
static int32_t PrintLetters(xVergoDocument& ioDocument, PrintRun& ioRun, int32_t inTable, int32_t inCount) {
    VPrintSession& session = ioDocument.GetPrintSession();
    if (session.GetLastPage() < 1) session.SetLastPage(INT32_MAX);
    const auto countPages = [&] { return ioDocument.GetPages().GetPageCount(); }; // of this letter
    const int64_t first = session.GetFirstPage(), last = session.GetLastPage();
    // With letters of 3 pages and a range of 4 to 5, the first letter has numbers 1 to 3 and
    // prints nothing; the second prints its first two pages. Letters before the range are still
    // loaded and computed, since their page counts move the numbers.
    int64_t number = 1; // of a page in all letters
    for (int32_t record = 1; record <= inCount && number <= last; record++) {
        // Compared again below, so that a failure while loading, computing or telling the host
        // stops the run before this letter is printed.
        const int32_t failed = VEngineCallback::CountFailed();
        if (!gEngine->GoToRecord(inTable, record, true)) return kRecordNotLoaded;
        RecomputeExpressions(ioDocument);
        // Assumes that all letters are as long as the first: 3 pages, 10 records and a range of 4
        // to 8 give 8 - 4 + 1 = 5.
        if (record == 1) ioRun.SetTotal(std::min(last, int64_t(countPages()) * inCount) - first + 1);
        // The host hears only of letters that reach into the range: a first letter of 3 pages
        // gives 1 + 3, which isn't above 4.
        if (number + countPages() > first) ioRun.TellHost(inTable);
        if (VEngineCallback::CountFailed() != failed) return kRecordNotLoaded;
        for (int32_t page = 0; page < countPages(); page++, number++)
            if (number >= first && number <= last && !ioRun.PrintPage(page, page == 0)) return kNotPrinted;
    }
    return kDone;
}

int32_t PrintMerge(xVergoDocument& ioDocument, bool inAskForTable, bool inWithDialog, int32_t inTable) {
    PrintRun run(ioDocument, u':');
    // A table of 0 names none, so the user is asked even when the caller didn't want that.
    const bool asks = inAskForTable || !inTable;
    if (asks) inTable = ioDocument.GetOwner().GetQuestions().ChooseMergeTable();
    if (!inTable) return run.End(kDone);
    const int32_t count = gEngine->GetRecordCount(inTable);
    if (!count) {
        if (asks) ShowPlugInAlert(kNoRecordsAlert);
        return run.End(kNoRecords);
    }
    ioDocument.GetPrintSession().SetPageCount(-1); // it depends on the records
    if (inWithDialog && !run.ConfirmSettings()) return run.End(kDone);
    const StKeptHistory history(ioDocument);
    const StObjectsShown values(ioDocument, false);
    int32_t result;
    {
        const StCurrentRecord record(inTable);
        result = PrintLetters(ioDocument, run, inTable, count);
    }
    // No error and no page means that the range lies behind the last letter.
    if (!result && inWithDialog && GetPrintingPage() == 1) ShowPlugInAlert(kNoSuchPagesAlert);
    // Comes after the block above, so that the expressions don't keep what the last letter gave
    // them.
    RecomputeExpressions(ioDocument);
    return run.End(result);
}

// ---- The page ----

void PageSetup(xVergoDocument& ioDocument) {
    SetPrintPage(ioDocument);
    VPrintSession& session = ioDocument.GetPrintSession();
    // Taken after SetPrintPage, so that the comparison below finds only what the dialog changed.
    const PageSetupRecord before = session.GetPageSetup();
    const bool accepted = session.DoPageSetupDialog();
    ioDocument.SetStatusVariable(accepted);
    if (!accepted || session.GetPageSetup() == before) return;
    TakePageSetup(ioDocument, before);
}
