// The seven texts of a document: its body, and the headers and footers for the first page, for left pages and for
// others.
#pragma once

#include "layout/xVergoLines.h"

// As host programs number them.
enum xVergoAreaNumber : int32_t {
    kBody = 0,
    kDefaultHeader,
    kDefaultFooter,
    kLeftHeader,
    kLeftFooter,
    kFirstHeader,
    kFirstFooter,
};
constexpr int32_t kAreaCount = 7;

// The order in which all of them are visited, and in which headers and footers are stored.
constexpr xVergoAreaNumber kAreaOrder[kAreaCount] = {kBody,       kFirstHeader,   kFirstFooter,  kLeftHeader,
                                                     kLeftFooter, kDefaultHeader, kDefaultFooter};

constexpr bool IsHeader(xVergoAreaNumber inNumber) {
    return inNumber == kDefaultHeader || inNumber == kLeftHeader || inNumber == kFirstHeader;
}

struct xVergoTextArea {
    xVergoTextArea(xVergoAreaNumber inNumber, const xVergoLayoutSettings& inSettings, xVergoTextOwner& ioOwner,
                   xVergoUndo& ioUndo)
        : number(inNumber), engine(ioOwner, &ioUndo), lines(inSettings, engine) {}

    const xVergoAreaNumber number;
    xVergoEngine engine;
    xVergoLines lines;
};
