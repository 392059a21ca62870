// What margins and indents of a document may be, in points. Rulers multiply by their zoom.
#pragma once

#include "document/xVergoDocument.h"

enum class xVergoMargin : uint8_t {
    kLeft,
    kRight,
    kTop,
    kBottom,
    kHeaderTop,
    kHeaderBodyTop,
    kFooterBodyBottom,
    kFooterBottom,
};
xVergoRange GetMarginRange(const xVergoDocument& inDocument, xVergoMargin inMargin, bool inFirstPage = false);

// Of the selected paragraphs, or of one with the properties given.
xVergoRange GetIndentRange(const xVergoDocument& inDocument, int32_t inID,
                           const xVergoProperties* inProperties = nullptr);
