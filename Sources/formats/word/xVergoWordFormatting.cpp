// What changes of formatting do to characters and paragraphs.
#include "formats/word/xVergoWordFormatting.h"
#include "Platform/Bytes.h"
#include "formats/xVergoCharset.h"

#include <algorithm>

using platform::GetLE;

// Cannot be mistaken for a colour, since exact colours are taken only when their highest byte is 0
// and so are never negative.
constexpr int32_t kNoWordColour = -1;

// Division drops the rest towards zero, and the limits let callers store the result in 16 bits, as
// tab positions are.
static int32_t FromTwips(int32_t inTwips) { return std::clamp(inTwips / kTwips, INT16_MIN, INT16_MAX); }

// ---- Shades and lines ----

// Exact colours have red in their lowest byte; the highest one tells that there is none.
static int32_t GetExactColour(uint32_t inColour, int32_t inNone) { return inColour >> 24 ? inNone : int32_t(inColour); }

// Both forms are brought to a fore colour, a back colour and a pattern, from which one flat colour
// is chosen. In the 16-bit form these take 5, 5 and 6 bits: 0x0402 has fore colour 2, back colour
// 0 and pattern 1, which gives 0xFF9933. Fewer than 2 bytes give no colour.
int32_t GetWordShading(std::string_view inShading) {
    constexpr size_t exactSize = 10;
    constexpr int32_t lightGrey = 0xCCCCCC;
    int32_t fore = kNoWordColour, back = kNoWordColour;
    uint32_t pattern;
    if (inShading.size() >= exactSize) {
        fore = GetExactColour(GetLE<uint32_t>(inShading.data()), kNoWordColour);
        back = GetExactColour(GetLE<uint32_t>(inShading.data() + 4), kNoWordColour);
        pattern = GetLE<uint16_t>(inShading.data() + 8);
    } else if (inShading.size() >= 2) {
        const auto shading = GetLE<uint16_t>(inShading.data());
        const uint32_t foreNumber = shading & 31, backNumber = shading >> 5 & 31;
        // Number 0 is automatic and has to stay "none" here; the palette would make it black.
        if (foreNumber) fore = int32_t(GetWordColour(foreNumber));
        if (backNumber) back = int32_t(GetWordColour(backNumber));
        pattern = shading >> 10;
    } else {
        return kNoWordColour;
    }
    constexpr uint32_t clear = 0, solid = 1, none = 0xFFFF;
    // Only the back colour shows. 0xFFFF can come from the 10-byte form alone, as 6 bits reach no
    // further than 63.
    if (pattern == clear || pattern == none) return back;
    constexpr int32_t white = 0xFFFFFF;
    // A pattern cannot be drawn, so the dark ones become their fore colour, black when that is
    // automatic, and the others their back colour. Light patterns on white or on nothing turn
    // light grey, or they would vanish.
    const bool isDark = pattern == solid || (pattern >= 9 && pattern <= 25) || (pattern >= 48 && pattern <= 62);
    if (isDark) return fore == kNoWordColour ? 0 : fore;
    return back == kNoWordColour || back == white ? lightGrey : back; // on which white text can be read
}

// The length alone tells the form: from 8 bytes on, an exact colour comes first; from 4, width,
// type and colour number have a byte each; from 2, all is packed into 16 bits. Spacing has 5 bits
// in each of them.
xVergoBorderLine ReadWordLine(std::string_view inBorder) {
    constexpr size_t exactSize = 8, size = 4;
    const auto byte = [&](size_t i) { return uint8_t(inBorder[i]); };
    if (inBorder.size() >= exactSize)
        return {GetWordBorderStyle({byte(4), byte(5)}), GetExactColour(GetLE<uint32_t>(inBorder.data()), 0),
                byte(6) & 31};
    if (inBorder.size() >= size) {
        // All bits set means no border. Read as a line, its type of 255 would come out as style 1.
        if (GetLE<uint32_t>(inBorder.data()) == UINT32_MAX) return {};
        return {GetWordBorderStyle({byte(0), byte(1)}), int32_t(GetWordColour(byte(2))), byte(3) & 31};
    }
    if (inBorder.size() < 2) return {};
    const auto border = GetLE<uint16_t>(inBorder.data());
    constexpr uint8_t unit = 6, dotted = 6; // three quarters of a point, and the last widths are styles
    const auto width = uint8_t(border & 7), type = uint8_t(border >> 3 & 3);
    if (width == 0 || type == 0) return {};
    // Widths count in steps of 6 eighths of a point, so 0x000A, with width 2 and type 1, is 12
    // eighths wide and becomes style 1. Widths 6 and 7 are both taken as 6.
    const xVergoWordBorder line{uint8_t(std::min(width, dotted) * unit), type};
    return {GetWordBorderStyle(line), int32_t(GetWordColour(border >> 6 & 31)), border >> 11};
}

