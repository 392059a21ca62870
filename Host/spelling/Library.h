// The spelling library that the host lends to plug-ins (Interface/QoSpelling.h), over Hunspell. This is the host's own
// side of it.
#pragma once

#include <cstdint>
#include <string>

namespace spelling {

constexpr uint16_t kUserDictionary = 1;

// A session for a Windows language identifier, the same one each time; 0 when the machine has no dictionary for it.
int32_t OpenSession(int32_t language);

// The file with the words that the user has taught, one a line. It is made with the first one.
void SetUserDictionary(const std::string& path);

} // namespace spelling
