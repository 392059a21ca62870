/*
 * Saves documents in the Word format, reads them back and compares the copies with the originals.
 * SaveWord and OpenWord make up that round trip, and RTF written from the documents shows what is
 * compared there as text, such as picture widths and paper sizes. The container that holds Word's
 * streams is also written and read on its own. Python's olefile, catdoc and file read results too,
 * so that an error shared by writer and reader still shows. Two tests save to real files through
 * SaveDocumentAs, to see both the reported result and what is left on the disk.
 */
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoPrintSettings.h"
#include "formats/SampleDocument.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/word/xVergoExportWord.h"
#include "formats/word/xVergoImportWord.h"
#include "formats/word/xVergoOleReader.h"
#include "formats/word/xVergoOleWriter.h"
#include "formats/xVergoFormatPictures.h"
#include "support/Folders.h"
#include "support/RunCommand.h"
#include "system/VFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextPictures.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using namespace std::string_literals;
using testing::HasSubstr;

static std::string SaveWord(xVergoDocument& ioDocument) {
    return Save([&](VStream& stream) { return xVergoExportWord::Export(ioDocument, stream); });
}

// Insists on kDone and on no warnings, so it suits only documents that come back in full. A test
// that expects something to stay behind has to call Import itself.
static void OpenWord(xVergoDocument& ioDocument, std::string_view inData) {
    VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    VText warnings;
    EXPECT_EQ(xVergoImportWord::Import(ioDocument, stream, warnings), kDone);
    EXPECT_EQ(warnings.ToUTF8(), "");
}

TEST(WordWriter, TextComesBackAsItWas) {
    xVergoDocument document, copy;
    static constexpr int32_t borders[] = {0, 1, 2, 6, 7, 8, 9, 10, 11}; // the dotted ones become lines
    Styled text = MakeSample(document, borders);
    constexpr int32_t dark = 0x800000; // on which others would make text white
    text.Set(PROP_TEXT_COLOR, 0).Set(PROP_BACK_COLOR, dark) << u"black\r";
    text.Set(PROP_BACK_COLOR, -1) << u"plain\r";
    text.Set(PROP_PARA_BACK_COLOR, dark) << u"black";
    text.Fill(document);
    OpenWord(copy, SaveWord(document));
    ExpectSameDocument(copy, document);
}

TEST(WordWriter, PhotosAreAsWideAsOnThePage) {
    xVergoDocument document, copy;
    document.ChangeParams([](auto& page) { page.columnCount = 2; });
    const std::u16string photo = StoreTextPicture(Drawing(), {.width = 4000, .height = 2000});
    (Styled().Set(PROP_LEFT_INDENT, 30) << photo).Fill(document);
    (Styled() << photo).Fill(document, kDefaultHeader);
    OpenWord(copy, SaveWord(document));
    // The picture in the body loses the indent of 30 from its column, the one in the header has
    // the whole line. RTF counts 20 twips to a point: a column of 230 would be looked for as
    // \picwgoal4000, and the backslash after it keeps 40001 from matching.
    const int32_t column = document.GetParams().GetTextWidth(false), line = document.GetParams().GetTextWidth(true);
    for (const std::string& rtf : {SaveRTF(document), SaveRTF(copy)})
        for (const int32_t width : {column - 30, line})
            EXPECT_THAT(rtf, HasSubstr("\\picwgoal" + std::to_string(width * 20) + "\\"));
}

// Which nobody here can draw.
TEST(WordWriter, MetafilesGoOutAsTheyCameIn) {
    // Without the s after the literals, the text would end at the first zero byte. The 4 bytes and
    // 36 fillers put " EMF" at offset 40, where an enhanced metafile has its signature.
    const std::string emf = "\1\0\0\0"s + std::string(36, 'x') + " EMF", wmf = "\1\0\x09\0\0\3"s;
    for (const std::string& data : {emf, wmf}) {
        xVergoDocument document, copy;
        (Styled() << StoreTextPicture(*MakeFormatPicture(data, kHostImage), {.width = 10, .height = 20}))
            .Fill(document);
        const std::string word = SaveWord(document);
        VPtrStream stream(word.data(), uint32_t(word.size()));
        stream.DoOpenReading();
        VText warnings;
        // The picture's data is kept, yet the import reports kContentLeft, which OpenWord would
        // not accept.
        EXPECT_EQ(xVergoImportWord::Import(copy, stream, warnings), kContentLeft);
        const std::string rtf = Save([&](VStream& to) { return xVergoExportRTF::Export(copy, to); });
        EXPECT_THAT(rtf, HasSubstr(" " + ToHex(std::vector<uint8_t>(data.begin(), data.end())) + "}"));
    }
}

