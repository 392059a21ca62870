/*
 * Keeps the document's fonts in two structures that must stay in step: a list, in which a font's
 * place is its number, and a map from names back to numbers. Names come in through a lookup that
 * adds what it doesn't find, or from a stored table that replaces the whole content. Entries are
 * appended and never removed singly, so numbers already given out hold until a reset or a
 * successful read. Only the names are stored; family and installed state are worked out anew on
 * this machine.
 */
#include "text/xVergoFontTable.h"

#include "Platform/text/Collation.h"
#include "Platform/text/Fonts.h"
#include "core/VArrays.h"
#include "text/xVergoChunks.h"

#include <algorithm>
#include <set>

using namespace oldpack;

// Decides which names count as the same key in both the map and the set of installed fonts. When
// one name is the start of the other, the shorter comes first.
bool xVergoFontTable::NameOrder::operator()(std::u16string_view inA, std::u16string_view inB) const {
    const size_t shared = std::min(inA.size(), inB.size());
    for (size_t i = 0; i < shared; i++)
        if (const int32_t order = platform::CompareCharacters(inA[i], inB[i], false)) return order < 0;
    return inA.size() < inB.size();
}

void xVergoFontTable::ResetFontTable(const VString& inDefaultFont) {
    fFonts.clear();
    fNumbers.clear();
    GetFontNumber(inDefaultFont);
    // The default font counts as installed even when the platform doesn't list it.
    fFonts.front().installed = true;
    fDefaultFamily = fFonts.front().family;
}

int32_t xVergoFontTable::GetFontNumber(const VString& inName) {
    const VText name(inName);
    const StStringChars characters(name);
    const auto known = fNumbers.find(characters.View());
    if (known != fNumbers.end()) return known->second;
    // A full table answers with the default font's number and leaves the new name out.
    if (CountFonts() == INT16_MAX) return 1; // texts have no more numbers
    AddFont(characters.View());
    return CountFonts();
}

void xVergoFontTable::AddFont(std::u16string_view inName) {
    // Built at the first call and kept for the whole run, so a font installed later isn't noticed.
    static const std::set<std::u16string, NameOrder> installed = [] {
        std::set<std::u16string, NameOrder> names;
        for (const platform::FontFamily& family : platform::InstalledFonts()) names.insert(family.name);
        return names;
    }();
    fFonts.push_back({std::u16string(inName), platform::FontNumber(inName), installed.contains(inName)});
    // The entry is already in the list, so the count is its number. For a name the map already
    // holds, the first number stays.
    fNumbers.emplace(inName, CountFonts());
}

bool xVergoFontTable::GetFontName(int32_t inNumber, VString& outName) const {
    outName.Clear();
    if (inNumber < 1 || inNumber > CountFonts()) return false;
    const Entry& font = fFonts[size_t(inNumber - 1)];
    outName.FromUniChars(font.name.data(), 0, int32_t(font.name.size()));
    return font.installed;
}

int16_t xVergoFontTable::GetFamily(int32_t inNumber) const {
    const bool known = inNumber >= 1 && inNumber <= CountFonts();
    return known ? fFonts[size_t(inNumber - 1)].family : fDefaultFamily;
}

constexpr VCode kTag = "wFNT"_code, kVersion = "0100"_code;

bool xVergoFontTable::WriteFontTable(VResourceFile& ioContainer) const {
    return WriteChunk(ioContainer, kTag, 0, [this](VStream& stream) { Write(stream); });
}

bool xVergoFontTable::ReadFontTable(VResourceFile& inContainer) {
    return ReadChunk(inContainer, kTag, 0, [this](VStream& stream) { return Read(stream); });
}

bool xVergoFontTable::Write(VStream& ioStream) const {
    VArrayString names;
    for (const Entry& font : fFonts) names.AppendString(VText(font.name));
    WriteHead(ioStream, kTag, kVersion);
    return names.WriteToStream(ioStream) == VE_OK;
}

bool xVergoFontTable::Read(VStream& ioStream) {
    VArrayString names;
    if (!ReadHead(ioStream, kTag, kVersion) || names.ReadFromStream(ioStream) || names.GetCount() == 0) return false;
    fFonts.clear();
    fNumbers.clear();
    VText name;
    // Adding in stored order gives the i-th name the number i again, as the text expects.
    for (int32_t i = 1; i <= names.GetCount(); i++) {
        names.GetString(name, nullptr, i);
        AddFont(StStringChars(name).View());
    }
    return true;
}
