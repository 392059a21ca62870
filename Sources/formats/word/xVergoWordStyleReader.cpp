/*
 * Reads a document's fonts and style sheets, and answers questions about them by the document's
 * own numbers. Every stored style becomes a finished one: a copy of its base with its own changes
 * applied, where bases are resolved first, wherever they stand. Style 0, if it is there, then
 * becomes the default. For character styles it is also worked out which properties they set, and
 * ApplyStyle can replay their changes over text that already has a look.
 */
#include "formats/word/xVergoWordFormatting.h"

#include "Platform/text/FontFaces.h"
#include "core/VString.h"
#include "formats/word/xVergoWordData.h"
#include "formats/xVergoCharset.h"
#include "system/VSystem.h"

#include <algorithm>

constexpr int32_t kMostBases = 20;   // that a style builds on, one on the other
constexpr size_t kMostStyles = 4094; // their numbers have 12 bits

static std::u16string DecodeName(std::string_view inBytes, bool inIsMac) {
    // Made at the first call and kept for the later ones.
    static const xVergoCharset western(1252), mac(kMacCodePage);
    std::u16string text;
    (inIsMac ? mac : western).Append(inBytes, text);
    return text;
}

xVergoWordFormatting::xVergoWordFormatting(const xVergoWordFile& inFile, const xVergoWordLists& inLists,
                                           xVergoFontTable& ioFonts)
    : fFile(inFile), fLists(inLists), fDocumentFonts(ioFonts) {
    ReadFonts();
    ReadStyles();
}

xVergoWordFormatting::~xVergoWordFormatting() = default;

// ---- Fonts ----

// Fonts of symbols are known without being installed.
static bool IsKnown(const std::u16string& inName) {
    return platform::SymbolsOf(inName) ||
           oldpack::gSystem->GetFontNames().Find(oldpack::VStr<63>(std::u16string_view(inName))) > 0;
}

void xVergoWordFormatting::ReadFonts() {
    constexpr size_t signature = 34; // only in newer files
    constexpr uint16_t isExtended = 0xFFFF;
    std::string_view part = fFile.GetPart(kWordFonts);
    const bool isWide = fFile.IsWord97();
    const auto count = TakeWordNumber<uint16_t>(part);
    if (isWide) TakeWordNumber<uint16_t>(part);
    if (isWide && count == isExtended) TakeWordNumber<uint16_t>(part);
    // The count read above does not bound the loop; the entries run to the end of the part.
    while (!part.empty()) {
        const size_t size = uint8_t(part[0]);
        // Cut to its own size, so that a damaged entry cannot read into the next.
        std::string_view entry = part.substr(1, size);
        // Takes the byte of the size too, so the loop moves on even when an entry is empty. Such
        // an entry still gets a place in fFonts, as fonts are found by their order.
        TakeWordBytes(part, size + 1);
        constexpr size_t beforeCharset = 3;
        TakeWordBytes(entry, beforeCharset);
        Font font;
        font.codePage = GetFontCodePage(TakeWordNumber<uint8_t>(entry));
        const size_t alternate = TakeWordNumber<uint8_t>(entry);
        if (isWide) TakeWordBytes(entry, signature);
        const std::u16string names =
            isWide ? TakeWordText(entry, entry.size() / 2) : DecodeName(entry, fFile.HasMacCharacters());
        font.name = names.substr(0, names.find(u'\0'));
        // The entry may hold a second name behind a zero, and alternate is where it begins, in
        // characters. With "Abc", a zero and "De", it is 4. The second name is used if the first
        // is not known here.
        if (alternate > 0 && alternate < names.size() && !IsKnown(font.name))
            if (std::u16string other = names.substr(alternate, names.find(u'\0', alternate) - alternate);
                !other.empty())
                font.name = std::move(other);
        // Asked once the name is settled, since the alternate may be a font of symbols where the
        // first was not.
        font.hasSymbols = platform::SymbolsOf(font.name);
        if (font.hasSymbols) font.codePage = kSymbolCodePage; // whether it is said or not
        fFonts.push_back(std::move(font));
    }
}

int32_t xVergoWordFormatting::FontNumberOfFtc(int32_t inFont) const {
    // Font 1 stands in for numbers out of range and for fonts without a name.
    if (inFont < 0 || size_t(inFont) >= fFonts.size() || fFonts[size_t(inFont)].name.empty()) return 1;
    const Font& font = fFonts[size_t(inFont)];
    // Looked up at the first use and kept, with 0 for not yet known.
    if (!font.number) font.number = fDocumentFonts.GetFontNumber(oldpack::VStr<63>(std::u16string_view(font.name)));
    return font.number;
}

int32_t xVergoWordFormatting::GetCodePage(int32_t inFont) const {
    const int32_t codePage =
        inFont >= 0 && size_t(inFont) < fFonts.size() ? fFonts[size_t(inFont)].codePage : kAnsiCodePage;
    // Fonts with a character set of their own keep it, even in files with Mac characters.
    return codePage == kAnsiCodePage && fFile.HasMacCharacters() ? kMacCodePage : codePage;
}

