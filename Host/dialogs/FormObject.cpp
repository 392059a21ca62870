/*
 * Makes the object that a description line asks for, and holds what the objects of a form share:
 * measuring, placing, writing numbers and drawing. Measure adds the room for a label above to an
 * object's own size, and Place takes the same room off the top again before PlaceSelf arranges the
 * inside, so both depend on one helper. DrawAll uses the rectangles that Place and PlaceLabel left
 * behind.
 */
#include "Host/dialogs/FormObject.h"

#include "Host/dialogs/FormButtons.h"
#include "Host/dialogs/FormFields.h"
#include "Host/dialogs/FormLayout.h"
#include "Host/dialogs/FormLists.h"
#include "Host/dialogs/FormPictures.h"
#include "Host/dialogs/Formats.h"

#include "Platform/desktop/Settings.h"

#include <algorithm>
#include <charconv>
#include <stdexcept>

namespace host {

using platform::Rect;

FormObject::FormObject(const FormLine& line)
    : visible(!line.Has("hidden")), enabled(!line.Has("disabled")), fLine(line), fTitle(line.title) {}

// The height that a label above takes, with 4 units of space under it: a line height of 18 gives
// 22. Without such a label, or with an empty title, it is 0, which callers also take as "no label
// above".
static int32_t LabelAbove(const FormObject& object) {
    const bool isAbove = object.GetLabel() == FormObject::Label::kAbove && !object.GetTitle().text.empty();
    return isAbove ? LineHeight(FormFont()) + 4 : 0;
}

Size FormObject::Measure() {
    Size size = MeasureSelf();
    // Sizes in the line win over the object's own, but the label comes on top of them: "height=80"
    // with 22 for the label gives 102. A title that is wider than "width" still widens the object.
    size.width = fLine.Number("width", size.width);
    size.height = fLine.Number("height", size.height) + LabelAbove(*this);
    if (LabelAbove(*this)) size.width = std::max(size.width, TextWidth(fTitle.text));
    return size;
}

void FormObject::Place(const Rect& bounds) {
    fBounds = bounds;
    // With a top of 100 and 22 for the label, the label gets 100 to 118 and the object starts at
    // 122. Otherwise fLabel stays as it is, since PlaceLabel may have set it.
    if (const int32_t above = LabelAbove(*this)) {
        fLabel = {bounds.left, bounds.top, bounds.right, bounds.top + above - 4};
        fBounds.top += above;
    }
    PlaceSelf();
}

std::u16string FormObject::WriteNumber(double number) const {
    char digits[64];
    // Fixed notation keeps exponents out of the text that FormatNumber gets: 2.5 becomes 2.500000.
    // to_chars writes a point in any locale, so the user's separator is put in afterwards.
    const auto end = std::to_chars(digits, digits + sizeof digits, number, std::chars_format::fixed, 6).ptr;
    std::u16string text(digits, end);
    std::ranges::replace(text, u'.', platform::CurrentSettings().decimalSeparator);
    return FormatNumber(text, fFormat);
}

platform::ThemeState FormObject::State(bool pressed) const {
    if (!enabled) return platform::ThemeState::kDisabled;
    return pressed ? platform::ThemeState::kPressed : platform::ThemeState::kActive;
}

platform::Color FormObject::TextColor() const {
    return GetThemeColor(enabled ? platform::ThemeColor::kText : platform::ThemeColor::kDisabledText);
}

void FormObject::DrawAll(platform::Port& port, const FormObject* focus) {
    if (!visible) return;
    // Objects with a label of their own draw it in Draw, if at all; drawing it here too would show
    // it twice.
    if (GetLabel() != Label::kOwn) DrawTitle(port, fTitle, fLabel, TextColor());
    Draw(port, focus);
}

template <typename Object>
static std::unique_ptr<FormObject> Make(const FormLine& line) {
    return std::make_unique<Object>(line);
}

std::unique_ptr<FormObject> MakeFormObject(const FormLine& line) {
    // Several kinds may share a class, as "check" and "radio" do; GetKind still tells them apart.
    static constexpr std::pair<std::string_view, std::unique_ptr<FormObject> (*)(const FormLine&)> kKinds[] = {
        {"text", Make<FormLabel>},        {"field", Make<FormField>},
        {"combo", Make<FormCombo>},       {"check", Make<FormCheck>},
        {"radio", Make<FormCheck>},       {"popup", Make<FormPopUp>},
        {"list", Make<FormList>},         {"picker", Make<FormList>},
        {"button", Make<FormButton>},     {"picture", Make<FormPicture>},
        {"area", Make<FormArea>},         {"drawing", Make<FormDrawing>},
        {"line", Make<FormStroke>},       {"separator", Make<FormSeparator>},
        {"space", Make<FormSpace>},       {"form", Make<FormColumn>},
        {"column", Make<FormColumn>},     {"page", Make<FormColumn>},
        {"group", Make<FormColumn>},      {"row", Make<FormRow>},
        {"buttons", Make<FormButtonRow>}, {"tabs", Make<FormTabs>},
        {"grid", Make<FormGrid>},
    };
    const auto found = std::ranges::find(kKinds, line.kind, [](const auto& kind) { return kind.first; });
    if (found == std::end(kKinds)) throw std::runtime_error("there is no object \"" + line.kind + "\"");
    return found->second(line);
}

} // namespace host
