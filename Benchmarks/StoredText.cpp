// Half a million words on their way between memory and a document's file, one in ten of them bold.
#include "SampleWords.h"
#include "text/xVergoBlocks.h"
#include "text/xVergoProperties.h"
#include "text/xVergoTextCodec.h"
#include "text/xVergoTextStore.h"

#include <benchmark/benchmark.h>

namespace {

// Times the encoding and decoding of a document's text. MakeStyledText builds the sample before
// the loops start. SaveText encodes it; OpenText decodes the encoded bytes into a new store in
// each round.
std::u16string MakeStyledText() {
    std::u16string text;
    int32_t words = 0;
    for (const std::u16string& paragraph : words::MakeParagraphs(500000)) {
        for (const char16_t c : paragraph) {
            text += c;
            // Counts spaces: the tenth turns bold on and the eleventh off, so one word and its
            // space are bold. No space follows a paragraph's last word, so bold that starts there
            // runs on through the first word of the next paragraph.
            if (c == u' ' && ++words % 10 < 2) AppendProperty(text, PROP_BOLD, words % 10 == 0);
        }
        text += kReturn;
    }
    return text;
}

void SaveText(benchmark::State& state) {
    const std::u16string text = MakeStyledText();
    for (auto _ : state) benchmark::DoNotOptimize(EncodeDocumentText(text));
}
BENCHMARK(SaveText)->Unit(benchmark::kMillisecond);

void OpenText(benchmark::State& state) {
    const std::vector<uint8_t> bytes = EncodeDocumentText(MakeStyledText());
    for (auto _ : state) {
        xVergoTextStore store;
        store.Replace(0, 0, DecodeDocumentText(bytes, xVergoByteOrder::kBig, kTextVersion, {}).text);
    }
}
BENCHMARK(OpenText)->Unit(benchmark::kMillisecond);

} // namespace
