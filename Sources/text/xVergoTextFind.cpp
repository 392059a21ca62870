#include "text/xVergoTextFind.h"

#include "Platform/text/Unicode.h"
#include "system/VIntlMgr.h"
#include "text/xVergoWordCharacters.h"

#include <algorithm>

using namespace oldpack;

namespace {

// Reads a text from front to back, each character once, and keeps the first match.
class Search {
public:
    Search(const xVergoSearch& inSearch, int32_t inFrom, int32_t inTo);
    void StartAt(int32_t inCharacter, const xVergoProperties& inFormat) {
        fCharacter = inCharacter;
        fFormat = inFormat;
        CheckFormat();
    }

    bool Read(const xVergoTextCursor& inItem); // true when there is no need to read on
    const std::optional<xVergoCharacterRange>& GetMatch() const { return fMatch; }

private:
    void CheckFormat();
    bool Pass(UniChar inChar);
    bool PassRun(int32_t inCharacter, bool inFits);
    bool ExtendByParts(int32_t inCharacter, UniChar inChar);
    struct Place {
        int32_t character;
        bool afterWord, beginsCharacter = true, endsCharacter = true;
    };
    template <bool kIsPart>
    bool Extend(const Place& inPlace, UniChar inChar); // most searches know no parts

    const xVergoSearch& fSearch;
    std::u16string fPattern;
    bool fHasAccents = false;     // then letters are compared in parts: accents may be of them, or stand behind them
    std::vector<size_t> fShorter; // for each start of the pattern, the longest shorter one that it ends with
    const int32_t fFrom, fTo;

    int32_t fCharacter = 0;
    xVergoProperties fFormat;
    bool fFits = true; // the formatting

    std::vector<Place> fPlaces; // of the last characters, as many as the pattern has
    size_t fPassed = 0, fMatched = 0;
    bool fAfterWord = false;
    std::optional<xVergoCharacterRange> fMatch; // what follows may show that it is only part of a word
};

std::u16string Fold(std::u16string_view inText, bool inMatchCase) {
    std::u16string text(inText);
    if (!inMatchCase) gIntl->ToUpperCase(text.data(), int32_t(text.size()));
    return text;
}

Search::Search(const xVergoSearch& inSearch, int32_t inFrom, int32_t inTo)
    : fSearch(inSearch), fPattern(Fold(inSearch.text, inSearch.matchCase)), fFrom(inFrom), fTo(inTo) {
    const std::u16string parts = platform::Decompose(fPattern);
    fHasAccents = parts != platform::Compose(fPattern);
    if (fHasAccents) fPattern = parts;
    fShorter.resize(fPattern.size() + 1);
    fPlaces.resize(fPattern.size());
    for (size_t i = 1, matched = 0; i < fPattern.size(); i++) {
        while (matched > 0 && fPattern[matched] != fPattern[i]) matched = fShorter[matched];
        matched += fPattern[matched] == fPattern[i];
        fShorter[i + 1] = matched;
    }
}

void Search::CheckFormat() {
    fFits = !fSearch.properties || !fSearch.states || fFormat.EqualsWhereDefined(*fSearch.properties, *fSearch.states);
}

// A tab is a character 9, a soft hyphen nothing; other objects stand between words.
bool Search::Read(const xVergoTextCursor& inItem) {
    if (inItem.IsProperty()) {
        fFormat.SetProperty(inItem.GetTag(), inItem.GetValue());
        CheckFormat();
        return false;
    }
    if (inItem.IsObject()) {
        if (inItem.GetTag() != kSoftHyphenObject || fPattern.empty())
            return Pass(inItem.GetTag() == kTabObject ? '\t' : 0);
        fCharacter++;
        return false;
    }
    return std::ranges::any_of(Fold(inItem.GetText(), fSearch.matchCase), [this](UniChar c) { return Pass(c); });
}

bool Search::Pass(UniChar inChar) {
    const int32_t character = fCharacter++;
    bool fits = fFits && character >= fFrom && character < fTo;
    if (fPattern.empty()) return PassRun(character, fits);
    fits = fits && inChar;
    if (fMatch && !IsWordCharacter(inChar)) return true;
    fMatch.reset();
    if (!fits) fMatched = 0;
    constexpr UniChar firstAccented = 0xC0;
    const bool hasParts = fHasAccents && inChar >= firstAccented;
    if (fits && (hasParts ? ExtendByParts(character, inChar) : Extend<false>({character, fAfterWord}, inChar)))
        return true;
    fAfterWord = IsWordCharacter(inChar);
    return character >= fTo;
}

// Without a text, all that looks as wanted is one match.
bool Search::PassRun(int32_t inCharacter, bool inFits) {
    if (!inFits) return fMatch || inCharacter >= fTo;
    if (!fMatch) fMatch = xVergoCharacterRange{inCharacter, inCharacter};
    fMatch->end = inCharacter + 1;
    return false;
}

bool Search::ExtendByParts(int32_t inCharacter, UniChar inChar) {
    const std::u16string parts = platform::Decompose({&inChar, 1});
    for (size_t i = 0; i < parts.size(); i++)
        if (Extend<true>({inCharacter, fAfterWord, i == 0, i + 1 == parts.size()}, parts[i])) return true;
    return false;
}

template <bool kIsPart>
bool Search::Extend(const Place& inPlace, UniChar inChar) {
    fPlaces[fPassed++ % fPlaces.size()] = inPlace;
    while (fMatched > 0 && (fMatched == fPattern.size() || fPattern[fMatched] != inChar)) fMatched = fShorter[fMatched];
    fMatched += fPattern[fMatched] == inChar;
    if (fMatched < fPattern.size()) return false;
    const Place& start = fPlaces[fPassed % fPlaces.size()];
    if (kIsPart && (!start.beginsCharacter || !inPlace.endsCharacter)) return false;
    if (fSearch.wholeWord && start.afterWord) return false;
    fMatch = xVergoCharacterRange{start.character, inPlace.character + 1};
    return !fSearch.wholeWord || inChar == '\t';
}

bool IsEmpty(const xVergoSearch& inSearch) {
    return inSearch.text.empty() && (!inSearch.states || *inSearch.states == xVergoPropertiesStates());
}

} // namespace

std::optional<xVergoCharacterRange> Find(const xVergoEngine& inText, int32_t inFrom, int32_t inTo,
                                         const xVergoSearch& inSearch) {
    if (IsEmpty(inSearch)) return {};
    const int32_t start = inFrom - (inFrom > 0); // the character before may belong to the same word
    const xVergoTextRange range = inText.DescribeCharacters(start, start);
    Search search(inSearch, inFrom, inTo);
    search.StartAt(start, range.typing.properties);
    for (xVergoTextCursor cursor = inText.WalkFrom(range.dataStart); cursor.Next() && !search.Read(cursor);) {
    }
    return search.GetMatch();
}

std::optional<xVergoCharacterRange> FindInText(std::u16string_view inText, const xVergoSearch& inSearch) {
    if (IsEmpty(inSearch)) return {};
    Search search(inSearch, 0, INT32_MAX);
    search.StartAt(0, {});
    for (xVergoTextCursor cursor(inText); cursor.Next() && !search.Read(cursor);) {
    }
    return search.GetMatch();
}
