// The characters of a paragraph, with what they stand for.
#include "formats/word/xVergoWordData.h"
#include "formats/word/xVergoWordReader.h"
#include "formats/xVergoComplexLetters.h"
#include "formats/xVergoFields.h"
#include "formats/xVergoReadableColour.h"

constexpr char16_t kFieldStart = 19, kFieldSeparator = 20, kFieldEnd = 21;
constexpr char16_t kPictureCharacter = 1, kDrawnCharacter = 8;

// Goes from run to run: TakeLook puts the formatting at place into fLook and gives the end of the
// run, which is cut at inEnd. ShowInstruction calls this again for a part of an instruction, so it
// may run nested within itself, and fLook has to be the same again when the inner call is over.
void xVergoWordReader::ReadCharacters(int32_t inStart, int32_t inEnd) {
    const std::u16string_view text = fFile.GetText();
    for (int32_t place = inStart; place < inEnd;) {
        const int32_t end = std::min(TakeLook(place), inEnd);
        std::u16string_view run = text.substr(size_t(place), size_t(end - place));
        if (fLook.isDeleted || (fLook.isHidden && fShownInstructions > 0)) {
            place = end;
            continue;
        }
        // With a symbol set, each character of the run stands for that symbol, whatever its own
        // code. A special run of several characters goes through the loop below, so that printable
        // ones among them remain text.
        if (fLook.symbol || (fLook.isSpecial && run.size() == 1)) {
            for (; place < end; place++) AddSpecial(text[size_t(place)], place);
            continue;
        }
        // For "ab", a tab and "c" this adds "ab", hands on the tab with place + 2 and continues
        // with "c". place has to move along with run, because field marks are recognised by their
        // place.
        while (!run.empty()) {
            const auto control = std::ranges::find_if(run, [](char16_t c) { return c < u' '; });
            const auto size = size_t(control - run.begin());
            if (size > 0) AddText(run.substr(0, size));
            place += int32_t(size);
            if (size == run.size()) break;
            fLook.isSpecial ? AddSpecial(run[size], place) : AddControl(run[size], place);
            place++;
            run.remove_prefix(size + 1);
        }
    }
}

// ---- Looks ----

int32_t xVergoWordReader::TakeLook(int32_t inPlace) {
    const xVergoWordFile::Piece* piece = fFile.FindPiece(inPlace);
    if (!piece) return inPlace + 1;
    const uint32_t position = piece->GetPosition(inPlace);
    const xVergoWordRuns::Run run = fCharacterRuns.Find(position);
    // Runs end at a byte of the stream, so this counts characters, rounded up: run.end 105,
    // position 100 and width 2 give 4 / 2 + 1 = 3. The result is at least 1, or ReadCharacters
    // would not get on.
    const uint32_t length = run.end > position ? (run.end - position - 1) / piece->width + 1 : 1;
    const int32_t end = length < uint32_t(piece->end - inPlace) ? inPlace + int32_t(length) : piece->end;

    const bool hasChanges = fFile.HasChanges();
    // The same style and the same address of the run's data mean that fLook still holds. Changes
    // of pieces are not part of this test, so with them fLook is made anew. FindPicture and
    // ShowInstruction set fLookStyle to null because they have read other runs in between.
    if (!hasChanges && fLookStyle == fStyle && fLookChanges == run.data.data()) return end;
    fLookStyle = fStyle;
    fLookChanges = run.data.data();
    // Later changes win: those of the run over the style, and those of the piece over both.
    fLook = fStyle->characters;
    fFormatting.ApplyChpSprms(xVergoWordSprms(run.data, fFile.IsWord97()), fLook);
    if (hasChanges) fFormatting.ApplyChpSprms(fFile.GetChanges(*piece), fLook);
    fSlot = -1;
    return end;
}

