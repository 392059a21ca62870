// Styled text as bytes, and a search in stored documents.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "area/xVergoMain.h"
#include "document/xVergoEditing.h"
#include "document/xVergoExchange.h"
#include "document/xVergoFindReplace.h"

static int32_t CopyAsNativeData(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::vector<uint8_t> data = ExportNative(ioDocument, ioDocument.GetEngine().GetSelectedRange());
    // An empty export and a handle that can't be made end alike: the result is 0 and the code
    // kNoMemory.
    const QoHandle handle = data.empty() ? 0 : platform::NewHandle(data.data(), data.size());
    inCall.AnswerLong(handle);
    return handle ? kDone : kNoMemory;
}

static int32_t InsertNativeData(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return InsertNative(ioDocument, inCall.GetHandleData(1));
}

static void FindInDocumentData(const xVergoCall& inCall) {
    // What FindInNativeData answers for data that hold no document. The program gets this number
    // as the result, too, and the error is set besides.
    constexpr int32_t noDocument = -2;
    const int32_t found =
        FindInNativeData(inCall.GetHandleData(0), inCall.GetText(1), inCall.GetFlag(2), inCall.GetFlag(3));
    inCall.AnswerLong(found);
    // No frame around this command records a code, so it does so itself. The call concerns no
    // area, so the package is told to forget the one it remembers.
    inCall.GetPackage().ForgetArea();
    inCall.GetPackage().SetError(found == noDocument ? kNotExchangeData : kDone);
}

static constexpr xVergoCommand kExchangeRows[] = {
    {110, "=L", xVergoCommand::kNoArea, nullptr, FindInDocumentData},
    {127, "=l", xVergoCommand::kArea, CopyAsNativeData},
    {128, "=l", xVergoCommand::kArea, InsertNativeData},
};
constinit const std::span<const xVergoCommand> kExchangeCommands(kExchangeRows);
