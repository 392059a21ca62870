/*
 * Tests what copying writes into a scrap and what pasting makes of text and pictures that come
 * without the program's own format. SimpleScrap stores a flavour as soon as it is put there, so it
 * serves as a reference and as a place to look at single flavours. The tests share the global
 * clipboard gClipScrap and clear it before they use it and again at the end, so that no flavour of
 * one is pasted by the next.
 */
#include "formats/xVergoScrapData.h"

#include "Platform/desktop/Clipboard.h"
#include "core/VMemoryMgr.h"
#include "formats/FormatDocuments.h"
#include "formats/SampleDocument.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextPictures.h"

#include <gtest/gtest.h>

#include <map>

using namespace oldpack;

// One whose data have to be there from the start.
struct SimpleScrap : VScrap {
    int32_t UpdateFlavors() override { return int32_t(flavours.size()); }
    bool HasFlavor(VCode inType) override { return flavours.contains(inType); }
    // No block is handed out here; the tests read the flavours directly.
    VBlockID GetFlavorData(VCode) override { return 0; }
    uint32_t GetFlavorSize(VCode inType) override { return uint32_t(flavours[inType].size()); }
    bool PutFlavor(VCode inType, const void* inData, uint32_t inSize) override {
        const auto* data = static_cast<const uint8_t*>(inData);
        flavours[inType].assign(data, data + inSize);
        return true;
    }
    std::map<VCode, std::vector<uint8_t>> flavours;
};

// The block is the caller's to dispose of, so the bytes are copied out under a lock first and the
// block is freed afterwards.
static std::vector<uint8_t> GetCopied(VCode inType) {
    const VBlockID block = gClipScrap->GetFlavorData(inType);
    const std::vector<uint8_t> data(VBlockLock(block).Bytes().begin(), VBlockLock(block).Bytes().end());
    gMemory->DisposeHandle(block);
    return data;
}

TEST(ScrapData, OfLongTextsIsWrittenWhenAskedForAsItWasCopied) {
    xVergoDocument document;
    constexpr int32_t borders[] = {1};
    MakeSample(document, borders);
    xVergoEngine& text = document.GetEngine();
    {
        const xVergoUpdate update(document);
        text.Select(text.GetNbChars(), text.GetNbChars());
        // Each round adds 11 characters, so 6364 rounds give 70004, more than 16 bits can count.
        std::u16string rest;
        while (rest.size() < 70000) rest += u"more of it\r";
        text.Insert(rest);
        text.Select(text.GetNbChars(), text.GetNbChars());
        InsertObject(text, MakePageNumber(0));
        text.Select(3, text.GetNbChars());
    }
    SimpleScrap expected;
    CopyToScrap(document, expected);
    // The loop below checks only the flavours found here, so with an empty map it would pass
    // without testing anything.
    ASSERT_EQ(expected.flavours.size(), 6u);
    gClipScrap->Clear();
    CopyToScrap(document, *gClipScrap);
    // Both scraps were filled from the same selection. Emptying the document before the clipboard
    // is read shows that data written later doesn't depend on what the document holds by then.
    document.MakeEmpty();
    for (const auto& [type, data] : expected.flavours) {
        EXPECT_TRUE(gClipScrap->HasFlavor(type));
        EXPECT_TRUE(GetCopied(type) == data) << char(type >> 24) << char(type >> 16) << char(type >> 8) << char(type);
    }
    gClipScrap->Clear();
}

TEST(ScrapData, TextWithoutALookOfItsOwnGetsThatOfItsPlace) {
    static constexpr xVergoColumn columns[] = {{0, 100, xVergoTab::kLeft, true}, {100, 200}};
    const std::pair<VCode, std::string_view> cases[] = {
        {"TEXT"_code, "word"},
        {"TEXT"_code, "one\rtwo\r"},
        {"TEXT"_code, "one\ttwo"},
        {"RTF "_code, "{\\rtf1 one\\par two\\tab three}"},
    };
    RegisterScrapFlavours();
    for (const bool isInTable : {false, true})
        for (const auto& [type, data] : cases) {
            gClipScrap->Clear();
            gClipScrap->PutFlavor(type, data.data(), uint32_t(data.size()));
            xVergoDocument document;
            xVergoEngine& text = document.GetEngine();
            std::u16string tab;
            AppendTab(tab);
            // A tab stands before and after each cell, so the row has six characters: a tab, ab, a
            // tab, and two tabs for the empty second cell. Position 2 below is then between a and
            // b; in the plain paragraph it is the end.
            text.Insert(isInTable ? tab + u"ab" + tab + tab + tab : u"ab");
            text.SelectAll();
            const std::pair<int32_t, int32_t> look[] = {
                {PROP_BOLD, 1}, {PROP_SIZE, 24}, {PROP_FONT, document.GetFonts().GetFontNumber(VStr<31>("Courier"))}};
            for (const auto& [id, value] : look) text.SetProperty(id, value);
            if (isInTable) text.SetTabs(xVergoRow::MakeStops(columns, 5, false));
            if (!isInTable) text.SetProperty(PROP_ALIGNMENT, 1);
            text.Select(2, 2);
            EXPECT_EQ(PasteFromScrap(document, *gClipScrap, xVergoAsker::kPerson), kDone);
            text.SelectAll();
            EXPECT_GT(text.GetNbChars(), isInTable ? 6 : 2);
            for (const auto& [id, value] : look)
                EXPECT_TRUE(text.GetPropertyState(id) && text.GetCurrentProperty(id) == value) << data << ' ' << id;
            // No value is compared, since the alignment 1 is only set outside the table.
            EXPECT_TRUE(text.GetPropertyState(PROP_ALIGNMENT)) << data;
        }
    gClipScrap->Clear();
    UnregisterScrapFlavours();
}

