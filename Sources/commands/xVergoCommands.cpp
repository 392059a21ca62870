#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "document/xVergoDocument.h"
#include "text/xVergoResults.h"

#include <algorithm>
#include <exception>

// Those without a function yet.
// clang-format off
static constexpr xVergoCommand kOtherCommands[] = {
    {2}, {3}, {4}, {5}, {9}, {10}, {11, "iiil"}, {12}, {13, "iii"}, {14}, {15}, {16}, {17}, {18}, {19}, {20}, {21},
    {22}, {24}, {25}, {26, "=l", xVergoCommand::kNoArea}, {27}, {29}, {34, "=l"}, {35, "=l"},
    {36, "=l", xVergoCommand::kNoArea}, {37, "=l"}, {40}, {41, "liiiii"}, {42}, {43}, {44, "-iit"}, {45}, {46},
    {48}, {49}, {50}, {51, "=l"}, {53}, {54, "=A"}, {59}, {60, "iititii"},
    {61, "ii"}, {62, "=l", xVergoCommand::kAreaOrAll}, {63}, {68}, {69}, {70, "iii"}, {71}, {72, "=l"}, {73}, {74},
    {75}, {76}, {77}, {78, "iii"}, {84, "--ll=l"}, {85}, {86}, {87, "=l"}, {88}, {89}, {90, "=l"},
    {91, "=l", xVergoCommand::kNoArea}, {93, "=l"}, {94}, {100}, {101}, {102, "=r"}, {103}, {104}, {105}, {106}, {107},
    {108, "=r"}, {109}, {110, "=L", xVergoCommand::kNoArea}, {111, "=L"}, {112, "=L"}, {113}, {114}, {115, "-ltti"},
    {117}, {118}, {119}, {120}, {121, "-liirrrrrr"}, {122}, {123}, {124}, {125}, {126, "rrrr"}, {127, "=l"},
    {128, "=l"}, {129, "rrr"}, {130, "-rit"}, {131}, {132}, {133}, {134, "llll"}, {135}, {136}, {139}, {140, "=l"},
    {141}, {142}, {143, "=l"}, {144, "tttttdldli"}, {145}, {146}, {147}, {148, "-tiit"}, {149}, {150}, {151, "=L"},
    {152}, {153}, {154}, {155}, {156}, {157, "--rit"}, {158}, {159}, {160}, {161}, {162}, {163}, {164}, {165, "L"},
    {166, "II"}, {167, "II"}, {168}, {169, "Iittl"}, {173}, {174}, {175}, {176}, {177},
};
// clang-format on

const xVergoCommand* FindCommand(int32_t inNumber) {
    for (const std::span<const xVergoCommand> family : {kAreaCommands, kFontCommands, kOptionCommands, kMethodCommands,
                                                        std::span<const xVergoCommand>(kOtherCommands)}) {
        const auto command = std::ranges::find(family, inNumber, &xVergoCommand::number);
        if (command != family.end()) return &*command;
    }
    return nullptr;
}

static int32_t Run(const xVergoCommand& inCommand, const xVergoCall& inCall, xVergoDocument& ioDocument) try {
    return inCommand.onArea(inCall, ioDocument);
} catch (const std::exception&) {
    return kNoMemory;
}

void xVergoMain::DoCommand(int32_t inNumber, void* const* inParams, void* outResult) {
    const xVergoCommand* command = FindCommand(inNumber);
    if (!command) return;
    const xVergoCall call(*this, inParams, outResult);
    call.Preset(command->outputs);
    const bool forAll = command->target == xVergoCommand::kAreaOrAll && call.GetLong(0) == 0;
    if (forAll || command->target == xVergoCommand::kNoArea) {
        if (command->withoutArea) command->withoutArea(call);
        return;
    }

    const QoAreaRef area = call.GetLong(0);
    xVergoDocument* document = ResolveArea(command->onArea ? area : 0);
    if (!document) return;
    document->BeginCommand();
    const int32_t code = Run(*command, call, *document);
    fCurrentArea = area; // a method that ran meanwhile may have used commands itself
    SetError(code);
    document->EndCommand();
}
