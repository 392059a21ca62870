// Documents that are edited at random, checked after each step. VERGO_DRIVER_SECONDS=300 lets the driver go on for that
// long, with new seeds; VERGO_DRIVER_SEED=7 begins with that one.
#include "DocumentEditor.h"

#include "Platform/Clock.h"
#include "document/xVergoEditing.h"
#include "document/xVergoNativeFile.h"
#include "document/xVergoPageDrawing.h"
#include "graphics/VPainter.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"
#include "text/xVergoTextCodec.h"

#include <gtest/gtest.h>

#include <chrono>
#include <filesystem>

using namespace oldpack;

using Bytes = std::vector<uint8_t>;
using Texts = std::array<std::u16string, kAreaCount>;

static Texts GetTexts(const xVergoDocument& inDocument) {
    Texts texts;
    for (const xVergoAreaNumber area : kAreaOrder) texts[size_t(area)] = inDocument.GetArea(area).engine.GetData();
    return texts;
}

// The same text, with the same selection, made at one go.
struct Anew {
    Anew(xVergoDocument& inDocument, xVergoAreaNumber inArea)
        : settings{inDocument.GetParams(), inDocument.GetFonts(), inArea == kBody} {
        const xVergoEngine& text = inDocument.GetArea(inArea).engine;
        engine.SetText(text.GetData());
        engine.Select(text.GetSelectionStart(), text.GetSelectionEnd());
        pages.Update(lines.Update());
    }

    xVergoLayoutSettings settings;
    xVergoTextOwner owner;
    xVergoEngine engine{owner};
    xVergoLines lines{settings, engine};
    xVergoPages pages{settings.params, lines};
};

static void CheckSelection(const xVergoEngine& inText, const xVergoEngine& inAnew) {
    const auto describe = [](const xVergoEngine& text) {
        return std::array{text.GetSelectionDataStart(),
                          text.GetSelectionDataEnd(),
                          text.GetParagraphStart(),
                          text.GetParagraphEnd(),
                          text.GetParagraphDataStart(),
                          text.GetParagraphDataEnd(),
                          text.GetWordStart(),
                          text.GetWordEnd(),
                          text.GetSelectedParagraphCount()};
    };
    EXPECT_EQ(describe(inText), describe(inAnew));
    EXPECT_TRUE(inText.GetSelectionStates() == inAnew.GetSelectionStates());
    EXPECT_TRUE(inText.GetSelectionStartProperties() == inAnew.GetSelectionStartProperties());
    EXPECT_TRUE(inText.GetCurrentTabs() == inAnew.GetCurrentTabs());
}

static void CheckDocument(xVergoDocument& inDocument) {
    for (const xVergoAreaNumber number : kAreaOrder) {
        SCOPED_TRACE(number);
        const xVergoTextArea& area = inDocument.GetArea(number);
        ASSERT_TRUE(area.engine.CheckConsistency());
        ASSERT_TRUE(area.lines.CheckConsistency());
        const Anew anew(inDocument, number);
        CheckSelection(area.engine, anew.engine);
        ASSERT_EQ(area.lines.GetNbLines(), anew.lines.GetNbLines());
        xVergoLines::Place line = area.lines.GetLine(0), other = anew.lines.GetLine(0);
        for (; line; area.lines.GetList().Next(line), anew.lines.GetList().Next(other))
            ASSERT_TRUE(*line == *other) << "line " << line.index;
        if (number != kBody) continue;
        ASSERT_EQ(inDocument.GetPages().GetPageCount(), anew.pages.GetPageCount());
        for (int32_t page = 0; page < anew.pages.GetPageCount(); page++)
            ASSERT_TRUE(inDocument.GetPages().GetPage(page) == anew.pages.GetPage(page)) << "page " << page;
    }
}

// What a view has shown so far, with the bands that it was told to draw drawn anew.
class ShownPart {
public:
    void Update(DocumentEditor& ioEditor) {
        std::pair band(INT32_MAX, 0);
        for (const auto& [top, bottom] : ioEditor.view.bands)
            band = {std::min(band.first, top), std::max(band.second, bottom)};
        ioEditor.view.bands.clear();if(getenv("DBG2"))fprintf(stderr,"band %d %d zoom %g\n",band.first,band.second,ioEditor.document.GetZoom());

        Draw(ioEditor.document, *fPainter, std::max(band.first, 0), std::min(band.second, kHeight));
    }

    // The first row that looks different from what is drawn at one go; -1 when there is none. Cairo may lose a row of
    // pixels of an accent at the edge of a clip: a few rows more have to differ.
    int32_t FindStaleRow(xVergoDocument& ioDocument) const {
        VOffscreenPainter whole(kWidth, kHeight);
        Draw(ioDocument, whole, 0, kHeight);
        std::vector<int32_t> rows;
        for (int32_t y = 0; y < kHeight; y++)
            for (int32_t x = 0; x < kWidth; x++) {
                const uint32_t a = PixelAt(fPainter->GetPort(), x, y), b = PixelAt(whole.GetPort(), x, y);
                if (((a ^ b) & 0xE0E0E0) == 0) continue;
                rows.push_back(y);
                break;
            }
        if (rows.size() > 4&&getenv("DBG")){cairo_surface_write_to_png(fPainter->GetPort().Image(),"/tmp/a.png");cairo_surface_write_to_png(whole.GetPort().Image(),"/tmp/b.png");}
        return rows.size() > 4 ? rows.front() : -1;
    }

private:
    static constexpr int32_t kWidth = 600, kHeight = 1000;

