// The pictures of a Word document, for a text that is being made, and what there is to say of those that can't be
// taken.
#pragma once

#include "Platform/files/Files.h"
#include "formats/word/xVergoImportEscher.h"
#include "formats/word/xVergoWordFile.h"
#include "formats/xVergoFormatPictures.h"

#include <optional>

class xVergoWordPictures {
public:
    xVergoWordPictures(const xVergoWordFile& inFile, platform::FileRef inFolder); // where linked files are looked for

    // As object blocks; empty for none.
    std::u16string MakeInline(uint32_t inPosition);                 // in the data
    std::u16string MakeDrawn(int32_t inCharacter, bool inIsHeader); // beside the text, from its start

    // The text box of what is drawn at a place, in the story of all of them.
    std::optional<xVergoWordFile::Range> FindTextBox(int32_t inCharacter, bool inIsHeader) const;

    struct Counts {
        int32_t objects = 0; // that can't be shown
        int32_t linked = 0;  // files that were not found
        int32_t notStored = 0;
        int32_t metafiles = 0; // that are kept but may not be shown
        bool HasUnimportedContent() const { return objects || linked || notStored || metafiles; }
    };
    Counts counts;

private:
    struct Anchor {
        uint32_t shape;
        int32_t width, height; // in points
    };
    std::optional<Anchor> FindAnchor(int32_t inCharacter, bool inIsHeader) const;
    std::shared_ptr<oldpack::VImageData> ReadLinkedFile(std::u16string_view inPath);
    std::u16string Store(const std::shared_ptr<oldpack::VImageData>& inPicture, int32_t inWidth, int32_t inHeight);

    const xVergoWordFile& fFile;
    xVergoLinkedPictures fLinkedFiles;
    size_t fRoom; // for what pictures hold together: a small file may unpack to gigabytes, or name one again and again
    xVergoImportEscher fDrawings; // beside the text
};
