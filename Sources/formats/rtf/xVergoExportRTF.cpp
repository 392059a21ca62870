#include "formats/rtf/xVergoExportRTF.h"

#include "core/VStream.h"
#include "formats/rtf/xVergoRTFWriter.h"
#include "formats/xVergoHeaders.h"
#include "system/VPrinting.h"

#include <algorithm>

using namespace oldpack;

static void WriteFonts(xVergoRTFOutput& ioOutput, const xVergoFontTable& inFonts) {
    const int32_t bulletFont = GetBulletFontIndex(inFonts);
    ioOutput.OpenGroup("fonttbl");
    for (int32_t i = 0; i < std::max(inFonts.CountFonts(), bulletFont + 1); i++) {
        VStr<255> name(kRTFBulletFont);
        if (i < inFonts.CountFonts()) inFonts.GetFontName(i + 1, name);
        ioOutput.OpenGroup();
        ioOutput.Word("f", i);
        ioOutput.Word("fnil");
        ioOutput.Text(name.CreateCFString() + u';');
        ioOutput.CloseGroup();
    }
    ioOutput.CloseGroup();
}

static void WriteInfo(xVergoRTFOutput& ioOutput, const xVergoDocInfos& inInfos) {
    const struct {
        std::string_view word;
        const VString& text;
    } texts[] = {{"title", inInfos.title},
                 {"subject", inInfos.subject},
                 {"author", inInfos.author},
                 {"*\\company", inInfos.company},
                 {"doccomm", inInfos.notes}};
    ioOutput.OpenGroup("info");
    for (const auto& [word, text] : texts) {
        ioOutput.OpenGroup(word);
        ioOutput.Text(text.CreateCFString());
        ioOutput.CloseGroup();
    }
    ioOutput.CloseGroup();
}

static void WritePage(xVergoRTFOutput& ioOutput, xVergoDocument& inDocument) {
    const xVergoDocParams& params = inDocument.GetParams();
    const struct {
        std::string_view word;
        int32_t points;
    } lengths[] = {{"paperw", params.paperRect.width},
                   {"paperh", params.paperRect.height},
                   {"margl", params.leftMargin},
                   {"margr", params.rightMargin},
                   {"margt", params.topMargin},
                   {"margb", params.bottomMargin},
                   {"gutter", params.binding},
                   {"headery", params.headerTopMargin},
                   {"footery", GetFooterDistance(inDocument)},
                   {"deftab", params.defaultTab}};
    for (const auto& [word, points] : lengths) ioOutput.Length(word, points);
    ioOutput.Word("deflang", params.language);
    ioOutput.Word("pgnstart", params.firstPageNumber);
    ioOutput.Word("viewkind", params.viewMode == xVergoDocParams::kPageView ? 1 : 4);
    if (params.facingPages) ioOutput.Word("margmirror");
    if (params.leftRightDifferent) ioOutput.Word("facingp");
    if (params.widowControl) ioOutput.Word("widowctrl");
    ioOutput.Word("nocolbal");

    // Of the one section.
    ioOutput.Word(params.firstPageNumber == 1 ? "pgncont" : "pgnrestart");
    ioOutput.Word("pgnstarts", params.firstPageNumber);
    if (params.firstPageSpecial) ioOutput.Word("titlepg");
    if (inDocument.GetPrintSession().IsLandscape()) ioOutput.Word("lndscpsxn");
    ioOutput.Word("cols", params.columnCount);
    ioOutput.Length("colsx", params.columnSpacing);
    if (params.columnSeparator) ioOutput.Word("linebetcol");
}

int32_t ExportRTF(xVergoDocument& inDocument, VStream& ioStream, bool inSelectionOnly) {
    xVergoRTFWriter writer(inDocument);
    const xVergoEngine& text = inSelectionOnly ? inDocument.GetEngine() : inDocument.GetText(kBody);
    const int32_t size =
        inSelectionOnly ? text.GetSelectionDataEnd() - text.GetSelectionDataStart() : text.GetDataSize();
    constexpr int32_t progressMessage = 7, shortest = 3000;
    if (size > shortest) writer.SetProgress(inDocument.NewProgress(progressMessage, size));

    writer.WriteStyleSheets();
    WriteInfo(writer.GetOutput(), inDocument.GetInfos());
    WritePage(writer.GetOutput(), inDocument);
    writer.GetOutput().Word("uc", 1);
    if (inSelectionOnly) {
        writer.WriteSelection();
    } else {
        for (const xVergoAreaNumber area : kAreaOrder)
            if (area != kBody) writer.WriteHeaderOrFooter(area);
        writer.WriteBody();
    }
    writer.GetOutput().CloseGroup();

    // The tables are complete only now.
    xVergoRTFOutput start;
    start.OpenGroup();
    start.Word("rtf", 1);
    start.Word("ansi");
    start.Word("deff", 0);
    WriteFonts(start, inDocument.GetFonts());
    start.Code(writer.GetColourTable());
    start.CloseGroup();
    for (const std::string* part : {&start.GetCode(), &writer.GetOutput().GetCode()}) {
        if (part->size() > UINT32_MAX) return kNotWritten;
        ioStream.PutData(part->data(), uint32_t(part->size()));
    }
    return ioStream.GetLastError() ? kNotWritten : kDone;
}
