/*
 * Checks how paths with colons and POSIX paths turn into each other, and how files are created,
 * renamed, replaced and locked. A replacement collects the new contents apart from the old file
 * and takes its place only when it is closed without an error, so most tests look at the old
 * contents and at what else lies in the folder. Other processes are used where a lock, a limit or
 * a sudden end must concern one process alone.
 */
#include "Platform/files/Files.h"
#include "support/Folders.h"

#include <fcntl.h>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>
#include <unistd.h>

using namespace platform;

TEST(Paths, ConvertBothWays) {
    struct Case {
        const char16_t* colons;
        const char* posix;
    };
    // The first volume is the root. Colon and slash change places within names, so "AC/DC" is
    // "AC:DC" on disk. A folder that exists gets a colon at its end, as "/usr" does, while
    // "/usr/none" gets none.
    for (const Case& test : {Case{u"Disk:", "/"},
                             {u"Disk:usr:", "/usr"},
                             {u"Disk:usr:none", "/usr/none"},
                             {u"Disk:AC/DC", "/AC:DC"},
                             {u"Disk:Ж漢é:𝄞.txt", "/Ж漢é/𝄞.txt"}}) {
        EXPECT_EQ(FromColonPath(test.colons).Path(), test.posix);
        EXPECT_EQ(ToColonPath(FileRef(test.posix)), test.colons) << test.posix;
        EXPECT_EQ(FromOutsidePath(test.colons).Path(), test.posix);
    }
}

TEST(Paths, RefuseWhatNamesNothingPossible) {
    // Longer than the 255 bytes that a name may have.
    const std::u16string tooLong(300, u'x');
    // The length 8 is given because the text would otherwise end at the zero within it.
    for (const std::u16string& path :
         {std::u16string(), std::u16string(u":"), std::u16string(u"Disk:..:etc"), std::u16string(u"Disk:.:etc"),
          std::u16string(u"Disk:usr::etc"), std::u16string(u"Diskette:etc"), std::u16string(u"Disk:a\0b", 8),
          u"Disk:" + tooLong})
        EXPECT_FALSE(FromColonPath(path).IsSet()) << path.size();
}

TEST(Paths, OtherVolumesGoByTheirNames) {
    // The number of the process keeps runs at the same time apart.
    const std::string volume = "/mnt/VergoTest" + std::to_string(getpid());
    std::error_code error;
    if (!std::filesystem::create_directory(volume, error)) GTEST_SKIP() << "no right to make a volume";
    const std::u16string path = FileRef(volume).Name() + u":Docs:a";
    EXPECT_EQ(FromColonPath(path).Path(), volume + "/Docs/a");
    EXPECT_EQ(ToColonPath(FileRef(volume + "/Docs/a")), path);
    // A slash within a name from outside becomes a colon on disk, as it does in other paths with
    // colons.
    EXPECT_EQ(FromOutsidePath(path + u"/b").Path(), volume + "/Docs/a:b");
    std::filesystem::remove(volume);
}

TEST(Paths, FromOutsideMayBePosixOrRelative) {
    const std::string here = std::filesystem::current_path().string();
    // A colon at the beginning leads from the current folder.
    EXPECT_EQ(FromColonPath(u":a:b").Path(), here + "/a/b");
    EXPECT_EQ(FromOutsidePath(u"a.txt").Path(), here + "/a.txt");
    EXPECT_EQ(FromOutsidePath(u"./a//b/").Path(), here + "/a/b");
    // A path that begins with a slash is read as POSIX, so its colon stays a part of the name.
    EXPECT_EQ(FromOutsidePath(u"/usr/../a:b").Path(), "/a:b");
}

// ".." leads out of the folder that a link stands for; the link at the end stays one.
TEST(Paths, FollowLinksOnTheWay) {
    const TemporaryFolder folder;
    std::filesystem::create_directories(folder.Path("real/deep"));
    std::filesystem::create_symlink("real/deep", folder.Path("link"));
    // The link stands for real/deep, and the folder above that is real; merely striking out
    // "link/.." would give "a" in the wrong folder.
    EXPECT_EQ(FromSystemPath("link/../a", folder.Ref()), folder.File("real/a"));
    EXPECT_EQ(FromSystemPath("./real/../link", folder.Ref()), folder.File("link"));
    EXPECT_EQ(FromSystemPath("real/deep/..", folder.Ref()), folder.File("real"));
    // A relative path without a folder to begin from names nothing.
    EXPECT_FALSE(FromSystemPath("a", FileRef()).IsSet());
}

