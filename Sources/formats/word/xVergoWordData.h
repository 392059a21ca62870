// Taking little-endian numbers and texts from the beginning of data, which may be too short.
#pragma once

#include "Platform/Bytes.h"

#include <algorithm>
#include <string>
#include <string_view>

inline std::string_view TakeWordBytes(std::string_view& ioData, size_t inSize) { // as many as there are
    const std::string_view taken = ioData.substr(0, inSize);
    ioData.remove_prefix(taken.size());
    return taken;
}

template <typename T>
T TakeWordNumber(std::string_view& ioData) { // 0 when it is not there whole
    const std::string_view bytes = TakeWordBytes(ioData, sizeof(T));
    return bytes.size() == sizeof(T) ? platform::GetLE<T>(bytes.data()) : T(0);
}

template <typename T>
T GetWordNumber(std::string_view inData, size_t inPlace) { // 0 behind the end
    return inPlace + sizeof(T) <= inData.size() ? platform::GetLE<T>(inData.data() + inPlace) : T(0);
}

inline std::u16string TakeWordText(std::string_view& ioData, size_t inLength) {
    const std::string_view bytes = TakeWordBytes(ioData, inLength * 2);
    std::u16string text(bytes.size() / 2, u'\0');
    for (size_t i = 0; i < text.size(); i++) text[i] = platform::GetLE<char16_t>(bytes.data() + i * 2);
    return text;
}
