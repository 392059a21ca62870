// The look of the selected text and its paragraphs. Fonts and colours alone are in xVergoFontCommands.cpp.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoEditing.h"

using namespace oldpack;

// ---- Characters ----

static int32_t GetCharacterStyle(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoEngine& text = ioDocument.GetEngine();
    const xVergoCharacterStyle style = GetCharacterStyle(ioDocument, text.GetTypingProperties());
    // SplitStyleBits serves here only for the ids of its properties. One number holds all the
    // styles, so a single property without a state makes the whole number unknown.
    const bool sameBits = std::ranges::all_of(
        SplitStyleBits(0), [&](const xVergoSetting& setting) { return text.GetPropertyState(setting.id); });
    // A property without a state is answered as -1, which SetCharacterStyle takes as not given. A
    // caller can therefore read the four values and write them back without levelling what
    // differs.
    inCall.SetInteger(1, text.GetPropertyState(PROP_FONT) ? style.font : -1);
    inCall.SetInteger(2, text.GetPropertyState(PROP_SIZE) ? style.size : -1);
    inCall.SetInteger(3, sameBits ? style.bits : -1);
    inCall.SetLong(4, text.GetPropertyState(PROP_TEXT_COLOR) ? style.color : -1);
    return kDone;
}

static int32_t SetCharacterStyle(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // GetSettings drops the values that aren't given. Style bits of 0 or more set all five style
    // properties, so a missing bit switches its style off; ChangeStyleBits is for changing single
    // ones.
    return SetProperties(ioDocument, GetSettings(ioDocument, {.font = inCall.GetInteger(1),
                                                              .size = inCall.GetInteger(2),
                                                              .bits = inCall.GetInteger(3),
                                                              .color = inCall.GetLong(4)}));
}

// Parameter 1 has the bits to take away, parameter 2 those to add. With 3 and 4, bold and italic
// become 0 and underline 1.
static int32_t ChangeStyleBits(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    std::vector<xVergoSetting> settings;
    // Superscript and subscript share one property, so taking either away sets it to 0, whichever
    // of them the text has.
    for (const auto& [id, value] : SplitStyleBits(inCall.GetInteger(1)))
        if (value) settings.push_back({id, 0});
    // Added after the removals, so a bit in both parameters comes last with its value set. Zeros
    // are left out because a bit that isn't named must not change its style.
    for (const xVergoSetting& setting : SplitStyleBits(inCall.GetInteger(2)))
        if (setting.value) settings.push_back(setting);
    return SetProperties(ioDocument, settings);
}

// ---- Paragraphs ----

// The formatting of the paragraph in which the selection begins.
static xVergoFormat GetFirstParagraph(const xVergoDocument& inDocument) {
    const xVergoEngine& text = inDocument.GetEngine();
    // An empty range at the start keeps later paragraphs of the selection out of the description.
    return text.Describe(text.GetSelectionStart(), text.GetSelectionStart()).typing;
}

// Host programs measure indents from the left edge of the text.
static int32_t GetIndents(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoProperties paragraph = GetFirstParagraph(ioDocument).properties;
    // The document keeps the first line relative to the left indent, and the right indent from the
    // right edge. With a text width of 500, a left indent of 40, a first line of -20 and a right
    // indent of 30, the host gets 40, 20 and 470.
    const int32_t left = paragraph.GetProperty(PROP_LEFT_INDENT);
    inCall.SetInteger(1, left);
    inCall.SetInteger(2, left + paragraph.GetProperty(PROP_FIRST_INDENT));
    inCall.SetInteger(3, ioDocument.GetParams().GetTextWidth(true) - paragraph.GetProperty(PROP_RIGHT_INDENT));
    return kDone;
}

