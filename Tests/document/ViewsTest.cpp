// What a document tells the area that shows it.
#include "document/FakeOwner.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoWriting.h"

#include <gtest/gtest.h>

using namespace oldpack;

// A document of 200 returns, shown in pages by a view that records what it is told to draw. Each
// line holds one character, so places and line numbers are the same until something is typed.
struct Views : testing::Test {
    Views() {
        document.GetPresentation().AttachView(view);
        document.SetDisplayMode(xVergoDocParams::kPageView);
        InsertCharacters(document, std::u16string(200, kReturn));
        document.GetEngine().SelectStart();
        // The first refresh draws everything. It is taken away here, so that tests see only what
        // they cause themselves.
        Update();
        view.TakeBand();
        height = document.GetLines().GetLine(0)->height;
    }

    // Both lines are included and count from 0 on the first page: 3 to 4 covers from 3 to 5
    // heights below the top margin.
    std::pair<int32_t, int32_t> GetBand(int32_t inFirstLine, int32_t inLastLine) {
        const int32_t top = GetPageTop(document, 0) + params.topMargin;
        return {top + inFirstLine * height, top + (inLastLine + 1) * height};
    }
    // Changes are gathered until this call, so nothing reaches the view without it.
    void Update() { document.GetPresentation().RefreshView(); }
    void Type(UniChar inChar) {
        TypeCharacter(document, inChar);
        Update();
    }
    const std::optional<xVergoCaretPlace>& GetCaret() const { return document.GetPresentation().GetCaret(); }

    FakeOwner owner;
    xVergoDocument document{&owner};
    FakeView view{document};
    // A reference, so it follows changes made later in a test.
    const xVergoDocParams& params = document.GetParams();
    int32_t height;
};

TEST_F(Views, DrawWhatChanged) {
    document.GetEngine().Select(7, 7);
    Type('a');
    EXPECT_EQ(view.TakeBand(), GetBand(7, 7));
    document.GetEngine().Select(3, 5);
    Update();
    EXPECT_EQ(view.TakeBand(), GetBand(3, 4));
    document.GetEngine().Select(3, 12);
    Update();
    EXPECT_EQ(view.TakeBand(), GetBand(5, 10)); // the eighth line has two characters
    // Drops the selection, which is drawn once more to clear it; the new caret adds nothing to the
    // band.
    document.GetEngine().Select(20, 20);
    Update();
    EXPECT_EQ(view.TakeBand(), GetBand(3, 10));
    Update();
    EXPECT_TRUE(view.bands.empty());

    // A new line moves all that follows, so the band has no lower end. It may begin a line early,
    // as the wrapping above can change.
    Type(kReturn);
    const auto [top, bottom] = view.TakeBand();
    EXPECT_LE(top, GetBand(18, 18).first);
    EXPECT_EQ(bottom, INT32_MAX);
}

TEST_F(Views, AreSilentWhileACommandWorksOffscreen) {
    owner.offscreen = true;
    document.BeginCommand();
    // Counted after the command has begun, so that just the insertion makes the difference of 1.
    const int32_t changes = owner.changes;
    InsertCharacters(document, u"text");
    Update();
    EXPECT_TRUE(view.bands.empty());
    EXPECT_EQ(owner.changes, changes + 1);
    document.EndCommand();
}

TEST_F(Views, KeepTheCaretWhileAProgramDrawsLater) {
    document.GetEngine().Select(0, 0);
    Update();
    const double before = GetCaret()->y;
    document.SetDrawsLater(true);
    document.BeginCommand();
    document.GetEngine().Select(9, 9);
    Type('a');
    EXPECT_EQ(view.TakeBand(), GetBand(9, 9));
    // The typed text is drawn at once, but the caret waits where it was until the command has
    // ended.
    EXPECT_EQ(GetCaret()->y, before);
    document.EndCommand();
    Update();
    EXPECT_GT(GetCaret()->y, before);
}

TEST_F(Views, TellWhereTheCaretStands) {
    document.GetEngine().Select(2, 2);
    Type('m');
    ASSERT_TRUE(GetCaret());
    EXPECT_EQ(GetCaret()->y, GetPageTop(document, 0) + params.topMargin + 2 * height);
    EXPECT_GT(GetCaret()->x, params.leftMargin + 5);
    // Lines and characters count from 1 here: the third line, and behind its first character.
    EXPECT_EQ(GetCaretPosition(document).line, 3);
    EXPECT_EQ(GetCaretPosition(document).character, 2);

    document.GetEngine().Select(0, 2);
    Update();
    // A selection hides the caret without removing it, so its place can still be asked for.
    EXPECT_FALSE(GetCaret()->isShown);
    document.GetEngine().Select(2, 2);
    Update();
    EXPECT_TRUE(GetCaret()->isShown);
    owner.enterable = false;
    Update();
    EXPECT_FALSE(GetCaret()->isShown);

    // The view hears of the caret only when something changes. Bringing it into sight counts as a
    // change even though it hasn't moved.
    const int32_t moves = view.caretMoves;
    Update();
    EXPECT_EQ(view.caretMoves, moves);
    document.GetPresentation().BringCaretIntoSight();
    Update();
    EXPECT_EQ(view.caretMoves, moves + 1);
}

TEST_F(Views, ShowOnlyTheBodyWithoutPages) {
    document.SetCurrentArea(kDefaultHeader);
    document.SetDisplayMode(xVergoDocParams::kNormalView);
    EXPECT_TRUE(document.IsBodyCurrent());
    // Headers and footers need pages, so selecting one from the normal view switches back to
    // pages.
    EXPECT_EQ(document.SelectAreaByNumber(kDefaultFooter), 0);
    EXPECT_EQ(params.viewMode, xVergoDocParams::kPageView);
    Update();
    EXPECT_EQ(view.height, GetDocumentSize(document).y);
}

TEST_F(Views, ShowHeadersWhereThereIsRoom) {
    // Areas that aren't in use, or don't exist, are refused with 1091, and the body stays current.
    EXPECT_EQ(document.SelectAreaByNumber(kLeftHeader), 1091);
    EXPECT_EQ(document.SelectAreaByNumber(kFirstFooter), 1091);
    EXPECT_EQ(document.SelectAreaByNumber(7), 1091);
    EXPECT_TRUE(document.IsBodyCurrent());

    document.ShowHeader(false);
    // Set while the header is hidden, as a margin this small leaves no room for one. Showing it
    // again pushes the margin down to the body's top and costs the page some lines.
    document.ChangeParams([](xVergoDocParams& p) { p.topMargin = 20; });
    const int32_t lines = document.GetPages().GetPage(0).nbLines;
    document.ShowHeader(true);
    EXPECT_EQ(params.topMargin, params.headerBodyTop);
    EXPECT_LT(document.GetPages().GetPage(0).nbLines, lines);
    document.SelectAreaByNumber(kDefaultHeader);
    // Hiding the footer doesn't disturb writing in the header; hiding the header itself sends it
    // to the body.
    document.ShowFooter(false);
    EXPECT_TRUE(document.IsHeaderCurrent());
    document.ShowHeader(false);
    EXPECT_TRUE(document.IsBodyCurrent());
}