bool xVergoWordFormatting::HasSymbols(int32_t inFont) const {
    return inFont >= 0 && size_t(inFont) < fFonts.size() && fFonts[size_t(inFont)].hasSymbols;
}

std::u16string_view xVergoWordFormatting::GetFontName(int32_t inFont) const {
    return inFont >= 0 && size_t(inFont) < fFonts.size() ? std::u16string_view(fFonts[size_t(inFont)].name) : u"";
}

int32_t xVergoWordFormatting::FindFont(std::u16string_view inName) const {
    const auto font = std::ranges::find(fFonts, inName, &Font::name);
    // Compares the name that ReadFonts settled on, which may be the alternate. The other methods
    // take -1 as a font that is not there.
    return font == fFonts.end() ? -1 : int32_t(font - fFonts.begin());
}

// ---- Style sheets ----

struct xVergoWordFormatting::Source {
    enum Kind : uint16_t { kNone = 0, kParagraph = 1, kCharacter = 2 };

    Source(std::string_view inData, size_t inBaseSize, bool inIsWide, bool inIsMac);
    std::string_view TakeChanges(const char* inStart, std::string_view& ioData) const;

    std::u16string name;
    uint16_t kind = kNone, base = 0;
    // Views into the style's stored bytes, which must outlive them.
    std::string_view paragraph, characters;
};

// Each begins at an even place.
std::string_view xVergoWordFormatting::Source::TakeChanges(const char* inStart, std::string_view& ioData) const {
    // Even as counted from the start of the style, not in memory: what would begin at 7 begins at
    // 8.
    if ((ioData.data() - inStart) % 2 && !ioData.empty()) ioData.remove_prefix(1);
    const auto size = TakeWordNumber<uint16_t>(ioData);
    const std::string_view changes = ioData.substr(0, size);
    ioData.remove_prefix(changes.size());
    return changes;
}

xVergoWordFormatting::Source::Source(std::string_view inData, size_t inBaseSize, bool inIsWide, bool inIsMac) {
    std::string_view data = inData;
    TakeWordNumber<uint16_t>(data);
    const auto kindAndBase = TakeWordNumber<uint16_t>(data);
    // The low 4 bits are the kind, the other 12 the base: 0x0021 is a paragraph style based on
    // style 2.
    kind = kindAndBase & 15;
    base = kindAndBase >> 4;
    // The file says how long the fixed part is, so fields not read here are skipped and the name
    // is found behind them.
    data = inData.substr(std::min(inBaseSize, inData.size()));
    if (inIsWide) {
        // The inner call takes the length first, so the text is read from behind it.
        name = TakeWordText(data, TakeWordNumber<uint16_t>(data));
        TakeWordNumber<uint16_t>(data);
    } else {
        const size_t length = TakeWordNumber<uint8_t>(data);
        name = DecodeName(data.substr(0, length), inIsMac);
        TakeWordBytes(data, length + 1);
    }
    // The order matters: a paragraph style has its paragraph changes before those for characters,
    // while a character style has the latter alone.
    if (kind == kParagraph) {
        paragraph = TakeChanges(inData.data(), data);
        TakeWordBytes(paragraph, 2); // its own number
    }
    if (kind == kParagraph || kind == kCharacter) characters = TakeChanges(inData.data(), data);
}

void xVergoWordFormatting::ReadStyles() {
    std::string_view part = fFile.GetPart(kWordStyleSheets);
    const auto headerSize = TakeWordNumber<uint16_t>(part);
    std::string_view header = part.substr(0, headerSize);
    // Skips the header by its stated size, however much of it is read below.
    part.remove_prefix(header.size());
    const size_t count = std::min<size_t>(TakeWordNumber<uint16_t>(header), kMostStyles);
    const auto baseSize = TakeWordNumber<uint16_t>(header);
    constexpr size_t beforeFonts = 8;
    TakeWordBytes(header, beforeFonts);
    auto& fonts = fDefault.characters.fonts;
    // Has to be asked before the loop takes the fonts from the header.
    const bool hasComplex = header.size() >= fonts.size() * 2; // in newer files
    for (int32_t& font : fonts) font = TakeWordNumber<uint16_t>(header);
    if (!hasComplex) fonts[xVergoWordCharacters::kComplex] = fonts[xVergoWordCharacters::kOther];
    constexpr int32_t usualSize = 10;
    fDefault.characters.look.SetProperty(PROP_SIZE, usualSize);

    std::vector<std::string_view> sources;
    // Even an empty entry is kept, as a style's number is its position. If the data end early,
    // there are fewer styles than counted.
    while (sources.size() < count && !part.empty())
        sources.push_back(TakeWordBytes(part, TakeWordNumber<uint16_t>(part)));
    fStyles.resize(sources.size());
    ResolveStyles(
        [&](size_t index) { return Source(sources[index], baseSize, fFile.IsWord97(), fFile.HasMacCharacters()); });
}

