// Style sheets in the texts of a document.
#include "document/xVergoEditing.h"
#include "document/xVergoScopes.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextFind.h"

using namespace oldpack;

int32_t ApplyStyleSheet(xVergoDocument& ioDocument, int16_t inID) {
    xVergoStyleSheet styleSheet;
    if (!ioDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return kBadPropertyValue;
    const xVergoUpdate update(ioDocument);
    xVergoEngine& text = ioDocument.GetEngine();
    int32_t start, end;
    text.GetSelection(start, end);
    const bool widen = styleSheet.isParagraph && text.GetParagraphStart() < text.GetParagraphEnd();
    if (widen) text.Select(text.GetParagraphStart(), text.GetParagraphEnd());
    const int32_t result = text.ApplyStyleSheet(inID, styleSheet);
    if (widen) text.Select(start, end);
    return result;
}

bool UsesPropertyValue(const xVergoDocument& inDocument, int32_t inID, int32_t inValue) {
    return std::ranges::any_of(kAreaOrder,
                               [&](auto area) { return UsesPropertyValue(inDocument.GetText(area), inID, inValue); });
}

// Without a style sheet the old one is taken away.
static void UpdateStyleSheetUsersInArea(xVergoEngine& ioText, int16_t inID, const xVergoStyleSheet* inStyleSheet) {
    const auto update = [&] {
        return inStyleSheet ? ioText.ApplyStyleSheet(inID, *inStyleSheet)
                            : ioText.ApplyProperty(PROP_STYLE_SHEET, xVergoStyleSheets::kDefault);
    };
    const bool isForTyping = !ioText.HasRangeSelected() && ioText.GetCurrentProperty(PROP_STYLE_SHEET) == inID;
    {
        xVergoProperties properties;
        properties.SetProperty(PROP_STYLE_SHEET, inID);
        xVergoPropertiesStates states;
        states[PROP_STYLE_SHEET] = true;
        const StSelection selection(ioText);
        ioText.SelectStart();
        while (
            Find(ioText, ioText.GetSelectionEnd(), ioText.GetNbChars(), {.properties = &properties, .states = &states}))
            if (update()) break;
    }
    if (isForTyping) update();
}

void UpdateStyleSheetUsers(xVergoDocument& ioDocument, int16_t inID, bool inDetach) {
    xVergoStyleSheet styleSheet;
    if (!inDetach && !ioDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return;
    const xVergoUpdate update(ioDocument);
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        UpdateStyleSheetUsersInArea(area.engine, inID, inDetach ? nullptr : &styleSheet);
    });
}
