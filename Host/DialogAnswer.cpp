/*
 * Lets a Lua function use an open dialog, one action at a time, in a Lua thread of its own. Each
 * use that needs the form yields from kDialogTable with a name and arguments; Handle has Do carry
 * it out and leaves a success flag and the result on the thread's stack, where fWaiting counts
 * them for the next Resume. So the dialog can deal with an action between two calls of Next,
 * before the function sees what came of it. Once the function has ended, Next accepts or cancels
 * the form.
 */
#include "Host/DialogAnswer.h"

#include "Host/Scripts.h"
#include "Host/dialogs/FormFields.h"
#include "Host/dialogs/FormPictures.h"

#include <stdexcept>

namespace host {

// Every use of the dialog leaves the function for a moment; what comes back says whether it could be done.
constexpr const char* kDialogTable = R"(
    local answer, form = ...
    local function ask(...)
        local done, result = coroutine.yield(...)
        if not done then error(result, 3) end
        return result
    end
    local methods = {}
    for _, name in ipairs{"click", "items", "key", "snapshot", "type"} do
        methods[name] = function(_, ...) return (ask(name, ...)) end -- no tail call: errors tell the caller
    end
    return answer(setmetatable({}, {
        __index = function(_, name)
            if name == "form" then return form end
            return methods[name] or ask("get", name)
        end,
        __newindex = function(_, name, value) ask("set", name, value) end,
        __pairs = function() return next, ask("all") end,
    }))
)";

// Stacks the chunk, the answer function and the form's name on the new thread, in this order, and
// runs nothing yet: the first Next does that.
DialogAnswer::DialogAnswer(Language& language, FormWindow& form) : fLanguage(language), fForm(&form) {
    lua_State* lua = language.State();
    fLua = lua_newthread(lua);
    // The registry reference keeps the thread from being collected, as luaL_ref takes it off the
    // main stack and nothing else there holds it.
    fAnchor = luaL_ref(lua, LUA_REGISTRYINDEX);
    luaL_loadstring(fLua, kDialogTable);
    language.PushAnswer();
    lua_xmove(lua, fLua, 1); // the answer function
    lua_pushstring(fLua, form.GetName().c_str());
    // The chunk itself isn't counted: these are the two values it takes as its arguments, answer
    // and form.
    fWaiting = 2;
}

DialogAnswer::~DialogAnswer() {
    // Without a form, Handle answers each request with an error. The function thus gets to its
    // end, and can clean up, without touching a window that may be going away.
    fForm = nullptr;
    while (fState == kRunning && Resume(fWaiting)) fWaiting = Handle();
    // Only now may the thread be collected, as the loop above still ran on it.
    luaL_unref(fLua, LUA_REGISTRYINDEX, fAnchor);
}

// The arguments must be the topmost values on fLua. After a yield its stack holds just what was
// yielded, so Handle finds the name of the use at index 1. After the end, fState leaves kRunning
// and the thread isn't resumed again.
bool DialogAnswer::Resume(int arguments) {
    int results = 0;
    const int status = lua_resume(fLua, fLanguage.State(), arguments, &results);
    if (status == LUA_YIELD) return true;
    fState = kEnded;
    // luaL_tolstring also makes a text of an error value that is no string.
    if (status != LUA_OK) fLanguage.Report(luaL_tolstring(fLua, -1, nullptr));
    // -results is the first value returned: after "return false, 1" it is index -2. Only a real
    // false refuses; nil or no value at all accepts, and an error doesn't.
    fAccepts = status == LUA_OK && !(results && lua_isboolean(fLua, -results) && !lua_toboolean(fLua, -results));
    return false;
}

// What it does that the dialog has to deal with comes back as an action of the form.
bool DialogAnswer::Next() {
    if (fState == kGaveUp) return false;
    if (fState == kRunning && Resume(fWaiting)) {
        // The answer waits here until the next call, which gives the form time to deal with the
        // action first.
        fWaiting = Handle();
        return true;
    }
    // A dialog that isn't satisfied is cancelled, and the program hears of it.
    if (fState == kEnded && fAccepts) {
        // Accepting is tried once. If the form is still there at the next call, that one goes on
        // to cancel it.
        fAccepts = false;
        fForm->Finish(true);
        return true;
    }
    fState = kGaveUp;
    fForm->Finish(false);
    return true;
}

