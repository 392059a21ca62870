#include "formats/html/xVergoImportHTML.h"

#include "formats/html/xVergoHTMLCharset.h"
#include "formats/html/xVergoHTMLReader.h"
#include "formats/xVergoFormatData.h"
#include "system/VFile.h"
#include "system/VIntlMgr.h"

#include <algorithm>

using namespace oldpack;

static xVergoHTMLReader::Settings GetHTMLSettings(xVergoDocument& ioDocument, const VFile* inFile) {
    const xVergoDocParams& params = ioDocument.GetParams();
    xVergoHTMLReader::Settings settings;
    settings.textWidth = params.GetTextWidth(false);
    if (inFile) settings.folder = inFile->GetRef().Parent();
    // One unit, unless that is a point.
    if (params.unit != xVergoDocParams::kPoints) settings.indent = params.ConvertToPoints(1);

    constexpr int32_t japanese = 0x0411, korean = 0x0412, johab = 0x0812; // whose fonts have the characters
    const int32_t language = gIntl->GetLanguage();
    if (language != japanese && language != korean && language != johab) {
        settings.font = ioDocument.GetFonts().GetFontNumber(VText(u"Times"));
        settings.fixedFont = ioDocument.GetFonts().GetFontNumber(VText(u"Monaco"));
    }
    return settings;
}

int32_t ImportHTML(xVergoDocument& ioDocument, VStream& ioStream, const VFile* inFile) {
    const std::optional<std::string> data = ReadRest(ioStream);
    if (!data) return kDamaged;
    const std::u16string page = DecodeHTMLPage(*data);
    constexpr int32_t progressMessage = 4;
    constexpr size_t shortest = 5000;
    const auto progress =
        page.size() > shortest ? ioDocument.NewProgress(progressMessage, int32_t(page.size())) : nullptr;

    ioDocument.MakeEmpty(false);
    xVergoHTMLReader reader(page, ioDocument.GetFonts(), GetHTMLSettings(ioDocument, inFile));
    if (!ioDocument.GetEngine().SetText(reader.Read(progress))) return kNoMemory;
    return kDone;
}
