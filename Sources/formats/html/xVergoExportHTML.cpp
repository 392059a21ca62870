/*
 * Gives each paragraph and run of characters a numbered style class, made from a string of
 * declarations. That string is also the key under which the class is found, so formats that look
 * alike share one. The rules gather while classes are collected, and GetStyleSheet returns those
 * gathered so far: whoever wants all of them must have gone through the text before. Lists and
 * font elements stay open across calls, and two flags remember that. Tabs are measured on the laid
 * out line, which is kept for the next tab.
 */
#include "formats/html/xVergoExportHTML.h"

#include "Platform/text/FontFaces.h"
#include "formats/html/xVergoHTMLColours.h"
#include "layout/xVergoFont.h"

#include <algorithm>

// The string must match exactly, so declarations have to be written in the same order each time.
// The size already counts the new entry: with the prefix p, the first class is p1, the next p2.
// Entries of a map stay where they are, so the returned reference outlasts later insertions.
const std::string& xVergoHTMLClasses::GetName(const std::string& inDeclarations) {
    const auto [found, isNew] = fNames.try_emplace(inDeclarations);
    if (isNew) {
        found->second = fPrefix + std::to_string(fNames.size());
        fRules += "." + found->second + " {" + inDeclarations + "}\r\n";
    }
    return found->second;
}

// ---- Declarations ----

class HTMLDeclarations {
public:
    void WriteDeclaration(std::string_view inName, std::string_view inValue) {
        if (!text.empty()) text += "; ";
        ((text += inName) += ": ") += inValue;
    }
    // The unit is written for 0 as well, so callers who want no declaration for 0 must leave the
    // call out.
    void AddPoints(std::string_view inName, int32_t inPoints) {
        WriteDeclaration(inName, std::to_string(inPoints) + "pt");
    }
    // -1 stands for no colour. 0 is a colour here, and is written.
    void AddColour(std::string_view inName, int32_t inColour) {
        if (inColour != -1) WriteDeclaration(inName, FormatColor(inColour));
    }
    void AddFont(std::string inFamily, int32_t inSize) {
        // The name goes between single quotes and into a style element, and these characters could
        // end one or the other. Without the cast, bytes of UTF-8 above 127 would count as negative
        // where char is signed, and would be dropped as control characters. If nothing is left of
        // the name, only the size is written.
        std::erase_if(inFamily, [](char c) { return uint8_t(c) < ' ' || c == '\'' || c == '\\' || c == '<'; });
        if (!inFamily.empty()) WriteDeclaration("font-family", "'" + inFamily + "', " + platform::KindOfFont(inFamily));
        AddPoints("font-size", inSize);
    }

    std::string text;
};

static std::string GetBorderLine(const xVergoProperties& inProperties) {
    static constexpr std::string_view kLines[] = {"1px solid",  "2px solid",  "3px solid",    "1px dotted",
                                                  "2px dotted", "3px dotted", "3px double",   "4px double",
                                                  "6px double", "5px double", "0.25pt solid", "0.5pt solid"};
    // A negative style becomes a huge number by the cast, so one comparison catches both ends of
    // the range. Style 4 gives 2px dotted, while 12 and -1 give the first line.
    const auto style = size_t(inProperties.GetProperty(PROP_BORDER_STYLE));
    return std::string(kLines[style < std::size(kLines) ? style : 0]) + ' ' +
           FormatColor(inProperties.GetProperty(PROP_BORDER_COLOR));
}

