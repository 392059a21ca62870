#include "formats/html/xVergoExportHTML.h"

#include "core/VStream.h"
#include "formats/html/xVergoHTMLPlainWriter.h"
#include "formats/html/xVergoHTMLStyledWriter.h"

static int32_t WriteHTMLPage(xVergoHTMLWriter&& inWriter, oldpack::VStream& ioStream) {
    inWriter.WriteBody();
    const std::string page = inWriter.GetPage();
    if (page.size() > UINT32_MAX) return kNotWritten;
    ioStream.PutData(page.data(), uint32_t(page.size()));
    return inWriter.HasFailed() || ioStream.GetLastError() ? kNotWritten : kDone;
}

int32_t ExportHTML(xVergoDocument& inDocument, oldpack::VStream& ioStream, const oldpack::VFile* inFile,
                   xVergoHTMLDialect inDialect) {
    return inDialect == xVergoHTMLDialect::kPlain ? WriteHTMLPage(xVergoHTMLPlainWriter(inDocument, inFile), ioStream)
                                                  : WriteHTMLPage(xVergoHTMLStyledWriter(inDocument, inFile), ioStream);
}
