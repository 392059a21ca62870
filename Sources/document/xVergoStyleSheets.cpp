/*
 * Keeps a document's style sheets as resources of one type in a container and finds them by
 * number, by place in the list or by name. Reading goes through Read, which fills a style sheet
 * from its chunk, and LoadResource then turns the stored font name into a number of this
 * document's font table. Writing goes the other way: the font number becomes a name before the
 * bytes are made, since numbers belong to one document. Adding, updating and removing call
 * NoteChange, so that others can compare GetLastChange. Removing also remembers the highest number
 * given up, on which MakeNumber and Exchange rely.
 */
#include "document/xVergoStyleSheets.h"

#include "system/VMemResFile.h"
#include "text/xVergoChunks.h"
#include "text/xVergoResources.h"

#include "Platform/text/Unicode.h"

#include <algorithm>
#include <map>

using namespace oldpack;

constexpr VCode kType = "wSTL"_code;

// ---- The list ----

int32_t xVergoStyleSheets::CountStyleSheets() const { return fContainer->CountResources(kType); }

std::vector<int16_t> xVergoStyleSheets::GetStyleSheetList() const {
    // The container may hand back no array at all, which counts here as an empty list.
    const std::unique_ptr<VArrayWord> ids = fContainer->GetResourceIDs(kType);
    return ids ? ids->GetElements() : std::vector<int16_t>();
}

bool xVergoStyleSheets::GetStyleSheetId(int32_t inIndex, int16_t& outID) const {
    // Places count from 1, so 0 and anything above the count are refused, and outID stays as it
    // was.
    if (inIndex < 1 || inIndex > CountStyleSheets()) return false;
    outID = fContainer->GetIDByIndex(kType, inIndex);
    return true;
}

int32_t xVergoStyleSheets::FindStyleSheetIndex(int16_t inID) const {
    const std::vector<int16_t> ids = GetStyleSheetList();
    const auto found = std::ranges::find(ids, inID);
    // With the numbers 5 and 9 in the list, 9 is found at offset 1 and gives place 2.
    return found == ids.end() ? -1 : int32_t(found - ids.begin()) + 1;
}

static bool Read(VMemResFile& inContainer, int16_t inID, xVergoStyleSheet& outStyleSheet) {
    return ReadChunk(inContainer, kType, inID, [&](VStream& stream) { return outStyleSheet.Read(stream); });
}

// The resource's own name is the fallback, and the name inside the chunk replaces it unless that
// is empty. A style sheet that exists but can't be read still gives true with the fallback. A
// false result doesn't mean that outName is untouched.
bool xVergoStyleSheets::GetStyleSheetName(int16_t inID, VString& outName, bool inWithShortcut) const {
    fContainer->GetResourceName(outName, kType, inID);
    if (!fContainer->ResourceExists(kType, inID)) return false;
    xVergoStyleSheet styleSheet;
    if (!Read(*fContainer, inID, styleSheet)) return true;
    if (!styleSheet.name.IsEmpty()) outName.FromString(styleSheet.name);
    // A shortcut of 0 means that there is none.
    if (!inWithShortcut || !styleSheet.shortcut) return true;
    VStr<31> text;
    GetPlugInText(kLabelTexts, kBeforeShortcutLabel, text);
    outName.AppendString(text);
    outName.AppendUniChar(UniChar(styleSheet.shortcut));
    GetPlugInText(kLabelTexts, kBehindShortcutLabel, text);
    outName.AppendString(text);
    return true;
}

void xVergoStyleSheets::GetStyleSheetNames(VArrayString& outNames, bool inWithShortcut) const {
    outNames.Clear();
    VText name;
    std::map<std::u16string, int32_t> counts;
    for (const int16_t id : GetStyleSheetList()) {
        GetStyleSheetName(id, name, inWithShortcut);
        // Counting uses the name before a number is added. Three style sheets called Note come out
        // as "Note", "Note (2)" and "Note (3)".
        if (const int32_t number = ++counts[name.CreateCFString()]; number > 1)
            name.AppendUniCString((u" (" + platform::ToUTF16(std::to_string(number)) + u")").c_str());
        outNames.AppendString(name);
    }
}

void xVergoStyleSheets::MakeNewStyleSheetName(uint32_t& ioCounter, VString& outName) const {
    do {
        GetPlugInText(kStyleSheetTexts, 2, outName);
        // The counter goes up before it is used and keeps the number that was free. From 0, with
        // the first name taken, it ends at 2, and the next call begins with 3.
        outName.AppendLong8Formatted(++ioCounter, 0);
    } while (HasName(outName));
}

// ---- Style sheets ----

bool xVergoStyleSheets::LoadResource(int16_t inID, xVergoStyleSheet& outStyleSheet) const {
    if (!Read(*fContainer, inID, outStyleSheet)) return false;
    const VString& font = outStyleSheet.fontName;
    // Font number 1 stands in when the style sheet names no font.
    outStyleSheet.format.properties.SetProperty(PROP_FONT, font.IsEmpty() ? 1 : fFonts.GetFontNumber(font));
    return true;
}

