/*
 * Packs an image value into an object block for a text, and turns such a block back into a
 * picture. Decoding goes through the engine's cache, whose key is the id that the block got when
 * it was stored. What works on the selection first looks for the picture block in the selected
 * data, then reads it or puts a changed block in its place. Such a change leaves the id and the
 * image data alone, so a picture in the cache still fits.
 */
#include "text/xVergoTextPictures.h"

#include "core/VMemoryStreams.h"
#include "graphics/VPicture.h"

#include <algorithm>

using namespace oldpack;

std::u16string StoreTextPicture(const VValue& inPicture, const xVergoPictureInfo& inInfo) {
    const auto* data = dynamic_cast<const VImageData*>(&inPicture);
    if (!data) return {};
    VBlockID block = 0;
    VHandleStream stream(&block);
    stream.DoOpenWriting();
    const VResult written = stream.PutValue(inPicture, true);
    stream.DoCloseWriting(true);
    std::u16string text;
    if (!written) {
        // The lock ends with this scope, before the handle is disposed of below, so the text has
        // to be complete by then.
        const VBlockLock bytes(block);
        constexpr int16_t stretched = 5;
        xVergoPictureObject object;
        object.naturalWidth = data->GetWidth();
        object.naturalHeight = data->GetHeight();
        // -1 asks for the natural size, for each side on its own: width -1 and height 50 give an
        // image of 200 by 100 the size 200 by 50.
        object.width = inInfo.width == -1 ? object.naturalWidth : inInfo.width;
        object.height = inInfo.height == -1 ? object.naturalHeight : inInfo.height;
        object.mode = inInfo.mode == -1 ? stretched : int16_t(inInfo.mode);
        object.keep = inInfo.keep;
        object.isGiven = inInfo.isGiven && object.width == object.naturalWidth && object.height == object.naturalHeight;
        object.id = xVergoPictureObject::NewID();
        object.data = bytes.Bytes();
        object.AppendTo(text);
    }
    gMemory->DisposeHandle(block);
    return text;
}

static std::unique_ptr<VImageData> GetTextPictureData(const xVergoPictureObject& inObject) {
    VPtrStream stream(inObject.data.data(), uint32_t(inObject.data.size()));
    stream.SetByteOrders(inObject.byteOrder, kBigEndian);
    stream.DoOpenReading();
    std::unique_ptr<VValue> value = stream.GetValue();
    // The kind has to be checked here, since the cast below checks nothing.
    if (!value || value->GetValueKind() != kImageValue) return nullptr;
    return std::unique_ptr<VImageData>(static_cast<VImageData*>(value.release()));
}

std::shared_ptr<VPicture> GetTextPicture(xVergoEngine& ioText, const xVergoPictureObject& inObject) {
    if (std::shared_ptr<VPicture> picture = ioText.GetCachedPicture(inObject.id)) return picture;
    std::unique_ptr<VImageData> data = GetTextPictureData(inObject);
    if (!data) return nullptr;
    auto picture = std::make_shared<VPicture>(std::move(data));
    // Without an id there is no key to tell pictures apart, so such a picture is decoded again at
    // each call. So are data that gave no picture.
    if (inObject.id) ioText.CachePicture(inObject.id, picture);
    return picture;
}

// ---- The selected one ----

static xVergoTextCursor FindTextPictureAt(const xVergoEngine& inText, const xVergoTextRange& inRange) {
    // Unless the range is a single picture, the walk gets an empty stretch. The cursor then comes
    // back without an object, which the callers take as no picture.
    const int32_t end = inRange.isPicture ? inRange.dataEnd : inRange.dataStart;
    xVergoTextCursor cursor = inText.Walk(inRange.dataStart, end, xVergoTextCursor::kShownText);
    while (cursor.Next() && !(cursor.IsObject() && cursor.GetTag() == kPictureObject)) {
    }
    return cursor;
}

std::optional<xVergoPictureObject> GetSelectedTextPictureInfo(const xVergoEngine& inText) {
    const xVergoTextCursor cursor = FindTextPictureAt(inText, inText.GetSelectedRange());
    return cursor.IsObject() ? xVergoPictureObject::Read(cursor.GetObject()) : std::nullopt;
}

std::unique_ptr<VValue> GetSelectedTextPicture(const xVergoEngine& inText) {
    const auto picture = GetSelectedTextPictureInfo(inText);
    return picture ? GetTextPictureData(*picture) : nullptr;
}

int32_t SetSelectedTextPictureMode(xVergoEngine& ioText, const xVergoPictureObject& inInfo) {
    const xVergoTextCursor cursor = FindTextPictureAt(ioText, ioText.GetSelectedRange());
    auto picture = cursor.IsObject() ? xVergoPictureObject::Read(cursor.GetObject()) : std::nullopt;
    if (!picture) return kNoPicture;
    picture->width = inInfo.width;
    picture->height = inInfo.height;
    picture->naturalWidth = inInfo.naturalWidth;
    picture->naturalHeight = inInfo.naturalHeight;
    picture->keep = inInfo.keep;
    picture->isGiven = false;
    picture->mode = inInfo.mode;
    std::u16string block;
    picture->AppendTo(block);

    // The block is as long as before, so that an expression around it stays whole.
    const int32_t from = ioText.GetSelectionDataStart(), to = ioText.GetSelectionDataEnd();
    std::u16string text(ioText.GetData(from, to));
    // The cursor's position counts from the start of the data, but the copy begins at the
    // selection: with from at 40 and the picture at 52, the block goes over the copy from unit 12
    // on.
    text.replace(size_t(cursor.GetPosition() - from), block.size(), block);
    return ioText.WithUndo(kPictureAction, 0, [&] { return ioText.ReplaceData(from, to, text); });
}

int32_t SetSelectedTextPictureScale(xVergoEngine& ioText, int32_t inWidth, int32_t inHeight) {
    auto picture = GetSelectedTextPictureInfo(ioText);
    if (!picture) return kNoPicture;
    picture->width = inWidth;
    picture->height = inHeight;
    // The other settings are handed back as they were read, so only the size changes, in one undo
    // action.
    return SetSelectedTextPictureMode(ioText, *picture);
}

// ---- What an engine has decoded ----

std::shared_ptr<VPicture> xVergoEngine::GetCachedPicture(uint32_t inID) {
    // A picture among the older ones moves to the current ones when it is asked for. For an
    // unknown id, extract gives an empty node, and inserting that does nothing.
    fPictures.insert(fOlderPictures.extract(inID));
    const auto found = fPictures.find(inID);
    return found == fPictures.end() ? nullptr : found->second;
}

void xVergoEngine::CachePicture(uint32_t inID, std::shared_ptr<VPicture> inPicture) {
    fPictures[inID] = std::move(inPicture);
}

int64_t xVergoEngine::GetPictureCacheSize() const {
    int64_t size = 0;
    // Both sets count. A picture whose data are no VStoredImage adds nothing.
    for (const auto* pictures : {&fPictures, &fOlderPictures})
        for (const auto& [id, picture] : *pictures)
            if (const auto* data = dynamic_cast<const VStoredImage*>(picture->GetData())) size += data->GetDataSize();
    return size;
}
