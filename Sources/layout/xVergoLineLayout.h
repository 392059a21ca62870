// A line with every piece in its place, at zoom 1: what is drawn, where the caret stands, and what lies under the mouse
// are answered from the same pieces.
#pragma once

#include "layout/xVergoLineText.h"

#include <span>

class xVergoEngine;

// A line and where it stands in its text.
struct xVergoLinePlace {
    const xVergoLine& line;
    int32_t position;  // of its first unit
    int32_t character; // its first
};

// What page-number objects show: the number of a page, and how many there are.
struct xVergoPageNumbers {
    int32_t number = 1, count = 1;
};

struct xVergoPiece {
    enum Kind : uint8_t {
        kText,
        kEndSpace, // behind which the line was broken: it has a place, but isn't seen
        kTab,
        kPicture,
        kSoftHyphen,
        kReturn, // also that of a break
    };

    Kind kind = kText;
    bool isObject = false;         // a picture, or what a computed object shows, which may take several pieces
    int32_t position = 0, end = 0; // in the data; of an object's pieces, those of the object
    int32_t character = 0;         // its first; an object is one
    int32_t picture = 0;           // where the block of a picture begins
    double x = 0, width = 0;       // from the left edge of the text area
    uint8_t level = 0;             // odd when it is read from right to left
    uint8_t around = 0;            // the level of its cell, or of the paragraph
    const xVergoLineText::Run* look = nullptr; // its formatting
    platform::GlyphRun run;                    // what is drawn of text, as the leaders of a tab, as a hyphen
    xVergoTab tab;                             // of a tab: its stop

    bool IsPlainText() const { return kind <= kEndSpace && !isObject; }
    double GetStart() const { return level & 1 ? x + width : x; } // where its reading begins
    double GetEnd() const { return level & 1 ? x : x + width; }
};

class xVergoLineLayout {
public:
    xVergoLineLayout(const xVergoLayoutSettings& inSettings, const xVergoEngine& inText, const xVergoLinePlace& inPlace,
                     const xVergoPageNumbers& inPages);
    xVergoLineLayout(xVergoLineLayout&&) = default;

    std::span<const xVergoPiece> GetPieces() const { return fPieces; }
    const xVergoLinePlace& GetPlace() const { return fPlace; }
    const xVergoLine& GetLine() const { return fPlace.line; }
    const xVergoProperties& GetParagraph() const { return fParagraph; } // what holds for all of the line
    bool IsRightToLeft() const { return GetLine().IsRightToLeft(); }
    bool IsMirrored() const { return ::IsMirrored(IsRightToLeft(), GetParagraph().GetProperty(PROP_ALIGNMENT)); }
    double GetLeft() const { return fLeft; }   // where the text begins, after indents and alignment
    double GetRight() const { return fRight; } // where it ends

    // The caret before a unit of the line.
    struct Caret {
        double x;
        int32_t top, height; // of the text there, from the top of the line
        bool isItalic;
        bool isBehindRightToLeft; // the letter before it stands on its right
    };
    Caret MeasureToOffset(int32_t inPosition) const;

    // What lies at a distance from the left edge of the text area.
    struct Hit {
        int32_t position = 0, character = 0;                // between two characters, the nearer edge
        int32_t lineStart = 0, lineEnd = 0;                 // characters
        bool isBehind = false;                              // what was hit: the place is where that ends
        bool isOnText = false;                              // or on an object, and not beside it
        double column = 0;                                  // how far it is from where tab stops count
        bool beforeText = false;                            // well to the left of the line, where none of it goes on
        bool onObjectAfter = false, onObjectBefore = false; // well inside an object that follows it, or ends there
        bool isPicture = false, isLink = false, isItalic = false;
        bool isTurnedBefore = false, isTurnedBehind = false; // of a tab: the cell there is read against the row
    };
    Hit MeasureLine(double inX) const;

private:
    void MakePieces(xVergoLineText& ioText, xVergoTabRuler& ioRuler);
    void SizeTabs(const xVergoTabRuler& inRuler);
    void MoveToLineStart(int32_t inTextWidth, double inRoom);
    void Justify(double inRoom);
    void PlacePieces();
    double PlaceInOrder(std::span<xVergoPiece> ioPieces, double inX) const;
    std::vector<double> GetEdges() const; // the caret before each piece and behind the last

    double GetCaretX(int32_t inPosition) const;
    struct Spot {
        const xVergoPiece* piece;
        int32_t offset; // in plain text
    };
    Spot FindSpot(double inX) const;
    Spot FindSpotBesideTab(const xVergoPiece& inTab, double inX) const;
    int32_t StayOnLine(const xVergoPiece& inPiece, int32_t inOffset) const;

    xVergoLinePlace fPlace;
    std::vector<xVergoLineText::Run> fLooks;
    std::vector<xVergoPiece> fPieces;
    xVergoProperties fParagraph;
    double fRoomLeft = 0; // of the room that the line has
    double fTextWidth = 0;
    double fLeft = 0, fRight = 0;
};
