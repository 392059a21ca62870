// A program that ends where it stands loses nothing that people wrote: neither by os.exit, nor when the system asks it
// to end (SIGTERM, SIGHUP, SIGINT). Asked again after a moment, it ends at once.
#pragma once

#include "Host/Language.h"

#include <functional>

namespace host {

// From now on. The function stores everything, and answers whether it could: else os.exit is an error, or returns where a
// person wants to stay.
void PrepareForEnd(Language& language, std::function<bool()> store);

void EndWhenAsked(); // for loops that wait: a running program notices by itself

} // namespace host
