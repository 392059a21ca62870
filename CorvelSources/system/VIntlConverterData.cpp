/*
 * Fetches the tables that convert the Mac and Windows character sets of one encoding to and from
 * Unicode. The constructor asks the host, then conversion files, then language resources, and
 * tries each source only when the ones before it failed. The host and file readers fill local sets
 * and move them into the members once all four tables were accepted, so a failure there leaves the
 * members untouched for the next source.
 */
#include "system/VIntlConverterData.h"

#include "host/VEngine.h"
#include "system/VLanguages.h"

#include "Platform/Bytes.h"

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <iterator>

namespace oldpack {

VIntlConverterData::VIntlConverterData(int32_t inEncodingCode) : fEncodingCode(inEncodingCode) {
    if (!LoadFromHost() && !LoadFromFiles()) LoadFromResources();
}

bool VIntlConverterData::LoadFromHost() {
    QoConverterTables tables;
    QoCallExBlock block;
    block.param1 = fEncodingCode;
    block.pointer = &tables;
    if (!QoCallEx) return false;
    QoCallEx(kQoGetConverterTables, &block);
    if (block.error) return false;

    const auto bytes = [](const QoTable& table) {
        return VTableBytes(static_cast<const uint8_t*>(table.data), table.data ? size_t(std::max(table.size, 0)) : 0);
    };
    const auto read = tables.newFormat ? &VCharSet::ReadIndexed : &VCharSet::ReadSearched;
    VCharSet mac, win;
    const bool complete = (mac.*read)(bytes(tables.macToUnicode), bytes(tables.unicodeToMac)) &&
                          (win.*read)(bytes(tables.winToUnicode), bytes(tables.unicodeToWin));
    if (complete) fMac = std::move(mac), fWin = std::move(win);

    // Runs even when a table was refused, since the host gave the tables out once the first call
    // succeeded.
    QoCallExBlock release;
    release.param1 = fEncodingCode;
    QoCallEx(kQoReleaseConverterTables, &release);
    return complete;
}

bool VIntlConverterData::ReadFile(VTableBytes inFile) {
    using platform::GetU32;
    constexpr size_t kHeader = 44;
    if (inFile.size() < kHeader || GetU32(&inFile[0]) != "UCVT"_code || GetU32(&inFile[8]) != uint32_t(fEncodingCode))
        return false;
    const auto table = [&](size_t where) {
        // Offsets count from the start of the file. One past the end is cut back to give an empty
        // table, and a good one runs to the end of the file, not to the next table.
        return inFile.subspan(std::min<size_t>(GetU32(&inFile[where]), inFile.size()));
    };
    const VTableBytes macToUnicode = table(12), unicodeToMac = table(16), winToUnicode = table(20),
                      unicodeToWin = table(24);
    VCharSet mac, win;
    if (!mac.ReadIndexed(macToUnicode, unicodeToMac) || !win.ReadIndexed(winToUnicode, unicodeToWin)) return false;
    fMac = std::move(mac), fWin = std::move(win);
    return true;
}

// Conversion files stand in a folder beside the one of the host application; those named "mac_..." come first.
bool VIntlConverterData::LoadFromFiles() {
    namespace fs = std::filesystem;
    std::error_code error;
    const fs::path host = fs::read_symlink("/proc/self/exe", error);
    // For a host at /opt/app/bin/host this gives /opt/app/Qo Extensions/Language Support.
    const fs::path folder = host.parent_path().parent_path() / "Qo Extensions" / "Language Support";
    std::vector<fs::path> files;
    for (fs::directory_iterator entry(folder, error), end; !error && entry != end; entry.increment(error))
        if (entry->is_regular_file(error)) files.push_back(entry->path());

    const auto isPreferred = [](const fs::path& file) {
        std::string name = file.filename().string();
        std::transform(name.begin(), name.end(), name.begin(),
                       [](char c) { return c >= 'A' && c <= 'Z' ? c + 32 : c; });
        return name.size() > 4 && name.starts_with("mac_");
    };
    // Directory order is unspecified; sorting makes the pick repeatable, and the stable partition
    // keeps that order within both groups.
    std::sort(files.begin(), files.end());
    std::stable_partition(files.begin(), files.end(), isPreferred);
    // The first file that ReadFile accepts ends the search; its header must carry this encoding
    // code.
    return std::any_of(files.begin(), files.end(), [&](const fs::path& file) {
        std::ifstream stream(file, std::ios::binary);
        const std::vector<char> bytes{std::istreambuf_iterator<char>(stream), {}};
        return ReadFile({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    });
}

bool VIntlConverterData::LoadFromResources() {
    const auto table = [&](VCode type) { return FindLanguageResource(type, int16_t(fEncodingCode)); };
    return fMac.ReadSearched(table("macu"_code), table("umac"_code)) &&
           fWin.ReadSearched(table("winu"_code), table("uwin"_code));
}

} // namespace oldpack
