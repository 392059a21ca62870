/*
 * Checks how a user's locale, a language number, a script, a keyboard and a Mac language are
 * mapped to each other, and how VKeyboardManager acts on it. The language tests set a locale or
 * pass a number and compare the answers. The keyboard tests run on a scripted keyboard with three
 * layouts, where selecting a language changes the current layout if a matching one is installed.
 * The last test reads the table of word characters straight from the current resource file.
 */
#include "host/VEngine.h"
#include "system/VIntlMgr.h"
#include "system/VLanguages.h"

#include "Platform/desktop/Events.h"
#include "Platform/desktop/Keyboard.h"
#include "Platform/desktop/Locale.h"
#include "Platform/files/Resources.h"

#include <gtest/gtest.h>

using namespace oldpack;

TEST(Language, IsTheUsersAsFarAsItIsKnown) {
    // The locale belongs to the whole process, so it is put back at the end for the tests that
    // follow.
    const std::string before = platform::UserLocale();
    struct Case {
        const char* locale;
        int32_t language;
        int16_t script;
    };
    // An empty or unknown locale gives 1033. A region without an entry of its own falls back on
    // one language number, as de_AT on 1031. The modifier counts too: sr_RS is script 7, with
    // @latin it is script 29.
    const Case cases[] = {{"", 1033, 0},
                          {"C.UTF-8", 1033, 0},
                          {"de_AT.UTF-8", 1031, 0},
                          {"ja_JP", 1041, 1},
                          {"pt_BR.UTF-8", 2070, 0},
                          {"es_MX", 3082, 0},
                          {"zh_TW", 1028, 2},
                          {"zh_CN", 2052, 25},
                          {"sr_RS.UTF-8", 3098, 7},
                          {"sr_RS.UTF-8@latin", 2074, 29},
                          {"nn_NO", 1044, 0},
                          {"he_IL", 1037, 5},
                          {"tlh", 1033, 0}};
    for (const Case& c : cases) {
        platform::SetUserLocale(c.locale);
        EXPECT_EQ(SystemLanguage(), c.language) << c.locale;
        EXPECT_EQ(SystemScript(), c.script) << c.locale;
    }
    platform::SetUserLocale(before);
}

TEST(Language, GoesWithScriptKeyboardAndMacLanguage) {
    // Starts with a value that is no script, so the check of 0 proves that the call has written
    // it.
    int16_t script = -1, layout = 0;
    EXPECT_TRUE(ScriptForLanguage(2060, script)); // Belgian French
    EXPECT_EQ(script, 0);
    EXPECT_TRUE(KeyboardForLanguage(2060, layout));
    EXPECT_EQ(layout, 6);
    EXPECT_FALSE(ScriptForLanguage(0x3FF, script));
    EXPECT_EQ(LanguageForScript(0), 1033);
    EXPECT_EQ(LanguageForScript(7), 1049);
    EXPECT_EQ(LanguageForScript(99), kNoLanguage);
    EXPECT_EQ(MacLanguageForLanguage(1034), 6);
    EXPECT_EQ(MacLanguageForLanguage(4105), 0);
    EXPECT_EQ(MacLanguageForLanguage(1071), kNoMacLanguage);
    EXPECT_EQ(ISOCodeForLanguageName("english - american"), "EN");
    EXPECT_EQ(ISOCodeForLanguageName("Elvish"), "");
}

// Replaces the process's keyboard by one with known layouts for each test. The destructor puts
// back a scripted keyboard without them and the host's entry, which a test may have exchanged.
class Keyboards : public testing::Test {
protected:
    Keyboards() { platform::Keyboard::SetCurrent(std::make_unique<platform::ScriptedKeyboard>(kLayouts)); }
    ~Keyboards() override {
        platform::Keyboard::SetCurrent(std::make_unique<platform::ScriptedKeyboard>());
        QoCallEx = fHost;
    }

    static inline const std::vector<platform::KeyboardLayout> kLayouts = {
        {u"U.S.", 0}, {u"Spanish", 8}, {u"Dvorak", 77}};
    std::u16string Layout() const { return platform::Keyboard::Current().Layout().name; }

    VKeyboardManager fKeyboards;
    // Read when the fixture is built, before the test's body can change QoCallEx.
    const QoCallExEntry fHost = QoCallEx;
};

