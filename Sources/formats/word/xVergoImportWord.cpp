/*
 * Turns the bytes of a Word file into a document. Import opens the file first and returns on an
 * error before it touches the document. Then the page, the infos, the fonts and the style sheets
 * are set, because the layout settings and the reader are made from them. One reader serves the
 * body and afterwards the headers and footers, and the pictures it meets are counted in an object
 * that it shares with Import. Those counts become the warnings and help to choose the result.
 */
#include "formats/word/xVergoImportWord.h"

#include "formats/word/xVergoWordData.h"
#include "formats/word/xVergoWordPage.h"
#include "formats/xVergoForeignPage.h"
#include "formats/xVergoFormatData.h"
#include "system/VFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"

#include <bit>

using namespace oldpack;

// ---- Style sheets ----

static void AddStyleSheets(xVergoDocument& ioDocument, const xVergoWordFormatting& inFormatting) {
    xVergoStyleSheets& sheets = ioDocument.GetStyleSheets();
    for (size_t i = 0; i < inFormatting.CountStyles(); i++) {
        const xVergoWordFormatting::Style* style = inFormatting.FindStyle(i);
        // A place in the list may be empty. The place for plain characters is also passed over
        // unless a paragraph style lies there.
        if (!style || (i == xVergoWordFormatting::kPlainCharacters && !style->isParagraph)) continue;
        xVergoStyleSheet sheet;
        const int16_t id = xVergoWordFormatting::GetStyleSheetID(i);
        sheet.isDefault = id == xVergoStyleSheets::kDefault;
        sheet.isParagraph = style->isParagraph;
        sheet.format = style->paragraph.format;
        // The character look is laid over the paragraph's properties. The font is set after this,
        // so that the number looked up below is the one that stays.
        sheet.format.properties.CopyCharacter(style->characters.look);
        int32_t font = style->characters.fonts[0];
        if (inFormatting.GetFontName(font) == u"Symbol") font = 0; // its text has become ordinary
        sheet.format.properties.SetProperty(PROP_FONT, inFormatting.FontNumberOfFtc(font));
        sheet.states = style->given;
        const VStr<63> name{std::u16string_view(style->name)};
        if (sheet.isDefault)
            sheets.UpdateResource(sheet, id, &name);
        else
            sheets.AddResource(sheet, name, id);
    }
}

// ---- Headers and footers ----

// Each has its place in a list, if it is there: left pages, the others, the first page; headers before footers.
using HeaderRanges = std::array<xVergoWordFile::Range, 6>;
// The order must match the bits of inKinds and the ranges of FindHeaders, since one index serves
// all three.
constexpr std::array<xVergoAreaNumber, 6> kHeaderAreas = {kLeftHeader,    kDefaultHeader, kLeftFooter,
                                                          kDefaultFooter, kFirstHeader,   kFirstFooter};

// Walks through the list of text offsets, in which each header ends where the next entry begins.
// What differs between the versions is where the headers start in the list and whether a missing
// one has a place there.
static HeaderRanges FindHeaders(const xVergoWordFile& inFile, uint32_t inKinds) {
    const std::string_view places = inFile.GetPart(kWordHeaders);
    const xVergoWordFile::Range story = inFile.GetStory(xVergoWordFile::kHeaders);
    const size_t count = places.size() / 4;
    constexpr uint32_t separators = 0x3F; // of footnotes: they come first
    constexpr size_t separatorsOfWord97 = 6;
    // One bit is set for each separator that exists. Bits 0x07 give three, so that the first
    // header is then at place 3.
    const uint32_t given = GetWordNumber<uint8_t>(inFile.GetPart(kWordProperties), 1) & separators;
    size_t next = inFile.IsWord97() ? separatorsOfWord97 : size_t(std::popcount(given));
    HeaderRanges ranges;
    for (size_t i = 0; i < ranges.size(); i++) {
        // Before Word 97 a kind that is not there has no place in the list, so next must stay
        // where it is. Word 97 keeps a place for each of the six.
        if (!inFile.IsWord97() && !(inKinds >> i & 1)) continue;
        const auto place = [&](size_t which) {
            // Offsets count from the start of the story. Clamping keeps a damaged one inside it.
            // Both ends are clamped separately, so an end may still lie before its start; the
            // length test in ReadHeadersFooters drops such a range.
            return story.start + std::clamp(GetWordNumber<int32_t>(places, which * 4), 0, story.end - story.start);
        };
        // A range needs the entry behind it as its end. In Word 97 the last one takes places 11
        // and 12, so the list must have 13 numbers for it.
        if (next + 1 < count) ranges[i] = {place(next), place(next + 1)};
        next++;
    }
    return ranges;
}

