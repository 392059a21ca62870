// Documents from bytes, and what is in them.
#pragma once

#include "core/VMemoryStreams.h"
#include "document/xVergoDocument.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "text/xVergoTextExtraction.h"

inline int32_t OpenRTF(xVergoDocument& ioDocument, std::string_view inData, bool inInsert = false) {
    oldpack::VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    return ImportRTF(ioDocument, stream, inInsert);
}

// Paragraphs end with "\n".
inline std::string TextOf(const xVergoEngine& inEngine) {
    oldpack::VText text;
    WritePlainText(inEngine, text, false, false);
    std::string plain = text.ToUTF8();
    std::ranges::replace(plain, '\r', '\n');
    return plain;
}

inline int32_t PropertyAt(xVergoEngine& ioEngine, int32_t inCharacter, int32_t inID) {
    ioEngine.Select(inCharacter, inCharacter + 1);
    return ioEngine.GetCurrentProperty(inID);
}
