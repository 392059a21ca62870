// The host's forms as programs reach them.
#include "Host/Forms.h"
#include "Host/Scripts.h"
#include "Host/Tables.h"
#include "Platform/text/Unicode.h"

#include <algorithm>

namespace host {

using platform::Event;

// Clamping comes before the cast, since a double outside the range of int32_t has no defined
// conversion: 5e9 becomes 1000000. Fractions are cut, so 10.9 gives 10.
static int32_t ReadPoint(lua_State* lua, int index) {
    constexpr double kFurthest = 1e6;
    return int32_t(std::clamp(ReadReal(lua, index), -kFurthest, kFurthest));
}

// Takes x at index and y at index + 1, counted from the window's upper left corner. With the
// window at {300, 200}, the arguments 10, 20 become {310, 220}.
static platform::Point OnDesktop(const Form& form, lua_State* lua, int index) {
    const platform::Rect& bounds = form.GetWindow().GetBounds();
    return {bounds.left + ReadPoint(lua, index), bounds.top + ReadPoint(lua, index + 1)};
}

// Expects the table on top of the stack and leaves it there: each side is popped before the next
// is read, so -1 is the table again.
static QoRect ReadRect(lua_State* lua) {
    int32_t sides[4];
    for (int i = 0; i < 4; i++) {
        lua_rawgeti(lua, -1, i + 1);
        sides[i] = int32_t(lua_tointeger(lua, -1));
        lua_pop(lua, 1);
    }
    // A missing side reads as 0, so {10, 20} is refused as well: its right side, 0, isn't beyond
    // 10.
    if (sides[2] <= sides[0] || sides[3] <= sides[1]) throw ProgramError("an area is {left, top, right, bottom}");
    return {sides[0], sides[1], sides[2], sides[3]};
}

// What is misspelled would be missing silently.
static void CheckNames(lua_State* lua, int index, const std::function<bool(const std::string&)>& isKnown,
                       const char* what) {
    // A form without fields has nil here, which passes. The index must count from the bottom of
    // the stack, because lua_next works with a key and a value on top.
    if (!lua_istable(lua, index)) return;
    for (lua_pushnil(lua); lua_next(lua, index); lua_pop(lua, 1))
        if (const std::string name = ReadBytes(lua, -2); !isKnown(name)) throw ProgramError(what + name);
}

static FormSetup ReadSetup(lua_State* lua) {
    if (!lua_istable(lua, 1)) throw ProgramError("a table that describes the form expected");
    static constexpr std::string_view kNames[] = {"title", "width", "height", "areas", "fields"};
    const auto isSetting = [](const auto& name) { return std::ranges::count(kNames, name) != 0; };
    CheckNames(lua, 1, isSetting, "a form has no ");
    for (const char* name : {"areas", "fields"}) {
        if (const int type = lua_getfield(lua, 1, name); type != LUA_TNIL && type != LUA_TTABLE)
            throw ProgramError(std::string(name) + " are a table, got " + lua_typename(lua, type));
        lua_pop(lua, 1);
    }
    FormSetup setup;
    // What is read from here on stays on the stack until the caller cuts it back, so the index of
    // fields is asked for, not assumed. The areas land right above it, at fields + 1.
    if (lua_getfield(lua, 1, "title") != LUA_TNIL) setup.title = ReadText(lua, -1);
    if (lua_getfield(lua, 1, "width") != LUA_TNIL) setup.width = std::clamp(ReadPoint(lua, -1), 50, 8000);
    if (lua_getfield(lua, 1, "height") != LUA_TNIL) setup.height = std::clamp(ReadPoint(lua, -1), 50, 8000);
    lua_getfield(lua, 1, "fields");
    const int fields = lua_gettop(lua);
    if (lua_getfield(lua, 1, "areas") == LUA_TTABLE) {
        for (lua_pushnil(lua); lua_next(lua, fields + 1); lua_pop(lua, 1)) {
            FormSetup::Object& object = setup.areas.emplace_back(FormSetup::Object{ReadBytes(lua, -2), ReadRect(lua)});
            if (!lua_istable(lua, fields)) continue;
            if (lua_getfield(lua, fields, object.name.c_str()) != LUA_TNIL) object.field = ReadBytes(lua, -1);
            if (!object.field.empty() && object.field.find('.') == std::string::npos)
                throw ProgramError("a field is \"Table.Field\", got " + object.field);
            // Takes off the field's name only. The area's rectangle goes with the loop's own pop,
            // which must leave the key on top for lua_next.
            lua_pop(lua, 1);
        }
    }
    const auto isArea = [&](const auto& name) {
        return std::ranges::count(setup.areas, name, &FormSetup::Object::name);
    };
    // Has to follow the loop, as it compares with the areas gathered there: a field for "note"
    // without an area "note" is an error.
    CheckNames(lua, fields, isArea, "the form has no area ");
    // Tab goes through them as they are read.
    std::ranges::sort(setup.areas, {},
                      [](const auto& object) { return std::pair(object.bounds.top, object.bounds.left); });
    return setup;
}

void Forms::DefineFunctions() {
    Language& language = fHost.GetLanguage();
    // The table is its own __index, so a form's object finds its methods here. It has to exist
    // before DefineInput and DefineMethods add them.
    language.Run("host.Form = {} host.Form.__index = host.Form", "forms");
    language.Define("host.form", [this](lua_State* lua, int) {
        const int32_t number = Open(ReadSetup(lua));
        // Drops what ReadSetup has left, so that the new object comes to lie at 2 and the areas at
        // 3.
        lua_settop(lua, 1);
        lua_newtable(lua);
        lua_pushinteger(lua, number);
        lua_setfield(lua, -2, "number");
        lua_getfield(lua, 1, "areas");
        // Without areas, slot 3 holds nil and the loop ends before lua_next is called. The last
        // lua_settop clears what remains.
        for (lua_pushnil(lua); lua_istable(lua, 3) && lua_next(lua, 3); lua_pop(lua, 1)) {
            const std::string name = ReadBytes(lua, -2);
            lua_pushinteger(lua, Find(number).FindArea(name)->GetRef());
            lua_setfield(lua, 2, name.c_str());
        }
        lua_getglobal(lua, "host");
        lua_getfield(lua, -1, "Form");
        lua_setmetatable(lua, 2);
        lua_settop(lua, 2);
        return 1;
    });
    language.Define("host.idle", [this](lua_State* lua, int) {
        Work(std::clamp<lua_Integer>(lua_tointeger(lua, 1), 0, INT32_MAX));
        Sweep();
        return 0;
    });
    DefineInput();
    DefineMethods();
}

// Each is done with all that follows from it when it returns.
void Forms::DefineMethod(const char* name, std::function<int(lua_State*, Form&)> method) {
    fHost.GetLanguage().Define(std::string("host.Form.") + name, [this, method](lua_State* lua, int) {
        if (!lua_istable(lua, 1)) throw ProgramError("a form expected");
        lua_getfield(lua, 1, "number");
        const lua_Integer number = lua_tointeger(lua, -1);
        lua_pop(lua, 1);
        // Events that already wait may change or close forms, so they are handled before the
        // number is looked up.
        HandleWaiting();
        const int results = method(lua, Find(number));
        // Events that the method has posted take effect here, while its results already lie on the
        // stack.
        HandleWaiting();
        Sweep();
        return results;
    });
}

static void DragAcross(const Form& form, lua_State* lua) {
    constexpr int32_t kSteps = 8;
    const platform::Point from = OnDesktop(form, lua, 2), to = OnDesktop(form, lua, 4);
    const uint16_t modifiers = ReadModifiers(lua, 6);
    const auto post = [&](Event::Kind kind, platform::Point where) {
        Script().Post({.kind = kind, .where = where, .modifiers = modifiers});
    };
    post(Event::kMouseMoved, from);
    post(Event::kMouseDown, from);
    // Multiplying before dividing brings the last step exactly to the target: from x = 10 to 90
    // the moves go to 20, 30 and so on up to 90.
    for (int32_t i = 1; i <= kSteps; i++)
        post(Event::kMouseMoved, {from.x + (to.x - from.x) * i / kSteps, from.y + (to.y - from.y) * i / kSteps});
    post(Event::kMouseUp, to);
    ReleaseModifiers(to, modifiers);
}

// Whoever gives a form input brings it to the front first, unless a dialog keeps it waiting.
void Forms::DefineInput() {
    const auto define = [this](const char* name, void (*give)(lua_State*, const Form&)) {
        DefineMethod(name, [give, this](lua_State* lua, Form& form) {
            platform::Window& window = form.GetWindow();
            if (!window.IsActive() && platform::Desktop::Current().TakesInput(window)) window.BringToFront();
            // What coming to the front sets off is handled before the input is given, and points
            // are then worked out from the window's present bounds.
            HandleWaiting();
            give(lua, form);
            return 0;
        });
    };
    define("click", [](lua_State* lua, const Form& form) { ClickAt(OnDesktop(form, lua, 2), ReadModifiers(lua, 4)); });
    define("drag", [](lua_State* lua, const Form& form) { DragAcross(form, lua); });
    define("wheel", [](lua_State* lua, const Form& form) {
        Script().Post({.kind = Event::kWheel, .where = OnDesktop(form, lua, 2), .steps = ReadPoint(lua, 4)});
    });
    define("type", [](lua_State* lua, const Form&) { TypeText(ReadText(lua, 2)); });
    define("key", [](lua_State* lua, const Form&) { PressKey(ReadBytes(lua, 2), ReadModifiers(lua, 3)); });
}

void Forms::DefineMethods() {
    DefineMethod("drop", [this](lua_State* lua, Form& form) {
        Drop(form, OnDesktop(form, lua, 2), ReadBytes(lua, 4), lua_isnoneornil(lua, 5) ? "" : ReadBytes(lua, 5));
        return 0;
    });
    DefineMethod("snapshot", [this](lua_State* lua, Form& form) {
        constexpr int64_t kSettled = 12; // ticks, in which bars and drawing have caught up
        Work(kSettled);
        const std::string path = ReadBytes(lua, 2);
        if (!WritePNG(form.GetWindow().GetPort(), path)) throw ProgramError("can't write " + path);
        return 0;
    });
    // False means that a record didn't take its text or an area wouldn't close. The form then
    // stays open, and its user is back in it.
    DefineMethod("close", [](lua_State* lua, Form& form) {
        lua_pushboolean(lua, form.Close());
        return 1;
    });
}

} // namespace host
