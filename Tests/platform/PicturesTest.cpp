/*
 * Checks that pictures and image files are drawn, recorded, imported and exported without loss.
 * Most tests turn their input into PictureData, by FromHex, ImportImage or a recorder, let Shown
 * draw it on a port of its own size, and compare the pixels with rows of characters or with the
 * same drawing made directly. DrawShapes and DrawTexts serve as the common material: they run once
 * on a recorder's port and once on an image, so they must draw the same each time. Others damage
 * pictures on purpose, or compare the bytes of photos instead of their pixels.
 */
#include "Platform/drawing/Pictures.h"
#include "Platform/text/Fonts.h"
#include "Platform/text/TextLayout.h"
#include "support/Folders.h"
#include "support/Pixels.h"

#include <cairo.h>
#include <gtest/gtest.h>

#include <array>
#include <filesystem>

using namespace platform;
using namespace std::string_view_literals;

// The span only points into the text and copies nothing. A temporary string is fine within the
// call that uses the span, but the span must not be kept beyond it.
static std::span<const uint8_t> Bytes(std::string_view inText) {
    return {reinterpret_cast<const uint8_t*>(inText.data()), inText.size()};
}

// The port has the size of the picture's frame, so one unit of the frame is one pixel and nothing
// is scaled.
static std::unique_ptr<Port> Shown(std::span<const uint8_t> inPicture) {
    const Rect frame = PictureFrame(inPicture).value();
    auto port = NewImagePort(frame.Width(), frame.Height());
    EXPECT_TRUE(DrawPicture(inPicture, *port, port->Bounds()));
    return port;
}

// Stops at the first pixel that differs, so a wrong picture gives one message and not thousands.
// Different bounds end it before any pixel is read.
static void ExpectSamePixels(const Port& inPort, const Port& inOther) {
    ASSERT_EQ(inPort.Bounds(), inOther.Bounds());
    for (int32_t y = 0; y < inPort.Bounds().bottom; y++)
        for (int32_t x = 0; x < inPort.Bounds().right; x++)
            ASSERT_EQ(PixelAt(inPort, x, y), PixelAt(inOther, x, y)) << x << ", " << y;
}

// ---- Pictures of others ----

class ForeignPicture : public testing::TestWithParam<const char*> {};

// Both files go through ImportImage and Shown, so the PNG beside each picture is the reference for
// its pixels.
TEST_P(ForeignPicture, LooksAsItsMakerShowsIt) {
    const auto folder = std::filesystem::path(__FILE__).parent_path() / "pictures";
    const std::string file = Contents(folder / (std::string(GetParam()) + ".pict"));
    const std::string image = Contents(folder / (std::string(GetParam()) + ".png"));
    ExpectSamePixels(*Shown(ImportImage(Bytes(file)).value()), *Shown(ImportImage(Bytes(image)).value()));
}

INSTANTIATE_TEST_SUITE_P(Pictures, ForeignPicture, testing::Values("direct", "palette", "bits", "photo"));

// Spaces are dropped before the digits are paired, so they can group the digits in any way. What
// remains must be an even number of hexadecimal digits, since two make a byte.
static PictureData FromHex(std::string_view inDigits) {
    PictureData bytes;
    std::string digits;
    for (const char digit : inDigits)
        if (digit != ' ') digits += digit;
    for (size_t i = 0; i < digits.size(); i += 2) bytes.push_back(uint8_t(std::stoi(digits.substr(i, 2), nullptr, 16)));
    return bytes;
}

