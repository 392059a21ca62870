// Values of Lua programs as the ones that a plug-in understands, and back.
//
//   nil, true, 7, 2.5, "text"             undefined, boolean, long, real, text in UTF-8
//   {day=5, month=3, year=2026}           date
//   {hour=14, minute=5, second=9}         time
//   {blob="bytes"}                        BLOB
//   {1, 2, 3, current=2}                  array of longs, reals, booleans, texts, dates or pictures; [0] counts too
//   a picture                             as some routine answered it
//
// Everything else has no such value. Whole numbers that a long can't hold become reals.
#pragma once

#include "Host/Values.h"

#include <lua.hpp>
#include <stdexcept>

namespace host {

// What a program of the host's language did wrong, as its author reads it.
class ProgramError : public std::runtime_error {
    using std::runtime_error::runtime_error;
};

void PushText(lua_State* lua, std::u16string_view text);
void PushPicture(lua_State* lua, Picture picture);
void PushValue(lua_State* lua, const HostValue& value, Values& values);

// Each throws a ProgramError for other values. Lua's own checks would jump over destructors.
std::string ReadBytes(lua_State* lua, int index); // of a text or a number
std::u16string ReadText(lua_State* lua, int index);
double ReadReal(lua_State* lua, int index);
HostValue ReadBlob(lua_State* lua, int index);                  // the bytes of a text
Picture ReadPicture(lua_State* lua, int index);                 // null for everything else
HostValue ReadValue(lua_State* lua, int index, Values& values); // the caller releases it

} // namespace host
