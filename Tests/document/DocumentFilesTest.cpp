// Documents on disk: opened by kind, saved in place of others, and as templates.
#include "document/xVergoDocumentFiles.h"

#include "FakeOwner.h"
#include "Host/StandInHost.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "document/xVergoEditing.h"
#include "document/xVergoFileFormats.h"
#include "document/xVergoFindReplace.h"
#include "document/xVergoNativeFile.h"
#include "document/xVergoPrintSettings.h"
#include "support/Folders.h"
#include "system/VFile.h"
#include "system/VPrinting.h"
#include "text/xVergoChunks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using testing::ElementsAre;

// A format whose files answer what they say: "{\rtf 1032" fails with that code.
static std::vector<std::string> gReadKinds;

// A VCode packs four characters with the first in the highest byte, so shifts by 24, 16, 8 and 0
// give them back in reading order: "RTF "_code becomes "RTF ", blank included.
static std::string ToText(VCode inKind) {
    return {char(inKind >> 24), char(inKind >> 16), char(inKind >> 8), char(inKind)};
}

// Notes the kind it was called for, then takes the rest of the stream as text. A number after
// "code " becomes the result: "code 1234" returns 1234, and bytes without it return kDone. The
// text is set before a failing code is returned, so tests can tell what an import does with a
// half-read document.
static int32_t ReadAnything(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode inKind, VString& ioWarnings) {
    gReadKinds.push_back(ToText(inKind));
    std::string bytes(ioStream.GetRemaining(), 0);
    auto count = uint32_t(bytes.size());
    ioStream.GetData(bytes.data(), count);
    // Refuses while the text is still untouched, which lets an import go on to the kind named in
    // the format's otherwise.
    if (inKind == "DOC8"_code && !bytes.starts_with("Word")) return kWrongKind;
    const size_t code = bytes.find("code ");
    // std::stoi throws if no digits follow, so a test file that says "code " must give a number.
    const int32_t result = code == bytes.npos ? kDone : std::stoi(bytes.substr(code + 5));
    ioDocument.GetEngine().SetText(std::u16string(bytes.begin(), bytes.end()));
    if (result == kContentLeft) ioWarnings.AppendCString("left out", kMacChars);
    return result;
}

// Narrows each UTF-16 unit to one byte, so the length stays text.size() but only ASCII survives.
// The bytes go out before "fails" is answered with kNotWritten: a failing save has already written
// to its stream.
static int32_t WriteAnything(xVergoDocument& inDocument, VStream& ioStream, VFile*, VCode) {
    const std::u16string_view text = inDocument.GetEngine().GetData();
    ioStream.PutData(std::string(text.begin(), text.end()).data(), uint32_t(text.size()));
    return text == u"fails" ? kNotWritten : kDone;
}

// Native files go through their own reader and writer here, while the other formats get
// ReadAnything and WriteAnything. The exchange is made in the global gFileFormats, so it has to be
// undone after each test.
struct DocumentFiles : testing::Test {
    DocumentFiles() {
        // TitleChanged follows this pointer, so it must be set before a test changes a title.
        owner.shown = &document;
        gReadKinds.clear();
        // Only functions that are present are exchanged: a format that can't be read, or can't be
        // written, stays that way.
        for (xVergoFileFormat& format : formats) {
            if (IsNative(format.kinds[0])) continue;
            if (format.read) format.read = ReadAnything;
            if (format.write) format.write = WriteAnything;
        }
        formats.push_back({.kinds = {"DOC8"_code}, .otherwise = "RTF "_code, .read = ReadAnything});
        // gFileFormats is a view of the vector, not a copy. It is set after the push_back, which
        // may move the elements.
        gFileFormats = formats;
    }
    // The vector dies with the fixture, so the global view has to leave it first.
    ~DocumentFiles() override { gFileFormats = usual; }

