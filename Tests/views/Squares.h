// Content to scroll, and a check that nothing of it was forgotten on the screen.
#pragma once

#include "controls/VClic.h"
#include "graphics/VPainter.h"
#include "support/DesktopUser.h"
#include "support/Pixels.h"
#include "views/VScrolledView.h"
#include "views/VWindow.h"

#include <gtest/gtest.h>

using namespace oldpack;

// Squares of 10 pixels, each in a colour of its own.
struct Squares : VScrolledView {
    using VScrolledView::VScrolledView;

    void Draw(VPainter& ioPainter) override {
        for (const platform::Rect& rect : ioPainter.GetPort().Clip().Rects()) drawn += rect.Area();
        for (int32_t y = 0; y < GetContentHeight(); y += 10)
            for (int32_t x = 0; x < GetContentWidth(); x += 10) {
                ioPainter.SetFillColorDirect(ColorAt({x, y}));
                ioPainter.FillRect(x, y, 10, 10);
            }
    }
    bool MouseDown(VClic& ioClick) override {
        clicked = ioClick;
        return true;
    }
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        Squares& copy = inParent.Make<Squares>();
        copy.CopyFrom(*this, inPainter);
        return &copy;
    }
    static uint32_t ColorAt(const VPoint& inPoint) {
        return uint32_t(inPoint.x / 10 + 1) | uint32_t(inPoint.y / 10 + 1) << 8;
    }

    int64_t drawn = 0;
    VPoint clicked;
};

// The window shows the same when all of it is drawn anew.
inline void ExpectComplete(VWindow& ioWindow, DesktopUser& ioUser) {
    const platform::Port& port = *ioWindow.GetWindowPort();
    const auto before = platform::NewImagePort(port.Bounds().right, port.Bounds().bottom);
    before->CopyImage(port.Image(), port.Bounds(), port.Bounds(), {});
    ioWindow.Redraw(kRedrawLater);
    ioUser.Work();
    for (int32_t y = 0; y < port.Bounds().bottom; y++)
        for (int32_t x = 0; x < port.Bounds().right; x++)
            ASSERT_EQ(PixelAt(*before, x, y), PixelAt(port, x, y)) << x << "," << y;
}
