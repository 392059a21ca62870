/*
 * Gathers page settings, section breaks and document information from a Word file. The constructor
 * of xVergoWordPage sets defaults, then lets the changes of the first section and the document
 * properties overwrite them, so whatever the file leaves out keeps its default. Later sections add
 * only the place and kind of their break. ReadWordInfos is independent of this and fills in dates
 * and texts from two sources, the second of which only closes gaps left by the first.
 */
#include "formats/word/xVergoWordPage.h"

#include "Platform/text/Unicode.h"
#include "formats/word/xVergoWordData.h"

using namespace oldpack;

// ---- Sections ----

constexpr uint16_t kNextColumn = 1, kLeftPage = 3, kRightPage = 4;

// The part holds inCount + 1 positions of 4 bytes, then inCount entries of 12, with the place of
// the changes at offset 2. For the second of three sections that is 4 * 4 + 12 + 2 = 30. A place
// outside the main stream means no changes.
static std::string_view GetSectionChanges(const xVergoWordFile& inFile, std::string_view inSections, size_t inIndex,
                                          size_t inCount) {
    constexpr size_t entrySize = 12, positionSize = 4, changes = 2;
    const auto position =
        GetWordNumber<uint32_t>(inSections, (inCount + 1) * positionSize + inIndex * entrySize + changes);
    if (position >= inFile.GetMain().size()) return {};
    std::string_view data = inFile.GetMain().substr(position);
    return TakeWordBytes(data, TakeWordNumber<uint16_t>(data));
}

static uint16_t GetBreak(xVergoWordSprms inChanges) { // before the section
    // A section that says nothing begins on a new page. Of several breaks the last counts; 0 stays
    // 0 for none, 1 is a column, and all others, left and right pages included, become a page
    // break.
    uint16_t kind = kNextColumn + 1;
    while (inChanges.Next())
        if (inChanges.GetCode() == kSprmSectionBreak) kind = uint16_t(inChanges.GetUnsigned(0, 1));
    return kind == 0 ? 0 : kind == kNextColumn ? uint16_t(kColumnBreakObject) : uint16_t(kPageBreakObject);
}

xVergoWordPage::xVergoWordPage(const xVergoWordFile& inFile) {
    constexpr int32_t inch = 72;
    params.paperRect.SetSize(612, 792);
    params.leftMargin = params.rightMargin = inch + inch / 4;
    params.topMargin = params.bottomMargin = inch;
    params.columnSpacing = params.defaultTab = inch / 2;
    params.unit = xVergoDocParams::kPoints;

    ReadSections(inFile);
    ReadDop(inFile);
}

// Breaks stand between all of them; the rest is taken from the first.
void xVergoWordPage::ReadSections(const xVergoWordFile& inFile) {
    constexpr size_t sectionSize = 16, positionSize = 4;
    const std::string_view sections = inFile.GetPart(kWordSections);
    // Each section takes 16 bytes, a position and an entry, and one more position ends the row: 52
    // bytes make 3 sections. The comparison keeps the subtraction from wrapping round for a part
    // that is too short.
    const size_t count = sections.size() > positionSize ? (sections.size() - positionSize) / sectionSize : 0;
    if (count > 0) ApplySepSprms(xVergoWordSprms(GetSectionChanges(inFile, sections, 0, count), inFile.IsWord97()));
    for (size_t i = 1; i < count; i++) {
        const xVergoWordSprms next(GetSectionChanges(inFile, sections, i, count), inFile.IsWord97());
        // Where this section begins the one before it ends, so the break belongs on the character
        // before. Its kind, though, is told by the section that follows. A position of 0 has no
        // character before it and is left out.
        const int32_t end = GetWordNumber<int32_t>(sections, i * positionSize);
        if (end > 0) sectionEnds.push_back({end - 1, GetBreak(next)});
    }
    std::ranges::stable_sort(sectionEnds, {}, &xVergoWordReader::Settings::SectionEnd::place);
}

