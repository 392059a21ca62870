/*
 * Keeps the one keyboard that the program asks, a scripted one until another is set, and turns key
 * numbers into characters by table. Translate looks them up in two strings of equal length and
 * leaves the numbers beyond these to NavigationKey. Selecting a layout changes which one is
 * reported, not what the keys type.
 */
#include "Platform/desktop/Keyboard.h"

#include "Platform/desktop/Events.h"

#include <algorithm>
#include <string_view>

namespace platform {

static std::unique_ptr<Keyboard>& Instance() {
    static std::unique_ptr<Keyboard> keyboard = std::make_unique<ScriptedKeyboard>();
    return keyboard;
}

Keyboard& Keyboard::Current() { return *Instance(); }
// Destroys the keyboard before it, so no reference from Current may be used after this.
void Keyboard::SetCurrent(std::unique_ptr<Keyboard> inKeyboard) { Instance() = std::move(inKeyboard); }

bool ScriptedKeyboard::SelectLayout(const KeyboardLayout& inLayout) {
    const auto found = std::find(fLayouts.begin(), fLayouts.end(), inLayout);
    if (found == fLayouts.end()) return false;
    fCurrent = size_t(found - fLayouts.begin());
    return true;
}

// By the key's number; a blank stands for a key that types nothing.
static constexpr std::string_view kPlain = "asdfhgzxcv bqweryt123465=97-80]ou[ip\rlj'k;\\,/nm.\t `\b \x1B           "
                                           ". * + \x1B   /\x03 -  =01234567 89";
static constexpr std::string_view kShifted = "ASDFHGZXCV BQWERYT!@#$^%+(&_*)}OU{IP\rLJ\"K:|<?NM>\t ~\b \x1B           "
                                             ". * + \x1B   /\x03 -  =01234567 89";
static_assert(kPlain.size() == 93 && kShifted.size() == kPlain.size());

static char16_t NavigationKey(uint8_t inKey) {
    static constexpr std::pair<uint8_t, char16_t> kKeys[] = {
        {kHelpKey, 5},      {kHomeKey, 1},  {kPageUpKey, 11}, {kDeleteKey, 127}, {kEndKey, 4},
        {kPageDownKey, 12}, {kLeftKey, 28}, {kRightKey, 29},  {kDownKey, 31},    {kUpKey, 30}};
    for (const auto& [key, character] : kKeys)
        if (key == inKey) return character;
    return 0;
}

char16_t ScriptedKeyboard::Translate(uint8_t inKey, uint16_t inModifiers) {
    if (inKey >= kPlain.size()) return NavigationKey(inKey);
    const char plain = kPlain[inKey];
    // Only the space bar, 49, types its blank; the command key, 55, has one too and types nothing.
    if (plain == ' ' && inKey != kSpaceKey) return 0;
    const bool isLetter = plain >= 'a' && plain <= 'z';
    // The low five bits make the control character: c is 0x63 and gives 3.
    if (isLetter && inModifiers & kControlModifier) return char16_t(plain & 0x1F);
    // Caps lock counts for letters alone: with it, a gives A, but 1 stays 1.
    const bool shifted = inModifiers & kShiftModifier || (isLetter && inModifiers & kCapsLockModifier);
    return char16_t((shifted ? kShifted : kPlain)[inKey]);
}

} // namespace platform
