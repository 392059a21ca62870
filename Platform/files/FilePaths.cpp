// Names, paths and volumes: what of Files.h lies between colon paths and POSIX paths.
#include "Platform/files/Files.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <array>
#include <filesystem>
#include <glib.h>
#include <memory>
#include <pwd.h>
#include <sys/stat.h>
#include <unistd.h>

namespace platform {

// A name's "/" is a ":" on disk and the other way round.
template <typename String>
static String SwapSeparators(String ioName) {
    // One pass exchanges both kinds at once; replacing one kind after the other would merge them.
    // Done twice it gives the first name back, so the same function serves both directions.
    for (auto& character : ioName) {
        if (character == '/')
            character = ':';
        else if (character == ':')
            character = '/';
    }
    return ioName;
}

bool FileRef::Exists() const {
    struct stat found;
    return stat(fPath.c_str(), &found) == 0;
}

bool FileRef::IsFolder() const {
    struct stat found;
    return stat(fPath.c_str(), &found) == 0 && S_ISDIR(found.st_mode);
}

std::u16string FileRef::Name() const {
    // The root has no last part to cut out of its path.
    if (fPath == "/") return StartupVolumeName();
    return SwapSeparators(ToUTF16(std::string_view(fPath).substr(fPath.rfind('/') + 1)));
}

FileRef FileRef::Parent() const {
    const size_t slash = fPath.rfind('/');
    if (slash == fPath.npos || fPath == "/") return {};
    // "/Letters/May" gives "/Letters". In "/Letters" the slash is at 0, and the max keeps one
    // character, so that "/" comes out and not an unset reference.
    return FileRef(fPath.substr(0, std::max<size_t>(slash, 1)));
}

FileRef FileRef::Child(std::u16string_view inName) const {
    const std::string name = SwapSeparators(ToUTF8(inName));
    // The swap is done by now: a "/" found here was a ":" in inName. The length counts UTF-8
    // bytes, not characters.
    const bool possible = !name.empty() && name != "." && name != ".." && name.size() <= NAME_MAX &&
                          name.find('/') == name.npos && name.find('\0') == name.npos;
    if (!possible || fPath.empty()) return {};
    return FileRef((fPath == "/" ? "" : fPath) + "/" + name);
}

std::u16string StartupVolumeName() { return u"Disk"; }

static FileRef FindVolume(std::u16string_view inName) {
    // The root goes first, then the folders in their order; the first match decides when a name
    // occurs twice.
    if (inName == StartupVolumeName()) return FileRef("/");
    const passwd* account = getpwuid(getuid());
    const std::string user = account ? account->pw_name : "";
    for (const std::string& folder :
         {"/media/" + user, "/run/media/" + user, std::string("/media"), std::string("/mnt")}) {
        const FileRef volume = FileRef(folder).Child(inName);
        if (volume.IsFolder()) return volume;
    }
    return {};
}

FileRef CurrentFolder() {
    std::error_code error; // it may be gone
    return FileRef(std::filesystem::current_path(error).string());
}

// "Disk:Letters:May" has its first colon at 4, so FindVolume gives "/" for "Disk". The next colon
// is at 12, which makes "/Letters"; then next is the size, 16, which makes "/Letters/May" and ends
// the loop.
FileRef FromColonPath(std::u16string_view inPath) {
    if (inPath.empty() || inPath == u":") return {};
    size_t colon = std::min(inPath.find(u':'), inPath.size());
    FileRef file = colon > 0 ? FindVolume(inPath.substr(0, colon)) : CurrentFolder();
    // A colon at the very end adds nothing. Two colons in a row give an empty name, which Child
    // refuses, and the unset reference ends the loop.
    while (colon + 1 < inPath.size() && file.IsSet()) {
        const size_t next = std::min(inPath.find(u':', colon + 1), inPath.size());
        file = file.Child(inPath.substr(colon + 1, next - colon - 1));
        colon = next;
    }
    return file;
}

FileRef FromSystemPath(const std::string& inPath, const FileRef& inFolder) {
    // When inPath is absolute, the operator drops inFolder.
    std::filesystem::path path = inFolder.Path() / std::filesystem::path(inPath);
    if (inPath.empty() || inPath.find('\0') != inPath.npos || !path.is_absolute()) return {};
    // Only the disk knows where ".." leads when there are links on the way.
    std::error_code error;
    // The last part isn't resolved, so a link named there stays the link. Parts that don't exist
    // yet are no error.
    if (std::find(path.begin(), path.end(), "..") != path.end())
        path = std::filesystem::weakly_canonical(path.parent_path(), error) / path.filename();
    std::string text = path.lexically_normal();
    // The normal form keeps a slash at the end, which would make Name empty; only the root may
    // have one.
    if (text.size() > 1 && text.ends_with('/')) text.pop_back();
    return error ? FileRef() : FileRef(text);
}

FileRef FromOutsidePath(std::u16string_view inPath, const FileRef& inFolder) {
    const size_t colon = inPath.find(u':');
    const bool hasColons = colon != inPath.npos && (inPath.find(u'/') == inPath.npos ||
                                                    (colon > 0 && FindVolume(inPath.substr(0, colon)).IsSet()));
    return hasColons ? FromColonPath(inPath) : FromSystemPath(ToUTF8(inPath), inFolder);
}

std::u16string ToColonPath(const FileRef& inFile) {
    std::u16string path = inFile.IsFolder() ? u":" : u"";
    // Built from the back: "May", "Letters:May", "Disk:Letters:May".
    for (FileRef part = inFile; part.IsSet(); part = part.Parent()) {
        path.insert(0, part.Name());
        // The references are compared because a folder elsewhere may share its name with a volume.
        if (FindVolume(part.Name()) == part) return path;
        path.insert(0, u":");
    }
    return {};
}

size_t FindEnding(std::string_view inName) {
    // Counts the dot too: ".html" just fits.
    constexpr size_t longest = 5;
    const size_t dot = inName.rfind('.');
    if (dot == inName.npos || dot == 0 || dot + 1 >= inName.size() || inName.size() - dot > longest) return inName.npos;
    // In ASCII the letters come after '9', so a digit behind the dot makes it a number and no
    // ending.
    const bool isEnding = inName[dot + 1] > '9' && inName.find(' ', dot) == inName.npos;
    return isEnding ? dot : inName.npos;
}

FileRef FindSystemFolder(SystemFolder inFolder) {
    const char* documents = g_get_user_special_dir(G_USER_DIRECTORY_DOCUMENTS);
    switch (inFolder) {
    case SystemFolder::kDocuments: return FileRef(documents ? documents : g_get_home_dir());
    case SystemFolder::kTemporary: return FileRef(g_get_tmp_dir());
    case SystemFolder::kShared:
    case SystemFolder::kPreferences: break;
    }
    const bool shared = inFolder == SystemFolder::kShared;
    const FileRef folder(std::string(shared ? "/usr/local/share" : g_get_user_config_dir()) + "/vergo");
    std::error_code error;
    std::filesystem::create_directories(folder.Path(), error);
    // The outcome on disk decides, whatever create_directories told.
    return folder.IsFolder() ? folder : FileRef();
}

FileRef FromFileURL(std::string_view inURL) {
    // Cut before decoding: a "?" or "#" that belongs to the name is still written as an escape
    // here.
    const std::string address(inURL.substr(0, inURL.find_first_of("?#")));
    const std::unique_ptr<char, decltype(&g_free)> path(g_filename_from_uri(address.c_str(), nullptr, nullptr), g_free);
    return path ? FileRef(path.get()) : FileRef();
}

} // namespace platform
