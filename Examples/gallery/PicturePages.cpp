// Pictures: a recorded drawing in every display mode, plain and transparent.
#include "Gallery.h"
#include "graphics/VPicture.h"
#include "graphics/VPolygon.h"

using namespace oldpack;

constexpr int32_t kWidth = 90, kHeight = 60;

// A small landscape: vectors and a word, which stay sharp at every size.
static VPictData RecordLandscape() {
    // The recorder has the drawing's own size, 90 by 60, and what is drawn later lies over what
    // came before: sky, ground, hill, word.
    VPictureRecorder recorder(0, 0, kWidth, kHeight);
    recorder.SetFillColorDirect(0xF8DCB8);
    recorder.FillRect(0, 0, kWidth, 40);
    recorder.SetFillColorDirect(0x50A060);
    recorder.FillRect(0, 40, kWidth, 20);
    VPolygon hill;
    // The hill's foot is at 45, five below the ground's upper edge at 40, so no sky shows between
    // them.
    for (const VPoint& point : {VPoint(5, 45), VPoint(30, 15), VPoint(45, 33), VPoint(60, 20), VPoint(85, 45)})
        hill.AddPoint(point.x, point.y);
    recorder.SetFillColorDirect(0x806050);
    recorder.FillPolygon(hill);
    recorder.SetFontName(VStr<80>("Times"));
    recorder.SetFontSize(12);
    recorder.SetTextColorDirect(0xFFFFFF);
    recorder.MoveTo(26, 55);
    recorder.DrawTextRun(u"Vergo");
    return VPictData(*recorder.GetPictData());
}

static void DrawPictures(VPainter& ioPainter) {
    constexpr const char16_t* kModes[] = {u"at the top left", u"centred",   u"tiled",
                                          u"fitted",          u"stretched", u"fitted and centred"};
    const VPictData landscape = RecordLandscape();
    for (int32_t i = 0; i < 6; i++) {
        // Three to a row: for i = 4, i % 3 is 1 and i / 3 is 1, the middle of the second row.
        const int32_t left = Page::kMargin + i % 3 * 262, top = Page::kTop + i / 3 * 240;
        // Each picture owns its data, so it gets a copy and the landscape stays for the next one.
        VPicture picture(std::make_unique<VPictData>(landscape));
        picture.SetPosition(left, top);
        picture.SetSize(240, 200);
        // The modes count from 1, in the order of kModes.
        picture.SetDisplayMode(int16_t(i + 1));
        ioPainter.DrawPicture(picture, 1);
        ioPainter.SetLineColorDirect(0xB0B0B0);
        // Framed last, or a picture that fills its box would cover the line.
        ioPainter.FrameRect(left, top, 240, 200);
        DrawNote(ioPainter, left, top + 214, kModes[i]);
    }
}

static const Page kPictures("Pictures", DrawPictures);
