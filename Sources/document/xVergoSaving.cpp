// Saving documents.
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoFileFormats.h"
#include "document/xVergoNativeFile.h"
#include "system/VFile.h"
#include "system/VFileStream.h"
#include "system/VMemResFile.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

using namespace oldpack;

// kContentLeft counts as a written file, so that it is closed and becomes the document's own
// below.
static bool IsWritten(int32_t inResult) { return inResult == kDone || inResult == kContentLeft; }

int32_t WriteFile(VFile& ioFile, const std::function<int32_t(VStream&)>& inWrite) {
    if (ioFile.Create(true)) return kNotWritten;
    VFileStream stream(&ioFile);
    int32_t result = stream.DoOpenWriting() ? kNotWritten : inWrite(stream);
    // Closing is tried even if opening or writing failed, but its own failure replaces just a good
    // result: kStopped stays kStopped, so that the user sees no error.
    if (stream.DoCloseWriting(true) && IsWritten(result)) result = kNotWritten;
    if (IsWritten(result) && ioFile.Close()) result = kNotWritten;
    return result;
}

int32_t SaveDocumentAs(xVergoDocument& ioDocument, std::unique_ptr<VFile> inFile, VCode inKind) {
    const xVergoFileFormat* format = FindFileFormat(inKind);
    if (!format || !format->write) return kNotWritten;
    if (inKind == kTemplateKind) inFile->SetKind(kTemplateKind);

    const bool hadFile = ioDocument.GetFiling().IsFileOpen();
    ioDocument.GetFiling().KeepFileOpen(false); // it may be the same
    const int32_t result = WriteFile(*inFile, [&](VStream& stream) {
        return ioDocument.GetWork().Run([&] { return format->write(ioDocument, stream, inFile.get(), inKind); });
    });
    if (!IsWritten(result)) {
        // Lets go of the new file before the old one is opened again, since both may be the same.
        inFile = nullptr;
        if (hadFile) ioDocument.GetFiling().KeepFileOpen(true);
        return result;
    }

    // Saving in a foreign format leaves changes unsaved: a modified document stays modified after
    // it, while a native file clears the mark. Read before SetFile, and put back after it.
    const bool isNative = IsNative(inKind), isModified = ioDocument.GetFiling().IsModified() && !isNative;
    if (!isNative) inFile->SetKind(kDocumentKind); // as which it would be saved next
    ioDocument.GetFiling().SetFile(std::move(inFile), isNative);
    ioDocument.GetFiling().SetModified(isModified);
    // GetFile gives the new file from here on, since SetFile has taken it over.
    if (isNative && ioDocument.GetFiling().IsFrom(ioDocument.GetFiling().GetFile()->GetRef()))
        ioDocument.GetFiling().NoteOrigin();
    return result;
}

std::unique_ptr<VFile> ChooseFileToSave(const xVergoDocument& inDocument, VCode& outKind) {
    VText name;
    if (inDocument.GetFiling().GetFile()) {
        inDocument.GetFiling().GetFile()->GetFullName(name);
        // Places count from 1, with 0 for none: in "report.txt" the dot is at 7, and the name is
        // cut to 6 characters.
        if (const int32_t dot = name.FindUniChar(u'.', name.GetLength(), true)) name.SetLength(dot - 1);
    } else
        inDocument.GetFiling().GetTitle(name);
    return gSystem->SelectFileToSave(name, *gPlugInResFile, GetResourceBase(), outKind);
}

static xVergoSaved ToSaved(int32_t inResult) {
    if (inResult == kStopped) return xVergoSaved::kCancelled;
    return IsWritten(inResult) ? xVergoSaved::kYes : xVergoSaved::kFailed;
}

xVergoSaved SaveAsDialog(xVergoDocument& ioDocument) {
    VCode kind = 0;
    auto file = ChooseFileToSave(ioDocument, kind);
    ioDocument.SetStatusVariable(file != nullptr);
    if (!file) return xVergoSaved::kCancelled;
    const int32_t result = SaveDocumentAs(ioDocument, std::move(file), kind);
    // kContentLeft isn't 0, so it is shown here, yet ToSaved answers kYes for it.
    if (result && result != kStopped) ShowPlugInError(result);
    return ToSaved(result);
}

xVergoSaved SaveDocument(xVergoDocument& ioDocument) {
    if (!ioDocument.GetFiling().IsFileOpen()) return SaveAsDialog(ioDocument);
    if (ioDocument.GetFiling().HasFileChanged()) { // that would lose what others have written
        ioDocument.GetFiling().KeepFileOpen(false);
        ShowPlugInAlert(kFileChangedAlert);
        return SaveAsDialog(ioDocument);
    }
    const VFile& file = *ioDocument.GetFiling().GetFile();
    const VCode kind = file.GetKind() == kTemplateKind ? kTemplateKind : kDocumentKind;
    // A new VFile for the same place, because SaveDocumentAs takes over the one it gets. A file of
    // a kind other than template is written as a document.
    const int32_t result =
        SaveDocumentAs(ioDocument, std::make_unique<VFile>(file.GetRef(), kind, file.GetCreator()), kind);
    if (result == kDone || result == kStopped) return ToSaved(result);
    ioDocument.GetFiling().KeepFileOpen(false); // next time the user chooses another
    ShowPlugInError(kNotWritten);
    return xVergoSaved::kFailed;
}
