#include "formats/word/xVergoExportWord.h"

#include "Platform/desktop/Clock.h"
#include "formats/word/xVergoOleWriter.h"
#include "formats/word/xVergoWordFormat.h"
#include "formats/word/xVergoWordSummary.h"
#include "formats/word/xVergoWordTextWriter.h"
#include "formats/xVergoHeaders.h"
#include "system/VPrinting.h"

#include <algorithm>

using namespace oldpack;

// ---- The page ----

static std::string MakeSection(const xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const auto twips = [](int32_t points) { return std::clamp(points, -1584, 1584) * kTwips; }; // at most 22 inches
    constexpr int32_t landscape = 2, nextPage = 2, nextLeftPage = 3, nextRightPage = 4;
    const int32_t firstPage = params.firstPageRight ? nextRightPage : nextLeftPage;
    const struct {
        xVergoWordSprm sprm;
        int32_t value, usual; // what holds when nothing is written
    } numbers[] = {
        {kSprmSectionBreak, params.firstPageSpecial ? firstPage : nextPage, nextPage},
        {kSprmTitlePage, params.firstPageSpecial, 0},
        {kSprmColumns, params.columnCount - 1, 0},
        {kSprmColumnSpacing, twips(params.columnSpacing), twips(36)},
        {kSprmHeaderTop, twips(params.headerTopMargin), twips(36)},
        {kSprmFooterBottom, twips(GetFooterDistance(inDocument)), twips(36)},
        {kSprmColumnLine, params.columnSeparator, 0},
        {kSprmRestartPages, params.firstPageNumber != 1, 0},
        {kSprmFirstPageNumber, params.firstPageNumber, 1},
        {kSprmOrientation, inDocument.GetPrintSession().IsLandscape() ? landscape : 0, 0},
        {kSprmPageWidth, twips(params.paperRect.width), twips(612)},
        {kSprmPageHeight, twips(params.paperRect.height), twips(792)},
        {kSprmLeftMargin, twips(params.leftMargin), twips(90)},
        {kSprmRightMargin, twips(params.rightMargin), twips(90)},
        {kSprmTopMargin, twips(params.topMargin), twips(72)},
        {kSprmBottomMargin, twips(params.bottomMargin), twips(72)},
        {kSprmGutter, twips(params.binding), 0},
    };
    xVergoWordBytes data;
    for (const auto& [sprm, value, usual] : numbers) {
        if (value == usual) continue;
        data.Word(sprm);
        constexpr uint32_t longest8Bits = 0x3FFF; // the highest bits tell the size
        if (sprm <= longest8Bits)
            data.Byte(uint32_t(value));
        else
            data.Word(uint32_t(value));
    }
    return data.Take();
}

// ---- Tables ----

// Strings of 16-bit characters, each with its length.
static std::string MakeStrings(std::initializer_list<const VString*> inTexts) { // null for an empty one
    xVergoWordBytes data;
    data.Word(0xFFFF);
    data.Word(uint32_t(inTexts.size()));
    data.Word(0);
    for (const VString* text : inTexts) {
        const std::u16string shortened = text ? VStr<255>(*text).CreateCFString() : std::u16string();
        data.Word(uint32_t(shortened.size()));
        data.Text(shortened);
    }
    return data.Take();
}

static std::string MakeAssociatedStrings(const xVergoDocInfos& inInfos) {
    return MakeStrings({nullptr, nullptr, &inInfos.title, &inInfos.subject, nullptr, &inInfos.notes, &inInfos.author,
                        nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr, nullptr,
                        nullptr});
}

static std::string MakeFonts(const xVergoFontTable& inFonts) {
    constexpr uint32_t sizeWithoutName = 42, variableTrueType = 0x44, usualWeight = 400, anyCharset = 1;
    xVergoWordBytes data;
    data.Word(uint32_t(inFonts.CountFonts()));
    data.Word(0);
    for (int32_t number = 1; number <= inFonts.CountFonts(); number++) {
        VStr<80> font;
        inFonts.GetFontName(number, font);
        const std::u16string name = font.CreateCFString();
        const size_t end = data.GetSize() + sizeWithoutName + 2 * name.size();
        data.Byte(uint32_t(end - data.GetSize() - 1));
        data.Byte(variableTrueType);
        data.Word(usualWeight);
        data.Byte(anyCharset);
        data.FillTo(end - 2 - 2 * name.size());
        data.Text(name);
        data.Word(0);
    }
    return data.Take();
}

static std::string MakePieces(uint32_t inTextStart, uint32_t inCharacters) { // all in one
    constexpr uint32_t pieceTable = 2, size = 16, noParagraphEnds = 0x0040;
    xVergoWordBytes data;
    data.Byte(pieceTable);
    data.Long(size);
    data.Long(0);
    data.Long(inCharacters);
    data.Word(noParagraphEnds);
    data.Long(inTextStart);
    data.Word(0);
    return data.Take();
}

