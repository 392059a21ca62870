// What once left old pixels behind, as short as it could be told.
#include "DocumentWindow.h"

#include "Platform/desktop/Clock.h"
#include "support/Folders.h"

#include <gtest/gtest.h>

#include <filesystem>

// The body expects nothing itself, so a failure can only come out of DocumentWindow or the script.
TEST(Redrawing, HiddenRulersLeaveTheScrollBarAlone) {
    DocumentWindow window;
    // __FILE__ may hold a relative path, so it is made absolute before its folder is taken.
    // Examples lies two steps above that folder, so the sources must be in place when the test
    // runs.
    const std::filesystem::path here = absolute(std::filesystem::path(__FILE__)).parent_path();
    // Long brackets keep Lua from reading a backslash or quote in the path as its own.
    window.Run("OpenDocumentFile(form.letter, [[" + (here / "../../Examples/letter.rtf").string() + "]], 'RTF ')\n" +
               R"(
        SetSelection(form.letter, 13, 1897)
        form:key('+', 'command shift')
    )");
}

TEST(Redrawing, LettersOfCloseLinesReachFarBelowThem) {
    DocumentWindow window;
    // The function answers the dialog of the command, so it is set before the command runs and
    // taken away before anything is typed.
    window.Run(R"(
        host.answer(function(dialog) dialog.vInterline = 0.1 end)
        CmdExecuteMenuCommand(form.letter, 724)
        host.answer(nil)
        form:type('Dear Ada')
    )");
}

TEST(Redrawing, AreasTooSmallForTextHaveACaption) {
    const TemporaryFolder folder;
    DocumentWindow window;
    window.Run("picture = '" + folder.Path("caption.png") + "'");
    window.Run(R"(
        host.table("Captions", {"Letter_ blob"}):add{}
        form = host.form{width=600, height=400, areas={letter={0, 0, 600, 400}}, fields={letter='Captions.Letter'}}
        CmdSetOption(form.letter, 8, 2000, '')
    )");
    // In Lua, # gives a length: two pictures count as equal when their files have equally many
    // bytes. Options stay set between calls, so the last call takes option 6 back to reach the
    // first length again.
    const auto draw = [&](const std::string& option) {
        window.Run("CmdSetOption(form.letter, " + option + ") form:snapshot(picture)");
        return window.Evaluate("#host.readFile(picture)");
    };
    const std::string usual = draw("7, 1, 'Title'");
    EXPECT_TRUE(draw("6, 1, 'Caption'") != usual);
    EXPECT_TRUE(draw("6, 0, ''") == usual);
}

// At once, not when it blinks next.
TEST(Redrawing, TheCaretStaysInItsTextWhenTheWindowGrows) {
    platform::SetClock({2020, 1, 1});
    DocumentWindow window;
    window.Run("form:close() host.table('Wide Notes', {'Text_ blob'}):add{} form = host.form{width=700, height=300, "
               "areas={letter={0, 0, 700, 300}}, fields={letter='Wide Notes.Text'}}");
    window.Run("for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end "
               "CmdSetDocumentProperty(form.letter, 1, 0) form:type('Dear Ada')");
    window.Resize(1000, 300);
    window.host.GetLanguage().Run("host.idle(1)");
    const std::string resized = window.GetPixels();
    // Left and right bring the caret back behind the last letter, so both pictures show the same
    // state.
    window.host.GetLanguage().Run("form:key('left') form:key('right') host.idle(1)");
    EXPECT_TRUE(window.GetPixels() == resized);
    platform::RunClock();
}

// Its area was too small to take the keys.
TEST(Redrawing, FormsWithoutFocusShowThatTheyAreActive) {
    DocumentWindow window;
    window.Run("form:close() host.table('Tiny Notes', {'Text_ blob'}):add{} form = host.form{width=60, height=60, "
               "areas={letter={0, 0, 60, 60}}, fields={letter='Tiny Notes.Text'}}");
    window.Run("other = host.form{width=60, height=60, areas={letter={0, 0, 60, 60}}}");
    window.Resize(400, 400);
    window.Run("host.idle(20)");
    window.Run("other:close()");
}
