// The bars around a document: a menu tool bar, four tool bars, which are counted from 0, and a status bar.
#pragma once

#include "core/VProgressCallBack.h"
#include <cstdint>

class xVergoBars {
public:
    virtual ~xVergoBars() = default;

    static constexpr int32_t kMenuToolBar = -1, kStatusBar = -2;
    virtual void ShowBar(int32_t inBar, bool inShow) {}
    virtual bool IsBarShown(int32_t inBar) const { return false; }

    // Progress in the status bar: a message of the plug-in's list, and a total. The answer is told how much of that is
    // done; it is null without the bar.
    virtual oldpack::VProgressCallBack NewProgress(int32_t inMessage, int32_t inTotal) { return nullptr; }
};
