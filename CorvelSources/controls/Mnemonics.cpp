#include "Mnemonics.h"

#include "graphics/VPainter.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>
#include <set>

namespace oldpack {

UniChar FoldLetter(UniChar inLetter) {
    VStr<1> letter;
    letter.AppendUniChar(inLetter);
    letter.ToLowerCase();
    return letter.GetUniCharAt(1);
}

static bool IsLetter(char16_t inCharacter) {
    return (inCharacter >= u'0' && inCharacter <= u'9') || (inCharacter >= u'A' && inCharacter <= u'Z') ||
           (inCharacter >= u'a' && inCharacter <= u'z') || inCharacter >= 0xC0;
}

// The places of letters, the best ones first.
static std::vector<int32_t> FindLetters(const std::u16string& inText) {
    std::vector<int32_t> places;
    const auto collect = [&](bool beginnings) {
        for (size_t i = 0; i < inText.size(); i++)
            if (IsLetter(inText[i]) && (!i || !IsLetter(inText[i - 1])) == beginnings) places.push_back(int32_t(i));
    };
    collect(true);
    collect(false);
    return places;
}

namespace {

// Whoever finds all letters taken has another text move on to its next one.
class MnemonicChoice {
public:
    explicit MnemonicChoice(const std::vector<std::u16string>& inTexts) : fTexts(inTexts), fPlaces(inTexts.size(), -1) {
        for (const std::u16string& text : inTexts) fLetters.push_back(FindLetters(text));
    }
    std::vector<int32_t> Run() {
        std::vector<size_t> order(fTexts.size());
        std::iota(order.begin(), order.end(), 0);
        std::ranges::stable_sort(order, {}, [&](size_t text) { return fTexts[text].size(); });
        for (const size_t text : order) {
            std::set<UniChar> tried;
            Claim(text, tried);
        }
        return fPlaces;
    }

private:
    bool Claim(size_t inText, std::set<UniChar>& ioTried) {
        const auto take = [&](int32_t place) {
            fOwners[FoldLetter(fTexts[inText][size_t(place)])] = inText;
            fPlaces[inText] = place;
            return true;
        };
        for (const int32_t place : fLetters[inText])
            if (!fOwners.contains(FoldLetter(fTexts[inText][size_t(place)]))) return take(place);
        for (const int32_t place : fLetters[inText]) {
            const UniChar letter = FoldLetter(fTexts[inText][size_t(place)]);
            if (ioTried.insert(letter).second && Claim(fOwners[letter], ioTried)) return take(place);
        }
        return false;
    }

    const std::vector<std::u16string>& fTexts;
    std::vector<std::vector<int32_t>> fLetters;
    std::vector<int32_t> fPlaces;
    std::map<UniChar, size_t> fOwners;
};

} // namespace

std::vector<int32_t> ChooseMnemonics(const std::vector<std::u16string>& inTexts) {
    return MnemonicChoice(inTexts).Run();
}

void UnderlineLetter(VPainter& ioPainter, const VString& inText, int32_t inPlace, int32_t inColor, int32_t inAlign,
                     const VRect& inBox) {
    if (inPlace < 0) return;
    const std::u16string text = inText.CreateCFString();
    const auto measure = [&](size_t letters) { return ioPainter.GetStringWidth(VText(text.substr(0, letters))); };
    const int32_t height = ioPainter.GetFontAscent() + ioPainter.GetFontDescent();
    const double start = measure(size_t(inPlace)), end = measure(size_t(inPlace) + 1);
    const double left = inBox.left + (inBox.width - measure(text.size())) * inAlign / 2;
    ioPainter.SetFillColor(inColor);
    ioPainter.FillRect(int32_t(std::lround(left + start)),
                       inBox.top + (inBox.height - height) / 2 + ioPainter.GetFontAscent() + 1,
                       int32_t(std::lround(end - start)), 1);
}

} // namespace oldpack
