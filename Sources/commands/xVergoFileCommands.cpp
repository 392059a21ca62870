// Documents in files, and in the host's fields.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "area/xVergoPlugIn.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoFileFormats.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFolder.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

using namespace oldpack;

// A path has colons, or slashes as everywhere else on this machine. Others than full ones begin at the host's document.
static platform::FileRef FindFile(const VString& inPath) {
    VText folder;
    gEngine->GetDefaultFolderPath(folder);
    return platform::FromOutsidePath(inPath.CreateCFString(), VFolder(folder).GetRef());
}

// The program hears in two variables whether there is a file, and where.
static void TellFile(xVergoDocument& ioDocument, VFile* inFile, bool inIsNew) {
    // A new file counts as present before it is written, while one to be opened has to exist.
    // Without a file, as after a cancelled dialog, the status is false and the path empty.
    ioDocument.SetStatusVariable(inFile && (inIsNew || inFile->Exists()));
    ioDocument.SetHostVariable(inFile ? inFile->GetPathText() : VText());
}

// Hands the kind back in parameter 2 as its four characters, so that the caller learns which one
// was used when it gave none.
static void SetKind(const xVergoCall& inCall, VCode inKind) {
    VStr<4> text;
    text.FromFourCharCode(inKind);
    inCall.SetText(2, text);
}

static int32_t OpenDocumentFile(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const VText path = inCall.GetText(1), kindText = inCall.GetText(2);
    VCode kind = kindText.IsEmpty() ? "WANY"_code : kindText.GetOSType();
    std::unique_ptr<VFile> file;
    // Without a path people choose the file, and the path they chose goes back into parameter 1.
    if (path.IsEmpty()) {
        file = gSystem->SelectFileToOpen(*gPlugInResFile, GetResourceBase(), kind);
        if (file) inCall.SetText(1, file->GetPathText());
    } else
        file = std::make_unique<VFile>(FindFile(path));
    // This comes before both early returns, so the variables also tell of a cancelled dialog,
    // which is no error, and of a missing file. It also has to come before the import, which takes
    // the file over.
    TellFile(ioDocument, file.get(), false);
    if (!file) return kDone;
    if (!file->Exists()) return kNoSuchFile;

    VText warnings;
    const int32_t result = ImportDocumentFile(ioDocument, std::move(file), kind, warnings);
    // Written back whatever the import's result is.
    SetKind(inCall, kind);
    return result;
}

static int32_t SaveDocumentFile(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const VText path = inCall.GetText(1), kindText = inCall.GetText(2);
    VCode kind = kindText.IsEmpty() ? "QVR7"_code : kindText.GetOSType();
    std::unique_ptr<VFile> file;
    if (path.IsEmpty()) {
        file = ChooseFileToSave(ioDocument, kind);
        // Path and kind go back only after the dialog. With a path given, both parameters stay as
        // the caller passed them.
        if (file) {
            inCall.SetText(1, file->GetPathText());
            SetKind(inCall, kind);
        }
    } else {
        const xVergoFileFormat* format = FindFileFormat(kind);
        // A kind without a known format gives a file whose creator is 0.
        file = std::make_unique<VFile>(FindFile(path), kind, format ? format->creator : 0);
    }
    // Told before the save takes the file over, so the variables don't depend on whether the save
    // succeeds.
    TellFile(ioDocument, file.get(), true);
    return file ? SaveDocumentAs(ioDocument, std::move(file), kind) : int32_t(kDone);
}

// Into the host's field that keeps the document of the area, when there is one.
static int32_t SaveDocument(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoPlugIn* area = FindPlugIn(inCall);
    // Without an area or a bound field there is nothing to write, and that counts as done.
    if (!area || !area->GetDocMgr().IsBound()) return kDone;
    return area->GetDocMgr().SaveDocument(true) && !ioDocument.GetFiling().IsStandIn() ? kDone : int32_t(kNotWritten);
}

static constexpr xVergoCommand kFileRows[] = {
    {45, "", xVergoCommand::kArea, SaveDocument},
    {48, "", xVergoCommand::kArea, OpenDocumentFile},
    {50, "", xVergoCommand::kArea, SaveDocumentFile},
};
constinit const std::span<const xVergoCommand> kFileCommands(kFileRows);