// What comes from other programs in place of a whole line is a line like that one.
TEST(ScrapData, TextWithoutALookReplacesLinesByOnesLikeThem) {
    static constexpr xVergoColumn columns[] = {{0, 100, xVergoTab::kLeft, true}, {100, 200}};
    const struct {
        // The text below has 17 characters: the line ab with its return is 0 to 3, the rows are 3
        // to 10 and 10 to 17. So 4 to 8 runs from a to b without the row's outer tabs, and still
        // the pasted row takes the place of the whole row.
        int32_t start, end;
        const char *copied, *expected;
    } cases[] = {
        {0, 3, "one", "one\n\ta\t\tb\t\n\tc\t\td\t\n"},
        {0, 3, "one\rtwo\r", "one\ntwo\n\ta\t\tb\t\n\tc\t\td\t\n"},
        {3, 10, "one", "ab\none\n\tc\t\td\t\n"},
        {3, 10, "1\t2\r3\t4", "ab\n\t1\t\t2\t\n\t3\t\t4\t\n\tc\t\td\t\n"}, // cells of a spreadsheet
        {10, 10, "1\t2\r", "ab\n\ta\t\tb\t\n\t1\t\t2\t\n\tc\t\td\t\n"},    // where a row was cut
        {4, 8, "1\t2\r", "ab\n\t1\t\t2\t\n\tc\t\td\t\n"},                  // in place of two cells
    };
    for (const auto& [start, end, copied, expected] : cases) {
        gClipScrap->Clear();
        gClipScrap->PutFlavor("TEXT"_code, copied, uint32_t(strlen(copied)));
        xVergoDocument document;
        xVergoEngine& text = document.GetEngine();
        std::u16string tab;
        AppendTab(tab);
        text.Insert(u"ab\r" + tab + u"a" + tab + tab + u"b" + tab + u"\r" + tab + u"c" + tab + tab + u"d" + tab +
                    u"\r");
        text.SetProperty(text.Describe(0, 1), PROP_ALIGNMENT, 1);
        text.SetTabs(text.Describe(4, 16), xVergoRow::MakeStops(columns, 5, false));
        text.Select(start, end);
        EXPECT_EQ(PasteFromScrap(document, *gClipScrap, xVergoAsker::kPerson), kDone);
        EXPECT_EQ(TextOf(text), expected) << copied;
        // Position 1 is in the first line in each case, whether that is ab or the pasted one; it
        // must keep its alignment and not become part of the table.
        EXPECT_EQ(text.Describe(1, 1).typing.properties.GetProperty(PROP_ALIGNMENT), 1) << copied;
        EXPECT_FALSE(xVergoRow::FindAt(text, 1)) << copied;
        EXPECT_TRUE(xVergoRow::FindAt(text, text.GetNbChars() - 2)) << copied;

        // Other programs get one tab between two cells.
        SimpleScrap scrap;
        // The last seven characters are the row of c and d with its tabs and return. The outer
        // tabs are dropped on copying, and each character is written as two bytes with the high
        // one first.
        text.Select(text.GetNbChars() - 7, text.GetNbChars());
        CopyToScrap(document, scrap);
        EXPECT_EQ(scrap.flavours["utxt"_code], (std::vector<uint8_t>{0, 'c', 0, '\t', 0, 'd', 0, '\r'})) << copied;
    }
    gClipScrap->Clear();
}

TEST(ScrapData, SeveralPicturesAreOneStep) {
    std::vector<std::vector<uint8_t>> pictures;
    for (const int32_t width : {20, 30, 40}) {
        VPictureRecorder recorder(0, 0, width, 10);
        recorder.FillRect(0, 0, width, 10);
        pictures.push_back(recorder.GetPictData()->ToPict());
    }
    pictures.insert(pictures.begin() + 1, std::vector<uint8_t>{1, 2, 3}); // a damaged one costs no other
    gClipScrap->Clear();
    for (const auto& [type, data] : platform::FlavoursOfPictures(pictures))
        gClipScrap->PutFlavor(type, data.data(), uint32_t(data.size()));
    xVergoDocument document;
    document.GetUndo().Resume();
    EXPECT_EQ(PasteFromScrap(document, *gClipScrap), kDone);
    xVergoEngine& text = document.GetEngine();
    // There is one character for each readable picture, and 2 to 3 is the last one, 40 wide. A
    // single Undo has to remove all three and leave no further step.
    EXPECT_EQ(text.GetNbChars(), 3);
    text.Select(2, 3);
    EXPECT_EQ(GetSelectedTextPictureInfo(text)->width, 40);
    document.GetUndo().Undo();
    EXPECT_EQ(text.GetNbChars(), 0);
    EXPECT_FALSE(document.GetUndo().CanUndo());
    gClipScrap->Clear();
}
