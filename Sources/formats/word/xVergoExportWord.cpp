/*
 * Builds a Word 97 file in memory and writes it as a compound file at the end. The body comes
 * first, then headers and footers, all through one text writer into the main stream. Their sizes
 * are fixed before tables are made, because the head and several tables depend on them. Tables
 * gather in a stream of their own, while the head notes where each begins and is laid over the
 * reserved start of the main stream last.
 */
#include "formats/word/xVergoExportWord.h"

#include "Platform/desktop/Clock.h"
#include "formats/word/xVergoOleWriter.h"
#include "formats/word/xVergoWordFormat.h"
#include "formats/word/xVergoWordSummary.h"
#include "formats/word/xVergoWordTables.h"
#include "formats/word/xVergoWordTextWriter.h"
#include "formats/xVergoHeaders.h"

using namespace oldpack;

// The head has to fit in front of the text: its 898 bytes are later put into the 1024 kept free
// for it.
constexpr uint32_t kTextStart = 1024, kHeadSize = 898;

// Headers and footers follow the body. Answers where each begins, and nothing when there are none.
static std::string AddHeaders(xVergoWordTextWriter& ioText, const xVergoDocument& inDocument) {
    static constexpr xVergoAreaNumber kOrder[] = {kLeftHeader,    kDefaultHeader, kLeftFooter,
                                                  kDefaultFooter, kFirstHeader,   kFirstFooter};
    const xVergoDocParams& params = inDocument.GetParams();
    constexpr size_t beforeHeaders = 6; // what separates notes, of which there are none
    const uint32_t start = ioText.GetSize();
    xVergoWordBytes places;
    // Seven entries of four bytes each: six for the separators and one for where the first header
    // begins.
    places.FillTo(4 * (beforeHeaders + 1));
    for (const xVergoAreaNumber number : kOrder) {
        if (IsUsed(params, number) && inDocument.GetText(number).GetNbChars() > 0) {
            ioText.AddArea(number, !IsShown(params, number));
            ioText.AddEmptyParagraph(); // which separates them
        }
        // Written for unused areas too, so that each keeps its position in the table; one that
        // ends where it starts is empty. If only the default header exists and takes 11 characters
        // with its separator, the six entries are 0, 11, 11, 11, 11 and 11.
        places.Long(ioText.GetSize() - start);
    }
    // The empty answer makes Export set the size of headers to 0.
    if (ioText.GetSize() == start) return {};
    ioText.AddEmptyParagraph();
    ioText.AddEmptyParagraph();
    places.Long(ioText.GetSize() - start);
    return places.Take();
}

// What the head of the main stream says of the text.
struct WordSizes {
    uint32_t textEnd; // in the stream
    uint32_t body, headers, all;
    bool hasPictures;
};

// The stream of tables, and the head, which knows where each stands.
class WordTables {
public:
    WordTables() { head.FillTo(kHeadSize); }
    void Add(xVergoWordPlace inWhich, const std::string& inTable) {
        // Each table has a pair of numbers in the head, its offset and its length, so table 3 has
        // them at 24 and 28 bytes behind kWordPlaces. The offset is the stream's present size and
        // must be taken before the data is appended.
        head.PutLong(kWordPlaces + 8 * inWhich, tables.GetSize());
        head.PutLong(kWordPlaces + 8 * inWhich + 4, uint32_t(inTable.size()));
        tables.Data(inTable);
    }

    xVergoWordBytes head, tables;
};

static void FillHead(xVergoWordBytes& ioHead, xVergoDocument& inDocument, const WordSizes& inSizes) {
    constexpr uint32_t readOnly = 0x0400, macCharset = 256, magic = 0x6A62, product = 0x0001B3EC, noPage = 0x000FFFFF;
    const uint32_t language = inDocument.GetParams().language;
    const uint32_t flags = kWordHasWideCharacters | (inDocument.GetInfos().locked ? readOnly : 0) |
                           (inSizes.hasPictures ? uint32_t(kWordHasPictures) : 0);
    // Places are byte offsets in the head. Values are split in two lists because those here take
    // two bytes and those below four.
    const std::pair<uint16_t, uint32_t> words[] = {
        {0x00, kWord97Ident}, {0x02, 0xC1},       {0x04, 0x47},     {0x06, language}, {0x0A, flags},
        {0x0C, 0xBF},         {0x12, 0x0101}, // a Macintosh
        {0x14, macCharset},   {0x16, macCharset}, {0x20, 14},       {0x22, magic},    {0x24, magic},
        {0x26, 0xD98E},       {0x28, 0xD98E},     {0x3C, language}, {0x3E, 22},       {0x98, 93}};
    const std::pair<uint16_t, uint32_t> longs[] = {
        {0x18, kTextStart},   {0x1C, inSizes.textEnd},
        {0x44, product},      {0x48, product},
        {0x4C, inSizes.body}, {0x54, inSizes.headers},
        {0x6C, noPage},       {0x78, noPage},
        {0x84, noPage},       {0x352, uint32_t(platform::SecondsSince1904())}};
    for (const auto& [place, value] : words) ioHead.PutWord(place, value);
    for (const auto& [place, value] : longs) ioHead.PutLong(place, value);
}