    // The caller gets ownership and hands it on to the import or save. A kind of 0 leaves the file
    // without one.
    std::unique_ptr<VFile> File(const std::string& inName, VCode inKind = 0) {
        return std::make_unique<VFile>(folder.File(inName), inKind);
    }
    void SetText(std::u16string_view inText) {
        const xVergoUpdate update(document);
        document.GetEngine().SetText(inText);
        document.GetEngine().SelectStart();
    }
    std::u16string GetText() { return std::u16string(document.GetEngine().GetData()); }
    // Takes the kind by value, so a kind corrected by the import is lost here; tests that want to
    // see it call ImportDocumentFile themselves.
    int32_t Import(const std::string& inName, VCode inKind) {
        VText warnings;
        return ImportDocumentFile(document, File(inName, inKind), inKind, warnings);
    }
    std::string GetTitle() {
        VText title;
        document.GetFiling().GetTitle(title);
        return title.ToUTF8();
    }

    // Members are initialised in this order: usual keeps the global view before the constructor
    // body replaces it, and formats then copies from usual.
    const std::span<const xVergoFileFormat> usual = gFileFormats;
    std::vector<xVergoFileFormat> formats{usual.begin(), usual.end()};
    TemporaryFolder folder;
    // Stands before document, which holds its address, and is therefore destroyed after it. The
    // title is fetched only when TitleChanged comes, so a change that isn't announced leaves an
    // old title here.
    struct : FakeOwner {
        void TitleChanged() override { shown->GetFiling().GetTitle(title); }
        const xVergoDocument* shown;
        VText title; // as its window was told
    } owner;
    xVergoDocument document{&owner};
};

// Each row gives the kind asked for, the file's bytes and the kinds that readers were then called
// with, in order. Two entries mean a second attempt: DOC8 refuses " {\rtf1}" and RTF reads it.
// First bytes can also override the kind at once, as "{\rtf1}" does for TEXT, but "<HTML>" does so
// for ASCM and not for TEXT.
TEST_F(DocumentFiles, AreReadByTheirKindOrTheirFirstBytes) {
    struct Case {
        VCode kind;
        std::string_view bytes;
        std::vector<std::string> read;
    };
    const Case cases[] = {
        {"RTF "_code, "plain", {"RTF "}},
        {"TEXT"_code, "<HTML>", {"TEXT"}},
        {"ASCM"_code, "<HTML>", {"HTML"}},
        {"ASCM"_code, "<html>", {"ASCM"}},
        {"ASCM"_code, "<!doctype HTML>", {"HTML"}},
        {"ASCW"_code, "\xFE\xFF", {"ASCU"}},
        {"PDF "_code, "x", {"PDF "}},
        {"PDF "_code, "", {"PDF "}},
        {"DOC8"_code, "Word", {"DOC8"}},
        {"DOC8"_code, " {\\rtf1}", {"DOC8", "RTF "}},
        {"TEXT"_code, "{\\rtf1}", {"RTF "}},
    };
    for (const auto& [kind, bytes, read] : cases) {
        SCOPED_TRACE(ToText(kind) + std::string(bytes));
        // ReadAnything appends, so the list must be emptied before each row.
        gReadKinds.clear();
        WriteContents(folder.Path("file"), std::string(bytes));
        EXPECT_EQ(Import("file", kind), kDone);
        EXPECT_EQ(gReadKinds, read);
        // A document read from another format keeps no file open and counts as modified, so a
        // later save can't silently replace the source.
        EXPECT_FALSE(document.GetFiling().IsFileOpen());
        EXPECT_TRUE(document.GetFiling().IsModified());
    }
    WriteContents(folder.Path("page.html"), "<b>");
    // With WANY the import finds the kind itself and writes it back, so the variable must be set
    // to WANY again before each call.
    VCode kind = "WANY"_code;
    VText warnings;
    EXPECT_EQ(ImportDocumentFile(document, File("page.html"), kind, warnings), kDone);
    EXPECT_EQ(kind, "HTML"_code);
    kind = "WANY"_code;
    // This file still holds "{\rtf1}" from the last row of the table.
    EXPECT_EQ(ImportDocumentFile(document, File("file"), kind, warnings), kDone);
    EXPECT_EQ(kind, "RTF "_code);
    WriteContents(folder.Path("plain"), "text");
    kind = "WANY"_code;
    EXPECT_EQ(ImportDocumentFile(document, File("plain"), kind, warnings), kDone);
    EXPECT_EQ(kind, "ASCM"_code);
}

