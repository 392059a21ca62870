// Keyboard layouts: which there are, which one is in use, and what its keys type. ScriptedKeyboard has the layouts that
// a program gives it, all with the keys of the United States.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

namespace platform {

struct KeyboardLayout {
    std::u16string name;
    int32_t number = 0;

    bool operator==(const KeyboardLayout&) const = default;
};

class Keyboard {
public:
    static Keyboard& Current();
    static void SetCurrent(std::unique_ptr<Keyboard> inKeyboard);

    virtual ~Keyboard() = default;

    virtual std::vector<KeyboardLayout> Layouts() const = 0;
    virtual KeyboardLayout Layout() const = 0;
    virtual bool SelectLayout(const KeyboardLayout& inLayout) = 0; // false when it can't be switched to

    // What a key types with the modifier keys that are down; 0 for nothing.
    virtual char16_t Translate(uint8_t inKey, uint16_t inModifiers) = 0;
};

class ScriptedKeyboard : public Keyboard {
public:
    explicit ScriptedKeyboard(std::vector<KeyboardLayout> inLayouts = {{u"U.S.", 0}})
        : fLayouts(std::move(inLayouts)) {}

    std::vector<KeyboardLayout> Layouts() const override { return fLayouts; }
    KeyboardLayout Layout() const override { return fLayouts[fCurrent]; }
    bool SelectLayout(const KeyboardLayout& inLayout) override;
    char16_t Translate(uint8_t inKey, uint16_t inModifiers) override;

private:
    std::vector<KeyboardLayout> fLayouts;
    size_t fCurrent = 0;
};

} // namespace platform
