// Laying out half a million words, 730 pages or so, beside bare shaping of the same text; and one typed character.
#include "Platform/FontFaces.h"
#include "StartedLibrary.h"
#include "graphics/VPainter.h"
#include "layout/xVergoLinePainter.h"
#include "layout/xVergoPages.h"
#include "text/xVergoTextOwner.h"

#include <benchmark/benchmark.h>
#include <hb.h>

#include <random>

namespace {

// Times the layout classes without an xVergoDocument around them, and HarfBuzz alone as the
// measure to hold them against. Body connects the parts as they depend on each other: the engine
// holds the text, xVergoLines breaks it into lines, and xVergoPages divides these. After a change
// in the engine, the lines have to be brought up to date first, as their result is what the pages
// are updated with. FullLayout and OneParagraph call Rebuild, TypedCharacter calls Update after
// its edit.
constexpr int32_t kWords = 500000;

std::u16string MakeText(int32_t inWords) {
    // The seed is fixed and the standard lays down the sequence of mt19937, so runs can be
    // compared with each other.
    std::mt19937 random(1);
    std::vector<std::u16string> words(5000);
    // Words have 1 to 9 letters. The limit of each draw is drawn as well, which favours the front
    // of the alphabet: 'e' fits any limit and comes up about 15 times in 100, 'z' needs the limit
    // 26 and comes up once in 676.
    for (std::u16string& word : words)
        for (size_t letters = 1 + random() % 9; letters > 0; letters--)
            word += u"etaoinshrdlucmfwypvbgkjqxz"[random() % (1 + random() % 26)];
    std::u16string text;
    for (int32_t i = 1; i <= inWords; i++) {
        text += words[random() % words.size()];
        // Counting from 1, word 80, 160 and so on end a paragraph.
        text += i % 80 ? u' ' : u'\r';
    }
    return text;
}

struct Body {
    explicit Body(int32_t inWords) {
        params.paperRect = {0, 0, 595, 842};
        params.Reset();
        engine.SetText(MakeText(inWords));
        pages.Update(lines.Update());
    }

    // The order of the members matters, since they are made in it and destroyed in reverse: the
    // library starts first and ends last, and settings, lines and pages are given references to
    // members above them.
    StartedLibrary library;
    xVergoDocParams params;
    xVergoFontTable fonts{oldpack::VStr<31>("Liberation Serif")};
    xVergoLayoutSettings settings{params, fonts, true};
    xVergoTextOwner owner;
    xVergoEngine engine{owner};
    xVergoLines lines{settings, engine};
    xVergoPages pages{params, lines};
};

void BareShaping(benchmark::State& state) {
    // Not used below; its StartedLibrary member keeps the library started.
    const Body body(1);
    const std::u16string text = MakeText(kWords);
    const platform::FontFace& face = platform::FindFace(u"Liberation Serif", 0);
    hb_buffer_t* buffer = hb_buffer_create();
    for (auto _ : state)
        for (size_t begin = 0; begin < text.size();) {
            // Counts on a return at the end of the text, which holds as kWords is a multiple of
            // 80. Without it, end would be npos and begin would wrap to 0.
            const size_t end = text.find(u'\r', begin);
            // This also resets direction and script, so both are set again for each paragraph.
            hb_buffer_clear_contents(buffer);
            // HarfBuzz gets the whole text with the paragraph as a range in it, not a copy of the
            // paragraph.
            hb_buffer_add_utf16(buffer, reinterpret_cast<const uint16_t*>(text.data()), int(text.size()),
                                unsigned(begin), int(end - begin));
            hb_buffer_set_direction(buffer, HB_DIRECTION_LTR);
            hb_buffer_set_script(buffer, HB_SCRIPT_LATIN);
            hb_shape(face.font, buffer, nullptr, 0);
            begin = end + 1;
        }
    hb_buffer_destroy(buffer);
}
BENCHMARK(BareShaping)->Unit(benchmark::kMillisecond);

void FullLayout(benchmark::State& state) {
    Body body(kWords);
    for (auto _ : state) body.pages.Update(body.lines.Rebuild());
    state.counters["pages"] = body.pages.GetPageCount();
}
BENCHMARK(FullLayout)->Unit(benchmark::kMillisecond);

// In the middle, each time at another place of one paragraph; its line is drawn.
void TypedCharacter(benchmark::State& state) {
    Body body(int32_t(state.range(0)));
    bool ends;
    const int32_t start = body.engine.FindParagraphEnd(body.engine.GetDataSize() / 2, ends);
    int32_t typed = 0;
    oldpack::VOffscreenPainter painter(600, 30);
    const xVergoLineStyle style;
    xVergoLinePainter drawing(painter, body.settings, style);
    for (auto _ : state) {
        const int32_t position = start + typed++ * 7 % 400;
        // typed has already gone up by one. The first round, with 1, deletes a unit; the second,
        // with 2, inserts an 'e' at the next place. Two rounds together keep the length of the
        // text.
        body.engine.ReplaceData(position, position + (typed & 1), typed & 1 ? u"" : u"e");
        body.pages.Update(body.lines.Update());
        // The place carries the totals before the line, from which the painter learns where in the
        // text the line begins.
        const xVergoLines::Place line = body.lines.FindLine(position);
        drawing.DrawLine(body.engine, {*line, line.before.units, line.before.characters}, {}, 0, 0);
    }
}
BENCHMARK(TypedCharacter)->Arg(kWords / 100)->Arg(kWords)->Unit(benchmark::kMicrosecond);

void DrawnPage(benchmark::State& state) {
    Body body(1000);
    oldpack::VOffscreenPainter painter(600, 850);
    const xVergoLineStyle style;
    xVergoLinePainter drawing(painter, body.settings, style);
    for (auto _ : state) {
        xVergoLines::Place line = body.lines.GetLine(0);
        // Next moves the totals in line.before along as well, so before.height is the top of the
        // line that is drawn.
        for (int32_t i = 0; i < body.pages.GetPage(0).nbLines; i++, body.lines.GetList().Next(line))
            drawing.DrawLine(body.engine, {*line, line.before.units, line.before.characters}, {}, 70,
                             line.before.height);
    }
}
BENCHMARK(DrawnPage)->Unit(benchmark::kMicrosecond);

void OneParagraph(benchmark::State& state) {
    // 80 words are just one paragraph of MakeText.
    Body body(80);
    for (auto _ : state) body.lines.Rebuild();
}
BENCHMARK(OneParagraph)->Unit(benchmark::kMicrosecond);

} // namespace
