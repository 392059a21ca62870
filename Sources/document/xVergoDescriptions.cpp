/*
 * Puts formatting into words and into pictures for dialogs. The words are built from numbered text
 * lists: each stated property becomes a name and a value, joined by commas under a heading for
 * characters or paragraphs, and tab stops follow in the same manner. For a sample, the formatting
 * is first written into a styled string, which a temporary engine then lays out and a painter
 * draws off screen. The document lends its parameters, fonts and engine owner, but its own text
 * isn't touched.
 */
#include "document/xVergoDescriptions.h"

#include "core/VScalars.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "layout/xVergoLinePainter.h"
#include "text/xVergoResources.h"

#include <algorithm>

using namespace oldpack;

using Kind = xVergoPropertyKind;

// Numbers of text lists. The items in them count from 1, while property ids and values count from
// 0, which is why 1 is added in most lookups below.
enum FormatTexts : int16_t {
    kPropertyNames = 1,
    kColorNames = 17,
    kTabNames = 20,
};

static VText GetText(int16_t inList, int32_t inItem) {
    VText text;
    GetPlugInText(inList, inItem, text);
    return text;
}
static VText GetLabel(xVergoLabel inLabel) { return GetText(kLabelTexts, inLabel); }

static void AppendNumber(VString& ioText, double inValue, const VString& inFormat) {
    VText number;
    VReal(inValue).GetString(number, &inFormat);
    ioText.AppendString(number);
}

// The document's unit decides both the conversion from points and the number format.
static void AppendLength(VString& ioText, const xVergoDocParams& inParams, int32_t inPoints) {
    VText format;
    inParams.GetUnitFormat(format);
    AppendNumber(ioText, inParams.FromPoints(inPoints), format);
}

VText DescribeColor(int32_t inColor) {
    static constexpr int32_t kColors[] = {-1,       0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666, 0x000000,
                                          0x0000FF, 0x0099FF, 0x00E6FF, 0x19CC00, 0xFF9933, 0xFF00CC,
                                          0xB3B3FF, 0xA6D9FF, 0xCCFFFF, 0xB3FFB3, 0xFFE6B3, 0xFFC0FF};
    // The place in the table gives the item in the list of names, so both must keep the same
    // order. Black, 0x000000, is at place 5 and gets item 6; -1 is at place 0 and gets item 1.
    const auto found = std::ranges::find(kColors, inColor);
    return found == std::end(kColors) ? VText() : GetText(kColorNames, int32_t(found - std::begin(kColors)) + 1);
}

static VText DescribeBullet(int32_t inBullet) {
    // The length is given because the first character is zero, which would otherwise end the
    // string at once. Zero gets item 1, 'n' item 2 and 'v' item 7; a bullet that isn't among them
    // is shown as its own character.
    constexpr std::u16string_view named(u"\0nolmuv", 7);
    const size_t place = named.find(char16_t(inBullet));
    if (place != named.npos) return GetText(kBulletNames, int32_t(place) + 1);
    const auto bullet = char16_t(inBullet);
    return VText({&bullet, 1});
}

static VText DescribeTenths(int32_t inTenths) {
    VText text;
    // 125 tenths become 12.5.
    AppendNumber(text, inTenths / 10.0, VText(u"###.#"));
    return text;
}

// What stands behind a property's name; empty for one that has no word for it.
static VText DescribeValue(xVergoDocument& inDocument, const xVergoPropertyType& inType, int32_t inValue) {
    VText text;
    switch (inType.kind) {
    case Kind::kNumber: text.FromLongFormatted(inValue, 0); break;
    case Kind::kTenths: return DescribeTenths(inValue);
    case Kind::kLength: AppendLength(text, inDocument.GetParams(), inValue); break;
    case Kind::kColor: return DescribeColor(inValue);
    case Kind::kFont: inDocument.GetFonts().GetFontName(inValue, text); break;
    case Kind::kStyleSheet: inDocument.GetStyleSheets().GetStyleSheetName(int16_t(inValue), text, false); break;
    case Kind::kBullet: return DescribeBullet(inValue);
    // The remaining kinds have a list of their own for their values: value 0 is item 1.
    default: return GetText(inType.names, inValue + 1);
    }
    return text;
}