static std::string MakeStreamData(size_t inSize) {
    std::string data(inSize, '\0');
    // The size sets the first byte: a stream of 65 bytes begins 65, 72, 79. Adding i / 256 makes
    // each block of 256 bytes differ from the one before, so swapped or repeated sectors show. The
    // pattern starts again only after 65,536 bytes.
    for (size_t i = 0; i < inSize; i++) data[i] = char((i * 7 + inSize + i / 256) & 0xFF);
    return data;
}

// Short streams share sectors, and long files list theirs outside the header.
TEST(OleWriter, StreamsOfAnySizeAreFound) {
    // The sizes lie on both sides of the format's limits: 64 bytes fill one short sector, and from
    // 4096 on a stream gets sectors of its own. With sectors of 512 bytes, the last stream takes
    // 15,625 of them, whose table needs 123 sectors, more than the 109 that the header can list.
    static constexpr std::pair<const char16_t*, size_t> kStreams[] = {
        {u"empty", 0},    {u"one", 1},     {u"full", 64},       {u"over", 65},
        {u"short", 4095}, {u"long", 4096}, {u"huge", 8'000'000}};
    xVergoOleWriter writer(std::string_view("0123456789abcdef"));
    for (const auto& [name, size] : kStreams) writer.CreateStream(name, MakeStreamData(size));
    const std::vector<uint8_t> bytes = WriteToMemory([&](VStream& stream) { EXPECT_TRUE(writer.Write(stream)); });
    xVergoOleReader reader({reinterpret_cast<const char*>(bytes.data()), bytes.size()});
    ASSERT_EQ(reader.Open(), xVergoOleReader::kOpen);
    for (const auto& [name, size] : kStreams)
        EXPECT_TRUE(reader.OpenStream(VText(name).ToUTF8()).data == MakeStreamData(size)) << size;

    TemporaryFolder folder;
    WriteContents(folder.Path("ole"), {bytes.begin(), bytes.end()});
    // A second reader that shares no code with the writer. With raise_defects at 10, olefile stops
    // even at defects it isn't sure of, instead of reading on.
    std::istringstream found = RunPython("import olefile\n"
                                         "f = olefile.OleFileIO('" +
                                         folder.Path("ole") +
                                         "', raise_defects=10)\n"
                                         "for n in f.listdir(): print(n[0], len(f.openstream(n).read()))");
    std::map<std::string, size_t> sizes;
    for (auto [name, size] = std::pair(std::string(), size_t(0)); found >> name >> size;) sizes[name] = size;
    for (const auto& [name, size] : kStreams) EXPECT_EQ(sizes[VText(name).ToUTF8()], size);
}

