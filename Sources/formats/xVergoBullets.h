// Bullets of lists that others take from fonts for symbols: the same characters as they stand in ordinary fonts.
#pragma once

#include <cstdint>
#include <string_view>

// 0: it stays in its font. Some programs don't name that, and what the character is goes by its code alone.
constexpr char16_t FindBullet(std::u16string_view inFont, char16_t inChar) {
    struct Bullet {
        std::u16string_view font;
        uint8_t code;
        char16_t character;
    };
    constexpr Bullet bullets[] = {{u"Symbol", 0xB7, u'•'},    {u"Wingdings", 0xA7, u'▪'}, {u"Wingdings", 0x6C, u'●'},
                                  {u"Wingdings", 0x6E, u'■'}, {u"Wingdings", 0x71, u'❑'}, {u"Wingdings", 0x76, u'❖'},
                                  {u"Wingdings", 0xA8, u'◻'}, {u"Wingdings", 0xD8, u'➢'}, {u"Wingdings", 0xE0, u'→'},
                                  {u"Wingdings", 0xF0, u'⇨'}, {u"Wingdings", 0xFC, u'✓'}};
    for (const Bullet& bullet : bullets)
        if ((inFont.empty() || bullet.font == inFont) && bullet.code == (inChar & 0xFF)) return bullet.character;
    return 0;
}
