// The texts of documents of the older format: paragraphs with their rulers, pictures, and references to the host.
#pragma once

#include "core/VProgressCallBack.h"
#include "formats/native/xVergoV2chunks.h"
#include "text/xVergoFontTable.h"
#include "text/xVergoTextBuilder.h"

// What the looks of characters refer to, and what they become.
class xVergoV2looks {
public:
    static constexpr int16_t kFirstStyleSheet = 2;
    static constexpr int32_t kProperties[] = {PROP_BOLD,     PROP_ITALIC, PROP_UNDERLINE, PROP_SHADOW,
                                              PROP_VERTICAL, PROP_FONT,   PROP_SIZE,      PROP_TEXT_COLOR};

    xVergoV2looks(const xVergoV2document& inBody, xVergoFontTable& ioFonts)
        : fonts(inBody.fonts), styleSheets(inBody.styleSheets), fFonts(ioFonts) {}

    void Apply(const xVergoV2face& inFace, xVergoProperties& ioProperties) const;
    void ApplyWithStyleSheet(const xVergoV2face& inFace, xVergoProperties& ioProperties) const;

    std::vector<xVergoV2font> fonts;                   // those of headers and footers, too
    const std::vector<xVergoV2styleSheet> styleSheets; // of the body, from number 2 on

private:
    xVergoFontTable& fFonts;
};

// One text: the body, or a header or footer.
class xVergoV2textReader {
public:
    xVergoV2textReader(const xVergoV2document& inSource, const xVergoV2looks& inLooks, bool inSwapped,
                       int32_t inRightEdge, bool inKeepsReferences);
    std::u16string ConvertParagraphs(const oldpack::VProgressCallBack& inProgress = nullptr); // in paragraphs

private:
    // A character, or an object in place of some. Without a face it looks like the one before.
    struct Atom {
        char16_t character = 0;
        const xVergoV2face* face = nullptr;
        std::u16string object{};
    };
    using Atoms = std::vector<Atom>;

    void ReadText(const xVergoV2paragraph& inParagraph, size_t inNumber);
    void ReadPicture(xVergoV2fields inRecord, xVergoBytes inPicture, size_t inNumber);
    void EndPage();
    void ReadRuler(xVergoV2fields inRecord);
    void ReadFaces(xVergoBytes inRuns, Atoms& ioAtoms);
    void ConvertMarks(size_t inParagraph, bool inIsPicture, Atoms& ioAtoms) const;
    std::u16string MakeReference(const xVergoV2mark& inMark) const;
    void Begin(const xVergoFormat& inParagraph);
    void Append(const Atoms& inAtoms);
    void AppendPlainTab();

    const xVergoV2document& fSource;
    const xVergoV2looks& fLooks;
    const bool fSwapped;
    const int32_t fRightEdge; // of the text area
    const bool fKeepsReferences;

    std::vector<const xVergoV2mark*> fMarks; // by paragraph
    std::vector<xVergoV2face> fFaces;        // of the paragraph's runs
    xVergoFormat fRuler;                     // of what follows
    xVergoTextBuilder fText;
    bool fHasEnd = false; // one is to come behind the text so far: a return, or a page break in its place
};
