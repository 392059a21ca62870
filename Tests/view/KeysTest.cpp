// Where the next letter goes: from any place that may have the keys, by any way that people take. Their input waits in
// the queue as it does when they are quick, without a moment of rest in between.
#include "DocumentWindow.h"
#include "Host/Scripts.h"

#include <gtest/gtest.h>

using platform::Desktop;
using platform::Event;

namespace {

// Two letters, one above the other, each with its bars.
class TwoLetters : public DocumentWindow {
public:
    // The upper letter lies from 0 to 350 and the lower one from 350 to 700. A place in b is
    // therefore the same place in a with 350 added to its y, which the steps in the tables below
    // rely on.
    TwoLetters() : DocumentWindow("{width=800, height=700, areas={a={0, 0, 800, 350}, b={0, 350, 800, 700}}}") {
        DefineUser();
    }
    // Takes back the function that Begin sets. This runs before the base class is destroyed, so
    // the host and its language are still there.
    ~TwoLetters() { host.GetLanguage().Run("host.answer(nil)"); }

    // Brings the form back to a known state, since one form serves for many cases and their steps
    // may resize it, hide its bars or move the keys. The click puts the keys into letter a, and
    // work() lets that happen before the steps of the case are queued.
    void Begin() {
        host.GetLanguage().Run(R"(
            host.answer(function() return false end)
            resize(800, 700)
            for _, letter in ipairs{form.a, form.b} do
                for bar = 9, 12 do CmdSetDocumentProperty(letter, bar, 1) end
                SetSelection(letter, 0, 1000)
                InsertText(letter, "Dear Ada")
            end
            click(200, 200)
            work()
        )");
    }

    // The next letter stands in one of them, or in none.
    std::string FindLetterAfter(const std::string& inSteps) {
        // The "~" is posted right behind the steps, before work() has handled what they posted, so
        // it must find its way by what the earlier events do. The texts from Begin have no such
        // character. The result is "a", "b", "ab" if it went into both, or empty if it was lost.
        host.GetLanguage().Run(inSteps + " type('~') work()");
        std::string found;
        for (const char* name : {"a", "b"})
            if (GetText(name).find('~') != std::string::npos) found += name;
        return found;
    }

private:
    // All but the last one only say what happens; work() then lets it happen.
    void DefineUser() {
        // Wraps a function so that Lua can call it by name. The comma operator drops what the
        // function returns and hands back 0, which tells Lua that there are no results.
        const auto define = [this](const char* name, auto function) {
            host.GetLanguage().Define(name, [=](lua_State* lua, int) { return function(lua), 0; });
        };
        // Turns the first two arguments from places in the form into places on the screen. The
        // bounds are read at the time of the call, so they fit after a resize too.
        const auto point = [this](lua_State* lua) {
            const platform::Rect& form = GetWindow().GetBounds();
            return platform::Point{form.left + int32_t(lua_tointeger(lua, 1)),
                                   form.top + int32_t(lua_tointeger(lua, 2))};
        };
        define("click", [=](lua_State* lua) { host::ClickAt(point(lua), 0); });
        define("drag", [=, this](lua_State* lua) {
            const platform::Rect& form = GetWindow().GetBounds();
            const platform::Point to{form.left + int32_t(lua_tointeger(lua, 3)),
                                     form.top + int32_t(lua_tointeger(lua, 4))};
            // The pointer goes from the start to the end in one move and is released there, with
            // no places in between.
            host::Script().Post({.kind = Event::kMouseDown, .where = point(lua)});
            for (const Event::Kind kind : {Event::kMouseMoved, Event::kMouseUp})
                host::Script().Post({.kind = kind, .where = to});
        });
        define("wheel",
               [=](lua_State* lua) { host::Script().Post({.kind = Event::kWheel, .where = point(lua), .steps = -1}); });
        define("key", [](lua_State* lua) { host::PressKey(lua_tostring(lua, 1), host::ReadModifiers(lua, 2)); });
        define("type", [](lua_State* lua) { host::TypeText(host::ReadText(lua, 1)); });
        define("resize",
               [this](lua_State* lua) { Resize(int32_t(lua_tointeger(lua, 1)), int32_t(lua_tointeger(lua, 2))); });
        // Handles events until none is waiting. The wait of 0 makes the loop end there instead of
        // pausing for more, and events that are posted during a dispatch are still taken.
        define("work", [](lua_State*) {
            for (Event event; Desktop::Current().NextEvent(event, 0);) Desktop::Current().Dispatch(event);
        });
    }
};

// Where the keys are before something is done: a name for the message, and the steps that lead
// there from the state that Begin leaves. Several of them leave a value typed but not confirmed,
// or a box active, which the way that follows has to settle.
constexpr std::pair<const char*, const char*> kPlaces[] = {
    {"the text", ""},
    {"a selection", "key('a', 'command')"},
    {"the size box", "click(328, 72)"},
    {"a size that was typed", "click(328, 72) type('14')"},
    {"the font box", "click(220, 72) type('Deja')"},
    {"the zoom box", "click(685, 40)"},
    {"a list that was given up", "click(350, 72) key('escape')"},
    {"a menu that was given up", "click(77, 12) key('escape')"},
    {"the other letter, and back", "click(200, 550) click(328, 72)"},
    {"a dialog that was cancelled", "click(328, 72) key('f', 'command') key('escape')"},
};

// What is done next, and the letter that has to receive the "~" afterwards. Steps that use Cmd
// calls or open a form begin with work(), because such calls act at once and would overtake the
// input that is still queued. Turning the wheel over the other letter is expected to give it the
// keys, just as a click does.
constexpr struct {
    const char *name, *steps, *letter;
} kWays[] = {
    {"a button", "click(382, 72)", "a"},
    {"an item of a menu", "click(234, 12) key('end') key('return') key('escape')", "a"},
    {"a list", "click(350, 72) key('down') key('return')", "a"},
    {"the ruler", "click(300, 98)", "a"},
    {"the end of the ruler", "click(780, 98)", "a"},
    {"the kind of tab stops", "click(12, 98) key('down') key('return')", "a"},
    {"the scroll bar", "click(792, 200)", "a"},
    {"a shortcut", "key('b', 'command')", "a"},
    {"the page", "click(200, 200)", "a"},
    {"the other letter's page", "click(200, 550)", "b"},
    {"the other letter's button", "click(382, 422)", "b"},
    {"the other letter's list", "click(350, 422) key('down') key('return')", "b"},
    {"the wheel over the other letter", "wheel(200, 550)", "b"},
    {"the menu of the other letter's page", "work() form:click(200, 550, 'control')", "b"},
    {"a dialog", "key('f', 'command') key('escape')", "a"},
    {"bars that are hidden", "work() for bar = 10, 12 do CmdSetDocumentProperty(form.a, bar, 0) end", "a"},
    {"no room for the bar", "work() resize(220, 700) key('b', 'command')", "a"},
    {"no room at all, for a moment", "work() resize(220, 100) key('b', 'command') work() resize(800, 700)", "a"},
    {"the form that wants to stay", "key('w', 'command') key('escape')", "a"},
    {"another form and back", "work() other = host.form{areas={c={0, 0, 600, 400}}} other:close()", "a"},
};

} // namespace

