// The numbered properties of a document, and those of its text in the units of the host's language.
#include "document/xVergoDocumentProperties.h"

#include "document/xVergoEditing.h"
#include "document/xVergoGeometry.h"
#include "document/xVergoPrintSettings.h"
#include "document/xVergoRanges.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>
#include <variant>

using namespace oldpack;

static bool IsWithin(double inValue, double inMin, double inMax) { return inValue >= inMin && inValue <= inMax; }

// What users see of a range's ends is rounded, perhaps outwards.
static bool ConvertLength(const xVergoDocParams& inParams, double inValue, const xVergoRange& inRange,
                          int32_t& outPoints) {
    if (!IsWithin(inValue, inParams.FromPoints(inRange.min), inParams.FromPoints(inRange.max))) return false;
    outPoints = std::max(inRange.min, std::min(inRange.max, inParams.ConvertToPoints(inValue)));
    return true;
}

// ---- Properties of the document ----

namespace {

using P = xVergoDocParams;

struct Property {
    enum Form : uint8_t { kNumber, kLength, kColor };
    enum Effect : uint8_t { kLook, kPages, kLines }; // what has to be done anew

    int32_t id;
    std::variant<bool P::*, int16_t P::*, uint16_t P::*, int32_t P::*, uint32_t P::*> field;
    Effect effect = kLook;
    Form form = kNumber;
    int32_t min = 0, max = 1; // but for lengths
};

constexpr int32_t kPaperWidth = 37, kPaperHeight = 38;

constexpr Property kProperties[] = {
    {0, &P::firstPageNumber, Property::kLook, Property::kNumber, 1, 3000},
    {1, &P::viewMode},
    {2, &P::marginsShown},
    {3, &P::framesShown},
    {4, &P::hasHeader},
    {5, &P::hasFooter},
    {6, &P::picturesShown},
    {7, &P::horizontalBarShown},
    {8, &P::verticalBarShown},
    {15, &P::invisiblesShown},
    {16, &P::referencesShown},
    {17, &P::columnSeparator},
    {18, &P::firstPageSpecial, Property::kPages},
    {19, &P::leftRightDifferent},
    {20, &P::widowControl, Property::kPages},
    {21, &P::unit, Property::kLines, Property::kNumber, 0, 2},
    {22, &P::defaultTab, Property::kLines, Property::kLength},
    {23, &P::language, Property::kLook, Property::kNumber, 0, UINT16_MAX},
    {24, &P::columnCount, Property::kLines, Property::kNumber, 1, P::kMaxColumns},
    {25, &P::columnSpacing, Property::kLines, Property::kLength},
    {26, &P::binding, Property::kLines, Property::kLength},
    {27, &P::facingPages},
    {28, &P::firstPageRight},
    {29, &P::leftMargin, Property::kLines, Property::kLength},
    {30, &P::rightMargin, Property::kLines, Property::kLength},
    {31, &P::topMargin, Property::kPages, Property::kLength},
    {32, &P::bottomMargin, Property::kPages, Property::kLength},
    {33, &P::headerTopMargin, Property::kLook, Property::kLength},
    {34, &P::headerBodyTop, Property::kLook, Property::kLength},
    {35, &P::footerBodyBottom, Property::kLook, Property::kLength},
    {36, &P::footerBottomMargin, Property::kLook, Property::kLength},
    {45, &P::horizontalSplitShown},
    {46, &P::verticalSplitShown},
    {47, &P::linkColor1, Property::kLook, Property::kColor, 0, 0xFFFFFF},
    {48, &P::linkColor2, Property::kLook, Property::kColor, 0, 0xFFFFFF},
    {50, &P::firstHasHeader},
    {51, &P::firstHasFooter},
    {52, &P::firstTopMargin, Property::kPages, Property::kLength},
    {53, &P::firstBottomMargin, Property::kPages, Property::kLength},
    {54, &P::firstHeaderTopMargin, Property::kLook, Property::kLength},
    {55, &P::firstHeaderBodyTop, Property::kLook, Property::kLength},
    {56, &P::firstFooterBodyBottom, Property::kLook, Property::kLength},
    {57, &P::firstFooterBottomMargin, Property::kLook, Property::kLength},
};

} // namespace

static const Property* FindProperty(int32_t inID) {
    const auto* found = std::ranges::find(kProperties, inID, &Property::id);
    return found == std::end(kProperties) ? nullptr : found;
}

static int32_t GetBar(int32_t inID) {
    return inID == 9 ? xVergoOwner::kStatusBar : inID == 10 ? xVergoOwner::kMenuToolBar : inID - 11;
}

