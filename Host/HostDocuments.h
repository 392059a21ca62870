// The host's folders, and the documents that it keeps for the plug-in by name.
#pragma once

#include "Host/Database.h"
#include "Host/Services.h"
#include "Host/Values.h"
#include "Platform/files/Files.h"

namespace host {

// What a program keeps of its user's wishes. It begins with what all had in common before, and has a folder of its own.
platform::FileRef FindPreferences(const std::string& program);

// `file` is the host's own document: the program that runs, or else its database.
void OfferFolders(Services& services, Values& values, const platform::FileRef& file, const std::string& program);
void OfferDocuments(Services& services, Database& database);

// Shows a web page, a mail to write or a document with the desktop's own program. Targets come from documents that
// others wrote: any other kind of URL is refused.
platform::FileRef FindTarget(std::u16string_view target); // a document or folder; not set for programs and devices
bool OpenTarget(std::u16string_view target, bool isURL);

} // namespace host
