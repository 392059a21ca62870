#include "Host/Ending.h"

#include "Host/StandInHost.h"

#include <csignal>
#include <cstdio>
#include <ctime>
#include <unistd.h>
#include <utility>

namespace host {

static std::function<bool()> gStore;
static lua_State* gProgram = nullptr;
static volatile std::sig_atomic_t gAsked = 0; // the signal
static volatile std::time_t gSince = 0;       // when it came; 0 once the program goes on

void EndWhenAsked() {
    const int asked = std::exchange(gAsked, 0);
    if (!asked) return;
    alarm(0);
    try {
        if (!gStore() && StandInHost::Current()->GetDialogs().CanAsk()) { // its user stays
            gSince = 0;
            return;
        }
    } catch (const std::exception& error) {
        PrintError(error.what());
    }
    std::fflush(nullptr);
    std::signal(asked, SIG_DFL);
    std::raise(asked);
}

// Lua allows for hooks from signal handlers. What doesn't notice in time, such as a busy coroutine, ends without.
static void Ask(int asked) {
    constexpr unsigned kPatience = 10; // seconds
    const std::time_t now = std::time(nullptr), since = gSince;
    if (since) { // a terminal that closes sends two at once: nobody means the second one
        if (now - since > 1) std::signal(asked, SIG_DFL), std::raise(asked);
        return;
    }
    gSince = now;
    gAsked = asked;
    alarm(kPatience);
    const auto stop = [](lua_State* lua, lua_Debug*) {
        lua_sethook(lua, nullptr, 0, 0);
        EndWhenAsked();
    };
    lua_sethook(gProgram, stop, LUA_MASKCALL | LUA_MASKRET | LUA_MASKLINE | LUA_MASKCOUNT, 1);
}

void PrepareForEnd(Language& language, std::function<bool()> store) {
    gStore = std::move(store);
    gProgram = language.State();
    for (const int asked : {SIGTERM, SIGHUP, SIGINT}) {
        struct sigaction action {
        }, before{};
        action.sa_handler = Ask;
        sigaction(asked, &action, &before);
        if (before.sa_handler == SIG_IGN) std::signal(asked, SIG_IGN); // as nohup has it
    }

    lua_getglobal(gProgram, "os");
    lua_getfield(gProgram, -1, "exit");
    const lua_CFunction end = lua_tocfunction(gProgram, -1);
    lua_pop(gProgram, 2);
    language.Define("os.exit", [end](lua_State* lua, int) {
        if (gStore()) return end(lua);
        if (HasPerson()) return 0; // he was asked
        throw ProgramError("what a form shows could not be stored");
    });
}

} // namespace host
