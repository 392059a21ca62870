// Half a million words, in runs of one style: what shaping costs by itself, and what measuring adds to it.
#include "Platform/text/FontFaces.h"
#include "SampleWords.h"
#include "graphics/VPainter.h"

#include <benchmark/benchmark.h>
#include <hb.h>

// Times HarfBuzz alone and the library's painter on the same runs of text. MakeRuns cuts the
// sample paragraphs into sentences with a style each, and Runs keeps the result for both
// benchmarks, made at the first call and outside the timed loops. shape_text hands each run to
// hb_shape with the font of its style; measure_text sets the style on a painter and measures.
constexpr size_t kWords = 500000;

struct StyledRun {
    std::u16string_view text;
    uint8_t style;
};

// Sentences, in three styles that take turns.
static std::vector<StyledRun> MakeRuns(const std::vector<std::u16string>& inParagraphs) {
    constexpr uint8_t kStyles[] = {0, platform::kBold, platform::kItalic};
    std::vector<StyledRun> runs;
    for (std::u16string_view text : inParagraphs)
        while (!text.empty()) {
            // The text must end in a full stop: without one, npos + 1 is 0, the sentence is empty
            // and the loop never ends.
            const std::u16string_view sentence = text.substr(0, text.find(u'.') + 1);
            // The count before the push picks the style, on across paragraphs: runs 0, 1, 2 and 3
            // are plain, bold, italic and plain.
            runs.push_back({sentence, kStyles[runs.size() % std::size(kStyles)]});
            text.remove_prefix(sentence.size());
        }
    return runs;
}

static const std::vector<StyledRun>& Runs() {
    static const auto paragraphs = words::MakeParagraphs(kWords);
    // The runs only point into the paragraphs, so those are static too, and made first.
    static const auto runs = MakeRuns(paragraphs);
    return runs;
}

static hb_font_t* FontOf(uint8_t inStyle) { return platform::FindFace(u"Liberation Serif", inStyle).font; }

static void shape_text(benchmark::State& state) {
    const auto& runs = Runs();
    // Indexed by the style itself, so kBold has to be 1 and kItalic 2.
    hb_font_t* fonts[] = {FontOf(0), FontOf(platform::kBold), FontOf(platform::kItalic)};
    hb_buffer_t* buffer = hb_buffer_create();
    for (auto _ : state)
        for (const auto& [text, style] : runs) {
            // Clearing also forgets direction and script, hence both are set again for each run.
            hb_buffer_clear_contents(buffer);
            hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()), 0, -1);
            hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
            hb_buffer_set_script(buffer, HB_SCRIPT_LATIN);
            hb_shape(fonts[style], buffer, nullptr, 0);
        }
    hb_buffer_destroy(buffer);
}
BENCHMARK(shape_text)->Unit(benchmark::kMillisecond);

static void measure_text(benchmark::State& state) {
    const auto& runs = Runs();
    oldpack::VComputingPainter painter;
    painter.SetFontName(oldpack::VStr<80>("Liberation Serif"));
    painter.SetFontSize(12);
    for (auto _ : state)
        for (const auto& [text, style] : runs) {
            painter.SetFontBold(style & platform::kBold);
            painter.SetFontItalic(style & platform::kItalic);
            benchmark::DoNotOptimize(painter.MeasureTextRun(text));
        }
}
BENCHMARK(measure_text)->Unit(benchmark::kMillisecond);
