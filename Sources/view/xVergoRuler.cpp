/*
 * Draws a scale in the user's unit and runs the dragging of a mark, for the rulers built on it. It
 * is attached to the document's presentation for as long as it lives. TrackMark starts a dragger,
 * which reports positions back through SetDragMark, so that the ruler redraws with the mark on its
 * way. ChangePage stores a new page setup and tells the host last.
 */
#include "view/xVergoRuler.h"

#include "Platform/drawing/Theme.h"
#include "graphics/VPainter.h"
#include "view/xVergoFrame.h"
#include "view/xVergoRulerDragger.h"

#include <cmath>

using namespace oldpack;

xVergoRuler::xVergoRuler(VView* inParent, xVergoFrame& ioView)
    : VFrame(inParent, {0, 0, kThickness, kThickness}), fView(ioView), fDocument(ioView.GetDocument()) {
    fDocument.GetPresentation().AttachView(*this);
}

xVergoRuler::~xVergoRuler() { fDocument.GetPresentation().DetachView(*this); }

// ---- The scale ----

namespace {

struct Scale {
    double step;    // in points, from number to number
    int32_t number; // that it counts on by
    int32_t ticks;  // into which it is divided
    int32_t longTick;
};
// The unit of the document is the index, so the order matters. A longTick of 0 adds no longer
// tick, as whole steps are long anyway.
constexpr Scale kScales[] = {{72 / 2.54, 1, 4, 2}, {72, 1, 8, 4}, {50, 50, 5, 0}};

} // namespace

void xVergoRuler::DrawGraduations(VPainter& ioPainter, bool inDown, double inZero, int32_t inFrom, int32_t inTo) const {
    constexpr int32_t kCloseTicks = 4, kCloseNumbers = 20, kMiddle = 12;
    const Scale& scale = kScales[fDocument.GetParams().unit];
    const double step = scale.step * fDocument.GetZoom(), tick = step / scale.ticks;
    // An inch at a quarter of the size is 18 pixels, so ceil(20 / 18) = 2 and every second number
    // is written.
    const int32_t stride = int32_t(std::ceil(kCloseNumbers / step)); // few numbers where the steps are small
    ioPainter.SetLineColorDirect(GetThemeColor(platform::ThemeColor::kDisabledText));
    ioPainter.SetTextColorDirect(GetThemeColor(platform::ThemeColor::kGlyph));
    ioPainter.SetFont(kSmallSystemFont);
    ioPainter.SetFontSize(9);
    ioPainter.SetTextAngle(inDown ? 90 : 0);
    for (auto i = int32_t(std::ceil((inFrom - inZero) / tick)); inZero + i * tick < inTo; i++) {
        const double place = inZero + i * tick;
        const int32_t steps = std::abs(i) / scale.ticks, part = std::abs(i) % scale.ticks;
        if (!i) continue;
        // A step whose number is left out by the stride still gets a long tick below.
        if (!part && steps % stride == 0) {
            VStr<15> number;
            number.FromLong(steps * scale.number);
            const double half = ioPainter.GetStringWidth(number) / 2;
            if (place - half <= inFrom || place + half >= inTo) continue;
            inDown ? ioPainter.MoveTo(kMiddle + 3, place + half) : ioPainter.MoveTo(place - half, kMiddle + 3);
            ioPainter.DrawTextAt(number);
            continue;
        }
        if (part && tick < kCloseTicks) continue;
        const int32_t reach = !part || part == scale.longTick ? 2 : 1, at = int32_t(place);
        inDown ? ioPainter.DrawLine(kMiddle - reach, at, kMiddle + reach, at)
               : ioPainter.DrawLine(at, kMiddle - reach, at, kMiddle + reach);
    }
    ioPainter.SetTextAngle(0);
}

// ---- Marks that move ----

int32_t SnapToUnit(double inPoints, int32_t inUnit) {
    // 30 points in quarters of a centimetre: 30 / 7.087 + 0.5 = 4.73, so four quarters, 28.35, cut
    // to 28.
    const auto nearest = [&](double step) { return int32_t(std::floor(inPoints / step + 0.5) * step); };
    if (inUnit == xVergoDocParams::kCentimetres) return nearest(72 / 2.54 / 4);
    return nearest(inUnit == xVergoDocParams::kInches ? 9 : 10);
}

void xVergoRuler::SetDragMark(const std::optional<Drag>& inDrag) {
    if (fDrag == inDrag) return;
    fDrag = inDrag;
    Redraw(kRedrawNow);
}

std::optional<xVergoRuler::Drag> xVergoRuler::TrackMark(const VClic& inClick, const Move& inMove) {
    const VFrameRef self(*this);
    xVergoRulerDragger dragger(*this, inClick, inMove);
    // The ruler may be deleted during the drag, so no member is touched before self has been
    // asked.
    const bool isDone = dragger.Run();
    if (!self.Get()) return std::nullopt;
    SetDragMark(std::nullopt);
    return isDone ? std::optional(dragger.GetDrag()) : std::nullopt;
}

void xVergoRuler::ChangePage(const std::function<void(xVergoDocParams&)>& inChange) {
    if (!fDocument.ChangeParams(inChange)) return;
    fDocument.GetFiling().SetModified(true);
    // Comes last, as the host may close the area and the ruler with it.
    PageSetupChanged();
}

void xVergoRuler::PageSetupChanged() { fDocument.GetOwner().CallEventMethod(xVergoHostEvent::kPageSetup, 0); }
