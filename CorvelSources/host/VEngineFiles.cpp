// Folders, and the documents that the host keeps by name.
#include "HostCalls.h"
#include "core/VMemoryMgr.h"
#include "system/VFolder.h"
#include "system/VSystem.h"

namespace oldpack {

// The folder is made from whatever path the host gives, unlike GetFolderByKind, which returns null
// for an empty path.
std::unique_ptr<VFolder> VEngine::GetHostFolder() {
    VText path;
    TakeText(Ask(kQoGetFolder).text, path);
    return std::make_unique<VFolder>(path);
}

std::unique_ptr<VFolder> VEngine::GetFolderByKind(int32_t inKind) {
    VText path;
    TakeText(Ask(kQoGetFolderByKind, {.param1 = inKind}).text, path);
    return path.IsEmpty() ? nullptr : std::make_unique<VFolder>(path);
}

void VEngine::GetDefaultFolderPath(VString& outPath) {
    TakeText(Ask(HasSharedFolders() ? kQoGetPathA : kQoGetPathB).text, outPath);
    // The search begins at the end of the path, and the position it finds becomes the new length,
    // so the part behind the colon is dropped.
    outPath.SetLength(outPath.FindUniChar(u':', outPath.GetLength(), true));
}

void VEngine::GetSharedFolderPath(VString& outPath) { TakeText(Ask(kQoGetPathC).text, outPath); }

// A document may be stored under its name with its kind behind it.
static QoCallBlock FindDocument(const VString& inName, VCode inType, VCode inCreator) {
    // Tries the plain name first, then once more with the type appended: "Notes" of type TEXT is
    // looked for as "Notes.TEXT". Type and creator stay in the question for the second try. The
    // second answer is returned even if it has an error, so the caller must check it and take its
    // handle.
    QoCallBlock question = NamedBlock(inName);
    question.param3 = int32_t(inType);
    question.param4 = int32_t(inCreator);
    QoCallBlock answer = Ask(kQoReadDocument, question);
    if (!answer.error) return answer;

    // The failed answer may have brought a handle, which would be lost when the second answer
    // replaces it.
    platform::DisposeHandle(answer.handle);
    VStr<255> name(inName);
    VStr<4> type;
    type.FromFourCharCode(inType);
    name.AppendUniChar(u'.');
    name.AppendString(type);
    name.ToUniChars(question.text, 256);
    return Ask(kQoReadDocument, question);
}

bool VEngine::ReadHostDocument(const VString& inName, VCode inKind, VCode inCreator, VBlockID ioBlock) {
    const QoCallBlock answer = FindDocument(inName, gSystem->GetKindCodeFromVirtualKind(inKind), inCreator);
    // The handle is taken over before the error is looked at, so the early return below doesn't
    // leave it behind.
    const platform::Buffer data = platform::TakeBuffer(answer.handle);
    if (answer.error || !data.Data() || !gMemory->SetHandleSize(ioBlock, uint32_t(data.Size()))) return false;
    // Locked only after the resize, since the size copied below is the block's new one.
    const VBlockLock block(ioBlock);
    VMemoryMgr::CopyBlock(data.Data(), block.Data(), block.Size());
    return true;
}

bool VEngine::WriteHostDocument(const VString& inName, VCode inKind, VCode inCreator, VBlockID inBlock) {
    // The host reads through the raw pointer, so the lock has to last until the call has returned.
    const VBlockLock data(inBlock);
    QoCallBlock block = NamedBlock(inName);
    block.pointer = data.Data();
    block.param2 = int32_t(data.Size());
    block.param3 = int32_t(gSystem->GetMacKindFromVirtualKind(inKind));
    block.param4 = int32_t(inCreator);
    return Ask(kQoWriteDocument, block).error == 0;
}

bool VEngine::HostDocumentExists(const VString& inName) {
    return Ask(kQoDocumentExists, NamedBlock(inName)).param1 > 0;
}

void VEngine::OpenURL(const VString& inTarget, bool inIsURL) {
    QoCallBlock block;
    StringToHostText(&inTarget, block.textValue);
    block.param1 = inIsURL ? int32_t("URL "_code) : 0;
    Ask(kQoOpenURL, block);
    // The text made by StringToHostText is the caller's to give back, and the host needs it until
    // the call is over.
    ReleaseHostText(block.textValue);
}

} // namespace oldpack
