#include "layout/xVergoPages.h"

#include <algorithm>

// A page is laid out from its first line on, whatever stands before it. The line behind it is the next page's first.
xVergoPage xVergoPages::FillPage(int32_t inPage, xVergoLines::Place& ioLine) const {
    const int32_t textHeight = fParams.GetTextHeight(inPage);
    const int32_t columns = std::clamp<int32_t>(fParams.columnCount, 1, xVergoDocParams::kMaxColumns);
    xVergoPage page;
    xVergoLines::Place previous, beforePrevious;
    int32_t column = 0, height = 0; // of the column
    for (; ioLine; fLines.GetList().Next(ioLine)) {
        int32_t& lines = page.columnLines[size_t(column)];
        if (height + ioLine->height > textHeight && lines > 0) {
            // No paragraph leaves a single line at the end of a column, or at the start of the next.
            const bool takePrevious =
                fParams.widowControl && lines > 1 && page.nbLines > 2 && !previous->Has(kLastOfParagraph) &&
                (ioLine->Has(kLastOfParagraph | kLastOfText) || beforePrevious->Has(kLastOfParagraph)) &&
                previous->height + ioLine->height <= textHeight;
            if (takePrevious) {
                lines--;
                page.Add(*previous, -1);
                ioLine = previous;
                previous = beforePrevious;
            }
            if (++column == columns) return page;
            height = 0;
        }
        page.Add(*ioLine, 1);
        page.columnLines[size_t(column)]++;
        height += ioLine->height;
        beforePrevious = std::exchange(previous, ioLine);

        const bool endsPage = ioLine->Has(kEndsWithPageBreak);
        if (!endsPage && !ioLine->Has(kEndsWithColumnBreak)) continue;
        height = 0;
        if (!endsPage && ++column < columns) continue;
        fLines.GetList().Next(ioLine);
        return page;
    }
    return page;
}

void xVergoPages::FillPages(int32_t inPage, int32_t inLine, const xVergoLines::Change& inChange) {
    const int32_t growth = inChange.inserted - inChange.removed, count = GetPageCount();
    std::vector<xVergoPage> pages;
    int32_t old = inPage, oldLine = inLine; // an old page, and its first line
    int32_t end = count;                    // of the old pages that are replaced
    for (xVergoLines::Place line = fLines.GetLine(inLine); line;) {
        const int32_t page = inPage + int32_t(pages.size());
        if (line.index >= inChange.first + inChange.inserted && page > 0) {
            // From where a page begins with the line it began with before, all is as it was. (Only the first page may
            // have a height of its own.)
            while (old < count && (old == 0 || oldLine + growth < line.index)) oldLine += GetPage(old++).nbLines;
            if (old < count && oldLine + growth == line.index) {
                end = old;
                break;
            }
        }
        pages.push_back(FillPage(page, line));
    }
    const auto at = fPages.erase(fPages.begin() + inPage, fPages.begin() + end);
    fPages.insert(at, pages.begin(), pages.end());
}

int32_t xVergoPages::CountLinesBefore(int32_t inPage) const {
    int32_t lines = 0;
    for (int32_t page = 0; page < inPage; page++) lines += GetPage(page).nbLines;
    return lines;
}

void xVergoPages::Paginate(int32_t inFirstPage) {
    const int32_t first = std::clamp(inFirstPage, 0, GetPageCount());
    FillPages(first, CountLinesBefore(first), {.first = fLines.GetNbLines()});
}

void xVergoPages::Update(const xVergoLines::Change& inLines) {
    if (inLines.removed == 0 && inLines.inserted == 0) return;
    int32_t page = 0, line = 0;
    while (page + 1 < GetPageCount() && line + GetPage(page).nbLines <= inLines.first) line += GetPage(page++).nbLines;
    if (page > 0) line -= GetPage(--page).nbLines; // lines may fit on the page before now, or leave it
    FillPages(page, line, inLines);
}

xVergoPages::Column xVergoPages::FindPageOfPosition(int32_t inPage, int32_t inColumn) const {
    Column found{.page = std::min(inPage, GetPageCount() - 1)};
    int32_t line = CountLinesBefore(found.page);
    while (found.column < inColumn && HasNextColumn(found)) line += GetColumnLineCount(found.page, found.column++);
    found.first = fLines.GetLine(line);
    return found;
}

xVergoPages::Column xVergoPages::FindPageOfLine(int32_t inPosition) const {
    const int32_t sought = fLines.FindLine(inPosition).index;
    int32_t line = 0;
    Column found;
    while (found.page + 1 < GetPageCount() && line + GetPage(found.page).nbLines <= sought)
        line += GetPage(found.page++).nbLines;
    while (HasNextColumn(found) && line + GetColumnLineCount(found.page, found.column) <= sought)
        line += GetColumnLineCount(found.page, found.column++);
    found.first = fLines.GetLine(line);
    return found;
}

int32_t xVergoPages::FindPageOfChar(int32_t inCharacter) const {
    int64_t characters = 0;
    for (int32_t page = 0; page < GetPageCount(); page++)
        if ((characters += GetPage(page).nbChars) >= inCharacter) return page + 1;
    return GetPageCount();
}
