/*
 * Prints documents through the test host into a PDF in a temporary folder and judges the result by
 * the words found on its pages. A test fills the document, tells the host by script how to answer
 * dialogs, calls Print or PrintMerge, and compares the result code, the script variable OK and the
 * pages. Reading the pages deletes the file, so anything else wanted from it must be read first.
 * The host is shared between tests, which is why the fixture sets the printing target on entry and
 * clears it on exit.
 */
#include "document/xVergoPrinting.h"

#include "Host/StandInHost.h"
#include "document/FakeOwner.h"
#include "document/xVergoEditing.h"
#include "document/xVergoHostReference.h"
#include "support/Folders.h"
#include "support/RunCommand.h"
#include "system/VPrinting.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResults.h"
#include "text/xVergoTextExtraction.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;
using Pages = std::vector<std::string>;

namespace {

struct PrintingOwner : FakeOwner {
    void GetAreaName(VString& outName) const override { outName.FromString(areaName); }
    PaperAnswer AskPaperChange() override { return paperAnswer; }
    int32_t ChooseMergeTable() override { return table; }
    bool CallEventMethod(xVergoHostEvent inEvent, int32_t inTable) override {
        // Needs a nonzero table, which a merge passes and a plain Print does not. A callback that
        // calls Print itself is therefore not entered again.
        if (inEvent == xVergoHostEvent::kPrinting && inTable && onLetter) onLetter();
        return FakeOwner::CallEventMethod(inEvent, inTable);
    }

    VText areaName{u"Letter"};
    PaperAnswer paperAnswer = PaperAnswer::kUse;
    int32_t table = 0;
    std::function<void()> onLetter;
};

class DocumentPrintingTest : public testing::Test {
protected:
    DocumentPrintingTest() {
        Run("host.printTo('" + path + "') variables.OK = nil");
        document.BeginCommand(); // of a host program, which sees the status
    }
    // Ends the command begun in the constructor. Whatever range a test has printed, the session
    // must be back at 1 to -1, or the range would leak into later jobs.
    ~DocumentPrintingTest() override {
        document.EndCommand();
        Run("host.printTo(nil) host.answer(nil)");
        EXPECT_EQ(document.GetPrintSession().GetFirstPage(), 1);
        EXPECT_EQ(document.GetPrintSession().GetLastPage(), -1);
    }

    void Run(const std::string& inProgram) { host::StandInHost::Current()->GetLanguage().Run(inProgram); }
    std::string Status() { return host::StandInHost::Current()->GetLanguage().Evaluate("variables.OK"); }

    // Their words; and the file goes.
    Pages TakePages() {
        Pages pages;
        // The chain stops at the first failure: without a file the list of pages stays empty, and
        // the file is removed only once its text has been read.
        std::istringstream text(
            RunCommand("test -f '" + path + "' && pdftotext '" + path + "' - && rm '" + path + "'"));
        // pdftotext ends a page with a form feed, so a blank page still counts, as an empty
        // string, and nothing is added after the last one.
        for (std::string page; std::getline(text, page, '\f');) {
            std::istringstream words(page);
            std::string line;
            for (std::string word; words >> word;) line += (line.empty() ? "" : " ") + word;
            pages.push_back(line);
        }
        return pages;
    }

    void Insert(const char16_t* inText) { InsertCharacters(document, inText); }

    // The order matters: path is made from folder, and document takes the address of owner, which
    // must outlive it.
    TemporaryFolder folder;
    const std::string path = folder.Path("printed.pdf");
    PrintingOwner owner;
    xVergoDocument document{&owner};
};

} // namespace

