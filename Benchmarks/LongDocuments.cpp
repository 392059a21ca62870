// What is done to a whole document, at 750 and 3,000 pages, and to a paragraph of tabs. "of reading" is its time in
// that of opening the same document: where it grows with the pages, something takes more than its share.
#include "MeasuredDocument.h"
#include "document/xVergoEditing.h"
#include "document/xVergoFindReplace.h"
#include "document/xVergoSpelling.h"
#include "formats/html/xVergoExportHTML.h"
#include "formats/xVergoScrapData.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "spelling/xVergoWordCheck.h"
#include "system/VFile.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextPictures.h"

#include <benchmark/benchmark.h>

#include <chrono>
#include <filesystem>
#include <unistd.h>

namespace {

// Runs operations on whole documents of two sizes and sets their time against that of reading the
// same document. A benchmark builds its Sample and hands the work to Measure as a function.
// Measure first has MeasureReading save the sample and read it back, then times the work round by
// round with SecondsFor. The rounds share one document, so the work has to leave it fit to be
// worked on again.
constexpr int32_t kWordsOnPage = 400;

template <typename Work>
double SecondsFor(Work inWork) {
    const auto start = std::chrono::steady_clock::now();
    inWork();
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count();
}

// Reads the saved sample three times into one document, layout included, and takes the shortest
// time, so that a disturbance in one reading does not distort the ratio. Saving is not in the
// time.
double MeasureReading(Sample& inSample) {
    const std::vector<uint8_t> bytes = inSample.Save();
    xVergoDocument document;
    const auto read = [&] {
        ReadFromMemory(bytes, [&](oldpack::VStream& stream) { return ReadStoredDocument(document, stream) == kDone; });
        document.GetPages();
    };
    return std::min({SecondsFor(read), SecondsFor(read), SecondsFor(read)});
}

template <typename Work>
void Measure(benchmark::State& state, Sample& ioSample, Work inWork) { // void inWork(xVergoDocument&)
    // Taken before the work has changed the sample, so both figures belong to the same content.
    const double reading = MeasureReading(ioSample);
    // Has the layout done now, so that the first round is not charged for it.
    ioSample.document.GetPages();
    ioSample.document.GetUndo().Resume();
    double shortest = 1e9;
    for (auto _ : state) {
        const double seconds = SecondsFor([&] { inWork(ioSample.document); });
        // The benchmark gets this time instead of its own, so what follows in the loop is not
        // counted. It needs UseManualTime where the benchmark is registered.
        state.SetIterationTime(seconds);
        shortest = std::min(shortest, seconds);
        // Lets the next round of check_all start without marks, as the first one did.
        ClearAllSpellingMarks(ioSample.document);
    }
    // The shortest round against the shortest reading: 0.3 s of work beside 0.6 s of reading gives
    // 0.5.
    state.counters["of reading"] = shortest / reading;
    state.counters["pages"] = ioSample.document.GetPages().GetPageCount();
}

void lay_out_all(benchmark::State& state) {
    // 750 pages are 300,000 words and 3,000 pages are 1,200,000. The pages counter shows how many
    // the layout really makes of them.
    Sample sample(size_t(state.range(0) * kWordsOnPage));
    Measure(state, sample, [](xVergoDocument& document) {
        document.UpdateMeasuring();
        document.GetPages();
    });
}

void check_all(benchmark::State& state) {
    StartSpelling();
    Sample sample(size_t(state.range(0) * kWordsOnPage));
    Measure(state, sample, CheckAllSpelling);
}

void replace_all(benchmark::State& state) {
    Sample sample(size_t(state.range(0) * kWordsOnPage));
    xVergoFindReplaceParameters parameters;
    // Found and replaced text are the same, so a round leaves as many places to find as it met.
    parameters.searchText = parameters.replacementText = oldpack::VText(u"letter");
    Measure(state, sample, [&](xVergoDocument& document) {
        int32_t count;
        ReplaceAll(document, parameters, count);
        document.GetPages();
    });
}

void copy_all(benchmark::State& state) {
    Sample sample(size_t(state.range(0) * kWordsOnPage));
    sample.document.GetEngine().SelectAll();
    Measure(state, sample, [](xVergoDocument& document) {
        // Part of the time. It keeps the copies of earlier rounds from adding up.
        oldpack::gClipScrap->Clear();
        CopyToScrap(document, *oldpack::gClipScrap);
    });
    // The scrap is global and would otherwise hold the last copy while other benchmarks run.
    oldpack::gClipScrap->Clear();
}

// With the same picture on every page.
void write_web_page(benchmark::State& state) {
    // The process number keeps two runs at the same time out of each other's folder.
    const auto folder = std::filesystem::temp_directory_path() / ("vergo-bench-" + std::to_string(getpid()));
    std::filesystem::create_directory(folder);
    Sample sample(size_t(state.range(0) * kWordsOnPage));
    oldpack::VPictureRecorder recorder(0, 0, 600, 400);
    recorder.FillRect(100, 100, 300, 200);
    const std::u16string picture = StoreTextPicture(*recorder.GetPictData(), {.width = 60, .height = 40});
    {
        // Holds the insertions together as one update, which ends with this block, before anything
        // is measured.
        const xVergoUpdate update(sample.document);
        xVergoEngine& text = sample.document.GetEngine();
        const int64_t size = text.GetNbChars();
        // From the last page to the first, as an insertion moves only what is behind it and the
        // places still to come stay right. With 1,500,000 characters and 750 pages, page 749 is at
        // 1,498,000 and page 0 at 0.
        for (int64_t page = state.range(0); page-- > 0;) {
            // The product is made in 64 bits: 6,000,000 characters times 2,999 would not fit into
            // 32.
            const auto place = int32_t(size * page / state.range(0));
            text.Select(place, place);
            text.Insert(picture);
        }
    }
    // The page itself is written to memory. Export gets this file besides, and whatever lands in
    // the folder is removed with it at the end.
    const oldpack::VFile file(platform::FileRef((folder / "page.html").string()));
    Measure(state, sample, [&](xVergoDocument& document) {
        WriteToMemory([&](oldpack::VStream& stream) { xVergoExportHTML::Export(document, stream, &file); });
    });
    std::filesystem::remove_all(folder);
}

void print_all(benchmark::State& state) {
    const platform::FileRef file((std::filesystem::temp_directory_path() / "vergo-bench-all.pdf").string());
    Sample sample(size_t(state.range(0) * kWordsOnPage));
    Measure(state, sample, [&](xVergoDocument& document) {
        if (!PrintPDF(document, file)) state.SkipWithError("not printed");
    });
    platform::DeleteFile(file);
}

// A tab in the middle of a paragraph of so many, which moves all behind it.
void insert_tab(benchmark::State& state) {
    std::u16string text;
    for (int64_t tab = 0; tab < state.range(0); tab++) AppendTab(text += u'a');
    Sample sample(0, text);
    // An 'a' and its tab count as two characters, so the number of tabs is also the middle: 20,000
    // of 40,000. The text grows by a tab with each round.
    sample.document.GetEngine().Select(int32_t(state.range(0)), int32_t(state.range(0)));
    Measure(state, sample, [](xVergoDocument& document) {
        const xVergoUpdate update(document);
        document.GetEngine().Insert(ConvertTextToData(u"\t"));
    });
}

BENCHMARK(lay_out_all)->Arg(750)->Arg(3000)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(check_all)->Arg(750)->Arg(3000)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(replace_all)->Arg(750)->Arg(3000)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(copy_all)->Arg(750)->Arg(3000)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(write_web_page)->Arg(750)->Arg(3000)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(print_all)->Arg(750)->Arg(3000)->Unit(benchmark::kMillisecond)->UseManualTime();
BENCHMARK(insert_tab)->Arg(20000)->Arg(80000)->Unit(benchmark::kMillisecond)->UseManualTime();

} // namespace
