// The order in which text of several directions is seen. It is resolved for a whole paragraph, whose first strong
// character gives the direction of the rest (xVergoParagraphDirection); each line keeps its part.
#pragma once

#include "text/xVergoTabs.h"
#include "text/xVergoTextCursor.h"

#include <memory>

class xVergoTextOrder {
public:
    // Whether text may hold a character that is read from right to left, or sets a direction. Blocks may look so, too.
    static bool MayTurn(std::u16string_view inText);

    // Null for a paragraph that is read from left to right throughout, as most are. It begins with these tab stops, and
    // perhaps inside an object, of which so many units are left. Each cell of a row has its own direction.
    static std::shared_ptr<const xVergoTextOrder> Resolve(std::u16string_view inParagraph,
                                                          const xVergoTabs& inTabs = {}, int32_t inUnitsAfter = 0);

    // Levels as the bidirectional rules have them: odd ones are read from right to left.
    uint8_t GetParagraphLevel() const { return fParagraph; }
    bool IsRightToLeft() const { return fParagraph & 1; }
    struct Run {
        int32_t end;           // in the data
        uint8_t level, around; // around it: that of its cell, or of the paragraph
        bool operator==(const Run&) const = default;
    };
    const Run& GetRun(int32_t inPosition) const; // the last one beyond the end

    // A line, its positions counted from its start; null when it is read from left to right. From inTextEnd on there
    // are spaces and a return, which stand where the line ends, whatever is before them.
    std::shared_ptr<const xVergoTextOrder> GetLine(int32_t inStart, int32_t inTextEnd, int32_t inEnd) const;
    // Whether a line that begins here and had that order keeps it.
    bool Holds(const xVergoTextOrder* inLine, int32_t inStart, int32_t inLength) const;

    bool operator==(const xVergoTextOrder&) const = default;

private:
    std::vector<Run> fRuns;
    uint8_t fParagraph = 0;
};