// A border is two line widths of 3 bits here, with the spacing above them and no colour. With a
// second width of 0 the line is single: 0x0040 has widths 1 and 0 and gives style 0. 0x0081 has
// widths 2 and 1 and gives style 9. Both widths at 0 give -1, no border.
xVergoBorderLine ReadOldWordLine(std::string_view inBorder) {
    static constexpr int8_t kSingle[] = {-1, 0, 1, 1, 2, 2, 4, 0}; // styles by the line's width
    constexpr int8_t thinAndThick = 9, thickAndThin = 7;
    if (inBorder.size() < 2) return {};
    const auto border = GetLE<uint16_t>(inBorder.data());
    const int32_t first = border >> 6 & 7, second = border & 7;
    const int8_t style = second == 0 ? kSingle[first] : second <= first ? thinAndThick : thickAndThin;
    return {style, 0, border >> 9 & 31};
}

// ---- Characters ----

// 0x81 turns around what is there, and 0x80 leaves it.
static int32_t GetSwitch(uint32_t inOperand, int32_t inNow) {
    return inOperand == 0x80 ? inNow : inOperand == 0x81 ? !inNow : inOperand != 0;
}

// Steps through the sizes of the table; the lower bound is the first one that isn't smaller. For
// 13 that is 14: one step down gives 12 at once, but one step up would pass on to 16 if the place
// were not moved back to 12 first.
static int32_t StepFontSize(int32_t inSize, int32_t inSteps) {
    static constexpr int32_t kSizes[] = {8, 9, 10, 11, 12, 14, 16, 18, 20, 22, 24, 26, 28, 36, 48, 72};
    const auto* place = std::ranges::lower_bound(kSizes, inSize);
    if (inSteps > 0 && (place == std::end(kSizes) || *place != inSize)) place--; // the next one is a step away
    // Steps beyond either end stop there: 72 and one step up stays 72.
    const auto index = std::clamp<std::ptrdiff_t>(place - kSizes + inSteps, 0, std::ssize(kSizes) - 1);
    return kSizes[index];
}

// Capitals (1) and small capitals (2) share one property. Switching one on replaces the other, but
// switching it off clears the property only when it holds that same value: with 1 set, small
// capitals off leaves 1.
static void SetCaps(xVergoProperties& ioLook, uint32_t inOperand, int32_t inValue) {
    const bool isOn = GetSwitch(inOperand, ioLook.GetProperty(PROP_CAPS) == inValue);
    if (isOn || ioLook.GetProperty(PROP_CAPS) == inValue) ioLook.SetProperty(PROP_CAPS, isOn ? inValue : 0);
}

// All changes of size end here, so that a size stays within 1 to 255 whatever the document asks
// for.
static void SetSize(xVergoProperties& ioLook, int32_t inSize) {
    ioLook.SetProperty(PROP_SIZE, std::clamp(inSize, 1, UINT8_MAX));
}

// Kinds above 4 have no counterpart and become a plain underline: 7 gives 1.
static int32_t GetUnderline(uint32_t inKind) { return inKind <= 4 ? int32_t(inKind) : 1; }

