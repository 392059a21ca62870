#include "text/xVergoObjects.h"

// Both texts stay in the object, so that no position changes.
void ApplyObjectDisplayMode(xVergoEngine& ioText, int32_t inFrom, int32_t inTo) {
    while (inFrom < inTo) {
        xVergoTextCursor cursor = ioText.Walk(inFrom, inTo);
        std::optional<xVergoComputedObject> object;
        while (!object && cursor.Next())
            if (cursor.IsObject()) object = xVergoComputedObject::Read(cursor.GetObject());
        if (!object) return;
        inFrom = cursor.GetEnd();
        if (object->showsLabel == ioText.ShowsReferences()) continue;
        object->showsLabel = ioText.ShowsReferences();
        std::u16string block;
        object->AppendTo(block);
        ioText.RestoreData(cursor.GetPosition(), inFrom, block);
    }
}
