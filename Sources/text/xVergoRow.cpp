/*
 * Reads a paragraph as a row of a table, and turns columns into tab stops and back. FindAt cuts
 * the paragraph at its tabs into fParts and accepts it only when their number fits its stops;
 * FindIn does so for the paragraphs of a range. Questions about places and cells then use fParts
 * alone, so a row describes the text as it was when found and is out of date once that changes.
 * MakeStops goes from columns to stops, GetColumns infers columns from stops, and Align needs the
 * inferred edges to move single stops.
 */
#include "text/xVergoRow.h"

#include <algorithm>

// Older documents have no marks. Nobody but a table has rules behind every other stop.
static int32_t FindTabsOfCell(const xVergoTabs& inTabs) {
    const std::span<const xVergoTab> tabs = inTabs.GetTabs();
    if (inTabs.GetTabsOfCell() || tabs.size() < 3 || tabs.back().kind != xVergoTab::kRight)
        return inTabs.GetTabsOfCell();
    // Stops without a mark pass when those at odd indexes are rules and the others aren't. The
    // last one, already known to be kRight, is left out. Left, bar, left, right gives 2; left,
    // left, right gives 0.
    for (size_t i = 0; i + 1 < tabs.size(); i++)
        if ((tabs[i].kind == xVergoTab::kBar) != (i % 2 == 1)) return 0;
    return 2;
}

int32_t xVergoRow::CountTabs(const xVergoTabs& inStops) {
    // MakeStops writes two stops for each cell that ends with a tab, or else one for each cell and
    // one for the right edge. Three columns thus have 6 stops and 6 + 2 - 2 = 6 tabs, or 4 stops
    // and 4 + 1 - 2 = 3 tabs.
    const int32_t ofCell = FindTabsOfCell(inStops);
    return ofCell ? std::max(inStops.GetCount() + ofCell - 2, 0) : 0;
}

static bool IsDirectionMark(oldpack::UniChar inChar) { // which nobody sees
    return inChar == 0x200E || inChar == 0x200F || inChar == 0x061C;
}
static bool IsBlank(oldpack::UniChar inChar) {
    return IsSpace(inChar) || inChar == kNoBreakSpace || IsDirectionMark(inChar);
}

// As rows of others may, when nothing stands between their cells.
bool xVergoRow::LacksLastTab(int32_t inTabs) const {
    // Only the tab that ends the last cell may be missing: when 4 are due, 3 must be there, and
    // part 2, between the two cells, must be blank.
    if (!EndsCells() || inTabs % 2 != 0 || CountTabs() != inTabs - 1) return false;
    for (size_t i = 2; i < fParts.size(); i += 2)
        if (!fParts[i].isBlank) return false;
    return true;
}

std::optional<xVergoRow> xVergoRow::FindAt(const xVergoEngine& inText, int32_t inPlace) {
    const xVergoTextRange here = inText.DescribeCharacters(inPlace, inPlace);
    xVergoRow row;
    row.fTabsOfCell = FindTabsOfCell(here.typing.tabs);
    if (!row.fTabsOfCell) return {};
    row.fParts.push_back({here.paragraphStart, here.paragraphStart});
    // fIsLast stays true until a return or a break is met. It ends the loop, and afterwards tells
    // whether this is the last paragraph.
    for (xVergoTextCursor cursor = inText.WalkFrom(here.paragraphDataStart); row.fIsLast && cursor.Next();) {
        Part& part = row.fParts.back();
        if (cursor.IsObject() && cursor.GetTag() == kTabObject) {
            // A tab takes one character, so the next part begins one behind the end of this one.
            row.fParts.push_back({part.end + 1, part.end + 1});
        } else if (cursor.IsObject()) {
            row.fIsLast = !IsBreakTag(cursor.GetTag());
            part.end += row.fIsLast;
            part.isBlank = false;
        } else if (cursor.IsText()) {
            const std::u16string_view all = cursor.GetText(), text = all.substr(0, all.find(kReturn));
            row.fIsLast = text.size() == all.size();
            part.end += int32_t(text.size());
            const bool isFirst = row.fParts.size() == 1;
            // Before the first tab only marks of direction may stand; even a space there makes the
            // paragraph no row. In later parts, spaces count as blank too.
            part.isBlank = part.isBlank && std::ranges::all_of(text, isFirst ? IsDirectionMark : IsBlank);
            if (isFirst) row.fMarks += text;
        }
    }
    const int32_t tabs = CountTabs(here.typing.tabs);
    if (!row.fParts.front().isBlank || !tabs || (row.CountTabs() != tabs && !row.LacksLastTab(tabs))) return {};
    row.fStops = here.typing.tabs;
    row.fPadding = GetPadding(here.typing.properties);
    // An indent beyond the first stop would put the left edge of the first cell behind its text,
    // so the smaller of the two counts, but nothing below 0.
    row.fLeft = std::max(
        std::min<int32_t>(here.typing.properties.GetProperty(PROP_LEFT_INDENT), row.fStops.GetTab(0).position), 0);
    return row;
}

