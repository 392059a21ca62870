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
    // fLines holds character places in the copied text, so each method that inserts or deletes
    // there ends with FindLines. The document must outlive this object, which edits it in place.
    explicit CopiedText(xVergoDocument& ioDocument) : fDocument(ioDocument) { FindLines(); }

    bool IsWhole() const { // its last line has ended
        // Text that ends with a return leaves one empty part behind it: "ab\r" gives {0, 2} and
        // then {3, 3}. Empty text has a single line and isn't whole.
        return fLines.size() > 1 && fLines.back().size() == 1 && IsEmpty(fLines.back()[0]);
    }
    bool HasSeveralLines() const { return CountLines() > 1; }
    bool HasTabs() const {
        return std::ranges::any_of(fLines, [](const Line& line) { return line.size() > 1; });
    }
    int32_t CountColumns() const; // of a spreadsheet, whose lines have as many tabs; 0: it is none
    bool HasRows() const {
        return std::ranges::any_of(fLines, [this](const Line& line) { return FindRow(line).has_value(); });
    }
    bool BeginsWithRow() const { return FindRow(fLines.front()).has_value(); }
    bool EndsWithRow() const { return FindRow(fLines.back()).has_value(); }

    void EndLastLine();
    void MakeRows(const xVergoEngine& inText, const xVergoRow& inRow); // like that one
    int32_t InsertAll(xVergoDocument& ioDocument);
    bool FitsInto(const xVergoRow& inRow, int32_t inFirst) const;   // from that cell on, and the others are free
    int32_t InsertIntoRow(xVergoDocument& ioDocument, bool inFits); // each into a cell of its own, or all into one

private:
    static bool IsEmpty(const xVergoCharacterRange& inPart) { return inPart.start == inPart.end; }
    xVergoEngine& Text() const { return fDocument.GetEngine(); }
    std::optional<xVergoRow> FindRow(const Line& inLine) const {
        return inLine.size() > 1 ? xVergoRow::FindAt(Text(), inLine[0].start) : std::nullopt;
    }
    size_t CountLines() const { return fLines.size() - IsWhole(); }
    void FindLines();
    void FitRows(int32_t inWidth);
    Line FindCells() const;

    xVergoDocument& fDocument;
    std::vector<Line> fLines;
};

} // namespace

static std::u16string MakeTabs(int32_t inCount) {
    std::u16string tabs;
    for (int32_t i = 0; i < inCount; i++) AppendTab(tabs);
    return tabs;
}

// Places count characters, and an object is one character. A part ends before its tab or break,
// and the next begins behind it: a, tab, b, return, c gives {0, 1} and {2, 3}, then {4, 5} in a
// second line.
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
    // The last part has no separator behind it. Because of this call each line has at least one
    // part, which front() and back() elsewhere need.
    endPart(false);
}

int32_t CopiedText::CountColumns() const {
    const size_t count = fLines[0].size();
    const auto isAlike = [&](const Line& line) { return line.size() == count; };
    // Lines of two, two and two parts give 2; lines of two and three give 0, and so do lines
    // without tabs. The empty line behind a last return is left out.
    return count > 1 && std::all_of(fLines.begin(), fLines.end() - IsWhole(), isAlike) ? int32_t(count) : 0;
}

void CopiedText::EndLastLine() {
    if (IsWhole()) return;
    Text().Insert(Text().GetNbChars(), u"\r");
    FindLines();
}

void CopiedText::MakeRows(const xVergoEngine& inText, const xVergoRow& inRow) {
    // The look comes from the start of the row in the target text, tab stops included, and each
    // new paragraph gets it below.
    const xVergoFormat look = inText.DescribeCharacters(inRow.GetStart(), inRow.GetStart()).typing;
    EndLastLine();
    const auto cells = size_t(inRow.CountCells());
    for (size_t i = CountLines(); i-- > 0;) { // from the end, so that places hold
        const Line& line = fLines[i];
        const auto taken = int32_t(std::min(line.size(), cells));
        // Adds the tabs that the row has behind the last cell filled. They go in first, since this
        // is the line's last place and the earlier ones don't move.
        Text().Insert(line.back().end, MakeTabs(inRow.CountTabs() - inRow.GetTabsBefore(taken - 1)));
        for (size_t part = line.size(); part-- > 1;) {
            const int32_t start = line[part].start;
            // One tab lies between two parts already. Where cells end with a tab of their own,
            // EndsCells makes that a second one; else nothing is added.
            if (part < cells)
                Text().Insert(start, MakeTabs(inRow.EndsCells()));
            else
                Text().Replace({start - 1, start}, u" "); // more than there are cells
        }
        Text().Insert(line[0].start, MakeTabs(1));
        Text().FormatParagraph(line[0].start, look);
    }
    FindLines();
}

