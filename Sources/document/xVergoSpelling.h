// Spelling marks in the texts of a document. The checker comes from outside; without one there are no marks.
#pragma once

#include "document/xVergoDocument.h"

class xVergoSpellChecker {
public:
    virtual ~xVergoSpellChecker() = default;
    virtual bool IsAvailable() const = 0;
    virtual bool CheckRange(xVergoDocument& ioDocument) = 0; // marks what is selected; whether anything was
};
void SetSpellChecker(xVergoSpellChecker* inChecker); // stays the caller's

void CheckParagraphSpelling(xVergoDocument& ioDocument); // where text was typed
void CheckAreaSpelling(xVergoDocument& ioDocument);
void CheckAllSpelling(xVergoDocument& ioDocument);
void ClearSpellingMarks(xVergoDocument& ioDocument);
void ClearAllSpellingMarks(xVergoDocument& ioDocument);
