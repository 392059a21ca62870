/*
 * Works out the least and greatest value that each margin or indent may take, in the units of the
 * page. Margins are bounded by the printable area, by their neighbours and by the room that the
 * text needs. Indents are bounded by the width of the current area and by the other indents,
 * either of one given paragraph or of the selection. Nothing is changed here, so a caller has to
 * apply the limits itself.
 */
#include "document/xVergoRanges.h"

#include "document/xVergoGeometry.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

// What the text and the other margin leave.
static int32_t GetRoomForMargin(const xVergoDocument& inDocument, int32_t inOtherMargin) {
    const xVergoDocParams& params = inDocument.GetParams();
    return params.paperRect.width - params.binding - inOtherMargin - GetMaxIndentation(inDocument) -
           params.GetMinimumColumnsWidth();
}

static xVergoRange GetLeftMarginRange(const xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    // The binding is added to the left margin, so it covers part of what can't be printed: 12
    // unprintable points and a binding of 5 leave 7, and a binding of 20 leaves 0.
    return {std::max(0, inDocument.GetPrintableRect().left - params.binding),
            GetRoomForMargin(inDocument, params.rightMargin)};
}

static xVergoRange GetRightMarginRange(const xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const VRect& printable = inDocument.GetPrintableRect();
    // What the printer leaves blank on the right: a paper width of 595, less 12 on the left and
    // 571 printable, gives 12.
    return {params.paperRect.width - printable.left - printable.width, GetRoomForMargin(inDocument, params.leftMargin)};
}

xVergoRange GetMarginRange(const xVergoDocument& inDocument, xVergoMargin inMargin, bool inFirstPage) {
    const xVergoDocParams& p = inDocument.GetParams();
    const VRect& printable = inDocument.GetPrintableRect();
    const int32_t height = p.paperRect.height;
    const int32_t unprintableBottom = height - printable.top - printable.height;
    const xVergoPageZones& zones = p.GetZones(inFirstPage);
    switch (inMargin) {
    case xVergoMargin::kTop:
        // A shown header pushes the least top margin down to the end of its body. The upper limit
        // keeps kLeastText between the top and bottom margins.
        return {zones.hasHeader ? zones.headerBodyTop : printable.top, height - zones.bottomMargin - kLeastText};
    case xVergoMargin::kBottom:
        return {zones.hasFooter ? zones.footerBodyBottom : unprintableBottom, height - zones.topMargin - kLeastText};
    // This case and the next three keep the edges in order, from the unprintable strip over the
    // header or footer to the text's margin.
    case xVergoMargin::kHeaderTop: return {printable.top, zones.headerBodyTop};
    case xVergoMargin::kHeaderBodyTop: return {zones.headerTopMargin, zones.topMargin};
    case xVergoMargin::kFooterBodyBottom: return {zones.footerBottomMargin, zones.bottomMargin};
    case xVergoMargin::kFooterBottom: return {unprintableBottom, zones.footerBodyBottom};
    case xVergoMargin::kLeft: return GetLeftMarginRange(inDocument);
    default: return GetRightMarginRange(inDocument);
    }
}

// Of a paragraph with these properties; without them, of all that are selected.
static xVergoRange GetLeftIndentRange(const xVergoEngine& inText, int32_t inWidth,
                                      const xVergoProperties* inProperties) {
    if (inProperties)
        return {std::max(0, -inProperties->GetProperty(PROP_FIRST_INDENT)),
                inWidth - inProperties->GetProperty(PROP_RIGHT_INDENT)};
    return {std::max(0, -GetPropertyExtreme(inText, PROP_FIRST_INDENT, true, false)),
            inWidth - GetSelectedIndentation(inText, xVergoIndents::kFirstAndRight)};
}

static xVergoRange GetFirstIndentRange(const xVergoEngine& inText, int32_t inWidth,
                                       const xVergoProperties* inProperties) {
    if (inProperties) {
        const int32_t left = inProperties->GetProperty(PROP_LEFT_INDENT);
        // With a width of 400, left 30 and right 10, the first line may go from -30, the area's
        // edge, to 360.
        return {-left, inWidth - left - inProperties->GetProperty(PROP_RIGHT_INDENT)};
    }
    return {-GetPropertyExtreme(inText, PROP_LEFT_INDENT, true, false),
            inWidth - GetSelectedIndentation(inText, xVergoIndents::kLeftAndRight)};
}

static xVergoRange GetRightIndentRange(const xVergoEngine& inText, int32_t inWidth,
                                       const xVergoProperties* inProperties) {
    // Only a first indent above 0 narrows the room, because with a hanging one the other lines
    // reach in furthest.
    const int32_t others = inProperties ? inProperties->GetProperty(PROP_LEFT_INDENT) +
                                              std::max(inProperties->GetProperty(PROP_FIRST_INDENT), 0)
                                        : GetSelectedIndentation(inText, xVergoIndents::kFirstAndLeft);
    return {0, inWidth - others};
}

xVergoRange GetIndentRange(const xVergoDocument& inDocument, int32_t inID, const xVergoProperties* inProperties) {
    // Taking kLeastText off here keeps that much room for text at each upper limit below.
    const int32_t width = GetAreaTextWidth(inDocument, inDocument.GetCurrentArea().number) - kLeastText;
    const xVergoEngine& text = inDocument.GetEngine();
    switch (inID) {
    case PROP_LEFT_INDENT: return GetLeftIndentRange(text, width, inProperties);
    case PROP_FIRST_INDENT: return GetFirstIndentRange(text, width, inProperties);
    default: return GetRightIndentRange(text, width, inProperties);
    }
}
