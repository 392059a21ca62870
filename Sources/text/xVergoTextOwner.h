// What a text asks of the document around it. The answers here will do for a text that stands alone.
#pragma once

#include "core/VValue.h"
#include "text/xVergoResources.h"

#include <memory>
#include <span>
#include <string>
#include <vector>

class xVergoEngine;

// A field or variable of the host whose value a text shows.
class xVergoExpression {
public:
    virtual ~xVergoExpression() = default;
    virtual std::unique_ptr<oldpack::VValue> GetValue() const = 0; // now; null when there is none
    virtual std::u16string GetLabel() const = 0; // its name, then its display formats, with colons between them
    virtual std::vector<uint8_t> Save() const = 0;
};

class xVergoTextOwner {
public:
    virtual ~xVergoTextOwner() = default;

    // An expression from its saved form, in the order of a document that was written little-endian when inSwapped.
    virtual std::unique_ptr<xVergoExpression> LoadExpression(std::span<const uint8_t> inSaved, bool inSwapped) {
        return nullptr;
    }
    // The number of the page on which a place of a text stands, or how many pages there are.
    virtual int32_t GetPageNumber(const xVergoEngine& inText, int32_t inPosition, bool inCount) const { return 1; }

    virtual void VersionChanged() {} // another one, or one from before: the history's stamp tells which
    virtual void ShowAlert(xVergoAlert inAlert) {}

    virtual xVergoEngine* GetCurrentText() { return nullptr; }
    // Around what undo changes in one text: goes to where that was done, and lays it out afterwards.
    virtual void BeginUndo(xVergoEngine& ioPlace) {}
    virtual void EndUndo(xVergoEngine& ioText) {}
};
