/*
 * Checks paths, files, folders and streams on a real disk, in a temporary folder that the fixture
 * makes for each test along with a system object. Results are compared as codes, and contents are
 * often read back by path, past the objects under test. A VFile opens, replaces and closes a file;
 * a VFileStream works through a VFile that the test keeps, and holds data in a buffer. That is why
 * several tests look at the file both before and after closing: an error or a change may show up
 * only then.
 */
#include "support/Folders.h"
#include "system/VFile.h"
#include "system/VFileStream.h"
#include "system/VFolder.h"
#include "system/VSystem.h"

#include <algorithm>
#include <filesystem>
#include <gtest/gtest.h>

using namespace oldpack;

namespace {

class FileTest : public testing::Test {
protected:
    // fSystem is declared first and so is complete when the global starts to point to it.
    FileTest() : fOldSystem(std::exchange(gSystem, &fSystem)) {}
    ~FileTest() override { gSystem = fOldSystem; }

    VSystem fSystem;
    VSystem* fOldSystem;
    TemporaryFolder fFolder;
};

std::string Pattern(size_t inSize) {
    std::string bytes(inSize, '\0');
    // The quotient shifts the pattern, which would otherwise repeat after 256 bytes: byte 0 is 0,
    // but byte 256 is 1792 + 1, cut to 1. A block that lands in the wrong place is thus noticed.
    for (size_t i = 0; i < inSize; i++) bytes[i] = char(i * 7 + i / 251);
    return bytes;
}

} // namespace

TEST_F(FileTest, PathTextsHaveNamesAndParents) {
    struct Case {
        const char16_t *path, *name, *parent;
    };
    // A colon at the end doesn't count, so Disk:Folder: is called Folder. Where nothing is left
    // above, as with Disk: or File, the path is its own parent.
    for (const Case& test : {Case{u"Disk:Folder:File", u"File", u"Disk:Folder"},
                             {u"Disk:Folder:", u"Folder", u"Disk"},
                             {u"Disk:", u"Disk:", u"Disk:"},
                             {u"File", u"File", u"File"},
                             {u":File", u"File", u":File"},
                             {u"", u"", u""}}) {
        const VText path{std::u16string_view(test.path)};
        VText name, parent;
        VFile(path).GetName(name);
        GetParentPathText(path, parent, kColonPath);
        EXPECT_EQ(name.CreateCFString(), test.name);
        EXPECT_EQ(parent.CreateCFString(), test.parent);
    }
    VText parent;
    GetParentPathText(VText(u"/usr/lib/"), parent, kSlashPath);
    EXPECT_EQ(parent.CreateCFString(), u"/usr");
}

TEST_F(FileTest, FoldersAndFilesLookOnceAndTellEachOtherApart) {
    VFile file(fFolder.File("a"));
    EXPECT_EQ(file.GetStatus(), FS_NOT_FOUND);
    WriteContents(fFolder.Path("a"), "a");
    // The object keeps the answer of its first look, although the file is there by now. A new
    // object, as in the next line, looks again.
    EXPECT_FALSE(file.Exists());
    EXPECT_TRUE(VFile(fFolder.File("a")).Exists());
    EXPECT_TRUE(VFolder(fFolder.File("a")).IsOtherKind());
    EXPECT_TRUE(VFile(fFolder.Ref()).IsOtherKind());

    VFolder folder(fFolder.File("new"));
    EXPECT_EQ(folder.Create(false), VE_OK);
    EXPECT_EQ(folder.GetStatus(), FS_EXISTS);
    EXPECT_TRUE(folder.GetPathText().CreateCFString().ends_with(u":new:"));
    EXPECT_EQ(folder.Create(false), VE_EXISTS);
    WriteContents(fFolder.Path("new/a"), "a");
    // Even when it may replace, a folder that has something in it is refused and keeps its
    // contents.
    EXPECT_EQ(folder.Create(true), VE_SYSTEM);
    EXPECT_TRUE(std::filesystem::exists(fFolder.Path("new/a")));
    // The folder above is missing and isn't made along the way.
    EXPECT_EQ(VFolder(fFolder.File("none/new")).Create(false), VE_NOT_FOUND);
}