// The top and bottom may come from either of two properties, but are written once. All sides share
// one line, colour and spacing, and a side that is off gets no padding either.
static void AddBorders(HTMLDeclarations& ioDeclarations, const xVergoProperties& inProperties) {
    const auto isOn = [&](int32_t id) { return inProperties.GetProperty(id) != 0; };
    const struct {
        const char *side, *padding;
        bool isOn;
    } sides[] = {{"border-left", "padding-left", isOn(PROP_BORDER_LEFT)},
                 {"border-right", "padding-right", isOn(PROP_BORDER_RIGHT)},
                 {"border-top", "padding-top", isOn(PROP_BORDER_TOP) || isOn(PROP_BORDER_EACH_TOP)},
                 {"border-bottom", "padding-bottom", isOn(PROP_BORDER_BOTTOM) || isOn(PROP_BORDER_EACH_BOTTOM)}};
    for (const auto& side : sides) {
        if (!side.isOn) continue;
        ioDeclarations.AddPoints(side.padding, inProperties.GetProperty(PROP_BORDER_SPACING));
        ioDeclarations.WriteDeclaration(side.side, GetBorderLine(inProperties));
    }
}

static void AddIndents(HTMLDeclarations& ioDeclarations, const xVergoProperties& inProperties, bool inMirrored) {
    int32_t left = inProperties.GetProperty(PROP_LEFT_INDENT), first = inProperties.GetProperty(PROP_FIRST_INDENT);
    // The exchange adds the first indent to the left one and leaves 0 behind, so no text-indent
    // follows. With a left indent of 36 and a first one of -18, the item gets a margin of 18.
    if (inProperties.GetProperty(PROP_BULLET)) left += std::exchange(first, 0); // browsers hang it before all lines
    const std::pair<const char*, int32_t> lengths[] = {
        {inMirrored ? "margin-right" : "margin-left", left},
        {inMirrored ? "margin-left" : "margin-right", inProperties.GetProperty(PROP_RIGHT_INDENT)},
        {"text-indent", first}};
    // Zeros are left out, since the style sheet sets the margins of p and ul to 0 and text-indent
    // starts as 0.
    for (const auto& [name, points] : lengths)
        if (points) ioDeclarations.AddPoints(name, points);
}

// With the font of its first characters, from which the height of its lines is taken.
static std::string GetParagraphDeclarations(const xVergoProperties& inProperties, bool inMirrored,
                                            const xVergoFontTable& inFonts, const std::string& inFamily) {
    static constexpr std::string_view kAlignments[] = {"left", "center", "right", "justify"};
    xVergoProperties line = inProperties;
    line.SetProperty(PROP_VERTICAL, 0); // whose characters are smaller than the line is high
    HTMLDeclarations css;
    // Left is 0 and isn't written, as the style sheet has it for p and ul. The mask keeps the
    // index within the four names.
    if (const int32_t alignment = inProperties.GetProperty(PROP_ALIGNMENT))
        css.WriteDeclaration("text-align", kAlignments[alignment & 3]);
    const int32_t size = inProperties.GetProperty(PROP_SIZE), spacing = inProperties.GetProperty(PROP_LINE_SPACING);
    char height[16];
    // Spacing counts in tenths of a line. A font of size 12 whose ascent and descent make 14 gives
    // 1.17 at spacing 10, and 1.75 at 15. Without a unit, the number is a factor of the font size,
    // which this class sets below.
    snprintf(height, sizeof height, "%.2f", xVergoFont(line, inFonts).GetAscentDescent() * spacing / 10.0 / size);
    css.WriteDeclaration("line-height", height);
    if (inMirrored) css.WriteDeclaration("direction", "rtl");
    AddIndents(css, inProperties, inMirrored);
    css.AddColour("background-color", inProperties.GetProperty(PROP_PARA_BACK_COLOR));
    AddBorders(css, inProperties);
    switch (inProperties.GetProperty(PROP_BULLET)) {
    case 0: break;
    case 'm': css.WriteDeclaration("list-style-type", "circle"); break;
    case 'n':
    case 'o': css.WriteDeclaration("list-style-type", "square"); break;
    default: css.WriteDeclaration("list-style-type", "disc");
    }
    css.AddFont(inFamily, size);
    return css.text;
}

