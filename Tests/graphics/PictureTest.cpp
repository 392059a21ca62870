#include "Host/StandInHost.h"
#include "Platform/Bytes.h"
#include "core/VArrays.h"
#include "core/VMemoryMgr.h"
#include "core/VMemoryStreams.h"
#include "graphics/VImageParser.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "graphics/VQuickTime.h"
#include "host/VEngine.h"
#include "support/Folders.h"
#include "support/Pixels.h"
#include "system/VFile.h"
#include "views/VFrame.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

// A small picture: a red square with a black dot on white.
VPictData RedSquare(int32_t inWidth = 4, int32_t inHeight = 3) {
    // Colours are written as blue, green, red, so 0x0000FF is red. The order counts: white fills
    // the ground first, and the dot goes over the square last.
    VPictureRecorder recorder(0, 0, inWidth, inHeight);
    recorder.SetFillColorDirect(0xFFFFFF);
    recorder.FillRect(0, 0, inWidth, inHeight);
    recorder.SetFillColorDirect(0x0000FF);
    recorder.FillRect(0, 0, 2, 2);
    recorder.SetPixel(1, 1, 0);
    return *recorder.GetPictData();
}

// The look of RedSquare at its default size of 4 by 3: r is red, # black and a point white.
constexpr const char* kRedSquare = "rr..\nr#..\n....\n";

std::string Look(const VImageData& inPicture) {
    // The picture takes ownership of the image it gets, so it is given a clone and the caller's
    // value stays untouched.
    VPicture picture(std::unique_ptr<VImageData>(static_cast<VImageData*>(inPicture.Clone().release())));
    VOffscreenPainter painter(std::max(picture.width, 8), picture.height);
    painter.DrawPicture(picture, 1);
    std::string look;
    std::istringstream rows(Picture(painter.GetPort()));
    // The painter is at least 8 pixels wide, so each row is cut back to the picture's width. A
    // picture 4 wide keeps the first 4 of 8 letters.
    for (std::string row; std::getline(rows, row);) look += row.substr(0, size_t(picture.width)) + '\n';
    return look;
}

// Gives the bytes that a value writes to a stream, its header included. The stream puts them in a
// memory block, which is this function's to dispose of.
std::string Stored(const VValue& inValue) {
    VBlockID block = 0;
    VHandleStream stream(&block);
    stream.DoOpenWriting();
    stream.PutValue(inValue, true);
    stream.DoCloseWriting(true);
    std::string bytes;
    // The lock lives only as long as this statement, so the block is unlocked again before it is
    // disposed of.
    if (const VBlockLock data(block); data) bytes.assign(data.Data(), data.Data() + data.Size());
    gMemory->DisposeHandle(block);
    return bytes;
}

std::unique_ptr<VValue> Loaded(const std::string& inBytes) {
    // The stream reads straight from the given string, which has to live until the value has been
    // read.
    VPtrStream stream(inBytes.data(), uint32_t(inBytes.size()));
    stream.DoOpenReading();
    return stream.GetValue();
}

} // namespace