// Symbols have the font of the text around, and that of the style where a paragraph begins with them.
void xVergoWordReader::SetLook(xVergoWordCharacters::FontSlot inSlot) {
    // fSlot is the slot whose look the text has already; -1 makes the next call write it anew. It
    // must be reset whenever fLook changes, or text would keep the look from before.
    if (fSlot == int32_t(inSlot)) return;
    fSlot = int32_t(inSlot);
    xVergoProperties& properties = fText.format.properties;
    const int32_t font = fLook.fonts[inSlot];
    const bool hasSymbols = fFormatting.HasSymbols(font);
    // Within a paragraph this is the run's own font, and one with the symbol code page is not
    // remembered, so fTextFont stays at the last font of ordinary text.
    const int32_t ofText = hasSymbols && fText.IsAtParagraphStart() ? fStyle->characters.fonts[0] : font;
    if (fFormatting.GetCodePage(ofText) != kSymbolCodePage) fTextFont = ofText;
    properties.CopyCharacter(fLook.look);
    if (inSlot == xVergoWordCharacters::kComplex) CopyComplexLook(*fLook.complex, properties);
    if (fLook.isStruckTwice) properties.SetProperty(PROP_STRIKE, 1);
    properties.SetProperty(PROP_FONT, fFormatting.FontNumberOfFtc(hasSymbols ? fTextFont : font));
    constexpr int32_t lightGrey = 0xCCCCCC;
    const bool isGrey = fLook.isHidden && (fStory == xVergoWordFile::kMain || fHasShownText); // no header that is off
    if (!fRows.empty() && fLook.look.GetProperty(PROP_BACK_COLOR) == -1)
        properties.SetProperty(PROP_BACK_COLOR, fRows.back().row.GetShade(fRows.back().cell));
    if (isGrey) return properties.SetProperty(PROP_TEXT_COLOR, lightGrey);

    const xVergoProperties& paragraph = fRows.empty() ? properties : fRows.back().format.properties;
    int32_t behind = properties.GetProperty(PROP_BACK_COLOR), colour = properties.GetProperty(PROP_TEXT_COLOR);
    // The automatic colour depends on what is behind the character: its own background, that of
    // the cell set above, or else that of the paragraph.
    if (behind == -1) behind = paragraph.GetProperty(PROP_PARA_BACK_COLOR);
    if (!fLook.hasColour) colour = GetAutomaticColour(behind);
    properties.SetProperty(PROP_TEXT_COLOR, fLook.isRelief ? GetReliefColour(colour, behind) : colour);
}

// ---- Text ----

static xVergoWordCharacters::FontSlot GetFontSlot(char16_t inChar) {
    if (inChar < 0x80) return xVergoWordCharacters::kLatin;
    const bool isFarEastern = (inChar >= 0x3000 && inChar <= 0x9FFF) || (inChar >= 0xF900 && inChar <= 0xFAFF) ||
                              (inChar >= 0xFE20 && inChar <= 0xFE6F) || (inChar >= 0xFF00 && inChar <= 0xFFEF);
    return isFarEastern ? xVergoWordCharacters::kFarEastern : xVergoWordCharacters::kOther;
}

void xVergoWordReader::AddText(std::u16string_view inText) {
    // An instruction is collected before TakesText is asked, as ReadInstruction needs it whether
    // text is taken here or not.
    if (!fFields.empty() && fFields.back().state == Field::kInstruction) fFields.back().instruction += inText;
    if (!TakesText()) return;
    std::u16string decoded;
    // AddPiece has kept the numbers of these bytes, so the text can become bytes again and be
    // decoded by the code page of the run, or else of its first font.
    if (!fFile.IsWord97() && !fFile.HasWideCharacters()) { // they are bytes
        const int32_t codePage = fLook.codePage.value_or(fFormatting.GetCodePage(fLook.fonts[0]));
        const std::string bytes(inText.begin(), inText.end());
        fCharsets.try_emplace(codePage, codePage).first->second.Append(bytes, decoded);
        return AddTextInFont(decoded, xVergoWordCharacters::kLatin);
    }
    const auto& fonts = fLook.fonts;
    while (!inText.empty()) {
        std::u16string_view text = inText.substr(0, FindLookEnd(inText, fIsComplex));
        xVergoWordCharacters::FontSlot slot = GetLetters();
        if (slot != xVergoWordCharacters::kComplex) {
            slot = GetFontSlot(text[0]);
            // Splits where the font changes, not where the slot does: if kLatin and kOther have
            // the same font, "café" stays one part. The first character matches itself, so the
            // part is not empty and the loop gets on.
            const auto other =
                std::ranges::find_if(text, [&](char16_t c) { return fonts[GetFontSlot(c)] != fonts[slot]; });
            text = text.substr(0, size_t(other - text.begin()));
        }
        AddTextInFont(text, slot);
        inText.remove_prefix(text.size());
    }
}

