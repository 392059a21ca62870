// What once left old pixels behind, as short as it could be told.
#include "DocumentWindow.h"

#include <gtest/gtest.h>

#include <filesystem>

TEST(Redrawing, HiddenRulersLeaveTheScrollBarAlone) {
    DocumentWindow window;
    const std::filesystem::path here = absolute(std::filesystem::path(__FILE__)).parent_path();
    window.Run("OpenDocumentFile(form.letter, [[" + (here / "../../Examples/letter.rtf").string() + "]], 'RTF ')\n" +
               R"(
        SetSelection(form.letter, 13, 1897)
        form:key('+', 'command shift')
    )");
}

TEST(Redrawing, LettersOfCloseLinesReachFarBelowThem) {
    DocumentWindow window;
    window.Run(R"(
        host.answer(function(dialog) dialog.vInterline = 0.1 end)
        CmdExecuteMenuCommand(form.letter, 724)
        host.answer(nil)
        form:type('Dear Ada')
    )");
}
