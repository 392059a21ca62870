#include "area/xVergoDocMgr.h"

#include "area/xVergoFormerPlace.h"
#include "dialogs/xVergoPreferences.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoEditing.h"
#include "document/xVergoNativeFile.h"
#include "host/VRecordStream.h"
#include "system/VFile.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"
#include "text/xVergoResults.h"

using namespace oldpack;

VCode xVergoDocMgr::GetCreator() const { return "XVGO"_code; }

// kNotOpened: there is no document.
int32_t xVergoDocMgr::Read(xVergoRemains inOfDamaged) {
    fIsOlder = fIsRefused = false;
    VRecordStream stream(GetTable(), GetField());
    const VResult error = IsBound() ? stream.DoOpenReading() : VE_NOT_FOUND;
    fVersion = stream.GetVersion();
    if (error) return error == VE_NOT_FOUND ? kNotOpened : kRecordNotLoaded;
    const int32_t result = ReadStoredDocument(*fDocument, stream, &fIsOlder, inOfDamaged);
    stream.DoCloseReading();
    return result;
}

// The host's drags that the area takes: those of other such areas, and what hosts have on their forms.
static void RegisterMarkers(int32_t inArea) {
    constexpr int32_t ownKind = 1, allKinds = 2, option = 1027;
    VArrayString markers;
    markers.AdoptString(std::make_unique<VText>(u"__QO_VERGO__"));
    gEngine->SetAreaMarkers(inArea, ownKind, markers);
    markers.AdoptString(std::make_unique<VText>(u"__OBJECTQo__"));
    gEngine->SetAreaMarkers(inArea, allKinds, markers);
    gEngine->SetAreaOption(inArea, option);
}

bool xVergoDocMgr::IsShown() const {
    const xVergoFiling::Version version = fDocument->GetFiling().GetVersion();
    if (!IsBound() || fDocument->GetFiling().IsStandIn() || fInRecord != version) return false;
    VRecordStream stream(GetTable(), GetField());
    const bool isEmpty = stream.DoOpenReading() != VE_OK;
    return isEmpty == (fUnwritten == version) && stream.GetVersion() == fVersion;
}

void xVergoDocMgr::OpenDocument() {
    if (!fDocument) return;
    const int32_t found = ShowRecord();
    if (found != kNotOpened) ReportOpening(*fDocument, found);
}

static bool IsUnreadable(int32_t inResult) {
    return inResult != kNotOpened && inResult != kDone && inResult != kRepaired;
}

bool xVergoDocMgr::CatchUp() {
    if (!fDocument) return true;
    const int32_t found = ShowRecord(xVergoRemains::kDocumentBefore);
    if (IsUnreadable(found)) return false;
    if (found != kNotOpened) ReportOpening(*fDocument, found);
    return true;
}

int32_t xVergoDocMgr::ShowRecord(xVergoRemains inOfDamaged) {
    if (IsShown()) { // its user goes on where he was, with his history; the record's other fields may be new
        RefreshExpressions(*fDocument);
        fInRecord = fDocument->GetFiling().GetVersion();
        fDocument->GetFiling().SetModified(false);
        return kDone;
    }
    std::optional<xVergoFormerPlace> place; // in this record
    if (inOfDamaged == xVergoRemains::kDocumentBefore) place.emplace(*fDocument);
    if (!fPaper) PaperWasGiven();
    const auto before = std::tuple(fInRecord, fVersion, fIsOlder, fIsRefused);
    fInRecord.reset(); // a template may have something to ask
    const int32_t found = Read(inOfDamaged);
    if (IsUnreadable(found) && inOfDamaged == xVergoRemains::kDocumentBefore) {
        std::tie(fInRecord, fVersion, fIsOlder, fIsRefused) = before;
        return found;
    }
    const int32_t result = found == kNotOpened ? OpenTemplate(*fDocument) : found;
    fIsUnread = !fVersion || IsUnreadable(found);
    fAsksFirst = fIsOlder && xVergoPreferences::Current().AsksBeforeConverting();

    if (IsUnreadable(found))
        fDocument->MakeStandIn();
    else if (result != kDone && result != kRepaired) {
        const xVergoUpdate update(*fDocument); // what was here isn't laid out again
        fPaper->GiveTo(*fDocument);
        fDocument->MakeEmpty();
    }
    // What was selected when its user paused is not what the next key is to replace.
    xVergoEngine& text = fDocument->GetEngine();
    text.Select(text.GetFreeEnd(), text.GetFreeEnd());
    if (place) place->Select(*fDocument);
    fDocument->GetUndo().Clear();
    fDocument->GetFiling().SetFile(nullptr, false); // one that had another record's document must not get this one
    fInRecord = fDocument->GetFiling().GetVersion();
    fUnwritten = found == kNotOpened ? fInRecord : std::nullopt;
    RegisterMarkers(fDocument->GetOwner().GetAreaRef());
    return found;
}

