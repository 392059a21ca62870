/*
 * Holds a document against others that should equal it. CheckDocument takes the text and selection
 * of each area, lays them out again from nothing and expects the result of stepwise editing to be
 * the same. SaveNative and OpenNative pass a document through bytes in memory; ExpectSameDocument
 * compares two documents after bringing their texts to a common form. An ASSERT leaves just the
 * function it stands in, so a caller that must stop has to ask for failures itself.
 */
#include "DocumentChecks.h"

#include "document/xVergoNativeFile.h"
#include "document/xVergoReading.h"
#include "text/xVergoChunks.h"
#include "text/xVergoTextCodec.h"

#include <gtest/gtest.h>

using namespace oldpack;

using Bytes = std::vector<uint8_t>;

// The same text, with the same selection, made at one go.
struct Anew {
    Anew(xVergoDocument& inDocument, xVergoAreaNumber inArea)
        : settings{inDocument.GetParams(), inDocument.GetFonts(), inArea == kBody} {
        const xVergoEngine& text = inDocument.GetArea(inArea).engine;
        engine.SetText(text.GetData());
        engine.Select(text.GetSelectionStart(), text.GetSelectionEnd());
        // The inner call runs first: pages are made from finished lines, and the result of
        // lines.Update() is handed on to them.
        pages.Update(lines.Update());
    }

    // Members are constructed in this order, and later ones take earlier ones: engine needs owner,
    // lines needs settings and engine, pages needs settings.params and lines.
    xVergoLayoutSettings settings;
    xVergoTextOwner owner;
    xVergoEngine engine{owner};
    xVergoLines lines{settings, engine};
    xVergoPages pages{settings.params, lines};
};

static void CheckSelection(const xVergoEngine& inText, const xVergoEngine& inAnew) {
    // One array for each text, so that a single failure prints these positions together.
    const auto describe = [](const xVergoEngine& text) {
        return std::array{text.GetSelectionDataStart(),
                          text.GetSelectionDataEnd(),
                          text.GetParagraphStart(),
                          text.GetParagraphEnd(),
                          text.GetParagraphDataStart(),
                          text.GetParagraphDataEnd(),
                          text.GetWordStart(),
                          text.GetWordEnd(),
                          text.GetSelectedParagraphCount()};
    };
    EXPECT_EQ(describe(inText), describe(inAnew));
    EXPECT_TRUE(inText.GetSelectionStates() == inAnew.GetSelectionStates());
    EXPECT_TRUE(inText.GetSelectionStartProperties() == inAnew.GetSelectionStartProperties());
    EXPECT_TRUE(inText.GetCurrentTabs() == inAnew.GetCurrentTabs());
}

void CheckDocument(xVergoDocument& inDocument) {
    for (const xVergoAreaNumber number : kAreaOrder) {
        SCOPED_TRACE(number);
        const xVergoTextArea& area = inDocument.GetArea(number);
        // Comes before the comparison, which walks these structures and would mean little if they
        // were broken.
        ASSERT_TRUE(area.engine.CheckConsistency());
        ASSERT_TRUE(area.lines.CheckConsistency());
        const Anew anew(inDocument, number);
        CheckSelection(area.engine, anew.engine);
        // The loop below tests line alone and dereferences other unasked; equal counts keep other
        // from running out first.
        ASSERT_EQ(area.lines.GetNbLines(), anew.lines.GetNbLines());
        xVergoLines::Place line = area.lines.GetLine(0), other = anew.lines.GetLine(0);
        for (; line; area.lines.GetList().Next(line), anew.lines.GetList().Next(other))
            ASSERT_TRUE(*line == *other) << "line " << line.index;
        if (number != kBody) continue;
        ASSERT_EQ(inDocument.GetPages().GetPageCount(), anew.pages.GetPageCount());
        for (int32_t page = 0; page < anew.pages.GetPageCount(); page++)
            ASSERT_TRUE(inDocument.GetPages().GetPage(page) == anew.pages.GetPage(page)) << "page " << page;
    }
}

Bytes SaveNative(xVergoDocument& ioDocument) {
    return WriteToMemory([&](VStream& stream) { EXPECT_TRUE(WriteNativeDocument(ioDocument, stream)); });
}

