// Scrollers and splitters at work: real windows, shown as they look on the desktop.
#include "Gallery.h"
#include "Platform/desktop/Events.h"
#include "views/VPaneSplitter.h"
#include "views/VWindow.h"

using namespace oldpack;

namespace {

// A long letter on its sheet.
struct Letter : VScrolledView {
    // Wider and higher than the window of a Sheet, which is 246 by 210, so there is something to
    // scroll both ways.
    explicit Letter(VView* inParent) : VScrolledView(inParent) { SetContentSize(470, 900); }

    // Draws in the coordinates of the whole letter, wherever it is scrolled to. The sizes are
    // asked for, not fixed, since DrawViews changes them for its last window. At the full size,
    // the last line is at 50 + 39 * 20 = 830, above the sheet's end at 888.
    void Draw(VPainter& ioPainter) override {
        ioPainter.SetFillColorDirect(0xE4E2E0);
        ioPainter.FillRect(0, 0, GetContentWidth(), GetContentHeight());
        ioPainter.SetFillColorDirect(0xFFFFFF);
        ioPainter.FillRect(12, 12, GetContentWidth() - 24, GetContentHeight() - 24);
        for (int32_t line = 0; line < 40; line++) {
            const int32_t number = line + 1;
            DrawNote(ioPainter, 40, 50 + line * 20,
                     std::u16string(1, char16_t(u'0' + number / 10)) + char16_t(u'0' + number % 10) +
                         u"   Moved, not drawn.",
                     12);
        }
    }
    // Make puts the copy into inParent, so the caller gets a pointer to a frame that already has
    // its place there.
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override {
        Letter& copy = inParent.Make<Letter>();
        copy.CopyFrom(*this, inPainter);
        return &copy;
    }
};

// A desktop window with a scroller in it.
template <typename Scroller>
struct Sheet {
    template <typename... Args>
    explicit Sheet(Args... inArgs) : scroller(window.Make<Scroller>(inArgs...)) {
        window.SetVisible(true);
    }

    // Copies the window's image onto the page. The events still waiting are dispatched first, so
    // the image shows the window as they leave it; whatever is to be seen must be set up before
    // this call.
    void Show(VPainter& ioPainter, int32_t inColumn, int32_t inRow, std::u16string_view inNote) {
        platform::Event event;
        while (platform::Desktop::Current().NextEvent(event, 0)) platform::Desktop::Current().Dispatch(event);
        const platform::Port& port = *window.GetWindowPort();
        // The columns are 262 apart, 16 more than a window's width of 246, and the rows 244, which
        // leaves 34 below a height of 210 for the note.
        const VRect place(Page::kMargin + inColumn * 262, Page::kTop + inRow * 244, port.Bounds().Width(),
                          port.Bounds().Height());
        ioPainter.GetPort().CopyImage(port.Image(), port.Bounds(), ioPainter.ToPort(place), {});
        ioPainter.SetLineColorDirect(0xB0B0B0);
        // One point further out on each side, so that the line doesn't cover the image.
        ioPainter.FrameRect(place.left - 1, place.top - 1, place.width + 2, place.height + 2);
        DrawNote(ioPainter, place.left, place.top + place.height + 14, inNote);
    }

    VWindow window{nullptr, {.bounds = {0, 0, 246, 210}}};
    Scroller& scroller;
};

void Fill(VViewScroller& ioScroller) { ioScroller.SetUserFrame(&ioScroller.Make<Letter>()); }

void Fill(VViewSplitter& ioSplitter) {
    // The cast picks the overload for plain scrollers. Without it, this function would call itself
    // without end.
    Fill(static_cast<VViewScroller&>(ioSplitter));
    ioSplitter.SetVerticalSplitArea(true);
    ioSplitter.SetHorizontalSplitArea(true);
}

void DrawViews(VPainter& ioPainter) {
    Sheet<VViewSplitter> plain;
    Fill(plain.scroller);
    plain.scroller.RequestScroll(0, 130);
    plain.Show(ioPainter, 0, 0, u"Scrolled; the handles beside the arrows split it");

    Sheet<VViewSplitter> stacked;
    Fill(stacked.scroller);
    stacked.scroller.Split(kStacked, 90);
    stacked.scroller.GetPane(1)->RequestScroll(0, 300);
    stacked.Show(ioPainter, 1, 0, u"Two panes, each where it was scrolled to");

    Sheet<VViewSplitter> both;
    Fill(both.scroller);
    both.scroller.Split(kSideBySide, 110);
    // Splits the second pane, not the whole view, so the first keeps its full height.
    both.scroller.GetPane(1)->Split(kStacked, 90);
    both.Show(ioPainter, 2, 0, u"A pane that is split once more");

    Sheet<VPaneSplitter> grid;
    Fill(grid.scroller.FindPane(0, 0));
    grid.scroller.InsertBar(kSideBySide, 0, 90);
    grid.scroller.InsertBar(kStacked, 0, 90);
    // Both bars must be in by now, as they make the second column and the second row that this
    // pane is in.
    grid.scroller.FindPane(1, 1).RequestScroll(100, 200);
    grid.Show(ioPainter, 0, 1, u"A grid, whose columns and rows scroll together");

    Sheet<VViewScroller> left(kVerticalBar, VViewScroller::Options{.small = true, .barOnLeft = true});
    Fill(left.scroller);
    left.Show(ioPainter, 1, 1, u"A small bar on the left");

    Sheet<VViewScroller> fits(kBothBars);
    Fill(fits.scroller);
    // Replaces the fixed 470 by 900 that Letter sets when it is made, so this has to come after
    // Fill.
    fits.scroller.GetUserFrame()->SetContentSize(VScrolledView::kAsFrame, VScrolledView::kAsFrame);
    fits.Show(ioPainter, 2, 1, u"Nothing to scroll");
}

const Page kViews("Views", DrawViews);

} // namespace
