// An engine with its history, and its text as one can read it: "|" is a return, "<8=24>" a property, "[24004]" an
// object.
#pragma once

#include "text/xVergoEngine.h"
#include "text/xVergoTextOwner.h"

#include <string>

class TextSample : public xVergoTextOwner {
public:
    explicit TextSample(std::string_view inText = {});

    static std::u16string Parse(std::string_view inText);
    std::string Describe() const;

    void VersionChanged() override { modified++; }
    void ShowAlert(xVergoAlert inAlert) override { alert = inAlert; }

    int32_t modified = 0, alert = 0;
    xVergoUndo undo{*this};
    xVergoEngine engine{*this, &undo};
};
