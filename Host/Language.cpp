/*
 * Runs programs in Lua and lets a plug-in call their functions and reach their variables.
 * Processes have Lua threads of their own, which share the globals of fMain; State finds the one
 * to use, and RunDefined swaps it while a C++ function runs. A plug-in first asks for a method's
 * number by name, then RunMethod calls it by that number. Failures travel as ProgramError through
 * C++ and as Lua errors through Lua; those inside a plug-in's call wait in fMethodError until the
 * C++ function that led there returns.
 */
#include "Host/Language.h"

#include "Host/StandInHost.h"

#include "Platform/Memory.h"
#include "Platform/files/Files.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <filesystem>
#include <iostream>

namespace host {

Language::Language(Services& services, Values& values, Processes& processes)
    : fValues(values), fProcesses(processes), fMain(luaL_newstate()) {
    luaL_openlibs(fMain);
    // The process that constructs this uses the main state itself, which needs no anchor;
    // luaL_unref ignores LUA_NOREF.
    fThreads[processes.Current()] = {fMain, LUA_NOREF};
    lua_newtable(fMain);
    lua_setglobal(fMain, "variables");
    MakeHostTable();

    services.Offer(kQoFindMethod, [this](QoCallBlock& block) {
        const std::string name = platform::ToUTF8(block.text);
        const bool isMethod = PushMethod(State(), name);
        // PushMethod leaves a value on the stack whether or not it is a method.
        lua_pop(State(), 1);
        if (!isMethod) {
            // Where Lua knows it, the position of the calling program goes in front. A name is
            // told once, however often it is asked for.
            luaL_where(State(), 1);
            if (fMissing.insert(name).second)
                std::cerr << lua_tostring(State(), -1) << "there is no method " << ToTerminal(block.text) << '\n';
            lua_pop(State(), 1);
            return;
        }
        const auto found = std::ranges::find(fMethods, name);
        // The number is worked out before push_back, which may move the vector and make found
        // invalid. With two methods known, a new one gets 2 + 1 = 3. Names are only appended, so a
        // number given out stays good.
        block.param1 = int32_t(found - fMethods.begin()) + 1;
        if (found == fMethods.end()) fMethods.push_back(name);
    });
    OfferVariables(services);
    OfferVariableData(services);
}

// Closing the state runs the __gc of the functions that Define made, while the fields of this
// object still exist.
Language::~Language() { lua_close(fMain); }

// ---- Running programs ----

// Every process has a thread of the language, as it has a stack.
lua_State* Language::State() {
    const QoProcess process = fProcesses.Current();
    if (const auto found = fThreads.find(process); found != fThreads.end()) return found->second.lua;
    // A process seen for the first time is the occasion to forget those that ended; without its
    // anchor, a thread can be collected.
    std::erase_if(fThreads, [this](const auto& entry) {
        const bool ended = !fProcesses.Exists(entry.first);
        if (ended) luaL_unref(fMain, LUA_REGISTRYINDEX, entry.second.anchor);
        return ended;
    });
    // The new thread lies on the stack of fMain until luaL_ref moves it into the registry. Nothing
    // else keeps Lua from collecting it.
    lua_State* thread = lua_newthread(fMain);
    fThreads[process] = {thread, luaL_ref(fMain, LUA_REGISTRYINDEX)};
    return thread;
}

// Expects the function and its arguments on the stack. On failure lua_pcall has replaced them by
// one error value of any type; luaL_tolstring adds its text, so two are popped before the
// exception leaves.
void Language::Call(lua_State* lua, int arguments, int results) {
    if (lua_pcall(lua, arguments, results, 0) == LUA_OK) return;
    const std::string message = luaL_tolstring(lua, -1, nullptr);
    lua_pop(lua, 2);
    throw ProgramError(message);
}

static void CheckLoaded(lua_State* lua, int result) {
    if (result == LUA_OK) return;
    const std::string message = lua_tostring(lua, -1);
    lua_pop(lua, 1);
    throw ProgramError(message);
}

// Leaves the compiled program on the stack of the current thread, where the following Call takes
// it.
void Language::Load(const std::string& program, const std::string& name) {
    lua_State* lua = State();
    CheckLoaded(lua, luaL_loadbuffer(lua, program.data(), program.size(), name.c_str()));
}

void Language::RunFile(const std::string& path, const std::vector<std::string>& arguments) {
    lua_State* lua = State();
    lua_createtable(lua, int(arguments.size()), 1);
    lua_pushstring(lua, path.c_str());
    lua_rawseti(lua, -2, 0);
    for (size_t i = 0; i < arguments.size(); i++) {
        lua_pushstring(lua, arguments[i].c_str());
        lua_rawseti(lua, -2, lua_Integer(i) + 1);
    }
    lua_setglobal(lua, "arg");
    CheckLoaded(lua, luaL_loadfile(lua, path.c_str()));
    Call(lua, 0, 0);
}

void Language::Run(const std::string& program, const std::string& name) {
    // The "=" makes Lua show the name as it stands in messages, not as a piece of source text.
    Load(program, "=" + name);
    Call(State(), 0, 0);
}

std::string Language::Evaluate(const std::string& expression) {
    // An expression alone is no program in Lua; as a return statement it is one, and Call keeps
    // the first of its values.
    Load("return " + expression, "=expression");
    lua_State* lua = State();
    Call(lua, 0, 1);
    const std::string text = luaL_tolstring(lua, -1, nullptr);
    lua_pop(lua, 2);
    return text;
}

// ---- Functions in C++ ----

struct Language::Defined {
    // Lua owns the memory of this object and ends it through __gc; the Language is merely referred
    // to.
    Language* language;
    Function function;
};

// The number of results, or -1 with a message on the stack. All that needs a destructor has ended before Lua leaves the
// caller by a jump.
int Language::RunDefined(lua_State* lua) {
    auto& defined = *static_cast<Defined*>(lua_touserdata(lua, lua_upvalueindex(1)));
    Language& language = *defined.language;
    // A coroutine may be calling, so State has to answer that one during the call, not the thread
    // of the process. The reference holds while other processes add entries, as those of a
    // std::map don't move.
    lua_State*& running = language.fThreads[language.fProcesses.Current()].lua;
    lua_State* const outer = std::exchange(running, lua);
    const std::string before = language.TakeMethodError(); // by whoever called the one that calls this
    int results = -1;
    language.fCalls++;
    try {
        results = defined.function(lua, lua_gettop(lua));
    } catch (const std::exception& error) {
        luaL_where(lua, 1);
        lua_pushstring(lua, error.what());
        lua_concat(lua, 2);
    }
    language.fCalls--;
    running = outer;
    // What a method did wrong inside a plug-in's call takes precedence over results and over an
    // exception's message: lua_error raises the topmost value, whatever lies below. The error of
    // the outer call is back in its place by then.
    if (const std::string error = std::exchange(language.fMethodError, before); !error.empty()) {
        lua_pushstring(lua, error.c_str());
        return -1;
    }
    return results;
}

void Language::Define(const std::string& name, Function function) {
    new (lua_newuserdatauv(fMain, sizeof(Defined), 0)) Defined{this, std::move(function)};
    // The metatable is pushed in either case, but it is new, and lacks its __gc, just the first
    // time. Lua frees the memory without a destructor, so the std::function would otherwise keep
    // what it holds.
    if (luaL_newmetatable(fMain, "defined function")) {
        lua_pushcfunction(fMain, [](lua_State* lua) {
            static_cast<Defined*>(lua_touserdata(lua, 1))->~Defined();
            return 0;
        });
        lua_setfield(fMain, -2, "__gc");
    }
    lua_setmetatable(fMain, -2);
    const auto call = [](lua_State* lua) {
        const int results = RunDefined(lua);
        return results < 0 ? lua_error(lua) : results;
    };
    lua_pushcclosure(fMain, call, 1);

    const size_t dot = name.rfind('.');
    lua_pushglobaltable(fMain);
    // Walks to the table that gets the function, which must exist by then. For "host.readFile" the
    // dot is at 4: the first round takes "host", start becomes 5, and the loop ends. A name
    // without a dot stays with the globals.
    for (size_t start = 0; dot != std::string::npos && start < dot; start = name.find('.', start) + 1) {
        lua_getfield(fMain, -1, name.substr(start, name.find('.', start) - start).c_str());
        lua_remove(fMain, -2);
    }
    // The table was pushed above the function, but lua_setfield takes the value from the top.
    lua_insert(fMain, -2);
    lua_setfield(fMain, -2, name.c_str() + (dot == std::string::npos ? 0 : dot + 1));
    lua_pop(fMain, 1);
}

static platform::FileRef FileAt(lua_State* lua, int index) {
    return platform::FileRef(std::filesystem::absolute(ReadBytes(lua, index)).string());
}

static std::string Describe(platform::FileError error) {
    switch (error) {
    case platform::kFileNotFound: return "there is no such file or folder";
    case platform::kDiskFull: return "the disk is full";
    case platform::kPermission:
    case platform::kAccessDenied: return "that is not allowed";
    default: return "error " + std::to_string(error);
    }
}

void Language::MakeHostTable() {
    lua_newtable(fMain);
    lua_setglobal(fMain, "host");
    Define("host.readFile", [](lua_State* lua, int) {
        std::string bytes;
        if (const auto error = platform::ReadWholeFile(FileAt(lua, 1), bytes))
            throw ProgramError("can't read " + ReadBytes(lua, 1) + ": " + Describe(error));
        lua_pushlstring(lua, bytes.data(), bytes.size());
        return 1;
    });
    Define("host.writeFile", [](lua_State* lua, int) {
        // With exactly two places, the last is the second argument, or the "blob" field pushed
        // after it.
        lua_settop(lua, 2);
        if (lua_istable(lua, 2)) lua_getfield(lua, 2, "blob");
        const std::string bytes = ReadBytes(lua, -1);
        if (const auto error = platform::ReplaceFile(FileAt(lua, 1), bytes.data(), bytes.size()))
            throw ProgramError("can't write " + ReadBytes(lua, 1) + ": " + Describe(error));
        return 0;
    });
    Define("host.answer", [](lua_State* lua, int) {
        // A missing argument becomes nil here, so a call without one asks nobody either.
        lua_settop(lua, 1);
        if (!lua_isnil(lua, 1) && !lua_isfunction(lua, 1)) throw ProgramError("a function or nil expected");
        lua_setfield(lua, LUA_REGISTRYINDEX, "answer");
        return 0;
    });
}

bool Language::HasAnswer() {
    PushAnswer();
    const bool has = !lua_isnil(State(), -1);
    lua_pop(State(), 1);
    return has;
}

// ---- Methods ----

static int PushGlobal(lua_State* lua, const char* name) {
    // Raw access runs no metamethod of the globals, which could raise a Lua error where no
    // protected call would catch it.
    lua_pushglobaltable(lua);
    lua_pushstring(lua, name);
    const int type = lua_rawget(lua, -2);
    lua_remove(lua, -2);
    return type;
}

// Links of documents name methods, too. They reach what the program itself wrote: never the language's functions, the
// host's or the plug-in's, which are in C.
bool Language::PushMethod(lua_State* lua, const std::string& name) {
    return PushGlobal(lua, name.c_str()) == LUA_TFUNCTION && !lua_iscfunction(lua, -1);
}

// Runs what a plug-in asked for. The plug-in goes on whatever happens; the program hears of it when the plug-in
// returns.
bool Language::Guard(const std::function<void()>& action) {
    try {
        action();
        return true;
    } catch (const std::exception& error) {
        Report(error.what());
        return false;
    }
}

void Language::RunMethod(QoCallBlock& block) {
    if (block.param1 < 1 || size_t(block.param1) > fMethods.size()) {
        block.error = -1;
        return;
    }
    lua_State* lua = State();
    const std::string letter = std::exchange(fLetter, {}); // what it does is for others
    // Lua promises room for just 20 values, which many arguments would exceed.
    luaL_checkstack(lua, block.param2 + 10, nullptr);
    const int top = lua_gettop(lua);
    const bool done = Guard([&] {
        const std::string& name = fMethods[size_t(block.param1) - 1];
        if (!PushMethod(lua, name)) throw ProgramError("there is no method " + name);
        // Arguments stand in value[1] to value[param2]; value[0] takes the result, which is nil
        // for a method that returns nothing.
        for (int32_t i = 1; i <= block.param2; i++) PushValue(lua, block.value[i], fValues);
        Call(lua, block.param2, 1);
        block.value[0] = ReadValue(lua, -1, fValues);
    });
    // Drops the result, or whatever a failure left behind at any step.
    lua_settop(lua, top);
    fLetter = letter;
    block.error = done ? 0 : -1;
}

// ---- Variables ----

bool Language::SetVariable(const std::string& name, const HostValue& value) {
    lua_State* lua = State();
    const bool hasTable = PushGlobal(lua, "variables") == LUA_TTABLE;
    if (hasTable) {
        lua_pushlstring(lua, name.data(), name.size());
        // An undefined value is pushed as nil and so removes the variable.
        PushValue(lua, value, fValues);
        lua_rawset(lua, -3);
    }
    lua_pop(lua, 1);
    return hasTable;
}

void Language::OfferVariables(Services& services) {
    const auto get = [this](const std::string& prefix, QoCallBlock& block) {
        lua_State* lua = State();
        const std::string name = prefix + platform::ToUTF8(block.text);
        PushVariables(lua);
        lua_pushlstring(lua, name.data(), name.size());
        lua_rawget(lua, -2);
        if (!Guard([&] { *block.value = ReadValue(lua, -1, fValues); })) block.error = -1;
        lua_pop(lua, 2);
    };
    const auto set = [this](const std::string& prefix, QoCallBlock& block) {
        if (!SetVariable(prefix + platform::ToUTF8(block.text), *block.value)) block.error = -1;
    };
    services.Offer(kQoGetVariable, [=](QoCallBlock& block) { get("", block); });
    services.Offer(kQoGetInterprocessVariable, [=](QoCallBlock& block) { get("<>", block); });
    services.Offer(kQoSetVariable, [=](QoCallBlock& block) { set("", block); });
    services.Offer(kQoSetInterprocessVariable, [=](QoCallBlock& block) { set("<>", block); });
    services.Offer(kQoTranslateVariableName,
                   [](QoCallExBlock& block) { block.error = -1; }); // it is the same in documents
}

void Language::PushVariables(lua_State* lua) {
    // One table is pushed in either case. The substitute isn't stored as a global, so what is
    // written into it is lost; SetVariable therefore looks for the real one itself.
    if (PushGlobal(lua, "variables") == LUA_TTABLE) return;
    lua_pop(lua, 1);
    lua_newtable(lua);
}

std::string Language::Preview(const std::string& expression) {
    const Expression value(expression, State(), fExpressionTime);
    // The text is copied into the result before the Expression ends.
    return luaL_tolstring(value.Result(), -1, nullptr);
}

std::vector<std::string> Language::ListVariables() {
    lua_State* lua = State();
    std::vector<std::string> names;
    PushVariables(lua);
    // Asking for the type first matters: lua_tostring would turn a number used as key into a text
    // in place, and lua_next would lose its way.
    for (lua_pushnil(lua); lua_next(lua, -2); lua_pop(lua, 1))
        if (lua_type(lua, -2) == LUA_TSTRING) names.push_back(lua_tostring(lua, -2));
    lua_pop(lua, 1);
    std::ranges::sort(names);
    return names;
}

// Documents keep a variable or an expression as its text in UTF-8, whatever the machine.
void Language::OfferVariableData(Services& services) {
    const auto textOf = [](QoHandle data) {
        // The data have no ending zero, so the handle's size tells the length.
        return std::string(reinterpret_cast<const char*>(platform::HandleData(data)), platform::HandleSize(data));
    };
    services.Offer(kQoMakeVariableData, [](QoCallBlock& block) {
        const std::string name = platform::ToUTF8(View(block.textValue));
        block.handle = name.empty() ? 0 : platform::NewHandle(name.data(), name.size());
    });
    services.Offer(kQoCheckVariableName, [](QoCallBlock& block) { block.param1 = block.textValue.length > 0; });
    services.Offer(kQoGetVariableDataName, [=, this](QoCallBlock& block) {
        if (platform::IsHandle(block.handle))
            block.textValue = fValues.NewText(platform::ToUTF16(textOf(block.handle)));
        else
            block.error = -1;
    });
    services.Offer(kQoGetVariableDataValue, [=, this](QoCallExBlock& block) {
        if (!platform::IsHandle(block.handle)) {
            block.error = -1;
            return;
        }
        const Expression value(textOf(block.handle), State(), fExpressionTime);
        // Outside a letter, a stopped expression goes on below, and its message becomes the value
        // that the document shows.
        if (value.IsStopped() && !fLetter.empty()) {
            Report(fLetter + ": " + lua_tostring(value.Result(), -1));
            block.error = -1;
            return;
        }
        try {
            *block.value = ReadValue(value.Result(), -1, fValues);
        } catch (const ProgramError& error) {
            *block.value = {.type = kHostTextValue, .text = fValues.NewText(platform::ToUTF16(error.what()))};
        }
    });
    // Frees the text or other data that kQoGetVariableDataValue created for the value.
    services.Offer(kQoReleaseVariableDataValue, [this](QoCallExBlock& block) { fValues.Release(*block.value); });
    services.Offer(kQoSwapVariableData, [](QoCallExBlock&) {});
}

} // namespace host
