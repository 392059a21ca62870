/*
 * Tests the system object: file kinds, extensions, clicks, fonts, screens, the mouse, alerts and
 * random numbers, and also which input document may talk to the desktop. SystemTest supplies a
 * resource file in memory, which a test makes visible to the system through the global
 * gPlugInResFile. DesktopTest puts a scripted desktop in place, to which events are posted before
 * the system asks for them. Both fixtures set the globals they touch again at the end.
 */
#include "system/VSystem.h"

#include "Host/StandInHost.h"
#include "Platform/Bytes.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "core/VMemoryMgr.h"
#include "system/VMemResFile.h"
#include "system/VTSMTEDoc.h"

#include <gmock/gmock.h>

#include <set>

using namespace oldpack;
using platform::Desktop;
using platform::Event;
using testing::ElementsAre;

namespace {

// A system object of its own, with resources of its own.
class SystemTest : public testing::Test {
protected:
    ~SystemTest() override {
        // The pointer may lead to this test's own resources, which end with it.
        gPlugInResFile = fPlugInFile;
        gMemory->DisposeHandle(fImage);
    }

    // Count and lengths go into one byte each, so there is room for 255 texts of up to 255 bytes.
    void AddStrings(int16_t inID, const std::vector<std::string>& inTexts) {
        std::string list{char(0), char(inTexts.size())};
        for (const std::string& text : inTexts) list += char(text.size()) + text;
        resources.AddResource("STR#"_code, inID, nullptr, list.data(), uint32_t(list.size()));
    }

private:
    VResourceFile* fPlugInFile = gPlugInResFile;
    // Has to stand before resources, which is built from it: members are made in the order of
    // their declaration.
    VBlockID fImage = gMemory->NewHandle();

protected:
    VMemResFile resources{fImage, true};
    VSystem system;
};

class FileKindTest : public SystemTest {
protected:
    FileKindTest() {
        const struct {
            VCode kind, type, extension;
            uint16_t flags;
        } kinds[] = {
            {"vrgo"_code, "VERG"_code, ".vgo"_code, 0}, {"vrgs"_code, "VERG"_code, "vgs "_code, 0x8000},
            {"rtf "_code, "RTF "_code, "RTF "_code, 0}, {"text"_code, "TEXT"_code, "TXT "_code, 0},
            {"html"_code, "TEXT"_code, "htm "_code, 0},
        };
        std::string map(2 + 14 * std::size(kinds), 0);
        // The loader has to stop at the end of the data, after five records of 14 bytes.
        platform::PutU16(map.data(), 1000); // more than there are
        char* record = map.data() + 2;
        for (const auto& kind : kinds) {
            platform::PutU32(record, kind.kind);
            platform::PutU32(record + 4, kind.type);
            platform::PutU32(record + 8, kind.extension);
            platform::PutU16(record + 12, kind.flags);
            record += 14;
        }
        resources.AddResource("FMAP"_code, 128, nullptr, map.data(), uint32_t(map.size()));
        // Must come before the map is loaded, as LoadFileKindMap is not told where to look.
        gPlugInResFile = &resources;
        system.LoadFileKindMap();
    }
};

} // namespace

TEST_F(FileKindTest, KindsStandForTypesAndExtensions) {
    EXPECT_EQ(system.GetMacKindFromVirtualKind("vrgs"_code), "VERG"_code);
    EXPECT_EQ(system.GetKindCodeFromVirtualKind("vrgo"_code), "VGO\0"_code);
    EXPECT_TRUE(system.IsStationeryKind("vrgs"_code));
    EXPECT_FALSE(system.IsKnownKind("none"_code));
    EXPECT_EQ(system.GetMacKindFromVirtualKind("none"_code), 0u);
    EXPECT_EQ(system.GetMacKindFromVirtualKind("????"_code), "????"_code);

    const struct {
        VCode type;
        bool stationery;
        const char* name;
        VCode kind;
    } files[] = {
        {"VERG"_code, false, "a.vgo", "vrgo"_code}, {"VERG"_code, true, "a.vgo", "vrgs"_code},
        {"TEXT"_code, false, "a.txt", "text"_code}, {"TEXT"_code, false, "a.htm", "html"_code},
        {"TEXT"_code, true, "a.htm", "TEXT"_code},  {"TEXT"_code, false, "README", "TEXT"_code},
        {"none"_code, false, "a.txt", 0},           {"????"_code, false, "a.txt", "????"_code},
    };
    for (const auto& file : files) {
        const VStr<63> name(file.name);
        EXPECT_EQ(system.GetVirtualKindFromMacKind(file.type, file.stationery, &name), file.kind) << file.name;
    }
}

