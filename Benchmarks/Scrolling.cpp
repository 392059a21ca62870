// A wheel's turn over a large window: what scrolling costs beside the drawing of the lines that appear.
#include "StartedLibrary.h"
#include "graphics/VPainter.h"
#include "views/VViewSplitter.h"
#include "views/VWindow.h"

#include <benchmark/benchmark.h>

using namespace oldpack;

// Times scroll requests on a window whose content takes little drawing. Blank fills its content
// with one white rectangle. scroll_window puts it into a splitter, shows the window, and then
// scrolls down by 48 in each round.
struct Blank : VScrolledView {
    using VScrolledView::VScrolledView;
    void Draw(VPainter& ioPainter) override {
        ioPainter.SetFillColorDirect(0xFFFFFF);
        ioPainter.FillRect(0, 0, GetContentWidth(), GetContentHeight());
    }
};

static void scroll_window(benchmark::State& state) {
    const StartedLibrary library;
    VWindow window(nullptr, {.bounds = {0, 0, 1600, 1000}});
    auto& splitter = window.Make<VViewSplitter>();
    auto& blank = splitter.Make<Blank>();
    splitter.SetUserFrame(&blank);
    blank.SetContentSize(2000, 1000000);
    window.SetVisible(true);
    // Handles what opening the window has queued, so that it does not fall into the timed loop.
    for (platform::Event event; platform::Desktop::Current().NextEvent(event, 0);)
        platform::Desktop::Current().Dispatch(event);
    for (auto _ : state) {
        splitter.RequestScroll(0, 48);
        // A height of 1000000 has room for some 20000 steps of 48, so this jump back to the top is
        // rare.
        if (blank.GetScrollOffset().y == blank.GetScrollLimit().y) blank.SetScrollPosition(0, 0);
    }
}
BENCHMARK(scroll_window)->Unit(benchmark::kMicrosecond);