// Each of the 10 places is combined with each of the 20 ways, which makes 200 cases in the same
// form.
TEST(Keys, NoLetterIsLost) {
    TwoLetters letters;
    for (const auto& [place, enter] : kPlaces)
        for (const auto& [way, go, letter] : kWays) {
            letters.Begin();
            EXPECT_EQ(letters.FindLetterAfter(std::string(enter) + " " + go), letter)
                << "from " << place << " by " << way;
        }
}

// What people do quickly, and what is in the two letters afterwards.
TEST(Keys, QuickHandsGetWhatTheyMeant) {
    // The texts are those of letters a and b with a bar between them. In the steps "\\n" is an
    // escape that Lua resolves, while the "\n" in the texts is already a line break. Where a zoom
    // or size is typed and then left by a click, the "!" must land behind "Bob" as it stood when
    // it was clicked, although the line moves. The zoom case and the size case after it end by
    // typing 100 and 12, since Begin sets neither.
    const struct {
        const char *name, *steps, *texts;
    } cases[] = {
        {"selects and cuts by the menu", "key('a', 'command') click(77, 12) click(120, 100)", "|Dear Ada"},
        {"selects by the mouse and clears by the menu", "drag(26, 121, 200, 121) click(77, 12) click(120, 175)",
         "|Dear Ada"},
        {"searches for a word",
         "key('a', 'command') key('f', 'command') type('word') key('escape') key('end') type('!')",
         "Dear Ada!|Dear Ada"},
        {"types a zoom and clicks behind another line, which moves away",
         "key('end') type('\\n\\nBob') click(685, 40) type('200') click(200, 158) type('!') "
         "click(685, 40) type('100') key('return')",
         "Dear Ada\n\nBob!|Dear Ada"},
        {"does so with a size",
         "key('end') type('\\n\\nBob') key('home', 'command') key('end', 'shift') click(328, 72) type('30') "
         "click(200, 158) type('!') key('a', 'command') click(328, 72) type('12') key('return')",
         "Dear Ada\n\nBob!|Dear Ada"},
        {"types a size while the list is open, and clicks elsewhere",
         "key('end') type('\\n\\nBob') key('home', 'command') key('end', 'shift') click(350, 72) type('30') "
         "click(200, 158) type('!')",
         "Dear Ada\n\nBob!|Dear Ada"},
        {"opens the list of sizes, and thinks better of it", "key('end') click(350, 72) key('escape') type('!')",
         "Dear Ada!|Dear Ada"},
        {"selects the size where its list is open, and types another",
         "key('end') click(350, 72) key('a', 'command') type('30') key('return') type('!')", "Dear Ada!|Dear Ada"},
    };
    TwoLetters letters;
    for (const auto& [name, steps, texts] : cases) {
        letters.Begin();
        // The whole case is queued first and handled in one go, so no step can wait for the one
        // before to settle.
        letters.host.GetLanguage().Run(std::string(steps) + " work()");
        EXPECT_EQ(letters.GetText("a") + "|" + letters.GetText("b"), texts) << name;
    }
}

