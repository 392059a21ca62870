// Push buttons, check boxes and radio buttons.
#pragma once

#include "Host/dialogs/FormObject.h"

namespace host {

class FormPressed : public FormObject {
public:
    using FormObject::FormObject;
    bool TakesKeys() const override { return true; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Drag(platform::Point where) override;
    Happened Release(platform::Point where) override;
    Happened Key(const platform::Event& event) override; // the space bar
    void LoseKeys() override { fIsPressed = false; }

protected:
    bool fIsPressed = false;
};

class FormButton : public FormPressed {
public:
    using FormPressed::FormPressed;
    bool Accepts() const { return fLine.Has("accept"); }
    bool Cancels() const { return fLine.Has("cancel"); }
    bool IsDefault() const { return fLine.Has("default"); }
    Happened Activate() override { return Happened::kPressed; }

protected:
    Size MeasureSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;
};

// Its number is 0, 1, or 2 for mixed. A radio button stays on; its form switches the others off.
class FormCheck : public FormPressed {
public:
    using FormPressed::FormPressed;
    bool IsRadio() const { return GetKind() == "radio"; }
    double GetNumber() const override { return fValue; }
    void SetNumber(double number) override;
    Happened Activate() override;

protected:
    Size MeasureSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    void DrawStroke(platform::Port& port, const platform::Rect& box) const;

    int32_t fValue = 0;
    bool fWasOff = true; // before its user pressed it
};

} // namespace host
