/*
 * Checks how a dock view places bars along its sides and leaves the rest to a client, and how tool
 * bars, menu tool bars and status bars built from resource bytes behave in a window. The first
 * tests use plain bars of a given length in a dock without a parent. The later ones write records
 * into a resource file in memory, open a window whose dock loads them, and act by mouse, events or
 * direct calls. Bounds are in the dock's coordinates, but clicks and drags are on the screen,
 * where the window starts at (100, 100).
 */
#include "controls/VMenuBar.h"
#include "controls/VMenuToolBar.h"
#include "controls/VSmallControls.h"
#include "controls/VStatusBar.h"
#include "controls/VToolBar.h"
#include "core/VMemoryMgr.h"
#include "support/DesktopUser.h"
#include "system/VMemResFile.h"
#include "views/VWindow.h"

#include "Platform/Bytes.h"
#include "Platform/drawing/Theme.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

struct Bar : VDockBar {
    Bar(VView* inParent, int32_t inLength) : VDockBar(static_cast<VDockView&>(*inParent)), length(inLength) {}
    VPoint Measure(VDockSide inSide) const override {
        return StandsUpright(inSide) ? VPoint(20, length) : VPoint(length, 20);
    }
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
    // The first bar covers 0 to 100. Put at 90, the new one overlaps it by 10 and is pushed along
    // to 101; put at 84, it overlaps by 16 and gets a row of its own at y 20, with its x kept.
    for (const auto& [x, place] : {std::pair(90, VRect(101, 0, 50, 20)), {84, VRect(84, 20, 50, 20)}}) {
        Dock dock;
        dock.Add(100, kTopSide, 0, 0);
        EXPECT_EQ(dock.Add(50, kTopSide, x, 0).GetBounds(), place) << x;
    }
    Dock dock;
    // The dock is 200 wide, so x 500 is pulled back to 170 and the bar is cut from 50 to the 30
    // that are left.
    EXPECT_EQ(dock.Add(50, kTopSide, 500, 0).GetBounds(), VRect(170, 0, 30, 20));
    Bar& left = dock.Add(30, kLeftSide);
    EXPECT_EQ(left.GetBounds(), VRect(0, 20, 20, 30));
    EXPECT_EQ(dock.Add(30, kLeftSide, 0, 90).GetBounds(), VRect(0, 70, 20, 30));
    EXPECT_EQ(dock.Add(40, kRightSide).GetBounds(), VRect(180, 20, 20, 40));
    EXPECT_EQ(dock.Add(60, kBottomSide).GetBounds(), VRect(0, 80, 60, 20));
}

TEST(Docks, GiveBarsTheirPlacesBackWhenThereIsRoomAgain) {
    Dock dock;
    Bar& first = dock.Add(100, kTopSide, 0, 0);
    Bar& second = dock.Add(90, kTopSide, 105, 0);
    // At 60 wide both bars are cut to 60 and the second gets its own row. The place and length
    // asked for must outlive this, or the second couldn't return to x 105 with its 90.
    dock.SetSize(60, 100, kNoRedraw);
    EXPECT_EQ(first.GetBounds(), VRect(0, 0, 60, 20));
    EXPECT_EQ(second.GetBounds(), VRect(0, 20, 60, 20));
    dock.SetSize(200, 100, kNoRedraw);
    EXPECT_EQ(second.GetBounds(), VRect(105, 0, 90, 20));
}

