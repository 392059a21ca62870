// Opening and saving half a million words as a web page, without the layout: the text and styles of the other
// documents.
#include "Benchmarks/StartedLibrary.h"
#include "Platform/text/Unicode.h"
#include "SampleWords.h"
#include "core/VMemoryStreams.h"
#include "document/xVergoReading.h"
#include "formats/html/xVergoExportHTML.h"
#include "formats/html/xVergoImportHTML.h"

#include <benchmark/benchmark.h>

// Times the import and export of a web page that is held in memory, so no file access is in the
// figures. MakePage builds the page before the loop. ReadHTML brings it into a document, in every
// round for read_html and once for write_html, which needs it as content to export. An import or
// export that does not return kDone ends the benchmark with an error in place of a time.
static std::string MakePage(size_t inWords) {
    static constexpr std::pair<const char*, const char*> kStyles[] = {
        {"", ""}, {"<b>", "</b>"}, {"<i><font color=\"#0000ff\">", "</font></i>"}};
    std::string page = "<!DOCTYPE html>\n<html><head><meta charset=\"utf-8\"><title>Words</title></head>\n<body>\n";
    // Runs on from one paragraph to the next, so a paragraph can begin in any of the three styles.
    size_t sentences = 0;
    for (const std::u16string& paragraph : words::MakeParagraphs(inWords)) {
        page += "<p align=\"justify\" class=\"text\">";
        const std::string text = platform::ToUTF8(paragraph);
        for (size_t from = 0; from < text.size();) {
            // Takes the full stop along with its sentence. A paragraph has to end with one:
            // otherwise find gives npos, which plus 1 is 0, and the loop would start the paragraph
            // again without end.
            const size_t end = text.find('.', from) + 1;
            const auto& [open, close] = kStyles[sentences++ % 3];
            page.append(open).append(text, from, end - from).append(close);
            from = end;
        }
        page += "</p>\n";
    }
    return page + "</body></html>\n";
}

static void ReadHTML(benchmark::State& state, xVergoDocument& document, const std::string& page) {
    oldpack::VPtrStream stream(page.data(), uint32_t(page.size()));
    stream.DoOpenReading();
    const auto read = [&] { return xVergoImportHTML::Import(document, stream); };
    if (ReadContents(document, read) != kDone) state.SkipWithError("not read");
}

static void read_html(benchmark::State& state) {
    const StartedLibrary library;
    const std::string page = MakePage(500000);
    xVergoDocument document;
    for (auto _ : state) ReadHTML(state, document, page);
    state.counters["characters"] = document.GetEngine().GetNbChars();
}
BENCHMARK(read_html)->Unit(benchmark::kMillisecond);

static void write_html(benchmark::State& state) {
    const StartedLibrary library;
    xVergoDocument document;
    ReadHTML(state, document, MakePage(500000));
    for (auto _ : state) {
        oldpack::VBlockID block = 0;
        {
            // The stream holds the address of block, so its scope closes before the handle is
            // disposed of below.
            oldpack::VHandleStream stream(&block);
            stream.DoOpenWriting();
            if (xVergoExportHTML::Export(document, stream) != kDone) state.SkipWithError("not written");
            state.counters["bytes"] = double(stream.DoGetSize());
        }
        oldpack::gMemory->DisposeHandle(block);
    }
}
BENCHMARK(write_html)->Unit(benchmark::kMillisecond);
