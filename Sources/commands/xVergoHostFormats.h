// The look of characters as the older commands have it: fonts by their number on this machine, and styles as the bits
// of one number.
#pragma once

#include "document/xVergoDocumentProperties.h"
#include "document/xVergoEditing.h"

int32_t FindFont(xVergoDocument& ioDocument, const oldpack::VString& inName); // 0 for one that isn't installed

// The styles of characters that have a bit.
enum xVergoStyleBit : int32_t {
    kBoldBit = 1,
    kItalicBit = 2,
    kUnderlineBit = 4,
    kShadowBit = 16,
    kSuperscriptBit = 32,
    kSubscriptBit = 64,
};
std::array<xVergoSetting, 5> SplitStyleBits(int32_t inBits); // the property of each

// A font or colour below 0, a style below 0 and a size outside 1 to 254 aren't given.
struct xVergoCharacterStyle {
    int32_t font = -1, size = -1, bits = -1, color = -1;
};
xVergoCharacterStyle GetCharacterStyle(const xVergoDocument& inDocument, const xVergoProperties& inProperties);
std::vector<xVergoSetting> GetSettings(xVergoDocument& ioDocument, const xVergoCharacterStyle& inStyle);