int32_t xVergoDocMgr::Write() {
    if (fIsUnread) return VE_IN_USE;
    VRecordStream stream(GetTable(), GetField());
    stream.SetVersion(fVersion);
    const bool isWritten = fUnwritten != fDocument->GetFiling().GetVersion(); // or all of it was taken back
    if (isWritten && gEngine->GetFieldType(GetTable(), GetField()) == kQoPictureField) {
        const std::unique_ptr<VValue> page = MakeFirstPagePicture(*fDocument, fDocument->GetOptions().firstPagePicture);
        stream.SetAttachedPicture(gEngine->PictureToHost(page.get()));
    }
    if (const VResult error = stream.DoOpenWriting()) return error;
    if (isWritten && !WriteNativeDocument(*fDocument, stream)) return VE_CLOSE_FAILED;
    if (const VResult error = stream.DoCloseWriting(true)) return error;
    fVersion = stream.GetVersion();
    fInRecord = fDocument->GetFiling().GetVersion();
    fIsOlder = fAsksFirst = fIsRefused = false;
    return VE_OK;
}

bool xVergoDocMgr::HasUnsaved() const {
    return fDocument && fDocument->GetFiling().IsModified() && fInRecord != fDocument->GetFiling().GetVersion();
}

void xVergoDocMgr::GetName(VString& outName) const {
    if (HasRecord()) gEngine->GetRecordName(outName, GetTable());
}

bool xVergoDocMgr::HasLetter() const { return HasRecord() && fUnwritten != fDocument->GetFiling().GetVersion(); }

bool xVergoDocMgr::KeepsValues() const {
    return !HasRecord() || gEngine->GetFieldType(GetTable(), GetField()) != kQoBlobField;
}

// What is stored while its user pauses still counts as modified: he may want it in a file, too.
bool xVergoDocMgr::SaveDocument(bool inMayAsk) {
    if (!fDocument || !fInRecord || fDocument->GetFiling().IsStandIn()) return true;
    xVergoFiling& filing = fDocument->GetFiling();
    const bool isStored = fInRecord == filing.GetVersion();
    if (!inMayAsk) return isStored || (!fAsksFirst && !fDocument->IsInUpdate() && !Write());
    if (!isStored) {
        if (fIsRefused && filing.IsFileOpen() && !filing.IsModified()) return true; // the file has it
        if (fIsOlder && !fDocument->GetOwner().GetQuestions().AskConversion()) return LeaveRefused(kRecordKeptAlert);
        if (const int32_t error = Write())
            return LeaveRefused(fIsUnread            ? kRecordKeptAlert
                                : error == VE_IN_USE ? kRecordChangedAlert
                                                     : kRecordNotWrittenAlert);
    }
    filing.SetModified(false);
    return true;
}

// He is asked once: a program that reads the record again and again gets the older letter then.
void xVergoDocMgr::WillBeRead() {
    const bool isStored = !fDocument || !fInRecord || fInRecord == fDocument->GetFiling().GetVersion();
    if (isStored || !fAsksFirst || std::exchange(fIsRefused, true)) return;
    if (fDocument->GetOwner().GetQuestions().AskConversion()) fAsksFirst = fIsRefused = false;
}

bool xVergoDocMgr::LeaveRefused(xVergoAlert inReason) {
    fIsRefused = true;
    const bool asksFirst = std::exchange(fAsksFirst, true); // what its user may give up isn't stored meanwhile
    const bool leaves = fDocument->GetOwner().GetQuestions().AskRefused(inReason);
    fAsksFirst = asksFirst;
    if (leaves) ShowRecord();
    return leaves;
}
