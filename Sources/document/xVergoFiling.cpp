/*
 * Tells whether a document is as it was saved by comparing versions, each a pair of the undo stamp
 * and fOtherChanges, a number for contents that undo doesn't take back. SetFile and
 * SetModified(false) put the present version into fSaved. fFileStamp serves the same purpose for
 * the file, and NoteOrigin keeps reference, stamp and version together.
 */
#include "document/xVergoFiling.h"

#include "document/xVergoDocument.h"
#include "system/VFile.h"
#include "text/xVergoResources.h"

using namespace oldpack;

xVergoFiling::xVergoFiling(xVergoDocument& ioDocument) : fDocument(ioDocument) {}
xVergoFiling::~xVergoFiling() = default;

// ---- The file ----

void xVergoFiling::SetFile(std::unique_ptr<VFile> inFile, bool inOpen) {
    KeepFileOpen(false);
    fFile = std::move(inFile);
    fFileStamp = fFile ? platform::GetFileStamp(fFile->GetRef()) : platform::FileStamp();
    fSaved = GetVersion();
    KeepFileOpen(inOpen);
    UpdateTitle();
}

bool xVergoFiling::HasFileChanged() const {
    const platform::FileStamp now = fFile ? platform::GetFileStamp(fFile->GetRef()) : platform::FileStamp();
    return now.size >= 0 && now != fFileStamp;
}

void xVergoFiling::NoteOrigin() { fOrigin = {fFile->GetRef(), fFileStamp, GetVersion()}; }

bool xVergoFiling::IsInOrigin() const {
    return fOrigin.file.Exists() && fOrigin.version == GetVersion() &&
           fOrigin.stamp == platform::GetFileStamp(fOrigin.file);
}

void xVergoFiling::KeepFileOpen(bool inOpen) {
    constexpr int32_t reading = 1, both = 3;
    // A nonzero answer to opening for both leads to a second attempt, for reading alone. fFileOpen
    // then asks the file itself what came of it.
    if (inOpen && fFile && !fFile->IsOpen() && fFile->Open(both)) fFile->Open(reading);
    if (!inOpen && fFile) fFile->Close(false);
    fFileOpen = fFile && fFile->IsOpen();
}

// ---- Versions ----

xVergoFiling::Version xVergoFiling::GetVersion() const { return {fDocument.GetUndo().GetStamp(), fOtherChanges}; }

void xVergoFiling::SetModified(bool inModified) {
    if (inModified)
        BeginContents();
    else
        fSaved = GetVersion();
    VersionChanged();
}

void xVergoFiling::ReturnTo(int64_t inContents) {
    // fLastOtherChange isn't set back, so numbers are not used twice: after 0, BeginContents gives
    // 1, ReturnTo(0) restores 0, and the next BeginContents gives 2.
    fOtherChanges = inContents;
    UpdateTitle();
}

void xVergoFiling::VersionChanged() {
    if (fIsShownModified != IsModified()) UpdateTitle();
}

// ---- The title ----

void xVergoFiling::UpdateTitle() {
    fIsShownModified = IsModified();
    fDocument.GetOwner().TitleChanged();
}

void xVergoFiling::GetTitle(VString& outTitle) const {
    outTitle.ClearText(false);
    const xVergoDocumentOptions& options = fDocument.GetOptions();
    if (options.hasTitle) return outTitle.AppendString(options.title);
    if (fFileOpen) return fFile->GetFullName(outTitle);
    fDocument.GetOwner().GetAreaName(outTitle);
    if (outTitle.IsEmpty()) GetPlugInText(kLabelTexts, kUntitledLabel, outTitle);
}