TEST_F(DocumentPrintingTest, RangesStayWithinTheDocument) {
    for (const char16_t* text : {u"one", u"two", u"three"}) {
        Insert(text);
        InsertBreak(document, kPageBreakObject);
    }
    Insert(u"four");
    // A last page of 0 means up to the end, so 3-0 gives pages 3 and 4. A first page beyond the
    // fourth is pulled back to it: 6-10 prints page 4 alone. When first exceeds last, as in 3-2,
    // the last wins and page 2 is printed.
    const struct {
        int32_t first, last;
        Pages pages;
    } cases[] = {{0, 0, {"one", "two", "three", "four"}},
                 {1, 10, {"one", "two", "three", "four"}},
                 {2, 3, {"two", "three"}},
                 {3, 0, {"three", "four"}},
                 {4, 10, {"four"}},
                 {6, 10, {"four"}},
                 {3, 2, {"two"}}};
    for (const auto& [first, last, pages] : cases) {
        SCOPED_TRACE(std::to_string(first) + "-" + std::to_string(last));
        EXPECT_EQ(Print(document, false, first, last), kDone);
        EXPECT_EQ(TakePages(), pages);
        EXPECT_EQ(Status(), "1");
    }
    EXPECT_EQ(GetPrintingPage(), 2);
    EXPECT_THAT(owner.events, testing::Each(xVergoHostEvent::kPrinting));

    Run("host.answer(function(dialog) dialog.firstPage = dialog.pageCount end)");
    EXPECT_EQ(Print(document, true), kDone);
    EXPECT_EQ(TakePages(), Pages{"four"});

    // The same function answers the alert, which comes up while the print dialog is still being
    // answered. Pages 7-9 of a four-page document are refused at the click, told receives the
    // alert's text, and the dialog stays open for the second try with 2-2.
    Run("host.answer(function(dialog) if dialog.form == 'Alert' then told = dialog.text return end"
        " dialog.firstPage, dialog.lastPage = 7, 9 dialog:click('butPrint') dialog.firstPage = 2 dialog.lastPage = 2 "
        "end)");
    EXPECT_EQ(Print(document, true), kDone);
    EXPECT_EQ(TakePages(), Pages{"two"});
    Run("assert(told)");
}

TEST_F(DocumentPrintingTest, EachJobHasItsNameAndItsCopies) {
    // Area and title are joined with a hyphen, and the carriage return in the title becomes a
    // space. Without an area name the hyphen goes too.
    const struct {
        const char16_t *area, *title;
        const char* job;
    } cases[] = {{u"Letter", u"To\rAda", "Letter-To Ada"}, {u"", u"To Ada", "To Ada"}};
    for (const auto& [area, title, job] : cases) {
        owner.areaName = VText(area);
        document.GetOptions().hasTitle = true;
        document.GetOptions().title.FromString(VText(title));
        // The number offered must be 1 in the second round as well, although the first job asked
        // for 3 copies.
        Run("host.answer(function(dialog) expected = dialog.copies dialog.copies = 3 end)");
        EXPECT_EQ(Print(document, true), kDone);
        Run("assert(expected == 1)");
        EXPECT_THAT(RunCommand("pdfinfo '" + path + "'"), testing::ContainsRegex(std::string("Title: +") + job + "\n"));
        EXPECT_EQ(TakePages().size(), 3u);
    }
}

TEST_F(DocumentPrintingTest, CancelledAndRefused) {
    // Cancelling is no error: the result is kDone, but OK is 0 and no printing event is sent.
    Run("host.answer(function() return false end)");
    EXPECT_EQ(Print(document, true), kDone);
    EXPECT_EQ(Status(), "0");
    EXPECT_THAT(owner.events, ElementsAre());

    // Without a target the job fails, and printerMetrics must still be as the document had it
    // before.
    Run("host.printTo(nil)");
    document.ChangeParams([&](auto& p) { p.printerMetrics = false; });
    EXPECT_EQ(Print(document, false), kNotPrinted);
    EXPECT_EQ(Status(), "0");
    EXPECT_FALSE(document.GetParams().printerMetrics);
    EXPECT_EQ(TakePages(), Pages{});
}

