#include "formats/xVergoForeignPage.h"

#include <algorithm>

constexpr int32_t kLeastText = 50; // in points, across and down

void FitToPaper(xVergoDocParams& p) {
    constexpr int32_t smallest = 72, largest = 22 * 72;
    p.paperRect.width = std::clamp(p.paperRect.width, smallest, largest);
    p.paperRect.height = std::clamp(p.paperRect.height, smallest, largest);
    p.defaultTab = std::clamp(p.defaultTab, 1, p.paperRect.width);
    p.columnCount = std::clamp<int16_t>(p.columnCount, 1, xVergoDocParams::kMaxColumns);

    const auto fit = [](int32_t room, int32_t& first, int32_t& second) {
        first = std::clamp(first, 0, room);
        second = std::clamp(second, 0, room - first);
    };
    fit(p.paperRect.height - kLeastText, p.topMargin, p.bottomMargin);
    fit(p.paperRect.width - kLeastText, p.leftMargin, p.rightMargin);
    p.binding = std::clamp(p.binding, 0, p.paperRect.width - kLeastText - p.leftMargin - p.rightMargin);
    p.columnSpacing = std::clamp(p.columnSpacing, 0, p.GetTextWidth(true) / 2);
    while (p.columnCount > 1 && p.GetTextWidth(true) < p.GetMinimumColumnsWidth()) p.columnCount--;
    p.Repair();
}

struct TextHeight {
    int32_t height = 0;
    bool hasText = false;
};
static TextHeight GetLargestHeight(xVergoDocument& ioDocument, const std::bitset<kAreaCount>& inHidden,
                                   std::initializer_list<xVergoAreaNumber> inAreas) {
    TextHeight largest;
    for (const xVergoAreaNumber number : inAreas) {
        xVergoTextArea& area = ioDocument.GetArea(number);
        area.lines.Rebuild();
        largest.height = std::max(largest.height, area.lines.GetTotalHeight());
        largest.hasText |= area.engine.GetNbChars() > 0 && !inHidden[size_t(number)];
    }
    return largest;
}

static void MakeRoom(xVergoDocParams& p, const TextHeight& inHeader, const TextHeight& inFooter) {
    const int32_t most = p.paperRect.height / 3;
    const auto widen = [&](int32_t& margin, int32_t zone) {
        const int32_t room = p.paperRect.height - p.topMargin - p.bottomMargin - kLeastText;
        margin += std::clamp(zone - margin, 0, std::max(room, 0));
    };
    const int32_t below = p.footerBodyBottom; // the last line of the footer
    p.footerBodyBottom = std::min(p.footerBodyBottom + inFooter.height, std::max(most, p.footerBodyBottom));
    if (inFooter.hasText)
        widen(p.bottomMargin, p.footerBodyBottom);
    else
        p.footerBodyBottom = std::min(p.footerBodyBottom, p.bottomMargin);
    p.footerBottomMargin = std::min(below, p.footerBodyBottom);
    if (!inHeader.hasText) return;
    p.headerBodyTop = std::max(p.headerBodyTop, std::min(p.headerTopMargin + inHeader.height, most));
    widen(p.topMargin, p.headerBodyTop);
}

void MakeRoomForHeadersAndFooters(xVergoDocument& ioDocument, const std::bitset<kAreaCount>& inHidden) {
    const TextHeight footer = GetLargestHeight(ioDocument, inHidden, {kLeftFooter, kDefaultFooter, kFirstFooter});
    const TextHeight header = GetLargestHeight(ioDocument, inHidden, {kLeftHeader, kDefaultHeader, kFirstHeader});
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        MakeRoom(params, header, footer);
        params.firstPage = params;
        params.hasHeader = !inHidden[kDefaultHeader] && !inHidden[kLeftHeader];
        params.hasFooter = !inHidden[kDefaultFooter] && !inHidden[kLeftFooter];
        params.firstPage.hasHeader = !inHidden[kFirstHeader];
        params.firstPage.hasFooter = !inHidden[kFirstFooter];
    });
}
