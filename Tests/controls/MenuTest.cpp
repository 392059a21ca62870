/*
 * Checks text menus, value menus and menu bars by playing events into a scripted desktop and
 * comparing the commands that reach the window. Events are posted first, with rising times; then
 * the menu is opened, and it works through the queue until something is chosen or it is let go.
 * MenuWindow carries the commands and notes each message as a pair of number and argument. Menus
 * supplies the desktop and the helpers that post events, and NestedMenu tells where its items are
 * on the screen.
 */
#include "Platform/desktop/Clock.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "controls/VMenuBar.h"
#include "controls/VTextMenu.h"
#include "controls/VValueMenus.h"
#include "core/VArrays.h"
#include "system/VMemResFile.h"
#include "views/VWindow.h"

#include <functional>
#include <gtest/gtest.h>

using namespace oldpack;
using platform::Event;

namespace {

namespace at { // places on the keyboard
enum : uint8_t { kReturn = 36, kEscape = 53, kLeft = 123, kRight, kDown, kUp };
}

// A window with commands 1 to 9, "One" to "Nine"; 7 leads 8 and 9. It notes what it is asked to carry out.
class MenuWindow : public VWindow {
public:
    MenuWindow() : VWindow(nullptr, {.bounds = {0, 0, 600, 400}}) {
        const char* names[] = {"One", "Two", "Three", "Four", "Five", "Six", "Seven", "Eight", "Nine"};
        for (int32_t i = 0; i < 9; i++)
            commands.push_back(std::make_unique<VCommand>(i + 1, VStr<31>(names[i]), i == 6));
        for (const int32_t member : {8, 9}) commands[6]->AddMember(*commands[size_t(member - 1)]);
        SetVisible(true);
    }
    // Gives null for numbers outside 1 to 9, which is how a test gets an item with the unknown
    // command 99.
    VCommand* GetCommand(int32_t inNumber) const override {
        return inNumber > 0 && inNumber <= 9 ? commands[size_t(inNumber - 1)].get() : nullptr;
    }
    intptr_t ReceiveMessage(VFrame*, int32_t inCode, intptr_t inArgument) override {
        sent.emplace_back(inCode, inArgument);
        return 1;
    }
    std::vector<std::unique_ptr<VCommand>> commands;
    std::vector<std::pair<int32_t, intptr_t>> sent;
};

// Runs each test on a scripted desktop of its own. SetCurrent takes over the ownership, so user is
// only a reference to it. At the end the window goes first, while its desktop is still the current
// one; then the spare desktop in before takes over.
struct Menus : testing::Test {
    Menus() : user(*new platform::ScriptedDesktop), before(std::make_unique<platform::ScriptedDesktop>()) {
        platform::Desktop::SetCurrent(std::unique_ptr<platform::Desktop>(&user));
        window = std::make_unique<MenuWindow>();
    }
    ~Menus() override {
        window.reset();
        platform::Desktop::SetCurrent(std::move(before));
    }

    void Mouse(Event::Kind inKind, VPoint inWhere, int64_t inAfter = 1) {
        user.Post({.kind = inKind, .where = {inWhere.x, inWhere.y}, .when = Next(inAfter)});
    }
    void Click(VPoint inWhere) {
        Mouse(Event::kMouseDown, inWhere);
        Mouse(Event::kMouseUp, inWhere);
    }
    void Press(std::initializer_list<uint8_t> inKeys) {
        for (const uint8_t key : inKeys) user.Post({.kind = Event::kKeyDown, .key = key, .when = Next(1)});
    }
    void Type(std::u16string_view inText) {
        for (const char16_t letter : inText) user.Post({.kind = Event::kKeyDown, .text = {letter}, .when = Next(1)});
    }
    // Keeps event times rising and never behind the clock. With time 10, a clock at 50 and inAfter
    // 5 it gives 55, and the next call with 5 gives 60 while the clock is still below that.
    int64_t Next(int64_t inAfter) { return time = std::max(time, platform::Ticks()) + inAfter; }

