// Pictures out of the files of other programs.
#pragma once

#include "graphics/VPicture.h"

#include <string_view>

// The host keeps data of any format as they are (kHostImage), but for those that are no files: a bitmap (kDibImage), a
// PICT, an enhanced metafile. Null when there is no picture in them.
std::unique_ptr<oldpack::VImageData> MakeFormatPicture(std::string_view inData, oldpack::VImageKind inKind);
