// A Word document as it is stored, whatever version wrote it: its streams, the parts of its tables and its text.
//
// Places in the text are counted in characters. The texts of all kinds follow one another: the main text, footnotes,
// headers and so on. The text lies in pieces of the main stream, and formatting belongs to places of that stream.
#pragma once

#include "formats/word/xVergoWordSprms.h"
#include "text/xVergoResults.h"

#include <array>
#include <string>
#include <string_view>
#include <vector>

constexpr size_t kWordPageSize = 512;

class xVergoWordFile {
public:
    int32_t Open(std::string_view inFile); // kDone, or why it can't be read

    bool IsWord97() const { return fIsWord97; }
    bool IsDamaged() const { return fIsDamaged; }                 // but may be read as far as it goes
    bool HasWideCharacters() const { return fHasWideCharacters; } // in older files
    bool HasMacCharacters() const { return fCharset == 256; }

    std::string_view GetMain() const { return fMain; }
    std::string_view GetData() const { return fIsWord97 ? fData : fMain; } // with the pictures
    std::string_view GetSummary() const { return fSummary; } // what it says to programs that don't read it
    std::string_view GetPart(xVergoWordPlace inPart) const;  // of the table stream; empty when there is none
    std::string_view GetRestBehind(xVergoWordPlace inPart) const;

    // Pages of the main stream that a part lists, or that follow one another in older files.
    std::vector<uint32_t> GetPages(xVergoWordPlace inPart) const;

    struct Range {
        int32_t start = 0, end = 0;
    };
    enum Story : size_t { kMain, kFootnotes, kHeaders, kMacros, kAnnotations, kEndnotes, kTextBoxes, kHeaderBoxes };
    static constexpr size_t kStories = 8;
    Range GetStory(Story inStory) const { return fStories[inStory]; }

    // Bytes of older documents stand as they are: their character sets are those of their fonts.
    std::u16string_view GetText() const { return fText; }

    struct Piece {
        int32_t start = 0, end = 0;        // in the text
        uint32_t position = 0;             // in the main stream
        uint8_t width = 1;                 // bytes of a character
        std::string_view changes = {};     // of the formatting of all of it
        std::array<char, 2> shortChange{}; // or a single one: a code of old, with its operand
        uint32_t GetPosition(int32_t inCharacter) const { return position + uint32_t(inCharacter - start) * width; }
    };
    const std::vector<Piece>& GetPieces() const { return fPieces; }
    const Piece* FindPiece(int32_t inCharacter) const; // null behind the text

    bool HasChanges() const { return fHasChanges; } // in any piece
    xVergoWordSprms GetChanges(const Piece& inPiece) const {
        return inPiece.changes.empty()
                   ? xVergoWordSprms({inPiece.shortChange.data(), inPiece.shortChange[0] ? 2u : 0u}, false)
                   : xVergoWordSprms(inPiece.changes, fIsWord97);
    }

private:
    bool ReadStart();
    void ReadPieces();
    void AddPiece(int64_t inLength, uint32_t inPosition, bool inIsWide);
    void ReadPieceTable(std::string_view inTable, std::span<const std::string_view> inChanges);
    void ReadStories();

    std::string fMain, fTable, fData, fSummary;
    bool fIsWord97 = false, fIsComplex = false, fHasWideCharacters = false, fIsDamaged = false;
    uint16_t fCharset = 0;
    Range fStories[kStories];
    std::u16string fText;
    std::vector<Piece> fPieces;
    bool fHasChanges = false;
};
