#include "document/xVergoPicturesInPage.h"

#include "document/xVergoGeometry.h"
#include "graphics/VPicture.h"
#include "system/VMemResFile.h"
#include "text/xVergoBlocks.h"
#include "text/xVergoChunks.h"
#include "text/xVergoProperties.h"

using namespace oldpack;

constexpr VCode kPictureType = "PICT"_code, kExpressionType = "WExp"_code, kListType = "wPIX"_code;

// ---- On which pages ----

void xVergoPictureInPage::NormalizeRecord() {
    if (oldCodes && (pageCode == -3 || pageCode == -2)) pageCode++;
    oldCodes = false;
}

bool xVergoPictureInPage::IsOnPage(const xVergoDocParams& inParams, int32_t inPage) const {
    if (pageCode >= 0) return pageCode == inPage;
    if (oldCodes) {
        if (notOnFirstPage && inPage == 0) return false;
        return pageCode == -1 || (pageCode == -2 && inParams.IsRightPage(inPage)) ||
               (pageCode == -3 && !inParams.IsRightPage(inPage));
    }
    if (inParams.IsFirstPageSpecial(inPage)) return false;
    return pageCode == (inParams.UsesLeftPageArea(inPage) ? -2 : -1);
}

bool xVergoPicturesInPage::HitTest(int32_t inX, int32_t inY, bool inBehind, bool inSelect) {
    if (inSelect) Deselect();
    const int32_t page = (inY - kPageGap) / (fDocument.GetParams().paperRect.height + kPageGap);
    const int32_t y = inY - GetPageTop(fDocument, page);
    if (page >= fDocument.GetPages().GetPageCount()) return false;
    for (int32_t i = GetCount() - 1; i >= 0; i--) {
        const xVergoPictureInPage& picture = GetPicture(i);
        if (picture.behind != inBehind || !picture.IsOnPage(fDocument.GetParams(), page)) continue;
        if (inX < picture.left || inX > picture.left + picture.width) continue;
        if (y < picture.top || y > picture.top + picture.height) continue;
        if (inSelect) Select(i);
        return true;
    }
    return false;
}

bool xVergoPicturesInPage::IsSeen(const xVergoPictureInPage& inPicture) const {
    const xVergoDocParams& params = fDocument.GetParams();
    if (params.viewMode != xVergoDocParams::kPageView) return false;
    for (int32_t page = fDocument.GetPages().GetPageCount() - 1; page >= 0; page--)
        if (inPicture.IsOnPage(params, page)) return true;
    return false;
}

void xVergoPicturesInPage::DeselectUnseen() {
    if (HasSelection() && !IsSeen(GetPicture(fSelected))) Deselect();
}

// ---- Their data ----

static VCode GetDataType(const xVergoPictureInPage& inPicture) {
    return inPicture.isExpression ? kExpressionType : kPictureType;
}

// The order of the data comes first.
static std::vector<uint8_t> StorePicture(const VValue& inPicture) {
    return WriteToMemory([&](VStream& stream) {
        stream.PutByte(kBigEndian);
        stream.PutValue(inPicture, true);
    });
}

std::unique_ptr<VValue> xVergoPicturesInPage::ReadPictureData(const xVergoPictureInPage& inPicture) const {
    std::unique_ptr<VValue> value;
    if (!inPicture.isExpression)
        ReadChunk(fDocument.GetContainer(), kPictureType, inPicture.dataId, [&](VStream& stream) {
            stream.SetByteOrders(stream.GetByte(), kBigEndian);
            value = stream.GetValue();
            return value != nullptr;
        });
    else if (const auto expression = LoadExpression(inPicture))
        value = expression->GetValue();
    return value && value->GetValueKind() == kImageValue ? std::move(value) : nullptr;
}

std::unique_ptr<xVergoExpression> xVergoPicturesInPage::LoadExpression(const xVergoPictureInPage& inPicture) const {
    if (!inPicture.isExpression) return nullptr;
    const StResource data(fDocument.GetContainer(), kExpressionType, inPicture.dataId);
    return data ? fDocument.GetEngine().GetOwner().LoadExpression(data.Bytes(), false) : nullptr;
}