// Those whose value goes over as it is.
static bool ApplyPlainProperty(const xVergoWordSprms& inChange, xVergoProperties& ioProperties) {
    // The result tells whether the code is in the table; a code that isn't there changes nothing.
    const auto* row = std::ranges::find(kWordPropertyTable, inChange.GetCode(), &xVergoWordProperty::sprm);
    if (row == std::end(kWordPropertyTable)) return false;
    const int32_t now = ioProperties.GetProperty(row->property);
    switch (row->form) {
    case xVergoWordProperty::kSwitch:
        ioProperties.SetProperty(row->property, GetSwitch(inChange.GetUnsigned(), now));
        break;
    case xVergoWordProperty::kNumber: {
        // Only the vertical place and the alignment have this form, so the limits are 2 and 3.
        // Larger values become the limit.
        const uint32_t value = inChange.GetUnsigned(), most = row->property == PROP_VERTICAL ? 2 : 3;
        ioProperties.SetProperty(row->property, int32_t(std::min(value, most)));
        break;
    }
    case xVergoWordProperty::kTwips: ioProperties.SetProperty(row->property, FromTwips(inChange.GetNumber())); break;
    }
    return true;
}

// The second look comes into being with the first change that needs it and takes over only the
// size as it is at that moment. Later changes of the main size don't reach it.
static xVergoProperties& GetComplexLook(xVergoWordCharacters& io) {
    if (!io.complex) io.complex.emplace().SetProperty(PROP_SIZE, io.look.GetProperty(PROP_SIZE));
    return *io.complex;
}

static void SwitchComplex(xVergoWordCharacters& io, int32_t inID, uint32_t inOperand) {
    xVergoProperties& look = GetComplexLook(io);
    // The switch turns around what this look has, not what the main one has.
    look.SetProperty(inID, GetSwitch(inOperand, look.GetProperty(inID)));
}

