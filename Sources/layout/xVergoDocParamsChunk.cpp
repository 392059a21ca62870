// The page as it is stored with a document.
#include "layout/xVergoDocParams.h"

#include "system/VResourceFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoProperties.h"

#include <algorithm>

using namespace oldpack;

// A chunk stores kFirstVersion plus a count, so the newest holds kFirstVersion + 4. Raising
// kVersion goes with a new step at the end of Transfer.
constexpr VCode kTag = "wPRM"_code, kFirstVersion = "0100"_code;
constexpr uint32_t kVersion = 4; // versions from 0100 on, each with more at its end

namespace {

// Has the same methods as Writer, so that one list of fields in Transfer both reads and writes.
// The folds run from left to right: the order of the arguments is the order in the stream.
struct Reader {
    void Flags(auto&... outFlags) { ((outFlags = stream.GetByte() != 0), ...); }
    // Lengths are stored in a finer unit; a fraction of a point is cut off on reading.
    void Lengths(auto&... outPoints) { ((outPoints = stream.GetLong() / kTwips), ...); }
    void Word(int16_t& outValue) { outValue = stream.GetWord(); }
    // Takes a long from the stream whatever the field's type, so language, which has 16 bits, is
    // narrowed here.
    void Long(auto& outValue) { outValue = std::remove_reference_t<decltype(outValue)>(stream.GetLong()); }
    void Real(double& outValue) { outValue = stream.GetReal(); }

    VStream& stream;
};

struct Writer {
    void Flags(auto... inFlags) { (stream.PutByte(inFlags), ...); }
    void Lengths(auto... inPoints) { (stream.PutLong(inPoints * kTwips), ...); }
    void Word(int16_t inValue) { stream.PutWord(inValue); }
    void Long(auto inValue) { stream.PutLong(int32_t(inValue)); }
    void Real(double inValue) { stream.PutReal(inValue); }

    VStream& stream;
};

} // namespace

// hasHeader and hasFooter stand elsewhere in the stream, so Transfer moves them itself.
static void TransferZones(auto ioFields, xVergoPageZones& z) {
    ioFields.Lengths(z.topMargin, z.bottomMargin, z.headerTopMargin, z.headerBodyTop, z.footerBodyBottom,
                     z.footerBottomMargin);
}

// The order here is the format: a field moved or put in between would shift what is read from
// documents already stored. The reader or writer is passed by value but refers to the stream, so
// the copy in TransferZones goes on at the same place.
static void Transfer(auto ioFields, xVergoDocParams& p, uint32_t inVersion) {
    ioFields.Lengths(p.paperRect.width, p.paperRect.height);
    ioFields.Long(p.styleSheetCounter);
    ioFields.Long(p.firstPageNumber);
    ioFields.Word(p.viewMode);
    ioFields.Flags(p.marginsShown, p.framesShown, p.hasHeader, p.hasFooter, p.picturesShown, p.horizontalBarShown,
                   p.verticalBarShown, p.invisiblesShown, p.referencesShown, p.columnSeparator, p.firstPageSpecial,
                   p.leftRightDifferent, p.widowControl);
    ioFields.Long(p.unit);
    ioFields.Long(p.language);
    ioFields.Word(p.columnCount);
    ioFields.Lengths(p.columnSpacing, p.binding, p.defaultTab);
    ioFields.Flags(p.facingPages);
    ioFields.Lengths(p.leftMargin, p.rightMargin);
    TransferZones(ioFields, p);
    // Fields that an older version lacks keep what p held before, which in ReadChunk is the
    // current page.
    if (inVersion < 1) return;
    ioFields.Flags(p.firstPage.hasHeader, p.firstPage.hasFooter);
    TransferZones(ioFields, p.firstPage);
    ioFields.Long(p.linkColor1);
    ioFields.Long(p.linkColor2);
    ioFields.Flags(p.horizontalSplitShown, p.verticalSplitShown);
    if (inVersion >= 2) ioFields.Flags(p.firstPageRight);
    if (inVersion >= 3) ioFields.Flags(p.printerMetrics);
    if (inVersion >= 4) ioFields.Real(p.zoom);
}

