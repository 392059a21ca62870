// Where the next letter goes: from any place that may have the keys, by any way that people take, and without a moment
// of rest in between.
#include "DocumentWindow.h"
#include "Host/Scripts.h"

#include <gtest/gtest.h>

using platform::Desktop;
using platform::Event;

namespace {

// Two letters, one above the other, each with its bars.
struct TwoLetters : DocumentWindow {
    TwoLetters() : DocumentWindow("{width=800, height=700, areas={a={0, 0, 800, 350}, b={0, 350, 800, 700}}}") {
        host.GetLanguage().Define("resize", [this](lua_State* lua, int) {
            platform::Window& window = GetWindow();
            const platform::Rect& old = window.GetBounds();
            window.SetBounds({old.left, old.top, old.left + int32_t(lua_tointeger(lua, 1)),
                              old.top + int32_t(lua_tointeger(lua, 2))});
            host::Script().Post({.kind = Event::kResized, .window = window.GetRef()});
            for (Event event; Desktop::Current().NextEvent(event, 0);) Desktop::Current().Dispatch(event);
            return 0;
        });
        host.GetLanguage().Run(R"(
            InsertText(form.a, "Dear Ada")
            InsertText(form.b, "Dear Bob")
            form:click(200, 200)
            host.answer(function() return false end)
        )");
    }
    ~TwoLetters() { host.GetLanguage().Run("host.answer(nil)"); }

    // Type a letter, and it stands in one of them, or in none.
    std::string FindLetter() {
        host.GetLanguage().Run("form:type('~')");
        std::string found;
        for (const char* name : {"a", "b"})
            if (FindArea(name) && GetText(name).find('~') != std::string::npos) found += name;
        return found;
    }
};

constexpr std::pair<const char*, const char*> kPlaces[] = {
    {"the text", ""},
    {"a selection", "SetSelection(form.a, 0, 4)"},
    {"the size box", "form:click(328, 72)"},
    {"a size that was typed", "form:click(328, 72) form:type('14')"},
    {"the font box", "form:click(220, 72) form:type('Deja')"},
    {"the zoom box", "form:click(685, 40)"},
    {"a list that was given up", "form:click(350, 72) form:key('escape')"},
    {"a menu that was given up", "form:click(77, 12) form:key('escape')"},
    {"the other letter, and back", "form:click(200, 550) form:click(328, 72)"},
    {"a dialog that was cancelled", "form:click(328, 72) form:key('f', 'command')"},
};

constexpr struct {
    const char *name, *way, *letter;
} kWays[] = {
    {"a button", "form:click(382, 72)", "a"},
    {"an item of a menu", "form:click(234, 12) form:key('down') form:key('return')", "a"},
    {"the ruler", "form:click(300, 98)", "a"},
    {"a shortcut", "form:key('b', 'command')", "a"},
    {"the page", "form:click(200, 200)", "a"},
    {"the other letter's page", "form:click(200, 550)", "b"},
    {"the other letter's button", "form:click(382, 422)", "b"},
    {"the other letter's list", "form:click(350, 422) form:key('down') form:key('return')", "b"},
    {"the wheel over the other letter", "form:wheel(200, 550, -1)", "b"},
    {"a dialog", "form:key('f', 'command')", "a"},
    {"a bar that is hidden", "CmdExecuteMenuCommand(form.a, 335) CmdExecuteMenuCommand(form.a, 336)", "a"},
    {"no room for the bar", "resize(220, 700) form:key('b', 'command')", "a"},
    {"no room at all, for a moment", "resize(220, 100) form:key('b', 'command') resize(800, 700)", "a"},
    {"the form that wants to stay", "form:key('w', 'command')", "a"},
    {"another form and back",
     "other = host.form{areas={c={0, 0, 600, 400}}} other:type('c') "
     "host.answer(function(d) d:click('butNo') end) other:close()",
     "a"},
};

} // namespace

TEST(Keys, NoLetterIsLost) {
    for (const auto& [place, enter] : kPlaces)
        for (const auto& [way, go, letter] : kWays) {
            TwoLetters letters;
            letters.host.GetLanguage().Run(std::string(enter) + " " + go);
            EXPECT_EQ(letters.FindLetter(), letter) << "from " << place << " by " << way;
        }
}
