/*
 * Shapes text that one face, script or direction can't cover. Pango cuts the text into items,
 * KeepMarksWithLetters moves their edges so that a mark isn't parted from its letter where some
 * face has both, and each item is then shaped into parts that are measured from their own left
 * edge. PlaceParts comes last, for it needs the widths of the parts to shift glyphs and carets to
 * their places in the run. The Pango context is shared and set anew for each request.
 */
#include "Platform/text/FontFaces.h"
#include "Platform/text/Shaping.h"
#include "Platform/text/TextLayout.h"
#include "Platform/text/Unicode.h"

#include <hb-glib.h>
#include <pango/pangocairo.h>
#include <pango/pangofc-font.h>
#include <unicode/ubidi.h>
#include <unicode/uchar.h>
#include <unicode/utf16.h>

#include <algorithm>

namespace platform {

// The context in which Pango chooses fonts for what the given one does not cover.
static PangoContext* ContextFor(const Font& inFont) {
    // Map and context are made once and kept. Only the description changes from call to call, so a
    // caller has to finish with the context before the next call.
    static PangoFontMap* const fonts = pango_cairo_font_map_new_for_font_type(CAIRO_FONT_TYPE_FT);
    static PangoContext* const context = pango_font_map_create_context(fonts);
    const uint8_t style = inFont.Style();
    PangoFontDescription* wanted = pango_font_description_new();
    pango_font_description_set_family(wanted, inFont.Face().family.c_str());
    pango_font_description_set_weight(wanted, style & kBold ? PANGO_WEIGHT_BOLD : PANGO_WEIGHT_NORMAL);
    pango_font_description_set_style(wanted, style & kItalic ? PANGO_STYLE_ITALIC : PANGO_STYLE_NORMAL);
    // Any fixed size will do: only the patterns and coverage of the fonts found are used, and
    // ShapePart scales by the size of the run's font.
    pango_font_description_set_absolute_size(wanted, 16 * PANGO_SCALE);
    pango_context_set_font_description(context, wanted);
    pango_font_description_free(wanted);
    return context;
}

// Text without a strong character, the empty one included, gives UBIDI_NEUTRAL and so counts as
// left to right.
static bool BeginsRightToLeft(const std::u16string& inText) {
    return ubidi_getBaseDirection(inText.data(), int32_t(inText.size())) == UBIDI_RTL;
}

namespace {

// A stretch of UTF-16 units, end excluded. Items follow each other without gaps in the order of
// the text; one may become empty and is then not shaped.
struct Item {
    size_t begin, end;
    const FontFace* face;
    hb_script_t script;
    uint8_t level;
};

bool IsMark(UChar32 inChar) { return U_GET_GC_MASK(inChar) & U_GC_M_MASK; }

// Characters that are ignorable by default, such as joiners, don't count as missing, since they
// need no glyph to be seen. An empty text is covered by any face.
bool HasAll(const FontFace& inFace, std::u16string_view inText) {
    for (size_t i = 0; i < inText.size();) {
        UChar32 c;
        U16_NEXT(inText, i, inText.size(), c);
        hb_codepoint_t glyph;
        if (!u_hasBinaryProperty(c, UCHAR_DEFAULT_IGNORABLE_CODE_POINT) &&
            !hb_font_get_nominal_glyph(inFace.font, hb_codepoint_t(c), &glyph))
            return false;
    }
    return true;
}

// The first of the fonts that may stand in for one which has all of a text. Null: none has.
const FontFace* FindFaceWith(std::u16string_view inText, const Font& inFont) {
    PangoContext* context = ContextFor(inFont);
    PangoFontset* fonts = pango_context_load_fontset(context, pango_context_get_font_description(context),
                                                     pango_context_get_language(context));
    struct Search {
        std::u16string_view text;
        uint8_t style;
        const FontFace* found;
    } search{inText, inFont.Style(), nullptr};
    pango_fontset_foreach(
        fonts,
        [](PangoFontset*, PangoFont* font, void* data) -> gboolean {
            auto& [text, style, found] = *static_cast<Search*>(data);
            // The text must not be empty. Its last character, a mark when KeepMarksWithLetters
            // asks, is tried first, so that fonts without it are passed over before FaceOf is
            // called for them.
            UChar32 last;
            U16_GET(text, 0, text.size() - 1, text.size(), last);
            if (!PANGO_IS_FC_FONT(font) || !pango_font_has_char(font, gunichar(last))) return false;
            const FontFace& face = FaceOf(pango_fc_font_get_pattern(PANGO_FC_FONT(font)), style);
            if (HasAll(face, text)) found = &face;
            // True ends the walk through the fontset, which leaves the first match in the search.
            return found != nullptr;
        },
        &search);
    g_object_unref(fonts);
    return search.found;
}

// A letter whose mark was found in another font stays where one glyph is both, or goes there when that font has them.
// Else both go to one that has them.
void KeepMarksWithLetters(std::u16string_view inText, const Font& inFont, std::vector<Item>& ioItems) {
    for (size_t i = 1; i < ioItems.size(); i++) {
        Item &before = ioItems[i - 1], &item = ioItems[i];
        UChar32 c;
        U16_GET(inText, 0, item.begin, inText.size(), c);
        if (!IsMark(c)) continue;
        // The stretch runs back to the letter, but not beyond the item before, and forward over
        // all marks that follow, even past the end of this item. With items 0-4 and 4-5 and a mark
        // at 4, it is 3-5.
        size_t letter = item.begin, end = item.begin;
        do U16_PREV(inText, 0, letter, c);
        while (letter > before.begin && IsMark(c));
        for (size_t next = end; next < inText.size(); end = next) {
            U16_NEXT(inText, next, inText.size(), c);
            if (!IsMark(c)) break;
        }
        const std::u16string_view both = inText.substr(letter, end - letter);
        if (before.face != item.face && HasAll(*before.face, Compose(both))) {
            // In the example the items become 0-5 and 5-5. The empty one goes, and the index steps
            // back so that the item now in its place is compared with the same one before.
            before.end = item.begin = std::min(end, item.end);
            if (item.begin == item.end) ioItems.erase(ioItems.begin() + ptrdiff_t(i--));
        } else if (HasAll(*item.face, both)) {
            // Here they become 0-3 and 3-5.
            before.end = item.begin = letter;
        } else if (const FontFace* face = FindFaceWith(both, inFont)) {
            // A copy, made before the erasing and inserting below, which invalidate the reference
            // to the item. Items wholly inside the stretch vanish, and one that reaches beyond it
            // loses its beginning. If no face is found, the items stay as they were.
            const Item joined{letter, end, face, item.script, item.level};
            before.end = letter;
            auto next = ioItems.begin() + ptrdiff_t(i);
            while (next != ioItems.end() && next->end <= end) next = ioItems.erase(next);
            if (next != ioItems.end()) next->begin = std::max(next->begin, end);
            ioItems.insert(next, joined);
        }
    }
}

} // namespace

void GlyphRun::Itemise(uint8_t inLevel, const Neighbours& inNeighbours) {
    // For a given level, Shape has already set the direction from whether it is odd.
    if (inLevel == kOwnOrder) fRightToLeft = BeginsRightToLeft(fText);
    std::u16string ordered = fText;
    if (inLevel != kOwnOrder) { // Pango needn't look for directions, which takes it the square of the isolates' count
        constexpr char16_t kFirstStrongIsolate = 0x2068, kLeftToRightIsolate = 0x2066, kRightToLeftIsolate = 0x2067;
        // Each isolate is one UTF-16 unit like the one it replaces, so offsets into the copy hold
        // for fText as well. Level 1 puts U+2067 there, level 2 U+2066.
        std::ranges::replace(ordered, kFirstStrongIsolate, inLevel & 1 ? kRightToLeftIsolate : kLeftToRightIsolate);
    }
    const std::string text = ToUTF8(ordered);
    GList* found =
        pango_itemize_with_base_dir(ContextFor(*fFont), fRightToLeft ? PANGO_DIRECTION_RTL : PANGO_DIRECTION_LTR,
                                    text.c_str(), 0, int(text.size()), nullptr, nullptr);
    std::vector<Item> items;
    size_t begin = 0;
    for (const GList* link = found; link; link = link->next) {
        const auto* item = static_cast<const PangoItem*>(link->data);
        const PangoAnalysis& analysis = item->analysis;
        size_t end = begin;
        // Pango counts characters, the run UTF-16 units: an item of two characters, one of them a
        // surrogate pair, moves the end by three.
        U16_FWD_N(fText, end, fText.size(), item->num_chars);
        const FontFace& face = PANGO_IS_FC_FONT(analysis.font)
                                   ? FaceOf(pango_fc_font_get_pattern(PANGO_FC_FONT(analysis.font)), fFont->Style())
                                   : fFont->Face();
        items.push_back({begin, end, &face, hb_glib_script_to_script(GUnicodeScript(analysis.script)),
                         inLevel == kOwnOrder ? analysis.level : inLevel});
        begin = end;
    }
    g_list_free_full(found, [](void* inItem) { pango_item_free(static_cast<PangoItem*>(inItem)); });
    KeepMarksWithLetters(fText, *fFont, items);
    for (const Item& item : items)
        for (size_t from = item.begin, to; from < item.end; from = to) {
            // The view ends with the item, so that no part reaches into the next one, which may
            // have another face or level.
            to = EndOfShapeable(std::u16string_view(fText).substr(0, item.end), from);
            ShapePart(*item.face, from, to, item.script, item.level, inNeighbours);
        }
    PlaceParts();
}

// Puts the parts side by side in the order in which they are seen.
void GlyphRun::PlaceParts() {
    std::vector<UBiDiLevel> levels;
    for (const Part& part : fParts) levels.push_back(part.level);
    std::vector<int32_t> order(levels.size());
    // Gives for each place from the left the index of the part that stands there: levels 0, 1, 1,
    // 0 give 0, 2, 1, 3.
    ubidi_reorderVisual(levels.data(), int32_t(levels.size()), order.data());

    fWidth = 0;
    for (int32_t index : order) {
        Part& part = fParts[size_t(index)];
        part.x = fWidth;
        fWidth += part.width;
        for (uint32_t i = part.firstGlyph; i < part.endGlyph; i++) fGlyphs[i].x += float(part.x);
        for (uint32_t i = part.begin; i < part.end; i++) fCarets[i] += float(part.x);
    }

    // Before text of a deeper level the caret stays at the end of what surrounds it.
    uint8_t level = fRightToLeft;
    // The place where the text so far ends: the left edge of a part from right to left, the right
    // edge of others. With a part of level 0 and width 10 before one of level 1 and width 6, the
    // caret between them goes from 16, where the second part begins, to 10.
    double place = fRightToLeft ? fWidth : 0;
    for (const Part& part : fParts) {
        if (level < part.level) fCarets[part.begin] = float(place);
        level = part.level;
        place = part.level & 1 ? part.x : part.x + part.width;
    }
    fCarets.back() = float(fRightToLeft ? 0 : fWidth);
}

} // namespace platform