static double GetOtherProperty(const xVergoDocument& inDocument, int32_t inID) {
    const xVergoDocParams& params = inDocument.GetParams();
    const VRect& printable = inDocument.GetPrintableRect();
    const xVergoOwner* owner = inDocument.GetOwner();
    if (inID < kPaperWidth) return owner && owner->IsBarShown(GetBar(inID));
    switch (inID) {
    case kPaperWidth: return params.FromPoints(params.paperRect.width);
    case kPaperHeight: return params.FromPoints(params.paperRect.height);
    case 39: return params.FromPoints(printable.left);
    case 40: return params.FromPoints(printable.top);
    case 41: return params.FromPoints(printable.width);
    case 42: return params.FromPoints(printable.height);
    case 43: return inDocument.GetEngine().GetDataSize() * 2.0;
    case 44: return double(inDocument.GetUndo().GetBytesInUse());
    case 49: return owner && owner->HasBackground();
    case 58: return !params.printerMetrics;
    default: return params.FromPoints(GetAreaTextWidth(inDocument, kBody));
    }
}

int32_t GetDocumentProperty(const xVergoDocument& inDocument, int32_t inID, double& outValue) {
    outValue = 0;
    if (inID < 0 || inID > 59) return kBadDocumentProperty;
    const Property* property = FindProperty(inID);
    if (!property) {
        outValue = GetOtherProperty(inDocument, inID);
        return kDone;
    }
    const xVergoDocParams& params = inDocument.GetParams();
    const auto value = std::visit([&](auto field) { return int32_t(params.*field); }, property->field);
    outValue = property->form == Property::kLength  ? params.FromPoints(value)
               : property->form == Property::kColor ? SwapColor(value)
                                                    : value;
    return kDone;
}

static xVergoRange GetLengthRange(const xVergoDocument& inDocument, int32_t inID) {
    constexpr int32_t defaultTab = 22, columnSpacing = 25, binding = 26, leftMargin = 29, firstTopMargin = 52;
    const xVergoDocParams& params = inDocument.GetParams();
    if (inID == defaultTab) return {1, GetAreaTextWidth(inDocument, inDocument.GetCurrentArea().number)};
    if (inID >= firstTopMargin)
        return GetMarginRange(inDocument, xVergoMargin(inID - firstTopMargin + int32_t(xVergoMargin::kTop)), true);
    if (inID >= leftMargin) return GetMarginRange(inDocument, xVergoMargin(inID - leftMargin));
    xVergoRange range;
    if (inID == columnSpacing)
        params.GetColumnSpacingRange(GetMaxIndentation(inDocument.GetText(kBody)), range.min, range.max);
    if (inID == binding) params.GetBindingRange(params.paperRect.width, range.min, range.max);
    return range;
}

// What the area around the document shows of a property.
static void ShowProperty(xVergoDocument& ioDocument, int32_t inID) {
    const xVergoDocParams& params = ioDocument.GetParams();
    switch (inID) {
    case 1: return ioDocument.SetDisplayMode(xVergoDocParams::ViewMode(params.viewMode));
    case 2: return ioDocument.ShowRulers(params.marginsShown, true);
    case 7:
    case 8:
        for (xVergoView* view : ioDocument.GetViews())
            view->ShowScrollBars(params.horizontalBarShown, params.verticalBarShown);
        return;
    case 16: return SetObjectDisplayModeAllAreas(ioDocument, params.referencesShown);
    case 23:
        if (ioDocument.GetOptions().spellAsTyped) CheckAllSpelling(ioDocument);
        return;
    case 18:
    case 19: return ioDocument.SelectBodyArea();
    case 45:
    case 46:
        for (xVergoView* view : ioDocument.GetViews())
            view->ShowSplitAreas(params.horizontalSplitShown, params.verticalSplitShown);
    }
}

static int32_t SetPaper(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    VRect& paper = ioDocument.GetParams().paperRect;
    int32_t& length = inID == kPaperWidth ? paper.width : paper.height;
    if (!ConvertLength(ioDocument.GetParams(), inValue, {1, P::kMaxLength}, length)) return kBadDocumentValue;
    ioDocument.SetModified(true);
    ioDocument.GetPrintableRect() = {0, 0, paper.width, paper.height};
    ioDocument.UpdateMeasuring();
    return kDone;
}

static int32_t SetOtherProperty(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    if (inID < 0 || inID > 59 || (inID >= 39 && inID <= 44)) return kBadDocumentProperty;
    if (inID == 59) return kDone;
    if (inID == kPaperWidth || inID == kPaperHeight) return SetPaper(ioDocument, inID, inValue);
    if (!IsWithin(inValue, 0, 1)) return kBadDocumentValue;
    const bool on = inValue != 0;
    xVergoOwner* owner = ioDocument.GetOwner();
    if (inID == 58) {
        if (SetPrinterMetrics(ioDocument, !on)) ioDocument.SetModified(true);
    } else if (owner && inID == 49)
        owner->SetBackground(on);
    else if (owner && (!on || inID == 9 || owner->IsEnterable()))
        owner->ShowBar(GetBar(inID), on, true);
    return kDone;
}