int32_t OpenNative(xVergoDocument& ioDocument, std::span<const uint8_t> inBytes) {
    // Stays -1 if the lambda isn't run. The lambda returns true in any case, so the outcome of
    // ReadContents leaves through this variable.
    int32_t result = -1;
    ReadFromMemory(inBytes, [&](VStream& stream) {
        result = ReadContents(ioDocument, [&] { return ReadNativeDocument(ioDocument, stream); });
        return true;
    });
    return result;
}

// A text in which each block says something new: what documents that look the same have in common.
static Bytes Normalize(std::u16string_view inText) {
    std::u16string text;
    // running is the format at the cursor, written the one that the output has told so far. Their
    // difference is appended just before an item, so a property that is set and set back before
    // the next letter leaves no trace, nor does one behind the last letter.
    xVergoFormat written, running;
    bool startsParagraph = true;
    const auto append = [&](std::u16string_view item, bool endsParagraph) {
        // Paragraph properties are told at the first item of a paragraph. If they change in its
        // midst, that shows at the next paragraph.
        if (startsParagraph) {
            AppendParagraphChanges(text, written, running);
            written.CopyParagraph(running);
        }
        AppendCharacterChanges(text, written.properties, running.properties);
        written.properties.CopyCharacter(running.properties);
        text += item;
        startsParagraph = endsParagraph;
    };
    // Text goes in character by character, since a return within a run ends a paragraph and the
    // next character has to tell paragraph changes again. Objects are copied whole.
    for (xVergoTextCursor cursor(inText); cursor.Next();) {
        if (cursor.IsProperty())
            running.Apply(cursor.GetTag(), cursor.GetValue());
        else if (cursor.IsObject())
            append(inText.substr(size_t(cursor.GetPosition()), size_t(cursor.GetEnd() - cursor.GetPosition())),
                   IsBreakTag(cursor.GetTag()));
        else
            for (const UniChar& character : cursor.GetText()) append({&character, 1}, character == kReturn);
    }
    return EncodeDocumentText(text);
}

static void ExpectSameStyleSheets(const xVergoStyleSheets& inA, const xVergoStyleSheets& inB) {
    // Has to hold before the loop, which takes its ids from inA alone.
    ASSERT_EQ(inA.GetStyleSheetList(), inB.GetStyleSheetList());
    for (const int16_t id : inA.GetStyleSheetList()) {
        xVergoStyleSheet a, b;
        ASSERT_TRUE(inA.LoadResource(id, a) && inB.LoadResource(id, b));
        EXPECT_TRUE(a.format == b.format && a.states == b.states) << "style sheet " << id;
    }
}

void ExpectSameDocument(xVergoDocument& inA, xVergoDocument& inB) {
    for (const xVergoAreaNumber area : kAreaOrder) {
        const Bytes a = Normalize(inA.GetArea(area).engine.GetData()),
                    b = Normalize(inB.GetArea(area).engine.GetData());
        ASSERT_EQ(a, b) << "text " << area;
    }
    xVergoDocParams params = inA.GetParams();
    params.zoom = inB.GetParams().zoom; // which comes back on demand only
    EXPECT_TRUE(params == inB.GetParams());
    EXPECT_EQ(inA.GetInfos().title.ToUTF8(), inB.GetInfos().title.ToUTF8());
    // Just the number of fonts is compared here, not their names.
    EXPECT_EQ(inA.GetFonts().CountFonts(), inB.GetFonts().CountFonts());
    ExpectSameStyleSheets(inA.GetStyleSheets(), inB.GetStyleSheets());
    ASSERT_EQ(inA.GetPicturesInPage().GetCount(), inB.GetPicturesInPage().GetCount());
    for (int32_t i = 0; i < inA.GetPicturesInPage().GetCount(); i++) {
        const xVergoPictureInPage &a = inA.GetPicturesInPage().GetPicture(i),
                                  &b = inB.GetPicturesInPage().GetPicture(i);
        EXPECT_EQ(std::tie(a.left, a.top, a.width, a.height, a.pageCode, a.behind, a.mode),
                  std::tie(b.left, b.top, b.width, b.height, b.pageCode, b.behind, b.mode));
        // The picture's data isn't compared with that of inA; it has to be readable in inB.
        EXPECT_TRUE(inB.GetPicturesInPage().ReadPictureData(b));
    }
}
