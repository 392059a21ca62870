/*
 * Packs and unpacks whole zlib streams in memory; unpacking grows its output stepwise and yields
 * nothing unless the stream ends within the caller's limit.
 */
#include "Platform/Compression.h"

#include <zlib.h>

#include <algorithm>

namespace platform {

std::optional<std::vector<uint8_t>> Inflate(std::span<const uint8_t> inData, size_t inMost) {
    constexpr size_t step = 1 << 16;
    z_stream stream{};
    stream.next_in = const_cast<uint8_t*>(inData.data());
    stream.avail_in = uInt(inData.size());
    if (inflateInit(&stream) != Z_OK) return {};
    std::vector<uint8_t> data;
    int result = Z_OK;
    while (result == Z_OK && data.size() < inMost) {
        const size_t room = std::min(step, inMost - data.size());
        data.resize(data.size() + room);
        // Set anew each round, since resize may have moved the buffer.
        stream.next_out = data.data() + data.size() - room;
        stream.avail_out = uInt(room);
        result = inflate(&stream, Z_NO_FLUSH);
    }
    data.resize(stream.total_out);
    inflateEnd(&stream);
    // Truncated input ends the loop with Z_BUF_ERROR, a limit reached too early with Z_OK.
    if (result != Z_STREAM_END) return {};
    return data;
}

std::vector<uint8_t> Deflate(std::span<const uint8_t> inData) {
    uLongf size = compressBound(uLong(inData.size()));
    std::vector<uint8_t> data(size);
    // Takes size as the capacity and leaves the packed length in it.
    compress(data.data(), &size, inData.data(), uLong(inData.size()));
    data.resize(size);
    return data;
}

} // namespace platform
