// The number of a page, or how many there are, and how it is written.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "document/xVergoWriting.h"
#include "text/xVergoObjects.h"

class xVergoInsertPageNumberDialog : public xVergoDocumentDialog {
public:
    xVergoInsertPageNumberDialog(xVergoDocument& ioDocument, uint32_t inFormat)
        : xVergoDocumentDialog(ioDocument, "vgInsertPageNumber"), format(inFormat) {}

    uint32_t format; // as the object has it

private:
    // The lowest four bits hold the style, 0 to 15, and the list shows it from 1: style 2 is item
    // 3.
    static constexpr uint32_t kStyleBits = 0xF;

    bool LoadValues() override {
        SetObjectLong("droNumberOrTotal", format & kPageCountFlag ? 2 : 1);
        SetObjectLong("droFormat", int32_t(format & kStyleBits) + 1);
        return true;
    }
    void SaveValues() override {
        const auto style = uint32_t(GetObjectLong("droFormat") - 1);
        const uint32_t count = GetObjectLong("droNumberOrTotal") == 2 ? kPageCountFlag : 0;
        // Only the count flag and the style are replaced; the other bits stay as the object had
        // them. The mask keeps a style out of those bits.
        format = (format & ~(kPageCountFlag | kStyleBits)) | count | (style & kStyleBits);
    }
};

int32_t ShowPageNumberDialog(xVergoDocument& ioDocument) {
    // Starts from 0, which shows as the first item of both lists.
    uint32_t format = 0;
    GetSelectedPageNumberFormat(ioDocument.GetEngine(), format);
    xVergoInsertPageNumberDialog dialog(ioDocument, format);
    if (!dialog.RunCommand()) return kDone;
    const StRoomToWrite room(ioDocument);
    return InsertObject(ioDocument, MakePageNumber(dialog.format));
}