TEST(Docks, LeaveTheRestToTheClient) {
    Dock dock;
    VFrame& client = dock.Make<VFrame>();
    dock.SetClientView(&client);
    EXPECT_EQ(client.GetBounds(), VRect(0, 0, 200, 100));
    Bar& top = dock.Add(100, kTopSide);
    dock.Add(40, kRightSide);
    VStatusBar& status = dock.Make<VStatusBar>(*gPlugInResFile, *gPlugInResFile, 0);
    dock.SetStatusBar(&status);
    EXPECT_EQ(client.GetBounds(), VRect(0, 20, 180, 80 - status.GetHeight()));
    EXPECT_EQ(dock.GetChildren().back(), &status);

    top.SetVisible(false);
    // A hidden dock doesn't lay out, so the client keeps its old width through SetSize and catches
    // up when the dock shows. The top bar is hidden by then, so the client starts at y 0.
    dock.SetVisible(false);
    dock.SetSize(300, 200, kNoRedraw);
    EXPECT_EQ(client.GetWidth(), 180); // until it shows again
    dock.SetVisible(true);
    EXPECT_EQ(client.GetBounds(), VRect(0, 0, 280, 200 - status.GetHeight()));
    // The bar leaves the dock before it is deleted, so the dock keeps no pointer to it. The 2 that
    // remain are the bar at the right and the status bar.
    dock.UndockBar(top, false);
    delete &top;
    EXPECT_EQ(dock.CountBars(), 2);
}

TEST(Docks, KeepTheGrowBoxFree) {
    Dock dock;
    dock.growBox = true;
    // At its full 60 the bar would reach the corner, but it ends at 83 of 100, and the one at the
    // bottom at 183 of 200: both stop 17 short.
    Bar& right = dock.Add(60, kRightSide, 0, 80);
    EXPECT_EQ(right.GetBounds().GetBottom(), 83);
    EXPECT_EQ(dock.Add(60, kBottomSide, 180, 0).GetBounds().GetRight(), 183);
}

// ---- Bars as resources describe them ----

namespace {

// A layout with one tool bar: a text box of 60 by 20 for each item, and lines between them.
struct Layout {
    static constexpr int16_t kDockID = 1, kBarID = 2;

    // A bar's record has a head of 44 bytes, with the side at 0, the place at 2 and 6 and the
    // number of items at 42, then 6 bytes for each item: a type of four letters and an ID of 0.
    // "|tt|t" gives 44 + 5 * 6 = 74 bytes. The dock's record has the number of bars at 4 and the
    // bar's ID at 6.
    explicit Layout(std::string_view inItems, VDockSide inSide = kTopSide, VPoint inPlace = {})
        : image(gMemory->NewHandle()), file(image, true) {
        std::string bar(44, '\0'), dock(8, '\0');
        bar[0] = char(inSide), bar[1] = char(0xA0); // shown, with a grip
        platform::PutU32(&bar[2], uint32_t(inPlace.x)), platform::PutU32(&bar[6], uint32_t(inPlace.y));
        platform::PutU16(&bar[42], uint16_t(inItems.size()));
        for (const char item : inItems) bar += std::string(item == '|' ? "XSPC" : "XTXT") + std::string(2, '\0');
        platform::PutU16(&dock[4], 1), platform::PutU16(&dock[6], kBarID);
        file.AddResource("XBAR"_code, kBarID, nullptr, bar.data(), uint32_t(bar.size()));
        file.AddResource("XDOK"_code, kDockID, nullptr, dock.data(), uint32_t(dock.size()));
    }
    // Saves while the image still exists: the file is a member, so its own destructor runs after
    // this body, when the handle is gone.
    ~Layout() {
        file.Save();
        gMemory->DisposeHandle(image);
    }

    // Must be declared before the file, whose constructor takes it.
    VBlockID image;
    VMemResFile file;
};

// Opens a window at (100, 100), inWidth wide and 300 high, with a dock that loads the layout's
// bar. Bars are arranged before the constructor ends, so tests can read bounds and click at once.
struct WindowWithBar {
    WindowWithBar(Layout& ioLayout, int32_t inWidth)
        : window(nullptr, {.bounds = {100, 100, 100 + inWidth, 400}}), dock(window.Make<VDockView>()) {
        dock.LoadDock(ioLayout.file, ioLayout.file, Layout::kDockID);
        window.SetVisible(true);
        dock.ArrangeBars();
    }
    VToolBar& GetBar() { return static_cast<VToolBar&>(*dock.FindBar(Layout::kBarID)); }

    DesktopUser user;
    VWindow window;
    VDockView& dock;
};

} // namespace

