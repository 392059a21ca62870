// Expressions come with documents, from whoever wrote them. Each runs in a state of its own that ends with it: it can
// read the program's variables and reckon with math, string and utf8, for a moment and in little memory. It changes
// nothing of the program's.
#pragma once

#include <cstdint>
#include <ctime>
#include <lua.hpp>
#include <memory>
#include <string>

namespace host {

class Expression {
public:
    // Lua, or the name of a variable, whatever letters it has.
    Expression(const std::string& text, lua_State* program);
    Expression(const Expression&) = delete;
    Expression& operator=(const Expression&) = delete;

    lua_State* Result() const { return fLua.get(); } // on top: the value, or a text that says why there is none

private:
    static void* Allocate(void* self, void* block, size_t size, size_t newSize);
    static void StopLate(lua_State* lua, lua_Debug*);
    static int ReadName(lua_State* lua);
    void CopyVariable(const std::string& name);
    void Run(const std::string& text);

    struct Closer {
        void operator()(lua_State* lua) const { lua_close(lua); }
    };

    lua_State* fProgram;
    size_t fUsed = 0, fMost = SIZE_MAX; // memory in bytes
    std::clock_t fEnd = 0;
    std::unique_ptr<lua_State, Closer> fLua;
};

} // namespace host
