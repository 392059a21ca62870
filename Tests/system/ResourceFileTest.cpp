/*
 * Tries out resource files kept in a memory block or on disk, and the string lists read through
 * them. Memory tests let a VMemResFile fill an empty block, or build its bytes by hand with Image,
 * and then look at the resources as well as the bytes written back. A file may write as late as
 * its end, so inner scopes close it before a block is compared. The blocks belong to the tests,
 * which dispose of them. Disk tests get a temporary folder.
 */
#include "Platform/Bytes.h"
#include "core/VArrays.h"
#include "core/VMemoryMgr.h"
#include "support/Folders.h"
#include "system/VIntlMgr.h"
#include "system/VMacResFile.h"
#include "system/VMemResFile.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <string>

using namespace oldpack;

namespace {

// Images are put together here from the layout alone, in either order.
class Image {
public:
    // The count stays zero until MakeBlock puts the real one in at offset 8. In the other order
    // the tag reads SERV.
    explicit Image(bool inSwapped) : fSwapped(inSwapped) { Long("VRES"_code), Long("0000"_code), Long(0); }

    void Long(uint32_t inValue) {
        char bytes[4];
        platform::PutU32(bytes, inValue);
        if (fSwapped) std::reverse(bytes, bytes + 4);
        fBytes.append(bytes, 4);
    }
    void Word(uint16_t inValue) {
        char bytes[2];
        platform::PutU16(bytes, inValue);
        if (fSwapped) std::swap(bytes[0], bytes[1]);
        fBytes.append(bytes, 2);
    }
    // Appends a header of 48 bytes, in which the name is a length byte and 31 bytes filled up with
    // zeros. The caller appends the data, so inSize may claim something else than what follows. A
    // name of more than 31 characters would make the fill length wrap around.
    void Entry(VCode inType, int16_t inID, std::string inName, uint32_t inSize) {
        Long(0x8E8EA1A1), Long(inType);
        fBytes += char(inName.size()) + inName + std::string(31 - inName.size(), '\0');
        Long(inSize), Word(uint16_t(inID)), Word(0);
        fCount++;
    }

    // A negative count stands for the entries really made; other values let a test claim a wrong
    // one. The caller owns the block.
    VBlockID MakeBlock(int32_t inCount = -1) {
        Image count(fSwapped);
        count.fBytes.clear();
        count.Long(inCount < 0 ? fCount : uint32_t(inCount));
        fBytes.replace(8, 4, count.fBytes);
        return gMemory->NewHandleFromData(fBytes.data(), uint32_t(fBytes.size()));
    }

    std::string fBytes;

private:
    bool fSwapped;
    uint32_t fCount = 0;
};

// Tells a missing resource, "none", from an empty one, which gives an empty string.
std::string Read(VResourceFile& inFile, VCode inType, int16_t inID) {
    StResource resource(inFile, inType, inID);
    return resource ? std::string(resource.Bytes().begin(), resource.Bytes().end()) : "none";
}

std::string ReadBlock(VBlockID inBlock) {
    VBlockLock lock(inBlock);
    return {lock.Bytes().begin(), lock.Bytes().end()};
}

int16_t Add(VResourceFile& inFile, VCode inType, int16_t inID, std::string inData, const char* inName = "") {
    const VStr<63> name(inName);
    return inFile.AddResource(inType, inID, &name, inData.data(), uint32_t(inData.size()));
}

std::string GetName(VResourceFile& inFile, VCode inType, int16_t inID) {
    VStr<63> name;
    inFile.GetResourceName(name, inType, inID);
    return name.ToUTF8();
}

} // namespace

TEST(MemoryResources, ComeBackFromTheirImageInOrder) {
    VBlockID block = gMemory->NewHandle();
    {
        VMemResFile file(block, true);
        EXPECT_EQ(file.GetUniqueID("TEXT"_code), 1);
        EXPECT_EQ(Add(file, "\xE9xyz"_code, 3, "late"), 3);
        EXPECT_EQ(Add(file, "TEXT"_code, 7, "seven", "A name that is longer than 31 characters"), 7);
        EXPECT_EQ(Add(file, "TEXT"_code, -4, ""), -4);
        // ID 7 is taken, so the memory file gives this resource another one and keeps the old. A
        // disk file replaces instead, as AreKeptAndReplaced shows.
        const int16_t other = Add(file, "TEXT"_code, 7, "another");
        EXPECT_NE(other, 7);
        EXPECT_TRUE(file.RemoveResource("TEXT"_code, other));
        EXPECT_EQ(file.Save(), VE_OK);
    }
    VMemResFile file(block, false);
    EXPECT_EQ(Read(file, "TEXT"_code, 7), "seven");
    EXPECT_EQ(Read(file, "TEXT"_code, -4), "");
    // IDs sort as signed numbers, -4 before 7, and are indexed from 1.
    EXPECT_EQ(file.GetIDByIndex("TEXT"_code, 1), -4);
    EXPECT_EQ(file.GetIDByIndex("TEXT"_code, 3), -1);
    EXPECT_EQ(GetName(file, "TEXT"_code, 7), "A name that is longer than 31 c");
    EXPECT_EQ(file.GetIDFromCString("TEXT"_code, "A name that is longer than 31 c"), 7);
    // This type was added first but comes second: 0xE9 is greater than 'T' when codes compare as
    // unsigned numbers.
    EXPECT_EQ(file.GetResourceTypes()->GetLong(2), int32_t("\xE9xyz"_code));
    EXPECT_EQ(ReadBlock(block).substr(0, 12), std::string("VRES0000\0\0\0\3", 12));
    gMemory->DisposeHandle(block);
}

