#include "formats/rtf/xVergoImportRTF.h"
#include "formats/xVergoFormatData.h"
#include "formats/xVergoFormatPictures.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>

using namespace oldpack;

// Its data, in digits or as they are.
struct RTFPicture {
    void TakeDigits(std::string_view inText);
    std::unique_ptr<VImageData> MakePicture() const;
    int32_t GetSize(xVergoRTFPictureSize inGoal, xVergoRTFPictureSize inScale, int32_t inNatural) const;

    int32_t format = kNoPictureFormat;
    std::array<int32_t, kPictureSizeCount> sizes{};
    std::vector<uint8_t> data;
    int32_t digit = -1; // waits for its second one
};

void RTFPicture::TakeDigits(std::string_view inText) {
    for (const char c : inText) {
        const int32_t value = GetHexDigit(c);
        if (value < 0) continue;
        if (digit >= 0) data.push_back(uint8_t(digit << 4 | value));
        digit = digit >= 0 ? -1 : value;
    }
}

std::unique_ptr<VImageData> RTFPicture::MakePicture() const {
    if (format == kNoPictureFormat || data.empty()) return nullptr;
    return MakeFormatPicture({reinterpret_cast<const char*>(data.data()), data.size()},
                             format == kDeviceIndependentBitmap ? kDibImage : kHostImage);
}

int32_t RTFPicture::GetSize(xVergoRTFPictureSize inGoal, xVergoRTFPictureSize inScale, int32_t inNatural) const {
    constexpr int64_t twips = 20, longest = INT16_MAX;
    const int64_t scale = sizes[inScale] > 0 ? sizes[inScale] : 100;
    const int64_t goal = sizes[inGoal] > 0 ? sizes[inGoal] : inNatural * twips;
    return int32_t(std::clamp(goal * scale / 100 / twips, int64_t(1), longest));
}

void xVergoImportRTF::InsertPicture() {
    if (fState.destination != Destination::kText) return SkipGroup();
    RTFPicture picture;
    for (auto kind = fScanner.Next(); kind != xVergoRTFScanner::kClose; kind = fScanner.Next()) {
        if (kind == xVergoRTFScanner::kEnd) return;
        if (kind == xVergoRTFScanner::kText) picture.TakeDigits(fScanner.GetText());
        if (kind == xVergoRTFScanner::kOpen) {
            fScanner.SkipGroup();
            fScanner.Next();
        }
        if (kind != xVergoRTFScanner::kWord) continue;
        const xVergoRTFWord* word = FindRTFWord(fScanner.GetText());
        if (!word) continue;
        const int32_t number = fScanner.HasNumber() ? fScanner.GetNumber() : 0;
        if (word->meaning == xVergoRTFMeaning::kPictureFormat) picture.format = word->number;
        if (word->meaning == xVergoRTFMeaning::kPictureSize) picture.sizes[size_t(word->code)] = number;
        if (word->meaning == xVergoRTFMeaning::kBinary) {
            const std::string_view bytes = fScanner.TakeBytes(number);
            picture.data.insert(picture.data.end(), bytes.begin(), bytes.end());
        }
    }
    if (const auto image = picture.MakePicture()) {
        xVergoPictureInfo info;
        info.width = picture.GetSize(kGoalWidth, kScaleX, image->GetWidth());
        info.height = picture.GetSize(kGoalHeight, kScaleY, image->GetHeight());
        const std::u16string block = StoreTextPicture(*image, info);
        if (!block.empty()) InsertBlock(block);
    }
    fScanner.PutBackBrace();
}
