// Documents that are edited at random, checked after each step. VERGO_DRIVER_SECONDS=300 lets the driver go on for that
// long, with new seeds; VERGO_DRIVER_SEED=7 begins with that one.
#include "DocumentChecks.h"
#include "DocumentEditor.h"
#include "Platform/desktop/Clock.h"
#include "Platform/text/Unicode.h"
#include "document/xVergoPageDrawing.h"
#include "document/xVergoSpelling.h"
#include "document/xVergoWriting.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "spelling/xVergoWordCheck.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "support/RunCommand.h"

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

// On its pages, with the width of their data, which is another one for each.
static std::vector<std::array<int32_t, 7>> GetPictures(const xVergoDocument& inDocument) {
    const xVergoPicturesInPage& pictures = inDocument.GetPicturesInPage();
    std::vector<std::array<int32_t, 7>> found;
    for (int32_t i = 0; i < pictures.GetCount(); i++) {
        const xVergoPictureInPage& p = pictures.GetPicture(i);
        const std::unique_ptr<VValue> data = pictures.ReadPictureData(p);
        const auto* image = dynamic_cast<const VImageData*>(data.get());
        found.push_back({p.left, p.top, p.width, p.height, p.pageCode, p.behind, image ? image->GetWidth() : -1});
    }
    return found;
}

