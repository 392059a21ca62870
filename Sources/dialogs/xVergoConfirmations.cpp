#include "dialogs/xVergoConfirmations.h"

xVergoThreeWayDialog::Answer xVergoThreeWayDialog::Ask(Answer inForNobody) {
    DoModal();
    return WasShown() ? fAnswer : inForNobody;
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
