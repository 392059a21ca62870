/*
 * Converts between the HostValue that a plug-in deals with and values of Lua. PushValue and
 * ReadValue choose by type and leave dates, pictures, bytes and arrays to helpers. In Lua, a table
 * with "year" is a date, one with "blob" bytes and one with "hour" a time; other tables are read
 * as arrays, whose element 0 exists beside those counted by the size. What is pushed from a handle
 * is bounded by the handle's real size, while reading throws a ProgramError for what has no
 * counterpart, such as arrays of arrays, which can only be pushed.
 */
#include "Host/LuaValues.h"

#include "Platform/Memory.h"
#include "Platform/text/Unicode.h"

#include <algorithm>
#include <cstring>
#include <ctime>
#include <limits>
#include <span>

namespace host {

// ---- To Lua ----

void PushText(lua_State* lua, std::u16string_view text) {
    const std::string bytes = platform::ToUTF8(text);
    lua_pushlstring(lua, bytes.data(), bytes.size());
}

constexpr const char* kPictureType = "picture";

void PushPicture(lua_State* lua, Picture picture) {
    // A null picture becomes nil, so programs can test for it and ReadPicture gets null back.
    if (!picture) return lua_pushnil(lua);
    // The object lives in Lua's memory, which is freed without a destructor; the __gc below ends
    // it and so gives up its hold on the picture.
    new (lua_newuserdatauv(lua, sizeof(Picture), 0)) Picture(std::move(picture));
    if (luaL_newmetatable(lua, kPictureType)) {
        lua_pushcfunction(lua, [](lua_State* lua) {
            static_cast<Picture*>(lua_touserdata(lua, 1))->~Picture();
            return 0;
        });
        lua_setfield(lua, -2, "__gc");
    }
    lua_setmetatable(lua, -2);
}

static void PushBytes(lua_State* lua, QoHandle handle, size_t size) {
    lua_pushlstring(lua, reinterpret_cast<const char*>(platform::HandleData(handle)),
                    std::min(size, platform::HandleSize(handle)));
}

static void PushMacText(lua_State* lua, const uint8_t* bytes, size_t size) {
    PushText(lua, platform::FromMacRoman({reinterpret_cast<const char*>(bytes), size}));
}

static void PushFields(lua_State* lua, std::initializer_list<std::pair<const char*, int32_t>> fields) {
    lua_createtable(lua, 0, int(fields.size()));
    for (const auto& [name, number] : fields) {
        lua_pushinteger(lua, number);
        lua_setfield(lua, -2, name);
    }
}

static void PushDate(lua_State* lua, const HostDate& date) {
    PushFields(lua, {{"day", date.day}, {"month", date.month}, {"year", date.year}});
}

static void PushOldText(lua_State* lua, const HostOldText& text) {
    // A negative size counts as 0 before the cast, which would make it enormous.
    const size_t size = std::min(platform::HandleSize(text.handle), size_t(std::max(text.size, 0)));
    PushMacText(lua, platform::HandleData(text.handle), size);
}

// An array's elements, as far as the handle has them.
template <typename T, typename F>
static void PushElements(lua_State* lua, const HostValue& value, F push) {
    const auto* elements = reinterpret_cast<const T*>(platform::HandleData(value.handle));
    // A size of 3 means elements 0 to 3: a handle of 16 bytes with 4 bytes each gives min(16 / 4,
    // 3 + 1) = 4. A shorter handle gives fewer, and a negative size at most element 0.
    const size_t count = std::min(platform::HandleSize(value.handle) / sizeof(T), size_t(std::max(value.size, 0)) + 1);
    // Room for two more is for what lies outside the sequence: element 0 and the "current" that
    // PushValue may add.
    lua_createtable(lua, int(count), 2);
    for (size_t i = 0; i < count; i++) {
        push(elements[i]);
        lua_rawseti(lua, -2, lua_Integer(i));
    }
}

static void PushBooleans(lua_State* lua, const HostValue& value) {
    const uint8_t* bits = platform::HandleData(value.handle);
    // Counted in 64 bits, since the largest size plus one wouldn't fit into 32.
    const int64_t count = std::min<int64_t>(int64_t(platform::HandleSize(value.handle)) * 8, value.size + int64_t(1));
    lua_newtable(lua);
    for (int64_t i = 0; i < count; i++) {
        // The lowest bit comes first: element 10 is bit 2 of byte 1.
        lua_pushboolean(lua, bits[i / 8] >> i % 8 & 1);
        lua_rawseti(lua, -2, i);
    }
}

static void PushSlots(lua_State* lua, const HostValue& value) {
    const uint8_t* bytes = platform::HandleData(value.handle);
    const size_t size = platform::HandleSize(value.handle);
    int16_t slotSize = 0;
    // The handle starts with the size of a slot in two bytes. If it is too short even for that,
    // the size stays 0 and the table empty.
    if (size >= sizeof slotSize) std::memcpy(&slotSize, bytes, sizeof slotSize);
    // Slots begin at even distances: a size of 7 is rounded up to 8, and 8 stays 8.
    const size_t stride = (size_t(std::max<int16_t>(slotSize, 1)) + 1) & ~size_t(1);
    lua_newtable(lua);
    // Stops at the last slot that lies wholly within the handle, even if the array claims more.
    for (int64_t i = 0; slotSize > 0 && i <= value.size && sizeof slotSize + size_t(i + 1) * stride <= size; i++) {
        const uint8_t* slot = bytes + sizeof slotSize + size_t(i) * stride;
        // The first byte of a slot is the length of its text, so a slot of 7 holds at most 6
        // characters; a greater length would read into the next slot.
        PushMacText(lua, slot + 1, std::min<size_t>(slot[0], size_t(slotSize) - 1));
        lua_rawseti(lua, -2, i);
    }
}

static void PushArray(lua_State* lua, const HostValue& value, Values& values) {
    const auto number = [&](auto element) { lua_pushinteger(lua, element); };
    const auto real = [&](double element) { lua_pushnumber(lua, element); };
    switch (value.type) {
    case kHostRealArray: return PushElements<double>(lua, value, real);
    case kHostIntegerArray: return PushElements<int16_t>(lua, value, number);
    case kHostLongArray: return PushElements<int32_t>(lua, value, number);
    case kHostDateArray: return PushElements<HostDate>(lua, value, [&](const HostDate& date) { PushDate(lua, date); });
    case kHostTextArray:
        return PushElements<HostText>(lua, value, [&](const HostText& text) { PushText(lua, View(text)); });
    case kHostOldTextArray:
        return PushElements<HostOldText>(lua, value, [&](const HostOldText& text) { PushOldText(lua, text); });
    case kHostPictureArray:
        return PushElements<QoPicture>(lua, value,
                                       [&](QoPicture picture) { PushPicture(lua, values.FindPicture(picture)); });
    case kHostArrays:
        // Rows are values themselves and go through PushValue, which brings them back here as
        // arrays.
        return PushElements<HostValue>(lua, value, [&](const HostValue& row) { PushValue(lua, row, values); });
    case kHostBooleanArray: return PushBooleans(lua, value);
    case kHostStringArray: return PushSlots(lua, value);
    // This type is pushed from its size alone, as zeros, without a look at the handle.
    case kHostEmptyRealArray:
        lua_newtable(lua);
        for (int64_t i = 0; i <= value.size; i++) {
            lua_pushnumber(lua, 0);
            lua_rawseti(lua, -2, i);
        }
        return;
    default: lua_newtable(lua);
    }
}

void PushValue(lua_State* lua, const HostValue& value, Values& values) {
    switch (value.type) {
    case kHostUndefined: return lua_pushnil(lua);
    case kHostBoolean: return lua_pushboolean(lua, value.number != 0);
    case kHostInteger:
    case kHostLong: return lua_pushinteger(lua, value.number);
    case kHostReal:
    case kHostReal2: return lua_pushnumber(lua, value.real);
    case kHostDate: return PushDate(lua, value.date);
    case kHostTime:
        // 3725 seconds become hour 1, minute 62 % 60 = 2 and second 5.
        return PushFields(
            lua, {{"hour", value.number / 3600}, {"minute", value.number / 60 % 60}, {"second", value.number % 60}});
    case kHostString:
    case kHostFixedString:
    case kHostTextValue: return PushText(lua, View(value.text));
    case kHostOldText: return PushOldText(lua, {value.size, value.handle});
    case kHostPicture: return PushPicture(lua, values.FindPicture(value.picture));
    case kHostBlob:
    case kHostPointer:
        lua_createtable(lua, 0, 1);
        // A pointer is pushed with all that its handle holds: SIZE_MAX is cut to that in
        // PushBytes.
        PushBytes(lua, value.handle, value.type == kHostBlob ? size_t(std::max(value.size, 0)) : SIZE_MAX);
        return lua_setfield(lua, -2, "blob");
    default: break;
    }
    // What the switch hasn't returned for is treated as an array; a type unknown there, too, gives
    // an empty table.
    PushArray(lua, value, values);
    // A current element of 0 is left out, and ReadArray takes a missing one for 0.
    if (value.current) {
        lua_pushinteger(lua, value.current);
        lua_setfield(lua, -2, "current");
    }
}

// ---- From Lua ----

std::string ReadBytes(lua_State* lua, int index) {
    // Numbers pass this test as well, so 12 is read as "12".
    if (!lua_isstring(lua, index)) throw ProgramError(std::string("text expected, got ") + luaL_typename(lua, index));
    lua_pushvalue(lua, index); // a number itself stays one
    size_t size = 0;
    const char* bytes = lua_tolstring(lua, -1, &size);
    // Copied with its size, as the bytes may contain zeros, and before the pop, after which Lua
    // may free them.
    const std::string copy(bytes, size);
    lua_pop(lua, 1);
    return copy;
}

std::u16string ReadText(lua_State* lua, int index) {
    const std::string bytes = ReadBytes(lua, index);
    std::u16string text = platform::ToUTF16(bytes);
    const size_t wrong = text.find(u'\uFFFD'); // which a text may have itself
    // U+FFFD alone proves nothing. If the way back gives the same bytes, the text had the
    // character itself; otherwise the bytes weren't UTF-8.
    if (wrong == text.npos || platform::ToUTF8(text) == bytes) return text;
    constexpr size_t kAround = 20;
    // The message shows the surroundings: a fault at 50 gives the 40 units from 30 on, one at 5
    // those from 0.
    const size_t start = wrong - std::min(wrong, kAround);
    throw ProgramError("text in UTF-8 expected, got " + platform::ToUTF8(text.substr(start, 2 * kAround)));
}

double ReadReal(lua_State* lua, int index) {
    // A text that Lua can read as a number passes, too.
    if (!lua_isnumber(lua, index)) throw ProgramError(std::string("number expected, got ") + luaL_typename(lua, index));
    return lua_tonumber(lua, index);
}

Picture ReadPicture(lua_State* lua, int index) {
    // For values of other types this gives null instead of raising a Lua error.
    const auto* picture = static_cast<const Picture*>(luaL_testudata(lua, index, kPictureType));
    return picture ? *picture : nullptr;
}

// The index must be absolute, here and in NumberField: the name is pushed before the table is
// used, which would shift a negative one.
static bool HasField(lua_State* lua, int index, const char* name) {
    lua_pushstring(lua, name);
    const bool has = lua_rawget(lua, index) != LUA_TNIL;
    lua_pop(lua, 1);
    return has;
}

static int32_t NumberField(lua_State* lua, int index, const char* name) {
    lua_pushstring(lua, name);
    const bool isMissing = lua_rawget(lua, index) == LUA_TNIL;
    int isWhole = 0;
    const lua_Integer number = lua_tointegerx(lua, -1, &isWhole);
    lua_pop(lua, 1);
    // 2.0 and "2" count as whole, 2.5 doesn't. A missing field passes and is 0.
    if (!isWhole && !isMissing) throw ProgramError(std::string(name) + " takes a whole number");
    return int32_t(std::clamp<lua_Integer>(number, INT32_MIN, INT32_MAX));
}

// The 39th of March is in April, as for os.time. No date stays none, whatever was added to its zeros, and a year alone
// stays one.
static HostDate ReadDate(lua_State* lua, int index) {
    constexpr int32_t most = 10'000'000, firstYear = 1900, leastYear = 100; // which nobody adds
    // Within these limits the subtractions below can't overflow an int.
    const auto field = [&](const char* name) { return std::clamp(NumberField(lua, index, name), -most, most); };
    const int32_t day = field("day"), month = field("month"), year = field("year");
    std::tm date{};
    date.tm_mday = day;
    date.tm_mon = month - 1;
    date.tm_year = year - firstYear;
    // With day and month given, timegm carries what is too much: day 39 of month 3 becomes day 8
    // of month 4. Otherwise the fields stay as they are, so that a year alone keeps day and month
    // 0.
    if (HasField(lua, index, "day") && HasField(lua, index, "month")) {
        // A year added to no date makes day 0, month 0, year 1, which timegm would turn into a
        // real day in November.
        if (year < 1 || (year < leastYear && (day < 1 || month < 1))) return {};
        timegm(&date);
    }
    const auto part = [](int32_t number) { return int16_t(std::clamp(number, 0, 32767)); };
    return {part(date.tm_mday), part(date.tm_mon + 1), part(date.tm_year + firstYear)};
}

HostValue ReadBlob(lua_State* lua, int index) {
    const std::string bytes = ReadBytes(lua, index);
    // The bytes are copied into a new handle that belongs to the returned value, which has to be
    // released.
    return {
        .type = kHostBlob, .handle = platform::NewHandle(bytes.data(), bytes.size()), .size = int32_t(bytes.size())};
}

static HostValue ReadBlobField(lua_State* lua, int index) {
    lua_pushstring(lua, "blob");
    lua_rawget(lua, index);
    const HostValue value = ReadBlob(lua, -1);
    lua_pop(lua, 1);
    return value;
}

template <typename T, typename F>
static void ReadElements(lua_State* lua, int index, HostValue& value, HostType type, F read) {
    value.type = type;
    // The size must be set before. It doesn't count element 0, hence one more.
    value.handle = platform::NewHandle((size_t(value.size) + 1) * sizeof(T));
    auto* elements = reinterpret_cast<T*>(platform::HandleData(value.handle));
    for (int32_t i = 0; i <= value.size; i++) {
        const bool missing = lua_rawgeti(lua, index, i) == LUA_TNIL;
        // The callback reads the item from the top of the stack; a missing one becomes an empty
        // element.
        elements[i] = missing ? T() : read();
        lua_pop(lua, 1);
    }
}

// The one type of an array's items; whole numbers may stand among reals.
static HostType ItemType(lua_State* lua, int index, int32_t count, Values& values) {
    HostType type = kHostUndefined;
    for (int32_t i = 0; i <= count; i++) {
        const bool missing = lua_rawgeti(lua, index, i) == LUA_TNIL;
        // A table other than a date isn't read at all: its type stays undefined and is refused
        // below. That goes for times and BLOBs as well as for arrays.
        const bool nested = lua_istable(lua, -1) && !HasField(lua, lua_gettop(lua), "year");
        HostValue item = nested ? HostValue() : ReadValue(lua, -1, values);
        lua_pop(lua, 1);
        const HostType itemType = HostType(item.type);
        // The item was read just to learn its type, so the text or picture made for it is freed at
        // once.
        values.Release(item);
        // Element 0 may be missing, since programs count from 1. A gap further on is refused.
        if (missing && i == 0) continue;
        const auto isNumber = [](HostType type) { return type == kHostLong || type == kHostReal; };
        if (type != kHostUndefined && type != itemType && !(isNumber(type) && isNumber(itemType)))
            throw ProgramError("an array holds values of one type");
        if (itemType == kHostUndefined) throw ProgramError("an array can't hold such values");
        // Once real, the type stays so: 1, 2.5, 3 gives long, real, real.
        if (type != kHostReal) type = itemType;
    }
    return type;
}

static HostValue ReadArray(lua_State* lua, int index, Values& values) {
    HostValue array;
    // Lua's length leaves out element 0: a table with items at 0, 1 and 2 has size 2 and three
    // elements.
    array.size = int32_t(lua_rawlen(lua, index));
    array.current = int16_t(NumberField(lua, index, "current"));

    // This reads the items once in full, so a text that isn't UTF-8 or a wrong date throws before
    // a handle for the array exists.
    const HostType type = ItemType(lua, index, array.size, values);
    const auto number = [&] { return int32_t(lua_tointeger(lua, -1)); };
    switch (type) {
    // An empty table has no type to go by and becomes an array of longs with size 0, whose element
    // 0 is 0.
    case kHostUndefined:
    case kHostLong: ReadElements<int32_t>(lua, index, array, kHostLongArray, number); break;
    case kHostReal:
        ReadElements<double>(lua, index, array, kHostRealArray, [&] { return lua_tonumber(lua, -1); });
        break;
    case kHostDate:
        ReadElements<HostDate>(lua, index, array, kHostDateArray, [&] { return ReadDate(lua, lua_gettop(lua)); });
        break;
    case kHostTextValue:
        ReadElements<HostText>(lua, index, array, kHostTextArray, [&] { return values.NewText(ReadText(lua, -1)); });
        break;
    case kHostPicture:
        ReadElements<QoPicture>(lua, index, array, kHostPictureArray,
                                [&] { return values.NewPicture(ReadPicture(lua, -1)); });
        break;
    case kHostBoolean: {
        array.type = kHostBooleanArray;
        // One bit per element, with element 0: size 7 needs (7 + 8) / 8 = 1 byte, size 8 needs 2.
        array.handle = platform::NewHandle((size_t(array.size) + 8) / 8);
        uint8_t* bits = platform::HandleData(array.handle);
        for (int32_t i = 0; i <= array.size; i++) {
            lua_rawgeti(lua, index, i);
            bits[i / 8] |= uint8_t(lua_toboolean(lua, -1) << i % 8);
            lua_pop(lua, 1);
        }
        break;
    }
    default: throw ProgramError("an array can't hold such values");
    }
    return array;
}

HostValue ReadValue(lua_State* lua, int index, Values& values) {
    // The helpers push values before they look at the table, so a relative index would point
    // elsewhere.
    index = lua_absindex(lua, index);
    switch (lua_type(lua, index)) {
    case LUA_TNIL: return {};
    case LUA_TBOOLEAN: return {.type = kHostBoolean, .number = lua_toboolean(lua, index)};
    case LUA_TSTRING: return {.type = kHostTextValue, .text = values.NewText(ReadText(lua, index))};
    case LUA_TNUMBER: {
        const lua_Integer number = lua_tointeger(lua, index);
        // A whole number beyond 32 bits, such as 2147483648, changes in the cast and is passed as
        // a real, as is 2.0, which Lua keeps as a float.
        if (lua_isinteger(lua, index) && number == int32_t(number))
            return {.type = kHostLong, .number = int32_t(number)};
        return {.type = kHostReal, .real = lua_tonumber(lua, index)};
    }
    case LUA_TTABLE:
        // The order decides for tables with several of these fields: one with "year" and "hour" is
        // a date and loses its time.
        if (HasField(lua, index, "year")) return {.type = kHostDate, .date = ReadDate(lua, index)};
        if (HasField(lua, index, "blob")) return ReadBlobField(lua, index);
        if (HasField(lua, index, "hour")) {
            // Hour 1, minute 2 and second 5 give 3725. The sum is made in 64 bits, as large hours
            // would overflow 32, and a negative one becomes 0. Minutes may exceed 59: 90 of them
            // are 5400 seconds.
            const int64_t seconds = NumberField(lua, index, "hour") * int64_t(3600) +
                                    NumberField(lua, index, "minute") * int64_t(60) + NumberField(lua, index, "second");
            return {.type = kHostTime, .number = int32_t(std::clamp<int64_t>(seconds, 0, INT32_MAX))};
        }
        return ReadArray(lua, index, values);
    default:
        if (Picture picture = ReadPicture(lua, index))
            return {.type = kHostPicture, .picture = values.NewPicture(std::move(picture))};
        throw ProgramError(std::string("a plug-in can't take a ") + luaL_typename(lua, index));
    }
}

} // namespace host
