// What changes the pictures on pages, each time as a step of undo.
#include "document/xVergoDocument.h"
#include "document/xVergoPicturesInPage.h"
#include "graphics/VPicture.h"
#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"

using namespace oldpack;

// The order of the data comes first.
static std::vector<uint8_t> StorePicture(const VValue& inPicture) {
    return WriteToMemory([&](VStream& stream) {
        stream.PutByte(kBigEndian);
        stream.PutValue(inPicture, true);
    });
}

// A picture that comes, goes, or becomes another: as it is on the side of the change where the document isn't.
class xVergoPicturesInPage::Change : public xVergoOtherChange {
public:
    using Data = std::optional<std::vector<uint8_t>>;

    // No picture: there is none on that side. No data: it has the same on both.
    Change(xVergoPicturesInPage& ioPictures, int32_t inIndex, std::optional<xVergoPictureInPage> inPicture, Data inData)
        : fPictures(ioPictures), fIndex(inIndex), fIsThere(inIndex < ioPictures.GetCount()),
          fIsSelected(inIndex == ioPictures.GetSelection()), fPicture(std::move(inPicture)), fData(std::move(inData)) {}

    // Swaps the picture in the list with the one held here, so the same call does, undoes and
    // redoes a change.
    bool Apply(); // false, and nothing has changed, when there is no room for the data
    void Exchange() override;
    // Counts the data held here, which is none while the container has it or when both sides share
    // it.
    int64_t GetSize() const override { return fData ? int64_t(fData->size()) : 0; }

private:
    bool StoreData();
    Data TakeData(const xVergoPictureInPage& inPicture) const;

    xVergoPicturesInPage& fPictures;
    // Equal to the number of pictures when one is added, which puts it at the end of the list.
    const int32_t fIndex;
    // Whether the list has the picture now; turned over when one comes or goes.
    bool fIsThere;
    // Taken when the change is made, so undoing a deletion selects the picture again if it was
    // selected then.
    const bool fIsSelected;
    std::optional<xVergoPictureInPage> fPicture;
    Data fData;
};

bool xVergoPicturesInPage::Change::StoreData() {
    // The old id is void, since TakeData removed that resource; the data gets the id that
    // AddResource returns, and -1 afterwards means failure.
    fPicture->dataId = -1;
    if (!fData || fData->empty()) return true; // a damaged document had none
    fPicture->dataId = fPictures.fDocument.GetContainer().AddResource(fPicture->GetDataType(), -1, nullptr,
                                                                      fData->data(), uint32_t(fData->size()));
    return fPicture->dataId != -1;
}

xVergoPicturesInPage::Change::Data xVergoPicturesInPage::Change::TakeData(const xVergoPictureInPage& inPicture) const {
    VMemResFile& container = fPictures.fDocument.GetContainer();
    std::vector<uint8_t> data;
    // The resource is held just for the length of this statement, so it is let go before its
    // removal below. If it can't be read, the result is empty data rather than none, which
    // StoreData accepts on the way back.
    if (const StResource stored(container, inPicture.GetDataType(), inPicture.dataId); stored)
        data.assign(stored.Bytes().begin(), stored.Bytes().end());
    container.RemoveResource(inPicture.GetDataType(), inPicture.dataId);
    return data;
}

bool xVergoPicturesInPage::Change::Apply() {
    std::vector<xVergoPictureInPage>& list = fPictures.fPictures;
    const auto place = list.begin() + fIndex;
    std::optional<xVergoPictureInPage> before;
    if (fIsThere) before = *place;
    // Missing data means "the same" only if there is a picture on both sides. A deletion has no
    // data at first either, but takes it from the container below.
    const bool hasSameData = fIsThere && fPicture && !fData;
    if (hasSameData) {
        // The id held here may be out of date: if the picture was deleted and brought back in the
        // meantime, its data was stored again under another id. The list has the current one.
        fPicture->dataId = before->dataId;
        fPicture->isExpression = before->isExpression;
        fPicture->picture = before->picture;
    } else {
        // New data is stored before the old is taken out, so a failure leaves list and container
        // as they were.
        if (fPicture && !StoreData()) return false;
        fData = before ? TakeData(*before) : Data();
    }
    // The picture made for drawing isn't kept for undo; Draw makes it again from the data when it
    // is missing.
    if (before) before->picture = nullptr;

    if (!before)
        list.insert(place, *std::move(fPicture));
    else if (!fPicture)
        list.erase(place);
    else
        *place = *std::move(fPicture);
    // Moving the content out doesn't empty the optional, so this still tells whether a picture was
    // put into the list.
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
    fStamp = ++gLastStamp;
    fDocument.GetPresentation().InvalidateViews();
}

