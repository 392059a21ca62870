/*
 * Checks resource maps in memory first, then the files that keep them. A map is read from and
 * written to the bytes of a resource fork, including forks that are damaged or come from
 * elsewhere. Open files form a chain that all callers share, so a test must close what it opens. A
 * change is made in the map of an open file and has to be announced with ResourceChanged; saving
 * or closing then merges it into what is stored.
 */
#include "Platform/files/Resources.h"
#include "Platform/Bytes.h"
#include "support/Folders.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace platform;

// This is only a view, so the text must outlive its use. A temporary lasts until the end of the
// statement that passes it.
static std::span<const uint8_t> Bytes(const std::string& inText) {
    return {reinterpret_cast<const uint8_t*>(inText.data()), inText.size()};
}

constexpr uint32_t kText = 0x54455854, kList = 0x53545223; // 'TEXT', 'STR#'

// Covers what is easily lost in writing: a negative id, attributes, an accented name, a zero
// within the data and data of no length.
static ResourceMap Sample() {
    ResourceMap map;
    map.Put({kText, -5, 0, u"", "first"});
    map.Put({kText, 128, 0x20, u"Café", std::string("a\0b", 3)});
    map.Put({kList, 9, 0, u"empty", ""});
    return map;
}

static std::string Describe(ResourceMap& inMap) {
    std::string text;
    for (uint32_t type : inMap.Types())
        for (Resource* resource : inMap.OfType(type))
            text += std::to_string(type) + " " + std::to_string(resource->id) + " " +
                    std::to_string(resource->attributes) + " " + std::to_string(resource->name.size()) + " " +
                    resource->data + "\n";
    return text;
}

