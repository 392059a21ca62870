// Fields that are typed in, with a list to choose from or without.
#pragma once

#include "Host/dialogs/FormObject.h"
#include "Host/dialogs/FormScrollBar.h"
#include "Platform/desktop/TextField.h"

namespace host {

class FormField : public FormObject {
public:
    explicit FormField(const FormLine& line);

    // A number is written in the field's format. What is typed is brought within its limits when it is done; without a
    // digit it is no answer, and what was there comes back.
    double GetNumber() const override { return GetTypedNumber().value_or(0); }
    std::optional<double> GetTypedNumber() const; // none without a digit
    bool IsNumber() const { return fLine.Has("number"); }
    void SetNumber(double number) override;
    std::u16string GetText() const override { return fField.GetText(); }
    void SetText(std::u16string_view text) override;
    void SetFormat(std::u16string format) override;
    void SetEnterable(bool enterable);
    void Type(std::u16string_view text); // in place of what is there, as its user would
    double minimum = -1e15, maximum = 1e15;

    Label GetLabel() const override { return IsTall() ? Label::kAbove : Label::kBeside; }
    bool Fills() const override { return !IsNumber(); }
    bool TakesKeys() const override { return true; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Drag(platform::Point where) override;
    Happened Release(platform::Point where) override;
    Happened Wheel(int32_t steps) override;
    platform::Cursor CursorAt(platform::Point where) const override;
    Happened Key(const platform::Event& event) override;
    std::optional<platform::Rect> GetCaret() const override;
    void GainKeys() override { fField.SelectAll(); }
    Happened DoneTyping() override;
    bool NeedsRedraw() const override { return fField.NeedsBlink(); }

protected:
    Size MeasureSelf() override;
    void PlaceSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;
    virtual int32_t ButtonWidth() const { return 0; }

private:
    bool IsTall() const { return fLine.Number("lines", 1) > 1; }
    platform::Rect TextBox() const;
    FormScrollBar::Range Range() const;
    void ScrollTo(int32_t top);
    Happened RunShortcut(const platform::Event& event);
    std::u16string Accepted(std::u16string_view typed) const; // of what a number can be written with

    platform::TextField fField;
    FormScrollBar fBar;   // of several lines
    std::u16string fDone; // the text that its dialog knows
    int32_t fClicks = 0;
    int64_t fLastClick = 0;
    platform::Point fLastPlace;
};

class FormCombo : public FormField {
public:
    explicit FormCombo(const FormLine& line);
    std::vector<FormItem>* GetItems() override { return &fItems; }
    double GetNumber() const override; // of the item that it shows, 0 for other texts
    void SetNumber(double number) override;
    Happened Press(platform::Point where, const platform::Event& event) override;
    bool KeepsMouse() const override { return !fIsListPressed; }
    Happened Key(const platform::Event& event) override;

protected:
    void Draw(platform::Port& port, const FormObject* focus) override;
    int32_t ButtonWidth() const override { return kControlHeight; }

private:
    Happened Choose();

    std::vector<FormItem> fItems;
    bool fIsListPressed = false;
};

} // namespace host
