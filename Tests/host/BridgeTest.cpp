/*
 * Checks the traffic between the library and its host in both directions: values, records,
 * variables, expressions, methods, documents, alerts, preferences, tasks and drags. Run executes a
 * program in the host's language, the engine then reads or changes what the program left, and Show
 * writes the result out as text for comparison. Some tests put their own handler in place of a
 * host service with Offer, to see or steer what the engine asks for. Tasks move on only while the
 * engine delays or pauses, so those tests wait before they look.
 */
#include "BridgeFixture.h"

#include "Host/HostDocuments.h"
#include "Platform/Memory.h"
#include "Platform/desktop/Clock.h"
#include "Platform/text/Unicode.h"
#include "core/VArrays.h"
#include "core/VBlob.h"
#include "core/VMemoryMgr.h"
#include "core/VScalars.h"
#include "host/VTask.h"
#include "support/Folders.h"
#include "system/VFolder.h"
#include "views/VWindow.h"

#include <filesystem>

using namespace oldpack;
using testing::ElementsAre;

TEST_F(BridgeTest, ValuesOfProgramsAndBack) {
    // An array is known by the kind of its items added to kArrayValue. The nine booleans are more
    // than one byte of bits can hold, so the array also crosses a byte border.
    const struct {
        const char* value;
        int32_t kind;
        const char* text; // of the value, or of an array's second item
    } cases[] = {
        {"nil", kEmptyValue, ""},
        {"true", kBooleanValue, "1"},
        {"-70000", kLongValue, "-70000"},
        {"2.5", kRealValue, "2.5"},
        {"\"grüße 🙂\"", kStringValue, "grüße 🙂"},
        {"{day=5, month=3, year=2026}", kDateValue, "03/05/2026"},
        {"{hour=14, minute=5, second=9}", kHourValue, "14:05:09"},
        {"{1, -2, 3, current=3}", kArrayValue + kLongValue, "-2"},
        {"{1.5, 2.5}", kArrayValue + kRealValue, "2.5"},
        {"{true, false, true, true, true, true, true, true, false}", kArrayValue + kBooleanValue, "0"},
        {"{\"a\", \"ß\"}", kArrayValue + kStringValue, "ß"},
    };
    for (const auto& [source, kind, text] : cases) {
        SCOPED_TRACE(source);
        Run(std::string("variables.x = ") + source);
        const std::unique_ptr<VValue> value = engine.GetVariableValue(VStr<15>("x"));
        ASSERT_TRUE(value);
        EXPECT_EQ(value->GetValueKind(), kind);
        // The second item is read from an array, and -1 asks for a single value itself.
        const int32_t index = value->IsArray() ? 2 : -1;
        const bool isBoolean =
            kind == kBooleanValue || kind == kArrayValue + kBooleanValue; // their words are resources
        EXPECT_EQ(isBoolean ? std::to_string(value->GetLong(index)) : TextOf(*value, index), text);

        HostValue back;
        engine.ValueToHost(*value, back);
        // The language has to take the value before the record is released in the next line.
        host.GetLanguage().SetVariable("y", back);
        engine.ReleaseHostValue(back);
        // Show sorts the named fields, so two tables with equal contents give equal text, whatever
        // order the language keeps them in.
        EXPECT_EQ(Show("variables.y"), Show("variables.x"));
    }
}

TEST_F(BridgeTest, ValuesThatOnlyCome) {
    // The host's language has no types for these, so the form of the table decides: a field named
    // blob makes a blob, and a list of date tables makes an array of dates. The zero byte in the
    // middle shows that the length isn't found by a terminator.
    Run("variables.x = {blob = 'a\\0b'}; variables.y = {{day=1, month=2, year=2003}}");
    const auto blob = engine.GetVariableValue(VStr<15>("x"));
    ASSERT_EQ(blob->GetValueKind(), kBlobValue);
    EXPECT_THAT(static_cast<VBlob&>(*blob).GetBytes(), ElementsAre('a', 0, 'b'));
    const auto dates = engine.GetVariableValue(VStr<15>("y"));
    EXPECT_EQ(dates->GetDate(1), (VDateRecord{1, 2, 2003}));
}

