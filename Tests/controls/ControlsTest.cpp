/*
 * Plays a user's mouse and keys on controls and checks what reaches their commands. Place puts a
 * control into the view of a Desk, a window that owns the commands; a control that is used changes
 * its command's value and sends the command number, which Desk notes in sent. Sent lets the
 * pending work run and empties that list, so each check sees what happened since the last one.
 * Controls with the same command share its value, and the Desk can refuse a message, which makes
 * an edit box keep the focus.
 */
#include "Host/Drags.h"
#include "Host/StandInHost.h"
#include "controls/VArrayView.h"
#include "controls/VCheckBox.h"
#include "controls/VKeySwitch.h"
#include "controls/VMenuButton.h"
#include "controls/VPushButton.h"
#include "controls/VSmallControls.h"
#include "controls/VTextDropDown.h"
#include "core/VArrays.h"
#include "support/DesktopUser.h"
#include "support/Pixels.h"
#include "system/VMemResFile.h"
#include "system/VSystem.h"
#include "views/VDragDrop.h"
#include "views/VTip.h"
#include "views/VViewScroller.h"
#include "views/VWindow.h"

#include <gtest/gtest.h>

#include <map>

using namespace oldpack;
using platform::Point;

namespace {

// A window that knows commands and notes what it is asked to carry out.
struct Desk : VWindow {
    // The window begins at 100, 100 on the screen, and the tests' mouse positions are on the
    // screen: 105, 110 is 5, 10 in the view.
    Desk() : VWindow(nullptr, {.bounds = {100, 100, 500, 400}}) { SetVisible(true); }
    VCommand& Add(int32_t inNumber, const char* inName = "", bool inLeads = false) {
        return *(commands[inNumber] = std::make_unique<VCommand>(inNumber, VStr<31>(inName), inLeads));
    }
    VCommand* GetCommand(int32_t inNumber) const override {
        const auto found = commands.find(inNumber);
        return found == commands.end() ? nullptr : found->second.get();
    }
    intptr_t ReceiveMessage(VFrame*, int32_t inCode, intptr_t) override {
        sent.push_back(inCode);
        // A false answer refuses the new value, and the command gets its old one back.
        return accepts;
    }
    std::map<int32_t, std::unique_ptr<VCommand>> commands;
    std::vector<int32_t> sent;
    bool accepts = true;
};

struct Controls : testing::Test {
    template <typename T>
    T& Place(const VRect& inBounds, int32_t inCommand) {
        T& control = view.Make<T>(inCommand);
        control.SetBoundsRect(inBounds);
        return control;
    }
    std::string TextOf(int32_t inCommand) {
        VText text;
        desk.GetCommand(inCommand)->GetValueString(text);
        return text.ToUTF8();
    }
    std::vector<int32_t> Sent() {
        // Commands may still be waiting after a click or key, so they are carried out before the
        // list is taken.
        user.Work();
        return std::exchange(desk.sent, {});
    }

    DesktopUser user;
    Desk desk;
    VView& view = desk.Make<VView>();
};

using Numbers = std::vector<int32_t>;

} // namespace

TEST_F(Controls, ShareTheValueOfTheirCommand) {
    VCommand& bold = desk.Add(15);
    Place<VCheckBox>({0, 0, 100, 20}, 15);
    auto& other = Place<VCheckBox>({0, 30, 100, 20}, 15);
    // The same command stands at 1 when this box is clicked; having a third state, it goes on to 2
    // instead of back to 0.
    other.SetThreeStates(true);
    user.Click({105, 110});
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(bold.GetValueLong(), 1);
    user.Click({105, 140});
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(bold.GetValueLong(), 2);
    // Released outside, a press counts for nothing.
    user.Press({105, 110});
    user.Move({300, 300});
    user.Release({300, 300});
    EXPECT_EQ(Sent(), Numbers{});
    EXPECT_EQ(bold.GetValueLong(), 2);
    bold.SetState(0, kRedrawLater);
    user.Click({105, 110});
    EXPECT_EQ(Sent(), Numbers{});
}