// Those of wider pages would lose their last cells to the next line.
void CopiedText::FitRows(int32_t inWidth) {
    for (const Line& line : fLines) {
        const std::optional<xVergoRow> row = FindRow(line);
        if (!row) continue;
        const int32_t place = row->GetStart();
        xVergoFormat look = Text().DescribeCharacters(place, place).typing;
        const int32_t width = look.tabs.GetTabs().back().position;
        if (width + look.properties.GetProperty(PROP_RIGHT_INDENT) <= inWidth) continue;
        // In an area of 400, a row 350 wide with an indent of 80 gets one of 50; a row 500 wide
        // gets 0 and is narrowed below.
        look.properties.SetProperty(PROP_RIGHT_INDENT, std::max(inWidth - width, 0));
        if (width > inWidth) {
            std::vector<xVergoColumn> columns = row->GetColumns();
            for (xVergoColumn& column : columns) {
                // From 500 to 400, a column from 250 to 500 becomes one from 200 to 400. Columns
                // that touched still touch, as equal edges are scaled alike.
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

// Lines go together into one. Where cells end with a tab, two lie between them. A row has one more before the first.
Line CopiedText::FindCells() const {
    Line cells = fLines[0];
    if (HasSeveralLines()) {
        for (const Line& line : std::span(fLines).subspan(1)) cells.insert(cells.end(), line.begin(), line.end());
        std::erase_if(cells, IsEmpty);
        return cells;
    }
    if (BeginsWithRow()) cells.erase(cells.begin());
    bool haveEnds = Text().DescribeCharacters(0, 0).typing.tabs.GetTabsOfCell() == 2;
    // The gaps between such pairs of tabs stand at odd places. If one holds text, the tabs aren't
    // pairs and nothing is dropped.
    for (size_t i = 1; i < cells.size(); i += 2) haveEnds = haveEnds && IsEmpty(cells[i]);
    // After each erasure the next gap has moved one place nearer, so a step of one reaches it: a,
    // empty, b, empty becomes a, b.
    for (size_t i = 1; haveEnds && i < cells.size(); i++) cells.erase(cells.begin() + ptrdiff_t(i));
    return cells;
}

// The end of a line would begin another cell in the text that is there.
bool CopiedText::FitsInto(const xVergoRow& inRow, int32_t inFirst) const {
    const int32_t end = inFirst + int32_t(FindCells().size());
    if (HasSeveralLines() || end > inRow.CountCells()) return false;
    // The first part of an unfinished line joins what its cell holds, so that cell needn't be
    // free; a whole line needs its first cell free, too.
    for (int32_t cell = inFirst + !IsWhole(); cell < end; cell++)
        if (!inRow.IsFree(cell)) return false;
    return true;
}

int32_t CopiedText::InsertIntoRow(xVergoDocument& ioDocument, bool inFits) {
    xVergoEngine& text = ioDocument.GetEngine();
    // Looked up anew before each use, since inserting moves the cells. The end of the selection
    // must lie in a row.
    const auto findRow = [&] { return *xVergoRow::FindAt(text, text.GetSelectionEnd()); };
    const int32_t first = findRow().GetCellAt(text.GetSelectionEnd());
    const Line cells = FindCells();
    const auto count = int32_t(cells.size());
    return Edit(ioDocument, [&](xVergoEngine&) {
        return text.WithUndo(kInsertAction, 0, [&] {
            int32_t error = kDone;
            bool isFirst = true;
            for (int32_t i = 0; i < count && !error; i++) {
                const auto [start, end] = cells[size_t(i)];
                // An empty part leaves its cell as it is, and adds no space when the parts go into
                // one.
                if (start == end) continue;
                // The first part goes in at the selection and replaces it; later ones go into the
                // cells that follow, or behind what was just inserted.
                if (i) {
                    const int32_t place = inFits ? findRow().GetCell(first + i).start : text.GetSelectionEnd();
                    text.Select(place, place);
                }
                if (!std::exchange(isFirst, false) && !inFits) error = text.Insert(u" ");
                const xVergoTextRange range = Text().Describe(start, end);
                if (!error) error = ImportNative(ioDocument, ExportNative(fDocument, range));
            }
            return error;
        });
    });
}

// ---- Where it goes ----

// Rows stand in paragraphs of their own. Behind the rest of a line, they join those below.
static int32_t InsertBetweenParagraphs(xVergoDocument& ioDocument, CopiedText& ioCopied) {
    if (ioCopied.EndsWithRow()) ioCopied.EndLastLine();
    return Edit(ioDocument, [&](xVergoEngine& text) {
        return text.WithUndo(kInsertAction, 0, [&] {
            int32_t error = kDone;
            if (ioCopied.BeginsWithRow() && text.GetSelectionStart() > text.GetParagraphStart())
                error = text.Insert(u"\r");
            if (!error) error = ioCopied.InsertAll(ioDocument);
            const int32_t place = text.GetSelectionEnd();
            const auto isRow = [&](int32_t at) { return xVergoRow::FindAt(text, at).has_value(); };
            if (error || ioCopied.BeginsWithRow() || place == text.GetNbChars() || isRow(place)) return error;
            // place is in no row, but the characters on both sides of it are: it is the return of
            // an empty paragraph, which would part the pasted rows from the table below.
            return isRow(place - 1) && isRow(place + 1) ? text.Delete({place, place + 1}) : error;
        });
    });
}

// Writing goes on below, in a cell if there is one.
static int32_t InsertAbove(xVergoDocument& ioDocument, CopiedText& ioCopied) {
    ioCopied.EndLastLine();
    const int32_t result = ioCopied.InsertAll(ioDocument);
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t place = FindPlaceToWrite(text, text.GetSelectionEnd(), false);
    if (place != text.GetSelectionEnd()) text.Select(place, place);
    return result;
}

// Into cells. Rows, and lines with tabs that don't fit there, go above the one in which somebody pastes them.
static int32_t InsertInTable(xVergoDocument& ioDocument, CopiedText& ioCopied, const xVergoRow& inRow) {
    xVergoEngine& text = ioDocument.GetEngine();
    // One unfinished line with tabs doesn't count: if it doesn't fit, its parts go into a single
    // cell, with spaces between.
    const bool hasLines = ioCopied.HasTabs() && (ioCopied.HasSeveralLines() || ioCopied.IsWhole());
    const bool fits = ioCopied.FitsInto(inRow, inRow.GetCellAt(text.GetSelectionEnd()));
    if (fits || !hasLines) return ioCopied.InsertIntoRow(ioDocument, fits);
    if (!ioCopied.HasRows()) ioCopied.MakeRows(text, inRow);
    text.Select(inRow.GetStart(), inRow.GetStart());
    return InsertAbove(ioDocument, ioCopied);
}

int32_t InsertCopied(xVergoDocument& ioDocument, xVergoDocument& ioCopied, bool inHasLook,
                     const std::function<int32_t()>& inInsert) {
    CopiedText copied(ioCopied);
    const xVergoEngine& text = ioDocument.GetEngine();
    const auto findRow = [&](int32_t place) { return xVergoRow::FindAt(text, place); };
    // Whole paragraphs may go in here: the selection covers complete ones, or the caret stands at
    // the beginning of one.
    const bool isBetween = text.GetSelectionStart() == text.GetParagraphStart() &&
                           (text.SelectionEndsParagraph() || !text.HasRangeSelected());
    if (isBetween) {
        const std::optional<xVergoRow> replaced = findRow(text.GetSelectionStart());
        const int32_t columns = replaced && !inHasLook ? copied.CountColumns() : 0;
        // MakeRows ends the last line, so the text is whole afterwards and goes in above.
        if (columns && columns <= replaced->CountCells()) copied.MakeRows(text, *replaced);
        if (copied.IsWhole()) {
            const bool isAtRow = replaced || findRow(text.GetSelectionEnd());
            return copied.HasRows() || isAtRow ? InsertAbove(ioDocument, copied) : inInsert();
        }
    }
    const StRoomToWrite room(ioDocument);
    const std::optional<xVergoRow> row = findRow(text.GetSelectionStart());
    // Without tables on either side, the caller's own way of inserting is used.
    if (!row && !copied.HasRows()) return inInsert();
    const int32_t result = row ? InsertInTable(ioDocument, copied, *row) : InsertBetweenParagraphs(ioDocument, copied);
    CheckParagraphSpelling(ioDocument);
    return result;
}