    static void Draw(xVergoDocument& ioDocument, VPainter& ioPainter, int32_t inTop, int32_t inBottom) {
        if (inTop >= inBottom) return;
        const VRect part(0, inTop, kWidth, inBottom - inTop);
        ioPainter.PushClip(true);
        ioPainter.SetClipRect(part, true);
        ioPainter.EraseRect(part);
        DrawPage(ioDocument, ioPainter, {.update = part, .pageLeft = 4});
        ioPainter.PopClip();
    }

    std::unique_ptr<VOffscreenPainter> fPainter = std::make_unique<VOffscreenPainter>(kWidth, kHeight);
};

static Bytes Save(xVergoDocument& ioDocument) {
    return WriteToMemory([&](VStream& stream) { EXPECT_TRUE(WriteNativeDocument(ioDocument, stream)); });
}

static int32_t Open(xVergoDocument& ioDocument, const Bytes& inBytes) {
    int32_t result = -1;
    ReadFromMemory(inBytes, [&](VStream& stream) {
        result = ReadNativeDocument(ioDocument, stream, false);
        return true;
    });
    return result;
}

// A text in which each block says something new: what documents that look the same have in common.
static Bytes Normalize(std::u16string_view inText) {
    std::u16string text;
    xVergoFormat written, running;
    bool startsParagraph = true;
    const auto append = [&](std::u16string_view item, bool endsParagraph) {
        if (startsParagraph) {
            AppendParagraphChanges(text, written, running);
            written.CopyParagraph(running);
        }
        AppendCharacterChanges(text, written.properties, running.properties);
        written.properties.CopyCharacter(running.properties);
        text += item;
        startsParagraph = endsParagraph;
    };
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        if (cursor.IsProperty())
            running.Apply(cursor.GetTag(), cursor.GetValue());
        else if (cursor.IsObject())
            append(inText.substr(size_t(cursor.GetPosition()), size_t(cursor.GetEnd() - cursor.GetPosition())),
                   IsBreakTag(cursor.GetTag()));
        else
            for (const UniChar& character : cursor.GetText()) append({&character, 1}, character == kReturn);
    }
    return EncodeDocumentText(text);
}

static void ExpectSameStyleSheets(const xVergoStyleSheets& inA, const xVergoStyleSheets& inB) {
    ASSERT_EQ(inA.GetStyleSheetList(), inB.GetStyleSheetList());
    for (const int16_t id : inA.GetStyleSheetList()) {
        xVergoStyleSheet a, b;
        ASSERT_TRUE(inA.LoadResource(id, a) && inB.LoadResource(id, b));
        EXPECT_TRUE(a.format == b.format && a.states == b.states) << "style sheet " << id;
    }
}

// In all that is stored.
static void ExpectSameDocument(xVergoDocument& inA, xVergoDocument& inB) {
    for (const xVergoAreaNumber area : kAreaOrder) {
        const Bytes a = Normalize(inA.GetArea(area).engine.GetData()), b = Normalize(inB.GetArea(area).engine.GetData());
        ASSERT_EQ(a, b) << "text " << area;
    }
    xVergoDocParams params = inA.GetParams();
    params.zoom = inB.GetParams().zoom; // which comes back on demand only
    EXPECT_TRUE(params == inB.GetParams());
    EXPECT_EQ(inA.GetInfos().title.ToUTF8(), inB.GetInfos().title.ToUTF8());
    EXPECT_EQ(inA.GetFonts().CountFonts(), inB.GetFonts().CountFonts());
    ExpectSameStyleSheets(inA.GetStyleSheets(), inB.GetStyleSheets());
    ASSERT_EQ(inA.GetPicturesInPage().GetCount(), inB.GetPicturesInPage().GetCount());
    for (int32_t i = 0; i < inA.GetPicturesInPage().GetCount(); i++) {
        const xVergoPictureInPage &a = inA.GetPicturesInPage().GetPicture(i), &b = inB.GetPicturesInPage().GetPicture(i);
        EXPECT_EQ(std::tie(a.left, a.top, a.width, a.height, a.pageCode, a.behind, a.mode),
                  std::tie(b.left, b.top, b.width, b.height, b.pageCode, b.behind, b.mode));
        EXPECT_TRUE(inB.GetPicturesInPage().ReadPictureData(b));
    }
}

static void CheckStorage(xVergoDocument& ioDocument) {
    xVergoDocument second, third;
    ASSERT_EQ(Open(second, Save(ioDocument)), kDone);
    ExpectSameDocument(ioDocument, second);
    CheckDocument(second);
    const Bytes saved = Save(second);
    ASSERT_EQ(Open(third, saved), kDone);
    ASSERT_EQ(Save(third), saved);
}

