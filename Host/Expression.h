// Expressions come with documents, from whoever wrote them. Each runs in a state of its own that ends with it: it can
// read the program's variables, which it has as far as it asks, and reckon with math, string and utf8, for a moment and
// in little memory. It changes nothing of the program's.
#pragma once

#include <chrono>
#include <clocale>
#include <cstdint>
#include <ctime>
#include <lua.hpp>
#include <memory>
#include <string>

namespace host {

// The time that all expressions have together, so that thousands of slow ones hold nothing up. It comes back while time
// passes, and begins anew with each record. Those that take but a moment run without it, too.
class ExpressionTime {
public:
    bool IsLeft(); // for a slow one
    void Use(std::clock_t time) { fLeft -= time; }

private:
    using Clock = std::chrono::steady_clock;

    std::clock_t fLeft = CLOCKS_PER_SEC; // of the processor
    Clock::time_point fFilled = Clock::now();
};

class Expression {
public:
    // Lua, or the name of a variable, whatever letters it has.
    Expression(const std::string& text, lua_State* program, ExpressionTime& time);
    Expression(const Expression&) = delete;
    Expression& operator=(const Expression&) = delete;

    lua_State* Result() const { return fLua.get(); } // on top: the value, or a text that says why there is none
    bool IsStopped() const { return fIsStopped; }    // it took too long, or too much memory

private:
    static void* Allocate(void* self, void* block, size_t size, size_t newSize);
    static void StopLate(lua_State* lua, lua_Debug*);
    static int ReadEntry(lua_State* lua);
    static int CountEntries(lua_State* lua);
    int FindTable(lua_State* lua, int index) const;
    void TakeValue(lua_State* lua);
    void Run(const std::string& text);
    void Complete();

    struct Closer {
        void operator()(lua_State* lua) const { lua_close(lua); }
        void operator()(locale_t locale) const { uselocale(locale); }
    };

    lua_State* fProgram;
    ExpressionTime& fTime;
    size_t fUsed = 0, fMost = SIZE_MAX; // memory in bytes
    std::clock_t fEnd = 0;
    bool fIsStopped = false;
    std::unique_ptr<lua_State, Closer> fLua;
    std::unique_ptr<std::remove_pointer_t<locale_t>, Closer> fLocale; // the program's, to return to
};

} // namespace host
