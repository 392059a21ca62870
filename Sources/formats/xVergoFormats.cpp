#include "formats/xVergoFormats.h"

#include "document/xVergoFileFormats.h"
#include "formats/html/xVergoExportHTML.h"
#include "formats/html/xVergoImportHTML.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/text/xVergoText.h"

using namespace oldpack;

static int32_t ReadRTF(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode, VString&) {
    return ImportRTF(ioDocument, ioStream);
}

static int32_t WriteRTF(xVergoDocument& inDocument, VStream& ioStream, VFile*, VCode) {
    return ExportRTF(inDocument, ioStream);
}

static int32_t ReadText(xVergoDocument& ioDocument, VStream& ioStream, VFile*, VCode inKind, VString&) {
    return ImportText(ioDocument, ioStream, inKind);
}

static int32_t WriteText(xVergoDocument& inDocument, VStream& ioStream, VFile*, VCode inKind) {
    return ExportText(inDocument, ioStream, inKind) ? kDone : kNotWritten;
}

static int32_t ReadHTML(xVergoDocument& ioDocument, VStream& ioStream, VFile* inFile, VCode, VString&) {
    return ImportHTML(ioDocument, ioStream, inFile);
}

static int32_t WriteHTML(xVergoDocument& inDocument, VStream& ioStream, VFile* inFile, VCode inKind) {
    return ExportHTML(inDocument, ioStream, inFile,
                      inKind == "HTM3"_code ? xVergoHTMLDialect::kPlain : xVergoHTMLDialect::kStyled);
}

void AddFormats() {
    static constexpr xVergoFileFormat kFormats[] = {
        {"RTF "_code, ReadRTF, WriteRTF},   {"TEXT"_code, ReadText, nullptr}, // in whatever character set
        {"ASCM"_code, ReadText, WriteText}, {"ASCN"_code, ReadText, WriteText}, {"ASCW"_code, ReadText, WriteText},
        {"ASCU"_code, ReadText, WriteText}, {"DICO"_code, nullptr, WriteText},  {"HTML"_code, ReadHTML, WriteHTML},
        {"HTM "_code, ReadHTML, WriteHTML}, {"SHTM"_code, ReadHTML, WriteHTML}, {"HTM3"_code, ReadHTML, WriteHTML},
    };
    static const bool added = (AddFileFormats(kFormats), true);
    static_cast<void>(added);
}