TEST_F(DocumentFiles, AreSavedAndOpenedAgain) {
    SetText(u"first");
    ASSERT_EQ(SaveDocumentAs(document, File("letter.qvr", "QVR7"_code), "QVR7"_code), kDone);
    EXPECT_TRUE(document.GetFiling().IsFileOpen());
    EXPECT_EQ(GetTitle(), "letter.qvr");
    SetText(u"second");
    // Set by hand so that the check below shows that saving cleared it.
    document.GetFiling().SetModified(true);
    ASSERT_EQ(SaveDocument(document), xVergoSaved::kYes);
    EXPECT_FALSE(document.GetFiling().IsModified());

    document.MakeEmpty();
    // Asked for as TEXT, the file is still recognised as native: it stays open and the document is
    // unmodified, unlike after an import from another format.
    EXPECT_EQ(Import("letter.qvr", "TEXT"_code), kDone);
    EXPECT_EQ(GetText(), u"second");
    EXPECT_TRUE(document.GetFiling().IsFileOpen());
    EXPECT_FALSE(document.GetFiling().IsModified());
}

// A template stays open after it is saved, but opening it gives a modified document without a
// file. A save as RTF writes the file, yet leaves the document with no open file and still
// modified.
TEST_F(DocumentFiles, TemplatesAndOtherFormatsAreNotSavedOver) {
    SetText(u"text");
    ASSERT_EQ(SaveDocumentAs(document, File("form", "QVT7"_code), "QVT7"_code), kDone);
    EXPECT_TRUE(document.GetFiling().IsFileOpen());
    ASSERT_EQ(Import("form", "QVT7"_code), kDone);
    EXPECT_FALSE(document.GetFiling().IsFileOpen());
    EXPECT_TRUE(document.GetFiling().IsModified());

    document.GetFiling().SetModified(true);
    ASSERT_EQ(SaveDocumentAs(document, File("letter.rtf", "RTF "_code), "RTF "_code), kDone);
    EXPECT_EQ(Contents(folder.Path("letter.rtf")), "text");
    EXPECT_FALSE(document.GetFiling().IsFileOpen());
    EXPECT_TRUE(document.GetFiling().IsModified());
}

// Three failing saves: over the document's own file, with a kind that can't be written, and to a
// new name. The old bytes must survive, no new file may remain, and the document must keep its own
// file.
TEST_F(DocumentFiles, SavingThatFailsLeavesWhatWasThere) {
    SetText(u"good");
    ASSERT_EQ(SaveDocumentAs(document, File("own", "QVR7"_code), "QVR7"_code), kDone);
    const std::string own = Contents(folder.Path("own"));
    SetText(u"fails");
    EXPECT_EQ(SaveDocumentAs(document, File("own", "RTF "_code), "RTF "_code), kNotWritten);
    EXPECT_EQ(SaveDocumentAs(document, File("own", "NONE"_code), "NONE"_code), kNotWritten);
    EXPECT_EQ(SaveDocumentAs(document, File("new", "RTF "_code), "RTF "_code), kNotWritten);
    EXPECT_EQ(Contents(folder.Path("own")), own);
    EXPECT_FALSE(folder.File("new").Exists());
    EXPECT_TRUE(document.GetFiling().IsFileOpen());
    // Succeeds although the text is still "fails", because the native writer is not WriteAnything.
    EXPECT_EQ(SaveDocument(document), xVergoSaved::kYes);
}

