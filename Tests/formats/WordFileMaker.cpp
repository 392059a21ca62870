/*
 * Builds the bytes of a Word 6 or Word 97 file and reads them with the importer. Add and
 * EndParagraph collect the text and the ends of its runs, AddStyle and AddFont make finished
 * records, and the public fields are read while Make runs, so they can be set until then. Make
 * lays out header, text, section, two pages of runs and the tables, notes in the header where the
 * parts went, and wraps the streams in an OLE file. Ends are counted in characters and become file
 * positions only there, by GetWidth.
 */
#include "formats/WordFileMaker.h"

#include "core/VMemoryStreams.h"
#include "document/xVergoReading.h"
#include "formats/word/xVergoImportWord.h"
#include "formats/word/xVergoOleWriter.h"
#include "formats/word/xVergoWordBytes.h"
#include "formats/word/xVergoWordFormat.h"
#include "text/xVergoChunks.h"

constexpr uint32_t kTextStart = 0x600, kPageSize = 512;

std::string Hex(std::string_view inDigits) {
    std::string bytes;
    for (size_t i = 0; i < inDigits.size(); i += 2)
        bytes += char(std::stoi(std::string(inDigits.substr(i, 2)), nullptr, 16));
    return bytes;
}

// AddStyle treats the first style differently, and EndParagraph uses style 0 unless told
// otherwise, so Normal has to come first. The first style that a test adds is number 1.
WordFileMaker::WordFileMaker(Version inVersion) : fVersion(inVersion) {
    AddStyle("Normal", 0xFFF, {}, {});
    AddFont("Times New Roman");
}

// ---- Parts ----

void WordFileMaker::Add(std::u16string_view inText, std::string_view inChanges) {
    fText += inText;
    fCharacters.push_back({fText.size(), std::string(inChanges)});
}

void WordFileMaker::EndParagraph(std::string_view inChanges, uint16_t inStyle, char16_t inEnd) {
    // The closing character becomes a run without changes of its own. Two bytes with the style's
    // number go before the paragraph's changes, so a paragraph's data is never empty.
    Add({&inEnd, 1});
    xVergoWordBytes paragraph;
    paragraph.Word(inStyle);
    paragraph.Data(inChanges);
    fParagraphs.push_back({fText.size(), paragraph.Take()});
}

void WordFileMaker::AddStyle(std::string_view inName, uint16_t inBase, std::string_view inParagraph,
                             std::string_view inCharacters, uint16_t inKind) {
    constexpr uint32_t ofUsers = 4094;
    xVergoWordBytes style;
    style.Word(fStyles.empty() ? 0 : ofUsers);
    style.Word(uint32_t(inBase << 4 | inKind));
    style.Word(inKind == 1 ? 2 : 1);
    style.Word(0);
    if (fVersion == kWord97) {
        style.Word(0);
        style.Word(uint32_t(inName.size()));
        style.Text(std::u16string(inName.begin(), inName.end()));
        style.Word(0);
    } else {
        style.Byte(uint32_t(inName.size()));
        style.Data(inName);
        style.Byte(0);
    }
    style.Align(2);
    if (inKind == 1) {
        // The size includes the two bytes of the style's own number. That is the present count, as
        // the style is not in fStyles yet.
        style.Word(uint32_t(inParagraph.size() + 2));
        style.Word(uint32_t(fStyles.size()));
        style.Data(inParagraph);
        style.Align(2);
    }
    style.Word(uint32_t(inCharacters.size()));
    style.Data(inCharacters);
    style.Align(2);
    fStyles.push_back(style.Take());
}

std::string WordFileMaker::MakeStyles() const {
    xVergoWordBytes styles;
    constexpr uint32_t headerSize = 18;
    styles.Word(headerSize);
    styles.Word(uint32_t(fStyles.size()));
    // The size of the fixed part before the name: four words in Word 6, five in Word 97. It has to
    // agree with what AddStyle writes.
    styles.Word(fVersion == kWord97 ? 10 : 8);
    styles.FillTo(2 + headerSize);
    for (const std::string& style : fStyles) {
        styles.Word(uint32_t(style.size()));
        styles.Data(style);
    }
    return styles.Take();
}

void WordFileMaker::AddFont(std::string_view inName, uint8_t inCharset) {
    constexpr size_t signature = 34;
    xVergoWordBytes font;
    font.Byte(0);
    font.Word(400);
    font.Byte(inCharset);
    // Without a zero in the name, find returns npos and adding 1 wraps to 0, so there is no other
    // name; a zero at index 5 gives 6.
    font.Byte(uint8_t(inName.find('\0') + 1)); // where the other name begins
    if (fVersion == kWord97) {
        font.Data(std::string(signature, '\0'));
        font.Text(std::u16string(inName.begin(), inName.end()));
        font.Word(0);
    } else {
        font.Data(inName);
        font.Byte(0);
    }
    // The size doesn't count its own byte and has to stay below 256, so a Word 97 name can have at
    // most 107 characters.
    fFonts += char(font.GetSize());
    fFonts += font.GetData();
}

