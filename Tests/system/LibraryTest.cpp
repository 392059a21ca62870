/*
 * Starts and stops the library again and again and checks that no global object is left over. The
 * fixture takes down the library that the other tests use and hands InitLibrary a start block
 * whose callEx notes each notice before passing the call on. Failed starts are forced by a host
 * call and by a desktop that throw, and must end in the same state as an orderly stop.
 */
#include "system/VLibrary.h"

#include "Host/StandInHost.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "core/VMemoryMgr.h"
#include "host/VEngine.h"
#include "system/VIntlMgr.h"
#include "system/VScrap.h"
#include "system/VSystem.h"
#include "views/VCursor.h"
#include "views/VTip.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;

namespace {

// The order is fixed, so two of these lists can be compared to see whether any object was
// replaced.
std::vector<void*> Globals() {
    return {gMemory, gIntlRoot, gIntl, gEngine, gSystem, gCursor, gTip, gClipScrap, gPlugInResFile};
}

// Notes whether any global object lived at the time of each notice.
struct Notice {
    bool starts, anyObject;
    bool operator==(const Notice&) const = default;
};
// Global, like gHostEntry, because the callbacks are plain functions with nothing to carry a
// context.
std::vector<Notice> gNotices;
QoCallExEntry gHostEntry;

int32_t CountNotices(int16_t inSelector, QoCallExBlock* ioBlock) {
    if (inSelector == kQoLibraryNotice)
        gNotices.push_back({ioBlock->flag1, gMemory || gIntlRoot || gEngine || gSystem});
    // Goes on to the real host, as a start needs its answers.
    return gHostEntry(inSelector, ioBlock);
}

// Where a start can fail: when the tables of the first language are sought, and at the mouse's pointer, near its end.
int32_t RefuseTables(int16_t inSelector, QoCallExBlock* ioBlock) {
    if (inSelector == kQoGetConverterTables) throw std::bad_alloc();
    return CountNotices(inSelector, ioBlock);
}

class DesktopWithoutCursors : public platform::ScriptedDesktop {
public:
    void SetCursor(platform::Cursor) override { throw std::bad_alloc(); }
};

// Takes the library of the test program down, and brings it up again at the end.
class LibraryTest : public testing::Test {
protected:
    // The running library stops through the host's own entry, so its notice is not counted;
    // clearing drops those of an earlier test. The real entry must be kept before CountNotices
    // takes its place.
    LibraryTest() {
        DeinitLibrary();
        gNotices.clear();
        gHostEntry = start.callEx;
        start.callEx = CountNotices;
    }
    ~LibraryTest() override {
        // A test that ended early may have left the library up. The new start uses the host's own
        // block, without the counting.
        DeinitLibrary();
        InitLibrary(host::StandInHost::Current()->StartBlock(), 1033);
    }

    QoStartBlock start = host::StandInHost::Current()->StartBlock();
};

} // namespace

TEST_F(LibraryTest, TellsTheHostBeforeTheFirstObjectAndAfterTheLast) {
    DeinitLibrary();
    EXPECT_THAT(gNotices, ElementsAre());
    EXPECT_FALSE(VIntlMgr::GetManager(1033));

    // The second round shows that a stop leaves nothing that hinders another start.
    for (int round = 0; round < 2; round++) {
        gNotices.clear();
        InitLibrary(start);
        const auto globals = Globals();
        EXPECT_THAT(globals, testing::Each(testing::NotNull()));
        // Starting twice makes no new objects and sends no second notice. Starts are not counted
        // either: one stop ends both.
        InitLibrary(start);
        EXPECT_EQ(Globals(), globals);
        DeinitLibrary();
        EXPECT_THAT(Globals(), testing::Each(testing::IsNull()));
        EXPECT_THAT(gNotices, ElementsAre(Notice{true, false}, Notice{false, false}));
    }
}

TEST_F(LibraryTest, CleansUpAfterAStartThatFails) {
    const auto expectFailure = [this] {
        gNotices.clear();
        EXPECT_THROW(InitLibrary(start), std::bad_alloc);
        EXPECT_THAT(Globals(), testing::Each(testing::IsNull()));
        EXPECT_THAT(gNotices, ElementsAre(Notice{true, false}, Notice{false, false}));
    };
    platform::Desktop::SetCurrent(std::make_unique<DesktopWithoutCursors>());
    expectFailure();
    // A working desktop has to be back first, so that the second failure comes from the tables
    // alone.
    platform::Desktop::SetCurrent(std::make_unique<platform::ScriptedDesktop>());
    start.callEx = RefuseTables;
    expectFailure();
}
