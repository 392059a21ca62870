/*
 * Checks how a focus manager moves the focus between frames, by the Tab key, by request and when
 * its window becomes active, and whom it tells. Window owns the manager and passes on frames that
 * end; Field can refuse to let go and logs the changes it hears of. The names in gNames turn
 * frames into letters, with - for none, so that results can be compared as short strings.
 */
#include "controls/VFocusMgr.h"
#include "controls/VKeySwitch.h"
#include "views/VView.h"

#include <gmock/gmock.h>
#include <map>

using namespace oldpack;
using testing::ElementsAre;

namespace {

std::vector<std::string> gLog;
std::map<VFrame*, char> gNames{{nullptr, '-'}};

struct Window : VView, VFocusOwner {
    VFocusMgr* GetFocusManager() const override { return manager.get(); }
    void FrameGone(VFrame& inFrame) override { manager->FrameGone(inFrame); }
    bool MayTakeFocus() override { return allows; }
    // Closes here, while the manager still exists: as a member it is gone before the VView base is
    // destroyed, and FrameGone needs it.
    ~Window() override { Close(); }

    std::unique_ptr<VFocusMgr> manager = std::make_unique<VFocusMgr>(*this);
    bool allows = true;
};

struct Field : VFrame {
    Field(VView* inParent, char inName) : VFrame(inParent) {
        gNames[this] = inName;
        SetFocusable(true);
    }
    bool CanFocusLeave() override { return leaves; }
    void FocusChanged(VFrame* inOld, VFrame* inNew) override {
        gLog.push_back({gNames[inOld], gNames[inNew]}); // the old one may be ending
        // The action is taken out before it runs, so it runs once.
        if (const auto action = std::exchange(onChange, nullptr)) action();
    }
    bool leaves = true;
    std::function<void()> onChange;
};

class Focus : public testing::Test {
protected:
    Focus() { gLog.clear(); }
    // Returns the focus and the manager's answer: "c0" means it moved to c, "c1" that it stayed
    // there, and "-3" that it left the chain at its end, with nobody focused.
    std::string Tab(bool inShift, bool inCycles = true) {
        VKeySwitch key(0, kTabKey, false, false, inShift);
        const int answer = manager.HandleKeyDown(key, inCycles);
        return gNames[manager.GetFocus()] + std::to_string(answer);
    }

    Window window;
    VFocusMgr& manager = *window.manager;
    Field &a = window.Make<Field>('a'), &b = window.Make<Field>('b'), &c = window.Make<Field>('c');
};

} // namespace

TEST_F(Focus, WalksAlongTheChain) {
    b.SetVisible(false);
    EXPECT_TRUE(a.RequestFocus());
    EXPECT_EQ(Tab(false), "c0");
    EXPECT_EQ(Tab(false), "a0");
    EXPECT_EQ(Tab(true), "c0");
    a.SetVisible(false);
    EXPECT_EQ(Tab(false), "c1");
    c.leaves = false;
    EXPECT_EQ(Tab(false, false), "c1");
    c.leaves = true;
    EXPECT_EQ(Tab(true, false), "-3");
    EXPECT_FALSE(c.HasFocus());
}

TEST_F(Focus, GoesThroughABarOnce) {
    VView& bar = window.Make<VView>();
    a.SetParent(&bar), b.SetParent(&bar);
    a.RequestFocus();
    EXPECT_TRUE(manager.FocusNextIn(bar, false));
    EXPECT_TRUE(b.HasFocus());
    EXPECT_FALSE(manager.FocusNextIn(bar, false));
    b.leaves = false;
    // A refusal by b still counts as handled; false is only for a walk past the bar's end.
    EXPECT_TRUE(manager.FocusNextIn(bar, true));
    EXPECT_TRUE(b.HasFocus());
}

TEST_F(Focus, IsRefused) {
    EXPECT_TRUE(a.RequestFocus());
    window.allows = false;
    EXPECT_FALSE(b.RequestFocus());
    // The frame that already has the focus is granted it even when the window refuses.
    EXPECT_TRUE(a.RequestFocus());
    window.allows = true;
    a.leaves = false;
    EXPECT_FALSE(b.RequestFocus());
    EXPECT_FALSE(b.HasFocus());
    EXPECT_EQ(manager.GetFocus(), &a);
}

TEST_F(Focus, GoesToTheDefaultWhenTheWindowIsActive) {
    manager.MakeDefaultFocus(&b);
    manager.Activate();
    EXPECT_TRUE(b.HasFocus());
    EXPECT_EQ(VFocusMgr::GetActive(), &manager);
    manager.Deactivate();
    EXPECT_EQ(manager.GetFocus(), nullptr);
    delete &b;
    EXPECT_EQ(manager.GetDefaultFocus(), nullptr);
    manager.EnsureFocus();
    EXPECT_TRUE(a.HasFocus());
}

TEST_F(Focus, TellsThoseWhoListen) {
    manager.SetFocusListener(c, true);
    manager.SetFocusListener(b, true);
    a.RequestFocus();
    EXPECT_THAT(gLog, ElementsAre("-a", "-a"));
    gLog.clear();
    c.onChange = [&] {
        manager.SetFocusListener(c, false);
        manager.SetFocusListener(b, false);
    };
    // c hears of this first and takes both listeners off while the manager is still telling them,
    // so b is no longer told and one entry remains.
    delete &a;
    EXPECT_THAT(gLog, ElementsAre("a-"));
    EXPECT_EQ(manager.GetFocus(), nullptr);
}
