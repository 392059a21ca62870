// The lines around paragraphs, and the rules of bar tabs, in pixels.
#pragma once

#include "graphics/VRect.h"
#include "text/xVergoProperties.h"

namespace oldpack {
class VPainter;
}

// The part of a paragraph's background and frame that lies on one line of it.
void DrawParagraphBox(oldpack::VPainter& ioPainter, const xVergoProperties& inParagraph, uint16_t inLineFlags,
                      const oldpack::VRect& inBox);

// The rule that a bar tab draws through a line.
void DrawBarRule(oldpack::VPainter& ioPainter, const xVergoProperties& inParagraph, uint16_t inLineFlags, int32_t inX,
                 int32_t inTop, int32_t inHeight);
