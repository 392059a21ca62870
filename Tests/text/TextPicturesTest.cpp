/*
 * Checks pictures in the text: how they are stored as a block of text data, decoded through the
 * engine's cache, and resized where they are selected. MakePicture records the one picture used,
 * 40 wide and 21 high, so changed sizes are easy to tell from natural ones. The resizing runs once
 * with a picture standing alone and once with an expression whose value is a picture.
 */
#include "text/xVergoTextPictures.h"

#include "TextSample.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "text/xVergoTextOwner.h"

#include <gtest/gtest.h>

using namespace oldpack;

static VPictData MakePicture() {
    VPictureRecorder recorder(0, 0, 40, 21);
    recorder.FillRect(0, 0, 40, 20);
    return *recorder.GetPictData();
}

TEST(TextPictures, KeepTheirSizeUnlessToldOtherwise) {
    // A size of -1, or an info left as it is by default, stands for the natural size: 10 and -1
    // give 10 by 21. The natural width stays 40 whatever is asked for.
    const struct {
        xVergoPictureInfo info;
        int32_t width, height, mode;
        bool keep;
    } cases[] = {{{}, 40, 21, 5, false}, {{10, -1, 2, true}, 10, 21, 2, true}};
    for (const auto& [info, width, height, mode, keep] : cases) {
        const std::u16string block = StoreTextPicture(MakePicture(), info);
        xVergoTextCursor cursor(block);
        ASSERT_TRUE(cursor.Next());
        const auto picture = xVergoPictureObject::Read(cursor.GetObject());
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->width, width);
        EXPECT_EQ(picture->height, height);
        EXPECT_EQ(picture->naturalWidth, 40);
        EXPECT_EQ(picture->mode, mode);
        EXPECT_EQ(picture->keep, keep);
    }
    EXPECT_TRUE(StoreTextPicture(VText(u"none")).empty());
}

TEST(TextPictures, AreDecodedOnce) {
    TextSample sample;
    xVergoEngine& text = sample.engine;
    text.Insert(StoreTextPicture(MakePicture()));
    text.SelectAll();
    const auto first = GetTextPicture(text, *GetSelectedTextPictureInfo(text));
    // The same pointer comes back as long as the cache isn't cleared, so the picture wasn't
    // decoded again.
    EXPECT_EQ(GetTextPicture(text, *GetSelectedTextPictureInfo(text)), first);
    text.ClearPictureCache();
    EXPECT_NE(GetTextPicture(text, *GetSelectedTextPictureInfo(text)), first);
    EXPECT_EQ(GetTextPicture(text, xVergoPictureObject()), nullptr);
}

// Alone, or as the value of an expression that stands among other things.
TEST(TextPictures, ChangeWhereTheyAreSelected) {
    struct Expression : xVergoExpression {
        std::unique_ptr<VValue> GetValue() const override { return std::make_unique<VPictData>(MakePicture()); }
        std::u16string GetLabel() const override { return u"Picture"; }
        std::vector<uint8_t> Save() const override { return {1}; }
    };
    for (const bool isExpression : {false, true}) {
        TextSample sample("a<0=1>b");
        xVergoEngine& text = sample.engine;
        text.Select(1, 1);
        if (isExpression)
            InsertObject(text, MakeExpression(*std::make_unique<Expression>()));
        else
            text.Insert(StoreTextPicture(MakePicture()));
        EXPECT_EQ(SetSelectedTextPictureScale(text, 1, 2), kNoPicture);
        EXPECT_EQ(GetSelectedTextPicture(text), nullptr);

        text.Select(1, 2);
        // The two numbers are the new width and height, not factors. The picture itself isn't
        // redrawn: its image data is still 40 wide below.
        EXPECT_EQ(SetSelectedTextPictureScale(text, 80, 50), kDone);
        EXPECT_EQ(GetSelectedTextPictureInfo(text)->width, 80);
        EXPECT_EQ(GetSelectedTextPictureInfo(text)->height, 50);
        EXPECT_EQ(GetSelectedTextPictureInfo(text)->naturalWidth, 40);
        const auto picture = GetSelectedTextPicture(text);
        ASSERT_TRUE(picture);
        EXPECT_EQ(static_cast<VImageData&>(*picture).GetWidth(), 40);
        EXPECT_EQ(text.GetNbChars(), 3);
        text.CheckConsistency();
        sample.undo.Undo();
        EXPECT_EQ(GetSelectedTextPictureInfo(text)->width, 40);

        text.SetShowsReferences(true);
        // The range is given in units of the data, not in characters. An expression then shows its
        // label and has no picture to tell about, while a picture of its own stays one.
        ApplyObjectDisplayMode(text, 0, text.GetDataSize());
        EXPECT_EQ(GetSelectedTextPictureInfo(text).has_value(), !isExpression);
    }
}
