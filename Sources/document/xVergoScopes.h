// What holds for a scope while a document is edited.
#pragma once

#include "document/xVergoEditing.h"
#include "host/VEngine.h"

// The text's selection is the same afterwards, with what was chosen for typing at an insertion point.
class StSelection {
public:
    explicit StSelection(xVergoEngine& ioText) : fText(ioText), fTyping(ioText.GetTypingProperties()) {
        fText.GetSelection(fStart, fEnd);
    }
    StSelection(const StSelection&) = delete;
    StSelection& operator=(const StSelection&) = delete;
    ~StSelection() {
        fText.Select(std::min(fStart, fText.GetNbChars()), std::min(fEnd, fText.GetNbChars()));
        if (fStart == fEnd) fText.SetTypingProperties(fTyping);
    }

private:
    xVergoEngine& fText;
    int32_t fStart, fEnd;
    xVergoProperties fTyping;
};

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
