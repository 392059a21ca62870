/*
 * Puts texts, pictures and single flavours on the scrap and reads them back, partly straight from
 * the platform's clipboard. That clipboard is shared, so the fixture clears it before and after
 * each test.
 */
#include "system/VScrap.h"

#include "Platform/desktop/Clipboard.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"

#include <gtest/gtest.h>

using namespace oldpack;

class ScrapTest : public testing::Test {
protected:
    ScrapTest() { scrap.Clear(); }
    ~ScrapTest() override { scrap.Clear(); }

    VClipScrap scrap;
};

// Tells a scrap without text, "none", from one that holds an empty text.
static std::string TextOf(VScrap& ioScrap) {
    const std::unique_ptr<VString> text = ioScrap.NewText();
    return text ? text->ToUTF8() : "none";
}

TEST_F(ScrapTest, TextsInBothFlavours) {
    EXPECT_EQ(TextOf(scrap), "none");
    EXPECT_TRUE(scrap.PutText(VText(u"é€☃")));
    // The same text as UTF-16 with the high byte first, and below it in Mac Roman, which has é and
    // € but no snowman, hence the question mark.
    EXPECT_EQ(platform::Clipboard::Current().Get("utxt"_code), (std::vector<uint8_t>{0, 0xE9, 0x20, 0xAC, 0x26, 0x03}));
    EXPECT_EQ(platform::Clipboard::Current().Get("TEXT"_code), (std::vector<uint8_t>{0x8E, 0xDB, '?'}));
    EXPECT_EQ(TextOf(scrap), "é€☃");

    scrap.PutFlavor("utxt"_code, "\0a\0b\0", 5); // half a character too many
    EXPECT_EQ(TextOf(scrap), "ab");
    scrap.PutText(VText());
    EXPECT_EQ(TextOf(scrap), "");
    scrap.Clear();
    // With no "utxt" there, the text has to be made from the Mac Roman byte.
    scrap.PutFlavor("TEXT"_code, "\x8E", 1);
    EXPECT_EQ(TextOf(scrap), "é");
}

TEST_F(ScrapTest, Pictures) {
    EXPECT_FALSE(scrap.GetPicture());
    EXPECT_FALSE(scrap.PutPicture(VPictData()));
    VPictureRecorder recorder(0, 0, 30, 20);
    recorder.FillRect(0, 0, 10, 10);
    EXPECT_TRUE(scrap.PutPicture(*recorder.GetPictData()));
    const std::unique_ptr<VImageData> picture = scrap.GetPicture();
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->GetWidth(), 30);

    // One that the host keeps goes the host's way, to the same place.
    scrap.Clear();
    const platform::PictureData data = picture->ToPict();
    EXPECT_TRUE(scrap.PutPicture(CRVL_VPictureData(gEngine->NewHostPicture(data.data(), uint32_t(data.size())))));
    ASSERT_TRUE(scrap.GetPicture());
    EXPECT_EQ(scrap.GetPicture()->ToPict(), data);
    EXPECT_EQ(gEngine->GetHostScrapPicture()->GetWidth(), 30);
}

TEST_F(ScrapTest, FlavoursThatSomeoneCaresAbout) {
    scrap.RegisterFlavor("xVg7"_code);
    scrap.RegisterFlavor("TEXT"_code);
    // Takes back one registration, not the flavour: "TEXT" was registered before this test added
    // its own, so it is still listed below until it is unregistered once more. "xRul" is not
    // registered and is left out.
    scrap.UnregisterFlavor("TEXT"_code);
    scrap.UnregisterFlavor("none"_code);
    scrap.PutFlavor("TEXT"_code, "a", 1);
    scrap.PutFlavor("xVg7"_code, "", 0);
    scrap.PutFlavor("xRul"_code, "", 0);
    EXPECT_EQ(scrap.UpdateFlavors(), 2);
    EXPECT_EQ(scrap.GetPresentFlavor(1), "TEXT"_code);
    EXPECT_EQ(scrap.GetPresentFlavor(2), "xVg7"_code);
    EXPECT_EQ(scrap.GetPresentFlavor(3), 0u);
    scrap.UnregisterFlavor("TEXT"_code);
    EXPECT_EQ(scrap.GetPresentFlavor(1), "xVg7"_code);
}
