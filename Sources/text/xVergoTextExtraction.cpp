/*
 * Converts between plain characters and styled text, and draws from an engine's text the forms
 * that other code needs: plain text, text with a chosen character for each object, and Mac Roman
 * text for spelling. The three writers copy the data they need and walk the copy with a cursor,
 * asking the engine for page numbers as they meet them. They differ in how the cursor treats
 * objects: two let it step into the shown text, while spelling takes each object whole and reads
 * that text itself.
 */
#include "text/xVergoTextExtraction.h"

#include "system/VIntlMgr.h"
#include "text/xVergoObjects.h"

using namespace oldpack;

constexpr UniChar kTab = 9, kLineFeed = 10, kByteOrderMark = 0xFEFF;

// Symbol fonts have their characters in a private range, by their bytes.
static constexpr UniChar FromSymbolRange(UniChar inChar) {
    // 0xF041 becomes 0x41, an A. Control codes from that range are mapped as well, so the tests in
    // ConvertTextToData see them as tabs or returns.
    return (inChar & 0xFF00) == 0xF000 ? inChar & 0xFF : inChar;
}

std::u16string ConvertTextToData(std::u16string_view inText, bool inKeepControls) {
    std::u16string text;
    text.reserve(inText.size());
    UniChar last = 0;
    for (const UniChar unit : inText) {
        // The previous character is kept after mapping, so that a line feed behind a return adds
        // nothing: return, line feed gives one return, while two line feeds give two.
        const UniChar c = FromSymbolRange(unit), previous = std::exchange(last, c);
        if (c == kTab)
            AppendTab(text);
        else if (c == kSoftHyphen)
            AppendSoftHyphen(text);
        else if (c == kReturn || (c == kLineFeed && previous != kReturn))
            text += kReturn;
        else if (c >= ' ' && c != kByteOrderMark)
            text += c;
        else if (inKeepControls && c != 0 && c < ' ' && c != kLineFeed)
            text += kCellMark;
    }
    return text;
}

// What stands for an object beside the text that it shows.
static std::u16string GetObjectText(const xVergoEngine& inText, const xVergoTextCursor& inObject) {
    switch (inObject.GetTag()) {
    case kTabObject: return {kTab};
    case kSoftHyphenObject: return {kSoftHyphen};
    default: return GetPageNumberText(inText, inObject);
    }
}

void WritePlainText(const xVergoEngine& inText, VString& ioText, bool inSelectionOnly, bool inAddLineFeed) {
    inSelectionOnly ? WritePlainText(inText, inText.GetSelectedRange(), ioText, inAddLineFeed)
                    : WritePlainText(inText, {.dataEnd = inText.GetDataSize()}, ioText, inAddLineFeed);
}

void WritePlainText(const xVergoEngine& inText, const xVergoTextRange& inRange, VString& ioText, bool inAddLineFeed) {
    const std::u16string data(inText.GetData(inRange.dataStart, inRange.dataEnd)); // page numbers may move the text
    std::u16string text;
    for (xVergoTextCursor cursor(data, xVergoTextCursor::kShownText, inRange.dataStart); cursor.Next();) {
        if (cursor.IsObject()) text += GetObjectText(inText, cursor);
        if (!cursor.IsText()) continue;
        std::u16string_view rest = cursor.GetText();
        // When no return is left, find gives npos, and adding 1 wraps it to 0, which ends the
        // loop. For "a", return, "b", end is 2: "a" and the return are copied, a line feed
        // follows, and "b" is left for the line after the loop.
        for (size_t end; inAddLineFeed && (end = rest.find(kReturn) + 1) > 0; rest.remove_prefix(end))
            (text += rest.substr(0, end)) += kLineFeed;
        text += rest;
    }
    ioText.AppendUniChars(text.data(), int32_t(text.size()));
}

