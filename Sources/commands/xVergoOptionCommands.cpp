// Options, which 0 in place of an area sets for new documents.
#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "document/xVergoDocumentProperties.h"

using namespace oldpack;

// Four options at once. Two of them come the other way round: 1 turns them off. Other values leave an option alone.
struct SwitchedOption {
    // The parameter is the place in the call, the option is the number that SetOption knows it by.
    // They don't run in step: parameter 3 sets option 4.
    int32_t parameter, option;
    bool isReversed;
    bool forAll; // has a value for new documents, too
};
static constexpr SwitchedOption kSwitchedOptions[] = {
    {2, 0, false, true}, {3, 4, false, false}, {4, 1, true, false}, {5, 2, true, true}};

// Both forms of the command go through here, so the reading of the values is the same for an area
// and for new documents. inSet gets the option's row and whether it is to be on.
template <typename Set>
static void ForEachSwitched(const xVergoCall& inCall, Set inSet) {
    for (const SwitchedOption& option : kSwitchedOptions) {
        const int16_t value = inCall.GetInteger(option.parameter);
        // For a reversed option, 1 gives (true != true), which is off, and 0 gives on. A value
        // such as -1 or 2 skips the option without an error.
        if (value == 0 || value == 1) inSet(option, (value != 0) != option.isReversed);
    }
}

static void SetOptionsOfAll(const xVergoCall& inCall) {
    ForEachSwitched(inCall, [&](const SwitchedOption& option, bool on) {
        // Options 4 and 1 are passed over here, since they exist only in a document.
        if (option.forAll) inCall.GetPackage().SetOption(option.option, on, VStr<1>());
    });
}

static int32_t SetOptions(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    ForEachSwitched(
        inCall, [&](const SwitchedOption& option, bool on) { SetOption(ioDocument, option.option, on, VStr<1>()); });
    return kDone;
}

static void SetOptionOfAll(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    package.ForgetArea();
    package.SetError(package.SetOption(inCall.GetInteger(1), inCall.GetInteger(2), inCall.GetText(3)));
}

static int32_t SetOption(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The four arguments pick the overload for documents, whose code becomes the status of the
    // command.
    return SetOption(ioDocument, inCall.GetInteger(1), inCall.GetInteger(2), inCall.GetText(3));
}

static void GetOptionOfAll(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    package.ForgetArea();
    int16_t value = 0;
    VStr<255> text;
    const int32_t code = package.GetOption(inCall.GetInteger(1), value, text);
    // The number and the text are handed back whatever the code is. The number starts at 0, so a
    // failing call cannot pass on a stray value.
    inCall.SetInteger(2, value);
    inCall.SetText(3, text);
    package.SetError(code);
}

// The same steps as GetOptionOfAll, but the code is returned instead of being recorded here.
static int32_t GetOption(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    int16_t value = 0;
    VStr<255> text;
    const int32_t code = GetOption(ioDocument, inCall.GetInteger(1), value, text);
    inCall.SetInteger(2, value);
    inCall.SetText(3, text);
    return code;
}

static constexpr xVergoCommand kOptionRows[] = {
    {30, "", xVergoCommand::kAreaOrAll, SetOptions, SetOptionsOfAll},
    {137, "", xVergoCommand::kAreaOrAll, SetOption, SetOptionOfAll},
    {138, "-i", xVergoCommand::kAreaOrAll, GetOption, GetOptionOfAll},
};
constinit const std::span<const xVergoCommand> kOptionCommands(kOptionRows);
