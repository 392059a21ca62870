// How the writer of RTF gives pictures, and those that stand on pages.
#include "formats/rtf/xVergoRTFWriter.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"

using namespace oldpack;

// ---- Their data ----

void xVergoRTFWriter::WritePictureData(const VImageData& inPicture) {
    if (const auto* hosts = dynamic_cast<const CRVL_VPictureData*>(&inPicture)) {
        VStr<63> word;
        const platform::Buffer data = gEngine->ExportHostPicture(hosts->GetPicture(), word);
        if (word.IsEmpty()) return;
        fOutput.Word(word.ToUTF8());
        return fOutput.HexData({data.Data(), data.Size()});
    }
    if (inPicture.GetImageKind() == kEmfImage) {
        fOutput.Word("emfblip");
        return fOutput.HexData(static_cast<const VStoredImage&>(inPicture).GetData());
    }
    const platform::PictureData drawing = inPicture.ToPict();
    if (drawing.empty()) return;
    const std::span<const uint8_t> photo = platform::PhotoIn(drawing);
    fOutput.Word(photo.empty() ? "macpict" : "jpegblip");
    fOutput.HexData(photo.empty() ? drawing : photo);
}

void xVergoRTFWriter::WritePicture(const VImageData& inPicture, int32_t inWidth, int32_t inHeight) {
    fOutput.OpenGroup("pict");
    fOutput.Word("picscalex", 100);
    fOutput.Word("picscaley", 100);
    fOutput.Word("picw", inPicture.GetWidth());
    fOutput.Word("pich", inPicture.GetHeight());
    fOutput.Length("picwgoal", inWidth);
    fOutput.Length("pichgoal", inHeight);
    WritePictureData(inPicture);
    fOutput.CloseGroup();
}

// ---- On pages ----

std::vector<int32_t> xVergoRTFWriter::FindPicturesInPage(int32_t inPageCode) const {
    std::vector<int32_t> found;
    xVergoPicturesInPage& pictures = fDocument.GetPicturesInPage();
    for (int32_t i = 0; i < pictures.GetCount(); i++) {
        xVergoPictureInPage picture = pictures.GetPicture(i);
        picture.NormalizeRecord();
        if (picture.pageCode == inPageCode) found.push_back(i);
    }
    return found;
}

void xVergoRTFWriter::WritePictureInPage(const xVergoPictureInPage& inPicture, int32_t inOrder) {
    const auto open = [this](const char* name) {
        fOutput.OpenGroup("sp");
        fOutput.OpenGroup("sn");
        fOutput.Code(name);
        fOutput.CloseGroup();
        fOutput.OpenGroup("sv");
    };
    const auto close = [this] {
        fOutput.CloseGroup();
        fOutput.CloseGroup();
    };
    const auto write = [&](const char* name, const char* value) {
        open(name);
        fOutput.Code(value);
        close();
    };

    fOutput.OpenGroup("shp");
    fOutput.OpenGroup("*\\shpinst");
    fOutput.Length("shpleft", inPicture.left);
    fOutput.Length("shptop", inPicture.top);
    fOutput.Length("shpright", inPicture.left + inPicture.width);
    fOutput.Length("shpbottom", inPicture.top + inPicture.height);
    fOutput.Word("shpfhdr", 0);
    fOutput.Word("shpbxpage");
    fOutput.Word("shpbypage");
    fOutput.Word("shpwr", 3);
    fOutput.Word("shpwrk", 0);
    fOutput.Word("shpfblwtxt", inPicture.behind);
    fOutput.Word("shpz", inOrder);
    write("shapeType", "75");
    write("fFlipH", "0");
    write("fFlipV", "0");
    open("pib");
    std::unique_ptr<VValue> value;
    const VImageData* data = inPicture.picture ? inPicture.picture->GetData() : nullptr;
    if (!data) {
        value = fDocument.GetPicturesInPage().ReadPictureData(inPicture);
        data = dynamic_cast<const VImageData*>(value.get());
    }
    if (data) WritePicture(*data, inPicture.width, inPicture.height);
    close();
    write("fLine", "0");
    write("fLayoutInCell", "1");
    fOutput.CloseGroup();
    fOutput.CloseGroup();
}

void xVergoRTFWriter::WritePagesBefore(int32_t inPosition) {
    const xVergoPages& pages = fDocument.GetPages();
    while (fNextPageStart <= inPosition) {
        const std::vector<int32_t> pictures = FindPicturesInPage(fNextPage);
        if (!pictures.empty()) BeginItem(); // a paragraph holds them
        for (const int32_t index : pictures) WritePictureInPage(fDocument.GetPicturesInPage().GetPicture(index), index);
        if (fNextPage >= 0) fNextPageStart += pages.GetPage(fNextPage++).nbUnits;
        if (fNextPage < 0 || fNextPage == pages.GetPageCount()) fNextPageStart = INT32_MAX;
    }
}
