/*
 * Holds incoming text in a document of its own, so that it can be shaped into table rows before
 * any of it reaches the receiving one. The text is seen as lines of character ranges, one for each
 * part between tabs, and the later steps go by these places. Inserting or deleting characters
 * makes the ranges stale, so they are found anew after such changes. The result leaves in the
 * native format, either as a whole with its rows narrowed to the page, or cell by cell into one
 * row.
 */
#include "formats/xVergoCopiedText.h"

#include "document/xVergoEditing.h"
#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "formats/xVergoScrapData.h"

#include <algorithm>

xVergoCopiedText::xVergoCopiedText(oldpack::VScrap& ioScrap, const xVergoDocument& inReceiver) {
    fDocument.ChangeParams([&](xVergoDocParams& params) { params = inReceiver.GetParams(); });
    PasteFromScrap(fDocument, ioScrap);
    xVergoEngine& text = fDocument.GetEngine();
    // A paragraphEnd of 1 means that the first paragraph is nothing but its return.
    if (text.GetNbChars() > 1 && text.Describe(0, 0).paragraphEnd == 1 && xVergoRow::FindAt(text, 1)) {
        text.Select(0, 1); // the end of the line above rows
        text.DeleteSelection();
    }
    FindParts();
}

void xVergoCopiedText::FindParts() {
    int32_t start = 0, end = 0;
    fLines.assign(1, {});
    // The end still stands before the separator here, so that this belongs to no part. A text of
    // "a", tab, "b", return gives {0, 1} and {2, 3}, then {4, 4} on a line of its own, by which
    // IsWhole knows that the last line has ended.
    const auto endPart = [&](bool endsLine) {
        fLines.back().push_back({start, end});
        start = end + 1;
        if (endsLine) fLines.emplace_back();
    };
    for (xVergoTextCursor cursor = fDocument.GetEngine().WalkFrom(0); cursor.Next();) {
        if (cursor.IsObject()) {
            const bool endsLine = IsBreakTag(cursor.GetTag());
            if (endsLine || cursor.GetTag() == kTabObject) endPart(endsLine);
            end++;
        } else if (cursor.IsText()) {
            for (const char16_t c : cursor.GetText()) {
                if (c == kReturn) endPart(true);
                end++;
            }
        }
    }
    endPart(false);
}

// ---- Whole rows ----

void xVergoCopiedText::InsertTabs(int32_t inAt, int32_t inCount, std::u16string inBehind) {
    // A count of zero or less adds no tabs, which is what lines that have enough of them already
    // need.
    std::u16string text;
    for (int32_t i = 0; i < inCount; i++) AppendTab(text);
    fDocument.GetEngine().Select(inAt, inAt);
    fDocument.GetEngine().InsertText(text + inBehind);
}

// Who drags across several rows seldom begins before the first cell and ends behind the last one.
bool xVergoCopiedText::CompleteRows(const xVergoEngine& inReceiver, const std::optional<xVergoRow>& inRow) {
    xVergoEngine& text = fDocument.GetEngine();
    const std::optional<xVergoRow> first = xVergoRow::FindAt(text, 0);
    const auto lastTabs = int32_t(fLines.back().size()) - 1;
    if (fLines.size() == 1 || !first) return false;
    const xVergoFormat look = text.Describe(0, 0).typing;
    std::optional<xVergoRow> whole;
    // With three lines or more, the second lies between two others and so has all its cells. Else
    // the receiving row is the measure, if its tab stops are the same.
    if (fLines.size() > 2) whole = xVergoRow::FindAt(text, first->GetEnd() + 1);
    if (!whole && inRow && inReceiver.Describe(inRow->GetStart(), inRow->GetStart()).typing.tabs == look.tabs)
        whole = inRow;

    // The last line is mended before the first, since tabs at the start would move these places.
    const int32_t last = fLines.back().front().start, end = text.GetNbChars();
    if (std::ranges::all_of(fLines.back(), IsEmpty)) { // nothing of it
        text.Select(last, end);
        text.DeleteSelection();
    } else if (lastTabs == 0) { // text below them
        if (inRow) InsertTabs(end, 0, {kReturn});
    } else {
        text.FormatParagraph(end, look);
        InsertTabs(end, (whole ? whole->CountTabs() : look.tabs.GetCount()) - lastTabs, {kReturn});
    }
    InsertTabs(0, whole ? whole->CountTabs() - first->CountTabs() : !IsEmpty(fLines[0][0]));
    FindParts();
    return true;
}

bool xVergoCopiedText::MakeRows(const xVergoEngine& inReceiver, const xVergoRow& inRow) {
    const bool hasTabs = std::ranges::any_of(fLines, [](const auto& line) { return line.size() > 1; });
    if (CountLines() < 2 || !hasTabs) return false;
    xVergoEngine& text = fDocument.GetEngine();
    const xVergoFormat look = inReceiver.Describe(inRow.GetStart(), inRow.GetStart()).typing;
    // This moves none of the ranges, and the loop still goes by the old ones.
    if (!IsWhole()) InsertTabs(text.GetNbChars(), 0, {kReturn});
    for (size_t i = CountLines(); i-- > 0;) { // from the end, so that places hold
        const std::vector<xVergoCharacterRange>& line = fLines[i];
        if (xVergoRow::FindAt(text, line[0].start)) continue;
        // Within a line, too, work goes from the end to the start. If the row has 1 tab before its
        // first cell, 3 before its second and 6 in all, a line of two parts gets 3 behind it, 1
        // more between them and 1 in front: 6 with its own.
        InsertTabs(line.back().end, inRow.CountTabs() - inRow.GetTabsBefore(int32_t(line.size()) - 1));
        for (size_t part = line.size(); part-- > 1;)
            InsertTabs(line[part].start, inRow.GetTabsBefore(1) - inRow.GetTabsBefore(0) - 1);
        InsertTabs(line[0].start, inRow.GetTabsBefore(0));
        text.FormatParagraph(line[0].start, look);
    }
    FindParts();
    return true;
}