TEST_F(DocumentPrintingTest, OtherPaperIsAskedAbout) {
    Run("host.answer(function(dialog) dialog.paper = 'A4' end)");
    // Copied before the loop because kUse changes the document's paper. That answer comes last, so
    // the other two are compared with an untouched document.
    const VRect letter = document.GetParams().paperRect;
    using Answer = xVergoQuestions::PaperAnswer;
    for (const Answer answer : {Answer::kCancel, Answer::kKeep, Answer::kUse}) {
        owner.paperAnswer = answer;
        document.GetPrintSession().ResetToDefaults();
        document.GetFiling().SetModified(false);
        EXPECT_EQ(Print(document, true), kDone);
        EXPECT_EQ(document.GetFiling().IsModified(), answer == Answer::kUse);
        EXPECT_EQ(TakePages().size(), answer != Answer::kCancel);
        // kKeep prints on the chosen paper, code 9, but leaves the document unmodified and at its
        // own height. kUse also takes the paper into the document, which then counts as modified.
        EXPECT_EQ(document.GetPrintSession().GetPaperCode(), answer == Answer::kCancel ? 1 : 9);
        EXPECT_EQ(document.GetParams().paperRect.height, answer == Answer::kUse ? 841 : letter.height);
    }
}

// ---- Letters ----

namespace {

class LettersTest : public DocumentPrintingTest {
protected:
    LettersTest() {
        // The table can outlast a test, so records are added only while there are fewer than
        // three, and the names are written anew because a test may have changed them. The last
        // select, without a condition, brings back the whole selection.
        Run(R"(
            guests = host.table("Guests", {"Name text"})
            for record, name in ipairs{"Ada", "Grete", "Lise"} do
                if guests:select() < record then guests:add{} end
                guests:read(record)
                guests:write{Name = name}
            end
            guests:select()
        )");
        table = std::stoi(host::StandInHost::Current()->GetLanguage().Evaluate("guests.number"));
        // A letter has two pages, the first with the name from field 1. Three guests give pages 1
        // to 6, of which 3 and 4 are Grete's.
        Insert(u"Dear ");
        const xVergoHostReference name(int16_t(table), int16_t(1), true);
        InsertObject(document.GetEngine(), MakeExpression(name));
        InsertBreak(document, kPageBreakObject);
        Insert(u"Yours");
    }

    int32_t table = 0;
};

} // namespace

TEST_F(LettersTest, OneForEachRecord) {
    // Page numbers run on through the letters. 2-5 starts on Ada's second page and ends on Lise's
    // first, so it touches three letters; a letter with no page in the range gets no printing
    // event. 7-8 lies beyond the six pages: nothing is printed, OK is 0 and one alert appears.
    const struct {
        int32_t first, last;
        Pages pages;
        size_t letters;
    } cases[] = {
        {1, 6, {"Dear Ada", "Yours", "Dear Grete", "Yours", "Dear Lise", "Yours"}, 3},
        {3, 4, {"Dear Grete", "Yours"}, 1},
        {2, 5, {"Yours", "Dear Grete", "Yours", "Dear Lise"}, 3},
        {6, 100, {"Yours"}, 1},
        {7, 8, {}, 0},
    };
    for (const auto& [first, last, pages, letters] : cases) {
        SCOPED_TRACE(std::to_string(first) + "-" + std::to_string(last));
        owner.events.clear();
        Run("host.answer(function(dialog) if dialog.form == 'Alert' then return end "
            "dialog.firstPage, dialog.lastPage = " +
            std::to_string(first) + ", " + std::to_string(last) + " end)");
        EXPECT_EQ(PrintMerge(document, false, true, table), kDone);
        EXPECT_EQ(TakePages(), pages);
        EXPECT_EQ(size_t(std::ranges::count(owner.events, xVergoHostEvent::kPrinting)), letters);
        EXPECT_EQ(Status(), pages.empty() ? "0" : "1");
        EXPECT_EQ(host::StandInHost::Current()->TakeAlerts().size(), size_t(pages.empty()));
    }
}

TEST_F(LettersTest, LeaveTheCurrentRecord) {
    // The merge goes through the three records. Afterwards the second must be current again, and
    // the document must show its name, not that of the record printed last.
    Run("guests:read(2)");
    EXPECT_EQ(PrintMerge(document, false, false, table), kDone);
    Run("assert(guests:read().Name == 'Grete')");
    VText text;
    WritePlainText(document.GetEngine(), text, false, false);
    EXPECT_NE(text.ToUTF8().find("Grete"), std::string::npos);
}

