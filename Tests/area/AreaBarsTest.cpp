// The bars of an area, as its user works with them.
#include "area/xVergoPlugIn.h"
#include "controls/VMenuToolBar.h"
#include "controls/VStatusBar.h"
#include "controls/VTextDropDown.h"
#include "controls/VTextMenu.h"
#include "controls/VToolBar.h"
#include "support/Package.h"
#include "support/Preferences.h"

#include "Host/Forms.h"
#include "Host/PlugIn.h"
#include "Host/Scripts.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace oldpack;

namespace {

// Opens a form with one wide area before a test and closes it afterwards. Tests act through the
// host's scripts, by clicks and keys, and then look at the area itself. The destructor closes a
// form, so a test that loses its own opens another before it ends.
class AreaBarsTest : public testing::Test {
protected:
    AreaBarsTest() { Open("height=400, areas={letter={0, 0, 900, 400}}"); }
    ~AreaBarsTest() override { Close(); }

    void Open(const std::string& inForm) {
        Run("form = host.form{width=900, " + inForm + "} host.idle(10)");
        // A new form has a new area, so the number is read again at each opening; GetArea relies
        // on it.
        area = std::stoi(host.GetLanguage().Evaluate("form.letter"));
    }
    void Close() { Run("form:close() host.idle(10)"); }
    void Run(const std::string& inProgram) { host.GetLanguage().Run(inProgram); }

    xVergoPlugIn& GetArea() { return dynamic_cast<xVergoPlugIn&>(*gPackage->FindArea(area)); }
    int32_t Show(int32_t inCommand) { return GetArea().GetCommandLong(inCommand); }
    std::string ShowText(int32_t inCommand) {
        VText text;
        GetArea().GetCommandString(inCommand, text);
        return text.ToUTF8();
    }

    // The control of a command, wherever it is.
    static VControl* Find(const VView& inView, int32_t inCommand) {
        // Depth first: a child's own command is looked at before its children, and the first match
        // ends the search.
        for (VFrame* child : inView.GetChildren()) {
            auto* control = dynamic_cast<VControl*>(child);
            if (control && control->GetBoundCommand() && control->GetBoundCommand()->GetNumber() == inCommand)
                return control;
            if (!child->IsView()) continue;
            if (VControl* found = Find(static_cast<VView&>(*child), inCommand)) return found;
        }
        return nullptr;
    }
    void Click(int32_t inCommand, int32_t inX = 5) {
        const VControl* control = Find(GetArea(), inCommand);
        // A failed ASSERT leaves only this method; the test that called it goes on.
        ASSERT_TRUE(control && control->IsShown()) << inCommand;
        const VPoint origin = control->GetOrigin();
        Run("form:click(" + std::to_string(origin.x + inX) + ", " + std::to_string(origin.y + 10) + ") host.idle(10)");
    }

    // The order matters: members are made from top to bottom and destroyed the other way, so the
    // preferences are there before the plug-in and outlast it.
    Preferences preferences;
    host::StandInHost& host = *host::StandInHost::Current();
    host::PlugIn plugIn{host, EnterPackage};
    host::Forms forms{host, plugIn};
    QoAreaRef area = 0;
};

} // namespace