// The forms that old programs ask for by the type of the record that they pass.
TEST_F(BridgeTest, RecordsOfAGivenType) {
    VArrayString texts;
    // Seven and eight characters lie on both sides of a limit: strings that come back from a
    // string array hold at most 7 or at most 15.
    for (const char* text : {"seven77", "eight888", "ü"}) {
        VText utf8;
        utf8.FromUTF8(text);
        texts.AppendString(utf8);
    }
    for (const HostType type : {kHostOldTextArray, kHostStringArray, kHostTextArray}) {
        SCOPED_TRACE(int(type));
        // The type is set before the call, and it tells the engine which form to produce.
        HostValue record{.type = type};
        engine.ValueToHost(texts, record);
        engine.ValueToHost(texts, record); // into what is there
        // Still 3 after the second time: the items replace what the record held and aren't added
        // to it.
        EXPECT_EQ(record.size, 3);
        const auto back = engine.HostToValue(record);
        for (int32_t i = 1; i <= 3; i++) EXPECT_EQ(TextOf(*back, i), TextOf(texts, i));
        if (type == kHostStringArray) {
            const auto& array = static_cast<VArrayString&>(*back);
            EXPECT_EQ(array.GetStringRef(1)->GetMaxLength(), 7);
            EXPECT_EQ(array.GetStringRef(2)->GetMaxLength(), 15);
        }
        engine.ReleaseHostValue(record);
    }

    const struct {
        HostType type;
        const char* text;
    } scalars[] = {{kHostString, "12"}, {kHostOldText, "12"}, {kHostTextValue, "12"},
                   {kHostReal, "12"},   {kHostInteger, "12"}, {kHostLong, "12"}};
    for (const auto& [type, text] : scalars) {
        HostValue record{.type = type};
        engine.ValueToHost(VLong(12), record);
        EXPECT_EQ(TextOf(*engine.HostToValue(record)), text) << int(type);
        engine.ReleaseHostValue(record);
    }

    // Arrays have an element 0 before their items, so there is always one more than the count. Two
    // longs take (2 + 1) * 4 = 12 bytes, and an empty integer array takes 2. Booleans are single
    // bits: 7 items and element 0 fill one byte, and 8 items need a second.
    const struct {
        HostType type;
        int32_t items;
        size_t bytes;
    } sizes[] = {
        {kHostIntegerArray, 0, 2}, {kHostLongArray, 2, 12}, {kHostBooleanArray, 7, 1}, {kHostBooleanArray, 8, 2}};
    for (const auto& [type, items, bytes] : sizes) {
        HostValue record{.type = type};
        engine.ValueToHost(VArrayLong(items), record);
        EXPECT_EQ(platform::HandleSize(record.handle), bytes) << int(type);
        engine.ReleaseHostValue(record);
    }
}

TEST_F(BridgeTest, RecordsThatClaimMoreThanTheyHave) {
    for (const HostType type : {kHostOldText, kHostRealArray, kHostIntegerArray, kHostLongArray, kHostDateArray,
                                kHostOldTextArray, kHostStringArray, kHostBooleanArray, kHostBlob, kHostTextArray}) {
        for (const size_t size : {0, 1, 3}) {
            HostValue record{.type = type, .handle = platform::NewHandle(size), .size = 1000000};
            // There is nothing to compare: the record claims a million items in at most 3 bytes,
            // and the conversion has to come back without trusting that count. Only a crash or a
            // memory checker's report would make this fail.
            engine.HostToValue(record);
            platform::DisposeHandle(record.handle);
        }
    }
}