TEST_F(Controls, PushButtonsComeInFourKinds) {
    for (const int32_t number : {15, 16, 17, 18}) desk.Add(number);
    VCommand& group = desk.Add(19);
    Place<VPushButton>({0, 0, 50, 20}, 15).SetRepeats(true);
    Place<VPushButton>({0, 30, 50, 20}, 16).SetStaysDown(true);
    Place<VPushButton>({0, 60, 50, 20}, 17).SetGroupCommand(19);
    Place<VPushButton>({50, 60, 50, 20}, 18).SetGroupCommand(19);

    user.Press({110, 110});
    // Holding the mouse down makes the button send again and again.
    user.Wait(60);
    user.Release({110, 110});
    EXPECT_GT(Sent().size(), 5u);
    user.Click({110, 140});
    EXPECT_EQ(Sent(), Numbers{16});
    EXPECT_EQ(desk.GetCommandLong(16), 1);
    user.Click({110, 140});
    EXPECT_EQ(Sent(), Numbers{16});
    EXPECT_EQ(desk.GetCommandLong(16), 0);
    // The first button that joined the group is on before anybody clicked. A group sends the
    // number of its group command, 19, and keeps the chosen button, 17 or 18, as its value.
    EXPECT_EQ(group.GetValueLong(), 17);
    user.Drag({110, 170}, {160, 170});
    EXPECT_EQ(Sent(), Numbers{19});
    EXPECT_EQ(group.GetValueLong(), 18);
    // The button under the mouse at the release counts, not the one that was pressed.
    user.Press({160, 170});
    user.Move({160, 300});
    user.Move({110, 170}); // comes back to the other one
    user.Release({110, 170});
    EXPECT_EQ(Sent(), Numbers{19});
    EXPECT_EQ(group.GetValueLong(), 17);
}

TEST_F(Controls, KnowAfterADragThatTheMouseIsElsewhere) {
    struct Button : VPushButton {
        using VPushButton::VPushButton;
        void MouseMoved(const VPoint&, bool) override { isUnderMouse = true; }
        void MouseLeft() override { isUnderMouse = false; }
        bool isUnderMouse = false;
    };
    desk.Add(15);
    const auto& button = Place<Button>({0, 0, 50, 20}, 15);
    user.Move({110, 110});
    user.Work();
    EXPECT_TRUE(button.isUnderMouse);
    // A drag that ends elsewhere must still bring MouseLeft, and one that ends on the button
    // MouseMoved, without another movement of the mouse.
    user.Drag({110, 110}, {300, 300});
    EXPECT_FALSE(button.isUnderMouse);
    user.Drag({300, 300}, {110, 110});
    EXPECT_TRUE(button.isUnderMouse);
}

static void SetFruits(VCommand& ioCommand) {
    auto choices = std::make_shared<VArrayString>();
    // The order matters to the typing tests: "l" would stop at Lemon, while "li" has to pass it
    // and reach Lime.
    for (const char16_t* each : {u"Apple", u"Cherry", u"Fig", u"Grape", u"Lemon", u"Lime", u"Mango"})
        choices->AppendString(VText(each));
    ioCommand.SetChoiceList(choices);
    ioCommand.SetValue(VText(u"Fig"), kNoRedraw);
}

// A copied bar has the same commands, and its buttons the same group.
TEST_F(Controls, AreCopiedWithTheirView) {
    SetFruits(desk.Add(15));
    for (const int32_t number : {16, 17, 18}) desk.Add(number);
    auto& fruit = Place<VTextDropDown>({0, 0, 120, 22}, 15);
    fruit.SetEditable(true);
    Place<VPushButton>({0, 30, 50, 20}, 16).SetGroupCommand(18);
    Place<VPushButton>({50, 30, 50, 20}, 17).SetGroupCommand(18);
    VFrame* copy = view.Clone(desk, nullptr);
    // The copy lies 100 lower, so its buttons are hit at 240 on the screen where the originals are
    // at 140.
    copy->SetPosition(0, 100, kRedrawLater);
    user.Drag({110, 240}, {160, 240});
    EXPECT_EQ(Sent(), Numbers{18});
    EXPECT_EQ(desk.GetCommandLong(18), 17);
    user.Click({110, 210});
    user.Type(u"lim");
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Lime");
}

TEST_F(Controls, EndDuringTheirOwnCommand) {
    struct Ending : VPushButton {
        using VPushButton::VPushButton;
        // The button is gone when the call returns, so neither the click nor the repeating may
        // touch it afterwards. The comma yields 1, an accepted command.
        intptr_t ReceiveMessage(VFrame*, int32_t, intptr_t) override { return delete this, 1; }
    };
    desk.Add(15);
    Place<Ending>({0, 0, 50, 20}, 15).SetRepeats(true);
    Place<Ending>({0, 30, 50, 20}, 15);
    user.Click({110, 110});
    user.Click({110, 140});
    user.Work();
    EXPECT_TRUE(view.GetChildren().empty());
}

