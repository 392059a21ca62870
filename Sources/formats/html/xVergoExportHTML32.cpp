/*
 * Writes the look of a document as nested tags. Three stacks hold what is open: blocks such as
 * lists, indents and tables, in them the paragraph, and in that the tags of the characters.
 * Methods say which tags they want and Nest writes the difference, so neighbours that want the
 * same blocks share them. An inner stack must be empty before an outer one changes, or the tags
 * would overlap.
 */
#include "formats/html/xVergoExportHTML32.h"

#include "Platform/text/FontFaces.h"
#include "Platform/text/Unicode.h"
#include "formats/html/xVergoHTMLColours.h"
#include "formats/html/xVergoHTMLElements.h"
#include "system/VIntlMgr.h"

#include <algorithm>

void xVergoExportHTML32::WriteTag(const std::string& inTag, bool inOpening) {
    // An end tag has the name alone: what opened as td with an alignment closes as td. Without a
    // space, find gives npos and the whole string is taken.
    fOutput.WriteCode(inOpening ? '<' + inTag + '>' : "</" + inTag.substr(0, inTag.find(' ')) + '>');
}

// Keeps the common beginning, closes the rest from the innermost out, then opens what is new. From
// dl, dd, ul to dl, dd, dl, dd, it closes ul and opens the second pair. Attributes count in the
// comparison, and an empty list closes everything.
void xVergoExportHTML32::Nest(Tags& ioOpen, const Tags& inWanted) {
    const auto same = size_t(std::ranges::mismatch(ioOpen, inWanted).in1 - ioOpen.begin());
    for (; ioOpen.size() > same; ioOpen.pop_back()) WriteTag(ioOpen.back(), false);
    for (size_t i = same; i < inWanted.size(); i++) {
        WriteTag(inWanted[i], true);
        ioOpen.push_back(inWanted[i]);
    }
}

static std::string GetBackground(int32_t inColour) { // for tags that have no attribute of their own for it
    return inColour == -1 ? std::string() : " style=\"background: " + FormatColor(inColour) + '"';
}

// ---- Paragraphs ----

bool xVergoExportHTML32::IsFramed() const {
    // Three of the four sides are enough. A side counts once, even when both of its properties are
    // set.
    constexpr std::pair<int32_t, int32_t> sides[] = {{PROP_BORDER_LEFT, PROP_BORDER_LEFT},
                                                     {PROP_BORDER_RIGHT, PROP_BORDER_RIGHT},
                                                     {PROP_BORDER_TOP, PROP_BORDER_EACH_TOP},
                                                     {PROP_BORDER_BOTTOM, PROP_BORDER_EACH_BOTTOM}};
    const auto has = [&](int32_t id) { return fFormat.properties.GetProperty(id) != 0; };
    return std::ranges::count_if(sides, [&](auto& side) { return has(side.first) || has(side.second); }) >= 3;
}

void xVergoExportHTML32::WriteParagraphStart(bool) {
    fTabCount = 0;
    constexpr int32_t indent = 37; // as browsers indent lists and descriptions
    const int32_t bullet = fFormat.properties.GetProperty(PROP_BULLET);
    // An indent of 80 gives two levels, or one for an item, since its list indents by itself. For
    // an item without an indent this is -1, and the loop doesn't run.
    const int32_t depth = fFormat.properties.GetProperty(PROP_LEFT_INDENT) / indent - (bullet != 0);
    Tags blocks;
    for (int32_t i = 0; i < depth; i++) blocks.insert(blocks.end(), {"dl", "dd"});
    // A frame goes before a bullet: a framed item becomes a row of a table, not part of a list.
    if (IsFramed())
        blocks.emplace_back("table width=\"100%\" border=\"1\" cellspacing=\"0\" cellpadding=\"0\"");
    else if (bullet)
        blocks.emplace_back("ul");
    // Framed paragraphs of the same depth that follow each other want the same blocks, so they
    // become rows of one table.
    Nest(fBlocks, blocks);

    const int32_t alignment = fFormat.properties.GetProperty(PROP_ALIGNMENT);
    const std::string align = alignment == 1 ? " align=\"center\"" : alignment == 2 ? " align=\"right\"" : "";
    const int32_t shade = fFormat.properties.GetProperty(PROP_PARA_BACK_COLOR);
    const char* type = bullet == 'm' ? "circle" : bullet == 'o' ? "square" : "disc";
    if (IsFramed()) {
        const int32_t border = fFormat.properties.GetProperty(PROP_BORDER_COLOR);
        const std::string background = shade == -1 ? "" : " bgcolor=\"" + FormatColor(shade) + '"';
        Nest(fParagraph, {"tr" + background + " bordercolor=\"" + FormatColor(border) + '"', "td" + align});
    } else if (bullet)
        Nest(fParagraph, {std::string("li type=\"") + type + '"' + GetBackground(shade)});
    else
        Nest(fParagraph, {"p" + align + GetBackground(shade)});
}