void xVergoWordPage::ReadDop(const xVergoWordFile& inFile) {
    const std::string_view properties = inFile.GetPart(kWordProperties);
    const auto first = GetWordNumber<uint16_t>(properties, 0), second = GetWordNumber<uint16_t>(properties, 6);
    params.widowControl = first & 2;
    params.facingPages = second & 0x20;
    params.leftRightDifferent = first & 1;
    // A 0 keeps the default of half an inch; 720 twips give 36 points.
    if (const auto tab = GetWordNumber<uint16_t>(properties, 10)) params.defaultTab = tab / kTwips;
    // The view is in the low three bits, and only Word 97 files are asked for it.
    const uint32_t view = GetWordNumber<uint16_t>(properties, 0x52) & 7;
    params.viewMode = inFile.IsWord97() && view == 1 ? xVergoDocParams::kPageView : xVergoDocParams::kNormalView;
}

// Each change is looked at in two ways: number and points keep the sign, which margins need, while
// value is unsigned and capped at 65535, so that it fits int32_t without turning negative. A later
// change overwrites an earlier one of its kind, and unknown ones are passed over.
void xVergoWordPage::ApplySepSprms(xVergoWordSprms inChanges) {
    xVergoDocParams& p = params;
    while (inChanges.Next()) {
        const int32_t number = inChanges.GetNumber(), points = number / kTwips;
        const auto value = int32_t(std::min<uint32_t>(inChanges.GetUnsigned(), UINT16_MAX));
        switch (inChanges.GetCode()) {
        case kSprmSectionBreak:
            // Only breaks to a left or right page tell on which side the first page lies. Others
            // leave it as it is.
            if (value == kLeftPage || value == kRightPage) p.firstPageRight = value == kRightPage;
            break;
        case kSprmTitlePage: p.firstPageSpecial = value; break;
        case kSprmPageNumbering:
            numbering = size_t(value) < std::size(kWordNumberings) ? kWordNumberings[value] : 0;
            break;
        case kSprmHeaderKinds: headerKinds = uint32_t(value); break;
        case kSprmColumnLine: p.columnSeparator = value; break;
        // The file stores one column less than there are, so 1 means two columns.
        case kSprmColumns: p.columnCount = int16_t(std::min(value, xVergoDocParams::kMaxColumns) + 1); break;
        case kSprmColumnSpacing: p.columnSpacing = points; break;
        case kSprmFirstPageNumber: p.firstPageNumber = number; break;
        case kSprmPageWidth: p.paperRect.width = value / kTwips; break;
        case kSprmPageHeight: p.paperRect.height = value / kTwips; break;
        case kSprmLeftMargin: p.leftMargin = points; break;
        case kSprmRightMargin: p.rightMargin = points; break;
        case kSprmTopMargin: p.topMargin = std::abs(points); break; // negative: exactly so
        case kSprmBottomMargin: p.bottomMargin = std::abs(points); break;
        case kSprmGutter: p.binding = points; break;
        case kSprmHeaderTop: headerDistance = value / kTwips; break;
        case kSprmFooterBottom: footerDistance = value / kTwips; break;
        default: break;
        }
    }
}

// ---- What it says of itself ----

static void SetWordTime(uint32_t inTime, VDate& ioDate, VHour& ioHour) {
    // No time is given, so date and hour stay as they were. Otherwise, from the lowest bit, there
    // are 6 bits of minutes, 5 of hours, 5 of the day, 4 of the month and 9 of years since 1900.
    // Low bits of 926 are 14 << 6 | 30, thus half past two, or 52200 seconds.
    if (inTime == 0) return;
    const auto part = [=](int32_t first, int32_t bits) { return int32_t(inTime >> first & ((1u << bits) - 1)); };
    constexpr int32_t firstYear = 1900;
    ioDate.FromDate({int16_t(part(11, 5)), int16_t(part(16, 4)), int16_t(firstYear + part(20, 9))});
    ioHour.FromHour(part(6, 5) * 3600 + part(0, 6) * 60);
}

