/*
 * Reads the lists of a Word file and the uses made of them, and turns the numbers of paragraphs
 * into label text. Lists are read first, since each use looks up its list by id. FindLevel
 * resolves a use and a level, and MakeLabel counts on from the numbers kept in the list, so labels
 * must be asked for in document order. MakeOldLabel works apart from this, with counters of its
 * own and numbering that comes with the paragraph.
 */
#include "formats/word/xVergoWordLists.h"

#include "formats/word/xVergoWordData.h"
#include "formats/xVergoCharset.h"
#include "text/xVergoObjects.h"

#include <algorithm>

using Level = xVergoWordLists::Level;

constexpr uint8_t kNoNumber = 255;

// Moves ioData past exactly one level, so that the next call finds the next one. The characters'
// size stands before the paragraph's, but the bytes come the other way round. Both stay views, so
// the bytes behind them must outlive the level.
static Level TakeLevel(std::string_view& ioData) {
    constexpr size_t placesAndMore = 10, indents = 8, afterSizes = 2;
    Level level;
    level.start = TakeWordNumber<int32_t>(ioData);
    level.numbering = TakeWordNumber<uint8_t>(ioData);
    TakeWordBytes(ioData, placesAndMore);
    level.follower = Level::Follower(std::min<uint8_t>(TakeWordNumber<uint8_t>(ioData), Level::kNothing));
    TakeWordBytes(ioData, indents);
    const auto charactersSize = TakeWordNumber<uint8_t>(ioData), paragraphSize = TakeWordNumber<uint8_t>(ioData);
    TakeWordBytes(ioData, afterSizes);
    level.paragraph = TakeWordBytes(ioData, paragraphSize);
    level.characters = TakeWordBytes(ioData, charactersSize);
    level.text = TakeWordText(ioData, TakeWordNumber<uint16_t>(ioData));
    return level;
}

xVergoWordLists::xVergoWordLists(const xVergoWordFile& inFile) {
    ReadLists(inFile);
    ReadUses(inFile);
}

// The levels of all lists follow the lists.
void xVergoWordLists::ReadLists(const xVergoWordFile& inFile) {
    constexpr size_t listSize = 28, flags = 26;
    std::string_view part = inFile.GetPart(kWordLists), levels = inFile.GetRestBehind(kWordLists);
    const auto count = TakeWordNumber<uint16_t>(part);
    for (size_t i = 0; i < count && !levels.empty(); i++) {
        const std::string_view entry = TakeWordBytes(part, listSize);
        List& list = fLists.emplace_back();
        list.id = GetWordNumber<int32_t>(entry, 0);
        // Bit 0 marks a list with a single level. The levels of all lists stand in one row, so a
        // wrong number here would shift those of every later list.
        list.levels.resize(GetWordNumber<uint8_t>(entry, flags) & 1 ? 1 : kLevels);
        for (Level& level : list.levels) level = TakeLevel(levels);
    }
}

// Entries of 16 bytes come first, and the changes of all uses follow behind the last entry. So two
// views advance side by side: one entry from the first, then its changes from the second.
void xVergoWordLists::ReadUses(const xVergoWordFile& inFile) {
    constexpr size_t useSize = 16, changeCount = 12;
    std::string_view part = inFile.GetPart(kWordListOverrides);
    const auto count = TakeWordNumber<uint32_t>(part);
    std::string_view entries = TakeWordBytes(part, size_t(count) * useSize);
    while (entries.size() >= useSize) {
        const std::string_view entry = TakeWordBytes(entries, useSize);
        const auto list = std::ranges::find(fLists, GetWordNumber<int32_t>(entry, 0), &List::id);
        // An id that is not found gives fLists.size(), which stands for no list. The use is kept,
        // since uses are named by their place.
        Use& use = fUses.emplace_back(Use{size_t(list - fLists.begin())});
        TakeWordNumber<uint32_t>(part);
        for (auto changes = GetWordNumber<uint8_t>(entry, changeCount); changes-- > 0 && !part.empty();) {
            enum : uint32_t { kLevel = 15, kHasStart = 16, kHasFormat = 32 };
            const auto start = TakeWordNumber<int32_t>(part);
            // For example, 0x32 means level 2 with a start and a format, and then a whole level
            // follows in part.
            const auto what = TakeWordNumber<uint32_t>(part);
            Change& change = use.changes.emplace_back(Change{int32_t(what & kLevel)});
            if (what & kHasStart) change.start = start;
            if (what & kHasFormat) change.format = std::make_unique<Level>(TakeLevel(part));
        }
    }
}

const Level* xVergoWordLists::FindLevel(int32_t inList, int32_t inLevel) const {
    if (inList < 1 || size_t(inList) > fUses.size() || inLevel < 0) return nullptr;
    const Use& use = fUses[size_t(inList) - 1];
    for (const Change& change : use.changes)
        if (change.level == inLevel && change.format) return change.format.get();
    if (use.list == fLists.size()) return nullptr;
    const std::vector<Level>& levels = fLists[use.list].levels;
    return size_t(inLevel) < levels.size() ? &levels[size_t(inLevel)] : nullptr;
}

