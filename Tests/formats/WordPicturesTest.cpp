/*
 * Tests which pictures a Word file yields and how much room they may take. The first two tests put
 * a record from MakePicture into the data of a file with one character and import it; the last one
 * hands drawing records straight to xVergoImportEscher, without a Word file around them.
 */
#include "Platform/Compression.h"
#include "formats/FormatDocuments.h"
#include "formats/WordFileMaker.h"
#include "formats/word/xVergoImportEscher.h"
#include "formats/word/xVergoWordBytes.h"
#include "support/Folders.h"
#include "system/VFile.h"
#include "text/xVergoTextPictures.h"

#include <gtest/gtest.h>

#include <filesystem>

using namespace oldpack;
using namespace std::string_literals;

// A picture of 40 by 20 points.
static std::string MakePicture(uint16_t inKind, uint16_t inFlags, std::string_view inContent) {
    constexpr uint32_t headerSize = 68;
    xVergoWordBytes picture;
    picture.Long(headerSize + uint32_t(inContent.size()));
    picture.Word(headerSize);
    picture.Word(inKind);
    picture.FillTo(headerSize);
    // Sizes are in twentieths of a point, so 800 by 400 is 40 by 20; the scales of 1000
    // thousandths leave it at that. FillTo has to come first, as these words are put into the
    // header it made.
    picture.PutWord(0x1C, 800);
    picture.PutWord(0x1E, 400);
    picture.PutWord(0x20, 1000);
    picture.PutWord(0x22, 1000);
    picture.PutWord(0x2C, inFlags);
    picture.Data(inContent);
    return picture.Take();
}

TEST(WordPictures, AreTakenFromFilesThatAreLinked) {
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.Path("letters"));
    WriteContents(folder.Path("x y.gif"),
                  "GIF89a\2\0\1\0\x80\0\0\0\0\0\xFF\xFF\xFF,\0\0\0\0\2\0\1\0\0\2\2\x04\x0A\0;"s);
    WriteContents(folder.Path("secret.txt"), "secret");
    const VFile letter(folder.File("letters/letter.doc"));
    // Links are followed from the letter's folder, with backslashes, as full paths or as file
    // addresses with %20. The last two name things that exist but are no pictures; /dev/zero has
    // no end, so it can't be read whole.
    const std::pair<std::string, int32_t> cases[] = {
        {"..\\x y.gif", 1},
        {folder.Path("x y.gif"), 1},
        {"file://" + folder.Path("x%20y.gif"), 1},
        {"../secret.txt", 0},
        {"/dev/zero", 0},
    };
    constexpr uint16_t linkedFile = 94, linkedShape = 102;
    for (const auto& [path, pictures] : cases)
        for (const uint16_t linked : {linkedFile, linkedShape}) {
            WordFileMaker file = MakeWordFile(u"\1", Hex("036A00000000"
                                                         "550801"));
            // The path follows its length in a single byte, so it can have at most 255 characters.
            file.data = MakePicture(linked, 0, char(path.size()) + path);
            xVergoDocument document;
            EXPECT_EQ(ReadWordFile(document, file.Make(), nullptr, &letter), pictures ? kDone : kContentLeft) << path;
            EXPECT_EQ(document.GetEngine().GetNbChars(), pictures) << path;
        }
}

TEST(WordPictures, ThatAreMissingLeaveTheirFrame) {
    WordFileMaker file = MakeWordFile(u"\1", Hex("036A00000000"
                                                 "550801"));
    // The record has nothing behind its header, so the frame's size is all there is to import.
    file.data = MakePicture(100, 0x10, "");
    xVergoDocument document;
    ASSERT_EQ(ReadWordFile(document, file.Make()), kDone);
    document.GetEngine().Select(0, 1);
    const auto picture = GetSelectedTextPictureInfo(document.GetEngine());
    ASSERT_TRUE(picture);
    EXPECT_EQ(std::pair(picture->width, picture->height), std::pair(40, 20));
}

TEST(WordPictures, ThatAreCompressedTakeNoMoreThanTheirRoom) {
    const std::vector<uint8_t> zeros(10'000), compressed = platform::Deflate(zeros);
    xVergoWordBytes entry;
    entry.FillTo(36);
    entry.Long(0x03D4 << 4 | 0xF01Au << 16); // a metafile
    // The 50 bytes are those between the record's head and the compressed data: 16, 4, 24, 4 and
    // 2.
    entry.Long(uint32_t(50 + compressed.size()));
    entry.FillTo(entry.GetSize() + 16);
    entry.Long(UINT32_MAX); // as large as it says it is
    entry.FillTo(entry.GetSize() + 24);
    entry.Long(uint32_t(compressed.size()));
    entry.Word(0xFE00);
    entry.Data({reinterpret_cast<const char*>(compressed.data()), compressed.size()});
    xVergoWordBytes records;
    records.Long(0xF007u << 16);
    records.Long(entry.GetSize());
    records.Data(entry.GetData());
    xVergoImportEscher drawing;
    drawing.ReadRecords(records.GetData());
    // Both calls draw on the same room. The picture unpacks to 10000 bytes, so what the first call
    // leaves is too little for the second, which still uses it up.
    size_t room = 15'000;
    EXPECT_NE(drawing.MakePicture(1, room), nullptr);
    EXPECT_EQ(drawing.MakePicture(1, room), nullptr);
    EXPECT_EQ(room, 0u);
}
