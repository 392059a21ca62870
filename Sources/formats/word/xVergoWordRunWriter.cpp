/*
 * Collects runs of formatting and lays them out in pages behind the text, filling each page from
 * both ends. Places and entries grow from its start, formatting grows down from its end, and a
 * page closes when the next run would make them meet. The table gets the places that bound the
 * pages, then the pages' numbers.
 */
#include "formats/word/xVergoWordRunWriter.h"

#include <algorithm>

constexpr uint32_t kPageSize = 512, kRunCount = kPageSize - 1; // the count stands in the last byte

void xVergoWordRunWriter::AddRun(uint32_t inEnd, const std::string& inFormatting) {
    // Elements of an unordered_set stay where they are when it grows, so equal formatting has one
    // lasting address, and WritePage can compare pointers.
    fRuns.push_back({inEnd, &*fFormattings.insert(inFormatting).first});
}

std::string xVergoWordRunWriter::Write(xVergoWordBytes& ioStream, uint32_t inTextStart) const {
    ioStream.Align(kPageSize);
    xVergoWordBytes table, numbers;
    table.Long(inTextStart);
    for (size_t run = 0; run < fRuns.size();) {
        numbers.Long(ioStream.GetSize() / kPageSize);
        run = WritePage(ioStream, inTextStart, run);
        // Characters take two bytes: with the text at 1024, a run that ends at 9 ends at byte
        // 1042.
        table.Long(inTextStart + 2 * fRuns[run - 1].end);
    }
    table.Data(numbers.GetData());
    return table.Take();
}

size_t xVergoWordRunWriter::WritePage(xVergoWordBytes& ioStream, uint32_t inTextStart, size_t inFirst) const {
    struct Placed {
        const std::string* formatting;
        uint32_t place;
    };
    std::vector<Placed> placed;  // runs that look alike share it
    std::vector<uint8_t> places; // in words
    // Even, and below the count. As formatting fills whole words, its place halved is exact and
    // fits a byte.
    uint32_t bottom = kPageSize - 2;
    size_t run = inFirst;
    for (; run < fRuns.size(); run++) {
        const std::string* formatting = fRuns[run].formatting;
        const auto known = std::ranges::find(placed, formatting, &Placed::formatting);
        const bool isNew = !formatting->empty() && known == placed.end();
        const auto size = isNew ? uint32_t(formatting->size()) : 0, count = uint32_t(places.size()) + 1;
        // With entries of one byte, 101 runs without formatting need 509 bytes and fit; 102 would
        // need 514.
        if (4 * (count + 1) + fEntrySize * count + size > bottom) break;
        if (isNew) placed.push_back({formatting, bottom -= size});
        places.push_back(uint8_t(formatting->empty() ? 0 : (isNew ? bottom : known->place) / 2));
    }

    const uint32_t page = ioStream.GetSize();
    ioStream.Long(inTextStart + (inFirst ? 2 * fRuns[inFirst - 1].end : 0));
    for (size_t i = inFirst; i < run; i++) ioStream.Long(inTextStart + 2 * fRuns[i].end);
    const uint32_t entries = ioStream.GetSize();
    ioStream.FillTo(page + kPageSize);
    for (uint32_t i = 0; i < places.size(); i++) ioStream.PutByte(entries + i * fEntrySize, places[i]);
    for (const Placed& each : placed) ioStream.PutData(page + each.place, *each.formatting);
    ioStream.PutByte(page + kRunCount, uint32_t(places.size()));
    return run;
}
