/*
 * Opens, reads, writes and replaces files through POSIX calls and tells their failures as
 * FileError, translated from errno. An OpenFile keeps a descriptor and its own position, so reads
 * and writes don't depend on the descriptor's offset. A replacement goes through Replace, Write
 * and Close: a temporary file in the target's folder is filled, flushed and then renamed over the
 * target, while a lock on the old file keeps other writers out. The first failure on that way is
 * remembered and makes Close throw the temporary file away. Since errno carries the reason, it has
 * to be read before another call can change it.
 */
#include "Platform/files/Files.h"

#include "Platform/Bytes.h"

#include <algorithm>
#include <cerrno>
#include <csignal>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <memory>
#include <new>
#include <stdexcept>
#include <sys/file.h>
#include <sys/stat.h>
#include <sys/xattr.h>
#include <unistd.h>
#include <utility>

namespace platform {

// A limit on the size of files is an error like others (EFBIG), not the end of the process.
[[maybe_unused]] static const auto gLimitSignal = signal(SIGXFSZ, SIG_IGN);

// Several causes share one answer where callers would act the same. What isn't listed becomes
// kIOError, so a failure is never taken for success.
static FileError ErrorOf(int inErrno) {
    switch (inErrno) {
    case 0: return kNoError;
    case ENOSPC:
    case EDQUOT:
    case EFBIG: return kDiskFull;
    case ENAMETOOLONG:
    case EILSEQ: return kBadName;
    case ENOENT:
    case ENOTDIR:
    case EISDIR: return kFileNotFound;
    case EPERM: return kFileLocked;
    case EROFS: return kVolumeLocked;
    case ENOTEMPTY:
    case EBUSY:
    case ETXTBSY: return kFileBusy;
    case EEXIST: return kFileExists;
    case EWOULDBLOCK: return kPermission;
    case ENOMEM: return kOutOfMemory;
    case EACCES: return kAccessDenied;
    default: return kIOError;
    }
}

// Of a call that answers below 0 when it failed.
static FileError ErrorOfCall(int64_t inAnswer) { return inAnswer < 0 ? ErrorOf(errno) : kNoError; }

// Only for calls that answer below 0 and set errno. A read or write that was interrupted after
// moving some bytes answers their count instead, so nothing is done twice.
template <typename F>
static auto Retry(F inCall) {
    auto answer = inCall();
    while (answer < 0 && errno == EINTR) answer = inCall();
    return answer;
}

// Takes -1 as nothing to do and leaves -1 behind, so closing the same variable again is harmless;
// Discard relies on this after Close.
static FileError CloseDescriptor(int& ioDescriptor) {
    const int answer = ioDescriptor < 0 ? 0 : close(ioDescriptor);
    ioDescriptor = -1;
    return answer < 0 && errno != EINTR ? ErrorOf(errno) : kNoError; // it is closed after EINTR too
}

static FileError Sync(int inDescriptor) {
    if (Retry([&] { return fsync(inDescriptor); }) == 0) return kNoError;
    return errno == EINVAL || errno == ENOTSUP ? kNoError : ErrorOf(errno); // nothing there that could be flushed
}

// A rename is a change to the folder, not to the file. Without this flush the new name could be
// lost in a power failure although the file's data is on disk.
static FileError SyncFolderOf(const std::string& inPath) {
    int folder = open(FileRef(inPath).Parent().Path().c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return kNoError; // one may write in a folder without being able to read it
    const FileError synced = Sync(folder);
    CloseDescriptor(folder);
    return synced;
}

// Type, creator and flags lie where other systems that share the disk look for them too.
static constexpr char kInfoAttribute[] = "user.com.apple.FinderInfo";
// The type is at byte 0, the creator at 4 and the 16 bits of flags at 8; this code leaves the
// remaining bytes alone.
static constexpr size_t kInfoSize = 32;
static constexpr uint16_t kStationeryFlag = 0x0800;

// These count as having no info, not as failures: reading then gives an empty FileInfo, and
// storing answers kNoError though nothing was kept.
static bool HasNoAttributes(int inErrno) { return inErrno == ENOTSUP || inErrno == ENODATA || inErrno == EPERM; }

static FileError StoreInfo(int inDescriptor, const FileInfo& inInfo) {
    uint8_t bytes[kInfoSize] = {};
    fgetxattr(inDescriptor, kInfoAttribute, bytes, sizeof bytes); // the rest of it stays as it is
    PutU32(bytes, inInfo.type);
    PutU32(bytes + 4, inInfo.creator);
    // Only the one bit changes: 0x0901 becomes 0x0101 here, and 0x0901 again if the file is
    // stationery.
    const uint16_t flags = GetU16(bytes + 8) & ~kStationeryFlag;
    PutU16(bytes + 8, inInfo.stationery ? flags | kStationeryFlag : flags);
    if (fsetxattr(inDescriptor, kInfoAttribute, bytes, sizeof bytes, 0) == 0 || HasNoAttributes(errno)) return kNoError;
    return ErrorOf(errno);
}

FileError GetFileInfo(const FileRef& inFile, FileInfo& outInfo) {
    // Cleared first, so after a failure the caller holds no type of an earlier file.
    outInfo = {};
    uint8_t bytes[kInfoSize] = {};
    if (getxattr(inFile.Path().c_str(), kInfoAttribute, bytes, sizeof bytes) < 0)
        return HasNoAttributes(errno) ? kNoError : ErrorOf(errno);
    outInfo = {GetU32(bytes), GetU32(bytes + 4), (GetU16(bytes + 8) & kStationeryFlag) != 0};
    return kNoError;
}

FileError SetFileInfo(const FileRef& inFile, const FileInfo& inInfo) {
    // Reading is enough to set attributes through a descriptor, and it works for folders, which
    // can't be opened for writing. O_NONBLOCK keeps a named pipe from blocking.
    int file = open(inFile.Path().c_str(), O_RDONLY | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return ErrorOf(errno);
    const FileError stored = StoreInfo(file, inInfo);
    CloseDescriptor(file);
    return stored;
}

// Does what it can: an attribute that can't be read or set is left out, and the caller isn't told.
// With size 0 the calls only answer how much room is needed.
static void CopyAttributes(int inFrom, int inTo) {
    const ssize_t size = flistxattr(inFrom, nullptr, 0);
    if (size <= 0) return;
    std::string names(size_t(size), '\0');
    names.resize(size_t(std::max<ssize_t>(flistxattr(inFrom, names.data(), names.size()), 0)));
    // The list holds names that each end with a zero byte. For "user.a" and "user.bc", at goes
    // from 0 to 7 to 15, which is the size.
    for (size_t at = 0; at < names.size(); at += std::string_view(names.data() + at).size() + 1) {
        const char* name = names.data() + at;
        std::string value(size_t(std::max<ssize_t>(fgetxattr(inFrom, name, nullptr, 0), 0)), '\0');
        const ssize_t length = fgetxattr(inFrom, name, value.data(), value.size());
        if (length >= 0) fsetxattr(inTo, name, value.data(), size_t(length), 0);
    }
}

FileError CreateFile(const FileRef& inFile, const FileInfo& inInfo) {
    // O_EXCL makes the check and the creation one step, so a file that is there already gives
    // kFileExists and stays as it is.
    int file = open(inFile.Path().c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, 0666);
    if (file < 0) return ErrorOf(errno);
    const FileError stored = StoreInfo(file, inInfo);
    const FileError closed = CloseDescriptor(file);
    // Leaves no file without its info behind. The file is surely ours, since O_EXCL let us make
    // it.
    if (stored) unlink(inFile.Path().c_str());
    return stored ? stored : closed;
}

FileError CreateFolder(const FileRef& inFolder) { return ErrorOfCall(mkdir(inFolder.Path().c_str(), 0777)); }
FileError DeleteFile(const FileRef& inFile) { return ErrorOfCall(remove(inFile.Path().c_str())); }

FileError RenameFile(FileRef& ioFile, std::u16string_view inNewName) {
    const FileRef renamed = ioFile.Parent().Child(inNewName);
    if (!renamed.IsSet()) return kBadName;
    // Without this the file would stand in its own way and RENAME_NOREPLACE would answer that the
    // name is taken.
    if (renamed == ioFile) return ioFile.Exists() ? kNoError : kFileNotFound;
    int answer = renameat2(AT_FDCWD, ioFile.Path().c_str(), AT_FDCWD, renamed.Path().c_str(), RENAME_NOREPLACE);
    if (answer < 0 && errno == EINVAL) { // a file system that can't promise it
        if (renamed.Exists()) return kFileExists;
        answer = rename(ioFile.Path().c_str(), renamed.Path().c_str());
    }
    if (answer < 0) return ErrorOf(errno);
    // Changed only on success; after a failure the caller's reference still names the file where
    // it is.
    ioFile = renamed;
    return kNoError;
}

FileError GetPermissionMode(const FileRef& inFile, uint16_t& outMode) {
    struct stat found = {};
    const FileError error = ErrorOfCall(stat(inFile.Path().c_str(), &found));
    // The mask takes off the bits that tell the kind of file. After a failure the mode is 0,
    // because found began as zeros.
    outMode = found.st_mode & 07777;
    return error;
}

FileError SetPermissionMode(const FileRef& inFile, uint16_t inMode) {
    return ErrorOfCall(chmod(inFile.Path().c_str(), inMode & 07777));
}

int64_t FileSize(const FileRef& inFile) {
    struct stat found;
    return stat(inFile.Path().c_str(), &found) == 0 ? found.st_size : -1;
}

FileStamp GetFileStamp(const FileRef& inFile) {
    struct stat found;
    if (stat(inFile.Path().c_str(), &found) != 0) return {};
    return {found.st_size, found.st_mtim.tv_sec, found.st_mtim.tv_nsec};
}

// A file system without locks can't refuse anybody.
static FileError Lock(int inDescriptor, int inHow) {
    if (Retry([&] { return flock(inDescriptor, inHow | LOCK_NB); }) == 0) return kNoError;
    return errno == EWOULDBLOCK ? kPermission : kNoError;
}

FileError OpenFile::Open(const FileRef& inFile, Access inAccess) {
    if (IsOpen()) return kPermission;
    // Both tables are indexed by the value of Access, which begins at 1, so the first entry is a
    // filler. kShared opens like kReadWrite, but its lock lets other kShared holders in.
    static constexpr int kFlags[] = {0, O_RDONLY, O_WRONLY, O_RDWR, O_RDWR};
    static constexpr int kLocks[] = {0, 0, LOCK_EX, LOCK_EX, LOCK_SH};
    // Without O_NONBLOCK a named pipe would keep us waiting.
    int file = open(inFile.Path().c_str(), kFlags[int(inAccess)] | O_NONBLOCK | O_CLOEXEC);
    if (file < 0) return ErrorOf(errno);
    struct stat found;
    FileError error = ErrorOfCall(fstat(file, &found));
    // A folder can be opened for reading, so it has to be refused here; for writing, open itself
    // fails with EISDIR, which gives the same error.
    if (!error && S_ISDIR(found.st_mode)) error = kFileNotFound;
    if (!error && inAccess != Access::kRead) error = Lock(file, kLocks[int(inAccess)]);
    if (error) return CloseDescriptor(file), error;
    fDescriptor = file;
    fPosition = 0;
    return kNoError;
}

// Where the file system can, a replacement has no name until it is whole, and ends with its process. Where it can't, it
// is locked: those that nobody holds were left by processes that were killed. Others that still run are saving, and
// would find their files in use if they were locked here.
static constexpr char kTemporaryName[] = ".saving-%d-%d";

static void RemoveLeftovers(const FileRef& inFolder) {
    std::error_code error;
    for (std::filesystem::directory_iterator entry(inFolder.Path(), error), end; !error && entry != end;
         entry.increment(error)) {
        int process, number;
        const std::string path = entry->path(), name = entry->path().filename();
        if (sscanf(name.c_str(), kTemporaryName, &process, &number) != 2) continue;
        // Signal 0 is not sent, it only asks whether the process exists; EPERM says that it does,
        // under another user. Files with our own number go on to the lock, because an earlier
        // process may have had that number.
        if (process != getpid() && (kill(process, 0) == 0 || errno == EPERM)) continue;
        int file = open(path.c_str(), O_RDWR | O_NONBLOCK | O_NOFOLLOW | O_CLOEXEC);
        // A replacement still being written in this process is safe from this: its lock belongs to
        // another opening of the file, so flock fails here.
        if (file >= 0 && flock(file, LOCK_EX | LOCK_NB) == 0) unlink(path.c_str());
        CloseDescriptor(file);
    }
}

static std::string TemporaryPath(const FileRef& inFolder, int inNumber) {
    // Two ints take at most 11 characters each, so 8 + 11 + 1 + 11 and the final zero make 32;
    // there is room for 14 + 20 = 34.
    char name[sizeof kTemporaryName + 20];
    snprintf(name, sizeof name, kTemporaryName, getpid(), inNumber);
    return inFolder.Path() + "/" + name;
}

static std::string PathOfDescriptor(int inDescriptor) { return "/proc/self/fd/" + std::to_string(inDescriptor); }

// Lies in the target's folder because neither linkat nor rename can cross file systems. Leaves
// outPath empty when the file has no name, by which Close knows that it must still give it one. A
// negative answer leaves the reason in errno.
static int CreateTemporaryBeside(const std::string& inPath, mode_t inMode, std::string& outPath) {
    const FileRef folder = FileRef(inPath).Parent();
    RemoveLeftovers(folder);
    int unnamed = open(folder.Path().c_str(), O_RDWR | O_TMPFILE | O_CLOEXEC, inMode);
    // NameTemporary reaches the file through /proc. Where that isn't mounted, a file without a
    // name could never get one, so a named one is made instead.
    if (unnamed >= 0 && access(PathOfDescriptor(unnamed).c_str(), F_OK) == 0) return unnamed;
    CloseDescriptor(unnamed);
    for (int number = 1;; number++) {
        outPath = TemporaryPath(folder, number);
        int file = open(outPath.c_str(), O_RDWR | O_CREAT | O_EXCL | O_CLOEXEC, inMode);
        // Only a taken name is worth another number; any other error would come back forever.
        if (file < 0 && errno != EEXIST) return file;
        struct stat found = {};
        if (file < 0) continue;
        flock(file, LOCK_EX);
        // No links left means that the name was removed between open and flock. Such a file could
        // not be renamed later, so the next number is tried.
        if (fstat(file, &found) == 0 && found.st_nlink > 0) return file;
        CloseDescriptor(file); // taken for a leftover before it was locked
    }
}

// Locks before linking, so that the file is never seen under its name without a lock. linkat
// doesn't replace anything, which is why the file gets a temporary name first and Close then
// renames it over the target.
static FileError NameTemporary(int inDescriptor, const std::string& inTarget, std::string& outPath) {
    flock(inDescriptor, LOCK_EX);
    for (int number = 1;; number++) {
        const std::string path = TemporaryPath(FileRef(inTarget).Parent(), number);
        const int answer =
            linkat(AT_FDCWD, PathOfDescriptor(inDescriptor).c_str(), AT_FDCWD, path.c_str(), AT_SYMLINK_FOLLOW);
        if (answer < 0 && errno == EEXIST) continue;
        if (answer == 0) outPath = path;
        return ErrorOfCall(answer);
    }
}

FileError OpenFile::Replace(const FileRef& inFile, const FileInfo* inInfo) {
    if (IsOpen()) return kPermission;
    if (!inFile.Parent().IsSet()) return kBadName;
    // A link stays a link: its target is what is replaced.
    const std::unique_ptr<char, decltype(&free)> real(realpath(inFile.Path().c_str(), nullptr), free);
    // ENOENT is the plain case of a new file. There is then no old file to lock or to copy from.
    if (!real && errno != ENOENT) return ErrorOf(errno);
    fTarget = real ? real.get() : inFile.Path();

    struct stat old = {};
    FileError error = kNoError;
    if (real) {
        // Nothing is written through this descriptor. Opening it for writing proves that the user
        // may change the file; the rename alone would ask only for rights in the folder.
        fOldDescriptor = open(fTarget.c_str(), O_WRONLY | O_NONBLOCK | O_CLOEXEC);
        error = fOldDescriptor < 0 ? ErrorOf(errno) : Lock(fOldDescriptor, LOCK_EX);
        if (!error) error = ErrorOfCall(fstat(fOldDescriptor, &old));
        if (!error && !S_ISREG(old.st_mode)) error = kAccessDenied;
    }
    if (!error) {
        // Never more open than the old file, even while it is being filled.
        fDescriptor = CreateTemporaryBeside(fTarget, real ? old.st_mode & 0777 : 0666, fTemporary);
        error = ErrorOfCall(fDescriptor);
        // The path may be one that was tried but belongs to somebody else, and Discard would
        // delete it.
        if (error) fTemporary.clear();
    }
    if (!error && real) {
        // Who may not give a file away still keeps its group when possible.
        if (fchown(fDescriptor, old.st_uid, old.st_gid) < 0 && fchown(fDescriptor, uid_t(-1), old.st_gid) < 0)
            errno = 0;
        // Comes after fchown, which can clear the set-user and set-group bits.
        error = ErrorOfCall(fchmod(fDescriptor, old.st_mode & 07777));
        struct stat now; // some drives take none: it will do where it isn't open to more people
        // With an old mode of 0640, a new one of 0600 leaves no extra bits and will do; 0644
        // leaves 0004, open to others, and the error stands.
        if (error && fstat(fDescriptor, &now) == 0 && !(now.st_mode & ~old.st_mode & 0777)) error = kNoError;
        CopyAttributes(fOldDescriptor, fDescriptor);
    }
    // After CopyAttributes, so that the given info wins over the copied one while its other bytes
    // are kept.
    if (!error && inInfo) error = StoreInfo(fDescriptor, *inInfo);
    if (error) Discard();
    return error;
}

// Does nothing for files opened with Open, whose fTarget is empty. The error is handed back
// unchanged, so a call can be wrapped in it.
FileError OpenFile::Note(FileError inError) {
    if (!fFailure && !fTarget.empty()) fFailure = inError;
    return inError;
}

FileError OpenFile::Read(void* outBytes, size_t& ioCount) {
    // From here ioCount counts what has arrived, so it is right after a failure or at the end of
    // the file too.
    const size_t wanted = std::exchange(ioCount, 0);
    while (ioCount < wanted) {
        const ssize_t count = Retry(
            [&] { return pread(fDescriptor, static_cast<char*>(outBytes) + ioCount, wanted - ioCount, fPosition); });
        if (count < 0) return ErrorOf(errno);
        if (count == 0) return kEndOfFile;
        ioCount += size_t(count);
        fPosition += count;
    }
    return kNoError;
}

FileError OpenFile::Write(const void* inBytes, size_t inCount) {
    // pwrite may take fewer bytes than it was given, for instance when the disk fills up; the next
    // round then tells the error.
    for (size_t written = 0; written < inCount;) {
        const ssize_t count = Retry([&] {
            return pwrite(fDescriptor, static_cast<const char*>(inBytes) + written, inCount - written, fPosition);
        });
        if (count < 0) return Note(ErrorOf(errno));
        written += size_t(count);
        fPosition += count;
    }
    return kNoError;
}

FileError OpenFile::SetPosition(int64_t inPosition) {
    if (inPosition < 0) return kBadPosition;
    // The end itself is allowed, for appending. When the size can't be told it is -1, and every
    // position is refused.
    if (inPosition > Size()) return kEndOfFile;
    fPosition = inPosition;
    return kNoError;
}

int64_t OpenFile::Size() const {
    struct stat found;
    return fstat(fDescriptor, &found) == 0 ? found.st_size : -1;
}

// Growing fills the new part with zeros. fPosition stays where it was, even if the file now ends
// before it.
FileError OpenFile::SetSize(int64_t inSize) {
    if (inSize < 0) return kBadPosition;
    return Note(ErrorOfCall(Retry([&] { return ftruncate(fDescriptor, inSize); })));
}

FileError OpenFile::Flush() {
    if (!IsOpen()) return kNoError;
    const FileError synced = Note(Sync(fDescriptor));
    return fFailure ? fFailure : synced;
}

FileError OpenFile::Close() {
    if (fTarget.empty()) return CloseDescriptor(fDescriptor);
    // The data must be on disk before the rename, or a power failure could leave the target's name
    // on an incomplete file. The answer isn't needed, as Flush notes its failure.
    Flush();
    // The copy shares the lock, which ends only when both are closed. So the written descriptor
    // can be closed first, and an error told by that still prevents the rename.
    int lock = fcntl(fDescriptor, F_DUPFD_CLOEXEC, 0); // holds it until the file has its name
    Note(CloseDescriptor(fDescriptor));
    if (!fFailure && fTemporary.empty()) Note(NameTemporary(lock, fTarget, fTemporary));
    if (!fFailure) Note(ErrorOfCall(rename(fTemporary.c_str(), fTarget.c_str())));
    CloseDescriptor(lock);
    const FileError failure = fFailure;
    // After the rename this name is free for others, and Discard must not delete it. After a
    // failure it stays set, so that Discard removes the file.
    if (!failure) fTemporary.clear();
    const std::string target = fTarget;
    Discard();
    // An error from here comes when the new file is already in place.
    return failure ? failure : SyncFolderOf(target);
}

// Fits every state, also one that Replace left half done, and may be called again. Afterwards the
// object can open another file.
void OpenFile::Discard() {
    CloseDescriptor(fDescriptor);
    if (!fTemporary.empty()) unlink(fTemporary.c_str());
    fTemporary.clear();
    fTarget.clear();
    CloseDescriptor(fOldDescriptor);
    fFailure = kNoError;
}

FileError ReplaceFile(const FileRef& inFile, const void* inBytes, size_t inCount) {
    OpenFile file;
    if (const FileError error = file.Replace(inFile)) return error;
    // Returning without Close lets the destructor discard the replacement, and the old file stays.
    if (const FileError error = file.Write(inBytes, inCount)) return error;
    return file.Close();
}

FileError ReadWholeFile(const FileRef& inFile, std::string& outBytes) {
    outBytes.clear();
    OpenFile file;
    if (const FileError error = file.Open(inFile, Access::kRead)) return error;
    const int64_t size = file.Size();
    if (size < 0) return kIOError;
    try {
        outBytes.resize(size_t(size));
    } catch (const std::bad_alloc&) {
        // The size comes from the disk and may be more than memory holds, or more than a string
        // can have.
        return kOutOfMemory;
    } catch (const std::length_error&) {
        return kOutOfMemory;
    }
    // Reads no more than the size asked for above, even if the file has grown since.
    size_t count = outBytes.size();
    const FileError error = file.Read(outBytes.data(), count);
    outBytes.resize(count);
    return error == kEndOfFile ? kNoError : error; // it became shorter meanwhile
}

} // namespace platform