static std::string GetCharacterDeclarations(const xVergoProperties& inProperties, const xVergoFontTable& inFonts,
                                            const std::string& inFamily) {
    const auto isOn = [&](int32_t id) { return inProperties.GetProperty(id) != 0; };
    HTMLDeclarations css;
    if (isOn(PROP_BOLD)) css.WriteDeclaration("font-weight", "bold");
    if (isOn(PROP_ITALIC)) css.WriteDeclaration("font-style", "italic");
    // Both lines must go into one declaration, because a second text-decoration would replace the
    // first.
    if (isOn(PROP_STRIKE) || isOn(PROP_UNDERLINE))
        css.WriteDeclaration("text-decoration", !isOn(PROP_UNDERLINE) ? "line-through"
                                                : isOn(PROP_STRIKE)   ? "line-through underline"
                                                                      : "underline");
    if (const int32_t script = inProperties.GetProperty(PROP_VERTICAL)) {
        css.WriteDeclaration("vertical-align", script == 1 ? "super" : "sub");
        css.WriteDeclaration("line-height", "0"); // the line keeps its height
    }
    if (const int32_t capitals = inProperties.GetProperty(PROP_CAPS))
        capitals == 1 ? css.WriteDeclaration("text-transform", "uppercase")
                      : css.WriteDeclaration("font-variant", "small-caps");
    // The size is asked of the font instead of PROP_SIZE, because raised and lowered characters
    // are smaller than that.
    css.AddFont(inFamily, xVergoFont(inProperties, inFonts).GetSize());
    // Colour 0 isn't written, so such characters take the colour of the element around them, which
    // in a link is that of the link.
    if (isOn(PROP_TEXT_COLOR)) css.AddColour("color", inProperties.GetProperty(PROP_TEXT_COLOR));
    css.AddColour("background-color", inProperties.GetProperty(PROP_BACK_COLOR));
    return css.text;
}

// ---- The page ----

std::string xVergoExportHTML::GetStyleSheet() const {
    // The fixed rules supply what the declarations leave out, such as left alignment and margins
    // of 0. Changing one of them changes all paragraphs that rely on it.
    HTMLDeclarations link, visited;
    link.AddColour("color", int32_t(fDocument.GetParams().linkColor1));
    visited.AddColour("color", int32_t(fDocument.GetParams().linkColor2));
    return "<style type=\"text/css\">\r\n"
           "p, ul {margin: 0; padding: 0; text-align: left; unicode-bidi: plaintext}\r\n"
           "ul {padding: 0 1.5em}\r\n" // where bullets hang
           ".tab {display: inline-block; white-space: nowrap}\r\n"
           "a:link {" +
           link.text + "}\r\na:visited {" + visited.text + "}\r\n" + fParagraphs.GetRules() + fCharacters.GetRules() +
           "</style>\r\n";
}

const std::string& xVergoExportHTML::CollectParagraphStyle() {
    return fParagraphs.GetName(
        GetParagraphDeclarations(fFormat.properties, IsMirrored(), fDocument.GetFonts(), GetFontFamily()));
}

const std::string& xVergoExportHTML::CollectFontStyle() {
    return fCharacters.GetName(GetCharacterDeclarations(fFormat.properties, fDocument.GetFonts(), GetFontFamily()));
}

void xVergoExportHTML::WriteParagraphStart(bool inOnNewPage) {
    // An item opens the list if none is open, and later items go on in it. Two items and a plain
    // paragraph give ul, li, li, the end of ul, and p. The page break is an attribute of its own,
    // so that the paragraph still shares its class with others.
    const bool isItem = fFormat.properties.GetProperty(PROP_BULLET) != 0;
    if (isItem && !std::exchange(fIsListOpen, true)) fOutput.WriteLine("<ul>");
    if (!isItem) CloseList();
    fOutput.WriteCode(isItem ? "<li" : "<p");
    fOutput.WriteCode(" class=\"" + CollectParagraphStyle() + '"');
    if (inOnNewPage) fOutput.WriteCode(" style=\"page-break-before: always\"");
    fOutput.WriteCode(">");
}

// The font element lies within the paragraph and has to end first. The flag still tells which kind
// of paragraph this was, so this must run before the next WriteParagraphStart or CloseList. The
// list itself stays open for another item.
void xVergoExportHTML::CloseParagraph() {
    CloseFont();
    fOutput.WriteLine(fIsListOpen ? "</li>" : "</p>");
}

