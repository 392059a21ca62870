// Writes the texts of a document as Word keeps them: one after the other, objects as characters, and apart from them
// which formatting holds where.
#pragma once

#include "core/VProgressCallBack.h"
#include "formats/word/xVergoWordPictureWriter.h"
#include "formats/word/xVergoWordRunWriter.h"
#include "formats/word/xVergoWordStyleWriter.h"
#include "text/xVergoParagraphDirection.h"

class xVergoWordTextWriter {
public:
    // The text begins at the stream's end.
    xVergoWordTextWriter(xVergoDocument& ioDocument, const xVergoWordStyleWriter& inStyles, xVergoWordBytes& ioStream)
        : fDocument(ioDocument), fStyles(inStyles), fStream(ioStream), fStart(ioStream.GetSize()) {}

    // Each ends a paragraph.
    void AddArea(xVergoAreaNumber inNumber, bool inIsHidden = false);
    void AddEmptyParagraph();

    uint32_t GetSize() const { return (fStream.GetSize() - fStart) / 2; } // in characters

    // Once the text is complete, its formatting follows in the stream. These answer the tables of its pages.
    std::string WriteCharacterPages() { return fCharacters.Write(fStream, fStart); }
    std::string WriteParagraphPages() { return fParagraphs.Write(fStream, fStart); }
    std::string WriteBoundaryPages() { return fBoundaries.Write(fStream, fStart); }

    // The table of the fields among these characters, which counts from the first.
    std::string MakeFieldTable(uint32_t inFrom, uint32_t inTo) const;
    std::string TakePictures() { return fPictures.TakeStream(); }

    // Is told how far a text is written.
    void SetProgress(oldpack::VProgressCallBack inProgress) { fProgress = std::move(inProgress); }

private:
    void AddItems(xVergoTextCursor inCursor);
    void AddText(std::u16string_view inText);
    void AddObject(const xVergoTextCursor& inCursor);
    void AddPageNumber(const xVergoTextCursor& inCursor);
    void AddPicture(const xVergoPictureObject& inObject);
    void AddFieldMark(uint8_t inMark, uint8_t inKind);
    void AddMark(char16_t inChar, const std::string& inMeaning = {}); // which is no text
    void AddCharacters(std::u16string_view inText);                   // returns end paragraphs
    void AddCharacter(char16_t inChar) { AddCharacters({&inChar, 1}); }
    void Append(std::u16string_view inText); // to one paragraph
    void BeginParagraph();
    xVergoFormat GetParagraphFormat() const;
    std::string MakeParagraph() const;
    std::string MakeDirection(); // of the paragraph that ends
    std::string MakeCharacters() const;

    xVergoDocument& fDocument;
    const xVergoWordStyleWriter& fStyles;
    xVergoWordBytes& fStream;
    const uint32_t fStart;
    struct Field {
        uint32_t position;
        uint8_t mark, kind;
    };
    std::vector<Field> fFields;
    xVergoWordPictureWriter fPictures;
    xVergoWordRunWriter fCharacters{1}, fParagraphs{13}, fBoundaries{1};
    oldpack::VProgressCallBack fProgress;

    xVergoAreaNumber fArea = kBody; // whose text is written
    xVergoEngine* fText = nullptr;
    xVergoFormat fFormat; // in force there
    std::string fMeaning; // what else holds for its characters
    bool fIsParagraphStart = true, fCharactersChanged = true, fParagraphChanged = true;
    const xVergoWordStyle* fStyle = nullptr; // of the paragraph
    std::string fParagraph;                  // its formatting
    xVergoParagraphDirection fDirection;
    bool fIsInField = false;
    std::optional<std::string> fLook; // of the last characters
};
