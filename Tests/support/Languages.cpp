/*
 * Opens the resource file Vergo.rsrc beside the running program, found through /proc/self/exe.
 */
#include "support/Languages.h"

#include <filesystem>

platform::ResourceFileRef Languages::Open() {
    const auto program = std::filesystem::read_symlink("/proc/self/exe");
    return platform::OpenResourceFile(platform::FileRef(program.parent_path() / "Vergo.rsrc"), false);
}
