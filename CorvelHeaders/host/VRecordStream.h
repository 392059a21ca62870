// A stream over a BLOB or picture field of the host's current record, in which a whole document can lie. What is
// written reaches the field when the stream is closed. A stream that met an error, or goes without being closed, leaves
// the field as it was.
#pragma once

#include "core/VMemoryStreams.h"
#include "host/VEngine.h"

namespace oldpack {

class VRecordStream : public VHandleStream {
public:
    VRecordStream(int16_t inTable, int16_t inField, bool inAsShown = false);
    ~VRecordStream() override;

    // What a picture field shows beside the data. The stream gives it back to the host.
    void SetAttachedPicture(QoPicture inPicture);

    // Of the field's value, once it was read or written. Given to a stream that writes, it replaces no other value.
    int64_t GetVersion() const { return fVersion; }
    void SetVersion(int64_t inVersion) { fVersion = inVersion; }

    VResult DoOpenReading() override; // VE_NOT_FOUND for a field that has no data, or can't have any;
                                      // VE_OPEN_FAILED when the host can't read it
    VResult DoOpenWriting() override;
    VResult DoCloseWriting(bool inSetSize) override; // VE_CLOSE_FAILED when the host refuses the data,
                                                     // VE_IN_USE when others have written there since
    VResult DoPutData(const void* inBytes, uint32_t inCount) override;

private:
    void UseBlock(platform::Buffer inData);

    int16_t fTable, fField;
    bool fAsShown;
    QoPicture fPicture = 0;
    int64_t fVersion = 0;
};

} // namespace oldpack