// A wrong kind or a missing file leaves text, file and title as they were, even though
// ReadAnything has already set the text to "code 1032" by the time it refuses. Any other failure,
// here 1234, ends with an empty document that has no file.
TEST_F(DocumentFiles, ADocumentThatFailsToOpenIsUntouchedOrEmpty) {
    SetText(u"mine");
    ASSERT_EQ(SaveDocumentAs(document, File("mine", "QVR7"_code), "QVR7"_code), kDone);
    WriteContents(folder.Path("wrong"), "code 1032");
    EXPECT_EQ(Import("wrong", "TEXT"_code), kWrongKind);
    WriteContents(folder.Path("refused"), "\xD0\xCF\x11\xE0\xA1\xB1\x1A\xE1"); // a Word file, and no other
    EXPECT_EQ(Import("refused", "DOC8"_code), kWrongKind);
    EXPECT_EQ(Import("missing", "TEXT"_code), kNotOpened);
    EXPECT_EQ(GetText(), u"mine");
    EXPECT_TRUE(document.GetFiling().IsFileOpen());
    EXPECT_EQ(owner.title.ToUTF8(), "mine");

    WriteContents(folder.Path("damaged"), "code 1234");
    EXPECT_EQ(Import("damaged", "TEXT"_code), 1234);
    EXPECT_EQ(GetText(), u"");
    EXPECT_EQ(document.GetFiling().GetFile(), nullptr);
}

TEST_F(DocumentFiles, UsersAreToldWhatWentWrong) {
    const struct {
        const char* text;
        std::u16string_view alert;
    } cases[] = {{"code 1015", u"damaged"},
                 {"code 1032", u"not a document"},
                 {"code 1100", u"left out"},
                 {"code 1041", u"memory"},
                 {"code 1500", u"can't be opened"}};
    for (const auto& [text, alert] : cases) {
        WriteContents(folder.Path("file"), text);
        OpenDocumentFile(document, File("file"), "TEXT"_code);
        // Taking the alerts also removes them; otherwise the second round would find two.
        const std::vector<std::u16string> alerts = host::StandInHost::Current()->TakeAlerts();
        ASSERT_EQ(alerts.size(), 1u);
        EXPECT_NE(alerts[0].find(alert), alerts[0].npos) << text;
    }
}

TEST_F(DocumentFiles, DialogsProposeTheNameWithoutItsEnd) {
    auto& desktop = dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    std::u16string name;
    // Keeps the proposed name for the checks below. Offering fewer than three types counts as a
    // cancelled dialog, which makes the expected kYes fail. Saving and opening are answered with
    // the same path.
    desktop.AnswerFiles([&](const platform::FileQuestion& question) -> std::optional<platform::FileAnswer> {
        name = question.name;
        if (question.types.size() < 3) return std::nullopt;
        return platform::FileAnswer{folder.File("Report.old.QVR"), question.saving ? 0u : 1u};
    });
    xVergoDocument other(&owner);
    other.GetOptions().hasTitle = true;
    // Only a file name loses its end. This title comes through whole, although it has a dot.
    other.GetOptions().title = VStr<255>("Letter to Dr. Smith");
    EXPECT_EQ(SaveDocument(other), xVergoSaved::kYes);
    EXPECT_EQ(name, u"Letter to Dr. Smith");
    // Lets go of the file, because the other document is about to be saved to the same path.
    other.GetFiling().KeepFileOpen(false);
    SetText(u"report");
    EXPECT_EQ(SaveDocument(document), xVergoSaved::kYes);
    EXPECT_EQ(name, u"Untitled");
    EXPECT_EQ(SaveAsDialog(document), xVergoSaved::kYes);
    // Only the last suffix goes: "Report.old.QVR" is proposed as "Report.old".
    EXPECT_EQ(name, u"Report.old");
    // Emptied so that "report" can only come back from the file.
    SetText(u"");
    OpenDocumentWithDialog(document);
    EXPECT_EQ(GetText(), u"report");
    desktop.AnswerFiles(nullptr);
    EXPECT_EQ(SaveAsDialog(document), xVergoSaved::kCancelled);
}