TEST(MemoryResources, AreReadInEitherByteOrder) {
    for (bool swapped : {false, true}) {
        Image image(swapped);
        image.Entry("XEBT"_code, -2, "numbers", 8);
        image.Long(1), image.Long(0x01020304);
        const VBlockID block = image.MakeBlock();
        {
            VMemResFile file(block, false);
            EXPECT_EQ(Read(file, "XEBT"_code, -2), std::string("\0\0\0\1\1\2\3\4", 8));
        }
        Image native(false);
        native.Entry("XEBT"_code, -2, "numbers", 8);
        native.Long(1), native.Long(0x01020304);
        const VBlockID expected = native.MakeBlock();
        // The file has ended by now and left the whole block, header and entries included, as if
        // it had been made in our order.
        EXPECT_EQ(ReadBlock(block), ReadBlock(expected)) << swapped;
        gMemory->DisposeHandle(block);
        gMemory->DisposeHandle(expected);
    }
}

// Nobody but their owner knows where the numbers in such data are, so they must not change sides unnoticed.
TEST(MemoryResources, KeepTheirOrderWhileSomeOfThemCannotBeConverted) {
    Image image(true);
    image.Entry("XEBT"_code, 1, "", 4), image.Long(1);
    image.Entry("zzzz"_code, 1, "", 4), image.Long(1);
    const VBlockID block = image.MakeBlock();
    {
        VMemResFile file(block, false);
        EXPECT_EQ(Read(file, "zzzz"_code, 1), std::string("\1\0\0\0", 4));
        Add(file, "XEBT"_code, 2, std::string("\0\0\0\2", 4));
    }
    // One type that cannot be turned keeps the whole image in the order it came in.
    EXPECT_EQ(ReadBlock(block).substr(0, 4), "SERV");
    {
        VMemResFile file(block, false);
        // Turned on its way into the image and again on its way out, so the caller sees what was
        // added.
        EXPECT_EQ(Read(file, "XEBT"_code, 2), std::string("\0\0\0\2", 4));
        file.SetFlipProc([](int32_t, VCode inType, uint32_t inSize, void* ioData) {
            const bool known = inType == "zzzz"_code;
            if (known) std::reverse(static_cast<char*>(ioData), static_cast<char*>(ioData) + inSize);
            return known;
        });
        EXPECT_EQ(Read(file, "zzzz"_code, 1), std::string("\0\0\0\1", 4));
    }
    EXPECT_EQ(ReadBlock(block).substr(0, 4), "VRES");
    gMemory->DisposeHandle(block);
}

TEST(MemoryResources, SurviveDamageAroundThem) {
    Image image(false);
    // Three bytes of data and one to fill up, then four stray bytes, behind which the reader has
    // to find the next marker.
    image.Entry("TEXT"_code, 1, "", 3), image.fBytes += "one ";
    image.Long(0xDEADBEEF);
    // Same type and ID as the first entry, which wins, so this one is not counted.
    image.Entry("TEXT"_code, 1, "", 4), image.fBytes += "twin";
    image.Entry("TEXT"_code, 2, "", 4), image.fBytes += "two ";
    image.Entry("TEXT"_code, 3, "", 0xFFFFFFF0), image.fBytes += "cut";
    // The stated count is no more than an upper limit: 0 hides everything, 1 stops after the first
    // entry, and from 4 up the two usable entries are found, however large the number.
    const struct { int32_t count, found; } cases[] = {{0, 0}, {1, 1}, {4, 2}, {1000000, 2}, {INT32_MAX, 2}};
    for (const auto& [count, found] : cases) {
        const VBlockID block = image.MakeBlock(count);
        VMemResFile file(block, false);
        EXPECT_EQ(file.CountResources("TEXT"_code), found) << count;
        EXPECT_EQ(Read(file, "TEXT"_code, 1), found ? "one" : "none");
        gMemory->DisposeHandle(block);
    }
    // Cuts the image at every length. The header takes 12 bytes: anything shorter does not open,
    // anything longer must still open and save.
    for (size_t size = 0; size < image.fBytes.size(); size++) {
        const VBlockID block = gMemory->NewHandleFromData(image.fBytes.data(), uint32_t(size));
        {
            VMemResFile file(block, false);
            EXPECT_EQ(file.IsOpen(), size >= 12);
            EXPECT_EQ(file.Save(), size >= 12 ? VE_OK : VMemResFile::kNotOpen);
        }
        gMemory->DisposeHandle(block);
    }
}

