/*
 * Checks how a paragraph of tabs is recognised as a table row, and how its cells and columns are
 * found and realigned. The helpers write tab stops and cell text in the notation of TextSample,
 * and FindAt then derives a row from the resulting engine or reports none. From that row the tests
 * ask for columns, for places within cells and for the stops after a change of alignment.
 * MakeStops of the row class provides the stops to compare with.
 */
#include "text/xVergoRow.h"

#include "TextSample.h"

#include <gtest/gtest.h>

constexpr auto kLeft = xVergoTab::kLeft, kCentred = xVergoTab::kCentred, kRight = xVergoTab::kRight,
               kBar = xVergoTab::kBar;

// Rows as one reads them: "#" is a tab.
static std::string WithStops(const xVergoTabs& inStops, std::string_view inText) {
    std::string text;
    // The stored tabs carry the row mark with them. Without it "#a#b" on two left stops and a
    // right one would be no row, as the unmarked case below shows. A left stop at 50 is written as
    // 50 * 65536 + 1 = 3276801.
    for (const xVergoTab& tab : inStops.GetStored()) text += "<64=" + std::to_string(tab.ToValue()) + '>';
    for (const char c : inText) c == '#' ? text += "[16000]" : text += c;
    return text;
}

static xVergoTabs MakeStops(std::initializer_list<xVergoTab::Kind> inKinds, int32_t inTabsOfCell = 0) {
    xVergoTabs stops;
    int16_t position = 50;
    // The exchange hands out the current position and moves on, so the stops stand at 50, 100, 150
    // and so forth.
    for (const xVergoTab::Kind kind : inKinds) stops.AddTab({std::exchange(position, position + 50), 0, kind});
    if (inTabsOfCell) stops.MarkAsRow(inTabsOfCell);
    return stops;
}

TEST(Row, IsMarkedAndHasAllOfItsTabs) {
    // A marked row needs the number of tabs that its stops call for. With one tab per cell, three
    // stops make two cells, since the last stop is the right edge. With two tabs per cell, four
    // stops make two cells, and the tab behind the last text may be left out. Unmarked stops count
    // as a row only with bars among them, and not in every arrangement.
    const struct {
        xVergoTabs stops;
        const char* text;
        int32_t cells; // 0: no row
    } cases[] = {
        {MakeStops({kLeft, kLeft, kRight}, 1), "#a#b", 2},
        {MakeStops({kLeft, kLeft, kRight}, 1), "#a#b#", 0}, // a tab too many
        {MakeStops({kLeft, kLeft, kRight}, 1), "#a", 0},
        {MakeStops({kLeft, kLeft, kRight}, 1), "x#a#b", 0}, // text before it
        {MakeStops({kLeft, kRight}, 1), "#a", 1},
        {MakeStops({kLeft, kRight}, 2), "#a#", 1},
        {MakeStops({kLeft, kRight, kLeft, kRight}, 2), "#a##b#", 2},
        {MakeStops({kLeft, kRight, kLeft, kRight}, 2), "#a##b", 2}, // which ends with its text
        {MakeStops({kLeft, kRight, kLeft, kRight}, 2), "##b#", 0},  // the first cell is cut off
        // What older documents have tells by itself, when there are rules.
        {MakeStops({kLeft, kBar, kLeft, kRight}), "#a##b#", 2},
        {MakeStops({kCentred, kBar, xVergoTab::kDecimal, kBar, kRight, kRight}), "#a##b##c", 3},
        {MakeStops({kLeft, kBar, kRight}), "#a##b", 2}, // the last text stands at the end
        // Lists, letterheads and forms.
        {MakeStops({kLeft, kRight}), "#a#b", 0},
        {MakeStops({kLeft, kLeft, kRight}), "#a#b", 0},
        {MakeStops({kRight}), "#a", 0},
        {MakeStops({kLeft, kBar, kLeft, kBar}), "#a##b#", 0},
        {{}, "#a", 0},
        // Of a damaged file.
        {MakeStops({kLeft, kLeft, kRight}, 3), "####", 0},
        {[] {
             // Negative positions are sorted like others, which leaves left, bar, right: the same
             // pattern as the unmarked case of two cells above.
             xVergoTabs stops = MakeStops({kRight});
             stops.AddTab({-20, 0, kLeft});
             stops.AddTab({-10, 0, kBar});
             return stops;
         }(),
         "#a##b", 2},
    };
    for (const auto& [stops, text, cells] : cases) {
        const TextSample sample(WithStops(stops, text));
        const std::optional<xVergoRow> row = xVergoRow::FindAt(sample.engine, 1);
        EXPECT_EQ(row ? row->GetColumns().size() : 0, size_t(cells)) << sample.Describe();
    }
}

