/*
 * Translates between a document's values and the objects of a form. Lengths are held in whole
 * points and shown in a unit, line spacing is held in tenths of a line, and a colour becomes a
 * position in its menu. ShowNothing disables a field, and ShowLength and ShowLineSpacing enable it
 * again, so a form can switch between them as its selection changes. FillColors must run before
 * ShowColor with the same colours, since positions are all that ties the two together.
 */
#include "dialogs/xVergoDocumentDialog.h"

#include "document/xVergoDescriptions.h"
#include "graphics/VPicture.h"
#include "text/xVergoResources.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

bool xVergoDocumentDialog::RunCommand() {
    const bool accepted = DoModal();
    // Set after Cancel too, so that the host doesn't read the result of an earlier command.
    fDocument.SetStatusVariable(accepted);
    return accepted;
}

void xVergoDocumentDialog::ShowSelection() {
    // Without a place to show, the window stays where it is.
    if (const std::optional<VRect> place = fDocument.GetOwner().ShowSelection()) KeepClearOf(*place);
}

void xVergoDocumentDialog::FillList(std::string_view inName, int16_t inList) {
    SetObjectListFromResource(inName, int16_t(GetResourceBase() + inList));
}

void xVergoDocumentDialog::ShowLength(std::string_view inName, int32_t inPoints, const xVergoDocParams& inUnit) {
    VText format;
    // Format and number have to come from the same unit, or the field would name one and count in
    // another.
    inUnit.GetUnitFormat(format);
    SetObjectFormat(inName, format);
    SetObjectReal(inName, inUnit.FromPoints(inPoints));
    SetObjectEnabled(inName, true);
}

void xVergoDocumentDialog::ShowCount(std::string_view inName, int32_t inCount) {
    SetObjectFormat(inName, VStr<7>(u"#####0"));
    SetObjectLong(inName, inCount);
}

void xVergoDocumentDialog::ShowLineSpacing(std::string_view inName, int32_t inTenths) {
    SetObjectFormat(inName, VStr<7>(u"##0.0"));
    SetObjectMinValue(inName, 1);
    SetObjectMaxValue(inName, 10);
    // 15 tenths show as 1.5.
    SetObjectReal(inName, inTenths / 10.0);
    SetObjectEnabled(inName, true);
}

int32_t xVergoDocumentDialog::GetLineSpacing(std::string_view inName) {
    // What was typed is limited before it is rounded: 1.26 gives 13 tenths, 12 gives 100, and an
    // empty field that reads as 0 gives 10.
    return int32_t(std::lround(std::clamp(GetObjectReal(inName), 1.0, 10.0) * 10));
}

void xVergoDocumentDialog::ShowNothing(std::string_view inName) {
    ClearObjectText(inName);
    SetObjectEnabled(inName, false);
}

void xVergoDocumentDialog::ShowPicture(std::string_view inName, std::unique_ptr<VPicture> inPicture) {
    // The picture is deleted when this method returns.
    SetObjectPicture(inName, inPicture.get());
}

// ---- Colours ----

void xVergoDocumentDialog::FillColors(std::string_view inMenu, std::span<const int32_t> inColors) {
    int32_t item = 0;
    for (const int32_t color : inColors) {
        SetObjectListItem(inMenu, ++item, DescribeColor(color));
        // No colour has a name in the menu but no sample beside it.
        if (color != kNoColor) SetObjectListItemColor(inMenu, item, uint32_t(color));
    }
    AddOther(inMenu);
}

void xVergoDocumentDialog::ShowColor(std::string_view inMenu, std::span<const int32_t> inColors, int32_t inColor) {
    // Items count from 1. A colour that isn't in the list gets the position after the last: with
    // 11 colours that is item 12, the one that AddOther appended, and it then takes on the colour
    // itself.
    const auto item = int32_t(std::ranges::find(inColors, inColor) - inColors.begin()) + 1;
    if (item > int32_t(inColors.size())) SetObjectListItemColor(inMenu, item, uint32_t(inColor));
    SetObjectLong(inMenu, item);
}

void xVergoDocumentDialog::AddOther(std::string_view inMenu) {
    VText other;
    GetPlugInText(kLabelTexts, kOtherLabel, other);
    SetObjectListItem(inMenu, GetObjectListSize(inMenu) + 1, other);
}

// ---- Style sheets ----

void xVergoDocumentDialog::ShowStyleSheetNames(std::string_view inList) {
    VArrayString names;
    fDocument.GetStyleSheets().GetStyleSheetNames(names, false);
    SetObjectListFromArray(inList, names);
}

void xVergoDocumentDialog::ShowStyleSheet(const xVergoStyleSheet& inStyleSheet) {
    VText description;
    DescribeStyleSheet(fDocument, inStyleSheet, description);
    SetObjectText("txtStyle", description);
    ShowPicture("vPreview", MakeSamplePicture(fDocument, inStyleSheet.format.properties, inStyleSheet.states,
                                              xVergoSample::kStyleSheet));
}
