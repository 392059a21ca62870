// Spelling for plug-ins: the library in Host/spelling, with the dictionaries that the machine has.
#pragma once

#include "Host/Services.h"

namespace host {

void OfferSpelling(Services& services);

} // namespace host