// Checks that controls change the text and show its state: 1 for on, 0 for off and 2 for a
// selection that has both.
TEST_F(AreaBarsTest, FormatTheSelectionAndShowIt) {
    using N = xVergoCommandNumber;
    Run("InsertText(form.letter, 'Dear Ada') SetSelection(form.letter, 0, 4) host.idle(10)");
    Click(N::kBold);
    EXPECT_EQ(Show(N::kBold), 1);
    Click(N::kAlignLeft + 1);
    // The group answers with the number of the chosen command, the single command with 1.
    EXPECT_EQ(Show(N::kAlignment), N::kAlignLeft + 1);
    EXPECT_EQ(Show(N::kAlignLeft + 1), 1);
    // The same command object is watched while the script sets two colours, so it must follow
    // both.
    const VCommand& colour = *Find(GetArea(), N::kTextColour)->GetBoundCommand();
    for (const int32_t own : {0x123412, 0x654365}) {
        Run("CmdSetTextProperty(form.letter, 9, " + std::to_string(own) + ") host.idle(10)");
        EXPECT_EQ(colour.GetColor(), own);
    }
    // Characters 0 to 4 are bold and the rest are not, hence 2; a caret at 6 has only plain text
    // around it.
    Run("SetSelection(form.letter, 0, 8) host.idle(10)");
    EXPECT_EQ(Show(N::kBold), 2);
    Run("SetSelection(form.letter, 6, 6) host.idle(10)");
    EXPECT_EQ(Show(N::kBold), 0);
    // Columns count from 1, so place 6 is column 7.
    EXPECT_EQ(ShowText(N::kLineAndColumn), "Line 1, Column 7");
    // The return splits the text into two paragraphs. Only one of them is aligned left, so over
    // all nine characters the four alignments are mixed.
    Run("InsertText(form.letter, '\\r') host.idle(10)");
    Click(N::kAlignLeft);
    Run("SetSelection(form.letter, 0, 9) host.idle(10)");
    for (int32_t i = 0; i < 4; i++) EXPECT_EQ(Show(N::kAlignLeft + i), 2);

    Run("CmdExecuteMenuCommand(form.letter, 333) host.idle(10)");
    Click(N::kRightTab);
    EXPECT_EQ(GetArea().GetDocument().GetPresentation().newTabKind, xVergoTab::kRight);
    Run("CmdExecuteMenuCommand(form.letter, 1034) host.idle(10)");
    EXPECT_EQ(Show(N::kRightTab), 0);
    EXPECT_EQ(Show(N::kDecimalTab), 1);

    Run("SetSelection(form.letter, 0, 8) host.idle(10)");
    // Run in this order, as a refused 0 keeps the value of the row before. Halves round up, a
    // comma serves as a decimal point, and a size of 999 is held at 255.
    const struct {
        int32_t box;
        const char *typed, *taken;
    } numbers[] = {{N::kSize, "18", "18"},   {N::kSize, "10.5", "11"}, {N::kSize, "10,6", "11"}, {N::kSize, "0", "11"},
                   {N::kSize, "999", "255"}, {N::kZoom, "87,5", "88"}, {N::kZoom, "0", "88"}};
    for (const auto& [box, typed, taken] : numbers) {
        SCOPED_TRACE(typed);
        Click(box, 10);
        Run("form:type('" + std::string(typed) + "\\r') host.idle(10)");
        EXPECT_EQ(ShowText(box), taken);
        // Only the size is a property of the text, so the zoom has nothing to compare in the
        // engine.
        if (box == N::kSize)
            EXPECT_EQ(std::to_string(GetArea().GetDocument().GetEngine().GetCurrentProperty(PROP_SIZE)), taken);
    }
}

// Two style sheets share a name and differ in size, so the size shows which was applied.
TEST_F(AreaBarsTest, TellStyleSheetsWithOneNameApart) {
    using N = xVergoCommandNumber;
    xVergoDocument& document = GetArea().GetDocument();
    xVergoStyleSheet quote;
    for (const int32_t size : {20, 30}) {
        quote.format.properties.SetProperty(PROP_SIZE, size);
        quote.states[PROP_SIZE] = true;
        document.GetStyleSheets().AddResource(quote, VStr<31>("Quote"));
    }
    Run("InsertText(form.letter, 'Dear Ada') host.idle(10)");
    // The second sheet is told apart by its number. Taking it first makes the size go from 30 to
    // 20, so the second round can't pass on what the first has left.
    for (const auto& [name, size] : {std::pair{"Quote (2)", 30}, {"Quote", 20}}) {
        Find(GetArea(), N::kStyleSheet)->GetBoundCommand()->SetValue(VStr<31>(name), kRedrawLater);
        GetArea().ExecuteCommand(N::kStyleSheet);
        Run("host.idle(10)");
        EXPECT_EQ(document.GetEngine().GetCurrentProperty(PROP_SIZE), size);
        EXPECT_EQ(ShowText(N::kStyleSheet), name);
    }
}

