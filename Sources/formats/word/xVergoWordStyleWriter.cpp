/*
 * Turns the document's style sheets into Word styles and writes Word's table of them. The
 * constructor resolves them all at once, "Normal" first, because the others start as copies of it.
 * GetStyle then hands out the entries and MakeTable writes the same map, so a style number put
 * into text names the right slot of the table.
 */
#include "formats/word/xVergoWordStyleWriter.h"

#include "formats/word/xVergoWordBytes.h"
#include "formats/word/xVergoWordFormat.h"
#include "formats/word/xVergoWordLookWriter.h"

using namespace oldpack;

constexpr int32_t kNormal = xVergoStyleSheets::kDefault;
// A style number has 12 bits of a 16-bit word, and 0xFFF there stands for no base, so 4094 is the
// last usable one.
constexpr uint16_t kDefaultCharacterStyle = 10, kFirstOwnStyle = 15, kLastStyle = 4094;

// What Word takes for what no style says.
static xVergoProperties GetWordDefaults() {
    xVergoProperties properties;
    // Fonts count from 1, so 0 equals none of them and the font of "Normal" is written as a
    // change.
    properties.SetProperty(PROP_FONT, 0); // differs for scripts
    properties.SetProperty(PROP_SIZE, 10);
    return properties;
}

xVergoPropertiesStates FindChanges(const xVergoProperties& inFrom, const xVergoProperties& inTo) {
    xVergoPropertiesStates changes;
    for (int32_t id = 0; id < kEndOfParagraphProperties; id++)
        changes[id] = inFrom.GetProperty(id) != inTo.GetProperty(id);
    return changes;
}

xVergoWordStyleWriter::xVergoWordStyleWriter(const xVergoDocument& inDocument) : fDocument(inDocument) {
    const xVergoStyleSheets& styleSheets = inDocument.GetStyleSheets();
    xVergoStyleSheet styleSheet;
    // The entry is made even if loading fails, since GetStyle falls back on it.
    xVergoWordStyle& normal = fStyles[kNormal];
    if (styleSheets.LoadResource(kNormal, styleSheet)) normal.format = styleSheet.format;

    uint16_t number = kFirstOwnStyle;
    for (const int16_t id : styleSheets.GetStyleSheetList()) {
        styleSheet.Init();
        // A sheet that fails to load uses up no number: if the second of three fails, the others
        // get 15 and 16.
        if (id == kNormal || number > kLastStyle || !styleSheets.LoadResource(id, styleSheet)) continue;
        xVergoWordStyle& style = fStyles[id];
        style.number = number++;
        style.isParagraph = styleSheet.isParagraph;
        style.format = normal.format;
        for (int32_t property = 0; property < kEndOfParagraphProperties; property++) {
            // Kept even where the value equals that of "Normal", because a character style must
            // win over whatever paragraph it lies in.
            style.gives[property] = styleSheet.Gives(property);
            if (style.gives[property])
                style.format.properties.SetProperty(property, styleSheet.format.properties.GetProperty(property));
        }
        if (styleSheet.Gives(PROP_TAB)) style.format.tabs = styleSheet.format.tabs;
    }
}

// The map doesn't change after construction, so the reference stays good as long as the writer
// does.
const xVergoWordStyle& xVergoWordStyleWriter::GetStyle(int32_t inID) const {
    const auto found = fStyles.find(inID);
    return found == fStyles.end() ? fStyles.at(kNormal) : found->second;
}

// ---- The table ----

static void WriteStyleHead(xVergoWordBytes& ioData, uint32_t inKind, bool inIsParagraph, uint32_t inBase,
                           uint32_t inNext, std::u16string_view inName) {
    constexpr uint32_t hasFormatting = 0x4000, checkHeights = 0x2000;
    ioData.Word(inKind | hasFormatting | (inIsParagraph ? checkHeights : 0));
    // Paragraph style 15 built on 0 gives 0x0001 here and 0x00F2 in the next word.
    ioData.Word((inIsParagraph ? 1 : 2) | inBase << 4);
    ioData.Word((inIsParagraph ? 2 : 1) | inNext << 4);
    ioData.Word(0); // its size, which is known later
    ioData.Word(0);
    ioData.Word(uint32_t(inName.size()));
    ioData.Text(inName);
    ioData.Word(0);
}

