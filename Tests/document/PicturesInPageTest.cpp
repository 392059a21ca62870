/*
 * Places pictures on pages and checks on which pages they show, how they are hit, moved, undone
 * and stored. Pictures live in a list beside the text, while their data are PICT resources in the
 * document's container, so several tests look at both. Indices shift when a picture is removed,
 * and the selection is one of these indices. Undo covers text and pictures in one common sequence.
 */
#include "document/xVergoPicturesInPage.h"
#include "document/xVergoWriting.h"

#include "Platform/text/Unicode.h"
#include "document/FakeOwner.h"
#include "document/xVergoScopes.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"

#include <gtest/gtest.h>

using namespace oldpack;

// The paper of 400 by 300 points sets the limits that moving and growing run into.
struct PicturesInPage : testing::Test {
    PicturesInPage() {
        document.ChangeParams([](auto& p) { p.paperRect = {0, 0, 400, 300}; });
    }

    // Adds a frame of the given size; the placement takes its width and height from the picture. A
    // failed ASSERT_EQ leaves this helper but not the test that called it.
    void Add(const xVergoPictureInPage& inPlacement, int32_t inWidth = 50, int32_t inHeight = 20) {
        VPictureRecorder recorder(0, 0, inWidth, inHeight);
        recorder.FrameRect(0, 0, inWidth, inHeight);
        ASSERT_EQ(pictures.AddPicture(*recorder.GetPictData(), inPlacement), kDone);
    }
    // Needs at least one picture. It looks the picture up anew on each call, so it stays right
    // after changes to the list.
    const xVergoPictureInPage& Last() { return pictures.GetPicture(pictures.GetCount() - 1); }

    xVergoDocument document;
    // Declared after document, which it refers to and which has to exist first.
    xVergoPicturesInPage& pictures = document.GetPicturesInPage();
};

TEST_F(PicturesInPage, StandOnTheirPages) {
    // A code from 0 up names one page. Among the new codes, -1 means all pages, less the first if
    // that is special, or the first and third if left and right differ; -2 then means the second
    // and fourth. The old codes ignore these two settings: -1 means all pages, and -2 and -3 are
    // the two sides of facing pages. Only there does notOnFirstPage count.
    const struct {
        bool oldCodes;
        int32_t code;
        bool notOnFirstPage, firstPageSpecial, leftRightDifferent, facingPages;
        const char* pages; // of the first four
    } cases[] = {{false, 2, false, false, false, false, "..x."}, {false, -1, false, false, false, false, "xxxx"},
                 {false, -1, false, true, false, false, ".xxx"}, {false, -1, false, false, true, false, "x.x."},
                 {false, -2, false, false, true, false, ".x.x"}, {false, -2, false, false, false, false, "...."},
                 {false, -3, false, false, true, false, "...."}, {true, -1, false, true, true, false, "xxxx"},
                 {true, -1, true, false, false, false, ".xxx"},  {true, -2, false, false, false, true, "x.x."},
                 {true, -3, true, false, false, true, ".x.x"}};
    for (const auto& c : cases) {
        xVergoDocParams params = document.GetParams();
        params.firstPageSpecial = c.firstPageSpecial;
        params.leftRightDifferent = c.leftRightDifferent;
        params.facingPages = c.facingPages;
        const xVergoPictureInPage picture{
            .oldCodes = c.oldCodes, .pageCode = c.code, .notOnFirstPage = c.notOnFirstPage};
        std::string pages;
        for (int32_t page = 0; page < 4; page++) pages += picture.IsOnPage(params, page) ? 'x' : '.';
        EXPECT_EQ(pages, c.pages) << c.oldCodes << ' ' << c.code;
    }
}

TEST_F(PicturesInPage, TheLastOneIsHitFirst) {
    Add({.left = 10, .top = 10});
    Add({.left = 20, .top = 10});
    Add({.left = 10, .top = 10, .behind = true});
    // Both front pictures cover x = 30 and the later one wins. At x = 15 there is only the one
    // that begins at 10. The third argument asks for pictures behind the text instead.
    EXPECT_TRUE(pictures.HitTest(30, 20, false, true));
    EXPECT_EQ(pictures.GetSelection(), 1);
    EXPECT_TRUE(pictures.HitTest(15, 20, false, true));
    EXPECT_EQ(pictures.GetSelection(), 0);
    EXPECT_TRUE(pictures.HitTest(30, 20, true, true));
    EXPECT_EQ(pictures.GetSelection(), 2);
    EXPECT_FALSE(pictures.HitTest(15, 324, false, true)); // there is no second page
    // Hitting nothing also drops the selection.
    EXPECT_FALSE(pictures.HasSelection());

    pictures.Select(2);
    // Removing a picture before the selected one moves the selection from 2 to 1, so it stays with
    // the same picture.
    pictures.RemovePicture(0);
    EXPECT_EQ(pictures.GetSelection(), 1);
    // Without an index the selected picture goes, and its PICT resource with it: one of three is
    // left.
    pictures.RemovePicture();
    EXPECT_FALSE(pictures.HasSelection());
    EXPECT_EQ(document.GetContainer().CountResources("PICT"_code), 1);
}