TEST_F(BridgeTest, VariablesByName) {
    // Both "<>" and the lozenge mark an interprocess variable and are taken off the name. A lone
    // "<" is no mark and stays in it. Marks without a name give an empty name, not an error.
    const struct {
        const char16_t* given;
        int32_t kind;
        const char16_t* name;
    } names[] = {{u"total", VEngine::kProcess, u"total"},
                 {u"<>total", VEngine::kInterprocess, u"total"},
                 {u"◊total", VEngine::kInterprocess, u"total"},
                 {u"<total", VEngine::kProcess, u"<total"},
                 {u"$", VEngine::kLocal, u""},
                 {u"", VEngine::kProcess, u""}};
    for (const auto& [given, kind, expected] : names) {
        VStr<255> name;
        EXPECT_EQ(VEngine::ParseVariableName(name, VText(given), VEngine::kFromName), kind);
        EXPECT_EQ(name.CreateCFString(), expected);
    }

    // The same name with and without the mark belongs to two variables, which keep 1 and 2 apart
    // below. A local one can't be set from here.
    EXPECT_TRUE(engine.SetVariable(VLong(1), VText(u"<>größe")));
    EXPECT_TRUE(engine.SetVariable(VLong(2), VText(u"größe")));
    EXPECT_FALSE(engine.SetVariable(VLong(3), VText(u"$größe")));
    engine.SetStatusVariable(true); // under the name that the host's resources give
    EXPECT_EQ(Show("variables.OK"), "1");
    EXPECT_EQ(Show("{variables['<>größe'], variables['größe']}"), "{1, 2}");
}

// A host whose documents keep other names than its programs use.
TEST_F(BridgeTest, NamesInPointersPassThroughTheHost) {
    // The handler answers in three ways: an error of -1 for "kept", one of 1 for "secret", and a
    // changed name for the rest.
    host.GetServices().Offer(kQoTranslateVariableName, [](QoCallExBlock& block) {
        const std::u16string name = block.name;
        block.error = name == u"kept" ? -1 : name == u"secret" ? 1 : 0;
        if (!block.error) host::CopyName(u"the " + name, block.name);
    });
    const auto translate = [&](const std::string& name) {
        QoPointerRecord pointer;
        // Copies no more bytes than the field holds and gives back their number. The name has a
        // length and no terminator.
        pointer.nameLength = uint8_t(name.copy(pointer.name, sizeof pointer.name));
        engine.TranslatePointer(pointer);
        return std::string(pointer.name, pointer.nameLength);
    };
    // The host hasn't yet said that it keeps names of its own, so the handler isn't used, though
    // it is there.
    EXPECT_EQ(translate("größe"), "größe");
    host.GetServices().Offer(kQoStartupInfo, [](QoCallBlock& block) { block.param1 = int32_t(kQoKeepsVariableNames); });
    // Reads the startup facts again, now with the flag that makes the engine ask for names.
    engine.Init();
    EXPECT_EQ(translate("größe"), "the größe");
    // The longer name is cut to what fits: "the " takes 4 bytes, so 32 of the 36 letters remain.
    EXPECT_EQ(translate(std::string(36, 'x')), "the " + std::string(32, 'x'));
    // An error of either sign leaves the name as it was, and so does an empty name.
    for (const char* name : {"kept", "secret", ""}) EXPECT_EQ(translate(name), name);
}

