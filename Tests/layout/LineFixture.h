// A text and its lines on a page whose text is 400 points wide, in 12 points of Liberation Serif.
#pragma once

#include "Platform/text/Fonts.h"
#include "layout/xVergoLines.h"
#include "text/xVergoTextOwner.h"

#include <gtest/gtest.h>

struct LineFixture : testing::Test {
    LineFixture() {
        params.paperRect = {0, 0, 440, 600};
        params.leftMargin = params.rightMargin = 20;
    }

    // Replaces the whole text and lays out its lines at once, for the width that params holds by
    // then.
    void SetText(std::u16string_view inText) {
        engine.SetText(inText);
        lines.Update();
    }
    // Adds the two margins of 20 and cuts off the fraction: 57.9 leaves 57 for the text. The lines
    // stay as they are until the next SetText.
    void SetTextWidth(double inWidth) { params.paperRect.width = int32_t(inWidth) + 40; }

    static double Width(std::u16string_view inText, double inSize = 12) {
        return platform::MeasureText(inText, platform::Font::Get(platform::FontNumber(u"Liberation Serif"), inSize, 0));
    }

    // The order matters, as fields are constructed from top to bottom: settings takes params and
    // fonts, engine takes owner, and lines takes settings and engine.
    xVergoDocParams params;
    xVergoFontTable fonts{oldpack::VStr<31>("Liberation Serif")};
    xVergoLayoutSettings settings{params, fonts, true};
    xVergoTextOwner owner;
    xVergoEngine engine{owner};
    xVergoLines lines{settings, engine};
};

// Styled text, put together in one expression.
struct Styled {
    Styled(std::u16string inText = {}) : text(std::move(inText)) {}
    // Properties go into the text itself, so each one moves the offsets behind it by
    // kPropertyBlockSize.
    Styled& Set(int32_t inID, int32_t inValue) { return AppendProperty(text, inID, inValue), *this; }
    Styled& Stop(int16_t inPosition, xVergoTab::Kind inKind, char inLeader = 0) {
        return Set(PROP_TAB, xVergoTab{inPosition, uint8_t(inLeader), uint8_t(inKind)}.ToValue());
    }
    Styled& Text(std::u16string_view inText) { return text += inText, *this; }
    Styled& Tab() { return AppendTab(text), *this; }
    Styled& SoftHyphen() { return AppendSoftHyphen(text), *this; }
    Styled& Break(uint16_t inTag) { return AppendBreak(text, inTag), *this; }
    Styled& Object(uint16_t inTag, std::u16string inValue, std::vector<uint8_t> inReference = {}) {
        xVergoComputedObject object;
        object.tag = inTag;
        object.reference = std::move(inReference);
        object.value = std::move(inValue);
        return object.AppendTo(text), *this;
    }
    // The view points into this object's text. A temporary passed to SetText lives until that call
    // has returned.
    operator std::u16string_view() const { return text; }

    std::u16string text;
};
