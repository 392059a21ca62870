// Opening documents.
#include "document/xVergoDocumentFiles.h"

#include "core/VMemoryMgr.h"
#include "document/xVergoFileFormats.h"
#include "document/xVergoNativeFile.h"
#include "document/xVergoReading.h"
#include "system/VFile.h"
#include "system/VFileStream.h"
#include "system/VMemResFile.h"
#include "system/VSystem.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

// ---- Reading any format ----

static const xVergoFileFormat* FindReader(VCode inKind) {
    const xVergoFileFormat* format = FindFileFormat(inKind);
    // A format that can only be written counts as unknown here, so callers may call read on
    // whatever they get.
    return format && format->read ? format : nullptr;
}

// What a file holds, by its first bytes; null when they say nothing.
static const xVergoFileFormat* Recognize(VStream& ioStream, VCode inKind) {
    // Zeros fill the rest when the stream holds fewer than 16 bytes, since the recognizers are
    // given the whole array.
    char bytes[16] = {};
    uint32_t count = std::min<uint32_t>(ioStream.GetRemaining(), sizeof bytes);
    if (count < 2) return nullptr;
    ioStream.GetData(bytes, count);
    // The reader that is chosen has to begin at the first byte again.
    ioStream.DoSetPos(0);
    // The first format that matches wins, so the order of the table decides between formats that
    // begin alike.
    const auto found = std::ranges::find_if(gFileFormats, [&](const xVergoFileFormat& format) {
        return format.read && format.recognizes && format.recognizes({bytes, sizeof bytes}, inKind);
    });
    return found == gFileFormats.end() ? nullptr : &*found;
}

// That counts before what a file is called. Only texts begin like others, too.
static bool IsSurely(const xVergoFileFormat& inFound, const xVergoFileFormat* inCalled) {
    // The contents win when the kind has no reader, or one whose files may be something else.
    // Otherwise they win only if what was found is unmistakable and has another reader; with the
    // same reader the given kind stands.
    return !inCalled || inCalled->mayBeAnother || (!inFound.mayBeAnother && inFound.read != inCalled->read);
}

// Chooses a reader by kind and contents, and runs it. The kind that was used at last goes back
// through ioKind, and one that was recognized is set on the file as well.
static int32_t Read(xVergoDocument& ioDocument, VStream& ioStream, VFile& ioFile, VCode& ioKind, VString& ioWarnings) {
    constexpr VCode asTheFileSays = "WANY"_code, text = "TEXT"_code;
    // Has to be settled before ioKind is overwritten below. A file without a kind counts as text,
    // too.
    const bool isAnyText =
        ioKind == asTheFileSays && (ioFile.GetKind() == text || !ioFile.GetKind()); // in any character set
    if (ioKind == asTheFileSays) ioKind = isAnyText ? "ASCM"_code : ioFile.GetKind();
    const xVergoFileFormat* format = FindReader(ioKind);
    const xVergoFileFormat* found = Recognize(ioStream, ioKind);
    if (found && IsSurely(*found, format)) {
        format = found;
        ioKind = found->kinds.front();
        ioFile.SetKind(ioKind);
    }
    // Neither kind nor contents led to a reader, so it is read as text. The table must therefore
    // have a reader for that kind.
    if (!format) format = FindReader(text);

    // The reader is told TEXT while ioKind stays ASCM for the caller. If the contents have changed
    // ioKind meanwhile, that kind is passed on.
    const VCode kind = isAnyText && ioKind == "ASCM"_code ? text : ioKind;
    const int32_t result = format->read(ioDocument, ioStream, &ioFile, kind, ioWarnings);
    // The contents themselves spoke for this reader, so its kWrongKind is final and no other is
    // tried.
    const bool isNothingElse = found && found->read == format->read;
    if (result != kWrongKind || !format->otherwise || isNothingElse) return result;
    ioKind = format->otherwise;
    ioStream.DoSetPos(0);
    // Starts over with the substitute kind, contents included. The substitutes in the table must
    // come to an end, or so would this not.
    return Read(ioDocument, ioStream, ioFile, ioKind, ioWarnings);
}

static int32_t ReadFile(xVergoDocument& ioDocument, VFile& ioFile, VCode& ioKind, VString& ioWarnings) {
    VFileStream stream(&ioFile);
    return stream.DoOpenReading() ? kNotOpened : Read(ioDocument, stream, ioFile, ioKind, ioWarnings);
}

// ---- The document's file ----