TEST(PictureValues, AreStoredInTheFormInWhichTheyCame) {
    const VPictData square = RedSquare();
    // The text isn't a real metafile. Storing has to carry the bytes without understanding them.
    const std::string drawing(square.GetData().begin(), square.GetData().end()), metafile = "an EMF, whatever it shows";
    const VEmfData emf(metafile.data(), uint32_t(metafile.size()));
    const CRVL_VPictureData hosts(gEngine->NewHostPicture(drawing.data(), uint32_t(drawing.size())));
    const struct {
        const VImageData& picture;
        int32_t kind;
        const std::string& data;
    } cases[] = {{square, kPictImage, drawing}, {emf, kEmfImage, metafile}, {hosts, kHostImage, drawing}};
    for (const auto& each : cases) {
        const std::string bytes = Stored(each.picture);
        // The stored form has three fields of four bytes, which are the kind of value, the kind of
        // image and the size of the data. The data itself follows at byte 12.
        EXPECT_EQ(platform::GetU32(&bytes[0]), 10u);
        EXPECT_EQ(platform::GetI32(&bytes[4]), each.kind);
        EXPECT_EQ(platform::GetU32(&bytes[8]), each.data.size());
        EXPECT_EQ(bytes.substr(12), each.data);

        const auto loaded = Loaded(bytes);
        ASSERT_TRUE(loaded);
        // A second round has to give the same bytes, and so does a clone, or documents would
        // change by being opened and saved.
        EXPECT_EQ(Stored(*loaded), bytes);
        EXPECT_EQ(Stored(*loaded->Clone()), bytes);
        EXPECT_EQ(Look(static_cast<VImageData&>(*loaded)), each.kind == kEmfImage ? "\n" : kRedSquare);

        // With the last byte missing, the stored size promises more than is there. Loading may
        // give no value or an image without data, but not a shortened picture.
        const auto cut = Loaded(bytes.substr(0, bytes.size() - 1));
        const auto* stored = dynamic_cast<VStoredImage*>(cut.get());
        EXPECT_FALSE(stored && stored->HasData());
    }
}

TEST(PictureValues, HexadecimalTextEndsAtItsTerminator) {
    // Blanks and line ends between digits are skipped, and a single digit left before the
    // terminator is dropped: "0A1}" gives just the byte 0A.
    const struct {
        std::string text, data, rest;
    } cases[] = {{"0A1B}after", "\x0A\x1B", "after"}, {"0\r\nA 1b\n}", "\x0A\x1B", ""}, {"0A1}after", "\x0A", "after"}};
    for (const auto& each : cases) {
        VPtrStream stream(each.text.data(), uint32_t(each.text.size()));
        stream.DoOpenReading();
        VPictData picture;
        EXPECT_EQ(picture.ReadHex(stream, '}'), VE_OK);
        EXPECT_EQ(std::string(picture.GetData().begin(), picture.GetData().end()), each.data);
        // The terminator itself is consumed, so whatever follows the picture can be read next from
        // the same stream.
        EXPECT_EQ(stream.GetRemaining(), each.rest.size());
    }
}

TEST(PictureValues, ImportAndExportFiles) {
    const TemporaryFolder folder;
    const VPictData square = RedSquare();
    const VFile file(folder.File("square.bmp"));
    ASSERT_EQ(VQuickTime::ExportPicture(square.GetData(), file, "BMPf"_code), VE_OK);
    // An unknown format fails, and the file from the export above has to survive it, since the
    // import below reads it.
    EXPECT_EQ(VQuickTime::ExportPicture(square.GetData(), file, "none"_code), VE_BAD_IMAGE);

    VPictData imported;
    VFile again(folder.File("square.bmp"));
    imported.ImportFile(again);
    EXPECT_EQ(Look(imported), kRedSquare);
    EXPECT_EQ(imported.GetLastError(), VE_OK);

    const std::string bytes = Contents(folder.Path("square.bmp"));
    // A BMP file is a header of 14 bytes followed by a DIB, so skipping the header gives data for
    // the DIB import.
    constexpr size_t kFileHeader = 14;
    imported.ImportData(&bytes[kFileHeader], uint32_t(bytes.size() - kFileHeader), kDibImage);
    EXPECT_EQ(Look(imported), kRedSquare);
    imported.ImportData(bytes.data(), uint32_t(bytes.size()), kBmpImage);
    EXPECT_EQ(Look(imported), kRedSquare);
    EXPECT_EQ(imported.GetFirstError(), VE_OK);
    imported.ImportData(bytes.data(), uint32_t(bytes.size()), kWmfImage);
    // A failed import also drops the picture that was there before.
    EXPECT_FALSE(imported.HasData());
    EXPECT_EQ(imported.GetFirstError(), VE_BAD_IMAGE);

    // The name promises a PNG, but the contents decide.
    WriteContents(folder.Path("text.png"), "no image at all");
    VFile text(folder.File("text.png"));
    VPictData nothing;
    nothing.ImportFile(text);
    EXPECT_FALSE(nothing.HasData());
    EXPECT_EQ(nothing.GetLastError(), VE_BAD_IMAGE);
}

