/*
 * Texts become one stream of 16-bit characters, while runs beside it record up to which position
 * each formatting holds. AddArea() walks a text: properties only change fFormat and raise flags,
 * and whatever gives characters, be it text, a break, a field or a picture, ends in
 * AddCharacters(). That cuts at paragraph ends and has BeginParagraph() settle the style before
 * Append() writes, because character formatting is stated as a difference from fStyle. A
 * paragraph's run is recorded at its end, when all its text has been seen.
 */
#include "formats/word/xVergoWordTextWriter.h"

#include "Platform/Bytes.h"
#include "formats/word/xVergoWordFormat.h"
#include "formats/word/xVergoWordLookWriter.h"
#include "formats/xVergoCharset.h"
#include "formats/xVergoFields.h"
#include "graphics/VPicture.h"
#include "layout/xVergoFont.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>

constexpr char16_t kWordPageBreak = 12, kWordColumnBreak = 14, kWordOptionalHyphen = 31;

static std::string MakeSprm(xVergoWordSprm inSprm, int32_t inValue) {
    xVergoWordBytes data;
    data.Word(inSprm);
    // The top three bits of a code tell the size of its value: 0x2403 gives 1, and one byte
    // follows; 0x840F gives 4, and two follow. Codes with longer values can't be made here.
    const bool isShort = inSprm >> 13 < 2; // of a byte
    isShort ? data.Byte(uint32_t(inValue)) : data.Word(uint32_t(inValue));
    return data.Take();
}
static std::string MakeSwitch(xVergoWordSprm inSprm) { return MakeSprm(inSprm, 1); }

// ---- Texts ----

void xVergoWordTextWriter::AddArea(xVergoAreaNumber inNumber, bool inIsHidden) {
    fText = &fDocument.GetText(inNumber);
    fArea = inNumber;
    fFormat = {};
    fMeaning = inIsHidden ? MakeSwitch(kSprmHidden) : std::string();
    fCharactersChanged = fParagraphChanged = true;
    AddItems(fText->Walk(0, fText->GetDataSize()));
    // Closes the last paragraph, so even an empty text has one, and the next text finds
    // fIsParagraphStart set.
    AddCharacter(kReturn);
}

void xVergoWordTextWriter::AddEmptyParagraph() {
    fFormat = fStyles.GetStyle(xVergoStyleSheets::kDefault).format;
    // Else the text of a hidden area would pass its hiding on to this paragraph.
    fMeaning.clear();
    fCharactersChanged = fParagraphChanged = true;
    AddCharacter(kReturn);
}

