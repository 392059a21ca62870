#include "Host/Expression.h"

#include "Host/Language.h"

#include <algorithm>
#include <cstdlib>
#include <new>
#include <utility>

namespace host {

struct Limits {
    size_t memory; // beside that of the variables
    std::clock_t time;
};
constexpr Limits kSlow = {1 << 20, CLOCKS_PER_SEC / 50};
constexpr Limits kOrdinary = {1 << 16, CLOCKS_PER_SEC / 5000};
constexpr int kInstructions = 10; // between two looks at the clock: one may work on a long text

bool ExpressionTime::IsLeft() {
    constexpr int kShare = 50; // one part of the time that passes comes back
    const Clock::time_point now = Clock::now();
    const double passed = std::chrono::duration<double>(now - std::exchange(fFilled, now)).count();
    fLeft = std::clock_t(std::min(double(CLOCKS_PER_SEC), double(fLeft) + passed * CLOCKS_PER_SEC / kShare));
    return fLeft >= kSlow.time;
}

Expression::Expression(const std::string& text, lua_State* program, ExpressionTime& time)
    : fProgram(program), fTime(time), fLua(lua_newstate(Allocate, this)) {
    if (!fLua || !lua_checkstack(program, 10)) throw std::bad_alloc();
    CopyVariable(text);
    if (lua_isnil(Result(), -1)) Run(text);
}

void* Expression::Allocate(void* self, void* block, size_t size, size_t newSize) {
    auto& expression = *static_cast<Expression*>(self);
    const size_t others = expression.fUsed - (block ? size : 0);
    if (newSize > size && others + newSize > expression.fMost) return nullptr;
    void* const moved = newSize ? std::realloc(block, newSize) : nullptr;
    if (newSize && !moved) return nullptr;
    if (!newSize) std::free(block);
    expression.fUsed = others + newSize;
    return moved;
}

// ---- Variables ----

// Plain values, and tables of them; nothing that could be called.
static void Copy(lua_State* from, lua_State* to, int depth) {
    constexpr int kDeepest = 4;
    switch (lua_type(from, -1)) {
    case LUA_TBOOLEAN: return lua_pushboolean(to, lua_toboolean(from, -1));
    case LUA_TNUMBER:
        return lua_isinteger(from, -1) ? lua_pushinteger(to, lua_tointeger(from, -1))
                                       : lua_pushnumber(to, lua_tonumber(from, -1));
    case LUA_TSTRING: {
        size_t length = 0;
        const char* const text = lua_tolstring(from, -1, &length);
        lua_pushlstring(to, text, length);
        return;
    }
    case LUA_TUSERDATA: return PushPicture(to, ReadPicture(from, -1));
    case LUA_TTABLE:
        if (depth == kDeepest || !lua_checkstack(from, 4) || !lua_checkstack(to, 4)) return lua_pushnil(to);
        lua_newtable(to);
        for (lua_pushnil(from); lua_next(from, -2); lua_pop(from, 1)) {
            if (lua_type(from, -2) != LUA_TSTRING && lua_type(from, -2) != LUA_TNUMBER) continue;
            lua_pushvalue(from, -2);
            Copy(from, to, depth + 1);
            lua_pop(from, 1);
            Copy(from, to, depth + 1);
            lua_rawset(to, -3);
        }
        return;
    default: return lua_pushnil(to);
    }
}

// Its memory is not the expression's fault.
void Expression::CopyVariable(const std::string& name) {
    const size_t most = std::exchange(fMost, SIZE_MAX), used = fUsed;
    Language::PushVariable(fProgram, name);
    Copy(fProgram, Result(), 0);
    lua_pop(fProgram, 1);
    if (most != SIZE_MAX) fMost = most + (fUsed > used ? fUsed - used : 0);
}

// ---- Running ----

// A name that the expression reads for the first time; it is kept among its own then.
int Expression::ReadName(lua_State* lua) {
    auto& expression = *static_cast<Expression*>(lua_touserdata(lua, lua_upvalueindex(1)));
    expression.CopyVariable(lua_type(lua, 2) == LUA_TSTRING ? lua_tostring(lua, 2) : "");
    lua_pushvalue(lua, 2);
    lua_pushvalue(lua, -2);
    lua_rawset(lua, 1);
    return 1;
}

void Expression::StopLate(lua_State* lua, lua_Debug*) {
    void* self = nullptr;
    lua_getallocf(lua, &self);
    if (std::clock() > static_cast<Expression*>(self)->fEnd) luaL_error(lua, "this takes too long");
}

// string.rep, which would go on for years with nothing to repeat.
static int Repeat(lua_State* lua) {
    size_t length = 0, between = 0;
    luaL_checklstring(lua, 1, &length);
    luaL_optlstring(lua, 3, "", &between);
    if (length + between == 0) return lua_pushliteral(lua, ""), 1;
    lua_pushvalue(lua, lua_upvalueindex(1));
    lua_insert(lua, 1);
    lua_call(lua, lua_gettop(lua) - 1, 1);
    return 1;
}

void Expression::Run(const std::string& text) {
    lua_State* const lua = Result();
    luaL_requiref(lua, "_G", luaopen_base, 1);
    luaL_requiref(lua, "math", luaopen_math, 1);
    luaL_requiref(lua, "utf8", luaopen_utf8, 1);
    luaL_requiref(lua, "string", luaopen_string, 1);
    for (const char* slow : {"find", "match", "gmatch", "gsub"}) { // a pattern may take forever in one instruction
        lua_pushnil(lua);
        lua_setfield(lua, -2, slow);
    }
    lua_getfield(lua, -1, "rep");
    lua_pushcclosure(lua, Repeat, 1);
    lua_setfield(lua, -2, "rep");

    lua_newtable(lua);
    for (const char* name : {"math", "string", "utf8", "tonumber", "tostring"}) {
        lua_getglobal(lua, name);
        lua_setfield(lua, -2, name);
    }
    lua_newtable(lua);
    lua_pushlightuserdata(lua, this);
    lua_pushcclosure(lua, ReadName, 1);
    lua_setfield(lua, -2, "__index");
    lua_setmetatable(lua, -2);
    const int names = lua_gettop(lua);

    const Limits limits = fTime.IsLeft() ? kSlow : kOrdinary;
    const std::clock_t start = std::clock();
    fEnd = start + limits.time;
    fMost = fUsed + limits.memory;
    lua_sethook(lua, StopLate, LUA_MASKCOUNT, kInstructions);
    const std::string program = "return " + text;
    if (luaL_loadbufferx(lua, program.data(), program.size(), "=expression", "t") == LUA_OK) {
        lua_pushvalue(lua, names);
        lua_setupvalue(lua, -2, 1);
        lua_pcall(lua, 0, 1, 0);
    }
    lua_sethook(lua, nullptr, 0, 0);
    fTime.Use(std::clock() - start);
    fMost = SIZE_MAX;
}

} // namespace host
