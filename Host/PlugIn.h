// The plug-in as the host's programs see it: every routine that it describes is a global function under its name. A
// call takes the parameters that go in, in order, one that also comes out included. It answers the result, when there
// is one, then what comes out. Bytes are strings; what the plug-in has none of (a picture, bytes) is nil.
#pragma once

#include "Host/StandInHost.h"

#include <string>
#include <vector>

namespace host {

class PlugIn {
public:
    // Both throw a ProgramError when the plug-in can't be loaded or refuses to start.
    PlugIn(StandInHost& host, const std::string& path);
    PlugIn(StandInHost& host, QoPackexEntry entry);
    ~PlugIn();
    PlugIn(const PlugIn&) = delete;
    PlugIn& operator=(const PlugIn&) = delete;

    // Tells the area that the block refers to, or has one made. There is one kind of areas.
    void SendAreaEvent(QoAreaBlock& block) { fEntry(fAreaRoutine, &block, &fPackage, nullptr); }

private:
    struct Parameter {
        bool in, out;
        char kind; // the letters are those of Resources/Commands.txt
    };
    struct Routine {
        std::string name;
        std::vector<Parameter> parameters;
        char result = 0;
    };
    struct Slot;
    struct Frame;

    void DefineRoutines();
    int Call(int32_t selector, const Routine& routine, lua_State* lua, int given);
    void Read(lua_State* lua, int index, char kind, Slot& slot);
    void Push(lua_State* lua, char kind, Slot& slot);
    void Release(char kind, Slot& slot);

    StandInHost& fHost;
    QoPackexEntry fEntry;
    void* fPackage = nullptr;
    int32_t fAreaRoutine = 1;
};

} // namespace host
