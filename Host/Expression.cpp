#include "Host/Expression.h"

#include "Host/Language.h"

#include <algorithm>
#include <cstdlib>
#include <cstring>
#include <new>
#include <utility>

namespace host {

struct Limits {
    size_t memory; // beside that of the variables
    std::clock_t time;
};
constexpr Limits kSlow = {1 << 20, CLOCKS_PER_SEC / 50};
constexpr Limits kOrdinary = {1 << 16, CLOCKS_PER_SEC / 5000};
constexpr int kNames = 1;         // the place of the program's variables among an expression's values
constexpr int kRoom = 10;         // on a stack, for whatever is done next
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
    if (!fLua || !lua_checkstack(program, kRoom)) throw std::bad_alloc();
    static const locale_t user = newlocale(LC_ALL_MASK, "", nullptr);
    fLocale.reset(uselocale(user)); // people read what it says
    const int top = lua_gettop(program);
    Language::PushVariables(program);
    TakeValue(Result());
    lua_getfield(Result(), kNames, text.c_str());
    if (lua_isnil(Result(), -1)) Run(text);
    Complete();
    lua_settop(program, top);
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

// Nothing that could be called.
static void CopyPlain(lua_State* from, int index, lua_State* to) {
    switch (lua_type(from, index)) {
    case LUA_TBOOLEAN: return lua_pushboolean(to, lua_toboolean(from, index));
    case LUA_TNUMBER:
        return lua_isinteger(from, index) ? lua_pushinteger(to, lua_tointeger(from, index))
                                          : lua_pushnumber(to, lua_tonumber(from, index));
    case LUA_TSTRING: {
        size_t length = 0;
        const char* const text = lua_tolstring(from, index, &length);
        lua_pushlstring(to, text, length);
        return;
    }
    case LUA_TUSERDATA: return PushPicture(to, ReadPicture(from, index));
    default: return lua_pushnil(to);
    }
}

// Takes what is on top of the program's stack. A table stays there, and is an empty one here that knows its place.
void Expression::TakeValue(lua_State* lua) {
    if (!lua_istable(fProgram, -1) || !lua_checkstack(fProgram, kRoom)) {
        CopyPlain(fProgram, -1, lua);
        return lua_pop(fProgram, 1);
    }
    lua_newtable(lua);
    lua_pushinteger(lua, lua_gettop(fProgram));
    lua_rawsetp(lua, -2, this);
    if (luaL_newmetatable(lua, "table of the program")) {
        static constexpr luaL_Reg events[] = {{"__index", ReadEntry}, {"__len", CountEntries}, {}};
        lua_pushlightuserdata(lua, this);
        luaL_setfuncs(lua, events, 1);
    }
    lua_setmetatable(lua, -2);
}

int Expression::FindTable(lua_State* lua, int index) const { // 0: it is the expression's own
    lua_rawgetp(lua, index, this);
    const auto place = int(lua_tointeger(lua, -1));
    lua_pop(lua, 1);
    return place;
}

int Expression::CountEntries(lua_State* lua) {
    const auto& expression = *static_cast<Expression*>(lua_touserdata(lua, lua_upvalueindex(1)));
    lua_pushinteger(lua, lua_Integer(lua_rawlen(expression.fProgram, expression.FindTable(lua, 1))));
    return 1;
}

// One that the expression asks for the first time and keeps in its table. Its memory is not the expression's fault.
int Expression::ReadEntry(lua_State* lua) {
    auto& expression = *static_cast<Expression*>(lua_touserdata(lua, lua_upvalueindex(1)));
    const size_t most = std::exchange(expression.fMost, SIZE_MAX), used = expression.fUsed;
    CopyPlain(lua, 2, expression.fProgram);
    lua_rawget(expression.fProgram, expression.FindTable(lua, 1));
    expression.TakeValue(lua);
    if (!lua_isnil(lua, -1)) {
        lua_pushvalue(lua, 2);
        lua_pushvalue(lua, -2);
        lua_rawset(lua, 1);
    }
    if (most != SIZE_MAX) expression.fMost = most + (expression.fUsed > used ? expression.fUsed - used : 0);
    return 1;
}

// An answer, such as a date, is read without asking.
void Expression::Complete() {
    lua_State* const lua = Result();
    const int table = lua_istable(lua, -1) ? FindTable(lua, -1) : 0;
    if (!table) return;
    for (lua_pushnil(fProgram); lua_next(fProgram, table); lua_pop(fProgram, 1)) {
        if (!lua_isstring(fProgram, -2)) continue; // a number is one, too
        CopyPlain(fProgram, -2, lua);
        lua_pushvalue(lua, -1);
        if (lua_rawget(lua, -3) == LUA_TNIL || lua_istable(lua, -1)) { // else it may have been changed
            lua_pop(lua, 1);
            CopyPlain(fProgram, -1, lua);
        }
        lua_rawset(lua, -3);
    }
}

// ---- Running ----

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

// Whoever writes 1,19 means 1.19, but for Lua these are two values. Where it takes one, it stops at the comma.
static bool IsList(lua_State* lua, const std::string& text) {
    if (text.find(',') == text.npos) return false; // as most of them
    const std::string program = "repeat until " + text;
    const bool isList = luaL_loadbufferx(lua, program.data(), program.size(), "=expression", "t") != LUA_OK &&
                        std::strstr(lua_tostring(lua, -1), "near ','");
    lua_pop(lua, 1);
    return isList;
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

    for (const char* name : {"math", "string", "utf8", "tonumber", "tostring"}) {
        lua_getglobal(lua, name);
        lua_setfield(lua, kNames, name);
    }

    const Limits limits = fTime.IsLeft() ? kSlow : kOrdinary;
    const std::clock_t start = std::clock();
    fEnd = start + limits.time;
    fMost = fUsed + limits.memory;
    lua_sethook(lua, StopLate, LUA_MASKCOUNT, kInstructions);
    const std::string program = "return " + text;
    const bool isRead = luaL_loadbufferx(lua, program.data(), program.size(), "=expression", "t") == LUA_OK;
    if (isRead) {
        lua_pushvalue(lua, kNames);
        lua_setupvalue(lua, -2, 1);
        const int place = lua_gettop(lua);
        const int status = lua_pcall(lua, 0, LUA_MULTRET, 0);
        fIsStopped = status == LUA_ERRMEM || (status != LUA_OK && std::clock() > fEnd);
        const bool isOneValue = status == LUA_OK && lua_gettop(lua) == place;
        lua_settop(lua, place);
        if (!isOneValue && IsList(lua, text)) { // to look at others, too, would double their time
            lua_pushliteral(lua, "a comma divides values: decimals have a point, as in 1.19");
            fIsStopped = false;
        }
    }
    lua_sethook(lua, nullptr, 0, 0);
    fTime.Use(std::clock() - start);
    fMost = SIZE_MAX;
}

} // namespace host
