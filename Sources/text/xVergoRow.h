// A paragraph that people see as a row of a table. Its tab stops tell: one where the text of a cell stands, one at the
// rule behind the cell, and so on, with a right one at the end, which may be that of the last text. A tab leads to
// each. So a place with an odd number of tabs before it lies in a cell, and one with an even number between two cells,
// where nobody means to write. In a table without rules a tab leads from cell to cell; there the first stop tells,
// which only keeps the text off the table's edge.
//
// Keys, clicks and typing ask here where they go. Programs don't: they mean what they say.
#pragma once

#include "text/xVergoEngine.h"

class xVergoRow {
public:
    static std::optional<xVergoRow> FindAt(const xVergoEngine& inText, int32_t inPlace); // none: another paragraph

    int32_t GetStart() const { return fParts.front().start; }
    int32_t GetEnd() const { return fParts.back().end; } // before its return
    bool Contains(int32_t inPlace) const { return inPlace >= GetStart() && inPlace <= GetEnd(); }
    bool IsLastParagraph() const { return fIsLast; }

    // The place, or when it lies between cells, the nearest one in the cell before or behind. What was written between
    // two cells can be reached, to be taken away.
    int32_t GetPlaceInCell(int32_t inPlace, bool inBefore) const;

    // Cells are counted from 0. Between two, the next one is the one behind.
    int32_t GetCellAt(int32_t inPlace) const { return std::max(GetPart(inPlace) + fTabsOfCell - 2, 0) / fTabsOfCell; }
    int32_t GetNextCell(int32_t inPlace) const { return (GetPart(inPlace) + fTabsOfCell - 1) / fTabsOfCell; }
    int32_t GetCellStart(int32_t inCell) const; // of the last one, when there are fewer
    bool HasStopsFor(int32_t inCell) const { return GetTabsBefore(inCell) <= (HasRules() ? fStops : CountTabs()); }
    bool IsFree(int32_t inCell) const {
        return !CountMissingTabs(inCell) && fParts[size_t(GetTabsBefore(inCell))].isBlank;
    }
    int32_t GetTabsBefore(int32_t inCell) const { return inCell * fTabsOfCell + 1; }
    int32_t CountTabs() const { return int32_t(fParts.size()) - 1; }
    int32_t CountMissingTabs(int32_t inCell) const { return std::max(GetTabsBefore(inCell) - CountTabs(), 0); }

    bool NeedsItsTabs() const { return CountTabs() <= fStops; }
    void AppendText(xVergoCharacterRange inWithin, std::vector<xVergoCharacterRange>& ioTo) const; // all but tabs

private:
    struct Part { // between two tabs
        int32_t start, end;
        bool isBlank = true;
    };
    int32_t GetPart(int32_t inPlace) const;
    bool HasRules() const { return fTabsOfCell == 2; }
    bool IsCell(int32_t inPart) const { return inPart > 0 && (inPart - 1) % fTabsOfCell == 0; }

    std::vector<Part> fParts;
    int32_t fStops = 0, fTabsOfCell = 2;
    bool fIsLast = true;
};

// The place, unless a person wouldn't write there: then the one in the cell before or behind.
int32_t FindPlaceToWrite(const xVergoEngine& inText, int32_t inPlace, bool inBefore);

// What a person can delete of some characters, in order. Rows of which a part is left keep their tabs, and don't run
// into another paragraph.
std::vector<xVergoCharacterRange> FindDeletable(const xVergoEngine& inText, xVergoCharacterRange inRange);
int32_t Delete(xVergoEngine& ioText, std::span<const xVergoCharacterRange> inRanges); // leaves the caret at the first

// For what has no return itself: the last one of a selection stays where the rest would run into a row.
void SelectReplaced(xVergoEngine& ioText);

// Goes where a person writes, and of a selection deletes what can't be replaced as one.
int32_t PrepareToWrite(xVergoEngine& ioText);

// Styled text from elsewhere. Below a table at the end of all text, writing goes on as it would have.
int32_t InsertCopied(xVergoEngine& ioText, std::u16string_view inText);

// Rows keep their stops, indents and borders: of a style sheet they take the look of characters.
xVergoStyleSheet GetStyleSheetAt(const xVergoEngine& inText, int32_t inPlace, const xVergoStyleSheet& inStyleSheet);
int32_t SetStyleSheet(xVergoEngine& ioText, xVergoCharacterRange inRange, int16_t inID,
                      const xVergoStyleSheet& inStyleSheet);
