// What a form only shows: texts, pictures, lines. And the areas of the plug-in on it.
#pragma once

#include "Host/Areas.h"
#include "Host/dialogs/FormLayout.h"

namespace host {

class FormLabel : public FormObject {
public:
    using FormObject::FormObject;
    double GetNumber() const override { return fNumber; }
    void SetNumber(double number) override;

protected:
    Size MeasureSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    const platform::Font& GetFont() const { return FormFont(fLine.Has("bold"), fLine.Has("small")); }
    int32_t Width() const { return fLine.Number("width", kTextWidth); }

    double fNumber = 0;
};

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

class FormArea : public FormObject {
public:
    using FormObject::FormObject;
    void Open(Area::Routine routine, platform::WindowRef window);
    void Close() { fArea.reset(); }
    void Idle();

    Label GetLabel() const override { return Label::kAbove; }
    bool Fills() const override { return true; }
    bool TakesKeys() const override { return fArea != nullptr; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Drag(platform::Point where) override;
    Happened Release(platform::Point where) override;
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

    std::unique_ptr<Area> fArea;
};

// Lines in a frame, by their coordinates there.
class FormDrawing : public FormBox {
public:
    using FormBox::FormBox;
    Label GetLabel() const override { return Label::kAbove; }
    bool Fills() const override { return false; }

protected:
    Size MeasureSelf() override { return {120, 80}; }
    void PlaceSelf() override;
};

class FormStroke : public FormObject {
public:
    using FormObject::FormObject;

protected:
    Size MeasureSelf() override { return {}; }
    void Draw(platform::Port& port, const FormObject* focus) override;
};

class FormSeparator : public FormObject {
public:
    using FormObject::FormObject;
    bool Fills() const override { return true; }

protected:
    Size MeasureSelf() override { return {1, 1}; }
    void Draw(platform::Port& port, const FormObject*) override { DrawThemeSeparator(port, fBounds); }
};

} // namespace host
