// Pages as pictures.
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoPageDrawing.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"

using namespace oldpack;

std::unique_ptr<VPictData> MakePagePicture(xVergoDocument& ioDocument, int32_t inPage) {
    const VRect& paper = ioDocument.GetParams().paperRect;
    VPictureRecorder recorder(0, 0, paper.width, paper.height);
    // Erased first, so that the sheet lies under what is printed and is the whole result for a
    // negative page.
    recorder.EraseRect({0, 0, paper.width, paper.height});
    if (inPage >= 0) PrintPage(ioDocument, recorder, inPage);
    return recorder.GetPictData();
}

// Without the first page, the result is blank paper of the document's size.
std::unique_ptr<VValue> MakeFirstPagePicture(xVergoDocument& ioDocument, bool inDrawFirstPage) {
    return MakePagePicture(ioDocument, inDrawFirstPage ? 0 : -1);
}