// What a view has shown so far, with the bands that it was told to draw drawn anew.
class ShownPart {
public:
    void Update(DocumentEditor& ioEditor) {
        std::pair band(INT32_MAX, 0);
        for (const auto& [top, bottom] : ioEditor.view.bands)
            band = {std::min(band.first, top), std::max(band.second, bottom)};
        ioEditor.view.bands.clear();
        if (band.first >= band.second) return;
        constexpr double reach = 5; // letters reach out of their line, and so do the handles of a picture
        const double zoom = ioEditor.document.GetZoom();
        Draw(ioEditor.document, *fPainter, std::max(int32_t(std::floor(band.first * zoom - reach)), 0),
             int32_t(std::min(std::ceil(band.second * zoom + reach), double(kHeight))));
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

static void CheckStorage(xVergoDocument& ioDocument) {
    xVergoDocument second, third;
    ASSERT_EQ(OpenNative(second, SaveNative(ioDocument)), kDone);
    ExpectSameDocument(ioDocument, second);
    CheckDocument(second);
    const Bytes saved = SaveNative(second);
    ASSERT_EQ(OpenNative(third, saved), kDone);
    ASSERT_EQ(SaveNative(third), saved);
}

static void Drive(uint32_t inSeed, int32_t inSteps) {
    DocumentEditor editor(inSeed);
    xVergoDocument& document = editor.document;
    document.GetPresentation().AttachView(editor.view);
    editor.Fill();
    const Texts first = GetTexts(document);
    const auto firstPictures = GetPictures(document);
    ShownPart shown;
    for (int32_t step = 0; step < inSteps; step++) {
        editor.Step();
        CheckDocument(document);
        shown.Update(editor);
        if (step % 5 == 0) {
            EXPECT_EQ(shown.FindStaleRow(document), -1);
        }
        if (testing::Test::HasFailure())
            FAIL() << "seed " << inSeed << ", step " << step << ": " << editor.GetLastOperation();
    }
    SCOPED_TRACE(inSeed);
    CheckStorage(document);

    // References are shown or not in all of the history alike.
    SetObjectDisplayModeAllAreas(document, false);
    xVergoUndo& undo = document.GetUndo();
    while (undo.CanRedo()) undo.Redo();
    const Texts last = GetTexts(document);
    const auto lastPictures = GetPictures(document);
    while (undo.CanUndo()) undo.Undo();
    EXPECT_EQ(GetTexts(document), first);
    EXPECT_EQ(GetPictures(document), firstPictures);
    CheckDocument(document);
    while (undo.CanRedo()) undo.Redo();
    EXPECT_EQ(GetTexts(document), last);
    EXPECT_EQ(GetPictures(document), lastPictures);
    CheckDocument(document);
}

struct DocumentDriver : testing::Test {
    DocumentDriver() { platform::SetClock({2024, 5, 17, 12, 30, 0}); } // dates change when they are read
    ~DocumentDriver() override { platform::RunClock(); }
};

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
    for (uint32_t seed = first; seed < first + 3 || Clock::now() < end; seed++) {
        inTest(seed);
        if (testing::Test::HasFailure()) break;
    }
}

TEST_F(DocumentDriver, EveryStepLeavesASoundDocument) {
    RunFor([](uint32_t seed) { Drive(seed, 150); });
}

// The text, with its marked parts in brackets.
static std::string ShowMarks(const xVergoEngine& inText) {
    std::u16string shown;
    bool isMarked = false, isOpen = false;
    for (xVergoTextCursor cursor = inText.Walk(0, inText.GetDataSize()); cursor.Next();) {
        if (cursor.IsProperty()) {
            if (cursor.GetTag() == PROP_SPELL_MARK) isMarked = cursor.GetValue();
            continue;
        }
        if (isMarked != isOpen) shown += isMarked ? u'<' : u'>';
        isOpen = isMarked;
        shown += cursor.IsText() ? cursor.GetText() : u"*";
    }
    return platform::ToUTF8(shown);
}

static void ExpectMarksOfAFreshCheck(const xVergoDocument& inDocument) {
    for (const xVergoAreaNumber area : kAreaOrder) {
        const xVergoEngine& text = inDocument.GetArea(area).engine;
        xVergoDocument anew;
        anew.GetEngine().SetText(text.GetData());
        ClearAllSpellingMarks(anew);
        CheckAllSpelling(anew);
        EXPECT_EQ(ShowMarks(text), ShowMarks(anew.GetEngine())) << "text " << area;
    }
}

// Only the words around a change are checked. What joins or parts words, or makes addresses of them, is typed anywhere.
TEST_F(DocumentDriver, SpellingFollowsEveryChange) {
    StartSpelling();
    RunFor([](uint32_t seed) {
        std::mt19937 random(seed);
        DocumentEditor editor(seed);
        xVergoDocument& document = editor.document;
        document.GetOptions().spellAsTyped = true;
        editor.Fill();
        for (int step = 0; step < 150; step++) {
            editor.Step();
            constexpr std::u16string_view typed = u" \r'@/-.xs";
            if (random() % 2) TypeCharacter(document, typed[random() % typed.size()]);
            if (document.GetUndo().CanRedo() || random() % 3 == 0) continue;
            CheckChangedText(document);
            ExpectMarksOfAFreshCheck(document);
            if (testing::Test::HasFailure())
                FAIL() << "seed " << seed << ", step " << step << ": " << editor.GetLastOperation();
        }
    });
    SetSpellChecker(nullptr);
}

// Words, blocks and a piece without any gap, in one paragraph: no part begins or ends in the midst of them.
TEST_F(DocumentDriver, LongTextsAreCheckedPartByPart) {
    StartSpelling();
    std::u16string data;
    for (int32_t i = 0; data.size() < 150000; i++) {
        data += i % 3 ? u"wrng " : u"right ";
        if (i % 7 == 0) AppendProperty(data, PROP_BOLD, i % 2);
        if (i % 11 == 0) AppendTab(data);
        if (i == 8000) data.append(50000, u'x') += u"@y ";
    }
    xVergoDocument document;
    document.GetOptions().spellAsTyped = true;
    document.GetEngine().SetText(data);
    int32_t parts = 0;
    for (; document.GetEngine().GetUnchecked(); parts++) CheckChangedText(document);
    EXPECT_GT(parts, 3);
    ExpectMarksOfAFreshCheck(document);
    SetSpellChecker(nullptr);
}

TEST_F(DocumentDriver, EitherByteOrderGivesTheSameDocument) {
    const TemporaryFolder folder;
    const std::string program = std::filesystem::path(__FILE__).parent_path() / "other_order.py";
    for (const uint32_t seed : {1, 2, 3}) {
        DocumentEditor editor(seed);
        editor.Fill();
        for (int step = 0; step < 100; step++) editor.Step();
        const Bytes saved = SaveNative(editor.document);
        WriteContents(folder.Path("big"), std::string(saved.begin(), saved.end()));
        RunCommand("/usr/bin/python3 \"" + program + "\" '" + folder.Path("big") + "' '" + folder.Path("little") + "'");
        const std::string turned = Contents(folder.Path("little"));
        ASSERT_EQ(turned.size(), saved.size());
        xVergoDocument opened, again;
        ASSERT_EQ(OpenNative(opened, Bytes(turned.begin(), turned.end())), kDone);
        ExpectSameDocument(editor.document, opened);
        ASSERT_EQ(OpenNative(again, SaveNative(opened)), kDone);
        ExpectSameDocument(editor.document, again);
        if (HasFailure()) FAIL() << "seed " << seed;
    }
}

// Cut or flipped at random, a file is refused or becomes a document that can be shown and saved.
TEST_F(DocumentDriver, DamagedFilesAreRefusedOrRepaired) {
    int32_t opened = 0;
    RunFor([&](uint32_t seed) {
        std::mt19937 random(seed);
        DocumentEditor editor(seed);
        editor.Fill();
        for (int step = 0; step < 60; step++) editor.Step();
        const Bytes saved = SaveNative(editor.document);
        for (int round = 0; round < 40; round++) {
            Bytes damaged = saved;
            if (round % 8 == 0) damaged.resize(random() % saved.size());
            for (uint32_t flips = random() % 4; flips > 0 && !damaged.empty(); flips--)
                damaged[random() % damaged.size()] ^= uint8_t(1 << random() % 8);
            xVergoDocument document;
            const int32_t result = OpenNative(document, damaged);
            if (result != kDone && result != kRepaired) {
                EXPECT_EQ(document.GetEngine().GetDataSize(), 0);
                continue;
            }
            opened++;
            CheckDocument(document);
            VOffscreenPainter painter(600, 800);
            DrawPage(document, painter, {.update = {0, 0, 600, 800}});
            xVergoDocument again;
            EXPECT_EQ(OpenNative(again, SaveNative(document)), kDone);
            if (testing::Test::HasFailure()) FAIL() << "seed " << seed << ", round " << round;
        }
    });
    EXPECT_GT(opened, 0);
}
