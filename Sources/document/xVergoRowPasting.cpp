// Copied text in tables, and copied tables in text.
#include "document/xVergoExchange.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoSpelling.h"
#include "document/xVergoWriting.h"

#include <algorithm>

namespace {

using Line = std::vector<xVergoCharacterRange>; // in the parts between its tabs

// What was copied, and what becomes of it.
class CopiedText {
public:
    explicit CopiedText(xVergoDocument& ioDocument);

    bool IsWhole() const { // its last line has ended
        return fLines.size() > 1 && fLines.back().size() == 1 && IsEmpty(fLines.back()[0]);
    }
    bool HasSeveralLines() const { return CountLines() > 1; }
    bool HasTabs() const {
        return std::ranges::any_of(fLines, [](const Line& line) { return HasTabs(line); });
    }
    bool IsOfTable() const { return fIsOfTable; } // even if no row of it is left
    bool HasRows() const {
        return std::ranges::any_of(fLines, [&](const Line& line) { return HasTabs(line) && IsRow(line); });
    }
    bool BeginsWithRow() const { return HasStopsOfRow(fLines.front()); } // or what was one
    bool EndsWithRow() const { return IsRow(fLines.back()); }

    void EndLastLine();
    void MakeRows(const xVergoRow& inRow, const xVergoFormat& inLook); // like that one
    int32_t InsertAll(xVergoDocument& ioDocument);
    int32_t InsertIntoRow(xVergoDocument& ioDocument); // each into a cell of its own when these are free

private:
    static bool HasTabs(const Line& inLine) { return inLine.size() > 1; }
    static bool IsEmpty(const xVergoCharacterRange& inPart) { return inPart.start == inPart.end; }
    xVergoEngine& Text() const { return fDocument.GetEngine(); }
    bool IsRow(const Line& inLine) const { return xVergoRow::FindAt(Text(), inLine[0].start).has_value(); }
    xVergoFormat GetLook(const Line& inLine) const {
        return Text().DescribeCharacters(inLine[0].start, inLine[0].start).typing;
    }
    bool HasStopsOfRow(const Line& inLine) const { return xVergoRow::CountTabs(GetLook(inLine).tabs); }
    static int32_t CountMissing(const Line& inLine, const xVergoFormat& inLook) { // tabs, in a row that looks like that
        return xVergoRow::CountTabs(inLook.tabs) - int32_t(inLine.size()) + 1;
    }
    size_t CountLines() const { return fLines.size() - IsWhole(); }
    void FindLines();
    void CompleteRows();
    void CompleteFirstRow();
    void FitRows(int32_t inWidth);
    Line FindCells() const;

    xVergoDocument& fDocument;
    std::vector<Line> fLines;
    bool fIsOfTable = false;
};

} // namespace

static std::u16string MakeTabs(int32_t inCount) {
    std::u16string tabs;
    for (int32_t i = 0; i < inCount; i++) AppendTab(tabs);
    return tabs;
}

CopiedText::CopiedText(xVergoDocument& ioDocument) : fDocument(ioDocument) {
    xVergoEngine& text = Text();
    // The end of the line above rows.
    if (text.GetNbChars() > 1 && text.Describe(0, 0).paragraphEnd == 1 && xVergoRow::FindAt(text, 1))
        Text().Delete({0, 1});
    FindLines();
    fIsOfTable = std::ranges::any_of(fLines, [this](const Line& line) { return HasStopsOfRow(line); });
    if (!fIsOfTable) return;
    if (HasTabs()) CompleteRows();
    for (const Line& line : fLines) { // text of cells, and what stood below a table
        const bool isText = !HasTabs(line) || &line == &fLines.back();
        if (isText && HasStopsOfRow(line) && !IsRow(line)) text.FormatParagraph(line[0].start, {});
    }
}