// A list of texts, whose places tell what they are.
static void ReadAssociatedStrings(const xVergoWordFile& inFile, xVergoDocInfos& ioInfos) {
    constexpr uint16_t isExtended = 0xFFFF;
    VString* const texts[] = {nullptr, nullptr,        &ioInfos.title, &ioInfos.subject,
                              nullptr, &ioInfos.notes, &ioInfos.author};
    std::string_view part = inFile.GetPart(kWordAssociatedStrings);
    // The first word is taken in any case, also from older files. If it is 0xFFFF in a Word 97
    // file, the texts are in 16-bit characters and one more word follows before the size of the
    // extra data.
    const bool isWide = TakeWordNumber<uint16_t>(part) == isExtended && inFile.IsWord97();
    if (isWide) TakeWordNumber<uint16_t>(part);
    const size_t extra = inFile.IsWord97() ? TakeWordNumber<uint16_t>(part) : 0;
    const xVergoCharset charset(inFile.HasMacCharacters() ? kMacCodePage : 1252);
    // Texts without a target must be taken too, with their extra bytes, since they differ in
    // length and the next one begins right behind.
    for (VString* target : texts) {
        std::u16string text;
        if (isWide)
            text = TakeWordText(part, TakeWordNumber<uint16_t>(part));
        else
            charset.Append(TakeWordBytes(part, TakeWordNumber<uint8_t>(part)), text);
        TakeWordBytes(part, extra);
        if (target && !text.empty()) target->FromCFString(text);
    }
}

// Properties with numbers, each at its place in a section. Of them, texts that the document has nowhere else.
static void ReadSummary(std::string_view inSummary, xVergoDocInfos& ioInfos) {
    enum : uint32_t { kCodePage = 1, kTitle = 2, kSubject = 3, kAuthor = 4, kNotes = 6, kBytes = 30 };
    constexpr size_t firstSection = 44, header = 8;
    const auto start = GetWordNumber<uint32_t>(inSummary, firstSection);
    const std::string_view section = inSummary.substr(std::min<size_t>(start, inSummary.size()));
    // A count larger than the section has room for is cut down, so a damaged one cannot make the
    // loop run long.
    const size_t count = std::min<size_t>(GetWordNumber<uint32_t>(section, 4), section.size() / header);
    int32_t codePage = 1252;
    for (size_t i = 0; i < count; i++) {
        const auto property = GetWordNumber<uint32_t>(section, header + i * header);
        std::string_view value =
            section.substr(std::min<size_t>(GetWordNumber<uint32_t>(section, header + i * header + 4), section.size()));
        const auto type = TakeWordNumber<uint32_t>(value);
        // Holds only for texts that come after it in the list; those before it are read as 1252.
        if (property == kCodePage) codePage = TakeWordNumber<uint16_t>(value);
        VString* const target = property == kTitle     ? static_cast<VString*>(&ioInfos.title)
                                : property == kSubject ? &ioInfos.subject
                                : property == kAuthor  ? &ioInfos.author
                                : property == kNotes   ? static_cast<VString*>(&ioInfos.notes)
                                                       : nullptr;
        // A text that is already there is kept, so a repeated property does not replace the first
        // one.
        if (!target || !target->IsEmpty() || type != kBytes) continue;
        const std::string_view bytes = TakeWordBytes(value, TakeWordNumber<uint32_t>(value));
        const auto text = platform::FromCodePage(bytes.substr(0, bytes.find('\0')), codePage);
        if (text) target->FromCFString(*text);
    }
}

void ReadWordInfos(const xVergoWordFile& inFile, xVergoDocInfos& ioInfos) {
    const std::string_view properties = inFile.GetPart(kWordProperties);
    SetWordTime(GetWordNumber<uint32_t>(properties, 0x14), ioInfos.creationDate, ioInfos.creationTime);
    SetWordTime(GetWordNumber<uint32_t>(properties, 0x18), ioInfos.modificationDate, ioInfos.modificationTime);
    // Must come before ReadSummary, which fills only those texts that are still empty.
    ReadAssociatedStrings(inFile, ioInfos);
    ReadSummary(inFile.GetSummary(), ioInfos);
}
