// The small types that the whole library shares, its result codes, and its consistency checks.
#pragma once

#include <cstddef>
#include <cstdint>

namespace oldpack {

using UniChar = char16_t;  // one UTF-16 unit
using VCode = uint32_t;    // a four-character code, its first character in the top byte
using VBlockID = uint32_t; // a block of the memory manager; 0 is none
using VResult = int64_t;

constexpr VCode operator""_code(const char* inText, size_t inLength) {
    if (inLength != 4) throw "a code has four characters";
    VCode code = 0;
    for (size_t i = 0; i < 4; i++) code = code << 8 | uint8_t(inText[i]);
    return code;
}

enum : VResult {
    VE_OK = 0,
    VE_SYSTEM = -1, // any system error without a code of its own
    VE_NOT_IMPLEMENTED = -2,
    VE_BAD_PATH = -3, // neither path nor folder can be found
    VE_NO_MEMORY = 100,
    VE_BAD_BLOCK = 101,
    VE_BLOCK_LOCKED = 102,
    VE_BLOCK_EMPTY = 103,
    VE_STREAM_EOF = 200,
    VE_NOT_OPEN = 201,
    VE_IN_USE = 202, // permission refused, or already open
    VE_FULL = 203,   // disk full, or a block that can't grow
    VE_LOCKED = 204,
    VE_FIXED_SIZE = 205,
    VE_WRITING = 206, // open for writing, not for reading
    VE_NOT_WRITING = 207,
    VE_NOT_FOUND = 208,
    VE_REPLACE_FAILED = 210,
    VE_OPEN_FAILED = 211,
    VE_CLOSE_FAILED = 212,
    VE_READ_ONLY = 213,
    VE_EXISTS = 217,
    VE_REFUSED = 218,   // by a listener, or cancelled by the user
    VE_BAD_IMAGE = 600, // no importer understands it
};

// The kind of a string's characters. kOwnChars stands for the string's own kind, and only as an argument.
enum VCharKind : int32_t { kOwnChars = -1, kMacChars = 0, kAnsiChars = 1, kUniChars = 2, kUTF8Chars = 3 };

// A consistency check: answers whether the condition holds. When it does not, a message goes to the error output and
// the caller goes on with a neutral answer; test programs stop instead. Bad input is never a matter of a check.
//     if (!VCHECK(inMessage != nullptr)) return;
bool CheckFailed(const char* inFile, unsigned inLine, const char* inCondition);
#define VCHECK(condition) ((condition) || ::oldpack::CheckFailed(__FILE__, __LINE__, #condition))

// Makes failed checks end the process (test programs) or lets them pass with their message.
void StopAtFailedChecks(bool inStop);

} // namespace oldpack
