// Computed objects in the texts of a document.
#include "document/xVergoEditing.h"

#include "document/xVergoScopes.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoObjects.h"

using namespace oldpack;

// Selects the objects of some kind one after the other.
template <typename Visit>
static void ForEachObject(xVergoEngine& ioText, uint16_t inTag, Visit inVisit) {
    auto where = xVergoEngine::Where::kEverywhere;
    for (int32_t object; (object = ioText.FindObject(inTag, where)) >= 0;
         where = xVergoEngine::Where::kAfterSelection) {
        ioText.Select(object, object + 1);
        inVisit();
    }
}

// Objects that show their references show their values first.
static void FreezeSelectedObjects(xVergoEngine& ioText) {
    const bool references = ioText.ShowsReferences();
    ioText.SetShowsReferences(false);
    if (references) ApplyObjectDisplayMode(ioText, ioText.GetSelectionDataStart(), ioText.GetSelectionDataEnd());
    FreezeObjects(ioText);
    ioText.SetShowsReferences(references);
    if (references) ApplyObjectDisplayMode(ioText, ioText.GetSelectionDataStart(), ioText.GetSelectionDataEnd());
}

static void FreezeAllObjects(xVergoEngine& ioText) {
    ForEachObject(ioText, xVergoEngine::kExpressionsAndDates, [&] { FreezeSelectedObjects(ioText); });
    ioText.Select(ioText.GetSelectionEnd(), ioText.GetSelectionEnd());
}

void FreezeObjects(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    if (pictures.HasSelection()) return pictures.FreezeExpressions();
    const xVergoUpdate update(ioDocument);
    if (ioDocument.GetEngine().HasRangeSelected()) return FreezeSelectedObjects(ioDocument.GetEngine());

    pictures.FreezeExpressions();
    const StUndoGroup group(ioDocument.GetUndo(), kFreezeAllGroup);
    ioDocument.ForEachArea([](xVergoTextArea& area) { FreezeAllObjects(area.engine); });
}

void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        const StSelection selection(area.engine);
        area.engine.SetShowsReferences(inReferences);
        ApplyObjectDisplayMode(area.engine, 0, area.engine.GetDataSize());
    });
}

static void RecomputeExpressionsInArea(xVergoDocument& ioDocument, xVergoEngine& ioText) {
    const xVergoUpdate update(ioDocument);
    const StSelection selection(ioText);
    ioText.ClearPictureCache();
    ForEachObject(ioText, xVergoEngine::kDatesAndExpressions, [&] {
        RecomputeSelectedObject(ioText);
        CheckParagraphSpelling(ioDocument);
    });
}

void RecomputeExpressions(xVergoDocument& ioDocument) {
    const xVergoUndoPause pause(ioDocument.GetUndo());
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        ioDocument.GetOwner().CallEventMethod(xVergoHostEvent::kRecomputing, area.number);
        ioDocument.SetCurrentArea(area.number); // the method may have chosen another
        RecomputeExpressionsInArea(ioDocument, area.engine);
    });
    ioDocument.GetPicturesInPage().RefreshExpressions();
}