TEST(ToolBars, AreAsLargeAsTheirItems) {
    Layout layout("|tt|t");
    WindowWithBar test(layout, 500);
    const VToolBar& bar = test.GetBar();
    EXPECT_EQ(bar.GetBounds(), VRect(0, 0, 14 + 60 + 60 + 8 + 60 + 2, 24)); // a line at the start isn't shown
    // Upright, the texts stand below each other and the line between them still takes 8, which
    // makes 84. The 64 are a text's 60 and the same 4 that turn 20 into 24 above.
    EXPECT_EQ(bar.Measure(kLeftSide), VPoint(64, 14 + 3 * 20 + 8 + 2));
}

// The dock view makes what the library doesn't know, and a layout's own resources come before the others.
TEST(ToolBars, HaveItemsOfTheirDockView) {
    // Makes frames of 33 by 20 for the type MINE and notes the file and ID it was asked with, in
    // the order of the items. For other types it returns null, and such an item takes no room in
    // the bar.
    struct CustomDock : VDockView {
        using VDockView::VDockView;
        VFrame* CreateCustomItem(VView& ioBar, VResourceFile& inFile, VCode inType, int16_t inID) override {
            if (inType != "MINE"_code) return nullptr;
            made.emplace_back(&inFile, inID);
            return &ioBar.Make<VFrame>(VRect(0, 0, 33, 20));
        }
        std::vector<std::pair<VResourceFile*, int16_t>> made;
    } dock(nullptr, VRect(0, 0, 300, 200));
    Layout layout(""), parts("");
    const std::string bar =
        std::string("\2\xA0", 2) + std::string(40, '\0') + std::string("\0\3MINE\0\1MINE\0\2ELSE\0\1", 20);
    layout.file.RemoveResource("XBAR"_code, Layout::kBarID);
    layout.file.AddResource("XBAR"_code, Layout::kBarID, nullptr, bar.data(), uint32_t(bar.size()));
    // It only has to exist: MINE 2 is now in the layout's file and is taken from there, while MINE
    // 1 is not and comes from the parts.
    layout.file.AddResource("MINE"_code, 2, nullptr, "", 0);
    dock.LoadDock(layout.file, parts.file, Layout::kDockID);
    EXPECT_EQ(dock.made, (std::vector<std::pair<VResourceFile*, int16_t>>{{&parts.file, 1}, {&layout.file, 2}}));
    EXPECT_EQ(dock.FindBar(Layout::kBarID)->GetWidth(), 14 + 2 * 33 + 2);
}

TEST(ToolBars, ReachEverythingInANarrowWindow) {
    Layout layout("tttt");
    // The four texts need 14 + 240 + 2 = 256. In 160, two of them end at 134 and a third would end
    // at 194, so only two are shown.
    WindowWithBar test(layout, 160);
    const VToolBar& bar = test.GetBar();
    const auto countShown = [](const VView& view) {
        return std::ranges::count_if(view.GetChildren(), [](const VFrame* child) {
            return dynamic_cast<const VTextBox*>(child) && child->IsShown();
        });
    };
    EXPECT_EQ(bar.GetWidth(), 160);
    EXPECT_EQ(countShown(bar), 2);
    const size_t windows = platform::Desktop::Current().GetWindows().size();
    // This is (155, 10) in the bar, behind the two texts. The click opens one more window, the
    // last in the desktop's list, with the two that had no room.
    test.user.Click({255, 110});
    test.user.Work();
    ASSERT_EQ(platform::Desktop::Current().GetWindows().size(), windows + 1);
    EXPECT_EQ(countShown(*VWindow::Find(platform::Desktop::Current().GetWindows().back()->GetRef())), 2);
    test.user.Click({110, 300});
    test.user.Work();
    EXPECT_EQ(platform::Desktop::Current().GetWindows().size(), windows);
    EXPECT_EQ(countShown(bar), 2);
}

