/*
 * Translates the action numbers of host programs into commands or direct formatting, and back. Two
 * fixed tables hold the known numbers; what they lack is tried as a style sheet of the document
 * and then as a font of the system. The way back and the groups use the command table alone, and
 * both depend on the order of its rows.
 */
#include "menus/xVergoActions.h"

#include "core/VArrays.h"
#include "system/VSystem.h"

#include <algorithm>

using namespace oldpack;

using N = xVergoCommandNumber;

// Commands may stand here more than once, and the first row is the one that FindActionOfCommand
// answers: 419 rather than 9908 for kOtherTextColour, and 701 for kExpression.
static constexpr xVergoCommandAction kCommandActions[] = {
    {101, N::kNew},
    {102, N::kOpen},
    {103, N::kSave},
    {104, N::kSaveAs},
    {106, N::kSaveAsTemplate},
    {108, N::kStatistics},
    {110, N::kPageSetup},
    {115, N::kPrintPreview},
    {111, N::kPrint},
    {112, N::kPrintMerge},
    {114, N::kExpandWindow},
    {201, N::kUndo},
    {203, N::kCut},
    {204, N::kCopy},
    {205, N::kPaste},
    {206, N::kClear},
    {208, N::kSelectAll},
    {210, N::kInvisibles},
    {211, N::kPictures},
    {213, N::kPreferences},
    {219, N::kSoftHyphen},
    {401, N::kPlain},
    {402, N::kBold},
    {403, N::kItalic},
    {404, N::kSingleUnderline},
    {406, N::kShadow},
    {407, N::kSuperscript},
    {408, N::kSubscript},
    {418, N::kFontDialog},
    {419, N::kOtherTextColour},
    {423, N::kStyleSheetDialog},
    {9901, N::kBlackText},
    {9902, N::kRedText},
    {9903, N::kGreenText},
    {9904, N::kBlueText},
    {9907, N::kYellowText},
    {9908, N::kOtherTextColour},
    {9801, N::kStyleSheetDialog},
    {501, N::kFind},
    {502, N::kFindNext},
    {503, N::kReplace},
    {504, N::kReplaceNext},
    {505, N::kReplaceAll},
    {507, N::kShowCaret},
    {509, N::kGoToPage},
    {601, N::kEditBody},
    {602, N::kEditHeader},
    {603, N::kEditFooter},
    {605, N::kRulers},
    {606, N::kFrames},
    {608, N::kPageBreak},
    {610, N::kCopyRuler},
    {611, N::kPasteRuler},
    {613, N::kAlignLeft},
    {614, N::kAlignCentred},
    {615, N::kAlignRight},
    {616, N::kAlignJustified},
    {618, N::kSingleSpacing},
    {619, N::kOneAndAHalfSpacing},
    {620, N::kDoubleSpacing},
    {701, N::kExpression},
    {703, N::kExpression},
    {704, N::kCurrentDate},
    {705, N::kCurrentTime},
    {706, N::kInsertPageNumber},
    {710, N::kReferences},
    {711, N::kExpression},
    {713, N::kFreeze},
};
constinit const std::span<const xVergoCommandAction> gCommandActions(kCommandActions);

// Actions without a command. Those with kNothing are known but without effect, which callers can
// tell from the nullopt for an unknown number. Colours have blue first: 0xFF9900 is blue 0xFF,
// green 0x99, red 0.
static constexpr struct {
    int16_t number;
    xVergoAction action;
} kDirectActions[] = {
    {405, {xVergoAction::kNothing}},          {702, {xVergoAction::kNothing}},
    {708, {xVergoAction::kNothing}},          {410, {xVergoAction::kSize, 9}},
    {411, {xVergoAction::kSize, 10}},         {412, {xVergoAction::kSize, 12}},
    {413, {xVergoAction::kSize, 14}},         {414, {xVergoAction::kSize, 18}},
    {415, {xVergoAction::kSize, 24}},         {420, {xVergoAction::kSizeStep, 1}},
    {421, {xVergoAction::kSizeStep, -1}},     {9905, {xVergoAction::kColor, 0xFF9900}},
    {9906, {xVergoAction::kColor, 0x9900FF}},
};

// Style sheets and fonts take the numbers that are left.
std::optional<xVergoAction> FindAction(const xVergoDocument& inDocument, int32_t inNumber) {
    constexpr int32_t beforeStyleSheets = 9802, beforeFonts = 300;
    for (const auto& [number, command] : kCommandActions)
        if (number == inNumber) return xVergoAction{xVergoAction::kCommand, command};
    for (const auto& [number, action] : kDirectActions)
        if (number == inNumber) return action;
    // The tables have been asked by now, so their numbers win where the ranges meet: 301 is the
    // first font, but 401 is kPlain even with more than a hundred fonts. Likewise 9803 is the
    // first style sheet and 9901 is kBlackText.
    const int32_t styleSheet = inNumber - beforeStyleSheets, font = inNumber - beforeFonts;
    if (styleSheet >= 1 && styleSheet <= inDocument.GetStyleSheets().CountStyleSheets() + 1)
        return xVergoAction{xVergoAction::kStyleSheet, styleSheet};
    if (font >= 1 && font <= gSystem->GetFontNames().GetCount()) return xVergoAction{xVergoAction::kFont, font};
    return std::nullopt;
}

int32_t FindActionOfCommand(int32_t inCommand) {
    for (const auto& [action, command] : kCommandActions)
        if (command == inCommand) return action;
    return 0;
}

// Commands come in the order of the table, so that of 115 stands before that of 111. Direct
// actions such as the sizes have no command and do not appear. Groups above 700 are empty, though
// the table has rows there.
std::vector<int32_t> GetActionGroup(int32_t inNumber) {
    constexpr int32_t fonts = 300, fontMenu = 1002, lastGroup = 700;
    if (inNumber == fonts) return {fontMenu};
    std::vector<int32_t> commands;
    if (inNumber % 100 == 0 && inNumber <= lastGroup)
        for (const auto& [action, command] : kCommandActions)
            if (action / 100 == inNumber / 100) commands.push_back(command);
    return commands;
}