TEST(Keys, ComeBackToALetterThatIsAlone) {
    DocumentWindow window;
    // With no other letter to go to, tab with shift or command must not leave the keys somewhere
    // that swallows the words typed next.
    window.Run("form:type('one') form:key('tab', 'shift') form:key('b', 'command') form:type(' two')");
    window.Run("form:key('tab', 'command') form:key('b', 'command') form:type(' three')");
    EXPECT_EQ(window.GetText(), "one two three");
}

// A method that lets time pass holds up the keys behind it, and none of them overtakes another.
TEST(Keys, KeepTheirOrderInAWindowOfTheirOwn) {
    DocumentWindow window;
    window.Run("form:close() notes = host.table('Ordered Notes', {'Text_ blob'}) notes:add{}");
    // The pause in wait() lets events be handled while a key is still being dealt with, and the
    // next letters are queued by then. If one of them were let through during the pause, it would
    // stand before the letter that is being held up.
    window.host.GetLanguage().Run(R"(
        form = host.form{width=600, height=400, areas={letter={0, 0, 600, 400}}, fields={letter='Ordered Notes.Text'}}
        function wait() host.idle(5) end
        SetEventMethod(form.letter, 0, "wait")
        CmdExecuteMenuCommand(form.letter, 20)
        host.idle(10)
        form:type("abcdef")
        CmdExecuteMenuCommand(form.letter, 20)
        host.idle(10)
    )");
    EXPECT_EQ(window.GetText(), "abcdef");
}

TEST(Keys, OfTheHostWorkInAWindowOfItsOwn) {
    DocumentWindow window;
    window.Run("form:close() notes = host.table('Undone Notes', {'Text_ blob'}) notes:add{}");
    window.host.GetLanguage().Run(R"(
        form = host.form{width=600, height=400, areas={letter={0, 0, 600, 400}}, fields={letter='Undone Notes.Text'}}
        CmdExecuteMenuCommand(form.letter, 20)
        form:type("abc")
        form:key("z", "command")
    )");
    // The three letters are undone in one step, and the shortcut with shift brings them back.
    EXPECT_EQ(window.GetText(), "");
    window.host.GetLanguage().Run("form:key('z', 'command shift')");
    EXPECT_EQ(window.GetText(), "abc");
    window.host.GetLanguage().Run("form:key('w', 'command')"); // this window alone
    // The test has to stop here if the area is gone, as the next line uses it. Closing the
    // separate window must leave the area in its form, no longer expanded.
    ASSERT_TRUE(window.FindArea());
    EXPECT_FALSE(window.FindArea()->IsExpanded());
    // The window is opened again first, so that the shortcut is given there. Unlike the one
    // before, it has to close the form as well.
    window.host.GetLanguage().Run("CmdExecuteMenuCommand(form.letter, 20) form:key('q', 'command')");
    EXPECT_TRUE(platform::Desktop::Current().GetWindows().empty());
}

// One that is too small shows a caption, and takes no keys.
TEST(Keys, AreThereAgainWhenALetterHasRoom) {
    DocumentWindow window;
    window.Run("form:close() notes = host.table('Squeezed Notes', {'Text_ blob'}) notes:add{}");
    window.Run("form = host.form{width=600, height=400, areas={letter={0, 0, 600, 400}}, "
               "fields={letter='Squeezed Notes.Text'}} CmdSetOption(form.letter, 9, 300, '')");
    // The first round leaves the keys in the text, and the second in a box of the bar, before the
    // room is taken away.
    for (const char* place : {"form:type('a')", "form:click(328, 72)"}) {
        window.host.GetLanguage().Run(place);
        window.Resize(600, 100);
        // At a height of 100 the "x" must not reach the text, nor turn up later when there is room
        // again.
        window.Run("form:key('b', 'command') form:type('x')");
        window.Resize(600, 400);
        window.host.GetLanguage().Run("form:key('b', 'command') form:type('b')");
    }
    // The first round adds "a" and "b", the second another "b", and neither "x" is there.
    EXPECT_EQ(window.GetText(), "abb");
}
