// Documents on paper. Those of areas that only draw are printed by the host.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoPrinting.h"
#include "document/xVergoScopes.h"
#include "host/VEngine.h"
#include "system/VPrinting.h"

using namespace oldpack;

// In one job, unless they go into the host's, which has its own number of copies.
static int32_t PrintCopies(xVergoDocument& ioDocument, int32_t inCopies) {
    VPrintSession& session = ioDocument.GetPrintSession();
    const int32_t before = session.GetCopies(), runs = gEngine->GetHostPrintJob() ? inCopies : 1;
    if (runs == 1) session.SetCopies(platform::Limited(int64_t(before) * inCopies));
    int32_t result = kDone;
    for (int32_t run = 0; run < runs && !result; run++) result = Print(ioDocument, false);
    session.SetCopies(before);
    return result;
}

static int32_t PrintDocument(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const int32_t copies = inCall.GetInteger(2);
    if (!FindPlugIn(inCall) || copies < 0) return kDone;
    const StObjectsShown objects(ioDocument, uint8_t(inCall.GetInteger(1)) != 0);
    return PrintCopies(ioDocument, std::max(copies, 1));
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
