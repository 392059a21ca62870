/*
 * Holds the page settings of a document and works out from them where columns stand, how far the
 * settings may go and how lengths read in the chosen unit. Most of the geometry rests on
 * GetTextWidth, in whole points. GetLayoutChange compares two sets of settings to tell how much of
 * the layout has to be done again.
 */
#include "layout/xVergoDocParams.h"

#include "system/VIntlMgr.h"
#include "text/xVergoResources.h"

#include <algorithm>
#include <cmath>
#include <tuple>

using namespace oldpack;

constexpr int32_t kMinimumColumnWidth = 50;

// The paper is not reset but read by FitZonesToPaper, so paperRect must be set before. That call
// comes after the zones are cleared, or its values for low paper would be lost.
void xVergoDocParams::Reset() {
    styleSheetCounter = 0;
    firstPageNumber = 1;
    viewMode = kNormalView;
    marginsShown = framesShown = picturesShown = true;
    horizontalBarShown = verticalBarShown = true;
    invisiblesShown = referencesShown = false;
    columnSeparator = firstPageSpecial = leftRightDifferent = false;
    widowControl = true;
    unit = kCentimetres;
    language = gIntl ? uint16_t(gIntl->GetLanguage()) : 0;
    columnCount = 1;
    columnSpacing = defaultTab = 28;
    binding = 0;
    facingPages = false;
    firstPageRight = true;
    leftMargin = rightMargin = 70;
    linkColor1 = 0xFF0000;
    linkColor2 = 0xFF00CC;
    GetZones(false) = firstPage = {};
    printerMetrics = true;
    FitZonesToPaper();
}

void xVergoDocParams::FitZonesToPaper() {
    if (paperRect.height >= 248) return;
    // Paper 210 high gives a zone of 40, header and footer margins of 20 and text margins of 60.
    // Below about 50 the result turns negative and a fifth of the height takes its place.
    int32_t zone = (paperRect.height - 50) / 4;
    if (zone < 0) zone = paperRect.height / 5;
    for (xVergoPageZones* page : {&GetZones(false), &firstPage}) {
        page->headerBodyTop = page->footerBodyBottom = zone;
        page->headerTopMargin = page->footerBottomMargin = zone / 2;
    }
    topMargin = bottomMargin = zone + zone / 2;
}

bool xVergoDocParams::Equals(const xVergoDocParams& inOther) const {
    xVergoDocParams other = inOther;
    // The counter is made equal in the copy so that a difference in it alone does not count.
    other.styleSheetCounter = styleSheetCounter;
    return *this == other;
}

xVergoDocParams::Layout xVergoDocParams::GetLayoutChange(const xVergoDocParams& inBefore) const {
    const auto lines = [](const xVergoDocParams& p) {
        return std::tuple(p.GetTextWidth(true), p.GetTextWidth(false), p.GetTextHeight(1), p.defaultTab);
    };
    const auto pages = [](const xVergoDocParams& p) {
        return std::tuple(p.columnCount, p.GetTextHeight(0), p.widowControl);
    };
    // Lines are compared first, as other line breaks change the pages too. Widow control alone
    // gives kOtherPages.
    if (lines(*this) != lines(inBefore)) return kOtherLines;
    return pages(*this) == pages(inBefore) ? kSameLayout : kOtherPages;
}

int32_t xVergoDocParams::GetTextWidth(bool inWhole) const {
    const int32_t width = paperRect.width - binding - leftMargin - rightMargin;
    return inWhole || columnCount < 2 ? width : (width - (columnCount - 1) * columnSpacing) / columnCount;
}

int32_t xVergoDocParams::GetColumnLeft(int32_t inPage, int32_t inColumn) const {
    const int32_t left = GetPageLeftMargin(inPage);
    if (inColumn < 1) return left;
    const int64_t columns = GetTextWidth(true) - int64_t(columnCount - 1) * columnSpacing;
    // Multiplying before dividing spreads the leftover points: 400 wide with 3 columns and a
    // spacing of 10 puts them at 0, 136 and 273 from the margin. The product is 64 bits wide so
    // that it can't overflow.
    return left + int32_t(inColumn * columns / columnCount) + inColumn * columnSpacing;
}

// The space between columns belongs to the next one, where ioX becomes negative: with columns 126
// wide at 0 and 136, an x of 130 gives column 1 and -6. Beyond the last column it stays in that
// one.
int32_t xVergoDocParams::GetColumnAt(int32_t inPage, int32_t& ioX) const {
    int32_t column = 0;
    while (column + 1 < columnCount && ioX >= GetColumnLeft(inPage, column) + GetTextWidth(false)) column++;
    ioX -= GetColumnLeft(inPage, column);
    return column;
}

