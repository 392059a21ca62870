// The ruler beside the pages of a document view: the page with the caret, and where the text that is edited begins and
// ends on it, which can be dragged.
#pragma once

#include "view/xVergoRuler.h"

class xVergoVRuler : public xVergoRuler {
public:
    xVergoVRuler(oldpack::VView* inParent, xVergoFrame& ioView) : xVergoRuler(inParent, ioView) {}

    void Draw(oldpack::VPainter& ioPainter) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    void AdjustCursor(const oldpack::VPoint& inPoint) override;

private:
    struct Shown {
        int32_t page;
        xVergoAreaNumber area;
        bool operator==(const Shown&) const = default;
    };
    Shown GetShown() const;
    void DocumentChanged(const xVergoDocumentChange& inChange) override;

    // Along the ruler, as the mouse would have them now: the page, and the two marks of the text on it.
    struct MarkPositions {
        double page, pageEnd;
        std::array<double, 2> marks;
    };
    MarkPositions GetMarkPositions(const Shown& inShown) const;
    std::optional<size_t> FindMark(const oldpack::VPoint& inPoint, const Shown& inShown,
                                   const MarkPositions& inPlaces) const;

    Shown fShown{}; // since the last change, whatever has happened meanwhile
};
