#include "dialogs/DialogFixture.h"

// Closing a form, New and Open ask whether changes are saved.
TEST_F(DialogTest, ChangesAreNotLostWithoutAQuestion) {
    Run(R"(
        local function close() closed = form:close() end
        local function new() CmdExecuteMenuCommand(area, 101) end
        local function text() return GetTextRange(area, 0, 100) end

        expect(asked(new, error), nil) -- nothing was changed
        InsertText(area, "Dear Ada")
        expect(asked(new, function(d) d:click("butCancel") end), "vgCanDelete")
        expect(text(), "Dear Ada")
        expect(asked(new, function(d) d:click("butNo") end), "vgCanDelete")
        expect(text(), "")

        InsertText(area, "Dear Ada")
        expect(asked(close, function(d) return false end), "vgCanDelete")
        expect(closed, false)
        asked(close, function(d)
            if d.form == "File" then return false end
            d:click("butYes")
        end)
        expect(closed, false)
        asked(close, function(d) d:click("butNo") end)
        expect(closed, true)
    )");
}

// A program without anybody behind it isn't kept from closing.
TEST_F(DialogTest, NobodyIsAsked) { Run("InsertText(area, 'Dear Ada') expect(form:close(), true)"); }

TEST_F(DialogTest, TellsItsVersion) {
    Run(R"(show(10, function(d)
        expect(d.vVersion, "1.0")
        assert(#d.vPrefFile > 0)
    end))");
}
