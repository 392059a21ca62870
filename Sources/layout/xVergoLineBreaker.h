// Breaks paragraphs into lines. The lines of a paragraph follow from its text, the formatting in force at its start and
// the width of the area, and from nothing else: laying out what changed gives the same lines as laying out everything.
#pragma once

#include "layout/xVergoDocParams.h"
#include "layout/xVergoFont.h"
#include "layout/xVergoLine.h"

#include <string_view>
#include <vector>

// What a text is laid out with.
struct xVergoLayoutSettings {
    const xVergoDocParams& params;
    const xVergoFontTable& fonts;
    bool inColumns; // the body; headers and footers reach from margin to margin

    int32_t GetTextWidth() const { return params.GetTextWidth(!inColumns); }
};

class xVergoLineBreaker {
public:
    explicit xVergoLineBreaker(const xVergoLayoutSettings& inSettings);
    ~xVergoLineBreaker();

    // Appends the lines of one paragraph: all up to and with its return or break, or to the end of the text, which may
    // be nothing. ioFormat is what is in force at its start, and then what is at its end.
    void BreakLines(std::u16string_view inParagraph, bool inEndsText, std::shared_ptr<const xVergoFormat>& ioFormat,
                    std::vector<xVergoLine>& ioLines);

private:
    struct Work; // the shaped runs and counters of a paragraph, kept for their memory
    const xVergoLayoutSettings& fSettings;
    std::unique_ptr<Work> fWork;
};

// The heights and widths that borders, indents and line spacing leave.
int32_t ComputeAvailableWidth(const xVergoProperties& inProperties, int32_t inTextWidth, bool inFirstLine);
int32_t ComputeLineHeight(const xVergoProperties& inProperties, uint16_t inFlags, int32_t inAscent, int32_t inDescent,
                          int32_t inFontHeight);

// What borders take of a line above and below its text.
struct xVergoBorderExtents {
    int32_t top, bottom;
};
xVergoBorderExtents GetBorderExtents(const xVergoProperties& inProperties, uint16_t inFlags);
