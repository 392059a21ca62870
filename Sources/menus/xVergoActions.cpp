#include "menus/xVergoActions.h"

#include "core/VArrays.h"
#include "system/VSystem.h"

#include <algorithm>

using namespace oldpack;

static constexpr struct {
    int16_t action, command;
} kCommandActions[] = {
    {101, 101},  {102, 102},  {103, 103}, {104, 104}, {106, 110},  {108, 802},  {110, 106},  {115, 107},  {111, 108},
    {112, 109},  {114, 20},   {201, 1},   {203, 3},   {204, 4},    {205, 5},    {206, 6},    {208, 7},    {210, 316},
    {211, 315},  {213, 105},  {219, 404}, {401, 501}, {402, 502},  {403, 503},  {404, 522},  {406, 504},  {407, 506},
    {408, 507},  {418, 751},  {419, 613}, {423, 755}, {9901, 602}, {9902, 603}, {9903, 606}, {9904, 607}, {9907, 605},
    {9908, 613}, {9801, 755}, {501, 208}, {502, 209}, {503, 210},  {504, 211},  {505, 212},  {507, 309},  {509, 807},
    {601, 321},  {602, 322},  {603, 323}, {605, 311}, {606, 317},  {608, 406},  {610, 701},  {611, 702},  {613, 711},
    {614, 712},  {615, 713},  {616, 714}, {618, 721}, {619, 722},  {620, 723},  {701, 407},  {703, 407},  {704, 412},
    {705, 411},  {706, 402},  {710, 314}, {711, 407}, {713, 804},
};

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

std::vector<int32_t> GetActionGroup(int32_t inNumber) {
    constexpr int32_t fonts = 300, fontMenu = 1002, lastGroup = 700;
    if (inNumber == fonts) return {fontMenu};
    std::vector<int32_t> commands;
    if (inNumber % 100 == 0 && inNumber <= lastGroup)
        for (const auto& [action, command] : kCommandActions)
            if (action / 100 == inNumber / 100) commands.push_back(command);
    return commands;
}
