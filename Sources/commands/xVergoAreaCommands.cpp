// Areas without a window, which only host programs see.
#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "document/xVergoNativeFile.h"
#include "text/xVergoResults.h"

#include "core/VMemoryStreams.h"
#include "host/VEngine.h"

using namespace oldpack;

// The package takes over the new area, and the caller gets its reference. When there is no stack
// for the method, nothing is made and the 0 from Preset stays as the result.
static void NewOffscreenArea(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    if (package.HasStackForMethod()) inCall.AnswerLong(package.AddArea(std::make_unique<xVergoPlugIn>()));
}

static int32_t DeleteOffscreenArea(const xVergoCall& inCall, xVergoDocument&) {
    xVergoMain& package = inCall.GetPackage();
    const QoAreaRef area = inCall.GetLong(0);
    // References to areas of another kind are refused before anything is touched. Closing needs an
    // area that can still be found, so it comes before deleting.
    if (package.GetObjectKind(area) != kOffscreenArea) return kNoSuchArea;
    package.FindArea(area)->Close();
    package.DeleteArea(area);
    return kDone;
}

static constexpr xVergoCommand kAreaRows[] = {
    {38, "", xVergoCommand::kArea, DeleteOffscreenArea},
    {47, "=l", xVergoCommand::kNoArea, nullptr, NewOffscreenArea},
};
constinit const std::span<const xVergoCommand> kAreaCommands(kAreaRows);
