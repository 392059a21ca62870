// Keeps an area's document in the host's field that is named for it: in a BLOB, or behind a picture of its first page.
#pragma once

#include "document/xVergoPrintSettings.h"
#include "document/xVergoReading.h"
#include "host/VPlugInDocMgr.h"
#include "text/xVergoResources.h"

class xVergoDocMgr : public oldpack::VPlugInDocMgr, public xVergoRecord {
public:
    // Without a document it only tells which fields would do.
    explicit xVergoDocMgr(xVergoDocument* inDocument = nullptr) : fDocument(inDocument) {}

    oldpack::VCode GetCreator() const override;
    bool AcceptsSavedState() const override { return false; }
    bool AcceptsBlobField() const override { return true; }
    bool AcceptsPictureField() const override { return true; }

    // Without a field, or with an empty one, the area begins with its template.
    void OpenDocument() override;
    bool SaveDocument(bool inMayAsk) override; // if it was changed
    void WillBeRead() override;
    bool HasUnsaved() const override;
    bool CatchUp() override;

    // For its document.
    void GetName(oldpack::VString& outName) const override;
    bool HasLetter() const override;
    bool KeepsValues() const override;
    void PaperWasGiven() override { fPaper.emplace(*fDocument); }

private:
    int32_t Read(xVergoRemains inOfDamaged);
    bool HasRecord() const { return IsBound() && fVersion; }
    bool IsShown() const; // what the record has, as it was last read or written
    int32_t ShowRecord(xVergoRemains inOfDamaged = xVergoRemains::kStandIn);
    int32_t Write(); // a stream's result
    bool LeaveRefused(xVergoAlert inReason);

    xVergoDocument* fDocument;
    std::optional<xVergoPaper> fPaper; // of new letters: the area's first, until a program gives it another
    bool fIsOlder = false;             // the field still has the older format
    bool fAsksFirst = false;           // what its user has written is stored when he leaves it, not when he pauses
    bool fIsUnread = false;            // what the field has could not be read, and stays there
    std::optional<xVergoFiling::Version> fUnwritten; // what was here before anything was, in an empty field
    std::optional<xVergoFiling::Version> fInRecord;  // others may have written there since; none: nothing is stored now
    int64_t fVersion = 0;                            // of the field, as it was read or written
    bool fIsRefused = false;                         // by the record: what is here can only be kept elsewhere
};
