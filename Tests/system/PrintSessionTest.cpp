/*
 * Prints through VPrintSession into PDF files and reads these back with command line tools, so the
 * tests see what really reached the paper. A job runs from BeginDocument, which gives a painter or
 * null, over NextPage, which says whether to go on, to EndDocument, which gives the result. The
 * host, steered by small programs, decides where a job goes and answers the dialogs. The later
 * tests need no printing: they check the arithmetic of the page setup and the bytes of saved print
 * records, which Python builds in either byte order.
 */
#include "system/VPrinting.h"

#include "Host/StandInHost.h"
#include "Platform/desktop/PrintJob.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "Platform/text/Unicode.h"
#include "core/VMemoryStreams.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"
#include "support/Folders.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;
using testing::HasSubstr;
using RecordBytes = std::vector<uint8_t>;

namespace {

host::Language& Programs() { return host::StandInHost::Current()->GetLanguage(); }

class PrintingTest : public testing::Test {
protected:
    PrintingTest() { PrintAnew(); }
    // The host is shared with other tests, so its printer and its answers are taken away again.
    ~PrintingTest() override { Programs().Run("host.printTo(nil) host.answer(nil)"); }

    void PrintAnew() { Programs().Run("host.printTo('" + path + "')"); } // whatever is there

    // Every page says its number, an inch from the paper's corner.
    VResult Print(VPrintSession& ioSession) {
        VPrinterPainter* painter = ioSession.BeginDocument();
        // The copies do not show here: for two pages and two copies the loop runs twice, and the
        // session itself puts 1, 2, 1, 2 into the file.
        int32_t page = ioSession.GetFirstPage();
        for (bool more = painter != nullptr; more; more = ioSession.NextPage()) {
            painter->SetFontName(VStr<80>("DejaVu Sans"));
            painter->SetFontSize(9);
            painter->MoveTo(72, 72);
            painter->DrawTextRun(u"Page" + platform::ToUTF16(std::to_string(page++)));
        }
        // Called even when no painter came, so a job that could not begin reports its error here.
        return ioSession.EndDocument();
    }

    TemporaryFolder folder;
    // Needs folder to be declared before it, since members are initialized in that order.
    const std::string path = folder.Path("printed.pdf");
    VPrintSession session;
};

// A line for the size of each page, and its words.
std::vector<std::string> PagesOf(const std::string& inPath) {
    // Gives lines such as "612 792 Page1@72,74": width and height in points, then each word with
    // its left and lower edge. The text is drawn at 72, and 74 is the bottom of its box, which
    // reaches below the baseline. A page without words gives its size alone.
    std::istringstream lines =
        RunPython("import re, subprocess\n"
                  "text = subprocess.run(['pdftotext', '-bbox', '" +
                  inPath +
                  "', '-'], capture_output=True, text=True).stdout\n"
                  "for page in text.split('<page ')[1:]:\n"
                  "    size = re.findall(r'(?:width|height)=\"([\\d.]+)', page)\n"
                  "    words = re.findall(r'xMin=\"([\\d.]+).*yMax=\"([\\d.]+).*>(.*)</word', page)\n"
                  "    print(*(round(float(n)) for n in size[:2]),\n"
                  "          *(f'{word}@{round(float(x))},{round(float(y))}' for x, y, word in words))\n");
    std::vector<std::string> pages;
    for (std::string line; std::getline(lines, line);) pages.push_back(line);
    return pages;
}

} // namespace

TEST_F(PrintingTest, PagesCopiesAndSheets) {
    // The scale shrinks what is drawn and not the sheet: at 50 percent the 72 becomes 36 while the
    // page stays 612 by 792. Landscape swaps the sides of the sheet, and the text keeps its
    // distance from the corner.
    const struct {
        const char* name;
        std::function<void(VPrintSession&)> set;
        std::vector<std::string> pages;
    } cases[] = {
        {"range", [](auto& s) { s.SetFirstPage(2), s.SetLastPage(3); }, {"612 792 Page2@72,74", "612 792 Page3@72,74"}},
        {"copies",
         [](auto& s) { s.SetLastPage(2), s.SetCopies(2); },
         {"612 792 Page1@72,74", "612 792 Page2@72,74", "612 792 Page1@72,74", "612 792 Page2@72,74"}},
        {"landscape", [](auto& s) { s.SetLastPage(1), s.SetOrientation(true); }, {"792 612 Page1@72,74"}},
        {"scale", [](auto& s) { s.SetLastPage(1), s.SetScale(50); }, {"612 792 Page1@36,37"}},
        {"paper", [](auto& s) { s.SetLastPage(1), s.SetPaperSizeInPoints(300, 200); }, {"300 200 Page1@72,74"}},
    };
    for (const auto& [name, set, pages] : cases) {
        SCOPED_TRACE(name);
        // Otherwise the pages would be added to those of the case before, as jobs for one file
        // follow each other.
        PrintAnew();
        VPrintSession changed;
        set(changed);
        EXPECT_EQ(Print(changed), VE_OK);
        EXPECT_EQ(PagesOf(path), pages);
    }
    EXPECT_THAT(RunCommand("pdffonts '" + path + "'"), HasSubstr("DejaVuSans"));
}

