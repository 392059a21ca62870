/*
 * Drives a form with the mouse and keys of a simulated user and checks what its controls then
 * hold. Every test starts from the same small form, opened and shown by the fixture. Input comes
 * from the DesktopUser, and Work() lets the form take it, so it has to be called before a result
 * is read. Pressed buttons are fetched with TakeAction, and what happens by and by gets its rounds
 * through Idle.
 */
#include "Host/dialogs/FormText.h"
#include "Host/dialogs/FormWindow.h"
#include "support/DesktopUser.h"

#include <gtest/gtest.h>

using namespace host;

namespace {

struct FormControls : testing::Test {
    FormControls() {
        form.Open({});
        form.Show();
        user.Work();
    }
    // Turns a place in a control into one on the desktop by adding up window, box and offset. With
    // the window at 100, a box at 20 and the usual 12, x is 132.
    platform::Point On(const char* name, int32_t x = 12, int32_t y = 12) {
        const platform::Rect &window = form.GetWindow()->GetBounds(), &box = form.At(name).GetBounds();
        return {window.left + box.left + x, window.top + box.top + y};
    }
    void Rest(int32_t rounds) {
        while (rounds--) form.Idle();
    }

    DesktopUser user;
    FormWindow form{ReadForm("form test \"Test\"\n"
                             "    field width \"Width:\" number\n"
                             "    radio left \"Left\"\n"
                             "    radio right \"Right\"\n"
                             "    row\n"
                             "        radio other \"Other:\" group=1\n"
                             "        field named\n"
                             "    popup color \"Colour:\"\n"
                             "        item \"Blue\"\n"
                             "        item \"Brown\"\n"
                             "        item \"Black\"\n"
                             "    list fonts lines=2\n"
                             "        item \"Arial\"\n"
                             "        item \"Bodoni\"\n"
                             "        item \"Courier\"\n"
                             "        item \"Futura\"\n"
                             "    check all \"All\"\n"
                             "    button more \"More…\"\n"
                             "    button done \"OK\" accept default\n")};
};

} // namespace

TEST_F(FormControls, NumbersRefuseLetters) {
    form.At("width").SetFormat(u"0.0 cm");
    user.Type(u"-1x2.5 cm-");
    // The format has no x and takes a sign only in front, so the x and the last minus are dropped.
    user.Work();
    EXPECT_EQ(form.At("width").GetText(), u"-12.5 cm");
}

TEST_F(FormControls, EmptiedNumbersComeBack) {
    form.At("width").SetNumber(2.5);
    // None of these is a number, so the 2.5 returns once the field loses the keys to the click on
    // left.
    for (const char16_t* typed : {u"", u"-", u","}) {
        user.Click(On("width"));
        user.Key(0, platform::kCommandModifier); // A
        user.Key(DesktopUser::kBackspace);
        user.Type(typed);
        user.Click(On("left"));
        user.Work();
        EXPECT_EQ(form.At("width").GetNumber(), 2.5);
    }
}

TEST_F(FormControls, ArrowsGoThroughRadioButtons) {
    user.Click(On("left"));
    user.Key(DesktopUser::kDown);
    // The group has just left and right, and the second Down doesn't go round to left again.
    user.Key(DesktopUser::kDown);
    user.Work();
    EXPECT_EQ(form.At("left").GetNumber(), 0);
    EXPECT_EQ(form.At("right").GetNumber(), 1);
}

TEST_F(FormControls, WhatIsTypedOnARadioButtonIsForTheFieldBehindIt) {
    // No field stands behind right, so this x must not turn up in named.
    user.Click(On("right"));
    user.Type(u"x");
    user.Click(On("other"));
    user.Type(u"Mauve");
    user.Work();
    EXPECT_EQ(form.At("named").GetText(), u"Mauve");
}

TEST_F(FormControls, ReturnAfterAnotherButtonPressesTheDefaultOne) {
    user.Click(On("more"));
    user.Type(u"\r");
    user.Work();
    std::string pressed;
    while (const std::optional<FormAction> action = form.TakeAction()) pressed += action->object + " ";
    EXPECT_EQ(pressed, "more done ");
}

// One that was pressed elsewhere means nothing here, nor does one that is still held.
TEST_F(FormControls, TheSpaceBarPressesWhenItIsLetGo) {
    const auto letGo = [&] {
        user.LetGo(DesktopUser::kSpace, u" ");
        user.Work();
        return form.At("all").GetNumber();
    };
    user.Click(On("all"));
    EXPECT_EQ(letGo(), 1);
    EXPECT_EQ(letGo(), 1);
    // Two spaces without a release are one press that repeats, so letting go switches the box
    // once, from 1 to 0.
    user.Type(u"  ");
    EXPECT_EQ(letGo(), 0);
    user.Type(u" \t"); // to the next button
    EXPECT_EQ(letGo(), 0);
    // Empties the queue, so that the single action expected below can only come from the space
    // typed next.
    while (form.TakeAction()) {
    }
    user.Type(u" ");
    EXPECT_EQ(letGo(), 0);
    EXPECT_EQ(form.TakeAction()->object, "more");
    EXPECT_FALSE(form.TakeAction());
}

TEST_F(FormControls, ItemsAreFoundByTheirFirstLetters) {
    user.Click(On("color"));
    // Bl fits Blue and Black; the a decides for Black, and Return takes it.
    user.Type(u"bla\r");
    user.Work();
    EXPECT_EQ(form.At("color").GetText(), u"Black");
    user.Type(u"br");
    user.Work();
    EXPECT_EQ(form.At("color").GetText(), u"Brown");
    user.Key(11, platform::kCommandModifier); // B
    user.Work();
    EXPECT_EQ(form.At("color").GetText(), u"Brown");
}

TEST_F(FormControls, ListsScrollToAMouseThatIsHeldBelow) {
    user.Press(On("fonts"));
    user.Move(On("fonts", 12, 80));
    user.Work();
    // The mouse doesn't move any more: idle rounds scroll the list of two lines on to its last
    // item.
    Rest(3);
    EXPECT_EQ(form.At("fonts").GetText(), u"Futura");
    user.Release(On("fonts", 12, 80));
    user.Work();
}

TEST_F(FormControls, DialogsOfAWindowAtTheEdgeStayOnTheScreen) {
    const platform::Rect screen = platform::Desktop::Current().Screens().front(), shown = form.GetWindow()->GetBounds();
    form.GetWindow()->SetBounds({screen.right - 20, screen.bottom - 20, screen.right - 20 + shown.Width(),
                                 screen.bottom - 20 + shown.Height()});
    FormWindow opened(ReadForm("form opened \"Opened\"\n    text \"Read this, and close it\"\n"));
    opened.Open({});
    opened.Show();
    const platform::Rect& place = opened.GetWindow()->GetBounds();
    // Holds only if no part of the new window lies off the screen.
    EXPECT_EQ(Intersection(place, screen), place);
}