static std::u16string FormatLabelNumber(int32_t inNumber, uint8_t inNumbering) {
    constexpr uint8_t twoDigits = 22;
    if (inNumbering == kNoNumber || inNumbering == Level::kBullet) return {};
    std::u16string text =
        FormatNumber(inNumber, inNumbering < std::size(kWordNumberings) ? kWordNumberings[inNumbering] : 0);
    return inNumbering == twoDigits && text.size() == 1 ? u'0' + text : text;
}

// inUse must be an element of fUses, not a copy, because its place there plus one is the number
// that FindLevel wants.
int32_t xVergoWordLists::GetStart(const Use& inUse, int32_t inLevel) const {
    for (const Change& change : inUse.changes)
        if (change.level == inLevel && change.start) return *change.start;
    const Level* level = FindLevel(int32_t(&inUse - fUses.data()) + 1, inLevel);
    return level ? level->start : 1;
}

std::u16string xVergoWordLists::MakeLabel(int32_t inList, int32_t inLevel) {
    const Level* level = FindLevel(inList, inLevel);
    // A changed format can be found although the list itself is missing, and without a list there
    // are no counters.
    if (!level || fUses[size_t(inList) - 1].list == fLists.size()) return {};
    Use& use = fUses[size_t(inList) - 1];
    auto& numbers = fLists[use.list].numbers;
    // The counters belong to the list, so several uses of it count on together. Only the first
    // label of a use clears the levels for which it brings a start, and they then begin there.
    if (std::exchange(use.isNew, false))
        for (const Change& change : use.changes)
            if (change.start && size_t(change.level) < kLevels) numbers[size_t(change.level)].reset();

    const auto own = size_t(inLevel);
    numbers[own] = numbers[own] ? int32_t(uint32_t(*numbers[own]) + 1) : GetStart(use, inLevel);
    std::fill(numbers.begin() + inLevel + 1, numbers.end(), std::nullopt);

    std::u16string label;
    // With 2 and 3 counted on the first two levels, character 0, a point, character 1 and a point
    // give 2.3. if both show digits. A level not counted yet is set to its start here and keeps
    // it.
    for (const char16_t c : level->text) {
        const Level* shown = c < kLevels ? FindLevel(inList, c) : nullptr;
        if (c >= ' ') label += c;
        if (!shown) continue;
        if (!numbers[c]) numbers[c] = GetStart(use, c);
        label += FormatLabelNumber(*numbers[c], shown->numbering);
    }
    return label;
}

xVergoWordLists::OldLabel xVergoWordLists::MakeOldLabel(std::string_view inNumbering, int32_t inLevel,
                                                        bool inIsHeading) {
    enum : int32_t { kNoLevel = 10, kBulletLevel = 11 };
    enum : uint8_t { kHasPrevious = 4 };
    constexpr size_t flags = 3, font = 6, start = 10, characters = 20;
    if (inLevel < 1 || inLevel > kBulletLevel || inNumbering.size() < characters) return {};
    const size_t before = GetWordNumber<uint8_t>(inNumbering, 1), behind = GetWordNumber<uint8_t>(inNumbering, 2);
    std::u16string text;
    static const xVergoCharset western(1252);
    western.Append(inNumbering.substr(characters), text);
    if (inLevel == kBulletLevel) return {text.substr(0, 1), GetWordNumber<uint16_t>(inNumbering, font)};

    const bool isHeading = inIsHeading && inLevel != kNoLevel;
    if (isHeading) EndOldList();
    OldLevels& levels = isHeading ? fOldHeadings : fOldLevels;
    // The text holds what goes before and behind the number: with one character each, "()" and 3
    // give (3) in digits. std::min keeps substr from throwing when the text is shorter than
    // before.
    const auto makeLabel = [&](int32_t number) {
        return text.substr(0, before) + FormatLabelNumber(number, GetWordNumber<uint8_t>(inNumbering, 0)) +
               text.substr(std::min(before, text.size()), behind);
    };
    OldLevel& level = levels[size_t(inLevel) - 1];
    level.number = level.number ? level.number + 1 : GetWordNumber<uint16_t>(inNumbering, start);
    level.label = makeLabel(level.number);
    if (inLevel > 1 && inLevel != kNoLevel && GetWordNumber<uint8_t>(inNumbering, flags) & kHasPrevious) {
        std::u16string above;
        // A filled label replaces what was gathered, and an empty one adds a 1 in this paragraph's
        // style. With 2. on level 1 and nothing on level 2, a first item of level 3 becomes 2.1.1.
        for (const OldLevel& each : std::span(levels).first(size_t(inLevel) - 1))
            above = each.label.empty() ? above + makeLabel(1) : each.label;
        level.label.insert(0, above);
    }
    std::fill(levels.begin() + inLevel, levels.end(), OldLevel());
    return {level.label};
}