// The places of all runs, then what each has, which stands at the page's end.
std::string WordFileMaker::MakePage(const std::vector<Run>& inRuns, bool inAreParagraphs) const {
    const size_t entrySize = !inAreParagraphs ? 1 : fVersion == kWord97 ? 13 : 7;
    xVergoWordBytes page;
    page.Long(kTextStart);
    for (const Run& run : inRuns) page.Long(uint32_t(kTextStart + run.end * GetWidth()));
    const size_t entries = page.GetSize();
    page.FillTo(kPageSize);
    // Changes are stacked downwards from byte 510, as the last byte holds the number of runs. They
    // start at even places because an entry keeps half the place in one byte. The changes 5501
    // take 4 bytes with their size and padding, so as the first ones they stand at 506 and their
    // entry is 253. There must be few enough runs that the stack doesn't reach the entries.
    size_t place = kPageSize - 2;
    for (size_t i = 0; i < inRuns.size(); i++) {
        const std::string& changes = inRuns[i].changes;
        if (changes.empty()) continue;
        xVergoWordBytes data;
        // Paragraph sizes are counted in words. In Word 97 a length of 5 gives 3, meaning 2 * 3 -
        // 1 bytes, while an even length of 4 gets a zero byte first and then a plain 2.
        if (inAreParagraphs && fVersion == kWord97 && changes.size() % 2 == 0) data.Byte(0);
        data.Byte(uint32_t(inAreParagraphs ? (changes.size() + 1) / 2 : changes.size()));
        data.Data(changes);
        data.Align(2);
        place -= data.GetSize();
        page.PutData(place, data.GetData());
        page.PutByte(entries + i * entrySize, uint32_t(place / 2));
    }
    page.PutByte(kPageSize - 1, uint32_t(inRuns.size()));
    return page.Take();
}

std::string WordFileMaker::MakePieces() const {
    const std::vector<Piece> all = pieces.empty() ? std::vector<Piece>{{0, uint32_t(fText.size())}} : pieces;
    xVergoWordBytes table, data;
    for (const std::string& changes : listedChanges) {
        data.Byte(1);
        data.Word(uint32_t(changes.size()));
        data.Data(changes);
    }
    // Ends add up in reading order, while positions point to where a piece was stored: pieces 5 to
    // 8 and 0 to 5 give the places 0, 3 and 8.
    uint32_t end = 0;
    table.Long(0);
    for (const Piece& piece : all) table.Long(end += piece.end - piece.start);
    for (const Piece& piece : all) {
        const auto position = uint32_t(kTextStart + piece.start * GetWidth());
        table.Word(0);
        // Pieces with one byte per character are marked by bit 30 and have their position doubled:
        // 0x600 becomes 0x40000C00.
        table.Long(fVersion == kWord97 && isNarrow ? position * 2 | 0x40000000 : position);
        table.Word(piece.change);
    }
    data.Byte(2);
    data.Long(table.GetSize());
    data.Data(table.GetData());
    return data.Take();
}

std::string WordFileMaker::MakeFields(size_t inStart, size_t inEnd) const {
    constexpr char16_t start = 19, end = 21;
    xVergoWordBytes places, marks;
    // The loop starts at the beginning of the text even for the header's fields, so that the
    // fieldEnds that belong to the main text are passed over.
    for (size_t i = 0, ends = 0; i < inEnd; i++) {
        const char16_t c = fText[i];
        if (c < start || c > end) continue;
        const char atEnd = c == end && ends < fieldEnds.size() ? fieldEnds[ends++] : '\0';
        if (i < inStart) continue;
        places.Long(uint32_t(i - inStart));
        marks.Byte(c);
        marks.Byte(uint8_t(atEnd));
    }
    places.Long(uint32_t(inEnd - inStart));
    return places.GetData() + marks.GetData();
}

// ---- The file ----