TEST(Pictures, OpcodesOfTheOldestVersion) {
    const struct {
        const char *opcodes, *picture;
    } cases[] = {
        {"07 0001 0002 20 0001 0001 0001 0004 23 00 02", ".......\n.#####.\n....##.\n....##.\n.......\n"},
        {"31 0001 0001 0003 0004 3B", ".......\n.......\n.......\n.......\n.......\n"},
        {"0A AA55AA55AA55AA55 34 0001 0001 0004 0004", ".......\n.#.#...\n..#....\n.#.#...\n.......\n"},
        // The whole as a region, and one with a hole.
        {"01 000A 0001 0000 0003 0007 81 000A 0000 0000 0005 0003", ".......\n###....\n###....\n.......\n.......\n"},
        {"81 002C 0000 0001 0004 0006  0000 0001 0006 7FFF  0001 0002 0005 7FFF  0003 0002 0005 7FFF  0004 0001 0006 "
         "7FFF "
         "7FFF",
         ".#####.\n.#...#.\n.#...#.\n.#####.\n.......\n"},
        {"71 001A 0000 0000 0004 0004  0000 0000  0000 0004  0004 0004  0000 0000",
         "####...\n.###...\n..##...\n...#...\n.......\n"},
        {"0E 000000CD 90 0002 0000 0000 0002 0008 0000 0000 0002 0008 0001 0001 0003 0009 0001 F000 9000",
         ".......\n.????..\n.?..?..\n.......\n.......\n"},
        // Comments and reserved opcodes between two shapes.
        {"31 0000 0000 0001 0001 A0 0082 A1 0064 0003 AABBCC 17 24 0002 FFFF D0 00000001 FF 31 0000 0002 0001 0003",
         "#.#....\n.......\n.......\n.......\n.......\n"},
    };
    for (const auto& each : cases) {
        // A size of 0, the frame with bottom 5 and right 7, then version 1. The frame gives the
        // five rows of seven characters in each case, and the zero size shows that drawing can't
        // depend on that field.
        const PictureData picture = FromHex("0000 0000 0000 0005 0007 1101" + std::string(each.opcodes) + "FF");
        EXPECT_EQ(Picture(*Shown(picture)), each.picture) << each.opcodes;
    }
}

TEST(Pictures, OpcodesOfTheNewerVersion) {
    // The first case has a header with 0x90 = 144 dots an inch and bounds of 10 by 14 for a frame
    // of 5 by 7, so the rectangle 2, 4, 6, 8 lands on 1, 2, 3, 4. In the second, the high byte of
    // a reserved opcode counts words: 0100 skips 2 bytes, 0300 skips 6, 8000 none, while 8100
    // brings its own length.
    const struct {
        const char *opcodes, *picture;
    } cases[] = {
        // Twice the resolution.
        {"0C00 FFFE 0000 00900000 00900000 0000 0000 000A 000E 00000000 0031 0002 0004 0006 0008",
         ".......\n..##...\n..##...\n.......\n.......\n"},
        // Reserved opcodes are as long as their numbers say.
        {"001A 0000 FFFF 0000 0100 AAAA 0300 AAAA AAAA AAAA 8000 8100 00000002 AAAA 0031 0000 0000 0001 0002",
         "gg.....\n.......\n.......\n.......\n.......\n"},
        // A pattern of red and blue pixels.
        {"0013 0001 AA55AA55AA55AA55 8002 0000 0000 0001 0002 0000 0000 00000000 00480000 00480000 0000 0008 0001 0008 "
         "00000000 00000000 00000000 00000000 0000 0001 0000 FFFF 0000 0000 0001 0000 0000 FFFF 0001 "
         "0031 0001 0000 0003 0004",
         ".......\nrbrb...\nrbrb...\n.......\n.......\n"},
    };
    for (const auto& each : cases) {
        // Opcodes take two bytes from here on, and so does the 00FF at the end.
        const PictureData picture = FromHex("0000 0000 0000 0005 0007 0011 02FF" + std::string(each.opcodes) + "00FF");
        EXPECT_EQ(Picture(*Shown(picture)), each.picture) << each.opcodes;
    }
}

TEST(Pictures, TextStandsWhereItsOpcodesPutIt) {
    // Helvetica by its old number, 12 points, bold. "Hi", "yo" 30 to the right and 20 below, "é" 5 further below.
    const auto picture = [](const std::string& size) {
        return FromHex("0000 0000 0000 0040 0050 1101 03 0015 0D " + size +
                       "04 01 0E 000000CD 28 0014 0002 02 4869 2B 1E 14 02 796F 2A 05 01 8E FF");
    };
    const auto direct = NewImagePort(0x50, 0x40);
    GlyphRun run;
    const auto draw = [&](std::u16string_view text, double x, double y) {
        run.Shape(text, Font::Get(FontNumber(u"Helvetica"), 12, kBold));
        direct->DrawGlyphs(run, x, y, 0x0608DD, Transfer::kOr);
    };
    // Offsets count from where the last text began, not from where it ended: 2 + 30 = 32 and 20 +
    // 20 = 40, then 40 + 5 = 45 with x unchanged.
    draw(u"Hi", 2, 20);
    draw(u"yo", 32, 40);
    draw(u"\u00E9", 32, 45);
    ExpectSamePixels(*direct, *Shown(picture("000C")));
    ExpectSamePixels(*direct, *Shown(picture("0000"))); // no size is the usual one
}