std::shared_ptr<VPicture> xVergoPicturesInPage::MakePicture(std::unique_ptr<VValue> inValue) {
    auto* data = dynamic_cast<VImageData*>(inValue.get());
    if (!data) return nullptr;
    inValue.release();
    return std::make_shared<VPicture>(std::unique_ptr<VImageData>(data));
}

static void TakeSize(xVergoPictureInPage& ioPicture) {
    ioPicture.width = ioPicture.naturalWidth = ioPicture.picture->width;
    ioPicture.height = ioPicture.naturalHeight = ioPicture.picture->height;
}

void xVergoPicturesInPage::RefreshExpressions() {
    fDocument.GetPresentation().InvalidateViews();
    for (xVergoPictureInPage& picture : fPictures) {
        if (!picture.isExpression) continue;
        picture.picture = MakePicture(ReadPictureData(picture));
        if (picture.picture && !picture.keepSize) TakeSize(picture);
    }
}

// ---- Changing them ----

// A picture that comes, goes, or becomes another: as it is on the side of the change where the document isn't.
class xVergoPicturesInPage::Change : public xVergoOtherChange {
public:
    using Data = std::optional<std::vector<uint8_t>>;

    // No picture: there is none on that side. No data: it has the same on both.
    Change(xVergoPicturesInPage& ioPictures, int32_t inIndex, std::optional<xVergoPictureInPage> inPicture, Data inData)
        : fPictures(ioPictures), fIndex(inIndex), fIsThere(inIndex < ioPictures.GetCount()),
          fIsSelected(inIndex == ioPictures.GetSelection()), fPicture(std::move(inPicture)), fData(std::move(inData)) {}

    bool Apply(); // false, and nothing has changed, when there is no room for the data
    void Exchange() override;
    int64_t GetSize() const override { return fData ? int64_t(fData->size()) : 0; }

private:
    bool StoreData();
    Data TakeData(const xVergoPictureInPage& inPicture) const;

    xVergoPicturesInPage& fPictures;
    const int32_t fIndex;
    bool fIsThere;
    const bool fIsSelected;
    std::optional<xVergoPictureInPage> fPicture;
    Data fData;
};

bool xVergoPicturesInPage::Change::StoreData() {
    fPicture->dataId = -1;
    if (!fData || fData->empty()) return true; // a damaged document had none
    fPicture->dataId = fPictures.fDocument.GetContainer().AddResource(GetDataType(*fPicture), -1, nullptr,
                                                                      fData->data(), uint32_t(fData->size()));
    return fPicture->dataId != -1;
}

xVergoPicturesInPage::Change::Data xVergoPicturesInPage::Change::TakeData(const xVergoPictureInPage& inPicture) const {
    VMemResFile& container = fPictures.fDocument.GetContainer();
    std::vector<uint8_t> data;
    if (const StResource stored(container, GetDataType(inPicture), inPicture.dataId); stored)
        data.assign(stored.Bytes().begin(), stored.Bytes().end());
    container.RemoveResource(GetDataType(inPicture), inPicture.dataId);
    return data;
}

bool xVergoPicturesInPage::Change::Apply() {
    std::vector<xVergoPictureInPage>& list = fPictures.fPictures;
    const auto place = list.begin() + fIndex;
    std::optional<xVergoPictureInPage> before;
    if (fIsThere) before = *place;
    const bool hasSameData = fIsThere && fPicture && !fData;
    if (hasSameData) {
        fPicture->dataId = before->dataId;
        fPicture->isExpression = before->isExpression;
        fPicture->picture = before->picture;
    } else {
        if (fPicture && !StoreData()) return false;
        fData = before ? TakeData(*before) : Data();
    }
    if (before) before->picture = nullptr;

    if (!before)
        list.insert(place, *std::move(fPicture));
    else if (!fPicture)
        list.erase(place);
    else
        *place = *std::move(fPicture);
    fIsThere = fPicture.has_value();
    fPicture = std::move(before);
    return true;
}

// The one that was selected then is so again, where it can be seen.
void xVergoPicturesInPage::Change::Exchange() {
    if (!Apply()) return;
    fPictures.NoteChange();
    fPictures.Select(fIsThere && fIsSelected ? fIndex : -1);
    fPictures.DeselectUnseen();
    fPictures.fDocument.GetPresentation().BringPictureIntoSight();
}

