/*
 * Exchanges text with a table of styles as the Macintosh keeps it: plain bytes in MacRoman in one
 * stream, and in the other a count and entries of 20 bytes, each telling how the text looks from
 * some byte on. Reading turns each entry into properties and inserts the text with the changes
 * between them. Writing walks through the data and makes an entry where text follows a change.
 * Both ways share Style and the table of faces, so a new face needs just a row there.
 */
#include "formats/text/xVergoMacStyledText.h"

#include "document/xVergoEditing.h"
#include "formats/text/xVergoTextCharset.h"
#include "formats/xVergoFormatData.h"
#include "graphics/VPainter.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

namespace {

// PROP_VERTICAL has two rows, as its two values are separate bits in a face.
constexpr struct {
    xVergoProperty property;
    int32_t value;
    uint8_t bit;
} kFaces[] = {{PROP_BOLD, 1, 1 << 0},   {PROP_ITALIC, 1, 1 << 1},   {PROP_UNDERLINE, 1, 1 << 2},
              {PROP_SHADOW, 1, 1 << 4}, {PROP_VERTICAL, 1, 1 << 5}, {PROP_VERTICAL, 2, 1 << 6}};

// Changes of other properties begin no new entry, as a style has no place for them.
constexpr bool IsInStyle(int32_t inID) { return inID <= PROP_TEXT_COLOR && inID != PROP_STRIKE && inID != PROP_CAPS; }

// One entry of the table: how the characters from a place on look.
struct Style {
    // The fields with the filler byte and three colour words: 4 + 2 + 2 + 2 + 1 + 1 + 2 + 6.
    static constexpr uint32_t kSize = 20;

    int32_t start = 0;
    int16_t height = 0, ascent = 0, font = 0;
    uint8_t face = 0;
    int16_t size = 0;
    int32_t colour = 0;

    void Read(VStream& ioStream);
    void Write(VStream& ioStream) const;
    void ApplyTo(xVergoProperties& ioProperties, xVergoFontTable& ioFonts) const;
};

void Style::Read(VStream& ioStream) {
    start = ioStream.GetLong();
    height = ioStream.GetWord();
    ascent = ioStream.GetWord();
    font = ioStream.GetWord();
    face = ioStream.GetByte();
    ioStream.GetByte();
    size = ioStream.GetWord();
    colour = 0;
    // A colour comes as three words, of which the upper bytes are kept, the first one lowest.
    // 0xFFFF, 0x8000 and 0 give 0x0080FF.
    for (const int32_t shift : {0, 8, 16}) colour |= int32_t(uint8_t(ioStream.GetWord() >> 8)) << shift;
}

void Style::Write(VStream& ioStream) const {
    ioStream.PutLong(start);
    ioStream.PutWord(height);
    ioStream.PutWord(ascent);
    ioStream.PutWord(font);
    ioStream.PutByte(face);
    ioStream.PutByte(0);
    ioStream.PutWord(size);
    // The byte goes back into the upper half, so 0x80 is written as 0x8000 and read as 0x80 again.
    for (const int32_t shift : {0, 8, 16}) ioStream.PutWord(int16_t(uint8_t(colour >> shift) << 8));
}

void Style::ApplyTo(xVergoProperties& ioProperties, xVergoFontTable& ioFonts) const {
    VStr<63> name;
    gSystem->GetFontName(font, name);
    if (!name.IsEmpty()) ioProperties.SetProperty(PROP_FONT, ioFonts.GetFontNumber(name));
    // All faces are cleared before any is set, or the second row of PROP_VERTICAL would undo the
    // first. If a face has both of its bits, the row that comes first wins.
    for (const auto& row : kFaces) ioProperties.SetProperty(row.property, 0);
    for (const auto& row : kFaces)
        if ((face & row.bit) && !ioProperties.GetProperty(row.property))
            ioProperties.SetProperty(row.property, row.value);
    // Any other size leaves the one from before.
    if (size > 0 && size < 255) ioProperties.SetProperty(PROP_SIZE, size);
    ioProperties.SetProperty(PROP_TEXT_COLOR, colour);
}

} // namespace

// ---- Reading ----

static std::vector<Style> ReadStyles(VStream& ioStream) {
    const uint32_t count = uint16_t(ioStream.GetWord());
    // The count is not relied upon: if it says 1000 and 40 bytes remain, two styles are read.
    std::vector<Style> styles(std::min(count, ioStream.GetRemaining() / Style::kSize));
    for (Style& style : styles) style.Read(ioStream);
    return styles;
}

