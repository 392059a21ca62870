#include "formats/FormatDocuments.h"
#include "formats/WordFileMaker.h"
#include "formats/word/xVergoImportWord.h"
#include "support/Folders.h"
#include "support/RunCommand.h"

#include <gtest/gtest.h>

using namespace oldpack;

static int32_t ReadWordFile(xVergoDocument& ioDocument, std::string_view inData) {
    VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    VText warnings;
    return ImportWord(ioDocument, stream, warnings);
}

TEST(WordReader, ReadsOlderDocuments) {
    WordFileMaker file(WordFileMaker::kWord6);
    file.AddFont("Times New Roman CYR", 204);
    file.AddStyle("Quote", 0, Hex("11D002"), Hex("5601"));
    file.Add(u"caf\u00E9 ");
    file.Add(u"bold", Hex("5501"));
    file.EndParagraph(Hex("0501"));
    file.Add(u"\u00CF\u00F0\u00E8\u00E2\u00E5\u00F2", Hex("5D0100")); // in the font's character set
    file.EndParagraph({}, 1);
    const std::string data = file.Make();
    WriteContents("/tmp/wi/w6.doc", {data.begin(), data.end()});
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, data), kDone);
    EXPECT_EQ(TextOf(document.GetEngine()), "café bold\nПривет");
    EXPECT_EQ(PropertyAt(document.GetEngine(), 6, PROP_BOLD), 1);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 6, PROP_ALIGNMENT), 1);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 11, PROP_ITALIC), 1);
    EXPECT_EQ(PropertyAt(document.GetEngine(), 11, PROP_LEFT_INDENT), 36);
}
