#include "BarItems.h"

#include "Platform/Bytes.h"
#include "controls/VCheckBox.h"
#include "controls/VMenuButton.h"
#include "controls/VPushButton.h"
#include "controls/VSmallControls.h"
#include "controls/VTextDropDown.h"
#include "controls/VToolBar.h"
#include "system/VResourceFile.h"
#include "system/VSystem.h"

#include <algorithm>

namespace oldpack {

// ---- Making them ----

std::vector<BarItemRecord> ReadBarItems(std::span<const uint8_t> inList) {
    constexpr size_t size = 6;
    std::vector<BarItemRecord> items;
    if (inList.size() < 2) return items;
    const size_t count = std::min<size_t>(platform::GetU16(&inList[0]), (inList.size() - 2) / size);
    for (const uint8_t* at = &inList[0] + 2; items.size() < count; at += size)
        items.push_back({VCode(platform::GetU32(at)), platform::GetI16(at + 4)});
    return items;
}

template <typename T>
static VFrame* MakeControl(VView& ioBar, VResourceFile& inParts, int16_t inID) {
    return &ioBar.Make<T>(inParts, inID);
}

template <bool isSeparator>
static VFrame* MakeSpace(VView& ioBar, VResourceFile&, int16_t) {
    return &ioBar.Make<VSpace>(isSeparator);
}

static VFrame* MakeToolButton(VView& ioBar, VResourceFile& inParts, int16_t inID) {
    auto& button = ioBar.Make<VPushButton>(inParts, inID);
    button.SetRollover(true);
    return &button;
}

static constexpr struct {
    VCode type;
    VFrame* (*make)(VView& ioBar, VResourceFile& inParts, int16_t inID);
} kBarItems[] = {
    {"XBUT"_code, MakeToolButton},
    {"XMBU"_code, MakeControl<VMenuButton>},
    {"XDRP"_code, MakeControl<VTextDropDown>},
    {"XEDT"_code, MakeControl<VEditBox>},
    {"XCHK"_code, MakeControl<VCheckBox>},
    {"XTXT"_code, MakeControl<VTextBox>},
    {"XICO"_code, MakeControl<VIconControl>},
    {"XKLI"_code, MakeControl<VKeyListener>},
    {"XCCH"_code, MakeControl<VColorChooser>},
    {"XPCH"_code, MakeControl<VPatternChooser>},
    {"XLCH"_code, MakeControl<VLineWidthChooser>},
    {"XTSP"_code, MakeSpace<false>},
    {"XSPC"_code, MakeSpace<true>},
};

// They are designed for the usual sizes of the desktop's font, which end here.
static void FitToFont(VFrame& ioItem) {
    constexpr int32_t usual = 13;
    const int32_t size = gSystem->GetSystemFontSize();
    if (size > usual) ioItem.SetSize(ioItem.GetWidth() * size / usual, ioItem.GetHeight(), kNoRedraw);
}

VFrame* CreateItem(VView& ioBar, VResourceFile& inLayout, VResourceFile& inParts, const BarItemRecord& inRecord) {
    VResourceFile& file = ChooseFile(inRecord.type, inRecord.id, inLayout, inParts);
    const auto found = std::ranges::find(kBarItems, inRecord.type, [](const auto& item) { return item.type; });
    if (found != std::end(kBarItems)) {
        VFrame* const item = found->make(ioBar, file, inRecord.id);
        const VCode type = inRecord.type;
        if (type == "XTXT"_code || type == "XDRP"_code || type == "XEDT"_code) FitToFont(*item);
        return item;
    }
    auto* dock = dynamic_cast<VDockView*>(ioBar.GetParent());
    return dock ? dock->CreateCustomItem(ioBar, file, inRecord.type, inRecord.id) : nullptr;
}

std::vector<VFrame*> CreateItems(VView& ioBar, VResourceFile& inLayout, VResourceFile& inParts,
                                 std::span<const BarItemRecord> inRecords) {
    std::vector<VFrame*> items;
    int16_t group = 0;
    for (const BarItemRecord& record : inRecords) {
        if (record.type != "XBUT"_code) group = record.type == "XGRP"_code ? record.id : int16_t(0);
        VFrame* item = CreateItem(ioBar, inLayout, inParts, record);
        if (!item) continue;
        if (group) static_cast<VPushButton*>(item)->SetGroupCommand(group);
        items.push_back(item);
    }
    return items;
}

// ---- Their places ----

BarPlaces PlaceInRows(std::span<VFrame* const> inItems, int32_t inLeft, int32_t inTop, int32_t inWidth) {
    constexpr int32_t rowGap = 2;
    BarPlaces places;
    int32_t x = inLeft, top = inTop, rowHeight = 0;
    size_t rowStart = 0;
    const auto endRow = [&] {
        for (size_t i = rowStart; i < places.items.size(); i++) {
            VRect& place = places.items[i];
            if (place.IsEmpty()) continue;
            if (IsSpace(*inItems[i])) place.height = rowHeight;
            place.top = top + (rowHeight - place.height) / 2;
        }
        places.width = std::max(places.width, x);
        places.height = top + rowHeight;
    };
    for (const VFrame* item : inItems) {
        const int32_t width = IsSpace(*item) ? VSpace::kSize : item->GetWidth();
        if (x > inLeft && x + width > inWidth) {
            endRow();
            rowStart = places.items.size();
            top = places.height + rowGap;
            x = inLeft;
            rowHeight = 0;
        }
        if (IsSpace(*item)) {
            places.items.push_back(x > inLeft ? VRect(x, 0, width, 1) : VRect());
            if (x > inLeft) x += width;
            continue;
        }
        places.items.emplace_back(x, 0, width, item->GetHeight());
        x += width;
        rowHeight = std::max(rowHeight, item->GetHeight());
    }
    endRow();
    return places;
}

BarPlaces PlaceInColumn(std::span<VFrame* const> inItems, int32_t inLeft, int32_t inTop) {
    BarPlaces places;
    for (const VFrame* item : inItems)
        if (!IsSpace(*item)) places.width = std::max(places.width, inLeft + item->GetWidth());
    int32_t y = inTop;
    for (const VFrame* item : inItems) {
        const int32_t room = places.width - inLeft;
        const int32_t width = IsSpace(*item) ? room : item->GetWidth();
        const int32_t height = IsSpace(*item) ? VSpace::kSize : item->GetHeight();
        const bool isShown = !IsSpace(*item) || y > inTop;
        places.items.push_back(isShown ? VRect(inLeft + (room - width) / 2, y, width, height) : VRect());
        if (isShown) y += height;
    }
    places.height = y;
    return places;
}

void MoveToPlaces(std::span<VFrame* const> inItems, const BarPlaces& inPlaces) {
    for (size_t i = 0; i < inItems.size(); i++) {
        inItems[i]->SetVisible(!inPlaces.items[i].IsEmpty());
        if (inItems[i]->IsVisible()) inItems[i]->SetBoundsRect(inPlaces.items[i]);
    }
}

} // namespace oldpack