TEST_F(PrintingTest, JobsFollowEachOtherInOneFile) {
    WriteContents(path, "old");
    PrintAnew();
    // The first job replaces what was there, the later ones add to it, in the order of printing
    // and not of the page numbers.
    for (const int32_t page : {5, 7, 6}) {
        session.SetFirstPage(page);
        session.SetLastPage(page);
        EXPECT_EQ(Print(session), VE_OK);
    }
    EXPECT_THAT(PagesOf(path), ElementsAre("612 792 Page5@72,74", "612 792 Page7@72,74", "612 792 Page6@72,74"));

    const std::string other = "someone else's, by now";
    // The file is no longer what the last job left, so the next one must fail and not overwrite
    // it.
    WriteContents(path, other);
    EXPECT_NE(Print(session), VE_OK);
    EXPECT_EQ(Contents(path), other);
}

TEST_F(PrintingTest, GoesWhereTheDocumentOrTheHostSays) {
    session.SetLastPage(1);
    const std::string other = folder.Path("other.pdf");
    // A file named by the document goes before the host's choice, whose own file is not even
    // created.
    session.SetDestination(VPrintSession::kToFile, VText(platform::ToUTF16(other)));
    EXPECT_EQ(Print(session), VE_OK);
    EXPECT_EQ(PagesOf(other).size(), 1u);
    EXPECT_FALSE(folder.File("printed.pdf").Exists());

    session.SetDestination(VPrintSession::kToFax, VText(u"555"));
    EXPECT_EQ(session.BeginDocument(), nullptr);
    session.SetDestination(VPrintSession::kToPrinter, VText(u"555"));
    // Filled beforehand to show that the call clears it: a printer keeps no name, although "555"
    // was passed with it.
    VText none(u"?");
    EXPECT_EQ(session.GetDestination(none), VPrintSession::kToPrinter);
    EXPECT_TRUE(none.IsEmpty());
    Programs().Run("host.printTo(nil)");
    EXPECT_EQ(session.BeginDocument(), nullptr); // there is no printer
    Programs().Run("host.printTo('" + path + "')");
    EXPECT_EQ(Print(session), VE_OK);
    // A file that is gone differs from one that was changed: the next job simply begins a new one.
    platform::DeleteFile(folder.File("printed.pdf")); // a program may move each job away
    EXPECT_EQ(Print(session), VE_OK);
}

TEST_F(PrintingTest, FailuresAreToldAndCostNoFile) {
    WriteContents(path, "old");
    PrintAnew();
    ASSERT_TRUE(session.BeginDocument());
    // Ends the first job, so that the second BeginDocument can succeed.
    session.CancelDocument();
    ASSERT_TRUE(session.BeginDocument());
    EXPECT_EQ(session.BeginDocument(), nullptr); // the running job goes on
    VPrintSession second;
    // One job runs at a time, across sessions too. The old contents stay until EndDocument
    // replaces them.
    EXPECT_EQ(second.BeginDocument(), nullptr);
    EXPECT_EQ(Contents(path), "old");
    EXPECT_EQ(session.EndDocument(), VE_OK);
    EXPECT_TRUE(Contents(path).starts_with("%PDF"));

    Programs().Run("host.printTo('" + folder.Path("missing/printed.pdf") + "')");
    EXPECT_EQ(session.BeginDocument(), nullptr);

    const SmallDisk disk;
    // Mounting a disk may not be possible on this machine; then the rest is skipped and does not
    // fail.
    if (!disk.IsMounted()) GTEST_SKIP();
    Programs().Run("host.printTo('" + disk.Path("printed.pdf") + "')");
    VPrinterPainter* painter = session.BeginDocument();
    ASSERT_TRUE(painter);
    // No last page is set, so the loop goes on until NextPage refuses. The many lines on each page
    // fill the small disk soon, and EndDocument then names the reason.
    for (bool more = true; more; more = session.NextPage())
        for (int32_t i = 0; i < 9999; i++) painter->DrawLine(i, i * i % 792, i * 7 % 612, i);
    EXPECT_EQ(session.EndDocument(), VE_FULL);
    EXPECT_FALSE(disk.File("printed.pdf").Exists());
}

