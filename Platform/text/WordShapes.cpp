#include "Platform/text/WordShapes.h"

#include "Platform/text/Shaping.h"

#include <hb-ot.h>
#include <hb.h>

#include <memory>
#include <unordered_map>

namespace platform {

namespace {

struct Word {
    std::vector<WordGlyph> glyphs;
    std::vector<float> carets;
    float width, spaceBefore;
};

struct WordHash {
    using is_transparent = void;
    size_t operator()(std::u16string_view inText) const { return std::hash<std::u16string_view>()(inText); }
};

} // namespace

struct WordShapes {
    std::unordered_map<std::u16string, Word, WordHash, std::equal_to<>> words;
    double space = 0; // its width by itself
};

// Whether a space changes the glyphs of words around it. Their distance it may change.
static bool JoinsSpaces(hb_face_t* inFace, hb_codepoint_t inSpace) {
    hb_set_t *lookups = hb_set_create(), *glyphs = hb_set_create();
    static constexpr hb_tag_t kUsual[] = {HB_TAG('c', 'c', 'm', 'p'),
                                          HB_TAG('l', 'o', 'c', 'l'),
                                          HB_TAG('r', 'l', 'i', 'g'),
                                          HB_TAG('c', 'a', 'l', 't'),
                                          HB_TAG('c', 'l', 'i', 'g'),
                                          HB_TAG('l', 'i', 'g', 'a'),
                                          HB_TAG_NONE};
    hb_ot_layout_collect_lookups(inFace, HB_OT_TAG_GSUB, nullptr, nullptr, kUsual, lookups);
    for (hb_codepoint_t lookup = HB_SET_VALUE_INVALID; hb_set_next(lookups, &lookup);)
        hb_ot_layout_lookup_collect_glyphs(inFace, HB_OT_TAG_GSUB, lookup, glyphs, glyphs, glyphs, nullptr);
    const bool joins = hb_set_has(glyphs, inSpace);
    hb_set_destroy(lookups);
    hb_set_destroy(glyphs);
    return joins;
}

WordShapes* GetWordShapes(const FontFace& inFace) {
    static auto& known = *new std::unordered_map<const FontFace*, std::unique_ptr<WordShapes>>;
    const auto [found, isNew] = known.try_emplace(&inFace);
    hb_codepoint_t space = 0;
    if (isNew && hb_font_get_nominal_glyph(inFace.font, ' ', &space) &&
        !JoinsSpaces(hb_font_get_face(inFace.font), space)) {
        found->second = std::make_unique<WordShapes>();
        found->second->space = MeasureShaped(inFace, {u" ", 0, 1, HB_SCRIPT_LATIN});
    }
    return found->second.get();
}

WordShape FindWord(const FontFace& inFace, WordShapes& ioKnown, std::u16string_view inWord, uint32_t inScript) {
    const auto view = [](const Word& word) {
        return WordShape{word.glyphs, word.carets, word.width, word.spaceBefore};
    };
    const auto found = ioKnown.words.find(inWord);
    if (found != ioKnown.words.end()) return view(found->second);

    constexpr size_t kMostWords = 50000;
    if (ioKnown.words.size() == kMostWords) ioKnown.words.clear();
    const std::u16string text = u" " + std::u16string(inWord);
    std::vector<Glyph> glyphs;
    std::vector<float> carets(text.size());
    const double width = ShapeText(inFace, {text, 0, text.size(), inScript}, 1, 1, glyphs, carets.data());
    const float start = carets[1];
    Word word{{}, {carets.begin() + 1, carets.end()}, float(width) - start, start - float(ioKnown.space)};
    for (float& caret : word.carets) caret -= start;
    for (const Glyph& glyph : std::span(glyphs).subspan(1))
        word.glyphs.push_back({uint16_t(glyph.index), uint16_t(glyph.character - 1), glyph.x - start, glyph.y});
    return view(ioKnown.words.emplace(inWord, std::move(word)).first->second);
}

} // namespace platform
