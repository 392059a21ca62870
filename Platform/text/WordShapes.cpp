/*
 * Shapes a word when it is first asked for and answers from memory after that. Of keeps one cache
 * for each face; Find looks a word up by its hash and, when it is new, makes room and lets Shape
 * append its text, glyphs and carets to three common arrays. Entries hold offsets into these
 * arrays, not pointers, so the arrays can grow. Words that can't be shaped get an entry too, so
 * they aren't tried again before the cache is cleared.
 */
#include "Platform/text/WordShapes.h"

#include "Platform/text/Shaping.h"

#include <hb-ot.h>
#include <hb.h>

#include <cstring>
#include <memory>
#include <unordered_map>
#include <utility>

namespace platform {

// Of the rules for glyphs, those for text from left to right; none ends the list.
static std::vector<hb_tag_t> FindScripts(hb_face_t* inFace) {
    // The first call only tells how many tags there are; the second one fills the list.
    unsigned count = hb_ot_layout_table_get_script_tags(inFace, HB_OT_TAG_GSUB, 0, nullptr, nullptr);
    std::vector<hb_tag_t> scripts(count);
    hb_ot_layout_table_get_script_tags(inFace, HB_OT_TAG_GSUB, 0, &count, scripts.data());
    std::erase_if(scripts, [](hb_tag_t tag) {
        return hb_script_get_horizontal_direction(hb_ot_tag_to_script(tag)) == HB_DIRECTION_RTL;
    });
    scripts.push_back(HB_TAG_NONE);
    return scripts;
}

// Whether a space changes the glyphs of words around it. Their distance it may change.
static bool JoinsSpaces(hb_face_t* inFace, hb_codepoint_t inSpace) {
    // Only rules of these features count. A space that takes part in others, such as small
    // capitals, does no harm.
    static constexpr hb_tag_t kUsual[] = {HB_TAG('c', 'c', 'm', 'p'),
                                          HB_TAG('l', 'o', 'c', 'l'),
                                          HB_TAG('r', 'l', 'i', 'g'),
                                          HB_TAG('c', 'a', 'l', 't'),
                                          HB_TAG('c', 'l', 'i', 'g'),
                                          HB_TAG('l', 'i', 'g', 'a'),
                                          HB_TAG_NONE};
    hb_set_t *lookups = hb_set_create(), *glyphs = hb_set_create();
    hb_ot_layout_collect_lookups(inFace, HB_OT_TAG_GSUB, FindScripts(inFace).data(), nullptr, kUsual, lookups);
    // The same set gathers the glyphs before, within and after what a rule matches, so a space
    // counts even where it is mere context. Starting from the invalid value makes hb_set_next
    // begin with the first lookup.
    for (hb_codepoint_t lookup = HB_SET_VALUE_INVALID; hb_set_next(lookups, &lookup);)
        hb_ot_layout_lookup_collect_glyphs(inFace, HB_OT_TAG_GSUB, lookup, glyphs, glyphs, glyphs, nullptr);
    const bool joins = hb_set_has(glyphs, inSpace);
    hb_set_destroy(lookups);
    hb_set_destroy(glyphs);
    return joins;
}

WordShapes* WordShapes::Of(const FontFace& inFace) {
    // The map is never destroyed, so shapes can be asked for until the program ends. Its key is
    // the face's address, and WordShapes keeps a reference, so a face must stay where it is.
    static auto& known = *new std::unordered_map<const FontFace*, std::unique_ptr<WordShapes>>;
    const auto [found, isNew] = known.try_emplace(&inFace);
    hb_codepoint_t space = 0;
    // The entry exists already and stays null when a test fails, so each face is examined once. A
    // face without a glyph for the space gets null too.
    if (isNew && hb_font_get_nominal_glyph(inFace.font, ' ', &space) &&
        !JoinsSpaces(hb_font_get_face(inFace.font), space))
        found->second.reset(new WordShapes(inFace));
    return found->second.get();
}

WordShapes::WordShapes(const FontFace& inFace) : fFace(inFace) {
    // The table must have places before the first search, as FindPlace masks with its size less
    // one.
    Clear();
    std::vector<Glyph> glyphs;
    float caret;
    fSpace = float(ShapeText(inFace, {u" ", 0, 1, HB_SCRIPT_LATIN}, 1, 1, glyphs, &caret));
}

void WordShapes::Clear() {
    constexpr size_t kFirstPlaces = 1 << 10;
    // The number of places must be a power of two for the mask in FindPlace. The arrays are
    // emptied along with the table because its entries point into them.
    fTable.assign(kFirstPlaces, {});
    fCount = 0;
    fTexts.clear();
    fGlyphs.clear();
    fCarets.clear();
}

// Half of the table stays free; when it is as large as it may become, it begins anew.
void WordShapes::MakeRoom() {
    constexpr size_t kMostPlaces = 1 << 17;
    // Of the first 1024 places 512 may be taken; the 513th word doubles them to 2048.
    if (++fCount <= fTable.size() / 2) return;
    if (fTable.size() == kMostPlaces) return Clear();
    const std::vector<Entry> entries = std::exchange(fTable, std::vector<Entry>(fTable.size() * 2));
    // Places depend on the size of the table, so the words are spread anew. Their stored hashes
    // spare hashing them again, and the arrays stay as they are.
    for (const Entry& entry : entries)
        if (entry.length) FindPlace(std::u16string_view(fTexts).substr(entry.text, entry.length), entry.hash) = entry;
}

static uint32_t HashOf(std::u16string_view inWord) {
    uint64_t hash = inWord.size();
    for (uint64_t part; inWord.size() >= 4; inWord.remove_prefix(4)) {
        // Copied, because four characters needn't be aligned as a 64-bit number must be. A word of
        // 9 characters takes two such rounds and one for the last character.
        std::memcpy(&part, inWord.data(), sizeof part);
        hash = (hash ^ part) * 0x9FB21C651E98DF25;
        hash ^= hash >> 32;
    }
    for (const char16_t c : inWord) hash = (hash ^ c) * 0x9FB21C651E98DF25;
    return uint32_t(hash >> 32);
}

// Where it is, or would go.
WordShapes::Entry& WordShapes::FindPlace(std::u16string_view inWord, uint32_t inHash) {
    // Goes on from place to place and from the last one to the first. It ends because MakeRoom
    // keeps places free, and a free one proves that the word is absent, since words aren't removed
    // singly.
    for (size_t place = inHash;; place++) {
        Entry& entry = fTable[place & (fTable.size() - 1)];
        if (!entry.length) return entry;
        if (entry.hash == inHash && std::u16string_view(fTexts).substr(entry.text, entry.length) == inWord)
            return entry;
    }
}

const WordShape* WordShapes::Find(std::u16string_view inWord) {
    const uint32_t hash = HashOf(inWord);
    Entry* entry = &FindPlace(inWord, hash);
    if (!entry->length) {
        MakeRoom();
        // MakeRoom may have replaced or emptied the table, so the earlier pointer can't be used.
        entry = &FindPlace(inWord, hash);
        entry->hash = hash;
        Shape(*entry, inWord);
    }
    if (!entry->isShaped) return nullptr;
    // The spans point into arrays that move when another word makes them grow, which is why a
    // result lasts only until the next call.
    fFound = {{fGlyphs.data() + entry->glyphs, entry->glyphCount},
              {fCarets.data() + entry->carets, entry->length},
              entry->width,
              entry->spaceBefore};
    return &fFound;
}

void WordShapes::Shape(Entry& outEntry, std::u16string_view inWord) {
    // Text and length are set before anything can fail: they take the place in the table, and
    // isShaped stays false on an early return.
    outEntry.text = uint32_t(fTexts.size());
    outEntry.length = uint32_t(inWord.size());
    fTexts += inWord;
    const uint8_t script = fFace.ScriptOf(inWord);
    if (script >= FontFace::kControl) return;

    // The space in front shows how the face moves the two together.
    const std::u16string text = u" " + std::u16string(inWord);
    std::vector<Glyph> glyphs;
    std::vector<float> carets(text.size());
    const double width = ShapeText(fFace, {text, 0, text.size(), ScriptTag(script)}, 1, 1, glyphs, carets.data());
    if (glyphs.size() < 2 || glyphs[1].character == 0) return; // it begins with a mark, which stands on the space
    // Where the word begins after the space. If a space alone is 0.25 wide, the word begins at
    // 0.22 and all ends at 2.22, then the width is 2.0 and spaceBefore is -0.03.
    const float start = carets[1];
    outEntry.width = float(width) - start;
    outEntry.spaceBefore = start - fSpace;
    outEntry.carets = uint32_t(fCarets.size());
    for (const float caret : std::span(carets).subspan(1)) fCarets.push_back(caret - start);
    outEntry.glyphs = uint32_t(fGlyphs.size());
    outEntry.glyphCount = uint32_t(glyphs.size() - 1);
    // The first glyph is the space. Without it characters count from one less, and x from the
    // start of the word.
    for (const Glyph& glyph : std::span(glyphs).subspan(1))
        fGlyphs.push_back({uint16_t(glyph.index), uint16_t(glyph.character - 1), glyph.x - start, glyph.y});
    outEntry.isShaped = true;
}

} // namespace platform
