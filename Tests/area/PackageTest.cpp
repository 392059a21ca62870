/*
 * Drives a VPackage through Dispatch, as a host would, and checks which areas it makes, activates,
 * closes and deletes. FakePackage makes a FakeArea in its factory methods, and both append what
 * happens to gLog, which most tests compare. The fixture puts its own resource file in
 * gPlugInResFile first and builds the package at the first call of Package(), so whatever a
 * package reads at its start must be added before that call.
 */
#include "Host/StandInHost.h"
#include "core/VArrays.h"
#include "host/VPackage.h"
#include "support/Preferences.h"
#include "system/VMacResFile.h"

#include "Platform/Bytes.h"

#include <gmock/gmock.h>

using namespace oldpack;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

using Log = std::vector<std::string>;
Log gLog;

class FakeArea : public VArea {
public:
    FakeArea(VAreaKind inKind, std::string inName) : VArea(inKind), name(std::move(inName)) {}
    ~FakeArea() override { gLog.push_back(name + " deleted"); }

    void HandleAreaEvent(QoAreaBlock& ioBlock) override {
        gLog.push_back(name + " " + std::to_string(ioBlock.event->what));
        // The function is taken out before it runs, so one that sends this area another event does
        // not start itself again.
        if (const auto action = std::exchange(onNextEvent, nullptr)) action();
    }
    bool IsClosed() const override { return agrees; }
    void Close() override { gLog.push_back(name + " closed"); }

    std::string name;
    std::function<void()> onNextEvent;
    bool agrees = true;
};

class FakePackage : public VPackage {
public:
    using VPackage::VPackage;

    // Not an owner: the package holds the area, and this dangles once it is deleted.
    FakeArea* last = nullptr;

protected:
    void DoCommand(int32_t inNumber, void* const*, void*) override {
        gLog.push_back("command " + std::to_string(inNumber));
    }
    std::unique_ptr<VArea> CreatePlugIn(int32_t, QoAreaBlock&) override { return Make(kRuntimeArea, "runtime"); }
    std::unique_ptr<VArea> CreateDesignPlugIn(int32_t, QoAreaBlock&) override { return Make(kDesignArea, "design"); }
    std::unique_ptr<VArea> CreateOutputPlugIn(int32_t, QoAreaBlock&) override { return Make(kOutputArea, "output"); }
    std::unique_ptr<VArea> CreatePrintingPlugIn(int32_t, QoAreaBlock&) override {
        return Make(kPrintingArea, "printing");
    }
    int32_t QueryAreaRoutine(int32_t inRoutine, QoAreaBlock&) override { return 100 + inRoutine; }
    void AreasClosed(int32_t inCount) override { gLog.push_back(std::to_string(inCount) + " closed"); }

private:
    std::unique_ptr<VArea> Make(VAreaKind inKind, std::string inName) {
        auto area = std::make_unique<FakeArea>(inKind, std::move(inName));
        last = area.get();
        return area;
    }
};

// Builds the data of a string list: a two-byte count, then each text after its length byte.
// "_Area" and "Command" give 0, 2, 5, _Area, 7, Command. Count and lengths must stay below 256, as
// each is cut to one byte.
std::string Texts(std::initializer_list<std::string> inTexts) {
    std::string data{'\0', char(inTexts.size())};
    for (const std::string& text : inTexts) data += char(text.size()) + text;
    return data;
}

// A package over resources of its own, with one routine for areas.
class PackageTest : public testing::Test {
protected:
    PackageTest() {
        gPlugInResFile = &resources;
        Add("QBNX"_code, 500, "Test", "");
        Add("STR#"_code, 500, "", Texts({"_Area", "Command"}));
        gLog.clear();
    }
    // The package goes first, while its resource file is still installed; only then are the
    // globals put back.
    ~PackageTest() override {
        fPackage.reset();
        gPackage = nullptr;
        gPlugInResFile = fOldFile;
    }