static std::string MakeSections(uint32_t inSection, uint32_t inCharacters) { // the one section
    xVergoWordBytes data;
    data.Long(0);
    data.Long(inCharacters);
    data.Word(4);
    data.Long(inSection);
    data.Word(0);
    data.Long(0xFFFFFFFF);
    return data.Take();
}

static uint32_t PackDate(const VDateRecord& inDate, int32_t inSeconds) {
    return uint32_t(inSeconds / 60 % 60 | inSeconds / 3600 % 24 << 6 | inDate.day << 11 | inDate.month << 16 |
                    (inDate.year - 1900) << 20);
}

static std::string MakeProperties(xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const xVergoDocInfos& infos = inDocument.GetInfos();
    const auto flag = [](bool on, uint32_t bit) { return on ? bit : 0; };
    const struct {
        uint16_t place;
        uint32_t value;
    } words[] = {
        {0x00, 0x20 | flag(params.leftRightDifferent, 0x01) | flag(params.widowControl, 0x02)},
        {0x02, 0x0004},
        {0x04, 0x0841},
        {0x06, 0x008C | flag(params.facingPages, 0x0020) | flag(infos.locked, 0x0240)},
        {0x0A, uint32_t(params.defaultTab * kTwips)},
        {0x0E, 360},
        {0x20, 1},
        {0x22, 1},
        {0x2E, 1},
        {0x30, 1},
        {0x34, 0x0004},
        {0x36, 0x1003},
        {0x38, 1},
        {0x44, 1},
        {0x46, 1},
        {0x4A, 1},
        {0x52, params.viewMode == xVergoDocParams::kPageView ? 0x0321u : 0x0324u},
        {0x190, 1701}, // the grid
        {0x192, 1984},
        {0x194, 180},
        {0x196, 180},
        {0x198, 0x0080},
        {0x19A, 0x3012},
        {0x1DC, 1},
        {0x1EE, 2},
        {0x1F2, 582},
    };
    xVergoWordBytes data;
    data.FillTo(500);
    for (const auto& [place, value] : words) data.PutWord(place, value);
    data.PutLong(0x14, PackDate(infos.creationDate.GetDate(), infos.creationTime.GetLong()));
    data.PutLong(0x18, PackDate(infos.modificationDate.GetDate(), infos.modificationTime.GetLong()));
    return data.Take();
}

// ---- The whole ----

constexpr uint32_t kTextStart = 1024, kHeadSize = 898;

// Headers and footers follow the body. Answers where each begins, and nothing when there are none.
static std::string AddHeaders(xVergoWordTextWriter& ioText, const xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const struct {
        xVergoAreaNumber number;
        bool isUsed;
    } areas[] = {{kLeftHeader, params.leftRightDifferent}, {kDefaultHeader, true},
                 {kLeftFooter, params.leftRightDifferent}, {kDefaultFooter, true},
                 {kFirstHeader, params.firstPageSpecial},  {kFirstFooter, params.firstPageSpecial}};
    constexpr size_t beforeHeaders = 6; // what separates notes, of which there are none
    const uint32_t start = ioText.GetSize();
    xVergoWordBytes places;
    places.FillTo(4 * (beforeHeaders + 1));
    for (const auto& [number, isUsed] : areas) {
        if (isUsed && inDocument.GetText(number).GetNbChars() > 0) {
            ioText.AddArea(number, !IsShown(params, number));
            ioText.AddEmptyParagraph(); // which separates them
        }
        places.Long(ioText.GetSize() - start);
    }
    if (ioText.GetSize() == start) return {};
    ioText.AddEmptyParagraph();
    ioText.AddEmptyParagraph();
    places.Long(ioText.GetSize() - start);
    return places.Take();
}

// The stream of tables, and the head of the other one, which says where each stands.
class xVergoWordTables {
public:
    xVergoWordTables() { fHead.FillTo(kHeadSize); }

    void Add(xVergoWordPlace inWhich, const std::string& inTable) {
        fHead.PutLong(kWordPlaces + 8 * inWhich, fTables.GetSize());
        fHead.PutLong(kWordPlaces + 8 * inWhich + 4, uint32_t(inTable.size()));
        fTables.Data(inTable);
    }
    xVergoWordBytes& GetHead() { return fHead; }
    xVergoWordBytes& GetTables() { return fTables; }

private:
    xVergoWordBytes fHead, fTables;
};

