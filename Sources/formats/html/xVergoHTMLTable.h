// Tables of data on pages, which become rows. What only lays out a page doesn't.
#pragma once

#include "formats/html/xVergoHTMLScanner.h"
#include "text/xVergoRow.h"

struct xVergoHTMLTable {
    std::vector<xVergoColumn> columns;
    bool hasBorder = false, isFirstRow = true;
    bool endsCells = false; // with a tab, for rules and shades

    // The scanner is at its opening tag. Columns are as wide as the page says, or as what they hold, within some room.
    // None: its cells hold more than a line of text each, or some reach over several rows.
    static std::optional<xVergoHTMLTable> Find(xVergoHTMLScanner inPage, int32_t inLeft, int32_t inRoom);
};
