/*
 * Turns keyboard events into key switches, names keys for display, and compares and loads
 * shortcuts. An event becomes one or more switches, each with a character, a key code and modifier
 * bits. Shortcuts add "counts" bits, which say whether a modifier matters in Matches.
 */
#include "controls/VKeySwitch.h"

#include "Platform/Bytes.h"
#include "Platform/desktop/Events.h"
#include "system/VResourceFile.h"

#include <algorithm>

namespace oldpack {

constexpr int16_t kKeyNames = 9000;

VKeySwitch VKeySwitch::FromEvent(UniChar inTyped, uint8_t inKey, uint16_t inModifiers) {
    // Control characters are dropped, as the key code already tells which key it was. A character
    // of 0 thus means that nothing printable was typed.
    const bool isControl = inTyped < 0x20 || (inTyped >= 0x7F && inTyped <= 0x9F);
    return {isControl ? UniChar(0) : inTyped, uint16_t(VirtualKeyToKeyCode(inKey)),
            bool(inModifiers & platform::kCommandModifier), bool(inModifiers & platform::kOptionModifier),
            bool(inModifiers & platform::kShiftModifier)};
}

std::vector<VKeySwitch> VKeySwitch::AllFromEvent(const platform::Event& inEvent) {
    std::vector<VKeySwitch> keys;
    // One event can carry several characters, and each gets its own switch with the same key and
    // modifiers. With no text there is still one switch, so the result is never empty.
    for (const char16_t typed : inEvent.text) keys.push_back(FromEvent(typed, inEvent.key, inEvent.modifiers));
    if (keys.empty()) keys.push_back(FromEvent(0, inEvent.key, inEvent.modifiers));
    return keys;
}

void VKeySwitch::GetKeyName(VString& outName) const {
    outName.ClearText(false);
    // A nonzero answer is also the index of the name in the string list. Other codes are shown as
    // characters, with keypad codes mapped to digits first: kKeypad0 + 7 gives "7".
    if (const int32_t index = IsSpecialKey()) return gPlugInResFile->GetString(outName, kKeyNames, index);
    const bool isKeypad = fKeyCode >= kKeypad0 && fKeyCode <= kKeypad0 + 9;
    outName.AppendUniChar(isKeypad ? UniChar(u'0' + fKeyCode - kKeypad0) : fKeyCode);
}

uint8_t VKeySwitch::GetMacChar() const {
    uint8_t byte = 0;
    VStr<1>(std::u16string_view(&fCharacter, 1)).ToBytes(&byte, 1, kMacChars);
    return byte;
}

void VShortcut::GetText(VString& outText) const {
    outText.ClearText(false);
    const uint16_t modifiers[] = {kCommand, kOption, kShift};
    VStr<255> name;
    for (int32_t i = 0; i < 3; i++) {
        if (!(fModifiers & modifiers[i])) continue;
        // The names of Command, Option and Shift are strings 2, 3 and 4 of the list, in the order
        // of the array.
        gPlugInResFile->GetString(name, kKeyNames, i + 2);
        outText.AppendString(name);
        outText.AppendUniChar(u'+');
    }
    GetKeyName(name);
    outText.AppendString(name);
}

bool VKeySwitch::Matches(const VKeySwitch& inOther) const {
    // Each "counts" bit lies right below the bit of its key.
    const int counting = (fModifiers | inOther.fModifiers) & (kCommandCounts | kOptionCounts | kShiftCounts);
    return fKeyCode == inOther.fKeyCode && !((fModifiers ^ inOther.fModifiers) & counting << 1);
}

void LoadShortcuts(VChainListPtrOf<VShortcut*>& ioShortcuts, VResourceFile& inFile, int16_t inID) {
    const StResource resource(inFile, "XKEY"_code, inID);
    // A missing resource leaves the old shortcuts in place; one that is found replaces them, even
    // if it holds no entries.
    if (!resource) return;
    ioShortcuts.DestroyAll(false);
    constexpr size_t kEntrySize = 6;
    const std::span<const uint8_t> bytes = resource.Bytes();
    if (bytes.size() < 2) return;
    const size_t count = size_t(std::max<int16_t>(platform::GetI16(bytes.data()), 0));
    // The stored count is limited by the bytes present: 20 bytes hold (20 - 2) / 6 = 3 entries,
    // even if the count says 5. A negative count was raised to 0 above.
    for (size_t i = 0; i < std::min(count, (bytes.size() - 2) / kEntrySize); i++) {
        const uint8_t* entry = &bytes[2 + i * kEntrySize];
        const uint8_t key = entry[4], flags = entry[5];
        auto* shortcut =
            new VShortcut(platform::GetI32(entry), key, flags & 0x80, flags & 0x40, flags & 0x20, flags & 0x10);
        shortcut->SetModifiers(uint16_t(shortcut->GetModifiers() | (flags & 0x08 ? VKeySwitch::kCommandCounts : 0) |
                                        (flags & 0x04 ? VKeySwitch::kOptionCounts : 0) |
                                        (flags & 0x02 ? VKeySwitch::kShiftCounts : 0)));
        ioShortcuts.AddTail(shortcut);
    }
}

} // namespace oldpack
