// What programs can call, with a plug-in in the test's hand.
#include "Host/PlugIn.h"
#include "Platform/Memory.h"

#include <gtest/gtest.h>

// Answers a few routines in ways that show what it was given.
static void TestEntry(int32_t selector, void* params, void** package, void* result) {
    // Each parameter arrives as a pointer to its value. longAt gives a reference, so assigning to
    // it hands a value back to the caller.
    auto* const* parameters = static_cast<void**>(params);
    const auto longAt = [&](int32_t index) -> int32_t& { return *static_cast<int32_t*>(parameters[index]); };
    // Gives a host text new characters through a call to the host. The block's text is copied back
    // at the end, so that the caller sees whatever the call has put there.
    const auto refill = [](HostText& text, std::u16string_view characters) {
        QoCallBlock block;
        block.textValue = text;
        block.pointer = const_cast<char16_t*>(characters.data());
        block.param1 = int32_t(characters.size());
        host::StandInHost::Current()->StartBlock().call(kQoRefillText, &block);
        text = block.textValue;
    };
    static int gPackage;
    switch (selector) {
    case kQoStart: *package = &gPackage; break;
    case 17: { // GetTabs
        // A table within a table: rows[2] holds a handle of its own, with 16-bit numbers. Element
        // 0 counts, so Lua finds the 7 under [2][10].
        auto* rows = reinterpret_cast<HostValue*>(platform::HandleData(static_cast<HostValue*>(parameters[1])->handle));
        reinterpret_cast<int16_t*>(platform::HandleData(rows[2].handle))[10] = 7;
        break;
    }
    case 20: // GetTextRange
        // For 2 and 5 this is ü and three x. The ü shows that more than ASCII comes through.
        refill(*static_cast<HostText*>(result), u"ü" + std::u16string(size_t(longAt(2) - longAt(1)), u'x'));
        break;
    case 48: // OpenDocumentFile
        // Must come first: the next line overwrites the text that is read here.
        refill(*static_cast<HostText*>(parameters[1]), host::View(*static_cast<HostText*>(parameters[2])));
        refill(*static_cast<HostText*>(parameters[2]), u"TEXT");
        break;
    case 80: // SplitColor
        for (int32_t i = 1; i <= 3; i++) longAt(i) = longAt(0) * i;
        break;
    // In Lua the result comes first and the parameter that the routine fills after it: 0.5, then
    // the true that was passed, as 1.
    case 102: // CmdGetTextProperty
        *static_cast<double*>(result) = 0.5;
        *static_cast<int16_t*>(parameters[2]) = *static_cast<int16_t*>(parameters[1]);
        break;
    // The zero byte inside the text counts, so the size is 3 and not 1.
    case 128: // CmdInsertNativeData
        *static_cast<int32_t*>(result) = int32_t(platform::HandleSize(longAt(1)));
        break;
    case 140: // CmdSaveToHandle
        *static_cast<QoHandle*>(result) = platform::NewHandle("a\0b", 3);
        break;
    default: break;
    }
}

TEST(PlugIn, RoutinesAreFunctions) {
    host::StandInHost host;
    host::PlugIn plugIn(host, TestEntry);
    host::Language& language = host.GetLanguage();
    const struct {
        const char* call;
        const char* answer;
    } cases[] = {
        {"GetTextRange(1, 2, 5)", "üxxx"},
        {"table.concat({OpenDocumentFile(1, 'a path', 'kind')}, ' ')", "kind TEXT"},
        {"table.concat({SplitColor(5)}, ' ')", "5 10 15"},
        {"table.concat({CmdGetTextProperty(1, true)}, ' ')", "0.5 1"},
        {"CmdInsertNativeData(1, 'a\\0b')", "3"},
        {"#CmdSaveToHandle(1, 0)", "3"},
        {"select('#', RedrawNow(1))", "0"},
        {"GetTabs(1)[2][10]", "7"},
    };
    for (const auto& [call, answer] : cases) EXPECT_EQ(language.Evaluate(call), answer) << call;
}

TEST(PlugIn, MistakesOfProgramsTellTheirPlace) {
    host::StandInHost host;
    host::PlugIn plugIn(host, TestEntry);
    const struct {
        const char* program;
        const char* message;
    } cases[] = {
        {"\nGetTextRange(1, 2)", "test:2: GetTextRange takes 3 values, not 2"},
        {"SplitColor('red')", "test:1: SplitColor, value 1: whole number expected, got string"},
        {"SplitColor(1 << 40)", "test:1: SplitColor, value 1: number out of range: 1099511627776"},
        {"InsertText(1, {})", "test:1: InsertText, value 2: text expected, got table"},
        {"error('own')", "test:1: own"},
        {"host.readFile('/none')", "test:1: can't read /none: there is no such file or folder"},
        {"x =", "test:1: unexpected symbol near <eof>"},
    };
    for (const auto& [program, message] : cases) {
        try {
            // Has to throw; if it returns, the next line reports the program.
            host.GetLanguage().Run(program, "test");
            ADD_FAILURE() << program;
        } catch (const host::ProgramError& error) {
            EXPECT_STREQ(error.what(), message);
        }
    }
}
