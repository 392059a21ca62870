/*
 * Loads a plug-in through its single entry point and turns the routines that it describes into
 * functions of the host's language. Each call builds a frame with one slot for the result and one
 * for each parameter, fills the slots from Lua, hands their addresses to the plug-in and pushes
 * what comes out. A kind letter decides how a slot is read, addressed, pushed and released, so
 * those four places must agree on it. The plug-in's own state hangs on one pointer that goes along
 * with every call.
 */
#include "Host/PlugIn.h"

#include "Platform/Bytes.h"
#include "Platform/Memory.h"

#include <algorithm>
#include <dlfcn.h>

namespace host {

static QoPackexEntry Load(const std::string& path) {
    // All symbols are resolved now, so a missing one fails here with a message and not in the
    // middle of a call.
    void* library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
    void* entry = library ? dlsym(library, "QoPackex") : nullptr;
    if (!entry) throw ProgramError(dlerror());
    return reinterpret_cast<QoPackexEntry>(entry);
}

PlugIn::PlugIn(StandInHost& host, const std::string& path) : PlugIn(host, Load(path)) {}

PlugIn::PlugIn(StandInHost& host, QoPackexEntry entry) : fHost(host), fEntry(entry) {
    fEntry(kQoStart, &host.StartBlock(), &fPackage, nullptr);
    if (!fPackage) {
        // The destructor doesn't run when this constructor throws, so the plug-in is told about
        // the end here.
        fEntry(kQoEnd, nullptr, &fPackage, nullptr);
        throw ProgramError("the plug-in refuses to start");
    }
    DefineRoutines();
}

PlugIn::~PlugIn() {
    // Processes may still be inside the plug-in, so they end before it does.
    fHost.GetProcesses().EndAll();
    fEntry(kQoEnd, nullptr, &fPackage, nullptr);
}

// ---- What the plug-in describes ----

// "a>lt=r": an area and a text go in, a long comes out, the result is a real.
static void ReadSignature(const std::string& signature, auto& routine) {
    bool in = true, out = false;
    for (size_t i = 0; i < signature.size(); i++) {
        const char letter = signature[i];
        if (letter == '=' && i + 1 < signature.size()) {
            routine.result = signature[i + 1];
            return;
        }
        // A mark holds for the one letter after it: in "a>lt", only the long comes out, and the
        // text goes in again. "&l" goes in and comes out.
        if (letter == '>' || letter == '&') {
            in = letter == '&';
            out = true;
            continue;
        }
        routine.parameters.push_back({in, out, letter});
        in = true;
        out = false;
    }
}

void PlugIn::DefineRoutines() {
    constexpr uint32_t kDescription = 0x51424E58 /* QBNX */, kTexts = 0x53545223 /* STR# */;
    constexpr size_t kBasePlace = 8, kSignaturesPlace = 10;
    platform::ResourceMap* resources = fHost.GetPlugInResources();
    const auto descriptions = resources ? resources->OfType(kDescription) : std::vector<platform::Resource*>();
    if (descriptions.empty() || descriptions[0]->data.size() < kSignaturesPlace) return;
    const std::string_view description = descriptions[0]->data;
    const platform::Resource* names = resources->Find(kTexts, platform::GetI16(description.data() + kBasePlace));
    if (!names) return;

    const std::vector<std::string> routines = ReadTexts(names->data);
    std::vector<std::string> signatures = ReadTexts(description.substr(kSignaturesPlace));
    // A routine without a signature gets an empty one: no parameters and no result.
    signatures.resize(routines.size());
    for (size_t i = 0; i < routines.size(); i++) {
        Routine routine;
        routine.name = routines[i];
        // Selectors are places in the list of names, from 1. The entries skipped below count too,
        // or all later routines would be called by the wrong number.
        const auto selector = int32_t(i) + 1;
        if (routine.name.starts_with('_')) fAreaRoutine = selector;
        if (routine.name == "-" || routine.name.starts_with('_')) continue;
        ReadSignature(signatures[i], routine);
        // The routine is copied into the function because the local one ends with this turn of the
        // loop. The function also holds this object and can be called only as long as it lives.
        fHost.GetLanguage().Define(routine.name, [this, selector, routine](lua_State* lua, int given) {
            return Call(selector, routine, lua, given);
        });
    }
}

// ---- Calls ----

// Where a parameter or a result lies; its kind says which field counts.
struct PlugIn::Slot {
    int16_t integer = 0;
    int32_t number = 0; // long, area, picture, handle
    double real = 0;
    HostText text;
    HostDate date;
    HostValue value;

