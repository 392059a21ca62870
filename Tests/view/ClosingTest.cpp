// Host programs that close a form from within one of its own events. Nothing crashes, and nothing is lost.
#include "DocumentWindow.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include <gtest/gtest.h>

TEST(Closing, FromWithinAnyEvent) {
    const struct {
        int32_t event;
        const char* action;
    } cases[] = {
        {0, "form:type('a')"},
        {0, "form:key('return')"},
        {1, "form:click(200, 200) form:click(200, 200)"},
        {2, "form:click(200, 200)"},
        {2, "form:drag(200, 200, 40, 140)"},
        {3, "form:click(200, 200) form:click(200, 200) form:click(200, 200)"},
        {4, "form:click(200, 200, 'control')"},
        {5, "form:click(200, 500)"},
        {8, "form:drag(300, 98, 340, 98)"}, // a tab stop on the ruler
        {12, "form:drop(200, 200, 'greeting')"},
        {12, "SetSelection(form.letter, 0, 5) form:drag(35, 118, 90, 118)"},
        {13, "host.idle(100)"},
    };
    for (const auto& [event, action] : cases) {
        host::StandInHost::Current()->GetLanguage().Run(
            "notes = host.table('Notes', {'Text_ blob'}) notes:add{} notes:read(notes:select())");
        DocumentWindow window("{width=600, height=600, areas={letter={0, 0, 600, 400}, other={0, 400, 600, 600}}, "
                              "fields={letter='Notes.Text'}}");
        window.Run(R"(
            variables = {greeting = "Dear Ada"}
            InsertText(form.letter, "Some words to work with")
            closed = 0
            function close() closed = closed + 1 form:close() return true end
        )");
        window.Run("CmdSetOption(form.letter, 17, 1, '') SetEventMethod(form.letter, " + std::to_string(event) +
                   ", 'close') " + action);
        EXPECT_EQ(window.Evaluate("closed"), "1") << event << ": " << action;
        EXPECT_EQ(window.FindArea(), nullptr);
        window.Run("form = host.form{areas={letter={0, 0, 600, 400}}, fields={letter='Notes.Text'}}");
        EXPECT_EQ(window.GetText().substr(0, 10), "Some words");
    }
}

TEST(Closing, WhileAMenuOrListIsOpen) {
    using platform::Event;
    DocumentWindow window;
    window.Run("form:type('Dear Ada') asked = 0 host.answer(function() asked = asked + 1 return false end)");
    const platform::Rect& bounds = window.GetWindow().GetBounds();
    const platform::Point menu{bounds.left + 35, bounds.top + 10}, fonts{bounds.left + 280, bounds.top + 72};
    const Event shortcut{.kind = Event::kKeyDown, .modifiers = platform::kCommandModifier, .key = 13, .text = u"w"};
    const Event closeBox{.kind = Event::kCloseRequested, .window = window.GetWindow().GetRef()};
    for (const platform::Point where : {menu, fonts})
        for (const Event& close : {shortcut, closeBox}) {
            auto& user = static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
            for (const Event::Kind kind : {Event::kMouseDown, Event::kMouseUp})
                user.Post({.kind = kind, .where = where});
            user.Post(close);
            window.Run("host.idle(60)");
        }
    EXPECT_EQ(window.Evaluate("asked"), "4");
}

// Two forms show one record: whoever changed nothing writes nothing.
TEST(Closing, FormsOnOneRecordKeepEachOthersChanges) {
    DocumentWindow window;
    window.Run(R"(
        notes = host.table("Shared Notes", {"Text_ blob"})
        notes:add{}
        function open() return host.form{areas={text={0, 0, 600, 400}}, fields={text="Shared Notes.Text"}} end
        function text(of) return GetTextRange(of.text, 0, 99) end
    )");
    window.Run("a, b = open(), open() a:type('Dear ') a:close() b:close() a = open()");
    EXPECT_EQ(window.Evaluate("text(a)"), "Dear ");
    window.Run("b = open() CmdExecuteMenuCommand(a.text, 101) a:close() b:close() a = open()"); // New
    EXPECT_EQ(window.Evaluate("text(a)"), "");
}
