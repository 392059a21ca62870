// Dialogs of the library on the host's forms, with a program as their user.
#include "host/BridgeFixture.h"
#include "host/VDialQo.h"
#include "support/Folders.h"
#include "system/VSystem.h"
#include "views/VWindow.h"

#include <filesystem>

using namespace oldpack;
using testing::ElementsAre;

namespace {

// vCount stands first, so it has the keys as soon as the dialog opens and typing there needs no
// click. An & marks the letter that Option takes to an object: Option-N leads to vName.
constexpr const char* kForm = R"(
form order "Order"
    field vCount "&Count:" number
    field vName "&Name:"
    combo vSize "Size:"
        item "small"
        item "large"
    check ckGift "&Gift"
    check +own "Host's own"
    row
        radio rbPost "By post"
        radio rbFetch "Fetched"
    list lsPaper "Paper:" lines=3
        item "Red" color=#FF0000
        item "Blue"
        item "Green"
    buttons
        button butMore "&More"
        button butCancel "Cancel" cancel
        button butOK "OK" accept default
)";

// Tells all that happens to it.
class OrderDialog : public VDialQo {
public:
    OrderDialog() : VDialQo(nullptr, "order") {}

    std::vector<std::string> seen;
    // Shown in vCount and written back by SaveValues, so it is still 7 after a dialog that wasn't
    // accepted.
    int32_t count = 7;

private:
    bool FillLists() override {
        // Finds vCount in spite of the capitals: the case of a name doesn't matter.
        SetObjectLong("VCOUNT", count);
        return true;
    }
    bool LoadValues() override {
        // A larger number is cut down to this one: a program that sets 500 reads back 100.
        SetObjectMaxValue("vCount", 100);
        SetObjectMixed("ckGift");
        SetObjectLong("ckGift", 2);
        SetObjectLong("rbPost", 1);
        return true;
    }
    void DataChanged(std::string_view inName, int32_t) override { seen.push_back("changed " + std::string(inName)); }
    void DoubleClick(std::string_view inName, int32_t) override { seen.push_back("double " + std::string(inName)); }
    void ObjectEvent(std::string_view inName, int32_t) override {
        seen.emplace_back(inName);
        // Raises the count before anything is validated, so 12 and a click make the 13 that
        // CanValidate refuses.
        if (inName == "butMore") SetObjectLong("vCount", GetObjectLong("vCount") + 1);
    }
    bool CanValidate(std::string_view, int32_t) override { return GetObjectLong("vCount") != 13; }
    void SaveValues() override { count = GetObjectLong("vCount"); }
};

class DialogTest : public BridgeTest {
protected:
    // The dialogs find their form by its name in the folder Forms of the working directory, so the
    // file has to be there while a test runs.
    DialogTest() { WriteContents("Forms/order.txt", kForm); }
    ~DialogTest() override { std::filesystem::remove("Forms/order.txt"); }
};

} // namespace

TEST_F(DialogTest, AProgramAnswers) {
    // Each answer is the body of a Lua function that gets the dialog as d. Returning nothing
    // accepts, returning false doesn't. In the row with the mnemonics, Option-N goes to vName and
    // Ad is typed; no label offers Z, so Option-Z changes nothing and the a completes Ada;
    // Shift-Tab goes back to vCount, where 5 replaces the 7.
    const struct {
        const char* answer;
        bool accepted;
        int32_t count;
        const char* shows; // what the program sees in `seen`
    } cases[] = {
        {"", true, 7, "nil"},
        {"return false", false, 7, "nil"},
        {"d.vCount = 12", true, 12, "nil"},
        {"d.vCount = 500 seen = d.vCount", true, 100, "100"},
        {"d.vCount = 12 d:click('butMore') seen = d.vCount", false, 7, "13"}, // it refuses 13
        {"d.vCount = 12 d:click('butCancel')", false, 7, "nil"},
        {"d:click('butOK') seen = pcall(function() d.vCount = 1 end)", true, 7, "false"},
        {"seen = d.form .. tostring(d.nothing)", true, 7, "\"ordernil\""},
        {"seen = {d.ckGift, d.rbPost, d.rbFetch} d.ckGift = true d.rbFetch = true "
         "seen[4], seen[5], seen[6] = d.ckGift, d.rbPost, d.rbFetch",
         true, 7, "{\"mixed\", true, false, true, false, true}"},
        {"d.lsPaper = 'Blue' seen = {d.lsPaper, #d:items('lsPaper')}", true, 7, "{\"Blue\", 3}"},
        {"d.vSize = 'middling' seen = d.vSize", true, 7, "\"middling\""},
        // By hand: the field that has the keys first, a mnemonic, Tab, Escape.
        {"d:type('34') d:key('return')", true, 34, "nil"},
        {"d:key('n', 'option') d:type('Ad') d:key('z', 'option') d:type('a') d:key('tab', 'shift') d:type('5') seen = "
         "d.vName d:key('return')",
         true, 5, "\"Ada\""},
        {"d:key('escape')", false, 7, "nil"},
    };
    for (const auto& [answer, accepted, count, shows] : cases) {
        // Clears seen first, or a row that doesn't set it would show the value of an earlier one.
        // The function runs only inside DoModal.
        Run(std::string("seen = nil host.answer(function(d) ") + answer + " end)");
        OrderDialog dialog;
        EXPECT_EQ(dialog.DoModal(), accepted) << answer;
        EXPECT_EQ(Show("seen"), shows) << answer;
        EXPECT_EQ(dialog.count, count) << answer;
    }
}

