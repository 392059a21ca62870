/*
 * Checks how keyboard shortcuts are read from a resource and matched with key presses. The fixture
 * builds a resource file in a memory block, from which LoadShortcuts fills a list, and releases
 * both afterwards. The remaining tests make key switches directly or from platform events and
 * compare their key codes and modifiers.
 */
#include "controls/VKeySwitch.h"
#include "core/VMemoryMgr.h"
#include "system/VMemResFile.h"

#include "Platform/desktop/Events.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

class Shortcuts : public testing::Test {
protected:
    ~Shortcuts() override {
        // The list's own destructor leaves its objects allocated, so they are deleted here; false
        // means they are not kept.
        shortcuts.DestroyAll(false);
        gMemory->DisposeHandle(image);
    }

    void Load(const std::string& inResource) {
        VMemResFile file(image, true);
        file.AddResource("XKEY"_code, 128, nullptr, inResource.data(), uint32_t(inResource.size()));
        LoadShortcuts(shortcuts, file, 128);
        // A missing resource must leave the list as the previous call filled it.
        LoadShortcuts(shortcuts, file, 129); // isn't there
    }

    VBlockID image = gMemory->NewHandle();
    VChainListPtrOf<VShortcut*> shortcuts;
};

} // namespace

TEST_F(Shortcuts, LoadAsFarAsTheDataGo) {
    // The count says 5, but the 14 bytes after it hold two records of six (four for the command,
    // then key and flags) and a remainder of two, which is dropped.
    Load(std::string("\0\5\0\0\1\2S\x98\0\0\0\7A\x46\0\0", 16));
    ASSERT_EQ(shortcuts.GetCount(), 2);
    const VShortcut& save = *shortcuts.GetFirst();
    EXPECT_EQ(save.GetCommand(), 0x102);
    EXPECT_EQ(save.GetKeyCode(), 'S');
    EXPECT_EQ(save.GetModifiers(), VKeySwitch::kCommand | VKeySwitch::kCommandCounts);
    EXPECT_TRUE(save.Toggles());
    EXPECT_EQ(shortcuts.GetLast()->GetModifiers(),
              VKeySwitch::kOption | VKeySwitch::kOptionCounts | VKeySwitch::kShiftCounts);
    EXPECT_FALSE(shortcuts.GetLast()->Toggles());

    // A count of 0 empties the list: loading replaces what was there.
    Load(std::string("\0\0", 2));
    EXPECT_TRUE(shortcuts.IsEmpty());
}

TEST(KeySwitches, MatchByTheModifiersThatCount) {
    const VKeySwitch plain(0, 'S', false, false, false), command(0, 'S', true, false, false);
    const VKeySwitch commandShift(0, 'S', true, false, true), other(0, 'T', true, false, false);
    VShortcut shortcut(1, 'S', true, false, false, false);
    // Command is set in the shortcut but doesn't count yet, so a bare S matches.
    EXPECT_TRUE(shortcut.Matches(plain));
    EXPECT_FALSE(shortcut.Matches(other));
    shortcut.SetModifiers(shortcut.GetModifiers() | VKeySwitch::kCommandCounts);
    EXPECT_FALSE(shortcut.Matches(plain));
    EXPECT_TRUE(shortcut.Matches(commandShift));
    EXPECT_TRUE(command.Matches(shortcut));
}

TEST(KeySwitches, ComeFromKeyEvents) {
    constexpr uint8_t kReturn = 36, kF5 = 96, kKeypad7 = 89;
    const VKeySwitch key = VKeySwitch::FromEvent(u'\r', kReturn, platform::kShiftModifier);
    EXPECT_EQ(key.GetCharacter(), 0);
    EXPECT_EQ(key.GetKeyCode(), kReturnKey);
    EXPECT_EQ(key.GetModifiers(), VKeySwitch::kShift);
    EXPECT_EQ(VKeySwitch::FromEvent(u'é', 0, 0).GetMacChar(), 0x8E);
    VStr<31> name;
    VKeySwitch::FromEvent(u'7', kKeypad7, 0).GetKeyName(name);
    EXPECT_EQ(name.ToUTF8(), "7");
    VShortcut(1, uint8_t(VKeySwitch::FromEvent(0, kF5, 0).GetKeyCode()), true, false, true, false).GetText(name);
    EXPECT_EQ(name.ToUTF8(), "Ctrl+Shift+F5");
}