TEST(PictureValues, ParsersOpenTheirStreamOnce) {
    VPtrStream stream("data", 4);
    const auto parser = VImageParser::Create(kMoviePictImage, stream);
    EXPECT_EQ(parser->OpenImage(), VE_OK);
    // A parser that is open refuses to open again until CloseImage has been called.
    EXPECT_EQ(parser->OpenImage(), VE_IN_USE);
    parser->CloseImage();
    EXPECT_EQ(parser->OpenImage(), VE_OK);
    // No parser is made for this kind, so callers have to check for null.
    EXPECT_FALSE(VImageParser::Create(kPngImage, stream));
}

TEST(PictureDrawing, PlacesThePictureByItsMode) {
    // Mode 1 puts the picture at the box's corner, 2 centres it, 3 repeats it and 5 stretches it,
    // and nothing is drawn outside the box. For mode 2, a box 6 wide at x 1 leaves (6 - 4) / 2 = 1
    // pixel on each side, so the picture starts at x 2. Transfer 8 leaves out white pixels, so the
    // green ground shows through them.
    const struct {
        int16_t mode, transfer;
        VShape box;
        std::string look;
    } cases[] = {
        {1, 0, {1, 1, 6, 4}, Rows({"gggggggg", "grr..ggg", "gr#..ggg", "g....ggg", "gggggggg"})},
        {1, 8, {1, 1, 6, 4}, Rows({"gggggggg", "grrggggg", "gr#ggggg", "gggggggg", "gggggggg"})},
        {1, 0, {1, 1, 2, 4}, Rows({"gggggggg", "grrggggg", "gr#ggggg", "g..ggggg", "gggggggg"})},
        {2, 0, {1, 0, 6, 5}, Rows({"gggggggg", "ggrr..gg", "ggr#..gg", "gg....gg", "gggggggg"})},
        {3, 0, {1, 0, 6, 5}, Rows({"grr..rrg", "gr#..r#g", "g......g", "grr..rrg", "gr#..r#g"})},
        {3, 8, {1, 0, 6, 5}, Rows({"grrggrrg", "gr#ggr#g", "gggggggg", "grrggrrg", "gr#ggr#g"})},
        {5, 0, {0, 0, 8, 3}, Rows({"rrrr....", "rr##....", "........", "gggggggg", "gggggggg"})},
        {1, 0, {0, 0, 0, 0}, Rows({"gggggggg", "gggggggg", "gggggggg", "gggggggg", "gggggggg"})},
    };
    for (const auto& each : cases) {
        VOffscreenPainter painter(8, 5);
        // The green ground tells pixels that weren't touched from white ones that were drawn.
        painter.SetFillColorDirect(0x00FF00);
        painter.FillRect(0, 0, 8, 5);
        VPicture picture(std::make_unique<VPictData>(RedSquare()));
        picture.SetBounds(each.box.left, each.box.top, each.box.width, each.box.height);
        picture.SetDisplayMode(each.mode);
        picture.SetTransferMode(each.transfer);
        painter.DrawPicture(picture, 1);
        EXPECT_EQ(Picture(painter.GetPort()), each.look) << each.mode << ' ' << each.transfer;
    }
}

// What can't be drawn stays what it is.
TEST(PictureDrawing, LeavesThePictureAlone) {
    VPicture picture(std::make_unique<VEmfData>("metafile", 8));
    for (int16_t mode = 1; mode <= 6; mode++) {
        picture.SetDisplayMode(mode);
        VOffscreenPainter(8, 8).DrawPicture(picture, 1);
    }
    ASSERT_EQ(picture.GetData()->GetImageKind(), kEmfImage);
    EXPECT_EQ(static_cast<VEmfData*>(picture.GetData())->GetDataSize(), 8u);
}

