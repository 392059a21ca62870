// A table that is being designed. In the text it is a paragraph for each row, with tab stops between the cells.
//
//     xVergoTable table(document, templates[0]);
//     table.SetColumnCount(3);
//     InsertCharacters(document, table.MakeText(format));
#pragma once

#include "dialogs/xVergoTableTemplates.h"
#include "document/xVergoHostReference.h"

#include <array>
#include <memory>

// Numbers in cells; what they are written as is a style of FormatNumber.
struct xVergoTableNumbers {
    int32_t start = 1, style = 0;
};

// What a template gives a line or a column, and over that, what its user chose.
struct xVergoTableLook {
    xVergoFormatChoice format, chosen;
    void Choose(const xVergoSetting& inSetting) {
        format.Set(inSetting.id, inSetting.value);
        chosen.Set(inSetting.id, inSetting.value);
    }
};

struct xVergoTableLine : xVergoTableLook {
    bool isNumbered = false, isEmpty = false;
    bool IsHeading() const { return isNumbered || isEmpty; } // its cells don't hold what columns say
    xVergoTableNumbers numbers;
};

struct xVergoTableColumn : xVergoTableLook {
    enum Content : uint8_t { kNothing = 1, kNumbers, kField };

    Content content = kNothing;
    xVergoTab::Kind alignment = xVergoTab::kLeft;
    xVergoTableNumbers numbers;
    int32_t width = 0;
    bool isFixed = false;                                     // by the user; the others share what is left
    std::unique_ptr<xVergoHostReference> reference = nullptr; // a field, read record by record
};

class xVergoTable {
public:
    static constexpr int32_t kMaxColumns = 50;
    enum LineKind : uint8_t { kFirstLine, kEvenLines, kOddLines, kLastLine, kLineKinds };

    xVergoTable(xVergoDocument& ioDocument, const xVergoTableTemplate& inTemplate);

    void UseTemplate(const xVergoTableTemplate& inTemplate); // takes the place of all that was chosen
    void SetFont(int32_t inFont, int32_t inSize);
    int32_t GetFont() const { return fFont; }
    int32_t GetFontSize() const { return fSize; }

    // Lines and columns keep what was chosen for them. Columns that are no longer there come back as they were.
    int32_t GetColumnCount() const { return fColumnCount; }
    void SetColumnCount(int32_t inCount);
    int32_t GetLineCount() const { return fLineCount; }
    void SetLineCount(int32_t inCount);
    int32_t GetDataLineCount() const {
        return fLineCount - lines[kFirstLine].IsHeading() - lines[kLastLine].IsHeading();
    }
    void SetDataLineCount(int32_t inCount) { SetLineCount(fLineCount - GetDataLineCount() + inCount); }

    // Columns without a width of their own share what the others leave. False when nothing is left for them, unless
    // some may lose theirs.
    bool FitColumns(bool inMayLoseWidth);

    // To be inserted where this formatting holds. A sample of fewer lines has the first ones and the last.
    std::u16string MakeText(const xVergoFormat& inBefore, int32_t inMostLines = INT32_MAX) const;

    std::array<xVergoTableLine, kLineKinds> lines;
    std::vector<xVergoTableColumn> columns; // at least as many as there are
    bool hasRules = false;                  // between columns

private:
    void FormatLines();
    void FormatColumns();
    LineKind GetLineKind(int32_t inLine) const;
    bool EndsCells() const;
    xVergoTabs MakeStops(const xVergoProperties& inLine) const;
    std::u16string GetCell(int32_t inLine, int32_t inColumn) const;

    xVergoDocument& fDocument;
    const xVergoTableTemplate* fTemplate;
    int32_t fFont, fSize;
    int32_t fColumnCount = 4, fLineCount = 5;
};
