// The formatting of a text as Word keeps it: pages of 512 bytes, each with the places where runs begin, and what holds
// for them from its end down. A table in another stream lists the pages.
#pragma once

#include "formats/word/xVergoWordBytes.h"

#include <unordered_set>
#include <vector>

class xVergoWordRunWriter {
public:
    // A run has an entry of that many bytes, which begins with the place of its formatting.
    explicit xVergoWordRunWriter(uint32_t inEntrySize) : fEntrySize(inEntrySize) {}

    // Formatting of a run that ends there, counted in characters; empty for none. It fills whole words.
    void AddRun(uint32_t inEnd, const std::string& inFormatting);
    void ExtendLastRun(uint32_t inEnd) { fRuns.back().end = inEnd; }

    // The pages go into the stream that has the text, from inTextStart on. Answers the table.
    std::string Write(xVergoWordBytes& ioStream, uint32_t inTextStart) const;

private:
    struct Run {
        uint32_t end;
        const std::string* formatting; // in fFormattings, where each is there once
    };
    size_t WritePage(xVergoWordBytes& ioStream, uint32_t inTextStart,
                     size_t inFirst) const; // the next page's first run

    uint32_t fEntrySize;
    std::unordered_set<std::string> fFormattings;
    std::vector<Run> fRuns;
};
