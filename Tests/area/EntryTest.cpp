/*
 * Loads the built Vergo.so and starts and ends the package through its QoPackex entry, as a host
 * would. The start block is the test host's own with two callbacks replaced: one alters what the
 * host says of itself, the other counts the libraries that begin and end. The package is held in
 * slot between calls, so a start has to be followed by an end before the next case.
 */
#include "Host/PlugIn.h"
#include "support/Preferences.h"

#include "Platform/files/Resources.h"
#include "Platform/text/Unicode.h"

#include <dlfcn.h>
#include <filesystem>
#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::IsEmpty;

namespace {

// What the host says of itself in place of the truth.
struct Facts {
    int32_t version = 0x0900;
    platform::ResourceFileRef resources = -1;
} gFacts;

int32_t CallWithFacts(int16_t inSelector, QoCallBlock* ioBlock) {
    const int32_t result = host::StandInHost::Current()->StartBlock().call(inSelector, ioBlock);
    if (inSelector == kQoStartupInfo) {
        // Written after the host has answered, since its own values would otherwise replace these.
        ioBlock->param2 = gFacts.version;
        ioBlock->number = gFacts.resources;
    }
    return result;
}

// The fixture does not reset this, so a test must end what it has started and leave 0 behind.
int gRunningLibraries;

int32_t CountLibraries(int16_t inSelector, QoCallExBlock* ioBlock) {
    if (inSelector == kQoLibraryNotice) gRunningLibraries += ioBlock->flag1 ? 1 : -1;
    return host::StandInHost::Current()->StartBlock().callEx(inSelector, ioBlock);
}

class EntryTest : public testing::Test {
protected:
    EntryTest() {
        gFacts = {};
        block.call = CallWithFacts;
        block.callEx = CountLibraries;
    }

    void Call(int32_t inSelector) { fEntry(inSelector, &block, &slot, nullptr); }

    Preferences preferences;
    QoStartBlock block = host::StandInHost::Current()->StartBlock();
    void* slot = nullptr;

private:
    // The library is not closed here, so a later test's dlopen finds it still loaded, with its
    // static data as it was left.
    QoPackexEntry fEntry = reinterpret_cast<QoPackexEntry>(
        dlsym(dlopen(std::filesystem::absolute("Vergo.so").c_str(), RTLD_NOW | RTLD_LOCAL), "QoPackex"));
};

} // namespace

TEST_F(EntryTest, StartsAndEndsMoreThanOnce) {
    // An end without a start must do no harm. Within a round, the second start keeps the running
    // package, and one end is enough for both.
    Call(kQoEnd);
    EXPECT_EQ(gRunningLibraries, 0);
    for (int round = 0; round < 2; round++) {
        Call(kQoStart);
        void* const package = slot;
        ASSERT_NE(package, nullptr);
        EXPECT_EQ(gRunningLibraries, 1);
        Call(kQoStart);
        EXPECT_EQ(slot, package);
        Call(kQoEnd);
        EXPECT_EQ(slot, nullptr);
        EXPECT_EQ(gRunningLibraries, 0);
    }
    EXPECT_THAT(host::StandInHost::Current()->TakeAlerts(), IsEmpty());
}

TEST_F(EntryTest, RefusesHostsThatItDoesNotFit) {
    const auto version = [&](uint32_t inVersion) {
        platform::ResourceMap map;
        // Highest byte first: 0x06700001 becomes 06 70 00 01. Built from a list of characters, the
        // string keeps its zero bytes.
        const std::string data{char(inVersion >> 24), char(inVersion >> 16), char(inVersion >> 8), char(inVersion)};
        map.Put({0x78564552 /* xVER */, 12000, 0, u"", data});
        const std::string name = "host" + std::to_string(inVersion) + ".rsrc";
        WriteContents(preferences.folder.Path(name), map.Write());
        const platform::ResourceFileRef current = platform::CurrentResourceFile();
        const auto file = platform::OpenResourceFile(preferences.folder.File(name), false);
        platform::UseResourceFile(current);
        return file;
    };
    // Both limits are tried on either side: 0x066F fails and 0x0670 starts; 0x06700000 starts and
    // one more fails. 0xFFFFFFFF would pass as -1 if the comparison were signed.
    const struct {
        Facts facts;
        const char* alert; // null: it starts
    } cases[] = {
        {{0x066F}, "too old for the Vergo"},
        {{0x0670}, nullptr},
        {{0x0900, version(0x06700000)}, nullptr},
        {{0x0900, version(0x06700001)}, "plug-in is too old"},
        {{0x0900, version(0xFFFFFFFF)}, "plug-in is too old"},
    };
    for (const auto& [facts, alert] : cases) {
        gFacts = facts;
        for (const int32_t selector : {kQoStart, kQoStartQuietly}) {
            Call(selector);
            EXPECT_EQ(slot != nullptr, !alert) << facts.version;
            EXPECT_EQ(gRunningLibraries, alert ? 0 : 1);
            const auto alerts = host::StandInHost::Current()->TakeAlerts();
            // The quiet start refuses just the same but shows no alert.
            EXPECT_EQ(alerts.size(), alert && selector == kQoStart);
            for (const auto& shown : alerts) EXPECT_THAT(platform::ToUTF8(shown), HasSubstr(alert));
            Call(kQoEnd);
        }
        if (facts.resources != -1) platform::CloseResourceFile(facts.resources);
    }
}
