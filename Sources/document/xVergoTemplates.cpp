// Templates: documents that areas begin with, found by the area's name.
#include "core/VMemoryStreams.h"
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoFileFormats.h"
#include "document/xVergoNativeFile.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFileStream.h"
#include "system/VFolder.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResources.h"

using namespace oldpack;

constexpr VCode kCreator = "QoW7"_code;

// Names of areas and hosts become names of files: one that says something of folders must not lead elsewhere.
static VText MakeFileName(const VString& inName) {
    // Separators and control characters become hyphens, and so does a dot in front. "../x" first
    // turns into "..-x" and then into "-.-x", which names a plain file.
    std::u16string name = inName.CreateCFString();
    for (char16_t& c : name)
        if (c < ' ' || c == ':' || c == '/') c = u'-';
    if (name.starts_with(u'.')) name.front() = u'-';
    return VText(name);
}

static VText GetName(const xVergoDocument& inDocument) {
    VText area;
    inDocument.GetOwner().GetAreaName(area);
    VText name = MakeFileName(area);
    // An area called Letter has the template "Letter_.QVT", both in folders and in the host's
    // document.
    name.AppendCString("_.QVT", kMacChars);
    return name;
}

// ---- Where they lie ----

// Users of one host program share theirs, where there are shared folders; else they lie beside the host's document.
static VFolder GetFolder(bool inCreate) {
    VText path;
    if (!gEngine->HasSharedFolders()) {
        gEngine->GetDefaultFolderPath(path);
        return VFolder(path);
    }
    VText label;
    GetPlugInText(kLabelTexts, kTemplatesLabel, label);
    gEngine->GetSharedFolderPath(path);
    // Two levels lie below the shared folder: one with the label, and in it one for the host
    // program. The outer one is created first, so that the inner one has a place to go.
    for (const VText& name : {label, MakeFileName(gEngine->GetHostText1())}) {
        path.AppendString(name);
        path.AppendUniChar(u':');
        if (inCreate) VFolder(path).Create(false);
    }
    return VFolder(path);
}

static std::unique_ptr<VFile> FindTemplate(const VString& inName) {
    // Looking for a template creates no folders. After the templates folder comes the default one,
    // where the plain name is tried first.
    auto file = std::make_unique<VFile>(GetFolder(false), inName);
    if (file->Exists()) return file;
    VText path;
    gEngine->GetDefaultFolderPath(path);
    path.AppendString(inName);
    for (const char* extension : {"", ".QVR"}) {
        // The extension is added to the same path, so the second round looks for the name with
        // ".QVR" behind ".QVT".
        path.AppendCString(extension, kMacChars);
        file = std::make_unique<VFile>(path);
        if (file->Exists()) return file;
    }
    return nullptr;
}

// ---- Opening ----

static int32_t Read(xVergoDocument& ioDocument, VStream& ioStream) {
    // A stream that can't be opened gives kDamaged without an alert; the alerts below are for
    // contents that were read and refused.
    if (ioStream.DoOpenReading()) return kDamaged;
    const int32_t result = ReadStoredDocument(ioDocument, ioStream);
    if (result == kWrongKind) ShowPlugInAlert(kWrongKindAlert);
    if (result == kDamaged) ShowPlugInAlert(kDamagedAlert);
    if (result != kRepaired) return result;
    // A repaired document counts as opened: the owner is told to ask about the repair, and callers
    // get kDone.
    ioDocument.GetOwner().GetQuestions().AskRepair();
    return kDone;
}

static int32_t ReadFromHost(xVergoDocument& ioDocument, const VString& inName) {
    VBlockID block = gMemory->NewHandle();
    int32_t result = kDamaged;
    // The older kind is tried when the current one isn't found. With neither, the result stays
    // kDamaged and no alert is shown.
    if (gEngine->ReadHostDocument(inName, kDocumentKind, kCreator, block) ||
        gEngine->ReadHostDocument(inName, kOlderDocumentKind, kCreator, block)) {
        // The stream works on the handle, so its block must end before the handle is disposed of.
        VHandleStream stream(&block);
        result = Read(ioDocument, stream);
    }
    gMemory->DisposeHandle(block);
    return result;
}

int32_t OpenTemplate(xVergoDocument& ioDocument) {
    // Areas that are offscreen or not shown get no template. The kDamaged returned here, as for a
    // missing template below, comes without an alert.
    if (ioDocument.GetOwner().IsOffscreen() || !ioDocument.GetOwner().IsShown()) return kDamaged;
    const VText name = GetName(ioDocument);
    if (gEngine->HasSharedFolders() && ioDocument.GetOptions().openTemplateInHost)
        return ReadFromHost(ioDocument, name);
    const std::unique_ptr<VFile> file = FindTemplate(name);
    if (!file) return kDamaged;
    VFileStream stream(file.get());
    return Read(ioDocument, stream);
}

// ---- Saving ----

static bool WriteToHost(xVergoDocument& ioDocument, const VString& inName) {
    const std::vector<uint8_t> bytes = WriteToMemory([&](VStream& stream) { WriteNativeDocument(ioDocument, stream); });
    // No bytes means that writing failed, and the host's document is left alone.
    if (bytes.empty()) return false;
    const VBlockID block = gMemory->NewHandleFromData(bytes.data(), uint32_t(bytes.size()));
    const bool written = block && gEngine->WriteHostDocument(inName, kTemplateKind, kCreator, block);
    gMemory->DisposeHandle(block);
    return written;
}

bool SaveAsTemplate(xVergoDocument& ioDocument) {
    const VText name = GetName(ioDocument);
    const bool toHost = gEngine->HasSharedFolders() && ioDocument.GetOptions().saveTemplateInHost;
    // The folders are created when the template goes to a file; for the host they are not needed.
    VFile file(GetFolder(!toHost), name, kTemplateKind, kCreator);
    // The question comes up when a template of that name is there already. A refusal returns false
    // without the alert for failed saving.
    if ((toHost ? gEngine->HostDocumentExists(name) : file.Exists()) && !AskPlugInQuestion(kReplaceTemplateQuestion))
        return false;
    const auto write = [&](VStream& stream) { return WriteNativeDocument(ioDocument, stream) ? kDone : kNotWritten; };
    const bool saved = toHost ? WriteToHost(ioDocument, name) : WriteFile(file, write) == kDone;
    if (!saved) ShowPlugInAlert(kTemplateNotSavedAlert);
    return saved;
}