// Changes are applied in their order on top of what the caller passes in, so a later one wins and
// a relative one builds on those before it. Only the font of a symbol waits until the end.
void xVergoWordFormatting::ApplyChpSprms(xVergoWordSprms inChanges, xVergoWordCharacters& io) const {
    xVergoProperties& look = io.look;
    while (inChanges.Next()) {
        const uint32_t value = inChanges.GetUnsigned();
        // Read anew for each change, so that steps and percentages start from the size the last
        // change left.
        const int32_t size = look.GetProperty(PROP_SIZE);
        switch (inChanges.GetCode()) {
        // Outline is shown as shadow. Both use the same property, so switching off either one
        // clears it.
        case kSprmOutline: look.SetProperty(PROP_SHADOW, GetSwitch(value, look.GetProperty(PROP_SHADOW))); break;
        case kSprmSmallCaps: SetCaps(look, value, 2); break;
        case kSprmCaps: SetCaps(look, value, 1); break;
        case kSprmHidden: io.isHidden = GetSwitch(value, io.isHidden); break;
        case kSprmUnderline: look.SetProperty(PROP_UNDERLINE, GetUnderline(value)); break;
        case kSprmColour:
            // Automatic colour is stored as 0, just as black is; this flag alone keeps them apart.
            io.hasColour = value != 0;
            look.SetProperty(PROP_TEXT_COLOR, int32_t(GetWordColour(value)));
            break;
        case kSprmExactColour:
            io.hasColour = value >> 24 == 0;
            look.SetProperty(PROP_TEXT_COLOR, GetExactColour(value, 0));
            break;
        case kSprmHighlight:
            io.highlight = value ? int32_t(GetWordColour(value)) : kNoWordColour;
            // The back colour follows from highlight and shade together and has to be set again
            // whenever either changes. A highlight of 0 lets the shade show through.
            io.SetBackColour();
            break;
        case kSprmCharacterShading:
        case kSprmExactCharacterShading:
            io.shade = GetWordShading(inChanges.GetOperand());
            io.SetBackColour();
            break;
        // One flag serves both, so switching off either clears it.
        case kSprmEmbossed:
        case kSprmEngraved: io.isRelief = GetSwitch(value, io.isRelief); break;
        case kSprmStruckTwice: io.isStruckTwice = GetSwitch(value, io.isStruckTwice); break;
        case kSprmRaised: {
            const int32_t height = inChanges.GetNumber();
            // Only the direction is kept: a height of 6 gives 1, and -6 gives 2.
            look.SetProperty(PROP_VERTICAL, height > 0 ? 1 : height < 0 ? 2 : 0);
            break;
        }

        case kSprmSize:
        // The value counts half points, so 24 gives 12 and 21 gives 10. Limiting it before the
        // cast keeps huge values from turning negative.
        case kSprmNewSize: SetSize(look, int32_t(std::min(value, 1000u)) / 2); break;
        case kSprmSizeSteps:
            // No steps must leave the size alone: StepFontSize would move 13 to 14 even then, as
            // it returns only sizes of its table.
            if (inChanges.GetNumber()) SetSize(look, StepFontSize(size, inChanges.GetNumber()));
            break;
        case kSprmSizeIncrement: SetSize(look, size + std::clamp(inChanges.GetNumber(), -1000, 1000) / 2); break;
        // 150 percent of 12 gives 18. The limit keeps the product from overflowing.
        case kSprmSizePercent: SetSize(look, size * int32_t(std::min(value, 25500u)) / 100); break;
        case kSprmComplexSize: SetSize(GetComplexLook(io), int32_t(std::min(value, 1000u)) / 2); break;
        case kSprmComplexBold: SwitchComplex(io, PROP_BOLD, value); break;
        case kSprmComplexItalic: SwitchComplex(io, PROP_ITALIC, value); break;
        case kSprmComplexFont:
            // Called only for its effect: a font for these scripts alone is enough to give them a
            // look of their own.
            GetComplexLook(io);
            io.fonts[xVergoWordCharacters::kComplex] = int32_t(value);
            break;

        case kSprmFont:
            io.fonts[xVergoWordCharacters::kLatin] = int32_t(value);
            // Before Word 97 one font served all scripts, so it goes into every slot.
            if (!fFile.IsWord97()) io.fonts.fill(int32_t(value));
            break;
        case kSprmCharset:
            // The first byte tells whether a character set is given at all; if it is 0, the code
            // page stays as it was.
            if (inChanges.GetUnsigned(0, 1))
                io.codePage = inChanges.GetUnsigned(1, 2) == 256 ? kMacCodePage : kAnsiCodePage;
            break;
        case kSprmFarEastFont: io.fonts[xVergoWordCharacters::kFarEastern] = int32_t(value); break;
        case kSprmOtherFont: io.fonts[xVergoWordCharacters::kOther] = int32_t(value); break;
        case kSprmCharacterStyle: ApplyStyle(value, io); break;
        case kSprmPlain:
            // Size, fonts, vertical place and the colours behind the text are left as they are.
            // The colour's flag has to go with the colour, or its 0 would count as chosen black.
            for (const int32_t id :
                 {PROP_BOLD, PROP_ITALIC, PROP_STRIKE, PROP_SHADOW, PROP_CAPS, PROP_UNDERLINE, PROP_TEXT_COLOR})
                look.SetProperty(id, 0);
            io.isHidden = io.isStruckTwice = io.hasColour = false;
            break;

        // From here on flags are set outright and not by GetSwitch, so 0x80 and 0x81 simply mean
        // on.
        case kSprmDeleted: io.isDeleted = value; break;
        case kSprmSpecial: io.isSpecial = value; break;
        case kSprmData: io.isData = value; break;
        case kSprmOle:
        case kSprmObject: io.isObject = value; break;
        // Wider than the value, so that every place of 32 bits fits beside the -1 for no picture.
        case kSprmPicture: io.picture = value; break;
        case kSprmSymbol:
            io.symbolFont = int32_t(inChanges.GetUnsigned(0, 2));
            io.symbol = char16_t(inChanges.GetUnsigned(2, 2));
            // Control characters are no symbols. With 0 the character and its fonts stay as they
            // are.
            if (io.symbol < ' ') io.symbol = 0;
            break;
        default: ApplyPlainProperty(inChanges, look);
        }
    }
    // Done after the loop because a font named later in the list would otherwise replace the
    // symbol's own.
    if (io.symbol) io.fonts.fill(io.symbolFont); // whatever fonts are named beside it
}

// ---- Paragraphs ----

