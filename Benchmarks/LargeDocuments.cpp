// A document of half a million words, the text of shape_text: laid out, typed in, opened and saved.
//
// A typed character costs the layout of its paragraph and the drawing of its line, however long the document is.
#include "MeasuredDocument.h"
#include "core/VMemoryStreams.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoNativeFile.h"
#include "document/xVergoPageDrawing.h"
#include "document/xVergoReading.h"
#include "document/xVergoWriting.h"
#include "formats/word/xVergoExportWord.h"
#include "formats/word/xVergoImportWord.h"
#include "graphics/VPainter.h"
#include "text/xVergoChunks.h"

#include <benchmark/benchmark.h>
#include <malloc.h>

namespace {

// Times the work on a long document through xVergoDocument: layout, single keys, and reading and
// writing in the native and the Word format. The text is made before the loop, so its making is
// not in the figures. The typing benchmarks share TypeAt, which replaces one character a round and
// then calls RefreshView; that brings the change to the attached View, which draws it offscreen.
// Saving and opening go through memory, not through files.
void layout_document(benchmark::State& state) {
    Sample sample(kWords);
    for (auto _ : state) {
        sample.document.UpdateMeasuring();
        sample.document.GetPages();
    }
    state.counters["pages"] = sample.document.GetPages().GetPageCount();
}
BENCHMARK(layout_document)->Unit(benchmark::kMillisecond);

// Works in two units: FindParagraphEnd and GetData count in units of the stored data, where style
// properties take up room too, while Select counts in characters. CountNbChars turns the one into
// the other. The result is the data offset; the same place in characters is left as the selection.
int32_t GoToMiddle(xVergoEngine& ioText) { // to a paragraph's start
    bool isLast;
    const int32_t start = ioText.FindParagraphEnd(ioText.GetDataSize() / 2, isLast);
    const int32_t character = CountNbChars(ioText.GetData(0, start));
    ioText.Select(character, character);
    return start;
}

// The middle paragraph of the document, by itself.
void layout_paragraph(benchmark::State& state) {
    Sample whole(kWords);
    xVergoEngine& text = whole.document.GetEngine();
    bool isLast;
    const int32_t start = GoToMiddle(text);
    // The end that FindParagraphEnd gives lies behind the return, so the 1 taken off leaves the
    // return out. With a text given, Sample ignores its number of words.
    Sample sample(0, text.GetData(start, text.FindParagraphEnd(start, isLast) - 1));
    for (auto _ : state) sample.document.GetLines().Rebuild();
}
BENCHMARK(layout_paragraph)->Unit(benchmark::kMicrosecond);

// Draws what has changed.
struct View : xVergoView {
    // The presentation knows the view by reference from here until the destructor, so a View has
    // to go before its document does.
    explicit View(xVergoDocument& ioDocument) : document(ioDocument) { document.GetPresentation().AttachView(*this); }
    ~View() override { document.GetPresentation().DetachView(*this); }
    void DocumentChanged(const xVergoDocumentChange& inChange) override {
        constexpr int32_t height = 900;
        if (!inChange.redraw) return;
        // Draws no more than the painter can hold. A change from 5000 to 7000 is cut at 5900, and
        // the origin moved by -5000 puts its top at the painter's upper edge.
        const int32_t top = inChange.redraw->top, bottom = std::min(inChange.redraw->bottom, top + height);
        painter.PushOrigin(0, -top);
        DrawPage(document, painter, {.update = {0, top, 600, bottom - top}});
        painter.PopOrigin();
    }
    xVergoDocument& document;
    oldpack::VOffscreenPainter painter{600, 900};
};

// One key after the other from a place on, which keep the length of the text.
void TypeAt(benchmark::State& state, xVergoDocument& ioDocument, int32_t inPlace) {
    ioDocument.GetUndo().Resume();
    const View view(ioDocument);
    // Deals with changes from the setting up now, so that the first key does not pay for them.
    ioDocument.GetPresentation().RefreshView();
    int32_t typed = 0;
    for (auto _ : state) {
        // The product is taken before the remainder: the offsets are 0, 7, 14 up to 196, then 203
        // % 200 = 3. As 7 and 200 share no factor, 200 keys reach 200 different places.
        const int32_t place = inPlace + typed++ * 7 % 200;
        // One character is selected, so the typed one replaces it and the text does not grow with
        // the number of rounds.
        ioDocument.GetEngine().Select(place, place + 1);
        TypeCharacter(ioDocument, 'e');
        ioDocument.GetPresentation().RefreshView();
    }
}

void type_character(benchmark::State& state) {
    Sample sample(size_t(state.range(0)));
    GoToMiddle(sample.document.GetEngine());
    // In characters, as TypeAt needs it; the value that GoToMiddle returns is an offset in the
    // data and would not do here.
    TypeAt(state, sample.document, sample.document.GetEngine().GetSelectionStart());
}
BENCHMARK(type_character)->Arg(kWords / 100)->Arg(kWords)->Unit(benchmark::kMicrosecond);

// In a single paragraph of a million characters, of as many tabs, and of two directions.
void type_in_paragraph(benchmark::State& state, std::u16string_view inAlphabet, std::u16string_view inOther) {
    std::u16string text;
    // A space in place of the return keeps it one paragraph.
    for (const std::u16string& paragraph : words::MakeParagraphs(160000)) text += paragraph + u' ';
    // Letters are exchanged by their code, while spaces and full stops, which lie below 'A', stay
    // and keep the words apart. With the 22 Hebrew letters, 'e' is 101 and takes the letter at 101
    // % 22 = 13.
    if (!inAlphabet.empty())
        for (char16_t& c : text)
            if (c >= 'A') c = inAlphabet[c % inAlphabet.size()];
    // At a third of the text, thus before the place of typing in the middle. An empty inOther
    // changes nothing.
    text.insert(text.size() / 3, inOther);
    Sample sample(0, text);
    TypeAt(state, sample.document, sample.document.GetEngine().GetNbChars() / 2);
}
BENCHMARK_CAPTURE(type_in_paragraph, latin, u"", u"")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(type_in_paragraph, hebrew_word, u"", u"שלום")->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(type_in_paragraph, hebrew, u"אבגדהוזחטיכלמנסעפצקרשת", u"")->Unit(benchmark::kMicrosecond);

void type_in_tabs(benchmark::State& state) {
    std::u16string text;
    for (int tab = 0; tab < 80000; tab++) AppendTab(text += u'a');
    Sample sample(0, text);
    TypeAt(state, sample.document, sample.document.GetEngine().GetNbChars() / 2);
}
BENCHMARK(type_in_tabs)->Unit(benchmark::kMicrosecond);

// Memory in use is that of the document alone, against the bytes of its text.
void open_native(benchmark::State& state) {
    const std::vector<uint8_t> bytes = Sample(kWords).Save();
    for (auto _ : state) {
        state.PauseTiming();
        auto document = std::make_unique<xVergoDocument>();
        // glibc counts large blocks that it maps on their own in hblkhd and not in uordblks, so
        // the sum of both is needed. The empty document exists already and is not in the
        // difference.
        const size_t before = mallinfo2().uordblks + mallinfo2().hblkhd;
        state.ResumeTiming();
        ReadFromMemory(bytes, [&](oldpack::VStream& stream) { return ReadStoredDocument(*document, stream) == kDone; });
        // The layout belongs to opening: it counts in the time and in the memory.
        document->GetPages();
        state.PauseTiming();
        const size_t after = mallinfo2().uordblks + mallinfo2().hblkhd;
        // The data size is in UTF-16 units of two bytes. A million units are 2,000,000 bytes, so
        // 6,000,000 bytes more in use would give 3.
        state.counters["memory/text"] = double(after - before) / (document->GetEngine().GetDataSize() * 2.0);
        // Freed while the clock stands still, as closing is not part of opening.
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
    return WriteToMemory([&](oldpack::VStream& stream) { xVergoExportWord::Export(sample.document, stream); });
}

void read_word(benchmark::State& state) { // without the layout
    Sample sample(kWords);
    const std::vector<uint8_t> bytes = WriteWord(sample);
    oldpack::VText warnings;
    for (auto _ : state)
        if (!ReadFromMemory(bytes, [&](oldpack::VStream& stream) {
                // Imports into the document that the bytes were written from, so the loop does not
                // time the making of a new one.
                return ReadContents(sample.document, [&] {
                           return xVergoImportWord::Import(sample.document, stream, warnings);
                       }) == kDone;
            }))
            state.SkipWithError("not read");
}
BENCHMARK(read_word)->Unit(benchmark::kMillisecond);

void write_word(benchmark::State& state) {
    Sample sample(kWords);
    for (auto _ : state) benchmark::DoNotOptimize(WriteWord(sample));
}
BENCHMARK(write_word)->Unit(benchmark::kMillisecond);

} // namespace
