#include "Host/Database.h"

#include "Platform/desktop/Clock.h"

#include <algorithm>
#include <cerrno>
#include <fcntl.h>
#include <linux/magic.h>
#include <stdexcept>
#include <sys/stat.h>
#include <sys/vfs.h>
#include <sys/xattr.h>
#include <unicode/coll.h>
#include <unicode/unistr.h>
#include <unistd.h>

namespace host {

static bool IsOnNetwork(const char* path) {
    static constexpr uint32_t kDrives[] = {
        NFS_SUPER_MAGIC,  SMB_SUPER_MAGIC, SMB2_SUPER_MAGIC, CIFS_SUPER_MAGIC, FUSE_SUPER_MAGIC,
        CEPH_SUPER_MAGIC, V9FS_MAGIC,      AFS_SUPER_MAGIC,  AFS_FS_MAGIC,
    };
    struct statfs drive;
    return statfs(path, &drive) == 0 && std::ranges::count(kDrives, uint32_t(drive.f_type)) != 0;
}

// Only the computer that has the drive can begin a log there. While it has one, the others can't come in.
static std::string Explain(sqlite3* database, int result, const char* message) {
    const char* const path = sqlite3_db_filename(database, "main");
    const bool isRefused = result == SQLITE_BUSY || result == SQLITE_CANTOPEN;
    if (!isRefused || !IsOnNetwork(path) || access(sqlite3_filename_wal(path), F_OK) != 0) return message;
    return "the database is in use on the computer that has its folder: open it through the network there, too";
}

static void Check(sqlite3* database, int result) {
    if (result == SQLITE_OK) return;
    const int error = sqlite3_extended_errcode(database);
    const bool hasMoved = error == SQLITE_CONSTRAINT_COMMITHOOK || error == SQLITE_READONLY_DBMOVED ||
                          error == SQLITE_IOERR_FSTAT; // there is none
    throw std::runtime_error(hasMoved ? "another program has moved, replaced or removed the database's file"
                                      : Explain(database, result, sqlite3_errmsg(database)));
}

void Statement::Bind(int place, std::string_view text) {
    sqlite3_bind_text(fStatement.get(), place, text.data(), int(text.size()), SQLITE_TRANSIENT);
}

void Statement::Bind(int place, int64_t number) { sqlite3_bind_int64(fStatement.get(), place, number); }

void Statement::Bind(int place, double number) { sqlite3_bind_double(fStatement.get(), place, number); }

void Statement::BindBytes(int place, std::string_view bytes) {
    sqlite3_bind_blob64(fStatement.get(), place, bytes.data(), bytes.size(), SQLITE_TRANSIENT);
}

bool Statement::Step() {
    const int result = sqlite3_step(fStatement.get());
    if (result != SQLITE_ROW && result != SQLITE_DONE) Check(sqlite3_db_handle(fStatement.get()), result);
    return result == SQLITE_ROW;
}

std::string Statement::Bytes(int column) const {
    const auto* bytes = static_cast<const char*>(sqlite3_column_blob(fStatement.get(), column));
    return bytes ? std::string(bytes, size_t(sqlite3_column_bytes(fStatement.get(), column))) : std::string();
}

std::string Quoted(std::string_view name) {
    std::string quoted = "\"";
    for (const char c : name) quoted.append(c == '"' ? 2 : 1, c);
    return quoted + '"';
}

bool IsSame(std::string_view a, std::string_view b) {
    return a.size() == b.size() && sqlite3_strnicmp(a.data(), b.data(), int(a.size())) == 0;
}

// version(rowid, value): a number that another value or record hardly has, and never 0. Another build may reckon
// another one.
static void ComputeVersion(sqlite3_context* context, int, sqlite3_value** values) {
    const auto* bytes = static_cast<const char*>(sqlite3_value_blob(values[1]));
    const std::string_view value(bytes ? bytes : "", size_t(sqlite3_value_bytes(values[1])));
    sqlite3_result_int64(context, int64_t((std::hash<std::string_view>()(value) ^
                                           size_t(sqlite3_value_int64(values[0])) * 0x9E3779B97F4A7C15) |
                                          1));
}

// folded(text): the same for capital and small letters, of all languages. In Turkish, I is the capital of ı, so each i
// is the same.
static void ComputeFolded(sqlite3_context* context, int, sqlite3_value** values) {
    const auto* text = reinterpret_cast<const char*>(sqlite3_value_text(values[0]));
    std::string folded;
    icu::UnicodeString::fromUTF8(text ? text : "")
        .foldCase(U_FOLD_CASE_EXCLUDE_SPECIAL_I)
        .findAndReplace(u"ı", u"i")
        .toUTF8String(folded);
    sqlite3_result_text(context, folded.data(), int(folded.size()), SQLITE_TRANSIENT);
}

// COLLATE alphabet: that of the user's language.
static int CompareByAlphabet(void*, int sizeA, const void* a, int sizeB, const void* b) {
    UErrorCode error = U_ZERO_ERROR;
    const icu::Locale& user = icu::Locale::getDefault(); // without its variant: that of programs sorts by code
    static const std::unique_ptr<icu::Collator> alphabet(
        icu::Collator::createInstance({user.getLanguage(), user.getCountry()}, error));
    return alphabet->compareUTF8({static_cast<const char*>(a), sizeA}, {static_cast<const char*>(b), sizeB}, error);
}

// Marks a file that had no log before the first of the programs that share it opened it, also for those that come after
// one that crashed.
static constexpr const char* kHadNoLog = "user.vergo.had-no-log";

// Whoever closes any descriptor of a file drops the locks that his process has on it; those of the open file stay.
static int LockOpenFile(int file, int command, struct flock* lock) {
    if (command != F_SETLK && command != F_GETLK) return fcntl(file, command, lock);
    lock->l_pid = 0;
    const int result = fcntl(file, command == F_SETLK ? F_OFD_SETLK : F_OFD_GETLK, lock);
    return result < 0 && errno == EINVAL ? fcntl(file, command, lock) : result; // some file systems have none
}

// What is written into a file that isn't in its place any more is lost.
static int HasMoved(void* database) {
    int hasMoved = 0;
    sqlite3_file_control(static_cast<sqlite3*>(database), "main", SQLITE_FCNTL_HAS_MOVED, &hasMoved);
    return hasMoved;
}

// Programs that have a database with a log hold a lock on these bytes of its file.
static bool IsInUse(const char* path) {
    struct flock lock {
        .l_type = F_WRLCK, .l_whence = SEEK_SET, .l_start = 0x40000002, .l_len = 510, .l_pid = 0
    };
    const int file = open(path, O_RDONLY | O_CLOEXEC);
    const bool isInUse = file >= 0 && LockOpenFile(file, F_GETLK, &lock) == 0 && lock.l_type != F_UNLCK;
    if (file >= 0) close(file);
    return isInUse;
}

// Where another file is in that place, the log belongs to whoever uses that one, and so does whatever has been written
// into it since.
static bool HasLostLog(sqlite3* database) {
    const char* const path = sqlite3_db_filename(database, "main");
    struct stat file, log;
    return HasMoved(database) && stat(path, &file) == 0 && stat(sqlite3_filename_wal(path), &log) == 0 &&
           (IsInUse(path) ||
            std::pair(log.st_mtim.tv_sec, log.st_mtim.tv_nsec) > std::pair(file.st_ctim.tv_sec, file.st_ctim.tv_nsec));
}

// Without a log beside it, the file is there for those, too, who may only read. The last program that uses it ends it.
void Database::Closer::EndLog(sqlite3* database) const {
    if (hadNoLog && !HasLostLog(database) &&
        sqlite3_exec(database, "PRAGMA journal_mode = DELETE", nullptr, nullptr, nullptr) == SQLITE_OK)
        removexattr(sqlite3_db_filename(database, "main"), kHadNoLog);
}

void Database::Closer::operator()(sqlite3* database) const {
    EndLog(database);
    sqlite3_close_v2(database);
}

void Database::EndLog() { fDatabase.get_deleter().EndLog(fDatabase.get()); }

// Some of these drives go on showing what was there before others wrote.
static int LockSharedFile(int file, int command, struct flock* lock) {
    const int result = LockOpenFile(file, command, lock);
    if (command == F_SETLK && lock->l_type == F_RDLCK) posix_fadvise(file, 0, 0, POSIX_FADV_DONTNEED);
    return result;
}

// The same holds for a name of which others have deleted the file: for a moment, it leads nowhere and isn't free.
static int OpenSharedFile(const char* path, int flags, int mode) {
    int file = open(path, flags, mode);
    struct stat shown;
    for (int tries = 0; tries < 200 && file < 0 && errno == ENOENT; tries++) {
        if (!(flags & O_CREAT) && stat(path, &shown) < 0) break;
        sqlite3_sleep(10);
        file = open(path, flags, mode);
    }
    return file;
}

// A log needs memory that all its programs share, and those on other computers don't. Only whoever has the file alone
// does without, and ends one that was begun elsewhere. In its place comes a journal, which SQLite flushes in full.
bool Database::DoWithoutLog() {
    sqlite3* const database = fDatabase.get();
    sqlite3_vfs* const files = sqlite3_vfs_find(nullptr);
    files->xSetSystemCall(files, "fcntl", reinterpret_cast<sqlite3_syscall_ptr>(LockSharedFile));
    files->xSetSystemCall(files, "open", reinterpret_cast<sqlite3_syscall_ptr>(OpenSharedFile));
    if (sqlite3_db_readonly(database, "main")) return false;
    sqlite3_file* file = nullptr;
    sqlite3_file_control(database, "main", SQLITE_FCNTL_FILE_POINTER, &file);
    static sqlite3_io_methods withoutMemory = *file->pMethods;
    withoutMemory.iVersion = 1;
    file->pMethods = &withoutMemory;

    const auto run = [&](const char* sql) { return sqlite3_exec(database, sql, nullptr, nullptr, nullptr); };
    int ended = SQLITE_BUSY, opened = SQLITE_BUSY;
    SetPatient(false); // two that wait for each other would do so in vain
    for (int tries = 0; ended == SQLITE_BUSY && tries < 40; tries++) {
        uint8_t pause = 0; // milliseconds
        if (tries) sqlite3_randomness(sizeof pause, &pause);
        sqlite3_sleep(pause);
        ended = run("PRAGMA locking_mode = EXCLUSIVE; PRAGMA journal_mode = PERSIST");
        opened = run("PRAGMA locking_mode = NORMAL; PRAGMA user_version"); // lets the others in
    }
    SetPatient(true);
    if (ended == SQLITE_BUSY) throw std::runtime_error(Explain(database, ended, sqlite3_errstr(ended)));
    Check(database, opened);
    return fDatabase.get_deleter().hadNoLog = true;
}

Database::Database(const std::string& path) {
    sqlite3_vfs* const files = sqlite3_vfs_find(nullptr);
    files->xSetSystemCall(files, "fcntl", reinterpret_cast<sqlite3_syscall_ptr>(LockOpenFile));
    sqlite3* database = nullptr;
    const int result = sqlite3_open(path.empty() ? ":memory:" : path.c_str(), &database);
    fDatabase.reset(database);
    if (result != SQLITE_OK) throw std::runtime_error(path + ": " + sqlite3_errmsg(database));
    sqlite3_db_config(database, SQLITE_DBCONFIG_DQS_DML, 0, nullptr); // an unknown "name" is an error, not a text
    sqlite3_create_function(database, "version", 2, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, ComputeVersion,
                            nullptr, nullptr);
    sqlite3_create_function(database, "folded", 1, SQLITE_UTF8 | SQLITE_DETERMINISTIC, nullptr, ComputeFolded, nullptr,
                            nullptr);
    sqlite3_create_collation(database, "alphabet", SQLITE_UTF8, nullptr, CompareByAlphabet);
    sqlite3_commit_hook(database, HasMoved, database);
    // Each change is written at once and outlives the program, but doesn't wait for the disk, and others go on reading.
    // A file that can only be read stays as it is.
    SetPatient(true);
    try { // the file is read here for the first time
        if (IsOnNetwork(path.c_str()) && DoWithoutLog()) return;
        Statement journal = Prepare("PRAGMA journal_mode");
        const bool hasLog = journal.Step() && journal.Bytes(0) == "wal";
        if (!hasLog) setxattr(path.c_str(), kHadNoLog, "", 0, 0);
        fDatabase.get_deleter().hadNoLog = !hasLog || getxattr(path.c_str(), kHadNoLog, nullptr, 0) >= 0;
    } catch (const std::runtime_error& error) {
        throw std::runtime_error(path + ": " + error.what());
    }
    // What is refused never gets into the log, however large it is.
    sqlite3_exec(database, "PRAGMA cache_spill = OFF; PRAGMA synchronous = NORMAL; PRAGMA journal_mode = WAL", nullptr,
                 nullptr, nullptr);
}

Statement Database::Prepare(std::string_view sql) {
    Statement statement;
    sqlite3_stmt* prepared = nullptr;
    const char* rest = nullptr;
    Check(fDatabase.get(), sqlite3_prepare_v2(fDatabase.get(), sql.data(), int(sql.size()), &prepared, &rest));
    statement.fStatement.reset(prepared);
    if (rest != sql.data() + sql.size()) throw std::runtime_error("there is something behind the \";\"");
    return statement;
}

void Database::Run(const char* sql) {
    Check(fDatabase.get(), sqlite3_exec(fDatabase.get(), sql, nullptr, nullptr, nullptr));
}

bool Database::HasTable(std::string_view name) {
    Statement table = Prepare("SELECT 1 FROM sqlite_schema WHERE type = 'table' AND name = ? COLLATE NOCASE");
    table.Bind(1, name);
    return table.Step();
}

void Database::SetPatient(bool patient) {
    constexpr int kPatience = 5000; // milliseconds
    sqlite3_busy_timeout(fDatabase.get(), patient ? kPatience : 0);
}

int64_t Database::GetVersion() {
    Statement version = Prepare("PRAGMA data_version");
    version.Step();
    return version.Number(0);
}

void Database::TryToChange(const std::function<void()>& change) {
    SetPatient(false);
    try {
        Run("BEGIN IMMEDIATE");
        change();
        Run("COMMIT");
    } catch (const std::runtime_error&) {
        sqlite3_exec(fDatabase.get(), "ROLLBACK", nullptr, nullptr, nullptr);
    }
    SetPatient(true);
}

void Database::WriteBack() {
    const auto write = [this](int mode) {
        int inLog = 0, written = 0;
        if (HasLostLog(fDatabase.get())) return false;
        sqlite3_wal_checkpoint_v2(fDatabase.get(), nullptr, mode, &inLog, &written);
        return written == inLog; // else others are still reading
    };
    const int64_t changes = sqlite3_total_changes64(fDatabase.get());
    if (changes != fWrittenBack && write(SQLITE_CHECKPOINT_PASSIVE)) fWrittenBack = changes;
    if (!IsLogLeft() || !write(SQLITE_CHECKPOINT_PASSIVE)) return;
    SetPatient(false);
    write(SQLITE_CHECKPOINT_TRUNCATE); // meanwhile, nobody can write
    SetPatient(true);
}

// Whether there is something in the log, and nobody has written for some seconds. Says so once in that time.
bool Database::IsLogLeft() {
    constexpr int64_t kLull = 180; // ticks
    const std::filesystem::path log = sqlite3_filename_wal(sqlite3_db_filename(fDatabase.get(), "main"));
    std::error_code error;
    const auto logged = std::filesystem::last_write_time(log, error);
    const int64_t now = platform::Ticks();
    if (error || (logged == fLogged && now < fLullEnd)) return false;
    const bool isLeft = logged == fLogged && std::filesystem::file_size(log, error) > 0;
    fLogged = logged;
    fLullEnd = now + kLull;
    return isLeft;
}

} // namespace host