static VText DescribeProperty(xVergoDocument& inDocument, const xVergoPropertyType& inType, int32_t inValue) {
    // A phrase says everything by itself, so it gets no name in front.
    if (inType.kind == Kind::kPhrase) return DescribeValue(inDocument, inType, inValue);
    // These two name the effect itself instead of "name: value". 1 is the first label, any other
    // value but 0 the second; 0 goes on to the general form below.
    if (inType.id == PROP_VERTICAL && inValue) return GetLabel(inValue == 1 ? kSuperscriptLabel : kSubscriptLabel);
    if (inType.id == PROP_CAPS && inValue) return GetLabel(inValue == 1 ? kAllCapitalsLabel : kSmallCapitalsLabel);

    VText text = GetText(kPropertyNames, inType.id + 1);
    if (inType.kind == Kind::kFlag) {
        // A flag that is off is told by a word at the front, position 1, and one that is on by its
        // name alone.
        if (!inValue) text.Insert(GetLabel(IsParagraphProperty(inType.id) ? kNoBorderLabel : kNotLabel), 1);
        return text;
    }
    const VText value = DescribeValue(inDocument, inType, inValue);
    // Without a word for the value, the name is dropped too, and the caller leaves the property
    // out. A colour outside the table ends here.
    if (value.IsEmpty()) return value;
    text.AppendString(GetLabel(kColonLabel));
    text.AppendString(value);
    return text;
}

void DescribeProperties(xVergoDocument& inDocument, const xVergoProperties& inProperties,
                        const xVergoPropertiesStates& inStates, VString& outText) {
    outText.ClearText(false);
    // The heading is held back until the first property that has a text, so a range with nothing
    // to tell leaves no heading. A return parts it from an earlier range.
    const auto describe = [&](int32_t from, int32_t to, xVergoLabel heading) {
        bool isFirst = true;
        for (int32_t id = from; id < to; id++) {
            const xVergoPropertyType& type = *FindPropertyType(id);
            // Properties the states leave open are skipped, as their values mean nothing here.
            if (!inStates[id] || type.kind == Kind::kUntold) continue;
            const VText text = DescribeProperty(inDocument, type, inProperties.GetProperty(id));
            if (text.IsEmpty()) continue;
            if (isFirst) {
                if (!outText.IsEmpty()) outText.AppendUniChar(kReturn);
                outText.AppendString(GetLabel(heading));
                outText.AppendUniChar(kReturn);
            } else
                outText.AppendString(GetLabel(kCommaLabel));
            outText.AppendString(text);
            isFirst = false;
        }
    };
    // Character properties have the ids from 0, paragraph properties a range of their own; each
    // call starts anew with its heading.
    describe(0, kCharacterProperties, kCharactersLabel);
    describe(kFirstParagraphProperty, kEndOfParagraphProperties, kParagraphsLabel);
}

void DescribeTabs(const xVergoDocument& inDocument, const xVergoTabs& inTabs, VString& outText) {
    outText.ClearText(false);
    for (const xVergoTab& tab : inTabs.GetTabs()) {
        if (outText.IsEmpty()) {
            outText.AppendString(GetLabel(kTabStopsLabel));
            outText.AppendUniChar(kReturn);
        } else
            outText.AppendString(GetLabel(kCommaLabel));
        outText.AppendString(GetLabel(kTabStopLabel));
        outText.AppendString(GetLabel(kColonLabel));
        AppendLength(outText, inDocument.GetParams(), tab.position);
        outText.AppendString(GetLabel(kCommaLabel));
        // Unlike property values, the kind is taken as the item number without adding 1.
        outText.AppendString(GetText(kTabNames, tab.kind));
        // A leader of 0 means none. As this goes on to the next stop, anything told of every stop
        // has to stand above it.
        if (!tab.leader) continue;
        outText.AppendString(GetLabel(kCommaLabel));
        outText.AppendString(GetLabel(kLeaderLabel));
        outText.AppendString(GetLabel(kColonLabel));
        outText.AppendUniChar(tab.leader);
    }
}

void DescribeStyleSheet(xVergoDocument& inDocument, const xVergoStyleSheet& inStyleSheet, VString& outText) {
    // This clears outText first, so it has to come before the tabs are appended.
    DescribeProperties(inDocument, inStyleSheet.format.properties, inStyleSheet.states, outText);
    VText tabs;
    if (inStyleSheet.states[PROP_TAB]) DescribeTabs(inDocument, inStyleSheet.format.tabs, tabs);
    // The return stands between two parts, so it is left out when either is empty.
    if (!outText.IsEmpty() && !tabs.IsEmpty()) outText.AppendUniChar(kReturn);
    outText.AppendString(tabs);
}

// ---- Samples ----

static void AppendFormatted(std::u16string& ioText, xVergoProperties& ioFormat, const xVergoProperties& inNew,
                            std::u16string_view inText) {
    // Writes just the properties that differ from the format reached so far, which the caller
    // keeps in ioFormat from one piece of text to the next.
    const auto append = [&](int32_t from, int32_t to) {
        for (int32_t id = from; id < to; id++)
            if (ioFormat.GetProperty(id) != inNew.GetProperty(id)) AppendProperty(ioText, id, inNew.GetProperty(id));
    };
    append(kFirstParagraphProperty, kEndOfParagraphProperties);
    append(0, kCharacterProperties);
    // From here on the string has this format; without this, the next piece would be compared with
    // an outdated one.
    ioFormat = inNew;
    ioText += inText;
}

