// The file system: references to files and folders that may not exist yet, open forks, and the system's error numbers.
// Inside the system a path has colons and begins with its volume ("Disk:Letters:May"); the functions at the end are the
// border to POSIX paths.
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>

namespace platform {

// The numbers by which every failure of the file system is told; the one place where errno is mapped is Files.cpp.
enum FileError : int32_t {
    kNoError = 0,
    kDiskFull = -34,
    kIOError = -36,
    kBadName = -37,
    kEndOfFile = -39,
    kFileNotFound = -43,
    kFileLocked = -45,
    kVolumeLocked = -46,
    kFileBusy = -47,
    kFileExists = -48,
    kPermission = -54,
    kOutOfMemory = -108,
    kUserCancelled = -128,
    kAccessDenied = -5000,
};

// Names a file or folder by its absolute POSIX path, whether it exists or not.
class FileRef {
public:
    FileRef() = default;
    explicit FileRef(std::string inPath) : fPath(std::move(inPath)) {}

    const std::string& Path() const { return fPath; }
    bool IsSet() const { return !fPath.empty(); }
    bool Exists() const;
    bool IsFolder() const;

    std::u16string Name() const;
    FileRef Parent() const;                          // not set for the root
    FileRef Child(std::u16string_view inName) const; // not set for a name that no file can have

    bool operator==(const FileRef&) const = default;

private:
    std::string fPath;
};

struct FileInfo {
    uint32_t type = 0; // four-character codes; 0 is none
    uint32_t creator = 0;
    bool stationery = false;
};

FileError CreateFile(const FileRef& inFile, const FileInfo& inInfo); // never replaces
FileError CreateFolder(const FileRef& inFolder);
FileError DeleteFile(const FileRef& inFile); // a folder only when it is empty
FileError RenameFile(FileRef& ioFile, std::u16string_view inNewName);
FileError GetFileInfo(const FileRef& inFile, FileInfo& outInfo);
FileError SetFileInfo(const FileRef& inFile, const FileInfo& inInfo);
FileError GetPermissions(const FileRef& inFile, uint16_t& outMode);
FileError SetPermissions(const FileRef& inFile, uint16_t inMode);

enum class Fork { kData, kResource };
enum class Access { kRead = 1, kWrite = 2, kReadWrite = 3, kShared = 4 };

int64_t ForkSize(const FileRef& inFile, Fork inFork); // -1 when it can't be told

// An open fork. Writers hold a lock that other processes respect.
class OpenFile {
public:
    static FileError Open(const FileRef& inFile, Fork inFork, Access inAccess, std::unique_ptr<OpenFile>& outFile);
    virtual ~OpenFile() = default;

    virtual FileError Read(void* outBytes, size_t& ioCount) = 0; // a short read is kEndOfFile
    virtual FileError Write(const void* inBytes, size_t inCount) = 0;
    virtual int64_t Position() const = 0;
    virtual FileError SetPosition(int64_t inPosition) = 0;
    virtual int64_t Size() const = 0;
    virtual FileError SetSize(int64_t inSize) = 0;
    virtual FileError Flush() = 0;
    virtual FileError Close() = 0; // reports what the last writes met
};

// Writes a whole file beside the old one and then takes its place: the old bytes stay until the new ones are safe.
FileError ReplaceFile(const FileRef& inFile, const void* inBytes, size_t inCount);
FileError ReadWholeFile(const FileRef& inFile, std::string& outBytes);

enum class SystemFolder { kDocuments, kShared, kPreferences, kTemporary };
FileRef FindFolder(SystemFolder inFolder); // kShared and kPreferences are made when missing

std::u16string StartupVolumeName();

// Both answer a reference that is not set for a path that names nothing possible.
FileRef FromColonPath(std::u16string_view inPath);
FileRef FromOutsidePath(std::u16string_view inPath); // takes either kind, as users and host programs write them
std::u16string ToColonPath(const FileRef& inFile);   // folders end with a colon

} // namespace platform
