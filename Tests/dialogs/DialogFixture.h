// Dialogs as host programs open and answer them. `form` is a form with a document, `area`, in a real area.
//
//     Run("show(10, function(d) d.vWidth = 12 end)");       // runs a menu command; the function answers its dialog
//
// `show` fails when no dialog opened, and answers the name of the first one.
#pragma once

#include "Host/Forms.h"
#include "commands/CommandFixture.h"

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

    host::Forms forms{host, plugIn};
};
