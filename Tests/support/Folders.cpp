/*
 * Makes temporary folders, small mounted volumes and child processes for tests, and cleans up in
 * destructors or by waiting for the child.
 */
#include "support/Folders.h"

#include <filesystem>
#include <fstream>
#include <sstream>
#include <sys/mount.h>
#include <sys/wait.h>
#include <unistd.h>

TemporaryFolder::TemporaryFolder() {
    std::string path = (std::filesystem::temp_directory_path() / "vergo-XXXXXX").string();
    if (!mkdtemp(path.data())) throw std::runtime_error("no temporary folder");
    fFolder = platform::FileRef(path);
}

TemporaryFolder::~TemporaryFolder() {
    std::error_code error;
    // Failure goes into the error code, as an exception leaving a destructor would end the
    // program.
    std::filesystem::remove_all(fFolder.Path(), error);
}

SmallDisk::SmallDisk() : fMounted(mount("none", Ref().Path().c_str(), "tmpfs", 0, "size=64k") == 0) {}

SmallDisk::~SmallDisk() {
    // Detaches even while files on it are open; the base class then deletes the folder.
    if (fMounted) umount2(Ref().Path().c_str(), MNT_DETACH);
}

std::string Contents(const std::string& inPath) {
    std::ostringstream bytes;
    bytes << std::ifstream(inPath, std::ios::binary).rdbuf();
    return bytes.str();
}

void WriteContents(const std::string& inPath, const std::string& inBytes) {
    std::ofstream(inPath, std::ios::binary) << inBytes;
}

int InOtherProcess(const std::function<int()>& inTask, bool inAsNobody) {
    const pid_t child = fork();
    if (child == 0) {
        // The group goes first: once setuid has given up root, setgid would fail.
        const bool ready = !inAsNobody || getuid() != 0 || (setgid(65534) == 0 && setuid(65534) == 0);
        _exit(ready ? inTask() : 255);
    }
    int status = 0;
    waitpid(child, &status, 0);
    return WIFEXITED(status) ? WEXITSTATUS(status) : -1;
}
