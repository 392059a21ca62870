// Short questions that a document asks before it goes on.
#pragma once

#include "host/VDialQo.h"

// Yes, no, or cancel: on a form with butYes, butNo and butCancel.
class xVergoThreeWayDialog : public oldpack::VDialQo {
public:
    enum Answer { kYes, kNo, kCancel };

    xVergoThreeWayDialog(oldpack::VFrame* inOwner, std::string_view inForm, bool inCanCancel)
        : VDialQo(inOwner, inForm), fCanCancel(inCanCancel) {}

    Answer Ask(Answer inForNobody); // what holds when nobody is there to answer

private:
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    bool CanCancel(std::string_view inName, int32_t inPage) override { return fCanCancel; }

    bool fCanCancel;
    Answer fAnswer = kCancel;
};
