// The columns and rows into which bars cut a grid. Both count from 0; the bar behind each has its number. Places of
// bars are measured from the start of the column or row that they end.
#pragma once

#include "views/VSplitBars.h"

#include <array>
#include <optional>
#include <vector>

namespace oldpack {

class VSplitGrid {
public:
    int32_t Count(VSplit inSplit) const { return int32_t(fBands[inSplit].size()); }
    int32_t GetStart(VSplit inSplit, int32_t inIndex) const;
    int32_t GetLength(VSplit inSplit, int32_t inIndex) const;

    void AddBar(VSplit inSplit, int32_t inIndex, int32_t inPosition, bool inFixed); // cuts one in two
    void DeleteBar(VSplit inSplit, int32_t inIndex);
    void MoveBar(VSplit inSplit, int32_t inIndex, int32_t inPosition);

    // Makes the columns or rows fill that much. Those that aren't fixed share the change, or the last one takes it.
    void Fit(VSplit inSplit, int32_t inExtent);

    struct Bar {
        VSplit split;
        int32_t index;
    };
    std::optional<Bar> FindBar(const VPoint& inPoint) const;

private:
    struct Band { // a column or a row
        double length = 0;
        bool isFixed = false;
    };

    std::array<std::vector<Band>, 2> fBands{std::vector<Band>(1), std::vector<Band>(1)}; // by VSplit
};

} // namespace oldpack