// Takes the positions that GetIndents gives, and a negative one keeps the value of the first
// paragraph. Nothing is changed unless all the checks pass.
static int32_t SetIndents(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    constexpr int32_t leastWidth = 50;
    const xVergoProperties paragraph = GetFirstParagraph(ioDocument).properties;
    const int32_t width = ioDocument.GetParams().GetTextWidth(true);
    const int32_t newLeft = inCall.GetInteger(1), newFirst = inCall.GetInteger(2), newRight = inCall.GetInteger(3);
    const int32_t left = newLeft < 0 ? paragraph.GetProperty(PROP_LEFT_INDENT) : newLeft;
    const int32_t right = newRight < 0 ? paragraph.GetProperty(PROP_RIGHT_INDENT) : width - newRight;
    // A first line that isn't given keeps its distance from the left indent, not its position:
    // with a distance of -20, moving the left indent from 40 to 60 moves the first line from 20 to
    // 40.
    const int32_t first = newFirst < 0 ? paragraph.GetProperty(PROP_FIRST_INDENT) : newFirst - left;

    // At least 50 must remain between either indent and the right one. With a width of 500 and a
    // right indent of 30 the limit is 420, which is still allowed.
    const int32_t limit = width - leastWidth - right;
    if (left > limit) return kLeftIndentTooLarge;
    // A hanging first line may reach the left edge of the text but not pass it.
    if (left + first < 0) return kFirstLineTooFarLeft;
    if (left + first > limit) return kFirstLineTooFarRight;
    // All three are written together, so values kept from the first paragraph are set as well.
    return SetProperties(ioDocument,
                         {{{PROP_LEFT_INDENT, left}, {PROP_FIRST_INDENT, first}, {PROP_RIGHT_INDENT, right}}});
}

// Steps of half a line, from single spacing.
constexpr int32_t kSingleSpacing = 10, kSpacingStep = 5;

// The host counts steps from 0: 0 is stored as 10, 1 as 15, 2 as 20, and the highest, 17, as 95.
static int32_t SetLineSpacing(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    constexpr int32_t most = 17;
    const int32_t spacing = inCall.GetInteger(1);
    if (spacing < 0 || spacing > most) return kOutOfRange;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        return text.ApplyProperty(PROP_LINE_SPACING, kSingleSpacing + spacing * kSpacingStep);
    });
}

// The host's numbers 0 to 3 are stored as they are, so GetParagraphFormat can return the property
// unchanged.
static int32_t SetAlignment(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const int32_t alignment = inCall.GetInteger(1);
    if (alignment < 0 || alignment > 3) return kOutOfRange;
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ApplyProperty(PROP_ALIGNMENT, alignment); });
}

static int32_t GetParagraphFormat(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoProperties paragraph = GetFirstParagraph(ioDocument).properties;
    // Reverses SetLineSpacing. The division drops what lies between two steps, so a stored 18 is
    // answered as 1, like 15.
    inCall.SetInteger(1, (paragraph.GetProperty(PROP_LINE_SPACING) - kSingleSpacing) / kSpacingStep);
    inCall.SetInteger(2, paragraph.GetProperty(PROP_ALIGNMENT));
    return kDone;
}

// ---- Tab stops ----

// By their numbers in the host's language. Other leaders are characters there, too.
static constexpr uint8_t kTabKinds[] = {xVergoTab::kLeft, xVergoTab::kRight, xVergoTab::kDecimal, xVergoTab::kCentred};
// A leader's index is its number for the host, and 0 is none. GetTabs and ChangeTab both go by
// this order.
static constexpr uint8_t kLeaders[] = {0, '.', '-', '_'};
constexpr int32_t kMostTabs = 10;

template <size_t kCount>
static int32_t FindNumber(const uint8_t (&inTable)[kCount], uint8_t inValue) {
    // Gives the index in the table, or the value itself when it isn't there: the leader '.'
    // becomes 1, while '*' stays 42. Characters from the space on can't be confused with the
    // numbers 0 to 3.
    const auto found = std::ranges::find(inTable, inValue);
    return found == std::end(inTable) ? inValue : int32_t(found - std::begin(inTable));
}

