#include "controls/VSmallControls.h"

#include "ControlResource.h"
#include "controls/VClic.h"
#include "system/VSystem.h"
#include "views/VCursor.h"
#include "views/VWindow.h"

#include <algorithm>

namespace oldpack {

// ---- Icons by value ----

VIconControl::VIconControl(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VControl(inParent) {
    constexpr size_t entries = 56;
    const ControlResource resource(*this, inFile, "XICO"_code, inID, inCommand);
    if (!resource) {
        SetBoundsRect({0, 0, 60, 20});
        return;
    }
    auto icons = std::make_unique<Icons>();
    for (int32_t i = 0; i < resource.CountEntries(54, entries, 4); i++) {
        const size_t entry = entries + 4 * size_t(i);
        const int16_t icon = resource.GetWord(entry + 2);
        if (icon) icons->try_emplace(resource.GetWord(entry), icon, &inFile);
    }
    VStr<255> title;
    resource.GetText(title, 22);
    SetTitle(title);

    constexpr int32_t margin = 4, titleMargin = 16, smallest = 16;
    ControlMeasure measure(*this, kControlFont);
    int32_t width = title.IsEmpty() ? 0 : measure.WidthOf(title) + titleMargin,
            height = measure.GetFontLineHeight() + margin;
    if (!icons->empty()) {
        const VIcon& icon = icons->begin()->second;
        width += icon.width + margin;
        height = std::max<int32_t>(height, icon.height + margin);
    }
    fIcons = std::move(icons);
    const VRect bounds = resource.GetBounds();
    SetBoundsRect({bounds.left, bounds.top, std::max({bounds.width, width, smallest}),
                   std::max({bounds.height, height, smallest})});
}

void VIconControl::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VIconControl&>(inSource);
    fIcons = source.fIcons, fIcon = source.fIcon;
}

const VIcon* VIconControl::GetIconForValue() const {
    if (!fIcons) return nullptr;
    const auto found = fIcons->find(int16_t(GetValue()));
    return found == fIcons->end() ? nullptr : &found->second;
}

void VIconControl::Draw(VPainter& ioPainter) {
    if (const VIcon* icon = GetIconForValue()) fIcon = icon;
    const int32_t state = IsUsable() ? std::clamp(GetValue(), 0, 2) : int32_t(kDisabledState);
    DrawFramedTextBox(ioPainter, kBackgroundElement, state);
    DrawFramedTextBox(ioPainter, kSunkenElement, state);
    int32_t left = 4;
    if (fIcon) {
        const int32_t x = GetTitle().IsEmpty() ? (GetWidth() - fIcon->width) / 2 : 2;
        ioPainter.PushOrigin(x, (GetHeight() - fIcon->height) / 2);
        ioPainter.DrawIcon(*fIcon, state == kDisabledState ? kFadedIcon
                                   : state == kMixedState  ? kDarkenedIcon
                                                           : kPlainIcon);
        ioPainter.PopOrigin();
        left += fIcon->width;
    }
    if (!GetTitle().IsEmpty())
        DrawFramedTextBoxInRect(ioPainter, kButtonLabelElement, state, {left, 0, GetWidth() - left, GetHeight()},
                                &GetTitle());
}

// ---- Texts ----

VTextBox::VTextBox(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand) : VControl(inParent) {
    const ControlResource resource(*this, inFile, "XTXT"_code, inID, inCommand);
    SetBoundsRect(resource ? resource.GetBounds() : VRect(0, 0, 60, 20));
    fColumnWidth = uint16_t(resource.GetWord(22));
}

void VTextBox::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    const auto& source = static_cast<const VTextBox&>(inSource);
    fColumnWidth = source.fColumnWidth, fHasFrame = source.fHasFrame;
}

void VTextBox::Draw(VPainter& ioPainter) {
    constexpr int32_t margin = 5;
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    if (fHasFrame) DrawFramedTextBox(ioPainter, kSunkenElement, kNormalState);
    VText value;
    GetCommandValueText(value);
    ioPainter.SetTextColor(IsUsable() ? kTextColor : kDisabledTextColor);
    ioPainter.SetFont(kSmallMenuFont);
    const std::u16string text = value.CreateCFString();
    int32_t left = margin;
    for (size_t at = 0; at < text.size(); left += fColumnWidth) {
        const size_t end = std::min(text.find(u'\t', at), text.size());
        ioPainter.DrawTextInBox(VText(std::u16string_view(text).substr(at, end - at)), kAtLeft, kCentered, left, 0,
                                GetWidth() - left - 1, GetHeight(), true);
        at = end + 1;
    }
}