TEST_F(Keyboards, FollowTheLanguage) {
    fKeyboards.BuildDefaultKeyboards(false);
    EXPECT_EQ(fKeyboards.GetSettings().keyboards.size(), 105u);
    EXPECT_TRUE(fKeyboards.SelectKeyboard(1034, false));
    EXPECT_EQ(Layout(), u"Spanish");
    // The result says whether the layout was switched, not whether it is right. Passing true
    // selects it even when it is in use.
    EXPECT_FALSE(fKeyboards.SelectKeyboard(1034, false)); // it is in use already
    EXPECT_TRUE(fKeyboards.SelectKeyboard(1034, true));
    EXPECT_FALSE(fKeyboards.SelectKeyboard(1052, false)); // has no layout
    EXPECT_FALSE(fKeyboards.SelectKeyboard(1036, false)); // has one that this machine lacks
    EXPECT_EQ(Layout(), u"Spanish");
    // The language asked for is remembered though its layout was not found, so language and layout
    // can differ here.
    EXPECT_EQ(fKeyboards.GetCurrentLanguage(), 1036);
    EXPECT_TRUE(fKeyboards.SelectKeyboard(0, false)); // the default manager's
    EXPECT_EQ(Layout(), u"U.S.");
}

TEST_F(Keyboards, ComeFromTheHost) {
    static int givenBack = 0;
    // The host fails the older call, so the manager has to ask for the object instead, and must
    // hand that same pointer back when done. The data and the counter are static, so they outlive
    // the call and need no capture.
    QoCallEx = [](int16_t selector, QoCallExBlock* block) {
        static const QoKeyboard row{u"", 77, 1036, u"DC_FRENCH", VKeyboardInfo::kByNumber};
        static QoKeyboards keyboards{2, 1, 1036, 1, &row};
        block->error = selector == kQoGetKeyboards ? -1 : 0; // an older host
        if (selector == kQoGetKeyboardsObject) block->pointer = &keyboards;
        if (selector == kQoReleaseKeyboards && block->pointer == &keyboards) givenBack++;
        return 0;
    };
    fKeyboards.InitKeyboards();
    EXPECT_EQ(fKeyboards.GetSettings().selectedLanguage, 1036);
    EXPECT_EQ(givenBack, 1);
    // The host's row is found by its number, 77, which is the layout named Dvorak here. Spanish is
    // installed too, but the host's list has no row for 1034, so selecting it fails below.
    EXPECT_TRUE(fKeyboards.SelectKeyboard(1036, false));
    EXPECT_EQ(Layout(), u"Dvorak");
    EXPECT_FALSE(fKeyboards.SelectKeyboard(1034, false));
}

TEST_F(Keyboards, TranslateKeys) {
    struct Case {
        uint16_t what, modifiers;
        int32_t message;
        UniChar character;
    };
    constexpr uint16_t kDown = 3, kUp = 4, kRepeat = 5;
    // The key's number is in the second byte of the message: 0x0C00 is key 0x0C, a q. Caps lock
    // does not act as shift on the digit key 0x13, control turns a letter into its control
    // character, 3 for C, and a repeat counts as a press. A release, a modifier key by itself, or
    // a message with only its low byte set yields no character.
    const Case cases[] = {{kDown, 0, 0x0C00, u'q'},
                          {kRepeat, platform::kShiftModifier, 0x1300, u'@'},
                          {kDown, platform::kCapsLockModifier, 0x1300, u'2'},
                          {kDown, platform::kControlModifier, 0x0800, 3},
                          {kDown, 0, 0x3100, u' '},
                          {kDown, 0, 0x7B00, 28},
                          {kDown, 0, 0x3800, 0},
                          {kUp, 0, 0x0C00, 0},
                          {kDown, 0, 0x5C, 0}};
    for (const Case& c : cases) {
        QoEventRecord event;
        event.what = c.what;
        event.modifiers = c.modifiers;
        event.message = c.message;
        // Cleared for each row, so a refused key must also leave the character at 0.
        UniChar character = 0;
        EXPECT_EQ(fKeyboards.TranslateKey(event, character), c.character != 0) << c.message;
        EXPECT_EQ(character, c.character) << c.message;
    }
}

TEST(Language, WordCharactersAreAsPeopleSeeThem) {
    const auto tables = platform::ResourcesOf(platform::CurrentResourceFile())->OfType("UchA"_code);
    ASSERT_EQ(tables.size(), 1u);
    const std::string& bits = tables[0]->data;
    ASSERT_EQ(bits.size(), 8192u);
    // One bit for each of the 65536 characters makes 8192 bytes. For a, number 97, it is bit 1 of
    // byte 12.
    const auto isWord = [&](char16_t c) { return (bits[c >> 3] >> (c & 7) & 1) != 0; };
    // The apostrophes, the combining accent and half of a surrogate pair count as parts of words;
    // otherwise a word would be split at them.
    for (char16_t c : std::u16string_view(u"aZ5éßЖ漢か\u0301'’\xD83D")) EXPECT_TRUE(isWord(c)) << int(c);
    for (char16_t c : std::u16string_view(u" \t\r.,-–«»\"@\u00A0\u2003。")) EXPECT_FALSE(isWord(c)) << int(c);
}
