// The page of a document: paper, margins, headers and footers, columns, what the views show, and the unit in which
// users give lengths. All lengths are points. Pages are counted from 0; the first may have values of its own.
#pragma once

#include "core/VString.h"
#include "graphics/VRect.h"

#include <memory>

namespace oldpack {
class VPicture;
class VResourceFile;
} // namespace oldpack

constexpr int32_t kLeastText = 50; // that stays between margins, and between indents

// What stands above and below the text of a page: margins, and a header and a footer in them. Distances are from the
// edge of the paper.
struct xVergoPageZones {
    bool hasHeader = true, hasFooter = true;
    int32_t topMargin = 99, bottomMargin = 99;
    int32_t headerTopMargin = 42, headerBodyTop = 85; // where the header begins and ends
    int32_t footerBodyBottom = 85, footerBottomMargin = 42;
    bool operator==(const xVergoPageZones&) const = default;
};

class xVergoDocParams : public xVergoPageZones { // of most pages
public:
    static constexpr int32_t kMaxColumns = 10;
    static constexpr int32_t kMaxLength = 1'000'000; // of paper and margins

    xVergoDocParams() { Reset(); }
    void Reset();           // all but paper and zoom
    void FitZonesToPaper(); // makes headers, footers and margins smaller on a short one
    // Margins that leave no room for text, or lie beyond the paper, become evenly wide; tells whether there were any.
    bool FitMarginsToPaper();
    bool operator==(const xVergoDocParams& inOther) const = default;
    bool Equals(const xVergoDocParams& inOther) const; // but for the counter of style sheets

    // What has to be laid out anew when these take the place of others.
    enum Layout : uint8_t { kSameLayout, kOtherPages, kOtherLines };
    Layout GetLayoutChange(const xVergoDocParams& inBefore) const;

    // What holds for a page.
    bool IsFirstPageSpecial(int32_t inPage) const { return firstPageSpecial && inPage == 0; }
    bool UsesLeftPageArea(int32_t inPage) const { return leftRightDifferent && inPage % 2; } // header and footer
    bool IsRightPage(int32_t inPage) const { return ((facingPages ? inPage : 0) + firstPageRight) & 1; }
    xVergoPageZones& GetZones(bool inFirstPage) { return inFirstPage ? firstPage : *this; }
    const xVergoPageZones& GetZones(bool inFirstPage) const { return inFirstPage ? firstPage : *this; }
    const xVergoPageZones& GetZonesOf(int32_t inPage) const { return GetZones(IsFirstPageSpecial(inPage)); }
    bool HasHeader(int32_t inPage) const { return GetZonesOf(inPage).hasHeader; }
    bool HasFooter(int32_t inPage) const { return GetZonesOf(inPage).hasFooter; }
    int32_t GetHeaderTop(int32_t inPage) const { return GetZonesOf(inPage).headerTopMargin; }
    int32_t GetHeaderBodyTop(int32_t inPage) const { return GetZonesOf(inPage).headerBodyTop; }
    int32_t GetFooterBodyBottom(int32_t inPage) const { return GetZonesOf(inPage).footerBodyBottom; }
    int32_t GetFooterBottom(int32_t inPage) const { return GetZonesOf(inPage).footerBottomMargin; }
    int32_t GetTopMargin(int32_t inPage) const { return GetZonesOf(inPage).topMargin; }
    int32_t GetBottomMargin(int32_t inPage) const { return GetZonesOf(inPage).bottomMargin; }
    int32_t GetTextHeight(int32_t inPage) const {
        return paperRect.height - GetTopMargin(inPage) - GetBottomMargin(inPage);
    }
    int32_t GetPageLeftMargin(int32_t inPage) const { return IsRightPage(inPage) ? leftMargin + binding : rightMargin; }

    // Columns.
    int32_t GetTextWidth(bool inWhole) const; // between the margins, or of one column
    int32_t GetColumnLeft(int32_t inPage, int32_t inColumn) const;
    int32_t GetColumnAt(int32_t inPage, int32_t& ioX) const; // leaves the place within the column
    int32_t GetMinimumColumnsWidth() const;
    int32_t GetColumnSpacingForWidth(int32_t inPaperWidth, int32_t inColumnWidth) const;
    void GetColumnWidthLimits(int32_t& outMin, int32_t& outMax) const;
    void GetColumnSpacingRange(int32_t inMaxIndentation, int32_t& outMin, int32_t& outMax) const;
    void GetBindingRange(int32_t inPaperWidth, int32_t& outMin, int32_t& outMax) const;

    int32_t GetDefaultTabStop(double inPosition) const; // the next one behind it

    // Views.
    int32_t GetViewTextLeft() const { return marginsShown ? 28 : 4; }
    int32_t GetViewContentWidth() const;

    // The user's unit.
    int32_t ConvertToPoints(double inValue) const;
    double FromPoints(int32_t inPoints) const;
    double GetSmallestLength() const { return unit == kPoints ? 1 : unit == kInches ? 0.125 : 0.1; } // but for 0
    void GetUnitFormat(oldpack::VString& outFormat) const;

    std::unique_ptr<oldpack::VPicture> MakePagePreview(int32_t inSize) const; // for dialogs

    // What no document can have becomes what a new one has; tells whether there was any.
    bool Repair();

    // The same is done to what is read.
    bool ReadChunk(oldpack::VResourceFile& inContainer, bool inRestoreZoom, bool& outRepaired);
    bool WriteChunk(oldpack::VResourceFile& ioContainer) const;

    enum ViewMode : int16_t { kPageView = 0, kNormalView = 1 };
    enum Unit : int32_t { kCentimetres = 0, kInches = 1, kPoints = 2 };

    oldpack::VRect paperRect; // its size alone counts
    double zoom = 1;
    uint32_t styleSheetCounter;
    int32_t firstPageNumber;
    int16_t viewMode;
    bool marginsShown, framesShown, picturesShown;
    bool horizontalBarShown, verticalBarShown;
    bool horizontalSplitShown = true, verticalSplitShown = true;
    bool invisiblesShown, referencesShown;
    bool columnSeparator, firstPageSpecial, leftRightDifferent, widowControl;
    int32_t unit;
    uint16_t language;
    int16_t columnCount;
    int32_t columnSpacing, binding, defaultTab;
    bool facingPages, firstPageRight;
    int32_t leftMargin, rightMargin;
    uint32_t linkColor1, linkColor2; // 0x00BBGGRR, 0xFFFFFFFF for none
    xVergoPageZones firstPage;       // when it is special
    bool printerMetrics;
};
