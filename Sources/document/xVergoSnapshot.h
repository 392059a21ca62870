// A document as it stands, kept in memory. What is computed in it keeps its values, whatever they depend on.
#pragma once

#include "document/xVergoDocument.h"
#include "system/VPrinting.h"

class xVergoSnapshot {
public:
    explicit xVergoSnapshot(xVergoDocument& inDocument);

    void Restore(xVergoDocument& ioDocument) const; // into an empty one

private:
    struct Text {
        explicit Text(const xVergoEngine& inText);
        void Restore(xVergoEngine& ioText) const;

        std::u16string data;
        xVergoCharacterRange selected;
        std::optional<xVergoProperties> typing;
        std::optional<xVergoEngine::Unchecked> unchecked;
        bool showsReferences;
    };

    std::vector<uint8_t> fContainer;
    int16_t fLastRemovedStyleSheet;
    xVergoDocParams fParams;
    xVergoDocInfos fInfos;
    xVergoFontTable fFonts;
    oldpack::VPrintSession_Root fPrintSettings;
    oldpack::VRect fPrintableRect;
    std::vector<Text> fTexts; // of all areas
    xVergoAreaNumber fArea;   // being edited
    int32_t fAreaPage, fSelectedPicture;
};
