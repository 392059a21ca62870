// Makes Word documents as old versions and fast saves leave them, from what a test needs of one.
//
//     WordFileMaker file(WordFileMaker::kWord6);
//     file.Add(u"bold", Hex("5501"));
//     file.EndParagraph();
//     ReadWordFile(document, file.Make());
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace oldpack {
class VFile;
}
class xVergoDocument;

class WordFileMaker {
public:
    enum Version { kWord6, kWord97 };
    explicit WordFileMaker(Version inVersion);

    // Text with one look; in Word 6 its characters are bytes. The changes are sprms.
    void Add(std::u16string_view inText, std::string_view inChanges = {});
    void EndParagraph(std::string_view inChanges = {}, uint16_t inStyle = 0, char16_t inEnd = u'\r');
    void AddStyle(std::string_view inName, uint16_t inBase, std::string_view inParagraph, std::string_view inCharacters,
                  uint16_t inKind = 1);                           // 2: for characters
    void AddFont(std::string_view inName, uint8_t inCharset = 0); // behind a 0 it may have another name

    struct Piece {
        uint32_t start, end; // of the text as it was added
        uint16_t change = 0;
    };
    std::vector<Piece> pieces; // in the order in which they are read; none: all as it is
    std::vector<std::string> listedChanges;
    std::string sectionChanges;
    size_t headerSize = 0; // of the text's end, which is the header of all pages in Word 97
    std::string fieldEnds; // what the tables of fields say of the end of each one
    std::string data;      // with the pictures, in Word 97
    bool isNarrow = false; // a byte for each character in Word 97, too
    uint16_t flags = 0;

    std::string Make() const;

private:
    struct Run {
        size_t end; // in the text
        std::string changes;
    };
    std::string MakePage(const std::vector<Run>& inRuns, bool inAreParagraphs) const;
    std::string MakePieces() const;
    std::string MakeFields(size_t inStart, size_t inEnd) const;
    std::string MakeStyles() const;

    size_t GetWidth() const { return fVersion == kWord97 && !isNarrow ? 2 : 1; }

    Version fVersion;
    std::u16string fText;
    std::vector<Run> fCharacters, fParagraphs;
    std::vector<std::string> fStyles;
    std::string fFonts;
};

std::string Hex(std::string_view inDigits);

// One paragraph, as Word 97 has it.
WordFileMaker MakeWordFile(std::u16string_view inText, std::string_view inCharacters = {},
                           std::string_view inParagraph = {});

int32_t ReadWordFile(xVergoDocument& ioDocument, std::string_view inData, std::string* outWarnings = nullptr,
                     const oldpack::VFile* inFile = nullptr);