    void Add(VCode inType, int16_t inID, const char* inName, const std::string& inData) {
        const VStr<31> name(inName);
        resources.AddResource(inType, inID, &name, inData.data(), uint32_t(inData.size()));
    }

    FakePackage& Package() {
        if (!fPackage) gPackage = &fPackage.emplace(host::StandInHost::Current()->StartBlock());
        return *fPackage;
    }

    // Routine 1 is "_Area" in the fixture's list, hence a routine for areas. The package may write
    // a new reference through ioArea.
    QoEventRecord Send(QoAreaRef& ioArea, uint16_t inEvent, int32_t inMessage = 0, uint16_t inModifiers = 0,
                       QoSavedState* inState = nullptr) {
        QoEventRecord event;
        event.what = inEvent;
        event.message = inMessage;
        event.modifiers = inModifiers;
        event.savedState = inState;
        QoAreaBlock block{.event = &event, .area = &ioArea};
        Package().Dispatch(1, &block, nullptr);
        return event;
    }

    // An area on a form, under a name of its own.
    FakeArea* Open(QoAreaRef& outArea) {
        Send(outArea, kQoInitArea, 0, 1);
        return Package().last;
    }

    static Log TakeLog() { return std::exchange(gLog, {}); }

    Preferences preferences;
    // Lies in the folder of preferences, so it must be declared after it and is destroyed before
    // it.
    VMacResFile resources{VText(platform::ToColonPath(preferences.folder.File("own.rsrc"))), true};

private:
    VResourceFile* fOldFile = gPlugInResFile;
    std::optional<FakePackage> fPackage;
};

} // namespace

// A leading _ or % marks a routine for areas. After the empty fourth name nothing counts as one
// any more, so 5 is a command in spite of its _.
TEST_F(PackageTest, RoutineNamesTellAreasFromCommands) {
    Add("STR#"_code, 500, "", Texts({"_First", "%Second", "Third", "", "_Never"}));
    QoAreaRef area = 0;
    QoEventRecord event;
    event.what = kQoQueryRoutine;
    QoAreaBlock block{.event = &event, .area = &area};
    for (const int32_t routine : {1, 2, 0x10001}) {
        Package().Dispatch(routine, &block, nullptr);
        // Only the low 16 bits name the routine: 0x10001 is asked as 1 and answers 101.
        EXPECT_EQ(event.when, 100 + int16_t(routine));
        EXPECT_EQ(event.message, kQoQueryRoutine);
    }
    for (const int32_t command : {0, 3, 5}) Package().Dispatch(command, nullptr, nullptr);
    EXPECT_THAT(gLog, ElementsAre("command 0", "command 3", "command 5"));
}

TEST_F(PackageTest, TheDescriptionMayNumberTheResources) {
    EXPECT_EQ(Package().GetResourceBaseID(), 500);
    EXPECT_EQ(Package().GetName().ToUTF8(), "Test");
    // Bytes 9 and 10 are the base ID, high byte first: 1 and 2 make 0x0102. Without data it was
    // the resource's own ID, 500.
    Add("QBNX"_code, 500, "Test", std::string("12345678\x01\x02", 10));
    EXPECT_EQ(FakePackage(host::StandInHost::Current()->StartBlock()).GetResourceBaseID(), 0x0102);
}

// Printing wins over runtime when both are set. Modifier 1 makes an init event runtime only if no
// state comes with it; with onForm the same event gives an output area.
TEST_F(PackageTest, TheStateDecidesTheKindOfArea) {
    QoSavedState drawn, onForm, printed, both;
    onForm.runtime = both.runtime = true;
    printed.printing = both.printing = true;
    const struct {
        uint16_t event, modifiers;
        QoSavedState* state;
        VAreaKind kind;
    } cases[] = {
        {kQoRestoreArea, 0, &drawn, kOutputArea},  {kQoRestoreArea, 0, &onForm, kRuntimeArea},
        {kQoRestoreArea, 0, &both, kPrintingArea}, {kQoInitArea, 0, nullptr, kOutputArea},
        {kQoInitArea, 1, nullptr, kRuntimeArea},   {kQoInitArea, 1, &onForm, kOutputArea},
        {kQoInitArea, 0, &printed, kPrintingArea}, {kQoOpenDesign, 0, nullptr, kDesignArea},
    };
    for (const auto& [event, modifiers, state, kind] : cases) {
        QoAreaRef area = 0;
        Send(area, event, 0, modifiers, state);
        EXPECT_EQ(Package().GetObjectKind(area), kind) << event;
    }
}

