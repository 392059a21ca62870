// What a document says of itself, and how it is printed.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoDocumentProperties.h"
#include "document/xVergoPrintSettings.h"

using namespace oldpack;

static int32_t GetDocumentInfo(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoDocInfos& infos = ioDocument.GetInfos();
    int32_t parameter = 1;
    // The order here numbers the parameters 1 to 5 and has to match the list in SetDocumentInfo.
    for (const VString* text : std::initializer_list<const VString*>{&infos.title, &infos.subject, &infos.author,
                                                                     &infos.company, &infos.notes})
        inCall.SetText(parameter++, *text);
    inCall.SetDate(6, infos.creationDate);
    inCall.SetLong(7, infos.creationTime.GetHour());
    inCall.SetDate(8, infos.modificationDate);
    inCall.SetLong(9, infos.modificationTime.GetHour());
    inCall.SetInteger(10, infos.locked);
    return kDone;
}

// Takes only the five texts, in the order in which GetDocumentInfo gives them. The dates, the
// times and the lock aren't read from the call; the lock has its own command, SetLocked.
static int32_t SetDocumentInfo(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoDocInfos& infos = ioDocument.GetInfos();
    int32_t parameter = 1;
    for (VString* text :
         std::initializer_list<VString*>{&infos.title, &infos.subject, &infos.author, &infos.company, &infos.notes})
        text->FromString(inCall.GetText(parameter++));
    // Set on each call, even if the texts are the same as before.
    ioDocument.GetFiling().SetModified(true);
    return kDone;
}

static int32_t SetLocked(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    ioDocument.GetInfos().locked = inCall.GetFlag(1);
    ioDocument.GetFiling().SetModified(true);
    // Unlike the texts of SetDocumentInfo, the lock also touches the presentation.
    ioDocument.GetPresentation().Touch();
    return kDone;
}

static int32_t SetPrintParameter(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    SetPageParameter(ioDocument, inCall.GetLong(1), inCall.GetReal(2), inCall.GetReal(3), inCall.GetText(4));
    return kDone;
}

static int32_t GetPrintParameter(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The numbers start as the caller's own, so one that GetPageParameter leaves alone goes back
    // unchanged. The text starts empty, so parameter 4 never keeps its old content by itself.
    double first = inCall.GetReal(2), second = inCall.GetReal(3);
    VText text;
    // Has to come before the reading, so that the parameter is read with the print page set.
    SetPrintPage(ioDocument);
    GetPageParameter(ioDocument, inCall.GetLong(1), first, second, text);
    inCall.SetReal(2, first);
    inCall.SetReal(3, second);
    inCall.SetText(4, text);
    return kDone;
}

// The letters stand for parameters 1 to 10 in the order that GetDocumentInfo writes them: t for
// text, d for a date, l for a long and i for an integer.
static constexpr xVergoCommand kInfoRows[] = {
    {144, "tttttdldli", xVergoCommand::kArea, GetDocumentInfo},
    {145, "", xVergoCommand::kArea, SetDocumentInfo},
    {146, "", xVergoCommand::kArea, SetLocked},
    {173, "", xVergoCommand::kArea, SetPrintParameter},
    {174, "", xVergoCommand::kArea, GetPrintParameter},
};
constinit const std::span<const xVergoCommand> kInfoCommands(kInfoRows);
