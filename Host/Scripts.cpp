/*
 * Turns clicks, named keys and text into events and posts them to the scripted desktop. PressKey
 * and TypeText look up a key code and leave the pair of events to PostKey, while ClickAt posts its
 * own. PressKey and ClickAt end with ReleaseModifiers, so that no modifier stays held for what
 * comes next. Everything is posted through Script, which throws when the desktop isn't a scripted
 * one.
 */
#include "Host/Scripts.h"

#include "Platform/desktop/Keyboard.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <sstream>

namespace host {

using platform::Desktop;
using platform::Event;

platform::ScriptedDesktop& Script() {
    auto* const desktop = dynamic_cast<platform::ScriptedDesktop*>(&Desktop::Current());
    if (!desktop) throw ProgramError("a person gives the input here");
    return *desktop;
}

// Names are separated by white space and must match exactly. None or nil gives 0, "command shift"
// gives both bits, and a name given twice changes nothing.
uint16_t ReadModifiers(lua_State* lua, int index) {
    static constexpr std::pair<std::string_view, platform::Modifier> kNames[] = {
        {"command", platform::kCommandModifier},
        {"shift", platform::kShiftModifier},
        {"option", platform::kOptionModifier},
        {"control", platform::kControlModifier},
    };
    std::istringstream names(lua_isnoneornil(lua, index) ? "" : ReadBytes(lua, index));
    uint16_t modifiers = 0;
    for (std::string name; names >> name;) {
        const auto* found = std::ranges::find(kNames, name, [](const auto& known) { return known.first; });
        if (found == std::end(kNames))
            throw ProgramError("there is no modifier " + name + ", only command, shift, option and control");
        modifiers |= found->second;
    }
    return modifiers;
}

// The key that types a character, and whether it does so with the shift key.
static std::pair<uint8_t, bool> FindKey(char16_t typed) {
    for (const uint16_t modifiers : {uint16_t(0), uint16_t(platform::kShiftModifier)})
        for (uint8_t key = 0; key < 128; key++)
            if (platform::Keyboard::Current().Translate(key, modifiers) == typed) return {key, modifiers != 0};
    // All 128 keys were tried plain and then with shift. The event that TypeText posts still
    // carries the character as its text.
    return {platform::kUnknownKey, false}; // an input method would type it
}

// Key down and key up carry the same text and the same place, that of the mouse at the time of
// posting.
static void PostKey(uint8_t key, const std::u16string& text, uint16_t modifiers) {
    const platform::Point mouse = Desktop::Current().Input().mouse;
    for (const Event::Kind kind : {Event::kKeyDown, Event::kKeyUp})
        Script().Post({.kind = kind, .where = mouse, .modifiers = modifiers, .key = key, .text = text});
}

// No name here is a single character, so in PressKey one character always means itself.
static constexpr std::pair<std::string_view, uint8_t> kKeyNames[] = {
    {"return", platform::kReturnKey}, {"tab", platform::kTabKey},
    {"space", platform::kSpaceKey},   {"backspace", platform::kBackspaceKey},
    {"escape", platform::kEscapeKey}, {"enter", platform::kEnterKey},
    {"help", platform::kHelpKey},     {"home", platform::kHomeKey},
    {"pageup", platform::kPageUpKey}, {"delete", platform::kDeleteKey},
    {"end", platform::kEndKey},       {"pagedown", platform::kPageDownKey},
    {"left", platform::kLeftKey},     {"right", platform::kRightKey},
    {"down", platform::kDownKey},     {"up", platform::kUpKey},
    {"f1", platform::kF1Key},         {"f2", platform::kF2Key},
    {"f3", platform::kF3Key},         {"f4", platform::kF4Key},
    {"f5", platform::kF5Key},         {"f6", platform::kF6Key},
    {"f7", platform::kF7Key},         {"f8", platform::kF8Key},
    {"f9", platform::kF9Key},         {"f10", platform::kF10Key},
    {"f11", platform::kF11Key},       {"f12", platform::kF12Key},
};

// Lets the keys go one after the other, each event with the modifiers that are still held. For
// command and shift, command goes up with shift left, then shift goes up with 0.
void ReleaseModifiers(platform::Point mouse, uint16_t modifiers) {
    static constexpr std::pair<platform::Modifier, uint8_t> kKeys[] = {
        {platform::kCommandModifier, platform::kCommandKey},
        {platform::kShiftModifier, platform::kShiftKey},
        {platform::kOptionModifier, platform::kOptionKey},
        {platform::kControlModifier, platform::kControlKey}};
    for (const auto& [modifier, key] : kKeys) {
        if (!(modifiers & modifier)) continue;
        modifiers &= uint16_t(~modifier);
        Script().Post({.kind = Event::kKeyUp, .where = mouse, .modifiers = modifiers, .key = key});
    }
}

void PressKey(const std::string& name, uint16_t modifiers) {
    const auto named = std::ranges::find(kKeyNames, name, [](const auto& key) { return key.first; });
    const std::u16string typed = platform::ToUTF16(name);
    // The size counts UTF-16 units, so an empty name is refused, and so is a character that takes
    // two of them.
    if (named == std::end(kKeyNames) && typed.size() != 1) throw ProgramError("there is no key " + name);
    // Whether FindKey needed shift is dropped: the modifiers given by the caller alone decide what
    // the key types.
    const uint8_t key = named == std::end(kKeyNames) ? FindKey(typed[0]).first : named->second;
    const char16_t character = platform::Keyboard::Current().Translate(key, modifiers);
    // A key that types nothing is posted with an empty text, not with a null character.
    PostKey(key, character ? std::u16string(1, character) : std::u16string(), modifiers);
    ReleaseModifiers(Desktop::Current().Input().mouse, modifiers);
}

// The move comes first, so that the mouse is at the place before the button goes down. With
// control held it is a secondary click.
void ClickAt(platform::Point onDesktop, uint16_t modifiers) {
    const bool secondary = modifiers & platform::kControlModifier;
    for (const Event::Kind kind : {Event::kMouseMoved, Event::kMouseDown, Event::kMouseUp})
        Script().Post({.kind = kind, .where = onDesktop, .modifiers = modifiers, .secondary = secondary});
    // The place is passed on because the events are only taken later, and the desktop's own mouse
    // may still be elsewhere.
    ReleaseModifiers(onDesktop, modifiers);
}

void TypeText(std::u16string_view text) {
    for (char16_t typed : text) {
        // The return key types a carriage return, so FindKey is asked for that and the text
        // carries it too.
        if (typed == u'\n') typed = u'\r';
        const auto [key, shift] = FindKey(typed);
        // Shift is only noted in the key's own events; no shift key is pressed, and so none needs
        // to be released.
        PostKey(key, std::u16string(1, typed), shift ? uint16_t(platform::kShiftModifier) : uint16_t(0));
    }
}

} // namespace host
