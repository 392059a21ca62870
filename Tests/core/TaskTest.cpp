/*
 * Checks a task's message queue and its idling of added objects. Task gives VTask_Root empty
 * bodies for running and sleeping, so the tests drive both by direct calls. Frame counts its
 * idlings and can act during one.
 */
#include "core/VTask_Root.h"
#include "views/VFrame.h"

#include <gmock/gmock.h>

using namespace oldpack;

namespace {

struct Task : VTask_Root {
    Task() : VTask_Root(nullptr, 7, true) {}
    void Sleep(int32_t) override {}
    void Wake() override {}
    void Run() override {}
    void Suspend() override {}
};

struct Frame : VFrame {
    void Idle(bool) override {
        idled++;
        if (onIdle) onIdle();
    }
    int idled = 0;
    std::function<void()> onIdle;
};

} // namespace

TEST(Tasks, HandOutMessagesInTheirOrder) {
    Task task;
    // The factor 10 gives kinds 1 and 2 the first parameters 10 and 20.
    for (uint8_t kind : {1, 2}) task.PostMessage(std::make_unique<VMessage>(10 * kind, 0, 0, kind));
    EXPECT_EQ(task.GetNextMessage()->GetParam1(), 10);
    EXPECT_EQ(task.GetNextMessage()->GetKind(), 2);
    EXPECT_EQ(task.GetNextMessage(), nullptr);
    task.Stop();
    EXPECT_EQ(task.GetState(), VTask_Root::kStopped);
}

TEST(Tasks, IdleWhatIsShownWhateverItsIdlingEnds) {
    Task task;
    Frame first, hidden, last;
    auto gone = std::make_unique<Frame>();
    for (Frame* frame : {&first, gone.get(), &hidden, &last}) task.AddObject(frame);
    hidden.SetVisible(false);
    // Two of four objects leave the list while IdleObjects walks it, yet last must still get its
    // turn.
    first.onIdle = [&] {
        task.RemoveObject(gone.get());
        gone.reset();
        task.RemoveObject(&first);
    };
    task.IdleObjects();
    EXPECT_THAT((std::vector{first.idled, hidden.idled, last.idled}), testing::ElementsAre(1, 0, 1));
    EXPECT_EQ(task.CountObjects(), 2);
    EXPECT_EQ(task.FindObject(&first), nullptr);
}
