/*
 * Compares the directions that xVergoTextOrder finds in random mixed texts with those of ICU,
 * which has the rules. The paragraph's level and the level of each character must agree.
 */
#include "layout/xVergoTextOrder.h"

#include <gtest/gtest.h>
#include <unicode/ubidi.h>

#include <random>

// Most of a long text is known without the rules; the whole is as they have it.
TEST(TextOrder, FollowsTheRules) {
    static constexpr std::u16string_view words[] = {u"letter", u"שלום", u"مرحبا",  u"12",     u"٣",      u"(",
                                                    u")",      u"[",    u"-3%",    u", ",     u"a.b",    u"é",
                                                    u"\t",     u"😀",    u"\u202B", u"\u202C", u"\u2067", u"\u2069"};
    std::mt19937 random(3);
    UBiDi* const rules = ubidi_open();
    for (int round = 0; round < 2000; round++) {
        std::u16string text;
        // One word, "letter" or a Hebrew one, fills most of the text, and others come in once in
        // rarity times; at 1 all are random.
        const uint32_t language = random() % 2, rarity = 1 + random() % 60;
        // Three rounds in four leave out the last four entries, the marks that embed or isolate.
        const size_t kinds = random() % 4 ? 14 : std::size(words);
        for (int word = 0; word < 200; word++) {
            text += random() % rarity ? words[language] : words[random() % kinds];
            if (random() % 4) text += u' ';
        }
        UErrorCode error = U_ZERO_ERROR;
        ubidi_setPara(rules, text.data(), int32_t(text.size()), UBIDI_DEFAULT_LTR, nullptr, &error);
        const UBiDiLevel* levels = ubidi_getLevels(rules, &error);
        const auto order = xVergoTextOrder::Resolve(text);
        // No order is made for a text that runs from left to right throughout.
        ASSERT_EQ(order == nullptr, ubidi_getDirection(rules) == UBIDI_LTR);
        if (!order) continue;
        ASSERT_EQ(order->GetParagraphLevel(), ubidi_getParaLevel(rules));
        for (int32_t i = 0; i < int32_t(text.size()); i++)
            ASSERT_EQ(order->GetRun(i).level, levels[i]) << "at " << i << " in round " << round;
    }
    ubidi_close(rules);
}