void xVergoWordReader::AddTextInFont(std::u16string_view inText, xVergoWordCharacters::FontSlot inSlot) {
    fHasShownText |= !fLook.isHidden;
    const int32_t font = fLook.fonts[inSlot];
    const bool isOfSymbols = fFormatting.GetCodePage(font) == kSymbolCodePage;
    const std::u16string symbols = isOfSymbols ? ReadSymbols(inText, fFormatting.GetFontName(font)) : std::u16string();
    if (isOfSymbols) inText = symbols;
    // The text of a link is gathered until EndLink makes one object of it. That object has a
    // single look, so the look of the first text is kept for it.
    if (!fFields.empty() && fFields.back().state == Field::kLink) {
        if (fLinkText.empty()) fLinkLook = fLook;
        fLinkText += inText;
        return;
    }
    SetLook(inSlot);
    if (!isOfSymbols) return fText.Append(inText);
    AppendSymbols(fText, inText, [&] { return fFormatting.FontNumberOfFtc(font); });
}

void xVergoWordReader::AddControl(char16_t inChar, int32_t inPlace) {
    enum : char16_t {
        kTab = 9,
        kLineEnd = 11,
        kPageBreak = 12,
        kColumnBreak = 14,
        kHardHyphen = 30,
        kOptionalHyphen = 31
    };
    switch (inChar) {
    case kTab: return AddTab();
    case kHardHyphen: return AddText(u"\u2011");
    case kOptionalHyphen: return AddText(u"\u00AD");
    case kFieldStart:
    case kFieldSeparator:
    case kFieldEnd: return AddFieldMark(inChar, inPlace);
    case kLineEnd:
    case kPageBreak:
    case kColumnBreak: break;
    default: return;
    }
    if (!TakesText()) return;
    if (!fRows.empty()) return GoOnBelow();
    // The gathered link text belongs before the break. EndLink resets fSlot, so SetLook has to
    // follow it. The field stays open, and link text behind the break becomes another object with
    // the same link.
    EndLink();
    SetLook(GetLetters());
    if (inChar == kLineEnd || fStory != xVergoWordFile::kMain)
        fText.EndParagraph();
    else
        fText.EndParagraphWithBreak(inChar == kPageBreak ? kPageBreakObject : kColumnBreakObject);
    fText.format.properties.SetProperty(PROP_FIRST_INDENT, 0); // the paragraph goes on
}

// ---- Characters that stand for something ----

void xVergoWordReader::AddSpecial(char16_t inChar, int32_t inPlace) {
    if (fLook.symbol) return AddText({&fLook.symbol, 1});
    if (inChar >= kFieldStart && inChar <= kFieldEnd) return AddFieldMark(inChar, inPlace);
    if (inChar == kPictureCharacter && fLook.isData && !fFields.empty()) fFields.back().form = fLook.picture;
    if (!TakesText()) return;
    // The low byte of a format is the date and the high byte the time, with the numbers of
    // GetDateFormat: 28 gives 1280, which is 5 << 8 or kHalfDays.
    static constexpr struct {
        char16_t character;
        uint16_t format;
    } kDates[] = {{10, 2}, {11, 256}, {28, 1280}, {29, 5}, {30, 7}, {38, 512}, {39, 3}};
    const auto* date = std::ranges::find(kDates, inChar, [](const auto& row) { return row.character; });
    if (date != std::end(kDates)) return AddComputed(MakeFieldDate(date->format));
    constexpr char16_t handDrawn = 7;
    if (inChar == 0) AddComputed(MakePageNumber(uint32_t(settings.numbering)));
    const bool isShadow = inPlace > 0 && fFile.GetText()[size_t(inPlace) - 1] == kDrawnCharacter; // of what is drawn
    if (inChar == kPictureCharacter && fLook.picture >= 0 && !fLook.isData && !isShadow)
        AddBlock(fPictures.MakeInline(uint32_t(fLook.picture)));
    if (inChar == kDrawnCharacter) AddDrawn(inPlace);
    constexpr char16_t lastCode = 41, symbol = 40; // what is behind them is text, whatever it is marked as
    if (inChar > lastCode || inChar == symbol) AddText({&inChar, 1});
    if (inChar == handDrawn) fPictures.counts.objects++;
}

// A text box is not shown, but a picture in it is.
void xVergoWordReader::AddDrawn(int32_t inPlace) {
    const bool isHeader = fStory == xVergoWordFile::kHeaders;
    const int32_t place = inPlace - fFile.GetStory(fStory).start;
    const auto textBox = fPictures.FindTextBox(place, isHeader);
    const std::u16string picture = textBox ? FindPicture(*textBox) : std::u16string();
    AddBlock(picture.empty() ? fPictures.MakeDrawn(place, isHeader) : picture);
}