static std::string TakeStyle(xVergoWordBytes& ioData) {
    constexpr size_t size = 6;
    // Three words lie before the size, hence byte 6.
    ioData.PutWord(size, ioData.GetSize());
    return ioData.Take();
}

constexpr uint32_t kNoBase = 0xFFF;

std::string xVergoWordStyleWriter::MakeStyle(int32_t inID, const xVergoWordStyle& inStyle) const {
    constexpr uint32_t usersOwn = 4094;
    VStr<255> name;
    fDocument.GetStyleSheets().GetStyleSheetName(int16_t(inID), name, false);
    const bool isNormal = inID == kNormal;
    const xVergoFormat& normal = GetStyle(kNormal).format;
    const xVergoProperties& properties = inStyle.format.properties;
    const xVergoProperties base = isNormal ? GetWordDefaults() : normal.properties;

    xVergoWordBytes data;
    WriteStyleHead(data, isNormal ? 0 : usersOwn, inStyle.isParagraph, isNormal || !inStyle.isParagraph ? kNoBase : 0,
                   inStyle.number, name.CreateCFString());
    const auto putFormatting = [&](const std::string& formatting) {
        data.Data(formatting);
        data.Align(2);
    };
    // A character style has no base here, so it lists what it sets itself instead of differences.
    const xVergoPropertiesStates changes = inStyle.isParagraph ? FindChanges(base, properties) : inStyle.gives;
    if (inStyle.isParagraph) {
        const std::string paragraph = BuildPapGrpprl(inStyle.format, changes, isNormal ? xVergoTabs() : normal.tabs);
        // Counts the style number but not the padding: 5 bytes of formatting give 7, though 8
        // follow.
        data.Word(uint32_t(paragraph.size() + 2));
        data.Word(inStyle.number);
        putFormatting(paragraph);
    }
    std::string characters = BuildChpGrpprl(properties, changes);
    if (constexpr uint16_t none = 0x0400; isNormal && fDocument.GetParams().language != none) {
        xVergoWordBytes language;
        language.Word(kSprmLanguage);
        language.Word(fDocument.GetParams().language);
        characters += language.GetData();
    }
    data.Word(uint32_t(characters.size()));
    putFormatting(characters);
    return TakeStyle(data);
}

std::string xVergoWordStyleWriter::MakeTable() const {
    std::map<uint16_t, std::string> styles;
    for (const auto& [id, style] : fStyles) styles[style.number] = MakeStyle(id, style);
    xVergoWordBytes plain;
    WriteStyleHead(plain, 65, false, kNoBase, kDefaultCharacterStyle, u"Default Paragraph Font");
    plain.Word(0);
    styles[kDefaultCharacterStyle] = TakeStyle(plain);

    xVergoWordBytes data;
    // The slots are written without gaps up to the highest number. With styles at 0, 10 and 15
    // there are 16, and the 13 unused ones are just a size of 0.
    const uint32_t count = styles.rbegin()->first + 1u;
    const uint32_t defaultFont = uint32_t(GetStyle(kNormal).format.properties.GetProperty(PROP_FONT) - 1);
    // The first value is the size of the rest: 9 words make 18 bytes.
    for (const uint32_t value :
         {18u, count, 10u, 1u, 91u, uint32_t(kFirstOwnStyle), 2u, defaultFont, defaultFont, defaultFont})
        data.Word(value);
    for (uint16_t number = 0; number < count; number++) {
        const auto style = styles.find(number);
        data.Word(style == styles.end() ? 0 : uint32_t(style->second.size()));
        if (style != styles.end()) data.Data(style->second);
    }
    return data.Take();
}