TEST(ToolBars, AreDraggedToOtherSidesAndOut) {
    Layout layout("ttt");
    WindowWithBar test(layout, 500);
    VToolBar& bar = test.GetBar();
    test.user.Drag({106, 110}, {110, 300}); // by its grip, to the left
    EXPECT_EQ(bar.GetDockSide(), kLeftSide);
    // Lays out now, since the next drag starts from where the bar stands. Upright, its grip is at
    // the top, so 5 below the origin is on it.
    test.dock.ArrangeBars();
    const VPoint grip = bar.GetScreenOrigin();
    test.user.Drag({grip.x + 10, grip.y + 5}, {800, 500});
    EXPECT_EQ(bar.GetDockSide(), kFloatingBar);
    EXPECT_NE(bar.GetParentWindow(), &test.window);
    EXPECT_TRUE(bar.IsShown());

    // It comes back where it was, in the next session too.
    test.dock.SaveDock(layout.file, Layout::kDockID);
    WindowWithBar next(layout, 500);
    EXPECT_EQ(next.GetBar().GetDockSide(), kLeftSide);
    // The dock starts at y 100 on the screen, and 76 is 14 + 3 * 20 + 2. A bar that was dragged
    // out comes back to the side it left, unlike the one in MayBelongOnTheDesktop, whose record
    // says it floats.
    EXPECT_EQ(next.GetBar().GetBounds(), VRect(0, grip.y - 100, 64, 76));
}

TEST(ToolBars, ComeBackToADockThatWasStoredWithout) {
    Layout layout("ttt");
    const VBlockID dock = layout.file.GetResource("XDOK"_code, Layout::kDockID);
    // Sets the number of bars to 0, while the bar's own record stays in the file. The bar has to
    // turn up all the same.
    platform::PutU16(static_cast<uint8_t*>(layout.file.LoadResource(dock)) + 4, 0);
    layout.file.UnlockResource(dock);
    layout.file.WriteResource(dock);
    WindowWithBar test(layout, 500);
    EXPECT_TRUE(test.GetBar().IsShown());
}

TEST(ToolBars, ThatFloatAreDockedWhenTheyAreClosed) {
    Layout layout("ttt");
    WindowWithBar test(layout, 500);
    VToolBar& bar = test.GetBar();
    test.dock.FloatBar(bar, 700, 300);
    // Closing the window must not end the bar: it goes back into the dock, hidden, so the
    // reference stays good.
    platform::Desktop::Current().Dispatch(
        {.kind = platform::Event::kCloseRequested, .window = bar.GetParentWindow()->GetWindowRef()});
    EXPECT_EQ(bar.GetDockSide(), kTopSide);
    EXPECT_FALSE(bar.IsVisible());
    EXPECT_EQ(bar.GetParent(), &test.dock);
}

TEST(ToolBars, MayBelongOnTheDesktop) {
    Layout layout("ttt", kFloatingBar, {700, 300});
    {
        WindowWithBar test(layout, 500);
        VToolBar& bar = test.GetBar();
        EXPECT_EQ(bar.GetScreenOrigin(), VPoint(700, 300));
        // Hiding leaves the bar on the desktop, and its window can still be moved. The new place
        // and the hidden state are both stored.
        test.dock.HideBar(bar);
        EXPECT_EQ(bar.GetDockSide(), kFloatingBar);
        bar.GetParentWindow()->SetPosition(720, 310, kNoRedraw);
        test.dock.SaveDock(layout.file, Layout::kDockID);
    }
    WindowWithBar next(layout, 500);
    VToolBar& bar = next.GetBar();
    EXPECT_EQ(bar.GetScreenOrigin(), VPoint(720, 310));
    EXPECT_FALSE(bar.IsShown());
    next.dock.ShowBar(bar, true);
    EXPECT_TRUE(bar.IsShown());
    next.dock.DockBarAgain(bar);
    EXPECT_EQ(bar.GetDockSide(), kTopSide);
}