// Looks at the first character of each run in the box until it has a picture. TakeLook overwrites
// fLook on the way, so the look of the drawn character is put back, and the two resets keep later
// calls from relying on what was read here.
std::u16string xVergoWordReader::FindPicture(xVergoWordFile::Range inTextBox) {
    const xVergoWordCharacters look = fLook;
    std::u16string picture;
    for (int32_t place = inTextBox.start; place < inTextBox.end && picture.empty();) {
        const int32_t end = TakeLook(place);
        const bool isPicture = fFile.GetText()[size_t(place)] == kPictureCharacter && fLook.isSpecial && !fLook.isData;
        if (isPicture && fLook.picture >= 0) picture = fPictures.MakeInline(uint32_t(fLook.picture));
        place = end;
    }
    fLook = look;
    fLookStyle = nullptr;
    fSlot = -1;
    return picture;
}

void xVergoWordReader::AddTab() {
    if (!fRows.empty()) return AddText(u" "); // tabs lead from cell to cell
    if (!fFields.empty() && fFields.back().state == Field::kLink) {
        fLinkText += u'\t';
        return;
    }
    std::u16string block;
    AppendTab(block);
    AddBlock(block);
}

void xVergoWordReader::AddBlock(std::u16string_view inBlock) {
    if (inBlock.empty() || !TakesText()) return;
    fHasShownText |= !fLook.isHidden;
    // Link text gathered so far comes before the block. EndLink itself gets here again through
    // AddComputed, but it has emptied fLinkText by then, so the inner call returns at once.
    EndLink();
    SetLook(GetLetters());
    fText.AppendObject(inBlock);
}

void xVergoWordReader::AddComputed(const xVergoComputedObject& inObject) {
    std::u16string block;
    inObject.AppendTo(block);
    AddBlock(block);
}

// ---- Fields ----

// Of a picture in no format of ours, what comes next to it.
static uint16_t GetDateFormat(const xVergoFieldInstruction& inField) {
    enum : uint16_t { kWeekday = 2, kLongWeekday = 3, kShortYear = 4, kLongMonth = 5, kMonth = 6, kShortDate = 7 };
    enum : uint16_t { kSeconds = 1 << 8, kMinutes = 2 << 8, kHalfDays = 5 << 8, kTimes = 0xFF00 };
    static constexpr struct {
        std::u16string_view part;
        uint16_t format;
    } kParts[] = {{u"dddd", kLongWeekday}, {u"jjjj", kLongWeekday}, {u"gggg", kLongWeekday}, {u"ddd", kWeekday},
                  {u"jjj", kWeekday},      {u"ggg", kWeekday},      {u"MMMM", kLongMonth},   {u"MMM", kMonth},
                  {u"yyyy", kShortDate},   {u"yy", kShortYear},     {u"/", kShortDate},      {u"AM", kHalfDays},
                  {u"PM", kHalfDays},      {u"am/", kHalfDays},     {u":ss", kSeconds},      {u":", kMinutes}};
    std::u16string picture = inField.argument;
    std::erase(picture, u'\\');
    uint16_t format = GetFieldDateFormat(picture);
    // Date and time are filled separately, by the first part that fits, so longer parts stand
    // before shorter ones. If "HH:mm:ss" has no time yet, ":ss" gives kSeconds, and ":" then finds
    // the time taken.
    for (const auto& [part, partFormat] : kParts) {
        const auto mask = uint16_t(partFormat & kTimes ? kTimes : ~kTimes);
        if (!(format & mask) && picture.find(part) != picture.npos) format |= partFormat;
    }
    if (format) return format;
    return inField.word == u"date" ? uint16_t(kShortDate) : uint16_t(kMinutes);
}

