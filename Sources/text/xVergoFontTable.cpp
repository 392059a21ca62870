#include "text/xVergoFontTable.h"

#include "Platform/text/Fonts.h"
#include "core/VArrays.h"
#include "text/xVergoChunks.h"

#include <algorithm>

using namespace oldpack;

static const std::vector<platform::FontFamily>& GetInstalledFonts() {
    static const std::vector<platform::FontFamily> fonts = platform::InstalledFonts();
    return fonts;
}

void xVergoFontTable::ResetFontTable(const VString& inDefaultFont) {
    fFonts.clear();
    GetFontNumber(inDefaultFont);
    fFonts.front().installed = true;
    fDefaultFamily = fFonts.front().family;
}

int32_t xVergoFontTable::GetFontNumber(const VString& inName) {
    for (int32_t i = 0; i < CountFonts(); i++)
        if (VText(fFonts[size_t(i)].name).CompareText(inName) == 0) return i + 1;
    AddFont(inName);
    return CountFonts();
}

void xVergoFontTable::AddFont(const VString& inName) {
    const VText name(inName);
    const std::u16string text(StStringChars(name).View());
    const bool installed = std::ranges::any_of(
        GetInstalledFonts(), [&](const auto& family) { return VText(family.name).CompareText(name) == 0; });
    fFonts.push_back({text, platform::FontNumber(text), installed});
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
    VText name;
    for (int32_t i = 1; i <= names.GetCount(); i++) {
        names.GetString(name, nullptr, i);
        AddFont(name);
    }
    return true;
}
