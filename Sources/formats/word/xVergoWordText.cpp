/*
 * Turns areas of text into Word's stream of characters and the runs that format them. AddItems
 * only notes property changes, in fFormat and two flags; formatting is built when the next
 * characters arrive. AddCharacters cuts the text at paragraph ends, BeginParagraph settles the
 * style, and Append writes the characters and extends or adds a run. Since characters are stated
 * as differences from the paragraph's style, BeginParagraph must come before Append.
 */
#include "formats/word/xVergoWordText.h"

#include "Platform/text/FontFaces.h"
#include "formats/word/xVergoWordFormat.h"
#include "formats/word/xVergoWordLooks.h"
#include "layout/xVergoFont.h"
#include "text/xVergoObjects.h"

#include <algorithm>

constexpr char16_t kWordPageBreak = 12, kWordColumnBreak = 14;

static char16_t GetBulletCharacter(char16_t inBullet) {
    constexpr char16_t usual = u'\u2022';
    return inBullet == 'l' || inBullet > 0xFF ? usual : platform::SymbolsOf(u"Zapf Dingbats")[inBullet];
}

// ---- Texts ----

void xVergoWordText::AddArea(xVergoAreaNumber inNumber, bool inIsHidden) {
    fText = &fDocument.GetText(inNumber);
    fFormat = {};
    fIsHidden = inIsHidden;
    fCharactersChanged = fParagraphChanged = true;
    const uint32_t start = GetSize();
    AddItems(fText->Walk(0, fText->GetDataSize()));
    // Closes an unfinished paragraph and gives an empty area one, so that the next area starts
    // afresh: "ab" gets a return, "ab" with a return does not.
    if (!fIsParagraphStart || GetSize() == start) AddCharacter(kReturn);
}

void xVergoWordText::AddEmptyParagraph() {
    fFormat = {};
    fIsHidden = false;
    fCharactersChanged = fParagraphChanged = true;
    AddCharacter(kReturn);
}

void xVergoWordText::AddItems(xVergoTextCursor inCursor) {
    constexpr int32_t step = 1 << 16;
    for (int32_t next = step; inCursor.Next();) {
        if (inCursor.IsProperty()) {
            fFormat.Apply(inCursor.GetTag(), inCursor.GetValue());
            (IsCharacterProperty(inCursor.GetTag()) ? fCharactersChanged : fParagraphChanged) = true;
        } else if (inCursor.IsObject()) {
            AddObject(inCursor);
        } else {
            AddText(inCursor.GetText());
        }
        if (inCursor.GetEnd() < next) continue;
        next = inCursor.GetEnd() + step;
        if (fProgress) fProgress(inCursor.GetEnd());
    }
}

// Other programs take control characters for marks of their own.
void xVergoWordText::AddText(std::u16string_view inText) {
    // Tabs and breaks come as objects and go straight to AddCharacter, so this doesn't drop them.
    const auto isControl = [](char16_t c) { return c < ' ' && c != kReturn; };
    if (std::ranges::none_of(inText, isControl)) return AddCharacters(inText);
    std::u16string text(inText);
    std::erase_if(text, isControl);
    AddCharacters(text);
}

// What is computed becomes text. Expressions in HTML and RTF mean nothing here.
void xVergoWordText::AddObject(const xVergoTextCursor& inCursor) {
    switch (inCursor.GetTag()) {
    case kTabObject: return AddCharacter('\t');
    case kSoftHyphenObject: return AddCharacter('-');
    case kPageBreakObject: return AddCharacter(kWordPageBreak);
    case kColumnBreakObject: return AddCharacter(kWordColumnBreak);
    case kPictureObject: return;
    case kPageNumberObject: return AddCharacters(GetPageNumberText(*fText, inCursor));
    default: break;
    }
    // The value is walked like the text around it, so its properties go into fFormat too. One that
    // can't be read adds nothing.
    if (const auto object = xVergoComputedObject::Read(inCursor.GetObject())) AddItems(xVergoTextCursor(object->value));
}

// ---- Characters ----

static bool EndsWordParagraph(char16_t inChar) {
    return inChar == kReturn || inChar == kWordPageBreak || inChar == kWordColumnBreak;
}

void xVergoWordText::AddCharacters(std::u16string_view inText) {
    while (!inText.empty()) {
        if (fIsParagraphStart) BeginParagraph();
        const auto end = std::ranges::find_if(inText, EndsWordParagraph);
        const bool endsParagraph = end != inText.end();
        // The character that ends a paragraph belongs to it: of "ab", a return and "cd", the first
        // round takes 3 characters, the second 2.
        const size_t count = size_t(end - inText.begin()) + endsParagraph;
        Append(inText.substr(0, count));
        inText.remove_prefix(count);
        if (!endsParagraph) continue;
        fParagraphs.AddRun(GetSize(), fParagraph);
        fBoundaries.AddRun(GetSize(), {});
        fIsParagraphStart = true;
    }
}