static void ChangeTabs(const xVergoWordSprms& inChange, xVergoTabs& ioTabs) {
    // The operand holds a count and the positions to remove, for kSprmTabs as many tolerances,
    // then a second count, the positions to add and a byte of looks for each. With 2 removed, the
    // second count stands at 9 with tolerances and at 5 without.
    constexpr size_t positionSize = 2;
    const bool hasTolerances = inChange.GetCode() == kSprmTabs;
    const size_t removed = inChange.GetUnsigned(0, 1);
    for (size_t i = 0; i < removed; i++) {
        const size_t place = 1 + i * positionSize;
        const int32_t twips = inChange.GetNumber(place, positionSize), position = FromTwips(twips);
        // A removed stop 1 or 2 twips above the mark, at -31679 or -31678, is no real stop but
        // tells that this paragraph is a row of ours.
        if (twips == kWordRowMark + 1 || twips == kWordRowMark + 2) ioTabs.MarkAsRow(twips - kWordRowMark);
        // Positions are compared after rounding to our unit, so without a given tolerance a
        // difference of 1 still counts as the same stop.
        const int32_t tolerance =
            hasTolerances ? std::abs(FromTwips(inChange.GetNumber(place + removed * positionSize, positionSize))) : 1;
        // Runs backwards because removing a tab moves up those behind it.
        for (int32_t tab = ioTabs.GetCount(); tab-- > 0;)
            if (std::abs(ioTabs.GetTab(tab).position - position) <= tolerance) ioTabs.RemoveTabAt(tab);
    }
    const size_t start = 1 + removed * positionSize * (hasTolerances ? 2 : 1);
    const size_t added = inChange.GetUnsigned(start, 1);
    // Each added stop takes 3 bytes. If the operand is too short for its count, none is added,
    // though the removals above remain.
    if (start + 1 + added * (positionSize + 1) > inChange.GetOperand().size()) return;
    int32_t behindBar = INT32_MIN;
    for (size_t i = 0; i < added; i++) {
        static constexpr uint8_t kLeaders[] = {0, '.', '-', '_', '_', '.', '.', '.'};
        const uint32_t look = inChange.GetUnsigned(start + 1 + added * positionSize + i, 1);
        const int32_t position = inChange.GetNumber(start + 1 + i * positionSize, positionSize);
        const uint32_t kind = look & 7;
        // A bar at 720 is followed by a stop at 721 that belongs to it and must not become a
        // second tab. Only a stop listed after its bar is known this way.
        if (position == behindBar) continue;
        // Our kinds are one higher and any unknown kind is a left stop. A look of 10 has kind 2
        // and leader 1: it becomes kind 3 with dots.
        const uint8_t ours = kind <= 4 ? uint8_t(kind + 1) : uint8_t(xVergoTab::kLeft);
        ioTabs.AddTab({int16_t(FromTwips(position)), kLeaders[look >> 3 & 7], ours});
        if (ours == xVergoTab::kBar) behindBar = position + kBehindWordBar;
    }
}

// Each side is switched by itself, but style, colour and spacing are shared by all, so the last
// side that has a line decides them. A side without one leaves them to the others.
static void SetBorder(const xVergoBorderLine& inLine, xVergoProperty inSide, xVergoProperties& ioProperties) {
    ioProperties.SetProperty(inSide, inLine.style >= 0);
    if (inLine.style < 0) return;
    ioProperties.SetProperty(PROP_BORDER_STYLE, inLine.style);
    ioProperties.SetProperty(PROP_BORDER_COLOR, inLine.colour);
    ioProperties.SetProperty(PROP_BORDER_SPACING, inLine.spacing);
}

// Tells whether the code was a border's, so that the caller can try other meanings. Which reader
// is used depends on the code, not on the version of the file. A bar beside the text becomes the
// left border.
static bool ReadParagraphBorderSprm(const xVergoWordSprms& inChange, xVergoProperties& ioProperties) {
    static constexpr struct {
        xVergoWordSprm sprm, exact, old;
        xVergoProperty side;
    } kSides[] = {{kSprmTopBorder, kSprmExactTopBorder, kSprmOldTopBorder, PROP_BORDER_TOP},
                  {kSprmLeftBorder, kSprmExactLeftBorder, kSprmOldLeftBorder, PROP_BORDER_LEFT},
                  {kSprmBottomBorder, kSprmExactBottomBorder, kSprmOldBottomBorder, PROP_BORDER_BOTTOM},
                  {kSprmRightBorder, kSprmExactRightBorder, kSprmOldRightBorder, PROP_BORDER_RIGHT},
                  {kSprmBarBorder, kSprmBarBorder, kSprmOldBarBorder, PROP_BORDER_LEFT}};
    const uint16_t code = inChange.GetCode();
    for (const auto& [sprm, exact, old, side] : kSides) {
        if (code != sprm && code != exact && code != old) continue;
        const std::string_view border = inChange.GetOperand();
        SetBorder(code == old ? ReadOldWordLine(border) : ReadWordLine(border), side, ioProperties);
        return true;
    }
    return false;
}

