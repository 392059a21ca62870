// Whole documents and their print settings, as values that host programs keep.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"
#include "commands/xVergoDocumentData.h"

#include "area/xVergoMain.h"
#include "area/xVergoPlugIn.h"
#include "document/xVergoExchange.h"
#include "document/xVergoPrintSettings.h"
#include "system/VPrinting.h"
#include "text/xVergoChunks.h"

using namespace oldpack;

// ---- Saving and loading ----

static int32_t Answer(const xVergoCall& inCall, int32_t inReference) {
    // A reference of 0 means that saving failed. The result is then left untouched, and the caller
    // learns of it through the code.
    if (!inReference) return kNoMemory;
    inCall.AnswerLong(inReference);
    return kDone;
}

// Both variants leave the drawing of the first page to the document's own option. They differ in
// whether the call counts as saving and clears the modified mark.
template <bool kClearModified>
static int32_t GetDocumentPicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return Answer(inCall, SaveToPicture(ioDocument, kClearModified, ioDocument.GetOptions().firstPagePicture));
}

static int32_t SaveToPicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return Answer(inCall, SaveToPicture(ioDocument, inCall.GetFlag(1), inCall.GetFlag(2)));
}

static int32_t SaveToHandle(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return Answer(inCall, SaveToHandle(ioDocument, inCall.GetFlag(1)));
}

static int32_t Load(xVergoDocument& ioDocument, std::span<const uint8_t> inData) {
    // Empty data are refused here, before the document is touched, and get a code of their own
    // apart from data of the wrong kind.
    return inData.empty() ? int32_t(kNoDocumentData) : LoadDocumentData(ioDocument, inData);
}

static int32_t LoadDocument(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The buffer owns the bytes that the span below points to, so it has to live until loading is
    // over.
    const platform::Buffer data = inCall.GetData(1);
    return Load(ioDocument, {data.Data(), data.Size()});
}

static int32_t LoadFromHandle(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    return Load(ioDocument, inCall.GetHandleData(1));
}

// The area is the program's, also when nothing could be read into it.
static void NewAreaFromData(const xVergoCall& inCall) {
    xVergoMain& package = inCall.GetPackage();
    const QoAreaRef area = package.AddArea(std::make_unique<xVergoPlugIn>());
    // The reference is answered before loading, because what the function below returns is an
    // error code for DoAreaCommand and not the command's result.
    inCall.AnswerLong(area);
    package.DoAreaCommand(area, [&](xVergoDocument& document) {
        // There is no area among the parameters of this command, so the data are parameter 0 and
        // not 1 as in LoadDocument.
        const platform::Buffer data = inCall.GetData(0);
        return Load(document, {data.Data(), data.Size()});
    });
}

// ---- Inserting ----

// As paragraphs of their own.
static int32_t Insert(xVergoDocument& ioDocument, std::span<const uint8_t> inData, bool inAtEnd) {
    xVergoEngine& text = ioDocument.GetEngine();
    // An empty selection behind the last character makes what follows go to the end, wherever the
    // selection was before.
    if (inAtEnd) text.Select(text.GetNbChars(), text.GetNbChars());
    return InsertBy(ioDocument, [&](xVergoEngine&) {
        // The steps are a paragraph end, the data, and a second paragraph end that parts them from
        // the text behind. At the end of the document nothing follows, so the second is left out.
        // The first error stops the sequence and is returned.
        int32_t result = text.Insert(u"\r");
        if (!result) result = ImportNative(ioDocument, inData);
        return result || inAtEnd ? result : text.Insert(u"\r");
    });
}

static int32_t InsertDocument(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const auto insert = [&]() -> int32_t {
        const platform::Buffer data = inCall.GetData(1);
        if (!data.Size()) return kNoDocumentData;
        // The data are read into a document of their own and exported from there as text from 0 to
        // its last character, so data that can't be read leave the target alone.
        xVergoDocument source;
        const int32_t result = ReadDocumentData(source, {data.Data(), data.Size()});
        // A repaired document is still usable, so it goes on. If the insertion succeeds, kRepaired
        // is what the caller gets in the end.
        if (result && result != kRepaired) return result;
        const std::vector<uint8_t> text =
            ExportNative(source, source.GetEngine().Describe(0, source.GetEngine().GetNbChars()));
        const int32_t error = text.empty() ? int32_t(kNoMemory) : Insert(ioDocument, text, inCall.GetFlag(2));
        return error ? error : result;
    };
    const int32_t result = insert();
    // The same code is given twice, as the command's result and to the frame. The preset "=A"
    // therefore stays just when no document was found and this function did not run.
    inCall.AnswerLong(result);
    return result;
}

// ---- Print settings ----

constexpr VCode kSettingsTag = "QVPS"_code;
// Written by GetPrintSettings and demanded by SetPrintSettings, so tag and version must be the
// same on both sides.
constexpr int32_t kSettingsVersion = 1;

static int32_t GetPrintSettings(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // The page has to be set before the session is written, since the session is what the settings
    // are taken from.
    SetPrintPage(ioDocument);
    const std::vector<uint8_t> settings = WriteToMemory([&](VStream& stream) {
        WriteHead(stream, kSettingsTag, kSettingsVersion);
        ioDocument.GetPrintSession().WriteToStream(stream);
    });
    // If nothing was written, the result stays the 0 from Preset and the code is still kDone.
    if (!settings.empty()) inCall.AnswerLong(platform::NewHandle(settings.data(), settings.size()));
    return kDone;
}

static int32_t SetPrintSettings(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::span<const uint8_t> settings = inCall.GetHandleData(1);
    if (settings.empty()) return kNotExchangeData;
    const bool wereRead = ReadFromMemory(settings, [&](VStream& stream) {
        // The settings are read into a session of their own and copied after everything has
        // succeeded, so damaged data don't leave the document with half of them.
        VPrintSession_Root read;
        if (!ReadHead(stream, kSettingsTag, kSettingsVersion) || read.ReadFromStream(stream) != VE_OK) return false;
        // The cast limits the copy to the VPrintSession_Root part, the same part that was read.
        static_cast<VPrintSession_Root&>(ioDocument.GetPrintSession()) = read;
        return true;
    });
    if (!wereRead) return kNotExchangeData;
    // From here on the new settings are in the session. The document is marked as modified and
    // then brought into line with them before it is measured anew.
    ioDocument.GetFiling().SetModified(true);
    ApplyPrintSettings(ioDocument, true, true);
    ioDocument.UpdateMeasuring();
    ioDocument.GetOwner().GetRecord().PaperWasGiven();
    return kDone;
}

// 49 and 141 are two numbers for the same function. 142 takes a handle where they take a picture
// or the value itself.
static constexpr xVergoCommand kDataRows[] = {
    {36, "=l", xVergoCommand::kNoArea, nullptr, NewAreaFromData},
    {37, "=l", xVergoCommand::kArea, GetDocumentPicture<false>},
    {49, "", xVergoCommand::kArea, LoadDocument},
    {51, "=l", xVergoCommand::kArea, GetDocumentPicture<true>},
    {54, "=A", xVergoCommand::kArea, InsertDocument},
    {93, "=l", xVergoCommand::kArea, GetPrintSettings},
    {94, "", xVergoCommand::kArea, SetPrintSettings},
    {139, "", xVergoCommand::kArea, SaveToPicture},
    {140, "=l", xVergoCommand::kArea, SaveToHandle},
    {141, "", xVergoCommand::kArea, LoadDocument},
    {142, "", xVergoCommand::kArea, LoadFromHandle},
};
constinit const std::span<const xVergoCommand> kDataCommands(kDataRows);