TEST(Row, LeadsToTheNearestCell) {
    // In "#a##b#" place 3 lies between the two inner tabs: going back leads to 2, the end of "a",
    // and going on to 4, the start of "b". At the outer ends there is one cell to go to, so both
    // directions agree. A space between the tabs is passed over, but an "x" there keeps its place.
    const struct {
        const char* text;
        int32_t place, before, behind;
    } cases[] = {
        {"#a##b#", 0, 1, 1},  {"#a##b#", 1, 1, 1}, {"#a##b#", 2, 2, 2},  {"#a##b#", 3, 2, 4},
        {"#a##b#", 6, 5, 5},  {"#a##b", 5, 5, 5},  {"#a#x#b#", 4, 4, 4}, // what stands there can be reached
        {"#a# #b#", 3, 2, 5},
    };
    for (const auto& [text, place, before, behind] : cases) {
        const TextSample sample(WithStops(MakeStops({kLeft, kRight, kLeft, kRight}, 2), text));
        const std::optional<xVergoRow> row = xVergoRow::FindAt(sample.engine, place);
        ASSERT_TRUE(row) << text;
        EXPECT_EQ(row->GetPlaceInCell(place, true), before) << text << ' ' << place;
        EXPECT_EQ(row->GetPlaceInCell(place, false), behind) << text << ' ' << place;
    }
}

// Whatever the alignments, and whether cells have an end.
TEST(Row, KnowsItsColumns) {
    constexpr xVergoTab::Kind kinds[] = {kLeft, kCentred, kRight};
    constexpr int32_t width = 90;
    const int32_t padding = xVergoRow::GetPadding({});
    for (const bool endsCells : {false, true})
        for (int32_t choice = 0; choice < 27; choice++) {
            // The choice is read as three digits to base 3, which covers the 27 combinations.
            // Choice 5, for example, gives right, centred and left.
            const xVergoTab::Kind alignments[] = {kinds[choice % 3], kinds[choice / 3 % 3], kinds[choice / 9]};
            std::vector<xVergoColumn> columns;
            for (const xVergoTab::Kind kind : alignments) {
                // The size before the push is the index of the new column, so the columns adjoin
                // at 90 and 180.
                const auto left = int32_t(columns.size()) * width;
                columns.push_back({left, left + width, kind});
            }
            const xVergoTabs stops = xVergoRow::MakeStops(columns, padding, endsCells);
            const TextSample sample(WithStops(stops, endsCells ? "#a##b##c#" : "#a#b#c"));
            const std::optional<xVergoRow> row = xVergoRow::FindAt(sample.engine, 0);
            ASSERT_TRUE(row) << choice;
            // Starting at 1 in steps of 8, x stays odd and does not fall on the borders at 90 and
            // 180, where either column could be meant.
            for (int32_t x = 1; x < 3 * width; x += 8) EXPECT_EQ(row->FindColumn(x), x / width) << choice << ' ' << x;
            for (const xVergoTab::Kind kind : kinds) {
                columns[1].alignment = kind;
                // The row is constant and yields new stops, so each round starts from the original
                // alignment of the middle column. The outer two must stay as they were.
                EXPECT_EQ(row->Align(1, 1, kind), xVergoRow::MakeStops(columns, padding, endsCells)) << choice;
            }
        }
}

TEST(Row, KeepsItsColumnsWhenAllAreAligned) { // though their stops tell less on the way
    const int32_t padding = xVergoRow::GetPadding({});
    // Widths of 60, 240 and 100 differ, so a column mistaken for another would show in the stops.
    std::vector<xVergoColumn> columns = {{0, 60}, {60, 300}, {300, 400}};
    const xVergoTabs left = xVergoRow::MakeStops(columns, padding, false);
    for (xVergoColumn& column : columns) column.alignment = xVergoTab::kRight;
    const xVergoTabs right = xVergoRow::MakeStops(columns, padding, false);
    // Goes from left to right alignment and back. The row knows nothing but the stops in the text,
    // yet the result must equal stops made from the real columns.
    for (const auto& [before, kind, after] :
         {std::tuple(left, xVergoTab::kRight, right), std::tuple(right, xVergoTab::kLeft, left)}) {
        const TextSample sample(WithStops(before, "#a#b#c"));
        EXPECT_EQ(xVergoRow::FindAt(sample.engine, 0)->Align(0, 2, kind), after);
    }
}
