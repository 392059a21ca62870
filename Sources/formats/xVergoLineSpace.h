// Texts here have no space around paragraphs and no height of rows: the spacing of their lines gives both, about.
#pragma once

#include "text/xVergoProperties.h"

int32_t GetUsualLineHeight(const xVergoProperties& inLook); // in points, as most fonts have it

// Shares out the space, in twips, among the lines of a paragraph.
void AddLineSpace(xVergoProperties& ioParagraph, const xVergoProperties& inLook, int32_t inSpace, int64_t inLines);
