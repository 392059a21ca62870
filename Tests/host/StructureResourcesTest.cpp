// The resources of the host's structure, as the plug-in reads and changes them.
#include "BridgeFixture.h"

#include "core/VArrays.h"
#include "core/VMemoryMgr.h"
#include "support/Folders.h"
#include "system/VMacResFile.h"

#include <filesystem>

using namespace oldpack;

namespace {

constexpr VCode kType = "DATA"_code;

// Gives each test a database path whose resource file holds one resource, number 7, named "Kept".
// Tests may call Close and Open again to see what has reached the file.
class StructureResourcesTest : public testing::Test {
protected:
    StructureResourcesTest() {
        platform::ResourceMap resources;
        resources.Put({kType, 7, 0, u"Kept", "kept"});
        // The file has to be there before Open, because the engine does not create it: without it
        // the design resource file stays closed.
        WriteContents(path + ".rsrc", resources.Write());
        Open();
    }
    ~StructureResourcesTest() override { Close(); }

    void Open() {
        host = std::make_unique<host::StandInHost>(host::Setup{.database = path});
        // The engine is built from the host's start block, so the host comes first here and goes
        // last in Close.
        gEngine = new VEngine(host->StartBlock());
    }
    void Close() {
        // The exchange clears gEngine before the destructor runs, so nothing can reach a
        // half-destroyed engine through it.
        delete std::exchange(gEngine, nullptr);
        host.reset();
    }

    // Asked for anew each time, since Close and Open replace the engine and a kept reference would
    // dangle.
    static VResourceFile& File() { return *gEngine->GetDesignResFile(); }
    static int16_t Add(int16_t inID, std::string_view inData, const char16_t* inName = u"") {
        const VText name(inName);
        return File().AddResource(kType, inID, &name, inData.data(), uint32_t(inData.size()));
    }
    static std::string Read(int16_t inID) {
        // An empty resource still counts as found and gives "", which keeps it apart from "none".
        const StResource resource(File(), kType, inID);
        return resource ? std::string(resource.Bytes().begin(), resource.Bytes().end()) : "none";
    }

    // Declared before the path and the host, because the path is made from it and members are
    // destroyed in reverse order.
    const TemporaryFolder folder;
    const std::string path = folder.Path("data.db");
    std::unique_ptr<host::StandInHost> host;
};

} // namespace

TEST_F(StructureResourcesTest, AreAddedChangedAndKept) {
    const std::u16string longName(300, u'x');
    // The order matters: an ID of -1 asks for a free one, counted from 128, so the two such cases
    // get 128 and 129. ID 7 is already taken and its resource is replaced.
    const struct {
        int16_t id;
        std::string data;
        const char16_t* name;
        int16_t expected;
    } cases[] = {{INT16_MIN, "least", u"Least", INT16_MIN},
                 {INT16_MAX, "", u"", INT16_MAX},
                 {0, "zero", longName.c_str(), 0},
                 {7, "again", u"Café", 7},
                 {-1, "any", u"", 128},
                 {-1, "another", u"", 129}};
    for (const auto& [id, data, name, expected] : cases) EXPECT_EQ(Add(id, data, name), expected);
    File().SetResourceInfo(kType, 129, VText(u"Renamed"));
    EXPECT_EQ(File().Save(), VE_OK);
    // Reopening makes the checks below read what was saved, not what was still in memory.
    Close();
    Open();

    for (const auto& [id, data, name, expected] : cases) {
        EXPECT_EQ(Read(expected), data);
        EXPECT_EQ(File().GetResourceSize(kType, expected), data.size());
        // The name of 300 characters is stored as 255, yet searching with the full length must
        // still find it.
        if (*name) EXPECT_EQ(File().GetIDFromName(kType, VText(name)), expected);
    }
    VText name;
    File().GetResourceName(name, kType, 0);
    EXPECT_EQ(name.GetLength(), 255);
    // IDs are listed in signed order, with INT16_MIN first, and positions count from 1. So 129 is
    // the fifth, and a seventh gives -1.
    const int16_t ids[] = {INT16_MIN, 0, 7, 128, 129, INT16_MAX};
    const auto found = File().GetResourceIDs(kType);
    ASSERT_EQ(found->GetCount(), 6);
    for (int32_t i = 1; i <= 6; i++) {
        EXPECT_EQ(found->GetWord(i), ids[i - 1]);
        EXPECT_EQ(File().GetIDByIndex(kType, i), ids[i - 1]);
    }
    EXPECT_EQ(File().GetIDByIndex(kType, 7), -1);
    EXPECT_EQ(TextOf(*File().GetResourceNames(kType), 5), "Renamed");
    EXPECT_EQ(File().GetResourceTypes()->GetLong(1), int32_t(kType));

    // Names are matched without regard to case. The resource had ID 129, so removing that ID
    // afterwards fails.
    EXPECT_TRUE(File().RemoveNamedResource(kType, VText(u"renamed")));
    EXPECT_FALSE(File().RemoveResource(kType, 129));
    EXPECT_EQ(File().CountResources(kType), 5);
    EXPECT_TRUE(File().RemoveAllResources(kType));
    EXPECT_EQ(File().CountResources(kType), 0);

    // Fills 128 to 32766 and leaves 32767 as the last ID to give out. After that the answer is -1,
    // although IDs below 128 are free.
    for (int32_t id = 128; id < INT16_MAX; id++) Add(int16_t(id), "");
    EXPECT_EQ(Add(-1, ""), INT16_MAX);
    EXPECT_EQ(Add(-1, ""), -1);
    EXPECT_EQ(File().GetUniqueID(kType), -1);
}

