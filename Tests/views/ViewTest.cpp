/*
 * Checks the view tree itself: who gets a click, what is shown, where frames lie, and what happens
 * when they are deleted, moved or drawn. Most tests build a bare root view and call it directly,
 * without a desktop. Frame reports clicks, idle calls and its own destruction to a shared log,
 * which TakeLog reads and empties. Window stands at the root where pixels matter; it lends out a
 * single painter and gathers the area still to be drawn.
 */
#include "controls/VClic.h"
#include "graphics/VPainter.h"
#include "support/Pixels.h"
#include "views/VView.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;

namespace {

std::vector<std::string> gLog;

std::vector<std::string> TakeLog() { return std::exchange(gLog, {}); }

struct Frame : VFrame {
    Frame(VView* inParent, const VRect& inBounds, std::string inName)
        : VFrame(inParent, inBounds), name(std::move(inName)) {}
    // Also logs when a test's root is destroyed, so entries can remain for the next test.
    ~Frame() override { gLog.push_back(name + " gone"); }

    bool MouseDown(VClic& ioClick) override {
        gLog.push_back(name + " " + std::to_string(ioClick.x) + "," + std::to_string(ioClick.y));
        return handles;
    }
    void Idle(bool) override {
        // The action is taken out before it runs, so it runs once and may set a new one. Its own
        // log entries come before the idle entry.
        if (const auto action = std::exchange(onIdle, nullptr)) action();
        gLog.push_back(name + " idle");
    }
    void Draw(VPainter& ioPainter) override {
        ioPainter.SetFillColorDirect(color);
        ioPainter.FillRect(0, 0, GetWidth(), GetHeight());
    }

    std::string name;
    bool handles = true;
    std::function<void()> onIdle;
    uint32_t color = 0;
};

// The root of a tree that has pixels.
struct Window : VView {
    Window(int32_t inWidth, int32_t inHeight) : VView(nullptr, {0, 0, inWidth, inHeight}) {}
    platform::Port* GetWindowPort() const override { return port.get(); }
    // There is one painter for the whole tree. While it is lent out, further callers get null and
    // have to leave their drawing for later, until ReleasePainter.
    VPainter* GetPainter() override { return std::exchange(inUse, true) ? nullptr : &painter; }
    void ReleasePainter() override {
        painter.ResetPort();
        inUse = false;
    }
    void InvalidateWindowRect(const VRect& inRect, bool inIsDrawn) override {
        // Drawn areas are taken out of the region, the others added to it.
        inIsDrawn ? invalid.Difference(inRect) : invalid.Union(inRect);
    }
    void Draw(VPainter&) override {}

    // Must be declared before painter, which is built on this port. The size comes from the base
    // class, which is already constructed.
    std::unique_ptr<platform::Port> port = platform::NewImagePort(GetWidth(), GetHeight());
    VScreenPainter painter{port.get()};
    bool inUse = false;
    VRegion invalid;
};

} // namespace

TEST(Views, AskTheFrontFirst) {
    VView root(nullptr, {0, 0, 100, 100});
    root.Make<Frame>(VRect(10, 10, 50, 50), "back");
    Frame& front = root.Make<Frame>(VRect(20, 20, 50, 50), "front");
    const auto click = [&](int32_t x, int32_t y) {
        VClic click({x, y}, 0, false);
        return root.DispatchClick(click);
    };
    EXPECT_TRUE(click(30, 30));
    EXPECT_THAT(TakeLog(), ElementsAre("front 10,10"));
    front.handles = false;
    // The front frame sees the click but declines it, so it goes on to the one behind, in that
    // frame's own coordinates: 30 - 10 is 20.
    EXPECT_TRUE(click(30, 30));
    EXPECT_THAT(TakeLog(), ElementsAre("front 10,10", "back 20,20"));
    EXPECT_EQ(root.FindTarget({30, 30}, true), &front);
    // This takes the frame out of the search for clicks, but HitTest still finds it.
    front.SetAcceptsTarget(false);
    click(30, 30);
    EXPECT_THAT(TakeLog(), ElementsAre("back 20,20"));
    EXPECT_EQ(root.HitTest({69, 69}), &front);
    // The frame covers 20 to 69; its right and bottom edges at 70 no longer belong to it.
    EXPECT_EQ(root.HitTest({70, 70}), &root);
    EXPECT_FALSE(click(90, 90));
}

TEST(Views, AreComparedInReadingOrder) {
    // The top edge counts first, then the left one, and the size not at all: the second case comes
    // first although it lies further right, and the last is a tie.
    const struct {
        VRect first, second;
        int32_t order;
        bool overlaps;
    } cases[] = {
        {{0, 0, 9, 9}, {20, 0, 9, 9}, -1, false},
        {{20, 0, 9, 9}, {0, 10, 9, 9}, -1, false},
        {{5, 5, 9, 9}, {0, 5, 9, 9}, 1, true},
        {{5, 5, 9, 9}, {5, 5, 1, 1}, 0, true},
    };
    for (const auto& [first, second, order, overlaps] : cases) {
        const VView a(nullptr, first), b(nullptr, second);
        EXPECT_EQ(a.CompareByPosition(b), order);
        EXPECT_EQ(b.CompareByPosition(a), -order);
        EXPECT_EQ(a.Overlaps(b), overlaps);
    }
}

