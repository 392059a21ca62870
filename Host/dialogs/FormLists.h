// Lists and pop-up menus: one of several items is chosen. Their number is its place, 0 when none is.
#pragma once

#include "Host/dialogs/FormObject.h"

namespace host {

std::vector<FormItem> ReadItems(const FormLine& line); // those that the description has

// Shows a menu below a box in the active window, until its user has chosen. Answers the item, 0 for none.
int32_t ChooseItem(const std::vector<FormItem>& items, int32_t current, const platform::Rect& below);

// The item that follows another one and begins with what was typed; 0 for none.
int32_t FindItem(const std::vector<FormItem>& items, int32_t after, std::u16string_view typed);

void DrawItem(platform::Port& port, const FormItem& item, const platform::Rect& box, platform::Color color);

class FormItems : public FormObject {
public:
    explicit FormItems(const FormLine& line) : FormObject(line), fItems(ReadItems(line)) {}
    double GetNumber() const override { return fChosen; }
    void SetNumber(double number) override;
    std::u16string GetText() const override;
    void SetText(std::u16string_view text) override; // chooses the item that says so
    std::vector<FormItem>* GetItems() override { return &fItems; }
    bool Fills() const override { return true; }
    bool TakesKeys() const override { return true; }

protected:
    Happened Choose(int64_t item); // within the list
    Happened ChooseTyped(const platform::Event& event);
    int32_t WidestItem() const;
    int32_t Count() const { return int32_t(fItems.size()); }

    std::vector<FormItem> fItems;
    int32_t fChosen = 0;

private:
    std::u16string fTyped;
    int64_t fLastTyped = 0;
};

class FormPopUp : public FormItems {
public:
    using FormItems::FormItems;
    Label GetLabel() const override { return Label::kBeside; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Key(const platform::Event& event) override;

protected:
    Size MeasureSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;
};

class FormList : public FormItems {
public:
    using FormItems::FormItems;
    void SetNumber(double number) override;
    Label GetLabel() const override { return Label::kAbove; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Drag(platform::Point where) override;
    Happened Release(platform::Point where) override;
    Happened Wheel(int32_t steps) override;
    Happened Key(const platform::Event& event) override;

protected:
    Size MeasureSelf() override;
    void PlaceSelf() override { ScrollTo(fTop); }
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    int32_t Rows() const;
    void ScrollTo(int32_t top);
    void ShowChosen();
    platform::Rect ScrollBar() const;
    platform::ThemeScrollBar BarState() const;
    Happened PressBar(platform::Point where);

    int32_t fTop = 0; // the first item that shows, from 0
    platform::ScrollPart fPressed = platform::ScrollPart::kNone;
    int32_t fThumbGrip = 0; // from the thumb's start to where it was taken
    int64_t fLastClick = 0;
};

} // namespace host
