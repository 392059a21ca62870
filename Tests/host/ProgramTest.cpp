// qohost as its users run it.
#include "support/Folders.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>

TEST(Program, AnswersWithItsOutputAndExitCode) {
    const TemporaryFolder folder;
    const std::string program = folder.Path("program.lua");
    const struct {
        const char* text;
        const char* output; // error output and exit code included
    } cases[] = {
        {"print(arg[1], GetErrorText(999) == '')", "hi\ttrue\n0\n"},
        {"host.writeFile(arg[0] .. '.txt', 'a\\0b') print(#host.readFile(arg[0] .. '.txt'))", "3\n0\n"},
        {"\nGetFontName('x')", "program.lua:2: whole number expected, got string\n1\n"},
        {"function OnError()\n error('in the method') end SetErrorMethod('OnError') GetSelection(5) print('on')",
         "program.lua:2: in the method\n1\n"},
    };
    for (const auto& [text, output] : cases) {
        WriteContents(program, text);
        EXPECT_THAT(RunCommand("./qohost " + program + " hi 2>&1; echo $?"), testing::EndsWith(output)) << text;
    }
    EXPECT_THAT(RunCommand("./qohost 2>&1; echo $?"),
                testing::AllOf(testing::StartsWith("qohost "), testing::EndsWith("\n1\n")));
}
