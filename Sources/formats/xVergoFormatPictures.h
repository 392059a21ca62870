// Pictures out of the files of other programs.
#pragma once

#include "Platform/files/Files.h"
#include "graphics/VPicture.h"

#include <map>
#include <string_view>

// The host keeps data of any format as they are (kHostImage), but for those that are no files: a bitmap (kDibImage), a
// PICT, an enhanced metafile. Null when there is no picture in them.
std::unique_ptr<oldpack::VImageData> MakeFormatPicture(std::string_view inData, oldpack::VImageKind inKind);

// What pictures may take whose data a document doesn't hold as they are: compressed, or in files.
constexpr size_t kMostPictureData = 1 << 28;

// The files that a document links to.
class xVergoLinkedPictures {
public:
    explicit xVergoLinkedPictures(platform::FileRef inFolder = {}) : fFolder(std::move(inFolder)) {} // the document's

    // By its whole path or by that from the folder. Null when there is none, and for whatever is no picture that can be
    // drawn.
    std::shared_ptr<oldpack::VImageData> Read(std::string_view inPath);

private:
    struct Picture {
        std::shared_ptr<oldpack::VImageData> data = {};
        size_t size = 0;
    };
    Picture Load(std::string_view inPath) const;
    std::string ReadFile(const std::string& inPath) const;

    std::map<std::string, Picture, std::less<>> fPictures; // by their paths
    platform::FileRef fFolder;
    size_t fRoom = kMostPictureData;
};
