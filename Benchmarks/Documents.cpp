// A character typed in a document of half a million words, and in a short one: both take as long.
#include "Benchmarks/StartedLibrary.h"
#include "document/xVergoEditing.h"

#include <benchmark/benchmark.h>

static void TypedInDocument(benchmark::State& state) {
    const StartedLibrary library;
    xVergoDocument document;
    document.GetUndo().Resume();
    std::u16string text;
    for (int64_t i = 1; i <= state.range(0); i++) text += i % 80 ? u"words " : u"words\r";
    document.GetEngine().SetText(text);
    document.UpdateMeasuring();
    const int32_t middle = document.GetEngine().GetNbChars() / 2;
    document.GetEngine().Select(middle, middle);
    int32_t typed = 0;
    for (auto _ : state) {
        TypeCharacter(document, ++typed % 7 ? 'e' : ' ');
        document.UpdateCaret();
        if (typed % 400 == 0) TypeCharacter(document, '\r');
    }
}
BENCHMARK(TypedInDocument)->Arg(5000)->Arg(500000)->Unit(benchmark::kMicrosecond);
