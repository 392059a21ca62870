// The lines of a body on columns and pages. Pages are laid out again from where their lines have changed to where they
// begin with the same line as before.
#pragma once

#include "layout/xVergoLines.h"

#include <array>

struct xVergoPage {
    int32_t nbLines = 0, height = 0, nbChars = 0, nbUnits = 0; // of all columns together
    std::array<int32_t, xVergoDocParams::kMaxColumns> columnLines{};

    void Add(const xVergoLine& inLine, int32_t inSign) { // or take it off
        nbLines += inSign;
        height += inSign * inLine.height;
        nbChars += inSign * inLine.nbChars;
        nbUnits += inSign * inLine.nbUnits;
    }
    bool operator==(const xVergoPage&) const = default;
};

class xVergoPages : public oldpack::VObject {
public:
    xVergoPages(const xVergoDocParams& inParams, const xVergoLines& inLines) : fParams(inParams), fLines(inLines) {}

    void Paginate(int32_t inFirstPage);              // to the end
    void Update(const xVergoLines::Change& inLines); // what follows from a change of lines

    int32_t GetPageCount() const { return int32_t(fPages.size()); } // never 0 once there are lines
    int32_t CountLinesBefore(int32_t inPage) const;
    const xVergoPage& GetPage(int32_t inPage) const { return fPages[size_t(inPage)]; }
    int32_t GetColumnLineCount(int32_t inPage, int32_t inColumn) const {
        return GetPage(inPage).columnLines[size_t(inColumn)];
    }

    // A column of a page, and the line that it begins with.
    struct Column {
        int32_t page = 0, column = 0;
        xVergoLines::Place first{};
    };
    Column FindPageOfPosition(int32_t inPage, int32_t inColumn) const; // the last column with lines for one too many
    Column FindPageOfLine(int32_t inPosition) const;                   // a place in the data
    int32_t FindPageOfChar(int32_t inCharacter) const;                 // from 1

private:
    xVergoPage FillPage(int32_t inPage, xVergoLines::Place& ioLine) const;
    void FillPages(int32_t inPage, int32_t inLine, const xVergoLines::Change& inChange);
    bool HasNextColumn(const Column& inColumn) const {
        const int32_t next = inColumn.column + 1;
        return next < xVergoDocParams::kMaxColumns && GetColumnLineCount(inColumn.page, next) > 0;
    }

    const xVergoDocParams& fParams;
    const xVergoLines& fLines;
    std::vector<xVergoPage> fPages;
};
