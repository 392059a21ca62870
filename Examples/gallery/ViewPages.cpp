// Scrollers and splitters at work: real windows, shown as they look on the desktop.
#include "Gallery.h"
#include "Platform/desktop/Events.h"
#include "views/VViewSplitter.h"
#include "views/VWindow.h"

using namespace oldpack;

namespace {

// A long letter on its sheet.
struct Letter : VScrolledView {
    explicit Letter(VView* inParent) : VScrolledView(inParent) { SetContentSize(470, 900); }

    void Draw(VPainter& ioPainter) override {
        ioPainter.SetFillColorDirect(0xE4E2E0);
        ioPainter.FillRect(0, 0, GetContentWidth(), GetContentHeight());
        ioPainter.SetFillColorDirect(0xFFFFFF);
        ioPainter.FillRect(12, 12, GetContentWidth() - 24, GetContentHeight() - 24);
        for (int32_t line = 0; line < 40; line++) {
            const int32_t number = line + 1;
            DrawNote(ioPainter, 40, 50 + line * 20,
                     std::u16string(1, char16_t(u'0' + number / 10)) + char16_t(u'0' + number % 10) +
                         u"   Lines that stay are moved, not drawn.",
                     12, 0x202020);
        }
    }
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        Letter& copy = inParent.Make<Letter>();
        copy.CopyFrom(*this, inPainter);
        return &copy;
    }
};

// A desktop window with a letter in it.
struct Sheet {
    Sheet(int32_t inWidth, int32_t inHeight) : window(nullptr, {.bounds = {0, 0, inWidth, inHeight}}) {
        splitter.SetUserFrame(&splitter.Make<Letter>());
        splitter.ShowSplitArea(kStacked, true);
        splitter.ShowSplitArea(kSideBySide, true);
        window.SetVisible(true);
    }

    void Show(VPainter& ioPainter, int32_t inX, int32_t inY, std::u16string_view inNote) {
        platform::Event event;
        while (platform::Desktop::Current().NextEvent(event, 0)) platform::Desktop::Current().Dispatch(event);
        const platform::Port& port = *window.GetWindowPort();
        const VRect place(inX, inY, port.Bounds().Width(), port.Bounds().Height());
        ioPainter.GetPort().CopyImage(port.Image(), port.Bounds(), ioPainter.ToPort(place), {});
        ioPainter.SetLineColorDirect(0xB0B0B0);
        ioPainter.FrameRect(inX - 1, inY - 1, place.width + 2, place.height + 2);
        DrawNote(ioPainter, inX, inY + place.height + 14, inNote);
    }

    VWindow window;
    VViewSplitter& splitter = window.Make<VViewSplitter>();
};

void DrawViews(VPainter& ioPainter) {
    constexpr int32_t kLeft = Page::kMargin, kRight = Page::kWidth / 2 + 8, kLower = Page::kTop + 244;
    Sheet plain(370, 210);
    plain.splitter.RequestScroll(0, 130);
    plain.Show(ioPainter, kLeft, Page::kTop, u"Scrolled; the handles beside the arrows split the view");

    Sheet stacked(370, 210);
    stacked.splitter.Split(kStacked, 90);
    stacked.splitter.GetPane(1)->RequestScroll(0, 300);
    stacked.Show(ioPainter, kRight, Page::kTop, u"Two panes, each where it was scrolled to");

    Sheet both(370, 210);
    both.splitter.Split(kSideBySide, 180);
    both.splitter.GetPane(1)->Split(kStacked, 80);
    both.Show(ioPainter, kLeft, kLower, u"A pane that is split once more");

    Sheet fits(370, 210);
    fits.splitter.GetUserFrame()->SetContentSize(VScrolledView::kAsFrame, VScrolledView::kAsFrame);
    fits.Show(ioPainter, kRight, kLower, u"Nothing to scroll");
}

const Page kViews("Views", DrawViews);

} // namespace
