/*
 * Runs the short questions and fills in their texts; a button sets fAnswer, which Ask returns once
 * the dialog has closed.
 */
#include "dialogs/xVergoConfirmations.h"

#include "host/VEngine.h"
#include "system/VFolder.h"
#include "system/VResourceFile.h"

#include "Platform/text/Unicode.h"

using namespace oldpack;

xVergoThreeWayDialog::Answer xVergoThreeWayDialog::Ask(Answer inForNobody) {
    DoModal();
    // fAnswer starts as kCancel, which is the answer if no button set another. inForNobody counts
    // only when the dialog was neither shown nor missing.
    return WasShown() || IsMissing() ? fAnswer : inForNobody;
}

bool xVergoThreeWayDialog::LoadValues() {
    SetObjectEnabled("butCancel", fCanCancel);
    return true;
}

void xVergoThreeWayDialog::ObjectEvent(std::string_view inName, int32_t) {
    if (inName == "butYes") fAnswer = kYes;
    if (inName == "butNo") fAnswer = kNo;
    if (inName == "butCancel") fAnswer = kCancel;
}

bool xVergoRecordRefusedDialog::LoadValues() {
    VText reason;
    GetPlugInText(kAlertTexts, fReason, reason);
    SetObjectText("vReason", reason);
    // The base still has to run, as it sets the state of butCancel.
    return xVergoThreeWayDialog::LoadValues();
}

// ---- About ----

bool xVergoAboutDialog::LoadValues() {
    if (const std::unique_ptr<VFolder> folder = gEngine->GetHostFolder()) {
        const std::string place = folder->GetRef().Path(); // as its user knows it
        SetObjectText("vPrefFile", VText(platform::ToUTF16(place)));
    }
    constexpr uint32_t kShortText = 6; // where it stands in the resource
    const StResource version(*gPlugInResFile, "vers"_code, 1);
    // The text starts with a length byte at offset 6. The first test must precede the second,
    // which reads that byte: a length of 5 needs 12 bytes in all. A shorter resource leaves
    // vVersion as it is.
    if (version.Size() <= kShortText || version.Size() < kShortText + 1 + version.Data()[kShortText]) return true;
    VStr<255> text;
    text.FromPString(version.Data() + kShortText);
    SetObjectText("vVersion", text);
    return true;
}
