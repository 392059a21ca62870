// The image formats of the world: files and their bytes become PICT pictures, and PICT pictures become image files.
#pragma once

#include "Platform/drawing/Pictures.h"
#include "core/VTypes.h"

#include <optional>

namespace oldpack {

class VFileDialogFilter;
class VFileFilter;
class VPath;

class VQuickTime {
public:
    static int32_t GetVersion() { return 0x07000000; }

    // Every image format that can be read, as kinds that are matched by their extension.
    static void ListImporters(VFileDialogFilter& ioDialog, VFileFilter& ioFilter);

    // The result is 0, VE_NO_MEMORY, or VE_BAD_IMAGE.
    static std::optional<platform::PictureData> ImportFileAsPicture(const VPath& inFile, VResult& outResult);
    static std::optional<platform::PictureData> ImportDataAsPicture(std::span<const uint8_t> inData,
                                                                    VResult& outResult);

    // Writes an image file of a system type ('JPEG', 'PNGf', ...). Without a picture there is no file, and no error.
    static VResult ExportPicture(std::span<const uint8_t> inPicture, const VPath& inFile, VCode inType);
};

} // namespace oldpack