// ---- Our own ----

constexpr Rect kCanvas{0, 0, 90, 70};

// The order matters: shapes overlap, kXor depends on what is already there, and the clip set
// halfway stays in force to the end.
static void DrawShapes(Port& ioPort) {
    constexpr Pattern checks = {0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55, 0xAA, 0x55};
    const Ink red{.fore = 0x0000FF}, checked{0xFF0000, 0x00FFFF, checks}, inverted{.transfer = Transfer::kXor};
    ioPort.FillRect({3, 3, 40, 30}, red);
    ioPort.FillRect({10, 10, 60, 50}, checked);
    ioPort.FrameRect({5, 5, 80, 60}, 2, {});
    ioPort.FrameRect({1, 1, 9, 9}, 0, {});
    ioPort.DrawLine({80, 2}, {20, 66}, 1.5, {.fore = 0x123456});
    const Point star[] = {{50, 5}, {60, 60}, {30, 20}, {75, 25}, {35, 55}, {50, 5}};
    ioPort.FillPolygon(star, {.fore = 0x00FF00});
    ioPort.FramePolygon(star, 1, {});
    Region ring(Rect{60, 40, 88, 68});
    ring.Subtract(Region(Rect{66, 46, 80, 60}));
    ioPort.FillRegion(ring, inverted);
    ioPort.FrameRegion(ring, 1, red);
    // Leaves out the upper right, x from 45 and y below 30. Of the round rectangles that follow,
    // from y = 4 to 34, only the last four rows can show.
    ioPort.SetClip(Region(std::vector<Rect>{{0, 0, 45, 70}, {45, 30, 90, 70}}));
    ioPort.FillArc({10, 30, 50, 66}, 30, 100, checked);
    ioPort.FrameArc({10, 30, 50, 66}, 0, 360, 3, red);
    ioPort.FillRoundRect({50, 4, 85, 34}, 14, 10, {.fore = 0x808080});
    ioPort.FrameRoundRect({50, 4, 85, 34}, 14, 10, 1, inverted);

    const auto image = NewImagePort(12, 9);
    image->FillRect({2, 2, 8, 8}, red);
    image->FillRect({0, 0, 4, 4}, {.fore = 0x808000});
    const Region half(Rect{0, 50, 14, 70});
    ioPort.CopyImage(image->Image(), image->Bounds(), {60, 50, 72, 59}, {});
    // Enlarges 8 by 8 pixels to 16 by 16. The mask overlaps the destination only in {2, 50, 14,
    // 62}, so scaling and masking are tested together.
    ioPort.CopyImage(image->Image(), {1, 1, 9, 9}, {2, 46, 18, 62}, {.mask = &half});
    ioPort.CopyImage(image->Image(), image->Bounds(), {30, 40, 42, 49}, {.transfer = Transfer::kTransparent});
    ioPort.CopyImage(image->Image(), image->Bounds(), {44, 40, 56, 49}, {.transfer = Transfer::kXor});
    ioPort.CopyImage(image->Image(), image->Bounds(), {44, 52, 56, 61}, {.transfer = Transfer::kBlend, .blend = 77});
}

static void DrawTexts(Port& ioPort) {
    GlyphRun run;
    run.Shape(u"Plain & \u00E9t\u00E9", Font::Get(FontNumber(u"DejaVu Serif"), 12, kBold | kUnderline));
    ioPort.DrawGlyphs(run, 3, 14, 0x0000FF, Transfer::kOr);
    run.Shape(u"\u0416\u05D0\u4E00", Font::Get(FontNumber(u"Liberation Sans"), 11, kItalic));
    ioPort.DrawGlyphs(run, 5.25, 30, 0, Transfer::kOr);
    // The same run again, so drawing it once must not use it up or change it.
    ioPort.DrawGlyphs(run, 60, 60, 0x00AA00, Transfer::kXor, 1.3, 30);
    for (const uint8_t level : {0, 1}) { // justified
        run.Shape(level ? u"\u05D0 \u05D1 \u05D2" : u"to be or", Font::Get(FontNumber(u"Liberation Sans"), 9, 0),
                  level);
        // The numbers are the places of the two spaces in each text: 2 and 5 in the first, 1 and 3
        // in the Hebrew one, which is shaped from right to left.
        run.Widen(std::array{level ? 1u : 2u, level ? 3u : 5u}, 5.5);
        ioPort.DrawGlyphs(run, 4, 50 + 12 * level, 0, Transfer::kOr, 1.1);
    }
}