int16_t xVergoStyleSheets::FindName(const VString& inName) const {
    VText name;
    // Names are compared without their shortcuts, and the first match in the order of the list
    // wins.
    for (const int16_t id : GetStyleSheetList())
        if (GetStyleSheetName(id, name, false) && name.CompareTextOptionOff(inName) == 0) return id;
    return -1;
}

bool xVergoStyleSheets::HasName(const VString& inName) const {
    // FindName's -1 is checked with the container too, so the answer rests on whether the resource
    // is there.
    return fContainer->ResourceExists(kType, FindName(inName));
}

bool xVergoStyleSheets::CanBeNamed(const VString& inName, int16_t inID) const {
    VText own;
    // Its own name would be found as taken, so keeping it is allowed before HasName is asked.
    const bool keepsName = GetStyleSheetName(inID, own, false) && own.CompareTextOptionOff(inName) == 0;
    return keepsName || (!inName.IsBlank() && !HasName(inName));
}

bool xVergoStyleSheets::LoadNamedResource(const VString& inName, xVergoStyleSheet& outStyleSheet) const {
    const int16_t id = FindName(inName);
    return fContainer->ResourceExists(kType, id) && LoadResource(id, outStyleSheet);
}

// Behind the last one; -1 leaves it to the container.
int16_t xVergoStyleSheets::MakeNumber() const {
    const std::vector<int16_t> ids = GetStyleSheetList();
    // Counting from the removed ones as well keeps their numbers free for a return. With 1 and 4
    // in the list and 7 removed, the new one gets 8.
    const int16_t last = ids.empty() ? fLastRemoved : std::max(fLastRemoved, std::ranges::max(ids));
    return last < INT16_MAX ? int16_t(last + 1) : int16_t(-1);
}

int16_t xVergoStyleSheets::AddResource(xVergoStyleSheet& inStyleSheet, const VString& inName, int16_t inID) {
    // The caller's style sheet is changed too: it gets the font name and the new name that are
    // written.
    fFonts.GetFontName(inStyleSheet.format.properties.GetProperty(PROP_FONT), inStyleSheet.fontName);
    inStyleSheet.name.FromString(inName);
    const std::vector<uint8_t> bytes = WriteToMemory([&](VStream& stream) { inStyleSheet.Write(stream); });
    if (bytes.empty()) return -1;
    if (inID == -1) inID = MakeNumber();
    NoteChange();
    return fContainer->AddResource(kType, inID, &inName, bytes.data(), uint32_t(bytes.size()));
}

bool xVergoStyleSheets::UpdateResource(xVergoStyleSheet& inStyleSheet, int16_t inID, const VString* inNewName) {
    // This overwrites the name in inStyleSheet, so that a style sheet written without a new name
    // keeps the stored one. For that reason inNewName must not point to that same field.
    if (!GetStyleSheetName(inID, inStyleSheet.name, false)) return false;
    if (inNewName) inStyleSheet.name.FromString(*inNewName);
    fFonts.GetFontName(inStyleSheet.format.properties.GetProperty(PROP_FONT), inStyleSheet.fontName);
    if (!WriteChunk(*fContainer, kType, inID, [&](VStream& stream) { inStyleSheet.Write(stream); })) return false;
    if (inNewName) fContainer->SetResourceInfo(kType, inID, *inNewName);
    NoteChange();
    return true;
}

int16_t xVergoStyleSheets::FindOrAdd(xVergoStyleSheet& inStyleSheet, const VString& inName) {
    const int16_t id = FindName(inName);
    // One that already has the name wins as it is; its format isn't compared with the one offered.
    return fContainer->ResourceExists(kType, id) ? id : AddResource(inStyleSheet, inName);
}

bool xVergoStyleSheets::RemoveStyleSheet(int16_t inID) {
    fLastRemoved = std::max(fLastRemoved, inID);
    NoteChange();
    return fContainer->RemoveResource(kType, inID);
}

std::optional<xVergoStyleSheet> xVergoStyleSheets::Find(int16_t inID) const {
    std::optional<xVergoStyleSheet> found(std::in_place);
    if (!LoadResource(inID, *found)) return std::nullopt;
    // The name in the chunk may be empty, so the one with the fallback replaces it.
    GetStyleSheetName(inID, found->name, false);
    return found;
}

// Swaps the stored style sheet with the one held by the caller, where an empty optional stands for
// none. A second call with the same variable swaps them back, which suits undo and redo.
void xVergoStyleSheets::Exchange(int16_t inID, std::optional<xVergoStyleSheet>& ioOther) {
    std::optional<xVergoStyleSheet> now = Find(inID);
    if (ioOther) {
        // A copy is needed, because UpdateResource writes over the name in the style sheet before
        // it reads the new one.
        const VText name(ioOther->name);
        if (now)
            UpdateResource(*ioOther, inID, &name);
        else
            AddResource(*ioOther, name, inID);
    } else if (now)
        RemoveStyleSheet(inID);
    ioOther = std::move(now);
}