// Borders of old, whose line and place are said apart.
static void SetBorderPlace(uint32_t inPlace, xVergoProperties& ioProperties) {
    // All four sides are set each time, so any place not named here takes every border away.
    enum : uint32_t { kAbove = 1, kBelow = 2, kBox = 15, kBar = 16 };
    const bool isBox = inPlace == kBox;
    ioProperties.SetProperty(PROP_BORDER_TOP, isBox || inPlace == kAbove);
    ioProperties.SetProperty(PROP_BORDER_BOTTOM, isBox || inPlace == kBelow);
    ioProperties.SetProperty(PROP_BORDER_LEFT, isBox || inPlace == kBar);
    ioProperties.SetProperty(PROP_BORDER_RIGHT, isBox);
    ioProperties.SetProperty(PROP_BORDER_SPACING, 0);
}

// True means that the change is dealt with. Start and end indents are only noted, as the direction
// may still change. Left and right ones drop the noted indent of their side, which would overwrite
// them in the end, and return false so that the caller stores them as plain properties.
static bool ApplyIndent(const xVergoWordSprms& inChange, xVergoWordParagraph& io) {
    const int32_t indent = FromTwips(inChange.GetNumber());
    switch (inChange.GetCode()) {
    case kSprmStartIndent: io.startIndent = indent; return true;
    case kSprmEndIndent: io.endIndent = indent; return true;
    case kSprmLeftIndent: (io.isRightToLeft ? io.endIndent : io.startIndent).reset(); return false;
    case kSprmRightIndent: (io.isRightToLeft ? io.startIndent : io.endIndent).reset(); return false;
    default: return false;
    }
}

// The indents of a list's level come before those that the paragraph has itself.
static void ApplyLevel(const xVergoWordLists::Level* inLevel, xVergoWordParagraph& io) {
    // Tabs, indents and plain properties are all that is taken from a level; its other changes are
    // passed over.
    if (!inLevel) return;
    for (xVergoWordSprms changes(inLevel->paragraph, true); changes.Next();)
        if (changes.GetCode() == kSprmStyleTabs)
            ChangeTabs(changes, io.format.tabs);
        else if (!ApplyIndent(changes, io))
            ApplyPlainProperty(changes, io.format.properties);
}

static int32_t GetLineSpacing(const xVergoWordSprms& inChange) { // 0: not in lines
    // 360 divided by 24 gives 15 tenths, one and a half lines. Spacing that isn't counted in
    // lines, or isn't above 0, gives 0, and the caller then keeps what it has.
    const int32_t spacing = inChange.GetNumber(0, 2) / kWordTenthOfLine;
    return inChange.GetUnsigned(2, 2) && spacing > 0 ? std::clamp(spacing, kLeastLineSpacing, kMostLineSpacing) : 0;
}

