// Headers and footers as other formats have them.
#pragma once

#include "document/xVergoDocument.h"

// Footers are placed by their last line. From there to the paper's end, for the highest.
int32_t GetFooterDistance(const xVergoDocument& inDocument);

// Is there any page for it? Left and first pages may have the texts of all others.
bool IsUsed(const xVergoDocParams& inParams, xVergoAreaNumber inNumber);

// A text that isn't shown is kept.
bool IsShown(const xVergoDocParams& inParams, xVergoAreaNumber inNumber);
