// What stands on bars: items made from a list in a resource, and their places in rows and columns.
#pragma once

#include "views/VView.h"

#include <span>

namespace oldpack {

class VResourceFile;

struct BarItemRecord {
    VCode type;
    int16_t id;
};
std::vector<BarItemRecord> ReadBarItems(std::span<const uint8_t> inList); // their count, then the items

// An item of a dock view's bar, from the layout where that has one of its own. Types that aren't known here are the
// dock view's; null when it doesn't know them either.
VFrame* CreateItem(VView& ioBar, VResourceFile& inLayout, VResourceFile& inParts, const BarItemRecord& inRecord);

// All that are known. The buttons that follow an 'XGRP' are a group.
std::vector<VFrame*> CreateItems(VView& ioBar, VResourceFile& inLayout, VResourceFile& inParts,
                                 std::span<const BarItemRecord> inRecords);

inline bool IsSpace(const VFrame& inItem) { return inItem.GetKindCode() == "XSPC"_code; }

// The places of items. Spaces at the start of a row or column have an empty one: they are not shown.
struct BarPlaces {
    std::vector<VRect> items;
    int32_t width = 0, height = 0; // of all, from 0
};
constexpr int32_t kNoLimit = INT32_MAX / 4; // places are added to it
BarPlaces PlaceInRows(std::span<VFrame* const> inItems, int32_t inLeft, int32_t inTop, int32_t inWidth = kNoLimit);
BarPlaces PlaceInColumn(std::span<VFrame* const> inItems, int32_t inLeft, int32_t inTop);
void MoveToPlaces(std::span<VFrame* const> inItems, const BarPlaces& inPlaces);

} // namespace oldpack
