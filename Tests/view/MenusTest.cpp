// What the menus around a document offer.
#include "DocumentWindow.h"
#include "controls/VFocusMgr.h"
#include "controls/VTextMenu.h"
#include "menus/xVergoMenuCommands.h"
#include "system/VResourceFile.h"
#include "text/xVergoResources.h"

#include <gtest/gtest.h>

using namespace oldpack;

// All that needs no dialog. The document says afterwards which member of the group holds.
static int32_t ChooseEachOfAGroup(xVergoPlugIn& ioArea, VTextMenu& ioMenu) {
    int32_t count = 0;
    for (int32_t item = 1; item <= ioMenu.CountItems(); item++) {
        // Goes into submenus at any depth. For an item without one the cast gives null, and the
        // item itself is looked at below.
        if (auto* sub = dynamic_cast<VTextMenu*>(ioMenu.GetSubMenu(item))) count += ChooseEachOfAGroup(ioArea, *sub);
        const int32_t number = ioMenu.GetItem(item).GetCommandNumber();
        const VCommand* command = ioArea.GetCommandMgr().FindCommand(number);
        const xVergoMenuCommand* row = FindMenuCommand(number);
        const bool isTab = number >= xVergoCommandNumber::kLeftTab && number <= xVergoCommandNumber::kBarTab;
        // Leaves out what has no command, no group or no entry in the table. The tests for null
        // come before row and leader are used. Tab commands count by their range of numbers,
        // whatever kind their row has.
        if (!command || !command->GetLeader() || !row || !(row->kind == xVergoMenuCommand::kChooses || isTab)) continue;
        ioMenu.SelectItem(item);
        // The leader's value is what the document reports, so it must be brought up to date after
        // the choice and before it is compared.
        ioArea.UpdateCommands();
        EXPECT_EQ(command->GetLeader()->GetValueLong(), number) << command->GetName().ToUTF8();
        count++;
    }
    return count;
}

TEST(Menus, ChooseOneOfAGroupFromWhereverTheyOpen) {
    constexpr int16_t kInText = 15, kInHeader = 16, kTabs = 126, kFormat = 105, kParagraph = 106;
    DocumentWindow window;
    window.Run("CmdSetDocumentProperty(form.letter, 1, 0)");
    xVergoPlugIn& area = *window.FindArea();
    for (const int32_t text : {321, 322, 323}) { // body, header, footer
        // Typed text that is selected gives the commands something to work on in each of the three
        // places.
        window.Run("CmdExecuteMenuCommand(form.letter, " + std::to_string(text) +
                   ") form:type('text') form:key('a', 'command')");
        // Read anew for each text, as the command above has moved the keys to another view.
        VFrame& view = *area.GetFocusManager()->GetFocus();
        int32_t count = 0;
        // The first menu depends on the text: the body has its own, while header and footer share
        // one.
        for (const auto& [owner, menu] : {std::pair<VFrame*, int16_t>(&view, text == 321 ? kInText : kInHeader),
                                          {&view, kTabs},
                                          {&area, kFormat},
                                          {&area, kParagraph}}) {
            VTextMenu shown(*owner, *gPlugInResFile, int16_t(GetResourceBase() + menu));
            const int32_t chosen = ChooseEachOfAGroup(area, shown);
            EXPECT_GT(chosen, 0) << menu;
            count += chosen;
        }
        // Guards against a filter that skips nearly everything, since items that are passed over
        // fail no check.
        EXPECT_GT(count, 80);
    }
}

// A method hears of the command, and looks at the commands before it runs that.
TEST(Menus, KeepWhatWasTypedIntoABoxWhileAMethodLooks) {
    // The return sets off the method, which asks about the command before it runs it. That
    // question must not put the old size back into the box, or the typed 30 would be gone by the
    // time the command reads it.
    DocumentWindow window;
    window.Run(R"(
        function Choose(area, number) CmdGetMenuCommandInfo(area, number) CmdExecuteMenuCommand(area, number) end
        CmdSetCommandMethod(form.letter, "Choose")
        form:type("Dear Ada")
        form:key("a", "command")
        form:click(328, 72)
        form:type("30")
        form:key("return")
    )");
    EXPECT_EQ(window.Evaluate("CmdGetTextProperty(form.letter, 8)"), "30.0");
}
