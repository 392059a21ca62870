// All the formatting in force at a place of a text: properties and tab stops.
#pragma once

#include "text/xVergoProperties.h"
#include "text/xVergoTabs.h"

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
