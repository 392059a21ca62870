/*
 * Looks ahead through a table to see whether it holds plain data, and if so lays out its columns.
 * Find works on a copy of the scanner, so the caller's stays at the table's tag. TableScanner
 * follows rows and cells up to the closing tag, gathers what each column needs and gives up at the
 * first thing that does not fit a simple grid. GetWidths then shares out the room, which is of use
 * only after Scan has succeeded.
 */
#include "formats/html/xVergoHTMLTable.h"

#include "formats/html/xVergoHTMLElements.h"
#include "formats/html/xVergoHTMLReferences.h"

#include <algorithm>

using enum xVergoHTMLMeaning;

namespace {

class TableScanner {
public:
    // It keeps a reference to the scanner, whose last item must still be the table's tag if
    // GetLength is to read the table's own attributes.
    TableScanner(xVergoHTMLScanner& ioPage, int32_t inRoom) : fPage(ioPage), fRoom(inRoom) {}

    bool Scan(); // to its end; false when it is no table of data
    std::vector<int32_t> GetWidths(std::optional<int32_t> inOfTable) const;
    std::optional<int32_t> GetLength(std::string_view inAttribute) const; // in points
    // Set by a bgcolor at a row or a cell, not by one at the table itself.
    bool hasShades = false;

private:
    struct Column {
        int32_t width = 0; // of its widest text, about
        // From the last cell that has a usable width and stands in this column alone.
        std::optional<int32_t> given = {};
    };
    bool TakeText();
    bool BeginElement(const xVergoHTMLElement& inElement);
    bool BeginCell();

    xVergoHTMLScanner& fPage;
    const int32_t fRoom;
    std::vector<Column> fColumns;
    size_t fNext = 0, fSpan = 1; // the column behind the cell, and how many that has
    int32_t fWidth = 0;          // of the cell's text
    bool fIsInRow = false, fIsInCell = false;
    bool fLineEnded = false; // behind the cell's text
};

} // namespace

constexpr size_t kMostColumns = 64;

std::optional<int32_t> TableScanner::GetLength(std::string_view inAttribute) const {
    const std::u16string text = fPage.GetAttributeValue(inAttribute).value_or(u"");
    const std::optional<int32_t> number = ToHTMLNumber(text);
    // A width such as "3*" is a share and no length, so it counts as not given.
    if (!number || *number <= 0 || text.ends_with(u'*')) return {};
    // In a room of 400, "50%" gives 200 and "600" gives 400.
    return std::min(text.ends_with(u'%') ? int32_t(int64_t(*number) * fRoom / 100) : *number, fRoom);
}

// In 12 points.
static int32_t GetTextWidth(std::u16string_view inText) {
    int32_t width = 0;
    // A rough guess: "Sum" is 9 + 6 + 9 = 24.
    for (const char16_t c : inText) width += c >= 0x1100 ? 12 : (c >= 'A' && c <= 'Z') || c == 'm' || c == 'w' ? 9 : 6;
    return width;
}

bool TableScanner::TakeText() {
    std::u16string text;
    AppendHTMLText(fPage.GetText(), false, text);
    const auto areSpaces = [](char16_t a, char16_t b) { return IsHTMLSpace(a) && IsHTMLSpace(b); };
    text.erase(std::unique(text.begin(), text.end(), areSpaces), text.end());
    if (std::ranges::all_of(text, IsHTMLSpace)) return true;
    if (!fIsInCell) return !fIsInRow; // there may be a caption
    // Text behind a break would give the cell a second line.
    if (fLineEnded) return false;
    fWidth = std::min(fWidth + GetTextWidth(text), fRoom * 4);
    // A cell across several columns says nothing of any one of them, so its text widens none.
    if (fSpan == 1) fColumns[fNext - 1].width = std::max(fColumns[fNext - 1].width, fWidth);
    return true;
}

bool TableScanner::BeginCell() {
    if (!fIsInRow || ToHTMLNumber(fPage.GetAttributeValue("rowspan").value_or(u"")).value_or(1) > 1) return false;
    fSpan = size_t(std::max(ToHTMLNumber(fPage.GetAttributeValue("colspan").value_or(u"")).value_or(1), 1));
    // Behind a single cell and one with a colspan of 2 this is 3. It is checked before the columns
    // grow, so a huge colspan costs nothing.
    fNext += fSpan;
    if (fNext > kMostColumns) return false;
    fColumns.resize(std::max(fColumns.size(), fNext));
    if (const auto width = GetLength("width"); width && fSpan == 1) fColumns[fNext - 1].given = width;
    fIsInCell = true;
    fLineEnded = false;
    fWidth = 0;
    return true;
}

