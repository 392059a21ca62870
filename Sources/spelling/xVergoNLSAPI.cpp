#include "spelling/xVergoNLSAPI.h"

#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

std::u16string xVergoNLSAPI::GetText(int32_t inFrom, int32_t inTo) {
    return GetTextToCheck(fDocument.GetEngine(), inFrom, inTo);
}

void xVergoNLSAPI::MarkMisspelled(int32_t inFrom, int32_t inTo, std::span<const xVergoCharacterRange> inWords) {
    const xVergoUpdate update(fDocument);
    MarkWords(fDocument.GetEngine(), inFrom, inTo, inWords);
}

int32_t xVergoNLSAPI::ReplaceRange(std::u16string_view inText, int32_t inFrom, int32_t inTo) {
    xVergoEngine& text = fDocument.GetEngine();
    const std::u16string data = ConvertTextToData(inText);
    int32_t length = inTo - inFrom;
    {
        const xVergoUpdate update(fDocument);
        MarkWords(text, inFrom, inTo, {}); // or the new word would be marked as the old one
        const int32_t error =
            text.WithUndo(kInsertAction, 0, [&] { return text.Replace(text.DescribeCharacters(inFrom, inTo), data); });
        if (!error) length = CountNbChars(data);
    }
    fDocument.GetPresentation().RefreshView(); // while a dialog is open

    const auto follow = [&](int32_t place) {
        return place <= inFrom ? place : place >= inTo ? place + length - (inTo - inFrom) : inFrom + length;
    };
    const bool startsInside = inFrom < fKept.start && fKept.start < inTo && fKept.start < fKept.end;
    fKept = {startsInside ? inFrom : follow(fKept.start), follow(fKept.end)};
    return length;
}

void xVergoNLSAPI::SelectAndShow(int32_t inFrom, int32_t inTo) {
    fDocument.GetEngine().Select(inFrom, inTo);
    fDocument.GetPresentation().RefreshView();
}

void xVergoNLSAPI::RestoreSelection(bool inFinished) {
    SelectAndShow(fKept.start, fKept.end);
    if (inFinished) ShowPlugInAlert(kSpellingFinishedAlert);
}
