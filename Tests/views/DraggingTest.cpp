#include "Host/StandInHost.h"
#include "Squares.h"
#include "host/VPlugIn.h"
#include "views/VCursor.h"
#include "views/VDragDrop.h"
#include "views/VDragger.h"
#include "views/VViewScroller.h"

#include <gmock/gmock.h>

using testing::ElementsAre;

namespace {

struct Dragger : VDragger {
    using VDragger::VDragger;
    void BeginDrag() override { log.push_back("begin"); }
    void DragTo(int32_t inDX, int32_t inDY) override {
        log.push_back("by " + std::to_string(inDX) + "," + std::to_string(inDY));
        // Called last, after the entry is logged, because the action may delete the frame being
        // dragged.
        if (onMove) onMove();
    }
    void EndDrag() override { log.push_back("end"); }
    // Drawing the feedback twice takes it away again, so isShown ends up false only after an even
    // number of calls.
    void DrawFeedback() override { isShown = !isShown; }

    std::vector<std::string> log;
    std::function<void()> onMove;
    bool isShown = false;
};

// A view that is dragged in, from one press to the next.
struct Board : Squares {
    using Squares::Squares;
    bool MouseDown(VClic& ioClick) override {
        // Kept after the drag so that a test can still read its log, target and position; the next
        // press replaces it.
        dragger = std::make_unique<Dragger>(*this, ioClick);
        // Scrolling and cursor are set before Run, which does not return until the drag is over.
        if (scrolls) dragger->SetAutoScroll(*this, across, down);
        dragger->SetCursor(VCursor::kCross);
        if (onStart) onStart();
        finished = dragger->Run();
        return true;
    }
    std::unique_ptr<Dragger> dragger;
    bool scrolls = true, across = true, down = true, finished = false;
    std::function<void()> onStart;
};

// The window covers 100 to 300 on the screen, so the board shows 200 of its 1000 pixels and its
// offset goes up to 800 each way. The window is declared after user and is therefore destroyed
// before it.
struct Dragging : testing::Test {
    Dragging() {
        board.SetContentSize(1000, 1000);
        scroller.SetUserFrame(&board);
        window.SetVisible(true);
        user.Work();
    }

    DesktopUser user;
    VWindow window{nullptr, {.bounds = {100, 100, 300, 300}}};
    VViewScroller& scroller = window.Make<VViewScroller>(kNoBars);
    Board& board = scroller.Make<Board>();
};

} // namespace

TEST_F(Dragging, FollowsTheMouse) {
    user.Click({150, 150});
    user.Work();
    EXPECT_THAT(board.dragger->log, ElementsAre("begin", "end"));

    board.SetScrollPosition(40, 0);
    user.Drag({150, 150}, {160, 130});
    EXPECT_THAT(board.dragger->log, ElementsAre("begin", "by 10,-20", "end"));
    // The release at 160,130 is 60,30 in the window; the 40 pixels scrolled across make it 100,30
    // in the board.
    EXPECT_EQ(board.dragger->GetPointIn(board), VPoint(100, 30));
    EXPECT_EQ(board.dragger->GetTarget(), &board);
    EXPECT_TRUE(board.finished);
    EXPECT_FALSE(board.dragger->isShown);
    EXPECT_EQ(gCursor->GetCurrentID(), VCursor::kArrow);

    VWindow other(nullptr, {.bounds = {400, 100, 500, 200}});
    Squares& target = other.Make<Squares>();
    other.SetVisible(true);
    user.Work();
    window.BringToFront();
    user.Drag({150, 150}, {450, 150});
    EXPECT_EQ(board.dragger->GetTarget(), &target);
    user.Drag({150, 150}, {350, 350});
    // 350,350 lies outside both windows.
    EXPECT_EQ(board.dragger->GetTarget(), nullptr);
}

TEST_F(Dragging, ScrollsWhileTheMouseIsOutside) {
    // The window ends at 300. At 299 nothing scrolls even in 30 ticks, while 10 pixels outside
    // scroll by 20 without any wait and 50 pixels by 190. The long waits outside run into the
    // limits, 800 and 0.
    const struct {
        platform::Point to;
        int64_t ticks;
        VPoint scrolled;
    } cases[] = {{{299, 200}, 30, {500, 500}}, {{310, 200}, 0, {520, 500}},  {{90, 200}, 0, {480, 500}},
                 {{350, 200}, 0, {690, 500}},  {{200, 310}, 30, {500, 800}}, {{200, 20}, 30, {500, 0}}};
    for (const auto& [to, ticks, scrolled] : cases) {
        board.SetScrollPosition(500, 500);
        user.Press({200, 200});
        user.Move(to);
        user.Wait(ticks);
        user.Release(to);
        user.Work();
        EXPECT_EQ(board.GetScrollOffset(), scrolled) << to.x << "," << to.y;
    }
    board.across = false;
    board.SetScrollPosition(500, 500);
    // Here the mouse is 100 pixels outside, yet the board scrolls by the same 190 as for 50: the
    // step has an upper bound.
    user.Drag({200, 200}, {400, 400});
    EXPECT_EQ(board.GetScrollOffset(), VPoint(500, 690));
    ExpectComplete(window, user);
}

