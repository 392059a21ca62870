// Drawing records: shapes, and the pictures that they show. Word keeps those that float beside the text in one list,
// and those in the text each for itself.
#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace oldpack {
class VImageData;
}

class xVergoImportEscher {
public:
    // Pictures may lie apart from the records, in the stream given here.
    explicit xVergoImportEscher(std::string_view inStream = {}) : fStream(inStream) {}

    void ReadRecords(std::string_view inRecords) { ReadRecords(inRecords, 0, 0, 0); }

    struct Shape {
        std::u16string name = {}; // of the picture's file
        uint32_t picture = 0;     // its place in the list, from 1; 0: it has none
        uint32_t text = 0;        // its text box, counted in the same way by the highest 16 bits
    };
    const Shape* FindShape(uint32_t inID) const { // a group is the first of its shapes that has a picture
        const auto found = fShapes.find(inID);
        return found == fShapes.end() ? nullptr : &found->second;
    }

    size_t CountPictures() const { return fPictures.size(); }

    // From 1. Null when nobody understands it, or it has no room, of which it takes what its data have.
    std::unique_ptr<oldpack::VImageData> MakePicture(size_t inIndex, size_t& ioRoom) const;

private:
    void ReadRecords(std::string_view inRecords, int32_t inDepth, int32_t inGroups, uint32_t inGroup);
    uint32_t ReadShape(std::string_view inRecords, uint32_t inGroup);
    void ReadBlip(std::string_view inEntry);

    std::string_view fStream;
    std::vector<std::string_view> fPictures; // as records
    std::map<uint32_t, Shape> fShapes;
};
