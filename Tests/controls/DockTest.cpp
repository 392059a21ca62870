#include "controls/VDockView.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

struct Bar : VDockBar {
    Bar(VView* inParent, int32_t inLength) : VDockBar(inParent), length(inLength) {}
    void FitToSide() override {
        const bool upright = GetDockSide() == kLeftSide || GetDockSide() == kRightSide;
        SetSize(upright ? 20 : length, upright ? length : 20, kNoRedraw);
    }
    void SaveState(VResourceFile&) override {}
    void Float(int32_t, int32_t) override {}
    void CloseFloatingWindow() override {}
    int32_t length;
};

struct Dock : VDockView {
    Dock() : VDockView(nullptr, {0, 0, 200, 100}) {}
    bool HasGrowBox() const override { return growBox; }
    Bar& Add(int32_t inLength, VDockSide inSide, int32_t inX = kAtEnd, int32_t inY = kAtEnd) {
        Bar& bar = Make<Bar>(inLength);
        DockBar(bar, inSide, inX, inY, true);
        return bar;
    }
    bool growBox = false;
};

} // namespace

TEST(Docks, PutBarsSideBySideOrInRows) {
    for (const auto& [x, place] : {std::pair(90, VRect(101, 0, 50, 20)), {84, VRect(84, 20, 50, 20)}}) {
        Dock dock;
        dock.Add(100, kTopSide, 0, 0);
        EXPECT_EQ(dock.Add(50, kTopSide, x, 0).GetBounds(), place) << x;
    }
    Dock dock;
    EXPECT_EQ(dock.Add(50, kTopSide, 500, 0).GetBounds(), VRect(170, 0, 50, 20));
    Bar& left = dock.Add(30, kLeftSide);
    EXPECT_EQ(left.GetBounds(), VRect(0, 20, 20, 30));
    EXPECT_EQ(dock.Add(30, kLeftSide, 0, 90).GetBounds(), VRect(0, 70, 20, 30));
    EXPECT_EQ(dock.Add(40, kRightSide).GetBounds(), VRect(180, 20, 20, 40));
    EXPECT_EQ(dock.Add(60, kBottomSide).GetBounds(), VRect(0, 80, 60, 20));
}

TEST(Docks, LeaveTheRestToTheClient) {
    Dock dock;
    VFrame& client = dock.Make<VFrame>();
    dock.SetClientView(&client);
    EXPECT_EQ(client.GetBounds(), VRect(0, 0, 200, 100));
    Bar& top = dock.Add(100, kTopSide);
    dock.Add(40, kRightSide);
    Bar& status = dock.Make<Bar>(200);
    status.SetSize(200, 15, kNoRedraw);
    dock.SetStatusBar(&status);
    EXPECT_EQ(client.GetBounds(), VRect(0, 20, 180, 65));
    EXPECT_EQ(dock.GetChildren().back(), &status);

    top.SetVisible(false);
    dock.SetVisible(false);
    dock.SetSize(300, 200, kNoRedraw);
    EXPECT_EQ(client.GetBounds(), VRect(0, 20, 180, 65)); // until it shows again
    dock.SetVisible(true);
    EXPECT_EQ(client.GetBounds(), VRect(0, 0, 280, 185));
    dock.UndockBar(top, false);
    delete &top;
    EXPECT_EQ(dock.CountBars(), 2);
}

TEST(Docks, KeepTheGrowBoxFree) {
    Dock dock;
    dock.growBox = true;
    Bar& right = dock.Add(60, kRightSide, 0, 80);
    EXPECT_EQ(right.GetBounds().GetBottom(), 83);
    EXPECT_EQ(dock.Add(60, kBottomSide, 180, 0).GetBounds().GetRight(), 183);
}