TEST(Views, AreHiddenWithWhatHoldsThem) {
    VView root(nullptr, {0, 0, 100, 100});
    VView& view = root.Make<VView>();
    Frame& frame = view.Make<Frame>(VRect(0, 0, 9, 9), "frame");
    Frame& invisible = view.Make<Frame>(VRect(0, 0, 9, 9), "invisible");
    invisible.SetVisible(false);
    root.SetVisible(false);
    EXPECT_FALSE(frame.IsShown());
    // Showing a view again must not show its frames as long as the root is hidden.
    view.SetVisible(false);
    view.SetVisible(true);
    // The new frame is made only if both calls before it return false. It is the last child and so
    // the front one, which the HitTest below expects.
    EXPECT_FALSE(view.IsShown() || frame.IsShown() || view.Make<VFrame>().IsShown());
    root.SetVisible(true);
    EXPECT_TRUE(frame.IsShown());
    // A frame hidden by itself stays hidden when its parents are shown again.
    EXPECT_FALSE(invisible.IsShown());
    EXPECT_EQ(root.HitTest({1, 1}), view.GetChildren().back());
}

TEST(Views, MoveWhatTheyHold) {
    VView root(nullptr, {0, 0, 100, 100});
    VView& view = root.Make<VView>(VRect(10, 20, 30, 30));
    Frame& frame = view.Make<Frame>(VRect(1, 2, 9, 9), "frame");
    EXPECT_EQ(frame.GetOrigin(), VPoint(11, 22));
    view.SetPosition(50, 60, kNoRedraw);
    EXPECT_EQ(frame.GetOrigin(), VPoint(51, 62));
    frame.SetParent(&root);
    // The position inside the parent, 1,2, is kept, so the frame jumps on the screen.
    EXPECT_EQ(frame.GetOrigin(), VPoint(1, 2));
    EXPECT_TRUE(view.GetChildren().empty());
}

TEST(Views, OutliveWhatTheirFramesDo) {
    VView root(nullptr, {0, 0, 100, 100});
    VView& view = root.Make<VView>();
    Frame& first = view.Make<Frame>(VRect(0, 0, 9, 9), "first");
    Frame& second = view.Make<Frame>(VRect(0, 0, 9, 9), "second");
    // Changes the list of children while the tree is walking it. The walk must skip the deleted
    // frame and not yet visit the new one.
    first.onIdle = [&] {
        delete &second;
        view.Make<Frame>(VRect(0, 0, 9, 9), "third");
    };
    // Drops what frames destroyed in earlier tests have logged.
    TakeLog();
    root.IdleTree(false);
    EXPECT_THAT(TakeLog(), ElementsAre("second gone", "first idle"));

    const VFrameRef watched(first);
    EXPECT_EQ(watched.Get(), &first);
    // By now the last child is "third", which leaves the view in the middle of the walk.
    first.onIdle = [&] { view.GetChildren().back()->SetParent(&root); };
    root.IdleTree(false);
    root.Close();
    EXPECT_EQ(watched.Get(), nullptr);
    EXPECT_TRUE(root.GetChildren().empty());
}

TEST(Views, TakePixelsWhereTheyShow) {
    Window window(6, 4);
    VView& frame = window.Make<VView>(VRect(1, 1, 4, 9));
    const auto picture = platform::NewImagePort(3, 3);
    VScreenPainter painter(picture.get());
    painter.FillRect(0, 0, 3, 3);
    // The frame starts at 1,1, so the copy goes to 3,2 in the window, and its third row falls
    // below the window.
    painter.CopyBitsToFrame(frame, {0, 0, 2, 3}, {2, 1, 2, 3}, 0);
    // Begins one pixel left of the frame, which cuts that column off and leaves the single pixel
    // at 1,1.
    painter.CopyBitsToFrame(frame, {0, 0, 2, 2}, {-1, 0, 2, 1}, 0);
    EXPECT_EQ(Picture(*window.port), Rows({"......", ".#....", "...##.", "...##."}));
}

TEST(Views, DrawOnlyWhatShows) {
    Window window(20, 10);
    Frame& below = window.Make<Frame>(VRect(2, 2, 10, 6), "below");
    Frame& above = window.Make<Frame>(VRect(8, 0, 8, 8), "above");
    below.color = 0xFF;
    above.color = 0xFF00;
    // Empties the region so that the check below sees only what Redraw does.
    window.invalid.SetEmpty();
    below.Redraw(kRedrawNow);
    EXPECT_EQ(PixelAt(*window.port, 7, 5), 0xFFu);
    // Still white: the upper frame covers this place and has not been drawn itself.
    EXPECT_EQ(PixelAt(*window.port, 8, 5), 0xFFFFFFu);
    EXPECT_EQ(PixelAt(*window.port, 1, 5), 0xFFFFFFu);
    EXPECT_TRUE(window.invalid.IsEmpty());

    {
        // Holds the only painter until the end of the block, so the Redraw inside can only mark
        // its area. That area ends at 8, where the upper frame begins.
        const StPainter painter(above);
        ASSERT_TRUE(painter);
        EXPECT_EQ(painter->GetOrigin(), VPoint(8, 0));
        below.Redraw(kRedrawNow);                                 // must wait
        EXPECT_EQ(window.invalid.GetBounds(), VRect(2, 2, 6, 6)); // the rest is covered
    }
    // Returns the part laid bare: the content moves 3 pixels to the right and leaves 3 columns on
    // the left to be drawn.
    EXPECT_EQ(below.Scroll(3, 0).GetBounds(), VRect(2, 2, 3, 6));
}
