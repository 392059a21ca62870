/*
 * Turns page lengths from other programs into valid ones and then into zones for headers and
 * footers. FitToPaper limits the numbers by themselves; the other two lay out the header and
 * footer texts to measure them, so they need these to have been read. Each measures before it
 * changes the parameters, and takes the largest of the left, default and first areas, since these
 * share one set of lengths.
 */
#include "formats/xVergoForeignPage.h"

#include "formats/xVergoHeaders.h"

#include <algorithm>

void FitToPaper(xVergoDocParams& p) {
    constexpr int32_t smallest = 72, largest = 22 * 72;
    p.paperRect.width = std::clamp(p.paperRect.width, smallest, largest);
    p.paperRect.height = std::clamp(p.paperRect.height, smallest, largest);
    p.defaultTab = std::clamp(p.defaultTab, 1, p.paperRect.width);
    p.columnCount = std::clamp<int16_t>(p.columnCount, 1, xVergoDocParams::kMaxColumns);

    // The first margin is served before the second: with a room of 500, margins of 400 and 300
    // become 400 and 100. The room must not be negative, as std::clamp needs an upper limit that
    // isn't below the lower one, so kLeastText may not exceed the smallest side.
    const auto fit = [](int32_t room, int32_t& first, int32_t& second) {
        first = std::clamp(first, 0, room);
        second = std::clamp(second, 0, room - first);
    };
    fit(p.paperRect.height - kLeastText, p.topMargin, p.bottomMargin);
    fit(p.paperRect.width - kLeastText, p.leftMargin, p.rightMargin);
    p.binding = std::clamp(p.binding, 0, p.paperRect.width - kLeastText - p.leftMargin - p.rightMargin);
    // Columns are fitted once margins and binding are settled, since they divide the width that
    // these leave.
    p.columnSpacing = std::clamp(p.columnSpacing, 0, p.GetTextWidth(true) / 2);
    while (p.columnCount > 1 && p.GetTextWidth(true) < p.GetMinimumColumnsWidth()) p.columnCount--;
    p.Repair();
}

struct TextHeight {
    int32_t height = 0;
    bool hasText = false, hasFrame = false; // or a shade: they are printed without any text
};
static TextHeight GetLargestHeight(xVergoDocument& ioDocument, const std::bitset<kAreaCount>& inHidden,
                                   std::initializer_list<xVergoAreaNumber> inAreas) {
    TextHeight largest;
    for (const xVergoAreaNumber number : inAreas) {
        if (!IsUsed(ioDocument.GetParams(), number)) continue;
        xVergoTextArea& area = ioDocument.GetArea(number);
        // The lines are laid out again, so that the height is that of the text as it stands now.
        area.lines.Rebuild();
        // Hidden text still counts for the height, though not as text.
        largest.height = std::max(largest.height, area.lines.GetTotalHeight());
        largest.hasText |= area.engine.GetNbChars() > 0 && !inHidden[size_t(number)];
        // Relies on the order of the property numbers: those of frames and shades lie from
        // PROP_PARA_BACK_COLOR up to, but without, PROP_TAB.
        for (xVergoTextCursor cursor = area.engine.Walk(0, area.engine.GetDataSize()); cursor.Next();)
            largest.hasFrame |=
                cursor.IsProperty() && cursor.GetTag() >= PROP_PARA_BACK_COLOR && cursor.GetTag() < PROP_TAB;
    }
    return largest;
}

static void WidenMargin(const xVergoDocParams& inPage, int32_t inZone, int32_t& ioMargin) {
    const int32_t room = inPage.paperRect.height - inPage.topMargin - inPage.bottomMargin - kLeastText;
    // The margin can grow but not shrink, and kLeastText stays free between both. A zone of 90 and
    // a margin of 60 with a room of 20 give 80.
    ioMargin += std::clamp(inZone - ioMargin, 0, std::max(room, 0));
}

static void AddFooterHeight(xVergoDocParams& p, const TextHeight& inFooter) {
    const int32_t below = p.footerBodyBottom; // the last line of the footer
    // At most a third of the paper, unless the last line already lies higher. With 36 below it, a
    // height of 24 and paper of 792, the zone reaches up to 60, and a margin of 54 is widened to
    // that.
    p.footerBodyBottom = std::min(below + inFooter.height, std::max(p.paperRect.height / 3, below));
    if (inFooter.hasText)
        WidenMargin(p, p.footerBodyBottom, p.bottomMargin);
    else
        p.footerBodyBottom = std::min(p.footerBodyBottom, p.bottomMargin);
    p.footerBottomMargin = std::min(below, p.footerBodyBottom);
}

static void AddHeaderHeight(xVergoDocParams& p, const TextHeight& inHeader) {
    if (!inHeader.hasText) return;
    const int32_t bottom = std::min(p.headerTopMargin + inHeader.height, p.paperRect.height / 3);
    p.headerBodyTop = std::max(p.headerBodyTop, bottom);
    WidenMargin(p, p.headerBodyTop, p.topMargin);
}

void MakeRoomForHeadersAndFooters(xVergoDocument& ioDocument, const std::bitset<kAreaCount>& inHidden) {
    const TextHeight footer = GetLargestHeight(ioDocument, inHidden, {kLeftFooter, kDefaultFooter, kFirstFooter});
    const TextHeight header = GetLargestHeight(ioDocument, inHidden, {kLeftHeader, kDefaultHeader, kFirstHeader});
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        // The footer comes first, so if room is short the header gets what is left.
        AddFooterHeight(params, footer);
        AddHeaderHeight(params, header);
        // The first page takes over the lengths just computed, so this must follow both calls; its
        // own switches are set after it, or they would be overwritten.
        params.firstPage = params;
        params.hasHeader = !inHidden[kDefaultHeader] && !inHidden[kLeftHeader];
        params.hasFooter = !inHidden[kDefaultFooter] && !inHidden[kLeftFooter];
        params.firstPage.hasHeader = !inHidden[kFirstHeader];
        params.firstPage.hasFooter = !inHidden[kFirstFooter];
    });
}

void LeaveRoomToWrite(xVergoDocument& ioDocument) {
    const TextHeight footer = GetLargestHeight(ioDocument, {}, {kLeftFooter, kDefaultFooter, kFirstFooter});
    const TextHeight header = GetLargestHeight(ioDocument, {}, {kLeftHeader, kDefaultHeader, kFirstHeader});
    const auto leave = [](const TextHeight& text, int32_t zone, int32_t& outerMargin) {
        // The outer margin gives way until a line fits into the zone: with a zone of 60 and a
        // height of 14, a margin of 50 becomes 46. One that is small enough stays.
        if (!text.hasText && !text.hasFrame) outerMargin = std::min(outerMargin, std::max(zone - text.height, 0));
    };
    ioDocument.ChangeParams([&](xVergoDocParams& params) {
        for (const bool isFirst : {true, false}) {
            xVergoPageZones& page = params.GetZones(isFirst);
            leave(footer, page.footerBodyBottom, page.footerBottomMargin);
            leave(header, page.headerBodyTop, page.headerTopMargin);
        }
    });
}
