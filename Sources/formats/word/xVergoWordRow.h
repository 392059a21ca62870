// A row of a table in a Word document.
#pragma once

#include "formats/word/xVergoWordFormatting.h"

class xVergoWordRow : public xVergoForeignRow {
public:
    explicit xVergoWordRow(xVergoWordSprms inChanges); // those of the row's end

private:
    void ReadTableDefinition(const xVergoWordSprms& inChange);
    void ReadShades(const xVergoWordSprms& inChange);
    void ChangeCells(const xVergoWordSprms& inChange);
};