// Those of wider pages would lose their last cells to the next line.
void xVergoCopiedText::FitRows(int32_t inWidth) {
    xVergoEngine& text = fDocument.GetEngine();
    for (const std::vector<xVergoCharacterRange>& line : fLines) {
        const int32_t place = line[0].start;
        const xVergoTextRange range = text.DescribeCharacters(place, place);
        const std::span<const xVergoTab> tabs = range.typing.tabs.GetTabs();
        xVergoFormat look = range.typing;
        const int32_t width = tabs.empty() ? 0 : tabs.back().position;
        if (width + look.properties.GetProperty(PROP_RIGHT_INDENT) <= inWidth || !xVergoRow::FindAt(text, place))
            continue;
        const int32_t edge = look.properties.GetBorderWidth() + look.properties.GetProperty(PROP_BORDER_SPACING) + 1;
        const int32_t room = inWidth - 2 * edge;
        // With 400 to fill, a row of 300 whose indent was 150 gets one of 100 and keeps its stops.
        look.properties.SetProperty(PROP_RIGHT_INDENT, std::max(inWidth - width, 0));
        // The loop reads the stops of range, of which look is a copy, so nothing is lost here.
        look.tabs.Clear();
        int32_t last = 0;
        for (xVergoTab tab : tabs) {
            // A row of 500 on a page of 400 with an edge of 5 has a room of 390, which puts a stop
            // at 250 to 195. Each stop lies at least 1 behind the last, even where rounding would
            // join them.
            last = std::max(last + 1, width > inWidth ? tab.position * room / width : tab.position);
            tab.position = int16_t(last);
            look.tabs.AddTab(tab);
        }
        text.FormatParagraph(place, look);
    }
}

int32_t xVergoCopiedText::InsertAll(xVergoDocument& ioDocument) {
    const xVergoEngine& text = fDocument.GetEngine();
    FitRows(GetAreaTextWidth(ioDocument, ioDocument.GetCurrentAreaNumber()));
    return InsertNative(ioDocument, ExportNative(fDocument, text.Describe(0, text.GetNbChars())));
}

// ---- Single cells ----

std::vector<xVergoCharacterRange> xVergoCopiedText::FindCells() const {
    std::vector<xVergoCharacterRange> cells;
    for (const std::vector<xVergoCharacterRange>& line : fLines) cells.insert(cells.end(), line.begin(), line.end());
    while (cells.size() > 1 && IsEmpty(cells.back())) cells.pop_back();
    // The last cell isn't looked at, so that one remains even if all are empty.
    cells.erase(cells.begin(), std::ranges::find_if_not(cells.begin(), cells.end() - 1, IsEmpty));

    // Where there are rules, two tabs lie between two cells.
    bool hasRules = cells.size() % 2 == 1;
    for (size_t i = 1; i < cells.size(); i += 2) hasRules = hasRules && IsEmpty(cells[i]);
    // Each removal moves the rest down by one, so i meets the next empty part: A, empty, B, empty,
    // C becomes A, B, C.
    for (size_t i = 1; hasRules && i < cells.size(); i++) cells.erase(cells.begin() + ptrdiff_t(i));
    return cells;
}

int32_t xVergoCopiedText::InsertIntoRow(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    // Looked up anew for each cell, since inserted text moves those behind it.
    const auto findRow = [&] { return xVergoRow::FindAt(text, text.GetSelectionEnd()); };
    const std::optional<xVergoRow> row = findRow();
    const int32_t first = row ? row->GetCellAt(text.GetSelectionEnd()) : 0;
    const std::vector<xVergoCharacterRange> cells = FindCells();
    const auto count = int32_t(cells.size());
    bool areFree = row && IsOneLine();
    for (int32_t i = 1; i < count; i++) areFree = areFree && row->HasStopsFor(first + i) && row->IsFree(first + i);

    int32_t error = kDone;
    for (int32_t i = 0; i < count && !error; i++) {
        const auto [start, end] = cells[size_t(i)];
        // Empty cells insert nothing but are still counted, so that those behind them keep their
        // columns.
        if (start == end) continue;
        if (i) {
            const int32_t place = areFree ? findRow()->GetCellStart(first + i) : text.GetSelectionEnd();
            text.Select(place, place);
        }
        if (i && !areFree) error = text.InsertSpecialChar(' ');
        const xVergoTextRange range = fDocument.GetEngine().Describe(start, end);
        if (!error) error = ImportNative(ioDocument, ExportNative(fDocument, range));
    }
    text.Select(text.GetSelectionEnd(), text.GetSelectionEnd());
    return error;
}