TEST(MemoryResources, LiveAsLongAsSomeoneUsesThem) {
    const VBlockID block = gMemory->NewHandle();
    VMemResFile(block, true).AddResource("TEXT"_code, 1, nullptr, "old", 3);
    VMemResFile file(block, false);
    const VBlockID resource = file.GetResource("TEXT"_code, 1);
    // The second request gives the same block and counts as a second use, so one release must
    // leave it readable.
    EXPECT_EQ(file.GetResource("TEXT"_code, 1), resource);
    file.ReleaseResourceHandle(resource);
    EXPECT_EQ(file.GetResourceDataSize(resource), 3u);

    ASSERT_TRUE(file.SetResourceSize(resource, 5));
    std::copy_n("newer", 5, static_cast<char*>(file.LoadResource(resource)));
    file.UnlockResource(resource);
    file.WriteResource(resource);
    file.ReleaseResourceHandle(resource);
    EXPECT_EQ(Read(file, "TEXT"_code, 1), "newer");

    // A detached block is the test's own: it outlives the removal of its resource.
    const VBlockID mine = file.DetachResource(file.GetResource("TEXT"_code, 1));
    EXPECT_TRUE(file.RemoveResource("TEXT"_code, 1));
    EXPECT_EQ(ReadBlock(mine), "newer");
    gMemory->DisposeHandle(mine);
    gMemory->DisposeHandle(block);
}

class DiskResources : public testing::Test {
protected:
    VText GetPath(const char* inName) const { return VText(platform::ToColonPath(fFolder.File(inName))); }

    TemporaryFolder fFolder;
};

TEST_F(DiskResources, AreKeptAndReplaced) {
    {
        VMacResFile file(GetPath("kept"), true);
        ASSERT_TRUE(file.IsOpen());
        EXPECT_EQ(Add(file, "TEXT"_code, 200, "first", "128"), 200);
        // Same type and ID: both data and name are replaced, so no resource is named 128 from here
        // on.
        EXPECT_EQ(Add(file, "TEXT"_code, 200, "second", "0128"), 200);
        EXPECT_EQ(Add(file, "TEXT"_code, 128, "by number"), 128);
        EXPECT_EQ(Add(file, "TEXT"_code, -1, "any"), 129);
        const VBlockID resource = file.GetResource("TEXT"_code, 129);
        // Released without WriteResource, yet the reopened file must have the shorter length:
        // "any" becomes "an".
        file.SetResourceSize(resource, 2);
        file.ReleaseResourceHandle(resource);
    }
    VMacResFile file(GetPath("kept"), false);
    EXPECT_EQ(Read(file, "TEXT"_code, 200), "second");
    EXPECT_EQ(Read(file, "TEXT"_code, 129), "an");
    // "0128" is found as a name, since as a number it would lead to 128. "128" is nobody's name,
    // so it is read as an ID.
    for (const auto& [name, id] : {std::pair("128", 128), {"0128", 200}, {"none", -1}}) {
        const VBlockID found = file.GetResourceByNameString("TEXT"_code, VText(VStr<15>(name)));
        EXPECT_EQ(file.GetResourceInfo(found), id) << name;
        if (found) file.ReleaseResourceHandle(found);
    }
    EXPECT_EQ(file.GetResourceIDs("TEXT"_code)->GetCount(), 3);
    EXPECT_TRUE(file.RemoveAllResources("TEXT"_code));
    EXPECT_EQ(file.GetResourceTypes()->GetCount(), 0);
}