TEST_F(BridgeTest, VariablesAndExpressionsInDocuments) {
    // The name customer is also a global of the program and refers to the same table, so the date
    // of birth set through it shows up in the variable as well.
    Run("variables.price = 20; variables['net price'] = 7; variables.customer = {name = 'Ada', orders = {3, 4}};"
        "customer = variables.customer; customer.born = {day = 10, month = 12, year = 1815};"
        "variables.many = {} for i = 1, 300000 do variables.many[i] = {weeks = i} end");
    // The order of the cases counts. An expression may assign to variables, tables and math.pi,
    // but this changes only what it sees itself: after "1Eve" the customer is still Ada, and
    // math.pi // 0.01 is still 314. A failed expression gives its message as the value.
    const struct {
        const char16_t* text;
        const char* value;
    } cases[] = {
        {u"price", "20"},
        {u"net price", "7"},
        {u"price * 2 + math.max(1, 2)", "42"},
        {u"price..' €'", "20 €"},
        {u"customer.name:upper() .. customer.orders[2]", "ADA4"},
        {u"(function() price, customer.name, math.pi = 1, 'Eve', 3 return price .. customer.name end)()", "1Eve"},
        {u"customer.name", "Ada"},
        {u"customer.born", "12/10/1815"},
        {u"(function() local later = customer.born later.day = later.day + 14 return later end)()", "12/24/1815"},
        {u"customer[nobody] or 'nobody'", "nobody"},
        {u"many[300000].weeks + #many", "600000"}, // it takes no longer than to read one
        {u"math.pi // 0.01", "314"},
        {u"utf8.codepoint('price', 1, -1); -- net, gross", "112"}, // the first of a function's results

        // What goes wrong is told in its place.
        {u"price +", "unexpected symbol near <eof>"},
        {u"price * 1,19", "decimals have a point, as in 1.19"},
        {u"nobody * 1,19", "decimals have a point, as in 1.19"},
        {u"os.exit()", "attempt to index a nil value (global 'os')"},
        {u"string.find('a', 'a')", "attempt to call a nil value (field 'find')"},
        {u"tostring", "a plug-in can't take a function"},
        {u"(function() while true do end end)()", "this takes too long"},
        {u"#(''):rep(1 << 60)", "0"}, // a loop within one instruction
        {u"(function() local s = ('x'):rep(99999) while #s:upper() > 0 do end end)()", "this takes too long"},
        {u"('x'):rep(1 << 24)", "not enough memory"},
        {u"(function() local s = ('x'):rep(1 << 18) return s .. s .. s .. s end)()", "not enough memory"},
    };
    for (const auto& [text, expected] : cases) {
        // The data holds only the expression's text, which comes back unchanged as its name. The
        // result is worked out when the value is asked for.
        const QoHandle data = engine.MakeVariableData(VText(text));
        VText name;
        EXPECT_TRUE(engine.GetVariableDataName(name, data));
        EXPECT_EQ(name.CreateCFString(), text);
        const auto value = engine.GetVariableDataValue(data);
        ASSERT_TRUE(value);
        // Only the end is compared, since a message may begin with the place of the error.
        EXPECT_THAT(TextOf(*value), testing::EndsWith(expected)) << name.ToUTF8();
        platform::DisposeHandle(data);
    }
}

TEST_F(BridgeTest, ThousandsOfSlowExpressionsHoldNothingUp) {
    Run("variables.price = 20");
    auto& language = host.GetLanguage();
    // The same expression is asked for twice, before and after the endless ones, to show the
    // difference that they make.
    EXPECT_EQ(language.Preview("#('x'):rep(200000)"), "200000");
    for (int i = 0; i < 100; i++) language.Preview("(function() while true do end end)()");
    // The endless expressions have used up what there is for costly ones, so this is now refused
    // at once, while the small one below still gets its answer.
    EXPECT_THAT(language.Preview("#('x'):rep(200000)"), testing::HasSubstr("not enough memory"));
    EXPECT_EQ(language.Preview("price * 2 .. ' €'"), "40 €");
}

