// What a form only shows: texts, pictures, lines. And areas that others fill.
#pragma once

#include "Host/dialogs/FormLayout.h"
#include "Interface/QoHost.h"

namespace host {

// A text that wraps, and can hold a number too. Its label kind stays kOwn, so DrawAll leaves the
// title to Draw, which can show it on several lines.
class FormLabel : public FormObject {
public:
    using FormObject::FormObject;
    double GetNumber() const override { return fNumber; }
    void SetNumber(double number) override;

protected:
    Size MeasureSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    // Measuring and drawing both take the font from here; with different fonts the lines would no
    // longer fit the measured height.
    const platform::Font& GetFont() const { return FormFont(fLine.Has("bold"), fLine.Has("small")); }
    // Where lines wrap while measuring. Measure reads the same option again as the final width.
    int32_t Width() const { return fLine.Number("width", kTextWidth); }

    double fNumber = 0;
};

// A picture on white paper, scaled down to fit where needed. Its size doesn't depend on the
// picture, so another one can be set without a new layout, but has to be drawn anew.
class FormPicture : public FormObject {
public:
    using FormObject::FormObject;
    void SetPicture(std::vector<uint8_t> picture) { fPicture = std::move(picture); }
    bool HasPicture() const { return !fPicture.empty(); }
    Label GetLabel() const override { return Label::kAbove; }
    bool Fills() const override { return true; }

protected:
    Size MeasureSelf() override { return {120, 80}; }
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    std::vector<uint8_t> fPicture;
};

// What an area of a form shows, and who gets its input.
class FormContent {
public:
    // Virtual because FormArea owns its content through this class and deletes it so.
    virtual ~FormContent() = default;
    virtual void SetBounds(const QoRect& bounds) = 0;
    virtual void Draw(platform::Port& port) = 0;
    virtual void Idle() = 0;
    virtual bool Activate(bool active, bool withWindow) = 0;                              // false: it refuses
    virtual int32_t HandleInput(const platform::Event& event, platform::Point where) = 0; // answers a QoAreaAnswer
};

// A place in a form whose content comes from elsewhere. It can be opened, closed and filled again
// while the form stays, so each call to the content first checks that there is one.
class FormArea : public FormObject {
public:
    using FormObject::FormObject;
    // Destroys the content that was there before. The new one isn't told its bounds here: it hears
    // them when the area is next placed.
    void Open(std::unique_ptr<FormContent> content) { fContent = std::move(content); }
    void Close() { fContent.reset(); }
    void Idle();

    Label GetLabel() const override { return Label::kAbove; }
    bool Fills() const override { return true; }
    // An empty area takes no keys, so this answer can change with Open and Close while the form is
    // in use.
    bool TakesKeys() const override { return fContent != nullptr; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Drag(platform::Point where) override;
    Happened Release(platform::Point where) override;
    // The content gets the same event as from Drag, so it must remember itself whether the button
    // is down. The answer is dropped.
    void Hover(platform::Point where) { Send({.kind = platform::Event::kMouseMoved}, where); }
    Happened Wheel(int32_t steps) override;
    Happened Key(const platform::Event& event) override;
    void GainKeys() override;
    void LoseKeys() override;

protected:
    Size MeasureSelf() override { return {300, 200}; }
    void PlaceSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    Happened Send(const platform::Event& event, platform::Point where);

    std::unique_ptr<FormContent> fContent;
};

// Lines in a frame, by their coordinates there.
class FormDrawing : public FormBox {
public:
    using FormBox::FormBox;
    Label GetLabel() const override { return Label::kAbove; }
    // Keeps the size it has or is given in its line, since the coordinates of its strokes are not
    // scaled to the frame.
    bool Fills() const override { return false; }

protected:
    Size MeasureSelf() override { return {120, 80}; }
    void PlaceSelf() override;
};

// One line from "from" to "to", each an x and a y counted from the corner of its bounds. With
// fewer than two numbers in either, nothing is drawn.
class FormStroke : public FormObject {
public:
    using FormObject::FormObject;

protected:
    // Takes no room of its own; a FormDrawing gives it the whole frame when placing.
    Size MeasureSelf() override { return {}; }
    void Draw(platform::Port& port, const FormObject* focus) override;
};

class FormSeparator : public FormObject {
public:
    using FormObject::FormObject;
    // The measured width of 1 is only a least one; this asks for all the width there is.
    bool Fills() const override { return true; }

protected:
    Size MeasureSelf() override { return {1, 1}; }
    void Draw(platform::Port& port, const FormObject*) override { DrawThemeSeparator(port, fBounds); }
};

} // namespace host
