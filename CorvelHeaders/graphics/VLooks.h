// The looks there are. Each builds on the one before: it draws some elements in its own way and leaves the others.
#pragma once

#include "graphics/VIcon.h"
#include "graphics/VLook.h"

#include <map>
#include <string>

namespace oldpack {

// An element on its way to a painter: its box, and the strokes that looks are made of. Places are measured from the
// box's top left corner, colours are the look's indexes.
struct VElement {
    VElement Part(int32_t inLeft, int32_t inTop, int32_t inWidth, int32_t inHeight) const;
    VElement Inset(int32_t inBy) const { return Part(inBy, inBy, width - 2 * inBy, height - 2 * inBy); }
    bool Is(std::initializer_list<int32_t> inStates) const;
    bool IsDisabled() const { return Is({kDisabledState, kDisabledOnState, kDisabledMixedState}); }

    void Fill(int32_t inColor) const;
    void FillDotted(int32_t inColor, int32_t inBack) const;
    void Frame(int32_t inColor) const;
    void Line(int32_t inColor, int32_t inX1, int32_t inY1, int32_t inX2, int32_t inY2) const; // both ends included
    void TopLeftEdge(int32_t inColor, int32_t inInset = 0) const;
    void BottomRightEdge(int32_t inColor, int32_t inInset = 0) const;
    void Edges(int32_t inTopLeft, int32_t inBottomRight, int32_t inInset = 0) const;

    void Label(int32_t inColor, int32_t inAlign, bool inOneLine = false) const;
    void LabelOrEmbossed(int32_t inColor, int32_t inAlign) const; // embossed when disabled

    VPainter& painter;
    const VLookHandler& look;
    int32_t state;
    int32_t left, top, width, height;
    const VString* label;
    intptr_t info;
};

class VMacLookHandler : public VLookHandler {
public:
    bool DrawElement(VPainter& ioPainter, int32_t inElement, int32_t inState, int32_t inLeft, int32_t inTop,
                     int32_t inWidth, int32_t inHeight, const VString* inLabel, intptr_t inInfo) override;
    uint32_t GetColor(int32_t inIndex) const override;
    bool GetFont(int16_t inKind, VLookFont& outFont) const override;
    int32_t GetMetric(int32_t inCode) const override;

protected:
    enum class Edge { kNone, kRaised, kSunken };

    virtual void Draw(int32_t inElement, const VElement& inBox);
    virtual void DrawArrow(int32_t inElement, const VElement& inBox);
    // Draws the edge of a tool button and answers where its label goes.
    virtual VElement DrawToolEdge(int32_t inElement, const VElement& inBox, Edge inEdge);

    void DrawToolButton(int32_t inElement, const VElement& inBox);
    void DrawToolLabel(const VElement& inBox);
    void DrawMenuLabel(int32_t inElement, const VElement& inBox, int32_t inAlign);
    // The button's picture of the state, whose name begins with inKind, and its label.
    void DrawCheckIcon(const char* inKind, const VElement& inBox);
    void DrawIcon(VIcon& ioIcon, const VElement& inBox, int32_t inX, int32_t inY);
    VIcon& GetIcon(const std::string& inName);
    static Edge GetToolEdge(int32_t inState, bool inAlways);

private:
    std::map<std::string, VIcon> fIcons; // loaded when first needed
};

class VWinLookHandler : public VMacLookHandler {
public:
    uint32_t GetColor(int32_t inIndex) const override;
    bool GetFont(int16_t inKind, VLookFont& outFont) const override;
    int32_t GetMetric(int32_t inCode) const override;

protected:
    void Draw(int32_t inElement, const VElement& inBox) override;
    VElement DrawToolEdge(int32_t inElement, const VElement& inBox, Edge inEdge) override;
    void DrawArrow(int32_t inElement, const VElement& inBox) override;
    void DrawListHeader(const VElement& inBox);
};

// Grey bevels, with strong parts in the theme's accent colours.
class VCopLookHandler : public VMacLookHandler {
public:
    uint32_t GetColor(int32_t inIndex) const override;
    bool GetFont(int16_t inKind, VLookFont& outFont) const override;
    int32_t GetMetric(int32_t inCode) const override;

protected:
    void Draw(int32_t inElement, const VElement& inBox) override;
    VElement DrawToolEdge(int32_t inElement, const VElement& inBox, Edge inEdge) override;
    void DrawArrow(int32_t inElement, const VElement& inBox) override;
    void DrawDropDownArrow(const VElement& inBox);
};

// The desktop's theme; what it has no drawing of is left to the accent colours.
class VMacThemeLookHandler : public VCopLookHandler {
public:
    uint32_t GetColor(int32_t inIndex) const override;
    bool GetFont(int16_t inKind, VLookFont& outFont) const override;
    int32_t GetMetric(int32_t inCode) const override;

protected:
    void Draw(int32_t inElement, const VElement& inBox) override;

private:
    void DrawMenuText(int32_t inElement, const VElement& inBox, int32_t inAlign);
};

} // namespace oldpack
