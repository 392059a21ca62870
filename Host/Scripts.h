// A program as the user of the scripted desktop: what it clicks and types happens when events are next taken. At a real
// desktop a person gives the input, and whatever needs a program there throws a ProgramError.
#pragma once

#include "Host/LuaValues.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

namespace host {

platform::ScriptedDesktop& Script();

uint16_t ReadModifiers(lua_State* lua, int index); // "command shift"; platform::Modifier
void ClickAt(platform::Point onDesktop, uint16_t modifiers);
void TypeText(std::u16string_view text);
void ReleaseModifiers(platform::Point mouse, uint16_t modifiers); // when all that was done with them is over
void PressKey(const std::string& name, uint16_t modifiers);       // "return", "f1" or what it types

} // namespace host