// Tables list the marks of all fields, and those of ends say whether they are.
std::set<int64_t> xVergoWordReader::FindLockedFields(const xVergoWordFile& inFile) {
    constexpr size_t positionSize = 4, markSize = 2;
    constexpr uint8_t markBits = 0x1F, isLocked = 0x10;
    std::set<int64_t> locked;
    for (const auto& [part, story] :
         {std::pair(kWordFields, xVergoWordFile::kMain), std::pair(kWordHeaderFields, xVergoWordFile::kHeaders)}) {
        const std::string_view table = inFile.GetPart(part);
        // There is one position more than there are marks, so n marks take 6 * n + 4 bytes and the
        // division drops the 4: 22 bytes give 3 marks, which begin at 4 * 4 = 16.
        const size_t count = table.size() / (positionSize + markSize);
        std::vector<int64_t> open;
        for (size_t i = 0; i < count; i++) {
            const size_t entry = (count + 1) * positionSize + i * markSize;
            const int mark = GetWordNumber<uint8_t>(table, entry) & markBits;
            if (mark == kFieldStart) open.push_back(GetWordNumber<int32_t>(table, i * positionSize));
            if (mark != kFieldEnd || open.empty()) continue;
            // The flag is with the end mark, but AddFieldMark asks when it meets the start. So the
            // place of the last start still open is kept, counted from the beginning of the whole
            // text.
            if (GetWordNumber<uint8_t>(table, entry + 1) & isLocked)
                locked.insert(inFile.GetStory(story).start + open.back());
            open.pop_back();
        }
    }
    return locked;
}

// Settles what a field shows once its instruction is complete. The first that applies wins: an
// object made now, a symbol, a link whose text is gathered, or nothing. Otherwise the stored
// result follows, and ShowInstruction fills in when that is empty.
void xVergoWordReader::ReadInstruction(Field& ioField, int32_t inEnd) {
    const xVergoFieldInstruction instruction = ReadFieldInstruction(ioField.instruction);
    std::optional<xVergoComputedObject> object;
    // A locked date gets no object, so that its stored result can stay.
    if (!instruction.IsDate())
        object = MakeFieldObject(instruction, settings.numbering);
    else if (!ioField.isLocked)
        object = MakeFieldDate(GetDateFormat(instruction));
    const bool isInLink = &ioField != fFields.data() && (&ioField)[-1].state == Field::kLink;
    // The state has to change before anything is added, since AddText appends to the instruction
    // as long as it is kInstruction. Within a link, kLink makes the text of this field part of the
    // outer one.
    ioField.state = isInLink ? Field::kLink : Field::kResult;
    if (object) {
        AddComputed(*object);
        ioField.state = Field::kDropped;
    } else if (instruction.symbol && !isInLink) {
        const xVergoWordCharacters look = fLook;
        // The font of the instruction is meant for this one symbol, so it fills fLook for a
        // moment. fSlot is reset before and after, or SetLook could take the look as written
        // already.
        fLook.fonts.fill(fFormatting.FindFont(instruction.argument));
        fSlot = -1;
        SetLook(xVergoWordCharacters::kLatin);
        AppendSymbols(fText, {&instruction.symbol, 1}, [&] { return fFormatting.FontNumberOfFtc(fLook.fonts[0]); });
        fHasShownText |= !fLook.isHidden;
        fLook = look;
        fSlot = -1;
        ioField.state = Field::kDropped;
    } else if (!instruction.link.empty() && !isInLink) {
        ioField.link = instruction.link;
        ioField.state = Field::kLink;
    } else if (instruction.HidesResult()) {
        ioField.state = Field::kDropped;
    } else {
        // This may read further fields, and fFields can move its elements when it grows, so
        // ioField must not be used after the call.
        ShowInstruction(instruction.word, inEnd);
    }
}

// What somebody has chosen stands behind a header like that of a picture.
static xVergoFormField ReadFormField(std::string_view inData, int64_t inPlace) {
    constexpr size_t mostEntries = 32, longest = 255; // many fields may have the same data
    constexpr int32_t texts = 5;                      // of help, and names of macros
    // A place behind the data, or a negative one, which is huge as size_t, leaves nothing to read;
    // the numbers are 0 then and the form has no entries.
    std::string_view data = inData.substr(std::min(size_t(inPlace), inData.size()));
    data = data.substr(0, GetWordNumber<uint32_t>(data, 0));
    TakeWordBytes(data, GetWordNumber<uint16_t>(data, 4) + 4u);
    xVergoFormField form;
    form.chosen = TakeWordNumber<uint16_t>(data) >> 2 & 0x1F;
    TakeWordBytes(data, 4);
    // A text is its length, its characters and two more bytes: length 3 takes 2 + 6 + 2 = 10.
    const auto skipText = [&] { TakeWordBytes(data, 2u * TakeWordNumber<uint16_t>(data) + 2); };
    skipText(); // its name
    form.standard = TakeWordNumber<uint16_t>(data);
    for (int32_t i = 0; i < texts; i++) skipText();
    TakeWordBytes(data, 2);
    const size_t count = std::min<size_t>(TakeWordNumber<uint16_t>(data), mostEntries);
    TakeWordBytes(data, 2);
    while (form.entries.size() < count) {
        const size_t length = TakeWordNumber<uint16_t>(data);
        form.entries.push_back(TakeWordText(data, std::min(length, longest)));
        // The rest of a cut entry is skipped, or the next length would be read from its middle: of
        // 300 characters 45 are left over, which are 90 bytes.
        TakeWordBytes(data, 2 * (length - form.entries.back().size()));
    }
    return form;
}

