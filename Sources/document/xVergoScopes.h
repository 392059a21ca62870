// What holds for a scope while a document is edited.
#pragma once

#include "document/xVergoEditing.h"
#include "host/VEngine.h"

// All actions are undone as one.
class StUndoGroup {
public:
    StUndoGroup(xVergoUndo& ioUndo, xVergoActionKind inKind) : fUndo(ioUndo) { fUndo.BeginGroup(inKind); }
    StUndoGroup(const StUndoGroup&) = delete;
    StUndoGroup& operator=(const StUndoGroup&) = delete;
    ~StUndoGroup() { fUndo.EndGroup(); }

private:
    xVergoUndo& fUndo;
};

// Computed objects show their references, or their values.
class StObjectsShown {
public:
    StObjectsShown(xVergoDocument& ioDocument, bool inReferences)
        : fDocument(ioDocument), fBefore(ioDocument.GetParams().referencesShown) {
        Show(inReferences);
    }
    StObjectsShown(const StObjectsShown&) = delete;
    StObjectsShown& operator=(const StObjectsShown&) = delete;
    ~StObjectsShown() { Show(fBefore); }

private:
    void Show(bool inReferences) {
        if (fDocument.GetParams().referencesShown == inReferences) return;
        fDocument.ChangeParams([&](auto& params) { params.referencesShown = inReferences; }); // for pictures on pages
        SetObjectDisplayModeAllAreas(fDocument, inReferences);
    }

    xVergoDocument& fDocument;
    const bool fBefore;
};

// A table of the host has the same current record afterwards: areas on forms show it, and save into it.
class StCurrentRecord {
public:
    explicit StCurrentRecord(int32_t inTable) : fTable(inTable), fIsKept(oldpack::gEngine->KeepRecord(inTable)) {}
    StCurrentRecord(const StCurrentRecord&) = delete;
    StCurrentRecord& operator=(const StCurrentRecord&) = delete;
    ~StCurrentRecord() {
        if (fIsKept) oldpack::gEngine->ReturnToRecord(fTable);
    }

private:
    const int32_t fTable;
    const bool fIsKept;
};
