// A dialog about a document. It opens over the area that shows the document, and has lengths in its unit.
#pragma once

#include "document/xVergoDocument.h"
#include "host/VDialQo.h"

#include <optional>

// What menus of colours offer; their last item stands for all others.
constexpr int32_t kNoColor = -1;
inline constexpr int32_t kInkColors[] = {0x0000FF, 0x0099FF, 0x00E6FF, 0x19CC00, 0xFF9933, 0xFF00CC,
                                         0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666, 0x000000};
inline constexpr int32_t kPaperColors[] = {0xB3B3FF, 0xA6D9FF, 0xCCFFFF, 0xB3FFB3, 0xFFE6B3, 0xFFC0FF,
                                           0xFFFFFF, 0xCCCCCC, 0x999999, 0x666666, kNoColor};

// The system's dialog for all others. It begins with what shows, which for no colour is the paper, or the text that a
// line goes with; confirmed as it is, no colour stays none. Nothing when the user cancels.
std::optional<int32_t> PickColor(const xVergoProperties& inLook, int32_t inProperty);

class xVergoDocumentDialog : public oldpack::VDialQo {
public:
    bool RunCommand(); // as DoModal; the host's status variable tells, too

protected:
    xVergoDocumentDialog(xVergoDocument& ioDocument, std::string_view inForm)
        : VDialQo(ioDocument.GetOwner().GetFrame(), inForm), fDocument(ioDocument) {}

    // Parameters of its own, where the user may be choosing another unit.
    void ShowLength(std::string_view inName, int32_t inPoints, const xVergoDocParams& inUnit);
    void ShowLength(std::string_view inName, int32_t inPoints) { ShowLength(inName, inPoints, fDocument.GetParams()); }
    int32_t GetLength(std::string_view inName) { return fDocument.GetParams().ConvertToPoints(GetObjectReal(inName)); }

    void ShowCount(std::string_view inName, int32_t inCount); // a whole number, and only such are taken

    // In lines, from 1 to 10, of which properties have tenths.
    void ShowLineSpacing(std::string_view inName, int32_t inTenths);
    int32_t GetLineSpacing(std::string_view inName);

    void ShowSelection(); // in the document, beside this window

    void ShowNothing(std::string_view inName);              // and takes nothing: what it stands for is left alone
    void FillList(std::string_view inName, int16_t inList); // of the plug-in's texts
    void ShowPicture(std::string_view inName, std::unique_ptr<oldpack::VPicture> inPicture);
    void FillColors(std::string_view inMenu, std::span<const int32_t> inColors);
    void ShowColor(std::string_view inMenu, std::span<const int32_t> inColors, int32_t inColor);
    void AddOther(std::string_view inMenu); // the item that opens a dialog
    void ShowStyleSheetNames(std::string_view inList);
    void ShowStyleSheet(const xVergoStyleSheet& inStyleSheet); // in words, in txtStyle, and as a sample, in vPreview

    template <typename Function>
    void WhileHidden(Function inRun) { // for dialogs that it opens
        Show(false);
        inRun();
        Show(true);
    }

    xVergoDocument& fDocument;
};