void xVergoWordFormatting::ResolveStyles(const std::function<Source(size_t)>& inGetSource) {
    // Comes before fDefault changes, so styles without a base start from the defaults of
    // ReadStyles and not from style 0. FindGiven has to come last, as it needs both the new
    // default and the finished bases.
    for (size_t i = 0; i < fStyles.size(); i++) ResolveBasedOn(inGetSource, i, 0);
    if (FindStyle(0)) fDefault = *fStyles[0];
    for (size_t i = 0; i < fStyles.size(); i++)
        if (fStyles[i] && !fStyles[i]->isParagraph) fStyles[i]->given = FindGiven(i);
}

// What a style for characters gives is the same, whatever text was like.
xVergoPropertiesStates xVergoWordFormatting::FindGiven(size_t inIndex) const {
    // Applies the style to two texts that differ in each property. What is equal afterwards was
    // set by the style: if it makes text bold, both end up bold; if it leaves that alone, they
    // still differ.
    xVergoWordCharacters first = fDefault.characters, second = first;
    for (int32_t id = 0; id < kCharacterProperties; id++)
        second.look.SetProperty(id, first.look.GetProperty(id) == 1 ? 0 : 1);
    second.fonts[0]++;
    ApplyStyle(inIndex, first);
    ApplyStyle(inIndex, second);
    xVergoPropertiesStates given;
    for (int32_t id = 0; id < kCharacterProperties; id++)
        given[id] = first.look.GetProperty(id) == second.look.GetProperty(id);
    // Replaces what the loop found for the font, which is compared by the document's number.
    given[PROP_FONT] = first.fonts[0] == second.fonts[0];
    return given;
}

// A style that builds on itself, through others perhaps, builds on nothing.
void xVergoWordFormatting::ResolveBasedOn(const std::function<Source(size_t)>& inGetSource, size_t inIndex,
                                          int32_t inDepth) {
    // An earlier style may have needed this one as its base already.
    if (fStyles[inIndex]) return;
    const Source source = inGetSource(inIndex);
    const bool isParagraph = source.kind == Source::kParagraph;
    if (!isParagraph && source.kind != Source::kCharacter) return;
    // There are never more than 4094 styles, so a base of 4095 is no style. A base of the other
    // kind does not count either.
    const bool hasBase = source.base < fStyles.size() && source.base != inIndex && inDepth < kMostBases &&
                         inGetSource(source.base).kind == source.kind;
    if (hasBase) ResolveBasedOn(inGetSource, source.base, inDepth + 1);
    // In a circle, the calls above may have made this style meanwhile. If 3 and 4 build on each
    // other, the depth runs out at 3, which is made without a base; 4 is then made on it, and the
    // outer calls find both done.
    if (fStyles[inIndex]) return;

    // Starts with all that the base has, so that just the differences need applying.
    auto style = std::make_unique<Style>(hasBase && fStyles[source.base] ? *fStyles[source.base] : fDefault);
    style->name = source.name;
    style->isParagraph = isParagraph;
    style->changes = source.characters;
    // Keeps the base really used, so the chain that ApplyStyle follows has no circle.
    style->base = hasBase ? source.base : -1;
    ApplyPapSprms(xVergoWordSprms(source.paragraph, fFile.IsWord97()), style->paragraph);
    style->paragraph.style = int32_t(inIndex);
    style->characters.look.SetProperty(PROP_STYLE_SHEET, GetStyleSheetID(inIndex));
    ApplyChpSprms(xVergoWordSprms(source.characters, fFile.IsWord97()), style->characters);
    fStyles[inIndex] = std::move(style);
}

const xVergoWordFormatting::Style& xVergoWordFormatting::GetStyle(size_t inIndex) const {
    // A missing style or one for characters gives the default, so callers get a paragraph style in
    // any case.
    return FindStyle(inIndex) && fStyles[inIndex]->isParagraph ? *fStyles[inIndex] : fDefault;
}

void xVergoWordFormatting::ApplyStyle(size_t inIndex, xVergoWordCharacters& ioCharacters) const {
    // The text stays untouched here, its style sheet included.
    if (inIndex == kPlainCharacters || !FindStyle(inIndex) || fStyles[inIndex]->isParagraph) return;
    // Gathered from the style to its farthest base, then applied in the opposite order, so that a
    // style has the last word over its bases. The finished look is not copied, as that would also
    // overwrite what the style leaves alone.
    std::array<const Style*, kMostBases + 2> chain;
    size_t count = 0;
    for (auto i = int32_t(inIndex); i >= 0 && FindStyle(size_t(i)) && count < chain.size();
         i = fStyles[size_t(i)]->base)
        chain[count++] = fStyles[size_t(i)].get();
    while (count > 0) ApplyChpSprms(xVergoWordSprms(chain[--count]->changes, fFile.IsWord97()), ioCharacters);
    // Names the style asked for, not one of its bases.
    ioCharacters.look.SetProperty(PROP_STYLE_SHEET, GetStyleSheetID(inIndex));
}