TEST(PictureDrawing, RecordersGiveTheirPictureOnce) {
    // A width of 0 and a negative height are both raised to 1.
    VPictureRecorder recorder(0, 0, 0, -5);
    const auto picture = recorder.GetPicture();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->width, 1);
    EXPECT_EQ(picture->height, 1);
    // Once the picture has been handed over, drawing has no effect on it, and asking again gives
    // null.
    recorder.FillRect(0, 0, 5, 5);
    EXPECT_FALSE(recorder.GetPicture());
    const auto port = platform::NewImagePort(8, 8);
    // A recorder made around a port that already exists counts as one, but it has no picture of
    // its own to give.
    VPictureRecorder others(port.get());
    EXPECT_TRUE(others.IsPictureRecorder());
    EXPECT_FALSE(others.GetPicture());

    VOffscreenPainter offscreen(9, 2);
    offscreen.EraseRect(0, 0, 9, 2);
    offscreen.SetPixel(3, 1, 0x0000FF);
    EXPECT_EQ(Look(*offscreen.MakePictureFromOffscreen()), ".........\n...r.....\n");
    EXPECT_FALSE(others.MakePictureFromOffscreen());
}

// Colours are blue, green, red. White, black and red are copied over blue: code 0 replaces, 8
// leaves out white, 1 combines the bits with "and", 10 blends, and the unknown code 99 acts like
// 0.
TEST(PixelCopies, CombineByTheirCode) {
    VOffscreenPainter source(8, 1);
    source.EraseRect(0, 0, 8, 1);
    source.SetPixel(1, 0, 0);
    source.SetPixel(2, 0, 0x0000FF);
    // The weight for code 10, about one half. White over blue gets 128 (0x80) in green and red,
    // and black over blue leaves 255 - 128 = 127 (0x7F) of the blue.
    source.SetDrawFlags(128);
    const struct {
        int32_t code;
        platform::Color colors[3]; // over blue
    } cases[] = {{0, {0xFFFFFF, 0, 0x0000FF}},
                 {8, {0xFF0000, 0, 0x0000FF}},
                 {1, {0xFF0000, 0, 0}},
                 {10, {0xFF8080, 0x7F0000, 0x7F0080}},
                 {99, {0xFFFFFF, 0, 0x0000FF}}};
    for (const auto& [code, colors] : cases) {
        VOffscreenPainter painter(8, 1);
        painter.SetFillColorDirect(0xFF0000);
        painter.FillRect(0, 0, 8, 1);
        // The target's coordinates are now counted from x 2, so the rectangle at x 1 lands on
        // pixel 3 of the image. The pixels below are read without that shift.
        painter.PushOrigin(2, 0);
        source.CopyBitsToPainter({0, 0, 3, 1}, painter, {1, 0, 3, 1}, code);
        for (int32_t i = 0; i < 3; i++) EXPECT_EQ(PixelAt(painter.GetPort(), 3 + i, 0), colors[i]) << code << ' ' << i;
    }
}

// ---- With the host ----

