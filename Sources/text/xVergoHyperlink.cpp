/*
 * Stores a hyperlink as a headed record and reads it back; both methods must keep the same order
 * of fields, with the label before the target.
 */
#include "text/xVergoHyperlink.h"

#include "text/xVergoChunks.h"

using namespace oldpack;

VResult xVergoHyperlink::Read(VStream& ioStream) {
    if (!ReadHead(ioStream, "wHLK"_code, "0100"_code)) return -1;
    const auto kind = int8_t(ioStream.GetByte());
    // A kind outside the known range becomes kNone, so that later code can use the kind as an
    // index.
    fKind = kind >= kMethod && kind <= kDocument ? Kind(kind) : kNone;
    fFlag = ioStream.GetByte() != 0;
    fFileType = VCode(ioStream.GetLong());
    fParameter = ioStream.GetLong();
    fLabel.ReadFromStream(ioStream);
    fTarget.ReadFromStream(ioStream);
    return ioStream.GetLastError();
}

VResult xVergoHyperlink::Write(VStream& ioStream) const {
    WriteHead(ioStream, "wHLK"_code, "0100"_code);
    ioStream.PutByte(uint8_t(fKind));
    ioStream.PutByte(fFlag);
    ioStream.PutLong(int32_t(fFileType));
    ioStream.PutLong(fParameter);
    fLabel.WriteToStream(ioStream);
    fTarget.WriteToStream(ioStream);
    return ioStream.GetLastError();
}