std::string WordFileMaker::Make() const {
    const bool isNew = fVersion == kWord97;
    xVergoWordBytes main, table;
    main.Word(isNew ? kWord97Ident : kWord6Ident);
    main.Word(isNew ? 193 : 101);
    main.FillTo(10);
    main.Word(flags);
    main.FillTo(kTextStart);
    if (GetWidth() == 2)
        main.Text(fText);
    else
        for (const char16_t c : fText) main.Byte(c);
    main.PutLong(0x18, kTextStart);
    main.PutLong(0x1C, main.GetSize());
    // The length as it is read, which pieces can make shorter or longer than the stored text. It
    // must be at least headerSize, since the unsigned subtraction below would wrap.
    auto size = uint32_t(pieces.empty() ? fText.size() : 0);
    for (const Piece& piece : pieces) size += piece.end - piece.start;
    main.PutLong(isNew ? 0x4C : 0x34, size - uint32_t(headerSize));
    main.PutLong((isNew ? 0x4C : 0x34) + 8, uint32_t(headerSize));
    if (isNew) main.PutWord(kWordPlaces - 2, 93);

    const uint32_t section = main.GetSize();
    main.Word(uint32_t(sectionChanges.size()));
    main.Data(sectionChanges);
    // Pages are found by number, not by byte, so they have to begin at multiples of 512. If text
    // and section end at 1548, they are filled up to 2048, and the pages are 4 and 5.
    main.Align(kPageSize);
    const uint32_t firstPage = main.GetSize() / kPageSize;
    main.Data(MakePage(fCharacters, false));
    main.Data(MakePage(fParagraphs, true));

    // In Word 97 the tables have a stream of their own; in Word 6 they go behind the pages in the
    // main one. The entries with their places and sizes are in the main stream's header for both.
    xVergoWordBytes& parts = isNew ? table : main;
    const auto add = [&](xVergoWordPlace place, std::string_view part) {
        const uint32_t entry = (isNew ? kWordPlaces : 0x58) + place * 8;
        main.PutLong(entry, parts.GetSize());
        main.PutLong(entry + 4, uint32_t(part.size()));
        parts.Data(part);
    };
    const auto addPages = [&](xVergoWordPlace place, uint32_t page) {
        xVergoWordBytes list;
        list.Long(kTextStart);
        list.Long(uint32_t(kTextStart + fText.size() * GetWidth()));
        isNew ? list.Long(page) : list.Word(page);
        add(place, list.GetData());
    };
    add(kWordStyleSheets, MakeStyles());
    xVergoWordBytes fonts;
    fonts.Word(isNew ? 1 : uint32_t(fFonts.size() + 2));
    if (isNew) fonts.Word(0);
    fonts.Data(fFonts);
    add(kWordFonts, fonts.GetData());
    addPages(kWordCharacterPages, firstPage);
    addPages(kWordParagraphPages, firstPage + 1);
    xVergoWordBytes sections;
    sections.Long(0);
    sections.Long(size);
    sections.Word(0);
    sections.Long(section);
    sections.FillTo(20);
    add(kWordSections, sections.GetData());
    add(kWordProperties, std::string(isNew ? 500 : 84, '\0'));
    if (isNew || !pieces.empty()) add(kWordPieces, MakePieces());
    add(kWordFields, MakeFields(0, fText.size() - headerSize));
    add(kWordHeaderFields, MakeFields(fText.size() - headerSize, fText.size()));
    xVergoWordBytes headers;
    headers.FillTo(8 * 4);
    headers.Long(uint32_t(headerSize));
    add(kWordHeaders, headers.GetData());

    // The length is given because the first byte is zero; without it the view would be empty.
    static constexpr std::string_view kClass("\x00\x09\x02\x00\x00\x00\x00\x00\xC0\x00\x00\x00\x00\x00\x00\x46", 16);
    xVergoOleWriter writer(kClass);
    writer.CreateStream(u"WordDocument", main.Take());
    if (isNew) writer.CreateStream(u"0Table", table.Take());
    if (!data.empty()) writer.CreateStream(u"Data", data);
    const std::vector<uint8_t> bytes = WriteToMemory([&](oldpack::VStream& stream) { writer.Write(stream); });
    return {bytes.begin(), bytes.end()};
}

// ---- Documents ----

int32_t ReadWordFile(xVergoDocument& ioDocument, std::string_view inData, std::string* outWarnings,
                     const oldpack::VFile* inFile) {
    oldpack::VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    oldpack::VText warnings;
    const int32_t result =
        ReadContents(ioDocument, [&] { return xVergoImportWord::Import(ioDocument, stream, warnings, inFile); });
    if (outWarnings) *outWarnings = warnings.ToUTF8();
    return result;
}

// The maker is returned rather than the bytes, so that a test can still set its data or other
// fields before Make.
WordFileMaker MakeWordFile(std::u16string_view inText, std::string_view inCharacters, std::string_view inParagraph) {
    WordFileMaker file(WordFileMaker::kWord97);
    file.Add(inText, inCharacters);
    file.EndParagraph(inParagraph);
    return file;
}