std::vector<xVergoRow> xVergoRow::FindIn(const xVergoEngine& inText, xVergoCharacterRange inRange) {
    std::vector<xVergoRow> rows;
    const auto add = [&](int32_t place) {
        if (std::optional<xVergoRow> row = FindAt(inText, place)) rows.push_back(std::move(*row));
    };
    // Long texts without tables, and long paragraphs, aren't read for that.
    const xVergoTextRange characters = inText.DescribeCharacters(inRange.start, inRange.end);
    if (characters.states[PROP_TAB] && !CountTabs(characters.typing.tabs)) return rows;
    if (!characters.paragraphEnds && !characters.breaks) return add(inRange.start), rows;
    const xVergoTextRange range = inText.Describe(inRange.start, inRange.end);
    std::vector<int32_t> places; // the first tab of each paragraph
    bool isFound = false;
    int32_t place = range.paragraphStart;
    for (xVergoTextCursor cursor = inText.Walk(range.paragraphDataStart, range.paragraphDataEnd); cursor.Next();) {
        if (cursor.IsObject()) {
            const bool isTab = cursor.GetTag() == kTabObject;
            // A paragraph gets one place however many tabs it has, and none without a tab, so
            // FindAt runs once for each that could be a row.
            if (isTab && !isFound) places.push_back(place);
            isFound = isTab || (isFound && !IsBreakTag(cursor.GetTag()));
            place++;
        } else if (cursor.IsText()) {
            isFound = isFound && cursor.GetText().find(kReturn) == std::u16string_view::npos;
            place += int32_t(cursor.GetText().size());
        }
    }
    std::ranges::for_each(places, add);
    return rows;
}

int32_t xVergoRow::GetPart(int32_t inPlace) const {
    // The first part that ends at or behind the place: with parts 0 to 0, 1 to 4 and 5 to 5, place
    // 4 is in part 1 and place 5 in part 2. Behind the end of the row the result is no index of a
    // part, so the place must lie within it.
    return int32_t(std::ranges::lower_bound(fParts, inPlace, {}, &Part::end) - fParts.begin());
}

int32_t xVergoRow::GetPlaceInCell(int32_t inPlace, bool inBefore) const {
    const int32_t part = GetPart(inPlace);
    const bool isInCell = part > 0 && (part - 1) % fTabsOfCell == 0;
    if (isInCell || !fParts[size_t(part)].isBlank) return inPlace;
    // Nothing lies before part 0 and nothing behind the last part, so there the direction asked
    // for doesn't count.
    const bool goesBack = part > 0 && (inBefore || part == CountTabs());
    return goesBack ? fParts[size_t(part) - 1].end : fParts[size_t(part) + 1].start;
}

void xVergoRow::AppendText(xVergoCharacterRange inWithin, std::vector<xVergoCharacterRange>& ioTo) const {
    for (const Part& part : std::span(fParts).subspan(1)) {
        const int32_t start = std::max(part.start, inWithin.start), end = std::min(part.end, inWithin.end);
        if (start < end) ioTo.push_back({start, end});
    }
}

std::u16string xVergoRow::MakeEmptyOne() const {
    std::u16string text = fMarks;
    for (int32_t i = 0; i < CountTabs(); i++) AppendTab(text);
    return text;
}

// ---- Columns and stops ----

int32_t xVergoRow::GetPadding(const xVergoProperties& inParagraph) {
    return inParagraph.GetBorderWidth() + inParagraph.GetProperty(PROP_BORDER_SPACING) + 3;
}

// For a column from 100 to 200 with a padding of 5: left 105, centred 150, decimal 175, right 195.
static int32_t GetStop(const xVergoColumn& inColumn, int32_t inPadding) {
    switch (inColumn.alignment) {
    case xVergoTab::kCentred: return (inColumn.left + inColumn.right) / 2;
    case xVergoTab::kRight: return inColumn.right - inPadding;
    case xVergoTab::kDecimal: return inColumn.left + (inColumn.right - inColumn.left) * 3 / 4;
    default: return inColumn.left + inPadding;
    }
}

xVergoTabs xVergoRow::MakeStops(std::span<const xVergoColumn> inColumns, int32_t inPadding, bool inEndsCells) {
    const bool endsCells = inEndsCells || std::ranges::any_of(inColumns, &xVergoColumn::hasRule);
    xVergoTabs stops;
    stops.MarkAsRow(endsCells ? 2 : 1);
    int32_t last = 0;
    const auto add = [&](int32_t position, xVergoTab::Kind kind) { // two at one place would be one
        // Positions must rise, so a stop that would not lie behind the last one is moved: after
        // 105, a wish for 103 gives 106.
        last = std::min<int32_t>(std::max(position, last + 1), INT16_MAX);
        stops.AddTab({int16_t(last), 0, kind});
    };
    for (const xVergoColumn& column : inColumns) {
        const bool isLast = &column == &inColumns.back();
        add(GetStop(column, inPadding), column.alignment);
        // The last stop is kRight even where the column has a rule. FindTabsOfCell expects that of
        // stops without a mark, and GetColumns takes the right edge of the table from it.
        if (endsCells || isLast) add(column.right, column.hasRule && !isLast ? xVergoTab::kBar : xVergoTab::kRight);
    }
    return stops;
}

