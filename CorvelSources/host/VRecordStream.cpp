/*
 * Lets a record's field be read and written as a stream over a block of memory. Opening for
 * reading fetches the whole field and notes its version. Written bytes gather in the block and
 * reach the field only in DoCloseWriting, which passes that version along.
 */
#include "host/VRecordStream.h"

namespace oldpack {

// Where a stream over memory says otherwise.
constexpr VResult kNotWriting = 205;

VRecordStream::VRecordStream(int16_t inTable, int16_t inField, bool inAsShown)
    : VHandleStream(nullptr), fTable(inTable), fField(inField), fAsShown(inAsShown) {}

VRecordStream::~VRecordStream() {
    SetAttachedPicture(0);
    gMemory->DisposeHandle(fBlock);
}

// The stream owns the picture and releases the one it held before; 0 just lets go.
void VRecordStream::SetAttachedPicture(QoPicture inPicture) {
    if (fPicture) gEngine->ReleaseHostPicture(fPicture);
    fPicture = inPicture;
}

void VRecordStream::UseBlock(platform::Buffer inData) {
    gMemory->DisposeHandle(fBlock);
    fBlock = gMemory->AttachHandle(platform::AdoptBuffer(std::move(inData)));
}

VResult VRecordStream::DoOpenReading() {
    if (IsOpen()) return VE_IN_USE;
    std::optional<platform::Buffer> data = gEngine->GetFieldData(fTable, fField, fAsShown, &fVersion);
    if (!data) return SetError(VE_OPEN_FAILED);
    if (!data->Size()) return SetError(VE_NOT_FOUND);
    UseBlock(std::move(*data));
    return VHandleStream::DoOpenReading();
}

VResult VRecordStream::DoOpenWriting() {
    if (IsOpen()) return VE_IN_USE;
    UseBlock({});
    return VHandleStream::DoOpenWriting();
}

VResult VRecordStream::DoPutData(const void* inBytes, uint32_t inCount) {
    // After an earlier error the base class answers, so that error isn't hidden by kNotWriting.
    return !GetLastError() && !IsWriting() ? kNotWriting : VHandleStream::DoPutData(inBytes, inCount);
}

VResult VRecordStream::DoCloseWriting(bool) {
    if (IsOpen() && !IsWriting()) return kNotWriting;
    if (const VResult error = VHandleStream::DoCloseWriting(true)) return error;
    // A new handle takes the old one's place, so the destructor never disposes of the block given
    // away here.
    platform::Buffer data = platform::TakeBuffer(gMemory->DetachHandle(std::exchange(fBlock, gMemory->NewHandle())));
    const VResult result = gEngine->SetFieldData(fTable, fField, fAsShown, std::move(data), fPicture, fVersion);
    SetAttachedPicture(0);
    return result;
}

} // namespace oldpack