static void WriteHead(xVergoWordBytes& ioHead, xVergoDocument& inDocument, bool inHasPictures, uint32_t inTextEnd,
                      uint32_t inBodySize, uint32_t inHeadersSize) {
    constexpr uint32_t readOnly = 0x0400, macCharset = 256, magic = 0x6A62, product = 0x0001B3EC, noPage = 0x000FFFFF;
    const uint32_t language = inDocument.GetParams().language;
    const std::pair<uint16_t, uint32_t> words[] = {{0x00, kWord97Ident},
                                                   {0x02, 0xC1},
                                                   {0x04, 0x47},
                                                   {0x06, language},
                                                   {0x0A, kWordHasWideCharacters |
                                                              (inDocument.GetInfos().locked ? readOnly : 0) |
                                                              (inHasPictures ? uint32_t(kWordHasPictures) : 0)},
                                                   {0x0C, 0xBF},
                                                   {0x12, 0x0101}, // a Macintosh
                                                   {0x14, macCharset},
                                                   {0x16, macCharset},
                                                   {0x20, 14},
                                                   {0x22, magic},
                                                   {0x24, magic},
                                                   {0x26, 0xD98E},
                                                   {0x28, 0xD98E},
                                                   {0x3C, language},
                                                   {0x3E, 22},
                                                   {0x98, 93}};
    const std::pair<uint16_t, uint32_t> longs[] = {{0x18, kTextStart}, {0x1C, inTextEnd},
                                                   {0x44, product},    {0x48, product},
                                                   {0x4C, inBodySize}, {0x54, inHeadersSize},
                                                   {0x6C, noPage},     {0x78, noPage},
                                                   {0x84, noPage},     {0x352, uint32_t(platform::SecondsSince1904())}};
    for (const auto& [place, value] : words) ioHead.PutWord(place, value);
    for (const auto& [place, value] : longs) ioHead.PutLong(place, value);
}

int32_t ExportWord(xVergoDocument& inDocument, VStream& ioStream) {
    const xVergoWordStyleWriter styles(inDocument);
    xVergoWordBytes main;
    main.FillTo(kTextStart);
    xVergoWordTextWriter text(inDocument, styles, main);
    constexpr int32_t progressMessage = 11;
    text.SetProgress(inDocument.NewProgress(progressMessage, inDocument.GetText(kBody).GetDataSize()));
    text.AddArea(kBody);
    const uint32_t bodySize = text.GetSize();
    const std::string headers = AddHeaders(text, inDocument);
    const uint32_t size = text.GetSize(), textEnd = main.GetSize();
    const std::string pictures = text.TakePictures();

    const VStr<63> savedBy("QoVergo");
    xVergoWordTables tables;
    const std::string styleTable = styles.MakeTable();
    const std::string characterPages = text.WriteCharacterPages(), paragraphPages = text.WriteParagraphPages(),
                      boundaryPages = text.WriteBoundaryPages();
    const std::string section = MakeSection(inDocument);
    tables.Add(kWordStyleSheets, styleTable);
    tables.Add(kWordSections, MakeSections(section.empty() ? 0xFFFFFFFF : main.GetSize(), size));
    tables.Add(kWordHeaders, headers);
    tables.Add(kWordCharacterPages, characterPages);
    tables.Add(kWordParagraphPages, paragraphPages);
    tables.Add(kWordBoundaryPages, boundaryPages);
    tables.Add(kWordFields, text.MakeFieldTable(0, bodySize));
    tables.Add(kWordHeaderFields, text.MakeFieldTable(bodySize, size));
    tables.Add(kWordSavers, MakeStrings({&savedBy, nullptr}));
    tables.Add(kWordPieces, MakePieces(kTextStart, size));
    tables.Add(kWordFonts, MakeFonts(inDocument.GetFonts()));
    tables.Add(kWordProperties, MakeProperties(inDocument));
    tables.Add(kWordAssociatedStrings, MakeAssociatedStrings(inDocument.GetInfos()));
    main.Word(uint32_t(section.size()));
    main.Data(section);

    xVergoWordBytes& head = tables.GetHead();
    WriteHead(head, inDocument, !pictures.empty(), textEnd, bodySize, headers.empty() ? 0 : size - bodySize - 1);
    constexpr size_t longStream = 4096;
    main.FillTo(longStream);
    tables.GetTables().FillTo(longStream);
    head.PutLong(0x40, main.GetSize());
    main.PutData(0, head.GetData());

    xVergoOleWriter file(kWordClassID);
    file.AddStream(u"0Table", tables.GetTables().Take());
    file.AddStream(u"WordDocument", main.Take());
    file.AddStream(u"\5SummaryInformation", MakeWordSummary(inDocument));
    file.AddStream(u"\5DocumentSummaryInformation", MakeWordDocumentSummary(inDocument));
    file.AddStream(u"\1CompObj", MakeWordClassStream());
    file.AddStorage(u"ObjectPool");
    if (!pictures.empty()) file.AddStream(u"Data", pictures);
    return file.Write(ioStream) ? kDone : kNotWritten;
}
