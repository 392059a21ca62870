// What readers and writers of all formats need from streams.
#pragma once

#include "core/VStream.h"

#include <optional>
#include <string>

std::optional<std::string> ReadRest(oldpack::VStream& ioStream); // none: it could not be read
