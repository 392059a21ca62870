// The numbers and bullets of lists, which become text.
#pragma once

#include "formats/word/xVergoWordFile.h"

#include <array>
#include <memory>
#include <optional>

class xVergoWordLists {
public:
    explicit xVergoWordLists(const xVergoWordFile& inFile);

    static constexpr size_t kLevels = 9;
    struct Level {
        int32_t start = 1;
        uint8_t numbering = 0;
        static constexpr uint8_t kBullet = 23; // in place of one
        enum Follower : uint8_t { kTab, kSpace, kNothing } follower = kTab;
        std::string_view paragraph = {}, characters = {}; // how text is formatted, and the label
        std::u16string text = {};                         // characters below 9 stand for the numbers of levels
    };
    const Level* FindLevel(int32_t inList, int32_t inLevel) const; // null when there is none; lists count from 1

    // For the next paragraph of a list.
    std::u16string MakeLabel(int32_t inList, int32_t inLevel);

    // As Word 6 has them: each paragraph tells its own. Headings are counted throughout the document, other lists begin
    // anew behind what is in none.
    struct OldLabel {
        std::u16string text;
        int32_t font = -1;
    };
    OldLabel MakeOldLabel(std::string_view inNumbering, int32_t inLevel, bool inIsHeading);
    void EndOldList() { fOldLevels = {}; }

private:
    struct List {
        int32_t id = 0;
        std::vector<Level> levels = {};                        // one, or all
        std::array<std::optional<int32_t>, kLevels> numbers{}; // the last ones
    };
    struct Change { // of a level
        int32_t level = 0;
        std::optional<int32_t> start = {};
        std::unique_ptr<Level> format = {};
    };
    struct Use { // of a list, perhaps with changes
        size_t list = 0;
        std::vector<Change> changes = {};
        bool isNew = true;
    };
    void ReadLists(const xVergoWordFile& inFile);
    void ReadUses(const xVergoWordFile& inFile);
    int32_t GetStart(const Use& inUse, int32_t inLevel) const;

    std::vector<List> fLists;
    std::vector<Use> fUses;
    struct OldLevel { // its last item
        int32_t number = 0;
        std::u16string label = {};
    };
    using OldLevels = std::array<OldLevel, kLevels + 1>; // lists without levels are below all others
    OldLevels fOldLevels, fOldHeadings;
};