static int32_t GetTabs(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::span<int16_t> positions = inCall.GetGridRow(1, 1), kinds = inCall.GetGridRow(1, 2),
                             leaders = inCall.GetGridRow(1, 3);
    // The three rows of the grid are filled in parallel, so none may be missing.
    if (positions.empty() || kinds.empty() || leaders.empty()) return kNotAGrid;
    const xVergoTabs tabs = GetFirstParagraph(ioDocument).tabs;
    const int32_t count = std::min(tabs.GetCount(), kMostTabs);
    // Element 0 of the first row has the count, and the tabs follow from element 1. With the limit
    // of 10 the last one used is element 10.
    positions[0] = int16_t(count);
    for (int32_t i = 0; i < count; i++) {
        const xVergoTab& tab = tabs.GetTab(i);
        const auto element = size_t(i) + 1;
        positions[element] = tab.position;
        kinds[element] = int16_t(FindNumber(kTabKinds, tab.kind));
        leaders[element] = int16_t(FindNumber(kLeaders, tab.leader));
    }
    return kDone;
}

// Removes the tab at one position and adds one at another, which together move a tab. A negative
// position leaves out its half, but one of them has to be given.
static int32_t ChangeTab(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const int16_t removeAt = inCall.GetInteger(1), addAt = inCall.GetInteger(2);
    const int32_t leader = inCall.GetInteger(3), kind = inCall.GetInteger(4);
    // The larger position decides for both, and the text width itself is already outside.
    const bool isOutside = std::max(removeAt, addAt) >= ioDocument.GetParams().GetTextWidth(true);
    if (isOutside || (removeAt < 0 && addAt < 0) || kind < 0 || kind > 3) return kBadTabs;

    return Edit(ioDocument, [&](xVergoEngine& text) {
        // Both halves run within one undo action, so a moved tab is one step for undo.
        return text.WithUndo(kTabsAction, 0, [&] {
            int32_t result = kDone;
            // A position without a tab is no error, and the adding goes on.
            if (removeAt >= 0 && text.GetCurrentTabs().FindTabAtPosition(removeAt))
                result = text.SetProperty(PROP_TAB, xVergoTab{removeAt, 0, xVergoTab::kRemoved}.ToValue());
            // A failed removal stops before the adding. The count is read after the removal, which
            // can make room in a full list; with 10 tabs still there, nothing is added and the
            // result stays kDone.
            if (result || addAt < 0 || text.GetCurrentTabCount() >= kMostTabs) return result;
            const auto given = uint8_t(leader);
            // Numbers 0 to 3 go through the table and others are character codes, with control
            // characters giving no leader: 1 is '.', 42 is '*' and 9 is none.
            const uint8_t character = leader >= 0 && leader <= 3 ? kLeaders[leader] : given < ' ' ? 0 : given;
            return text.SetProperty(PROP_TAB, xVergoTab{addAt, character, kTabKinds[kind]}.ToValue());
        });
    });
}

// Where a row has letters, they follow the parameters that its function writes from 1 on: i for
// SetInteger, l for SetLong. Keep both in step.
static constexpr xVergoCommand kFormatRows[] = {
    {11, "iiil", xVergoCommand::kArea, GetCharacterStyle},
    {12, "", xVergoCommand::kArea, SetCharacterStyle},
    {13, "iii", xVergoCommand::kArea, GetIndents},
    {14, "", xVergoCommand::kArea, SetIndents},
    {15, "", xVergoCommand::kArea, SetLineSpacing},
    {16, "", xVergoCommand::kArea, SetAlignment},
    {17, "", xVergoCommand::kArea, GetTabs},
    {18, "", xVergoCommand::kArea, ChangeTab},
    {61, "ii", xVergoCommand::kArea, GetParagraphFormat},
    {63, "", xVergoCommand::kArea, ChangeStyleBits},
};
constinit const std::span<const xVergoCommand> kFormatCommands(kFormatRows);
