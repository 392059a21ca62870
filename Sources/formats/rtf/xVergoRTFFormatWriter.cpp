// How the writer of RTF gives the formatting of characters, paragraphs and style sheets.
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoRTFWords.h"

using enum xVergoRTFMeaning;

// ---- Colours ----

xVergoRTFColours::xVergoRTFColours() {
    // Those that people choose from; other programs offer them, too.
    static constexpr int32_t kUsual[] = {0x000000, 0xFF9933, 0xFF0000, 0x00E6FF, 0x19CC00, 0x0099FF,
                                         0x0000FF, 0xFF00CC, 0xFFFFFF, 0xFFE6B3, 0xCCFFFF, 0xB3FFB3,
                                         0xA6D9FF, 0xB3B3FF, 0xFFC0FF, 0xCCCCCC, 0x999999, 0x666666};
    // The group stays open, as GetIndex adds entries while the document is written. The empty
    // first entry is number 0, the automatic colour; the usual ones get 1 to 18, white for
    // instance 9.
    fTable.OpenGroup("colortbl");
    fTable.WriteCode(";");
    for (const int32_t colour : kUsual) GetIndex(colour);
}

// Gives a colour's number in the table and writes its entry the first time. Numbers follow the
// order of the entries, so nothing else may write entries into fTable. -1, no colour, is the empty
// entry 0.
int32_t xVergoRTFColours::GetIndex(int32_t inColour) {
    if (inColour == -1) return 0;
    const auto [entry, isNew] = fIndexes.try_emplace(inColour, int32_t(fIndexes.size()) + 1);
    if (isNew) WriteColorEntry(inColour);
    return entry->second;
}

// Red is in the lowest byte: 0xFF9933 becomes red 51, green 153, blue 255.
void xVergoRTFColours::WriteColorEntry(int32_t inColour) {
    fTable.WriteControlWordNumber("red", inColour & 0xFF);
    fTable.WriteControlWordNumber("green", inColour >> 8 & 0xFF);
    fTable.WriteControlWordNumber("blue", inColour >> 16 & 0xFF);
    fTable.WriteCode(";");
}

// ---- Properties ----

void xVergoExportRTF::WriteCharacterProperties(bool inAll) {
    // Without inAll just the differences from fWritten are given, so fWritten must hold what the
    // output last said. Whoever starts from an unknown state has to ask for all.
    for (int32_t id = 0; id < kCharacterProperties; id++) {
        const int32_t value = fFormat.properties.GetProperty(id);
        if (inAll || value != fWritten.GetProperty(id)) WriteProperty(id, value);
    }
    fWritten = fFormat.properties;
    fCharactersChanged = false;
}

// Arabic and Hebrew letters have a look of their own for others.
void xVergoExportRTF::WriteRightToLeftProperty(int32_t inID, int32_t inValue) {
    // Font, size, bold and italic are said a second time for letters from right to left; other
    // properties have no such word and write nothing. Size 12 gives afs24, font 3 gives af2.
    const std::string_view word = inID == PROP_FONT     ? "af" // of numbers among them, too
                                  : inID == PROP_SIZE   ? "afs"
                                  : inID == PROP_BOLD   ? "ab"
                                  : inID == PROP_ITALIC ? "ai"
                                                        : "";
    if (word.empty()) return;
    fOutput.WriteControlWord("rtlch");
    fOutput.WriteControlWordNumber(word, inID == PROP_FONT ? inValue - 1 : inID == PROP_SIZE ? 2 * inValue : inValue);
    // Turns back to letters from left to right, so that the words that follow concern those again.
    fOutput.WriteControlWord("ltrch");
}