    // Without a result the kind is 0, which leads to the number, so the plug-in gets a valid
    // address even then.
    void* Address(char kind) {
        switch (kind) {
        case 'i': return &integer;
        case 'r': return &real;
        case 't': return &text;
        case 'd': return &date;
        case 'v':
        case 's':
        case 'g': return &value;
        default: return &number;
        }
    }
};

static HostValue NewGrid() {
    constexpr int32_t kRows = 3, kColumns = 10;
    // Sizes leave out element 0, but memory is needed for it: 4 values for 3 rows, and 11 integers
    // for 10 columns.
    HostValue grid{.type = kHostArrays, .handle = platform::NewHandle((kRows + 1) * sizeof(HostValue)), .size = kRows};
    auto* rows = reinterpret_cast<HostValue*>(platform::HandleData(grid.handle));
    rows[0] = {};
    for (int32_t i = 1; i <= kRows; i++)
        rows[i] = {.type = kHostIntegerArray,
                   .handle = platform::NewHandle((kColumns + 1) * sizeof(int16_t)),
                   .size = kColumns};
    return grid;
}

// One call: the result's slot, then those of the parameters. Everything is given back, whatever happens on the way.
struct PlugIn::Frame {
    Frame(PlugIn& plugIn, const Routine& routine)
        : plugIn(plugIn), routine(routine), slots(routine.parameters.size() + 1) {}
    Frame(const Frame&) = delete;
    Frame& operator=(const Frame&) = delete;
    // This also runs when reading an argument has failed, so Release meets slots that were never
    // filled. What the plug-in has left in a slot is given back here too.
    ~Frame() {
        for (size_t i = 0; i < slots.size(); i++)
            plugIn.Release(i ? routine.parameters[i - 1].kind : routine.result, slots[i]);
    }

    void ReadArgument(lua_State* lua, int index, char kind, Slot& slot);
    std::vector<void*> ReadArguments(lua_State* lua);
    int PushResults(lua_State* lua);