TEST(HostPictures, CarryDataOfTheirOwn) {
    const VPictData square = RedSquare();
    const QoPicture picture = gEngine->PictureToHost(&square);
    void* parameters[] = {const_cast<QoPicture*>(&picture)};
    EXPECT_EQ(gEngine->GetHostPictureWidth(picture), 4);
    EXPECT_EQ(gEngine->GetBlobData(picture).Size(), 0u);
    gEngine->SetBlobData(picture, "first", 5);
    // The second blob replaces the first one; "document" is what has to come out at the end.
    gEngine->SetBlobData(picture, "document", 8);

    const auto copy = gEngine->GetPictureParameter(parameters, 0);
    // The copy must not depend on the host's picture, so that one is released before the copy is
    // used.
    gEngine->ReleaseHostPicture(picture);
    ASSERT_TRUE(copy);
    EXPECT_EQ(Look(*copy), kRedSquare);
    const QoPicture taken = gEngine->MakeHostPicture(*copy);
    const platform::Buffer attached = gEngine->GetBlobData(taken);
    EXPECT_EQ(std::string(attached.Data(), attached.Data() + attached.Size()), "document");
    void* others[] = {const_cast<QoPicture*>(&taken)};
    // The attached blob isn't counted here: the size is that of the drawing alone.
    EXPECT_EQ(gEngine->GetParameterData(others, 0).Size(), square.GetDataSize());
    VStr<31> format;
    EXPECT_EQ(gEngine->ExportHostPicture(taken, format).Size(), square.GetDataSize());
    EXPECT_EQ(format.ToUTF8(), "macpict");
    gEngine->ReleaseHostPicture(taken);

    const QoPicture none = 0;
    void* empty[] = {const_cast<QoPicture*>(&none)};
    EXPECT_FALSE(gEngine->GetPictureParameter(empty, 0));
}

TEST(HostPictures, GoThroughTheScrap) {
    const VPictData square = RedSquare();
    // Only an image that wraps a picture of the host can go to its scrap. Plain data has to be
    // turned into one first, as below.
    EXPECT_FALSE(gEngine->PutPictureInHostScrap(square));
    const CRVL_VPictureData hosts(gEngine->PictureToHost(&square));
    EXPECT_TRUE(gEngine->PutPictureInHostScrap(hosts));
    EXPECT_EQ(Look(*gEngine->GetHostScrapPicture()), kRedSquare);
}

TEST(HostDrags, CarryFlavours) {
    host::Drags& drags = host::StandInHost::Current()->GetDrags();
    const int32_t drag = drags.Begin({.flavours = {{u"utxt", "ab"}}, .allowed = 2});
    const int32_t scrap = gEngine->GetDragScrap(drag);
    const VStr<31> text("utxt"), own("com.example.origin");
    EXPECT_TRUE(gEngine->HasScrapFlavour(scrap, text));
    EXPECT_FALSE(gEngine->HasScrapFlavour(scrap, own));
    // A flavour that is missing has size 0 and gives no block, so there is nothing to dispose of.
    EXPECT_EQ(gEngine->GetScrapFlavourSize(scrap, own), 0u);
    EXPECT_EQ(gEngine->GetScrapFlavourData(scrap, own), 0u);
    EXPECT_TRUE(gEngine->PutScrapFlavourData(scrap, own, "12345", 5));
    const VBlockID data = gEngine->GetScrapFlavourData(scrap, own);
    EXPECT_EQ(gMemory->GetHandleSize(data), 5u);
    // The block with a flavour's data belongs to the caller.
    gMemory->DisposeHandle(data);
    EXPECT_EQ(gEngine->GetDragActions(drag), 2);
    EXPECT_TRUE(gEngine->SetDragAction(drag, 2));
    EXPECT_EQ(drags.End(drag).action, 2);
}

TEST(HostPictures, AreValuesOfItsPrograms) {
    host::Language& language = host::StandInHost::Current()->GetLanguage();
    // The host is shared with other tests, so the table is made only if it isn't there yet.
    language.Run("variables = variables or {}");
    const VPictData square = RedSquare();
    EXPECT_TRUE(gEngine->SetVariable(square, VStr<31>("picture")));
    const auto value = gEngine->GetVariableValue(VStr<31>("picture"));
    ASSERT_TRUE(value);
    EXPECT_EQ(Look(static_cast<VImageData&>(*value)), kRedSquare);
    language.Run("variables.pictures = {variables.picture, variables.picture}");
    const auto array = gEngine->GetVariableValue(VStr<31>("pictures"));
    ASSERT_TRUE(array);
    // Items of an array count from 1, so this is the second one.
    EXPECT_EQ(Look(static_cast<VImageData&>(*static_cast<VArrayImage&>(*array).GetImageRef(2))), kRedSquare);
}
