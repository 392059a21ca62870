// The current text of a document, as the spelling library checks it.
#pragma once

#include "document/xVergoDocument.h"
#include "spelling/VNLSAPISpellChecker.h"

// Holds references only, so the document must outlive it. SaveSelection has to come before
// RestoreSelection, and SelectAndShow before GetShown.
class xVergoNLSAPI : public oldpack::VNLSAPISpellCheckerCom {
public:
    // The engine is fetched once, so all calls work on the same text.
    explicit xVergoNLSAPI(xVergoDocument& ioDocument) : fDocument(ioDocument), fText(ioDocument.GetEngine()) {}

    int32_t GetLength() const override { return fText.GetNbChars(); }
    std::u16string GetText(int32_t inFrom, int32_t inTo) override;
    void MarkMisspelled(int32_t inFrom, int32_t inTo, std::span<const xVergoCharacterRange> inWords) override;
    int32_t ReplaceRange(std::u16string_view inText, int32_t inFrom, int32_t inTo) override;
    void SelectAndShow(int32_t inFrom, int32_t inTo) override;
    // A copy of the range as it stands at the moment of the call.
    xVergoCharacterRange GetShown() const override { return *fShown; }
    xVergoCharacterRange Widen(const xVergoCharacterRange& inRange) const override {
        return WidenToWords(fText, inRange);
    }
    void SaveSelection() override { fKept = fText.Keep(fText.GetSelectionStart(), fText.GetSelectionEnd()); }
    void RestoreSelection(bool inFinished) override; // says when it is

private:
    xVergoDocument& fDocument;
    xVergoEngine& fText;
    // Both are null until SaveSelection and SelectAndShow set them, and a further call puts a new
    // range in place of the old.
    std::shared_ptr<const xVergoCharacterRange> fKept, fShown;
};
