// How the writer of RTF gives pictures, and those that stand on pages.
#include "formats/rtf/xVergoExportRTF.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"

using namespace oldpack;

// ---- Their data ----

void xVergoExportRTF::WritePictureBlip(const VImageData& inPicture) {
    // Tries the forms from the most particular to the most general, and writes the word for the
    // format before the digits. Where no data can be had it writes neither, and the group around
    // it holds sizes alone.
    if (const auto* hosts = dynamic_cast<const CRVL_VPictureData*>(&inPicture)) {
        VStr<63> word;
        const platform::Buffer data = gEngine->ExportHostPicture(hosts->GetPicture(), word);
        // The host fills in the word that names its format; without one, readers couldn't tell
        // what the data are.
        if (word.IsEmpty()) return;
        fOutput.WriteControlWord(word.ToUTF8());
        return fOutput.WriteHexData({data.Data(), data.Size()});
    }
    if (inPicture.GetImageKind() == kEmfImage) {
        fOutput.WriteControlWord("emfblip");
        return fOutput.WriteHexData(static_cast<const VStoredImage&>(inPicture).GetData());
    }
    // Has to live until the end, since the photo is only a view of bytes and owns none. A photo
    // within the drawing goes out as it is, then pixels are tried as PNG, and the whole drawing is
    // the last resort.
    const platform::PictureData drawing = inPicture.ToPict();
    if (drawing.empty()) return;
    if (const std::span<const uint8_t> photo = platform::PhotoIn(drawing); !photo.empty()) {
        fOutput.WriteControlWord("jpegblip");
        fOutput.WriteHexData(photo);
    } else if (const auto pixels = platform::PixelsIn(drawing)) {
        fOutput.WriteControlWord("pngblip");
        fOutput.WriteHexData({reinterpret_cast<const uint8_t*>(pixels->data()), pixels->size()});
    } else {
        fOutput.WriteControlWord("macpict");
        fOutput.WriteHexData(drawing);
    }
}

void xVergoExportRTF::WritePicture(const VImageData& inPicture, int32_t inWidth, int32_t inHeight) {
    fOutput.OpenGroup("pict");
    // The scales stay at 100 because the goals already hold the final size: 72 points wide is a
    // goal of 1440, whatever the picture's own width.
    fOutput.WriteControlWordNumber("picscalex", 100);
    fOutput.WriteControlWordNumber("picscaley", 100);
    fOutput.WriteControlWordNumber("picw", inPicture.GetWidth());
    fOutput.WriteControlWordNumber("pich", inPicture.GetHeight());
    fOutput.WriteLength("picwgoal", inWidth);
    fOutput.WriteLength("pichgoal", inHeight);
    WritePictureBlip(inPicture);
    fOutput.CloseGroup();
}

// ---- On pages ----

std::vector<int32_t> xVergoExportRTF::FindPicturesInPage(int32_t inPageCode) const {
    std::vector<int32_t> found;
    xVergoPicturesInPage& pictures = fDocument.GetPicturesInPage();
    for (int32_t i = 0; i < pictures.GetCount(); i++) {
        // A copy, so normalizing it leaves the document's record alone. What is returned are
        // indices, which WritePageShapes uses for the order of the shapes as well.
        xVergoPictureInPage picture = pictures.GetPicture(i);
        picture.NormalizeRecord();
        if (picture.pageCode == inPageCode) found.push_back(i);
    }
    return found;
}

// Gives {\sp{\sn name}{\sv and leaves two groups open, so that the value may be a whole picture
// group and not just code. CloseShapeProperty closes both.
static void OpenShapeProperty(xVergoRTFOutput& ioOutput, const char* inName) {
    ioOutput.OpenGroup("sp");
    ioOutput.OpenGroup("sn");
    ioOutput.WriteCode(inName);
    ioOutput.CloseGroup();
    ioOutput.OpenGroup("sv");
}

static void CloseShapeProperty(xVergoRTFOutput& ioOutput) {
    ioOutput.CloseGroup();
    ioOutput.CloseGroup();
}

static void WriteShapeProperty(xVergoRTFOutput& ioOutput, const char* inName, const char* inValue) {
    OpenShapeProperty(ioOutput, inName);
    ioOutput.WriteCode(inValue);
    CloseShapeProperty(ioOutput);
}

void xVergoExportRTF::WritePageShape(const xVergoPictureInPage& inPicture, int32_t inOrder) {
    // Owns a picture that is read from the document here. It is declared outside the block because
    // data points to it until the shape is written.
    std::unique_ptr<VValue> value;
    const VImageData* data = inPicture.picture ? inPicture.picture->GetData() : nullptr;
    if (!data) {
        value = fDocument.GetPicturesInPage().ReadPictureData(inPicture);
        data = dynamic_cast<const VImageData*>(value.get());
    }
    // Others draw what isn't seen here. Their text makes room for it, where there is some beside it.
    const bool isUnseen = data && data->GetWidth() <= 0 && !inPicture.behind &&
                          inPicture.width < fDocument.GetParams().GetTextWidth(true);
    fOutput.OpenGroup("shp");
    fOutput.OpenGroup("*\\shpinst");
    fOutput.WriteLength("shpleft", inPicture.left);
    fOutput.WriteLength("shptop", inPicture.top);
    fOutput.WriteLength("shpright", inPicture.left + inPicture.width);
    fOutput.WriteLength("shpbottom", inPicture.top + inPicture.height);
    fOutput.WriteControlWordNumber("shpfhdr", 0);
    fOutput.WriteControlWord("shpbxpage");
    fOutput.WriteControlWord("shpbypage");
    // With 2 text runs around the shape, with 3 it goes on as if none were there.
    fOutput.WriteControlWordNumber("shpwr", isUnseen ? 2 : 3);
    fOutput.WriteControlWordNumber("shpwrk", 0);
    fOutput.WriteControlWordNumber("shpfblwtxt", inPicture.behind);
    fOutput.WriteControlWordNumber("shpz", inOrder);
    WriteShapeProperty(fOutput, "shapeType", "75");
    WriteShapeProperty(fOutput, "fFlipH", "0");
    WriteShapeProperty(fOutput, "fFlipV", "0");
    OpenShapeProperty(fOutput, "pib");
    // Without data the property stays empty, but the shape is still written with its place and
    // size.
    if (data) WritePicture(*data, inPicture.width, inPicture.height);
    CloseShapeProperty(fOutput);
    WriteShapeProperty(fOutput, "fLine", "0");
    WriteShapeProperty(fOutput, "fLayoutInCell", "1");
    fOutput.CloseGroup();
    fOutput.CloseGroup();
}

void xVergoExportRTF::WritePageShapes(int32_t inPosition) {
    const xVergoPages& pages = fDocument.GetPages();
    // Catches up with all pages that begin at or before the position. With pages of 100, 80 and 90
    // units, position 120 writes those of the first two and leaves 180 as the next start.
    while (fNextPageStart <= inPosition) {
        const std::vector<int32_t> pictures = FindPicturesInPage(fNextPage);
        if (!pictures.empty()) BeginItem(); // a paragraph holds them
        for (const int32_t index : pictures) WritePageShape(fDocument.GetPicturesInPage().GetPicture(index), index);
        if (fNextPage >= 0) fNextPageStart += pages.GetPage(fNextPage++).nbUnits;
        // A negative code stands for no single page, so its pictures are written once. INT32_MAX
        // then keeps later calls out of the loop, as it does after the last page.
        if (fNextPage < 0 || fNextPage == pages.GetPageCount()) fNextPageStart = INT32_MAX;
    }
}
