// The parts of a document as they are stored: a tag, a version, and what belongs to it. All are written big-endian and
// read in either order, which the tag tells.
#pragma once

#include "core/VStream.h"

#include <functional>
#include <span>
#include <vector>

namespace oldpack {
class VResourceFile;
}

enum class xVergoByteOrder : uint8_t { kBig, kLittle };

// Reads a tag and switches the stream to its byte order. False: another tag.
bool ReadTag(oldpack::VStream& ioStream, oldpack::VCode inTag);
bool ReadTag(oldpack::VStream& ioStream, oldpack::VCode inTag, xVergoByteOrder& outOrder);

// With the version behind it, four digits.
bool ReadHead(oldpack::VStream& ioStream, oldpack::VCode inTag, oldpack::VCode inVersion);
void WriteHead(oldpack::VStream& ioStream, oldpack::VCode inTag, oldpack::VCode inVersion);

// In memory. What was written is empty when the stream met an error.
std::vector<uint8_t> WriteToMemory(const std::function<void(oldpack::VStream&)>& inWrite);
bool ReadFromMemory(std::span<const uint8_t> inBytes, const std::function<bool(oldpack::VStream&)>& inRead);

// As a resource of a document's container. Writing replaces the data of one that is there, and keeps its name.
bool WriteChunk(oldpack::VResourceFile& ioContainer, oldpack::VCode inType, int16_t inID,
                const std::function<void(oldpack::VStream&)>& inWrite);
bool ReadChunk(oldpack::VResourceFile& inContainer, oldpack::VCode inType, int16_t inID,
               const std::function<bool(oldpack::VStream&)>& inRead); // false when there is none, too