    platform::ScriptedDesktop& user;
    std::unique_ptr<platform::Desktop> before;
    std::unique_ptr<MenuWindow> window;
    int64_t time = 0;
};

using Sent = std::vector<std::pair<int32_t, intptr_t>>;

// One, Two (disabled), a line, Three, and a sub-menu of Four, Five and Six, at (100, 100).
struct NestedMenu : VTextMenu {
    // Items count from 1 and the line is one of them, so Three is item 4 and the sub-menu item 5.
    // Both sizes are computed here, so that At and InSubMenu can be asked before the menu has been
    // opened. The raw pointer sub relies on this menu keeping the shared one.
    explicit NestedMenu(MenuWindow& inOwner) : VTextMenu(inOwner) {
        inOwner.commands[1]->SetState(0, kNoRedraw);
        AddItem(1);
        AddItem(2);
        AddLine();
        AddItem(3);
        auto more = std::make_shared<VTextMenu>(inOwner, 4);
        more->SetTitle(VStr<31>("Four"));
        for (const int32_t command : {4, 5, 6}) more->AddItem(command);
        sub = more.get();
        AddSubMenu(more, 4);
        VComputingPainter painter;
        width = ComputeSize(painter).x;
        sub->ComputeSize(painter);
    }
    VPoint At(int32_t inItem) const { return {140, 100 + 5 + GetItemRect(inItem).top + 8}; }
    // The sub-menu's first row begins a little below the item that it belongs to.
    VPoint InSubMenu(int32_t inItem) const {
        return {100 + width + 60, 100 + 5 + GetItemRect(5).top + 5 + sub->GetItemRect(inItem).top + 8};
    }
    VMenu* sub;
    int32_t width;
};

} // namespace

TEST_F(Menus, AreUsedByMouseInEveryWay) {
    NestedMenu menu(*window);
    const VPoint open(100, 100), outside(20, 300);
    const struct {
        const char* name;
        std::function<void()> act;
        Sent sent;
    } cases[] = {
        {"press, drag and release",
         [&] {
             Mouse(Event::kMouseMoved, menu.At(1), 5);
             Mouse(Event::kMouseMoved, menu.At(4), 5);
             Mouse(Event::kMouseUp, menu.At(4), 5);
         },
         {{3, 0}}},
        {"click and click",
         [&] {
             Mouse(Event::kMouseUp, open);
             Click(menu.At(1));
         },
         {{1, 0}}},
        {"a disabled item is passed over",
         [&] {
             Mouse(Event::kMouseUp, open);
             Click(menu.At(2));
             Click(menu.At(4));
         },
         {{3, 0}}},
        {"a click outside lets go", [&] { Mouse(Event::kMouseUp, open), Click(outside); }, {}},
        {"so does a drag", [&] { Mouse(Event::kMouseMoved, outside), Mouse(Event::kMouseUp, outside, 60); }, {}},
        {"into a sub-menu",
         [&] {
             Mouse(Event::kMouseMoved, menu.At(5));
             Mouse(Event::kMouseMoved, menu.InSubMenu(2), 30);
             Mouse(Event::kMouseUp, menu.InSubMenu(2));
         },
         {{5, 0}}},
    };
    // The loop takes events off the queue up to and including the button going down, so
    // PopUpSelect starts as it would in a click, with only what the case posted still to come.
    // Where the button comes up one tick later on the same spot, the menu stays open for a second
    // click. The 60 ticks in front keep the cases apart.
    for (const auto& test : cases) {
        user.Post({.kind = Event::kMouseDown, .where = {100, 100}, .when = Next(60)});
        test.act();
        Event down;
        while (user.NextEvent(down, 100) && down.kind != Event::kMouseDown) {
        }
        menu.PopUpSelect(open);
        EXPECT_EQ(std::exchange(window->sent, {}), test.sent) << test.name;
        // Clears away what a menu that closed early has left, or it would act on the next case.
        user.FlushEvents();
        while (user.NextEvent(down, 100)) {
        }
    }
}