void xVergoExportRTF::WriteProperty(int32_t inID, int32_t inValue) {
    if (fMayTurn) WriteRightToLeftProperty(inID, inValue);
    switch (inID) {
    case PROP_CAPS: // two words, of which one may be on
        // What is off is said before what is on. For 1, scaps0 comes before the word for 1; for 2,
        // caps0 comes before the word for 2; for 0, both are turned off and nothing follows.
        if (inValue != 1) fOutput.WriteControlWordNumber("caps", 0);
        if (inValue != 2) fOutput.WriteControlWordNumber("scaps", 0);
        [[fallthrough]];
    case PROP_BOLD:
    case PROP_ITALIC:
    case PROP_SHADOW:
    case PROP_STRIKE:
    case PROP_UNDERLINE:
    case PROP_VERTICAL: {
        // A value with a word of its own is given by that. Where 0 has none, the word for 1 gets
        // the number 0, as in b0. Other values without a word are left out.
        const std::string_view word = GetRTFWord(kCharacterProperty, int16_t(inID), inValue);
        if (!word.empty())
            fOutput.WriteControlWord(word);
        else if (inValue == 0 && inID != PROP_CAPS)
            fOutput.WriteControlWordNumber(GetRTFWord(kCharacterProperty, int16_t(inID), 1), 0);
        break;
    }
    // Fonts count from 1 in the document and from 0 in RTF.
    case PROP_FONT: fOutput.WriteControlWordNumber("f", inValue - 1); break;
    // RTF has half points, so 12 becomes 24.
    case PROP_SIZE: fOutput.WriteControlWordNumber("fs", 2 * inValue); break;
    case PROP_TEXT_COLOR: fOutput.WriteControlWordNumber("cf", fColours.GetIndex(inValue)); break;
    case PROP_BACK_COLOR: fOutput.WriteControlWordNumber("chcbpat", fColours.GetIndex(inValue)); break;
    case PROP_UNDERLINE_COLOR: fOutput.WriteControlWordNumber("ulc", fColours.GetIndex(inValue)); break;

    case PROP_ALIGNMENT: fOutput.WriteControlWord(GetRTFWord(kParagraphProperty, PROP_ALIGNMENT, inValue)); break;
    case PROP_LINE_SPACING:
        // The value is in tenths of a line, and 240 is a single line once slmult1 makes it a
        // multiple: 10 gives 240, 15 gives 360.
        fOutput.WriteControlWordNumber("sl", 24 * inValue);
        fOutput.WriteControlWordNumber("slmult", 1);
        break;
    case PROP_LEFT_INDENT: fOutput.WriteLength("li", inValue); break;
    case PROP_FIRST_INDENT: fOutput.WriteLength("fi", inValue); break;
    case PROP_RIGHT_INDENT: fOutput.WriteLength("ri", inValue); break;
    case PROP_PARA_BACK_COLOR:
        if (inValue != -1) fOutput.WriteControlWordNumber("cbpat", fColours.GetIndex(inValue));
        break;
    // Borders have no case here and pass by silently; WriteBorders gives them, since a side and
    // its style have to stand together.
    default: break;
    }
}

// ---- Paragraphs ----

void xVergoExportRTF::WriteBorder(std::string_view inSide, const xVergoProperties& inProperties) {
    // The place in kStyles is the value of PROP_BORDER_STYLE, so the order is fixed. The reader's
    // GetBorderStyle finds plain and dotted styles again by these widths: a plain line of 40 is
    // style 1, one of 5 is style 10.
    struct Style {
        std::string_view words;
        int32_t width; // in twips
    };
    // Who doesn't know three lines draws two.
    static constexpr Style kStyles[] = {{"brdrs", 20},      {"brdrs", 40},      {"brdrs", 60},
                                        {"brdrdot", 20},    {"brdrdot", 40},    {"brdrdot", 60},
                                        {"brdrdb", 20},     {"brdrtnthsg", 30}, {"brdrdb\\brdrtnthtnsg", 30},
                                        {"brdrthtnsg", 30}, {"brdrs", 5},       {"brdrs", 10}};
    const auto style = size_t(inProperties.GetProperty(PROP_BORDER_STYLE));
    // A style outside the table, or a negative one, which turns into a huge size_t, is drawn as
    // the first.
    const auto& [words, width] = kStyles[style < std::size(kStyles) ? style : 0];
    // The side comes first, as the words after it describe the side named last.
    fOutput.WriteControlWord(inSide);
    fOutput.WriteControlWord(words);
    fOutput.WriteControlWordNumber("brdrw", width);
    fOutput.WriteLength("brsp", inProperties.GetProperty(PROP_BORDER_SPACING));
    fOutput.WriteControlWordNumber("brdrcf", fColours.GetIndex(inProperties.GetProperty(PROP_BORDER_COLOR)));
}

