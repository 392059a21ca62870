#include "formats/FormatDocuments.h"
#include "formats/SampleDocument.h"
#include "formats/word/xVergoExportWord.h"
#include "formats/word/xVergoImportWord.h"
#include "formats/word/xVergoOleReader.h"
#include "formats/word/xVergoOleWriter.h"
#include "text/xVergoChunks.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;

static std::string SaveWord(xVergoDocument& ioDocument) {
    const std::vector<uint8_t> bytes =
        WriteToMemory([&](VStream& stream) { EXPECT_EQ(ExportWord(ioDocument, stream), kDone); });
    return {bytes.begin(), bytes.end()};
}

static void OpenWord(xVergoDocument& ioDocument, std::string_view inData) {
    VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    VText warnings;
    EXPECT_EQ(ImportWord(ioDocument, stream, warnings), kDone);
    EXPECT_EQ(warnings.ToUTF8(), "");
}

TEST(WordWriter, TextComesBackAsItWas) {
    xVergoDocument document, copy;
    static constexpr int32_t borders[] = {0, 1, 2, 6, 7, 8, 9, 10, 11}; // the dotted ones become lines
    MakeSample(document, borders).Fill(document);
    OpenWord(copy, SaveWord(document));
    ExpectSameDocument(copy, document);
}
