/*
 * Lets the spelling checker read, mark and change a document's text. The user's selection and the
 * word on show are held as ranges kept by the engine, and marks and replacements are made within
 * an xVergoUpdate.
 */
#include "spelling/xVergoNLSAPI.h"

#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

std::u16string xVergoNLSAPI::GetText(int32_t inFrom, int32_t inTo) { return GetTextToCheck(fText, inFrom, inTo); }

void xVergoNLSAPI::MarkMisspelled(int32_t inFrom, int32_t inTo, std::span<const xVergoCharacterRange> inWords) {
    const xVergoUpdate update(fDocument);
    // Noted before marking: the unchecked range is cleared afterwards only if nothing was waiting
    // to be checked before.
    const bool isChecked = !fText.GetUnchecked();
    MarkWords(fText, inFrom, inTo, inWords);
    if (isChecked) fText.SetUnchecked(std::nullopt); // a word that is passed isn't marked again
}

int32_t xVergoNLSAPI::ReplaceRange(std::u16string_view inText, int32_t inFrom, int32_t inTo) {
    const std::u16string data = ConvertTextToData(GetNewPart(fText, {inFrom, inTo}, inText));
    // The old length stays the answer if Replace reports an error.
    int32_t length = inTo - inFrom;
    {
        const xVergoUpdate update(fDocument);
        MarkWords(fText, inFrom, inTo, {}); // or the new word would be marked as the old one
        if (!fText.Replace({inFrom, inTo}, data)) length = CountNbChars(data);
    }
    // Comes after the block, when the update has ended.
    fDocument.GetPresentation().RefreshView(); // while a dialog is open
    return length;
}

void xVergoNLSAPI::SelectAndShow(int32_t inFrom, int32_t inTo) {
    fText.Select(inFrom, inTo);
    fShown = fText.Keep(inFrom, inTo);
    fDocument.GetPresentation().RefreshView();
}

void xVergoNLSAPI::RestoreSelection(bool inFinished) {
    // Needs an earlier SaveSelection, which sets fKept.
    SelectAndShow(fKept->start, fKept->end);
    if (inFinished) ShowPlugInAlert(kSpellingFinishedAlert);
}
