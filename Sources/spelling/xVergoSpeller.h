// The spelling service that the host itself may offer. It reads the texts of areas and calls back for what it wants
// selected, replaced or marked.
#pragma once

#include "Interface/QoSpelling.h"
#include "core/VObject.h"

class xVergoSpeller : public oldpack::VObject {
public:
    xVergoSpeller(); // asks the host

    bool IsAvailable() const { return fService; }
    bool ChecksAsTyped() const { return fChecksAsTyped; } // in place of the spelling library

    // Hands the area's current text over, or the part of it that the occasion is about.
    void CheckRange(QoAreaRef inArea, QoSpellingOccasion inOccasion, QoPoint inClick = {}) const;

private:
    QoSpellingService fService = nullptr;
    bool fChecksAsTyped = false;
};
