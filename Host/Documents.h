// The host's folders, and the documents that it keeps for the plug-in by name.
#pragma once

#include "Host/Database.h"
#include "Host/Services.h"
#include "Host/Values.h"
#include "Platform/Files.h"

namespace host {

// `file` is the host's own document: its database or its program.
void OfferFolders(Services& services, Values& values, const platform::FileRef& file);
void OfferDocuments(Services& services, Database& database);

} // namespace host