TEST_F(PicturesInPage, StayOnThePaper) {
    Add({.left = 340, .top = 10}, 10, 20);
    pictures.Select(0);
    const auto expect = [&](int32_t left, int32_t top, int32_t width, int32_t height) {
        EXPECT_EQ(VRect(Last().left, Last().top, Last().width, Last().height), VRect(left, top, width, height));
    };
    // 10 - 20 would be negative, so the width stops at the smallest size, 8.
    pictures.GrowSelected(-20, 10);
    expect(340, 10, 8, 30);
    // The left edge stops at 400 - 8 = 392, the top at 0.
    pictures.MoveSelected(200, -20);
    expect(392, 0, 8, 30);
    pictures.ResizeSelected(-10, 5, 12, 40);
    expect(382, 5, 12, 40);
    // The top stops at 0 and the width at 400 - 382 = 18. The height becomes 45, which reaches the
    // old bottom, 5 + 40.
    pictures.ResizeSelected(0, -10, 50, 60);
    expect(382, 0, 18, 45);

    Add({.left = 10, .top = 5000}, 10, 20); // below it, since that became smaller
    pictures.Select(1);
    // A picture that is already below the paper is neither moved back nor shrunk. It can grow
    // wider, 10 + 5 = 15, but no taller.
    pictures.GrowSelected(5, 5);
    expect(10, 5000, 15, 20);
    pictures.ResizeSelected(0, 0, 25, 30);
    expect(10, 5000, 25, 20);
}

TEST_F(PicturesInPage, AreUndoneInTheOrderOfWhatWasDone) {
    xVergoUndo& undo = document.GetUndo();
    undo.Resume();
    document.SetDisplayMode(xVergoDocParams::kPageView);
    // The text, then the left edge of each picture, with ">" before the selected one.
    const auto state = [&] {
        std::string text = platform::ToUTF8(document.GetEngine().GetData());
        for (int32_t i = 0; i < pictures.GetCount(); i++)
            text += (i == pictures.GetSelection() ? " >" : " ") + std::to_string(pictures.GetPicture(i).left);
        return text;
    };
    std::vector<std::string> states = {state()};
    // Makes one change, closes it so that the next can't join it, and notes the result. There is
    // thus one noted state for each undo step, besides the first.
    const auto step = [&](const auto& change) {
        change();
        undo.ClosePending();
        states.push_back(state());
    };
    step([&] { Add({.left = 10}); });
    step([&] { TypeCharacter(document, 'a'); });
    step([&] { InsertBreak(document, kPageBreakObject); });
    step([&] { Add({.left = 20, .pageCode = 1}); });
    pictures.Select(1);
    // Selecting is no step of its own, so the state before the next step is noted again with the
    // selection.
    states.back() = state();
    // Three moves in a row make one step: the picture goes from 20 to 23, and a single undo brings
    // it back.
    step([&] {
        for (int i = 0; i < 3; i++) pictures.MoveSelected(1, 0, true);
    });
    // A move that changes nothing must not add a step, or the states below would no longer match.
    pictures.MoveSelected(0, -100); // it is at the top already
    step([&] { DeleteSelection(document); });
    // The index of the state in which the document counts as unmodified.
    const size_t saved = states.size() - 1;
    document.GetFiling().SetModified(false);
    step([&] { // from the text onto the page
        // Deleting the text and adding the picture become one step. The group ends with the
        // lambda, before step closes the change.
        const StUndoGroup group(undo, kDragGroup);
        document.GetEngine().Select(0, 1);
        DeleteSelection(document);
        Add({.left = 30});
    });

    // Undoing leads from state i to i - 1. Seven states were noted before saving, so saved is 6,
    // and the first undo, with i = 7, has to make the document unmodified again.
    for (size_t i = states.size(); --i > 0;) {
        EXPECT_EQ(state(), states[i]);
        undo.Undo();
        EXPECT_EQ(document.GetFiling().IsModified(), i - 1 != saved);
    }
    EXPECT_EQ(state(), states[0]);
    EXPECT_FALSE(undo.CanUndo());
    EXPECT_EQ(document.GetContainer().CountResources("PICT"_code), 0);
    while (undo.CanRedo()) undo.Redo();
    EXPECT_EQ(state(), states.back());
    // Undoing removed the picture data from the container, so redoing has to bring back the data
    // as well as the placement.
    EXPECT_TRUE(pictures.ReadPictureData(Last()));
}

