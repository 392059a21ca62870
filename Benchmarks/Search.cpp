// Searching half a million words, and replacing one of them everywhere; the same within one long paragraph.
#include "StartedLibrary.h"
#include "document/xVergoFindReplace.h"

#include <benchmark/benchmark.h>

namespace {

// Times searching and replacing in generated text made of two words. MakeText sets how often
// "found" comes and how long a paragraph is, and Sample puts the text into a document. The
// benchmarks then search or replace in that document, with all building done before their timed
// loops.
constexpr int32_t kWords = 500000;

// Every hundredth word is another one, or every second.
std::u16string MakeText(int32_t inWords, int32_t inDistance, int32_t inParagraph) {
    std::u16string text;
    // Counting from 1 makes words 100, 200 and so on "found", 5000 in 500000, and ends paragraphs
    // after words 80, 160 and so on.
    for (int32_t i = 1; i <= inWords; i++) {
        text += i % inDistance ? u"searched" : u"found";
        text += i % inParagraph ? u' ' : u'\r';
    }
    return text;
}

struct Sample {
    explicit Sample(std::u16string_view inText = MakeText(kWords, 100, 80)) {
        const xVergoUpdate update(document);
        document.GetEngine().SetText(inText);
    }

    // Declared before the document, so that the library runs when the document is made.
    StartedLibrary library;
    xVergoDocument document;
};

void FindNothing(benchmark::State& state) {
    Sample sample;
    xVergoEngine& text = sample.document.GetEngine();
    // The last letter differs from "searched", whatever the case, so nothing matches and the whole
    // text is searched.
    for (auto _ : state) Find(text, 0, text.GetNbChars(), {.text = u"Searcher"});
}
BENCHMARK(FindNothing)->Unit(benchmark::kMillisecond);

void Replace(benchmark::State& state, std::u16string_view inText) {
    Sample sample(inText);
    sample.document.GetUndo().Resume();
    xVergoFindReplaceParameters parameters;
    parameters.searchText = oldpack::VText(u"found");
    // The same word again, so that each round has as many matches as the one before.
    parameters.replacementText = oldpack::VText(u"found");
    int32_t count = 0;
    for (auto _ : state) ReplaceAll(sample.document, parameters, count);
    state.counters["replaced"] = count;
}
void ReplaceWords(benchmark::State& state) { Replace(state, MakeText(kWords, 100, 80)); }
BENCHMARK(ReplaceWords)->Unit(benchmark::kMillisecond);

void ReplaceInOneParagraph(benchmark::State& state) {
    const auto words = int32_t(state.range(0));
    // With the paragraph as long as the text, the only return follows the last word; 13000 words
    // hold 6500 matches, 52000 hold 26000.
    Replace(state, MakeText(words, 2, words));
}
BENCHMARK(ReplaceInOneParagraph)->Arg(13000)->Arg(52000)->Unit(benchmark::kMillisecond);

} // namespace
