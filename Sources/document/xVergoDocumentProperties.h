// A document as host programs see it: numbered properties, options and page parameters, and the formatting of the
// selection in the units of the host's language. Setters that refuse a value change nothing.
#pragma once

#include "document/xVergoDocument.h"

// Colours have red first in the host's language, and last in properties; -1 is none. Both ways.
constexpr int32_t SwapColor(int32_t inColor) {
    return inColor == -1 ? -1 : (inColor & 0xFF) << 16 | (inColor & 0xFF00) | (inColor >> 16 & 0xFF);
}

int32_t GetDocumentProperty(const xVergoDocument& inDocument, int32_t inID, double& outValue);
int32_t SetDocumentProperty(xVergoDocument& ioDocument, int32_t inID, double inValue);

int32_t GetSelectionProperty(const xVergoDocument& inDocument, int32_t inID, int32_t inStored, double& outValue);
// Indents are held against other properties than those of the selection, when there are some.
int32_t ConvertPropertyValue(const xVergoDocument& inDocument, int32_t inID, double inValue, int32_t& outStored,
                             const xVergoProperties* inProperties = nullptr);
int32_t SetSelectionProperty(xVergoDocument& ioDocument, int32_t inID, double inValue);

int32_t GetOption(const xVergoDocument& inDocument, int32_t inNumber, int16_t& outValue, oldpack::VString& outText);
int32_t SetOption(xVergoDocument& ioDocument, int32_t inNumber, int16_t inValue, const oldpack::VString& inText);

// False for a number that is none of them.
bool GetPageParameter(const xVergoDocument& inDocument, int32_t inNumber, double& outFirst, double& outSecond,
                      oldpack::VString& outText);
bool SetPageParameter(xVergoDocument& ioDocument, int32_t inNumber, double inFirst, double inSecond,
                      const oldpack::VString& inText);