void xVergoPicturesInPage::NoteChange() {
    fStamp++;
    fDocument.GetPresentation().InvalidateViews();
}

bool xVergoPicturesInPage::Do(Change inChange, xVergoActionKind inKind, bool inGoesOn) {
    if (!inChange.Apply()) return false;
    NoteChange();
    fDocument.GetUndo().SaveOther(std::make_unique<Change>(std::move(inChange)), inKind, inGoesOn);
    return true;
}

void xVergoPicturesInPage::ChangePicture(int32_t inIndex, const xVergoPictureInPage& inPicture, bool inGoesOn) {
    if (inPicture != GetPicture(inIndex)) Do({*this, inIndex, inPicture, {}}, kPictureAction, inGoesOn);
}

int32_t xVergoPicturesInPage::Add(xVergoPictureInPage inPicture, std::vector<uint8_t> inData,
                                  std::unique_ptr<VValue> inValue) {
    if (inData.empty()) return kNoMemory;
    const VPoint shown(inPicture.width, inPicture.height);
    inPicture.picture = MakePicture(std::move(inValue));
    if (inPicture.picture) TakeSize(inPicture);
    if (shown.x > 0 && shown.y > 0) inPicture.width = shown.x, inPicture.height = shown.y;
    return Do({*this, GetCount(), std::move(inPicture), std::move(inData)}, kInsertAction) ? kDone : kNoMemory;
}

int32_t xVergoPicturesInPage::AddPicture(const VValue& inPicture, xVergoPictureInPage inPlacement) {
    inPlacement.isExpression = false;
    return Add(std::move(inPlacement), StorePicture(inPicture), inPicture.Clone());
}

int32_t xVergoPicturesInPage::AddExpression(const xVergoExpression& inExpression, xVergoPictureInPage inPlacement) {
    inPlacement.isExpression = true;
    return Add(std::move(inPlacement), inExpression.Save(), inExpression.GetValue());
}

void xVergoPicturesInPage::RemovePicture(int32_t inIndex) {
    const int32_t index = inIndex == -1 ? fSelected : inIndex;
    if (index < 0 || index >= GetCount()) return;
    Do({*this, index, {}, {}}, kDeleteAction);
    if (fSelected == index)
        Deselect();
    else if (fSelected > index)
        fSelected--;
}

void xVergoPicturesInPage::FreezeExpressions() {
    for (int32_t i = 0; i < GetCount(); i++) {
        xVergoPictureInPage picture = GetPicture(i);
        if (!picture.isExpression || (HasSelection() && i != fSelected)) continue;
        const std::unique_ptr<VValue> value = ReadPictureData(picture);
        if (!value) continue;
        picture.isExpression = false;
        Do({*this, i, std::move(picture), StorePicture(*value)}, kFreezeAction);
    }
}

void xVergoPicturesInPage::DeleteAll() {
    fPictures.clear();
    Deselect();
}

// ---- The selected one ----

bool xVergoPicturesInPage::EditSelected() {
    xVergoPictureInPage edited = GetPicture(fSelected);
    edited.NormalizeRecord();
    const xVergoPictureInPage before = edited;
    std::unique_ptr<xVergoExpression> expression = LoadExpression(edited);
    const xVergoExpression* oldExpression = expression.get();
    if (!fDocument.GetOwner().GetQuestions().EditPicture(edited, expression) || !HasSelection()) return false;
    if (expression.get() != oldExpression) {
        edited.picture = nullptr;
        Do({*this, fSelected, edited, expression->Save()}, kPictureAction);
    } else if (edited != before) {
        ChangePicture(fSelected, edited);
    }
    return true;
}

void xVergoPicturesInPage::MoveSelected(int32_t inDX, int32_t inDY, bool inGoesOn) {
    if (!HasSelection()) return;
    xVergoPictureInPage picture = GetPicture(fSelected);
    const VRect& paper = fDocument.GetParams().paperRect;
    picture.left = std::min(std::max(picture.left + inDX, 0), paper.width - picture.width);
    picture.top = std::min(std::max(picture.top + inDY, 0), paper.height - picture.height);
    ChangePicture(fSelected, picture, inGoesOn);
}