void xVergoExportRTF::WriteBorders(const xVergoProperties& inProperties, const xVergoPropertiesStates& inWhich) {
    // A side must be among the properties asked for and be switched on.
    const auto isOn = [&](int32_t id) { return inWhich[id] && inProperties.GetProperty(id) != 0; };
    // Lines around the whole and lines of each paragraph become the same top and bottom in RTF;
    // joined here, they are written once.
    const bool top = isOn(PROP_BORDER_TOP) || isOn(PROP_BORDER_EACH_TOP);
    const bool bottom = isOn(PROP_BORDER_BOTTOM) || isOn(PROP_BORDER_EACH_BOTTOM);
    if (isOn(PROP_BORDER_LEFT)) WriteBorder("brdrl", inProperties);
    if (isOn(PROP_BORDER_RIGHT)) WriteBorder("brdrr", inProperties);
    if (top) WriteBorder("brdrt", inProperties);
    if (bottom) WriteBorder("brdrb", inProperties);
}

void xVergoExportRTF::WriteParagraphProperties(const xVergoFormat& inFormat, const xVergoPropertiesStates& inWhich) {
    const xVergoProperties& properties = inFormat.properties;
    // Style sheets pass the properties that they give, so the others aren't written as if the
    // style had set them.
    for (int32_t id = kFirstParagraphProperty; id < PROP_BORDER_COLOR; id++)
        if (inWhich[id]) WriteProperty(id, properties.GetProperty(id));
    WriteBorders(properties, inWhich);
    if (!inWhich[PROP_TAB]) return;
    // A word of this program's own; other readers pass over control words that they don't know.
    if (const int32_t ofCell = inFormat.tabs.GetTabsOfCell()) fOutput.WriteControlWordNumber("vergorow", ofCell);
    for (const xVergoTab& tab : inFormat.tabs.GetTabs()) WriteTabStop(tab);
}

void xVergoExportRTF::WriteTabStop(const xVergoTab& inTab) {
    // Kind and leader have to stand before the position they belong to. An empty word means that
    // there is nothing to say.
    for (const std::string_view word : {GetRTFWord(kTabKind, 0, inTab.kind), GetRTFWord(kTabLeader, 0, inTab.leader)})
        if (!word.empty()) fOutput.WriteControlWord(word);
    const bool isBar = inTab.kind == xVergoTab::kBar;
    if (isBar) fOutput.WriteLength("tb", inTab.position);
    // A bar is written twice, as a bar and as a stop kBehindRTFBar twips behind it. By that
    // distance, AddTabStop in the reader knows the two as one.
    fOutput.WriteControlWordNumber("tx", inTab.position * kTwips + (isBar ? kBehindRTFBar : 0));
}

// ---- Style sheets ----

void xVergoExportRTF::WriteStyleSheet(int16_t inID, const xVergoStyleSheet& inStyleSheet) {
    fOutput.OpenGroup();
    // Character styles are marked as optional, so readers without them skip the group rather than
    // take its name for text.
    fOutput.WriteControlWordNumber(inStyleSheet.isParagraph ? "s" : "*\\cs", inID);
    if (inStyleSheet.isParagraph) {
        fOutput.WriteControlWord("sb0\\sa0"); // others give space to styles whose names they know
        WriteParagraphProperties(inStyleSheet.format, inStyleSheet.states);
    }
    for (int32_t id = 0; id < kCharacterProperties; id++)
        if (inStyleSheet.Gives(id)) WriteProperty(id, inStyleSheet.format.properties.GetProperty(id));
    oldpack::VStr<255> name;
    fDocument.GetStyleSheets().GetStyleSheetName(inID, name, false);
    // The semicolon ends the name, as RTF wants it in a style sheet.
    fOutput.WriteString(name.CreateCFString() + u';');
    fOutput.CloseGroup();
}

void xVergoExportRTF::WriteStyleSheets() {
    fOutput.OpenGroup("stylesheet");
    for (const int16_t id : fDocument.GetStyleSheets().GetStyleSheetList()) {
        xVergoStyleSheet styleSheet;
        // A style that can't be loaded gets no entry, and isn't noted in fParagraphStyles either.
        if (!fDocument.GetStyleSheets().LoadResource(id, styleSheet)) continue;
        WriteStyleSheet(id, styleSheet);
        if (styleSheet.isParagraph) fParagraphStyles.insert(id);
    }
    fOutput.CloseGroup();
}