// The form is closed by the event method of the very key that is being handled, while the area is
// in its own window.
TEST_F(AreaBarsTest, AKeyInTheirWindowMayEndTheArea) {
    Close();
    Run("letters = host.table('Closed letters', {'Letter_ blob'}) letters:add{}");
    Open("height=400, areas={letter={0, 0, 600, 400}}, fields={letter='Closed letters.Letter'}");
    Run("CmdExecuteMenuCommand(form.letter, 20) host.idle(10)");
    ASSERT_TRUE(GetArea().IsExpanded());
    Run("function onKey() form:close() end SetEventMethod(form.letter, 0, 'onKey')");
    host::TypeText(u"a");
    Run("host.idle(10)");
    // The area is gone under its old number, so GetArea can't be used until the next Open.
    EXPECT_EQ(gPackage->FindArea(area), nullptr);
    Open("height=400, areas={letter={0, 0, 900, 400}}");
}

TEST_F(AreaBarsTest, FormsGetTheirOwnInputAndLeaveNothing) {
    // Counted with the first form open, so closing the second one must bring the number back.
    const size_t windows = platform::Desktop::Current().GetWindows().size();
    Run(R"(
        other = host.form{areas={letter={0, 0, 400, 300}}}
        form:type("Dear Ada")
        other:type("Dear Grete")
        form:type(", come")
        assert(GetTextRange(form.letter, 0, 99) == "Dear Ada, come")
        assert(GetTextRange(other.letter, 0, 99) == "Dear Grete")
        function onKey() other:close() end -- while its code runs
        SetEventMethod(other.letter, 0, "onKey")
        other:type("!")
    )");
    EXPECT_EQ(platform::Desktop::Current().GetWindows().size(), windows);
}

// The test ends with the pop-up open, so the destructor closes the form beneath it.
TEST_F(AreaBarsTest, CloseWhileWhatHasNoRoomIsShown) {
    Close();
    Open("height=400, areas={letter={0, 0, 300, 400}}");
    Run("form:click(290, 40)"); // more
    EXPECT_EQ(platform::Desktop::Current().GetWindows().back()->GetKind(), platform::WindowKind::kPopUp);
}

TEST_F(AreaBarsTest, MenusOpenByKeys) {
    Run("InsertText(form.letter, 'Dear Ada')");
    for (const char16_t* letter : {u"e", u"у"}) { // which the same key types on a Russian keyboard
        constexpr uint8_t key = 14;
        // Without this, the second letter could pass on the selection of the first.
        Run("SetSelection(form.letter, 0, 0) host.idle(10)");
        static_cast<platform::ScriptedDesktop&>(platform::Desktop::Current())
            .Post({.kind = platform::Event::kKeyDown,
                   .modifiers = platform::kOptionModifier,
                   .key = key,
                   .text = letter});
        host::TypeText(u"s"); // "Select All"
        Run("host.idle(10)");
        EXPECT_EQ(host.GetLanguage().Evaluate("select(2, GetSelection(form.letter))"), "8");
    }
    for (const char* key : {"f10", "right", "escape"}) host::PressKey(key, 0);
    // The whole text is still selected, so the typed mark replaces it, provided that the keys have
    // left the menus.
    Run("form:type('!') host.idle(10)");
    EXPECT_EQ(host.GetLanguage().Evaluate("GetTextRange(form.letter, 0, 9)"), "!");

    Run("CmdExecuteMenuCommand(form.letter, 310) host.idle(10)"); // hides them
    EXPECT_FALSE(GetArea().GetMenuToolBar()->IsShown());
    host::PressKey("f10", 0);
    Run("host.idle(10)");
    EXPECT_TRUE(GetArea().GetMenuToolBar()->IsShown());
}

// Goes down into submenus; the path names the place of a failure. Items count from 1, and
// separators have no text to check.
void ExpectTexts(const VTextMenu& inMenu, const std::string& inPath) {
    for (int32_t i = 1; i <= inMenu.CountItems(); i++) {
        if (inMenu.GetItem(i).IsSeparator()) continue;
        VStr<255> text;
        inMenu.GetItemText(i, text);
        EXPECT_FALSE(text.IsEmpty()) << inPath << ", item " << i;
        if (const auto* menu = dynamic_cast<const VTextMenu*>(inMenu.GetSubMenu(i)))
            ExpectTexts(*menu, inPath + " > " + text.ToUTF8());
    }
}