// Characters close before the paragraph around them. The blocks stay open, for the next paragraph
// to keep or close.
void xVergoExportHTML32::CloseParagraph() {
    Nest(fCharacters, {});
    Nest(fParagraph, {});
    fWritten.Reset();
    fOutput.WriteLine("");
}

// ---- Characters ----

xVergoExportHTML32::Tags xVergoExportHTML32::GetCharacterTags() const {
    constexpr int32_t usualSize = 3;
    const xVergoProperties& properties = fFormat.properties;
    xVergoHTMLOutput font(true);
    if (const std::string family = GetFontFamily(); !family.empty() && family != "Times")
        font.WriteAttribute("face", platform::ToUTF16(family + ", " + platform::KindOfFont(family)));
    // Size 3 is what browsers use without a font tag, so it needs no attribute.
    if (const int32_t size = GetHTMLSizeOf(properties.GetProperty(PROP_SIZE)); size != usualSize)
        font.WriteNumberAttribute("size", size);
    if (const int32_t colour = properties.GetProperty(PROP_TEXT_COLOR))
        font.WriteAttribute("color", platform::ToUTF16(FormatColor(colour)));

    Tags tags;
    // The font tag is left out when none of its attributes differs from the usual.
    if (!font.GetCode().empty()) tags.push_back("font" + font.GetCode());
    if (const int32_t shade = properties.GetProperty(PROP_BACK_COLOR); shade != -1)
        tags.push_back("span" + GetBackground(shade));
    // The order decides what Nest can keep. From bold italic to bold, only i closes; from bold
    // italic to italic, both close and i opens again.
    static constexpr std::pair<int32_t, const char*> kTags[] = {
        {PROP_BOLD, "b"}, {PROP_ITALIC, "i"}, {PROP_STRIKE, "strike"}, {PROP_UNDERLINE, "u"}};
    for (const auto& [id, tag] : kTags)
        if (properties.GetProperty(id)) tags.emplace_back(tag);
    if (const int32_t script = properties.GetProperty(PROP_VERTICAL)) tags.emplace_back(script == 1 ? "sup" : "sub");
    return tags;
}

void xVergoExportHTML32::WriteFontStart() {
    // The stack is empty after a paragraph or cell has ended, and then tags have to be opened
    // again even for the same format.
    if (!fCharacters.empty() && fWritten.HasCharactersOf(fFormat.properties)) return;
    fWritten = fFormat.properties;
    Nest(fCharacters, GetCharacterTags());
}

void xVergoExportHTML32::WriteText(std::u16string_view inText) {
    std::u16string text(inText);
    // There is no style for capitals here, so the letters themselves change, for small capitals
    // too.
    if (fFormat.properties.GetProperty(PROP_CAPS)) oldpack::gIntl->ToUpperCase(text.data(), int32_t(text.size()));
    fOutput.WriteString(text);
}

void xVergoExportHTML32::WriteTab(int32_t) {
    if (!IsFramed()) return fOutput.WriteString(u" ");
    const int32_t tabsOfCell = fFormat.tabs.GetTabsOfCell(), tab = fTabCount++;
    // With two tabs to a cell, tabs 0, 1 and 3 write nothing, and 2 and 4 start cells. With 0,
    // each tab starts one.
    if (tabsOfCell && (tab == 0 || tab % tabsOfCell != 0)) return; // it leads to the first cell, or to where one ends
    // Nest changes fParagraph, so the row is copied first. Going back to tr alone closes the cell,
    // and asking for the whole row opens one with the same attributes. The characters' tags close
    // before, and WriteFontStart opens them again.
    const Tags row = fParagraph;
    Nest(fCharacters, {});
    Nest(fParagraph, {row.front()});
    Nest(fParagraph, row);
}
