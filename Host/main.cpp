// qohost [--window] [--database FILE] program.lua [arguments]
#include "Host/Ending.h"
#include "Host/Forms.h"

#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <span>

constexpr const char* kUsage = "qohost [--window] [--database FILE] program.lua [arguments]\n";

int main(int count, char** values) {
    // A variable that is set, but empty, says nothing. ICU would take it for a language.
    for (const char* name : {"LC_ALL", "LC_MESSAGES", "LANG"})
        if (const char* value = std::getenv(name); value && !*value) unsetenv(name);
    std::span<char*> arguments(values + 1, values + count);
    host::Setup setup;
    setup.opensTargets = true;
    setup.hasPrinter = true;
    setup.printsAlerts = true;
    // The order of the options is fixed: --window counts only as the first argument, --database
    // only first or right behind it.
    const bool hasWindows = !arguments.empty() && std::string_view(arguments[0]) == "--window";
    if (hasWindows) arguments = arguments.subspan(1);
    if (arguments.size() > 1 && std::string_view(arguments[0]) == "--database") {
        setup.database = arguments[1];
        arguments = arguments.subspan(2);
    }
    // Options that are unknown, out of order or without their value end here. After "--database
    // a.db --window b.lua", "--window" is left in front, which gives the usage text and 1.
    if (arguments.empty() || std::string_view(arguments[0]).starts_with("--")) {
        std::fputs(kUsage, stderr);
        return 1;
    }
    setup.program = arguments[0];

    // Without a display, the program is its own user.
    const bool isReal = hasWindows && platform::Desktop::OpenReal();
    if (hasWindows && !isReal) std::fputs("There is no display: forms stay unseen.\n", stderr);

    try {
        // Each of these objects uses those before it, so their order matters; they are destroyed
        // in reverse, the forms first and the host last.
        host::StandInHost host(setup);
        // The link leads to the running executable, so the plug-in is looked for beside it,
        // whatever the working directory.
        host::PlugIn plugIn(host, std::filesystem::read_symlink("/proc/self/exe").replace_filename("Vergo.so"));
        host::Forms forms(host, plugIn);
        host::PrepareForEnd(host.GetLanguage(), [&] { return forms.MayEnd(); });
        host.GetLanguage().RunFile(setup.program, {arguments.begin() + 1, arguments.end()});
        // Without a real display nobody could close the forms, so the run ends with the program.
        if (isReal) forms.WorkUntilClosed();
    } catch (const std::exception& error) {
        host::PrintError(error.what());
        return 1;
    }
    return 0;
}