static PictureData Record(void (*inDraw)(Port&)) {
    const auto recorder = RecordPicture(kCanvas);
    inDraw(recorder->GetPort());
    return recorder->EndRecording();
}

TEST(PictureRecorder, ShowsWhatWasDrawn) {
    for (const auto draw : {DrawShapes, DrawTexts}) {
        const PictureData picture = Record(draw);
        const auto direct = NewImagePort(kCanvas.right, kCanvas.bottom);
        draw(*direct);
        ExpectSamePixels(*direct, *Shown(picture));

        const auto second = RecordPicture(kCanvas); // and again, through a picture in a picture
        // Drawn into the rectangle it was recorded with, so the inner picture isn't scaled and its
        // pixels can be compared exactly.
        second->GetPort().DrawPicture(picture, kCanvas);
        ExpectSamePixels(*direct, *Shown(second->EndRecording()));
    }
}

// What they show does not matter, only that they do no harm.
TEST(Pictures, DamageEndsTheDrawing) {
    const auto folder = std::filesystem::path(__FILE__).parent_path() / "pictures";
    std::vector<PictureData> pictures{Record(DrawShapes), Record(DrawTexts)};
    for (const char* name : {"direct.pict", "palette.pict", "bits.pict", "photo.pict"})
        pictures.push_back(ImportImage(Bytes(Contents(folder / name))).value());
    const auto port = NewImagePort(kCanvas.right, kCanvas.bottom);
    const Region clip = port->Clip();
    for (const PictureData& picture : pictures) {
        // Keeps the number of places tried at 300 or fewer, however long the picture is: 3000
        // bytes give a step of 11 and 273 places.
        const size_t step = picture.size() / 300 + 1;
        for (size_t i = 0; i < picture.size(); i += step) {
            // A picture cut short must be reported as failed at any of these lengths, beginning
            // with no bytes at all.
            EXPECT_FALSE(DrawPicture(std::span(picture).first(i), *port, kCanvas));
            for (const uint8_t bits : {0x01, 0x80, 0xFF}) {
                // A fresh copy each time, so the damage doesn't add up. The result of drawing it
                // is left unchecked, because a changed byte can still make a valid picture.
                PictureData damaged = picture;
                damaged[i] ^= bits;
                DrawPicture(damaged, *port, kCanvas);
            }
            // DrawShapes records a clip of its own, so this also shows that a drawing that breaks
            // off gives the port its old clip back.
            EXPECT_TRUE(port->Clip() == clip);
        }
    }
}

// ---- Images ----

TEST(Images, KeepTheirPixelsInBothDirections) {
    const auto drawn = NewImagePort(20, 10);
    drawn->FillRect({3, 2, 12, 9}, {.fore = 0x3366CC});
    drawn->FrameArc({1, 1, 19, 9}, 0, 360, 1, {});
    const auto recorder = RecordPicture(drawn->Bounds());
    recorder->GetPort().CopyImage(drawn->Image(), drawn->Bounds(), drawn->Bounds(), {});
    const PictureData picture = recorder->EndRecording();
    // These formats are expected to return the exact pixels. JPEG isn't among them because its
    // compression changes colours.
    for (const uint32_t type : {0x504E4766, 0x54494646, 0x424D5066, 0x50494354}) { // PNGf, TIFF, BMPf, PICT
        const std::string file = ExportImage(picture, type).value();
        ExpectSamePixels(*drawn, *Shown(ImportImage(Bytes(file)).value()));
    }
    EXPECT_FALSE(ExportImage(picture, 0x21212121));
    // The right first letters are not enough: what follows is no image, and the import has to give
    // nothing instead of a picture.
    EXPECT_FALSE(ImportImage(Bytes("GIF89a, or so it says")));
    EXPECT_FALSE(ImportImage({}));
}