// What belongs to the text follows it in the main stream.
static void AddTables(WordTables& ioTables, xVergoWordBytes& ioMain, xVergoDocument& inDocument,
                      const xVergoWordStyleWriter& inStyles, xVergoWordTextWriter& inText, const WordSizes& inSizes) {
    ioTables.Add(kWordStyleSheets, inStyles.MakeTable());
    ioTables.Add(kWordCharacterPages, inText.WriteCharacterPages());
    ioTables.Add(kWordParagraphPages, inText.WriteParagraphPages());
    ioTables.Add(kWordBoundaryPages, inText.WriteBoundaryPages());
    ioTables.Add(kWordFields, inText.MakeFieldTable(0, inSizes.body));
    ioTables.Add(kWordHeaderFields, inText.MakeFieldTable(inSizes.body, inSizes.all));
    ioTables.Add(kWordPieces, MakeWordPieces(kTextStart, inSizes.all));
    ioTables.Add(kWordFonts, WriteFontTable(inDocument.GetFonts()));
    ioTables.Add(kWordProperties, WriteDop(inDocument));
    ioTables.Add(kWordAssociatedStrings, MakeWordInfos(inDocument.GetInfos()));
    ioTables.Add(kWordSavers, MakeWordSavers());
    // Refers to the section's data by the present end of ioMain. Nothing may be added to that
    // stream between this line and the two writes below, or the table would point to something
    // else.
    ioTables.Add(kWordSections, WritePlcfsed(ioMain.GetSize(), inSizes.all));
    const std::string section = BuildSepGrpprl(inDocument);
    // The length goes in front of the data, as a number of two bytes.
    ioMain.Word(uint32_t(section.size()));
    ioMain.Data(section);
}

int32_t xVergoExportWord::Export(xVergoDocument& inDocument, VStream& ioStream) {
    const xVergoWordStyleWriter styles(inDocument);
    xVergoWordBytes main;
    main.FillTo(kTextStart);
    xVergoWordTextWriter text(inDocument, styles, main);
    text.SetProgress(inDocument.GetWork().NewProgress(kConvertingProgress, inDocument.GetText(kBody).GetDataSize()));
    text.AddArea(kBody);
    const uint32_t body = text.GetSize();
    const std::string headers = AddHeaders(text, inDocument);
    // Taken only after body and headers are written, so that pictures from both are in it.
    const std::string pictures = text.TakePictures();
    // textEnd has to be read now, since AddTables makes the main stream longer. The last paragraph
    // mark isn't counted among the headers: with a body of 100 and 113 characters in all, headers
    // are 12.
    const WordSizes sizes = {main.GetSize(), body, headers.empty() ? 0 : text.GetSize() - body - 1, text.GetSize(),
                             !pictures.empty()};

    WordTables tables;
    FillHead(tables.head, inDocument, sizes);
    tables.Add(kWordHeaders, headers);
    AddTables(tables, main, inDocument, styles, text, sizes);
    constexpr size_t longStream = 4096, mainSize = 0x40;
    // Compound files usually keep streams below 4096 bytes in small sectors; filling both up to
    // that size puts them among the ordinary ones.
    main.FillTo(longStream);
    tables.tables.FillTo(longStream);
    // The size is final only after filling, and the head can be copied only once this last number
    // is in it.
    tables.head.PutLong(mainSize, main.GetSize());
    main.PutData(0, tables.head.GetData());

    xVergoOleWriter file(kWordClassID);
    file.CreateStream(u"0Table", tables.tables.Take());
    file.CreateStream(u"WordDocument", main.Take());
    file.CreateStream(u"\5SummaryInformation", WriteSummary(inDocument));
    file.CreateStream(u"\5DocumentSummaryInformation", WriteDocumentSummary(inDocument));
    file.CreateStream(u"\1CompObj", WriteCompObj());
    file.CreateStorage(u"ObjectPool");
    if (!pictures.empty()) file.CreateStream(u"Data", pictures);
    if (!file.Write(ioStream)) return kNotWritten;
    // The file is complete by now; pictures on pages change only the answer, not whether it was
    // written.
    return inDocument.GetPicturesInPage().GetCount() > 0 ? kContentLeft : kDone;
}