// Whoever presses Delete means what they see.
TEST_F(PicturesInPage, LoseTheSelectionWithTheirPage) {
    FakeView view(document);
    document.GetPresentation().AttachView(view);
    document.SetDisplayMode(xVergoDocParams::kPageView);
    InsertBreak(document, kPageBreakObject);
    Add({.left = 20, .pageCode = 1});
    ASSERT_EQ(document.GetPages().GetPageCount(), 2);
    pictures.Select(0);
    // Deleting all text takes the page break with it, and the picture's page is gone. The picture
    // stays in the list, but it can't be seen and so can't remain selected.
    Edit(document, [](xVergoEngine& text) { // as a program does
        text.SelectAll();
        return text.DeleteSelection();
    });
    EXPECT_FALSE(pictures.HasSelection());
    EXPECT_EQ(pictures.GetCount(), 1);
}

TEST_F(PicturesInPage, AreStored) {
    Add({.left = 10, .top = 20, .oldCodes = true, .pageCode = -3, .notOnFirstPage = true, .mode = 5});
    ASSERT_TRUE(pictures.Write());
    const StResource chunk(document.GetContainer(), "wPIX"_code, 0);
    // The head and the count take 12 bytes. A record is seven longs, three words, a byte and a
    // word: 28 + 6 + 1 + 2 = 37.
    EXPECT_EQ(chunk.Size(), 12u + 37);

    const auto picture = pictures.ReadPictureData(Last());
    ASSERT_TRUE(picture);
    ASSERT_TRUE(pictures.Read());
    ASSERT_EQ(pictures.GetCount(), 1);
    EXPECT_EQ(Last().left, 10);
    EXPECT_EQ(Last().width, 50);
    EXPECT_EQ(Last().mode, 5);
    EXPECT_FALSE(Last().oldCodes);
    // Reading gives new codes: the old -3 and the new -2 mean the same side.
    EXPECT_EQ(Last().pageCode, -2);
    EXPECT_TRUE(pictures.ReadPictureData(Last()));
}

// Records were shorter once; a count that is not true gives no more than there are.
TEST_F(PicturesInPage, OlderListsAreRead) {
    // A found of -1 means that reading fails, as for an unknown version or a negative count. A
    // count of 1000000 gives the one record that is there.
    const struct {
        VCode version;
        int32_t count, found;
        bool expression;
    } cases[] = {{"B100"_code, 1, 1, false},
                 {"B101"_code, 1, 1, true},
                 {"B102"_code, 1000000, 1, true},
                 {"B104"_code, 1, -1, false},
                 {"B103"_code, -1, -1, false}};
    for (const auto& [version, count, found, expression] : cases) {
        ASSERT_TRUE(
            WriteChunk(document.GetContainer(), "wPIX"_code, 0, [&, version = version, count = count](VStream& stream) {
                WriteHead(stream, "wPIX"_code, version);
                stream.PutLong(count);
                // Lengths are in twentieths of a point. An expression takes its width from the
                // third, 600 / 20 = 30, a picture from the fifth, 100 / 20 = 5.
                for (const int32_t length : {20, 40, 600, 400, 100, 80, -1}) stream.PutLong(length);
                stream.PutWord(0);
                stream.PutWord(6);
                stream.PutWord(128);
                // The byte that marks an expression came with B101, the last word with B102.
                if (version > "B100"_code) stream.PutByte(1);
                if (version > "B101"_code) stream.PutWord(0);
            }));
        // Empties the list, so that the count below comes from this reading alone.
        pictures.DeleteAll();
        EXPECT_EQ(pictures.Read(), found >= 0);
        ASSERT_EQ(pictures.GetCount(), std::max(found, 0));
        if (found < 0) continue;
        EXPECT_EQ(Last().isExpression, expression);
        // In B100 the stored 6 is not used and the mode becomes 4.
        EXPECT_EQ(Last().mode, version == "B100"_code ? 4 : 6);
        EXPECT_EQ(Last().width, expression ? 30 : 5);
    }
}
