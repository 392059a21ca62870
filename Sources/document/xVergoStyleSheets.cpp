#include "document/xVergoStyleSheets.h"

#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

constexpr VCode kType = "wSTL"_code;

// ---- The list ----

int32_t xVergoStyleSheets::CountStyleSheets() const { return fContainer->CountResources(kType); }

std::vector<int16_t> xVergoStyleSheets::GetStyleSheetList() const {
    const std::unique_ptr<VArrayWord> ids = fContainer->GetResourceIDs(kType);
    return ids ? ids->GetElements() : std::vector<int16_t>();
}

bool xVergoStyleSheets::GetStyleSheetId(int32_t inIndex, int16_t& outID) const {
    if (inIndex < 1 || inIndex > CountStyleSheets()) return false;
    outID = fContainer->GetIDByIndex(kType, inIndex);
    return true;
}

int32_t xVergoStyleSheets::FindStyleSheetIndex(int16_t inID) const {
    const std::vector<int16_t> ids = GetStyleSheetList();
    const auto found = std::ranges::find(ids, inID);
    return found == ids.end() ? -1 : int32_t(found - ids.begin()) + 1;
}

bool xVergoStyleSheets::GetStyleSheetName(int16_t inID, VString& outName, bool inWithShortcut) const {
    fContainer->GetResourceName(outName, kType, inID);
    if (!fContainer->ResourceExists(kType, inID)) return false;
    xVergoStyleSheet styleSheet;
    if (!inWithShortcut || !LoadResource(inID, styleSheet) || !styleSheet.shortcut) return true;
    VStr<31> text;
    GetPlugInText(kLabelTexts, 30, text);
    outName.AppendString(text);
    outName.AppendChar(uint8_t(styleSheet.shortcut), kMacChars);
    GetPlugInText(kLabelTexts, 31, text);
    outName.AppendString(text);
    return true;
}

void xVergoStyleSheets::GetStyleSheetNames(VArrayString& outNames, bool inWithShortcut) const {
    outNames.Clear();
    VText name;
    for (const int16_t id : GetStyleSheetList()) {
        GetStyleSheetName(id, name, inWithShortcut);
        outNames.AppendString(name);
    }
}

void xVergoStyleSheets::MakeNewStyleSheetName(uint32_t& ioCounter, VString& outName) {
    GetPlugInText(kStyleSheetTexts, 2, outName);
    outName.AppendLong8Formatted(++ioCounter, 0);
}

// ---- Style sheets ----

bool xVergoStyleSheets::LoadResource(int16_t inID, xVergoStyleSheet& outStyleSheet) const {
    const auto read = [&](VStream& stream) { return outStyleSheet.Read(stream); };
    if (!ReadChunk(*fContainer, kType, inID, read)) return false;
    const VString& font = outStyleSheet.fontName;
    outStyleSheet.format.properties.SetProperty(PROP_FONT, font.IsEmpty() ? 1 : fFonts.GetFontNumber(font));
    return true;
}

// The container keeps the beginning of a long name.
static int16_t FindName(VMemResFile& inContainer, const VString& inName) {
    return inContainer.GetIDFromName(kType, VMacStr<31>(inName));
}

bool xVergoStyleSheets::LoadNamedResource(const VString& inName, xVergoStyleSheet& outStyleSheet) const {
    return LoadResource(FindName(*fContainer, inName), outStyleSheet);
}

int16_t xVergoStyleSheets::AddResource(xVergoStyleSheet& inStyleSheet, const VString& inName, int16_t inID) {
    fFonts.GetFontName(inStyleSheet.format.properties.GetProperty(PROP_FONT), inStyleSheet.fontName);
    const std::vector<uint8_t> bytes = WriteToMemory([&](VStream& stream) { inStyleSheet.Write(stream); });
    if (bytes.empty()) return -1;
    if (inID == -1) {
        const std::vector<int16_t> ids = GetStyleSheetList();
        const int16_t last = ids.empty() ? INT16_MIN : std::ranges::max(ids);
        if (last < INT16_MAX) inID = int16_t(last + 1); // else the container finds a free one
    }
    NoteChange();
    return fContainer->AddResource(kType, inID, &inName, bytes.data(), uint32_t(bytes.size()));
}

bool xVergoStyleSheets::UpdateResource(xVergoStyleSheet& inStyleSheet, int16_t inID, const VString* inNewName) {
    if (!fContainer->ResourceExists(kType, inID)) return false;
    fFonts.GetFontName(inStyleSheet.format.properties.GetProperty(PROP_FONT), inStyleSheet.fontName);
    if (!WriteChunk(*fContainer, kType, inID, [&](VStream& stream) { inStyleSheet.Write(stream); })) return false;
    if (inNewName) fContainer->SetResourceInfo(kType, inID, *inNewName);
    NoteChange();
    return true;
}

int16_t xVergoStyleSheets::FindOrAdd(xVergoStyleSheet& inStyleSheet, const VString& inName) {
    const int16_t id = FindName(*fContainer, inName);
    return fContainer->ResourceExists(kType, id) ? id : AddResource(inStyleSheet, inName);
}

bool xVergoStyleSheets::RemoveStyleSheet(int16_t inID) {
    NoteChange();
    return fContainer->RemoveResource(kType, inID);
}
