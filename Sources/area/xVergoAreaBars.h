// The bars of an area that is worked with.
#pragma once

#include "controls/VDockBar.h"
#include "document/xVergoBars.h"
#include "host/VPlugIn.h"

class xVergoAreaBars : public xVergoBars {
public:
    explicit xVergoAreaBars(oldpack::VPlugIn& ioArea) : fArea(ioArea) {}

    void ShowStatusBar(bool inShow) override;
    bool IsStatusBarShown() const override;
    void ShowMenuToolBar(bool inShow) override { ShowBar(FindMenuToolBar(), inShow); }
    bool IsMenuToolBarShown() const override { return IsBarShown(FindMenuToolBar()); }
    void ShowToolBar(int32_t inBar, bool inShow) override { ShowBar(FindToolBar(inBar), inShow); }
    bool GetToolBarState(int32_t inBar) const override { return IsBarShown(FindToolBar(inBar)); }
    oldpack::VProgressCallBack NewProgress(xVergoProgressText inText, int32_t inTotal) override;

    // Whether the user can hide and show a bar by its own menu.
    void SetMenuToolBarFlag(bool inCustomizable) { SetCustomizable(FindMenuToolBar(), inCustomizable); }
    void SetToolBarFlag(int32_t inBar, bool inCustomizable) { SetCustomizable(FindToolBar(inBar), inCustomizable); }

    // Nothing shows a bar while they are locked; those that it hides come back afterwards.
    void SetLocked(bool inLocked);

private:
    // An area may have none of these bars.
    oldpack::VDockBar* FindMenuToolBar() const;
    oldpack::VDockBar* FindToolBar(int32_t inBar) const;
    void ShowBar(oldpack::VDockBar* ioBar, bool inShow);
    static bool IsBarShown(const oldpack::VDockBar* inBar) { return inBar && inBar->IsVisible(); }
    static void SetCustomizable(oldpack::VDockBar* ioBar, bool inCustomizable) {
        if (ioBar) ioBar->SetCustomizable(inCustomizable);
    }

    oldpack::VPlugIn& fArea;
    bool fIsLocked = false;
    std::vector<oldpack::VDockBar*> fHidden; // by the lock
};

int32_t GetToolBarNumber(int32_t inResource); // the number of a tool bar, from 0; -1 for another bar