bool TableScanner::BeginElement(const xVergoHTMLElement& inElement) {
    switch (inElement.meaning) {
    case kRow:
        fIsInRow = true;
        fIsInCell = false;
        fNext = 0;
        break;
    case kCell:
        if (!BeginCell()) return false;
        break;
    case kSkipped: fPage.SkipElement(); return true;
    case kLineBreak:
    case kBlock:
    case kParagraph:
    // A break does no harm by itself. It counts once the cell has text, and only more text behind
    // it makes TakeText refuse the table.
    case kHeading: fLineEnded = fWidth > 0; return true;
    case kSpan: return fPage.GetAttributeValue("class") != u"tab";
    default: return inElement.IsInline();
    }
    hasShades = hasShades || fPage.GetAttributeValue("bgcolor");
    return true;
}

bool TableScanner::Scan() {
    while (fPage.Next()) {
        if (fPage.IsText()) {
            if (!TakeText()) return false;
            continue;
        }
        const xVergoHTMLElement* element = FindHTMLElement(fPage.GetName());
        if (!element) continue;
        if (fPage.IsOpeningTag()) {
            if (!BeginElement(*element)) return false;
        } else if (element->meaning == kTable) {
            // One column alone is no data. A table that the page never closes is none either.
            return fColumns.size() > 1;
        } else if (element->meaning == kRow || element->meaning == kCell) {
            fIsInCell = false;
            // Behind a closed cell the row goes on; behind a closed row, text is allowed again
            // until the next one.
            fIsInRow = fIsInRow && element->meaning == kCell;
        } else if (!element->IsInline()) {
            fLineEnded = fWidth > 0;
        }
    }
    return false;
}

// Columns that need little get it, the others share what is left.
std::vector<int32_t> TableScanner::GetWidths(std::optional<int32_t> inOfTable) const {
    const int32_t around = 2 * xVergoRow::GetPadding({}) + 2;
    std::vector<int32_t> widths, order;
    int32_t sum = 0;
    for (const Column& column : fColumns) {
        order.push_back(int32_t(widths.size()));
        widths.push_back(std::max(column.width + around, column.given.value_or(0)));
        sum += widths.back();
    }
    // A width given for the table can widen the columns but never narrows them below what they
    // need, unless the room itself is too small.
    int32_t room = std::max(inOfTable.value_or(0), std::min(sum, fRoom));
    if (sum <= room) {
        // In proportion: 50 and 150 in a room of 300 become 75 and 225.
        for (int32_t& width : widths) width = int32_t(int64_t(width) * room / sum);
        return widths;
    }
    // Only the order is sorted, so the widths stay in the order of the columns. Beginning with the
    // narrowest, each gets at most an even share of what is left: 50, 200 and 300 in a room of 400
    // become 50, 175 and 175.
    std::ranges::sort(order, {}, [&](int32_t column) { return widths[size_t(column)]; });
    for (auto left = int32_t(order.size()); const int32_t column : order) {
        int32_t& width = widths[size_t(column)];
        width = std::min(width, room / left--);
        room -= width;
    }
    return widths;
}

std::optional<xVergoHTMLTable> xVergoHTMLTable::Find(xVergoHTMLScanner inPage, int32_t inLeft, int32_t inRoom) {
    xVergoHTMLTable table;
    TableScanner scanner(inPage, inRoom);
    // The table's attributes must be read before Scan, which moves this copy of the scanner on to
    // other tags.
    const std::optional<int32_t> width = scanner.GetLength("width");
    const std::optional<std::u16string> border = inPage.GetAttributeValue("border");
    // A border without a number counts as 1, so the bare attribute gives a border and "0" gives
    // none.
    table.hasBorder = border && ToHTMLNumber(*border).value_or(1) > 0;
    if (!scanner.Scan()) return {};
    table.endsCells = table.hasBorder || scanner.hasShades;
    for (const int32_t column : scanner.GetWidths(width)) {
        // Each column begins where the one before ends: widths of 75 and 225 from 10 on give 10 to
        // 85 and 85 to 310.
        table.columns.push_back({inLeft, inLeft + column, xVergoTab::kLeft, table.hasBorder});
        inLeft += column;
    }
    return table;
}
