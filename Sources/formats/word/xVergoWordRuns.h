// The formatting of characters or of paragraphs that differs from their styles: pages of the main stream, each with the
// places where runs begin and what they have.
#pragma once

#include "formats/word/xVergoWordFile.h"

class xVergoWordRuns {
public:
    xVergoWordRuns(const xVergoWordFile& inFile, bool inAreParagraphs);

    struct Run {
        uint32_t start = 0, end = 0; // in the main stream
        std::string_view data = {};  // sprms, behind the number of the style for paragraphs
    };
    Run Find(uint32_t inPosition) const; // without data, and perhaps endless, where nothing is known

private:
    struct Page {
        uint32_t first;
        std::string_view bytes;
    };
    std::string_view GetData(std::string_view inPage, size_t inRun) const;

    bool fAreParagraphs, fIsWord97;
    std::vector<Page> fPages; // by their first places
};
