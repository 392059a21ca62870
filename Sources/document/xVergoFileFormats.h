// The formats that documents are read from and written to, beside their own. Each reader and writer puts itself here.
#pragma once

#include "core/VStream.h"
#include "core/VString.h"

#include <span>

namespace oldpack {
class VFile;
}

// The kinds of Vergo's own files.
constexpr oldpack::VCode kDocumentKind = oldpack::operator""_code("QVR7", 4),
                         kTemplateKind = oldpack::operator""_code("QVT7", 4),
                         kOlderDocumentKind = oldpack::operator""_code("QVR6", 4);

constexpr bool IsNative(oldpack::VCode inKind) { return inKind == kDocumentKind || inKind == kTemplateKind; }

class xVergoDocument;

struct xVergoFileFormat {
    oldpack::VCode kind; // 'RTF ', 'HTML', 'DOC8' ...

    // Null for what can't be read, or written. Both answer a result code. kWrongKind and kFromWord leave the document
    // as it was; after another failure its contents are lost. The file is the one that the stream reads or
    // writes, for links and pictures beside it; null for data in memory. Lines about what was left out are appended to
    // the warnings.
    int32_t (*import)(xVergoDocument& ioDocument, oldpack::VStream& ioStream, oldpack::VFile* inFile,
                      oldpack::VCode inKind, oldpack::VString& ioWarnings) = nullptr;
    int32_t (*write)(xVergoDocument& inDocument, oldpack::VStream& ioStream, oldpack::VFile* inFile,
                     oldpack::VCode inKind) = nullptr;
};

void AddFileFormats(std::span<const xVergoFileFormat> inFormats); // which live as long as the program
const xVergoFileFormat* FindFileFormat(oldpack::VCode inKind);    // null when nobody knows it
