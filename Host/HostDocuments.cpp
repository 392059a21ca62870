#include "Host/HostDocuments.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <spawn.h>
#include <strings.h>
#include <sys/wait.h>
#include <unistd.h>

namespace host {

void OfferFolders(Services& services, Values& values, const platform::FileRef& file) {
    const auto offer = [&](QoCallExSelector selector, auto find) {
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
    offer(kQoGetFolder, [](QoCallExBlock&) { return FindSystemFolder(platform::SystemFolder::kPreferences); });
    offer(kQoGetFolderByKind,
          [file](QoCallExBlock& block) { return block.param1 == kBaseOfLinks ? file.Parent() : platform::FileRef(); });
}

void OfferDocuments(Services& services, Database& database) {
    database.Run("CREATE TABLE IF NOT EXISTS host_documents (name TEXT PRIMARY KEY, type INT, creator INT, data BLOB)");

    const auto find = [&database](const QoCallBlock& block) {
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
        Statement write = database.Prepare("INSERT OR REPLACE INTO host_documents VALUES (?, ?, ?, ?)");
        write.Bind(1, platform::ToUTF8(block.text));
        write.Bind(2, int64_t(block.param3));
        write.Bind(3, int64_t(block.param4));
        write.BindBytes(4, {static_cast<const char*>(block.pointer), size_t(block.param2)});
        write.Step();
    });
}

bool OpenTarget(std::u16string_view target, bool isURL) {
    std::string argument = platform::ToUTF8(target);
    if (isURL) {
        const auto isScheme = [&](std::string_view scheme) {
            return strncasecmp(argument.c_str(), scheme.data(), scheme.size()) == 0;
        };
        if (!isScheme("http://") && !isScheme("https://") && !isScheme("mailto:")) return false;
    } else {
        const platform::FileRef file = platform::FromOutsidePath(target);
        if (!file.Exists()) return false;
        argument = file.Path();
    }
    // The first program only starts the second, so that nobody waits for it.
    const char* arguments[] = {"setsid", "--fork", "xdg-open", argument.c_str(), nullptr};
    pid_t process = 0;
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, const_cast<char**>(arguments), environ)) return false;
    int status = 0;
    return waitpid(process, &status, 0) == process && status == 0;
}

} // namespace host