    PlugIn& plugIn;
    const Routine& routine;
    std::vector<Slot> slots;
};

void PlugIn::Frame::ReadArgument(lua_State* lua, int index, char kind, Slot& slot) {
    try {
        plugIn.Read(lua, index, kind, slot);
    } catch (const ProgramError& error) {
        // The index counts the values that the program gave, not the parameters: in "a>lt", the
        // text is parameter 3 but value 2.
        throw ProgramError(routine.name + ", value " + std::to_string(index) + ": " + error.what());
    }
}

std::vector<void*> PlugIn::Frame::ReadArguments(lua_State* lua) {
    std::vector<void*> addresses;
    int next = 1;
    for (size_t i = 0; i < routine.parameters.size(); i++) {
        const Parameter& parameter = routine.parameters[i];
        Slot& slot = slots[i + 1];
        // Only what goes in uses up a value from Lua. The three kinds below need a type, or a
        // whole grid, before the plug-in can fill them; the others start out as zero or empty.
        if (parameter.in)
            ReadArgument(lua, next++, parameter.kind, slot);
        else if (parameter.kind == 's')
            slot.value.type = kHostTextArray;
        else if (parameter.kind == 'v')
            slot.value.type = kHostPointer;
        else if (parameter.kind == 'g')
            slot.value = NewGrid();
        addresses.push_back(slot.Address(parameter.kind));
    }
    return addresses;
}

int PlugIn::Frame::PushResults(lua_State* lua) {
    luaL_checkstack(lua, int(slots.size()) + 10, nullptr);
    const int before = lua_gettop(lua);
    if (routine.result) plugIn.Push(lua, routine.result, slots[0]);
    for (size_t i = 0; i < routine.parameters.size(); i++)
        if (routine.parameters[i].out) plugIn.Push(lua, routine.parameters[i].kind, slots[i + 1]);
    return lua_gettop(lua) - before;
}

int PlugIn::Call(int32_t selector, const Routine& routine, lua_State* lua, int given) {
    const auto expected = std::ranges::count_if(routine.parameters, &Parameter::in);
    if (given != expected)
        throw ProgramError(routine.name + " takes " + std::to_string(expected) + " values, not " +
                           std::to_string(given));
    // The frame comes before the first argument is read, so whatever is thrown from here on
    // releases the slots. Its slots must not grow after ReadArguments, since the plug-in gets
    // pointers into them.
    Frame frame(*this, routine);
    std::vector<void*> addresses = frame.ReadArguments(lua);
    fEntry(selector, addresses.data(), &fPackage, frame.slots[0].Address(routine.result));
    return frame.PushResults(lua);
}

static lua_Integer ReadNumber(lua_State* lua, int index, lua_Integer least, lua_Integer most,
                              const char* expected = "whole number") {
    // Booleans count as 0 and 1. Lua also converts 7.0 and "7" to 7, but refuses 2.5, and then the
    // message shows the number itself and not its type.
    if (lua_isboolean(lua, index)) return lua_toboolean(lua, index);
    int isNumber = 0;
    const lua_Integer number = lua_tointegerx(lua, index, &isNumber);
    if (!isNumber) {
        const bool isFraction = lua_type(lua, index) == LUA_TNUMBER;
        throw ProgramError(std::string(expected) + " expected, got " +
                           (isFraction ? ReadBytes(lua, index) : luaL_typename(lua, index)));
    }
    if (number < least || number > most) throw ProgramError("number out of range: " + std::to_string(number));
    return number;
}

// Of a text, or of a BLOB as the fields of records have them.
static std::string ReadData(lua_State* lua, int index) {
    if (!lua_istable(lua, index)) return ReadBytes(lua, index);
    // The index must count from the bottom of the stack, because the key pushed here would shift
    // one that counts from the top.
    lua_pushstring(lua, "blob");
    lua_rawget(lua, index);
    std::string bytes = ReadBytes(lua, -1);
    lua_pop(lua, 1);
    return bytes;
}

void PlugIn::Read(lua_State* lua, int index, char kind, Slot& slot) {
    Values& values = fHost.GetValues();
    switch (kind) {
    case 'i': slot.integer = int16_t(ReadNumber(lua, index, INT16_MIN, INT16_MAX)); break;
    case 'a': slot.number = int32_t(ReadNumber(lua, index, INT32_MIN, INT32_MAX, "area")); break;
    case 'l': slot.number = int32_t(ReadNumber(lua, index, INT32_MIN, INT32_MAX)); break;
    case 'r': slot.real = ReadReal(lua, index); break;
    case 't': slot.text = values.NewText(ReadText(lua, index)); break;
    case 'h': {
        const std::string bytes = ReadData(lua, index);
        slot.number = platform::NewHandle(bytes.data(), bytes.size());
        break;
    }
    case 'p':
    case 'b':
        // A picture from an earlier routine fits both kinds. Otherwise 'b' takes raw bytes, while
        // 'p' takes nil, which leaves the number 0.
        if (Picture picture = ReadPicture(lua, index))
            slot.number = values.NewPicture(std::move(picture));
        else if (kind == 'b')
            slot.number = values.NewPicture(std::make_shared<std::string>(ReadData(lua, index)));
        else if (!lua_isnil(lua, index))
            throw ProgramError(std::string("picture expected, got ") + luaL_typename(lua, index));
        break;
    default: {
        // Both fields are set, as the kind decides later which one the plug-in sees. The value
        // stays in the slot in any case, so that Release finds what was made for it.
        const HostValue value = ReadValue(lua, index, values);
        slot.value = value;
        slot.date = value.date;
    }
    }
}

void PlugIn::Push(lua_State* lua, char kind, Slot& slot) {
    Values& values = fHost.GetValues();
    switch (kind) {
    case 'i': return lua_pushinteger(lua, slot.integer);
    case 'r': return lua_pushnumber(lua, slot.real);
    case 't': return PushText(lua, View(slot.text));
    case 'd': return PushValue(lua, {.type = kHostDate, .date = slot.date}, values);
    case 'p':
    case 'b': return PushPicture(lua, values.FindPicture(slot.number));
    case 'h':
        // No handle is nil, but an empty one is an empty string. Lua copies the bytes, so the
        // handle can go right after the call.
        if (!slot.number) return lua_pushnil(lua);
        lua_pushlstring(lua, reinterpret_cast<const char*>(platform::HandleData(slot.number)),
                        platform::HandleSize(slot.number));
        return;
    case 'v':
    case 's':
    case 'g': return PushValue(lua, slot.value, values);
    default: return lua_pushinteger(lua, slot.number);
    }
}

void PlugIn::Release(char kind, Slot& slot) {
    Values& values = fHost.GetValues();
    values.Release(slot.text);
    values.Release(slot.value);
    // The same field holds longs and areas, so only the kind tells whether there is something to
    // dispose of. Text and value are released for every kind.
    if (kind == 'h') platform::DisposeHandle(slot.number);
    if (kind == 'p' || kind == 'b') values.ReleasePicture(slot.number);
}

} // namespace host