// The way to the sub-menu's last item leads over what lies below the item that it belongs to.
TEST_F(Menus, KeepASubMenuOpenWhileTheMouseIsOnItsWay) {
    VTextMenu menu(*window);
    auto more = std::make_shared<VTextMenu>(*window, 4);
    for (const int32_t command : {1, 2, 3, 5, 6}) more->AddItem(command);
    menu.AddSubMenu(more, 4);
    for (const int32_t command : {1, 2, 3, 5}) menu.AddItem(command);
    VComputingPainter painter;
    const VPoint size = menu.ComputeSize(painter);
    more->ComputeSize(painter);
    const int32_t row = menu.GetItemRect(1).height, right = 100 + size.x + 10;
    // The way leads from the middle of the first row to the middle of the sub-menu's fifth, which
    // is command 6. The sub-menu's rows begin 5 lower, hence 105 + 5.
    const VPoint from(110, 105 + row / 2), to(right + 20, 105 + 5 + row * 4 + row / 2);
    for (const bool hesitates : {false, true}) {
        Mouse(Event::kMouseMoved, from, 60);
        // Multiplying before dividing makes step 10 land exactly on the target. The 30 ticks
        // before step 1 let the sub-menu open; the other steps take 2, which is quick enough to
        // keep it. Another 30 before step 6 leave the mouse resting on an item below, so the
        // sub-menu is lost and the click chooses nothing.
        for (int32_t step = 1; step <= 10; step++)
            Mouse(Event::kMouseMoved, {from.x + (to.x - from.x) * step / 10, from.y + (to.y - from.y) * step / 10},
                  step == 1 || (hesitates && step == 6) ? 30 : 2);
        Mouse(Event::kMouseDown, to);
        Mouse(Event::kMouseUp, to);
        menu.PopUpSelect(VPoint(100, 100));
        EXPECT_EQ(std::exchange(window->sent, {}), hesitates ? Sent{} : Sent({{6, 0}}));
    }
}

TEST_F(Menus, AreUsedByKeys) {
    // Keys come first, then typed letters, then more keys. Two times down goes from One to Three,
    // past the disabled item and the line. Up goes round to the sub-menu at the end, right enters
    // it at Four and down reaches Five; with left in between, down goes round to One instead.
    // Typing "fo" finds the sub-menu Four, which return only opens, so it takes two escapes to
    // leave.
    const struct {
        std::initializer_list<uint8_t> before;
        const char16_t* typed;
        std::initializer_list<uint8_t> after;
        Sent sent;
    } cases[] = {
        {{at::kDown, at::kDown, at::kReturn}, u"", {}, {{3, 0}}}, // past what can't be chosen
        {{at::kUp, at::kRight, at::kDown, at::kReturn}, u"", {}, {{5, 0}}},
        {{at::kUp, at::kRight, at::kLeft, at::kDown, at::kReturn}, u"", {}, {{1, 0}}},
        {{}, u"th", {at::kReturn}, {{3, 0}}},
        {{}, u"fo", {at::kReturn, at::kEscape, at::kEscape}, {}},
        {{at::kUp, at::kRight}, u"f", {at::kReturn}, {{5, 0}}}, // the next one with that letter
        {{}, u"x", {at::kReturn, at::kEscape}, {}},
    };
    NestedMenu menu(*window);
    for (const auto& test : cases) {
        Press(test.before);
        Type(test.typed);
        Press(test.after);
        menu.PopUpSelect(VPoint(100, 100));
        // The message is the index of the case, which works because test is a reference into the
        // array and not a copy.
        EXPECT_EQ(std::exchange(window->sent, {}), test.sent) << &test - cases;
    }
}

TEST_F(Menus, AreEnteredByKeysWhereTheMouseHasOpenedThem) {
    NestedMenu menu(*window);
    Mouse(Event::kMouseMoved, menu.At(5));
    // The mouse has rested on item 5 for 30 ticks by now, so its sub-menu is open. Right enters it
    // at Four, and down leads to Five.
    user.Post({.kind = Event::kKeyDown, .key = at::kRight, .when = Next(30)});
    Press({at::kDown, at::kReturn});
    menu.PopUpSelect(VPoint(100, 100));
    EXPECT_EQ(window->sent, Sent({{5, 0}}));
}

