// Searching half a million words, and replacing one of them everywhere.
#include "StartedLibrary.h"
#include "document/xVergoFindReplace.h"

#include <benchmark/benchmark.h>

namespace {

constexpr int32_t kWords = 500000;

// Every hundredth word is another one.
std::u16string MakeText() {
    std::u16string text;
    for (int32_t i = 1; i <= kWords; i++) {
        text += i % 100 ? u"searched" : u"found";
        text += i % 80 ? u' ' : u'\r';
    }
    return text;
}

struct Sample {
    Sample() {
        const xVergoUpdate update(document);
        document.GetEngine().SetText(MakeText());
        document.GetEngine().SelectStart();
    }

    StartedLibrary library;
    xVergoDocument document;
};

void FindNothing(benchmark::State& state) {
    Sample sample;
    xVergoEngine& text = sample.document.GetEngine();
    for (auto _ : state) Find(text, 0, text.GetNbChars(), {.text = u"Searcher"});
}
BENCHMARK(FindNothing)->Unit(benchmark::kMillisecond);

void ReplaceWords(benchmark::State& state) {
    Sample sample;
    xVergoFindReplaceParameters parameters;
    parameters.searchText = oldpack::VText(u"found");
    parameters.replacementText = oldpack::VText(u"Found");
    int32_t count = 0;
    for (auto _ : state) count = ReplaceAll(sample.document, parameters);
    state.counters["replaced"] = count;
}
BENCHMARK(ReplaceWords)->Unit(benchmark::kMillisecond);

} // namespace
