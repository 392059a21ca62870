// What the host does for the pictures that a plug-in deals with: it knows every format that can be imported, draws
// them, and lets them carry other data, such as the document that they show.
//
// Such data stand behind the picture's own, where no reader of pictures looks, so that they go wherever it goes: into
// records, documents and files.
#pragma once

#include "Host/Values.h"

namespace host {

std::string_view AttachedData(std::string_view picture); // empty for a picture without
std::string_view OwnData(std::string_view picture);      // the rest
std::string Attach(std::string_view picture, std::string_view data);

void OfferPictures(Services& services, Values& values);

} // namespace host
