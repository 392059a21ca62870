// Style sheets in the texts of a document.
#include "document/xVergoEditing.h"
#include "document/xVergoScopes.h"
#include "text/xVergoRow.h"
#include "text/xVergoTextExtraction.h"
#include "text/xVergoTextFind.h"

using namespace oldpack;

// Tabs lie outside the numbered properties and are compared apart. Whether inStyleSheet gives the
// property at all is left to the callers, which ask for it themselves.
static bool GivesSame(const xVergoStyleSheet& inStyleSheet, const xVergoStyleSheet& inBefore, int32_t inID) {
    const xVergoFormat &format = inStyleSheet.format, &before = inBefore.format;
    return inBefore.Gives(inID) &&
           (inID == PROP_TAB ? before.tabs == format.tabs
                             : before.properties.GetProperty(inID) == format.properties.GetProperty(inID));
}

// Of a style sheet that was changed, text gets what is different; all of it where nothing is, its name and key
// included.
static xVergoStyleSheet GetChanges(const xVergoStyleSheet& inStyleSheet, const xVergoStyleSheet& inBefore) {
    // If the size goes from 12 to 14 and the font stays, just the size keeps its state, so text
    // that was given another font by hand isn't touched.
    xVergoStyleSheet changes = inStyleSheet;
    bool isChanged = inStyleSheet.shortcut != inBefore.shortcut ||
                     inStyleSheet.name.CreateCFString() != inBefore.name.CreateCFString();
    for (int32_t id = 0; id <= PROP_TAB; id++) {
        changes.states[id] = inStyleSheet.Gives(id) && !GivesSame(inStyleSheet, inBefore, id);
        // A property that is no longer given has no state here, but counts as a change. Otherwise
        // taking one away would look like no change and return the whole style sheet.
        isChanged |= changes.states[id] || inStyleSheet.Gives(id) != inBefore.Gives(id);
    }
    return isChanged ? changes : inStyleSheet;
}

// The row of a table keeps its stops and its frame. Of a style sheet that was changed, it gets what is different.
static xVergoStyleSheet ForRow(xVergoStyleSheet inStyleSheet, const xVergoStyleSheet* inBefore) {
    xVergoPropertiesStates& states = inStyleSheet.states;
    for (int32_t id = 0; id <= PROP_TAB; id++) {
        const bool isKept = id >= kFirstParagraphProperty && id != PROP_LINE_SPACING && id != PROP_PARA_BACK_COLOR;
        // Matters when GetChanges found nothing and returned the whole style sheet: a row then
        // keeps its own line spacing and background, while character properties are given again.
        const bool isSame = inBefore && id >= kFirstParagraphProperty && GivesSame(inStyleSheet, *inBefore, id);
        states[id] = states[id] && !isKept && !isSame;
    }
    return inStyleSheet;
}

// As a person does.
static int32_t SetStyleSheet(xVergoEngine& ioText, xVergoCharacterRange inRange, int16_t inID,
                             const xVergoStyleSheet& inStyleSheet, const xVergoStyleSheet* inBefore = nullptr) {
    return VisitRows(ioText, inRange, [&](xVergoCharacterRange part, const xVergoRow* row) {
        return ioText.SetStyleSheet(ioText.Describe(part.start, part.end), inID,
                                    row ? ForRow(inStyleSheet, inBefore) : inStyleSheet);
    });
}

