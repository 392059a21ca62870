// The spelling of half a million words, a third of them German under an English dictionary: a whole document checked
// and marked, beside Hunspell alone over the same words.
#include "Platform/text/Unicode.h"
#include "SampleWords.h"
#include "StartedLibrary.h"
#include "document/xVergoSpelling.h"
#include "document/xVergoWriting.h"
#include "spelling/xVergoWordCheck.h"

#include <benchmark/benchmark.h>
#include <hunspell.hxx>

namespace {

constexpr int32_t kWords = 500000;

std::u16string MakeText(bool inEnglishAlone = false) {
    std::u16string text;
    for (const std::u16string& paragraph : words::MakeParagraphs(kWords))
        if (!inEnglishAlone || paragraph.find(u" und ") == paragraph.npos) (text += paragraph) += kReturn;
    return text;
}

struct SpellingSample {
    explicit SpellingSample(bool inEnglishAlone = false) {
        StartSpelling();
        document.GetEngine().SetText(MakeText(inEnglishAlone));
        document.GetEngine().SelectStart();
        document.UpdateMeasuring();
    }

    StartedLibrary library;
    xVergoDocument document;
};

void CountWords(benchmark::State& state) {
    state.counters["words/s"] = benchmark::Counter(kWords, benchmark::Counter::kIsIterationInvariantRate);
}

void check_spelling(benchmark::State& state) {
    SpellingSample sample;
    for (auto _ : state) {
        CheckAllSpelling(sample.document);
        state.PauseTiming();
        ClearAllSpellingMarks(sample.document);
        state.ResumeTiming();
    }
    CountWords(state);
}
BENCHMARK(check_spelling)->Unit(benchmark::kMillisecond);

void hunspell_alone(benchmark::State& state) {
    std::vector<std::string> words;
    const std::string text = platform::ToUTF8(MakeText());
    for (size_t start = 0, end; (start = text.find_first_not_of(" .,\r", start)) != text.npos; start = end) {
        end = text.find_first_of(" .,\r", start);
        words.push_back(text.substr(start, end - start));
    }
    Hunspell hunspell("/usr/share/hunspell/en_US.aff", "/usr/share/hunspell/en_US.dic");
    for (auto _ : state)
        for (const std::string& word : words) benchmark::DoNotOptimize(hunspell.spell(word));
    CountWords(state);
}
BENCHMARK(hunspell_alone)->Unit(benchmark::kMillisecond);

// Words with a mistake in some of them, typed in the middle of the document, with a pause after each tenth key: without
// and with spelling, in paragraphs and in one that is all of the document.
void type_and_check(benchmark::State& state) {
    SpellingSample sample(true);
    xVergoDocument& document = sample.document;
    xVergoEngine& text = document.GetEngine();
    document.GetOptions().spellAsTyped = state.range(0);
    if (state.range(1)) {
        std::u16string data(text.GetData());
        std::ranges::replace(data, kReturn, u' ');
        text.SetText(data);
    }
    document.GetPages();
    if (state.range(0)) CheckAllSpelling(document);
    const int32_t middle = text.GetNbChars() / 2;
    constexpr std::u16string_view typed = u"the customer recieved an important lettr yesterday. ";
    int32_t count = 0;
    for (auto _ : state) {
        const int32_t place = middle + count % 400; // the paragraph keeps its length
        text.Select(place, place + 1);
        TypeCharacter(document, typed[size_t(count++) % typed.size()]);
        document.GetPresentation().RefreshView();
        if (count % 10 == 0) CheckChangedText(document);
    }
}
BENCHMARK(type_and_check)->ArgsProduct({{0, 1}, {0, 1}})->Unit(benchmark::kMicrosecond);

} // namespace
