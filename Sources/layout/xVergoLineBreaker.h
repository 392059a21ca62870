// Breaks paragraphs into lines. The lines of a paragraph follow from its text, the formatting in force at its start and
// the width of the area, and from nothing else: laying out what changed gives the same lines as laying out everything.
#pragma once

#include "layout/xVergoDocParams.h"
#include "layout/xVergoFont.h"
#include "layout/xVergoLine.h"

#include <optional>
#include <string_view>
#include <vector>

// What a text is laid out with.
struct xVergoLayoutSettings {
    const xVergoDocParams& params;
    const xVergoFontTable& fonts;
    bool inColumns; // the body; headers and footers reach from margin to margin

    int32_t GetTextWidth() const { return params.GetTextWidth(!inColumns); }
    // Of pages; a special first one may be lower.
    int32_t GetTextHeight() const { return inColumns ? params.GetTextHeight(1) : params.kMaxLength; }
};

// Where a line begins, and what it takes over from the text before it.
struct xVergoLineStart {
    explicit xVergoLineStart(std::shared_ptr<const xVergoFormat> inFormat) : format(std::move(inFormat)) {}
    explicit xVergoLineStart(const xVergoLine& inLine)
        : format(inLine.start), nbUnitsAfter(inLine.nbUnitsAfter),
          flags(inLine.flags & (kFirstOfParagraph | kBeginsInWord)) {}

    std::shared_ptr<const xVergoFormat> format; // in force there
    int32_t position = 0;                       // in the paragraph
    int32_t nbUnitsAfter = 0;                   // as the line has it
    uint16_t flags = kFirstOfParagraph;         // or kBeginsInWord, or neither

    bool ContinuesAs(const xVergoLineStart& inOther) const { // wherever they are
        return nbUnitsAfter == inOther.nbUnitsAfter && flags == inOther.flags &&
               (format == inOther.format || *format == *inOther.format);
    }
};

class xVergoLineBreaker {
public:
    explicit xVergoLineBreaker(const xVergoLayoutSettings& inSettings);
    ~xVergoLineBreaker();

    // All up to and with a return or break, or to the end of the text, which may be nothing. It stays the caller's. The
    // order is null for a paragraph that is read from left to right throughout.
    void SetParagraph(std::u16string_view inParagraph, bool inEndsText,
                      std::shared_ptr<const xVergoTextOrder> inOrder) {
        fParagraph = inParagraph;
        fEndsText = inEndsText;
        fOrder = std::move(inOrder);
        fWordEnds.reset();
        fStretch = 1024;
    }
    // Whether a line that stood there reads in the order that the paragraph has now.
    bool HoldsOrder(const xVergoLine& inLine, int32_t inPosition) const {
        return fOrder ? fOrder->Holds(inLine.order.get(), inPosition, inLine.nbUnits) : !inLine.order;
    }

    // Appends the next lines, of a long paragraph a few at a time. False when these were the last; then what is in
    // force at its end is known.
    bool BreakLines(xVergoLineStart& ioStart, std::vector<xVergoLine>& ioLines);

    // How far letters stood out of any line so far: closely spaced ones are lower than their letters.
    int32_t GetLetterReach() const;

private:
    struct Work;                       // the shaped runs and counters of a paragraph, kept for their memory
    bool EndsWord(int32_t inPosition); // where there are no spaces
    bool BreakStretch(int32_t inLength, xVergoLineStart& ioStart, std::vector<xVergoLine>& ioLines);

    const xVergoLayoutSettings& fSettings;
    std::unique_ptr<Work> fWork;
    std::u16string_view fParagraph;
    std::shared_ptr<const xVergoTextOrder> fOrder;
    std::optional<std::vector<int32_t>> fWordEnds; // found when they are asked for
    bool fEndsText = false;
    int32_t fStretch = 0; // to be laid out next: short at first, as a change often ends soon
};

// What holds for the lines of a paragraph. Where indents would leave no room for words, they share half of it; the row
// of a table keeps its width.
xVergoProperties FitIndents(const xVergoFormat& inFormat, int32_t inTextWidth);

// The heights and widths that borders, indents and line spacing leave.
int32_t ComputeAvailableWidth(const xVergoProperties& inProperties, int32_t inTextWidth, bool inFirstLine);
int32_t ComputeLineHeight(const xVergoProperties& inProperties, uint16_t inFlags, int32_t inAscent, int32_t inDescent,
                          int32_t inFontHeight);

// A picture in the text is shown no wider than its line and no higher than the page.
double GetPictureScale(const xVergoPictureObject& inPicture, const xVergoFormat& inFormat,
                       const xVergoLayoutSettings& inSettings);

// What borders take of a line above and below its text.
struct xVergoBorderExtents {
    int32_t top, bottom;
};
xVergoBorderExtents GetBorderExtents(const xVergoProperties& inProperties, uint16_t inFlags);