void xVergoWordText::Append(std::u16string_view inText) {
    fStream.Text(inText);
    if (std::exchange(fCharactersChanged, false)) {
        std::string look = MakeCharacters();
        // Compares the result, not the properties, so that changes which cancel out extend the
        // last run.
        if (look != fLook) {
            fLook = std::move(look);
            return fCharacters.AddRun(GetSize(), *fLook);
        }
    }
    fCharacters.ExtendLastRun(GetSize());
}

// Their length comes first.
std::string xVergoWordText::MakeCharacters() const {
    const xVergoProperties& properties = fFormat.properties;
    const xVergoWordStyle& style = fStyles.GetStyle(properties.GetProperty(PROP_STYLE_SHEET));
    xVergoPropertiesStates which = FindChanges(fStyle->format.properties, properties);
    xVergoWordBytes data;
    data.Byte(0);
    if (!style.isParagraph) {
        // Direct formatting comes behind the style and wins. If the style sets bold and the text
        // turns it off again, that equals the paragraph's style but must still be said.
        for (int32_t id = 0; id < kCharacterProperties; id++) which[id] |= style.gives[id];
        data.Word(kSprmCharacterStyle);
        data.Word(style.number);
    }
    data.Data(MakeWordCharacters(properties, which));
    if (fIsHidden) {
        data.Word(kSprmHidden);
        data.Byte(1);
    }
    if (data.GetSize() == 1) return {};
    // The length leaves out itself and the padding: 5 bytes of formatting make 6, the first being
    // 5.
    data.PutByte(0, data.GetSize() - 1);
    data.Align(2);
    return data.Take();
}

// ---- Paragraphs ----

void xVergoWordText::BeginParagraph() {
    fIsParagraphStart = false;
    const xVergoWordStyle* style = &fStyles.GetStyle(fFormat.properties.GetProperty(PROP_STYLE_SHEET));
    if (!style->isParagraph) style = &fStyles.GetStyle(xVergoStyleSheets::kDefault);
    const auto bullet = char16_t(fFormat.properties.GetProperty(PROP_BULLET));
    // The width of a bullet is worked out from the properties, and a change to those of characters
    // doesn't set fParagraphChanged, so such a paragraph is built anew each time.
    if (fParagraphChanged || style != fStyle || bullet) {
        // A new style is a new base for the differences, even if the text's properties are the
        // same.
        fCharactersChanged |= style != fStyle;
        fParagraphChanged = false;
        fStyle = style;
        fParagraph = MakeParagraph();
    }
    if (bullet) Append(std::u16string{GetBulletCharacter(bullet), '\t'});
}

// A bullet hangs before the text, which a tab leads to.
xVergoFormat xVergoWordText::GetParagraphFormat() const {
    xVergoFormat format = fFormat;
    xVergoProperties& properties = format.properties;
    if (!properties.GetProperty(PROP_BULLET)) return format;
    const int32_t first = properties.GetProperty(PROP_FIRST_INDENT);
    const int32_t width = xVergoFont::GetBulletWidth(properties, fDocument.GetFonts());
    properties.SetProperty(PROP_FIRST_INDENT, first - width);
    // With a left indent of 36, a first indent of 18 and a bullet of 12, the line starts at 42 and
    // the tab leads to 54. Without a first indent it leads to the left indent, which needs no stop
    // in Word.
    if (first != 0) format.tabs.AddTab({int16_t(properties.GetProperty(PROP_LEFT_INDENT) + first)});
    return format;
}

// The number of its style and what differs from that. The length, in words, comes first, perhaps behind a zero.
std::string xVergoWordText::MakeParagraph() const {
    const xVergoFormat format = GetParagraphFormat(), &base = fStyle->format;
    xVergoWordBytes data;
    data.Word(fStyle->number);
    data.Data(MakeWordParagraph(format, FindChanges(base.properties, format.properties), base.tabs));
    const uint32_t size = data.GetSize();
    // An odd size counts the length byte in: 5 bytes give 3 words. An even one gets a zero before
    // it: 6 bytes give 0 and 3. Either way the whole has an even size.
    const std::string length = size % 2 ? std::string(1, char((size + 1) / 2)) : std::string{0, char(size / 2)};
    return length + data.GetData();
}