TEST_F(PrintingTest, EscapeEndsItAndCostsNoFile) {
    WriteContents(path, "old");
    ASSERT_TRUE(session.BeginDocument());
    EXPECT_TRUE(session.NextPage());
    auto& desktop = static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    // The key waits in the desktop's queue until the next call of NextPage, which ends the job.
    // The result is a refusal and the earlier file stays whole.
    desktop.Post({.kind = platform::Event::kKeyDown, .key = platform::kEscapeKey});
    EXPECT_FALSE(session.NextPage());
    EXPECT_EQ(session.EndDocument(), VE_REFUSED);
    EXPECT_EQ(Contents(path), "old");
}

TEST_F(PrintingTest, JoinsTheHostsOwnJob) {
    platform::PrintJob job(platform::FileRef(path), {300, 400});
    host::Services& services = host::StandInHost::Current()->GetServices();
    // A copy to be put back later, since the second service refers to the local job and must not
    // outlive it.
    host::Services usual = services;
    services.Offer(kQoClaimPrinter, [](QoCallExBlock& block) { block.param4 = "PJOB"_code; });
    services.Offer(kQoGetPrintSession, [&](QoCallExBlock& block) { block.pointer = &job; });
    job.NewPage();
    session.SetLastPage(2);
    EXPECT_EQ(Print(session), VE_OK);
    // The host can still add a page after the session's EndDocument, so a session that joined a
    // job does not finish it. All four pages have the host's 300 by 400, not the session's own
    // paper.
    job.NewPage();
    services = usual;
    EXPECT_EQ(job.Finish(), platform::kNoError);
    EXPECT_THAT(PagesOf(path), ElementsAre("300 400", "300 400 Page1@72,74", "300 400 Page2@72,74", "300 400"));
}

TEST_F(PrintingTest, DialogsAreAnsweredByPrograms) {
    EXPECT_TRUE(session.DoPrintDialog());
    // An answer that returns false cancels the dialog; one that returns nothing accepts it, as the
    // later ones do. The name of the form is kept in a global of the program, to be read
    // afterwards.
    Programs().Run("host.answer(function(dialog) seen = dialog.form; return false end)");
    EXPECT_FALSE(session.DoPrintDialog());
    EXPECT_EQ(Programs().Evaluate("seen"), "Print");
    session.SetPageCount(7);
    Programs().Run("host.answer(function(page)"
                   " page.paper = 'A4'; page.landscape = true; page.scale = 50 end)");
    EXPECT_TRUE(session.DoPageSetupDialog());
    EXPECT_EQ(session.GetPaperCode(), 9);
    // Sizes are in hundredths of a millimetre. The scaled size is the real sheet, A4 on its side;
    // at 50 percent the page laid out on it is twice as wide and high, 59400 by 42000.
    EXPECT_EQ(session.GetScaledPaperSize(), (VPageSize{29700, 21000}));
    EXPECT_EQ(session.GetPaperSize(), (VPageSize{59400, 42000}));
    // The dialog sees the page count set above: 7 - 2 makes 5 the last page.
    Programs().Run("host.answer(function(page) page.lastPage = page.pageCount - 2 end)");
    EXPECT_TRUE(session.DoPrintDialog());
    EXPECT_EQ(session.GetLastPage(), 5);
    ASSERT_TRUE(session.BeginDocument());
    // The page may not change under a running job.
    EXPECT_FALSE(session.DoPageSetupDialog());
}

TEST_F(PrintingTest, PeoplePrintToAFile) {
    // With no printer, accepting the dialog is not enough: a file has to be chosen as well.
    Programs().Run("host.printTo(nil) host.answer(function() end)");
    auto& desktop = dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    EXPECT_FALSE(session.DoPrintDialog()); // no file was chosen
    desktop.AnswerFiles([&](const auto&) { return platform::FileAnswer{platform::FileRef(path)}; });
    EXPECT_TRUE(session.DoPrintDialog());
    // Nobody answers any more when the job begins, so the session must have kept the file from the
    // dialog.
    desktop.AnswerFiles(nullptr);
    session.SetLastPage(1);
    EXPECT_EQ(Print(session), VE_OK);
    EXPECT_TRUE(Contents(path).starts_with("%PDF"));
    EXPECT_EQ(session.BeginDocument(), nullptr); // it was for one job
}

// ---- The page ----

