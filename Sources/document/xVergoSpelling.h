// Keeps the marks of wrong words right in the texts of a document. Texts know where they have changed; that is checked
// at once after a command, and when typing pauses. The checker comes from outside; without one there are no marks.
#pragma once

#include "document/xVergoDocument.h"

class xVergoSpellChecker {
public:
    virtual ~xVergoSpellChecker() = default;
    virtual bool IsAvailable(const xVergoDocument& inDocument) = 0; // in the document's language
    // Marks the wrong words between two characters of the current text, and no others.
    virtual void CheckRange(xVergoDocument& ioDocument, int32_t inFrom, int32_t inTo) = 0;
};
void SetSpellChecker(xVergoSpellChecker* inChecker); // stays the caller's
bool IsSpellingAvailable(const xVergoDocument& inDocument);

// While words are checked as they are typed.
void CheckParagraphSpelling(xVergoDocument& ioDocument); // at the selection, when something was changed
void CheckParagraphSpelling(xVergoDocument& ioDocument, xVergoCharacterRange inRange);
void CheckChangedText(xVergoDocument& ioDocument); // a part of all that was changed: for idle time

void CheckAllSpelling(xVergoDocument& ioDocument); // says when there is no dictionary
void ClearAllSpellingMarks(xVergoDocument& ioDocument);
