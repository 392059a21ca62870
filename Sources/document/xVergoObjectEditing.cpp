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

void FreezeObjects(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    if (pictures.HasSelection()) return pictures.FreezeExpressions();
    const xVergoUpdate update(ioDocument);

    // Objects that show their references show their values first.
    const auto freeze = [](xVergoEngine& text) {
        const bool references = text.ShowsReferences();
        text.SetShowsReferences(false);
        if (references) ApplyObjectDisplayMode(text, text.GetSelectionDataStart(), text.GetSelectionDataEnd());
        FreezeObjects(text);
        text.SetShowsReferences(references);
        if (references) ApplyObjectDisplayMode(text, text.GetSelectionDataStart(), text.GetSelectionDataEnd());
    };
    if (ioDocument.GetEngine().HasRangeSelected()) return freeze(ioDocument.GetEngine());

    pictures.FreezeExpressions();
    const StUndoGroup group(ioDocument.GetUndo(), kFreezeAllGroup);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        ForEachObject(area.engine, xVergoEngine::kExpressionsAndDates, [&] { freeze(area.engine); });
        area.engine.Select(area.engine.GetSelectionEnd(), area.engine.GetSelectionEnd());
    });
}

void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        const StSelection selection(area.engine);
        area.engine.SetShowsReferences(inReferences);
        ApplyObjectDisplayMode(area.engine, 0, area.engine.GetDataSize());
    });
}

void RecomputeExpressions(xVergoDocument& ioDocument) {
    const xVergoUndoPause pause(ioDocument.GetUndo());
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        ioDocument.GetOwner().CallEventMethod(xVergoHostEvent::kRecomputing, area.number);
        ioDocument.SetCurrentArea(area.number); // the method may have chosen another

        const xVergoUpdate update(ioDocument);
        const StSelection selection(area.engine);
        area.engine.ClearPictureCache();
        ForEachObject(area.engine, xVergoEngine::kDatesAndExpressions, [&] {
            RecomputeSelectedObject(area.engine);
            CheckParagraphSpelling(ioDocument);
        });
    });
    ioDocument.GetPicturesInPage().RefreshExpressions();
}
