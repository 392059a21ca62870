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

// Up to the brace that closes its group.
static RTFPicture ReadPicture(xVergoRTFScanner& ioScanner) {
    RTFPicture picture;
    for (auto kind = ioScanner.Next(); kind != xVergoRTFScanner::kClose; kind = ioScanner.Next()) {
        if (kind == xVergoRTFScanner::kEnd) return {};
        if (kind == xVergoRTFScanner::kText) picture.TakeDigits(ioScanner.GetText());
        if (kind == xVergoRTFScanner::kOpen) {
            ioScanner.SkipGroup();
            ioScanner.Next();
        }
        if (kind != xVergoRTFScanner::kWord) continue;
        const xVergoRTFWord* word = FindRTFWord(ioScanner.GetText());
        if (!word) continue;
        const int32_t number = ioScanner.HasNumber() ? ioScanner.GetNumber() : 0;
        if (word->meaning == xVergoRTFMeaning::kPictureFormat) picture.format = word->number;
        if (word->meaning == xVergoRTFMeaning::kPictureSize) picture.sizes[size_t(word->code)] = number;
        if (word->meaning == xVergoRTFMeaning::kBinary) {
            const std::string_view bytes = ioScanner.TakeBytes(number);
            picture.data.insert(picture.data.end(), bytes.begin(), bytes.end());
        }
    }
    ioScanner.PutBackBrace();
    return picture;
}

void xVergoImportRTF::InsertPicture() {
    if (fState.destination != Destination::kText) return SkipGroup();
    const RTFPicture picture = ReadPicture(fScanner);
    if (const auto image = picture.MakePicture()) {
        xVergoPictureInfo info;
        info.width = picture.GetSize(kGoalWidth, kScaleX, image->GetWidth());
        info.height = picture.GetSize(kGoalHeight, kScaleY, image->GetHeight());
        const std::u16string block = StoreTextPicture(*image, info);
        if (!block.empty()) InsertBlock(block);
    }
}

// ---- On pages ----

// Of shapes, those that are pictures at a place of the paper.
void xVergoImportRTF::ReadShape() {
    if (!TakesText() || !fSettings.isWholeDocument) return SkipGroup();
    std::array<int32_t, kShapePartCount> parts{};
    std::unique_ptr<VImageData> data;
    std::string_view property;
    const int32_t depth = fScanner.GetDepth();
    for (auto kind = fScanner.Next(); fScanner.GetDepth() >= depth; kind = fScanner.Next()) {
        if (kind == xVergoRTFScanner::kEnd) return;
        if (kind == xVergoRTFScanner::kText) property = fScanner.GetText();
        const xVergoRTFWord* word = kind == xVergoRTFScanner::kWord ? FindRTFWord(fScanner.GetText()) : nullptr;
        if (!word) continue;
        const int32_t number = fScanner.HasNumber() && !word->isFixed ? fScanner.GetNumber() : word->number;
        if (word->meaning == xVergoRTFMeaning::kShapePart) parts[size_t(word->code)] = number;
        if (word->meaning == xVergoRTFMeaning::kBinary) fScanner.TakeBytes(number);
        if (word->meaning == xVergoRTFMeaning::kShapeText) fScanner.SkipGroup();
        if (word->meaning == xVergoRTFMeaning::kPicture && property == "pib")
            data = ReadPicture(fScanner).MakePicture();
    }
    fScanner.PutBackBrace();

    constexpr int32_t allPages = -1, leftPages = -2;
    const bool isInHeader = fState.area == kDefaultHeader || fState.area == kLeftHeader;
    if (!data || !parts[kAcrossPage] || !parts[kDownPage] || !(isInHeader || fState.area == kBody)) return;
    xVergoPictureInPage place;
    const auto toPoints = [&](xVergoRTFShapePart part) { return std::clamp(parts[part] / kTwips, 0, INT16_MAX); };
    place.left = toPoints(kShapeLeft);
    place.top = toPoints(kShapeTop);
    place.width = std::max(toPoints(kShapeRight) - place.left, 1);
    place.height = std::max(toPoints(kShapeBottom) - place.top, 1);
    place.behind = parts[kBehindText] != 0;
    place.pageCode = fState.area == kDefaultHeader ? allPages : leftPages;
    if (!isInHeader) {
        place.pageCode = int32_t(Text().GetMarks().size());
        Text().Mark();
    }
    fPagePictures.push_back({place, std::move(data)});
}

void xVergoImportRTF::AddPagePictures(xVergoDocument& ioDocument) const {
    if (fPagePictures.empty()) return;
    const xVergoUndoPause pause(ioDocument.GetUndo());
    ioDocument.UpdateMeasuring();
    const std::vector<size_t>& marks = fTexts[kBody].GetMarks();
    for (const PagePicture& picture : fPagePictures) {
        xVergoPictureInPage place = picture.place;
        if (place.pageCode >= 0)
            place.pageCode = ioDocument.GetPages().FindPageOfLine(int32_t(marks[size_t(place.pageCode)])).page;
        ioDocument.GetPicturesInPage().AddPicture(*picture.data, place);
    }
}