void xVergoWordTextWriter::AddItems(xVergoTextCursor inCursor) {
    constexpr int32_t step = 1 << 16;
    inCursor.LimitText(step);
    // Runs that end at 65,000 and 70,000 give one report, at 70,000; the next is due from 135,536.
    for (int32_t next = step; inCursor.Next();) {
        if (inCursor.IsProperty()) {
            // Formatting is only marked as changed here and made when characters follow, so
            // several properties in a row cost one making.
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
void xVergoWordTextWriter::AddText(std::u16string_view inText) {
    // Left in, a 12 or 14 would end a paragraph in AddCharacters(). Breaks and tabs that are meant
    // come as objects, which go past this filter.
    const auto isControl = [](char16_t c) { return c < ' ' && c != kReturn; };
    if (std::ranges::none_of(inText, isControl)) return AddCharacters(inText);
    std::u16string text(inText);
    std::erase_if(text, isControl);
    AddCharacters(text);
}

// What is computed becomes text. Expressions in HTML and RTF mean nothing here.
void xVergoWordTextWriter::AddObject(const xVergoTextCursor& inCursor) {
    switch (inCursor.GetTag()) {
    case kTabObject: fDirection.AddTab(); return AddCharacter('\t');
    case kSoftHyphenObject: return AddCharacter(kWordOptionalHyphen);
    case kPageBreakObject: return AddCharacter(kWordPageBreak);
    case kColumnBreakObject: return AddCharacter(kWordColumnBreak);
    case kPictureObject:
        if (const auto picture = xVergoPictureObject::Read(inCursor.GetObject())) AddPicture(*picture);
        return;
    case kPageNumberObject: return AddPageNumber(inCursor);
    default: break;
    }
    // The value is a text with properties of its own and is walked like any other. The flag tells
    // fDirection that these characters are computed; a hyperlink's count as plain text.
    fIsInField = inCursor.GetTag() != kHyperlinkObject;
    if (const auto object = xVergoComputedObject::Read(inCursor.GetObject())) AddItems(xVergoTextCursor(object->value));
    fIsInField = false;
}

// ---- Fields and pictures ----

void xVergoWordTextWriter::AddMark(char16_t inChar, const std::string& inMeaning) {
    // The character needs a run of its own: the flag is raised before it to begin that run and
    // after it to end it, or the text behind would count as a mark, too.
    const std::string meaning = fMeaning;
    fMeaning += inMeaning + MakeSwitch(kSprmSpecial);
    fCharactersChanged = true;
    AddCharacter(inChar);
    fMeaning = meaning;
    fCharactersChanged = true;
}

enum WordFieldMark : uint8_t { kFieldBegin = 19, kFieldResult = 20, kFieldEnd = 21 };

void xVergoWordTextWriter::AddFieldMark(uint8_t inMark, uint8_t inKind) {
    // The position must be read after this: in a paragraph that begins at 10, a bullet and its tab
    // take 10 and 11, and the mark stands at 12.
    if (fIsParagraphStart) BeginParagraph(); // which may write a bullet
    fFields.push_back({GetSize(), inMark, inKind});
    AddMark(inMark);
}

// Other programs count the pages anew.
void xVergoWordTextWriter::AddPageNumber(const xVergoTextCursor& inCursor) {
    const auto object = xVergoComputedObject::Read(inCursor.GetObject());
    if (!object || object->reference.size() != sizeof(uint32_t)) return;
    const uint32_t format = platform::GetU32(object->reference.data());
    constexpr uint8_t pageNumber = 33, pageCount = 26, hasResult = 0x80;
    // A field is its instruction and its last result, parted by three marks in this order. The
    // kind of the first mark names the field, that of the last holds flags.
    AddFieldMark(kFieldBegin, format & kPageCountFlag ? pageCount : pageNumber);
    AddCharacters(MakePageNumberInstruction(format));
    AddFieldMark(kFieldResult, 0xFF);
    AddCharacters(GetPageNumberText(*fText, inCursor));
    AddFieldMark(kFieldEnd, hasResult);
}

std::string xVergoWordTextWriter::MakeFieldTable(uint32_t inFrom, uint32_t inTo) const {
    xVergoWordBytes places, kinds;
    for (const auto& [position, mark, kind] : fFields) {
        if (position < inFrom || position >= inTo) continue;
        // All positions come first, with one more for the end, then two bytes for each mark. Marks
        // at 105, 109 and 111 among the characters from 100 to 200 give 5, 9, 11, 100 and six
        // bytes: 22 in all.
        places.Long(position - inFrom);
        kinds.Byte(mark);
        kinds.Byte(kind);
    }
    if (places.GetSize() == 0) return {};
    places.Long(inTo - inFrom);
    return places.GetData() + kinds.GetData();
}

void xVergoWordTextWriter::AddPicture(const xVergoPictureObject& inObject) {
    constexpr char16_t picture = 1;
    xVergoPictureObject object = inObject;
    object.id = 0; // not to be kept when it was not drawn yet
    fDocument.GetArea(fArea).lines.FitPicture(object, fFormat);
    const auto image = GetTextPicture(*fText, object);
    uint32_t place;
    if (!image || !fPictures.Add(*image->GetData(), object.width, object.height, place)) return;
    xVergoWordBytes data;
    // The place takes four bytes, more than MakeSprm() writes. A picture that could not be stored
    // has returned above and leaves no character.
    data.Word(kSprmPicture);
    data.Long(place);
    AddMark(picture, data.GetData());
}

// ---- Characters ----

// The length of a paragraph's formatting, in words, comes first, perhaps behind a zero.
static std::string AddLength(const std::string& inParagraph) {
    const size_t size = inParagraph.size();
    // The whole comes out even. Five bytes get a 3 before them, which counts itself: six bytes,
    // three words. Six bytes get 0 and 3, and the 3 counts only what follows.
    return (size % 2 ? std::string(1, char((size + 1) / 2)) : std::string{0, char(size / 2)}) + inParagraph;
}

static bool EndsWordParagraph(char16_t inChar) {
    return inChar == kReturn || inChar == kWordPageBreak || inChar == kWordColumnBreak;
}

void xVergoWordTextWriter::AddCharacters(std::u16string_view inText) {
    // The character that ends a paragraph belongs to it. Of "ab", a return and "cd", the first
    // pass writes three characters and records the paragraph; the second begins another, which
    // stays open for the next call.
    while (!inText.empty()) {
        if (fIsParagraphStart) BeginParagraph();
        const auto end = std::ranges::find_if(inText, EndsWordParagraph);
        const bool endsParagraph = end != inText.end();
        const size_t count = size_t(end - inText.begin()) + endsParagraph;
        Append(inText.substr(0, count));
        fDirection.Add(inText.substr(0, count), fIsInField);
        inText.remove_prefix(count);
        if (!endsParagraph) continue;
        // MakeDirection() uses up what fDirection has gathered, so it is called once for each
        // paragraph and after its last characters were added.
        fParagraphs.AddRun(GetSize(), AddLength(fParagraph + MakeDirection()));
        fBoundaries.AddRun(GetSize(), {});
        fIsParagraphStart = true;
    }
}

void xVergoWordTextWriter::Append(std::u16string_view inText) {
    fStream.Text(inText);
    // The text is already in the stream, so GetSize() is where its run ends. A look equal to the
    // last one only lengthens that run; fLook is unset at first, and the first text opens a run
    // even with an empty look.
    if (std::exchange(fCharactersChanged, false)) {
        std::string look = MakeCharacters();
        if (look != fLook) {
            fLook = std::move(look);
            return fCharacters.AddRun(GetSize(), *fLook);
        }
    }
    fCharacters.ExtendLastRun(GetSize());
}

// Their length comes first.
std::string xVergoWordTextWriter::MakeCharacters() const {
    const xVergoProperties& properties = fFormat.properties;
    const xVergoWordStyle& style = fStyles.GetStyle(properties.GetProperty(PROP_STYLE_SHEET));
    xVergoPropertiesStates which = FindChanges(fStyle->format.properties, properties);
    const auto hasShade = [&](int32_t id) { return properties.GetProperty(id) != -1; };
    if (hasShade(PROP_BACK_COLOR) || hasShade(PROP_PARA_BACK_COLOR)) // Word chooses a colour where none is said
        which[PROP_TEXT_COLOR] = true;
    xVergoWordBytes data;
    data.Byte(0);
    if (!style.isParagraph) {
        // What the character style gives is stated even where the text agrees with its paragraph's
        // style. Otherwise plain text under a style that gives bold would turn bold, as no
        // difference was found.
        for (int32_t id = 0; id < kCharacterProperties; id++) which[id] |= style.gives[id];
        data.Word(kSprmCharacterStyle);
        data.Word(style.number);
    }
    data.Data(BuildChpGrpprl(properties, which));
    data.Data(fMeaning);
    if (data.GetSize() == 1) return {};
    // The length leaves out its own byte and the padding, so it must be set before Align(): six
    // bytes of formatting make seven, the length says 6, and eight are returned.
    data.PutByte(0, data.GetSize() - 1);
    data.Align(2);
    return data.Take();
}

// ---- Paragraphs ----

void xVergoWordTextWriter::BeginParagraph() {
    fIsParagraphStart = false;
    const xVergoWordStyle* style = &fStyles.GetStyle(fFormat.properties.GetProperty(PROP_STYLE_SHEET));
    // A paragraph can't take a character style; MakeCharacters() states that one for the
    // characters.
    if (!style->isParagraph) style = &fStyles.GetStyle(xVergoStyleSheets::kDefault);
    const auto bullet = char16_t(fFormat.properties.GetProperty(PROP_BULLET));
    // Otherwise fParagraph is used again. With a bullet it is always made anew, since the bullet's
    // width can change with character properties, which don't raise fParagraphChanged. A new
    // fStyle also changes what characters differ from.
    if (fParagraphChanged || style != fStyle || bullet) {
        fCharactersChanged = true;
        fParagraphChanged = false;
        fStyle = style;
        fParagraph = MakeParagraph();
    }
    // Append() keeps the bullet away from fDirection, which is to judge the paragraph by its text.
    if (bullet) Append(std::u16string{GetBulletCharacter(bullet), '\t'});
}

// A bullet hangs before the text, which a tab leads to.
xVergoFormat xVergoWordTextWriter::GetParagraphFormat() const {
    xVergoFormat format = fFormat;
    xVergoProperties& properties = format.properties;
    if (!properties.GetProperty(PROP_BULLET)) return format;
    const int32_t first = properties.GetProperty(PROP_FIRST_INDENT);
    const int32_t width = xVergoFont::GetBulletWidth(properties, fDocument.GetFonts());
    properties.SetProperty(PROP_FIRST_INDENT, first - width);
    // With a left indent of 36, a first indent of 18 and a bullet 12 wide, the bullet stands at 42
    // and the tab leads to 54. Without a first indent the line hangs, and Word stops at the left
    // indent by itself.
    if (first != 0) format.tabs.AddTab({int16_t(properties.GetProperty(PROP_LEFT_INDENT) + first)});
    return format;
}

// Word begins at the right when no alignment is said, and counts indents from the sides of the page.
std::string xVergoWordTextWriter::MakeDirection() {
    const xVergoProperties& properties = fFormat.properties;
    const int32_t alignment = properties.GetProperty(PROP_ALIGNMENT);
    if (!fDirection.TakeRightToLeft(alignment)) return {};
    std::string changes = MakeSwitch(kSprmRightToLeft) + MakeSprm(kSprmAlignment, alignment);
    // These follow the paragraph's other formatting and so override its indents: left 36 and right
    // 0 become left 0 and right 36.
    if (IsMirrored(true, alignment))
        changes += MakeSprm(kSprmLeftIndent, properties.GetProperty(PROP_RIGHT_INDENT) * kTwips) +
                   MakeSprm(kSprmRightIndent, properties.GetProperty(PROP_LEFT_INDENT) * kTwips);
    return changes;
}

// The number of its style and what differs from that.
std::string xVergoWordTextWriter::MakeParagraph() const {
    const xVergoFormat format = GetParagraphFormat(), &base = fStyle->format;
    xVergoWordBytes data;
    data.Word(fStyle->number);
    data.Data(BuildPapGrpprl(format, FindChanges(base.properties, format.properties), base.tabs));
    return data.Take();
}
