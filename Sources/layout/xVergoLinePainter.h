// Draws lines on a painter, in a view, on paper and in pictures alike.
#pragma once

#include "layout/xVergoLineLayout.h"

#include <functional>

namespace oldpack {
class VPainter;
class VPicture;
} // namespace oldpack

// How lines are to be drawn.
struct xVergoLineStyle {
    double zoom = 1;
    bool printing = false;                        // no marks, no selection
    bool selectionImage = false;                  // nothing but what is selected
    int32_t selectionStart = 0, selectionEnd = 0; // characters of this text; equal: nothing is selected
    bool hasFocus = false;                        // the selection's colour
    bool startsColumn = false;                    // or a page: no line stands above
    int32_t dropPosition = -1;                    // where a mark for dropped text stands; -1: nowhere
    // Told where a picture stands that is the whole selection.
    std::function<void(const oldpack::VRect&)> pictureSelected;
};

class xVergoLinePainter {
public:
    xVergoLinePainter(oldpack::VPainter& ioPainter, const xVergoLayoutSettings& inSettings,
                      const xVergoLineStyle& inStyle)
        : fPainter(ioPainter), fSettings(inSettings), fStyle(inStyle) {}

    // The left edge of the text area and the top of the line, in pixels.
    void DrawLine(xVergoEngine& inText, const xVergoLinePlace& inPlace, const xVergoPageNumbers& inPages, double inX,
                  double inY);

private:
    oldpack::VPainter& fPainter;
    const xVergoLayoutSettings& fSettings;
    const xVergoLineStyle& fStyle;
};