TEST(Files, AreWrittenOnlyWhereThePathSays) {
    const TemporaryFolder folder;
    // An unset reference and a relative one are refused as names, and a missing folder is not
    // made.
    EXPECT_EQ(ReplaceFile(FileRef(), "new", 3), kBadName);
    EXPECT_EQ(ReplaceFile(FileRef("new"), "new", 3), kBadName);
    EXPECT_EQ(ReplaceFile(folder.File("missing/new"), "new", 3), kFileNotFound);
}

TEST(Files, NamesKeepTheirCharactersAndStayInTheirFolder) {
    TemporaryFolder folder;
    FileRef file = folder.Ref().Child(u"Ж漢é/x");
    ASSERT_EQ(CreateFile(file, {}), kNoError);
    EXPECT_TRUE(std::filesystem::exists(folder.Path("Ж漢é:x")));
    EXPECT_EQ(CreateFile(file, {}), kFileExists);
    // Renaming also changes the reference, which the next calls rely on to find the file.
    ASSERT_EQ(RenameFile(file, u"ü/y"), kNoError);
    EXPECT_EQ(file.Name(), u"ü/y");
    EXPECT_TRUE(std::filesystem::exists(folder.Path("ü:y")));
    CreateFile(folder.File("taken"), {});
    EXPECT_EQ(RenameFile(file, u"taken"), kFileExists);
    EXPECT_EQ(RenameFile(file, u".."), kBadName);
    // The folder still holds files and is not deleted with them.
    EXPECT_EQ(DeleteFile(folder.Ref()), kFileBusy);
    EXPECT_EQ(DeleteFile(file), kNoError);
    EXPECT_EQ(DeleteFile(file), kFileNotFound);
}

TEST(Files, ReplacingKeepsModeAttributesAndLinks) {
    TemporaryFolder folder;
    WriteContents(folder.Path("old"), "old");
    SetPermissionMode(folder.File("old"), 0640);
    SetFileInfo(folder.File("old"), {0x54455854, 0x41424344, true});
    std::filesystem::create_symlink("old", folder.Path("link"));

    // Replacing through the link must change the file it leads to; putting the new file in the
    // place of the link would leave "old" as it was.
    ASSERT_EQ(ReplaceFile(folder.File("link"), "new", 3), kNoError);
    EXPECT_TRUE(std::filesystem::is_symlink(folder.Path("link")));
    EXPECT_EQ(Contents(folder.Path("old")), "new");
    uint16_t mode = 0;
    EXPECT_EQ(GetPermissionMode(folder.File("old"), mode), kNoError);
    EXPECT_EQ(mode, 0640);
    FileInfo info;
    EXPECT_EQ(GetFileInfo(folder.File("old"), info), kNoError);
    // Not every file system keeps such attributes. Where the type comes back as 0 there are none
    // to compare.
    const bool hasAttributes = info.type != 0;
    EXPECT_TRUE(!hasAttributes || (info.type == 0x54455854 && info.creator == 0x41424344 && info.stationery));
}

TEST(Files, AReplacementThatIsNotClosedWellLeavesTheOldFile) {
    TemporaryFolder folder;
    WriteContents(folder.Path("old"), "old");
    {
        // The block ends without Close, which has to give the replacement up.
        OpenFile file;
        ASSERT_EQ(file.Replace(folder.File("old")), kNoError);
        EXPECT_EQ(file.Write("new", 3), kNoError);
        EXPECT_EQ(Contents(folder.Path("old")), "old");
    }
    EXPECT_EQ(Contents(folder.Path("old")), "old");
    // Only "old" is in the folder, so nothing of the unfinished replacement is left.
    EXPECT_EQ(std::distance(std::filesystem::directory_iterator(folder.Ref().Path()), {}), 1);
}

TEST(Files, KilledSavesLeaveNothingForLong) {
    TemporaryFolder folder;
    const auto countFiles = [&] { return std::distance(std::filesystem::directory_iterator(folder.Ref().Path()), {}); };
    OpenFile other;
    // Stays open during the whole test: a save still under way, which the cleaning must spare.
    ASSERT_EQ(other.Replace(folder.File("other")), kNoError);
    EXPECT_EQ(InOtherProcess([&] {
                  OpenFile file;
                  // _exit runs no destructors, so the other process cleans nothing up. The 3 also
                  // tells that Replace had succeeded.
                  if (!file.Replace(folder.File("file"))) _exit(3); // as if it was killed
                  return 0;
              }),
              3);
    // Asks whether the file system knows files without a name. Where it does, neither save shows
    // in the folder; otherwise both do, the open one and the abandoned one.
    const int unnamed = open(folder.Ref().Path().c_str(), O_RDWR | O_TMPFILE, 0600);
    EXPECT_EQ(countFiles(), unnamed < 0 ? 2 : 0); // not every file system has such files
    close(unnamed);
    WriteContents(folder.Path(".saving-99999999-1"), "as others leave them"); // no system counts that far
    WriteContents(folder.Path(".saving-notes"), "a user's");
    // A new save in the folder also removes what ended processes have left there.
    EXPECT_EQ(ReplaceFile(folder.File("file"), "new", 3), kNoError);
    EXPECT_EQ(other.Close(), kNoError);
    // These are "file", "other" and the user's ".saving-notes", which only looks similar.
    EXPECT_EQ(countFiles(), 3);
}

