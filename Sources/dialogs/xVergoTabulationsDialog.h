// The tab stops of paragraphs. The selected one shows its place, its kind and what fills the way to it; a new one is
// like it.
#pragma once

#include "dialogs/xVergoDocumentDialog.h"

class xVergoTabulationsDialog : public xVergoDocumentDialog {
public:
    // Begins with the stop at a position selected, if there is one.
    xVergoTabulationsDialog(xVergoDocument& ioDocument, const xVergoTabs& inTabs, int32_t inPosition = -1);

    const xVergoTabs& GetTabs() const { return fTabs; }

private:
    bool LoadValues() override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    void SaveValues() override;

    const xVergoTab* GetSelected() const { return fTabs.FindTabAtPosition(fPosition); }
    void ShowTab();
    void ShowLook();                                           // its kind and leader
    bool ChangeTab(std::string_view inName, xVergoTab& ioTab); // its kind or leader
    void AddTab();
    void AddAt(int32_t inPosition);
    void MoveTab();
    int32_t ToPosition(double inValue) const; // within the text, on a step of the unit
    int32_t GetTextWidth() const;
    std::optional<int32_t> GetTypedPosition();

    xVergoTabs fTabs;
    int32_t fPosition;     // of the selected stop, if there is one
    bool fIsTyped = false; // another position, which no button has taken yet
};
