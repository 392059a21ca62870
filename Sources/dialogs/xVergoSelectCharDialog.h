// Characters that no keyboard has, chosen in a grid of a font, or one symbol of the font that bullets come from.
#pragma once

#include "dialogs/xVergoCharDisplayer.h"
#include "dialogs/xVergoDocumentDialog.h"

class xVergoSelectCharDialog : public xVergoDocumentDialog, private xVergoCharacterListener {
public:
    xVergoSelectCharDialog(xVergoDocument& ioDocument, const oldpack::VString& inFont, oldpack::UniChar inFirst,
                           bool inSymbols = false);

    oldpack::UniChar GetChar() const { return fCurrent; }
    const oldpack::VString& GetFontName() const { return fFont; }
    std::u16string GetText() const; // what was collected, or the current character

private:
    bool FillLists() override;
    bool LoadValues() override;
    std::unique_ptr<oldpack::VArea> CreateUserArea(std::string_view inName, const QoAreaBlock& inBlock) override;
    void ObjectEvent(std::string_view inName, int32_t inPage) override;
    bool CanValidate(std::string_view inName, int32_t inPage) override;
    void HideForSymbols();

    void ShowCharacter(oldpack::UniChar inCharacter) override;
    void CollectCharacter(oldpack::UniChar inCharacter) override;
    void DropLastCharacter() override;
    void Done() override { Accept(); }

    xVergoCharDisplayer* fGrid = nullptr;
    oldpack::VStr<255> fFont;
    oldpack::VText fText;
    bool fIsSuggested = true; // nobody has changed the text yet
    oldpack::UniChar fCurrent;
    const bool fSymbols;
};
