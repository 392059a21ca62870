// Options, which 0 in place of an area sets for new documents.
#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"

using namespace oldpack;

// The last one comes the other way round: 1 turns undo off.
static void SetOptionsOfAll(const xVergoCall& inCall) {
    const auto isFlag = [](int16_t inValue) { return inValue == 0 || inValue == 1; };
    const int16_t option0 = inCall.GetInteger(2), undoOff = inCall.GetInteger(5);
    if (isFlag(option0)) inCall.GetPackage().SetOption(0, option0, VStr<1>());
    if (isFlag(undoOff)) inCall.GetPackage().SetOption(2, !undoOff, VStr<1>());
}

static void SetOptionOfAll(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    package.ForgetArea();
    package.SetError(package.SetOption(inCall.GetInteger(1), inCall.GetInteger(2), inCall.GetText(3)));
}

static void GetOptionOfAll(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    package.ForgetArea();
    int16_t value = 0;
    VStr<255> text;
    const int32_t code = package.GetOption(inCall.GetInteger(1), value, text);
    inCall.SetInteger(2, value);
    inCall.SetText(3, text);
    package.SetError(code);
}

static constexpr xVergoCommand kCommands[] = {
    {30, "", xVergoCommand::kAreaOrAll, nullptr, SetOptionsOfAll},
    {137, "", xVergoCommand::kAreaOrAll, nullptr, SetOptionOfAll},
    {138, "-i", xVergoCommand::kAreaOrAll, nullptr, GetOptionOfAll},
};
constinit const std::span<const xVergoCommand> kOptionCommands(kCommands);
