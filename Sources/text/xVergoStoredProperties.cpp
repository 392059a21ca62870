/*
 * Stores property sets, the states that go with them, tab stops and style sheets in a VStream, and
 * reads them back. Each part begins with a tag and a version. A style sheet is a head and a few
 * fields, then the other three parts and two strings, one behind the other, so that reading has to
 * take them in the order of writing. Lengths are multiplied by kTwips when written and divided by
 * it when read.
 */
#include "core/VStream.h"
#include "text/xVergoChunks.h"
#include "text/xVergoStyleSheet.h"

#include <algorithm>

using namespace oldpack;

bool xVergoProperties::Write(VStream& ioStream) const {
    // Each group has its count in front, so that a reader that knows fewer or more properties
    // still finds the next group. Read takes that byte as a signed one: a group has to stay within
    // 127 properties.
    const auto write = [&](int32_t inFirst, int32_t inEnd) {
        ioStream.PutByte(uint8_t(inEnd - inFirst));
        for (int32_t id = inFirst; id < inEnd; id++) ioStream.PutLong(GetProperty(id) * (IsLength(id) ? kTwips : 1));
    };
    WriteHead(ioStream, "wPRP"_code, "0101"_code);
    write(0, kCharacterProperties);
    write(kFirstParagraphProperty, kEndOfParagraphProperties);
    return ioStream.GetLastError() == VE_OK;
}

bool xVergoProperties::Read(VStream& ioStream) {
    Reset();
    if (!ReadHead(ioStream, "wPRP"_code, "0101"_code)) return false;
    const auto read = [&](int32_t inFirst, int32_t inEnd) {
        const auto count = int8_t(ioStream.GetByte());
        for (int32_t id = inFirst; id < inFirst + count; id++) {
            const int32_t value = ioStream.GetLong();
            if (ioStream.GetLastError()) return;
            // Values behind the last known property are read all the same and dropped, or the next
            // group would begin in the middle of them.
            if (id < inEnd) SetProperty(id, value / (IsLength(id) ? kTwips : 1));
        }
    };
    read(0, kCharacterProperties);
    read(kFirstParagraphProperty, kEndOfParagraphProperties);
    return ioStream.GetLastError() == VE_OK;
}

bool xVergoPropertiesStates::Write(VStream& ioStream) const {
    WriteHead(ioStream, "wSTT"_code, "0101"_code);
    ioStream.PutLong(kCount);
    for (const bool state : fStates) ioStream.PutByte(state);
    return ioStream.GetLastError() == VE_OK;
}

bool xVergoPropertiesStates::Read(VStream& ioStream) {
    if (!ReadHead(ioStream, "wSTT"_code, "0101"_code)) return false;
    // A shorter list leaves the states behind its end as they were, and a negative count reads
    // none.
    const int32_t count = std::min(ioStream.GetLong(), kCount);
    for (int32_t id = 0; id < count; id++) {
        const uint8_t state = ioStream.GetByte();
        if (ioStream.GetLastError()) break;
        (*this)[id] = state != 0;
    }
    return ioStream.GetLastError() == VE_OK;
}

bool xVergoTabs::Write(VStream& ioStream) const {
    WriteHead(ioStream, "wTAB"_code, "0102"_code);
    ioStream.PutLong(int32_t(fTabs.size()));
    for (const xVergoTab& tab : fTabs) {
        // The mark of a row goes the same way as a stop: -32768 times kTwips comes back as -32768
        // when it is divided again.
        ioStream.PutLong(tab.position * kTwips);
        ioStream.PutByte(tab.leader);
        ioStream.PutByte(tab.kind);
    }
    return ioStream.GetLastError() == VE_OK;
}

bool xVergoTabs::Read(VStream& ioStream) {
    if (!ReadTag(ioStream, "wTAB"_code)) return false;
    const auto version = VCode(ioStream.GetLong());
    if (version < "0100"_code || version > "0102"_code) return false;
    const int32_t count = ioStream.GetLong();
    if (count < 0 || count > kMaxCount) return false;
    xVergoTabs tabs;
    for (int32_t i = 0; i < count; i++) {
        // Below "0102" a position is a word and is taken as it stands.
        const int32_t position = version < "0102"_code ? ioStream.GetWord() : ioStream.GetLong() / kTwips;
        const uint8_t leader = ioStream.GetByte();
        // AddTab puts each stop in its place, so the order in the stream doesn't matter, and of
        // two at one position the later one counts.
        tabs.AddTab({int16_t(position), leader, ioStream.GetByte()});
    }
    if (ioStream.GetLastError()) return false;
    *this = tabs;
    return true;
}

bool xVergoStyleSheet::Write(VStream& ioStream) const {
    WriteHead(ioStream, "wSTL"_code, "0100"_code);
    ioStream.PutByte(isDefault);
    ioStream.PutByte(isParagraph);
    ioStream.PutWord(shortcut);
    return format.properties.Write(ioStream) && states.Write(ioStream) && format.tabs.Write(ioStream) &&
           fontName.WriteToStream(ioStream) == VE_OK && name.WriteToStream(ioStream) == VE_OK;
}

bool xVergoStyleSheet::Read(VStream& ioStream) {
    if (!ReadHead(ioStream, "wSTL"_code, "0100"_code)) return false;
    isDefault = ioStream.GetByte();
    isParagraph = ioStream.GetByte();
    shortcut = ioStream.GetWord();
    if (!format.properties.Read(ioStream) || !states.Read(ioStream) || !format.tabs.Read(ioStream)) return false;
    fontName.ReadFromStream(ioStream);
    if (ioStream.GetLastError() != VE_OK) return false;
    // Cleared first: a style sheet whose data ends before the name must not keep the one it had.
    name.Clear();
    if (ioStream.GetRemaining() > 0) name.ReadFromStream(ioStream);
    return ioStream.GetLastError() == VE_OK;
}
