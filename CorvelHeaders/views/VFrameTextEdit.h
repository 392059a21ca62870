// A frame in which text is typed: the platform's text field as a part of the library. Its owner gives it the focus and
// passes it keys and clicks, or lets its view do so. A text of several lines can have scroll bars.
#pragma once

#include "Platform/desktop/TextField.h"
#include "views/VDragDrop.h"
#include "views/VScrollBar.h"

namespace oldpack {

class VFrameTextEdit : public VScrollingView {
public:
    VFrameTextEdit(VView* inParent, const VRect& inBounds, const platform::TextFieldOptions& inOptions = {},
                   VScrollBars inBars = kNoBars);

    // Styles, offsets and options are the field's own; Redraw shows what was changed there.
    platform::TextField& GetField() { return fField; }
    const platform::TextField& GetField() const { return fField; }

    // Positions count from 0; without an end, up to the last character.
    void GetText(VString& outText, int32_t inFrom = 0, int32_t inTo = -1) const;
    void SetText(const VString& inText);    // the whole text
    void InsertText(const VString& inText); // in place of the selection
    void SetSelection(int32_t inStart, int32_t inEnd);
    void TakeLook(bool inDimmed); // font and colour; dimmed where text can't be used
    void SelectAll();

    bool IsModified() const { return fModified; }
    void SetModified(bool inModified) { fModified = inModified; }

    void SetSize(int32_t inWidth, int32_t inHeight, VRedraw inRedraw) override;
    void Draw(VPainter& ioPainter) override;
    VFrame* Clone(VView& inParent, VPainter* inPainter) const override;
    void RequestScroll(int32_t inDX, int32_t inDY) override;
    VPoint GetBarLineStep(bool) const override { return {20, fField.GetLineHeight()}; }
    VPoint GetBarPageStep(bool) const override;
    VPoint GetBarStep(const VPoint& inStep) const override { return inStep; }
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;
    void ComposeText(const VString& inText, int32_t inCaret) override;
    void Idle(bool inPrepare) override; // the caret blinks
    void Activate(bool inActive) override;
    void GainFocus() override;
    void LoseFocus(VFrame* inNext) override;
    void MarkModified() override { fModified = true; }
    intptr_t ReceiveMessage(VFrame* inSender, int32_t inCode, intptr_t inArgument) override; // the edit commands
    uint32_t GetEditCommandsMask() const override;
    bool AcceptsScrapFlavour(VCode inType) const override { return inType == "TEXT"_code; }
    bool HandlesUndo() const override { return true; }
    const VDragDropProperties* GetDragDropProperties() const override {
        return fField.GetOptions().readOnly ? nullptr : &fDrops;
    }
    void DragOver(VDragDropDragger& ioDrag, const VPoint& inPoint) override;
    void DragLeft() override;
    void ReceiveDrop(VDragDropDragger& ioDrag, const VPoint& inPoint) override;

protected:
    virtual void Changed(); // by the user

private:
    void PlaceField();
    void UpdateBars();
    void InsertDroppedText(const VString& inText, int32_t inPlace); // and selects it

    platform::TextField fField;
    VScrollBar *fHorizontalBar = nullptr, *fVerticalBar = nullptr; // where it has them
    VDragDropProperties fDrops;
    bool fModified = false;
    UniChar fFirstUnit = 0; // of a character that comes as two keys
};

} // namespace oldpack
