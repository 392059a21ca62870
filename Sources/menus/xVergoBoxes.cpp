#include "menus/xVergoBoxes.h"

#include "document/xVergoDocumentProperties.h"
#include "document/xVergoEditing.h"
#include "menus/xVergoMenuCommands.h"

#include <algorithm>

using namespace oldpack;

static int32_t TakeStyleSheet(xVergoDocument& ioDocument, const VString& inName) {
    for (const int16_t id : ioDocument.GetStyleSheets().GetStyleSheetList()) {
        VStr<255> name;
        ioDocument.GetStyleSheets().GetStyleSheetName(id, name, true);
        if (name.CompareTo(inName) == 0) return ApplyStyleSheet(ioDocument, id);
    }
    return kNotRun;
}

int32_t TakeBoxValue(xVergoDocument& ioDocument, int32_t inCommand, const VString& inValue) {
    constexpr int32_t largestSize = 255, smallestZoom = 25, largestZoom = 500;
    const int32_t number = inValue.GetLong();
    switch (inCommand) {
    case xVergoCommandNumber::kStyleSheet: return TakeStyleSheet(ioDocument, inValue);
    case xVergoCommandNumber::kFont:
        if (inValue.IsEmpty()) return kNotRun;
        return ApplyProperty(ioDocument, PROP_FONT, ioDocument.GetFonts().GetFontNumber(inValue));
    case xVergoCommandNumber::kSize:
        return number < 1 ? int32_t(kNotRun) : ApplyProperty(ioDocument, PROP_SIZE, std::min(number, largestSize));
    case xVergoCommandNumber::kZoom:
        if (number < 1) return kNotRun;
        return SetOption(ioDocument, xVergoOption::kZoom, int16_t(std::clamp(number, smallestZoom, largestZoom)),
                         VText());
    default: return kNotRun;
    }
}
