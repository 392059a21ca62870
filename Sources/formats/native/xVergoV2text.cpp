/*
 * Converts the paragraphs of one older text into a string for the current text engine.
 * ConvertParagraphs takes them in order: a ruler writes nothing but sets fRuler for what follows,
 * while texts and pictures become lists of atoms, in which ConvertMarks puts references before
 * Append hands them to fText. Atoms point to faces in fFaces or in the marks, so they have to be
 * used up before the next text refills fFaces. A paragraph's end is written late, by Begin or
 * EndPage, because a page break may take its place; fHasEnd remembers that it is due.
 */
#include "formats/native/xVergoV2text.h"

#include "document/xVergoHostReference.h"
#include "document/xVergoStyleSheets.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "system/VSystem.h"
#include "text/xVergoObjects.h"
#include "text/xVergoResources.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>

using namespace oldpack;

// ---- Looks ----

void xVergoV2looks::Apply(const xVergoV2face& inFace, xVergoProperties& ioProperties) const {
    const auto has = [&](int32_t bit) { return inFace.style >> bit & 1; };
    constexpr int32_t usualSize = 12;
    // In the order of the first five kProperties; bit 3 is passed over. A style of 0x21 gives 1,
    // 0, 0, 0, 1, bold and superscript. With bits 5 and 6 both set, superscript wins.
    const int32_t values[] = {has(0), has(1), has(2), has(4), has(5) ? 1 : has(6) ? 2 : 0};
    for (size_t i = 0; i < std::size(values); i++) ioProperties.SetProperty(kProperties[i], values[i]);

    // Numbers of fonts are those of the document, so its own list is asked before the system. If
    // neither gives a name, font 1 is used.
    const auto font = std::ranges::find(fonts, inFace.font, &xVergoV2font::number);
    VText name;
    if (font != fonts.end())
        name = VText(font->name);
    else
        gSystem->GetFontName(inFace.font, name);
    ioProperties.SetProperty(PROP_FONT, name.IsEmpty() ? 1 : fFonts.GetFontNumber(name));
    ioProperties.SetProperty(PROP_SIZE, inFace.size ? inFace.size : usualSize);
    // The first byte becomes the lowest: 0x11, 0x22, 0x33 give 0x332211.
    ioProperties.SetProperty(PROP_TEXT_COLOR, inFace.color[2] << 16 | inFace.color[1] << 8 | inFace.color[0]);
}

void xVergoV2looks::ApplyWithStyleSheet(const xVergoV2face& inFace, xVergoProperties& ioProperties) const {
    Apply(inFace, ioProperties);
    // A style sheet is recognised by its face alone, which must be equal in each member. Of two
    // sheets with the same face the first is taken, and index 0 becomes number 2.
    const auto found = std::ranges::find(styleSheets, inFace, &xVergoV2styleSheet::face);
    ioProperties.SetProperty(PROP_STYLE_SHEET, found == styleSheets.end()
                                                   ? xVergoStyleSheets::kDefault
                                                   : kFirstStyleSheet + int32_t(found - styleSheets.begin()));
}

// ---- Paragraphs ----

xVergoV2textReader::xVergoV2textReader(const xVergoV2document& inSource, const xVergoV2looks& inLooks, bool inSwapped,
                                       int32_t inRightEdge, bool inKeepsReferences)
    : fSource(inSource), fLooks(inLooks), fSwapped(inSwapped), fRightEdge(inRightEdge),
      fKeepsReferences(inKeepsReferences) {
    // These point into the source, which has to stay unchanged while the reader is used. The sort
    // is stable because ConvertMarks carries an offset from mark to mark and needs those of one
    // paragraph in their stored order.
    for (const xVergoV2mark& mark : fSource.marks) fMarks.push_back(&mark);
    std::ranges::stable_sort(fMarks, {}, &xVergoV2mark::paragraph);
}

