// Objects that place others: they know who belongs together, and find the room that each needs.
#pragma once

#include "Host/dialogs/FormObject.h"

namespace host {

class FormBox : public FormObject {
public:
    explicit FormBox(const FormLine& line);
    bool Fills() const override { return true; }
    void Visit(const std::function<void(FormObject&)>& visit) override;
    const std::vector<std::unique_ptr<FormObject>>& GetObjects() const { return fObjects; }
    bool Contains(const FormObject& object) const; // itself, not within others

protected:
    void Draw(platform::Port& port, const FormObject* focus) override;
    std::vector<FormObject*> Shown() const;

    std::vector<std::unique_ptr<FormObject>> fObjects;
};

// One below the other. Labels have a column of their own, which groups share with the column that they are in. Check
// boxes and radio buttons stand below the fields.
class FormColumn : public FormBox {
public:
    using FormBox::FormBox;

protected:
    Size MeasureSelf() override;
    void PlaceSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    int32_t HeadingHeight() const;
    int32_t WidestLabel() const;
    int32_t IndentOf(const FormObject& object) const;

    int32_t fLabelWidth = 0; // with the gap behind it
    bool fSharesLabels = false;
};

// Side by side.
class FormRow : public FormBox {
public:
    using FormBox::FormBox;
    Label GetLabel() const override { return Label::kBeside; }

protected:
    Size MeasureSelf() override;
    void PlaceSelf() override;
    virtual int32_t WidthOf(FormObject& object) const;

private:
    friend class FormGrid;
    static int32_t LabelWidth(const FormObject& object);
    int32_t Gap() const;

    std::vector<int32_t> fCells; // least widths of its objects
};

// Rows whose objects stand below each other.
class FormGrid : public FormColumn {
public:
    using FormColumn::FormColumn;

protected:
    Size MeasureSelf() override;
};

// The buttons of a form are equally wide, and at its right.
class FormButtonRow : public FormRow {
public:
    explicit FormButtonRow(const FormLine& line);

protected:
    int32_t WidthOf(FormObject& object) const override;
};

// Pages on one another. Its number is the one that shows, its items are their titles.
class FormTabs : public FormBox {
public:
    explicit FormTabs(const FormLine& line);
    double GetNumber() const override { return fPage; }
    void SetNumber(double number) override;
    std::vector<FormItem>* GetItems() override { return &fItems; }
    bool TakesKeys() const override { return true; }
    Happened Press(platform::Point where, const platform::Event& event) override;
    Happened Key(const platform::Event& event) override;

protected:
    Size MeasureSelf() override;
    void PlaceSelf() override;
    void Draw(platform::Port& port, const FormObject* focus) override;

private:
    platform::Rect TabAt(size_t page) const;

    std::vector<FormItem> fItems;
    int32_t fPage = 1;
};

class FormSpace : public FormObject {
public:
    using FormObject::FormObject;
    bool Fills() const override { return true; }

protected:
    Size MeasureSelf() override { return {}; }
};

} // namespace host
