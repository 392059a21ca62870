// Returns at the ends of a row's cells. As each line of a row is a paragraph, they would push the next cells down.
// These go on beside the text instead, where all of that is on the row's first line and fits its cells; the empty lines
// come below it.
#pragma once

#include "formats/xVergoForeignRow.h"
#include "layout/xVergoLineBreaker.h"
#include "text/xVergoTextBuilder.h"

#include <optional>

// What a row has up to where its text ends.
struct xVergoRowState {
    std::vector<int32_t> alignments = {}; // of its cells
    bool isBelowBorder = false;           // that of another line or row, or none is due there
    int32_t height = 0;                   // of the lines that have ended, in points
    int32_t space = 0;                    // around the paragraphs of the last line, in twips
};

class xVergoCellReturns {
public:
    // Before the line gets the tabs of the cells behind its text.
    void EndLine(const xVergoTextBuilder& inText, const xVergoRowState& inState);
    void HoldTable() { fLines++, fFirstLine.reset(); } // in a cell: then all text stays where it is

    // Where a cell ends: whether its Returns were taken away, so that the next one goes on beside its text.
    bool MayGoBack(const xVergoForeignRow& inRow, size_t inCell) const {
        return fFirstLine && inRow.HasColumnBehind(inCell);
    }
    bool GoBack(xVergoTextBuilder& ioText, xVergoRowState& ioState, const xVergoForeignRow& inRow,
                const xVergoLayoutSettings& inLayout);

    // The looks of the empty lines that a row still lacks when it ends. The next row begins.
    std::vector<xVergoProperties> TakeEmptyLines();

private:
    struct Line {
        const xVergoTextBuilder* builder;
        xVergoTextBuilder::Paragraph text;
        xVergoRowState state;
    };
    size_t fLines = 0;                     // that have ended
    std::optional<Line> fFirstLine;        // of them; none when text stands below it
    std::vector<xVergoProperties> fBehind; // the looks of the others
    std::vector<xVergoProperties> fTaken;  // and those of the most that were taken away
};
