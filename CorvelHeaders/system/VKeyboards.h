// The keyboards that go with the languages. The host's user may have chosen them; the library knows a list of its own.
// When a program turns to another language, the keyboard follows.
#pragma once

#include "core/VObject.h"

#include "Interface/QoHost.h"

#include <string>
#include <vector>

namespace oldpack {

struct VKeyboardInfo {
    enum LookUp : int16_t { kNoLayout = 0, kByName = 1, kByNumber = 2 };

    std::u16string layoutName;
    int32_t layoutNumber = 0;
    int32_t language = 0;
    std::u16string name;
    int16_t lookUp = kNoLayout;
};

struct VKeyboardSettingsV2 {
    int32_t version = 2;
    bool enabled = true;
    int32_t selectedLanguage = -1;
    std::vector<VKeyboardInfo> keyboards;
};

class VKeyboardManager : public VObject {
public:
    void InitKeyboards(); // asks the host
    void BuildDefaultKeyboards(bool inTellHost);
    const VKeyboardSettingsV2& GetSettings() const { return fSettings; }

    // True when the keyboard was switched. 0 and -2 stand for the default manager's language.
    bool SelectKeyboard(int32_t inLanguage, bool inForce);
    int32_t GetCurrentLanguage() const { return fCurrentLanguage; }

    // What a key types; false when it types nothing.
    bool TranslateKey(const QoEventRecord& inEvent, UniChar& outChar);

private:
    bool AskHost(int16_t inSelector);

    VKeyboardSettingsV2 fSettings;
    int32_t fCurrentLanguage = 0;
};

} // namespace oldpack
