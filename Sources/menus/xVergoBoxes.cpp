#include "menus/xVergoBoxes.h"

#include "Platform/desktop/TypedNumber.h"
#include "document/xVergoDocumentProperties.h"
#include "document/xVergoEditing.h"
#include "menus/xVergoMenuCommands.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

static int32_t TakeStyleSheet(xVergoDocument& ioDocument, const VString& inName) {
    for (const int16_t id : ioDocument.GetStyleSheets().GetStyleSheetList()) {
        VStr<255> name;
        ioDocument.GetStyleSheets().GetStyleSheetName(id, name, true);
        if (name.CompareTo(inName) == 0) return ApplyStyleSheet(ioDocument, id);
    }
    return kNotRun;
}

static int32_t TakeSize(xVergoDocument& ioDocument, const VString& inValue) {
    const std::optional<int32_t> size = ReadFontSize(inValue);
    return size ? ApplyProperty(ioDocument, PROP_SIZE, *size) : int32_t(kNotRun);
}

static int32_t TakeZoom(xVergoDocument& ioDocument, const VString& inValue) {
    constexpr double smallest = 25, largest = 500;
    const double zoom = platform::ReadTypedNumber(inValue.CreateCFString(), u"0 %").value_or(0);
    if (zoom <= 0) return kNotRun;
    return SetOption(ioDocument, xVergoOption::kZoom, int16_t(std::lround(std::clamp(zoom, smallest, largest))),
                     VText());
}

int32_t TakeBoxValue(xVergoDocument& ioDocument, int32_t inCommand, const VString& inValue) {
    switch (inCommand) {
    case xVergoCommandNumber::kStyleSheet: return TakeStyleSheet(ioDocument, inValue);
    case xVergoCommandNumber::kFont:
        if (inValue.IsEmpty()) return kNotRun;
        return ApplyProperty(ioDocument, PROP_FONT, ioDocument.GetFonts().GetFontNumber(inValue));
    case xVergoCommandNumber::kSize: return TakeSize(ioDocument, inValue);
    case xVergoCommandNumber::kZoom: return TakeZoom(ioDocument, inValue);
    default: return kNotRun;
    }
}