std::u16string xVergoV2textReader::ConvertParagraphs(const VProgressCallBack& inProgress) {
    constexpr size_t step = 256;
    enum Kind { kText, kPicture, kRuler };
    for (size_t i = 0; i < fSource.paragraphs.size(); i++) {
        if (inProgress && i % step == 0) inProgress(int32_t(i));
        const xVergoV2paragraph& paragraph = fSource.paragraphs[i];
        if (paragraph.record.empty()) continue;
        xVergoV2fields record(paragraph.record, fSwapped);
        // The fourth byte tells the kind. The fields then stand at the fifth, from where
        // ReadPicture and ReadRuler go on with copies. Other kinds are passed over.
        record.Get(3);
        switch (record.GetByte()) {
        case kText: ReadText(paragraph, i); break;
        case kPicture: ReadPicture(record, paragraph.picture, i); break;
        case kRuler: ReadRuler(record); break;
        }
    }
    return fText.Finish(false);
}

void xVergoV2textReader::Begin(const xVergoFormat& inParagraph) {
    // The end still due is written first, while the builder has the format of the paragraph it
    // belongs to.
    if (fHasEnd) fText.EndParagraph();
    fText.format.CopyParagraph(inParagraph);
}

void xVergoV2textReader::Append(const Atoms& inAtoms) {
    const xVergoV2face* face = nullptr;
    std::u16string characters;
    const auto flush = [&] {
        fText.Append(characters);
        characters.clear();
    };
    for (const Atom& atom : inAtoms) {
        // Faces are compared by address, and an atom without one keeps the current look. What was
        // gathered has to go out before the look changes.
        if (atom.face && atom.face != face) {
            flush();
            face = atom.face;
            fLooks.ApplyWithStyleSheet(*face, fText.format.properties);
        }
        // Plain characters are gathered and go out together. Of the control characters only tab
        // and return have an effect; the others are dropped.
        if (atom.object.empty() && atom.character >= ' ') {
            characters += atom.character;
            continue;
        }
        flush();
        if (!atom.object.empty()) fText.AppendObject(atom.object);
        if (atom.character == '\t') AppendPlainTab();
        if (atom.character == kReturn) fText.EndParagraph();
    }
    flush();
}

// Tabs were never underlined.
void xVergoV2textReader::AppendPlainTab() {
    xVergoProperties& look = fText.format.properties;
    // Put back below, because Append sets the look anew only when the face changes, and the
    // characters behind the tab may have the same one.
    const int32_t underline = look.GetProperty(PROP_UNDERLINE);
    std::u16string tab;
    AppendTab(tab);
    look.SetProperty(PROP_UNDERLINE, 0);
    fText.AppendObject(tab);
    look.SetProperty(PROP_UNDERLINE, underline);
}

void xVergoV2textReader::ReadText(const xVergoV2paragraph& inParagraph, size_t inNumber) {
    Begin(fRuler);
    Atoms atoms;
    for (const UniChar c : ToText(inParagraph.text)) atoms.push_back({c});
    ReadFaces(inParagraph.runs, atoms);
    ConvertMarks(inNumber, false, atoms);
    Append(atoms);
    // The last run can start behind the last character, where no atom takes it, as in an empty
    // paragraph. Its look is set here for the paragraph end that is written later.
    if (!fFaces.empty()) fLooks.ApplyWithStyleSheet(fFaces.back(), fText.format.properties);
    // Numbers start at 0: of three paragraphs, number 2 has no end due.
    fHasEnd = inNumber + 1 < fSource.paragraphs.size();
}

void xVergoV2textReader::ReadFaces(xVergoBytes inRuns, Atoms& ioAtoms) {
    constexpr size_t runSize = 10;
    // A run that is cut off doesn't count, so 25 bytes make 2 faces. The vector gets its size
    // before atoms point into it, since growing it later could leave them pointing to freed
    // memory.
    fFaces.resize(inRuns.size() / runSize);
    xVergoV2fields fields(inRuns, fSwapped);
    for (xVergoV2face& face : fFaces) {
        face.Read(fields);
        // Unsigned, or starts above 32767 would be negative. Of two runs with the same start the
        // later one counts.
        const auto start = uint16_t(fields.GetWord());
        if (start < ioAtoms.size()) ioAtoms[start].face = &face;
    }
    const xVergoV2face* face = nullptr;
    // Carries each face on to the next run: with runs at 0 and 3, five atoms get the first face
    // three times and the second twice.
    for (Atom& atom : ioAtoms) face = atom.face = atom.face ? atom.face : face;
}

