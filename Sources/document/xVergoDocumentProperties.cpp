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

// Turns a host program's property numbers and plain doubles into typed members of the page
// parameters, or into calls on the document and its owner, and back. A table names the member and
// range for most numbers; what it lacks goes to a pair of fallback functions. Setters check the
// value first, convert it to points, swapped colours or whole numbers, and only then change the
// document. Properties of the selection take a similar path through their type descriptions and
// end in ApplyProperty. The range test here refuses NaN too, since both comparisons fail for it.
static bool IsWithin(double inValue, double inMin, double inMax) { return inValue >= inMin && inValue <= inMax; }

// What users see of a range's ends is rounded, perhaps outwards.
static bool ConvertLength(const xVergoDocParams& inParams, double inValue, const xVergoRange& inRange,
                          int32_t& outPoints) {
    // Compared in the host's unit, so an end of the range is accepted just as the host reads it;
    // outPoints stays untouched on refusal.
    if (!IsWithin(inValue, inParams.FromPoints(inRange.min), inParams.FromPoints(inRange.max))) return false;
    // Clamping undoes the rounding: with a maximum of 100 points, a shown end that converts to 101
    // is stored as 100.
    outPoints = std::max(inRange.min, std::min(inRange.max, inParams.ConvertToPoints(inValue)));
    return true;
}

// ---- Properties of the document ----

namespace {

using P = xVergoDocParams;
using Z = xVergoPageZones;
using R = xVergoPropertyRange;
using ID = xVergoDocumentProperty;

struct Property {
    int32_t id;
    std::variant<bool P::*, int16_t P::*, uint16_t P::*, int32_t P::*, uint32_t P::*, bool Z::*, int32_t Z::*> field;
    R range = {};

    // The first page's numbers lie together from 50 on. Numbers 58 and 59 would pass this test as
    // well, but they are not in the table.
    bool IsOfFirstPage() const { return id >= ID::kFirstHeader; }
};

// A number missing here goes to GetOtherProperty or SetOtherProperty. Limits must fit the member's
// type, since the setter casts without a further check. Lengths give no limits of their own:
// theirs depend on the document and come from GetLengthRange.
constexpr Property kProperties[] = {
    {ID::kFirstPageNumber, &P::firstPageNumber, {R::kNumber, 1, 3000}},
    {ID::kViewMode, &P::viewMode},
    {ID::kRulers, &P::marginsShown},
    {ID::kFrames, &P::framesShown},
    {ID::kHeader, &Z::hasHeader},
    {ID::kFooter, &Z::hasFooter},
    {ID::kPictures, &P::picturesShown},
    {ID::kHorizontalScrollBar, &P::horizontalBarShown},
    {ID::kVerticalScrollBar, &P::verticalBarShown},
    {ID::kInvisibles, &P::invisiblesShown},
    {ID::kReferences, &P::referencesShown},
    {ID::kColumnSeparator, &P::columnSeparator},
    {ID::kFirstPageSpecial, &P::firstPageSpecial},
    {ID::kLeftRightDifferent, &P::leftRightDifferent},
    {ID::kWidowControl, &P::widowControl},
    {ID::kUnit, &P::unit, {R::kNumber, 0, 2}},
    {ID::kDefaultTab, &P::defaultTab, {R::kLength}},
    {ID::kLanguage, &P::language, {R::kNumber, 0, UINT16_MAX}},
    {ID::kColumnCount, &P::columnCount, {R::kNumber, 1, P::kMaxColumns}},
    {ID::kColumnSpacing, &P::columnSpacing, {R::kLength}},
    {ID::kBinding, &P::binding, {R::kLength}},
    {ID::kFacingPages, &P::facingPages},
    {ID::kFirstPageRight, &P::firstPageRight},
    {ID::kLeftMargin, &P::leftMargin, {R::kLength}},
    {ID::kRightMargin, &P::rightMargin, {R::kLength}},
    {ID::kTopMargin, &Z::topMargin, {R::kLength}},
    {ID::kBottomMargin, &Z::bottomMargin, {R::kLength}},
    {ID::kHeaderTop, &Z::headerTopMargin, {R::kLength}},
    {ID::kHeaderBodyTop, &Z::headerBodyTop, {R::kLength}},
    {ID::kFooterBodyBottom, &Z::footerBodyBottom, {R::kLength}},
    {ID::kFooterBottom, &Z::footerBottomMargin, {R::kLength}},
    {ID::kHorizontalSplit, &P::horizontalSplitShown},
    {ID::kVerticalSplit, &P::verticalSplitShown},
    {ID::kLinkColor1, &P::linkColor1, {R::kColor, 0, 0xFFFFFF}},
    {ID::kLinkColor2, &P::linkColor2, {R::kColor, 0, 0xFFFFFF}},
    {ID::kFirstHeader, &Z::hasHeader},
    {ID::kFirstFooter, &Z::hasFooter},
    {ID::kFirstTopMargin, &Z::topMargin, {R::kLength}},
    {ID::kFirstBottomMargin, &Z::bottomMargin, {R::kLength}},
    {ID::kFirstHeaderTop, &Z::headerTopMargin, {R::kLength}},
    {ID::kFirstHeaderBodyTop, &Z::headerBodyTop, {R::kLength}},
    {ID::kFirstFooterBodyBottom, &Z::footerBodyBottom, {R::kLength}},
    {ID::kFirstFooterBottom, &Z::footerBottomMargin, {R::kLength}},
};

// Visits the member of the page parameters in which a property is kept.
template <typename Params, typename Visitor>
auto VisitField(const Property& inProperty, Params& ioParams, Visitor inVisitor) {
    // std::visit needs one result type for all alternatives, so a visitor has to return the same
    // type whichever member it gets.
    return std::visit(
        [&](auto field) {
            // A pointer to a member of the zones can be applied to a Z, one to a member of the
            // parameters cannot. So hasHeader serves both kHeader and kFirstHeader, with GetZones
            // choosing the set.
            if constexpr (std::is_invocable_v<decltype(field), Z&>)
                return inVisitor(ioParams.GetZones(inProperty.IsOfFirstPage()).*field);
            else
                return inVisitor(ioParams.*field);
        },
        inProperty.field);
}

} // namespace

