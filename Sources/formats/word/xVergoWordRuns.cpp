/*
 * Finds the run of formatting that holds at a place in the main stream. The constructor keeps the
 * usable pages, sorted by their first places; Find picks the page, then searches the runs in it,
 * and GetData cuts out what the run has. Pages and results are views, so the stream's bytes must
 * outlive them.
 */
#include "formats/word/xVergoWordRuns.h"

#include "Platform/Bytes.h"

#include <algorithm>

using platform::GetLE;

static size_t CountRuns(std::string_view inPage) { return uint8_t(inPage[kWordPageSize - 1]); }
static uint32_t GetRunStart(std::string_view inPage, size_t inRun) {
    return GetLE<uint32_t>(inPage.data() + inRun * 4);
}

xVergoWordRuns::xVergoWordRuns(const xVergoWordFile& inFile, bool inAreParagraphs)
    : fAreParagraphs(inAreParagraphs), fIsWord97(inFile.IsWord97()) {
    constexpr size_t mostRuns = 101; // that a page has room for
    for (const uint32_t number : inFile.GetPages(inAreParagraphs ? kWordParagraphPages : kWordCharacterPages)) {
        const size_t start = size_t(number) * kWordPageSize;
        if (start + kWordPageSize > inFile.GetMain().size()) continue;
        const std::string_view page = inFile.GetMain().substr(start, kWordPageSize);
        // The limit also keeps the reads of run starts inside the page, as 102 places take 408
        // bytes.
        if (CountRuns(page) > 0 && CountRuns(page) <= mostRuns) fPages.push_back({GetRunStart(page, 0), page});
    }
    std::ranges::stable_sort(fPages, {}, &Page::first);
}

xVergoWordRuns::Run xVergoWordRuns::Find(uint32_t inPosition) const {
    // The page wanted is the one before the first that begins behind the position.
    const auto next = std::ranges::upper_bound(fPages, inPosition, {}, &Page::first);
    const uint32_t limit = next == fPages.end() ? UINT32_MAX : next->first;
    if (next == fPages.begin()) return {0, limit};
    const std::string_view page = std::prev(next)->bytes;
    size_t first = 0, last = CountRuns(page); // the run is one of these, or behind them
    while (first < last) {
        const size_t middle = (first + last) / 2;
        // Looks for the first run that ends behind the position. With places 100, 120 and 150,
        // position 120 gives the second run, and 160 gives the stretch behind both, which has no
        // data.
        if (GetRunStart(page, middle + 1) <= inPosition)
            first = middle + 1;
        else
            last = middle;
    }
    if (first == CountRuns(page)) return {GetRunStart(page, first), limit};
    return {GetRunStart(page, first), std::min(GetRunStart(page, first + 1), limit), GetData(page, first)};
}

std::string_view xVergoWordRuns::GetData(std::string_view inPage, size_t inRun) const {
    const size_t entrySize = !fAreParagraphs ? 1 : fIsWord97 ? 13 : 7;
    const size_t entry = (CountRuns(inPage) + 1) * 4 + inRun * entrySize;
    // Places count in words, and 0 stands for no formatting.
    size_t place = entry < kWordPageSize ? uint8_t(inPage[entry]) * size_t(2) : 0;
    if (place == 0) return {};
    size_t size = uint8_t(inPage[place++]);
    if (fAreParagraphs) {
        const bool isLong = size == 0 && place < kWordPageSize; // an even number of bytes, behind its half
        // For paragraphs of Word 97, a size of 5 means 9 bytes, and a 0 followed by 6 means 12; in
        // older files 5 means 10.
        size = isLong ? uint8_t(inPage[place++]) * size_t(2) : size * 2 - (fIsWord97 ? 1 : 0);
    }
    return inPage.substr(std::min(place, kWordPageSize), size);
}