TEST(MenuToolBars, HaveOtherItemsBehindTheMenus) {
    Layout layout("");
    // The head is 108 bytes here, with the number of items in its last two, so byte 107 alone
    // makes it 3.
    std::string bar(108, '\0');
    bar[107] = 3;
    for (const char* type : {"XTXT", "XMBR", "XTXT"}) bar += type + std::string(2, '\0');
    layout.file.AddResource("XMBA"_code, 3, nullptr, bar.data(), uint32_t(bar.size()));
    WindowWithBar test(layout, 500);
    VMenuToolBar menus(test.dock, layout.file, layout.file, 3);
    const auto place = [&](VDockSide side, VPoint size) {
        test.dock.DockBar(menus, side, 0, 0, false);
        menus.SetSize(size.x, size.y, kNoRedraw);
        std::vector<VRect> texts;
        for (const VFrame* child : menus.GetChildren())
            if (dynamic_cast<const VTextBox*>(child)) texts.push_back(child->GetBounds());
        return texts;
    };
    // Both texts stand at the end, though the first is listed ahead of XMBR: 500 - 2 * 60 = 380,
    // which is also where the menu bar ends.
    EXPECT_EQ(place(kTopSide, {500, 24}), (std::vector<VRect>{{380, 2, 60, 20}, {440, 2, 60, 20}}));
    EXPECT_EQ(menus.GetMenuBar().GetBounds().GetRight(), 380);
    EXPECT_EQ(menus.Measure(kLeftSide), VPoint(60, 2 + 40));
    // This bar is a local that ends before the dock does, so it has to leave the dock first.
    test.dock.UndockBar(menus, false);
}

TEST(MenuToolBars, TakeTheMenusOfTheirButtons) {
    Layout layout("");
    const std::string bar = std::string(106, '\0') + std::string("\0\2XMBU\0\4XMBU\0\5", 14);
    layout.file.AddResource("XMBA"_code, 3, nullptr, bar.data(), uint32_t(bar.size()));
    for (const auto& [id, title] : {std::pair(4, "\5Paper"), {5, "\3Ink"}}) {
        std::string button(64, '\0');
        button.replace(20, size_t(title[0]) + 1, title);
        button.replace(56, 4, "TEXT");
        layout.file.AddResource("XMBU"_code, int16_t(id), nullptr, button.data(), uint32_t(button.size()));
    }
    WindowWithBar test(layout, 500);
    VMenuToolBar menus(test.dock, layout.file, layout.file, 3);
    const VMenuBar& titles = menus.GetMenuBar();
    EXPECT_GT(titles.GetNaturalSize(false).x, titles.GetNaturalSize(true).x); // both in a row
    for (const VFrame* child : menus.GetChildren()) EXPECT_NE(child->GetKindCode(), "XMBU"_code);
}

TEST(StatusBars, HaveRoomForALargeFont) {
    Layout layout("t");
    WindowWithBar test(layout, 500);
    // Builds a new status bar for each measurement, so its width is worked out with the theme of
    // that moment.
    const auto measure = [&] {
        const VStatusBar status(&test.dock, layout.file, layout.file, Layout::kBarID);
        return status.GetChildren()[0]->GetWidth();
    };
    const platform::Theme usual = platform::CurrentTheme();
    const int32_t width = measure();
    platform::SetTheme({.fontSize = 18});
    EXPECT_GT(measure(), width * 5 / 4);
    // The theme is shared, so it is put back for later tests. A failed EXPECT doesn't return, so
    // this line is reached even then.
    platform::SetTheme(usual);
}

TEST(StatusBars, ShowTheProgressOfLongWork) {
    Layout layout("tt");
    WindowWithBar test(layout, 500);
    VStatusBar& status = test.dock.Make<VStatusBar>(layout.file, layout.file, Layout::kBarID);
    test.dock.SetStatusBar(&status);
    const auto countItems = [&] { return status.GetChildren().size(); };
    const size_t usual = countItems();
    {
        // Has a block of its own, since its end is what takes the extra item away and shows the
        // usual ones again.
        VStatusBarProgressIndicator progress(&status, VStr<31>(u"Printing"), 100);
        progress.SetDone(10);
        EXPECT_EQ(countItems(), usual); // short work shows nothing
        platform::LetTimePass(VStatusBarProgressIndicator::kDelay);
        progress.SetDone(50);
        EXPECT_EQ(countItems(), usual + 1);
        EXPECT_FALSE(status.GetChildren()[0]->IsVisible());
    }
    EXPECT_EQ(countItems(), usual);
    EXPECT_TRUE(status.GetChildren()[0]->IsVisible());
}
