#include "area/xVergoDocMgr.h"

#include "document/xVergoDocumentFiles.h"
#include "document/xVergoNativeFile.h"
#include "host/VRecordStream.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"
#include "text/xVergoResults.h"

using namespace oldpack;

VCode xVergoDocMgr::GetCreator() const { return "XVGO"_code; }

// kNotOpened: there is no document.
int32_t xVergoDocMgr::Read() {
    fIsOlder = false;
    VRecordStream stream(GetTable(), GetField());
    if (!IsBound() || stream.DoOpenReading()) return kNotOpened;
    const int32_t result = ReadStoredDocument(*fDocument, stream, false, &fIsOlder);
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

void xVergoDocMgr::OpenDocument() {
    if (!fDocument) return;
    int32_t result = Read();
    const bool isUnreadable = result != kNotOpened && result != kDone && result != kRepaired;
    if (result == kDamaged) ShowPlugInAlert(kDamagedAlert);
    if (result == kWrongKind) ShowPlugInAlert(kWrongKindAlert);
    if (result == kRepaired) fDocument->GetOwner().GetQuestions().AskRepair();
    if (result == kNotOpened) result = OpenTemplate(*fDocument);

    if (isUnreadable)
        fDocument->MakeStandIn();
    else if (result != kDone && result != kRepaired)
        fDocument->MakeEmpty(false);
    fDocument->GetUndo().Clear();
    fDocument->SetModified(false);
    fInRecord = fDocument->CountChanges();
    RegisterMarkers(fDocument->GetOwner().GetAreaRef());
}

bool xVergoDocMgr::Write() {
    VRecordStream stream(GetTable(), GetField());
    if (gEngine->GetFieldType(GetTable(), GetField()) == kQoPictureField) {
        const std::unique_ptr<VValue> page = MakeFirstPagePicture(*fDocument, fDocument->GetOptions().firstPagePicture);
        stream.SetAttachedPicture(gEngine->PictureToHost(page.get()));
    }
    return !stream.DoOpenWriting() && WriteNativeDocument(*fDocument, stream) && !stream.DoCloseWriting(true);
}

void xVergoDocMgr::SaveDocument() {
    if (!fDocument || !IsBound() || fDocument->IsStandIn() || fInRecord == fDocument->CountChanges()) return;
    if (fIsOlder && !fDocument->GetOwner().GetQuestions().AskConversion()) return;
    if (!Write()) {
        VStr<255> text;
        GetPlugInText(kErrorTexts, kNotWritten - 999, text);
        return gSystem->Alert(text);
    }
    fIsOlder = false;
    fInRecord = fDocument->CountChanges();
    fDocument->SetModified(false);
}