static bool ReadHeadersFooters(xVergoDocument& ioDocument, const xVergoWordFile& inFile, uint32_t inKinds,
                               xVergoWordReader& ioReader) {
    const HeaderRanges headers = FindHeaders(inFile, inKinds);
    std::bitset<kAreaCount> hidden;
    for (size_t i = 0; i < headers.size(); i++) {
        if (headers[i].end - headers[i].start <= 1) continue; // each has an end of its own behind its last paragraph
        xVergoEngine& text = ioDocument.GetText(kHeaderAreas[i]);
        if (!text.SetText(ioReader.Read({headers[i].start, headers[i].end - 1}, xVergoWordFile::kHeaders)))
            return false;
        // This has to be asked before the reader goes on to the next range. An area counts as
        // hidden only if it has characters and none of them is shown; an empty one does not.
        hidden[size_t(kHeaderAreas[i])] = text.GetNbChars() > 0 && !ioReader.HasShownText();
    }
    MakeRoomForHeadersAndFooters(ioDocument, hidden);
    LeaveRoomToWrite(ioDocument);
    return true;
}

// ---- The document ----

static void SetPage(xVergoDocument& ioDocument, const xVergoWordPage& inPage) {
    // The page's parameters replace the whole set, so the three that belong to the document and
    // not to the page are put back from the copy.
    ioDocument.ChangeParams([&](xVergoDocParams& p) {
        const xVergoDocParams old = p;
        p = inPage.params;
        p.zoom = old.zoom;
        p.styleSheetCounter = old.styleSheetCounter;
        p.language = old.language;
        FitToPaper(p);
        // The margins are read after FitToPaper, which may change them. With a top margin of 72, a
        // header distance of 36 leaves the header the space from 36 to 72, and a distance of 100
        // is cut to 72, which leaves it none.
        p.headerTopMargin = std::clamp(inPage.headerDistance, 0, p.topMargin);
        p.headerBodyTop = p.topMargin;
        p.footerBodyBottom = std::clamp(inPage.footerDistance, 0, p.bottomMargin);
        p.footerBottomMargin = 0;
    });
    ioDocument.GetPrintableRect() = ioDocument.GetParams().paperRect;
}

static void AddWarnings(const xVergoWordPictures::Counts& inCounts, VString& ioWarnings) {
    const std::pair<int32_t, int32_t> lines[] = {{inCounts.notStored, kPicturesNotStoredAlert},
                                                 {inCounts.linked, kPicturesNotFoundAlert},
                                                 {inCounts.objects, kObjectsLeftOutAlert},
                                                 {inCounts.metafiles, kMetafilesAlert}};
    // Starts with the warnings that are there already, and adds one line for each count that isn't
    // zero, with a return between lines but none in front of the first.
    std::u16string text = ioWarnings.CreateCFString();
    for (const auto& [count, item] : lines) {
        if (count == 0) continue;
        VText line;
        GetPlugInText(kAlertTexts, item, line);
        if (!text.empty()) text += kReturn;
        text += FormatNumber(count, 0) + u' ' + line.CreateCFString();
    }
    ioWarnings.FromCFString(text);
}

int32_t xVergoImportWord::Import(xVergoDocument& ioDocument, VStream& ioStream, VString& ioWarnings,
                                 const VFile* inFile) {
    const std::optional<std::string> data = ReadRest(ioStream);
    if (!data) return kNotOpened;
    xVergoWordFile file;
    if (const int32_t error = file.Open(*data)) return error;

    const xVergoWordPage page(file);
    SetPage(ioDocument, page);
    ReadWordInfos(file, ioDocument.GetInfos());
    xVergoWordLists lists(file);
    const xVergoWordFormatting formatting(file, lists, ioDocument.GetFonts());
    AddStyleSheets(ioDocument, formatting);

    xVergoWordPictures pictures(file, inFile ? inFile->GetRef().Parent() : platform::FileRef());
    // SetPage must have run by now, as the layout is made from the document's parameters.
    const xVergoLayoutSettings layout{ioDocument.GetParams(), ioDocument.GetFonts(), true};
    xVergoWordReader reader(file, formatting, lists, pictures, layout);
    reader.settings = {.numbering = page.numbering,
                       .sectionEnds = page.sectionEnds,
                       .progress =
                           ioDocument.GetWork().NewProgress(kConvertingProgress, int32_t(file.GetText().size()))};
    const auto main = xVergoWordFile::kMain;
    // The headers are read only when the body has been taken. A text that is refused in either
    // ends the import with kNoMemory, and no warnings are added.
    if (!ioDocument.GetText(kBody).SetText(reader.Read(file.GetStory(main), main)) ||
        !ReadHeadersFooters(ioDocument, file, page.headerKinds, reader))
        return kNoMemory;
    AddWarnings(pictures.counts, ioWarnings);
    // Damage goes before content that was left out: a file with both answers kRepaired, though the
    // warnings still name what is missing.
    return file.IsDamaged() ? kRepaired : pictures.counts.HasUnimportedContent() ? kContentLeft : kDone;
}