static void Drive(uint32_t inSeed, int32_t inSteps) {
    DocumentEditor editor(inSeed);
    xVergoDocument& document = editor.document;
    document.AttachView(editor.view);
    editor.Fill();
    const Texts first = GetTexts(document);
    ShownPart shown;
    for (int32_t step = 0; step < inSteps; step++) {
        editor.Step();
        CheckDocument(document);
        shown.Update(editor);
        EXPECT_EQ(shown.FindStaleRow(document), -1);
        if (testing::Test::HasFailure())
            FAIL() << "seed " << inSeed << ", step " << step << ": " << editor.GetLastOperation();
    }
    if (std::getenv("DBG"))
        fprintf(stderr, "%u: %d chars %d pages undo %d\n", inSeed, document.GetArea(kBody).engine.GetNbChars(),
                document.GetPages().GetPageCount(), document.GetUndo().CanUndo());
    SCOPED_TRACE(inSeed);
    CheckStorage(document);

    // References are shown or not in all of the history alike.
    SetObjectDisplayModeAllAreas(document, false);
    xVergoUndo& undo = document.GetUndo();
    while (undo.CanRedo()) undo.Redo();
    const Texts last = GetTexts(document);
    while (undo.CanUndo()) undo.Undo();
    EXPECT_EQ(GetTexts(document), first);
    CheckDocument(document);
    while (undo.CanRedo()) undo.Redo();
    EXPECT_EQ(GetTexts(document), last);
    CheckDocument(document);
}

static uint32_t GetFirstSeed() {
    const char* seed = std::getenv("VERGO_DRIVER_SEED");
    return seed ? uint32_t(std::atoi(seed)) : 1;
}

// A few seeds, or as many as there is time for.
static void RunFor(const std::function<void(uint32_t)>& inTest) {
    using Clock = std::chrono::steady_clock;
    const char* seconds = std::getenv("VERGO_DRIVER_SECONDS");
    const auto end = Clock::now() + std::chrono::seconds(seconds ? std::atoi(seconds) : 0);
    const uint32_t first = GetFirstSeed();
    platform::SetClock({2024, 5, 17, 12, 30, 0}); // dates change when they are read
    for (uint32_t seed = first; seed < first + 3 || Clock::now() < end; seed++) {
        inTest(seed);
        if (testing::Test::HasFailure()) break;
    }
    platform::RunClock();
}

TEST(DocumentDriver, EveryStepLeavesASoundDocument) {
    RunFor([](uint32_t seed) { Drive(seed, 150); });
}

TEST(DocumentDriver, EitherByteOrderGivesTheSameDocument) {
    const TemporaryFolder folder;
    const std::string program = std::filesystem::path(__FILE__).parent_path() / "other_order.py";
    for (const uint32_t seed : {1, 2, 3}) {
        DocumentEditor editor(seed);
        editor.Fill();
        for (int step = 0; step < 100; step++) editor.Step();
        const Bytes saved = Save(editor.document);
        WriteContents(folder.Path("big"), std::string(saved.begin(), saved.end()));
        RunCommand("python3 '" + program + "' '" + folder.Path("big") + "' '" + folder.Path("little") + "'");
        const std::string turned = Contents(folder.Path("little"));
        ASSERT_EQ(turned.size(), saved.size());
        xVergoDocument opened, again;
        ASSERT_EQ(Open(opened, Bytes(turned.begin(), turned.end())), kDone);
        ExpectSameDocument(editor.document, opened);
        ASSERT_EQ(Open(again, Save(opened)), kDone);
        ExpectSameDocument(editor.document, again);
        if (HasFailure()) FAIL() << "seed " << seed;
    }
}

// Cut or flipped at random, a file is refused or becomes a document that can be shown and saved.
TEST(DocumentDriver, DamagedFilesAreRefusedOrRepaired) {
    int32_t opened = 0;
    RunFor([&](uint32_t seed) {
        std::mt19937 random(seed);
        DocumentEditor editor(seed);
        editor.Fill();
        for (int step = 0; step < 60; step++) editor.Step();
        const Bytes saved = Save(editor.document);
        for (int round = 0; round < 40; round++) {
            Bytes damaged = saved;
            if (round % 8 == 0) damaged.resize(random() % saved.size());
            for (uint32_t flips = random() % 4; flips > 0 && !damaged.empty(); flips--)
                damaged[random() % damaged.size()] ^= uint8_t(1 << random() % 8);
            xVergoDocument document;
            const int32_t result = Open(document, damaged);
            if (result != kDone && result != kRepaired) {
                EXPECT_EQ(document.GetEngine().GetDataSize(), 0);
                continue;
            }
            opened++;
            CheckDocument(document);
            VOffscreenPainter painter(600, 800);
            DrawPage(document, painter, {.update = {0, 0, 600, 800}});
            xVergoDocument again;
            EXPECT_EQ(Open(again, Save(document)), kDone);
            if (testing::Test::HasFailure()) FAIL() << "seed " << seed << ", round " << round;
        }
    });
    EXPECT_GT(opened, 0);
}