TEST(WordWriter, StyleSheetsBuildOnTheDefaultOne) {
    xVergoDocument document, copy;
    xVergoStyleSheets& styleSheets = document.GetStyleSheets();
    const auto add = [&](const char* name, bool isParagraph, std::initializer_list<std::pair<int32_t, int32_t>> looks) {
        xVergoStyleSheet styleSheet;
        styleSheet.isParagraph = isParagraph;
        for (const auto& [id, value] : looks) {
            styleSheet.states[id] = true;
            styleSheet.format.properties.SetProperty(id, value);
        }
        return styleSheets.AddResource(styleSheet, VStr<63>(name));
    };
    xVergoStyleSheet normal;
    ASSERT_TRUE(styleSheets.LoadResource(xVergoStyleSheets::kDefault, normal));
    // The default sheet becomes bold at 14, so Quiet must state in the file that it is at 10 and
    // not bold. If a bold of 0 were left out as nothing special, Quiet would come back bold.
    normal.format.properties.SetProperty(PROP_SIZE, 14);
    normal.format.properties.SetProperty(PROP_BOLD, 1);
    styleSheets.UpdateResource(normal, xVergoStyleSheets::kDefault);
    const int16_t quiet = add("Quiet", true, {{PROP_SIZE, 10}, {PROP_BOLD, 0}, {PROP_ALIGNMENT, 1}});
    const int16_t loud = add("Loud", false, {{PROP_BOLD, 1}, {PROP_TEXT_COLOR, 0x0000FF}});
    // Settings stay in force from one run to the next, hence the resets. Loud sets only boldness
    // and colour, so its text stands at 14 in the first paragraph and at 10 in the second.
    Styled text;
    text.Set(PROP_SIZE, 14).Set(PROP_BOLD, 1).Set(PROP_STYLE_SHEET, 1) << u"normal ";
    text.Set(PROP_STYLE_SHEET, loud).Set(PROP_TEXT_COLOR, 0x0000FF) << u"loud\r";
    text.Set(PROP_ALIGNMENT, 1).Set(PROP_STYLE_SHEET, quiet).Set(PROP_TEXT_COLOR, 0).Set(PROP_BOLD, 0);
    text.Set(PROP_SIZE, 10) << u"quiet ";
    text.Set(PROP_STYLE_SHEET, loud).Set(PROP_TEXT_COLOR, 0x0000FF).Set(PROP_BOLD, 1) << u"loud";
    text.Fill(document);
    OpenWord(copy, SaveWord(document));
    ExpectSameDocument(copy, document);

    const auto look = [&](const char* name, int32_t id) {
        // Sheets are looked up by name, which holds even if the copy numbers them differently.
        xVergoStyleSheet styleSheet;
        EXPECT_TRUE(copy.GetStyleSheets().LoadNamedResource(VStr<63>(name), styleSheet)) << name;
        return styleSheet.format.properties.GetProperty(id);
    };
    EXPECT_EQ(look("Quiet", PROP_SIZE), 10);
    EXPECT_EQ(look("Quiet", PROP_BOLD), 0);
    EXPECT_EQ(look("Quiet", PROP_ALIGNMENT), 1);
    EXPECT_EQ(look("Loud", PROP_TEXT_COLOR), 0x0000FF);
    EXPECT_EQ(copy.GetStyleSheets().CountStyleSheets(),
              styleSheets.CountStyleSheets()); // else each saving would add one
}

// Whose formatting fills many pages of the file.
TEST(WordWriter, LongDocumentsKeepAllTheirFormatting) {
    xVergoDocument document, copy;
    Styled text;
    // Each paragraph differs from the one before in all four properties, so neighbours can't share
    // one stretch of formatting. Tabs run from 1 to 296 and come round after 60 paragraphs,
    // indents after 100.
    for (int32_t i = 0; i < 3000; i++) {
        text.Set(PROP_BOLD, i & 1).Set(PROP_SIZE, 8 + i % 9).Set(PROP_LEFT_INDENT, i % 100);
        text.Set(PROP_TAB, xVergoTab{int16_t(i % 60 * 5 + 1), 0, xVergoTab::kLeft}.ToValue());
        text << u"text\r";
    }
    text.Fill(document);
    OpenWord(copy, SaveWord(document));
    ExpectSameDocument(copy, document);
}

// What others make of it.
TEST(WordWriter, OthersReadTheText) {
    xVergoDocument document;
    (Styled() << u"Grüße, Ж and €\rsecond").Fill(document);
    (Styled() << u"above").Fill(document, kDefaultHeader);
    document.GetInfos().title = VStr<255>("Letter");
    TemporaryFolder folder;
    const std::string path = folder.Path("text.doc");
    WriteContents(path, SaveWord(document));
    const std::string text = RunCommand("catdoc -w -d utf-8 " + path + " 2>/dev/null");
    // The body has to come first: were the header's "above" put before it, this would fail.
    EXPECT_THAT(text, testing::StartsWith("Grüße, Ж and €\n"));
    EXPECT_THAT(text, HasSubstr("second"));
    EXPECT_THAT(RunCommand("file " + path), HasSubstr("Title: Letter"));
}

