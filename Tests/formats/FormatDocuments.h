// Documents from bytes, and what is in them.
#pragma once

#include "core/VMemoryStreams.h"
#include "document/xVergoReading.h"
#include "formats/rtf/xVergoExportRTF.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "text/xVergoTextExtraction.h"

#include <functional>
#include <gtest/gtest.h>

inline int32_t OpenRTF(xVergoDocument& ioDocument, std::string_view inData, bool inInsert = false) {
    oldpack::VPtrStream stream(inData.data(), uint32_t(inData.size()));
    stream.DoOpenReading();
    const auto read = [&] { return xVergoImportRTF::Import(ioDocument, stream, inInsert); };
    // Inserted text joins what the document already has, so it goes past ReadContents, which is
    // for replacing the contents.
    return inInsert ? read() : ReadContents(ioDocument, read);
}

// Paragraphs end with "\n".
inline std::string TextOf(const xVergoEngine& inEngine) {
    oldpack::VText text;
    WritePlainText(inEngine, text, false, false);
    std::string plain = text.ToUTF8();
    std::ranges::replace(plain, '\r', '\n');
    return plain;
}

// Changes the selection, so a test that needs its own has to set it again afterwards.
inline int32_t PropertyAt(xVergoEngine& ioEngine, int32_t inCharacter, int32_t inID) {
    ioEngine.Select(inCharacter, inCharacter + 1);
    return ioEngine.GetCurrentProperty(inID);
}

// The sizes of all characters; behind those of bold ones is a b.
inline std::string LooksOf(xVergoEngine& ioEngine) {
    // A plain character of 12 before a bold one of 14 gives "12 14b", and an empty text gives an
    // empty string. The last character is left selected.
    std::string looks;
    for (int32_t i = 0; i < ioEngine.GetNbChars(); i++)
        looks += (i ? " " : "") + std::to_string(PropertyAt(ioEngine, i, PROP_SIZE)) +
                 (PropertyAt(ioEngine, i, PROP_BOLD) ? "b" : "");
    return looks;
}

// What is written.
inline std::string Save(const std::function<int32_t(oldpack::VStream&)>& inWrite) {
    // The stream gets the address of block and fills it in when writing opens; from then on the
    // handle belongs to this function.
    oldpack::VBlockID block = 0;
    oldpack::VHandleStream stream(&block);
    stream.DoOpenWriting();
    // A failure is reported, but the function goes on and returns whatever was written.
    EXPECT_EQ(inWrite(stream), kDone);
    stream.DoCloseWriting(true);
    std::string written;
    {
        // The lock has a scope of its own, so that it ends before the handle is disposed of.
        const oldpack::VBlockLock data(block);
        written.assign(data.Bytes().begin(), data.Bytes().end());
    }
    oldpack::gMemory->DisposeHandle(block);
    return written;
}

inline std::string SaveRTF(xVergoDocument& ioDocument, bool inSelectionOnly = false) {
    return Save([&](oldpack::VStream& stream) { return xVergoExportRTF::Export(ioDocument, stream, inSelectionOnly); });
}

// Styled text in the making.
struct Styled {
    // A property holds for the text appended after it, so it has to be set before that text. Each
    // of these returns the object, so that calls can be chained.
    Styled& Set(int32_t inID, int32_t inValue) { return AppendProperty(text, inID, inValue), *this; }
    Styled& operator<<(std::u16string_view inText) { return text += inText, *this; }
    Styled& Tab() { return AppendTab(text), *this; }
    Styled& Break(uint16_t inTag) { return AppendBreak(text, inTag), *this; }
    Styled& SoftHyphen() { return AppendSoftHyphen(text), *this; }
    void Fill(xVergoDocument& ioDocument, xVergoAreaNumber inArea = kBody) const {
        // Has a name so that it lasts to the end of the function and covers both the text and the
        // selection.
        const xVergoUpdate update(ioDocument);
        ioDocument.GetArea(inArea).engine.SetText(text);
        ioDocument.GetArea(inArea).engine.SelectStart();
    }

    // Properties, tabs and breaks are encoded among the characters, in the form that SetText
    // takes, so its length isn't the number of characters.
    std::u16string text;
};

inline oldpack::VPictData Drawing() {
    oldpack::VPictureRecorder recorder(0, 0, 40, 20);
    recorder.SetFillColorDirect(0x0000FF);
    recorder.FillRect(0, 0, 40, 20);
    // Returned as a copy, since the recorder ends with this function.
    return *recorder.GetPictData();
}
