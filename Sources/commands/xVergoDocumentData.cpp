/*
 * Turns documents into bytes and back for the commands that exchange them with host programs. Both
 * ways of saving start from SaveDocumentData and clear the modified mark last, once the host has
 * its picture or handle, so a failed save leaves the mark alone. Loading goes through
 * ReadDocumentData, which just fills a document; LoadDocumentData also resets undo and the
 * modified mark.
 */
#include "commands/xVergoDocumentData.h"

#include "document/xVergoDocumentFiles.h"
#include "document/xVergoNativeFile.h"
#include "host/VEngine.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResults.h"

using namespace oldpack;

std::vector<uint8_t> SaveDocumentData(xVergoDocument& ioDocument) {
    bool written = false;
    std::vector<uint8_t> data =
        WriteToMemory([&](VStream& stream) { written = WriteNativeDocument(ioDocument, stream); });
    // A failed write may have left some bytes behind. They are thrown away, so that empty data are
    // the single sign of failure for the callers.
    if (!written) data.clear();
    return data;
}

QoPicture SaveToPicture(xVergoDocument& ioDocument, bool inClearModified, bool inDrawFirstPage) {
    const std::vector<uint8_t> data = SaveDocumentData(ioDocument);
    const std::unique_ptr<VValue> page = data.empty() ? nullptr : MakeFirstPagePicture(ioDocument, inDrawFirstPage);
    const QoPicture picture = gEngine->PictureToHost(page.get());
    if (!picture) return 0;
    // The bytes are attached to the picture under its reference, where xVergoCall::GetData looks
    // for them first when the picture comes back.
    gEngine->SetBlobData(picture, data.data(), uint32_t(data.size()));
    if (inClearModified) ioDocument.GetFiling().SetModified(false);
    return picture;
}

QoHandle SaveToHandle(xVergoDocument& ioDocument, bool inClearModified) {
    const std::vector<uint8_t> data = SaveDocumentData(ioDocument);
    const QoHandle handle = data.empty() ? 0 : platform::NewHandle(data.data(), data.size());
    if (handle && inClearModified) ioDocument.GetFiling().SetModified(false);
    return handle;
}

int32_t ReadDocumentData(xVergoDocument& ioDocument, std::span<const uint8_t> inData) {
    // This stands as the result if the stream can't be opened and the function below never runs.
    int32_t result = kWrongKind;
    ReadFromMemory(inData, [&](VStream& stream) {
        result = ReadStoredDocument(ioDocument, stream);
        return true;
    });
    return result;
}

int32_t LoadDocumentData(xVergoDocument& ioDocument, std::span<const uint8_t> inData) {
    const int32_t result = ReadDocumentData(ioDocument, inData);
    // Any other code, also that of a repaired document, goes on: the content has been replaced,
    // and undo steps for the old content must not be applied to the new one.
    if (result == kWrongKind) return result;
    ioDocument.GetUndo().Clear();
    ioDocument.GetFiling().SetModified(false);
    return result;
}
