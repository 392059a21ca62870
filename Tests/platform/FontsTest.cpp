/*
 * Compares the families InstalledFonts reports with the output of fc-list, and checks that a font
 * name and its number lead to each other even when no such font is installed.
 */
#include "Platform/text/Fonts.h"
#include "Platform/text/Unicode.h"

#include <gtest/gtest.h>

#include <cstdio>
#include <cstring>
#include <set>

using namespace platform;

// Keeps the part of a line before its first comma, and the set merges families printed more than
// once.
static std::set<std::string> ListedByTheSystem() {
    std::set<std::string> families;
    FILE* list = popen("fc-list : family", "r");
    char line[512];
    while (std::fgets(line, sizeof line, list)) families.insert(std::string(line, std::strcspn(line, ",\n")));
    pclose(list);
    return families;
}

TEST(Fonts, AreListedOnceEach) {
    // A multiset, so that a family reported twice breaks the comparison.
    std::multiset<std::string> names;
    for (const FontFamily& family : InstalledFonts()) names.insert(ToUTF8(family.name));
    const auto expected = ListedByTheSystem();
    EXPECT_EQ(names, std::multiset<std::string>(expected.begin(), expected.end()));
    EXPECT_EQ(names.count(ToUTF8(FontName(kSystemFont))), 1u);
    EXPECT_EQ(names.count(ToUTF8(FontName(kApplicationFont))), 1u);
}

TEST(Fonts, KeepTheNumberOfEveryNameEverAskedFor) {
    const int16_t missing = FontNumber(u"No Such Font"), other = FontNumber(u"Ж漢");
    EXPECT_NE(missing, other);
    EXPECT_GT(std::min(missing, other), kApplicationFont);
    EXPECT_EQ(FontNumber(u"No Such Font"), missing);
    EXPECT_EQ(FontName(missing), u"No Such Font");
    EXPECT_EQ(FontName(other), u"Ж漢");
    EXPECT_EQ(FontName(-1), u"");
}
