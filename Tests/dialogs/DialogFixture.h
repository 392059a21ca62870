// Dialogs as host programs open and answer them. `form` is a form with a document, `area`, in a real area.
//
//     Run("show(10, function(d) d.vWidth = 12 end)");       // runs a menu command; the function answers its dialog
//
// `show` fails when no dialog opened, and answers the name of the first one.
#pragma once

#include "Host/Forms.h"
#include "commands/CommandFixture.h"

// A command, what is done in its dialog, `d`, and what a program finds afterwards.
struct DialogCase {
    int32_t command;
    const char *use, *check;
};

class DialogTest : public CommandTest {
protected:
    DialogTest() {
        Run(R"(
            form = host.form{areas={letter={0, 0, 600, 400}}}
            area = form.letter
            function asked(run, answer)
                local opened
                host.answer(function(dialog)
                    opened = opened or dialog.form
                    return answer(dialog)
                end)
                run()
                host.answer(nil)
                return opened
            end
            function show(command, answer)
                local opened = asked(function() CmdExecuteMenuCommand(area, command) end, answer)
                if not opened then error("command " .. command .. " opened no dialog", 2) end
                return opened
            end
        )");
    }

    // Each of them, on what is selected now: cancelled it changes nothing, accepted it does what the case says.
    void Check(std::span<const DialogCase> inCases) {
        xVergoDocument& document = Document();
        int32_t start, end;
        document.GetEngine().GetSelection(start, end);
        for (const auto& [command, use, check] : inCases) {
            SCOPED_TRACE(std::to_string(command) + ": " + use);
            const std::string open = "show(" + std::to_string(command) + ", function(d) " + use;
            const std::u16string text(document.GetEngine().GetData());
            const xVergoDocParams params = document.GetParams();
            Run(open + " return false end) expect(variables.OK, 0)");
            EXPECT_EQ(document.GetEngine().GetData(), text);
            EXPECT_EQ(document.GetParams(), params);
            EXPECT_FALSE(document.GetFiling().IsModified());
            Run(open + " end) expect(variables.OK, 1)");
            Run(check);
            while (document.GetUndo().CanUndo()) document.GetUndo().Undo();
            document.GetEngine().Select(start, end);
            document.GetFiling().SetModified(false);
        }
    }

    host::Forms forms{host, plugIn};
};
