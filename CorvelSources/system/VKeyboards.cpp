/*
 * Keeps a table of keyboards by language and switches the platform's layout to suit. InitKeyboards
 * fills fSettings from the host, SelectKeyboard finds the row of a language there and SelectLayout
 * looks for its layout among the platform's. TranslateKey stands apart from the table and asks the
 * current platform keyboard for the character of a key event.
 */
#include "system/VKeyboards.h"

#include "host/VEngine.h"
#include "system/VIntlMgr.h"
#include "system/VLanguageTables.h"

#include "Platform/desktop/Keyboard.h"

#include <algorithm>

namespace oldpack {

// The second selector is tried only when the first call fails, so the host is asked for one form
// or the other.
void VKeyboardManager::InitKeyboards() {
    fSettings = {};
    if (!AskHost(kQoGetKeyboards)) AskHost(kQoGetKeyboardsObject);
}

// True when the host knows the service, whether it has keyboards to give or not.
bool VKeyboardManager::AskHost(int16_t inSelector) {
    if (!QoCallEx) return false;
    QoCallExBlock block;
    QoCallEx(inSelector, &block);
    if (block.error) return false;
    const auto* given = static_cast<const QoKeyboards*>(block.pointer);
    // An answer without data still counts as known, which keeps InitKeyboards from asking again.
    // Nothing has to be released then.
    if (!given) return true;

    // A string must not be built from a null pointer, so a missing text becomes an empty one.
    const auto text = [](const char16_t* characters) {
        return characters ? std::u16string(characters) : std::u16string();
    };
    fSettings.version = given->version;
    fSettings.enabled = given->enabled != 0;
    fSettings.selectedLanguage = given->selectedLanguage;
    for (int32_t i = 0; given->keyboards && i < given->count; i++) {
        const QoKeyboard& row = given->keyboards[i];
        fSettings.keyboards.push_back({text(row.layout), row.layoutNumber, row.language, text(row.name), row.lookUp});
    }
    // The built-in rows replace the host's, but its version, enabled flag and selected language
    // stay.
    if (given->version == -1 || fSettings.keyboards.empty()) BuildDefaultKeyboards(false);
    // The host's data may be given back only now that all texts have been copied.
    QoCallEx(kQoReleaseKeyboards, &block);
    return true;
}

void VKeyboardManager::BuildDefaultKeyboards(bool inTellHost) {
    fSettings.keyboards.clear();
    for (const VBuiltInKeyboard& row : kBuiltInKeyboards) {
        const std::string_view name = row.name;
        // A row without a layout name has nothing to search by; SelectLayout refuses it at once.
        const int16_t lookUp = *row.layout ? VKeyboardInfo::kByName : VKeyboardInfo::kNoLayout;
        fSettings.keyboards.push_back({row.layout, row.number, row.language, {name.begin(), name.end()}, lookUp});
    }
    if (!inTellHost || !QoCallEx) return;

    // These rows borrow the characters of fSettings.keyboards, so the table must not change before
    // the host call returns.
    std::vector<QoKeyboard> rows;
    for (const VKeyboardInfo& keyboard : fSettings.keyboards)
        rows.push_back({keyboard.layoutName.c_str(), keyboard.layoutNumber, keyboard.language, keyboard.name.c_str(),
                        keyboard.lookUp});
    QoKeyboards keyboards{fSettings.version, fSettings.enabled, fSettings.selectedLanguage, int32_t(rows.size()),
                          rows.data()};
    QoCallExBlock block;
    block.pointer = &keyboards;
    QoCallEx(kQoSetKeyboards, &block);
}

static bool SelectLayout(const VKeyboardInfo& inKeyboard) {
    if (inKeyboard.lookUp == VKeyboardInfo::kNoLayout) return false;
    platform::Keyboard& keyboard = platform::Keyboard::Current();
    // The list has to be held in a variable, because found points into it until the layout is
    // selected.
    const std::vector<platform::KeyboardLayout> layouts = keyboard.Layouts();
    const auto found = std::find_if(layouts.begin(), layouts.end(), [&](const platform::KeyboardLayout& layout) {
        return inKeyboard.lookUp == VKeyboardInfo::kByName ? layout.name == inKeyboard.layoutName
                                                           : layout.number == inKeyboard.layoutNumber;
    });
    return found != layouts.end() && keyboard.SelectLayout(*found);
}

bool VKeyboardManager::SelectKeyboard(int32_t inLanguage, bool inForce) {
    // 0 and -2 both stand for the language of gIntl, or 0 while there is no gIntl.
    if (inLanguage == 0 || inLanguage == -2) inLanguage = gIntl ? gIntl->GetLanguage() : 0;
    if (!fSettings.enabled || (inLanguage == fCurrentLanguage && !inForce)) return false;
    // Noted before the search, so a language without a keyboard is not looked up again until the
    // language changes or inForce is set.
    fCurrentLanguage = inLanguage;
    const auto keyboard = std::find_if(fSettings.keyboards.begin(), fSettings.keyboards.end(),
                                       [&](const VKeyboardInfo& row) { return row.language == inLanguage; });
    return keyboard != fSettings.keyboards.end() && SelectLayout(*keyboard);
}

bool VKeyboardManager::TranslateKey(const QoEventRecord& inEvent, UniChar& outChar) {
    constexpr uint16_t kKeyDown = 3, kAutoKey = 5;
    // The yen sign and the backslash of Japanese keyboards come without the number of their key.
    const uint32_t message = uint32_t(inEvent.message) & 0x7FFFFFFF;
    if (!inEvent.modifiers && (message == 0xB4 || message == 0x5C)) return false;
    if (inEvent.what != kKeyDown && inEvent.what != kAutoKey) return false;
    // The key number is in bits 8 to 15 of the message: 0x0C61 gives key 12. A key without a
    // character leaves outChar untouched.
    const UniChar character = platform::Keyboard::Current().Translate(uint8_t(inEvent.message >> 8), inEvent.modifiers);
    if (character) outChar = character;
    return character != 0;
}

} // namespace oldpack
