// Opening and saving half a million words of RTF, without the layout: sentences in styles that take turns, in formatted
// paragraphs.
#include "Benchmarks/StartedLibrary.h"
#include "SampleWords.h"
#include "core/VMemoryStreams.h"
#include "document/xVergoReading.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoImportRTF.h"

#include <benchmark/benchmark.h>

// Times the RTF import and export over one generated text. MakeRTF turns the sample paragraphs
// into RTF, and ReadRTF imports such a text into a document. Both benchmarks go through these two:
// read_rtf imports in its timed loop, write_rtf once beforehand, to have something to export. A
// result other than kDone marks the benchmark as failed.
static std::string MakeRTF(size_t inWords) {
    static constexpr const char* kStyles[] = {"", "\\b", "\\i\\cf2"};
    std::string rtf = "{\\rtf1\\ansi\\ansicpg1252\\deff0{\\fonttbl{\\f0\\froman\\fcharset0 Liberation Serif;}"
                      "{\\f1\\fswiss\\fcharset0 Liberation Sans;}}{\\colortbl;\\red0\\green0\\blue0;"
                      "\\red0\\green0\\blue255;}\\paperw11906\\paperh16838\\margl1417\\margr1417\r\n";
    size_t sentences = 0;
    for (const std::u16string& paragraph : words::MakeParagraphs(inWords)) {
        rtf += "\\pard\\plain\\qj\\sa120\\sl276\\slmult1\\f0\\fs24 {";
        for (const char16_t c : paragraph) {
            if (c < 0x80) {
                rtf += char(c);
            } else {
                char escape[8];
                // Two digits are enough because the sample's letters have the same numbers in code
                // page 1252 as in Unicode: ü, U+00FC, becomes \'fc.
                snprintf(escape, sizeof escape, "\\'%02x", unsigned(c));
                rtf += escape;
            }
            // Closes the sentence's group and opens the next. The added space only ends the
            // control words; the text's own space follows it. The count runs on over paragraphs:
            // three sentences in the first come out plain, plain and bold, and the blue italic
            // falls to the empty group after the last.
            if (c == '.') (rtf += "}{\\rtlch\\af0 \\ltrch\\fs24") += kStyles[sentences++ % 3], rtf += ' ';
        }
        rtf += "}\\par\r\n";
    }
    return rtf + "}";
}

static void ReadRTF(benchmark::State& state, xVergoDocument& document, const std::string& rtf) {
    oldpack::VPtrStream stream(rtf.data(), uint32_t(rtf.size()));
    stream.DoOpenReading();
    const auto read = [&] { return xVergoImportRTF::Import(document, stream); };
    if (ReadContents(document, read) != kDone) state.SkipWithError("not read");
}

static void read_rtf(benchmark::State& state) {
    const StartedLibrary library;
    const std::string rtf = MakeRTF(500000);
    xVergoDocument document;
    for (auto _ : state) ReadRTF(state, document, rtf);
    state.counters["characters"] = document.GetEngine().GetNbChars();
}
BENCHMARK(read_rtf)->Unit(benchmark::kMillisecond);

static void write_rtf(benchmark::State& state) {
    const StartedLibrary library;
    xVergoDocument document;
    ReadRTF(state, document, MakeRTF(500000));
    for (auto _ : state) {
        oldpack::VBlockID block = 0;
        {
            // The stream ends with this scope, before the block it writes to is disposed of, so
            // its size has to be asked for in here.
            oldpack::VHandleStream stream(&block);
            stream.DoOpenWriting();
            if (xVergoExportRTF::Export(document, stream) != kDone) state.SkipWithError("not written");
            state.counters["bytes"] = double(stream.DoGetSize());
        }
        oldpack::gMemory->DisposeHandle(block);
    }
}
BENCHMARK(write_rtf)->Unit(benchmark::kMillisecond);