TEST_F(FileKindTest, MadeUpKindsAreNeverGivenTwice) {
    std::set<VCode> made;
    for (int i = 0; i < 3000; i++) {
        const VCode kind = system.RegisterMacType("PNGf"_code);
        made.insert(kind);
        // Half of the kinds are given back at once, and still their codes must not be used again.
        if (i % 2) system.UnregisterKind(kind);
    }
    EXPECT_EQ(made.size(), 3000u);
    const VCode kind = system.RegisterFileKind(".png"_code);
    EXPECT_EQ(system.GetKindCodeFromVirtualKind(kind), "PNG\0"_code);
    system.UnregisterKind(kind);
    EXPECT_FALSE(system.IsKnownKind(kind));
}

// The extension is what follows the last dot, in capitals and filled up with zeros. More than four
// characters, or none, give 0.
TEST_F(SystemTest, ReadsExtensionsFromNames) {
    const std::pair<const char*, VCode> names[] = {
        {"report.rtf", "RTF\0"_code},
        {"archive.tar.gz", "GZ\0\0"_code},
        {"README", 0},
        {"name.", 0},
        {"page.html", "HTML"_code},
        {"page.xhtml", 0},
        {"a.1.md", "MD\0\0"_code},
        {"", 0},
    };
    for (const auto& [name, code] : names) EXPECT_EQ(system.GetExtensionCode(VStr<63>(name)), code) << name;
}

TEST_F(SystemTest, TakesTheWordsForTruthFromTheResources) {
    AddStrings(9003, {"falsch", "wahr"});
    gPlugInResFile = &resources;
    VText word;
    system.GetBooleanWord(word, true);
    EXPECT_EQ(word.ToUTF8(), "wahr");
    system.GetBooleanWord(word, false);
    EXPECT_EQ(word.ToUTF8(), "falsch");
}

TEST_F(SystemTest, ClicksCountWhileTheyAreNearAndQuick) {
    const int32_t quick = system.GetDoubleClickTime() - 1;
    int64_t when = system.GetTicks();
    EXPECT_EQ(system.IsMultipleClick({10, 10}, when, false), 1);
    EXPECT_EQ(system.IsMultipleClick({12, 8}, when += quick, false), 2);
    // With true the answer is 0 and the count does not go up, so the next click is the third.
    EXPECT_EQ(system.IsMultipleClick({12, 8}, when += quick, true), 0);
    EXPECT_EQ(system.IsMultipleClick({12, 8}, when, false), 3);
    // Three to the right is too far, while the two in each direction above were near enough. In
    // the line below, a click exactly one double-click time later is too late.
    EXPECT_EQ(system.IsMultipleClick({15, 8}, when, false), 1);
    EXPECT_EQ(system.IsMultipleClick({15, 8}, when + quick + 1, false), 1);
}

