// The host's programming language: Lua. The global functions that a program writes are the host's methods, its table
// `variables` holds the host's variables (those between processes under "<>name"), and its table `host` has what the
// host itself offers:
//
//   host.readFile(path), host.writeFile(path, bytes)     bytes are a text or a BLOB; here a path that isn't full begins
//                             where the host was started, in the plug-in's commands at the folder of the program
//   host.idle(ticks)          lets that much time pass
//   host.answer(function)     is asked by each alert and dialog (see DialogAnswer.h and SystemDialogs.h);
//                             nil asks nobody
//   host.table(name)          the records of a table (see Tables.h)
//   host.form{...}            a window with areas of the plug-in (see Forms.h)
//   host.printTo(path)        where print jobs go (see Printing.h)
//
// Lua's own os.exit stores first what forms show of records. At a window, it ends as Ctrl+Q does, and returns when its
// user stays.
#pragma once

#include "Host/Expression.h"
#include "Host/LuaValues.h"
#include "Host/Processes.h"

#include <map>
#include <set>
#include <string>
#include <vector>

namespace host {

class Language {
public:
    Language(Services& services, Values& values, Processes& processes);
    ~Language();

    // Each throws a ProgramError that tells the file and line.
    void RunFile(const std::string& path, const std::vector<std::string>& arguments);
    void Run(const std::string& program, const std::string& name = "program");
    std::string Evaluate(const std::string& expression); // as text

    // What a document shows for a variable or an expression, or what is wrong with it.
    std::string Preview(const std::string& expression);
    std::vector<std::string> ListVariables();

    bool SetVariable(const std::string& name, const HostValue& value); // false without a table of variables

    void RenewExpressionTime() { fExpressionTime = {}; } // with each record
    // Whose letter is printed; empty: none. An expression that is stopped has no value then, and says so.
    void SetLetter(const std::string& record) { fLetter = record; }

    void RunMethod(QoCallBlock& block);

    // A function in C++, global or of a table ("host.idle"). It is given the number of its arguments and answers that
    // of its results; it may throw a ProgramError.
    using Function = std::function<int(lua_State*, int)>;
    void Define(const std::string& name, Function function);

    // For whatever runs programs in ways of its own.
    lua_State* State();                              // the one that runs in the current process
    static void PushVariables(lua_State* lua);       // their table
    bool IsCalledBack() const { return fCalls > 1; } // by something that a program has called
    bool HasAnswer();
    void PushAnswer() { lua_getfield(State(), LUA_REGISTRYINDEX, "answer"); }
    void Report(const std::string& error) {
        if (fMethodError.empty()) fMethodError = error;
    }

    // What a method did wrong while a plug-in ran it, which only knows that it failed.
    std::string TakeMethodError() { return std::exchange(fMethodError, {}); }

private:
    struct Defined;
    struct Thread {
        lua_State* lua;
        int anchor; // keeps it from being collected
    };

    void Load(const std::string& program, const std::string& name);
    static void Call(lua_State* lua, int arguments, int results);
    bool Guard(const std::function<void()>& action);
    static int RunDefined(lua_State* lua);
    void MakeHostTable();
    static bool PushMethod(lua_State* lua, const std::string& name); // whether it is one
    void OfferVariables(Services& services);
    void OfferVariableData(Services& services);

    Values& fValues;
    Processes& fProcesses;
    lua_State* fMain;
    std::map<QoProcess, Thread> fThreads;
    std::vector<std::string> fMethods; // by number, from 1
    std::set<std::string> fMissing;    // methods that were called in vain, and told
    std::string fMethodError;
    ExpressionTime fExpressionTime;
    std::string fLetter;
    int32_t fCalls = 0; // of functions in C++ that have not returned
};

} // namespace host
