// What a document tells the area that shows it.
#include "document/FakeOwner.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"

#include <gtest/gtest.h>

using namespace oldpack;

struct Views : testing::Test {
    Views() {
        document.AttachView(view);
        params.viewMode = xVergoDocParams::kPageView;
        InsertCharacters(document, std::u16string(200, kReturn));
        document.GetEngine().SelectStart();
        document.Redraw();
        view.TakeBand();
        height = document.GetLines().GetLine(0)->height;
    }

    std::pair<int32_t, int32_t> GetBand(int32_t inFirstLine, int32_t inLastLine) {
        const int32_t top = GetPageTop(document, 0) + params.topMargin;
        return {top + inFirstLine * height - 5, top + (inLastLine + 1) * height + 5};
    }

    FakeOwner owner;
    FakeView view;
    xVergoDocument document{&owner};
    xVergoDocParams& params = document.GetParams();
    int32_t height;
};

TEST_F(Views, DrawWhatChanged) {
    document.GetEngine().Select(7, 7);
    TypeCharacter(document, 'a');
    EXPECT_EQ(view.TakeBand(), GetBand(7, 7));
    document.GetEngine().Select(3, 5);
    document.Redraw();
    EXPECT_EQ(view.TakeBand(), GetBand(3, 4));
    document.GetEngine().Select(3, 12);
    document.Redraw();
    EXPECT_EQ(view.TakeBand(), GetBand(5, 10)); // the eighth line has two characters
    document.GetEngine().Select(20, 20);
    document.Redraw();
    EXPECT_EQ(view.TakeBand(), GetBand(3, 10));
    document.Redraw();
    EXPECT_TRUE(view.bands.empty());

    TypeCharacter(document, kReturn);
    const auto [top, bottom] = view.TakeBand();
    EXPECT_LE(top, GetBand(18, 18).first);
    EXPECT_EQ(bottom, INT32_MAX);
}

TEST_F(Views, AreSilentWhileACommandWorksOffscreen) {
    owner.offscreen = true;
    document.BeginCommand();
    const int32_t updates = owner.commandUpdates;
    InsertCharacters(document, u"text");
    document.Redraw();
    EXPECT_TRUE(view.bands.empty());
    EXPECT_EQ(owner.commandUpdates, updates + 1);
    document.EndCommand();
}

TEST_F(Views, KeepTheCaretWhileAProgramDrawsLater) {
    document.GetEngine().Select(0, 0);
    document.Redraw();
    const double before = owner.caret->y;
    document.SetDrawsLater(true);
    document.BeginCommand();
    document.GetEngine().Select(9, 9);
    TypeCharacter(document, 'a');
    EXPECT_EQ(view.TakeBand(), GetBand(9, 9));
    EXPECT_EQ(owner.caret->y, before);
    document.EndCommand();
    document.Redraw();
    EXPECT_GT(owner.caret->y, before);
}

TEST_F(Views, TellWhereTheCaretStands) {
    params.zoom = 2;
    document.GetEngine().Select(2, 2);
    TypeCharacter(document, 'm');
    ASSERT_TRUE(owner.caret);
    EXPECT_EQ(owner.caret->y, 2 * (GetPageTop(document, 0) + params.topMargin + 2 * height));
    EXPECT_GT(owner.caret->x, 2 * params.leftMargin + 5);
    EXPECT_EQ(document.GetCaretPosition().line, 3);
    EXPECT_EQ(document.GetCaretPosition().character, 2);

    document.GetEngine().Select(0, 2);
    document.Redraw();
    EXPECT_FALSE(owner.caret);
    document.GetEngine().Select(2, 2);
    owner.enterable = false;
    document.Redraw();
    EXPECT_FALSE(owner.caret);
}

TEST_F(Views, ShowOnlyTheBodyWithoutPages) {
    document.SetCurrentArea(kDefaultHeader);
    document.SetDisplayMode(xVergoDocParams::kNormalView);
    EXPECT_TRUE(document.IsBodyCurrent());
    EXPECT_EQ(view.rulers, 1);
    EXPECT_EQ(document.SelectAreaByNumber(kDefaultFooter), 0);
    EXPECT_EQ(params.viewMode, xVergoDocParams::kPageView);
    EXPECT_EQ(view.rulers, 3);
    EXPECT_EQ(view.height, GetDocumentSize(document).y);
}

TEST_F(Views, ShowHeadersWhereThereIsRoom) {
    EXPECT_EQ(document.SelectAreaByNumber(kLeftHeader), 1091);
    EXPECT_EQ(document.SelectAreaByNumber(kFirstFooter), 1091);
    EXPECT_EQ(document.SelectAreaByNumber(7), 1091);
    EXPECT_TRUE(document.IsBodyCurrent());

    document.ShowHeader(false);
    params.topMargin = 20;
    document.UpdateMeasuring();
    const int32_t lines = document.GetPages().GetPage(0).nbLines;
    document.ShowHeader(true);
    EXPECT_EQ(params.topMargin, params.headerBodyTop);
    EXPECT_LT(document.GetPages().GetPage(0).nbLines, lines);
    document.SelectAreaByNumber(kDefaultHeader);
    document.ShowFooter(false);
    EXPECT_TRUE(document.IsHeaderCurrent());
    document.ShowHeader(false);
    EXPECT_TRUE(document.IsBodyCurrent());
}
