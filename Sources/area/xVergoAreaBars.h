// The bars of an area that is worked with.
#pragma once

#include "document/xVergoBars.h"
#include "host/VPlugIn.h"

class xVergoAreaBars : public xVergoBars {
public:
    explicit xVergoAreaBars(oldpack::VPlugIn& ioArea) : fArea(ioArea) {}

    void ShowBar(int32_t inBar, bool inShow) override;
    bool IsBarShown(int32_t inBar) const override;
    oldpack::VProgressCallBack NewProgress(int32_t inMessage, int32_t inTotal) override;

    // Whether the user can hide and show it by its own menu.
    void SetCustomizable(int32_t inBar, bool inCustomizable);

    // Nothing shows a bar while they are locked; those that it hides come back afterwards.
    void SetLocked(bool inLocked);

private:
    oldpack::VDockBar* FindBar(int32_t inBar) const; // null for the status bar, and for none

    oldpack::VPlugIn& fArea;
    bool fIsLocked = false;
    std::vector<oldpack::VDockBar*> fHidden; // by the lock
};

int32_t FindToolBar(int32_t inResource); // the number of a tool bar, from 0; -1 for another bar