TEST_F(SystemTest, FontsGoByNameAndNumber) {
    VArrayString& names = system.GetFontNames();
    system.ActivateFonts();
    ASSERT_GT(names.GetCount(), 3);
    for (int32_t i = 1; i <= names.GetCount(); i++) {
        const VString& name = *names.GetStringRef(i);
        // Strictly ascending, so no name may appear twice either.
        EXPECT_TRUE(i == 1 || names.GetStringRef(i - 1)->CompareText(name) < 0) << name.ToUTF8();
        VText back;
        system.GetFontName(system.GetFontNumber(name), back);
        EXPECT_EQ(back.ToUTF8(), name.ToUTF8());
    }
    VText text;
    system.GetFontName(0, text);
    EXPECT_GT(names.Find(text), 0);
    // A font that is not in the list must still get a number that leads back to its name.
    const VText missing(u"Garamond Ж");
    system.GetFontName(system.GetFontNumber(missing), text);
    EXPECT_EQ(text.ToUTF8(), missing.ToUTF8());
}

// A screen to the right of the main one, and a person who clicks.
class DesktopTest : public SystemTest {
protected:
    DesktopTest() {
        Desktop::SetCurrent(std::make_unique<platform::ScriptedDesktop>());
        // Given as left, top, right and bottom, whereas VRect takes a width and a height: the
        // second screen is VRect(1000, 100, 500, 400).
        desktop().SetScreens({{0, 0, 1000, 800}, {1000, 100, 1500, 500}});
    }
    ~DesktopTest() override { Desktop::SetCurrent(std::make_unique<platform::ScriptedDesktop>()); }

    static platform::ScriptedDesktop& desktop() { return static_cast<platform::ScriptedDesktop&>(Desktop::Current()); }

    // Takes the event off the queue again, so that the press already lies in the past when the
    // test asks about the button.
    void Press(Event inPress) {
        desktop().Post(inPress);
        Event taken;
        ASSERT_TRUE(desktop().NextEvent(taken, 0));
    }
};

TEST_F(DesktopTest, KnowsWhichScreenShowsWhat) {
    const VRect main(0, 0, 1000, 800), other(1000, 100, 500, 400);
    EXPECT_EQ(system.GetMainScreenRect(), main);
    EXPECT_EQ(system.GetGreatestDevice({900, 200, 200, 50}), main); // as much on either
    // One step further right leaves 99 columns on the main screen and 101 on the other.
    EXPECT_EQ(system.GetGreatestDevice({901, 200, 200, 50}), other);
    EXPECT_EQ(system.GetGreatestDevice({-500, -500, 10, 10}), main);
    // The margins are left, top, right and bottom: 500 - 1 - 3 = 496 wide and 400 - 22 - 4 = 374
    // high.
    EXPECT_EQ(system.GetWindowScreenRect({1100, 200, 50, 50}, {1, 22, 3, 4}), VRect(1001, 122, 496, 374));

    VRect bounds;
    EXPECT_TRUE(system.GetDesktopBounds(bounds));
    EXPECT_EQ(bounds, VRect(0, 0, 1500, 800));
    // The second point lies within the bounds of the whole desktop but on neither screen: x = 1000
    // is just past the main one, and y = 99 just above the other.
    const VPoint inside(1000, 100), outside(1000, 99);
    EXPECT_TRUE(system.GetDesktopBounds(bounds, &inside));
    EXPECT_EQ(bounds, other);
    EXPECT_FALSE(system.GetDesktopBounds(bounds, &outside));
    EXPECT_EQ(bounds, VRect());
    EXPECT_EQ(system.GetScreenHeight(&inside), 400);
    EXPECT_EQ(system.GetScreenWidth(&inside), 500);
}

TEST_F(DesktopTest, ALoopSeesTheMouseUntilAfterItsRelease) {
    Press({.kind = Event::kMouseDown});
    desktop().Post({.kind = Event::kMouseMoved, .where = {20, 0}});
    desktop().Post({.kind = Event::kMouseUp, .where = {30, 0}});
    std::vector<int32_t> seen;
    while (system.StillDown(true)) seen.push_back(system.GetGlobalMouse().x);
    // The release still gives the loop one pass, with the place where it happened, and the call
    // after that ends it.
    EXPECT_THAT(seen, ElementsAre(20, 30));
}