TEST_F(AreaBarsTest, MenusSayWhatTheyOffer) {
    constexpr int16_t inText = 15, onPicture = 17, file = 101, help = 108;
    // Both ends are included: 15 to 17 and 101 to 108, counted from the plug-in's resource base.
    for (const auto& [first, last] : {std::pair(inText, onPicture), std::pair(file, help)})
        for (int16_t id = first; id <= last; id++)
            ExpectTexts(VTextMenu(GetArea(), *gPlugInResFile, int16_t(gPackage->GetResourceBaseID() + id)),
                        std::to_string(id));
}

TEST_F(AreaBarsTest, MenusStandOnAnySide) {
    Run("InsertText(form.letter, 'Dear Ada') form:drag(6, 12, 3, 150) host.idle(10)");
    const VDockBar& menus = *GetArea().GetMenuToolBar();
    EXPECT_EQ(menus.GetDockSide(), kLeftSide);
    EXPECT_GT(menus.GetHeight(), menus.GetWidth());
    // Two origins: the click takes places on the screen, the drag those of the form.
    const VPoint corner = menus.GetScreenOrigin(), place = menus.GetOrigin();
    host::ClickAt({corner.x + 30, corner.y + 50}, 0); // Edit is the second one below the grip
    // The letters find the item and the return takes it; the selection then ends at 8, the length
    // of the text.
    host::TypeText(u"sel\r");
    Run("host.idle(10)");
    EXPECT_EQ(host.GetLanguage().Evaluate("select(2, GetSelection(form.letter))"), "8");
    Run("form:drag(" + std::to_string(place.x + 10) + ", " + std::to_string(place.y + 5) + ", 400, 2) host.idle(10)");
    EXPECT_EQ(menus.GetDockSide(), kTopSide);
    EXPECT_EQ(menus.GetBounds().left, 0);
}

TEST_F(AreaBarsTest, AreFoundAgainWhereTheyWere) {
    const auto bar = [&](int32_t number) { return GetArea().FindBar(gPackage->GetResourceBaseID() + 2 + number); };
    Run("form:drag(6, 66, 6, 200) CmdExecuteMenuCommand(form.letter, 331) CmdExecuteMenuCommand(form.letter, 334)"
        " LockInterface(form.letter, 1) host.idle(10)");
    // The lock hides the bar for now. After reopening it is visible again, so the hiding isn't
    // remembered, while its side is.
    EXPECT_FALSE(bar(1)->IsVisible());
    Close();
    Open("height=400, areas={letter={0, 0, 900, 400}}");
    EXPECT_FALSE(bar(0)->IsVisible());
    EXPECT_TRUE(bar(1)->IsVisible());
    EXPECT_EQ(bar(1)->GetDockSide(), kLeftSide);
    EXPECT_TRUE(bar(3)->IsVisible());
}

TEST_F(AreaBarsTest, StayHiddenWhenAnotherWindowClosesLater) {
    const int16_t first = int16_t(gPackage->GetResourceBaseID() + 2);
    // The second form opens when the first one hasn't hidden its bar yet. Closing later, it must
    // add its own change without bringing that bar back.
    Run("other = host.form{width=700, height=300, areas={letter={0, 0, 700, 300}}} host.idle(10)"
        " CmdExecuteMenuCommand(form.letter, 331) host.idle(10)");
    Close();
    Run("CmdExecuteMenuCommand(other.letter, 332) host.idle(10) other:close() host.idle(10)");
    Open("height=400, areas={letter={0, 0, 900, 400}}");
    EXPECT_FALSE(GetArea().FindBar(first)->IsVisible());
    EXPECT_FALSE(GetArea().FindBar(first + 1)->IsVisible());
}

