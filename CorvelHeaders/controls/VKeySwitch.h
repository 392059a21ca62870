// Key strokes: a key switch is one key with its modifier keys, a shortcut binds one to a command.
#pragma once

#include "core/VListOf.h"
#include "core/VString.h"
#include "core/VTools.h"

#include <vector>

namespace platform {
struct Event;
}

namespace oldpack {

class VResourceFile;

class VKeySwitch : public VObject {
public:
    // Modifier keys, and whether each counts when key strokes are compared.
    enum Modifiers : uint16_t {
        kCommand = 0x8000,
        kCommandCounts = 0x4000,
        kOption = 0x2000,
        kOptionCounts = 0x1000,
        kShift = 0x0800,
        kShiftCounts = 0x0400,
    };

    VKeySwitch() = default;
    VKeySwitch(UniChar inCharacter, uint16_t inKeyCode, bool inCommand, bool inOption, bool inShift)
        : fCharacter(inCharacter), fKeyCode(inKeyCode),
          fModifiers((inCommand ? kCommand : 0) | (inOption ? kOption : 0) | (inShift ? kShift : 0)) {}

    // What a key event brings: the character it types, the key's number on the keyboard, and platform::Modifier. A
    // character of two units comes as two key strokes.
    static VKeySwitch FromEvent(UniChar inTyped, uint8_t inKey, uint16_t inModifiers);
    static std::vector<VKeySwitch> AllFromEvent(const platform::Event& inEvent);

    UniChar GetCharacter() const { return fCharacter; } // 0 for control characters
    void SetCharacter(UniChar inCharacter) { fCharacter = inCharacter; }
    uint16_t GetKeyCode() const { return fKeyCode; } // the library's own
    uint16_t GetModifiers() const { return fModifiers; }
    void SetModifiers(uint16_t inModifiers) { fModifiers = inModifiers; }

    int32_t IsSpecialKey() const { return KeyCodeToKeyIndex(fKeyCode); } // where its name stands; 0 for others
    void GetKeyName(VString& outName) const;
    uint8_t GetMacChar() const; // 0 when there is none

    // The same key, and the same modifier keys as far as either side says that they count.
    bool Matches(const VKeySwitch& inOther) const;

protected:
    UniChar fCharacter = 0;
    uint16_t fKeyCode = 0;
    uint16_t fModifiers = 0;
};

class VShortcut : public VKeySwitch {
public:
    VShortcut(int32_t inCommand, uint8_t inKeyCode, bool inWithCommand, bool inWithOption, bool inWithShift,
              bool inToggles)
        : VKeySwitch(0, inKeyCode, inWithCommand, inWithOption, inWithShift), fCommand(inCommand), fToggles(inToggles) {
    }

    int32_t GetCommand() const { return fCommand; }
    bool Toggles() const { return fToggles; } // flips the command's value before the command runs
    void GetText(VString& outText) const;     // as menus and tips show it

private:
    int32_t fCommand;
    bool fToggles;
};

// Replaces the list's shortcuts, which it owns, by those of an 'XKEY' resource. Without the resource nothing changes.
void LoadShortcuts(VChainListPtrOf<VShortcut*>& ioShortcuts, VResourceFile& inFile, int16_t inID);

} // namespace oldpack
