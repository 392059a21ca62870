// Places on disk that live as long as a test.
#pragma once

#include "Platform/files/Files.h"

#include <functional>
#include <string>

// An empty folder, deleted with all that is in it.
class TemporaryFolder {
public:
    TemporaryFolder();
    ~TemporaryFolder();

    const platform::FileRef& Ref() const { return fFolder; }
    std::string Path(const std::string& inName) const { return fFolder.Path() + "/" + inName; }
    platform::FileRef File(const std::string& inName) const { return platform::FileRef(Path(inName)); }

private:
    platform::FileRef fFolder;
};

// A volume of 64 KB, to fill. Only root can have one; the others skip what needs it.
class SmallDisk : public TemporaryFolder {
public:
    SmallDisk();
    ~SmallDisk();

    bool IsMounted() const { return fMounted; }

private:
    bool fMounted;
};

std::string Contents(const std::string& inPath);
void WriteContents(const std::string& inPath, const std::string& inBytes);

// Runs it in a process of its own, as a user who is not root when asked, and answers its result (0 to 255).
int InOtherProcess(const std::function<int()>& inTask, bool inAsNobody = false);
