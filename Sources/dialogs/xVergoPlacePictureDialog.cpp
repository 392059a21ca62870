/*
 * Lets the user choose between the text and the pages, and redraws a small preview after each
 * choice. ObjectEvent() records the choice in fInText and fPlace, then LoadValues() shows both
 * again, so the form follows these two fields. SaveValues() settles which page is meant.
 */
#include "dialogs/xVergoPlacePictureDialog.h"

#include "document/xVergoGeometry.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"

using namespace oldpack;

bool xVergoPlacePictureDialog::LoadValues() {
    SetObjectLong("aWhere1", fInText);
    SetObjectLong("aWhere2", !fInText);
    ShowPages(fPlace.pageCode, !fInText);
    // The box looks empty while the picture goes into the text, but fPlace.behind keeps its value
    // and shows again on return to the pages.
    SetObjectLong("cbBehind", !fInText && fPlace.behind);
    SetObjectEnabled("cbBehind", !fInText);
    ShowPicture("vPagePreview", MakePreview());
    return true;
}

void xVergoPlacePictureDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "aWhere1" || inName == "aWhere2") fInText = inName == "aWhere1";
    if (inName == "bpage1") fPlace.pageCode = 0;
    if (inName == "bpage2") fPlace.pageCode = -1;
    if (inName == "bpage3") fPlace.pageCode = -2;
    if (inName == "cbBehind") fPlace.behind = GetObjectLong(inName) != 0;
    LoadValues();
}

void xVergoPlacePictureDialog::SaveValues() {
    // Zero stands for a page not yet named and becomes the page of the caret; -1 and -2 stay as
    // they are.
    if (fPlace.pageCode == 0) fPlace.pageCode = GetCaretPosition(fDocument).page;
}

// A page with lines of text and a picture, which takes the place of a part of a line, or lies on or under them.
std::unique_ptr<VPicture> xVergoPlacePictureDialog::MakePreview() const {
    constexpr uint32_t textColor = 0x999999, edgeColor = 0x996633, pictureColor = 0xF2D9BF;
    constexpr int32_t width = 110, height = 140, margin = 12, step = 9;
    const VRect picture = fInText ? VRect{margin, 46, 40, 30} : VRect{40, 40, 48, 50};
    VPictureRecorder recorder(0, 0, width, height);
    const auto drawPicture = [&] {
        recorder.SetFillColorDirect(pictureColor);
        recorder.SetLineColorDirect(edgeColor);
        recorder.FillAndFrameRect(picture);
    };
    recorder.EraseRect(0, 0, width, height);
    recorder.SetLineColorDirect(textColor);
    recorder.FrameRect(0, 0, width, height);
    if (fPlace.behind) drawPicture();
    recorder.SetFillColorDirect(textColor);
    for (int32_t top = margin; top < height - margin; top += step) {
        // The picture in the text reaches from 46 to 76. The lines at 39, 48, 57 and 66 end before
        // 76 and are left out; the one at 75 crosses the lower edge and starts to the right of the
        // picture, at 12 + 40 + 4 = 56.
        const bool isBeside = fInText && top + step > picture.top && top < picture.GetBottom();
        if (isBeside && top + step < picture.GetBottom()) continue; // the line is as high as the picture
        const int32_t left = isBeside ? picture.GetRight() + 4 : margin;
        recorder.FillRect(left, top + 2, width - margin - left, 3);
    }
    // Order decides what covers what: a picture behind the text was drawn before the lines, others
    // come after them. In the text, fPlace.behind has no say.
    if (!fPlace.behind || fInText) drawPicture();
    return recorder.GetPicture();
}
