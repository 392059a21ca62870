// Short questions that a document asks before it goes on.
#pragma once

#include "host/VDialQo.h"
#include "text/xVergoResources.h"

// Yes, no, or cancel: on a form with butYes, butNo and butCancel.
class xVergoThreeWayDialog : public oldpack::VDialQo {
public:
    enum Answer { kYes, kNo, kCancel };

    xVergoThreeWayDialog(oldpack::VFrame* inOwner, std::string_view inForm, bool inCanCancel)
        : VDialQo(inOwner, inForm), fCanCancel(inCanCancel) {}

    Answer Ask(Answer inForNobody); // what holds when nobody is there to answer

protected:
    bool LoadValues() override;

private:
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    bool CanCancel(std::string_view inName, int32_t inPage) override { return fCanCancel; }

    bool fCanCancel;
    Answer fAnswer = kCancel;
};

// Whether to save a document that closes.
class xVergoCanDeleteDialog : public xVergoThreeWayDialog {
public:
    xVergoCanDeleteDialog(oldpack::VFrame* inOwner, bool inCanCancel)
        : xVergoThreeWayDialog(inOwner, "vgCanDelete", inCanCancel) {}
};

// What becomes of a record's letter when another document is to take its place.
class xVergoReplaceLetterDialog : public xVergoThreeWayDialog {
public:
    explicit xVergoReplaceLetterDialog(oldpack::VFrame* inOwner)
        : xVergoThreeWayDialog(inOwner, "vgReplaceLetter", true) {}
};

// What becomes of a document that its record doesn't take.
class xVergoRecordRefusedDialog : public xVergoThreeWayDialog {
public:
    xVergoRecordRefusedDialog(oldpack::VFrame* inOwner, xVergoAlert inReason)
        : xVergoThreeWayDialog(inOwner, "vgRecordRefused", true), fReason(inReason) {}

private:
    bool LoadValues() override;

    const xVergoAlert fReason;
};

// Whether a document takes over the paper of the printer.
class xVergoPaperChangeDialog : public xVergoThreeWayDialog {
public:
    xVergoPaperChangeDialog(oldpack::VFrame* inOwner, bool inCanCancel)
        : xVergoThreeWayDialog(inOwner, "vgPaperSize", inCanCancel) {}
};

// Tells something, or asks for leave, with a box to hear no more of it.
class xVergoNoticeDialog : public oldpack::VDialQo {
public:
    xVergoNoticeDialog(oldpack::VFrame* inOwner, std::string_view inForm, std::string_view inBox)
        : VDialQo(inOwner, inForm), fBox(inBox) {}

    bool IsAlways() const { return fIsAlways; }

private:
    void SaveValues() override { fIsAlways = GetObjectLong(fBox) == 1; }

    std::string_view fBox;
    bool fIsAlways = false;
};

// Whether a document from an older version may be saved in the present format.
class xVergoCanConvertDialog : public xVergoNoticeDialog {
public:
    explicit xVergoCanConvertDialog(oldpack::VFrame* inOwner)
        : xVergoNoticeDialog(inOwner, "vgConvert", "ckbAlwaysConvert") {}
};

// Tells that a damaged document was repaired.
class xVergoRepairDialog : public xVergoNoticeDialog {
public:
    explicit xVergoRepairDialog(oldpack::VFrame* inOwner)
        : xVergoNoticeDialog(inOwner, "vgRepair", "ckbAlwaysRepair") {}
};

class xVergoAboutDialog : public oldpack::VDialQo {
public:
    explicit xVergoAboutDialog(oldpack::VFrame* inOwner) : VDialQo(inOwner, "vgAbout") {}

private:
    bool LoadValues() override;
};
