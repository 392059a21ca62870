/*
 * Shows a short text in a small window of its own near a frame. The window exists just while the
 * tip is up, so its presence is the visible state; hiding destroys it and notes the time, by which
 * a caller can tell that a tip was there a moment ago.
 */
#include "views/VTip.h"

#include "Platform/drawing/Theme.h"
#include "system/VSystem.h"
#include "views/VWindow.h"

namespace oldpack {

VTip* gTip = nullptr;

constexpr int32_t kTipMargin = 8, kTipDistance = 4;

// The text on its ground.
struct VTipText : VFrame {
    using VFrame::VFrame;
    void Draw(VPainter& ioPainter) override {
        ioPainter.SetFillColorDirect(GetThemeColor(platform::ThemeColor::kTip));
        ioPainter.FillRect(0, 0, GetWidth(), GetHeight());
        ioPainter.SetFont(kLabelFont);
        ioPainter.SetTextColorDirect(GetThemeColor(platform::ThemeColor::kTipText));
        ioPainter.DrawTextInBox(GetTitle(), kCentered, kCentered, 0, 0, GetWidth(), GetHeight(), true);
    }
};

VTip::VTip() = default;
VTip::~VTip() = default;

void VTip::Hide() {
    // The time is noted just when a window was there, so hiding twice does not make the tip look
    // recently visible.
    if (fWindow) fHiddenAt = gSystem->GetTicks();
    fWindow.reset();
}

bool VTip::WasJustVisible() const {
    constexpr int64_t just = 10; // ticks
    return fWindow || gSystem->GetTicks() - fHiddenAt < just;
}

void VTip::Show(const VFrame& inFrame, const VString& inText) {
    VComputingPainter measuring;
    if (inFrame.GetResolvedLook() != VFrame::kInheritedLook) measuring.SetLook(inFrame.GetResolvedLook());
    measuring.SetFont(kLabelFont);
    const int32_t width = int32_t(measuring.GetStringWidth(inText)) + 2 * kTipMargin;
    const int32_t height = measuring.GetFontLineHeight() + kTipMargin;

    const VPoint origin = inFrame.GetScreenOrigin();
    const VRect screen = gSystem->GetDeviceAtPoint(origin);
    VRect place(origin.x, origin.y + inFrame.GetHeight() + kTipDistance, width, height);
    // The right edge is held first and the left one last, so a tip wider than the screen starts at
    // the screen's left and runs over the right.
    place.left = std::max(std::min(place.left, screen.GetRight() - width), screen.left);
    if (place.GetBottom() > screen.GetBottom()) place.top = origin.y - height - kTipDistance;

    fWindow = std::make_unique<VWindow>(
        nullptr, platform::WindowSetup{.kind = platform::WindowKind::kTip, .bounds = place.ToPlatform()});
    fWindow->SetLookKind(inFrame.GetResolvedLook());
    fWindow->Make<VTipText>().SetTitle(inText);
    fWindow->SetVisible(true);
}

} // namespace oldpack
