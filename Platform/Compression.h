// Data that were compressed by the deflate method, as many formats hold them.
#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

namespace platform {

// None: the data are damaged, or give more bytes than are allowed.
std::optional<std::vector<uint8_t>> Inflate(std::span<const uint8_t> inData, size_t inMost);

std::vector<uint8_t> Deflate(std::span<const uint8_t> inData);

} // namespace platform