int32_t xVergoDocParams::GetMinimumColumnsWidth() const {
    return columnCount * kMinimumColumnWidth + (columnCount - 1) * columnSpacing;
}

// Solves GetTextWidth for the spacing; one column counts as having one space, to avoid dividing by
// zero.
int32_t xVergoDocParams::GetColumnSpacingForWidth(int32_t inPaperWidth, int32_t inColumnWidth) const {
    const int32_t rest = inPaperWidth - binding - leftMargin - rightMargin - columnCount * inColumnWidth;
    return rest / std::max(columnCount - 1, 1);
}

void xVergoDocParams::GetColumnWidthLimits(int32_t& outMin, int32_t& outMax) const {
    outMax = GetTextWidth(true) / std::max<int32_t>(columnCount, 1);
    // On narrow pages the minimum gives way, so it never exceeds the maximum: 120 for 3 columns
    // makes both 40.
    outMin = std::min(kMinimumColumnWidth, outMax);
}

void xVergoDocParams::GetColumnSpacingRange(int32_t inMaxIndentation, int32_t& outMin, int32_t& outMax) const {
    outMin = 0;
    const int32_t rest = GetTextWidth(true) - columnCount * (inMaxIndentation + kMinimumColumnWidth);
    outMax = std::max(0, rest / std::max(columnCount - 1, 1));
}

void xVergoDocParams::GetBindingRange(int32_t inPaperWidth, int32_t& outMin, int32_t& outMax) const {
    outMin = 0;
    outMax = inPaperWidth - leftMargin - rightMargin - GetMinimumColumnsWidth();
}

int32_t xVergoDocParams::GetViewContentWidth() const {
    if (viewMode == kPageView) return paperRect.width + 8;
    return marginsShown ? paperRect.width - leftMargin - binding + 32 : GetTextWidth(true) + 8;
}

static int32_t ToWholePoints(double inPoints) { // the nearest that there are
    // Converting a double beyond the range of int32_t is undefined in C++, hence the limits.
    // Within it the fraction is cut off.
    if (inPoints > INT32_MIN && inPoints < INT32_MAX) return int32_t(inPoints);
    return inPoints > 0 ? INT32_MAX : INT32_MIN;
}

int32_t xVergoDocParams::ConvertToPoints(double inValue) const {
    switch (unit) {
    // Cutting to whole points loses less than 0.04 cm, so FromPoints finds the same tenth again:
    // 2.5 cm becomes 70 points and then 2.5.
    case kCentimetres: return ToWholePoints(std::round(inValue * 10) / 10 * 72 / 2.54);
    case kInches: return ToWholePoints(std::round(inValue * 8) * 0.125 * 72);
    default: return ToWholePoints(inValue);
    }
}

double xVergoDocParams::FromPoints(int32_t inPoints) const {
    switch (unit) {
    case kCentimetres: return std::round(inPoints * 2.54 / 72 * 10) / 10;
    case kInches: return std::round(inPoints / 72.0 * 8) * 0.125;
    default: return inPoints;
    }
}

void xVergoDocParams::GetUnitFormat(VString& outFormat) const {
    VStr<31> label;
    // The texts must stand in the order of the units, the first at 1.
    GetPlugInText(kUnitTexts, unit + 1, label);
    const char* inches = "###0.0##"; // an eighth has three places
    outFormat.FromCString(unit == kPoints ? "###0" : unit == kInches ? inches : "###0.0", kMacChars);
    outFormat.AppendString(label);
}

// Multiples of the default width. What stands for quarters of a centimetre is as wide as those, as on the ruler.
int32_t xVergoDocParams::GetDefaultTabStop(double inPosition) const {
    constexpr double quarter = 72 / 2.54 / 4;
    const double quarters = std::ceil(defaultTab / quarter) * quarter;
    // A defaultTab of 28 is four quarters, 28.35, cut to whole points, so the exact width is used;
    // 30 matches no quarter and stays. It must be above 0, as the next line divides by it.
    const double width = int32_t(quarters) == defaultTab ? quarters : defaultTab;
    // Adding 1 makes a position on a stop go on to the next: with a width of 30, 30 leads to 60.
    return int32_t(std::ceil((std::floor(inPosition) + 1) / width) * width);
}
