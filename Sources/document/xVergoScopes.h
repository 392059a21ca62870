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

// The history outlives what forgets it, when texts and pictures are as they were in the end.
class StKeptHistory {
public:
    explicit StKeptHistory(xVergoDocument& ioDocument) : fDocument(ioDocument) {
        if (!ioDocument.GetUndo().CanUndo() && !ioDocument.GetUndo().CanRedo()) return;
        fTexts = GetTexts();
        fPictures = ioDocument.GetPicturesInPage().GetStamp();
        fHistory = ioDocument.GetUndo().Take();
    }
    StKeptHistory(const StKeptHistory&) = delete;
    StKeptHistory& operator=(const StKeptHistory&) = delete;
    ~StKeptHistory() {
        const bool hasSamePictures = fPictures == fDocument.GetPicturesInPage().GetStamp();
        if (!fTexts.empty() && hasSamePictures && fTexts == GetTexts())
            fDocument.GetUndo().PutBack(std::move(fHistory));
    }

private:
    std::vector<std::u16string> GetTexts() const {
        std::vector<std::u16string> texts;
        for (int32_t area = 0; area < kAreaCount; area++)
            texts.push_back(WithoutPictureIDs(fDocument.GetText(xVergoAreaNumber(area)).GetData()));
        return texts;
    }

    xVergoDocument& fDocument;
    std::vector<std::u16string> fTexts;
    int64_t fPictures = 0;
    xVergoUndo::History fHistory;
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
