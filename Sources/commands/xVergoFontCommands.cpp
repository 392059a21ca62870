// Fonts by number and name, and colours by their components.
#include "commands/xVergoCommands.h"

#include "system/VSystem.h"

using namespace oldpack;

static void GetFontNumber(const xVergoCall& inCall) { inCall.AnswerLong(gSystem->GetFontNumber(inCall.GetText(0))); }

static void GetFontName(const xVergoCall& inCall) {
    VStr<255> name;
    gSystem->GetFontName(inCall.GetInteger(0), name);
    inCall.AnswerText(name);
}

static void GetFontList(const xVergoCall& inCall) { inCall.SetValue(0, gSystem->GetFontNames()); }

// Components have 16 bits, of which a colour keeps the upper 8: 0x00RRGGBB.
static void MakeColor(const xVergoCall& inCall) {
    const int32_t red = inCall.GetLong(0), green = inCall.GetLong(1), blue = inCall.GetLong(2);
    // With 0x1234, 0x5678 and 0x9ABC, red gives 0x120000, green 0x5600 and blue 0x9A, together
    // 0x12569A. This holds for components from 0 to 0xFFFF.
    inCall.AnswerLong(int32_t((uint32_t(red) << 8 & 0xFFFF0000) | (uint32_t(green) & 0xFFFFFF00)) | blue >> 8);
}

// Each component comes back in the upper 8 of its 16 bits with the lower ones 0: 0x12569A gives
// 0x1200, 0x5600 and 0x9A00. White thus returns as 0xFF00 for each, not 0xFFFF.
static void SplitColor(const xVergoCall& inCall) {
    const auto color = uint32_t(inCall.GetLong(0));
    inCall.SetLong(1, int32_t(color >> 8 & 0xFF00));
    inCall.SetLong(2, int32_t(color & 0xFF00));
    inCall.SetLong(3, int32_t(color << 8 & 0xFF00));
}

// These functions count their parameters from 0, whereas those that work on an area's document
// begin at 1.
static constexpr xVergoCommand kFontRows[] = {
    {31, "", xVergoCommand::kNoArea, nullptr, GetFontNumber}, {32, "", xVergoCommand::kNoArea, nullptr, GetFontName},
    {65, "", xVergoCommand::kNoArea, nullptr, GetFontList},   {79, "", xVergoCommand::kNoArea, nullptr, MakeColor},
    {80, "", xVergoCommand::kNoArea, nullptr, SplitColor},
};
constinit const std::span<const xVergoCommand> kFontCommands(kFontRows);
