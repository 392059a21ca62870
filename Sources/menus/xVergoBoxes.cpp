/*
 * Applies to the document what a tool bar box holds as text. Each kind of box has its own way to
 * read the text, and the result goes on as a style sheet, a property or an option. Text that
 * cannot be read ends in kNotRun before anything is applied.
 */
#include "menus/xVergoBoxes.h"

#include "Platform/desktop/TypedNumber.h"
#include "document/xVergoDocumentProperties.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

static int32_t TakeStyleSheet(const xVergoMenuTarget& inTarget, const VString& inName) {
    xVergoDocument& document = inTarget.document;
    VArrayString names;
    document.GetStyleSheets().GetStyleSheetNames(names, true);
    int16_t id;
    // Names and ids are matched by their place, counted from 1, so both lists must have the same
    // order. The loop ends at the first place without an id.
    for (int32_t i = 1; document.GetStyleSheets().GetStyleSheetId(i, id); i++)
        if (names.GetStringRef(i)->CompareTo(inName) == 0) return ApplyStyleSheet(document, id, inTarget.asker);
    return kNotRun;
}

static int32_t TakeSize(xVergoDocument& ioDocument, const VString& inValue) {
    const std::optional<int32_t> size = ReadFontSize(inValue);
    return size ? ApplyProperty(ioDocument, PROP_SIZE, *size) : int32_t(kNotRun);
}

static int32_t TakeZoom(xVergoDocument& ioDocument, const VString& inValue) {
    constexpr double smallest = 25, largest = 500;
    // Unreadable text becomes 0 and is refused together with zero and negative numbers. Other
    // values are brought into range: 10 gives 25, and 1000 gives 500. Clamping comes before the
    // cast, so the result fits into int16_t.
    const double zoom = platform::ReadTypedNumber(inValue.CreateCFString(), u"0 %").value_or(0);
    if (zoom <= 0) return kNotRun;
    return SetOption(ioDocument, xVergoOption::kZoom, int16_t(std::lround(std::clamp(zoom, smallest, largest))),
                     VText());
}

int32_t TakeBoxValue(const xVergoMenuTarget& inTarget, int32_t inCommand, const VString& inValue) {
    xVergoDocument& document = inTarget.document;
    switch (inCommand) {
    case xVergoCommandNumber::kStyleSheet: return TakeStyleSheet(inTarget, inValue);
    case xVergoCommandNumber::kFont:
        if (inValue.IsEmpty()) return kNotRun;
        return ApplyProperty(document, PROP_FONT, document.GetFonts().GetFontNumber(inValue));
    case xVergoCommandNumber::kSize: return TakeSize(document, inValue);
    case xVergoCommandNumber::kZoom: return TakeZoom(document, inValue);
    default: return kNotRun;
    }
}