TEST_F(BridgeTest, Methods) {
    Run("function Join(a, b) return a .. '-' .. b, 'more' end\nfunction Fail() error('broken') end");
    const VLong number(5);
    const VStr<15> text("five");
    VEngineCallback join(VText(u"Join"));
    // One callback can be called again and again. Join returns two results, of which the first
    // comes back, and arguments beyond its two parameters are dropped by the language.
    for (int32_t i = 0; i < 2; i++) EXPECT_EQ(TextOf(*join.CallFunction({&number, &text, nullptr, &text})), "5-five");

    // Functions that belong to the language itself can't be called this way either: the result is
    // null, as for a name that doesn't exist.
    for (const char16_t* name : {u"Missing", u"dofile", u"print"}) // a document's link may name any
        EXPECT_FALSE(VEngineCallback(VText(name)).CallFunction({&number})) << VText(name).ToUTF8();

    VEngineCallback(VText(u"Fail")).Call({});
    // An error in a method doesn't reach the caller. It is kept as a complaint, and taking it here
    // tells the host that it was expected.
    EXPECT_THAT(host::StandInHost::TakeComplaints(), ElementsAre("program:2: broken"));
}

TEST_F(BridgeTest, DocumentsByName) {
    VBlockID block = gMemory->NewHandleFromData("some data", 9);
    EXPECT_TRUE(engine.WriteHostDocument(VText(u"Letter"), "QVR7"_code, "QoW7"_code, block));
    EXPECT_TRUE(engine.HostDocumentExists(VText(u"Letter")));
    // Names of documents differ by case.
    EXPECT_FALSE(engine.HostDocumentExists(VText(u"letter")));

    // Emptied, so that the 9 bytes found below can only come from the document.
    gMemory->SetHandleSize(block, 0);
    EXPECT_FALSE(engine.ReadHostDocument(VText(u"Other"), "QVR7"_code, "QoW7"_code, block));
    EXPECT_TRUE(engine.ReadHostDocument(VText(u"Letter"), "QVR7"_code, "QoW7"_code, block));
    EXPECT_EQ(gMemory->GetHandleSize(block), 9u);
    gMemory->DisposeHandle(block);
}

TEST_F(BridgeTest, StartupFactsAndAlerts) {
    EXPECT_EQ(engine.GetHostVersion(), 0x0900);
    EXPECT_GE(engine.GetFreeStack(), 16000);
    // The function runs while the alert is up, so what it stores shows which text the alert had.
    Run("host.answer(function(alert) variables.seen = alert.text end)");
    engine.Alert(VText(u"Größe"));
    EXPECT_EQ(Show("variables.seen"), "\"Größe\"");
    EXPECT_THAT(host.TakeAlerts(), ElementsAre(u"Größe"));
    // Control characters that a terminal would obey are replaced by U+FFFD, one from below the
    // blank and one from above ASCII. The line break stays.
    EXPECT_EQ(host::ToTerminal(u"a\x1B]0;b\x9B\n"), "a\uFFFD]0;b\uFFFD\n");
    // The function set above returns nothing, which counts as a yes. Only the false from the next
    // one makes it a no.
    EXPECT_TRUE(engine.AskQuestion(VText(u"Sure?")));
    Run("host.answer(function(alert) return alert.text ~= 'Sure?' end)");
    EXPECT_FALSE(engine.AskQuestion(VText(u"Sure?")));
    engine.OpenURL(VText(u"https://example.org/ß"), true);
    EXPECT_THAT(host.TakeOpened(), ElementsAre(u"https://example.org/ß"));
    EXPECT_FALSE(host::OpenTarget(u"file:///etc/passwd", true));
    const TemporaryFolder folder;
    WriteContents(folder.Path("a b.txt"), "text");
    // Plain by its name, but its first two characters make it a script, so it is refused below.
    WriteContents(folder.Path("run.txt"), "#!/bin/sh");
    WriteContents(folder.Path("run.Desktop"), "");
    WriteContents(folder.Path("run"), "echo run");
    // On some disks everything may be run.
    for (const char* name : {"run", "a b.txt"})
        std::filesystem::permissions(folder.Path(name), std::filesystem::perms::owner_all);
    const std::u16string url = platform::ToUTF16("file://" + folder.Path(""));
    // The part after # is dropped and %20 becomes a blank before the file is looked for. The file
    // is found although it is marked as executable, so that mark alone doesn't rule a file out.
    EXPECT_EQ(host::FindTarget(url + u"a%20b.txt#end"), folder.File("a b.txt"));
    // Written after the permissions were changed and with harmless text inside, so only their
    // extensions can be the reason for refusing them.
    for (const char* name : {"run.vbs", "run.class"}) WriteContents(folder.Path(name), "text");
    for (const char16_t* name : {u"run.txt", u"run.Desktop", u"run", u"run.vbs", u"run.class", u"missing"})
        EXPECT_FALSE(host::FindTarget(url + name).IsSet()) << VText(name).ToUTF8();
    // A device exists but isn't an ordinary file.
    EXPECT_FALSE(host::FindTarget(u"file:///dev/zero").IsSet());
    VText path;
    engine.GetDefaultFolderPath(path);
    EXPECT_TRUE(VFolder(path).Exists());
}