// Turns a request on the stack into its answer: true and the result, or false and a message, which
// the Lua side raises as an error at the line that used the dialog.
int DialogAnswer::Handle() {
    const std::string what = lua_tostring(fLua, 1);
    try {
        if (!fForm) throw std::runtime_error("the dialog is closed");
        // The arguments are counted before Do adds its values on top. For dialog.vWidth holding
        // 12, the stack goes from "get", "vWidth", 12 to "vWidth", 12 and then to true, 12, so 2
        // is returned.
        const int arguments = lua_gettop(fLua), values = Do(what);
        for (int i = 1; i < arguments; i++) lua_remove(fLua, 1);
        lua_pushboolean(fLua, true);
        lua_replace(fLua, 1); // in place of the last argument
        return values + 1;
    } catch (const std::exception& error) {
        // Drops the arguments along with whatever Do had pushed before it threw.
        lua_settop(fLua, 0);
        lua_pushboolean(fLua, false);
        lua_pushstring(fLua, error.what());
        return 2;
    }
}

FormObject& DialogAnswer::Named() { return fForm->At(lua_isstring(fLua, 2) ? lua_tostring(fLua, 2) : ""); }

// Takes a point relative to the window's top left corner. With bounds starting at 100, 50,
// click(12, 8) becomes 112, 58.
static platform::Point PointIn(const FormWindow& form, lua_State* lua) {
    const platform::Rect& bounds = form.GetWindow()->GetBounds();
    return {bounds.left + int32_t(lua_tointeger(lua, 2)), bounds.top + int32_t(lua_tointeger(lua, 3))};
}

// Each answers how many values it leaves on the stack, as the last ones.
int DialogAnswer::Get() {
    FormObject* object = fForm->Find(lua_tostring(fLua, 2));
    if (object) Push(*object);
    // For an unknown name there is no value, so the function reads nil instead of getting an
    // error.
    return object != nullptr;
}

// Fills a new table, so pairs goes over a copy that later changes don't reach. Objects without a
// name are left out, as is the root.
int DialogAnswer::GetAll() {
    lua_newtable(fLua);
    fForm->GetRoot().Visit([&](FormObject& object) {
        if (object.GetName().empty() || &object == &fForm->GetRoot()) return;
        Push(object);
        lua_setfield(fLua, -2, object.GetName().c_str());
    });
    return 1;
}

int DialogAnswer::GetItems() {
    const std::vector<FormItem>* items = Named().GetItems();
    if (!items) throw std::runtime_error("that is no list");
    lua_newtable(fLua);
    for (size_t i = 0; i < items->size(); i++) {
        PushText(fLua, (*items)[i].text);
        lua_rawseti(fLua, -2, lua_Integer(i) + 1);
    }
    return 1;
}

int DialogAnswer::Set() { return Change(Named()), 0; }
int DialogAnswer::Type() { return TypeText(ReadText(fLua, 2)), 0; }
// The qualifier is needed because the member hides the free function of the same name.
int DialogAnswer::PressKey() { return host::PressKey(ReadBytes(fLua, 2), ReadModifiers(fLua, 3)), 0; }

int DialogAnswer::Click() {
    // Asks for the type itself because lua_isnumber would also take a text such as "12", which is
    // a name here.
    if (lua_type(fLua, 2) == LUA_TNUMBER)
        ClickAt(PointIn(*fForm, fLua), ReadModifiers(fLua, 4));
    else
        fForm->Press(Named());
    return 0;
}

int DialogAnswer::DrawSnapshot() {
    // Draws first, so that the picture includes changes not yet on the port.
    fForm->DrawNow();
    const std::string path = ReadBytes(fLua, 2);
    if (!WritePNG(fForm->GetWindow()->GetPort(), path)) throw std::runtime_error("can't write " + path);
    return 0;
}

