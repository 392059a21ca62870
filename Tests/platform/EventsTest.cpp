/*
 * Posts events to a scripted desktop and checks what its input state, windows and clients make of
 * them. NextEvent takes an event from the queue and brings the input up to date, and Dispatch
 * hands it to a client. TrackMouse serves loops that follow a pressed button: it moves the input
 * on and leaves keys and the release in the queue.
 */
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include <gtest/gtest.h>

using namespace platform;

TEST(ScriptedDesktop, LetsALoopFollowAPressWhoseReleaseIsTakenLater) {
    ScriptedDesktop desktop;
    const int64_t start = Ticks();
    desktop.Post({.kind = Event::kMouseDown, .where = {10, 10}, .modifiers = kShiftModifier});
    desktop.Post({.kind = Event::kMouseMoved, .where = {20, 10}});
    desktop.Post({.kind = Event::kKeyDown, .where = {20, 10}, .text = u"x"});
    // Due only 100 ticks later, so the loop below has to wait for it.
    desktop.Post({.kind = Event::kMouseUp, .where = {30, 10}, .when = start + 100});

    Event event;
    ASSERT_TRUE(desktop.NextEvent(event, 0));
    EXPECT_TRUE(desktop.Input().primaryDown);
    EXPECT_TRUE(desktop.Input().keys[kShiftKey]);

    // Goes on to the move, whose modifiers are empty, so the shift key counts as released.
    desktop.TrackMouse(2);
    EXPECT_EQ(desktop.Input().mouse, (Point{20, 10}));
    EXPECT_FALSE(desktop.Input().keys[kShiftKey]);
    int rounds = 0;
    for (; desktop.Input().primaryDown; rounds++) desktop.TrackMouse(2);
    // At 2 ticks a round the wait takes about 50 rounds; far fewer would mean that time had
    // jumped.
    EXPECT_GE(rounds, 40);
    EXPECT_GE(Ticks(), start + 100);
    EXPECT_EQ(desktop.Input().mouse, (Point{30, 10}));

    std::vector<Event::Kind> rest;
    while (desktop.NextEvent(event, 0)) rest.push_back(event.kind);
    // The move was used up by tracking. The release has already changed the input but still comes
    // as an event, behind the key that was posted before it.
    EXPECT_EQ(rest, (std::vector{Event::kKeyDown, Event::kMouseUp}));
}

TEST(ScriptedDesktop, ReleasesAButtonThatNobodyWouldRelease) {
    ScriptedDesktop desktop;
    desktop.Post({.kind = Event::kMouseDown, .secondary = true});
    Event event;
    ASSERT_TRUE(desktop.NextEvent(event, 0));
    ASSERT_TRUE(desktop.Input().secondaryDown);
    // Nothing is left in the queue to release the button, so a loop that waits for it would never
    // end if this did not.
    desktop.TrackMouse(2);
    EXPECT_FALSE(desktop.Input().secondaryDown);
}

TEST(ScriptedDesktop, DrawsItsWindowsAnewInAnotherTheme) {
    struct : WindowClient {
        void HandleEvent(const Event&) override {}
    } client;
    ScriptedDesktop desktop;
    const auto window = desktop.NewWindow({.bounds = {0, 0, 40, 30}}, client);
    // Takes away what the new window has to draw at first, so that what is found later comes from
    // the theme.
    window->TakeUpdate();
    const Theme usual = CurrentTheme();
    desktop.ChangeTheme(usual);
    EXPECT_TRUE(window->GetUpdate().IsEmpty());
    desktop.ChangeTheme({.isDark = true});
    EXPECT_EQ(window->GetUpdate(), Region({0, 0, 40, 30}));
    // The theme is not the desktop's own and would stay for the tests that follow.
    SetTheme(usual);
}

TEST(ScriptedDesktop, AsksWhoeverDrawsNothingOnce) {
    struct : WindowClient {
        void HandleEvent(const Event&) override {}
    } client;
    ScriptedDesktop desktop;
    const auto window = desktop.NewWindow({.bounds = {0, 0, 40, 30}}, client);
    window->SetVisible(true);
    Event event;
    int events = 0;
    // The client draws nothing when asked. If it were asked again each time, there would always be
    // another event, and only the limit of 9 would end the loop.
    for (; events < 9 && desktop.NextEvent(event, 0); events++) desktop.Dispatch(event);
    EXPECT_LT(events, 9);
}

// Keys that waited go to the dialog that one of them has opened, but for that one itself, which is still held. So it is
// with the one that has chosen something from a menu.
TEST(ScriptedDesktop, GivesKeysToWhoIsThereWhenTheyAreTaken) {
    ScriptedDesktop desktop;
    // Notes what is typed, and shows a window or switches one on and off while it handles a key,
    // so that the next key meets other windows.
    struct Client : WindowClient {
        void HandleEvent(const Event& inEvent) override {
            if (inEvent.kind == Event::kKeyDown) typed += inEvent.text;
            if (opens && inEvent.text == u"o") opens->SetVisible(true);
            if (menu && inEvent.text == u"m") menu->SetVisible(!menu->IsVisible());
        }
        std::u16string typed;
        Window *opens = nullptr, *menu = nullptr;
    } letter, question;
    // The clients are declared before the windows that refer to them and so outlive them.
    const auto below = desktop.NewWindow({.bounds = {0, 0, 40, 30}}, letter);
    const auto dialog = desktop.NewWindow({.kind = WindowKind::kDialog, .bounds = {0, 0, 20, 10}}, question);
    const auto menu = desktop.NewWindow({.kind = WindowKind::kPopUp, .bounds = {0, 0, 20, 10}}, question);
    letter.opens = dialog.get();
    letter.menu = menu.get();
    below->SetVisible(true);
    // The "a" and its repeat both arrive. The first "m" shows the menu and the second hides it,
    // after which the repeat of that one is dropped. The "o" shows the dialog, its repeat is
    // dropped too, and "x" goes to the dialog.
    for (const auto& [text, isHeld] : {std::pair(u"a", false),
                                       {u"a", true},
                                       {u"m", false},
                                       {u"m", false},
                                       {u"m", true},
                                       {u"o", false},
                                       {u"o", true},
                                       {u"x", false}})
        desktop.Post({.kind = Event::kKeyDown, .repeated = isHeld, .text = text});
    Event event;
    while (desktop.NextEvent(event, 0)) desktop.Dispatch(event);
    EXPECT_EQ(letter.typed, u"aammo");
    EXPECT_EQ(question.typed, u"x");
}