// Plain properties are stored at once, while indents and alignment that depend on the direction
// wait in the paragraph until all changes are read, because the direction may come after them.
void xVergoWordFormatting::ApplyPapSprms(xVergoWordSprms inChanges, xVergoWordParagraph& io) const {
    xVergoProperties& properties = io.format.properties;
    while (inChanges.Next()) {
        const uint32_t value = inChanges.GetUnsigned();
        const std::string_view operand = inChanges.GetOperand();
        switch (inChanges.GetCode()) {
        case kSprmBorderLine: properties.SetProperty(PROP_BORDER_STYLE, value == 1 ? 1 : value == 2 ? 6 : 0); break;
        case kSprmBorderPlace: SetBorderPlace(value, properties); break;
        case kSprmShading:
        case kSprmExactShading: properties.SetProperty(PROP_PARA_BACK_COLOR, GetWordShading(operand)); break;

        case kSprmNest:
            // Adds to the indent noted so far, or to the left one when none is: 36 and a nest of
            // 18 give 54, while 36 and -50 stop at 0.
            io.startIndent = std::clamp(io.startIndent.value_or(properties.GetProperty(PROP_LEFT_INDENT)) +
                                            FromTwips(inChanges.GetNumber()),
                                        0, INT16_MAX);
            break;
        case kSprmLineSpacing:
            if (const int32_t spacing = GetLineSpacing(inChanges)) properties.SetProperty(PROP_LINE_SPACING, spacing);
            break;
        case kSprmSpaceBefore: io.spaceBefore = int32_t(value); break;
        case kSprmSpaceAfter: io.spaceAfter = int32_t(value); break;
        case kSprmStyleTabs:
        case kSprmTabs: ChangeTabs(inChanges, io.format.tabs); break;
        case kSprmBreakBefore: io.breaksPage = value; break;
        case kSprmRightToLeft: io.isRightToLeft = value; break;
        case kSprmLeadingAlignment: io.alignment = std::min(value, 3u); break;
        case kSprmAlignment:
            // An alignment by sides replaces one by reading direction, which would otherwise
            // overwrite it after the loop.
            io.alignment.reset();
            ApplyPlainProperty(inChanges, properties);
            break;

        case kSprmList:
            io.list = int32_t(value);
            // Uses the list level known by now, so a level has to come before its list to have its
            // indents applied. Indents that follow the list override those of the level.
            ApplyLevel(fLists.FindLevel(io.list, io.listLevel), io);
            break;
        case kSprmOldNumberLevel: io.oldLevel = int32_t(value); break;
        case kSprmListLevel: io.listLevel = int32_t(value); break;
        // Only a view of the operand: the bytes it comes from must outlive the paragraph's use of
        // it.
        case kSprmOldNumbering: io.oldNumbering = operand; break;
        case kSprmInTable: io.isInTable = value; break;
        case kSprmTableDepth: io.depth = int32_t(std::min(value, 10u)); break;
        case kSprmInnerCell: io.endsInnerCell = value; break;
        case kSprmRowEnd:
        case kSprmInnerRowEnd: io.endsRow = value; break;
        // The horizontal anchor lies in bits 6 and 7: 0x80 gives 2, the page.
        case kSprmFrameAnchor: io.frameAnchor = xVergoWordParagraph::Anchor(value >> 6 & 3); break;
        case kSprmFrameLeft: {
            enum : int32_t { kCentred = -4, kRight = -8, kOutside = -16 };
            const int32_t place = inChanges.GetNumber();
            io.frameLeft = FromTwips(place);
            // Three negative places stand for a side instead of a distance; -8 and -16 both mean
            // the right.
            io.frameSide = place == kCentred ? 1 : place == kRight || place == kOutside ? 2 : 0;
            break;
        }
        case kSprmFrameWidth: io.frameWidth = FromTwips(inChanges.GetNumber()); break;
        case kSprmNoSpaceBetween: io.hasNoSpaceBetween = value; break;
        default:
            // Indents go first because left and right ones must drop the noted indent before they
            // are stored. Codes that none of the three knows are ignored.
            if (!ApplyIndent(inChanges, io) && !ReadParagraphBorderSprm(inChanges, properties))
                ApplyPlainProperty(inChanges, properties);
        }
    }
    // Now that the direction is final, start means right in text that runs from right to left, and
    // left otherwise.
    if (io.startIndent)
        properties.SetProperty(io.isRightToLeft ? PROP_RIGHT_INDENT : PROP_LEFT_INDENT, *io.startIndent);
    if (io.endIndent) properties.SetProperty(io.isRightToLeft ? PROP_LEFT_INDENT : PROP_RIGHT_INDENT, *io.endIndent);
    // Swaps left and right and keeps 1 and 3: an alignment of 0 becomes 2 in text that runs from
    // right to left. The limit of 3 set above keeps the index within the table.
    static constexpr int32_t kMirrored[] = {2, 1, 0, 3};
    if (io.alignment)
        properties.SetProperty(PROP_ALIGNMENT, io.isRightToLeft ? kMirrored[*io.alignment] : int32_t(*io.alignment));
}