int32_t ImportDocumentFile(xVergoDocument& ioDocument, std::unique_ptr<VFile> inFile, VCode& ioKind,
                           VString& ioWarnings) {
    xVergoFiling& filing = ioDocument.GetFiling();
    // Remembered so that the old file is held open again only if it was before.
    const bool hadFile = filing.IsFileOpen();
    filing.KeepFileOpen(false); // it may be the same
    const int32_t result = ReadContents(ioDocument, [&] {
        const int32_t read = ioDocument.GetWork().Run([&] {
            const int32_t read = ReadFile(ioDocument, *inFile, ioKind, ioWarnings);
            // Only foreign formats are measured here, and within Run, as part of the same long
            // work.
            if (GetRemains(read) == xVergoRemains::kWhatWasRead && !IsNative(ioKind)) ioDocument.UpdateMeasuring();
            return read;
        });
        if (hadFile) filing.KeepFileOpen(true); // the title of a document that is put back tells it
        return read;
    });
    // Only now does the document take the new file. After any other result its filing keeps the
    // old one, and inFile goes when this returns.
    if (GetRemains(result) == xVergoRemains::kWhatWasRead) {
        // Asked before the next line overwrites the kind. A template or a foreign file is not the
        // document's own, so the document starts out modified.
        const bool isOwn = IsNative(ioKind) && inFile->GetKind() != kTemplateKind;
        inFile->SetKind(kDocumentKind);
        filing.SetFile(std::move(inFile), isOwn);
        filing.SetModified(!isOwn);
        filing.NoteOrigin();
    }
    return result;
}

void ReportOpening(xVergoDocument& ioDocument, int32_t inResult, const VString& inWarnings) {
    switch (inResult) {
    case kDone:
    // A user who has stopped the reading needs no alert.
    case kStopped: return;
    case kRepaired: return ioDocument.GetOwner().GetQuestions().AskRepair();
    case kContentLeft: return gSystem->Alert(inWarnings);
    case kNoMemory: return ShowPlugInAlert(kNoMemoryAlert);
    case kDamaged: return ShowPlugInAlert(kDamagedAlert);
    case kWrongKind: return ShowPlugInAlert(kWrongKindAlert);
    case kFromWord: return ShowPlugInAlert(kPasswordAlert);
    case kBadTextHeader: return ShowPlugInAlert(kUnknownVersionAlert);
    case kRecordNotLoaded: return ShowPlugInAlert(kRecordNotReadAlert);
    default: return ShowPlugInAlert(kNotOpenedAlert);
    }
}

void OpenDocumentFile(xVergoDocument& ioDocument, std::unique_ptr<VFile> inFile, VCode inKind, xVergoAsker inAsker) {
    // When the user declines, the file is dropped unread and the status variable stays as it was.
    if (!ioDocument.GetOwner().GetQuestions().CanReplace(inAsker)) return;
    VText warnings;
    const int32_t result = ImportDocumentFile(ioDocument, std::move(inFile), inKind, warnings);
    ReportOpening(ioDocument, result, warnings);
    ioDocument.SetStatusVariable(true);
}

void OpenDocumentWithDialog(xVergoDocument& ioDocument, xVergoAsker inAsker) {
    VCode kind = 0;
    auto file = gSystem->SelectFileToOpen(*gPlugInResFile, GetResourceBase(), kind);
    // Set before the file is moved away below, after which the pointer would be null.
    ioDocument.SetStatusVariable(file != nullptr);
    if (file) OpenDocumentFile(ioDocument, std::move(file), kind, inAsker);
}

// ---- Style sheets of others ----

static bool AddStyleSheets(xVergoDocument& ioDocument, std::span<const uint8_t> inContainer) {
    const VBlockID block = gMemory->NewHandleFromData(inContainer.data(), uint32_t(inContainer.size()));
    auto container = std::make_unique<VMemResFile>(block, false);
    // Noted now, because the container is gone by the time this is answered.
    const bool isOpen = container->IsOpen();
    const xVergoStyleSheets others(container, ioDocument.GetFonts());
    for (const int16_t id : others.GetStyleSheetList()) {
        xVergoStyleSheet styleSheet;
        VText name;
        // Default sheets are passed over, as are those that cannot be loaded; neither changes the
        // answer, which tells only whether the container opened.
        if (!others.LoadResource(id, styleSheet) || styleSheet.isDefault) continue;
        others.GetStyleSheetName(id, name, false);
        ioDocument.GetStyleSheets().AddResource(styleSheet, name);
    }
    // The container works on the block, so it has to go first.
    container = nullptr;
    gMemory->DisposeHandle(block);
    return isOpen;
}

// Adds the sheets to those of the document and leaves its text alone. An error of the container is
// answered as it is, before anything has changed.
int32_t ImportStyleSheets(xVergoDocument& ioDocument, VStream& ioStream) {
    std::vector<uint8_t> container;
    if (const int32_t error = ReadNativeContainer(ioStream, container)) return error;
    if (!AddStyleSheets(ioDocument, container)) return kDamaged;
    ioDocument.GetFiling().SetModified(true);
    return kDone;
}

void ImportStyleSheetsFromFile(xVergoDocument& ioDocument) {
    constexpr int16_t dialog = 3;
    VCode kind = 0;
    const auto file = gSystem->SelectFileToOpen(*gPlugInResFile, int16_t(GetResourceBase() + dialog), kind);
    if (!file) return;
    VFileStream stream(file.get());
    // Opening is tried first, so a file that cannot be opened is reported as such, whatever its
    // kind.
    const int32_t result = stream.DoOpenReading() ? kNotOpened
                           : IsNative(kind)       ? ImportStyleSheets(ioDocument, stream)
                                                  : kWrongKind;
    ReportOpening(ioDocument, result);
}