TEST(ResourceMap, ReadsAForkThatWasLaidOutElsewhere) {
    // The header puts the data at 256 and the map right behind them. Each item of data has its
    // length in four bytes before it, so "xy" starts at offset 4 + 3 = 7. Counts are stored less
    // one, attributes share four bytes with the data offset, and a name offset of -1 means that
    // there is no name.
    const std::string fork = RunCommand(R"py(/usr/bin/python3 -c '
import struct, sys
names = b"\x05Caf\x8e!"
data = struct.pack(">I", 3) + b"abc" + struct.pack(">I", 2) + b"xy"
types = struct.pack(">H 4sHH 4sHH", 1, b"STR#", 0, 18, b"TEXT", 0, 30)
refs = struct.pack(">hhII hhII", 200, 0, 0x20000000, 0, -1, -1, 7, 0)
head = struct.pack(">IIII", 256, 256 + len(data), len(data), 28 + len(types) + len(refs) + len(names))
sys.stdout.buffer.write(head + bytes(240) + data + head + bytes(8) + struct.pack(">HH", 28, 28 + len(types) + len(refs)) + types + refs + names)
')py");
    ResourceMap map;
    ASSERT_TRUE(map.Read(Bytes(fork)));
    // Names are found without regard to case, also for accented letters.
    Resource* named = map.Find(kList, u"CAFÉ!");
    ASSERT_TRUE(named);
    EXPECT_EQ(named->id, 200);
    EXPECT_EQ(named->attributes, 0x20);
    EXPECT_EQ(named->data, "abc");
    ASSERT_TRUE(map.Find(kText, -1));
    EXPECT_EQ(map.Find(kText, -1)->data, "xy");
    EXPECT_EQ(map.Types().size(), 2u);
}

TEST(ResourceMap, ReadsItsOwnFilesAndOthersKnowThem) {
    ResourceMap map = Sample(), again;
    const std::string bytes = map.Write();
    ASSERT_TRUE(again.Read(Bytes(bytes)));
    EXPECT_EQ(Describe(again), Describe(map));
    const TemporaryFolder folder;
    const std::string path = folder.Path("sample.rsrc");
    WriteContents(path, bytes);
    EXPECT_THAT(RunCommand("file -b " + path), testing::HasSubstr("resource fork"));

    // A map without resources still makes a readable file, and reading it replaces the entries
    // that were there.
    ASSERT_TRUE(again.Read(Bytes(ResourceMap().Write())));
    EXPECT_TRUE(again.Types().empty());
}

TEST(ResourceMap, DamageCostsEntriesButNothingElse) {
    const std::string bytes = Sample().Write();
    ResourceMap map;
    for (size_t i = 0; i < bytes.size(); i++) {
        // What these calls return doesn't matter. Files cut off at any length, and files with any
        // one byte changed, must be read without a crash or an endless loop.
        map.Read(Bytes(bytes.substr(0, i)));
        for (char value : {0, 127, -1}) {
            std::string damaged = bytes;
            damaged[i] = value;
            map.Read(Bytes(damaged));
        }
    }
    // Thousands of types, each of which claims the same thousands of references to the same data.
    std::string flood(70000, 0);
    const auto put = [&](size_t inOffset, uint32_t inValue) { PutU32(&flood[inOffset], inValue); };
    // The map is placed at offset 0 and so overlaps the header. The data start at 16 with an item
    // of 50000 bytes, the list of types starts at 28, and 0xFFFE stands for 65535 types.
    put(0, 16), put(4, 0), put(8, 60000), put(12, 70000);
    put(16, 50000), put(24, 28 << 16), put(28, 0xFFFE0000);
    // Entries are 8 bytes long. Each claims 0xFFFF + 1 = 65536 references, and all share the type
    // 0, so only one type may remain. Copying 50000 bytes for each reference would exhaust the
    // memory.
    for (size_t i = 34; i + 4 <= flood.size(); i += 8) put(i, 0xFFFF0002);
    EXPECT_TRUE(map.Read(Bytes(flood)));
    EXPECT_EQ(map.Types().size(), 1u);
    EXPECT_FALSE(map.Read(Bytes("no resource file at all, whatever its name says")));
}

TEST(ResourceMap, RefusesToWriteWhatTheLayoutCannotHold) {
    ResourceMap map;
    // Offsets of data have 24 bits and reach just under 16 MB. A single resource of 17 MB can be
    // written because it starts at 0; a second one would start behind it, out of reach.
    map.Put({kText, 1, 0, u"", std::string(17 << 20, 'x')});
    EXPECT_FALSE(map.Write().empty());
    map.Put({kText, 2, 0, u"", "out of reach"});
    EXPECT_TRUE(map.Write().empty());
}

// What another program has saved meanwhile stays.
TEST(ResourceFiles, AreSharedByPrograms) {
    const TemporaryFolder folder;
    const FileRef path = folder.File("shared");
    const auto file = OpenResourceFile(path, true);
    // Removing comes first so that Put brings in a new entry. Without data the resource stays
    // removed, and that is announced as a change as well.
    const auto change = [&](int16_t id, const char* data) {
        ResourcesOf(file)->Remove(kText, id);
        if (data) ResourcesOf(file)->Put({kText, id, 0, u"", data});
        ResourceChanged(file, kText, id);
    };
    for (const int16_t id : {1, 2, 3}) change(id, "old");
    // Saving settles the changes made so far. Resource 1 is therefore no longer ours to write when
    // the file is closed, and the other program's version of it wins.
    SaveResourceFile(file);

    ResourceMap others;
    others.Put({kText, 1, 0, u"", "theirs"});
    others.Put({kText, 2, 0, u"", "theirs"});
    others.Put({kText, 3, 0, u"", "theirs"});
    WriteContents(path.Path(), others.Write());
    change(2, "ours");
    change(3, nullptr);
    CloseResourceFile(file);

    ResourceMap stored;
    EXPECT_TRUE(stored.Read(Bytes(Contents(path.Path()))));
    EXPECT_EQ(stored.Find(kText, 1)->data, "theirs");
    EXPECT_EQ(stored.Find(kText, 2)->data, "ours");
    EXPECT_EQ(stored.Find(kText, 3), nullptr);
}

TEST(ResourceFiles, FormAChainAndKeepWhatWasSaid) {
    const TemporaryFolder folder;
    const FileRef first = folder.File("first"), second = folder.File("second"), letter = folder.File("letter");

    EXPECT_EQ(OpenResourceFile(first, false), -1);
    const ResourceFileRef a = OpenResourceFile(first, true), b = OpenResourceFile(second, true);
    ASSERT_NE(a, -1);
    // The file opened last comes first, and a chain starts at the file that is asked for.
    EXPECT_EQ(ResourceChain(b), (std::vector{b, a}));
    EXPECT_EQ(ResourceChain(a), std::vector{a});
    // Opening a file again gives the same reference and counts: it takes two calls of
    // CloseResourceFile until the map is gone.
    EXPECT_EQ(OpenResourceFile(first, false), a);
    EXPECT_EQ(CloseResourceFile(a), kNoError);

    ResourcesOf(a)->Put({kText, 1, 0, u"", "kept"});
    ResourceChanged(a, kText, 1);
    EXPECT_EQ(CloseResourceFile(a), kNoError);
    EXPECT_EQ(ResourcesOf(a), nullptr);
    EXPECT_EQ(CurrentResourceFile(), b);
    const ResourceFileRef again = OpenResourceFile(first, false);
    ASSERT_TRUE(ResourcesOf(again));
    EXPECT_EQ(ResourcesOf(again)->Find(kText, 1)->data, "kept");
    CloseResourceFile(again);
    CloseResourceFile(b);

    WriteContents(letter.Path(), "Dear Ann, this letter is no resource file.");
    // A file with other contents is refused even when the caller allows a new one to be made.
    EXPECT_EQ(OpenResourceFile(letter, true), -1);
}
