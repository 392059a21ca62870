// Texts: what callers do most, and searches in a megabyte.
#include "core/VMemoryMgr.h"
#include "core/VString.h"
#include "system/VIntlMgr.h"

#include <benchmark/benchmark.h>

using namespace oldpack;

// Times small string operations and searches in long texts. StartLibrary sets up the memory and
// language managers before a benchmark makes its strings; it can be called repeatedly, since the
// memory slot is static and the other manager is made only while there is none. The searches get
// their text from Megabyte, which starts the library itself.
static void StartLibrary() {
    static VMemoryMgr_Slot memory;
    gMemory = &memory;
    if (!gIntl) VIntlManagerRoot::Create(1033);
}

static void MakeShortText(benchmark::State& state) {
    StartLibrary();
    for (auto _ : state) benchmark::DoNotOptimize(VStr<255>("commands").GetLength());
}
BENCHMARK(MakeShortText);

static void WriteAndReadNumber(benchmark::State& state) {
    StartLibrary();
    VStr<31> text;
    int32_t number = 0;
    for (auto _ : state) {
        // The number goes on from round to round, so longer runs also write longer numbers.
        text.FromLong(number++);
        benchmark::DoNotOptimize(text.GetLong());
    }
}
BENCHMARK(WriteAndReadNumber);

static void AppendCharacters(benchmark::State& state) {
    StartLibrary();
    for (auto _ : state) {
        // New in each round, so that growth from empty is measured every time.
        VText text;
        for (int i = 0; i < 100000; i++) text.AppendUniChar(u'x');
    }
}
BENCHMARK(AppendCharacters)->Unit(benchmark::kMillisecond);

static VText Megabyte(std::u16string_view inSentence) {
    StartLibrary();
    // Two bytes a unit make 512 * 1024 units a megabyte. The last sentence may go beyond; an empty
    // one would never get there.
    std::u16string text;
    while (text.size() < 512 * 1024) text += inSentence;
    return VText(std::u16string_view(text));
}

static void FindWord(benchmark::State& state, std::u16string_view inSentence, std::u16string_view inWord) {
    const VText text = Megabyte(inSentence), word(inWord);
    for (auto _ : state) benchmark::DoNotOptimize(text.Find(word));
}
// Agrees with "The quick" up to "qui", apart from the capital, but is never found.
BENCHMARK_CAPTURE(FindWord, english, u"The quick brown fox jumps over the lazy dog. ", u"the quill")
    ->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(FindWord, french, u"Dès Noël où un zéphyr haï me vêt de glaçons. ", u"été")
    ->Unit(benchmark::kMillisecond);
// Seven letters agree with a word of the sentence, the eighth does not.
BENCHMARK_CAPTURE(FindWord, russian, u"Съешь же ещё этих мягких французских булок. ", u"французы")
    ->Unit(benchmark::kMillisecond);

static void VisitCharacters(benchmark::State& state) {
    const VText text = Megabyte(u"word ");
    // No '#' occurs, so the search passes all 104858 copies.
    for (auto _ : state) benchmark::DoNotOptimize(text.FindUniChar(u'#'));
}
BENCHMARK(VisitCharacters)->Unit(benchmark::kMillisecond);
