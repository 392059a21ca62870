#include "Host/Printing.h"

#include "Platform/desktop/PrintJob.h"

#include <filesystem>

namespace host {

using platform::PrintChoices;
using platform::PrintDialog;

static lua_Integer Field(lua_State* lua, const char* name) {
    lua_getfield(lua, -1, name);
    const lua_Integer value = lua_tointeger(lua, -1);
    lua_pop(lua, 1);
    return std::clamp<lua_Integer>(value, INT32_MIN, INT32_MAX);
}

static bool Answer(Language& language, PrintDialog dialog, PrintChoices& choices) {
    const std::pair<const char*, int32_t&> numbers[] = {
        {"scale", choices.scale},         {"firstPage", choices.firstPage}, {"lastPage", choices.lastPage},
        {"pageCount", choices.pageCount}, {"copies", choices.copies},
    };
    const auto fill = [&](lua_State* lua) {
        lua_pushstring(lua, dialog == PrintDialog::kPrint ? "print" : "page");
        lua_setfield(lua, -2, "dialog");
        lua_pushinteger(lua, choices.paper);
        lua_setfield(lua, -2, "paper");
        lua_pushboolean(lua, choices.landscape);
        lua_setfield(lua, -2, "landscape");
        for (const auto& [name, value] : numbers) {
            lua_pushinteger(lua, value);
            lua_setfield(lua, -2, name);
        }
    };
    const auto read = [&](lua_State* lua) {
        choices.paper = int16_t(Field(lua, "paper"));
        lua_getfield(lua, -1, "landscape");
        choices.landscape = lua_toboolean(lua, -1);
        lua_pop(lua, 1);
        for (const auto& [name, value] : numbers) value = int32_t(Field(lua, name));
    };
    return language.Ask(fill, read);
}

Printing::Printing(Services& services, Values& values, Processes& processes, Language& language, bool hasPrinter)
    : fProcesses(processes) {
    services.Offer(kQoClaimPrinter, [this](QoCallExBlock& block) {
        while (Owner() && Owner() != fProcesses.Current()) fProcesses.Yield();
        block.param1 = Owner();
        fOwner = fProcesses.Current();
    });
    services.Offer(kQoGetPrinterOwner, [this](QoCallExBlock& block) { block.param1 = Owner(); });
    services.Offer(kQoEndPrinting, [this](QoCallExBlock&) { fOwner = 0; });
    services.Offer(kQoGetPrintSession, [](QoCallExBlock&) {}); // this host prints nothing of its own
    services.Offer(kQoBeforePrintDialog, [](QoCallExBlock&) {});

    services.Offer(kQoSetPrintDestination, [this](QoCallExBlock& block) {
        constexpr int32_t kToFile = 2;
        fNextFile = block.param1 == kToFile ? platform::FromOutsidePath(View(block.text)) : platform::FileRef();
        if (!fNextFile.IsSet()) block.error = -1;
    });
    services.Offer(kQoGetPrinting, [&, this, hasPrinter](QoCallExBlock& block) {
        const platform::FileRef file = std::exchange(fNextFile, {});
        const platform::FileRef& target = file.IsSet() ? file : fFile;
        if (target.IsSet() || hasPrinter)
            block.text = values.NewText(target.IsSet() ? platform::ToColonPath(target) : u"");
        else
            block.error = -1;
    });

    language.Define("host.printTo", [this](lua_State* lua, int) {
        fFile = lua_isnoneornil(lua, 1) ? platform::FileRef()
                                        : platform::FileRef(std::filesystem::absolute(ReadBytes(lua, 1)).string());
        return 0;
    });
    platform::AnswerPrintDialogs(
        [&](PrintDialog dialog, PrintChoices& choices) { return Answer(language, dialog, choices); });
}

Printing::~Printing() { platform::AnswerPrintDialogs({}); }

QoProcess Printing::Owner() const { return fOwner && fProcesses.Exists(fOwner) ? fOwner : 0; }

} // namespace host
