// A paragraph that people see as a row of a table: its stops are marked as those of one (xVergoTabs), it begins with a
// tab, and it has all of its tabs. One leads to the text of each cell. In a table with rules or colours between its
// columns, one more leads to where the cell ends; between that and the next one, nobody means to write.
//
// What a person does asks here where it goes (xVergoWriting.h). Programs don't: they mean what they say.
#pragma once

#include "text/xVergoEngine.h"

#include <algorithm>

// Of a table: from edge to edge, as far from where lines begin as tab stops are.
struct xVergoColumn {
    int32_t left = 0, right = 0;
    xVergoTab::Kind alignment = xVergoTab::kLeft;
    bool hasRule = false; // at its end
};

class xVergoRow {
public:
    static std::optional<xVergoRow> FindAt(const xVergoEngine& inText, int32_t inPlace); // none: another paragraph
    static std::vector<xVergoRow> FindIn(const xVergoEngine& inText, xVergoCharacterRange inRange); // also in part

    // The stops of rows, with their mark. With rules, or when asked, cells end with a tab. Text stands off the edges.
    static xVergoTabs MakeStops(std::span<const xVergoColumn> inColumns, int32_t inPadding, bool inEndsCells);
    static int32_t GetPadding(const xVergoProperties& inParagraph); // between its text and the edges of cells

    static int32_t CountTabs(const xVergoTabs& inStops); // that rows with these have; 0: they are no rows

    int32_t GetStart() const { return fParts.front().start; }
    int32_t GetEnd() const { return fParts.back().end; } // before its return
    bool Contains(int32_t inPlace) const { return inPlace >= GetStart() && inPlace <= GetEnd(); }
    bool IsLastParagraph() const { return fIsLast; }

    // Cells are counted from 0. A place between two belongs to the one before.
    int32_t CountCells() const { return (CountTabs() + fTabsOfCell - 1) / fTabsOfCell; }
    int32_t CountTabs() const { return int32_t(fParts.size()) - 1; }
    bool EndsCells() const { return fTabsOfCell == 2; } // with a tab
    int32_t GetTabsBefore(int32_t inCell) const { return inCell * fTabsOfCell + 1; }
    xVergoCharacterRange GetCell(int32_t inCell) const {
        const Part& part = fParts[size_t(GetTabsBefore(inCell))];
        return {part.start, part.end};
    }
    bool IsFree(int32_t inCell) const { return fParts[size_t(GetTabsBefore(inCell))].isBlank; }
    int32_t GetCellAt(int32_t inPlace) const { return std::max(GetPart(inPlace) - 1, 0) / fTabsOfCell; }

    // The place, or when it lies between cells, the nearest one in the cell before or behind. What was written between
    // two cells can be reached, to be taken away.
    int32_t GetPlaceInCell(int32_t inPlace, bool inBefore) const;

    void AppendText(xVergoCharacterRange inWithin, std::vector<xVergoCharacterRange>& ioTo) const; // all but tabs

    std::u16string MakeEmptyOne() const; // text of another row like it

    // Its columns, as its stops tell them.
    std::vector<xVergoColumn> GetColumns() const;
    int32_t FindColumn(double inX) const;
    xVergoTabs Align(int32_t inFirst, int32_t inLast, xVergoTab::Kind inAlignment) const; // its stops, with cells so

private:
    struct Part { // between two tabs
        int32_t start, end;
        bool isBlank = true;
    };
    int32_t GetPart(int32_t inPlace) const;
    bool LacksLastTab(int32_t inTabs) const; // and no other of them

    std::vector<Part> fParts;
    int32_t fTabsOfCell = 1;
    bool fIsLast = true;
    xVergoTabs fStops;
    int32_t fPadding = 0, fLeft = 0;
    std::u16string fMarks; // of direction, before the first tab
};

// A range in parts: rows, each by itself, and what lies between them. For an operation that changes formats alone; it
// gets a null pointer where there is no row, and answers a code that ends the walk.
template <typename Visit>
int32_t VisitRows(const xVergoEngine& inText, xVergoCharacterRange inRange, Visit inVisit) {
    const std::vector<xVergoRow> rows = xVergoRow::FindIn(inText, inRange);
    int32_t place = inRange.start, error = kDone;
    for (const xVergoRow& row : rows) {
        const int32_t start = std::max(place, row.GetStart());
        if (place < start) error = inVisit(xVergoCharacterRange{place, start}, nullptr);
        place = std::min(row.GetEnd() + !row.IsLastParagraph(), inRange.end);
        if (!error) error = inVisit(xVergoCharacterRange{start, place}, &row);
        if (error) return error;
    }
    const bool isDone = !rows.empty() && place == inRange.end;
    return isDone ? error : inVisit(xVergoCharacterRange{place, inRange.end}, nullptr);
}
