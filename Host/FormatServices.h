// The host's display formats, for its plug-in.
#pragma once

#include "Host/Services.h"

namespace host {

void OfferFormats(Services& services);

} // namespace host
