/*
 * Keeps a document's dates, texts and lock, and stores them as one chunk of a resource file.
 * Writing and reading go through the same fields in the same order, which must stay equal on both
 * sides.
 */
#include "document/xVergoDocInfos.h"

#include "text/xVergoChunks.h"

using namespace oldpack;

void xVergoDocInfos::Reset() {
    creationDate.FromToday();
    creationTime.FromNow();
    // Copied rather than asked for again, so that both are equal in a new document.
    modificationDate = creationDate;
    modificationTime = creationTime;
    for (VString* text : GetTexts()) text->ClearText(true);
    locked = false;
}

constexpr VCode kTag = "wINF"_code, kVersion = "0100"_code;

bool xVergoDocInfos::WriteChunk(VResourceFile& ioContainer) {
    // Set before the chunk is written, so the new date is in it; it stays even if writing fails.
    modificationDate.FromToday();
    modificationTime.FromNow();
    return ::WriteChunk(ioContainer, kTag, 0, [&](VStream& stream) {
        WriteHead(stream, kTag, kVersion);
        for (const VDate* date : {&creationDate, &modificationDate}) date->WriteToStream(stream);
        for (const VHour* time : {&creationTime, &modificationTime}) time->WriteToStream(stream);
        stream.PutByte(locked);
        for (const VString* text : GetTexts()) text->WriteToStream(stream);
    });
}

bool xVergoDocInfos::ReadChunk(VResourceFile& inContainer) {
    // Reads into a separate object, which replaces this one after the whole chunk has been read
    // without an error.
    xVergoDocInfos infos;
    const bool read = ::ReadChunk(inContainer, kTag, 0, [&](VStream& stream) {
        if (!ReadHead(stream, kTag, kVersion)) return false;
        for (VDate* date : {&infos.creationDate, &infos.modificationDate}) date->ReadFromStream(stream);
        for (VHour* time : {&infos.creationTime, &infos.modificationTime}) time->ReadFromStream(stream);
        infos.locked = stream.GetByte();
        for (VString* text : infos.GetTexts()) text->ReadFromStream(stream);
        return stream.GetLastError() == VE_OK;
    });
    if (read) *this = infos;
    return read;
}
