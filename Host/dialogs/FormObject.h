// An object on a form: what it holds, how it looks, and what its user's clicks and keys do to it. Its form tells it
// where it is, sends it the input, and hears what came of that.
#pragma once

#include "Host/dialogs/FormStyle.h"
#include "Host/dialogs/FormText.h"
#include "Platform/desktop/Events.h"

#include <functional>
#include <memory>
#include <optional>

namespace host {

enum class Happened : uint8_t {
    kNothing,
    kHandled, // drawn anew at most
    kChanged, // the user has chosen another value
    kPressed,
    kDoubleClicked,
};

struct FormItem {
    std::u16string text;
    std::optional<platform::Color> color{}; // shown beside it
};

class FormObject {
public:
    explicit FormObject(const FormLine& line);
    virtual ~FormObject() = default;
    FormObject(const FormObject&) = delete;
    FormObject& operator=(const FormObject&) = delete;

    const std::string& GetKind() const { return fLine.kind; }
    const std::string& GetName() const { return fLine.name; }
    const FormLine& GetLine() const { return fLine; }
    const Title& GetTitle() const { return fTitle; }
    void SetTitle(std::u16string_view title) { fTitle = Title(title); }

    // What it holds. An object has a number, a text, or both; items count from 1.
    virtual double GetNumber() const { return 0; }
    virtual void SetNumber(double number) {}
    virtual std::u16string GetText() const { return fTitle.text; }
    virtual void SetText(std::u16string_view text) { fTitle.text = text; }
    virtual std::vector<FormItem>* GetItems() { return nullptr; }
    virtual void SetFormat(std::u16string format) { fFormat = std::move(format); }
    std::u16string WriteNumber(double number) const; // in its format

    bool visible, enabled;
    bool canBeMixed = false; // a check box

    // Its place. A label stands beside it, or above what is taller than a line.
    enum class Label : uint8_t { kOwn, kBeside, kAbove };
    virtual Label GetLabel() const { return Label::kOwn; }
    bool HasLabelBeside() const { return GetLabel() == Label::kBeside && !fTitle.text.empty(); }
    virtual bool Fills() const { return false; } // the width that there is, unless it has one of its own
    bool Grows() const { return fLine.Has("grow"); }
    Size Measure();
    void Place(const platform::Rect& bounds);
    void PlaceLabel(const platform::Rect& bounds) { fLabel = bounds; }
    const platform::Rect& GetBounds() const { return fBounds; }

    void DrawAll(platform::Port& port, const FormObject* focus);

    // Input; points are in the window. The object that was pressed gets the mouse until it is released.
    virtual bool TakesKeys() const { return false; }
    virtual Happened Press(platform::Point where, const platform::Event& event) { return Happened::kNothing; }
    virtual bool KeepsMouse() const { return true; } // false when its press ran until the button was released
    virtual Happened Drag(platform::Point where) { return Happened::kNothing; }
    virtual Happened Release(platform::Point where) { return Happened::kNothing; }
    virtual platform::Cursor CursorAt(platform::Point where) const { return platform::Cursor::kArrow; }
    virtual Happened Wheel(int32_t steps) { return Happened::kNothing; }
    virtual Happened Key(const platform::Event& event) { return Happened::kNothing; }
    virtual Happened Activate() { return Happened::kNothing; }            // by its mnemonic, when it has the keys
    virtual std::optional<platform::Rect> GetCaret() const { return {}; } // where input methods help typing
    virtual void GainKeys() {}
    virtual void LoseKeys() {}
    virtual Happened DoneTyping() { return Happened::kNothing; } // before a button is pressed, or the keys go
    virtual bool NeedsRedraw() const { return false; }           // at idle time

    // Itself and what it contains.
    virtual void Visit(const std::function<void(FormObject&)>& visit) { visit(*this); }

protected:
    virtual Size MeasureSelf() = 0;
    virtual void PlaceSelf() {}
    virtual void Draw(platform::Port& port, const FormObject* focus) {}

    platform::ThemeState State(bool pressed = false) const;
    platform::Color TextColor() const;

    const FormLine fLine;
    Title fTitle;
    std::u16string fFormat = u"0.###";
    platform::Rect fBounds, fLabel;
};

std::unique_ptr<FormObject> MakeFormObject(const FormLine& line); // throws a std::runtime_error for an unknown kind

} // namespace host
