// The date and the time of now, as plain text or as one that stays up to date.
#include "dialogs/xVergoDialogCommands.h"
#include "dialogs/xVergoDocumentDialog.h"
#include "document/xVergoWriting.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextExtraction.h"

using namespace oldpack;

class xVergoInsertDateTimeDialog : public xVergoDocumentDialog {
public:
    // The moment is read once here, so that the lists, the preview and the inserted text show the
    // same one. The low byte of inFormat is the date format and the high byte the time format:
    // 0x0203 gives date 3 and time 2.
    xVergoInsertDateTimeDialog(xVergoDocument& ioDocument, uint16_t inFormat, bool inStaysCurrent)
        : xVergoDocumentDialog(ioDocument, "vgInsertDateTime"), fDateFormat(inFormat & 0xFF),
          fTimeFormat(inFormat >> 8), fStaysCurrent(inStaysCurrent) {
        fDate.FromToday();
        fTime.FromNow();
    }

    int32_t Insert();

private:
    static constexpr int16_t kDateFormats = 7, kTimeFormats = 5;

    uint16_t GetFormat() const { return uint16_t(fTimeFormat << 8 | fDateFormat); } // 0 leaves a part out
    bool FillLists() override;
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;

    VDate fDate;
    VHour fTime;
    int32_t fDateFormat, fTimeFormat;
    bool fStaysCurrent;
};

// Item 1 of each list stands for none, so format n is item n + 1. LoadValues and ObjectEvent add
// and subtract that 1.
bool xVergoInsertDateTimeDialog::FillLists() {
    VText text;
    // It takes text by reference, so each call adds what was last written there.
    const auto add = [&](const char* list, int32_t item) { SetObjectListItem(list, item, text); };
    GetPlugInText(kLabelTexts, kNoDateLabel, text);
    add("ListDate", 1);
    for (int16_t format = 1; format <= kDateFormats; format++) {
        FormatDateTime(fDate, fTime, uint16_t(format), text);
        add("ListDate", format + 1);
    }
    GetPlugInText(kLabelTexts, kNoTimeLabel, text);
    add("ListHour", 1);
    for (int16_t format = 1; format <= kTimeFormats; format++) {
        // Shifted into the high byte, with the date byte 0, the format writes the time alone.
        FormatDateTime(fDate, fTime, uint16_t(format << 8), text);
        add("ListHour", format + 1);
    }
    return true;
}

bool xVergoInsertDateTimeDialog::LoadValues() {
    VText text;
    SetObjectLong("ListDate", fDateFormat + 1);
    SetObjectLong("ListHour", fTimeFormat + 1);
    SetObjectLong("chkAutoUpdate", fStaysCurrent);
    FormatDateTime(fDate, fTime, GetFormat(), text);
    SetObjectText("vPreview", text);
    return true;
}

void xVergoInsertDateTimeDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "ListDate") fDateFormat = GetObjectLong(inName) - 1;
    if (inName == "ListHour") fTimeFormat = GetObjectLong(inName) - 1;
    if (inName == "chkAutoUpdate") fStaysCurrent = GetObjectLong(inName) != 0;
    // Shown again after each event, because the preview depends on both lists.
    LoadValues();
}

int32_t xVergoInsertDateTimeDialog::Insert() {
    // With both lists on none there is nothing to insert, and the document stays untouched.
    if (!GetFormat()) return kDone;
    const StRoomToWrite room(fDocument);
    // Inserts an object only when the box is ticked; otherwise the text is fixed characters, as in
    // the preview.
    if (fStaysCurrent) return InsertObject(fDocument, MakeDateTime(fDate, fTime, GetFormat()));
    VText text;
    FormatDateTime(fDate, fTime, GetFormat(), text);
    return InsertCharacters(fDocument, ConvertTextToData(text.CreateCFString()));
}

int32_t ShowDateTimeDialog(xVergoDocument& ioDocument) {
    uint16_t format;
    const bool isDate = GetSelectedDateFormat(ioDocument.GetEngine(), format);
    // In its place, the new one stays up to date, too.
    xVergoInsertDateTimeDialog dialog(ioDocument, format, isDate && ioDocument.GetEngine().HasRangeSelected());
    // A cancelled dialog never gets to Insert, and still answers kDone.
    return dialog.RunCommand() ? dialog.Insert() : int32_t(kDone);
}
