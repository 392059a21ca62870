/*
 * Finds the folders a program works with, keeps named documents in a table of the host's database,
 * and opens links with the desktop. The first two are offered as services whose callbacks run long
 * after the offering function has returned, so the database and the values they refer to must
 * outlive the services. A link goes through OpenTarget, which lets three URL schemes pass and
 * sends the rest through FindTarget, where the path is resolved first and judged afterwards.
 */
#include "Host/HostDocuments.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <fcntl.h>
#include <filesystem>
#include <fstream>
#include <gio/gio.h>
#include <memory>
#include <spawn.h>
#include <strings.h>
#include <sys/wait.h>
#include <unistd.h>

namespace host {

namespace fs = std::filesystem;

platform::FileRef FindPreferences(const std::string& program) {
    const platform::FileRef shared = FindSystemFolder(platform::SystemFolder::kPreferences);
    if (program.empty() || !shared.IsSet()) return shared;
    // The folder is named after the program without its directory and extension: /home/Letters.db
    // gets programs/Letters. Two programs with the same stem therefore share one.
    const fs::path all = fs::path(shared.Path()) / "programs", own = all / fs::path(program).stem();
    std::error_code error;
    if (fs::exists(own, error)) return platform::FileRef(own);

    // The copy is made under a name that holds the process number and is renamed when it is
    // complete, so that another process never finds a half-filled folder under the final name.
    const fs::path making = all / (".making-" + std::to_string(getpid()));
    fs::create_directories(making, error);
    // The folder of all programs lies inside the shared one. Without this test it would be copied
    // into itself, along with what other programs keep.
    for (const fs::directory_entry& entry : fs::directory_iterator(shared.Path(), error))
        if (entry.path() != all) fs::copy(entry, making / entry.path().filename(), fs::copy_options::recursive, error);
    // This fails if another process has meanwhile put a filled folder there. Then that one stays,
    // and the copy is removed below; after a successful rename there is nothing left to remove.
    fs::rename(making, own, error);
    fs::remove_all(making, error); // another one was faster
    return platform::FileRef(own);
}

void OfferFolders(Services& services, Values& values, const platform::FileRef& file, const std::string& program) {
    const auto offer = [&](QoCallExSelector selector, auto find) {
        // The file and the program are captured by value inside `find`, as the parameters are gone
        // when the service is called. A folder that isn't found leaves the block's text as it was.
        services.Offer(selector, [&values, find](QoCallExBlock& block) {
            const platform::FileRef found = find(block);
            if (found.IsSet()) block.text = values.NewText(platform::ToColonPath(found));
        });
    };
    const auto ownFile = [file](QoCallExBlock&) { return file; };
    constexpr int32_t kBaseOfLinks = 3;
    offer(kQoGetPathA, ownFile);
    offer(kQoGetPathB, ownFile);
    offer(kQoGetPathC, [](QoCallExBlock&) { return FindSystemFolder(platform::SystemFolder::kShared); });
    offer(kQoGetFolder, [program](QoCallExBlock&) { return FindPreferences(program); });
    offer(kQoGetFolderByKind,
          [file](QoCallExBlock& block) { return block.param1 == kBaseOfLinks ? file.Parent() : platform::FileRef(); });
}

void OfferDocuments(Services& services, Database& database) {
    const auto find = [&database](const QoCallBlock& block) {
        // The table comes into being with the first write, so a query prepared before that would
        // fail on a missing table.
        if (!database.HasTable("host_documents")) throw NotFound("nobody has written a document");
        Statement statement = database.Prepare("SELECT data FROM host_documents WHERE name = ?");
        statement.Bind(1, platform::ToUTF8(block.text));
        return statement;
    };
    services.Offer(kQoReadDocument, [=](QoCallBlock& block) {
        Statement document = find(block);
        if (document.Step()) {
            const std::string data = document.Bytes(0);
            block.handle = platform::NewHandle(data.data(), data.size());
        }
        block.error = block.handle ? 0 : -1;
    });
    services.Offer(kQoDocumentExists, [=](QoCallBlock& block) { block.param1 = find(block).Step(); });
    services.Offer(kQoWriteDocument, [&database](QoCallBlock& block) {
        database.Run(
            "CREATE TABLE IF NOT EXISTS host_documents (name TEXT PRIMARY KEY, type INT, creator INT, data BLOB)");
        // The name is the primary key: writing under a name that exists replaces the whole row,
        // type and creator included.
        Statement write = database.Prepare("INSERT OR REPLACE INTO host_documents VALUES (?, ?, ?, ?)");
        write.Bind(1, platform::ToUTF8(block.text));
        write.Bind(2, int64_t(block.param3));
        write.Bind(3, int64_t(block.param4));
        write.BindBytes(4, {static_cast<const char*>(block.pointer), size_t(block.param2)});
        write.Step();
    });
}

// Some disks mark every file as one to run: what is by its name a letter or a picture isn't.
static bool HasNameOfDocument(const std::string& path) {
    // Only the name is looked at, since no data are passed. GLib allocates the answer, which
    // g_free has to release.
    const std::unique_ptr<gchar, decltype(&g_free)> type(g_content_type_guess(path.c_str(), nullptr, 0, nullptr),
                                                         g_free);
    return !g_content_type_is_unknown(type.get()) && !g_content_type_is_a(type.get(), "application/x-executable");
}

// What a desktop would run in place of showing it. A link comes from whoever wrote the document.
static bool IsProgram(const platform::FileRef& file) {
    // The ELF mark is split in two because a hexadecimal escape takes every hex digit that
    // follows, and would swallow the E.
    constexpr std::string_view starts[] = {"\x7F"
                                           "ELF",
                                           "#!", "MZ", "[Desktop Entry]", "\xCA\xFE\xBA\xBE"};
    constexpr std::string_view ends[] = {
        ".appimage", ".application", ".bat",        ".class", ".cmd", ".com",  ".cpl", ".deb", ".desktop",
        ".exe",      ".flatpak",     ".flatpakref", ".hta",   ".jar", ".jnlp", ".js",  ".jse", ".lnk",
        ".msi",      ".msp",         ".pif",        ".pl",    ".ps1", ".py",   ".rb",  ".reg", ".rpm",
        ".run",      ".scr",         ".sh",         ".snap",  ".url", ".vbe",  ".vbs", ".wsf", ".wsh"};
    // The buffer starts as zeros, so a file shorter than 16 bytes, or one that can't be read, is
    // compared without leftovers.
    std::string start(16, '\0'), name = std::filesystem::path(file.Path()).extension();
    std::ifstream(file.Path()).read(start.data(), std::streamsize(start.size()));
    std::ranges::transform(name, name.begin(), [](char c) { return char(std::tolower(uint8_t(c))); });
    // One of three signs is enough: the right to run it with a name that doesn't speak for a
    // document, a known start, or a known ending. A letter.pdf marked executable passes the first
    // test, but is still caught if it starts with #!.
    return (access(file.Path().c_str(), X_OK) == 0 && !HasNameOfDocument(file.Path())) ||
           std::ranges::any_of(starts, [&](std::string_view program) { return start.starts_with(program); }) ||
           std::ranges::find(ends, name) != std::end(ends);
}

platform::FileRef FindTarget(std::u16string_view target) {
    platform::FileRef file = platform::FromFileURL(platform::ToUTF8(target));
    if (!file.IsSet()) file = platform::FromOutsidePath(target);
    std::error_code error;
    // A link on disk counts as what it leads to; devices and pipes are nothing to show.
    const std::filesystem::path real = std::filesystem::canonical(file.Path(), error);
    if (error) return {};
    // From here on the resolved path is used, also for the answer. So a link called letter.pdf
    // that leads to a script is judged as the script, and the desktop gets the very path that was
    // examined.
    file = platform::FileRef(real);
    const bool isShown = file.IsFolder() || (std::filesystem::is_regular_file(real, error) && !IsProgram(file));
    return isShown ? file : platform::FileRef();
}

// True means that the starter ended with status 0, not that the desktop has shown anything.
bool OpenTarget(std::u16string_view target, bool isURL) {
    std::string argument = platform::ToUTF8(target);
    if (isURL) {
        const auto isScheme = [&](std::string_view scheme) {
            return strncasecmp(argument.c_str(), scheme.data(), scheme.size()) == 0;
        };
        if (!isScheme("http://") && !isScheme("https://") && !isScheme("mailto:")) return false;
    } else {
        const platform::FileRef file = FindTarget(target);
        if (!file.IsSet()) return false;
        argument = file.Path();
    }
    // The first program only starts the second, so that nobody waits for it.
    const char* arguments[] = {"setsid", "--fork", "xdg-open", argument.c_str(), nullptr};
    // Nor does it write into a terminal, which would obey what the link says.
    posix_spawn_file_actions_t silence;
    posix_spawn_file_actions_init(&silence);
    for (const int output : {STDOUT_FILENO, STDERR_FILENO})
        posix_spawn_file_actions_addopen(&silence, output, "/dev/null", O_WRONLY, 0);
    pid_t process = 0;
    // The arguments go to the program as they are, with no shell between that would interpret
    // characters of the link. The call returns an error number, 0 if the process was started.
    const int error = posix_spawnp(&process, arguments[0], &silence, nullptr, const_cast<char**>(arguments), environ);
    posix_spawn_file_actions_destroy(&silence);
    int status = 0;
    // The wait is short, as setsid forks and ends at once; it also keeps the ended child from
    // staying behind as a zombie.
    return !error && waitpid(process, &status, 0) == process && status == 0;
}

} // namespace host