int32_t SetDocumentProperty(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    const Property* property = FindProperty(inID);
    if (!property) return SetOtherProperty(ioDocument, inID, inValue);
    xVergoDocParams& params = ioDocument.GetParams();
    int32_t value = 0;
    if (property->form == Property::kLength) {
        if (!ConvertLength(params, inValue, GetLengthRange(ioDocument, inID), value)) return kBadDocumentValue;
    } else {
        if (!IsWithin(inValue, property->min, property->max)) return kBadDocumentValue;
        value = property->max == 1 ? inValue != 0 : int32_t(inValue);
        if (property->form == Property::kColor) value = SwapColor(value);
    }
    const bool isNew = std::visit(
        [&](auto field) {
            const auto stored = std::remove_reference_t<decltype(params.*field)>(value);
            return std::exchange(params.*field, stored) != stored;
        },
        property->field);
    if (isNew) ioDocument.SetModified(true);
    ShowProperty(ioDocument, inID);
    if (property->effect == Property::kLines) ioDocument.UpdateMeasuring();
    if (property->effect == Property::kPages) ioDocument.UpdatePages();
    ioDocument.InvalidateViews();
    return kDone;
}

// ---- Properties of text ----

static bool IsColor(int32_t inID) {
    return (inID >= PROP_TEXT_COLOR && inID <= PROP_SHADOW_COLOR) || inID == PROP_PARA_BACK_COLOR ||
           inID == PROP_BORDER_COLOR;
}

static bool IsTextProperty(int32_t inID) { return IsCharacterProperty(inID) || IsParagraphProperty(inID); }

int32_t GetSelectionProperty(const xVergoDocument& inDocument, int32_t inID, int32_t inStored, double& outValue) {
    outValue = 0;
    if (!IsTextProperty(inID) && inID != PROP_TAB) return kBadProperty;
    if (inID == PROP_STYLE_SHEET)
        outValue = inDocument.GetStyleSheets().FindStyleSheetIndex(int16_t(inStored));
    else if (inID == PROP_LINE_SPACING)
        outValue = inStored / 10.0;
    else if (xVergoProperties::IsLength(inID))
        outValue = inDocument.GetParams().FromPoints(inStored);
    else
        outValue = IsColor(inID) ? SwapColor(inStored) : inStored;
    return kDone;
}

static xVergoRange GetValueRange(const xVergoDocument& inDocument, int32_t inID, const xVergoProperties* inProperties) {
    if (IsColor(inID)) return {-1, 0xFFFFFF};
    switch (inID) {
    case PROP_UNDERLINE: return {0, 4};
    case PROP_VERTICAL:
    case PROP_CAPS:
    case PROP_SPELL_MARK: return {0, 2};
    case PROP_FONT: return {1, inDocument.GetFonts().CountFonts()};
    case PROP_SIZE: return {1, 255};
    case PROP_HIGHLIGHT:
    case PROP_ALIGNMENT: return {0, 3};
    case PROP_STYLE_SHEET: return {1, inDocument.GetStyleSheets().CountStyleSheets()};
    case PROP_USER_VALUE: return {INT32_MIN, INT32_MAX};
    case PROP_LINE_SPACING: return {10, 100};
    case PROP_BULLET:
    case PROP_BORDER_SPACING: return {0, 255};
    case PROP_LEFT_INDENT:
    case PROP_FIRST_INDENT:
    case PROP_RIGHT_INDENT: return GetIndentRange(inDocument, inID, inProperties);
    case PROP_BORDER_STYLE: return {0, 11};
    default: return {0, 1};
    }
}

int32_t ConvertPropertyValue(const xVergoDocument& inDocument, int32_t inID, double inValue, int32_t& outStored,
                             const xVergoProperties* inProperties) {
    if (!IsTextProperty(inID)) return kBadProperty;
    const xVergoRange range = GetValueRange(inDocument, inID, inProperties);
    if (xVergoProperties::IsLength(inID))
        return ConvertLength(inDocument.GetParams(), inValue, range, outStored) ? kDone : kBadPropertyValue;
    const double value = inID == PROP_LINE_SPACING ? inValue * 10 : inValue;
    if (!IsWithin(value, range.min, range.max)) return kBadPropertyValue;
    if (inID == PROP_BULLET && value >= 1 && value < ' ') return kBadPropertyValue; // no characters
    outStored = IsColor(inID) ? SwapColor(int32_t(value)) : int32_t(value);
    int16_t id;
    if (inID == PROP_STYLE_SHEET && inDocument.GetStyleSheets().GetStyleSheetId(outStored, id)) outStored = id;
    return kDone;
}

int32_t SetSelectionProperty(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    int32_t value = 0;
    if (const int32_t error = ConvertPropertyValue(ioDocument, inID, inValue, value)) return error;
    const xVergoUpdate update(ioDocument);
    return ioDocument.GetEngine().ApplyProperty(inID, value);
}