// Runs each long operation twice: first stopped by the owner, which must leave no trace, then to
// its end. It doesn't use the DocumentFiles fixture, so the usual formats do the reading and
// writing.
TEST(LongWork, IsStoppedWithEscapeAndTakenBack) {
    const TemporaryFolder folder;
    ImpatientOwner owner;
    xVergoDocument document(&owner);
    FakeView view(document);
    document.GetPresentation().AttachView(view);
    // Repeats paragraphs until 150000 characters are reached. With "mine" each has 4 + 70 + 1 =
    // 75, which makes exactly 2000 paragraphs and so 2000 places to replace.
    const auto fill = [&](std::u16string_view paragraph) {
        std::u16string text;
        while (text.size() < 150000) ((text += paragraph) += std::u16string(70, u'.')) += kReturn;
        const xVergoUpdate update(document);
        document.GetEngine().SetText(text);
        document.GetEngine().Select(0, document.GetEngine().GetNbChars());
    };
    const auto save = [&](const char* name, VCode kind) {
        return SaveDocumentAs(document, std::make_unique<VFile>(folder.File(name), kind), kind);
    };
    const auto open = [&](const char* name) {
        VText warnings;
        VCode kind = "WANY"_code;
        return ImportDocumentFile(document, std::make_unique<VFile>(folder.File(name)), kind, warnings);
    };
    const auto replace = [&] {
        xVergoFindReplaceParameters parameters;
        parameters.searchText = VText(u"mine");
        parameters.replacementText = VText(u"yours");
        int32_t count;
        return ReplaceAll(document, parameters, count);
    };
    // The files hold other text than the document will, so a stopped open or save that got partly
    // through shows up in the comparison.
    fill(u"another");
    const std::pair<const char*, VCode> files[] = {
        {"a.qvr", kDocumentKind}, {"a.rtf", "RTF "_code}, {"a.doc", "DOC8"_code}, {"a.html", "HTML"_code}};
    for (const auto& [name, kind] : files) ASSERT_EQ(save(name, kind), kDone);
    fill(u"mine");
    ASSERT_EQ(save("mine", kDocumentKind), kDone);

    const auto changeMargin = [&] {
        // Widens by a relative amount, so each run really changes the layout.
        const auto widen = [](xVergoDocParams& params) { params.leftMargin += 20; };
        return document.ChangeParams(widen) ? int32_t(kDone) : int32_t(kStopped);
    };
    const auto changePaper = [&] {
        // A copy of the setup before the turn, for TakePageSetup to go back to if it is stopped.
        const PageSetupRecord page = document.GetPrintSession().GetPageSetup();
        document.GetPrintSession().SetOrientation(!page.landscape);
        return TakePageSetup(document, page) ? int32_t(kDone) : int32_t(kStopped);
    };
    // Changes the document's own file behind its back. HasFileChanged must stay true through each
    // stopped operation.
    WriteContents(folder.Path("mine"), "by somebody else");
    ASSERT_EQ(ApplyProperty(document, PROP_SPELL_MARK, 1), kDone);
    const std::u16string text(document.GetEngine().GetData());
    document.GetEngine().Select(0, 0);
    // The one change that Undo should take back in each round. If a stopped operation left its own
    // undo step, Undo would hit that instead.
    ASSERT_EQ(InsertCharacters(document, u"changed"), kDone);
    document.GetEngine().SelectAll();
    // The first two differ in when they are stopped: a patience of 3000 outlasts the search
    // through 2000 places, so the stop falls in the replacing.
    const std::pair<const char*, std::function<int32_t()>> works[] = {
        {"replace, while finding", replace},
        {"replace", [&] { return owner.patience = 3000, replace(); }}, // of 2000 places
        {"format", [&] { return ApplyProperty(document, PROP_SIZE, 20); }},
        {"margin", changeMargin},
        {"paper", changePaper},
        {"save", [&] { return save("a.qvr", kDocumentKind); }},
        {"save RTF", [&] { return save("a.rtf", "RTF "_code); }},
        {"save Word", [&] { return save("a.doc", "DOC8"_code); }},
        {"save HTML", [&] { return save("a.html", "HTML"_code); }},
        {"open", [&] { return open("a.qvr"); }},
        {"open RTF", [&] { return open("a.rtf"); }},
        {"open Word", [&] { return open("a.doc"); }},
        {"open HTML", [&] { return open("a.html"); }},
    };
    // All that a stopped operation might disturb, including the memory held for undo and the bytes
    // of two files on disk.
    const auto state = [&] {
        const xVergoEngine& text = document.GetEngine();
        return std::tuple(std::u16string(text.GetData()), text.GetSelectionStart(), text.GetSelectionEnd(),
                          document.GetLines().GetTotalHeight(), document.GetPages().GetPageCount(),
                          document.GetFiling().IsFileOpen(), document.GetFiling().HasFileChanged(),
                          document.GetFiling().IsModified(), document.GetParams(),
                          document.GetPrintSession().IsLandscape(), document.GetUndo().GetBytesInUse(),
                          Contents(folder.Path("a.rtf")), Contents(folder.Path("a.qvr")));
    };
    const auto before = state();
    EXPECT_TRUE(document.GetFiling().HasFileChanged());
    for (const auto& [name, work] : works) {
        SCOPED_TRACE(name);
        owner.isImpatient = true;
        EXPECT_EQ(work(), kStopped);
        // With EXPECT_EQ a failure would print both texts of 150000 characters.
        EXPECT_TRUE(state() == before);
        document.GetUndo().Undo();
        EXPECT_TRUE(document.GetEngine().GetData() == text);
        EXPECT_FALSE(document.GetFiling().IsModified()); // it is as it was saved
        // Brings "changed" back and selects everything, since the next round compares with the
        // same state again.
        document.GetUndo().Redo();
        document.GetEngine().SelectAll();
    }
    // Now without setting isImpatient. Each operation starts from what the one before it left, so
    // the opens read files that the saves have just written.
    for (const auto& [name, work] : works) EXPECT_EQ(work(), kDone) << name;
}

