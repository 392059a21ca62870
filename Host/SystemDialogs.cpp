/*
 * Lets a Lua function answer the desktop's file and colour dialogs. While a SystemDialogs exists
 * and the desktop is a scripted one, each question is turned into a Lua table, which Ask passes to
 * the program's answer function. The function changes the table in place, and the values are then
 * read from it. Whatever happens in between, the Lua stack ends at the height it had.
 */
#include "Host/SystemDialogs.h"

#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "Platform/text/Unicode.h"

namespace host {

static platform::ScriptedDesktop* Scripted() {
    // Null on any other desktop, whose own dialogs are then left alone.
    return dynamic_cast<platform::ScriptedDesktop*>(&platform::Desktop::Current());
}

// Asks with the table on top of the stack, which stays there. False when the user cancels, or there is none.
static bool Ask(Language& language) {
    lua_State* lua = language.State();
    if (!language.HasAnswer()) return false;
    language.PushAnswer();
    // The call consumes its argument, so it gets a second reference and the table stays below for
    // the caller to read.
    lua_pushvalue(lua, -2);
    const bool isDone = lua_pcall(lua, 1, 1, 0) == LUA_OK;
    if (!isDone) language.Report(luaL_tolstring(lua, -1, nullptr));
    // Only false cancels. A function that returns nothing gives nil, which accepts.
    const bool isAccepted = isDone && !(lua_isboolean(lua, -1) && !lua_toboolean(lua, -1));
    // After an error there are two values to remove: the error itself and the text that
    // luaL_tolstring pushed.
    lua_pop(lua, isDone ? 1 : 2);
    return isAccepted;
}

static void SetText(lua_State* lua, const char* field, std::u16string_view text) {
    PushText(lua, text);
    lua_setfield(lua, -2, field);
}

static std::optional<platform::FileAnswer> ChooseFile(Language& language, const platform::FileQuestion& question) {
    lua_State* lua = language.State();
    // The question's table will be at top + 1, however much is pushed above it.
    const int top = lua_gettop(lua);
    lua_newtable(lua);
    SetText(lua, "form", u"File");
    SetText(lua, "message", question.message);
    SetText(lua, "name", question.name);
    lua_pushboolean(lua, question.saving);
    lua_setfield(lua, -2, "saving");
    // Lua counts from 1: type 0 is shown as 1, and an answer of 1 becomes 0 again below.
    lua_pushinteger(lua, lua_Integer(question.type) + 1);
    lua_setfield(lua, -2, "type");
    lua_newtable(lua);
    for (size_t i = 0; i < question.types.size(); i++) {
        PushText(lua, question.types[i].name);
        lua_rawseti(lua, -2, lua_Integer(i) + 1);
    }
    lua_setfield(lua, -2, "types");

    std::optional<platform::FileAnswer> answer;
    if (Ask(language) && lua_getfield(lua, top + 1, "path") == LUA_TSTRING) {
        const platform::FileRef file = platform::FromSystemPath(lua_tostring(lua, -1));
        lua_getfield(lua, top + 1, "type");
        const lua_Integer type = lua_tointeger(lua, -1);
        // A type that is missing, no number or out of range leaves the one that the question came
        // with.
        const bool isType = type >= 1 && size_t(type) <= question.types.size();
        if (file.IsSet()) answer = platform::FileAnswer{file, isType ? size_t(type) - 1 : question.type};
    }
    lua_settop(lua, top);
    return answer;
}

// Programs write colours as web pages do; packed ones have red in the lowest byte.
static uint32_t Swapped(uint32_t color) { return (color & 0xFF) << 16 | (color & 0xFF00) | (color >> 16 & 0xFF); }

static std::optional<uint32_t> PickColor(Language& language, uint32_t start) {
    lua_State* lua = language.State();
    const int top = lua_gettop(lua);
    lua_newtable(lua);
    SetText(lua, "form", u"Color");
    // For example, 0xCC6633 is shown to the program as 0x3366CC. Swapping again gives the first
    // number back, so one function serves both ways.
    lua_pushinteger(lua, Swapped(start));
    lua_setfield(lua, -2, "color");
    std::optional<uint32_t> answer;
    if (Ask(language)) {
        lua_getfield(lua, top + 1, "color");
        answer = Swapped(uint32_t(lua_tointeger(lua, -1)) & 0xFFFFFF);
    }
    lua_settop(lua, top);
    return answer;
}

SystemDialogs::SystemDialogs(Language& language) {
    platform::ScriptedDesktop* desktop = Scripted();
    if (!desktop) return;
    desktop->AnswerFiles([&](const platform::FileQuestion& question) { return ChooseFile(language, question); });
    desktop->AnswerColors([&](uint32_t start) { return PickColor(language, start); });
}

// The answers refer to the language, so they must be taken back before it ends.
SystemDialogs::~SystemDialogs() {
    platform::ScriptedDesktop* desktop = Scripted();
    if (!desktop) return;
    desktop->AnswerFiles(nullptr);
    desktop->AnswerColors(nullptr);
}

} // namespace host
