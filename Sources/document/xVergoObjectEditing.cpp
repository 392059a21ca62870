// Computed objects in the texts of a document.
#include "document/xVergoEditing.h"

#include "document/xVergoScopes.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoObjects.h"

using namespace oldpack;

// Objects that show their references show their values first.
static void FreezeObjectsAsShown(xVergoEngine& ioText, const xVergoTextRange& inRange, bool inWithLinks) {
    const bool references = ioText.ShowsReferences();
    // Freezing and switching the display may change the size of the data, but not what lies behind
    // the range, so its end is kept as a distance from the end: 60 of 100 is 40 from it, and
    // becomes 70 once the data have grown to 110.
    const int32_t behind = ioText.GetDataSize() - inRange.dataEnd;
    ioText.SetShowsReferences(false);
    if (references) ApplyObjectDisplayMode(ioText, inRange.dataStart, inRange.dataEnd);
    FreezeObjects(ioText, inRange, inWithLinks);
    ioText.SetShowsReferences(references);
    if (references) ApplyObjectDisplayMode(ioText, inRange.dataStart, ioText.GetDataSize() - behind);
}

static void FreezeAllObjects(xVergoDocument& ioDocument) {
    // The group spans the pictures and all texts, so that one undo takes back the whole.
    const StUndoGroup group(ioDocument.GetUndo(), kFreezeAllGroup);
    ioDocument.GetPicturesInPage().FreezeExpressions();
    ioDocument.ForEachArea([](xVergoTextArea& area) {
        FreezeObjectsAsShown(area.engine, area.engine.Describe(0, area.engine.GetNbChars()), false);
    });
}

void FreezeObjects(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    // Selected pictures go first and leave the text alone, then comes a selected range, and
    // without either everything is frozen. Only the range is frozen with its links.
    if (pictures.HasSelection()) return pictures.FreezeExpressions();
    const xVergoUpdate update(ioDocument);
    const xVergoEngine& current = ioDocument.GetEngine();
    if (current.HasRangeSelected())
        return FreezeObjectsAsShown(ioDocument.GetEngine(), current.GetSelectedRange(), true);
    FreezeAllObjects(ioDocument);
}

static void SetObjectDisplayMode(xVergoEngine& ioText, bool inReferences) {
    ioText.SetShowsReferences(inReferences);
    ApplyObjectDisplayMode(ioText, 0, ioText.GetDataSize());
}

void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) { SetObjectDisplayMode(area.engine, inReferences); });
}

static void RecomputeExpressionsInArea(xVergoDocument& ioDocument, xVergoEngine& ioText) {
    const xVergoUpdate update(ioDocument);
    ioText.DropUnusedPictures(); // each letter shows the letterhead, but no photos of those before the last one
    int32_t character = 0;
    for (int32_t left = ioText.GetDataSize(); left > 0;) { // paragraph by paragraph, counted from the end
        const int32_t start = ioText.GetDataSize() - left;
        bool isLast;
        const int32_t end = ioText.FindParagraphEnd(start, isLast);
        const int32_t count = CountNbChars(ioText.GetData(start, end));
        // Measured before the objects change, since that may change the paragraph's size: with 50
        // units of data and an end at 20, 30 are left; if recomputing adds 5, the next paragraph
        // starts at 55 - 30 = 25.
        left = ioText.GetDataSize() - end;
        // An empty range at the paragraph's first character is enough to name the paragraph to the
        // speller.
        if (RecomputeObjects(ioText, start, end)) CheckParagraphSpelling(ioDocument, {character, character});
        character += count;
    }
}

// While nothing is recorded. A document that is stored without them counts as the same afterwards.
static void RecomputeValues(xVergoDocument& ioDocument) {
    xVergoUndo::History before = ioDocument.GetUndo().Take();
    RecomputeExpressionsInArea(ioDocument, ioDocument.GetEngine());
    if (!ioDocument.GetOwner().GetRecord().KeepsValues()) ioDocument.GetUndo().PutBack(std::move(before));
}

static void Recompute(xVergoDocument& ioDocument, bool inTellHost) {
    // These two are destroyed in reverse order, so the pause ends before the kept history is dealt
    // with.
    const StKeptHistory history(ioDocument);
    const xVergoUndoPause pause(ioDocument.GetUndo());
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        // Copied before the method runs, so that the area itself is not touched afterwards.
        const xVergoAreaNumber number = area.number;
        if (inTellHost) ioDocument.GetOwner().CallEventMethod(xVergoHostEvent::kRecomputing, number);
        ioDocument.SetCurrentArea(number); // the method may have chosen another, or opened another document
        RecomputeValues(ioDocument);
    });
    // Pictures come last, when the methods for all texts have run, so they can show values that
    // those have set.
    ioDocument.GetPicturesInPage().RefreshExpressions();
}

void RecomputeExpressions(xVergoDocument& ioDocument) { Recompute(ioDocument, true); }
void RefreshExpressions(xVergoDocument& ioDocument) { Recompute(ioDocument, false); }