TEST_F(Menus, ChangeTheValuesOfTheirCommands) {
    VTextMenu menu(*window, 1);
    menu.AddItem(2).SetCheckable(true);
    menu.AddItem(8).SetArgument(3);
    menu.AddItem(9);
    menu.AddItem(99);
    // A checkable item turns its command's value over each time: 1, 0, 1.
    for (const int32_t value : {1, 0, 1}) {
        menu.SelectItem(1);
        EXPECT_EQ(window->GetCommand(2)->GetValueLong(), value);
    }
    // Commands 8 and 9 are members of 7, so 7 is what gets sent, with the item's argument, and its
    // value becomes the number of the member chosen last. The members' own values stay 0.
    menu.SelectItem(3);
    menu.SelectItem(2);
    menu.SelectItem(4); // nobody knows its command
    EXPECT_EQ(window->GetCommand(7)->GetValueLong(), 8);
    EXPECT_EQ(window->GetCommand(9)->GetValueLong(), 0);
    EXPECT_EQ(window->sent, Sent({{2, 0}, {2, 0}, {2, 0}, {7, 0}, {7, 3}}));

    EXPECT_TRUE(menu.IsItemEnabled(1));
    EXPECT_FALSE(menu.IsItemEnabled(4));
    // Command 1 belongs to the menu itself, and disabling it disables the items too, though
    // command 2 is still enabled.
    window->GetCommand(1)->SetState(0, kNoRedraw);
    EXPECT_FALSE(menu.IsItemEnabled(1));
}

TEST_F(Menus, OfValuesSetThemOnce) {
    VColorMenu colors(*window, 1);
    auto choices = std::make_shared<VArrayString>();
    choices->AppendString(VText(u"Automatic"));
    window->GetCommand(1)->SetChoiceList(choices);
    // One of the 257 is the choice added above, which comes last. An ASSERT, since the next line
    // selects that item.
    ASSERT_EQ(colors.CountItems(), 257);
    colors.SelectItem(257);
    EXPECT_EQ(uint32_t(window->GetCommand(1)->GetValueLong()), 0xFF000001);
    EXPECT_EQ(colors.GetCurrentItem(), 257);
    // Item 257 is current already, so selecting it again sends nothing: three selections make two
    // messages. The choice is stored as 0xFF000001, apart from a colour such as the 0xFFFFFF of
    // item 1.
    colors.SelectItem(257);
    colors.SelectItem(1);
    EXPECT_EQ(window->GetCommand(1)->GetValueLong(), 0xFFFFFF);
    EXPECT_EQ(window->sent.size(), 2u);

    VFontMenu fonts(*window, 2);
    ASSERT_GT(fonts.CountItems(), 1);
    fonts.SelectItem(2);
    EXPECT_EQ(fonts.GetCurrentItem(), 2);
}

TEST_F(Menus, ScrollWhenTheyAreLong) {
    user.SetScreens({{0, 0, 600, 200}});
    VTextMenu menu(*window);
    // Only the last of the 40 items has command 6, so getting it shows that the menu has scrolled
    // to its end. The mouse rests near the lower edge of the 200 high screen for 600 ticks to get
    // there.
    for (int32_t i = 0; i < 40; i++) menu.AddItem(i == 39 ? 6 : 1);
    Mouse(Event::kMouseMoved, {120, 195});
    Mouse(Event::kMouseMoved, {120, 170}, 600);
    Click({120, 170});
    menu.PopUpSelect(VPoint(100, 2));
    EXPECT_EQ(window->sent, Sent({{6, 0}}));
}

TEST_F(Menus, OfABarAreOpenOneAtATime) {
    auto& bar = window->Make<VMenuBar>();
    bar.SetBoundsRect({0, 0, 600, 24});
    for (const auto& [title, command] : {std::pair(u"First", 1), {u"Second", 2}, {u"Third", 3}}) {
        auto menu = std::make_shared<VTextMenu>(bar);
        menu->SetTitle(VText(title));
        menu->AddItem(command);
        bar.AddMenu(menu);
    }
    const int32_t natural = bar.GetNaturalSize(false).x;
    // The click on a title is dispatched like any event; the menu it opens then takes the rest
    // from the same queue. Returning what was sent also empties it for the next round.
    const auto dispatch = [&] {
        for (Event event; user.NextEvent(event, 100);) user.Dispatch(event);
        return std::exchange(window->sent, {});
    };
    Click({10, 10});
    Mouse(Event::kMouseMoved, {natural - 10, 10}, 20);
    Press({at::kDown, at::kReturn});
    EXPECT_EQ(dispatch(), Sent({{3, 0}}));

    Click({10, 10});
    // Right opens the second menu with its first item chosen already, so return is enough.
    Press({at::kRight, at::kReturn});
    EXPECT_EQ(dispatch(), Sent({{2, 0}}));

    bar.SetSize(natural - 1, 24, kNoRedraw); // the last one has no room any more
    Click({10, 10});
    // Left from the first menu goes round to the end of the bar, where the menu without room is
    // still to be had. Right then enters it, and return takes Three.
    Press({at::kLeft, at::kRight, at::kReturn});
    EXPECT_EQ(dispatch(), Sent({{3, 0}}));
}

