/*
 * Decides on which pages a picture shows, finds the one under a point, loads the images, and
 * moves, sizes, reads and writes the records. A record names its data by type and id;
 * ReadPictureData gets the value from a picture chunk or from an expression, and MakePicture turns
 * it into something to draw. Moves and sizes are worked out on a copy that goes to ChangePicture,
 * while DeleteAll, Read and RefreshExpressions alter the list directly. The selection is an index
 * into that list, so it has to go when the list is emptied.
 */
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
    // Old -3 (left) becomes -2 and old -2 (right) becomes -1; old -1 and page numbers stay.
    // Clearing the flag afterwards makes a second call harmless: without it, -3 would go on to -1
    // and change sides.
    if (oldCodes && (pageCode == -3 || pageCode == -2)) pageCode++;
    oldCodes = false;
}

bool xVergoPictureInPage::IsOnPage(const xVergoDocParams& inParams, int32_t inPage) const {
    // A code from 0 up is one page, counted from 0 as inPage is, and means the same in old and new
    // records.
    if (pageCode >= 0) return pageCode == inPage;
    if (oldCodes) {
        if (notOnFirstPage && inPage == 0) return false;
        return pageCode == -1 || (pageCode == -2 && inParams.IsRightPage(inPage)) ||
               (pageCode == -3 && !inParams.IsRightPage(inPage));
    }
    // In the newer codes a special first page shows neither kind of repeated picture; only one
    // bound to that page by its number can stand there.
    if (inParams.IsFirstPageSpecial(inPage)) return false;
    return pageCode == (inParams.UsesLeftPageArea(inPage) ? -2 : -1);
}

