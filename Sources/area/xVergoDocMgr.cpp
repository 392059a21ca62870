#include "area/xVergoDocMgr.h"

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
int32_t xVergoDocMgr::Read() {
    fIsOlder = fIsRefused = false;
    VRecordStream stream(GetTable(), GetField());
    const bool isThere = IsBound() && !stream.DoOpenReading();
    fVersion = stream.GetVersion();
    if (!isThere) return kNotOpened;
    const int32_t result = ReadStoredDocument(*fDocument, stream, &fIsOlder);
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
    if (!IsBound() || fDocument->GetFiling().IsStandIn() || fInRecord != fDocument->GetFiling().GetVersion())
        return false;
    VRecordStream stream(GetTable(), GetField());
    return !stream.DoOpenReading() && stream.GetVersion() == fVersion;
}

void xVergoDocMgr::OpenDocument() {
    if (!fDocument) return;
    if (IsShown()) { // its user goes on where he was, with his history; the record's other fields may be new
        RefreshExpressions(*fDocument);
        fInRecord = fDocument->GetFiling().GetVersion();
        fDocument->GetFiling().SetModified(false);
        return;
    }
    int32_t result = Read();
    const bool isUnreadable = result != kNotOpened && result != kDone && result != kRepaired;
    if (result == kDamaged) ShowPlugInAlert(kDamagedAlert);
    if (result == kWrongKind) ShowPlugInAlert(kWrongKindAlert);
    if (result == kRepaired) fDocument->GetOwner().GetQuestions().AskRepair();
    if (result == kNotOpened) result = OpenTemplate(*fDocument);

    if (isUnreadable)
        fDocument->MakeStandIn();
    else if (result != kDone && result != kRepaired)
        fDocument->MakeEmpty();
    fDocument->GetUndo().Clear();
    fDocument->GetFiling().SetFile(nullptr, false); // one that had another record's document must not get this one
    fInRecord = fDocument->GetFiling().GetVersion();
    RegisterMarkers(fDocument->GetOwner().GetAreaRef());
}

int32_t xVergoDocMgr::Write() {
    VRecordStream stream(GetTable(), GetField());
    stream.SetVersion(fVersion);
    if (gEngine->GetFieldType(GetTable(), GetField()) == kQoPictureField) {
        const std::unique_ptr<VValue> page = MakeFirstPagePicture(*fDocument, fDocument->GetOptions().firstPagePicture);
        stream.SetAttachedPicture(gEngine->PictureToHost(page.get()));
    }
    if (const VResult error = stream.DoOpenWriting()) return error;
    if (!WriteNativeDocument(*fDocument, stream)) return VE_CLOSE_FAILED;
    const VResult result = stream.DoCloseWriting(true);
    fVersion = stream.GetVersion();
    return result;
}

bool xVergoDocMgr::HasUnsaved() const {
    return fDocument && fDocument->GetFiling().IsModified() && fInRecord != fDocument->GetFiling().GetVersion();
}

bool xVergoDocMgr::SaveDocument() {
    fKept.reset();
    if (!fDocument || !IsBound() || fDocument->GetFiling().IsStandIn() ||
        fInRecord == fDocument->GetFiling().GetVersion())
        return true;
    xVergoQuestions& questions = fDocument->GetOwner().GetQuestions();
    if (fIsOlder && !questions.AskConversion()) return true;
    if (fIsRefused && !fDocument->GetFiling().IsModified()) return true; // a file has it
    const int32_t result = Write();
    fIsRefused = result != VE_OK;
    if (fIsRefused) {
        if (!questions.AskRefused(result == VE_IN_USE ? kRecordChangedAlert : kRecordNotWrittenAlert)) return false;
        OpenDocument();
        return true;
    }
    fIsOlder = false;
    fInRecord = fDocument->GetFiling().GetVersion();
    fDocument->GetFiling().SetModified(false);
    return true;
}

void xVergoDocMgr::KeepDocument() {
    if (!fDocument || fDocument->GetFiling().IsStandIn() || fDocument->IsInUpdate()) return;
    const xVergoFiling::Version version = fDocument->GetFiling().GetVersion();
    if (version != (fKept ? fKept : fInRecord) && Write() == VE_OK) fKept = version;
}
