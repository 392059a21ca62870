// What was dropped last on an area, and where. The host's status variable tells whether there is an answer.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "area/xVergoPlugIn.h"
#include "core/VBlob.h"

using namespace oldpack;

template <int32_t kWhich>
static int32_t GetDropPointer(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoPlugIn* area = FindPlugIn(inCall);
    const VPointer* pointer = area ? area->GetDropPointer(kWhich) : nullptr;
    const bool isSet = inCall.SetPointer(1, pointer ? *pointer : VPointer({}));
    ioDocument.SetStatusVariable(pointer && isSet);
    return kDone;
}

// Headers and footers of the first page have no number here.
static int32_t GetDropPosition(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto& drop = ioDocument.GetPresentation().lastDrop;
    const bool hasNumber = drop && drop->area < kFirstHeader;
    inCall.SetLong(1, hasNumber ? int32_t(drop->area) : -1);
    inCall.SetLong(2, drop ? drop->position : 0);
    ioDocument.SetStatusVariable(hasNumber);
    return kDone;
}

static constexpr xVergoCommand kDropRows[] = {
    {175, "", xVergoCommand::kArea, GetDropPointer<1>},
    {176, "", xVergoCommand::kArea, GetDropPointer<2>},
    {177, "", xVergoCommand::kArea, GetDropPosition},
};
constinit const std::span<const xVergoCommand> kDropCommands(kDropRows);