bool xVergoPicturesInPage::Do(Change inChange, xVergoActionKind inKind, bool inGoesOn) {
    // Applied first: what goes to undo is then the side to return to, and a change that failed
    // leaves no step behind.
    if (!inChange.Apply()) return false;
    NoteChange();
    fDocument.GetUndo().SaveOther(std::make_unique<Change>(std::move(inChange)), inKind, inGoesOn);
    return true;
}

void xVergoPicturesInPage::ChangePicture(int32_t inIndex, const xVergoPictureInPage& inPicture, bool inGoesOn) {
    // An equal picture makes no step of undo. The empty last value means that the data stays the
    // same.
    if (inPicture != GetPicture(inIndex)) Do({*this, inIndex, inPicture, {}}, kPictureAction, inGoesOn);
}

int32_t xVergoPicturesInPage::Add(xVergoPictureInPage inPicture, std::vector<uint8_t> inData,
                                  std::unique_ptr<VValue> inValue) {
    if (inData.empty()) return kNoMemory;
    // Kept because TakeSize replaces the size. A placement of 100 by 50 keeps it, while 100 by 0
    // gets the picture's own size in both directions.
    const VPoint shown(inPicture.width, inPicture.height);
    inPicture.picture = MakePicture(std::move(inValue));
    if (inPicture.picture) inPicture.TakeSize();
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
    // -1 stands for the selected picture; if there is none, the check below ends it.
    const int32_t index = inIndex == -1 ? fSelected : inIndex;
    if (index < 0 || index >= GetCount()) return;
    // Comes before the selection is touched, because the change notes whether its picture is
    // selected.
    Do({*this, index, {}, {}}, kDeleteAction);
    if (fSelected == index)
        Deselect();
    else if (fSelected > index)
        fSelected--;
}

void xVergoPicturesInPage::FreezeExpressions() {
    for (int32_t i = 0; i < GetCount(); i++) {
        xVergoPictureInPage picture = GetPicture(i);
        // With a selection, the selected picture alone is frozen; without one, each expression is.
        if (!picture.isExpression || (HasSelection() && i != fSelected)) continue;
        const std::unique_ptr<VValue> value = ReadPictureData(picture);
        // An expression whose value can't be read stays an expression.
        if (!value) continue;
        picture.isExpression = false;
        Do({*this, i, std::move(picture), StorePicture(*value)}, kFreezeAction);
    }
}

bool xVergoPicturesInPage::EditSelected() {
    xVergoPictureInPage edited = GetPicture(fSelected);
    // Before the copy is taken, so that tidying the record doesn't pass for an edit.
    edited.NormalizeRecord();
    const xVergoPictureInPage before = edited;
    std::unique_ptr<xVergoExpression> expression = LoadExpression(edited);
    // Serves to compare addresses and is never read through, as the object may be gone once
    // another has taken its place.
    const xVergoExpression* oldExpression = expression.get();
    // Asked again afterwards, because fSelected is used below and the selection may have gone
    // while the question was open.
    if (!fDocument.GetOwner().GetQuestions().EditPicture(edited, expression) || !HasSelection()) return false;
    if (expression.get() != oldExpression) {
        // Belongs to the old expression; without it, the next drawing reads the new data.
        edited.picture = nullptr;
        Do({*this, fSelected, edited, expression->Save()}, kPictureAction);
    } else if (edited != before) {
        ChangePicture(fSelected, edited);
    }
    return true;
}