// What was chosen in a form; or a part of the instruction, which is read once more, now as the text that it is.
void xVergoWordReader::ShowInstruction(std::u16string_view inWord, int32_t inEnd) {
    constexpr int32_t mostShown = 10; // one within the other
    const std::u16string_view text = fFile.GetText();
    // inEnd is the mark behind the instruction. If anything but blanks and separators stands
    // before the end of the field, there is a stored result, and nothing is done here.
    const size_t result = text.find_first_not_of(u" \u00A0\x14", size_t(inEnd));
    if (fShownInstructions == mostShown || (result < text.size() && text[result] != kFieldEnd)) return;

    const size_t depth = fFields.size(), start = size_t(fFields.back().start);
    const std::u16string choice =
        fFile.IsWord97() ? ReadFormField(fFile.GetData(), fFields.back().form).GetText(inWord) : std::u16string();
    const std::u16string_view part = FindShownPart(text.substr(start, size_t(inEnd) - start));
    if (choice.empty() && part.empty()) return;
    const xVergoWordCharacters look = fLook;
    // FindShownPart gives a view into text, so the distance of the pointers is the place to read
    // from.
    const int32_t place = part.empty() ? 0 : int32_t(part.data() - text.data());
    fShownInstructions++;
    part.empty() ? AddText(choice) : ReadCharacters(place, place + int32_t(part.size()));
    fShownInstructions--;
    fLook = look;
    fLookStyle = nullptr;
    fSlot = -1;
    // Marks in the part may lack their partners, so the stack goes back to its depth from before;
    // the field is then the last one again and its result can be dropped.
    fFields.resize(depth);
    fFields.back().state = Field::kDropped;
}

void xVergoWordReader::AddFieldMark(char16_t inMark, int32_t inPlace) {
    constexpr size_t mostFields = 1000; // one within the other
    if (inMark == kFieldStart) {
        // A field that begins where no text is taken is dropped from the start. It still gets an
        // entry, because its end mark will remove one.
        const bool isShown = TakesText();
        const bool isLocked = fLockedFields.contains(inPlace) || (!fFields.empty() && fFields.back().isLocked);
        if (fFields.size() < mostFields)
            fFields.push_back({isShown ? Field::kInstruction : Field::kDropped, isLocked, inPlace + 1});
        return;
    }
    if (fFields.empty()) return;
    // This happens at the separator, or at the end mark of a field without one. ReadInstruction
    // changes the state, so it is not done twice.
    if (fFields.back().state == Field::kInstruction) ReadInstruction(fFields.back(), inPlace);
    if (inMark == kFieldSeparator) return;
    // EndLink looks for the link in fFields, so it must come before the field is removed.
    if (!fFields.back().link.empty()) EndLink();
    fFields.pop_back();
}

// Links have a look of their own, but for the font.
void xVergoWordReader::EndLink() {
    if (fLinkText.empty()) return;
    const std::u16string text = std::exchange(fLinkText, {});
    // The text may come from a field within the link that has no link itself, so the search goes
    // outwards from the innermost one.
    const auto field =
        std::ranges::find_if(fFields.rbegin(), fFields.rend(), [](const Field& f) { return !f.link.empty(); });
    if (field == fFields.rend()) return;
    // AddComputed writes with fLook, so the look of the link's first text takes its place until
    // the second swap. fSlot is reset both times, as it tells the slot but not whose look was
    // written.
    std::swap(fLook, fLinkLook);
    fLook.look.SetProperty(PROP_UNDERLINE, 0);
    fLook.look.SetProperty(PROP_TEXT_COLOR, 0);
    fSlot = -1;
    AddComputed(MakeFieldLink(field->link, text));
    std::swap(fLook, fLinkLook);
    fSlot = -1;
}
