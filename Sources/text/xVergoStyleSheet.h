// A style sheet: the properties that it gives to text, perhaps tab stops, and a key that applies it. Its number is
// the one under which a document keeps it.
#pragma once

#include "core/VString.h"
#include "text/xVergoFormat.h"

class xVergoStyleSheet : public oldpack::VObject {
public:
    void Init() { *this = {}; }
    xVergoStyleSheet() = default;

    // Whether applying it sets a property; PROP_TAB stands for all tab stops. Character style sheets give no more than
    // the look of characters.
    bool Gives(int32_t inID) const {
        return states[inID] &&
               (isParagraph ? inID != PROP_HIGHLIGHT && inID != PROP_STYLE_SHEET : inID < PROP_HIGHLIGHT);
    }

    // All properties that text gets which it is applied to, under its number in the document.
    struct Look {
        xVergoProperties properties;
        xVergoPropertiesStates states;
    };
    Look GetLook(int16_t inID) const {
        Look look{format.properties, xVergoPropertiesStates()};
        for (int32_t id = 0; id < kEndOfParagraphProperties; id++) look.states[id] = Gives(id);
        look.properties.SetProperty(PROP_STYLE_SHEET, inID);
        look.states[PROP_STYLE_SHEET] = true;
        return look;
    }

    bool Write(oldpack::VStream& ioStream) const;
    bool Read(oldpack::VStream& ioStream); // stops at the first part that can't be read

    bool isDefault = false; // the document's first one: its name can't be edited
    bool isParagraph = true;
    xVergoFormat format;
    xVergoPropertiesStates states; // which of them it gives
    oldpack::VStr<63> fontName;    // what its font number stands for, filled before it is stored
    oldpack::VStr<255> name;       // the same; older documents have only the one that their container can keep
    int16_t shortcut = 0;          // a character; 0: none
};