// Places that make no sense are taken for the nearest that does.
static std::u16string MakeText(std::string_view inBytes, std::span<const Style> inStyles, xVergoProperties inStart,
                               xVergoFontTable& ioFonts) {
    std::u16string text;
    xVergoProperties properties = inStart;
    size_t from = 0;
    for (size_t i = 0; i < inStyles.size(); i++) {
        inStyles[i].ApplyTo(properties, ioFonts);
        const bool isLast = i + 1 == inStyles.size();
        // A style reaches to the start of the next, and the last to the end of the text. With
        // starts 0, 50 and 20 in 100 bytes, the first has 0 to 50, the second nothing, and the
        // third the rest. The first style's own start is not looked at.
        const size_t to =
            isLast ? inBytes.size() : std::clamp(size_t(std::max(inStyles[i + 1].start, 0)), from, inBytes.size());
        if (to == from) continue;
        AppendCharacterChanges(text, inStart, properties);
        text += ConvertTextToData(DecodeText(inBytes.substr(from, to - from), xVergoTextCharset::kMacRoman));
        // From here on inStart is the look at the end of the text made so far, against which the
        // next changes are found.
        inStart = properties;
        from = to;
    }
    return text;
}

int32_t xVergoImportMacStyledText::Import(xVergoDocument& ioDocument, VStream& ioText, VStream& ioStyles) {
    const std::optional<std::string> bytes = ReadRest(ioText);
    if (!bytes) return kDamaged;
    const std::vector<Style> styles = ReadStyles(ioStyles);
    return InsertBy(ioDocument, [&](xVergoEngine& engine) {
        if (const int32_t error = engine.DeleteSelection()) return error;
        // The typing properties are asked for after the deletion, so they are those of the place
        // where the text goes.
        return engine.Insert(MakeText(*bytes, styles, engine.GetTypingProperties(), ioDocument.GetFonts()));
    });
}

// ---- Writing ----

static Style MakeStyle(const xVergoProperties& inProperties, const xVergoFontTable& inFonts, int32_t inStart) {
    VStr<63> name;
    inFonts.GetFontName(inProperties.GetProperty(PROP_FONT), name);
    VComputingPainter painter;
    painter.SetFontName(name);
    painter.SetFontSize(inProperties.GetProperty(PROP_SIZE));

    Style style;
    style.start = inStart;
    style.height = int16_t(painter.GetFontSize());
    style.ascent = painter.GetFontAscent();
    style.font = gSystem->GetFontNumber(name);
    for (const auto& row : kFaces) {
        const int32_t value = inProperties.GetProperty(row.property);
        // Any underline sets the one bit there is, a double one too, but the vertical position
        // must match its row.
        if (row.property == PROP_VERTICAL ? value == row.value : value != 0) style.face |= row.bit;
    }
    style.size = int16_t(inProperties.GetProperty(PROP_SIZE));
    style.colour = inProperties.GetProperty(PROP_TEXT_COLOR);
    return style;
}

bool xVergoExportMacStyledText::Export(xVergoDocument& inDocument, VStream& ioText, VStream& ioStyles,
                                       bool inSelectionOnly) {
    const xVergoEngine& engine = inSelectionOnly ? inDocument.GetEngine() : inDocument.GetText(kBody);
    xVergoProperties properties;
    if (inSelectionOnly) properties = engine.GetSelectionStartProperties();
    std::string bytes;
    std::vector<Style> styles;
    bool isPending = true;
    const auto append = [&](std::u16string_view text) {
        if (text.empty()) return;
        // Waiting for text joins several changes into one entry, and leaves out those that no text
        // follows. The start is counted in bytes already encoded, not in places of the document.
        if (std::exchange(isPending, false))
            styles.push_back(MakeStyle(properties, inDocument.GetFonts(), int32_t(bytes.size())));
        bytes += EncodeText(text, xVergoTextCharset::kMacRoman);
    };
    const int32_t from = inSelectionOnly ? engine.GetSelectionDataStart() : 0;
    const int32_t to = inSelectionOnly ? engine.GetSelectionDataEnd() : engine.GetDataSize();
    const std::u16string data(engine.GetData(from, to)); // page numbers may move the text
    for (xVergoTextCursor cursor(data, xVergoTextCursor::kShownText, from); cursor.Next();) {
        if (cursor.IsText()) append(cursor.GetText());
        if (cursor.IsObject()) append(cursor.GetTag() == kTabObject ? u"\t" : GetPageNumberText(engine, cursor));
        if (!cursor.IsProperty() || !IsInStyle(cursor.GetTag())) continue;
        properties.SetProperty(cursor.GetTag(), cursor.GetValue());
        isPending = true;
    }
    constexpr size_t mostStyles = INT16_MAX;
    // The count is written as a signed word. Text behind the last entry kept goes on in its look.
    styles.resize(std::min(styles.size(), mostStyles));
    ioText.PutData(bytes.data(), uint32_t(bytes.size()));
    ioStyles.PutWord(int16_t(styles.size()));
    for (const Style& style : styles) style.Write(ioStyles);
    const auto isWritten = [](const VStream& stream) {
        // Having reached the end of the stream is no failure here.
        return stream.GetLastError() == VE_OK || stream.GetLastError() == VE_STREAM_EOF;
    };
    return isWritten(ioText) && isWritten(ioStyles);
}
