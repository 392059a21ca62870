/*
 * Finds out from style sheets and style attributes whether there is space above and below an
 * element, not how much. A style sheet is cut into selectors and declarations, and its margins are
 * stored by selector in lower case. A lookup then lays the rules for an element and its classes
 * over one another, the more specific later. The cutting is done on views that shrink from the
 * front, so the text behind them must outlive them.
 */
#include "formats/html/xVergoHTMLMargins.h"

#include "formats/html/xVergoHTMLScanner.h"

#include <algorithm>

// ---- Texts ----

static std::u16string_view Trim(std::u16string_view inText) {
    while (!inText.empty() && IsHTMLSpace(inText.front())) inText.remove_prefix(1);
    while (!inText.empty() && IsHTMLSpace(inText.back())) inText.remove_suffix(1);
    return inText;
}

constexpr std::u16string_view kSpaces = u" \t\r\n\f";

// The part before the first of the marks, which is taken off with it.
static std::u16string_view TakePart(std::u16string_view& ioText, std::u16string_view inMarks) {
    // Without a mark the whole rest is the part and nothing remains. A text that isn't empty gets
    // shorter with each call, so loops over it end.
    const size_t end = std::min(ioText.find_first_of(inMarks), ioText.size());
    const std::u16string_view part = ioText.substr(0, end);
    ioText.remove_prefix(std::min(end + 1, ioText.size()));
    return Trim(part);
}

// ---- Declarations ----

xVergoHTMLDeclaration TakeHTMLDeclaration(std::u16string_view& ioStyle) {
    // Both results point into the caller's text. A piece without a colon is all name and has an
    // empty value.
    std::u16string_view value = TakePart(ioStyle, u";");
    const std::u16string_view name = TakePart(value, u":");
    return {name, Trim(value)};
}

// Less than a hundredth of whatever unit is what programs write who mean none.
static bool IsLength(std::u16string_view inValue) {
    const size_t point = std::min(inValue.find(u'.'), inValue.size());
    // Two digits behind the point are looked at: "0.004cm" is judged by "0.00" and is none,
    // "0.01cm" is a length. A word such as "auto" has no zero in it and counts as one.
    const bool isZero = inValue.substr(0, point + 3).find_first_of(u"123456789") == inValue.npos;
    return !isZero || inValue.find(u'0') == inValue.npos;
}

void xVergoHTMLMargins::Apply(std::u16string_view inDeclarations) {
    while (!inDeclarations.empty()) {
        auto [name, value] = TakeHTMLDeclaration(inDeclarations);
        if (value.empty()) continue;
        if (EqualsHTMLName(name, "margin-top")) above = IsLength(value);
        if (EqualsHTMLName(name, "margin-bottom")) below = IsLength(value);
        if (!EqualsHTMLName(name, "margin")) continue;
        // One value holds for both sides, and a third replaces the one below: "0 4px 8px" means
        // none above and some below.
        above = below = IsLength(TakePart(value, kSpaces));
        TakePart(value, kSpaces); // that of the right side
        if (!value.empty()) below = IsLength(TakePart(value, kSpaces));
    }
}

void xVergoHTMLMargins::Apply(const xVergoHTMLMargins& inOther) {
    // A side that the other leaves open keeps its value, so the order of calls decides who wins.
    if (inOther.above) above = inOther.above;
    if (inOther.below) below = inOther.below;
}

// ---- Rules ----

static std::u16string WithoutComments(std::u16string_view inText) {
    std::u16string text;
    for (size_t start; (start = inText.find(u"/*")) != inText.npos;) {
        text += inText.substr(0, start);
        const size_t end = inText.find(u"*/", start + 2);
        inText.remove_prefix(end == inText.npos ? inText.size() : end + 2);
    }
    return text += inText;
}

void xVergoHTMLMarginRules::Read(std::u16string_view inStyleSheet) {
    std::u16string text = WithoutComments(inStyleSheet);
    // Find looks up class names in lower case, so selectors have to be stored that way.
    std::ranges::transform(text, text.begin(), ToHTMLLower);
    std::u16string_view rest = text;
    while (!rest.empty()) {
        std::u16string_view selectors = TakePart(rest, u"{");
        const std::u16string_view declarations = TakePart(rest, u"}");
        if (selectors.starts_with(u"<!--")) selectors.remove_prefix(4); // for those who know no style sheets
        xVergoHTMLMargins margins;
        margins.Apply(declarations);
        // Rules that say nothing of margins aren't stored. For a selector that occurs again, the
        // later rule is laid over the earlier.
        if (!margins.above && !margins.below) continue;
        while (!selectors.empty()) fRules[std::u16string(TakePart(selectors, u","))].Apply(margins);
    }
}

xVergoHTMLMargins xVergoHTMLMarginRules::Find(std::string_view inElement, std::u16string_view inClasses) const {
    xVergoHTMLMargins margins;
    if (fRules.empty()) return margins;
    const auto apply = [&](const std::u16string& selector) {
        if (const auto rule = fRules.find(selector); rule != fRules.end()) margins.Apply(rule->second);
    };
    // The name is not changed to lower case here, so it must come that way.
    const std::u16string element(inElement.begin(), inElement.end());
    std::u16string classes(inClasses);
    std::ranges::transform(classes, classes.begin(), ToHTMLLower);
    apply(element);
    // For a "p" of class "note" the order is "p", ".note", "p.note", and the last that sets a side
    // wins. Selectors are compared as a whole, so one like "div p" is never matched.
    for (std::u16string_view rest = classes; !rest.empty();) {
        const std::u16string name = u'.' + std::u16string(TakePart(rest, kSpaces));
        apply(name);
        apply(element + name);
    }
    return margins;
}
