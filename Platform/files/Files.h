// The file system: references to files and folders that may not exist yet, open files, and the system's error numbers.
//
// Inside the system a path has colons and begins with its volume ("Disk:Letters:May"), and a name may hold a "/"; on
// disk such a "/" is a ":". The functions at the end are the border between the two.
//
// A file has one fork. What the old system kept in a resource fork is a file of its own here, whose data is the
// resource layout (Resources.h).
#pragma once

#include <cstdint>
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
    kBadPosition = -40, // before the start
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
FileError DeleteFile(const FileRef& inFile);                          // a folder only when it is empty
FileError RenameFile(FileRef& ioFile, std::u16string_view inNewName); // never replaces

// Kept with the file where the file system has room for attributes; elsewhere a file has no type.
FileError GetFileInfo(const FileRef& inFile, FileInfo& outInfo);
FileError SetFileInfo(const FileRef& inFile, const FileInfo& inInfo);
FileError GetPermissionMode(const FileRef& inFile, uint16_t& outMode); // the POSIX bits
FileError SetPermissionMode(const FileRef& inFile, uint16_t inMode);
int64_t FileSize(const FileRef& inFile); // -1 when it can't be told

// Another one after each change of what a file holds.
struct FileStamp {
    int64_t size = -1, seconds = 0, nanoseconds = 0; // -1: there is none
    bool operator==(const FileStamp&) const = default;
};
FileStamp GetFileStamp(const FileRef& inFile);

// Writers hold a lock that other processes respect: kWrite and kReadWrite exclude every other writer, kShared only
// those two. Reading is always possible.
enum class Access { kRead = 1, kWrite = 2, kReadWrite = 3, kShared = 4 };

class OpenFile {
public:
    OpenFile() = default;
    OpenFile(const OpenFile&) = delete;
    OpenFile& operator=(const OpenFile&) = delete;
    ~OpenFile() { Discard(); }

    FileError Open(const FileRef& inFile, Access inAccess);

    // An empty new file beside the old one, which Close puts in its place, with the old one's mode and attributes.
    // Until then the old file stands untouched, and it stays when anything failed on the way. Without info the old
    // file's counts.
    FileError Replace(const FileRef& inFile, const FileInfo* inInfo = nullptr);

    bool IsOpen() const { return fDescriptor >= 0; }
    FileError Read(void* outBytes, size_t& ioCount); // a short read is kEndOfFile
    FileError Write(const void* inBytes, size_t inCount);
    int64_t Position() const { return fPosition; }
    FileError SetPosition(int64_t inPosition); // not beyond the end: kEndOfFile
    int64_t Size() const;                      // -1 when it can't be told
    FileError SetSize(int64_t inSize);
    int Descriptor() const { return fDescriptor; } // for other programs
    FileError Flush();                             // a replacement also tells what failed before
    FileError Close();

    // Closes without keeping a replacement.
    void Discard();

private:
    FileError Note(FileError inError); // the first failure of a replacement is kept until Close

    int fDescriptor = -1;
    int64_t fPosition = 0;

    // For a replacement. Until it is whole, it may have no name.
    std::string fTarget, fTemporary;
    int fOldDescriptor = -1; // keeps the old file locked
    FileError fFailure = kNoError;
};

// The same for contents that are at hand whole.
FileError ReplaceFile(const FileRef& inFile, const void* inBytes, size_t inCount);
FileError ReadWholeFile(const FileRef& inFile, std::string& outBytes);

// Where the ending of a name begins that says what the file is, with its dot; npos: "Dr. Wren" and "1.5" have none.
size_t FindEnding(std::string_view inName);

enum class SystemFolder { kDocuments, kShared, kPreferences, kTemporary };
FileRef FindSystemFolder(SystemFolder inFolder); // kShared and kPreferences are made when missing

// The file system's root. Other volumes are what is mounted under /media, /run/media and /mnt, by their names.
std::u16string StartupVolumeName();

FileRef CurrentFolder(); // the process's

// All answer a reference that is not set for a path that names nothing possible. A path that begins with a colon is
// relative to the process's folder.
FileRef FromColonPath(std::u16string_view inPath);
// Takes a POSIX path, which may be relative and hold "." and "..".
FileRef FromSystemPath(const std::string& inPath, const FileRef& inFolder = CurrentFolder());
// Takes either, as users and host programs write them. What holds no colon, or a "/" and no volume's name, is POSIX.
FileRef FromOutsidePath(std::u16string_view inPath, const FileRef& inFolder = CurrentFolder());
std::u16string ToColonPath(const FileRef& inFile); // folders end with a colon
// "file:///home/ada/my%20letter.html#end"; not set for every other URL.
FileRef FromFileURL(std::string_view inURL);

} // namespace platform
