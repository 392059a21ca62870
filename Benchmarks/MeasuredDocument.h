// A document of words in sentences, whose styles take turns.
#pragma once

#include "Platform/desktop/PrintJob.h"
#include "SampleWords.h"
#include "StartedLibrary.h"
#include "document/xVergoDocument.h"
#include "document/xVergoNativeFile.h"
#include "document/xVergoPageDrawing.h"
#include "graphics/VPainter.h"
#include "text/xVergoChunks.h"

// Builds the styled document that several benchmarks measure, and saves or prints it for them.
// Sample makes its text with AppendStyled, or takes one as given, and has it set and measured once
// its constructor returns; pages are laid out when GetPages is called. PrintPDF sends the pages
// through a print job one by one.
constexpr int32_t kWords = 500000;

// Sentences in three styles that take turns.
inline void AppendStyled(std::u16string& ioText, std::u16string_view inParagraph) {
    static constexpr xVergoProperty kStyles[] = {PROP_BOLD, PROP_ITALIC};
    for (size_t sentence = 0; !inParagraph.empty(); sentence++) {
        // The text has to end with a full stop. Without one, npos plus 1 gives 0, nothing is
        // removed and the loop does not end.
        const size_t length = inParagraph.find(u'.') + 1;
        // Plain, bold, italic, and again from plain in a new paragraph. A style is switched off
        // behind its sentence, so it does not run into the next.
        const size_t style = sentence % 3;
        if (style > 0) AppendProperty(ioText, kStyles[style - 1], 1);
        ioText += inParagraph.substr(0, length);
        if (style > 0) AppendProperty(ioText, kStyles[style - 1], 0);
        inParagraph.remove_prefix(length);
    }
}

struct Sample {
    explicit Sample(size_t inWords, std::u16string_view inText = {}) {
        std::u16string text(inText);
        // inWords counts only when no text is given.
        if (text.empty())
            for (const std::u16string& paragraph : words::MakeParagraphs(inWords)) {
                AppendStyled(text, paragraph);
                text += kReturn;
            }
        document.ChangeParams([&](auto& p) { p.viewMode = xVergoDocParams::kPageView; });
        document.GetEngine().SetText(text);
        document.GetEngine().SelectStart();
        document.UpdateMeasuring();
    }

    std::vector<uint8_t> Save() {
        return WriteToMemory([&](oldpack::VStream& stream) { WriteNativeDocument(document, stream); });
    }

    // Declared before the document, so it is started before the document is made and outlives it.
    StartedLibrary library;
    xVergoDocument document;
};

// False when it failed.
inline bool PrintPDF(xVergoDocument& ioDocument, const platform::FileRef& inFile) {
    platform::PrintJob job(inFile, {.width = 595, .height = 842});
    const int32_t count = ioDocument.GetPages().GetPageCount();
    for (int32_t page = 0; page < count; page++) {
        oldpack::VPrinterPainter painter(job.NewPage());
        PrintPage(ioDocument, painter, page);
    }
    // Finish reports an error, hence the negation.
    return !job.Finish();
}