bool xVergoPicturesInPage::HitTest(int32_t inX, int32_t inY, bool inBehind, bool inSelect) {
    // The old selection goes even when nothing is hit, so a click beside all pictures leaves none
    // selected.
    if (inSelect) Deselect();
    const int32_t page = (inY - kPageGap) / (fDocument.GetParams().paperRect.height + kPageGap);
    const int32_t y = inY - GetPageTop(fDocument, page);
    if (page >= fDocument.GetPages().GetPageCount()) return false;
    // From the last to the first: where two pictures overlap, the later one in the list gets the
    // click. Edges count as inside.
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

// Only page view counts, so in other views a selected picture is dropped by DeselectUnseen. A
// repeated picture is seen as soon as one existing page takes it.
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

VCode xVergoPictureInPage::GetDataType() const { return isExpression ? kExpressionType : kPictureType; }

std::unique_ptr<VValue> xVergoPicturesInPage::ReadPictureData(const xVergoPictureInPage& inPicture) const {
    std::unique_ptr<VValue> value;
    if (!inPicture.isExpression)
        ReadChunk(fDocument.GetContainer(), kPictureType, inPicture.dataId, [&](VStream& stream) {
            // The first byte of the chunk tells the byte order of the value behind it, so it must
            // be read and set before GetValue.
            stream.SetByteOrders(stream.GetByte(), kBigEndian);
            value = stream.GetValue();
            return value != nullptr;
        });
    else if (const auto expression = LoadExpression(inPicture))
        value = expression->GetValue();
    // An expression may give a number or a text as well as an image; whatever is not an image is
    // answered with null, like data that can't be read.
    return value && value->GetValueKind() == kImageValue ? std::move(value) : nullptr;
}

std::unique_ptr<xVergoExpression> xVergoPicturesInPage::LoadExpression(const xVergoPictureInPage& inPicture) const {
    if (!inPicture.isExpression) return nullptr;
    const StResource data(fDocument.GetContainer(), kExpressionType, inPicture.dataId);
    return data ? fDocument.GetEngine().GetOwner().LoadExpression(data.Bytes(), false) : nullptr;
}

// The value is released only once the cast has succeeded. Until then inValue owns it, so a value
// of another kind is deleted on return; afterwards the new picture owns it. Null in gives null
// out.
std::shared_ptr<VPicture> xVergoPicturesInPage::MakePicture(std::unique_ptr<VValue> inValue) {
    auto* data = dynamic_cast<VImageData*>(inValue.get());
    if (!data) return nullptr;
    inValue.release();
    return std::make_shared<VPicture>(std::unique_ptr<VImageData>(data));
}

// Needs a picture: callers check for null first. Both sizes are set, so earlier scaling is lost.
void xVergoPictureInPage::TakeSize() {
    width = naturalWidth = picture->width;
    height = naturalHeight = picture->height;
}

void xVergoPicturesInPage::RefreshExpressions() {
    fDocument.GetPresentation().InvalidateViews();
    for (xVergoPictureInPage& picture : fPictures) {
        if (!picture.isExpression) continue;
        // If the expression no longer gives an image, the picture becomes null and the record
        // keeps its last size and place.
        picture.picture = MakePicture(ReadPictureData(picture));
        if (picture.picture && !picture.keepSize) picture.TakeSize();
    }
}

void xVergoPicturesInPage::DeleteAll() {
    fPictures.clear();
    Deselect();
}

// ---- The selected one ----

void xVergoPicturesInPage::MoveSelected(int32_t inDX, int32_t inDY, bool inGoesOn) {
    if (!HasSelection()) return;
    xVergoPictureInPage picture = GetPicture(fSelected);
    const VRect& paper = fDocument.GetParams().paperRect;
    // The upper limit is applied last. On paper 600 wide, a picture 200 wide at 350 that is moved
    // by 100 stops at 400, not 450. For one wider than the paper it is the far edge that stays on
    // it.
    picture.left = std::min(std::max(picture.left + inDX, 0), paper.width - picture.width);
    picture.top = std::min(std::max(picture.top + inDY, 0), paper.height - picture.height);
    ChangePicture(fSelected, picture, inGoesOn);
}

// One direction of a resize. Pulled out over the near edge of the paper, the far edge of the
// picture stays: start 30, size 100, moved by -50 to size 150 gives start 0, size 130. Beyond the
// far edge, the start stays and the size ends at the paper: start 500, size 150 on 600 gives 100.
static void Resize(int32_t& ioStart, int32_t& ioSize, int32_t inMove, int32_t inSize, int32_t inPaper) {
    const int32_t start = ioStart + inMove;
    if (start < 0) {
        // The size takes in the old start before that is set to 0; the other way round the far
        // edge would move.
        ioSize += ioStart;
        ioStart = 0;
    } else if (start + inSize > inPaper) {
        if (ioStart < inPaper) ioSize = inPaper - ioStart;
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

// Where there is no paper, it stays as large as it is.
static void Grow(int32_t& ioSize, int32_t inMore, int32_t inRoom) {
    constexpr int32_t smallest = 8;
    // The test also keeps std::clamp valid, which needs its lower limit not above the upper one.
    // Size 20 with -15 more gives 8.
    if (inRoom >= smallest) ioSize = std::clamp(ioSize + inMore, smallest, inRoom);
}

void xVergoPicturesInPage::GrowSelected(int32_t inDWidth, int32_t inDHeight, bool inGoesOn) {
    if (!HasSelection()) return;
    xVergoPictureInPage picture = GetPicture(fSelected);
    const VRect& paper = fDocument.GetParams().paperRect;
    Grow(picture.width, inDWidth, paper.width - picture.left);
    Grow(picture.height, inDHeight, paper.height - picture.top);
    ChangePicture(fSelected, picture, inGoesOn);
}

// ---- The stored list ----

bool xVergoPicturesInPage::Write() const {
    return WriteChunk(fDocument.GetContainer(), kListType, 0, [&](VStream& stream) {
        WriteHead(stream, kListType, "B103"_code);
        stream.PutLong(GetCount());
        // A copy of each record, since the method is const and the codes must be the newer ones
        // that "B103" promises.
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
        // Six lengths and the page code make 28 bytes, two flags and two words 6 more: 34. "B101"
        // added the expression byte, later ones the word for keepSize. Whoever adds a field must
        // change this too.
        const uint32_t recordSize = version == "B100"_code ? 34 : version == "B101"_code ? 35 : 37;
        const int32_t count = stream.GetLong();
        if (count < 0) return false;
        // Only after the head has been accepted, so a list of an unknown version leaves the
        // present pictures alone.
        DeleteAll();
        // The count is limited to what the stream can hold, so a damaged one can't ask for huge
        // memory: 100 bytes left at 37 each give 2 records.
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
            // These records end here; reading on would take bytes of the next one.
            if (version == "B100"_code) {
                picture.mode = 4;
                continue;
            }
            picture.isExpression = stream.GetByte();
            if (version > "B101"_code) picture.keepSize = stream.GetWord();
            if (!picture.isExpression || picture.keepSize) continue;
            // Such an expression is shown at its natural size, whatever shown size was stored.
            picture.width = picture.naturalWidth;
            picture.height = picture.naturalHeight;
        }
        return true;
    });
}
