// All characters of the Basic Multilingual Plane in a grid, block by block, or those of the font of symbols. A listener
// hears which one was chosen.
#pragma once

#include "core/VString.h"
#include "views/VScrolledView.h"

#include <algorithm>
#include <span>

// The characters of the grid stand in these, in order; the form vgSpecialChar has their names.
struct xVergoCharacterBlock {
    oldpack::UniChar first, last;
};
extern const std::span<const xVergoCharacterBlock> kCharacterBlocks;
int32_t FindCharacterBlock(oldpack::UniChar inCharacter); // -1 for none

class xVergoCharacterListener {
public:
    virtual ~xVergoCharacterListener() = default;
    virtual void ShowCharacter(oldpack::UniChar inCharacter) = 0; // it is the current one now
    virtual void CollectCharacter(oldpack::UniChar inCharacter) = 0;
    virtual void DropLastCharacter() = 0;
    virtual void Done() = 0; // a double click
};

class xVergoCharDisplayer : public oldpack::VScrolledView {
public:
    xVergoCharDisplayer(oldpack::VView* inParent, xVergoCharacterListener& inListener, const oldpack::VString& inFont,
                        oldpack::UniChar inCurrent, bool inSymbols);

    void SetFontName(const oldpack::VString& inName);
    void GoToChar(oldpack::UniChar inCharacter); // into the top row

    void Draw(oldpack::VPainter& ioPainter) override;
    void SetSize(int32_t inWidth, int32_t inHeight, oldpack::VRedraw inRedraw) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    KeyAnswer KeyDown(oldpack::VKeySwitch& ioKey) override;

private:
    static constexpr int32_t kCell = 24;

    int32_t GetColumns() const { return std::max((GetWidth() - 1) / kCell, 1); }
    int32_t GetCount() const;
    oldpack::UniChar GetCharacter(int32_t inIndex) const;
    int32_t GetIndex(oldpack::UniChar inCharacter) const;
    oldpack::VPoint GetCell(int32_t inIndex) const {
        return {inIndex % GetColumns() * kCell, inIndex / GetColumns() * kCell};
    }
    void Select(int32_t inIndex);
    void DrawCharacter(oldpack::VPainter& ioPainter, int32_t inIndex) const;

    xVergoCharacterListener& fListener;
    oldpack::VStr<255> fFont;
    const bool fSymbols;
    int32_t fCurrent;
};
