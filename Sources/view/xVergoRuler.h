// What the two rulers of a document view share: the scale, and marks that the mouse moves. They count in points of the
// document from where its pages begin, and follow the document by themselves.
#pragma once

#include "document/xVergoDocument.h"
#include "views/VFrame.h"

class xVergoFrame;

class xVergoRuler : public oldpack::VFrame, protected xVergoView {
public:
    static constexpr int32_t kThickness = 24;

    xVergoRuler(oldpack::VView* inParent, xVergoFrame& ioView);
    ~xVergoRuler() override;

    // The mark under the mouse while it moves. Each ruler has numbers of its own for its marks.
    struct Drag {
        int32_t mark, value;    // in points
        bool isRemoved = false; // pulled off the ruler
        bool operator==(const Drag&) const = default;
    };
    void SetDragMark(const std::optional<Drag>& inDrag);

protected:
    static constexpr int32_t kBandStart = 4, kBandSize = 16; // across the ruler

    // Numbers on both sides of a zero, between two places; all in pixels along the ruler.
    void DrawGraduations(oldpack::VPainter& ioPainter, bool inDown, double inZero, int32_t inFrom, int32_t inTo) const;

    // Lets the mouse move a mark. Answers where it was left; nothing when the ruler has gone meanwhile.
    struct Move {
        Drag start;
        int32_t least, most;
        double place;          // where it stands along the ruler
        int32_t direction = 1; // -1: the value grows towards the ruler's start
        bool isDown = false;   // the ruler is
        bool comesOff = false; // when it is pulled away from the ruler
        bool hasGuide = true;  // a line in the document goes with it
    };
    std::optional<Drag> TrackMark(const oldpack::VClic& inClick, const Move& inMove);
    void ChangePage(const std::function<void(xVergoDocParams&)>& inChange);
    void PageSetupChanged(); // or paragraphs, by the user: tells the host, which may close the area
    const std::optional<Drag>& GetDragMark() const { return fDrag; }

    xVergoFrame& fView;
    xVergoDocument& fDocument;

private:
    friend class xVergoRulerDragger;

    std::optional<Drag> fDrag;
};

// The nearest place that has a name in the user's unit: quarters of a centimetre, eighths of an inch, tens of points.
int32_t SnapToUnit(double inPoints, int32_t inUnit);