static void Resize(int32_t& ioStart, int32_t& ioSize, int32_t inMove, int32_t inSize, int32_t inPaper) {
    const int32_t start = ioStart + inMove;
    if (start < 0) {
        ioSize += ioStart;
        ioStart = 0;
    } else if (start + inSize > inPaper) {
        ioSize = inPaper - ioStart;
    } else {
        ioStart = start;
        ioSize = inSize;
    }
}

void xVergoPicturesInPage::ResizeSelected(int32_t inDX, int32_t inDY, int32_t inWidth, int32_t inHeight) {
    if (!HasSelection()) return;
    xVergoPictureInPage picture = GetPicture(fSelected);
    const VRect& paper = fDocument.GetParams().paperRect;
    Resize(picture.left, picture.width, inDX, inWidth, paper.width);
    Resize(picture.top, picture.height, inDY, inHeight, paper.height);
    ChangePicture(fSelected, picture);
}

void xVergoPicturesInPage::GrowSelected(int32_t inDWidth, int32_t inDHeight, bool inGoesOn) {
    constexpr int32_t smallest = 8;
    if (!HasSelection()) return;
    xVergoPictureInPage picture = GetPicture(fSelected);
    const VRect& paper = fDocument.GetParams().paperRect;
    picture.width = std::min(std::max(picture.width + inDWidth, smallest), paper.width - picture.left);
    picture.height = std::min(std::max(picture.height + inDHeight, smallest), paper.height - picture.top);
    ChangePicture(fSelected, picture, inGoesOn);
}

// ---- The stored list ----

bool xVergoPicturesInPage::Write() const {
    return WriteChunk(fDocument.GetContainer(), kListType, 0, [&](VStream& stream) {
        WriteHead(stream, kListType, "B103"_code);
        stream.PutLong(GetCount());
        for (xVergoPictureInPage picture : fPictures) {
            picture.NormalizeRecord();
            for (const int32_t length : {picture.left, picture.top, picture.naturalWidth, picture.naturalHeight,
                                         picture.width, picture.height})
                stream.PutLong(platform::Limited(int64_t(length) * kTwips));
            stream.PutLong(picture.pageCode);
            stream.PutByte(picture.behind);
            stream.PutByte(picture.notOnFirstPage);
            stream.PutWord(picture.mode);
            stream.PutWord(picture.dataId);
            stream.PutByte(picture.isExpression);
            stream.PutWord(picture.keepSize);
        }
    });
}

bool xVergoPicturesInPage::Read() {
    return ReadChunk(fDocument.GetContainer(), kListType, 0, [&](VStream& stream) {
        if (!ReadTag(stream, kListType)) return false;
        const auto version = VCode(stream.GetLong());
        if (version < "B100"_code || version > "B103"_code) return false;
        const uint32_t recordSize = version == "B100"_code ? 34 : version == "B101"_code ? 35 : 37;
        const int32_t count = stream.GetLong();
        if (count < 0) return false;
        DeleteAll();
        fPictures.resize(std::min(uint32_t(count), stream.GetRemaining() / recordSize));
        for (xVergoPictureInPage& picture : fPictures) {
            for (int32_t* length : {&picture.left, &picture.top, &picture.naturalWidth, &picture.naturalHeight,
                                    &picture.width, &picture.height})
                *length = stream.GetLong() / kTwips;
            picture.width = xVergoPictureObject::GetSoundLength(picture.width, picture.naturalWidth);
            picture.height = xVergoPictureObject::GetSoundLength(picture.height, picture.naturalHeight);
            picture.oldCodes = version < "B103"_code;
            picture.pageCode = stream.GetLong();
            picture.behind = stream.GetByte();
            picture.notOnFirstPage = stream.GetByte();
            picture.mode = stream.GetWord();
            picture.dataId = stream.GetWord();
            if (version == "B100"_code) {
                picture.mode = 4;
                continue;
            }
            picture.isExpression = stream.GetByte();
            if (version > "B101"_code) picture.keepSize = stream.GetWord();
            if (!picture.isExpression || picture.keepSize) continue;
            picture.width = picture.naturalWidth;
            picture.height = picture.naturalHeight;
        }
        return true;
    });
}
