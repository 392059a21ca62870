// Pictures as values, each in the form in which it arrived, and VPicture, the shape that places one for drawing.
#pragma once

#include "Interface/QoHost.h"
#include "Platform/drawing/Pictures.h"
#include "core/VValue.h"
#include "graphics/VRect.h"

namespace oldpack {

class VFile;

enum VImageKind : int32_t {
    kDibImage = 0, // a BMP without its file header; only as what data are imported from
    kPictImage = 1,
    kEmfImage,
    kWmfImage,
    kDxfImage,
    kEpsfImage,
    kBmpImage = 100,
    kGifImage,
    kPcxImage,
    kJpegImage,
    kTiffImage,
    kMoviePictImage, // a PICT too
    kPixelImage,
    kPngImage,
    kPhotoshopImage,
    kHostImage, // kept by the host
};

// The results of imports are kept with the picture: 0, VE_NO_MEMORY, or VE_BAD_IMAGE for data that nobody understands.
class VImageData : public VValueSingle {
public:
    // An empty picture; null for a kind that no class keeps.
    static std::unique_ptr<VImageData> Create(int32_t inImageKind);

    virtual int32_t GetImageKind() const = 0;
    virtual bool HasData() const = 0;
    virtual int32_t GetWidth() const { return 0; } // in points; 0 when it can't be told
    virtual int32_t GetHeight() const { return 0; }
    virtual platform::PictureData ToPict() const { return {}; } // a copy as PICT; empty for what can't be drawn

    virtual void WriteHex(VStream& ioStream) const {}
    virtual VResult ReadHex(VStream& ioStream, uint8_t inTerminator) { return VE_OK; }

    void SetError(VResult inError) {
        if (!fFirstError) fFirstError = inError;
        if (inError) fLastError = inError;
    }
    VResult GetFirstError() const { return fFirstError; }
    VResult GetLastError() const { return fLastError; }

    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kImageValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }

private:
    VResult fFirstError = VE_OK;
    VResult fLastError = VE_OK;
};

// A picture that is a run of bytes. Copies share them.
class VStoredImage : public VImageData {
public:
    bool HasData() const override { return fBytes != nullptr; }
    std::span<const uint8_t> GetData() const { return fBytes ? *fBytes : std::span<const uint8_t>(); }
    uint32_t GetDataSize() const { return uint32_t(GetData().size()); }
    void SetData(std::vector<uint8_t> inBytes) {
        fBytes = std::make_shared<const std::vector<uint8_t>>(std::move(inBytes));
    }
    void SetDataFromBytes(const void* inData, uint32_t inSize) {
        const auto* bytes = static_cast<const uint8_t*>(inData);
        SetData(std::vector<uint8_t>(bytes, bytes + inSize));
    }
    virtual void ConvertFrom(const VImageData& inSource) = 0; // without data when there is no way
    virtual void ImportFile(VFile& inFile) = 0;               // likewise

    VResult ReadFromStream(VStream& ioStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& ioStream, intptr_t inParam = 0) const override;

protected:
    std::shared_ptr<const std::vector<uint8_t>> fBytes;
};

class VPictData : public VStoredImage {
public:
    VPictData() = default;
    explicit VPictData(platform::PictureData inPicture) { SetData(std::move(inPicture)); }
    VPictData(const void* inData, uint32_t inSize) { SetDataFromBytes(inData, inSize); }
    explicit VPictData(const VImageData& inSource) { ConvertFrom(inSource); }
    VPictData(const VPictData&) = default;

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VPictData>(*this); }
    int32_t GetImageKind() const override { return kPictImage; }
    int32_t GetWidth() const override;
    int32_t GetHeight() const override;
    platform::PictureData ToPict() const override { return fBytes ? *fBytes : platform::PictureData(); }

    void ConvertFrom(const VImageData& inSource) override;
    void ImportFile(VFile& inFile) override;
    void ImportData(const void* inData, uint32_t inSize, int32_t inImageKind);
    void WriteHex(VStream& ioStream) const override;
    VResult ReadHex(VStream& ioStream, uint8_t inTerminator) override;
};

// An enhanced metafile: kept as it is, and not drawn.
class VEmfData : public VStoredImage {
public:
    VEmfData() = default;
    VEmfData(const void* inData, uint32_t inSize) { SetDataFromBytes(inData, inSize); }

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VEmfData>(*this); }
    int32_t GetImageKind() const override { return kEmfImage; }
    void ConvertFrom(const VImageData& inSource) override;
    void ImportFile(VFile& inFile) override;
};

// Pixels in memory. They have no stored form.
class VPixelData : public VImageData {
public:
    VPixelData() = default;
    explicit VPixelData(std::shared_ptr<const platform::Port> inPixels) : fPixels(std::move(inPixels)) {}

    std::unique_ptr<VValue> Clone() const override { return std::make_unique<VPixelData>(*this); }
    int32_t GetImageKind() const override { return kPixelImage; }
    bool HasData() const override { return fPixels != nullptr; }
    int32_t GetWidth() const override { return fPixels ? fPixels->Bounds().Width() : 0; }
    int32_t GetHeight() const override { return fPixels ? fPixels->Bounds().Height() : 0; }
    platform::PictureData ToPict() const override;

private:
    std::shared_ptr<const platform::Port> fPixels;
};

// A picture of the host's, in any form that the host knows.
class CRVL_VPictureData : public VImageData {
public:
    CRVL_VPictureData(); // an empty one
    explicit CRVL_VPictureData(QoPicture inPicture, bool inOwns = true) : fPicture(inPicture), fOwns(inOwns) {}
    CRVL_VPictureData(const CRVL_VPictureData&) = delete;
    CRVL_VPictureData& operator=(const CRVL_VPictureData&) = delete;
    ~CRVL_VPictureData() override;

    QoPicture GetPicture() const { return fPicture; }
    QoPicture DetachData(); // takes an empty one in its place

    std::unique_ptr<VValue> Clone() const override;
    int32_t GetImageKind() const override { return kHostImage; }
    bool HasData() const override { return true; }
    int32_t GetWidth() const override;
    int32_t GetHeight() const override;
    platform::PictureData ToPict() const override;
    VResult ReadFromStream(VStream& ioStream, intptr_t inParam = 0) override;
    VResult WriteToStream(VStream& ioStream, intptr_t inParam = 0) const override;

private:
    QoPicture fPicture;
    bool fOwns = true;
};

// A picture in its box.
class VPicture : public VShape {
public:
    explicit VPicture(std::unique_ptr<VImageData> inData = nullptr); // as large as the picture

    const VImageData* GetData() const { return fData.get(); }
    VImageData* GetData() { return fData.get(); }

    // 1 top left, 2 centred, 3 tiled, 4 fitted at the top left, 5 stretched, 6 fitted and centred.
    int16_t GetDisplayMode() const { return fDisplayMode; }
    void SetDisplayMode(int16_t inMode) { fDisplayMode = inMode; }
    // 8 leaves white out.
    int16_t GetTransferMode() const { return fTransferMode; }
    void SetTransferMode(int16_t inMode) { fTransferMode = inMode; }

private:
    std::unique_ptr<VImageData> fData;
    int16_t fDisplayMode = 1;
    int16_t fTransferMode = 0;
};

} // namespace oldpack