void CopiedText::FindLines() {
    int32_t start = 0, end = 0;
    fLines.assign(1, {});
    const auto endPart = [&](bool endsLine) {
        fLines.back().push_back({start, end});
        start = end + 1;
        if (endsLine) fLines.emplace_back();
    };
    for (xVergoTextCursor cursor = Text().WalkFrom(0); cursor.Next();) {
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

// Who drags across several rows seldom begins before the first cell and ends behind the last one.
void CopiedText::CompleteRows() {
    const int32_t end = Text().GetNbChars();
    if (CountLines() == 1 && !(IsWhole() && HasTabs())) {
        if (IsRow(fLines[0])) Text().Insert(end, MakeTabs(CountMissing(fLines[0], GetLook(fLines[0]))));
        return FindLines();
    }
    const Line& last = fLines.back();
    const xVergoFormat look = GetLook(fLines[fLines.size() - 2]); // what is cut off has lost its own
    const int32_t missing = CountMissing(last, look);
    if (xVergoRow::CountTabs(look.tabs) && std::ranges::all_of(last, IsEmpty)) { // nothing of it
        Text().Delete({last[0].start, end});
    } else if (missing >= 0 && HasTabs(last) && IsEmpty(last[0])) {
        Text().FormatParagraph(end, look);
        Text().Insert(end, MakeTabs(missing) + kReturn);
    }
    CompleteFirstRow();
    FindLines();
}

// A line with text that begins with a tab may be whole and no row, with a stop more. It is when it stands alone, or
// above rows with other stops. Where cells end with a tab, stops come in pairs; the last tab may be missing there, and
// an odd number leads to each cell.
void CopiedText::CompleteFirstRow() {
    const Line &first = fLines[0], &next = fLines[1];
    const xVergoFormat look = GetLook(first);
    const int32_t tabs = xVergoRow::CountTabs(look.tabs), missing = CountMissing(first, look);
    const bool endsCells = tabs == look.tabs.GetCount();
    const bool hasText = !std::ranges::all_of(first, IsEmpty), isAlone = std::ranges::all_of(next, IsEmpty);
    const bool mayBeWhole = hasText && IsEmpty(first[0]) && missing == 1 && !(endsCells && tabs % 2 == 0);
    const bool isAboveOthers = IsRow(next) && xVergoRow::CountTabs(GetLook(next).tabs) != tabs;
    if (IsRow(first) || (mayBeWhole && (isAlone || isAboveOthers))) return;
    Text().Insert(0, MakeTabs(missing - (endsCells && missing % 2 == 0)));
}

void CopiedText::EndLastLine() {
    if (IsWhole()) return;
    Text().Insert(Text().GetNbChars(), u"\r");
    FindLines();
}

void CopiedText::MakeRows(const xVergoRow& inRow, const xVergoFormat& inLook) {
    EndLastLine();
    const auto cells = size_t(inRow.CountCells());
    for (size_t i = CountLines(); i-- > 0;) { // from the end, so that places hold
        const Line& line = fLines[i];
        const auto taken = int32_t(std::min(line.size(), cells));
        Text().Insert(line.back().end, MakeTabs(inRow.CountTabs() - inRow.GetTabsBefore(taken - 1)));
        for (size_t part = line.size(); part-- > 1;) {
            const int32_t start = line[part].start;
            if (part < cells)
                Text().Insert(start, MakeTabs(inRow.EndsCells()));
            else
                Text().Replace({start - 1, start}, u" "); // more than there are cells
        }
        Text().Insert(line[0].start, MakeTabs(1));
        Text().FormatParagraph(line[0].start, inLook);
    }
    FindLines();
}

// Those of wider pages would lose their last cells to the next line.
void CopiedText::FitRows(int32_t inWidth) {
    for (const Line& line : fLines) {
        const int32_t place = line[0].start;
        const std::optional<xVergoRow> row = HasTabs(line) ? xVergoRow::FindAt(Text(), place) : std::nullopt;
        if (!row) continue;
        xVergoFormat look = Text().DescribeCharacters(place, place).typing;
        const int32_t width = look.tabs.GetTabs().back().position;
        if (width + look.properties.GetProperty(PROP_RIGHT_INDENT) <= inWidth) continue;
        look.properties.SetProperty(PROP_RIGHT_INDENT, std::max(inWidth - width, 0));
        if (width > inWidth) {
            std::vector<xVergoColumn> columns = row->GetColumns();
            for (xVergoColumn& column : columns) {
                column.left = column.left * inWidth / width;
                column.right = column.right * inWidth / width;
            }
            look.tabs = xVergoRow::MakeStops(columns, xVergoRow::GetPadding(look.properties), row->EndsCells());
        }
        Text().FormatParagraph(place, look);
    }
}

int32_t CopiedText::InsertAll(xVergoDocument& ioDocument) {
    FitRows(GetAreaTextWidth(ioDocument, ioDocument.GetCurrentAreaNumber()));
    return InsertNative(ioDocument, ExportNative(fDocument, Text().Describe(0, Text().GetNbChars())));
}

// ---- Single cells ----

Line CopiedText::FindCells() const {
    Line cells;
    for (const Line& line : fLines) cells.insert(cells.end(), line.begin(), line.end());
    while (cells.size() > 1 && IsEmpty(cells.back())) cells.pop_back();
    cells.erase(cells.begin(), std::ranges::find_if_not(cells.begin(), cells.end() - 1, IsEmpty));

    // Where cells end with a tab, two lie between them.
    bool haveEnds = cells.size() % 2 == 1 && !HasSeveralLines();
    for (size_t i = 1; i < cells.size(); i += 2) haveEnds = haveEnds && IsEmpty(cells[i]);
    for (size_t i = 1; haveEnds && i < cells.size(); i++) cells.erase(cells.begin() + ptrdiff_t(i));
    if (HasSeveralLines()) std::erase_if(cells, IsEmpty);
    return cells;
}

int32_t CopiedText::InsertIntoRow(xVergoDocument& ioDocument) {
    xVergoEngine& text = ioDocument.GetEngine();
    const auto findRow = [&] { return *xVergoRow::FindAt(text, text.GetSelectionEnd()); };
    const xVergoRow row = findRow();
    const int32_t first = row.GetCellAt(text.GetSelectionEnd());
    const Line cells = FindCells();
    const auto count = int32_t(cells.size());
    bool areFree = !HasSeveralLines() && first + count <= row.CountCells();
    for (int32_t i = 1; i < count; i++) areFree = areFree && row.IsFree(first + i);
    return Edit(ioDocument, [&](xVergoEngine&) {
        return text.WithUndo(kInsertAction, 0, [&] {
            int32_t error = kDone;
            for (int32_t i = 0; i < count && !error; i++) {
                const auto [start, end] = cells[size_t(i)];
                if (start == end) continue;
                if (i) {
                    const int32_t place = areFree ? findRow().GetCell(first + i).start : text.GetSelectionEnd();
                    text.Select(place, place);
                }
                if (i && !areFree) error = text.Insert(u" ");
                const xVergoTextRange range = Text().Describe(start, end);
                if (!error) error = ImportNative(ioDocument, ExportNative(fDocument, range));
            }
            return error;
        });
    });
}

// ---- Where it goes ----

// Rows stand in paragraphs of their own.
static int32_t InsertBetweenParagraphs(xVergoDocument& ioDocument, CopiedText& ioCopied) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const StUndoGroup group(ioDocument.GetUndo(), kInsertGroup);
    if (ioCopied.EndsWithRow()) ioCopied.EndLastLine();
    if (ioCopied.BeginsWithRow() && text.GetSelectionStart() > text.GetParagraphStart())
        if (const int32_t error = InsertCharacters(ioDocument, u"\r")) return error;
    return ioCopied.InsertAll(ioDocument);
}

// Writing goes on below, in a cell if there is one.
static int32_t InsertAbove(xVergoDocument& ioDocument, CopiedText& ioCopied) {
    const int32_t result = ioCopied.InsertAll(ioDocument);
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t place = FindPlaceToWrite(text, text.GetSelectionEnd(), false);
    if (place != text.GetSelectionEnd()) text.Select(place, place);
    return result;
}

// Into cells. Rows, and lines with tabs, go above the one in which somebody pastes them.
static int32_t InsertInTable(xVergoDocument& ioDocument, CopiedText& ioCopied, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    const bool hasRows = ioCopied.HasTabs() && (ioCopied.HasSeveralLines() || ioCopied.IsWhole());
    if (!hasRows) return ioCopied.InsertIntoRow(ioDocument);
    const int32_t start = inRow.GetStart();
    if (ioCopied.HasRows())
        ioCopied.EndLastLine();
    else
        ioCopied.MakeRows(inRow, text.Describe(start, start).typing);
    text.Select(start, start);
    return InsertAbove(ioDocument, ioCopied);
}

int32_t InsertCopied(xVergoDocument& ioDocument, xVergoDocument& ioCopied, const std::function<int32_t()>& inInsert) {
    CopiedText copied(ioCopied);
    const xVergoEngine& text = ioDocument.GetEngine();
    const auto findRow = [&](int32_t place) { return xVergoRow::FindAt(text, place); };
    const bool isAtRow = findRow(text.GetSelectionStart()) || findRow(text.GetSelectionEnd());
    const bool isWholePlace = text.GetSelectionStart() == text.GetParagraphStart() &&
                              (text.SelectionEndsParagraph() || !text.HasRangeSelected());
    ioDocument.GetPicturesInPage().Deselect(); // the next keys are for the text
    if (isWholePlace && copied.IsWhole())      // also between a paragraph and a row
        return copied.IsOfTable() || isAtRow ? InsertAbove(ioDocument, copied) : inInsert();
    const StRoomToWrite room(ioDocument);
    const std::optional<xVergoRow> row = findRow(text.GetSelectionStart());
    if (!row && !copied.IsOfTable()) return inInsert();
    const int32_t result = row ? InsertInTable(ioDocument, copied, *row) : InsertBetweenParagraphs(ioDocument, copied);
    CheckParagraphSpelling(ioDocument);
    return result;
}