TEST_F(DiskResources, AreSearchedInOneFileOrInAll) {
    VMacResFile older(GetPath("older"), true), newer(GetPath("newer"), true);
    Add(older, "TEXT"_code, 1, "old one"), Add(older, "TEXT"_code, 2, "two"), Add(newer, "TEXT"_code, 1, "one");
    EXPECT_EQ(Read(newer, "TEXT"_code, 2), "none");
    newer.SetSearchChain(true);
    EXPECT_EQ(Read(newer, "TEXT"_code, 1), "one");
    EXPECT_EQ(Read(newer, "TEXT"_code, 2), "two");
    EXPECT_FALSE(newer.RemoveResource("TEXT"_code, 2));

    const platform::ResourceFileRef before = platform::CurrentResourceFile();
    older.BeginUse(), newer.BeginUse();
    EXPECT_EQ(platform::CurrentResourceFile(), newer.GetRefNum());
    // One EndUse more than there were BeginUse calls must not disturb the file that was current
    // before.
    newer.EndUse(), older.EndUse(), older.EndUse();
    EXPECT_EQ(platform::CurrentResourceFile(), before);
}

TEST_F(DiskResources, OfAFileThatIsNotOpenAreNone) {
    WriteContents(fFolder.Path("letter"), "Dear Ann");
    VMacResFile file(GetPath("letter"), true);
    EXPECT_FALSE(file.IsOpen());
    EXPECT_EQ(Add(file, "TEXT"_code, 5, "x"), 0);
    EXPECT_EQ(file.Save(), VMacResFile::kNotOpen);
    EXPECT_EQ(file.GetResourceTypes(), nullptr);
    EXPECT_EQ(Contents(fFolder.Path("letter")), "Dear Ann");
}

TEST(StringLists, GiveTheTextThatIsAskedFor) {
    const VBlockID block = gMemory->NewHandle();
    {
        VMemResFile file(block, true);
        // A list is a two-byte count, then texts with a length byte each. Here that makes 2 + 4 +
        // 1 + 6 = 13 bytes, with é as 0x8E in Mac Roman.
        Add(file, "STR#"_code, 128, std::string("\0\3\3one\0\5caf\x8E!", 13));
        // Claims 32767 texts, and the first claims four characters where three are left.
        Add(file, "STR#"_code, 129, std::string("\x7F\xFF\4cut\0", 6), "Cut");
        Add(file, "STR "_code, 128, "\6single");
        // A reference is a colon, an ID and an index from 1. Without an index, or with 0, it means
        // a "STR " resource. Text without the leading colon stands for itself, and what does not
        // exist gives an empty text.
        const struct {
            const char *reference, *text;
        } cases[] = {{":128,1", "one"},    {":128,3", "café!"}, {":128,2", ""}, {":128,4", ""}, {":128", "single"},
                     {":128,0", "single"}, {":129,1", ""},      {":130,1", ""}, {"a:b", "a:b"}, {"", ""}};
        for (const auto& [reference, expected] : cases) {
            VStr<255> text;
            uint8_t bytes[32];
            CStringToPString(reference, bytes, 31);
            file.ResolveStringReference(text, bytes);
            EXPECT_EQ(text.ToUTF8(), expected) << reference;
        }
        {
            const VRef<VIntlMgr> japanese = VIntlMgr::GetManager(1041);
            // The é must survive while a Japanese manager is the current one. The usual one is put
            // back before the reference to this one ends.
            VIntlMgr* const usual = std::exchange(gIntl, japanese.get());
            VStr<255> text;
            file.GetString(text, 128, 3);
            gIntl = usual;
            EXPECT_EQ(text.ToUTF8(), "café!");
        }
        EXPECT_EQ(file.NewStringList(128)->GetCount(), 3);
        VArrayString list;
        list.AppendString(VText(u"old"));
        list.FromStringListResource(file, 128);
        EXPECT_EQ(list.GetCount(), 3);
        const VText cut(u"Cut");
        VText found(u"old");
        found.FromStringResource(file, 0, 1, &cut);
        EXPECT_EQ(found.ToUTF8(), "");
        found.FromStringResource(file, 128, 1);
        EXPECT_EQ(found.ToUTF8(), "one");
        EXPECT_EQ(file.GetResourceByCName("STR#"_code, "Cut"), file.GetResource("STR#"_code, 129));
        EXPECT_EQ(file.GetResourceByPName("STR#"_code, reinterpret_cast<const uint8_t*>("\4Cute")), 0u);
        EXPECT_EQ(file.NewStringList(129), nullptr);

        // The list that was read last is remembered, but not beyond its end.
        VStr<255> text;
        file.GetString(text, 128, 1);
        // Removal has to drop the remembered list as well, or "one" would come back.
        file.RemoveResource("STR#"_code, 128);
        file.GetString(text, 128, 1);
        EXPECT_TRUE(text.IsEmpty());
    }
    gMemory->DisposeHandle(block);
}