// Null stands for unknown numbers as well as for valid ones outside the table, so callers must
// still tell the two apart.
static const Property* FindProperty(int32_t inID) {
    const auto* found = std::ranges::find(kProperties, inID, &Property::id);
    return found == std::end(kProperties) ? nullptr : found;
}

std::optional<R> GetDocumentPropertyRange(int32_t inID) {
    const Property* property = FindProperty(inID);
    return property ? std::optional(property->range) : std::nullopt;
}

static double GetOtherProperty(const xVergoDocument& inDocument, int32_t inID) {
    const xVergoDocParams& params = inDocument.GetParams();
    const VRect& printable = inDocument.GetPrintableRect();
    switch (inID) {
    case ID::kPaperWidth: return params.FromPoints(params.paperRect.width);
    case ID::kPaperHeight: return params.FromPoints(params.paperRect.height);
    case ID::kPrintableLeft: return params.FromPoints(printable.left);
    case ID::kPrintableTop: return params.FromPoints(printable.top);
    case ID::kPrintableWidth: return params.FromPoints(printable.width);
    case ID::kPrintableHeight: return params.FromPoints(printable.height);
    case ID::kDataSize: return inDocument.GetEngine().GetDataSize() * 2.0;
    case ID::kUndoSize: return double(inDocument.GetUndo().GetBytesInUse());
    case ID::kBackground: return inDocument.GetOwner().HasBackground();
    case ID::kScreenMetrics: return !params.printerMetrics;
    case ID::kTextWidth: return params.FromPoints(GetAreaTextWidth(inDocument, kBody));
    case ID::kStatusBar: return inDocument.GetOwner().GetAreaBars().IsStatusBarShown();
    case ID::kMenuToolBar: return inDocument.GetOwner().GetAreaBars().IsMenuToolBarShown();
    // Only the numbers 11 to 14 get this far, giving tool bars 0 to 3.
    default: return inDocument.GetOwner().GetAreaBars().GetToolBarState(inID - ID::kToolBar1);
    }
}

int32_t GetDocumentProperty(const xVergoDocument& inDocument, int32_t inID, double& outValue) {
    outValue = 0;
    if (inID < 0 || inID >= ID::kCount) return kBadDocumentProperty;
    const Property* property = FindProperty(inID);
    if (!property) {
        outValue = GetOtherProperty(inDocument, inID);
        return kDone;
    }
    const xVergoDocParams& params = inDocument.GetParams();
    const auto value = VisitField(*property, params, [](auto field) { return int32_t(field); });
    // A stored colour of 0x0000FF, with red in the last byte, is returned as 0xFF0000.
    outValue = property->range.form == R::kLength  ? params.FromPoints(value)
               : property->range.form == R::kColor ? SwapColor(value)
                                                   : value;
    return kDone;
}

