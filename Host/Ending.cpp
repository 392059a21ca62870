#include "Host/Ending.h"

#include "Host/StandInHost.h"

#include <csignal>
#include <cstdio>
#include <unistd.h>
#include <utility>

namespace host {

static std::function<bool()> gStore;
static lua_State* gProgram = nullptr;
static volatile std::sig_atomic_t gAsked = 0; // the signal

void EndWhenAsked() {
    const int asked = std::exchange(gAsked, 0);
    if (!asked) return;
    alarm(0);
    try {
        gStore();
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
        action.sa_flags = SA_RESETHAND;
        sigaction(asked, &action, &before);
        if (before.sa_handler == SIG_IGN) std::signal(asked, SIG_IGN); // as nohup has it
    }

    lua_getglobal(gProgram, "os");
    lua_getfield(gProgram, -1, "exit");
    const lua_CFunction end = lua_tocfunction(gProgram, -1);
    lua_pop(gProgram, 2);
    language.Define("os.exit", [end](lua_State* lua, int) {
        if (!gStore()) throw ProgramError("what a form shows could not be stored");
        return end(lua);
    });
}

} // namespace host
