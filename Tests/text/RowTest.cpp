#include "TextSample.h"

#include "text/xVergoRow.h"
#include "text/xVergoStyleSheet.h"

#include <gtest/gtest.h>

// Rows as one reads them: "#" is a tab, and the first paragraph is a row unless its stops say otherwise.
static std::string WithStops(std::initializer_list<xVergoTab::Kind> inStops, std::string_view inText,
                             int16_t inFirst = 50) {
    std::string text;
    int16_t position = inFirst;
    for (const xVergoTab::Kind kind : inStops) {
        text += "<64=" + std::to_string(xVergoTab{position, 0, kind}.ToValue()) + '>';
        position += 50;
    }
    for (const char c : inText) c == '#' ? text += "[16000]" : text += c;
    return text;
}
constexpr auto kLeft = xVergoTab::kLeft, kRight = xVergoTab::kRight, kBar = xVergoTab::kBar;
static std::string Row(std::string_view inText) { return WithStops({kLeft, kBar, kLeft, kRight}, inText); }

TEST(Row, IsKnownByItsStops) {
    const struct {
        std::initializer_list<xVergoTab::Kind> stops;
        bool isRow;
    } cases[] = {
        {{kLeft, kBar, kLeft, kRight}, true},
        {{xVergoTab::kCentred, kBar, xVergoTab::kDecimal, kBar, kRight, kRight}, true},
        {{kLeft, kBar, kRight}, true}, // the last text stands at the end
        {{kLeft, kRight}, false},
        {{kLeft, kLeft, kLeft, kRight}, false},
        {{kLeft, kBar, kLeft, kBar}, false},
        {{}, false},
    };
    for (const auto& [stops, isRow] : cases) {
        const TextSample sample(WithStops(stops, "#a##b#"));
        EXPECT_EQ(xVergoRow::FindAt(sample.engine, 2).has_value(), isRow) << sample.Describe();
    }
}

TEST(Row, PeopleWriteInItsCells) {
    const struct {
        const char* text;
        int32_t place, before, behind;
    } cases[] = {
        {"#a##b#", 0, 1, 1},  {"#a##b#", 1, 1, 1}, {"#a##b#", 2, 2, 2},  {"#a##b#", 3, 2, 4},
        {"#a##b#", 6, 5, 5},  {"#a##b", 5, 5, 5},  {"#a#x#b#", 4, 4, 4}, // what stands there can be reached
        {"#a# #b#", 3, 2, 5}, {"ab", 1, 1, 1},     {"#a##b#|", 7, 7, 7}, {"#a##b#|#c", 7, 8, 8},
    };
    for (const auto& [text, place, before, behind] : cases) {
        const TextSample sample(Row(text));
        EXPECT_EQ(FindPlaceToWrite(sample.engine, place, true), before) << text << ' ' << place;
        EXPECT_EQ(FindPlaceToWrite(sample.engine, place, false), behind) << text << ' ' << place;
    }
}

TEST(Row, NeedsNoRulesWhenItsTextKeepsOffTheEdge) {
    const TextSample sample(WithStops({kLeft, kLeft, kRight}, "#a##c|d", 7));
    const std::optional<xVergoRow> row = xVergoRow::FindAt(sample.engine, 2);
    ASSERT_TRUE(row);
    EXPECT_EQ(row->GetPlaceInCell(0, true), 1);
    EXPECT_EQ(row->GetPlaceInCell(3, true), 3); // an empty cell
    for (int32_t cell = 0; cell < 3; cell++) {
        EXPECT_EQ(row->GetCellAt(row->GetCellStart(cell)), cell);
        EXPECT_EQ(row->GetNextCell(row->GetCellStart(cell)), cell + 1);
        EXPECT_TRUE(row->HasStopsFor(cell));
    }
    EXPECT_FALSE(row->HasStopsFor(3));
    EXPECT_FALSE(xVergoRow::FindAt(TextSample(WithStops({kLeft, kLeft}, "#a#b")).engine, 2));
}

TEST(Row, StaysWholeWhenPartsOfItAreDeleted) {
    const struct {
        const char* text;
        int32_t start, end;
        const char* left;
    } cases[] = {
        {"#a##b#|c", 0, 1, "#a##b#|c"},         // a tab alone
        {"#a##b#|c", 1, 5, "####|c"},           // across cells
        {"#a##b#|c", 0, 7, "c"},                // all of it
        {"#a##b#", 0, 6, ""},                   // where nothing follows
        {"#a##b#|c", 6, 7, "#a##b#|c"},         // its return
        {"#a##b#||c", 6, 7, "#a##b#|c"},        // before an empty line
        {"#a##b#|", 6, 7, "#a##b#|"},           // the last line, under a table
        {"#a##b#|cd", 4, 8, "#a###|d"},         // with some of what follows
        {"#a##b#|#c##d#", 4, 9, "#a###|###d#"}, // and of another row
        {"#a##b#|#c##d#|#e##f#", 4, 16, "#a###|###f#"},
        {"#a##b##|c", 5, 6, "#a##b#|c"}, // a tab too many
    };
    for (const auto& [text, start, end, left] : cases) {
        TextSample sample(Row(text));
        EXPECT_EQ(Delete(sample.engine, FindDeletable(sample.engine, {start, end})), kDone);
        std::string characters;
        for (xVergoTextCursor cursor(sample.engine.GetData()); cursor.Next();) {
            if (cursor.IsObject()) characters += '#';
            if (cursor.IsText())
                for (const char16_t c : cursor.GetText()) characters += c == kReturn ? '|' : char(c);
        }
        EXPECT_EQ(characters, left) << text << ' ' << start << '-' << end;
    }

    // Without rules.
    const TextSample plain(WithStops({kLeft, kLeft}, "#a#b|c", 7));
    EXPECT_TRUE(FindDeletable(plain.engine, {2, 3}).empty());

    // Text above doesn't run into it.
    TextSample sample("ab|" + Row("#a##b#"));
    EXPECT_TRUE(FindDeletable(sample.engine, {2, 3}).empty());
    EXPECT_EQ(FindDeletable(sample.engine, {1, 5}), (std::vector<xVergoCharacterRange>{{1, 2}, {4, 5}}));
}

TEST(Row, TakesOnlyTheLookOfCharactersFromStyleSheets) {
    TextSample sample("ab|" + Row("#a##b#|") + "cd");
    xVergoStyleSheet large;
    large.states.SetAll();
    large.format.properties.SetProperty(PROP_SIZE, 20);
    large.format.properties.SetProperty(PROP_LEFT_INDENT, 9);
    xVergoEngine& text = sample.engine;
    ASSERT_EQ(SetStyleSheet(text, {0, text.GetNbChars()}, 1, large), kDone);
    for (const int32_t place : {1, 4, 11}) {
        const xVergoFormat look = text.Describe(place, place + 1).typing;
        EXPECT_EQ(look.properties.GetProperty(PROP_SIZE), 20) << place;
        EXPECT_EQ(look.properties.GetProperty(PROP_LEFT_INDENT), place == 4 ? 0 : 9) << place;
        EXPECT_EQ(look.tabs.GetCount(), place == 4 ? 4 : 0) << place;
    }
}