// One line of text, or a paragraph between two others in grey.
static std::u16string MakeSampleText(const xVergoProperties& inProperties, const xVergoPropertiesStates& inStates,
                                     xVergoSample inKind) {
    constexpr int32_t endless = -9000; // what has no room is cut off
    const bool isLine = inKind == xVergoSample::kCharacters;
    xVergoProperties format, sample, grey;
    grey.SetProperty(PROP_TEXT_COLOR, 0x999999);
    if (isLine) sample.SetProperty(PROP_RIGHT_INDENT, endless);
    // The range depends on the kind: characters take the character properties, a paragraph takes
    // the paragraph properties up to but without PROP_PARA_BACK_COLOR, and a style sheet takes
    // both groups.
    const int32_t from = inKind == xVergoSample::kParagraph ? kFirstParagraphProperty : 0;
    const int32_t to = isLine                               ? kCharacterProperties
                       : inKind == xVergoSample::kParagraph ? PROP_PARA_BACK_COLOR
                                                            : kEndOfParagraphProperties;
    // What the states leave open keeps its default value in the sample.
    for (int32_t id = from; id < to; id++)
        if (inStates[id]) sample.SetProperty(id, inProperties.GetProperty(id));

    const VText words = GetLabel(isLine ? kCharacterSampleLabel : kParagraphSampleLabel);
    const StStringChars chars(words);
    std::u16string text;
    if (isLine) {
        AppendFormatted(text, format, sample, chars.View());
        return text;
    }
    // The same words three times. The format runs on through the loop, so the third paragraph
    // writes whatever takes the sample's look back to grey.
    for (const xVergoProperties* paragraph : {&grey, &sample, &grey}) {
        if (!text.empty()) text += kReturn;
        AppendFormatted(text, format, *paragraph, chars.View());
    }
    return text;
}

// Without a height, as high as it needs; with one, in the middle.
static std::unique_ptr<VPicture> DrawText(xVergoDocument& inDocument, std::u16string_view inText, int32_t inLeft,
                                          int32_t inWidth, int32_t inHeight = 0) {
    constexpr int32_t margin = 10;
    const xVergoLayoutSettings settings{inDocument.GetParams(), inDocument.GetFonts(), true};
    // An engine of its own, which lasts as long as this call; the lines refer to it and must not
    // outlive it.
    xVergoEngine text(inDocument.GetEngine().GetOwner());
    text.SetText(inText);
    xVergoLines lines(settings, text);
    lines.Update();

    const int32_t height = inHeight ? inHeight : lines.GetTotalHeight() + 2 * margin;
    VOffscreenPainter painter(inWidth, height);
    xVergoLineStyle style;
    style.printing = true;
    xVergoLinePainter drawing(painter, settings, style);
    // Each place knows the units, characters and height of all lines before it, which give the
    // line's start in the text and its distance from the top.
    for (xVergoLines::Place line = lines.GetLine(0); line; lines.GetList().Next(line))
        drawing.DrawLine(text, {*line, line.before.units, line.before.characters}, {}, inLeft,
                         (height - lines.GetTotalHeight()) / 2 + line.before.height);
    return std::make_unique<VPicture>(painter.MakePictureFromOffscreen());
}

static int32_t GetColumnWidth(const xVergoDocument& inDocument) { return inDocument.GetParams().GetTextWidth(false); }

std::unique_ptr<VPicture> MakeTextPicture(xVergoDocument& inDocument, std::u16string_view inText, int32_t inMargin) {
    // The margin is added on both sides: a column of 400 with a margin of 10 makes a picture 420
    // wide, with the text from 10 on.
    return DrawText(inDocument, inText, inMargin, GetColumnWidth(inDocument) + 2 * inMargin);
}

std::unique_ptr<VPicture> MakeSamplePicture(xVergoDocument& inDocument, const xVergoProperties& inProperties,
                                            const xVergoPropertiesStates& inStates, xVergoSample inKind,
                                            const VRect& inFrame) {
    constexpr int32_t margin = 10;
    const bool isLine = inKind == xVergoSample::kCharacters;
    const int32_t left = isLine ? margin : 3 * margin; // room for a bullet
    const int32_t textWidth = GetColumnWidth(inDocument);
    const std::u16string text = MakeSampleText(inProperties, inStates, inKind);
    // The frame counts for characters alone. The other kinds take the column's width: 400 gives 30
    // + 400 + 10 = 440, and the height follows from the text.
    if (isLine) return DrawText(inDocument, text, left, inFrame.width, inFrame.height);
    return DrawText(inDocument, text, left, left + textWidth + margin);
}
