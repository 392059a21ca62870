/*
 * Builds a tree of form objects from a description and lays it out in two recursive passes.
 * MeasureSelf adds up what the children need; PlaceSelf then gives them rectangles and shares out
 * the room that is left over. Measuring also stores state that placing relies on, namely the label
 * width of a column and the cell widths of grid rows, so FormColumn::PlaceSelf measures itself
 * again before it places anything. Columns and rows leave hidden children out of the layout,
 * whereas tabs measure and place hidden pages too, so that turning to another page changes just
 * which one is visible.
 */
#include "Host/dialogs/FormLayout.h"

#include "Platform/desktop/TextField.h"

#include <algorithm>
#include <numeric>

namespace host {

using platform::Rect;
using platform::ThemeColor;

FormBox::FormBox(const FormLine& line) : FormObject(line) {
    // MakeFormObject may build another box here, whose constructor does the same with its own
    // lines, so one call makes the whole tree below this line.
    for (const FormLine& each : line.lines) fObjects.push_back(MakeFormObject(each));
}

// Goes through the tree depth first, a box before its contents. Hidden objects are visited as
// well, since this walks fObjects and not Shown().
void FormBox::Visit(const std::function<void(FormObject&)>& visit) {
    visit(*this);
    for (const auto& object : fObjects) object->Visit(visit);
}

bool FormBox::Contains(const FormObject& object) const {
    return std::ranges::any_of(fObjects, [&](const auto& each) { return each.get() == &object; });
}

void FormBox::Draw(platform::Port& port, const FormObject* focus) {
    for (const auto& object : fObjects) object->DrawAll(port, focus);
}

// The pointers are borrowed from fObjects, which keeps ownership; they hold until that vector
// loses the objects.
std::vector<FormObject*> FormBox::Shown() const {
    std::vector<FormObject*> shown;
    for (const auto& object : fObjects)
        if (object->visible) shown.push_back(object.get());
    return shown;
}

// What several objects get of the room that is left over.
static int32_t TakeShare(int32_t& room, int32_t& takers) {
    // Dividing by the takers that remain hands out the rounding remainder too. 10 pixels for 3
    // takers become 10 / 3 = 3, then 7 / 2 = 3, then 4 / 1 = 4. Callers must count the takers with
    // the same test by which they later call this, or room is left over or runs out early.
    const int32_t share = takers > 0 ? room / takers-- : 0;
    room -= share;
    return share;
}

// ---- Columns ----

int32_t FormColumn::HeadingHeight() const {
    // Measuring, placing and drawing all take the height from here, so they agree on where the
    // first object starts. The gap is included, which is why Draw takes it off again for the text
    // itself.
    return GetKind() == "group" && !fTitle.text.empty() ? LineHeight(FormFont(true)) + kLabelGap : 0;
}

// Looks into groups directly within this column, and through them into their groups, because they
// line up with it. Columns inside a row are not reached and so find a width of their own.
int32_t FormColumn::WidestLabel() const {
    int32_t widest = 0;
    for (const FormObject* object : Shown()) {
        if (object->HasLabelBeside()) widest = std::max(widest, TextWidth(object->GetTitle().text) + kLabelGap);
        if (object->GetKind() == "group")
            widest = std::max(widest, static_cast<const FormColumn*>(object)->WidestLabel());
    }
    return widest;
}

// Uses fLabelWidth, so MeasureSelf has to run first. Check boxes and radio buttons are indented
// although they have no label beside them, which puts them under the fields.
int32_t FormColumn::IndentOf(const FormObject& object) const {
    const bool isBelowFields = object.GetKind() == "check" || object.GetKind() == "radio";
    return object.HasLabelBeside() || isBelowFields ? fLabelWidth : 0;
}

static int32_t GapBefore(const FormObject& object, bool isFirst) {
    if (isFirst) return 0;
    return object.GetKind() == "group" || object.GetKind() == "buttons" ? kGroupGap : kGap;
}

// Besides the size, this settles the label width for the column and its groups. A group that has
// been given a width no longer works out its own, as that would let its fields drift out of line
// with those around it.
Size FormColumn::MeasureSelf() {
    if (!fSharesLabels) fLabelWidth = WidestLabel();
    Size size{0, HeadingHeight()};
    bool isFirst = true;
    for (FormObject* object : Shown()) {
        if (object->GetKind() == "group") {
            // The cast relies on every object of kind "group" being a FormColumn.
            auto& group = static_cast<FormColumn&>(*object);
            // Must come before the group is measured below, since its indents, and so its width,
            // depend on this value.
            group.fLabelWidth = fLabelWidth;
            group.fSharesLabels = true;
        }
        const Size needed = object->Measure();
        size.width = std::max(size.width, IndentOf(*object) + needed.width);
        // The exchange yields true for the first object and false from then on, so n objects get n
        // - 1 gaps.
        size.height += needed.height + GapBefore(*object, std::exchange(isFirst, false));
    }
    if (HeadingHeight()) size.width = std::max(size.width, TextWidth(fTitle.text, FormFont(true)));
    return size;
}

void FormColumn::PlaceSelf() {
    const std::vector<FormObject*> objects = Shown();
    int32_t takers = int32_t(std::ranges::count_if(objects, &FormObject::Grows));
    // MeasureSelf also refreshes fLabelWidth, which IndentOf reads in the loop. Too little height
    // gives a room of 0: objects then keep the height they need and run past the bottom edge
    // instead of shrinking.
    int32_t room = std::max(fBounds.Height() - MeasureSelf().height, 0);
    int32_t top = fBounds.top + HeadingHeight();
    bool isFirst = true;
    for (FormObject* object : objects) {
        Size size = object->Measure();
        if (object->Grows()) size.height += TakeShare(room, takers);
        top += GapBefore(*object, std::exchange(isFirst, false));
        const int32_t left = fBounds.left + IndentOf(*object);
        // A width in the description wins over filling. Such an object keeps its measured width,
        // cut off at the right edge of the column.
        const bool fills = object->Fills() && !object->GetLine().Has("width");
        const int32_t right = fills ? fBounds.right : std::min(left + size.width, fBounds.right);
        // The label is at most one control high, so beside a tall field it stands level with the
        // first line and not with the middle.
        if (object->HasLabelBeside())
            object->PlaceLabel({fBounds.left, top, left, top + std::min(size.height, kControlHeight)});
        // In a very narrow column the indent alone may pass the right edge; taking the greater
        // value keeps the width from going negative.
        object->Place({left, top, std::max(right, left), top + size.height});
        top += size.height;
    }
}

void FormColumn::Draw(platform::Port& port, const FormObject* focus) {
    if (const int32_t height = HeadingHeight())
        DrawLine(port, fTitle.text, {fBounds.left, fBounds.top, fBounds.right, fBounds.top + height - kLabelGap},
                 TextColor(), Align::kLeft, FormFont(true));
    FormBox::Draw(port, focus);
}

// ---- Rows ----

int32_t FormRow::LabelWidth(const FormObject& object) {
    return object.HasLabelBeside() ? TextWidth(object.GetTitle().text) + kLabelGap : 0;
}

// In a grid, fCells holds the least width for each position; in other rows it is empty and the
// measured width stands. Positions count hidden objects too, just as FormGrid counts them when it
// fills fCells.
int32_t FormRow::WidthOf(FormObject& object) const {
    const auto cell =
        size_t(std::ranges::find(fObjects, &object, &std::unique_ptr<FormObject>::get) - fObjects.begin());
    return std::max(object.Measure().width, cell < fCells.size() ? fCells[cell] : 0);
}

int32_t FormRow::Gap() const {
    const auto isColumn = [](const auto& object) {
        return object->GetKind() == "column" || object->GetKind() == "group";
    };
    return std::ranges::any_of(fObjects, isColumn) ? kGroupGap : kLabelGap;
}

Size FormRow::MeasureSelf() {
    Size size;
    for (FormObject* object : Shown()) {
        // WidthOf is virtual: through this call and the one in PlaceSelf, FormButtonRow makes its
        // buttons equally wide without a layout of its own.
        size.width += Gap() + LabelWidth(*object) + WidthOf(*object);
        size.height = std::max(size.height, object->Measure().height);
    }
    // Each object brought one gap, which is one too many. For a row that shows nothing the result
    // would be negative, hence the 0.
    size.width = std::max(size.width - Gap(), 0);
    return size;
}

// Pop-up menus fill by their own account but are left out here, so a row does not stretch them.
static bool TakesRoom(const FormObject* object) {
    return object->Fills() && object->GetKind() != "popup" && !object->GetLine().Has("width");
}

// Those that grow get the room that is left, else a space, else whatever can be wider.
void FormRow::PlaceSelf() {
    const std::vector<FormObject*> objects = Shown();
    const auto isSpace = [](const FormObject* object) { return object->GetKind() == "space"; };
    const auto grows = [](const FormObject* object) { return object->Grows(); };
    // Just one sort of object shares the room: the first of the three tests that some shown object
    // passes. The same test counts the takers and picks them in the loop, so the shares add up to
    // the room.
    const std::function<bool(const FormObject*)> takes = std::ranges::any_of(objects, grows)     ? grows
                                                         : std::ranges::any_of(objects, isSpace) ? isSpace
                                                                                                 : TakesRoom;
    int32_t takers = int32_t(std::ranges::count_if(objects, takes));
    int32_t room = std::max(fBounds.Width() - MeasureSelf().width, 0);
    int32_t left = fBounds.left;
    for (FormObject* object : objects) {
        const int32_t label = LabelWidth(*object), height = object->Measure().height;
        const int32_t width = WidthOf(*object) + (takes(object) ? TakeShare(room, takers) : 0);
        // Small things stand in the middle of a line, and at the top beside something large.
        const bool isLine = fBounds.Height() <= 2 * kControlHeight;
        const int32_t top = isLine ? fBounds.top + (fBounds.Height() - height) / 2 : fBounds.top;
        // Beside something large, a tall object that fills reaches down to the bottom of the row,
        // while one of at most control height keeps its own height.
        const bool stretches = !isLine && height > kControlHeight && object->Fills();
        if (label) object->PlaceLabel({left, top, left + label, top + std::min(height, kControlHeight)});
        object->Place({left + label, top, left + label + width, stretches ? fBounds.bottom : top + height});
        left += label + width + Gap();
    }
}

// Finds the widest object at each position over all rows and gives every row the same list.
// Children that are not rows take no part and are laid out as in any column.
Size FormGrid::MeasureSelf() {
    std::vector<FormRow*> rows;
    std::vector<int32_t> cells;
    for (const auto& object : fObjects) {
        auto* row = dynamic_cast<FormRow*>(object.get());
        if (!row) continue;
        rows.push_back(row);
        // Rows may differ in length; new cells start at 0, and the list only grows while rows are
        // read.
        cells.resize(std::max(cells.size(), row->fObjects.size()));
        for (size_t i = 0; i < row->fObjects.size(); i++)
            cells[i] = std::max(cells[i], row->fObjects[i]->Measure().width);
    }
    // Has to happen before FormColumn::MeasureSelf, which measures the rows and thereby reads
    // fCells.
    for (FormRow* row : rows) row->fCells = cells;
    return FormColumn::MeasureSelf();
}

// Without a space of its own, one before all buttons moves them to the right.
FormButtonRow::FormButtonRow(const FormLine& line) : FormRow(line) {
    const auto isSpace = [](const auto& object) { return object->GetKind() == "space"; };
    // It works because FormRow::PlaceSelf gives the room to spaces when nothing in the row grows.
    // A description with a space of its own decides itself where the room goes, for example
    // between two buttons.
    if (std::ranges::none_of(fObjects, isSpace)) fObjects.insert(fObjects.begin(), MakeFormObject({.kind = "space"}));
}

// Buttons shown with widths of 60 and 90 both get 90. Hidden buttons do not count, so the width
// may change when one appears.
int32_t FormButtonRow::WidthOf(FormObject& object) const {
    if (object.GetKind() != "button") return FormRow::WidthOf(object);
    int32_t widest = 0;
    for (FormObject* each : Shown())
        if (each->GetKind() == "button") widest = std::max(widest, each->Measure().width);
    return widest;
}

// ---- Tabs ----

constexpr int32_t kTabHeight = 30, kTabMargin = 14;

FormTabs::FormTabs(const FormLine& line) : FormBox(line) {
    for (const auto& page : fObjects) fItems.push_back({page->GetTitle().text});
    // Shows the first page and hides the others, as SetNumber sets visible on all of them.
    SetNumber(1);
}

void FormTabs::SetNumber(double number) {
    // Pages count from 1. The upper limit is at least 1 because std::clamp needs a range that is
    // not reversed; without pages the number stays 1.
    fPage = std::clamp(int32_t(number), 1, std::max(int32_t(fObjects.size()), 1));
    for (size_t i = 0; i < fObjects.size(); i++) fObjects[i]->visible = int32_t(i) + 1 == fPage;
}

Size FormTabs::MeasureSelf() {
    Size size;
    // Takes the largest page and not just the one that shows, so the form keeps its size when the
    // page changes.
    for (const auto& page : fObjects) {
        const Size needed = page->Measure();
        size = {std::max(size.width, needed.width), std::max(size.height, needed.height)};
    }
    // TabAt starts from fBounds.left, and taking that off again leaves the plain width of all
    // tabs, wherever the box stands.
    const int32_t tabs = fObjects.empty() ? 0 : TabAt(fObjects.size() - 1).right - fBounds.left;
    return {std::max(size.width, tabs), size.height + kTabHeight + kGap + 4};
}

void FormTabs::PlaceSelf() {
    for (const auto& page : fObjects)
        page->Place({fBounds.left, fBounds.top + kTabHeight + kGap + 4, fBounds.right, fBounds.bottom});
}

// Adds up the tabs before this one. Texts 40 and 60 wide give tabs from 0 to 68 and from 68 to
// 156. The font is that of the shown tab for all of them, so tabs do not shift when another one is
// chosen.
Rect FormTabs::TabAt(size_t page) const {
    int32_t left = fBounds.left, right = left;
    for (size_t i = 0; i <= page && i < fItems.size(); i++) {
        left = right;
        right += TextWidth(fItems[i].text, FormFont(true)) + 2 * kTabMargin;
    }
    return {left, fBounds.top, right, fBounds.top + kTabHeight};
}

void FormTabs::Draw(platform::Port& port, const FormObject* focus) {
    const int32_t bottom = fBounds.top + kTabHeight;
    port.FillRect({fBounds.left, bottom - 1, fBounds.right, bottom}, {.fore = GetThemeColor(ThemeColor::kBorder)});
    for (size_t i = 0; i < fObjects.size() && i < fItems.size(); i++) {
        const Rect tab = TabAt(i);
        const bool isShown = int32_t(i) + 1 == fPage;
        DrawLine(port, fItems[i].text, tab, TextColor(), Align::kCenter, FormFont(isShown));
        // Drawn over the border line from above, which it covers below the shown tab.
        if (isShown) port.FillRect({tab.left, bottom - 3, tab.right, bottom}, {.fore = platform::GetThemeAccents()[4]});
        if (isShown && focus == this) DrawThemeFocusRing(port, {tab.left + 2, tab.top + 2, tab.right - 2, bottom - 5});
    }
    FormBox::Draw(port, focus);
}

Happened FormTabs::Press(platform::Point where, const platform::Event&) {
    for (size_t i = 0; i < fObjects.size(); i++) {
        // A click on the tab that already shows counts as nothing happened, so no change is
        // reported for it.
        if (!TabAt(i).Contains(where) || int32_t(i) + 1 == fPage) continue;
        SetNumber(double(i) + 1);
        return Happened::kChanged;
    }
    return Happened::kNothing;
}

Happened FormTabs::Key(const platform::Event& event) {
    const platform::TextKey key = platform::TextKeyOf(event.key);
    const int32_t before = fPage;
    // At the first and last page SetNumber clamps, fPage stays as it was, and the key is reported
    // as not used.
    if (key == platform::TextKey::kLeft) SetNumber(fPage - 1);
    if (key == platform::TextKey::kRight) SetNumber(fPage + 1);
    return fPage == before ? Happened::kNothing : Happened::kChanged;
}

} // namespace host