TEST(WordWriter, AFullDiskCostsNothingOld) {
    const SmallDisk disk;
    if (!disk.IsMounted()) GTEST_SKIP() << "needs root";
    const std::string path = disk.Path("letter.doc");
    WriteContents(path, "old");
    const auto save = [&](size_t inCharacters) {
        xVergoDocument document;
        (Styled() << std::u16string(inCharacters, u'x')).Fill(document);
        return SaveDocumentAs(document, std::make_unique<VFile>(disk.File("letter.doc"), "DOC8"_code, 0), "DOC8"_code);
    };
    // The text that doesn't fit must leave the old file as it was, so the new one can't be written
    // straight over it. The short text must then fit on the same disk, which it couldn't if the
    // failed attempt still filled it.
    EXPECT_EQ(save(100'000), kNotWritten);
    EXPECT_EQ(Contents(path), "old");
    EXPECT_EQ(save(100), kDone);
    EXPECT_THAT(Contents(path), testing::StartsWith(kOleSignature));
}

TEST(WordWriter, TellsThatPicturesOnPagesStayBehind) {
    const TemporaryFolder folder;
    xVergoDocument document;
    document.GetPicturesInPage().AddPicture(Drawing(), {});
    const auto save = [&] {
        return SaveDocumentAs(document, std::make_unique<VFile>(folder.File("a.doc"), "DOC8"_code, 0), "DOC8"_code);
    };
    // kContentLeft is no failure: the file is written all the same, only without the picture.
    EXPECT_EQ(save(), kContentLeft);
    EXPECT_THAT(Contents(folder.Path("a.doc")), testing::StartsWith(kOleSignature));
    document.GetPicturesInPage().DeleteAll();
    EXPECT_EQ(save(), kDone);
}

// Others know papers by their exact size, which whole points don't give.
TEST(WordWriter, PapersStayWhatTheyAreThereAndInRTF) {
    // A page within a point or two of a known paper gets that paper's exact size, and others get
    // 20 twips to a point, as 501 gives 10020. Reading rounds down: 16838 / 20 is 841.9 and gives
    // 841. That is why a page of 842 is written as 16840.
    const struct {
        VRect page;
        std::string twips;
        int32_t readHeight;
    } cases[] = {{{0, 0, 612, 790}, "\\paperw12240\\paperh15840\\", 792}, // as whole millimetres give it
                 {{0, 0, 595, 841}, "\\paperw11906\\paperh16838\\", 841},
                 {{0, 0, 595, 842}, "\\paperw11906\\paperh16840\\", 842}, // with room for all of a full page
                 {{0, 0, 841, 595}, "\\paperw16838\\paperh11906\\", 595},
                 {{0, 0, 501, 703}, "\\paperw10020\\paperh14060\\", 703}};
    for (const auto& each : cases) {
        xVergoDocument word, rtf;
        for (xVergoDocument* document : {&word, &rtf})
            document->ChangeParams([&](xVergoDocParams& params) { params.paperRect = each.page; });
        // Each document is read over itself, so sizes that creep would show by the third round.
        // The page of 790 becomes 792 in the first one and must then stay there.
        for (int i = 0; i < 3; i++) {
            const std::string data = Save([&](VStream& stream) { return xVergoExportRTF::Export(rtf, stream); });
            EXPECT_THAT(data, HasSubstr(each.twips));
            EXPECT_EQ(data.find("\\lndscpsxn") != data.npos, each.page.width > each.page.height);
            OpenRTF(rtf, data);
            OpenWord(word, SaveWord(word));
        }
        for (const xVergoDocument* document : {&word, &rtf})
            EXPECT_EQ(document->GetParams().paperRect, VRect(0, 0, each.page.width, each.readHeight));
    }

    xVergoDocument legal;
    legal.GetPrintSession().SetPaperSizeInPoints(612, 1008);
    legal.ChangeParams([](xVergoDocParams& params) { params.paperRect = {0, 0, 612, 1009}; }); // by whole millimetres
    // The print session's paper wins over the page, which is a point too high: 1009 points would
    // give 20180.
    EXPECT_EQ(GetPaperInTwips(legal), (VPageSize{12240, 20160}));
}

// Also those without rules, which look like any text with tab stops.
TEST(WordWriter, RowsOfTablesStayRowsThereAndInRTF) {
    static constexpr xVergoColumn columns[] = {{0, 100}, {100, 200, xVergoTab::kCentred}, {200, 300}};
    for (const bool endsCells : {false, true}) {
        Styled row;
        const xVergoTabs stops = xVergoRow::MakeStops(columns, 5, endsCells);
        for (const xVergoTab& tab : stops.GetStored()) row.Set(PROP_TAB, tab.ToValue());
        // Cells either just begin with a tab or also end with one, so between a and b stand one or
        // two tabs. Both forms must be found as three cells.
        for (const char16_t* text : {u"a", u"b", u"c"}) {
            row.Tab() << text;
            if (endsCells) row.Tab();
        }
        xVergoDocument document, word, rtf;
        (row << u"\r").Fill(document);
        OpenWord(word, SaveWord(document));
        OpenRTF(rtf, Save([&](VStream& stream) { return xVergoExportRTF::Export(document, stream, false); }));
        for (const xVergoDocument* copy : {&word, &rtf}) {
            const std::optional<xVergoRow> found = xVergoRow::FindAt(copy->GetText(kBody), 1);
            EXPECT_EQ(found ? found->CountCells() : 0, 3) << endsCells << (copy == &rtf);
        }
    }
}
