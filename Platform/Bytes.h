// Numbers in stored data. Everything that this system stores is big-endian, whatever the machine;
// these functions are the one way between such bytes and plain variables. None needs alignment. GetLE is for the
// little-endian formats of others.
#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <cstring>

namespace platform {

template <typename T>
T GetBE(const void* inBytes) {
    const auto* bytes = static_cast<const uint8_t*>(inBytes);
    std::make_unsigned_t<T> value = 0;
    for (size_t i = 0; i < sizeof(T); i++)
        value = static_cast<std::make_unsigned_t<T>>((uint64_t(value) << 8) | bytes[i]);
    return static_cast<T>(value);
}

template <typename T>
void PutBE(void* outBytes, T inValue) {
    auto* bytes = static_cast<uint8_t*>(outBytes);
    auto value = static_cast<std::make_unsigned_t<T>>(inValue);
    for (size_t i = sizeof(T); i-- > 0; value = static_cast<std::make_unsigned_t<T>>(uint64_t(value) >> 8))
        bytes[i] = uint8_t(value);
}

template <typename T>
T GetLE(const void* inBytes) {
    const auto* bytes = static_cast<const uint8_t*>(inBytes);
    uint64_t value = 0;
    for (size_t i = sizeof(T); i-- > 0;) value = value << 8 | bytes[i];
    return static_cast<T>(value);
}

inline uint16_t GetU16(const void* inBytes) { return GetBE<uint16_t>(inBytes); }
inline int16_t GetI16(const void* inBytes) { return GetBE<int16_t>(inBytes); }
inline uint32_t GetU32(const void* inBytes) { return GetBE<uint32_t>(inBytes); }
inline int32_t GetI32(const void* inBytes) { return GetBE<int32_t>(inBytes); }
inline double GetF64(const void* inBytes) { return std::bit_cast<double>(GetBE<uint64_t>(inBytes)); }

inline void PutU16(void* outBytes, uint16_t inValue) { PutBE(outBytes, inValue); }
inline void PutU32(void* outBytes, uint32_t inValue) { PutBE(outBytes, inValue); }
inline void PutF64(void* outBytes, double inValue) { PutBE(outBytes, std::bit_cast<uint64_t>(inValue)); }

} // namespace platform