// The names have to match those that kDialogTable asks with; the lookup has no case for others.
int DialogAnswer::Do(std::string_view what) {
    static constexpr std::pair<std::string_view, int (DialogAnswer::*)()> kUses[] = {
        {"get", &DialogAnswer::Get},     {"set", &DialogAnswer::Set},
        {"all", &DialogAnswer::GetAll},  {"items", &DialogAnswer::GetItems},
        {"type", &DialogAnswer::Type},   {"key", &DialogAnswer::PressKey},
        {"click", &DialogAnswer::Click}, {"snapshot", &DialogAnswer::DrawSnapshot},
    };
    const auto use = std::ranges::find(kUses, what, [](const auto& each) { return each.first; });
    return (this->*use->second)();
}

// ---- Values ----

void DialogAnswer::Push(FormObject& object) {
    const std::string& kind = object.GetKind();
    if (kind == "check" || kind == "radio") {
        if (object.GetNumber() == 2)
            lua_pushstring(fLua, "mixed");
        else
            lua_pushboolean(fLua, object.GetNumber() != 0);
    } else if (kind == "tabs") {
        PushText(fLua, (*object.GetItems())[size_t(object.GetNumber()) - 1].text);
    } else if (auto* field = dynamic_cast<FormField*>(&object); field && field->IsNumber() && field->GetTypedNumber()) {
        const double number = *field->GetTypedNumber();
        // Whole numbers become Lua integers, so that 12 prints as 12 and not as 12.0.
        number == double(int64_t(number)) ? lua_pushinteger(fLua, int64_t(number)) : lua_pushnumber(fLua, number);
    } else if (const auto* picture = dynamic_cast<const FormPicture*>(&object)) {
        lua_pushboolean(fLua, picture->HasPicture());
    } else if (kind == "area" || kind == "line" || kind == "drawing") {
        lua_pushboolean(fLua, object.visible);
    } else {
        PushText(fLua, object.GetText());
    }
}

// The new value is at index 3, after "set" and the name. Changes go through the form's Change,
// which gets the actual step as a function.
void DialogAnswer::Change(FormObject& object) {
    std::vector<FormItem>* items = object.GetItems();
    const bool isNumber = lua_type(fLua, 3) == LUA_TNUMBER;
    auto* field = dynamic_cast<FormField*>(&object);
    if (object.GetKind() == "check" || object.GetKind() == "radio") {
        // lua_isstring is true for numbers as well, hence the second test. A text means mixed,
        // which is 2; otherwise Lua's idea of truth gives 0 or 1.
        const int32_t value = lua_isstring(fLua, 3) && !isNumber ? 2 : lua_toboolean(fLua, 3);
        if (value == 2 && !object.canBeMixed) throw std::runtime_error(object.GetName() + " can't be mixed");
        // Setting what it already holds is no press, so the form hears nothing of it.
        if (value == object.GetNumber()) return;
        return fForm->Change(object, [&] { object.SetNumber(value); });
    }
    // Comes before the lists, so a field is typed into even if it has items, too.
    if (field) {
        const std::u16string text = ReadText(fLua, 3);
        return fForm->Change(object, [&] { field->Type(text); });
    }
    if (!items) throw std::runtime_error(object.GetName() + " can't be changed");
    lua_Integer item = isNumber ? lua_tointeger(fLua, 3) : 0;
    if (!isNumber) {
        const std::u16string text = ReadText(fLua, 3);
        const auto found = std::ranges::find(*items, text, &FormItem::text);
        // Items count from 1: in a list of "Light" and "Dark", "Dark" is found at 0 + 1 and gives
        // 2. Of equal texts the first is taken; a later one can only be chosen by its number. -1
        // makes the check below throw.
        item = found == items->end() ? -1 : found - items->begin() + 1;
    }
    // 0 passes, as the number for no item.
    if (item < 0 || item > lua_Integer(items->size())) throw std::runtime_error(object.GetName() + " has no such item");
    fForm->Change(object, [&] { object.SetNumber(double(item)); });
}

} // namespace host
