// The ruler above a document view: page, columns and margins, and the indents and tab stops of the selection. All of
// them can be dragged; a click in the text's width makes a tab stop, and pulling one off the ruler removes it.
#pragma once

#include "view/xVergoRuler.h"
#include "view/xVergoRulerIcons.h"

class xVergoHRuler : public xVergoRuler {
public:
    xVergoHRuler(oldpack::VView* inParent, xVergoFrame& ioView) : xVergoRuler(inParent, ioView) {}

    void Draw(oldpack::VPainter& ioPainter) override;
    bool MouseDown(oldpack::VClic& ioClick) override;
    void AdjustCursor(const oldpack::VPoint& inPoint) override;

private:
    enum Mark : int32_t {
        kLeftIndent,   // alone: the first line stays
        kLeftAndFirst, // both
        kFirstIndent,  // counted from the left one
        kRightIndent,  // counted from the right
        kLeftMargin,
        kRightMargin,
        kHalfColumnSpacing, // its edges move away from each other
        kTabs,              // and those behind it: the first tab stop
    };

    // What it shows.
    struct Shown {
        int32_t page = 0, column = 0;
        bool isBody = true;
        std::array<int32_t, 3> indents{}; // left, first, right
        std::array<bool, 3> isMixed{};
        bool isMirrored = false; // they and the tab stops count from the other side
        xVergoTabs tabs;
        bool tabsAreMixed = false;
        bool operator==(const Shown&) const = default;
    };
    Shown GetShown() const;
    void DocumentChanged(const xVergoDocumentChange& inChange) override;

    // Places along the ruler, as the mouse would have them now.
    struct Places {
        xVergoDocParams params;
        double page = 0, pageEnd = 0, text = 0, textEnd = 0, column = 0, columnEnd = 0;
        std::vector<std::pair<double, double>> gaps; // between columns

        // Points from the side at which lines begin, and from the other.
        bool isMirrored = false;
        double FromStart(double inPoints) const {
            return isMirrored ? columnEnd - inPoints * params.zoom : column + inPoints * params.zoom;
        }
        double FromEnd(double inPoints) const {
            return isMirrored ? column + inPoints * params.zoom : columnEnd - inPoints * params.zoom;
        }
        int32_t GetDirection() const { return isMirrored ? -1 : 1; }
    };
    Places GetPlaces(const Shown& inShown) const;
    double GetStart() const; // where pages begin

    void DrawBands(oldpack::VPainter& ioPainter, const Places& inPlaces) const;
    void DrawIndents(oldpack::VPainter& ioPainter, const Shown& inShown, const Places& inPlaces);
    void DrawTabs(oldpack::VPainter& ioPainter, const Shown& inShown, const Places& inPlaces);

    struct Found {
        Mark mark;
        double place;
    };
    std::optional<Found> FindIndent(const oldpack::VPoint& inPoint, const Shown& inShown, const Places& inPlaces) const;
    std::optional<Found> FindEdge(const oldpack::VPoint& inPoint, const Shown& inShown, const Places& inPlaces) const;
    void MoveIndent(const oldpack::VClic& inClick, const Found& inFound, const Shown& inShown, const Places& inPlaces);
    void MoveMargin(const oldpack::VClic& inClick, const Found& inFound, const Shown& inShown);
    void MoveGap(const oldpack::VClic& inClick, const Found& inFound, const Places& inPlaces);
    void MoveTab(const oldpack::VClic& inClick, const Shown& inShown, const Places& inPlaces);

    Shown fShown; // since the last change, whatever has happened meanwhile
    xVergoRulerIcons fIcons;
};
