// A document of half a million words, the text of shape_text: laid out, typed in, opened, saved and printed.
//
// A typed character costs the layout of its paragraph and the drawing of its line, however long the document is.
#include "Platform/desktop/PrintJob.h"
#include "StartedLibrary.h"
#include "Words.h"
#include "core/VMemoryStreams.h"
#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoPageDrawing.h"
#include "formats/native/xVergoNativeFile.h"
#include "formats/word/xVergoExportWord.h"
#include "formats/word/xVergoImportWord.h"
#include "graphics/VPainter.h"
#include "text/xVergoChunks.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace {

constexpr int32_t kWords = 500000;

// Sentences in three styles that take turns.
void AppendStyled(std::u16string& ioText, std::u16string_view inParagraph) {
    static constexpr xVergoProperty kStyles[] = {PROP_BOLD, PROP_ITALIC};
    for (size_t sentence = 0; !inParagraph.empty(); sentence++) {
        const size_t length = inParagraph.find(u'.') + 1;
        const size_t style = sentence % 3;
        if (style > 0) AppendProperty(ioText, kStyles[style - 1], 1);
        ioText += inParagraph.substr(0, length);
        if (style > 0) AppendProperty(ioText, kStyles[style - 1], 0);
        inParagraph.remove_prefix(length);
    }
}

struct Sample {
    explicit Sample(size_t inWords, std::u16string_view inText = {}) {
        std::u16string text(inText);
        if (text.empty())
            for (const std::u16string& paragraph : words::MakeParagraphs(inWords)) {
                AppendStyled(text, paragraph);
                text += kReturn;
            }
        document.GetParams().viewMode = xVergoDocParams::kPageView;
        document.GetEngine().SetText(text);
        document.GetEngine().SelectStart();
        document.UpdateMeasuring();
    }

    std::vector<uint8_t> Save() {
        return WriteToMemory([&](oldpack::VStream& stream) { WriteNativeDocument(document, stream); });
    }

    StartedLibrary library;
    xVergoDocument document;
};

void layout_document(benchmark::State& state) {
    Sample sample(kWords);
    for (auto _ : state) {
        sample.document.UpdateMeasuring();
        sample.document.GetPages();
    }
    state.counters["pages"] = sample.document.GetPages().GetPageCount();
}
BENCHMARK(layout_document)->Unit(benchmark::kMillisecond);

int32_t GoToMiddle(xVergoEngine& ioText) { // to a paragraph's start
    bool isLast;
    const int32_t start = ioText.FindParagraphEnd(ioText.GetDataSize() / 2, isLast);
    const int32_t character = CountCharacters(ioText.GetData(0, start));
    ioText.Select(character, character);
    return start;
}

// The middle paragraph of the document, by itself.
void layout_paragraph(benchmark::State& state) {
    Sample whole(kWords);
    xVergoEngine& text = whole.document.GetEngine();
    bool isLast;
    const int32_t start = GoToMiddle(text);
    Sample sample(0, text.GetData(start, text.FindParagraphEnd(start, isLast) - 1));
    for (auto _ : state) sample.document.GetLines().Rebuild();
}
BENCHMARK(layout_paragraph)->Unit(benchmark::kMicrosecond);

// One key after the other, somewhere in that paragraph, which keeps its length.
void type_character(benchmark::State& state) {
    Sample sample(size_t(state.range(0)));
    xVergoDocument& document = sample.document;
    xVergoEngine& text = document.GetEngine();
    document.GetUndo().Resume();
    document.GetPages(); // laid out
    GoToMiddle(text);
    const int32_t first = text.GetSelectionStart();
    oldpack::VOffscreenPainter painter(600, 40);
    int32_t typed = 0;
    for (auto _ : state) {
        const int32_t place = first + typed++ * 7 % 200;
        text.Select(place, place + 1);
        TypeCharacter(document, 'e');
        document.UpdateCaret();
        const xVergoLineSpot spot = LocateLine(document, text.GetSelectionDataStart());
        painter.PushOrigin(0, -spot.top);
        DrawPage(document, painter, {.update = {0, spot.top, 600, spot.line->height}});
        painter.PopOrigin();
    }
}
BENCHMARK(type_character)->Arg(kWords / 100)->Arg(kWords)->Unit(benchmark::kMicrosecond);

// Memory in use is that of the document alone, against the bytes of its text.
void open_native(benchmark::State& state) {
    const std::vector<uint8_t> bytes = Sample(kWords).Save();
    for (auto _ : state) {
        state.PauseTiming();
        auto document = std::make_unique<xVergoDocument>();
        const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
        state.ResumeTiming();
        ReadFromMemory(bytes,
                       [&](oldpack::VStream& stream) { return ReadNativeDocument(*document, stream, false) == kDone; });
        document->GetPages();
        state.PauseTiming();
        const size_t after = mallinfo2().uordblks + mallinfo2().hblkhd;
        state.counters["memory/text"] = double(after - before) / (document->GetEngine().GetDataSize() * 2.0);
        document = nullptr;
        state.ResumeTiming();
    }
}
BENCHMARK(open_native)->Unit(benchmark::kMillisecond);

void save_native(benchmark::State& state) {
    Sample sample(kWords);
    for (auto _ : state) benchmark::DoNotOptimize(sample.Save());
}
BENCHMARK(save_native)->Unit(benchmark::kMillisecond);

std::vector<uint8_t> WriteWord(Sample& sample) {
    return WriteToMemory([&](oldpack::VStream& stream) { ExportWord(sample.document, stream); });
}

void read_word(benchmark::State& state) { // without the layout
    Sample sample(kWords);
    const std::vector<uint8_t> bytes = WriteWord(sample);
    oldpack::VText warnings;
    for (auto _ : state)
        if (!ReadFromMemory(bytes, [&](oldpack::VStream& stream) {
                return ImportWord(sample.document, stream, warnings) == kDone;
            }))
            state.SkipWithError("not read");
}
BENCHMARK(read_word)->Unit(benchmark::kMillisecond);

void write_word(benchmark::State& state) {
    Sample sample(kWords);
    for (auto _ : state) benchmark::DoNotOptimize(WriteWord(sample));
}
BENCHMARK(write_word)->Unit(benchmark::kMillisecond);

void print_pdf(benchmark::State& state) {
    Sample sample(kWords);
    const platform::FileRef file("/tmp/vergo-bench.pdf");
    for (auto _ : state) {
        platform::PrintJob job(file, {.width = 595, .height = 842});
        for (int32_t page = 0; page < sample.document.GetPages().GetPageCount(); page++) {
            oldpack::VPrinterPainter painter(job.NewPage());
            PrintPage(sample.document, painter, page);
        }
        if (job.Finish()) state.SkipWithError("not printed");
    }
    state.counters["pages"] = sample.document.GetPages().GetPageCount();
    platform::DeleteFile(file);
}
BENCHMARK(print_pdf)->Unit(benchmark::kMillisecond);

} // namespace