TEST_F(FileTest, OperationsAnswerTheirCodes) {
    // A slash may be part of a name here. On the disk it becomes a colon, since a slash separates
    // folders there.
    VFile file(VFolder(fFolder.Ref()), VText(u"Ж漢é/x"), "TEXT"_code, "ABCD"_code);
    EXPECT_EQ(file.Open(1), VE_NOT_FOUND);
    EXPECT_EQ(file.Delete(), VE_NOT_FOUND);
    EXPECT_EQ(file.GetSize(), -1);
    // With true, a file that isn't open is an error; with false, it is fine.
    EXPECT_EQ(file.Close(true), VE_NOT_OPEN);
    EXPECT_EQ(file.Close(false), VE_OK);
    ASSERT_EQ(file.Create(false), VE_OK);
    EXPECT_EQ(file.GetStatus(), FS_OPEN_RW);
    EXPECT_TRUE(std::filesystem::exists(fFolder.Path("Ж漢é:x")));

    char bytes[10];
    uint32_t count = sizeof bytes;
    EXPECT_EQ(file.Write("abc", 3), VE_OK);
    // The count goes in as the room, 10, and comes out as what was read. From position 1 of "abc"
    // that is 2 bytes, and the end is reported together with them.
    EXPECT_EQ(file.ReadAt(bytes, count, 1), VE_STREAM_EOF);
    EXPECT_EQ(std::string(bytes, count), "bc");
    EXPECT_EQ(file.SetPos(-1), VE_SYSTEM);
    EXPECT_EQ(file.Close(true), VE_OK);
    EXPECT_EQ(file.Create(false), VE_EXISTS);

    // Two objects for one file: while the first has it open for writing, the second can neither
    // write nor replace it, but it can read.
    VFile second(file.GetRef());
    ASSERT_EQ(file.Open(3), VE_OK);
    EXPECT_EQ(second.Open(3), VE_IN_USE);
    EXPECT_EQ(second.Create(true), VE_REPLACE_FAILED);
    EXPECT_EQ(second.Open(0), VE_OK);
    EXPECT_EQ(second.GetStatus(), FS_OPEN_R);
    EXPECT_EQ(second.Write("x", 1), VE_READ_ONLY);
    // Besides the code that Write returns, the stack keeps a message with the number of the system
    // error.
    const VFileError* refused = second.GetErrorStack().GetNth(1);
    ASSERT_TRUE(refused);
    EXPECT_EQ(refused->GetMessage(), u"OSErr = -54");
}

TEST_F(FileTest, AFileKeepsItsObjectUnderAnotherName) {
    WriteContents(fFolder.Path("a b"), "text");
    WriteContents(fFolder.Path("other"), "more text");
    VFile file(fFolder.File("a b"));
    // The object follows its file to the new name, so the calls below need no new one.
    EXPECT_EQ(file.Rename(VText(u"ß/c")), VE_OK);
    EXPECT_FALSE(std::filesystem::exists(fFolder.Path("a b")));
    EXPECT_TRUE(file.Exists());
    VText name;
    file.GetName(name);
    EXPECT_EQ(name.ToUTF8(), "ß/c");
    EXPECT_EQ(file.GetSize(), 4);
    // A name that is taken is refused, and both files stay as they were: the object still finds
    // its own 4 bytes.
    EXPECT_NE(file.Rename(VText(u"other")), VE_OK);
    EXPECT_EQ(Contents(fFolder.Path("other")), "more text");
    EXPECT_EQ(file.GetSize(), 4);

    std::filesystem::permissions(fFolder.Path("other"), std::filesystem::perms::owner_read);
    // Turns the same object to another file; what it knew of the first must not linger.
    file.SetFromSpec(fFolder.File("other"));
    file.GetPOSIXPath(name);
    EXPECT_EQ(name.ToUTF8(), fFolder.Path("other"));
    EXPECT_FALSE(file.IsWritable());
    EXPECT_EQ(file.MakeWritable(), VE_OK);
    EXPECT_TRUE(file.IsWritable());
    ASSERT_EQ(file.Open(1), VE_OK);
    EXPECT_EQ(file.SetPos(5), VE_OK);
    EXPECT_EQ(file.GetPos(), 5);
}

