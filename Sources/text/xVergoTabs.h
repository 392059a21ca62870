// The tab stops of a paragraph, in the order of their positions. With them goes whether the paragraph is a row of a
// table.
#pragma once

#include "core/VObject.h"

#include <span>
#include <vector>

struct xVergoTab {
    enum Kind : uint8_t { kRemoved = 0, kLeft, kCentred, kRight, kDecimal, kBar };

    int16_t position = 0; // in points, from the left edge of the text area
    uint8_t leader = 0;   // the character that fills the way to the stop
    uint8_t kind = kLeft; // kRemoved takes away the stop at the position

    // As the value of a property: position, leader and kind from the highest bits down.
    static constexpr xVergoTab FromValue(int32_t inValue) {
        return {int16_t(inValue >> 16), uint8_t(inValue >> 8), uint8_t(inValue)};
    }
    constexpr int32_t ToValue() const {
        return int32_t(uint32_t(uint16_t(position)) << 16 | uint32_t(leader) << 8 | kind);
    }
    bool operator==(const xVergoTab&) const = default;

    // What marks a row stands among the stops, as one that readers who don't know it pass over. Its leader is how many
    // tabs lead from one cell to the next.
    static constexpr int16_t kRowMark = INT16_MIN;
    constexpr bool IsRowMark() const {
        return position == kRowMark && kind == kRemoved && (leader == 1 || leader == 2);
    }
};

class xVergoTabs : public oldpack::VObject {
public:
    static constexpr int32_t kMaxCount = 256;

    bool operator==(const xVergoTabs& inOther) const { return fTabs == inOther.fTabs; }

    std::span<const xVergoTab> GetTabs() const { return std::span(fTabs).subspan(HasRowMark()); }
    int32_t GetCount() const { return int32_t(GetTabs().size()); }
    const xVergoTab& GetTab(int32_t inIndex) const { return GetTabs()[size_t(inIndex)]; } // from 0
    bool Contains(const xVergoTab& inTab) const;
    const xVergoTab* FindTabAtPosition(int32_t inPosition) const; // null when there is none

    void AddTab(const xVergoTab& inTab); // replaces the stop at its position; a full list drops it
    void RemoveTabAt(int32_t inIndex);
    void RemoveTabAtPosition(int32_t inPosition);
    void Clear() { fTabs.clear(); }

    // In the row of a table, how many tabs lead from one cell to the next: 1, or 2 when one more leads to where a cell
    // ends. 0: it is no row.
    int32_t GetTabsOfCell() const { return HasRowMark() ? fTabs.front().leader : 0; }
    void MarkAsRow(int32_t inTabsOfCell) { AddTab({xVergoTab::kRowMark, uint8_t(inTabsOfCell), xVergoTab::kRemoved}); }
    std::span<const xVergoTab> GetStored() const { return fTabs; } // with the mark of a row

    // Where a tab character at a position leads: the first stop behind it, up to a limit; the implicit stop when that
    // comes first; the default stop when there is none. Where the text has become narrower, the last stop is at the
    // limit when it is a right one; rows keep theirs.
    struct Stop {
        xVergoTab tab;
        bool isDefault; // or implicit
    };
    Stop FindNextStop(double inPosition, int32_t inLimit, int32_t inImplicitStop, int32_t inDefaultStop) const;

    bool Write(oldpack::VStream& ioStream) const;
    bool Read(oldpack::VStream& ioStream); // a list that can't be read leaves this one as it was

private:
    bool HasRowMark() const { return !fTabs.empty() && fTabs.front().IsRowMark(); }

    std::vector<xVergoTab> fTabs;
};
