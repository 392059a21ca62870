/*
 * Hands out the look handlers and gives them the drawing steps they share. GetLookHandler makes a
 * handler on first use and keeps it in gLooks until DeinitLooks empties the table. A VElement
 * joins a painter, a look and a box: its methods take colour indexes, which the look turns into
 * colours, and coordinates relative to the box.
 */
#include "graphics/VLook.h"

#include "graphics/VLooks.h"
#include "graphics/VPainter.h"
#include "host/VEngine.h"

#include <array>

namespace oldpack {

constexpr size_t kLooks = 7, kOtherLooks = 6;
// Kinds start at 1, so slot 0 stays empty.
static std::array<std::unique_ptr<VLookHandler>, kLooks + 1> gLooks; // by kind

static std::unique_ptr<VLookHandler> NewLook(size_t inKind) {
    switch (inKind) {
    case 1:
    case 7: return std::make_unique<VMacLookHandler>();
    case 2:
    case 3: return std::make_unique<VWinLookHandler>();
    default: return std::make_unique<VMacThemeLookHandler>();
    }
}

VLookHandler& GetLookHandler(int32_t inKind) {
    // Kinds outside 1 to 7 share slot 6: both 0 and 9 get the handler of kind 6.
    const size_t kind = inKind >= 1 && inKind <= int32_t(kLooks) ? size_t(inKind) : kOtherLooks;
    if (!gLooks[kind]) gLooks[kind] = NewLook(kind);
    return *gLooks[kind];
}

VLookHandler& GetHostLook() { return GetLookHandler(gEngine ? gEngine->GetCurrentPort() : 0); }

// References handed out earlier are dead after this; a later request makes a new handler.
void DeinitLooks() { gLooks = {}; }

VElement VElement::Part(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) const {
    return {painter, look, state, left + inLeft, top + inTop, inWidth, inHeight, label, info};
}

bool VElement::Is(std::initializer_list<int32_t> inStates) const {
    return std::find(inStates.begin(), inStates.end(), state) != inStates.end();
}

void VElement::Fill(int32_t inColor) const {
    painter.SetFillColorDirect(look.GetColor(inColor));
    painter.FillRect(left, top, width, height);
}

void VElement::FillDotted(int32_t inColor, int32_t inBack) const {
    painter.SetBackColorDirect(look.GetColor(inBack));
    painter.SetFillPattern(3);
    Fill(inColor);
    // Back to the pattern that VMacLookHandler::DrawElement starts with, or later fills would be
    // dotted too.
    painter.SetFillPattern(6);
}

void VElement::Frame(int32_t inColor) const {
    painter.SetLineColorDirect(look.GetColor(inColor));
    painter.FrameRect(left, top, width, height);
}

void VElement::Line(int32_t inColor, int32_t inX1, int32_t inY1, int32_t inX2, int32_t inY2) const {
    painter.SetLineColorDirect(look.GetColor(inColor));
    painter.DrawLine(left + inX1, top + inY1, left + inX2, top + inY2);
}

void VElement::TopLeftEdge(int32_t inColor, int32_t inInset) const {
    // In a 10 by 10 box with inset 1 this runs from (1, 8) up to (1, 1), and the next line on to
    // (8, 1).
    Line(inColor, inInset, height - 1 - inInset, inInset, inInset);
    Line(inColor, inInset, inInset, width - 1 - inInset, inInset);
}

void VElement::BottomRightEdge(int32_t inColor, int32_t inInset) const {
    Line(inColor, inInset, height - 1 - inInset, width - 1 - inInset, height - 1 - inInset);
    Line(inColor, width - 1 - inInset, height - 1 - inInset, width - 1 - inInset, inInset);
}

void VElement::Edges(int32_t inTopLeft, int32_t inBottomRight, int32_t inInset) const {
    TopLeftEdge(inTopLeft, inInset);
    BottomRightEdge(inBottomRight, inInset);
}

void VElement::Label(int32_t inColor, int32_t inAlign, bool inOneLine) const {
    if (!label) return;
    painter.SetTextColorDirect(look.GetColor(inColor));
    painter.DrawTextInBox(*label, inAlign, kCentered, left, top, width, height, inOneLine);
}

void VElement::LabelOrEmbossed(int32_t inColor, int32_t inAlign) const {
    if (!IsDisabled()) return Label(inColor, inAlign);
    // The light copy, one pixel right and down, must come first so that the grey text lies over
    // it.
    Part(1, 1, width, height).Label(kLightColor, inAlign);
    Label(kDisabledTextColor, inAlign);
}

} // namespace oldpack