TEST_F(LettersTest, CanBeFollowedByUndo) {
    const int32_t length = document.GetEngine().GetNbChars();
    document.GetUndo().Resume();
    document.GetEngine().Insert(u"PS");
    EXPECT_EQ(PrintMerge(document, false, false, table), kDone);
    // One Undo must take back the PS, so nothing the merge does to the document may be left as a
    // newer step.
    ASSERT_TRUE(document.GetUndo().CanUndo());
    document.GetUndo().Undo();
    EXPECT_EQ(document.GetEngine().GetNbChars(), length);
}

TEST_F(LettersTest, ShowValuesInPlaceOfReferences) {
    document.ChangeParams([&](auto& p) { p.referencesShown = true; });
    SetObjectDisplayModeAllAreas(document, true);
    // With table 0 the merge asks the owner, which answers with this one.
    owner.table = table;
    EXPECT_EQ(PrintMerge(document, false, false, 0), kDone);
    EXPECT_EQ(TakePages().front(), "Dear Ada");
    EXPECT_TRUE(document.GetEngine().ShowsReferences());
    EXPECT_TRUE(document.GetParams().referencesShown);
}

TEST_F(LettersTest, NeedRecords) {
    EXPECT_EQ(PrintMerge(document, true, false, 0), kDone); // no table was chosen
    EXPECT_EQ(Status(), "0");

    host::Services& services = host::StandInHost::Current()->GetServices();
    const host::Services usual = services;
    // Records count from 0 here: the first loads, the second reports an error. The merge stops
    // with OK at 0, yet Ada's two pages are already out.
    services.Offer(kQoGoToRecord, [](QoCallExBlock& block) { block.error = block.record < 1 ? 0 : -1; });
    EXPECT_EQ(PrintMerge(document, false, false, table), kRecordNotLoaded);
    services = usual;
    EXPECT_EQ(TakePages(), (Pages{"Dear Ada", "Yours"}));
    EXPECT_EQ(Status(), "0");

    // No guest lacks a name, so the selection is empty. Both merges return kNoRecords, but only
    // the one with a true second argument shows an alert.
    Run("guests:select('Name IS NULL')");
    owner.table = table;
    EXPECT_EQ(PrintMerge(document, false, false, table), kNoRecords);
    EXPECT_TRUE(host::StandInHost::Current()->TakeAlerts().empty());
    EXPECT_EQ(PrintMerge(document, true, false, table), kNoRecords);
    EXPECT_EQ(host::StandInHost::Current()->TakeAlerts().size(), 1u);
}

// Records may have letters of different lengths: none of their pages is lost.
TEST_F(LettersTest, GrowWithTheirRecords) {
    // Grete's name becomes 120 lines, so the usual six pages must grow to at least eight and still
    // end with Lise's last page.
    Run("guests:read(2) guests:write{Name = string.rep('x\\n', 120)}");
    EXPECT_EQ(PrintMerge(document, false, false, table), kDone);
    const Pages pages = TakePages();
    EXPECT_THAT(pages, testing::SizeIs(testing::Gt(7u)));
    EXPECT_EQ(pages.back(), "Yours");
}

// A method that prints the document itself, before the letters and between them.
TEST_F(LettersTest, GoOnWhateverAMethodPrints) {
    std::vector<int32_t> results;
    // Called once for each of the three letters. Before the first, no job is open and the plain
    // print puts out its two pages; later the merge is under way and Print refuses. The refusals
    // must not change the merge's OK.
    owner.onLetter = [&] { results.push_back(Print(document, false)); };
    EXPECT_EQ(PrintMerge(document, false, false, table), kDone);
    EXPECT_THAT(results, ElementsAre(kDone, kNotPrinted, kNotPrinted));
    EXPECT_THAT(TakePages(), testing::SizeIs(2 + 6));
    EXPECT_EQ(Status(), "1");
}
