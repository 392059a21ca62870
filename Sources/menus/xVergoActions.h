// Actions: numbers by which host programs name what menus and tool bars do. Most stand for a command; others format the
// selection themselves.
#pragma once

#include "document/xVergoCommandNumber.h"
#include "document/xVergoDocument.h"

#include <optional>
#include <span>

struct xVergoAction {
    enum Kind : uint8_t {
        kCommand,
        kSize,       // of characters
        kSizeStep,   // that much larger
        kColor,      // 0x00BBGGRR
        kStyleSheet, // its place in the list, from 1, perhaps behind the last
        kFont,       // its place among the system's fonts, from 1
        kNothing,
    };
    Kind kind;
    int32_t value = 0;
};

struct xVergoCommandAction {
    int16_t action;
    xVergoCommandNumber::Value command;
};
extern const std::span<const xVergoCommandAction> gCommandActions;

std::optional<xVergoAction> FindAction(const xVergoDocument& inDocument, int32_t inNumber);
int32_t FindActionOfCommand(int32_t inCommand); // the first one; 0 for none

// The commands of all actions with the same hundreds; 300 is the font menu. Empty for other numbers.
std::vector<int32_t> GetActionGroup(int32_t inNumber);