TEST(PageSetup, PapersBySize) {
    // In hundredths of a millimetre. Small deviations are allowed: 21595 by 27945 is still paper
    // 1, whose sides are 21590 and 27940. A width of 29700 gives 8, not 9 turned on its side.
    const struct {
        int32_t width, height;
        int16_t code;
    } cases[] = {{21000, 29700, 9}, {29700, 21000, 8}, {21595, 27945, 1}, {18415, 26670, 7}};
    for (const auto& [width, height, code] : cases)
        EXPECT_EQ(VPrintSession::PaperCodeFromSize(width, height), code) << width;

    // Set in points, a sheet is known either way round: 595 by 842 and 842 by 595 are both 9. A
    // size that matches no paper has code 0.
    const std::tuple<int32_t, int32_t, int16_t> points[] = {{595, 842, 9}, {842, 595, 9}, {612, 792, 1}, {400, 400, 0}};
    for (const auto& [width, height, code] : points) {
        VPrintSession session;
        session.SetPaperSizeInPoints(width, height);
        EXPECT_EQ(session.GetPaperCode(), code) << width;
    }
}

TEST(PageSetup, ScaleKeepsTheSheet) {
    VPrintSession session;
    const PageSetupRecord full = session.GetPageSetup();
    EXPECT_EQ(full.margins, (VPageMargins{1000, 1000, 1000, 1000}));
    session.SetScale(50);
    // The sheet stays 21590 by 27940, so the page to be laid out doubles at 50 percent, and its
    // margins with it, from 1000 to 2000. The scaled values are those on the sheet and do not
    // change.
    EXPECT_EQ(session.GetPaperSize(), (VPageSize{43180, 55880}));
    EXPECT_EQ(session.GetMargins().left, 2000);
    EXPECT_EQ(session.GetScaledMargins(), full.margins);
    // The sheet less 635 at each edge, whatever margins are set.
    EXPECT_EQ(session.GetScaledPrintableSize(), (VPageSize{21590 - 2 * 635, 27940 - 2 * 635}));
    // Given as measured on the sheet, so 1500 is kept as 3000 while the scale is 50.
    session.SetScaledMargins({1500, 1500, 1500, 1500});
    EXPECT_EQ(session.GetMargins().top, 3000);
    session.SetScaledMargins(full.margins);
    // A scale of 0 must leave nothing behind that would keep 100 from bringing the first setup
    // back.
    session.SetScale(0);
    session.SetScale(100);
    EXPECT_TRUE(VPrintSession::IsSamePageSetup(session.GetPageSetup(), full));

    // The last one, the bottom margin, is below the 635 that the sheet needs, so the margins are
    // not valid until they are clamped.
    session.SetMargins({1250, 1299, 1250, 0});
    EXPECT_FALSE(session.AreMarginsValid());
    PageSetupRecord other = session.GetPageSetup();
    other.margins.left = 1299;
    // Margins are compared in whole hundreds: 1250 and 1299 both come to 12 and count as the same,
    // 1300 comes to 13 and does not.
    EXPECT_TRUE(VPrintSession::IsSamePageSetup(session.GetPageSetup(), other));
    other.margins.top = 1300;
    EXPECT_FALSE(VPrintSession::IsSamePageSetup(session.GetPageSetup(), other));
    session.ClampMargins();
    EXPECT_EQ(session.GetMargins().bottom, 635);
}

// ---- Print records ----

// As other systems write them, in either order; the inner sizes of CPRI are numbers of the record too.
static std::vector<RecordBytes> MakeRecords(const std::string& inOrder, const std::vector<const char*>& inChunks) {
    // An order of > writes numbers with the high byte first, < with the low byte first and the
    // tags reversed. A chunk is a Python expression over the names defined here; page is 46 bytes:
    // 8 for record, 4 for the tag and 34 for the numbers.
    std::string program = "order = '" + inOrder + R"('
import struct
def tag(name): return name if order == '>' else name[::-1]
def n(form, *values): return struct.pack(order + form, *values)
def block(data): return n('i', len(data)) + data
record = tag(b'XPRI') + n('i', 3)
page = record + tag(b'UPRI') + n('hh6i3h', 9, 1, 29700, 21000, 1100, 1200, 1300, 1400, 100, 300, 600)
mac = tag(b'MPRI') + block(b'mac')
win = tag(b'WPRI') + block(b'windows')
both = block(b'settings>') + block(b'format')
carbon = tag(b'CPRI') + block(both)
)";
    // The leading dash gives an empty record a word of its own; without it the reading below would
    // skip that record and the later ones would move up.
    for (const char* chunks : inChunks) program += std::string("print('-' + (") + chunks + ").hex())\n";
    std::istringstream lines = RunPython(program);
    std::vector<RecordBytes> records;
    for (std::string line; lines >> line;) {
        RecordBytes& record = records.emplace_back();
        for (size_t i = 1; i < line.size(); i += 2)
            record.push_back(uint8_t(std::stoi(line.substr(i, 2), nullptr, 16)));
    }
    return records;
}

