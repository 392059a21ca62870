#include "document/xVergoRanges.h"

#include "document/xVergoGeometry.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

constexpr int32_t kLeastText = 50; // that stays between margins and between indents

static xVergoRange GetSideMarginRange(const xVergoDocument& inDocument, xVergoMargin inMargin) {
    const xVergoDocParams& params = inDocument.GetParams();
    const VRect& printable = inDocument.GetPrintableRect();
    const int32_t text = GetMaxIndentation(inDocument) + params.GetMinimumColumnsWidth();
    const int32_t width = params.paperRect.width - params.binding - text;
    return inMargin == xVergoMargin::kLeft
               ? xVergoRange{std::max(0, printable.left - params.binding), width - params.rightMargin}
               : xVergoRange{params.paperRect.width - printable.left - printable.width, width - params.leftMargin};
}

xVergoRange GetMarginRange(const xVergoDocument& inDocument, xVergoMargin inMargin, bool inFirstPage) {
    const xVergoDocParams& p = inDocument.GetParams();
    const VRect& printable = inDocument.GetPrintableRect();
    const int32_t height = p.paperRect.height;
    const int32_t unprintableBottom = height - printable.top - printable.height;
    const xVergoPageZones& zones = p.GetZones(inFirstPage);
    switch (inMargin) {
    case xVergoMargin::kTop:
        return {zones.hasHeader ? zones.headerBodyTop : printable.top, height - zones.bottomMargin - kLeastText};
    case xVergoMargin::kBottom:
        return {zones.hasFooter ? zones.footerBodyBottom : unprintableBottom, height - zones.topMargin - kLeastText};
    case xVergoMargin::kHeaderTop: return {printable.top, zones.headerBodyTop};
    case xVergoMargin::kHeaderBodyTop: return {zones.headerTopMargin, zones.topMargin};
    case xVergoMargin::kFooterBodyBottom: return {zones.footerBottomMargin, zones.bottomMargin};
    case xVergoMargin::kFooterBottom: return {unprintableBottom, zones.footerBodyBottom};
    default: return GetSideMarginRange(inDocument, inMargin);
    }
}

static xVergoRange GetIndentRange(int32_t inID, int32_t inWidth, const xVergoProperties& inProperties) {
    const int32_t left = inProperties.GetProperty(PROP_LEFT_INDENT),
                  right = inProperties.GetProperty(PROP_RIGHT_INDENT);
    const int32_t first = inProperties.GetProperty(PROP_FIRST_INDENT);
    switch (inID) {
    case PROP_LEFT_INDENT: return {std::max(0, -first), inWidth - right};
    case PROP_FIRST_INDENT: return {-left, inWidth - left - right};
    default: return {0, inWidth - left - std::max(first, 0)};
    }
}

xVergoRange GetIndentRange(const xVergoDocument& inDocument, int32_t inID, const xVergoProperties* inProperties) {
    const int32_t width = GetAreaTextWidth(inDocument, inDocument.GetCurrentArea().number) - kLeastText;
    if (inProperties) return GetIndentRange(inID, width, *inProperties);
    const xVergoEngine& text = inDocument.GetEngine();
    const auto getSmallest = [&](int32_t id) { return GetPropertyExtreme(text, id, true, false); };
    const auto getLargest = [&](xVergoIndents others) { return GetSelectedIndentation(text, others); };
    switch (inID) {
    case PROP_LEFT_INDENT:
        return {std::max(0, -getSmallest(PROP_FIRST_INDENT)), width - getLargest(xVergoIndents::kFirstAndRight)};
    case PROP_FIRST_INDENT: return {-getSmallest(PROP_LEFT_INDENT), width - getLargest(xVergoIndents::kLeftAndRight)};
    default: return {0, width - getLargest(xVergoIndents::kFirstAndLeft)};
    }
}