bool xVergoDocParams::FitMarginsToPaper() {
    bool repaired = false;
    const auto fit = [&](int32_t length, int32_t binding, int32_t& first, int32_t& second) {
        const int32_t room = length - binding - first - second;
        // Negative margins pass if they are smaller than the paper and room is left. Otherwise
        // both become an eighth of the length, at most 70: a width of 400 gives 50 and 50, one of
        // 595 gives 70 and 70.
        if (room > 0 && first > -length && second > -length && binding >= 0) return false;
        first = second = std::min(length / 8, 70);
        return repaired = true;
    };
    // The new margins are chosen without regard to the binding, so it has to go as well.
    if (fit(paperRect.width, binding, leftMargin, rightMargin)) binding = 0;
    for (const bool first : {false, true}) {
        xVergoPageZones& zones = GetZones(first);
        fit(paperRect.height, 0, zones.topMargin, zones.bottomMargin);
    }
    // Columns and the space between them can use up the width even between good margins.
    if (GetTextWidth(false) > 0) return repaired;
    columnCount = 1;
    return true;
}

bool xVergoDocParams::Repair() {
    xVergoDocParams usual;
    usual.paperRect = {0, 0, 595, 841};
    bool repaired = false;
    const auto checkIn = [&](auto& ioPart, const auto& inUsual, auto inField, auto inMin, auto inMax) {
        if (ioPart.*inField >= inMin && ioPart.*inField <= inMax) return; // no "not a number" is
        ioPart.*inField = inUsual.*inField;
        repaired = true;
    };
    const auto check = [&](auto inField, auto inMin, auto inMax) { checkIn(*this, usual, inField, inMin, inMax); };
    constexpr int32_t longest = kMaxLength;
    // Width and height are replaced together, so a good width goes with a bad height.
    if (std::clamp(paperRect.width, 1, longest) != paperRect.width ||
        std::clamp(paperRect.height, 1, longest) != paperRect.height) {
        paperRect = usual.paperRect;
        repaired = true;
    }
    using P = xVergoDocParams;
    check(&P::viewMode, P::kPageView, P::kNormalView);
    check(&P::unit, P::kCentimetres, P::kPoints);
    check(&P::columnCount, 1, P::kMaxColumns);
    check(&P::defaultTab, 1, longest);
    check(&P::zoom, 0.25, 5);
    // Negative values pass here; whether margins and binding can stay is decided by
    // FitMarginsToPaper.
    for (const auto field : {&P::firstPageNumber, &P::columnSpacing, &P::binding, &P::leftMargin, &P::rightMargin})
        check(field, -longest, longest);
    using Z = xVergoPageZones;
    for (const auto field : {&Z::topMargin, &Z::bottomMargin, &Z::headerTopMargin, &Z::headerBodyTop,
                             &Z::footerBodyBottom, &Z::footerBottomMargin})
        for (const bool first : {false, true})
            checkIn(GetZones(first), usual.GetZones(first), field, -longest, longest);
    // Comes after the ranges, which keep its sums from overflowing, and stands before the ||
    // because it must run even when something was repaired already.
    return FitMarginsToPaper() || repaired;
}

// Works on a copy, so a chunk that can't be read to its end leaves this page as it was.
bool xVergoDocParams::ReadChunk(VResourceFile& inContainer, bool inRestoreZoom, bool& outRepaired) {
    xVergoDocParams params = *this;
    outRepaired = false;
    const bool read = ::ReadChunk(inContainer, kTag, 0, [&](VStream& stream) {
        if (!ReadTag(stream, kTag)) return false;
        // Unsigned, so a version before the first wraps to a huge number and fails the same test
        // as one that is too new.
        const uint32_t version = uint32_t(stream.GetLong()) - kFirstVersion;
        if (version > kVersion) return false;
        Transfer(Reader{stream}, params, version);
        // Version 0 has no zones for the first page; it gets those of the others, with their
        // header and footer flags.
        if (version == 0) params.firstPage = params;
        return stream.GetLastError() == VE_OK;
    });
    if (!read) return false;
    // Put back before Repair, which then checks the zoom that is kept, too.
    if (!inRestoreZoom) params.zoom = zoom;
    outRepaired = params.Repair();
    *this = params;
    return true;
}

bool xVergoDocParams::WriteChunk(VResourceFile& ioContainer) const {
    return ::WriteChunk(ioContainer, kTag, 0, [&](VStream& stream) {
        WriteHead(stream, kTag, kFirstVersion + kVersion);
        // Transfer wants fields it may change, which a const method can't give; Writer leaves the
        // copy as it is.
        xVergoDocParams params = *this;
        Transfer(Writer{stream}, params, kVersion);
    });
}
