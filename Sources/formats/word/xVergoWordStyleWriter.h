// The style sheets of a document as Word numbers them. The default one is Word's style "Normal", which the others for
// paragraphs build on.
#pragma once

#include "document/xVergoDocument.h"

#include <map>

struct xVergoWordStyle {
    uint16_t number = 0;
    bool isParagraph = true;
    xVergoFormat format;          // of a paragraph that has no other formatting
    xVergoPropertiesStates gives; // what one for characters sets, whatever its paragraph is like
};

class xVergoWordStyleWriter {
public:
    explicit xVergoWordStyleWriter(const xVergoDocument& inDocument);

    const xVergoWordStyle& GetStyle(int32_t inID) const; // of a style sheet; "Normal" when it is unknown
    std::string MakeTable() const;

private:
    std::string MakeStyle(int32_t inID, const xVergoWordStyle& inStyle) const;

    const xVergoDocument& fDocument;
    std::map<int32_t, xVergoWordStyle> fStyles; // by the numbers of the style sheets
};

// The properties in which two formattings differ.
xVergoPropertiesStates FindChanges(const xVergoProperties& inFrom, const xVergoProperties& inTo);
