#include "document/xVergoSnapshot.h"

#include "document/xVergoNativeFile.h"
#include "text/xVergoChunks.h"

using namespace oldpack;

xVergoSnapshot::xVergoSnapshot(xVergoDocument& inDocument)
    : fData(WriteToMemory([&](VStream& stream) { WriteNativeDocument(inDocument, stream); })),
      fParams(inDocument.GetParams()), fArea(inDocument.GetCurrentAreaNumber()),
      fAreaPage(inDocument.GetCurrentAreaPage()) {}

void xVergoSnapshot::Restore(xVergoDocument& ioDocument) const {
    ReadFromMemory(fData,
                   [&](VStream& stream) { return ReadNativeDocument(ioDocument, stream, true, false) == kDone; });
    ioDocument.ChangeParams([&](xVergoDocParams& params) { params = fParams; });
    ioDocument.SetCurrentArea(fArea, fAreaPage);
}
