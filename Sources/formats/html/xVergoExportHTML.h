// Documents as pages in HTML 4.01, in UTF-8, whose look is a style sheet made from the formats that the document uses.
#pragma once

#include "formats/html/xVergoHTMLWriter.h"

#include <map>

// Numbered classes, each with declarations that no other has.
class xVergoHTMLClasses {
public:
    explicit xVergoHTMLClasses(char inPrefix) : fPrefix(inPrefix) {}

    const std::string& GetName(const std::string& inDeclarations);
    const std::string& GetRules() const { return fRules; }

private:
    char fPrefix;
    std::string fRules;
    std::map<std::string, std::string> fNames;
};

class xVergoExportHTML : public xVergoHTMLWriter {
public:
    // Pictures go into a folder beside the file; without a file they are left out.
    static int32_t Export(xVergoDocument& inDocument, oldpack::VStream& ioStream,
                          const oldpack::VFile* inFile = nullptr) {
        return xVergoExportHTML(inDocument, inFile).WritePage(ioStream);
    }

private:
    xVergoExportHTML(xVergoDocument& ioDocument, const oldpack::VFile* inFile)
        : xVergoHTMLWriter(ioDocument, inFile, false) {}

    std::string_view GetDocumentType() const override {
        return R"("-//W3C//DTD HTML 4.01 Transitional//EN" "http://www.w3.org/TR/html4/loose.dtd")";
    }
    std::string GetStyleSheet() const override;
    void WriteParagraphStart(bool inOnNewPage) override;
    void WriteFontStart() override;
    void CloseParagraph() override;
    void EndBody() override { CloseList(); }
    void WriteTab(int32_t inPosition) override;
    void WritePictureStyle(int32_t inWidth, int32_t inHeight) override;

    // The class of what the writer is at, which the style sheet has from then on.
    const std::string& CollectParagraphStyle();
    const std::string& CollectFontStyle();

    const xVergoPiece* FindNextTab(int32_t inPosition); // on fTabLine, behind the last one there; null for none
    void CloseFont();
    void CloseList();

    xVergoHTMLClasses fParagraphs{'p'}, fCharacters{'f'};
    xVergoProperties fWritten; // those of the open font element
    bool fIsFontOpen = false, fIsListOpen = false;
    std::optional<xVergoLineLayout> fTabLine; // where the last tab was
    size_t fTabLinePieces = 0;                // up to that
};