void xVergoExportHTML::WriteFontStart() {
    // fWritten counts only while an element is open. After CloseFont, the same format needs a new
    // element, as in the next paragraph.
    if (fIsFontOpen && fWritten.HasCharactersOf(fFormat.properties)) return;
    CloseFont();
    fWritten = fFormat.properties;
    fIsFontOpen = true;
    fOutput.WriteCode("<font class=\"" + CollectFontStyle() + "\">");
}

void xVergoExportHTML::CloseFont() {
    if (std::exchange(fIsFontOpen, false)) fOutput.WriteCode("</font>");
}

// Does nothing when no list is open. EndBody calls it too, for a list at the end of the document.
void xVergoExportHTML::CloseList() {
    if (std::exchange(fIsListOpen, false)) fOutput.WriteLine("</ul>");
}

// Those of a field all have its place, one behind the other.
const xVergoPiece* xVergoExportHTML::FindNextTab(int32_t inPosition) {
    const auto isTab = [&](const xVergoPiece& piece) {
        return piece.kind == xVergoPiece::kTab && piece.position <= inPosition && piece.end > inPosition;
    };
    const std::span<const xVergoPiece> pieces = fTabLine ? fTabLine->GetPieces() : std::span<const xVergoPiece>();
    // The search goes on behind the last tab found. Two tabs of one field have the same position,
    // and would otherwise both give the first one's width.
    const auto found = std::find_if(pieces.begin() + ptrdiff_t(fTabLinePieces), pieces.end(), isTab);
    if (found == pieces.end()) return nullptr;
    // The result points into fTabLine, and is good until another line is measured.
    fTabLinePieces = size_t(found - pieces.begin()) + 1;
    return &*found;
}

// As wide as on the page. Readers without style sheets see as many spaces as fit into that.
void xVergoExportHTML::WriteTab(int32_t inPosition) {
    // Further tabs of a line are found in the layout that is already there. If that has none for
    // this place, the line is measured anew, and the count must return to 0 with it, as it
    // belonged to the old pieces.
    const xVergoPiece* tab = FindNextTab(inPosition);
    if (!tab) {
        const xVergoLines& lines = fDocument.GetArea(kBody).lines;
        fTabLine.emplace(lines.Measure(lines.FindLine(inPosition)));
        fTabLinePieces = 0;
        tab = FindNextTab(inPosition);
    }
    // The line has no piece for this tab, so there is no width to give.
    if (!tab) return fOutput.WriteString(u"    ");

    HTMLDeclarations css;
    char width[16];
    snprintf(width, sizeof width, "%.1fpt", tab->width);
    css.WriteDeclaration("width", width);
    // The border on the right is the bar, and the negative margin takes back one pixel of the room
    // it adds.
    if (tab->tab.kind == xVergoTab::kBar) {
        css.WriteDeclaration("border-right", GetBorderLine(fFormat.properties));
        css.WriteDeclaration("margin-right", "-1px");
    }
    fOutput.WriteCode("<span class=\"tab\" style=\"" + css.text + "\">");
    if (tab->run.Length() > 0) {
        fOutput.WriteString(tab->run.Text()); // its leaders
    } else {
        const xVergoFont font(fFormat.properties, fDocument.GetFonts());
        // At least 1, so that the division below holds for a font whose space has no width. A tab
        // of 36 points with spaces of 3.5 gets 10 of them, and a very narrow tab still gets one.
        const double space = std::max(font.MeasureChar(' '), 1.0);
        fOutput.WriteSpaces(std::max(int32_t(tab->width / space), 1));
    }
    fOutput.WriteCode("</span>");
}

void xVergoExportHTML::WritePictureStyle(int32_t inWidth, int32_t inHeight) {
    HTMLDeclarations css;
    css.AddPoints("width", inWidth);
    css.AddPoints("height", inHeight);
    fOutput.WriteCode(" style=\"" + css.text + '"');
}
