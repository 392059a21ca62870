// What a Word document says of its pages, and of itself.
#pragma once

#include "document/xVergoDocument.h"
#include "formats/word/xVergoWordReader.h"

// The page of the first section, and of the document's properties what concerns it.
struct xVergoWordPage {
    explicit xVergoWordPage(const xVergoWordFile& inFile);

    xVergoDocParams params; // as the file has it: the paper may be too small for text
    int32_t headerDistance = 36, footerDistance = 36;
    int32_t numbering = 0;
    uint32_t headerKinds = 0; // in older files
    std::vector<xVergoWordReader::Settings::SectionEnd> sectionEnds;

private:
    void ReadSections(const xVergoWordFile& inFile);
    void ReadDop(const xVergoWordFile& inFile); // what holds for the whole document
    void ApplySepSprms(xVergoWordSprms inChanges);
};

void ReadWordInfos(const xVergoWordFile& inFile, xVergoDocInfos& ioInfos);
