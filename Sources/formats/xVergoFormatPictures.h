// Pictures out of the files of other programs.
#pragma once

#include "graphics/VPicture.h"

#include <string_view>

namespace platform {
class FileRef;
}

// The host keeps data of any format as they are (kHostImage), but for those that are no files: a bitmap (kDibImage), a
// PICT, an enhanced metafile. Null when there is no picture in them.
std::unique_ptr<oldpack::VImageData> MakeFormatPicture(std::string_view inData, oldpack::VImageKind inKind);

// The file that a document links to, by its whole path or by that from the document's folder. Null when there is none,
// and for whatever is no picture that can be drawn.
std::unique_ptr<oldpack::VImageData> ReadLinkedPicture(std::string_view inPath, const platform::FileRef& inFolder);
