// Documents that refer to the host's records, and lie in them.
#include "Host/StandInHost.h"
#include "Platform/desktop/Clock.h"
#include "document/xVergoEditing.h"
#include "document/xVergoHostReference.h"
#include "document/xVergoNativeFile.h"
#include "host/VRecordStream.h"
#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResults.h"
#include "text/xVergoTextExtraction.h"

#include <gtest/gtest.h>

#include <algorithm>

using namespace oldpack;

// Gives each test a script-made table and its number. Rows are added only while the table has
// none, so a table kept from an earlier test isn't filled twice. Members are initialised before
// the constructor's body, which is why the body can already use programs.
class HostData : public testing::Test {
protected:
    HostData() {
        programs.Run(R"(
            books = host.table("Books", {"Title text", "Sold integer", "Text blob", "Cover picture"})
            if books:select() == 0 then
                books:add{Title = "Emma", Sold = 1815}
                books:add{Title = "Persuasion", Sold = 1817}
            end
            books:read(1)
        )");
        table = int16_t(std::stoi(programs.Evaluate("books.number")));
    }

    host::Language& programs = host::StandInHost::Current()->GetLanguage();
    int16_t table;
};

// Plain text of the document with the values that its expressions show, so a test can compare what
// a reader would see.
static std::string ShownText(const xVergoDocument& inDocument) {
    VText text;
    WritePlainText(inDocument.GetEngine(), text, false, false);
    return text.ToUTF8();
}

TEST_F(HostData, ReferencesFollowTheRecord) {
    xVergoDocument document, opened;
    // Fields count from 1 in the order of the table's list, so 1 is Title and 2 is Sold. With the
    // sum below, the text is "Emma" + "1815" + "42".
    for (const int16_t field : {1, 2}) {
        const xVergoHostReference reference(table, field, true);
        ASSERT_EQ(InsertObject(document.GetEngine(), MakeExpression(reference)), kDone);
    }
    const xVergoHostReference sum(VText(u"6 * 7"));
    InsertObject(document.GetEngine(), MakeExpression(sum));
    EXPECT_EQ(ShownText(document), "Emma181542");
    programs.Run("books:read(2)");
    RecomputeExpressions(document);
    EXPECT_EQ(ShownText(document), "Persuasion181742");

    const std::vector<uint8_t> stored =
        WriteToMemory([&](VStream& stream) { EXPECT_TRUE(WriteNativeDocument(document, stream)); });
    // The document was stored while it showed Persuasion. Going back to record 1 first means that
    // "Emma" can only come from evaluating the references while opening.
    programs.Run("books:read(1)");
    // The result is negated, so only zero counts as success.
    EXPECT_TRUE(ReadFromMemory(stored, [&](VStream& stream) { return !ReadNativeDocument(opened, stream); }));
    EXPECT_EQ(ShownText(opened), "Emma181542");
    opened.GetEngine().Select(0, 1);
    const auto reference = GetSelectedExpression(opened.GetEngine());
    ASSERT_TRUE(reference);
    EXPECT_EQ(reference->GetLabel(), u"[Books]Title");
}

// As documents of little-endian machines keep them.
TEST_F(HostData, PicturesOnPagesReadReferencesOfEitherOrder) {
    xVergoDocument document;
    std::vector<uint8_t> data = xVergoHostReference(table, int16_t(1), true).Save();
    // The reversals below touch bytes 0 to 7 and take the address of byte 8, which has to exist.
    ASSERT_GT(data.size(), 8u);
    // Turns one four-byte number and two two-byte numbers around in place.
    for (const auto& [from, to] : {std::pair(0, 4), {4, 6}, {6, 8}}) std::reverse(&data[from], &data[to]);
    const int16_t id =
        document.GetContainer().AddResource("WExp"_code, -1, nullptr, data.data(), uint32_t(data.size()));
    const auto expression = document.GetPicturesInPage().LoadExpression({.isExpression = true, .dataId = id});
    ASSERT_TRUE(expression);
    EXPECT_EQ(expression->GetLabel(), u"[Books]Title");
}

TEST_F(HostData, LongDocumentsAreTheSameInBothKindsOfField) {
    platform::SetClock({2020, 1, 1}); // documents know when they were saved
    xVergoDocument document;
    InsertCharacters(document, std::u16string(50000, u'x'));
    // Fields 3 and 4 are the text and the picture. The same stream writes and then reads each, and
    // writing has to be closed before reading opens.
    for (const int16_t field : {3, 4}) {
        VRecordStream stream(table, field);
        ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
        EXPECT_TRUE(WriteNativeDocument(document, stream));
        EXPECT_EQ(stream.DoCloseWriting(true), VE_OK);

        xVergoDocument opened;
        ASSERT_EQ(stream.DoOpenReading(), VE_OK);
        EXPECT_EQ(ReadNativeDocument(opened, stream), kDone);
        EXPECT_EQ(opened.GetEngine().GetNbChars(), 50000);
    }
    const platform::Buffer text = *gEngine->GetFieldData(table, 3), cover = *gEngine->GetFieldData(table, 4);
    // 50000 characters of two bytes each are 100000 bytes, and the rest of the document comes on
    // top.
    EXPECT_GT(text.Size(), 100000u);
    EXPECT_TRUE(std::ranges::equal(std::span(text.Data(), text.Size()), std::span(cover.Data(), cover.Size())));
    platform::RunClock();
}
