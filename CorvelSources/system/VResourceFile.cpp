#include "system/VResourceFile.h"

#include "Platform/Bytes.h"
#include "Platform/text/Unicode.h"
#include "core/VArrays.h"
#include "core/VMemoryMgr.h"

namespace oldpack {

VResourceFile* gPlugInResFile = nullptr;

int16_t VResourceFile::AddResourceFromBlock(VBlockID& ioBlock, VCode inType, int16_t inID, const VString* inName) {
    int16_t id;
    {
        VBlockLock data(ioBlock);
        id = AddResource(inType, inID, inName, data.Data(), data.Size());
    }
    gMemory->DisposeHandle(ioBlock);
    ioBlock = 0;
    return id;
}

// Names that are numbers stand for them: "128", but not "0128".
VBlockID VResourceFile::GetResourceByNameString(VCode inType, const VString& inName) {
    VStr<15> number;
    number.FromWord(inName.GetWord());
    const bool isNumber = number.CompareTextOptionOff(inName, 1) == 0;
    return GetResource(inType, isNumber ? inName.GetWord() : GetIDFromName(inType, inName));
}

int16_t VResourceFile::GetIDFromCString(VCode inType, const char* inName) {
    return GetIDFromName(inType, VStr<255>(inName));
}

int16_t VResourceFile::GetIDFromPString(VCode inType, const uint8_t* inName) {
    return GetIDFromName(inType, VStr<255>(inName));
}

VBlockID VResourceFile::GetResourceByPName(VCode inType, const uint8_t* inName) {
    return GetResource(inType, GetIDFromPString(inType, inName));
}

VBlockID VResourceFile::GetResourceByCName(VCode inType, const char* inName) {
    return GetResource(inType, GetIDFromCString(inType, inName));
}

static void SetText(VString& outText, std::span<const uint8_t> inText) {
    const std::u16string text = platform::FromMacRoman({reinterpret_cast<const char*>(inText.data()), inText.size()});
    outText.FromBlock(text.data(), int32_t(text.size()), kUniChars);
}

// Takes the length-prefixed text at the front of ioBytes; false when it is not whole.
static bool TakeText(std::span<const uint8_t>& ioBytes, std::span<const uint8_t>& outText) {
    if (ioBytes.empty() || ioBytes.size() <= ioBytes[0]) return false;
    outText = ioBytes.subspan(1, ioBytes[0]);
    ioBytes = ioBytes.subspan(1 + outText.size());
    return true;
}

static std::span<const uint8_t> GetListTexts(std::span<const uint8_t> inList, int32_t& outCount) {
    outCount = inList.size() < 2 ? 0 : platform::GetU16(inList.data());
    return inList.subspan(outCount ? 2 : 0);
}

void VResourceFile::GetString(VString& outText, int16_t inID, int32_t inIndex) {
    outText.ClearText(false);
    std::span<const uint8_t> text;
    if (inIndex <= 0) {
        StResource string(*this, "STR "_code, inID);
        std::span<const uint8_t> bytes = string.Bytes();
        if (TakeText(bytes, text)) SetText(outText, text);
        return;
    }
    if (fStrListID != inID || !fStrListHandle) {
        DropStringCache();
        fStrListHandle = GetResource("STR#"_code, inID);
        fStrListID = inID;
    }
    if (!fStrListHandle) return;
    const auto* list = static_cast<const uint8_t*>(LoadResource(fStrListHandle));
    if (!list) return;
    int32_t count;
    std::span<const uint8_t> texts = GetListTexts({list, GetResourceDataSize(fStrListHandle)}, count);
    bool found = inIndex <= count;
    for (int32_t i = 0; i < inIndex && found; i++) found = TakeText(texts, text);
    if (found) SetText(outText, text);
    UnlockResource(fStrListHandle);
}

void VResourceFile::DropStringCache() {
    if (fStrListHandle) ReleaseResourceHandle(fStrListHandle);
    fStrListHandle = 0;
    fStrListID = -1;
}

void VResourceFile::GetNamedString(VString& outText, const VString& inName, int32_t inIndex) {
    GetString(outText, GetIDFromName(inIndex > 0 ? "STR#"_code : "STR "_code, inName), inIndex);
}

void VResourceFile::AppendStringList(VArrayString& ioTexts, int16_t inID) {
    DropStringCache();
    StResource list(*this, "STR#"_code, inID);
    int32_t count;
    std::span<const uint8_t> texts = GetListTexts(list.Bytes(), count), text;
    VStr<255> item;
    for (int32_t i = 0; i < count && TakeText(texts, text); i++) {
        SetText(item, text);
        ioTexts.AppendString(item);
    }
}

void VResourceFile::GetStringList(VArrayString& outTexts, int16_t inID) {
    outTexts.SetCount(0);
    AppendStringList(outTexts, inID);
}

std::unique_ptr<VArrayString> VResourceFile::NewStringList(int16_t inID) {
    auto texts = std::make_unique<VArrayString>();
    AppendStringList(*texts, inID);
    return texts->GetCount() ? std::move(texts) : nullptr;
}

std::unique_ptr<VArrayString> VResourceFile::NewStringListByName(const VString& inName) {
    const int16_t id = GetIDFromName("STR#"_code, inName);
    return id == -1 ? nullptr : NewStringList(id);
}

void VResourceFile::ResolveStringReference(VString& outText, std::span<const uint8_t> inField) {
    VStr<255> text;
    if (!inField.empty()) SetText(text, inField.subspan(1, std::min<size_t>(inField[0], inField.size() - 1)));
    if (text.GetUniCharAt(1) != ':') {
        outText.FromString(text);
        return;
    }
    VStr<255> index(text);
    const int32_t comma = text.FindUniChar(',');
    index.Substring(comma + 1, text.GetLength() - comma);
    text.Substring(2, (comma ? comma : text.GetLength() + 1) - 2);
    GetString(outText, text.GetWord(), comma ? index.GetLong() : 0);
}

} // namespace oldpack