xVergoMappedText WriteMappedText(const xVergoEngine& inText, const xVergoObjectCharacters& inCharacters) {
    // A result of 0 means that nothing replaces the object, either because the caller gave 0 or
    // because the tag isn't listed.
    const auto characterFor = [&](uint16_t inTag) -> UniChar {
        switch (inTag) {
        case kTabObject: return kTab;
        case kPageBreakObject: return inCharacters.pageBreak;
        case kColumnBreakObject: return inCharacters.columnBreak;
        case kSoftHyphenObject: return inCharacters.softHyphen;
        case kPictureObject: return inCharacters.picture;
        case kPageNumberObject: return inCharacters.pageNumber;
        case kDateObject: return inCharacters.date;
        case kExpressionObject: return inCharacters.expression;
        default: return 0;
        }
    };
    const int32_t from = inText.GetSelectionDataStart();
    const std::u16string data(inText.GetData(from, inText.GetSelectionDataEnd())); // page numbers may move the text
    xVergoMappedText mapped;
    // The cursor goes on into an object's shown text, so a replaced object must have that text
    // skipped. If the object's own part ends at 20 and it shows 5 units, everything that starts
    // before 25 is passed over, nested objects included.
    int32_t replacedEnd = 0;
    for (xVergoTextCursor cursor(data, xVergoTextCursor::kShownText, from); cursor.Next();) {
        if (cursor.GetPosition() < replacedEnd || cursor.IsProperty()) continue;
        if (cursor.IsText()) {
            for (const UniChar c : cursor.GetText()) mapped.text += c == kNoBreakSpace ? inCharacters.noBreakSpace : c;
            continue;
        }
        const uint16_t tag = cursor.GetTag();
        const UniChar character = characterFor(tag);
        const bool isExpression = tag == kHTMLObject || tag == kRTFObject; // which only its own format can show
        if (character || isExpression) replacedEnd = cursor.GetEnd() + int32_t(cursor.GetObject().shown.size());
        // Recorded before the character is appended, so the position is that of the character
        // itself. Tabs, breaks and soft hyphens are replaced but not listed.
        if (character && (tag == kPictureObject || IsComputedTag(tag)))
            mapped.objects.push_back({int32_t(mapped.text.size()), character});
        if (character)
            mapped.text += character;
        else
            mapped.text += GetPageNumberText(inText, cursor);
    }
    return mapped;
}

// One byte for each character, so that positions stay.
static char ToMacRoman(UniChar inChar) {
    // The step moves end past what it wrote. Anything but exactly one byte, be it none or two,
    // becomes a question mark.
    const UniChar* source = &inChar;
    uint8_t bytes[2] = {};
    uint8_t* end = bytes;
    gIntl->UnicodeToMacStep(source, end, std::end(bytes));
    return end == bytes + 1 ? char(bytes[0]) : '?';
}

// Properties are skipped, and objects other than tabs add nothing of their own.
static void AppendSpelling(std::string& ioText, std::u16string_view inShown) {
    for (xVergoTextCursor cursor(inShown); cursor.Next();) {
        if (cursor.IsObject() && cursor.GetTag() == kTabObject) ioText += '\t';
        if (cursor.IsText())
            for (const UniChar c : cursor.GetText()) ioText += ToMacRoman(c);
    }
}

xVergoSpellingText GetSpellingText(const xVergoEngine& inText, bool inParagraph) {
    // Two counts run side by side: from and to are places in the data, while character is a place
    // in the text as the engine counts characters, with an object as one.
    int32_t from = 0, to = inText.GetDataSize(), character = 0;
    if (inParagraph) {
        from = inText.GetParagraphDataStart();
        to = inText.GetParagraphDataEnd();
        character = inText.GetParagraphStart();
    } else if (inText.HasRangeSelected()) {
        from = inText.GetSelectionDataStart();
        to = inText.GetSelectionDataEnd();
        character = inText.GetSelectionStart();
    }
    // Leaves a trailing space out of the word, as the flag counts as 1.
    const int32_t wordStart = inText.GetWordStart(), wordEnd = inText.GetWordEnd() - inText.HasTrailingSpace();

    xVergoSpellingText spelling;
    std::string& text = spelling.text;
    // Must run before the append, since it takes the current size as the start. With 10 bytes
    // written, character at 4 and a run of 5, a word start at 6 lies within 4 to 8 and maps to 10
    // + 6 - 4 = 12. A place outside the walked range leaves its result at 0.
    const auto pass = [&](int32_t inCount) { // what is appended next stands for that many characters
        const auto position = int32_t(text.size());
        for (const auto& [place, found] : {std::pair(wordStart, &spelling.wordStart), {wordEnd, &spelling.wordEnd}})
            if (place >= character && place < character + inCount) *found = position + place - character;
        character += inCount;
    };
    const std::u16string data(inText.GetData(from, to)); // page numbers may move the text
    for (xVergoTextCursor cursor(data, xVergoTextCursor::kWholeObjects, from); cursor.Next();) {
        if (cursor.IsText()) {
            pass(int32_t(cursor.GetText().size()));
            AppendSpelling(text, cursor.GetText());
        } else if (cursor.IsObject()) {
            const uint16_t tag = cursor.GetTag();
            const bool isComputed = IsComputedTag(tag);
            // An object is one character however long its shown text is, so a word that begins at
            // it maps to the start of that text.
            pass(1);
            // Pushed once before and once after the text, so the list holds pairs of begin and
            // end, equal when the object adds no text.
            if (isComputed) spelling.objects.push_back(int32_t(text.size()));
            if (tag < kPageNumberObject)
                text += tag == kTabObject ? '\t' : '*';
            else
                AppendSpelling(text, cursor.GetObject().shown);
            AppendSpelling(text, GetPageNumberText(inText, cursor));
            if (isComputed) spelling.objects.push_back(int32_t(text.size()));
        }
    }
    // A word that ends with the text has its end one past the last character, which no run covers.
    // This extra step maps it to the size of the text.
    pass(1);
    return spelling;
}