TEST_F(StructureResourcesTest, AreInMemoryAsLongAsSomeoneHoldsThem) {
    const size_t handles = platform::CountHandles();
    const VBlockID resource = File().GetResource(kType, 7);
    EXPECT_EQ(File().GetResource(kType, 7), resource);
    EXPECT_EQ(File().GetIndResource(kType, 1), resource);
    // The resource was asked for three times and is released twice, so its handle must still be
    // usable.
    File().ReleaseResource(kType, 7);
    File().ReleaseResourceHandle(resource);
    ASSERT_TRUE(File().SetResourceSize(resource, 2));
    File().WriteResource(resource);
    EXPECT_EQ(Read(7), "ke");

    // Detaching hands the data over to the caller, who must dispose of it. The file no longer
    // knows the old handle, so detaching it again gives 0.
    const VBlockID mine = File().DetachResource(resource);
    EXPECT_EQ(platform::CountHandles(), handles);
    EXPECT_EQ(File().DetachResource(resource), 0u);
    EXPECT_EQ(gMemory->GetHandleSize(mine), 2u);
    gMemory->DisposeHandle(mine);

    const VBlockID old = File().GetResource(kType, 7);
    const auto* data = static_cast<const char*>(File().LoadResource(old));
    // The new data lies inside the resource being replaced, so it has to be copied before the old
    // memory is released.
    Add(7, {data, File().GetResourceDataSize(old)}); // from its own data
    EXPECT_EQ(Read(7), "ke");

    const VBlockID removed = File().GetResource(kType, 7);
    EXPECT_TRUE(File().RemoveResourceHandle(removed));
    Add(7, "new");
    // The handle belongs to a resource that has been removed. Writing or releasing it must not
    // touch the new resource with the same ID.
    File().WriteResource(removed);
    File().ReleaseResourceHandle(removed);
    EXPECT_EQ(Read(7), "new");
    EXPECT_EQ(platform::CountHandles(), handles);
}

TEST_F(StructureResourcesTest, AreCurrentWhileInUse) {
    const platform::ResourceFileRef before = platform::CurrentResourceFile();
    // An EndUse without a BeginUse changes nothing, and neither does the surplus third one below.
    File().EndUse();
    EXPECT_EQ(platform::CurrentResourceFile(), before);
    File().BeginUse(), File().BeginUse();
    EXPECT_NE(platform::CurrentResourceFile(), before);
    File().EndUse(), File().EndUse(), File().EndUse();
    EXPECT_EQ(platform::CurrentResourceFile(), before);
}

TEST_F(StructureResourcesTest, AreNoneWithoutTheirFile) {
    Close();
    // Removed while everything is closed, so that the next Open finds the database path without
    // its resource file.
    std::filesystem::remove(path + ".rsrc");
    Open();
    EXPECT_FALSE(File().IsOpen());
    EXPECT_EQ(Add(1, "x"), -1);
    EXPECT_EQ(Read(7), "none");
    EXPECT_EQ(File().GetIDFromName(kType, VText(u"Kept")), -1);
    EXPECT_EQ(File().GetUniqueID(kType), -1);
    EXPECT_EQ(File().GetResourceIDs(kType), nullptr);
    EXPECT_FALSE(File().RemoveAllResources(kType));
    EXPECT_EQ(File().Save(), VMacResFile::kNotOpen);
    File().BeginUse(), File().EndUse();
    // Calls on a file that is not open answer with their failure values and must not cause a
    // complaint from the host.
    EXPECT_EQ(host::StandInHost::TakeComplaints(), std::vector<std::string>());
}
