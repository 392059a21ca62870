/*
 * Tells which headers and footers have pages of their own, which are shown, and how far up the
 * footers begin. That distance is taken from the highest footer that IsUsed lets count.
 */
#include "formats/xVergoHeaders.h"

#include <algorithm>

int32_t GetFooterDistance(const xVergoDocument& inDocument) {
    int32_t height = 0;
    for (const xVergoAreaNumber footer : {kLeftFooter, kDefaultFooter, kFirstFooter})
        if (IsUsed(inDocument.GetParams(), footer))
            height = std::max(height, inDocument.GetArea(footer).lines.GetTotalHeight());
    // Never below 0: with footerBodyBottom at 50, a footer 60 high gives 0, one of 20 gives 30.
    return std::max(inDocument.GetParams().footerBodyBottom - height, 0);
}

bool IsUsed(const xVergoDocParams& inParams, xVergoAreaNumber inNumber) {
    switch (inNumber) {
    case kLeftHeader:
    case kLeftFooter: return inParams.leftRightDifferent;
    case kFirstHeader:
    case kFirstFooter: return inParams.firstPageSpecial;
    default: return true;
    }
}

bool IsShown(const xVergoDocParams& inParams, xVergoAreaNumber inNumber) {
    const xVergoPageZones& zones = inParams.GetZones(inNumber == kFirstHeader || inNumber == kFirstFooter);
    return IsHeader(inNumber) ? zones.hasHeader : zones.hasFooter;
}
