// A line with every piece in its place, at zoom 1: what is drawn, where the caret stands, and what lies under the mouse
// are answered from the same pieces. The line breaker measures with them too.
#pragma once

#include "layout/xVergoLineBreaker.h"

#include <functional>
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
    enum Kind : uint8_t { kText, kSpace, kTab, kPicture, kReturn, kSoftHyphen }; // kSpace: one that was widened

    Kind kind = kText;
    bool smallCapitals = false;
    uint16_t objectTag = 0;        // of the object whose text it is; 0 for text of its own
    int32_t position = 0, end = 0; // in the data
    int32_t character = 0;         // its first; pieces of one object share it
    double x = 0, width = 0;       // from the left edge of the text area
    std::shared_ptr<const xVergoProperties> properties;
    platform::GlyphRun run;  // of text, as it is drawn
    xVergoTab tab;           // of a tab: its stop
    int32_t leaderCount = 0; // how many leader characters fit into it
};

class xVergoLineLayout {
public:
    xVergoLineLayout(const xVergoLayoutSettings& inSettings, const xVergoEngine& inText, const xVergoLinePlace& inPlace,
                     const xVergoPageNumbers& inPages);

    std::span<const xVergoPiece> GetPieces() const { return fPieces; }
    const xVergoLine& GetLine() const { return fPlace.line; }
    double GetLeft() const { return fLeft; }   // where the text begins, after indents and alignment
    double GetRight() const { return fRight; } // where it ends

    // The caret before a unit of the line.
    struct Caret {
        double x;
        int32_t top, height; // of the text there, from the top of the line
    };
    Caret MeasureToOffset(int32_t inPosition) const;

    // What lies at a distance from the left edge of the text area.
    struct Hit {
        int32_t position, character;        // between two characters, the nearer edge
        bool beforeText;                    // well to the left of the line
        bool onObjectAfter, onObjectBefore; // well inside an object that follows the position, or ends there
        bool isPicture, isLink, isItalic;
    };
    Hit MeasureLine(double inX) const;

private:
    xVergoLinePlace fPlace;
    std::vector<xVergoPiece> fPieces;
    double fLeft = 0, fRight = 0;
};