// Limits in points, worked out anew at each call because they follow from the present state of the
// document. Expects a property of the length form.
static xVergoRange GetLengthRange(const xVergoDocument& inDocument, int32_t inID) {
    const xVergoDocParams& params = inDocument.GetParams();
    if (inID == ID::kDefaultTab) return {1, GetAreaTextWidth(inDocument, inDocument.GetCurrentAreaNumber())};
    // Must come before the test for kLeftMargin, which these numbers also pass.
    // kFirstBottomMargin, 53, becomes 53 - 52 + kTop, so the margins from kTop on have to stand in
    // the same order as the property numbers.
    if (inID >= ID::kFirstTopMargin)
        return GetMarginRange(inDocument, xVergoMargin(inID - ID::kFirstTopMargin + int32_t(xVergoMargin::kTop)), true);
    if (inID >= ID::kLeftMargin) return GetMarginRange(inDocument, xVergoMargin(inID - ID::kLeftMargin));
    xVergoRange range;
    if (inID == ID::kColumnSpacing)
        params.GetColumnSpacingRange(GetMaxIndentation(inDocument.GetText(kBody)), range.min, range.max);
    if (inID == ID::kBinding) params.GetBindingRange(params.paperRect.width, range.min, range.max);
    return range;
}

static int32_t SetPaper(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    VRect paper = ioDocument.GetParams().paperRect;
    // A reference into the copy: the conversion fills just the side asked for, and a refused value
    // is dropped with the copy.
    int32_t& length = inID == ID::kPaperWidth ? paper.width : paper.height;
    if (!ConvertLength(ioDocument.GetParams(), inValue, {1, P::kMaxLength}, length)) return kBadDocumentValue;
    ioDocument.ChangeParams([&](P& params) {
        params.paperRect = paper;
        params.FitMarginsToPaper();
    });
    ioDocument.GetFiling().SetModified(true);
    // The former printable area belonged to the former sheet, so the whole new sheet takes its
    // place.
    ioDocument.GetPrintableRect() = {0, 0, paper.width, paper.height};
    ioDocument.GetOwner().GetRecord().PaperWasGiven();
    return kDone;
}

static int32_t SetOtherProperty(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    if (inID < 0 || inID >= ID::kCount || (inID >= ID::kPrintableLeft && inID <= ID::kUndoSize))
        return kBadDocumentProperty;
    // Comes before the check of the value, so whatever is passed is accepted.
    if (inID == ID::kTextWidth) return kDone;
    if (inID == ID::kPaperWidth || inID == ID::kPaperHeight) return SetPaper(ioDocument, inID, inValue);
    if (!IsWithin(inValue, 0, 1)) return kBadDocumentValue;
    const bool on = inValue != 0;
    // An owner that is not enterable still gets its background and status bar. Switching on a tool
    // bar there is skipped and reported as done, while switching one off goes through.
    xVergoOwner& owner = ioDocument.GetOwner();
    if (inID == ID::kScreenMetrics) {
        if (SetPrinterMetrics(ioDocument, !on)) ioDocument.GetFiling().SetModified(true);
    } else if (inID == ID::kBackground)
        owner.SetBackground(on);
    else if (inID == ID::kStatusBar)
        owner.GetAreaBars().ShowStatusBar(on);
    else if (on && !owner.IsEnterable())
        return kDone;
    else if (inID == ID::kMenuToolBar)
        owner.GetAreaBars().ShowMenuToolBar(on);
    else
        owner.GetAreaBars().ShowToolBar(inID - ID::kToolBar1, on);
    return kDone;
}

// Tries the count on a copy, passed by value, so the document stays as it is. A single column
// always passes; from two on, some text width must be left.
static bool HasRoomForColumns(xVergoDocParams inParams, int32_t inCount) {
    inParams.columnCount = int16_t(inCount);
    return inCount < 2 || inParams.GetTextWidth(false) > 0;
}