TEST_F(DesktopTest, AControlClickIsOneOfTheSecondaryButton) {
    const struct {
        Event press;
        bool primary, secondary; // while a loop waits
    } presses[] = {
        {{.kind = Event::kMouseDown}, true, false},
        {{.kind = Event::kMouseDown, .modifiers = platform::kControlModifier}, false, true},
        {{.kind = Event::kMouseDown, .secondary = true}, false, true},
    };
    for (const auto& c : presses) {
        Press(c.press);
        // Without waiting, a control click still counts as the primary button; in the waiting
        // calls below it is the secondary one.
        EXPECT_EQ(system.EventButtonStillDown(false), !c.press.secondary);
        Event move = c.press;
        move.kind = Event::kMouseMoved;
        // One move for each of the two calls that wait.
        desktop().Post(move);
        desktop().Post(move);
        EXPECT_EQ(system.EventButtonStillDown(true), c.primary);
        EXPECT_EQ(system.EventSecondaryButtonStillDown(true), c.secondary);
        Event release = c.press;
        release.kind = Event::kMouseUp;
        Press(release);
        EXPECT_FALSE(system.EventButtonStillDown(false) || system.EventSecondaryButtonStillDown(false));
    }
}

TEST_F(DesktopTest, TheHostKnowsOfAColorPickerAndShowsAlerts) {
    uint32_t color = 0x112233;
    EXPECT_FALSE(system.PickColor(color));
    EXPECT_EQ(color, 0x112233u);
    desktop().AnswerColors([](uint32_t start) { return start + 1; });
    EXPECT_TRUE(system.PickColor(color));
    EXPECT_EQ(color, 0x112234u);

    AddStrings(200, {"", "Disk full."});
    system.AlertFromResource(resources, 200, 1);
    // The first text is empty and must not show an alert, so this is the only one that the host
    // has to report.
    system.AlertFromResource(resources, 200, 2);
    EXPECT_THAT(host::StandInHost::Current()->TakeAlerts(), ElementsAre(u"Disk full."));
}

TEST(InputDocument, LeavesTheInputMethodToTheOneThatIsActive) {
    struct Recorder : platform::ScriptedDesktop {
        void BeginTextInput(bool inOwnWindow) override { calls += inOwnWindow ? 'w' : 'i'; }
        void EndTextInput() override { calls += '.'; }
        std::string calls;
    };
    auto recorder = std::make_unique<Recorder>();
    // Stays valid after the move, since the desktop object itself does not move, but only until
    // another desktop replaces it at the end.
    const std::string& calls = recorder->calls;
    Desktop::SetCurrent(std::move(recorder));
    {
        VTSMTEDoc first(false), second(true);
        first.Activate();
        first.SetUseInputWindow(true, true);
        second.Activate();
        // The second document is active by now, so neither this nor the next call may reach the
        // desktop.
        first.Deactivate();
        first.SetUseInputWindow(false, true);
        EXPECT_EQ(calls, "iww");
    }
    // The second document was still active when it ended and closes the input once; the first one
    // adds nothing.
    EXPECT_EQ(calls, "iww.");
    Desktop::SetCurrent(std::make_unique<platform::ScriptedDesktop>());
}

TEST_F(SystemTest, RandomNumbersLieBelowTheMaximum) {
    std::set<int32_t> up, down;
    for (int i = 0; i < 1000; i++) {
        EXPECT_EQ(system.Random(5, 5), 5);
        up.insert(system.Random(0, 10));
        // With the bounds the wrong way round, the range keeps its length of ten but starts at the
        // first number: 10 to 19.
        down.insert(system.Random(10, 0));
        // The distance between these bounds, 4294967295, does not fit into 32 bits with a sign.
        EXPECT_GE(system.Random(INT32_MIN, INT32_MAX), INT32_MIN);
    }
    EXPECT_EQ(up, (std::set{0, 1, 2, 3, 4, 5, 6, 7, 8, 9}));
    EXPECT_EQ(down, (std::set{10, 11, 12, 13, 14, 15, 16, 17, 18, 19}));
}