// Without an area the event gets one that is closed and deleted within the same dispatch, and the
// reference stays 0.
TEST_F(PackageTest, SomeDesignEventsHaveAnAreaForThemselves) {
    QoAreaRef area = 0;
    Send(area, kQoEditProperties);
    EXPECT_EQ(area, 0);
    EXPECT_THAT(gLog, ElementsAre("design 600", "design closed", "design deleted"));
}

// In the log 21 is activation and 22 deactivation. The old area is told before the new one, and a
// click is delivered after the activation it causes.
TEST_F(PackageTest, OneAreaIsActive) {
    QoAreaRef a = 0, b = 0;
    Open(a)->name = "A";
    Open(b)->name = "B";
    TakeLog();

    Send(a, kQoMouseDown);
    EXPECT_THAT(TakeLog(), ElementsAre("A 21", "A 1"));
    Send(a, kQoWheel);
    EXPECT_THAT(TakeLog(), ElementsAre("A 39"));
    Send(b, kQoMouseDown);
    EXPECT_THAT(TakeLog(), ElementsAre("A 22", "B 21", "B 1"));
    // With message 1 A gets its 21 and B its 22, yet no area counts as active afterwards.
    Send(a, kQoActivate, 1); // only its window changed
    EXPECT_THAT(TakeLog(), ElementsAre("B 22", "A 21"));
    EXPECT_EQ(Package().GetActiveArea(), 0);
    Send(a, kQoActivate);
    Send(a, kQoPageChange);
    EXPECT_THAT(TakeLog(), ElementsAre("A 21", "A 22", "A 71"));
    EXPECT_EQ(Package().GetActiveArea(), 0);
}

TEST_F(PackageTest, AnAreaLivesUntilItAgreesToClose) {
    QoAreaRef ref = 0;
    FakeArea* area = Open(ref);
    area->agrees = false;
    Send(ref, kQoCloseArea);
    EXPECT_EQ(Package().FindArea(ref), area);

    // It is asked to close by a program that runs inside one of its own events.
    area->agrees = true;
    TakeLog();
    // The reference dies at once, the object only after the outer event returns. Deleted earlier,
    // it would vanish under its own HandleAreaEvent, which is still running.
    area->onNextEvent = [&] {
        Send(ref, kQoCloseArea);
        EXPECT_EQ(Package().FindArea(ref), nullptr);
        gLog.push_back("still there");
    };
    Send(ref, 0);
    EXPECT_THAT(TakeLog(), ElementsAre("runtime 0", "runtime 17", "still there", "runtime deleted"));

    for (const uint16_t event : {uint16_t(kQoMouseDown), uint16_t(kQoCloseArea)}) Send(ref, event);
    EXPECT_THAT(gLog, IsEmpty());
}

TEST_F(PackageTest, TheHostEndsWhatCommandsMade) {
    QoAreaRef onForm = 0;
    Open(onForm);
    const QoAreaRef offscreen = Package().AddArea(std::make_unique<FakeArea>(kOffscreenArea, "made"));
    TakeLog();

    QoAreaRef ref = offscreen;
    Send(ref, kQoCloseArea); // no event of a form reaches it
    QoNotice notice;
    Package().Dispatch(kQoCloseAreas, &notice, nullptr);
    EXPECT_THAT(gLog, IsEmpty());

    // With number1 at 0 nothing was closed; 1 ends the area a command made and leaves the one on
    // the form. AreasClosed runs before the deletion, and the second notice finds nothing to
    // report.
    notice.number1 = 1;
    Package().Dispatch(kQoCloseAreas, &notice, nullptr);
    Package().Dispatch(kQoCloseAreas, &notice, nullptr);
    EXPECT_THAT(TakeLog(), ElementsAre("made closed", "1 closed", "made deleted"));
    EXPECT_EQ(Package().GetObjectKind(onForm), kRuntimeArea);
}