TEST_F(AreaBarsTest, StayWhereAnAreaBesideThemHidesItsOwn) {
    Close();
    Run("letters = host.table('Letters beside', {'Letter_ blob'}) letters:add{}");
    const char* const both = "height=600, areas={letter={0, 0, 900, 400}, strip={0, 400, 900, 600}}, "
                             "fields={letter='Letters beside.Letter'}";
    Open(both);
    // Only the strip hides its menus; the area above keeps its own when both are opened again.
    Run("HideMenuToolBar(form.strip, 1)");
    Close();
    Open(both);
    EXPECT_TRUE(GetArea().GetMenuToolBar()->IsVisible());
    EXPECT_EQ(host.GetLanguage().Evaluate("CmdGetDocumentProperty(form.strip, 10)"), "0.0");
}

TEST_F(AreaBarsTest, ComeBackAfterALockUnlessTheyWereHiddenMeanwhile) {
    // Hiding under the lock must outlast the unlocking, while the bar that only the lock hid comes
    // back.
    Run("LockInterface(form.letter, 1) HideMenuToolBar(form.letter, 1) LockInterface(form.letter, 0) host.idle(10)");
    EXPECT_FALSE(GetArea().GetMenuToolBar()->IsVisible());
    EXPECT_TRUE(GetArea().FindBar(gPackage->GetResourceBaseID() + 2)->IsVisible());
}

TEST_F(AreaBarsTest, SmallAreasOpenInAWindow) {
    Close();
    Run("letters = host.table('Window letters', {'Letter_ blob'}) letters:add{} letters:read(1)");
    Open("height=100, areas={letter={20, 20, 80, 40}}, fields={letter='Window letters.Letter'}");
    // Taken before the click, because the area's parent window changes once it is expanded.
    const VWindow* form = GetArea().GetParentWindow();
    const auto isFormShown = [&] { return platform::Desktop::Current().FindWindow(form->GetWindowRef())->IsVisible(); };
    Run("form:click(30, 30) host.idle(10)");
    ASSERT_TRUE(GetArea().IsExpanded());
    EXPECT_GT(GetArea().GetWidth(), 500);
    EXPECT_FALSE(isFormShown()); // until the user is back
    VWindow* window = GetArea().GetParentWindow();
    platform::Desktop::Current().Dispatch({.kind = platform::Event::kCloseRequested, .window = window->GetWindowRef()});
    EXPECT_FALSE(GetArea().IsExpanded());
    EXPECT_EQ(GetArea().GetParentWindow(), form);
    EXPECT_TRUE(isFormShown());
    // Back to the width in the form, 80 - 20.
    EXPECT_EQ(GetArea().GetWidth(), 60);
    Run("form:click(30, 30) host.idle(10)"); // and closes with its form
    EXPECT_TRUE(GetArea().IsExpanded());
}

// A layout may bring its own shortcuts. Where the areas' own file can't be made, the preferences keep it.
TEST_F(AreaBarsTest, AreKeptInThePreferencesAtNeed) {
    Close();
    std::filesystem::remove_all(preferences.folder.Path("Vergo"));
    // A file takes the folder's name, so the folder can't be made.
    WriteContents(preferences.folder.Path("Vergo"), "no folder");
    Open("height=400, areas={letter={0, 0, 900, 400}}");
    const int16_t id = GetArea().GetInterfaceID();
    EXPECT_TRUE(GetArea().GetShortcutForCommand(xVergoCommandNumber::kBold));
    GetArea().ShowStatusBar(false);
    Close();
    {
        // In a block of its own, so that the layout is gone before the area opens again.
        VBarLayout layout(id, VStr<15>("Vergo"), VText(), "XVGO"_code);
        layout.GetFile().AddResource("XKEY"_code, id, nullptr, "\0\0", 2);
        layout.Store();
    }
    Open("height=400, areas={letter={0, 0, 900, 400}}");
    EXPECT_FALSE(GetArea().GetStatusBar()->IsVisible());
    // The layout's own resource under the area's interface number takes the place of the usual
    // shortcuts, bold among them.
    EXPECT_FALSE(GetArea().GetShortcutForCommand(xVergoCommandNumber::kBold));
    Close();
    std::filesystem::remove(preferences.folder.Path("Vergo"));
    Open("height=400, areas={letter={0, 0, 900, 400}}"); // whose file can be made again, and has none
    EXPECT_FALSE(GetArea().GetStatusBar()->IsVisible());
}
