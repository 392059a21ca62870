// What the body of a document consists of, and how much memory undoing and pictures take, which can be freed.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

// Ties an object of the form to the member of the statistics that it shows.
struct xVergoCount {
    std::string_view name;
    int32_t xVergoStatistics::*count;
};
static constexpr xVergoCount kCounts[] = {
    {"vNbChars", &xVergoStatistics::characters},
    {"vNbWords", &xVergoStatistics::words},
    {"vNbParagraphs", &xVergoStatistics::paragraphs},
    {"vNbPictures", &xVergoStatistics::pictures},
    {"vNbObjects", &xVergoStatistics::expressions},
    {"vNbSoftHyphens", &xVergoStatistics::softHyphens},
    {"vNbPageBreaks", &xVergoStatistics::pageBreaks},
    {"vNbColumnBreaks", &xVergoStatistics::columnBreaks},
    {"vNbDateTime", &xVergoStatistics::dates},
    {"vNbPageNumbers", &xVergoStatistics::pageNumbers},
    {"vNbHyperlinks", &xVergoStatistics::hyperlinks},
    {"vNbRTFexpressions", &xVergoStatistics::rtfExpressions},
    {"vNbHTMLexpressions", &xVergoStatistics::htmlExpressions},
};

// Counts once, when the dialog opens; only the two amounts of memory are shown again later, as the
// buttons here can change them.
class xVergoDocumentStatisticsDialog : public xVergoDocumentDialog {
public:
    explicit xVergoDocumentStatisticsDialog(xVergoDocument& ioDocument)
        : xVergoDocumentDialog(ioDocument, "vgDocumentStatistics") {}

private:
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void ShowMemory();
    // Takes the place of the inherited ShowCount, with 64 bits for sizes in bytes and digits in
    // groups. It passes a real number, since a double holds whole numbers exactly up to 2^53, far
    // beyond what a 32-bit object value could.
    void ShowCount(std::string_view inName, int64_t inCount) {
        SetObjectFormat(inName, VStr<7>(u"#,##0"));
        SetObjectReal(inName, double(inCount));
    }
};

bool xVergoDocumentStatisticsDialog::LoadValues() {
    // Text counts, lines and size are of the body alone: headers and footers add nothing to them.
    // Pages and the pictures on them belong to the whole document.
    const xVergoTextArea& body = fDocument.GetArea(kBody);
    const xVergoStatistics counts = CountStatistics(body.engine);
    for (const auto& [name, count] : kCounts) ShowCount(name, counts.*count);
    ShowCount("vNbLines", body.lines.GetNbLines());
    ShowCount("vNbPages", fDocument.GetPages().GetPageCount());
    ShowCount("vPicturesInPage", fDocument.GetPicturesInPage().GetCount());
    // The cast makes the product 64 bits wide. At two bytes each, 1.5 billion characters take 3
    // billion bytes, more than an int32_t can hold.
    ShowCount("vSize", body.engine.GetDataSize() * int64_t(sizeof(UniChar)));
    ShowMemory();
    return true;
}

// Kept apart from LoadValues so that a button can update these two without counting the whole body
// again.
void xVergoDocumentStatisticsDialog::ShowMemory() {
    ShowCount("vUndoBuffer", fDocument.GetUndo().GetBytesInUse());
    ShowCount("vPictCache", fDocument.GetPictureCacheSize());
}

void xVergoDocumentStatisticsDialog::ObjectEvent(std::string_view inName, int32_t) {
    // Both buttons act at once, and Cancel doesn't bring back what was freed: after this, earlier
    // steps can no longer be undone.
    if (inName == "bClearUndoBuffer") fDocument.GetUndo().Clear();
    if (inName == "bClearPictureCache") fDocument.ClearPictureCaches();
    fDocument.GetPresentation().RefreshView(); // what can be undone shows in menus and bars
    ShowMemory();
}

// The outcome of the dialog doesn't matter here, as it has no values to save.
int32_t ShowStatisticsDialog(xVergoDocument& ioDocument) {
    xVergoDocumentStatisticsDialog(ioDocument).RunCommand();
    return kDone;
}