// ---- Typing ----

TEST_F(Controls, EditBoxesHandOverWhatWasTyped) {
    desk.Add(15).SetValue(VText(u"old"), kNoRedraw);
    desk.Add(16).SetValueLong(12, kNoRedraw);
    auto& text = Place<VEditBox>({0, 0, 100, 22}, 15);
    auto& number = Place<VEditBox>({0, 30, 100, 22}, 16);
    number.SetInputFilter(std::make_shared<VPositiveIntegerInputFilter>());
    user.Click({110, 110});
    user.Work();
    ASSERT_TRUE(text.HasFocus());
    // Typing replaces the selection, and the command keeps "old" until Return. A second Return
    // sends nothing, as the text has not changed since.
    text.GetField()->SelectAll();
    user.Type(u"new");
    EXPECT_EQ(Sent(), Numbers{});
    EXPECT_EQ(TextOf(15), "old");
    user.Key(DesktopUser::kReturn);
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "new");

    // Tab selects the text of the box it enters, so "3a6" replaces the 12, and the filter drops
    // the "a". The next Tab hands over 36 and goes round to the first box.
    user.Key(DesktopUser::kTab);
    user.Type(u"3a6");
    user.Key(DesktopUser::kTab);
    EXPECT_EQ(Sent(), Numbers{16});
    EXPECT_EQ(TextOf(16), "36");
    EXPECT_TRUE(text.HasFocus());

    // The refused text is sent but not kept: the command is back at "new" and the focus does not
    // move on.
    desk.accepts = false;
    user.Type(u"bad");
    user.Key(DesktopUser::kTab);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "new");
    EXPECT_TRUE(text.HasFocus());
}

TEST_F(Controls, EditBoxesTakeTextThatIsDropped) {
    desk.Add(15).SetValue(VText(u"ad"), kNoRedraw);
    auto& text = Place<VEditBox>({0, 0, 100, 22}, 15);
    host::Drags& drags = host::StandInHost::Current()->GetDrags();
    // The text has two bytes per character, the upper one first. It contains zeros, so its length
    // of 4 has to be given.
    const int32_t number = drags.Begin({.flavours = {{u"utxt", std::string("\0b\0c", 4)}}});
    VDragDropDragger drag(number);
    const platform::Point place = text.GetField()->GetField().PointAt(1);
    // The target is looked for in coordinates of the view, whereas the drop itself uses those of
    // the field. The place before the second character turns "ad" into "abcd".
    const VPoint where(text.GetField()->GetBounds().left + place.x, 10);
    VFrame* target = view.FindDropTarget(drag, where);
    ASSERT_EQ(target, text.GetField());
    target->DragOver(drag, {place.x, 8});
    target->ReceiveDrop(drag, {place.x, 8});
    EXPECT_EQ(drags.End(number).action, kCopyAction);
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "abcd");
}

TEST_F(Controls, DropDownsOfferTheirChoices) {
    SetFruits(desk.Add(15));
    Place<VTextDropDown>({0, 0, 120, 22}, 15);
    // The list opens right below the control, which is 22 high, and its rows are 20 high: row 0
    // has its middle at 132 and row 3 at 192.
    const auto row = [](int32_t index) { return Point{120, 100 + 22 + 10 + 20 * index}; };

    user.Click({110, 110}); // and a second click chooses
    user.Click(row(0));
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Apple");
    user.Drag({215, 110}, row(3));
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Grape");
    // Down opens the list first and moves in it the second time. Escape closes it without sending
    // or changing anything.
    user.Key(DesktopUser::kDown); // opens
    user.Key(DesktopUser::kDown);
    user.Key(DesktopUser::kEscape);
    EXPECT_EQ(Sent(), Numbers{});
    EXPECT_EQ(TextOf(15), "Grape");
    user.Key(DesktopUser::kDown);
    user.Type(u"li");
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Lime");
    user.Click({215, 110});
    user.Click({400, 300});
    EXPECT_EQ(Sent(), Numbers{});
    user.Type(u"ma"); // opens it, too
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Mango");
}

TEST_F(Controls, TellTheHostWhileAListIsOpen) {
    SetFruits(desk.Add(15));
    Place<VTextDropDown>({0, 0, 120, 22}, 15);
    std::string told;
    host::Services& services = host::StandInHost::Current()->GetServices();
    services.Offer(kQoBeginTrackingLoop, [&](QoCallExBlock&) { told += '<'; });
    services.Offer(kQoEndTrackingLoop, [&](QoCallExBlock&) { told += '>'; });
    user.Click({110, 110});
    user.Click({400, 300});
    user.Work();
    EXPECT_EQ(told, "<>");
    // The handlers refer to the local variable told, so they are replaced before it ends.
    for (const auto selector : {kQoBeginTrackingLoop, kQoEndTrackingLoop})
        services.Offer(selector, [](QoCallExBlock&) {});
}

