// Writes the texts of a document as Word keeps them: one after the other, objects as characters, and apart from them
// which formatting holds where.
#pragma once

#include "formats/word/xVergoWordPages.h"
#include "formats/word/xVergoWordStyles.h"

#include <functional>

class xVergoWordText {
public:
    // The text begins at the stream's end.
    xVergoWordText(xVergoDocument& ioDocument, const xVergoWordStyles& inStyles, xVergoWordBytes& ioStream)
        : fDocument(ioDocument), fStyles(inStyles), fStream(ioStream), fStart(ioStream.GetSize()) {}

    // Each ends a paragraph.
    void AddArea(xVergoAreaNumber inNumber, bool inIsHidden = false);
    void AddEmptyParagraph();

    uint32_t GetSize() const { return (fStream.GetSize() - fStart) / 2; } // in characters

    // Once the text is complete, its formatting follows in the stream. These answer the tables of its pages.
    std::string WriteCharacterPages() { return fCharacters.Write(fStream, fStart); }
    std::string WriteParagraphPages() { return fParagraphs.Write(fStream, fStart); }
    std::string WriteBoundaryPages() { return fBoundaries.Write(fStream, fStart); }

    // Is told how far a text is written.
    void SetProgress(std::function<void(int32_t)> inProgress) { fProgress = std::move(inProgress); }

private:
    void AddItems(xVergoTextCursor inCursor);
    void AddText(std::u16string_view inText);
    void AddObject(const xVergoTextCursor& inCursor);
    void AddCharacters(std::u16string_view inText); // returns end paragraphs
    void AddCharacter(char16_t inChar) { AddCharacters({&inChar, 1}); }
    void Append(std::u16string_view inText); // to one paragraph
    void BeginParagraph();
    xVergoFormat GetParagraphFormat() const;
    std::string MakeParagraph() const;
    std::string MakeCharacters() const;

    xVergoDocument& fDocument;
    const xVergoWordStyles& fStyles;
    xVergoWordBytes& fStream;
    const uint32_t fStart;
    xVergoWordPages fCharacters{1}, fParagraphs{13}, fBoundaries{1};
    std::function<void(int32_t)> fProgress;

    const xVergoEngine* fText = nullptr; // which is written
    xVergoFormat fFormat;                // in force there
    bool fIsHidden = false;
    bool fIsParagraphStart = true, fCharactersChanged = true, fParagraphChanged = true;
    const xVergoWordStyle* fStyle = nullptr; // of the paragraph
    std::string fParagraph;                  // its formatting
    std::optional<std::string> fLook;        // of the last characters
};
