#include "Platform/Geometry.h"
#include "Platform/desktop/Papers.h"
#include "Platform/desktop/Settings.h"
#include "system/VPrinting.h"

#include <algorithm>
#include <cstdlib>

namespace oldpack {

constexpr int32_t kUnprintable = 635; // along every edge of a sheet: a quarter of an inch, as most printers have it

static int32_t Times(int32_t inLength, int32_t inNumerator, int32_t inDenominator) {
    return platform::Limited(int64_t(inLength) * inNumerator / inDenominator);
}

static VPageMargins Times(const VPageMargins& inMargins, int32_t inNumerator, int32_t inDenominator) {
    const auto times = [=](int32_t length) { return Times(length, inNumerator, inDenominator); };
    return {times(inMargins.left), times(inMargins.top), times(inMargins.right), times(inMargins.bottom)};
}

static VPageMargins Larger(const VPageMargins& inA, const VPageMargins& inB) {
    return {std::max(inA.left, inB.left), std::max(inA.top, inB.top), std::max(inA.right, inB.right),
            std::max(inA.bottom, inB.bottom)};
}

// ---- The page ----

void VPrintSession_Root::SetPageSetup(const PageSetupRecord& inSetup) {
    const VPageMargins least = Larger(fPageSetup.minMargins, inSetup.minMargins);
    fPageSetup = inSetup;
    fPageSetup.minMargins = least;
    ClampMargins();
}

bool VPrintSession_Root::IsSamePageSetup(const PageSetupRecord& inA, const PageSetupRecord& inB) {
    return IsSamePaper(inA, inB) && Times(inA.margins, 1, 100) == Times(inB.margins, 1, 100);
}

bool VPrintSession_Root::IsSamePaper(const PageSetupRecord& inA, const PageSetupRecord& inB) {
    return inA.paperCode == inB.paperCode && inA.landscape == inB.landscape && inA.paper == inB.paper &&
           inA.scale == inB.scale;
}

void VPrintSession_Root::UsePaper(int16_t inCode) {
    const platform::Paper* paper = platform::FindPaper(inCode);
    if (!paper) return;
    VPageSize size = {Times(paper->width, 100, fPageSetup.scale), Times(paper->height, 100, fPageSetup.scale)};
    if (fPageSetup.landscape) std::swap(size.width, size.height);
    fPageSetup.paperCode = inCode;
    fPageSetup.paper = size;
}

void VPrintSession_Root::SetPaperSizeInPoints(int32_t inWidth, int32_t inHeight) {
    if (inWidth < 1 || inHeight < 1) return;
    fPageSetup.paper = {Times(inWidth, 2540, 72), Times(inHeight, 2540, 72)};
    const VPageSize sheet = GetScaledPaperSize();
    const auto [width, height] = std::minmax(sheet.width, sheet.height);
    const platform::Paper& nearest = *platform::FindPaper(PaperCodeFromSize(width, height));
    constexpr int32_t kPoint = 36;
    const bool isThat = std::abs(width - nearest.width) < kPoint && std::abs(height - nearest.height) < kPoint;
    fPageSetup.paperCode = isThat ? nearest.number : 0;
}

int16_t VPrintSession_Root::PaperCodeFromSize(int32_t inWidth, int32_t inHeight) {
    const int64_t width = inWidth / 10 * 10, height = inHeight / 10 * 10;
    const auto papers = platform::Papers();
    const auto same = [=](const platform::Paper& paper) { return paper.width == width && paper.height == height; };
    if (const auto found = std::ranges::find_if(papers, same); found != papers.end()) return found->number;
    const auto distance = [=](const platform::Paper& paper) {
        return std::abs((width - paper.width) * (height - paper.height));
    };
    return std::ranges::min_element(papers, {}, distance)->number;
}

void VPrintSession_Root::SetOrientation(bool inLandscape) {
    if (fPageSetup.landscape == inLandscape) return;
    fPageSetup.landscape = inLandscape;
    std::swap(fPageSetup.paper.width, fPageSetup.paper.height);
}

void VPrintSession_Root::SetScale(int32_t inPercent) {
    if (inPercent < 1 || inPercent > INT16_MAX || inPercent == fPageSetup.scale) return;
    const int16_t old = std::exchange(fPageSetup.scale, int16_t(inPercent));
    VPageSize& paper = fPageSetup.paper;
    paper = {Times(paper.width, old, inPercent), Times(paper.height, old, inPercent)};
    fPageSetup.minMargins = Times(fPageSetup.minMargins, old, inPercent);
    fPageSetup.margins = Times(fPageSetup.margins, old, inPercent);
}

VPageSize VPrintSession_Root::GetPrintableSize() const {
    const auto& [left, top, right, bottom] = fPageSetup.minMargins;
    return {platform::Limited(int64_t(fPageSetup.paper.width) - left - right),
            platform::Limited(int64_t(fPageSetup.paper.height) - top - bottom)};
}

VPageSize VPrintSession_Root::Scaled(const VPageSize& inSize) const {
    return {Times(inSize.width, fPageSetup.scale, 100), Times(inSize.height, fPageSetup.scale, 100)};
}

// ---- Its margins ----

VPageMargins VPrintSession_Root::Scaled(const VPageMargins& inMargins) const {
    return Times(inMargins, fPageSetup.scale, 100);
}

void VPrintSession_Root::SetScaledMargins(const VPageMargins& inMargins) {
    SetMargins(Times(inMargins, 100, fPageSetup.scale));
}

bool VPrintSession_Root::AreMarginsValid() const {
    return Larger(fPageSetup.margins, fPageSetup.minMargins) == fPageSetup.margins;
}

void VPrintSession_Root::ClampMargins() { fPageSetup.margins = Larger(fPageSetup.margins, fPageSetup.minMargins); }

// ---- What is printed, and how ----

void VPrintSession_Root::SetPageCount(int32_t inCount) {
    if (VCHECK(inCount != 0)) fPageCount = inCount;
}

void VPrintSession_Root::SetColorMode(int16_t inMode) {
    if (inMode >= kBlackAndWhite && inMode <= kGray) fColorMode = inMode;
}

int32_t VPrintSession_Root::GetDestination(VString& outPath) const {
    outPath.FromString(fDestinationKind == kToPrinter ? VText() : fDestinationPath);
    return fDestinationKind;
}

void VPrintSession_Root::SetDestination(int32_t inKind, const VString& inPath) {
    fDestinationKind = inKind;
    fDestinationPath.FromString(inPath);
}

void VPrintSession_Root::ResetToDefaults() {
    fPageSetup = {};
    UsePaper(platform::CurrentSettings().paper);
    ResetMinMargins();
    const auto round = [](int32_t least) { return (least + 500) / 500 * 500; };
    const int32_t margin = round(kUnprintable);
    fPageSetup.margins = {margin, margin, margin, margin};
    for (ForeignSettings& settings : fForeign) settings.parts.clear();
    fFirstPage = 1;
    fLastPage = -1;
    fPageCount = -1;
    fCopies = 1;
    fColorMode = kColor;
}

void VPrintSession_Root::SetUnprintable(const VPageMargins& inEdges) {
    const auto [left, top, right, bottom] = Times(inEdges, 100, fPageSetup.scale);
    fPageSetup.minMargins =
        IsLandscape() ? VPageMargins{top, right, bottom, left} : VPageMargins{left, top, right, bottom};
    ClampMargins();
}

void VPrintSession_Root::ResetMinMargins() {
    const int32_t margin = Times(kUnprintable, 100, fPageSetup.scale);
    fPageSetup.minMargins = {margin, margin, margin, margin};
}

} // namespace oldpack