TEST_F(PackageTest, PreferencesTakeNewResourcesWithANewVersion) {
    // The version and a count come first, then entries of a type with its first and last ID. The
    // explicit lengths keep the zero bytes, at which a plain literal would end.
    const auto describe = [&](char inVersion) {
        Add("XPRF"_code, 500, "Test",
            std::string{0, 0, 0, inVersion, 0, 9} +                                       // more entries than there are
                std::string("AAAA\xFF\xFF\0\0", 8) + std::string("BBBB\0\x02\0\x03", 8)); // all; 2 and 3
    };
    const auto contents = [&] {
        std::string all;
        VResourceFile& file = *Package().GetPreferencesFile();
        for (const VCode type : {"AAAA"_code, "BBBB"_code}) {
            const auto ids = file.GetResourceIDs(type);
            for (const int16_t id : ids->GetElements()) {
                const StResource resource(file, type, id);
                all += std::to_string(id) + std::string(resource.Bytes().begin(), resource.Bytes().end()) + " ";
            }
        }
        return all;
    };
    describe(1);
    // Contents that are no resource file must not keep the preferences from being filled.
    WriteContents(preferences.folder.Path("Test Prefs v11"), "damaged");
    Add("AAAA"_code, 1, "", "a");
    for (const int16_t id : {1, 2, 3, 4}) Add("BBBB"_code, id, "", "b");
    EXPECT_EQ(contents(), "1a 2b 3b ");

    // The user's own stay until a new version comes; where it takes all of a type, they go.
    VResourceFile& file = *Package().GetPreferencesFile();
    for (const VCode type : {"AAAA"_code, "BBBB"_code}) file.AddResource(type, 9, nullptr, "u", 1);
    Add("AAAA"_code, 1, "", "A");
    Add("BBBB"_code, 2, "", "B");
    // The version is still 1, so the changed A and B are not taken over. With version 2, AAAA is
    // replaced whole and loses its 9, while BBBB gets only 2 and 3 anew.
    Package().Dispatch(kQoStart, nullptr, nullptr);
    EXPECT_EQ(contents(), "1a 9u 2b 3b 9u ");
    describe(2);
    Package().Dispatch(kQoStart, nullptr, nullptr);
    EXPECT_EQ(contents(), "1A 2B 3b 9u ");
}

// Opening counts: two calls give one file, and the first release leaves it open. What was added
// survives the last release, as reopening finds DATA 1 again.
TEST_F(PackageTest, AreasShareTheirResourceFile) {
    const VStr<31> folder("Area");
    VResourceFile* file = Package().OpenPlugInResFile(501, folder);
    ASSERT_NE(file, nullptr);
    EXPECT_EQ(Package().OpenPlugInResFile(501, folder), file);
    file->AddResource("DATA"_code, 1, nullptr, "x", 1);
    Package().ReleasePlugInResFile(file);
    EXPECT_TRUE(file->IsOpen());
    Package().ReleasePlugInResFile(file);
    file = Package().OpenPlugInResFile(501, folder);
    EXPECT_TRUE(file->ResourceExists("DATA"_code, 1));
    Package().ReleasePlugInResFile(file);

    // An empty name, one that goes up and one with a colon are refused, since none names a single
    // folder.
    for (const char* name : {"", "..", "a:b"}) EXPECT_EQ(Package().OpenPlugInResFile(502, VStr<31>(name)), nullptr);
}