// Where a cell has no stop at its end, its text and that of the next one tell where the edge between them is. Text in
// the middle tells it when the other edge is known.
std::vector<xVergoColumn> xVergoRow::GetColumns() const {
    const auto count = size_t(CountCells());
    std::vector<xVergoColumn> columns(count);
    std::vector<std::optional<int32_t>> edges(count + 1); // where each begins, and the last one ends
    const auto getStop = [&](size_t column) { return fStops.GetTab(int32_t(column) * fTabsOfCell); };
    edges.front() = fLeft;
    edges.back() = fStops.GetTabs().back().position;
    for (size_t i = 0; i < count; i++) {
        const xVergoTab stop = getStop(i);
        columns[i].alignment = xVergoTab::Kind(stop.kind);
        const int32_t end = int32_t(i) * 2 + 1;
        if (EndsCells() && end < fStops.GetCount()) {
            edges[i + 1] = fStops.GetTab(end).position;
            columns[i].hasRule = fStops.GetTab(end).kind == xVergoTab::kBar;
        } else if (stop.kind == xVergoTab::kLeft && i > 0) {
            // GetStop the other way round: with a padding of 5, a left stop at 105 puts the edge
            // before it at 100, and a right one at 195 puts the edge behind it at 200.
            edges[i] = stop.position - fPadding;
        } else if (stop.kind == xVergoTab::kRight && i + 1 < count) {
            edges[i + 1] = stop.position + fPadding;
        }
    }
    const auto mirror = [&](size_t column, int32_t edge) { return 2 * getStop(column).position - edge; };
    // A centred stop at 150 with its left edge at 100 gives 200 for the right one. An edge found
    // so can serve the next centred column, which is why this loop runs forwards and the one
    // below, starting from right edges, backwards.
    for (size_t i = 0; i + 1 < count; i++)
        if (!edges[i + 1] && edges[i] && columns[i].alignment == xVergoTab::kCentred)
            edges[i + 1] = mirror(i, *edges[i]);
    for (size_t i = count; i-- > 1;)
        if (!edges[i] && edges[i + 1] && columns[i].alignment == xVergoTab::kCentred)
            edges[i] = mirror(i, *edges[i + 1]);
    for (size_t i = 0; i < count; i++) {
        if (!edges[i + 1]) { // the same width for those that tell nothing
            // There is one to be found, as the last edge is set from the start. With 0 and 300
            // known and two edges missing between them, the first becomes 0 + 300 / 3 = 100 and
            // the next 100 + 200 / 2 = 200.
            const auto known = std::find_if(edges.begin() + ptrdiff_t(i) + 1, edges.end(), [](auto& e) { return e; });
            edges[i + 1] = *edges[i] + (**known - *edges[i]) / int32_t(known - edges.begin() - ptrdiff_t(i));
        }
        columns[i].left = *edges[i];
        columns[i].right = *edges[i + 1];
    }
    return columns;
}

int32_t xVergoRow::FindColumn(double inX) const {
    const std::vector<xVergoColumn> columns = GetColumns();
    // A place on an edge belongs to the column behind it. Left of the table the answer is 0, and
    // right of it the last column.
    const auto found = std::ranges::find_if(columns, [&](const xVergoColumn& column) { return inX < column.right; });
    return int32_t(std::min(size_t(found - columns.begin()), columns.size() - 1));
}

xVergoTabs xVergoRow::Align(int32_t inFirst, int32_t inLast, xVergoTab::Kind inAlignment) const {
    std::vector<xVergoColumn> columns = GetColumns();
    xVergoTabs stops = fStops;
    for (int32_t cell = inFirst; cell <= inLast; cell++) {
        const int32_t index = cell * fTabsOfCell;
        xVergoColumn& column = columns[size_t(cell)];
        if (column.alignment == inAlignment) continue; // files of others have paddings of their own
        column.alignment = inAlignment;
        stops.RemoveTabAt(index);
        int32_t position = GetStop(column, fPadding);
        // With the old stop gone, index - 1 and index are its neighbours. Between 100 and 200 the
        // new one is kept from 101 to 199, so that it takes the same index and the stops of other
        // cells keep theirs.
        if (index > 0) position = std::max(position, stops.GetTab(index - 1).position + 1);
        if (index < stops.GetCount()) position = std::min(position, stops.GetTab(index).position - 1);
        stops.AddTab({int16_t(position), 0, inAlignment});
    }
    stops.MarkAsRow(fTabsOfCell); // older ones are known by their alignments alone
    return stops;
}
