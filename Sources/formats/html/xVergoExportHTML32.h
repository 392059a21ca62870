// Documents as pages in HTML 3.2 for old browsers: tags in place of a style sheet, and ASCII characters alone.
// Paragraphs in frames become tables, with a cell behind each tab. Those that are rows already keep their cells.
#pragma once

#include "formats/html/xVergoHTMLWriter.h"

class xVergoExportHTML32 : public xVergoHTMLWriter {
public:
    // Pictures go into a folder beside the file; without a file they are left out.
    static int32_t Export(xVergoDocument& inDocument, oldpack::VStream& ioStream,
                          const oldpack::VFile* inFile = nullptr) {
        return xVergoExportHTML32(inDocument, inFile).WritePage(ioStream);
    }

private:
    xVergoExportHTML32(xVergoDocument& ioDocument, const oldpack::VFile* inFile)
        : xVergoHTMLWriter(ioDocument, inFile, true) {}

    using Tags = std::vector<std::string>; // with their attributes, from the outermost in

    std::string_view GetDocumentType() const override { return "\"-//W3C//DTD HTML 3.2 Final//EN\""; }
    std::string GetStyleSheet() const override { // whoever reads it sees no more space than there is
        return "<style>p, ul, dl, table {margin: 0}</style>\r\n";
    }
    void WriteParagraphStart(bool inOnNewPage) override;
    void WriteFontStart() override;
    void CloseParagraph() override;
    void EndBody() override { Nest(fBlocks, {}); }
    void WriteText(std::u16string_view inText) override;
    void WriteTab(int32_t inPosition) override;

    void WriteTag(const std::string& inTag, bool inOpening);
    void Nest(Tags& ioOpen, const Tags& inWanted); // closes and opens what differs
    bool IsFramed() const;                         // the paragraph
    Tags GetCharacterTags() const;

    Tags fBlocks, fCharacters, fParagraph;
    xVergoProperties fWritten; // of the characters
    int32_t fTabCount = 0;     // in the paragraph
};