// The first program may hide its bars; the second one keeps them. Both begin with what there was for all.
TEST_F(BridgeTest, EachProgramHasPreferencesOfItsOwn) {
    const std::filesystem::path shared = FindSystemFolder(platform::SystemFolder::kPreferences).Path();
    // Folders left by an earlier run would be taken as they are and would hide whether the shared
    // settings get copied.
    std::filesystem::remove_all(shared / "programs");
    std::filesystem::create_directories(shared / "Vergo");
    WriteContents(shared / "Vergo/Bars", "before");
    const std::filesystem::path first = host::FindPreferences("programs/first.lua").Path();
    // Changes the first program's copy only, so the second one still has to find "before" in the
    // shared folder.
    WriteContents(first / "Vergo/Bars", "hidden");
    EXPECT_EQ(Contents(host::FindPreferences("second.lua").Path() + "/Vergo/Bars"), "before");
    // The program is found again without its folder, so its file name alone identifies it. Finding
    // it a second time must not copy the shared settings over its own.
    EXPECT_EQ(Contents(host::FindPreferences("first.lua").Path() + "/Vergo/Bars"), "hidden");
    // Removed so that programs in other tests don't begin with this setting.
    std::filesystem::remove(shared / "Vergo/Bars");
}

// Counts its steps, up to the given number.
class Counter : public VTask {
public:
    explicit Counter(int32_t inLimit) : VTask(nullptr, nullptr), fLimit(inLimit) {}
    ~Counter() override { sTrace += 'd'; }

    // Static because a task may delete itself when done: the trace has to outlive it and even
    // records its end with 'd'. Each part of a test clears it first.
    static std::string sTrace;

protected:
    void OnStart() override { sTrace += 's'; }
    void OnEnd() override { sTrace += 'e'; }
    bool Step() override {
        sTrace += '.';
        // True asks for another step. With a limit of 2, the first step leaves 1 and goes on, and
        // the second leaves 0 and ends the task, which gives two points in the trace.
        return --fLimit > 0;
    }

private:
    int32_t fLimit;
};

std::string Counter::sTrace;

TEST_F(BridgeTest, TasksRunBesideTheirMaker) {
    Counter::sTrace.clear();
    auto* shortTask = new Counter(2);
    shortTask->SetDeleteWhenDone(true);
    shortTask->Run();
    // Run only starts the task. Its steps come when the maker gives up time, as in the delay
    // below.
    EXPECT_EQ(Counter::sTrace, "s");
    engine.DelayProcess(8);
    EXPECT_EQ(Counter::sTrace, "s..ed");

    Counter::sTrace.clear();
    auto* endless = new Counter(INT32_MAX);
    endless->SetDeleteWhenDone(true);
    endless->Run();
    // Sleeps far longer than the delay that follows, so no step may show up in the trace.
    endless->Sleep(60000);
    engine.DelayProcess(3);
    EXPECT_EQ(Counter::sTrace, "s");
    endless->Stop(); // though it is gone before the answer
    EXPECT_EQ(Counter::sTrace, "sed");
}

