// The looks that new tables can have. They are resources of the plug-in (see Resources/Tables.txt).
#pragma once

#include "dialogs/xVergoFormatDialog.h"
#include "text/xVergoTabs.h"

struct xVergoTableTemplate {
    // What each list of settings is for; of two that give the same, the later one holds.
    enum Part : uint8_t {
        kEveryLine,
        kEvenLines,
        kEveryColumn,
        kEvenColumns,
        kFirstLine,
        kLastLine,
        kFirstColumn,
        kLastColumn,
        kParts
    };

    oldpack::VText name;
    bool hasRules;             // between columns
    xVergoTab::Kind alignment; // of columns
    std::array<std::vector<xVergoSetting>, kParts> settings;
};

std::vector<xVergoTableTemplate> ReadTableTemplates(); // by their numbers