TEST_F(Dragging, EndsWithWhatIsDragged) {
    VView& part = window.Make<VView>(VRect(0, 0, 20, 20));
    struct Handle : VFrame {
        using VFrame::VFrame;
        bool MouseDown(VClic& ioClick) override {
            Dragger dragger(*this, ioClick);
            // Fetched before Run, because the move deletes this frame and GetParent can't be
            // called on it afterwards. The dragger is a local variable, so its log outlives the
            // frame.
            VView& parent = *GetParent();
            dragger.onMove = [this] { delete this; };
            // A drag whose frame is gone makes Run return false, and EndDrag is not called, so the
            // log has no "end".
            EXPECT_FALSE(dragger.Run());
            EXPECT_THAT(dragger.log, ElementsAre("begin", "by 5,5"));
            EXPECT_TRUE(parent.GetChildren().empty());
            return true;
        }
    };
    part.Make<Handle>();
    user.Drag({110, 110}, {115, 115});
    EXPECT_TRUE(part.GetChildren().empty());
}

TEST(Drops, GoToTheFrameThatTakesThem) {
    struct Taker : VFrame {
        using VFrame::VFrame;
        const VDragDropProperties* GetDragDropProperties() const override { return &takes; }
        void DragOver(VDragDropDragger&, const VPoint& inPoint) override { Note("over ", inPoint); }
        void DragLeft() override { log.push_back("left"); }
        void ReceiveDrop(VDragDropDragger&, const VPoint& inPoint) override { Note("dropped ", inPoint); }
        void Note(const char* inWhat, const VPoint& inPoint) { log.push_back(inWhat + std::to_string(inPoint.x)); }

        VDragDropProperties takes;
        std::vector<std::string> log;
    };
    VView root(nullptr, {0, 0, 100, 100});
    Taker& below = root.Make<Taker>(VRect(10, 10, 50, 50));
    Taker& above = root.Make<Taker>(VRect(30, 30, 50, 50));
    // The margins extend the frame to the left and top: it starts at 10, so 6,6 still hits it and
    // 5,5 does not.
    below.takes = {.actions = kMoveAction | kCopyAction, .flavours = {VText(u"TEXT")}, .left = 4, .top = 4};
    above.takes = {.actions = kMoveAction, .flavours = {VText(u"PICT"), VText(u"utxt")}};

    host::Drags& drags = host::StandInHost::Current()->GetDrags();
    const int32_t text = drags.Begin({.flavours = {{u"TEXT", "a"}, {u"utxt", "b"}}});
    // The same data as in text, but with copying alone allowed. The upper frame takes only moves,
    // so at 40,40 the search goes on to the lower one; 70,70 is outside the lower frame and finds
    // nothing.
    const int32_t copied = drags.Begin({.flavours = {{u"TEXT", "a"}, {u"utxt", "b"}}, .allowed = kCopyAction});
    const struct {
        int32_t drag;
        VPoint where;
        VFrame* target;
    } cases[] = {{text, {40, 40}, &above}, {text, {20, 20}, &below},   {text, {6, 6}, &below},
                 {text, {5, 5}, nullptr},  {copied, {40, 40}, &below}, {copied, {70, 70}, nullptr}};
    for (const auto& [number, where, target] : cases) {
        VDragDropDragger drag(number);
        EXPECT_EQ(root.FindDropTarget(drag, where), target) << where.x;
    }

    // The host tells the area, which tells its frames.
    VPlugIn area(1);
    Taker& taker = area.Make<Taker>(VRect(10, 10, 50, 50));
    taker.takes = below.takes;
    // Sends one event to the area and reads the answer from its modifiers. The frame starts at 10,
    // so an x of 20 is logged as 10.
    const auto tell = [&](uint16_t what, int32_t x, int16_t phase = 0) {
        QoDrag drag{.drag = text, .point = {x, 20}, .phase = phase};
        QoEventRecord event{.what = what, .drag = &drag};
        QoAreaBlock block{.event = &event};
        area.HandleAreaEvent(block);
        return event.modifiers == kQoYes;
    };
    EXPECT_TRUE(tell(kQoCanDrop, 20));
    EXPECT_TRUE(tell(kQoDragOver, 21));
    EXPECT_FALSE(tell(kQoCanDrop, 80));
    EXPECT_TRUE(tell(kQoDragOver, 22));
    tell(kQoDragOver, 0, 1);
    tell(kQoDrop, 23);
    // A drop event without a drag must add nothing to the log.
    QoEventRecord without{.what = kQoDrop};
    QoAreaBlock block{.event = &without};
    area.HandleAreaEvent(block);
    EXPECT_THAT(taker.log, ElementsAre("over 10", "over 11", "left", "over 12", "left", "dropped 13"));

    VDragDropDragger drag(text);
    // The action set on the dragger has to reach the host, which returns it when the drag ends.
    drag.SetAction(kMoveAction);
    EXPECT_EQ(drags.End(text).action, kMoveAction);
    drags.End(copied);
}