// Its size and frame have the byte order of the document, the rest always the same one.
static std::unique_ptr<VPictData> MakePicture(xVergoBytes inData, bool inSwapped, int32_t inWidth, int32_t inHeight) {
    // Without data an empty picture keeps the place and the size, at least 1 by 1.
    if (inData.empty()) return VPictureRecorder(0, 0, std::max(inWidth, 1), std::max(inHeight, 1)).GetPictData();
    std::vector<uint8_t> data(inData.begin(), inData.end());
    constexpr size_t head = 10;
    // Swaps the bytes of the first five words. The bound of size - 1 keeps i + 1 inside short
    // data: of 5 bytes, two pairs are swapped and the last byte stays.
    for (size_t i = 0; inSwapped && i < std::min(head, data.size() - 1); i += 2) std::swap(data[i], data[i + 1]);
    return std::make_unique<VPictData>(std::move(data));
}

void xVergoV2textReader::ReadPicture(xVergoV2fields inRecord, xVergoBytes inPicture, size_t inNumber) {
    const int16_t top = inRecord.GetWord(), left = inRecord.GetWord(), bottom = inRecord.GetWord(),
                  right = inRecord.GetWord(), indent = inRecord.GetWord();
    inRecord.Get(6);
    constexpr int32_t pageBreak = -1;
    // A page break is stored as a picture with this value, and its frame and data are not used.
    if (inRecord.GetLong() == pageBreak) return EndPage();

    // A copy, so that the picture's indent and spacing don't carry over to the text behind it. The
    // spacing of 10 is what ReadRuler makes of a stored 0.
    xVergoFormat format = fRuler;
    format.properties.SetProperty(PROP_LEFT_INDENT, indent);
    format.properties.SetProperty(PROP_FIRST_INDENT, 0);
    format.properties.SetProperty(PROP_LINE_SPACING, 10);
    format.properties.SetProperty(PROP_ALIGNMENT, 0);
    Begin(format);
    Atoms atoms(1);
    atoms[0].object = StoreTextPicture(*MakePicture(inPicture, fSwapped, right - left, bottom - top));
    ConvertMarks(inNumber, true, atoms);
    Append(atoms);
    fHasEnd = inNumber + 1 < fSource.paragraphs.size();
}

// A break takes the place of the paragraph end before it.
void xVergoV2textReader::EndPage() {
    // At the start of the text or right after another break no end is due, so an empty paragraph
    // with the current ruler is begun to carry the break.
    if (!fHasEnd) Begin(fRuler);
    fText.EndParagraphWithBreak(kPageBreakObject);
    fHasEnd = false;
}

void xVergoV2textReader::ReadRuler(xVergoV2fields inRecord) {
    const int32_t left = inRecord.GetWord(), first = inRecord.GetWord(), right = inRecord.GetWord();
    const int32_t alignment = inRecord.GetByte(), spacing = inRecord.GetByte(), tabs = inRecord.GetByte();
    inRecord.GetByte();
    fRuler.tabs.Clear();
    // The count can promise more tabs than the record holds; reading on would add tabs made of
    // zeros.
    for (int32_t i = 0; i < tabs && inRecord.HasMore(); i++) {
        constexpr uint8_t leaders[] = {0, '.', '-', '_'};
        constexpr xVergoTab::Kind kinds[] = {xVergoTab::kLeft, xVergoTab::kRight, xVergoTab::kDecimal,
                                             xVergoTab::kCentred};
        const auto tab = uint16_t(inRecord.GetWord());
        // One word holds a tab: position in the low 10 bits, leader in bits 12 and 13, kind in the
        // top two. 0x9048 is a decimal tab at 72 with dots.
        fRuler.tabs.AddTab({int16_t(tab & 0x3FF), leaders[tab >> 12 & 3], kinds[tab >> 14]});
    }
    constexpr int32_t justified = 3;
    xVergoProperties& ruler = fRuler.properties;
    ruler.SetProperty(PROP_LEFT_INDENT, left);
    // Stored are edges, wanted are distances. With left 36, first 18 and right 500 in an area 540
    // wide, the first indent is -18 and the right one 40.
    ruler.SetProperty(PROP_FIRST_INDENT, first - left);
    ruler.SetProperty(PROP_RIGHT_INDENT, fRightEdge - right);
    ruler.SetProperty(PROP_ALIGNMENT, alignment <= justified ? alignment : 0);
    // A stored 0, 1 or 2 becomes 10, 15 or 20.
    ruler.SetProperty(PROP_LINE_SPACING, std::min(spacing * 5 + 10, kMostLineSpacing));
}

