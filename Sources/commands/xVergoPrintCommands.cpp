// Documents on paper. Those of areas that only draw are printed by the host.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoPrinting.h"
#include "document/xVergoScopes.h"

using namespace oldpack;

static int32_t PrintDocument(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const int32_t copies = inCall.GetInteger(2);
    if (!FindPlugIn(inCall) || copies < 0) return kDone;
    const StObjectsShown objects(ioDocument, uint8_t(inCall.GetInteger(1)) != 0);
    int32_t result = Print(ioDocument, false);
    for (int32_t copy = 1; copy < copies && !result; copy++) result = Print(ioDocument, false);
    return result;
}

// Without a table the user chooses one.
static int32_t PrintMergeRecords(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    if (!FindPlugIn(inCall)) return kDone;
    const int32_t table = inCall.GetInteger(1);
    return PrintMerge(ioDocument, table == 0, inCall.GetFlag(2), table);
}

static void GetPrintingPage(const xVergoCall& inCall) { inCall.AnswerLong(GetPrintingPage()); }

static constexpr xVergoCommand kPrintRows[] = {
    {4, "", xVergoCommand::kArea, PrintDocument},
    {5, "", xVergoCommand::kArea, PrintMergeRecords},
    {26, "=l", xVergoCommand::kNoArea, nullptr, GetPrintingPage},
};
constinit const std::span<const xVergoCommand> kPrintCommands(kPrintRows);
