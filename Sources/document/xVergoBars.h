// The bars around a document: a menu tool bar, four tool bars, which are counted from 0, and a status bar.
#pragma once

#include "core/VProgressCallBack.h"
#include "text/xVergoResources.h"
#include <cstdint>

class xVergoBars {
public:
    virtual ~xVergoBars() = default;

    virtual void ShowStatusBar(bool inShow) {}
    virtual bool IsStatusBarShown() const { return false; }
    virtual void ShowMenuToolBar(bool inShow) {}
    virtual bool IsMenuToolBarShown() const { return false; }
    virtual void ShowToolBar(int32_t inBar, bool inShow) {}
    virtual bool GetToolBarState(int32_t inBar) const { return false; } // whether it is shown

    // Progress in the status bar: how much of the total is done is told to the answer, which is null without the bar.
    virtual oldpack::VProgressCallBack NewProgress(xVergoProgressText inText, int32_t inTotal) { return nullptr; }
};