int32_t ApplyStyleSheet(xVergoDocument& ioDocument, int16_t inID, xVergoAsker inAsker) {
    xVergoStyleSheet styleSheet;
    if (!ioDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return kBadPropertyValue;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        const int32_t start = text.GetParagraphStart(), end = text.GetParagraphEnd();
        // Style sheets for characters are left to the engine, and so is an empty paragraph, which
        // has no characters to format.
        if (!styleSheet.isParagraph || start == end) return text.ApplyStyleSheet(inID, styleSheet);
        const int32_t result = text.WithUndo(kStyleAction, 0, [&] {
            // A program gets the style sheet as it is, in tables too; for a person, rows keep
            // their stops and frame.
            return inAsker == xVergoAsker::kProgram ? text.SetStyleSheet(text.Describe(start, end), inID, styleSheet)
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

namespace {

// What happens to the text that has a style sheet.
struct Update {
    // Points to style sheets without owning them, so both must live until UpdateAllUsers returns.
    const int16_t id;
    const xVergoStyleSheet* const styleSheet; // null: it is taken away
    const xVergoAsker asker;
    const xVergoStyleSheet* const before = nullptr; // that was changed

    int32_t Give(xVergoEngine& ioText, xVergoCharacterRange inRange) const {
        const xVergoTextRange range = ioText.Describe(inRange.start, inRange.end);
        // Sets just the style sheet's number back to the default; the other properties of the text
        // stay as they are.
        if (!styleSheet) return ioText.SetProperty(range, PROP_STYLE_SHEET, xVergoStyleSheets::kDefault);
        return asker == xVergoAsker::kProgram ? ioText.SetStyleSheet(range, id, *styleSheet)
                                              : SetStyleSheet(ioText, inRange, id, *styleSheet, before);
    }
    void GiveForTyping(xVergoEngine& ioText) const {
        if (!styleSheet) return void(ioText.SetProperty(PROP_STYLE_SHEET, xVergoStyleSheets::kDefault));
        // With a caret there is no range for VisitRows to divide, so the row is looked for here.
        const bool isInRow = asker == xVergoAsker::kPerson && xVergoRow::FindAt(ioText, ioText.GetSelectionStart());
        ioText.ApplyStyleSheet(id, isInRow ? ForRow(*styleSheet, before) : *styleSheet);
    }
};

} // namespace

static void UpdateUsers(xVergoEngine& ioText, const Update& inUpdate) {
    xVergoProperties properties;
    properties.SetProperty(PROP_STYLE_SHEET, inUpdate.id);
    xVergoPropertiesStates states;
    states[PROP_STYLE_SHEET] = true;
    const xVergoSearch users{.properties = &properties, .states = &states};
    // Asked before the loop, since the updates can change what is current at the caret.
    const bool isForTyping = !ioText.HasRangeSelected() && ioText.GetCurrentProperty(PROP_STYLE_SHEET) == inUpdate.id;
    ioText.WithUndo(kStyleAction, 0, [&] {
        int32_t error = kDone;
        // The search goes on behind each place found: text that is updated still has the same
        // style sheet and would be found again without end.
        for (auto found = Find(ioText, 0, ioText.GetNbChars(), users); found && !error;
             found = Find(ioText, found->end, ioText.GetNbChars(), users))
            error = inUpdate.Give(ioText, *found);
        return error;
    });
    if (isForTyping) inUpdate.GiveForTyping(ioText);
}

static void UpdateAllUsers(xVergoDocument& ioDocument, const Update& inUpdate) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) { UpdateUsers(area.engine, inUpdate); });
}

void UpdateStyleSheetUsers(xVergoDocument& ioDocument, int16_t inID, xVergoAsker inAsker) {
    xVergoStyleSheet styleSheet;
    if (!ioDocument.GetStyleSheets().LoadResource(inID, styleSheet)) return;
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    // Without a style sheet from before, users get all of it rather than the differences.
    UpdateAllUsers(ioDocument, {inID, &styleSheet, inAsker});
}

// ---- With undo ----

namespace {

class StyleSheetChange : public xVergoOtherChange {
public:
    StyleSheetChange(xVergoDocument& ioDocument, int16_t inID, std::optional<xVergoStyleSheet> inBefore)
        : fDocument(ioDocument), fID(inID), fOther(std::move(inBefore)) {}

    // Undo and redo are the same swap. After adding a style sheet, fOther is empty: undoing takes
    // the sheet out of the document and into fOther, and redoing puts it back.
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
    // With -1 nothing was added, and no step may be saved for it.
    if (id != -1) AddStep(ioDocument, id, std::nullopt);
    return id;
}

bool ChangeStyleSheet(xVergoDocument& ioDocument, int16_t inID, xVergoStyleSheet inStyleSheet, const VString& inName,
                      bool inUpdatesUsers) {
    // Must be fetched before UpdateResource replaces it, for the undo step as well as for the
    // comparison below.
    const std::optional<xVergoStyleSheet> before = ioDocument.GetStyleSheets().Find(inID);
    if (!ioDocument.GetStyleSheets().UpdateResource(inStyleSheet, inID, &inName)) return false;
    // From here on the step and the changes to texts form one group, so that a single undo takes
    // back both.
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    AddStep(ioDocument, inID, before);
    if (!inUpdatesUsers) return true;
    // A style sheet that wasn't there before has nothing to compare with and goes to its users in
    // full.
    const xVergoStyleSheet given = before ? GetChanges(inStyleSheet, *before) : inStyleSheet;
    UpdateAllUsers(ioDocument, {inID, &given, xVergoAsker::kPerson, before ? &*before : nullptr});
    return true;
}

void RemoveStyleSheet(xVergoDocument& ioDocument, int16_t inID) {
    // Kept before the removal, since the step needs it to bring the style sheet back.
    std::optional<xVergoStyleSheet> before = ioDocument.GetStyleSheets().Find(inID);
    if (!ioDocument.GetStyleSheets().RemoveStyleSheet(inID)) return;
    const StUndoGroup group(ioDocument.GetUndo(), kStyleSheetGroup);
    AddStep(ioDocument, inID, std::move(before));
    // A null style sheet makes users fall back to the default; the group already holds the step,
    // so undoing restores their text, too.
    UpdateAllUsers(ioDocument, {inID, nullptr, xVergoAsker::kProgram});
}