TEST_F(Menus, HaveLettersOfTheirOwn) {
    auto& bar = window->Make<VMenuBar>();
    bar.SetBoundsRect({0, 0, 600, 24});
    for (const char16_t* title : {u"File", u"Format", u"Font"}) {
        auto menu = std::make_shared<VTextMenu>(bar);
        menu->SetTitle(VText(title));
        // Compares the text, not the pointers. Font gets commands 1 to 3 and the others 4 to 6, so
        // the command sent tells whether Font was opened.
        const int32_t first = title == std::u16string_view(u"Font") ? 1 : 4;
        for (int32_t command = first; command < first + 3; command++) menu->AddItem(command);
        bar.AddMenu(menu);
    }
    // The letter is posted first because OpenMenuOf returns only when the menu is done. Two has
    // the t, so Three is reached by h; likewise Four has the f and Five is reached by i.
    Type(u"h"); // One, Two, Three
    EXPECT_TRUE(bar.OpenMenuOf(VStr<1>(u"o")));
    EXPECT_EQ(std::exchange(window->sent, {}), Sent({{3, 0}}));
    Type(u"i"); // Four, Five, Six
    // All three titles start with F. Font answers to o, Format to r, and capitals work as well.
    EXPECT_TRUE(bar.OpenMenuOf(VStr<1>(u"R")));
    EXPECT_EQ(std::exchange(window->sent, {}), Sent({{5, 0}}));
    EXPECT_FALSE(bar.OpenMenuOf(VStr<1>(u"x")));
}

TEST_F(Menus, ComeFromResources) {
    std::string data;
    // Writes the highest byte first: 0x8000 in 2 bytes becomes 80 00.
    const auto number = [&](int64_t value, int32_t bytes) {
        while (bytes--) data += char(value >> 8 * bytes);
    };
    // Writes a length byte, the text, and zeros up to size. The text must be shorter than size,
    // since the length byte is part of it.
    const auto text = [&](std::string content, size_t size) {
        data += char(content.size());
        data += content;
        data.resize(data.size() + size - content.size() - 1);
    };
    const auto item = [&](const char* label, int32_t command, const char* kind, int32_t flags) {
        text(label, 32);
        number(0, 4);
        number(command, 4);
        data += kind;
        number(flags, 2);
        number(5, 2);
    };
    text("Title", 16);
    number(1, 2);
    data.append(18, 0);
    // The data holds six items, so reading has to stop where the data ends and not by this number.
    number(7, 2); // one more than there are
    item("Text", 2, "TEXT", 0x8000);
    item("", 3, "NAME", 0x7FFF);
    item("", 0, "ABCD", 0);
    item("", 0, "LINE", 0);
    item("200", 4, "HIER", 0); // itself
    item("", 4, "HCOL", 0);
    const VBlockID image = gMemory->NewHandle();
    VMemResFile file(image, true);
    file.AddResource("XMNU"_code, 200, nullptr, data.data(), uint32_t(data.size()));
    VTextMenu menu(*window, file, 200);
    // Four of the six remain: the text, the name, the line and the last sub-menu. The unknown type
    // ABCD is left out, and so is the HIER item, whose label 200 is this menu's own ID and would
    // lead round in a circle.
    ASSERT_EQ(menu.CountItems(), 4);
    EXPECT_EQ(menu.GetTitle().ToUTF8(), "Title");
    EXPECT_EQ(menu.GetCommandNumber(), 1);
    VStr<31> name;
    // The label in the data is empty, so the name comes from command 3.
    menu.GetItemText(2, name);
    EXPECT_EQ(name.ToUTF8(), "Three");
    // Only the top bit of the flags counts here: 0x8000 makes an item checkable and 0x7FFF
    // doesn't.
    EXPECT_TRUE(menu.GetItem(1).IsCheckable());
    EXPECT_FALSE(menu.GetItem(2).IsCheckable());
    EXPECT_TRUE(menu.GetItem(3).IsSeparator());
    EXPECT_TRUE(menu.GetSubMenu(4));
    EXPECT_EQ(menu.GetItem(1).GetArgument(), 5);
    gMemory->DisposeHandle(image);
}