TEST_F(Controls, GiveTheKeysBackToTheDocument) {
    SetFruits(desk.Add(15));
    auto& fruit = Place<VTextDropDown>({0, 0, 120, 22}, 15);
    fruit.SetEditable(true);
    auto& document = view.Make<VFrame>();
    document.SetFocusable(true);
    // The document gets the keys back whenever a control is done with them.
    desk.GetFocusManager()->MakeDefaultFocus(&document);
    // Both keys return the focus, but Return hands the "x" over and Escape drops it, so command 15
    // is sent once for the two rounds.
    for (const uint8_t key : {DesktopUser::kReturn, DesktopUser::kEscape}) {
        user.Click({110, 110});
        user.Type(u"x");
        user.Work();
        EXPECT_TRUE(fruit.HasFocus());
        user.Key(key);
        user.Work();
        EXPECT_TRUE(document.HasFocus());
    }
    EXPECT_EQ(Sent(), Numbers{15});
    // Choosing Apple with the mouse, at the middle of row 0, leaves the focus with the document
    // too.
    user.Drag({215, 110}, {120, 132});
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_TRUE(document.HasFocus());
}

TEST_F(Controls, DropDownsCompleteWhatIsTyped) {
    SetFruits(desk.Add(15));
    auto& fruit = Place<VTextDropDown>({0, 0, 120, 22}, 15);
    fruit.SetEditable(true);
    user.Click({110, 110});
    user.Work();
    fruit.GetField()->SelectAll();
    user.Type(u"gr");
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Grape");
    // "ma" is completed to Mango and takes on its capital letter. Backspace removes the completed
    // part, so "Ma" remains and is not completed again by Return.
    user.Type(u"ma");
    user.Key(DesktopUser::kBackspace); // of what was completed
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "Ma");

    // An editable control takes a text that is not in its list, even with the list open.
    user.Key(DesktopUser::kDown);
    user.Type(u"kiwi"); // while the list is open
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "kiwi");
    // Moving through the open list does not cost the user the typed text: Escape brings the "x"
    // back.
    user.Type(u"x");
    user.Key(DesktopUser::kDown);
    user.Key(DesktopUser::kDown);
    user.Key(DesktopUser::kEscape);
    user.Work();
    VText typed;
    fruit.GetField()->GetText(typed);
    EXPECT_EQ(typed.ToUTF8(), "x");
}

struct FilterCase {
    int16_t kind;
    const char16_t *first, *later; // what it takes there
};

TEST(InputFilters, TakeNumbersOnly) {
    // -1 and -3 allow a minus at the very start, -2 and -4 do not. A comma passes from the second
    // place on, a point in the last two kinds alone.
    const FilterCase cases[] = {{-1, u"-7", u"7,"}, {-2, u"7", u"7,"}, {-3, u"-7", u"7,."}, {-4, u"7", u"7,."}};
    for (const FilterCase& wanted : cases) {
        std::u16string first, later;
        for (UniChar character : std::u16string_view(u"-7,.a ")) {
            // A new filter for each character keeps the earlier ones from having a say.
            const auto filter = VInputFilter::Make(wanted.kind);
            if (filter->AcceptChar(character, 0)) first += character;
            if (filter->AcceptChar(character, 3)) later += character;
        }
        EXPECT_EQ(first, wanted.first) << wanted.kind;
        EXPECT_EQ(later, wanted.later) << wanted.kind;
    }
    EXPECT_EQ(VInputFilter::Make(0), nullptr);
}