TEST(Files, AFullDiskIsToldAndCostsNothing) {
    // The limit on file size is set in another process so that it does not stay for later tests. A
    // process can only end with a small positive number, so the error is negated on both sides.
    const FileError limited = FileError(-InOtherProcess([] {
        const TemporaryFolder folder;
        const rlimit limit{1000, 1000};
        setrlimit(RLIMIT_FSIZE, &limit);
        const std::string large(2000, 'x');
        return -ReplaceFile(folder.File("large"), large.data(), large.size());
    }));
    EXPECT_EQ(limited, kDiskFull);

    OpenFile full;
    // This device opens like a file but has no room for any write.
    ASSERT_EQ(full.Open(FileRef("/dev/full"), Access::kWrite), kNoError);
    EXPECT_EQ(full.Write("x", 1), kDiskFull);

    SmallDisk disk;
    if (!disk.IsMounted()) GTEST_SKIP() << "no right to mount a small disk";
    WriteContents(disk.Path("old"), "old");
    const std::string large(100000, 'x');
    EXPECT_EQ(ReplaceFile(disk.File("old"), large.data(), large.size()), kDiskFull);
    EXPECT_EQ(Contents(disk.Path("old")), "old");

    // A failure in the middle counts, even when later writes succeed.
    OpenFile file;
    ASSERT_EQ(file.Replace(disk.File("old")), kNoError);
    EXPECT_EQ(file.Write(large.data(), large.size()), kDiskFull);
    // Succeeds although the write before has failed; Close must still give the first error and
    // leave the old file in place.
    EXPECT_EQ(file.SetSize(0), kNoError);
    EXPECT_EQ(file.Close(), kDiskFull);
    EXPECT_EQ(Contents(disk.Path("old")), "old");
}

TEST(Files, WritersExcludeEachOtherAcrossProcesses) {
    TemporaryFolder folder;
    const FileRef ref = folder.File("file");
    WriteContents(ref.Path(), "abc");
    // What this process holds, what the other one asks for and what it gets.
    struct Case {
        Access mine, theirs;
        FileError expected;
    };
    // Access for writing excludes others that write or share, and those who share exclude writers
    // but not each other. Plain reading neither stops anyone nor is stopped.
    for (const Case& test : {Case{Access::kReadWrite, Access::kWrite, kPermission},
                             {Access::kReadWrite, Access::kShared, kPermission},
                             {Access::kShared, Access::kReadWrite, kPermission},
                             {Access::kShared, Access::kShared, kNoError},
                             {Access::kReadWrite, Access::kRead, kNoError},
                             {Access::kRead, Access::kReadWrite, kNoError}}) {
        // Closed at the end of each round, so that no lock lasts into the next case.
        OpenFile mine;
        ASSERT_EQ(mine.Open(ref, test.mine), kNoError);
        EXPECT_EQ(InOtherProcess([&] {
                      OpenFile theirs;
                      return theirs.Open(ref, test.theirs) == test.expected ? 0 : 1;
                  }),
                  0)
            << int(test.mine) << int(test.theirs);
    }
    OpenFile mine;
    ASSERT_EQ(mine.Open(ref, Access::kReadWrite), kNoError);
    // Replacing counts as writing too, though it need not open the old file for that.
    EXPECT_EQ(InOtherProcess([&] { return ReplaceFile(ref, "x", 1) == kPermission ? 0 : 1; }), 0);
}

TEST(Files, ReadOnlyFilesAreNotReplaced) {
    TemporaryFolder folder;
    // Anyone may write in the folder, so a refusal can only come from the mode of the file.
    // Renaming over a file needs no right to the file itself, which is why ReplaceFile has to look
    // at it.
    std::filesystem::permissions(folder.Ref().Path(), std::filesystem::perms::all);
    const FileRef ref = folder.File("file");
    WriteContents(ref.Path(), "abc");
    SetPermissionMode(ref, 0444);
    EXPECT_EQ(InOtherProcess(
                  [&] {
                      OpenFile file;
                      return file.Open(ref, Access::kReadWrite) == kAccessDenied &&
                                     ReplaceFile(ref, "x", 1) == kAccessDenied &&
                                     file.Open(ref, Access::kRead) == kNoError
                                 ? 0
                                 : 1;
                  },
                  true),
              0);
    EXPECT_EQ(Contents(ref.Path()), "abc");
}
