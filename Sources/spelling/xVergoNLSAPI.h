// The current text of a document, as the spelling library checks it.
#pragma once

#include "document/xVergoDocument.h"
#include "spelling/VNLSAPISpellChecker.h"

class xVergoNLSAPI : public oldpack::VNLSAPISpellCheckerCom {
public:
    explicit xVergoNLSAPI(xVergoDocument& ioDocument) : fDocument(ioDocument) {}

    int32_t GetLength() const override { return fDocument.GetEngine().GetNbChars(); }
    std::u16string GetText(int32_t inFrom, int32_t inTo) override;
    void MarkMisspelled(int32_t inFrom, int32_t inTo, std::span<const xVergoCharacterRange> inWords) override;
    int32_t ReplaceRange(std::u16string_view inText, int32_t inFrom, int32_t inTo) override;
    void SelectAndShow(int32_t inFrom, int32_t inTo) override;
    void SaveSelection() override { fDocument.GetEngine().GetSelection(fKept.start, fKept.end); }
    void RestoreSelection(bool inFinished) override; // says when it is

private:
    xVergoDocument& fDocument;
    xVergoCharacterRange fKept{0, 0}; // follows what is replaced
};
