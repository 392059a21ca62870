// A part of a text as a row of atoms with widths: what lines are broken from, and what a line is laid out from. Both
// take tabs from the same ruler.
#pragma once

#include "layout/xVergoLineBreaker.h"
#include "text/xVergoTextCursor.h"

#include <functional>
#include <unicode/uchar.h>

// Thai and its neighbours have no spaces between words, and only a dictionary knows where these end.
inline bool IsInWordWithoutSpaces(char16_t inChar) {
    if (inChar < 0x0E00 || (inChar > 0x1AFF && inChar < 0xA9E0) || inChar > 0xAADF) return false;
    return u_getIntPropertyValue(inChar, UCHAR_LINE_BREAK) == U_LB_COMPLEX_CONTEXT;
}

struct xVergoAtom {
    enum Kind : uint8_t {
        kPlain,
        kSpace,
        kHyphen,     // a line may end behind it, or behind the word that it ends; so may it behind spaces and tabs
        kSoftHyphen, // takes no room but at the end of a line
        kTab,
        kPicture,
        kReturn,
        kPageNumber, // is never parted, and adds nothing where it doesn't fit
    };

    int32_t end; // of it in the text
    float width;
    char16_t character; // of a return that a break holds, the break's tag
    Kind kind;
    bool counts; // completes a character: an object's last atom does
};

class xVergoLineText {
public:
    // What page-number objects show. Lines are broken with the widest number of a style.
    using PageNumberText = std::function<std::u16string(uint32_t inFormat)>;

    explicit xVergoLineText(const xVergoLayoutSettings& inSettings, PageNumberText inPageNumber = GetWidestPageNumber)
        : fSettings(inSettings), fPageNumber(std::move(inPageNumber)) {}

    // It may begin in an object, of which so many units are left.
    void Build(std::u16string_view inText, const std::shared_ptr<const xVergoFormat>& inFormat,
               const xVergoTextOrder* inOrder, int32_t inUnitsAfter) {
        fOrder = inOrder;
        Build(inText, inFormat, int32_t(inText.size()), inUnitsAfter);
    }

    // One line, whose shaped text is kept. False when it ends inside an object that inText doesn't hold whole.
    bool BuildLine(std::u16string_view inText, const xVergoLine& inLine) {
        fKeepsGlyphs = true;
        fOrder = inLine.order.get();
        return Build(inText, inLine.start, inLine.nbUnits, inLine.nbUnitsAfter);
    }

    std::span<const xVergoAtom> GetAtoms() const { return fAtoms; }
    bool IsRightToLeft() const { return fOrder && fOrder->IsRightToLeft(); }

    // Atoms of one formatting, and that formatting, which is in force from a position on.
    struct Run {
        size_t firstAtom;
        int32_t position;
        std::shared_ptr<const xVergoFormat> format;
        xVergoFont font;
    };
    std::span<const Run> GetRuns() const { return fRuns; }

    struct Object {
        size_t firstAtom;
        int32_t position, end; // of its block
        uint16_t tag;
        int32_t pictureHeight = 0;
    };
    std::span<const Object> GetObjects() const { return fObjects; }

    // Characters of one formatting and direction. The space that ends a line is by itself.
    struct Glyphs {
        size_t firstAtom;
        platform::GlyphRun run;
    };
    std::span<Glyphs> GetGlyphs() { return fGlyphs; }

    static std::u16string GetWidestPageNumber(uint32_t inFormat);

private:
    bool Build(std::u16string_view inText, const std::shared_ptr<const xVergoFormat>& inFormat, int32_t inLength,
               int32_t inUnitsAfter);
    void AppendText(std::u16string_view inText, int32_t inPosition);
    void AppendPieces(std::u16string_view inText, int32_t inPosition, const platform::Font& inFont);
    void AppendPiece(std::u16string_view inText, int32_t inPosition, const platform::Font& inFont, uint8_t inLevel);
    void AppendAtom(const xVergoAtom& inAtom);
    void FlushRun(std::u16string_view inBehind = {}); // text that is joined to it
    void ShapeEnd();
    void KeepGlyphs();
    void AppendObject(const xVergoTextCursor& inCursor);
    void ApplyProperty(int32_t inID, int32_t inValue, int32_t inEnd);
    void CloseObject();

    const xVergoLayoutSettings& fSettings;
    PageNumberText fPageNumber;
    std::vector<xVergoAtom> fAtoms;
    std::vector<Run> fRuns;
    std::vector<Object> fObjects;
    std::shared_ptr<xVergoFormat> fOpenFormat; // of the last run, while no atom has it

    int32_t fObjectEnd = 0; // of the object whose text is being read; 0: none
    size_t fObjectAtom = 0; // its first
    uint16_t fObjectTag = 0;

    const xVergoTextOrder* fOrder = nullptr; // null: from left to right
    std::optional<uint8_t> fLevel;           // of text that has no places of its own

    // Pieces of text that are shaped together, the last atoms so far: words stand as close to each other whatever their
    // colours and marks.
    std::u16string fJoined;
    std::vector<size_t> fPieceStarts; // in it
    const platform::Font* fJoinedFont = nullptr;
    uint8_t fJoinedLevel = 0;
    std::u16string fBefore; // letters that are joined to it, in another look

    platform::GlyphRun fRun;
    std::vector<Glyphs> fGlyphs;
    bool fKeepsGlyphs = false;
    std::u16string fCapitals;
};

// Places tabs, and what follows them, on one line. A centred, right or decimal tab gives way to the text after it for
// as long as it has room.
class xVergoTabRuler {
public:
    xVergoTabRuler(const xVergoLayoutSettings& inSettings, bool inFirstLine, bool inRightToLeft)
        : fSettings(inSettings), fFirstLine(inFirstLine), fRightToLeft(inRightToLeft) {}

    struct Tab {
        xVergoTab stop;
        double x, width;
        bool isDefault;
    };
    const Tab& AddTab(const xVergoFormat& inFormat);
    void AddChar(char16_t inChar, double inWidth) {
        if (fYields)
            UpdateLastTab(inChar, inWidth);
        else
            fX += inWidth;
    }
    double GetX() const { return fX; } // the width of the line so far
    // Whether one more character has room. At a right stop, which may lie in the indent, that is what the tab has.
    bool Fits(char16_t inChar, double inWidth, double inAvailable) const {
        if (!fYields) return fX + inWidth <= inAvailable;
        const Tab& tab = fTabs.back();
        return (tab.stop.kind == xVergoTab::kRight && inWidth <= tab.width) ||
               fX + inWidth - GetYield(inChar, inWidth) <= inAvailable;
    }

    std::span<const Tab> GetTabs() const { return fTabs; }

private:
    void UpdateLastTab(char16_t inChar, double inWidth);
    double GetYield(char16_t inChar, double inWidth) const; // how much the last tab gives way

    const xVergoLayoutSettings& fSettings;
    std::vector<Tab> fTabs;
    double fX = 0;
    int32_t fRowTabs = 0; // that led to stops of a row
    bool fFirstLine, fRightToLeft;
    bool fYields = false;
};