TEST_F(FileTest, ReplacingKeepsTheOldFileUntilTheNewOneIsClosedWell) {
    WriteContents(fFolder.Path("a"), "old");
    VFile file(fFolder.File("a"));
    ASSERT_EQ(file.Create(true), VE_OK);
    EXPECT_EQ(file.GetStatus(), FS_OPEN_RW);
    EXPECT_EQ(file.Write("new", 3), VE_OK);
    // Reads by name and so sees what others see: the new contents take the place of the old ones
    // in Close.
    EXPECT_EQ(Contents(fFolder.Path("a")), "old");
    EXPECT_EQ(file.Close(), VE_OK);
    EXPECT_EQ(Contents(fFolder.Path("a")), "new");
}

TEST_F(FileTest, AFullDiskIsReportedAtTheLatestWhenClosing) {
    SmallDisk disk;
    // Mounting needs rights that not every user has, so the test is skipped without them.
    if (!disk.IsMounted()) GTEST_SKIP() << "no right to mount a small disk";
    WriteContents(disk.Path("old"), "old");
    VFile file(disk.File("old"));
    ASSERT_EQ(file.Create(true), VE_OK);
    VFileStream stream(&file);
    ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
    const std::string bytes = Pattern(65536); // fits the buffer: nothing is written before the end
    EXPECT_EQ(stream.PutData(bytes.data(), 65536), VE_OK);
    // The buffer is written out here for the first time, so this is where the full disk is
    // noticed.
    EXPECT_EQ(stream.DoCloseWriting(true), VE_FULL);
    EXPECT_EQ(stream.GetErrorStack().GetCount(), 1);
    // The file must remember the failure of the stream. If it closed as if all were well, the
    // cut-off data would replace the old file.
    EXPECT_EQ(file.Close(), VE_FULL);
    EXPECT_EQ(Contents(disk.Path("old")), "old");

    // The same when the stream itself opens and closes the file.
    WriteContents(disk.Path("other"), Pattern(10000));
    VFile other(disk.File("old"));
    VFileStream own(&other);
    ASSERT_EQ(own.DoOpenWriting(), VE_OK);
    own.PutData(bytes.data(), 65536);
    EXPECT_EQ(own.DoCloseWriting(true), VE_FULL);
}

TEST_F(FileTest, StreamsMoveAnyAmountInAnyPieces) {
    const std::string bytes = Pattern(300000);
    // Pieces far smaller than the buffer, of 65536 bytes, and larger. With 65536 the last piece is
    // short: 300000 - 4 * 65536 = 37856.
    for (const uint32_t piece : {1000u, 65536u, 100000u}) {
        VFile file(fFolder.File("stream" + std::to_string(piece)));
        ASSERT_EQ(file.Create(false), VE_OK);
        file.Close();
        VFileStream stream(&file);
        ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
        for (uint32_t at = 0; at < bytes.size(); at += piece)
            ASSERT_EQ(stream.PutData(bytes.data() + at, std::min<uint32_t>(piece, uint32_t(bytes.size()) - at)), VE_OK);
        ASSERT_EQ(stream.DoCloseWriting(true), VE_OK);
        // Compares inside EXPECT_TRUE, so that a failure doesn't print 300000 bytes.
        EXPECT_TRUE(Contents(file.GetRef().Path()) == bytes) << piece;

        ASSERT_EQ(stream.DoOpenReading(), VE_OK);
        std::string read;
        // Runs until a result other than VE_OK, which is how the end shows. The count says how
        // much of the part is filled, so a short last part is added without its padding.
        for (VResult result = VE_OK; !result;) {
            std::string part(piece, '\0');
            uint32_t count = piece;
            result = stream.GetData(part.data(), count);
            read.append(part, 0, count);
        }
        EXPECT_TRUE(read == bytes) << piece;
        EXPECT_EQ(stream.DoCloseReading(), VE_OK);
    }
}