// ---- Keys ----

VKeyListener::VKeyListener(VView* inParent, VResourceFile& inFile, int16_t inID, int32_t inCommand)
    : VControl(inParent) {
    const ControlResource resource(*this, inFile, "XKLI"_code, inID, inCommand);
    if (!resource) {
        SetBoundsRect({0, 0, 60, 20});
        return;
    }
    fKey = resource.GetLong(0);
    VStr<255> title;
    resource.GetText(title, 22);
    SetTitle(title);
    ControlMeasure measure(*this, kSmallSystemFont);
    const VRect bounds = resource.GetBounds();
    SetBoundsRect({bounds.left, bounds.top, std::max(bounds.width, measure.WidthOf(title)),
                   std::max<int32_t>(bounds.height, measure.GetFontLineHeight())});
}

void VKeyListener::CopyFrom(const VFrame& inSource, VPainter* inPainter) {
    VControl::CopyFrom(inSource, inPainter);
    fKey = static_cast<const VKeyListener&>(inSource).fKey;
}

bool VKeyListener::IsKeyDown() const {
    return fKey == kCapsLock ? gSystem->IsCapsLockDown() : fKey == kClear && gSystem->IsClearKeyDown();
}

void VKeyListener::Draw(VPainter& ioPainter) {
    fIsLit = IsKeyDown();
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    if (fKey) DrawFramedTextBox(ioPainter, kBoxElement, fIsLit ? kNormalState : kDisabledState, &GetTitle());
}

void VKeyListener::Idle(bool inPrepare) {
    VControl::Idle(inPrepare);
    if (IsKeyDown() != fIsLit) Redraw(kRedrawLater);
}

// ---- Grips ----

VDragArea::VDragArea(VView* inParent) : VControl(inParent) { SetCursorID(VCursor::kPlus); }

void VDragArea::Draw(VPainter& ioPainter) { DrawFramedTextBox(ioPainter, kGripElement, kNormalState); }

bool VDragArea::MouseDown(VClic& ioClick) { return ReceiveMessage(this, kGripPressed, intptr_t(&ioClick)) != 0; }

// ---- Progress ----

constexpr int32_t kBarWidth = 160, kLabelLeft = kBarWidth + 8;

VProgressIndicator::VProgressIndicator(VView* inParent, const VString& inLabel, int32_t inMaximum)
    : VControl(inParent), fLabel(inLabel), fMaximum(inMaximum) {
    SetSize(kLabelLeft + ControlMeasure(*this, kSmallMenuFont).WidthOf(inLabel) + 1, GetHeight(), kRedrawLater);
}

VFrame* VProgressIndicator::Clone(VView& inParent, VPainter* inPainter) const {
    auto& copy = inParent.Make<VProgressIndicator>(fLabel, fMaximum);
    copy.CopyFrom(*this, inPainter);
    copy.fCurrent = fCurrent, copy.fFilled = fFilled;
    return &copy;
}

void VProgressIndicator::Draw(VPainter& ioPainter) {
    constexpr int32_t thickness = 8;
    const int32_t top = (GetHeight() - thickness) / 2;
    DrawFramedTextBox(ioPainter, kBackgroundElement, kNormalState);
    DrawFramedTextBoxInRect(ioPainter, kSunkenElement, kNormalState, {1, top, kBarWidth, thickness});
    if (fFilled)
        DrawFramedTextBoxInRect(ioPainter, kProgressElement, kNormalState, {2, top + 1, fFilled, thickness - 2});
    ioPainter.SetTextColor(kTextColor);
    ioPainter.SetFont(kSmallMenuFont);
    ioPainter.DrawTextInBox(fLabel, kAtLeft, kCentered, kLabelLeft, 0, GetWidth() - kLabelLeft, GetHeight(), true);
}

void VProgressIndicator::Advance(int32_t inBy) {
    fCurrent = int32_t(std::clamp<int64_t>(int64_t(fCurrent) + inBy, 0, std::max(fMaximum, 0)));
    if (fMaximum > 0) Fill(int32_t(int64_t(fCurrent) * (kBarWidth - 2) / fMaximum));
}

void VProgressIndicator::Finish() { Fill(kBarWidth - 2); }

void VProgressIndicator::Fill(int32_t inWidth) {
    if (std::exchange(fFilled, inWidth) == inWidth || !IsShown()) return;
    Redraw(kRedrawNow);
    if (platform::Window* window = GetParentWindow() ? GetParentWindow()->GetDesktopWindow() : nullptr)
        window->PresentNow();
}

} // namespace oldpack
