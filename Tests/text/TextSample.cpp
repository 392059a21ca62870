/*
 * Translates between an engine's text data and a short notation in ASCII. The constructor sets the
 * word characters, then fills the engine by way of Parse and puts the caret at the start. Describe
 * walks the data with a cursor and writes the notation back, with objects reduced to their tags.
 */
#include "TextSample.h"

#include "text/xVergoWordCharacters.h"

TextSample::TextSample(std::string_view inText) {
    std::array<uint8_t, 16> letters{};
    // One bit for each ASCII letter or digit: A, which is 65, is bit 1 of byte 8.
    for (int c = 0; c < 128; c++) letters[size_t(c / 8)] |= uint8_t((std::isalnum(c) != 0) << c % 8);
    SetWordCharacters(letters);
    engine.SetText(Parse(inText));
    engine.Select(0, 0);
}

std::u16string TextSample::Parse(std::string_view inText) {
    std::u16string text;
    for (size_t i = 0; i < inText.size(); i++) {
        if (inText[i] == '<') {
            int id = 0, value = 0;
            // sscanf reads on without knowing the view's length, so the view has to lie in a
            // zero-terminated string, with a closing bracket for each opening one.
            std::sscanf(inText.data() + i, "<%d=%d>", &id, &value);
            AppendProperty(text, id, value);
            i = inText.find('>', i);
        } else if (inText[i] == '[') {
            const auto tag = uint16_t(std::atoi(inText.data() + i + 1));
            if (tag == kTabObject)
                AppendTab(text);
            else if (tag == kSoftHyphenObject)
                AppendSoftHyphen(text);
            else if (IsBreakTag(tag))
                AppendBreak(text, tag);
            else
                xVergoComputedObject{.tag = tag, .reference = {1}, .value = u"value", .label = u"label"}.AppendTo(text);
            i = inText.find(']', i);
        } else {
            text += inText[i] == '|' ? u'\r' : char16_t(inText[i]);
        }
    }
    return text;
}

std::string TextSample::Describe() const {
    std::string text;
    for (xVergoTextCursor cursor(engine.GetData()); cursor.Next();) {
        if (cursor.IsProperty())
            text += '<' + std::to_string(cursor.GetTag()) + '=' + std::to_string(cursor.GetValue()) + '>';
        if (cursor.IsObject()) text += '[' + std::to_string(cursor.GetTag()) + ']';
        if (cursor.IsText())
            for (const char16_t c : cursor.GetText()) text += c == kReturn ? '|' : char(c);
    }
    return text;
}