// What is half clear stays so in a PNG, and has white behind it elsewhere.
TEST(Images, KeepWhatShinesThroughThem) {
    const ImagePtr image(cairo_image_surface_create(CAIRO_FORMAT_ARGB32, 8, 4));
    auto* const pixels = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(image.get()));
    // Cairo keeps these colours multiplied by their alpha. 0x80402000 on white gets 0xFF - 0x80 =
    // 0x7F added to each part: red 0xBF, green 0x9F, blue 0x7F. A Color has red in its lowest
    // byte, which makes 0x7F9FBF.
    const std::array<uint32_t, 4> colors = {0, 0xFF3366CC, 0x80402000, 0x01000100};
    // Eight pixels of four bytes fill a row without a gap, so one index runs through the whole
    // image. Four colours fit twice into a row, so column x starts with colour x in each row.
    for (size_t i = 0; i < 32; i++) pixels[i] = colors[i % 4];
    const auto recorder = RecordPicture({0, 0, 8, 4});
    recorder->GetPort().CopyImage(image.get(), {0, 0, 8, 4}, {0, 0, 8, 4}, {});
    const PictureData picture = recorder->EndRecording();
    const auto expectColors = [&](const PictureData& shown, Color back, std::array<Color, 4> expected) {
        const auto port = NewImagePort(8, 4, back);
        DrawPicture(shown, *port, port->Bounds());
        for (int32_t x = 0; x < 4; x++) EXPECT_EQ(PixelAt(*port, x, 1), expected[size_t(x)]) << x;
    };
    for (const uint32_t type : {0x504E4766, 0x424D5066}) { // PNGf, BMPf
        const PictureData again = ImportImage(Bytes(ExportImage(picture, type).value())).value();
        const std::array<Color, 4> onWhite = {0xFFFFFF, 0xCC6633, 0x7F9FBF, 0xFEFFFE};
        expectColors(again, 0xFFFFFF, onWhite);
        // On a black port the PNG lets the black through, so 0x80402000 becomes 0x002040. The BMP
        // had white put behind it on export and looks the same on any ground.
        expectColors(again, 0, type == 0x424D5066 ? onWhite : std::array<Color, 4>{0, 0xCC6633, 0x002040, 0x000100});
    }
    EXPECT_TRUE(PixelsIn(picture));
}

// A scan is as large as the paper was.
TEST(Images, HaveTheSizeOfTheirResolution) {
    // 144 dots an inch across and 100 down: 200 / 144 * 72 = 100 and 100 / 100 * 72 = 72, which is
    // the frame expected below and from each file.
    const auto recorder = RecordPicture({0, 0, 200, 100}, {144, 100});
    recorder->GetPort().FillRect({20, 20, 60, 60}, {});
    const PictureData picture = recorder->EndRecording();
    EXPECT_EQ(PictureFrame(picture), (Rect{0, 0, 100, 72}));
    for (const uint32_t type : {0x504E4766, 0x4A504547, 0x54494646}) { // PNGf, JPEG, TIFF
        const std::string file = ExportImage(picture, type).value();
        const PictureData imported = ImportImage(Bytes(file)).value();
        EXPECT_EQ(PictureFrame(imported), (Rect{0, 0, 100, 72}));
        EXPECT_EQ(ImageFrame(Bytes(file)), (Rect{0, 0, 100, 72}));
        EXPECT_EQ(ExportImage(imported, type).has_value(), true);
        const auto shown = NewImagePort(200, 100); // with all its pixels
        DrawPicture(imported, *shown, shown->Bounds());
        EXPECT_NEAR(InkOf(*shown).left, 20, 4); // a JPEG has soft edges
    }
}

// Drawings have more pixels than they have on a screen.
TEST(Images, DrawingsAreSharpOnPaper) {
    const std::string file = "<svg xmlns='http://www.w3.org/2000/svg' width='40' height='20'>"
                             "<rect x='10.5' y='5' width='20' height='10'/></svg>";
    const PictureData picture = ImportImage(Bytes(file)).value();
    EXPECT_EQ(PictureFrame(picture), (Rect{0, 0, 40, 20}));
    EXPECT_EQ(ImageFrame(Bytes(file)), (Rect{0, 0, 40, 20}));
    const auto shown = NewImagePort(160, 80);
    DrawPicture(picture, *shown, shown->Bounds());
    // Four pixels a unit: the left edge at 10.5 falls on 42 and the right one at 30.5 on 122, both
    // whole pixels.
    EXPECT_EQ(InkOf(*shown), (Rect{42, 20, 122, 60}));
    const auto enlarged = NewImagePort(640, 320);
    DrawPicture(picture, *enlarged, enlarged->Bounds());
    // Sixteen pixels a unit put the left edge at 10.5 * 16 = 168. White at 166 and black at 169
    // leave no room for the wide soft edge that enlarged pixels would have.
    EXPECT_EQ(PixelAt(*enlarged, 166, 160), 0xFFFFFF);
    EXPECT_EQ(PixelAt(*enlarged, 169, 160), 0x000000);
}