static RecordBytes Saved(const VPrintSession& inSession) {
    VBlockID block = 0;
    EXPECT_EQ(inSession.SaveToHandle(block), VE_OK);
    // Both locks last until the end of this declaration, so the block cannot move while it is
    // copied. It may be disposed of only after that.
    const RecordBytes bytes(VBlockLock(block).Data(), VBlockLock(block).Data() + gMemory->GetHandleSize(block));
    gMemory->DisposeHandle(block);
    return bytes;
}

static VResult Load(VPrintSession& ioSession, const RecordBytes& inBytes) {
    return ioSession.LoadFromMemory(inBytes.data(), uint32_t(inBytes.size()));
}

TEST(PrintRecord, SettingsOfOthersSurviveWhileThePageIsTheSame) {
    // The form in which a record is saved, whatever came in: high byte first, with the chunks in
    // this order.
    const RecordBytes record = MakeRecords(">", {"page + mac + win + carbon"})[0];
    for (const char* order : {">", "<"}) {
        SCOPED_TRACE(order);
        VPrintSession session;
        // Of a kind that comes twice the last one counts.
        EXPECT_EQ(Load(session, MakeRecords(order, {"page + carbon + tag(b'MPRI') + block(b'old') + mac + win"})[0]),
                  VE_OK);
        EXPECT_EQ(session.GetPaperSize(), (VPageSize{29700, 21000}));
        EXPECT_TRUE(session.IsLandscape());
        // The record has 1200 and 1300 the other way round: its second and third margin change
        // places on loading.
        EXPECT_EQ(session.GetMargins(), (VPageMargins{1100, 1300, 1200, 1400}));
        // Copies belong to a job and not to the page, so the saved bytes stay the same.
        session.SetCopies(3);
        EXPECT_EQ(Saved(session), record);
        session.SetOrientation(false);
        // Settings made for another page are not written, which leaves the 46 bytes of the page.
        // The session still holds them: turning the page back restores the full record.
        EXPECT_EQ(Saved(session).size(), 46u);
        session.SetOrientation(true);
        EXPECT_EQ(Saved(session), record);
    }
}

TEST(PrintRecord, DamageCostsNoMoreThanItMust) {
    // Damage in the page itself costs the page, and the paper stays 1. Damage behind it costs only
    // what follows: a chunk cut short, a negative length, lengths so large that a sum would
    // overflow, or an unknown tag, after which even a good chunk is dropped.
    const struct {
        const char* record;
        VResult result;
        int16_t paper;
    } cases[] = {
        {"record", VE_OK, 1},
        {"page", VE_OK, 9},
        {"page[:-1]", VE_STREAM_EOF, 1},
        {"page + mac[:-1]", VE_OK, 9},
        {"page + tag(b'WPRI') + n('i', -1)", VE_OK, 9},
        {"page + tag(b'CPRI') + n('ii', 2**31 - 1, 2**31 - 1)", VE_OK, 9},
        {"page + tag(b'CPRI') + n('i', 99) + both", VE_OK, 9},
        {"page + b'next' + mac", VE_OK, 9},
        {"page[:16] + bytes(30)", VE_OK, 1}, // without size and scale
        {"b'no record'", VE_BAD_PRINT_RECORD, 1},
        {"b''", VE_BAD_PRINT_RECORD, 1},
    };
    std::vector<const char*> sources;
    for (const auto& each : cases) sources.push_back(each.record);
    const std::vector<RecordBytes> records = MakeRecords("<", sources);
    // The loop pairs records and cases by index, so a record that Python failed to print must stop
    // the test here.
    ASSERT_EQ(records.size(), std::size(cases));
    for (size_t i = 0; i < records.size(); i++) {
        SCOPED_TRACE(cases[i].record);
        VPrintSession session;
        // Set before loading, so the 100 expected below shows that even a load that fails resets
        // the page setup.
        session.SetScale(50);
        EXPECT_EQ(Load(session, records[i]), cases[i].result);
        EXPECT_EQ(session.GetPaperCode(), cases[i].paper);
        EXPECT_EQ(session.GetScale(), 100);
        // None of the damaged chunks may find its way into a saved record, which is a whole page
        // each time.
        EXPECT_EQ(Saved(session).size(), 46u);
    }
}
