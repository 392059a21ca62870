// What a document tells the area that shows it.
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using testing::ElementsAre;

struct FakeView : xVergoView {
    void SetContentSize(int32_t inWidth, int32_t inHeight) override { width = inWidth, height = inHeight; }
    void Redraw(xVergoRedraw) override { bands.push_back({0, INT32_MAX}); }
    void RedrawBand(int32_t inTop, int32_t inBottom, xVergoRedraw) override { bands.push_back({inTop, inBottom}); }
    void ShowRulers(bool inHorizontal, bool inVertical) override { rulers = inHorizontal + 2 * inVertical; }
    void ShowScrollBars(bool, bool) override {}
    void ShowSplitAreas(bool, bool) override {}
    void UpdateRulers(double, bool inPageChanged) override { pageChanges += inPageChanged; }

    std::pair<int32_t, int32_t> TakeBand() {
        const auto band = bands.empty() ? std::pair(0, 0) : bands.back();
        bands.clear();
        return band;
    }

    int32_t width = 0, height = 0, rulers = 0, pageChanges = 0;
    std::vector<std::pair<int32_t, int32_t>> bands;
};

struct FakeOwner : xVergoOwner {
    bool IsOffscreen() const override { return offscreen; }
    bool IsShown() const override { return true; }
    bool IsBelowMinimumSize() const override { return false; }
    bool IsEnterable() const override { return enterable; }
    void UpdateAllCommands() override { commandUpdates++; }
    void UpdatePopups() override {}
    void StyleSheetsChanged() override {}
    void ZoomChanged(double) override {}
    void PageSetupChanged() override {}
    void TitleChanged() override {}
    void SetMinimumSize(int32_t, int32_t) override {}
    void Invalidate() override {}
    void ShowCaret(const xVergoCaretPlace* inPlace) override {
        caret.reset();
        if (inPlace) caret = *inPlace;
    }
    void ScrollToCaret(const xVergoCaretPlace&) override {}
    void ScheduleSpellCheck() override { spellChecks++; }
    void ShowBar(int32_t, bool, bool) override {}
    bool IsBarShown(int32_t) const override { return false; }
    void ArrangeBars() override {}
    bool HasBackground() const override { return false; }
    void SetBackground(bool) override {}
    std::function<void(int32_t)> NewProgress(int32_t, int32_t) override { return nullptr; }
    bool CallEventMethod(int32_t inEvent, int32_t) override { return events.push_back(inEvent), false; }
    bool CanClose() override { return true; }
    void AskRepair() override {}
    bool EditHyperlink(xVergoHyperlink&) override { return false; }
    void FollowMethod(const xVergoHyperlink&) override {}
    bool EditPicture(xVergoPictureObject&, std::unique_ptr<xVergoExpression>&) override { return false; }
    bool EditPicture(xVergoPictureInPage&, std::unique_ptr<xVergoExpression>&) override { return false; }
    bool TrackPicture(const VClic&, int32_t, int32_t, VRect&) override { return false; }
    void GetAreaName(VString&) const override {}

    bool offscreen = false, enterable = true;
    int32_t commandUpdates = 0, spellChecks = 0;
    std::optional<xVergoCaretPlace> caret;
    std::vector<int32_t> events;
};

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
