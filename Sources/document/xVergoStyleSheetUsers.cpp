// Style sheets in the texts of a document.
#include "document/xVergoEditing.h"
#include "document/xVergoScopes.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextFind.h"

using namespace oldpack;

int32_t ApplyStyleSheet(xVergoDocument& ioDocument, int16_t inID) {
    xVergoStyleSheet styleSheet;
    if (!ioDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return kBadPropertyValue;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        const int32_t start = text.GetParagraphStart(), end = text.GetParagraphEnd();
        if (!styleSheet.isParagraph || start == end) return text.ApplyStyleSheet(inID, styleSheet);
        const int32_t result = text.WithUndo(kStyleAction, 0, [&] {
            return ioDocument.IsInCommand() ? text.SetStyleSheet(text.Describe(start, end), inID, styleSheet)
                                            : SetStyleSheet(text, {start, end}, inID, styleSheet);
        });
        if (!text.HasRangeSelected()) text.Select(text.GetSelectionStart(), text.GetSelectionEnd()); // typing follows
        return result;
    });
}

bool UsesPropertyValue(const xVergoDocument& inDocument, int32_t inID, int32_t inValue) {
    return std::ranges::any_of(kAreaOrder,
                               [&](auto area) { return UsesPropertyValue(inDocument.GetText(area), inID, inValue); });
}

static int32_t UpdateUser(xVergoEngine& ioText, const xVergoTextRange& inRange, int16_t inID,
                          const xVergoStyleSheet* inStyleSheet) {
    return inStyleSheet ? SetStyleSheet(ioText, {inRange.start, inRange.end}, inID, *inStyleSheet)
                        : ioText.SetProperty(inRange, PROP_STYLE_SHEET, xVergoStyleSheets::kDefault);
}

// Without a style sheet the old one is taken away.
static void UpdateStyleSheetUsersInArea(xVergoEngine& ioText, int16_t inID, const xVergoStyleSheet* inStyleSheet) {
    xVergoProperties properties;
    properties.SetProperty(PROP_STYLE_SHEET, inID);
    xVergoPropertiesStates states;
    states[PROP_STYLE_SHEET] = true;
    const xVergoSearch users{.properties = &properties, .states = &states};
    const bool isForTyping = !ioText.HasRangeSelected() && ioText.GetCurrentProperty(PROP_STYLE_SHEET) == inID;
    ioText.WithUndo(kStyleAction, 0, [&] {
        int32_t error = kDone;
        for (auto found = Find(ioText, 0, ioText.GetNbChars(), users); found && !error;
             found = Find(ioText, found->end, ioText.GetNbChars(), users))
            error = UpdateUser(ioText, ioText.Describe(found->start, found->end), inID, inStyleSheet);
        return error;
    });
    if (!isForTyping) return;
    if (inStyleSheet)
        ioText.ApplyStyleSheet(inID, GetStyleSheetAt(ioText, ioText.GetSelectionStart(), *inStyleSheet));
    else
        ioText.SetProperty(PROP_STYLE_SHEET, xVergoStyleSheets::kDefault);
}

static void UpdateAllUsers(xVergoDocument& ioDocument, int16_t inID, const xVergoStyleSheet* inStyleSheet) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) { UpdateStyleSheetUsersInArea(area.engine, inID, inStyleSheet); });
}

void UpdateStyleSheetUsers(xVergoDocument& ioDocument, int16_t inID) {
    xVergoStyleSheet styleSheet;
    if (!ioDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return;
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    UpdateAllUsers(ioDocument, inID, &styleSheet);
}

// ---- With undo ----

namespace {

class StyleSheetChange : public xVergoOtherChange {
public:
    StyleSheetChange(xVergoDocument& ioDocument, int16_t inID, std::optional<xVergoStyleSheet> inBefore)
        : fDocument(ioDocument), fID(inID), fOther(std::move(inBefore)) {}

    void Exchange() override {
        fDocument.GetStyleSheets().Exchange(fID, fOther);
        fDocument.GetPresentation().Touch();
    }
    int64_t GetSize() const override { return sizeof fOther; }

private:
    xVergoDocument& fDocument;
    const int16_t fID;
    std::optional<xVergoStyleSheet> fOther; // none: it isn't there
};

} // namespace

static void AddStep(xVergoDocument& ioDocument, int16_t inID, std::optional<xVergoStyleSheet> inBefore) {
    ioDocument.GetUndo().SaveOther(std::make_unique<StyleSheetChange>(ioDocument, inID, std::move(inBefore)),
                                   kStyleAction);
}

int16_t AddStyleSheet(xVergoDocument& ioDocument, xVergoStyleSheet inStyleSheet, const VString& inName) {
    const int16_t id = ioDocument.GetStyleSheets().AddResource(inStyleSheet, inName);
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    if (id != -1) AddStep(ioDocument, id, std::nullopt);
    return id;
}

bool ChangeStyleSheet(xVergoDocument& ioDocument, int16_t inID, xVergoStyleSheet inStyleSheet, const VString& inName,
                      bool inUpdatesUsers) {
    std::optional<xVergoStyleSheet> before = ioDocument.GetStyleSheets().Find(inID);
    if (!ioDocument.GetStyleSheets().UpdateResource(inStyleSheet, inID, &inName)) return false;
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    AddStep(ioDocument, inID, std::move(before));
    if (inUpdatesUsers) UpdateAllUsers(ioDocument, inID, &inStyleSheet);
    return true;
}

void RemoveStyleSheet(xVergoDocument& ioDocument, int16_t inID) {
    std::optional<xVergoStyleSheet> before = ioDocument.GetStyleSheets().Find(inID);
    if (!ioDocument.GetStyleSheets().RemoveStyleSheet(inID)) return;
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    AddStep(ioDocument, inID, std::move(before));
    UpdateAllUsers(ioDocument, inID, nullptr);
}
