// Marks that stand for what can't be seen on paper: spaces, tabs, ends of paragraphs and pages. Places are pixels,
// sizes grow with the zoom.
#pragma once

#include "graphics/VRect.h"

#include <string_view>

namespace oldpack {
class VPainter;
}

void DrawSpaceMark(oldpack::VPainter& ioPainter, double inX, double inY, double inSize); // about its middle
void DrawTabMark(oldpack::VPainter& ioPainter, double inX, double inY, double inUnit, bool inToLeft);
void DrawSoftHyphenMark(oldpack::VPainter& ioPainter, int32_t inX, int32_t inTop, int32_t inHeight, double inWidth);

double GetReturnMarkWidth(oldpack::VPainter& ioPainter, double inSize);
void DrawReturnMark(oldpack::VPainter& ioPainter, double inX, double inBaseline, double inSize);

void DrawPicturePlaceholder(oldpack::VPainter& ioPainter, const oldpack::VRect& inBox); // while pictures aren't shown

// A line across a box, with a label in its middle when there is room.
void DrawBreakMark(oldpack::VPainter& ioPainter, const oldpack::VRect& inBox, bool inPageBreak, double inZoom);
