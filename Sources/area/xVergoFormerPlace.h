// Where somebody is in a letter that others change meanwhile.
//
//     const xVergoFormerPlace place(document);
//     ... the document reads what they have stored
//     place.Select(document);
#pragma once

#include "document/xVergoDocument.h"

class xVergoFormerPlace {
public:
    explicit xVergoFormerPlace(const xVergoDocument& inDocument);

    // At the end, or at his words where only what stands behind them is new, or only what stands before. Else at the
    // place of the others, and in the body where his page has no such header any more.
    void Select(xVergoDocument& ioDocument) const;

private:
    int32_t FindIn(const xVergoEngine& inText) const;

    xVergoAreaNumber fArea;
    int32_t fPage; // of a header
    std::u16string fText;
    int32_t fPlace;
    xVergoCharacterRange fWord;
};