TEST_F(DialogTest, ChangesItsLists) {
    struct ListDialog : VDialQo {
        ListDialog() : VDialQo(nullptr, "order") {}
        bool LoadValues() override {
            // Items are numbered from 1. Red and Blue go, and Green moves up to number 1, where
            // the next line reads it.
            DeleteObjectListItems("lsPaper", 1, 2);
            GetArrayItemText("lsPaper", 1, left);
            // A disabled field can't get the keys by its mnemonic, so the typed Ada doesn't arrive
            // and the program reads an empty name.
            SetObjectEnterable("vName", false);
            return true;
        }
        VText left;
    } dialog;
    Run("seen = nil host.answer(function(d) seen = #d:items('lsPaper') d:key('n', 'option') d:type('Ada') name = "
        "d.vName end)");
    EXPECT_TRUE(dialog.DoModal());
    EXPECT_EQ(dialog.left.ToUTF8(), "Green");
    EXPECT_EQ(Show("seen"), "1");
    EXPECT_EQ(Show("name"), "\"\"");
}

TEST_F(DialogTest, HearsOfEachChangeOnce) {
    Run("host.answer(function(d) d.vName = 'Ada' d['+own'] = true d:click('butMore') d:type('!') end)");
    OrderDialog dialog;
    EXPECT_TRUE(dialog.DoModal());
    // The assignment to vName brings one DataChanged and then one ObjectEvent. The box +own, the
    // count that butMore raises in code and the typed ! bring none, and accepting ends with butOK.
    EXPECT_THAT(dialog.seen, ElementsAre("changed vName", "vName", "butMore", "butOK"));
}

TEST_F(DialogTest, MayLieOverAWindowAndKeepItsOwn) {
    const platform::Desktop& desktop = platform::Desktop::Current();
    VWindow parent(nullptr, {.bounds = {600, 400, 800, 600}}), other(nullptr, {.bounds = {0, 50, 100, 150}});
    for (VWindow* window : {&parent, &other}) window->SetVisible(true);

    Run("host.answer(function(d) d.vName = 'Ada' end)");
    OrderDialog dialog;
    // The second argument keeps the window after the dialog ends: it is hidden, but still found by
    // its reference.
    EXPECT_TRUE(dialog.DoModal(parent.GetWindowRef(), true));
    EXPECT_EQ(desktop.FindFrontWindow(), parent.GetDesktopWindow());
    platform::Window* const kept = desktop.FindWindow(dialog.GetWindowRef());
    ASSERT_TRUE(kept);
    EXPECT_FALSE(kept->IsVisible());
    EXPECT_TRUE(kept->GetBounds().Contains({700, 500}));

    kept->SetBounds({10, 60, 400, 500});
    Run("host.answer(function(d) seen = d.vName end)");
    // Without that argument the kept window is used once more, with Ada still in vName, and is
    // then gone: the reference is 0.
    EXPECT_TRUE(dialog.DoModal());
    EXPECT_EQ(Show("seen"), "\"Ada\"");
    EXPECT_EQ(dialog.GetWindowRef(), 0);
}

// From word to word down a page, it gives way once to each side, and not below a hand that is about to click again.
TEST_F(DialogTest, StaysWhereNextLinesCanBeSeen) {
    struct LinesDialog : VDialQo {
        LinesDialog() : VDialQo(nullptr, "order") {}
        bool LoadValues() override {
            const platform::Window& window = *platform::Desktop::Current().FindWindow(GetWindowRef());
            const int32_t bottom = gSystem->GetGreatestDevice(VRect(window.GetBounds())).GetBottom();
            for (VRect line{0, window.GetBounds().top + 50, 100, 20}; line.GetBottom() < bottom; line.top += 20) {
                KeepClearOf(line);
                const auto [left, top, right, end] = window.GetBounds();
                EXPECT_TRUE(line.GetBottom() <= top || line.top >= end) << line.top;
                // Notes a place only when the window has moved, so the size is 2 if it changes
                // sides once on the way down.
                if (tops.empty() || tops.back() != top) tops.push_back(top);
            }
            return true;
        }
        std::vector<int32_t> tops;
    } dialog;
    Run("host.answer(function() end)");
    EXPECT_TRUE(dialog.DoModal());
    EXPECT_EQ(dialog.tops.size(), 2);
}

// Without anybody to ask, and with an answer that isn't taken.
TEST_F(DialogTest, NeverHangs) {
    OrderDialog dialog;
    EXPECT_FALSE(dialog.DoModal());
    EXPECT_FALSE(dialog.WasShown());
    Run("host.answer(function(d) d.vCount = 13 end)");
    EXPECT_FALSE(dialog.DoModal());
    EXPECT_TRUE(dialog.WasShown());
    Run("host.answer(function(d) d.vCuont = 1 end)");
    EXPECT_FALSE(dialog.DoModal());
    // The misspelt name fails inside the answering function. DoModal returns false, and the
    // language keeps the error until it is taken.
    EXPECT_THAT(host.GetLanguage().TakeMethodError(), testing::HasSubstr("order has no object \"vCuont\""));
}
