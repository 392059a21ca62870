// All the formatting in force at a place of a text: properties and tab stops.
#pragma once

#include "text/xVergoProperties.h"
#include "text/xVergoTabs.h"

#include <string>

struct xVergoFormat {
    xVergoProperties properties;
    xVergoTabs tabs;

    // What a property block does to the text after it.
    void Apply(int32_t inID, int32_t inValue) {
        if (inID == PROP_TAB)
            tabs.AddTab(xVergoTab::FromValue(inValue));
        else
            properties.SetProperty(inID, inValue);
    }
    void CopyParagraph(const xVergoFormat& inFrom) { // tab stops belong to paragraphs
        properties.CopyParagraph(inFrom.properties);
        tabs = inFrom.tabs;
    }
    bool operator==(const xVergoFormat&) const = default;
};

// The blocks that turn one formatting into another: of characters, and of paragraphs with their tab stops.
void AppendCharacterChanges(std::u16string& ioText, const xVergoProperties& inFrom, const xVergoProperties& inTo);
void AppendTabChanges(std::u16string& ioText, const xVergoTabs& inFrom, const xVergoTabs& inTo);
void AppendParagraphChanges(std::u16string& ioText, const xVergoFormat& inFrom, const xVergoFormat& inTo);