TEST_F(DocumentFiles, GiveTheirStyleSheets) {
    xVergoDocument other;
    xVergoStyleSheet styleSheet;
    styleSheet.format.properties.SetProperty(PROP_FONT, other.GetFonts().GetFontNumber(VStr<31>("Nowhere Sans")));
    other.GetStyleSheets().AddResource(styleSheet, VStr<31>("Quote"));
    ASSERT_EQ(SaveDocumentAs(other, File("other", "QVR7"_code), "QVR7"_code), kDone);
    other.MakeEmpty();

    // Gives this document a font of its own first, so its font numbers need not match those of the
    // other document. The imported style sheet has to find its font by name.
    document.GetFonts().GetFontNumber(VStr<31>("Liberation Mono"));
    const auto import = [&](const std::string& bytes) {
        int32_t result = 0;
        // The callback can only answer yes or no, so the exact code is carried out through result.
        const auto read = [&](VStream& stream) { return (result = ImportStyleSheets(document, stream)) == kDone; };
        ReadFromMemory({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()}, read);
        return result;
    };
    const std::string bytes = Contents(folder.Path("other"));
    ASSERT_EQ(import(bytes), kDone);
    EXPECT_EQ(document.GetStyleSheets().CountStyleSheets(), 2);
    ASSERT_TRUE(document.GetStyleSheets().LoadNamedResource(VStr<31>("Quote"), styleSheet));
    EXPECT_EQ(styleSheet.fontName.ToUTF8(), "Nowhere Sans");
    // Half a native file is recognised but damaged, while plain text is not recognised at all.
    EXPECT_EQ(import(bytes.substr(0, bytes.size() / 2)), kDamaged);
    EXPECT_EQ(import("some text"), kWrongKind);
}