// Every check comes before ChangeParams, so a refusal leaves the document untouched. kDone does
// not tell whether the value was new.
int32_t SetDocumentProperty(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    const Property* property = FindProperty(inID);
    if (!property) return SetOtherProperty(ioDocument, inID, inValue);
    int32_t value = 0;
    if (property->range.form == R::kLength) {
        if (!ConvertLength(ioDocument.GetParams(), inValue, GetLengthRange(ioDocument, inID), value))
            return kBadDocumentValue;
    } else {
        if (!IsWithin(inValue, property->range.min, property->range.max)) return kBadDocumentValue;
        // A maximum of 1 marks a switch, where 0.5 becomes 1; elsewhere fractions are cut off, so
        // 2.9 columns are 2.
        value = property->range.max == 1 ? inValue != 0 : int32_t(inValue);
        if (property->range.form == R::kColor) value = SwapColor(value);
        if (inID == ID::kColumnCount && !HasRoomForColumns(ioDocument.GetParams(), value)) return kBadDocumentValue;
    }
    const bool isNew = ioDocument.ChangeParams([&](P& params) {
        VisitField(*property, params, [&](auto& field) { field = std::remove_reference_t<decltype(field)>(value); });
    });
    // Setting the value that is already there does not mark the document as modified.
    if (isNew) ioDocument.GetFiling().SetModified(true);
    if (inID == ID::kLanguage && ioDocument.GetOptions().spellAsTyped) CheckAllSpelling(ioDocument);
    if (inID == ID::kReferences) SetObjectDisplayModeAllAreas(ioDocument, value);
    return kDone;
}

// ---- Properties of text ----

using Kind = xVergoPropertyKind;

int32_t GetSelectionProperty(const xVergoDocument& inDocument, int32_t inID, int32_t inStored, double& outValue) {
    outValue = inStored;
    const xVergoPropertyType* type = FindPropertyType(inID);
    if (!type) {
        // Tabs have no type description, so their stored value passes unchanged.
        if (inID == PROP_TAB) return kDone;
        outValue = 0;
        return kBadProperty;
    }
    switch (type->kind) {
    case Kind::kTenths: outValue = inStored / 10.0; break;
    case Kind::kLength: outValue = inDocument.GetParams().FromPoints(inStored); break;
    case Kind::kColor: outValue = SwapColor(inStored); break;
    // The text stores a style sheet's id, while the host knows its index.
    case Kind::kStyleSheet: outValue = inDocument.GetStyleSheets().FindStyleSheetIndex(int16_t(inStored)); break;
    default: break;
    }
    return kDone;
}

// Limits are in stored units, so in tenths for kTenths. Without style sheets the range is 1 to 0,
// which no value satisfies.
static xVergoRange GetValueRange(const xVergoDocument& inDocument, const xVergoPropertyType& inType,
                                 const xVergoProperties* inProperties) {
    switch (inType.id) {
    case PROP_FONT: return {1, inDocument.GetFonts().CountFonts()};
    case PROP_STYLE_SHEET: return {1, inDocument.GetStyleSheets().CountStyleSheets()};
    case PROP_LEFT_INDENT:
    case PROP_FIRST_INDENT:
    case PROP_RIGHT_INDENT: return GetIndentRange(inDocument, inType.id, inProperties);
    default: return inType.chosen;
    }
}

int32_t ConvertPropertyValue(const xVergoDocument& inDocument, int32_t inID, double inValue, int32_t& outStored,
                             const xVergoProperties* inProperties) {
    const xVergoPropertyType* type = FindPropertyType(inID);
    if (!type) return kBadProperty;
    const xVergoRange range = GetValueRange(inDocument, *type, inProperties);
    if (type->kind == Kind::kLength)
        return ConvertLength(inDocument.GetParams(), inValue, range, outStored) ? kDone : kBadPropertyValue;
    // Scaled before it meets the range: 12.5 is checked and stored as 125.
    const double value = type->kind == Kind::kTenths ? inValue * 10 : inValue;
    if (!IsWithin(value, range.min, range.max)) return kBadPropertyValue;
    if (inID == PROP_BULLET && value >= 1 && value < ' ') return kBadPropertyValue; // no characters
    outStored = type->kind == Kind::kColor ? SwapColor(int32_t(value)) : int32_t(value);
    int16_t id;
    // The index is replaced by the id that goes into the text; when no id is found, the index
    // stays.
    if (inID == PROP_STYLE_SHEET && inDocument.GetStyleSheets().GetStyleSheetId(outStored, id)) outStored = id;
    return kDone;
}

int32_t SetSelectionProperty(xVergoDocument& ioDocument, int32_t inID, double inValue) {
    int32_t value = 0;
    if (const int32_t error = ConvertPropertyValue(ioDocument, inID, inValue, value)) return error;
    return ApplyProperty(ioDocument, inID, value);
}