// Few readers understand the colours of a press: the photo's bytes have others, too.
TEST(Images, PhotosForAPressHaveTheirColours) {
    const auto folder = std::filesystem::path(__FILE__).parent_path() / "pictures";
    const PictureData picture = ImportImage(Bytes(Contents(folder / "press.jpg"))).value();
    const auto shown = Shown(picture);
    // Compares the three colour bytes one by one. A difference of up to 40 in each is accepted, as
    // converting press colours and JPEG compression both shift them.
    const auto isNear = [](Color a, Color b) {
        for (int shift = 0; shift < 24; shift += 8)
            if (std::abs(int(a >> shift & 255) - int(b >> shift & 255)) > 40) return false;
        return true;
    };
    EXPECT_TRUE(isNear(PixelAt(*shown, 2, 4), 0x0000FF)) << PixelAt(*shown, 2, 4);
    EXPECT_TRUE(isNear(PixelAt(*shown, 13, 4), 0xFF0000)) << PixelAt(*shown, 13, 4);
    EXPECT_EQ(PhotoIn(picture).size() > 0, true);
    EXPECT_NE(Contents(folder / "press.jpg"), ExportImage(picture, 0x4A504547));
}

TEST(Images, OfPhonesAndWebPagesAreDrawn) {
    const auto folder = std::filesystem::path(__FILE__).parent_path() / "pictures";
    for (const char* name : {"red.heic", "red.webp"}) {
        const std::string file = Contents(folder / name);
        EXPECT_EQ(ImageFrame(Bytes(file)), (Rect{0, 0, 4, 4})) << name;
        const auto picture = ImportImage(Bytes(file));
        // Ends the test here if the import gave nothing, since the next line reads the picture.
        ASSERT_TRUE(picture) << name;
        const Color shown = PixelAt(*Shown(*picture), 2, 2);
        EXPECT_TRUE((shown & 0xFF) > 240 && (shown >> 8) < 0x1010) << name << ' ' << shown;
    }
}

TEST(Images, PhotosStayCompressed) {
    const auto drawn = NewImagePort(400, 300);
    for (int32_t i = 0; i < 300; i++) drawn->FillRect({i, i, 400, i + 1}, {.fore = Color(i * 70000)});
    const auto recorder = RecordPicture(drawn->Bounds());
    recorder->GetPort().CopyImage(drawn->Image(), drawn->Bounds(), drawn->Bounds(), {});
    const std::string photo = ExportImage(recorder->EndRecording(), 0x4A504547).value();
    const PictureData picture = ImportImage(Bytes(photo)).value();
    // 400 by 300 pixels would take far more room, so the picture can only hold the JPEG data
    // itself, with less than 300 bytes around it.
    EXPECT_LT(picture.size(), photo.size() + 300);
    // Equal bytes mean the photo wasn't compressed a second time, which would cost quality with
    // each export.
    EXPECT_EQ(ExportImage(picture, 0x4A504547), photo);

    // Nothing else of a camera's file does: where it was taken, and another photo behind it.
    std::string file = photo + photo;
    // Goes in behind the two bytes that start a JPEG. Each length counts its own two bytes, so 6
    // covers "here" and 4 covers "by". The extra 0xFF bytes are padding that may stand before a
    // marker, and sv keeps the zeros in the text.
    file.insert(2, "\xFF\xFF\xFF\xE1\0\6here\xFF\xED\0\4by\xFF\xFF\xFE\0\4me"sv);
    EXPECT_EQ(ExportImage(ImportImage(Bytes(file)).value(), 0x4A504547), photo);
    const auto second = RecordPicture({0, 0, 40, 30});
    // Drawn at a tenth of its size, the photo must still be carried over in its compressed form.
    second->GetPort().DrawPicture(picture, {0, 0, 40, 30});
    EXPECT_LT(second->EndRecording().size(), photo.size() + 300);
}