// ---- References to the host ----

// Marks count the characters as they are when those before them have been replaced. One in a picture's paragraph takes
// the place of the picture, wherever it ends.
void xVergoV2textReader::ConvertMarks(size_t inParagraph, bool inIsPicture, Atoms& ioAtoms) const {
    // The shift between stored positions and the atoms. With marks at 5 to 10 and 12 to 15, the
    // first replaces five atoms by one, moved becomes -4, and the second is applied at 8 to 11.
    int64_t moved = 0;
    auto next = std::ranges::lower_bound(fMarks, inParagraph, {}, &xVergoV2mark::paragraph);
    for (; next != fMarks.end() && (*next)->paragraph == inParagraph; ++next) {
        const xVergoV2mark* mark = *next;
        if (mark->stays) continue;
        Atom atom{.object = MakeReference(*mark)};
        // Without an object the characters stay, and moved must stay too.
        if (atom.object.empty()) continue;
        const int64_t size = int64_t(ioAtoms.size());
        const int64_t start = std::clamp<int64_t>(mark->start + moved, 0, size);
        const int64_t end = std::clamp<int64_t>(inIsPicture ? start + 1 : mark->end + moved, start, size);
        // Taken before the erase below. A reference looks like the first character it replaces;
        // where it replaces none, or a picture, the mark's own face counts.
        atom.face = start < end && !inIsPicture ? ioAtoms[size_t(start)].face : &mark->face;
        ioAtoms.erase(ioAtoms.begin() + start, ioAtoms.begin() + end);
        ioAtoms.insert(ioAtoms.begin() + start, std::move(atom));
        moved += start - end + 1;
    }
}

static bool IsPageNumber(const VString& inName) {
    VStr<31> keyword;
    GetPlugInText(kLabelTexts, kPageNumberLabel, keyword);
    // Positions count from 1, and 0 means not found: a bracket at 5 leaves 4 characters.
    if (const int32_t argument = keyword.FindUniChar('(')) keyword.SetLength(argument - 1);
    return !keyword.IsEmpty() && inName.BeginsWith(keyword);
}

std::u16string xVergoV2textReader::MakeReference(const xVergoV2mark& inMark) const {
    const VText name(inMark.name);
    const xVergoBytes stored = fKeepsReferences ? inMark.reference : xVergoBytes();
    std::u16string object;
    // A page number becomes an object of its own, without the mark's format. A table or stored
    // data rule it out.
    if (!inMark.table && stored.empty() && IsPageNumber(name)) {
        MakePageNumber(0).AppendTo(object);
        return object;
    }
    using Reference = xVergoHostReference;
    const auto reference =
        inMark.table      ? std::make_unique<Reference>(inMark.table, inMark.field, false)
        : !stored.empty() ? std::make_unique<Reference>(platform::NewHandle(stored.data(), stored.size()), fSwapped)
                          : std::make_unique<Reference>(name);
    // ConvertMarks takes the empty string as the sign to leave the characters alone.
    if (reference->object.IsEmpty()) return {};
    // A format of 0x23 has the time bit and hands on 3. A format given as text goes before both
    // kinds of number.
    constexpr uint8_t isTime = 0x20, timeFormat = 0x0F;
    if (!inMark.format.empty())
        reference->object.SetFormatString(VText(inMark.format));
    else if (inMark.numberedFormat & isTime)
        reference->object.SetFormatNumber2(inMark.numberedFormat & timeFormat);
    else
        reference->object.SetFormatNumber(inMark.numberedFormat);
    MakeExpression(*reference).AppendTo(object);
    return object;
}
