// Lists and pop-up menus: one of several items is chosen. Their number is its place, 0 when none is.
#pragma once

#include "Host/dialogs/FormObject.h"
#include "Host/dialogs/FormScrollBar.h"
#include "Platform/desktop/TypeAhead.h"

namespace host {

std::vector<FormItem> ReadItems(const FormLine& line); // those that the description has

// Shows a menu below a box in the active window, until its user has chosen. Answers the item, 0 for none.
int32_t ChooseItem(const std::vector<FormItem>& items, int32_t current, const platform::Rect& below);

// Looks an item up by its first letters; 0 for none.
int32_t FindTyped(platform::TypeAhead& typing, const std::vector<FormItem>& items, int32_t chosen,
                  const platform::Event& event);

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
    int32_t WidestItem() const;
    int32_t Count() const { return int32_t(fItems.size()); }

    std::vector<FormItem> fItems;
    int32_t fChosen = 0;
    platform::TypeAhead fTyping;
};

class FormPopUp : public FormItems {
public:
    using FormItems::FormItems;
    Label GetLabel() const override { return Label::kBeside; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    bool KeepsMouse() const override { return false; }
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
    void PlaceSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    int32_t Rows() const;
    FormScrollBar::Range Range() const;
    void ScrollTo(int32_t top);
    void ShowChosen();
    int32_t ItemAt(int32_t y) const;

    int32_t fTop = 0; // the first item that shows, from 0
    FormScrollBar fBar;
    bool fIsHeld = false; // an item is
    int64_t fLastClick = 0;
};

} // namespace host
