/*
 * Tests basic services: storing a value in a block and loading it back, counted references,
 * pointer records and key tables. The storing test works on the shared gMemory and therefore
 * disposes of its block itself. Pointers and keys are checked from tables that hold an input and
 * its expected results in each row.
 */
#include "core/VBlob.h"
#include "core/VMemoryMgr.h"
#include "core/VScalars.h"
#include "core/VTools.h"

#include <gtest/gtest.h>

using namespace oldpack;

TEST(Object, IsStoredInABlockAndLoadedFromIt) {
    VBlockID block = 0;
    ASSERT_EQ(VLong(7).SaveToHandle(block), VE_OK);
    EXPECT_EQ(gMemory->GetHandleSize(block), 4u);
    VLong number;
    EXPECT_EQ(number.LoadFromHandle(block), VE_OK);
    EXPECT_EQ(number.GetLong(), 7);
    // Eight bytes are wanted and four are there. A failed load must give up its lock as well,
    // which the IsLocked check below shows.
    EXPECT_EQ(VLong8().LoadFromHandle(block), VE_STREAM_EOF);
    EXPECT_EQ(VBlob().LoadFromHandle(block), VE_NOT_IMPLEMENTED);
    EXPECT_FALSE(gMemory->IsLocked(block));
    EXPECT_EQ(number.LoadFromMemory("\0\0\0\x08", 4), VE_OK);
    EXPECT_EQ(number.GetLong(), 8);
    gMemory->DisposeHandle(block);
}

TEST(RefCountable, ItsDestructorMayUseTheLastCountOnceMore) {
    struct Shared : IRefCountable {
        explicit Shared(int& ioDeaths) : deaths(ioDeaths) {}
        ~Shared() override {
            deaths++;
            // Taking and giving back a count while dying must not start a second deletion, which
            // would raise deaths above 1.
            Retain();
            Release();
        }
        int& deaths;
    };
    int deaths = 0;
    {
        const auto first = VRef<Shared>::Adopt(new Shared(deaths));
        const VRef<Shared> second = first;
    }
    EXPECT_EQ(deaths, 1);
}

TEST(Pointer, ItsKindFollowsFromTheRecord) {
    // The columns are name length, field, table and kind. A field matters only beside a table: {0,
    // 3, 0} is kind 0, {0, 3, 5} is kind 3.
    const std::array<int16_t, 4> cases[] = {{1, 0, 0, 1}, {0, 3, 0, 0}, {0, 0, 5, 2}, {0, 3, 5, 3}};
    for (const auto& [name, field, table, kind] : cases) {
        const QoPointerRecord record{.nameLength = uint8_t(name), .field = field, .table = table};
        EXPECT_EQ(VPointer(record).GetPointerKind(), kind);
    }
}

TEST(Keys, HaveCodesAndNames) {
    const struct {
        int32_t hardware, code, name;
    } cases[] = {{0, 'A', 0}, {18, '1', 0}, {122, kF1Key, 5}, {111, kF12Key, 16}, {48, kTabKey, 30}, {43, 0, 0}};
    for (const auto& [hardware, code, name] : cases) {
        EXPECT_EQ(VirtualKeyToKeyCode(hardware), code) << hardware;
        EXPECT_EQ(KeyCodeToKeyIndex(code), name) << code;
    }
}