TEST_F(FileTest, AShorterRewriteKeepsTheTailUnlessTheSizeIsSet) {
    WriteContents(fFolder.Path("a"), "0123456789");
    VFile file(fFolder.File("a"));
    VFileStream stream(&file);
    // Both rounds write "ab" to the same file. The first leaves the other eight bytes in place;
    // the second, known by its text ending after two letters, sets the size and so cuts them off.
    for (const char* expected : {"ab23456789", "ab"}) {
        ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
        stream.PutData("ab", 2);
        if (expected[2] == 0) stream.DoSetSize(2);
        EXPECT_EQ(stream.DoCloseWriting(true), VE_OK);
        EXPECT_EQ(Contents(fFolder.Path("a")), expected);
    }
}

TEST_F(FileTest, StreamPositionsStayInsideTheData) {
    WriteContents(fFolder.Path("a"), "0123456789");
    VFile file(fFolder.File("a"));
    VFileStream stream(&file);
    ASSERT_EQ(stream.DoOpenReading(), VE_OK);
    // The data has 10 bytes, so 11 lies beyond its end, which a reader may not pass.
    EXPECT_EQ(stream.DoSetPos(11), VE_STREAM_EOF);
    EXPECT_EQ(stream.DoSetPos(3), VE_OK);
    // The answer is the place found plus one, so that 0 can mean not found: 5 is at 5 and gives 6.
    // The search starts at position 3, which is why the 1 before it isn't found, and it leaves the
    // position where it was.
    EXPECT_EQ(stream.FindByte('5'), 6u);
    EXPECT_EQ(stream.FindByte('1'), 0u);
    EXPECT_EQ(stream.FindWord(0x3839), 9u);
    EXPECT_EQ(stream.DoGetPos(), 3);
    stream.DoCloseReading();

    ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
    stream.PutData("ab", 2);
    // Two bytes are written, so three back would lie before the start.
    EXPECT_EQ(stream.DoMovePos(-3), VE_STREAM_EOF);
    // A writer may go beyond the end, unlike a reader. The two bytes skipped, 10 and 11, become
    // zeros, and z makes the file 13 bytes long.
    EXPECT_EQ(stream.DoSetPos(12), VE_OK);
    EXPECT_EQ(stream.PutByte('z'), VE_OK);
    EXPECT_EQ(stream.DoCloseWriting(true), VE_OK);
    EXPECT_EQ(Contents(fFolder.Path("a")), std::string("ab23456789\0\0z", 13));
}

TEST_F(FileTest, ReadersSeeWhatTheOneWriterHasNotWrittenYet) {
    VFile file(fFolder.File("a"));
    ASSERT_EQ(file.Create(false), VE_OK);
    VFileStream writer(&file), second(&file), reader(&file);
    ASSERT_EQ(writer.DoOpenWriting(), VE_OK);
    // One file takes one writing stream at a time, while a reading one may join it.
    EXPECT_EQ(second.DoOpenWriting(), VE_IN_USE);
    ASSERT_EQ(reader.DoOpenReading(), VE_OK);
    writer.PutLong(0x01020304);
    // The four bytes are still in the buffer of the writer, but the size and the reader must count
    // them in.
    EXPECT_EQ(file.GetSize(), 4);
    EXPECT_EQ(reader.GetLong(), 0x01020304);
    reader.DoCloseReading();
    EXPECT_EQ(writer.DoCloseWriting(true), VE_OK);
    file.Close();

    // Opened for reading this time, which a writing stream on the same file can't change.
    ASSERT_EQ(file.Open(1), VE_OK);
    EXPECT_EQ(writer.DoOpenWriting(), VE_READ_ONLY);
}
