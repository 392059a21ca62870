// The formats that documents are read from and written to, Vergo's own included. Each is one row of a table in
// formats/xVergoFormats.cpp, and nothing else knows of it. What dialogs call it stands in Resources/Files.txt.
#pragma once

#include "core/VStream.h"
#include "core/VString.h"

#include <array>
#include <span>
#include <string_view>

namespace oldpack {
class VFile;
}

class xVergoDocument;

struct xVergoFileFormat {
    using Kind = oldpack::VCode;

    std::array<Kind, 4> kinds;                          // what files, dialogs and programs call it
    Kind creator = oldpack::operator""_code("QoW7", 4); // of its files

    // Files whose kind is not known, and those that may be another are looked at: is this the start of one?
    bool (*recognizes)(std::string_view inFirst16, Kind inCalled) = nullptr;
    bool mayBeAnother = false; // texts are called by many names
    Kind otherwise = 0;        // as what to read a file that isn't what it is called

    // Null for what can't be read, or written. Both answer a result code. A reader finds an empty document. The file is
    // the one that the stream reads or writes, for links and pictures beside it; null for data in memory. Lines about
    // what was left out are appended to the warnings.
    int32_t (*read)(xVergoDocument& ioDocument, oldpack::VStream& ioStream, oldpack::VFile* inFile, Kind inKind,
                    oldpack::VString& ioWarnings) = nullptr;
    int32_t (*write)(xVergoDocument& ioDocument, oldpack::VStream& ioStream, oldpack::VFile* inFile,
                     Kind inKind) = nullptr;
};

extern std::span<const xVergoFileFormat> gFileFormats;         // in the order in which they are recognised
const xVergoFileFormat* FindFileFormat(oldpack::VCode inKind); // null when nobody knows it

// The kinds of Vergo's own files.
constexpr oldpack::VCode kDocumentKind = oldpack::operator""_code("QVR7", 4),
                         kTemplateKind = oldpack::operator""_code("QVT7", 4),
                         kOlderDocumentKind = oldpack::operator""_code("QVR6", 4);

constexpr bool IsNative(oldpack::VCode inKind) { return inKind == kDocumentKind || inKind == kTemplateKind; }
