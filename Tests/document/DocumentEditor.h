// Edits a whole document at random, as users and host programs do: the same seed does the same.
#pragma once

#include "document/FakeOwner.h"
#include "document/xVergoDocument.h"

#include <random>

class DocumentEditor {
public:
    explicit DocumentEditor(uint32_t inSeed) : fRandom(inSeed) {}

    void Fill(); // with some pages
    void Step(); // one operation, perhaps one that changes nothing
    const char* GetLastOperation() const { return fOperation; }

    FakeOwner owner;
    xVergoDocument document{&owner};
    FakeView view{document};

private:
    struct Operation {
        const char* name;
        uint32_t weight;
        void (DocumentEditor::*run)();
    };
    static const Operation kOperations[];

    int32_t Pick(int32_t inCount) { return int32_t(fRandom() % uint32_t(inCount)); }
    xVergoEngine& Text() { return document.GetEngine(); }
    std::u16string MakeWords(int32_t inMost);

    void Select();
    void ChooseText();
    void Type();
    void Delete();
    void InsertWords();
    void SetProperty();
    void ApplyStyleSheet();
    void ChangeStyleSheet();
    void SetTabs();
    void InsertObject();
    void InsertPicture();
    void ResizePicture();
    void AddPictureToPage();
    void ChangePagePicture();
    void InsertBreak();
    void CopyAndPaste();
    void Replace();
    void ChangeCase();
    void Freeze();
    void ShowReferences();
    void Undo();
    void Redo();
    void ChangePage();
    void ChangeView();

    std::mt19937 fRandom;
    const char* fOperation = "";
};
