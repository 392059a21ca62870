// Computed objects in the texts of a document.
#include "document/xVergoEditing.h"

#include "document/xVergoScopes.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoObjects.h"

using namespace oldpack;

void FreezeObjects(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    if (pictures.HasSelection()) return pictures.FreezeExpressions();
    const xVergoUpdate update(ioDocument);

    // Objects that show their references show their values first.
    const auto freeze = [](xVergoEngine& text, const xVergoTextRange& range) {
        const bool references = text.ShowsReferences();
        const int32_t behind = text.GetDataSize() - range.dataEnd;
        text.SetShowsReferences(false);
        if (references) ApplyObjectDisplayMode(text, range.dataStart, range.dataEnd);
        FreezeObjects(text, range);
        text.SetShowsReferences(references);
        if (references) ApplyObjectDisplayMode(text, range.dataStart, text.GetDataSize() - behind);
    };
    xVergoEngine& current = ioDocument.GetEngine();
    if (current.HasRangeSelected()) return freeze(current, current.GetSelectedRange());

    pictures.FreezeExpressions();
    const StUndoGroup group(ioDocument.GetUndo(), kFreezeAllGroup);
    ioDocument.ForEachArea(
        [&](xVergoTextArea& area) { freeze(area.engine, area.engine.Describe(0, area.engine.GetNbChars())); });
}

void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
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
        xVergoEngine& text = area.engine;
        text.ClearPictureCache();
        const auto findNext = [&](int32_t from) {
            return text.FindObject(xVergoEngine::kDatesAndExpressions, from, text.GetDataSize());
        };
        for (int32_t object = findNext(0); object >= 0;) {
            RecomputeObject(text, text.DescribeCharacters(object, object + 1));
            CheckParagraphSpelling(ioDocument, {object, object + 1});
            object = findNext(text.DescribeCharacters(object, object + 1).dataEnd);
        }
    });
    ioDocument.GetPicturesInPage().RefreshExpressions();
}
