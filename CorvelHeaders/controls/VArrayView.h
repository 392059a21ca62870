// A table of arrays: each is a column, and their current element is the selected row. Columns of booleans are check
// boxes.
//
//     auto& list = scroller.Make<VCheckList>(kSelected, kOpened); // messages to the parent, with the clicked array
//     scroller.SetUserFrame(&list);
//     list.SetCheckAndTextArrays(shown, names);
#pragma once

#include "core/VArrayValue.h"
#include "views/VScrolledView.h"

#include <vector>

namespace oldpack {

class VArrayView : public VScrolledView {
public:
    // Sent when a row becomes the current one, and by a double click or Return; 0 sends nothing.
    VArrayView(VView* inParent, int32_t inSelectionMessage, int32_t inOpenMessage);

    // The arrays are the caller's and outlive the view. Columns that stretch share what the others leave of its width.
    void AddColumn(VArrayValue& inArray, int32_t inWidth, bool inStretches);
    void RemoveAllColumns();
    void SetLineHeight(int32_t inHeight);
    void SelectRow(int32_t inRow); // from 1, and shows it

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    int32_t GetVerticalLineStep(bool) const override { return fLineHeight; }

protected:
    struct Column {
        VArrayValue* array;
        int32_t width;
        bool stretches;
    };

    virtual bool CellClicked(Column& ioColumn, int32_t inRow) { return false; } // whether it changed anything
    int32_t GetCurrentRow() const { return fColumns.empty() ? 0 : fColumns[0].array->GetCurrent(); }
    void Send(int32_t inMessage);

    std::vector<Column> fColumns;
    int32_t fSelectionMessage, fOpenMessage;

private:
    int32_t CountRows() const;
    void Rebuild(VRedraw inRedraw);
    void DrawCell(VPainter& ioPainter, const Column& inColumn, int32_t inRow, const VRect& inRect);

    VArrayValue* fClicked = nullptr; // the array of the column last clicked
    int32_t fLineHeight = 20;
};

// Its first column can be checked, by clicks and the space bar.
class VCheckList : public VArrayView {
public:
    using VArrayView::VArrayView;

    void SetCheckAndTextArrays(VArrayValue& inChecks, VArrayValue& inTexts);
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;

protected:
    bool CellClicked(Column& ioColumn, int32_t inRow) override;
};

} // namespace oldpack