TEST_F(BridgeTest, TasksWithALoopIdleUntilTheyAreStopped) {
    struct Idler : VTask {
        Idler() : VTask(nullptr, nullptr, 0, false, true) { fEventDelay = 10; }
        void OnNullEvent() override { idled++; }
        int32_t idled = 0;
    } idler;
    // Sets the clock by hand, so that time goes on with the pause and not with the machine's load.
    // RunClock below gives the real clock back.
    platform::SetClock({2020, 1, 1}); // a busy machine would be late
    const int64_t start = platform::Ticks();
    idler.Run();
    engine.PauseTicks(35);
    EXPECT_GE(platform::Ticks(), start + 35);
    platform::RunClock();
    // An event delay of 10 ticks fits three times into 35. Up to two more are allowed for idling
    // at the start and the end.
    EXPECT_GE(idler.idled, 3);
    EXPECT_LE(idler.idled, 5);
    idler.Stop();
    // A stopped task has no process, which is shown by 0.
    EXPECT_EQ(idler.GetProcess(), 0);
}

TEST_F(BridgeTest, AFloatingWindowHasAProcessUntilItIsGone) {
    struct Floater : VWindow {
        Floater() : VWindow(nullptr, {.kind = platform::WindowKind::kFloating, .bounds = {0, 0, 50, 50}}) {}
        void Idle(bool) override { idled++; }
        int32_t idled = 0;
    } window;
    QoCallExBlock taken;
    // Keeps a copy of the block, because the one passed in is the engine's and the values are
    // compared after the call.
    host.GetServices().Offer(kQoSetWindowProcess, [&](QoCallExBlock& block) { taken = block; });
    VFloaterTask task(window);
    task.Run();
    EXPECT_EQ(taken.handle, window.GetWindowRef());
    EXPECT_EQ(taken.param1, task.GetProcess());
    engine.PauseTicks(25);
    // The process runs already, but the window doesn't idle until its task has been told to show
    // its windows.
    EXPECT_EQ(window.idled, 0);
    task.ShowOwnedWindows(true);
    engine.PauseTicks(25);
    EXPECT_GT(window.idled, 0);
    // Takes away the task's only window. The task ends by itself during the pause that follows,
    // not within this call.
    task.RemoveObject(&window);
    engine.PauseTicks(25);
    EXPECT_EQ(task.GetProcess(), 0);
}

TEST_F(BridgeTest, ThePrinterHasOneOwner) {
    // Starts as true, so that the false below must have been written by the call.
    bool hostJob = true;
    EXPECT_TRUE(engine.AcquireHostPrinter(true, hostJob));
    EXPECT_FALSE(hostJob);
    EXPECT_FALSE(engine.AcquireHostPrinter(true, hostJob));
    // The second attempt fails and reports that a job is already under way. Releasing the printer
    // lets the next one succeed.
    EXPECT_TRUE(hostJob);
    engine.ReleaseHostPrinter();
    EXPECT_TRUE(engine.AcquireHostPrinter(false, hostJob));
}

TEST_F(BridgeTest, AreasTakeWhatTheyHaveMarkersFor) {
    constexpr QoAreaRef area = 5;
    const int32_t drag = host.GetDrags().Begin({.value = {.variable = u"total"}});
    // An area that was given no markers takes the drag.
    EXPECT_TRUE(engine.CanAreaAcceptDrag(area, drag));
    VArrayString markers;
    for (const char16_t* marker : {u"__OTHER__", u"__OBJECTQo__"}) {
        markers.AdoptString(std::make_unique<VText>(marker));
        EXPECT_TRUE(engine.SetAreaMarkers(area, 2, markers));
        // The list grows by one marker in each round. With only the foreign one the drag is turned
        // down, and once the second is added it is accepted, so one fitting marker is enough.
        EXPECT_EQ(engine.CanAreaAcceptDrag(area, drag), markers.GetCount() == 2);
    }
    EXPECT_TRUE(engine.SetAreaOption(area, 1027));
    host.GetDrags().End(drag);
}
