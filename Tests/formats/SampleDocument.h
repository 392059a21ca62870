// A document with a bit of everything that formats can keep, and what is in one.
#pragma once

#include "document/xVergoDocument.h"
#include "graphics/VPicture.h"
#include "text/xVergoObjects.h"

#include <span>

// Styled text in the making.
struct Styled {
    Styled& Set(int32_t inID, int32_t inValue) { return AppendProperty(text, inID, inValue), *this; }
    Styled& operator<<(std::u16string_view inText) { return text += inText, *this; }
    Styled& Tab() { return AppendTab(text), *this; }
    Styled& Break(uint16_t inTag) { return AppendBreak(text, inTag), *this; }
    Styled& SoftHyphen() { return AppendSoftHyphen(text), *this; }
    void Fill(xVergoDocument& ioDocument, xVergoAreaNumber inArea = kBody) const {
        const xVergoUpdate update(ioDocument);
        ioDocument.GetArea(inArea).engine.SetText(text);
        ioDocument.GetArea(inArea).engine.SelectStart();
    }

    std::u16string text;
};

std::u16string PageNumber(uint32_t inStyle);
oldpack::VPictData Drawing();
std::string ToHex(std::span<const uint8_t> inBytes);

// Its text, with borders of these styles, still has to be filled in; the rest is there.
Styled MakeSample(xVergoDocument& ioDocument, std::span<const int32_t> inBorders);

void ExpectSameDocument(xVergoDocument& inCopy, xVergoDocument& inDocument); // texts, formatting and page