TEST_F(Controls, MasksLeaveTheirTextsAlone) {
    desk.Add(15).SetValue(VText(u"5/12"), kRedrawNow);
    desk.Add(16);
    auto& date = Place<VEditBox>({0, 0, 100, 22}, 15);
    auto& next = Place<VEditBox>({0, 30, 100, 22}, 16);
    // The mask has five places, two digits on either side of a fixed "/". An empty place is drawn
    // as "_", so "5/12" becomes "5_/12".
    const auto filter = std::make_shared<VCompositeInputFilter>();
    filter->AddPlaces(2, {{u'0', u'9'}});
    filter->AddText(u"/");
    filter->AddPlaces(2, {{u'0', u'9'}});
    date.SetInputFilter(filter);
    const auto shown = [&] {
        user.Work();
        VText text;
        date.GetField()->GetText(text);
        return text.ToUTF8();
    };
    EXPECT_EQ(shown(), "5_/12");

    date.RequestFocus(); // which selects all
    // Typing overwrites place by place even if everything is selected. The "x" is refused, "/"
    // leads to the second pair, and "0" replaces the 1 of 12, whose 2 stays.
    user.Type(u"3x1/0");
    EXPECT_EQ(shown(), "31/02");
    user.Key(DesktopUser::kLeft);
    user.Key(DesktopUser::kLeft);
    user.Key(DesktopUser::kBackspace);
    EXPECT_EQ(shown(), "3_/02");
    date.GetField()->SelectAll();
    // Inserted digits flow around the fixed "/", so 2411 fills both pairs.
    date.GetField()->InsertText(VText(u"2411")); // as pasting does
    EXPECT_EQ(shown(), "24/11");
    date.GetField()->SetSelection(4, 5);
    user.Type(u"2"); // the last place: the next control's turn
    EXPECT_EQ(shown(), "24/12");
    EXPECT_TRUE(next.HasFocus());
    EXPECT_EQ(Sent(), Numbers{15});
    EXPECT_EQ(TextOf(15), "24/12");

    date.RequestFocus();
    date.ReceiveMessage(nullptr, VCommandMgr::kClear, 0);
    EXPECT_EQ(shown(), "__/__");
    // A mask without any digit is handed over as an empty text, not as "__/__".
    EXPECT_TRUE(date.Commit());
    EXPECT_EQ(TextOf(15), "");
}

// ---- Tips ----

TEST_F(Controls, ShowATipOnceTheMouseRests) {
    desk.Add(15, "Bold");
    desk.Add(16, "Italic");
    Place<VPushButton>({0, 0, 50, 20}, 15).Activate(false); // for a dialog, long ago
    Place<VPushButton>({50, 0, 50, 20}, 16);
    // Tips appear and vanish during idling, so the time has to pass first and one idle round
    // follow.
    const auto rest = [&](int64_t ticks) {
        user.Work(ticks);
        desk.IdleTree(false);
        return gTip->IsVisible();
    };
    user.Move({110, 110});
    EXPECT_FALSE(rest(20));
    // Moving within the button starts the waiting anew: 20 ticks are too few, 40 after the last
    // movement are enough.
    user.Move({112, 110});
    EXPECT_FALSE(rest(20));
    EXPECT_TRUE(rest(20));
    user.Move({160, 110}); // the neighbour's comes at once
    EXPECT_TRUE(rest(0));
    // A tip goes away by itself after a while and does not come back while the mouse stays. A
    // click keeps it away as well.
    EXPECT_FALSE(rest(301));
    EXPECT_FALSE(rest(100));
    user.Move({110, 110});
    user.Click({110, 110});
    EXPECT_FALSE(rest(100));
}

// ---- Lists ----

TEST_F(Controls, CheckListsCheckAndSelect) {
    constexpr int32_t selected = 100, opened = 101;
    auto& scroller = view.Make<VViewScroller>();
    auto& list = scroller.Make<VCheckList>(selected, opened);
    scroller.SetUserFrame(&list);
    scroller.SetBoundsRect({0, 0, 200, 100});
    VArrayBoolean checks(20);
    VArrayString names(20);
    list.SetCheckAndTextArrays(checks, names);
    list.SelectRow(1);
    // Rows are 20 high and the list begins at 100, so 130 lies in row 2. The click selects the row
    // and checks it in the array itself.
    user.Click({110, 130});
    EXPECT_EQ(Sent(), Numbers{selected});
    EXPECT_EQ(checks.GetCurrent(), 2);
    EXPECT_TRUE(checks.GetBoolean(2));
    user.Key(DesktopUser::kDown);
    user.Type(u" ");
    EXPECT_EQ(Sent(), (Numbers{selected, selected}));
    EXPECT_TRUE(checks.GetBoolean(3));
    user.Key(DesktopUser::kReturn);
    EXPECT_EQ(Sent(), Numbers{opened});
    list.SelectRow(20);
    // Twenty rows of 20 make 400, of which 100 are visible, so showing the last row takes an
    // offset of 300.
    EXPECT_EQ(list.GetScrollOffset().y, 20 * 20 - 100);
}
