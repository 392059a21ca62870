// Formatting in words and as a sample, for dialogs.
#pragma once

#include "document/xVergoDocument.h"

void DescribeProperties(xVergoDocument& inDocument, const xVergoProperties& inProperties,
                        const xVergoPropertiesStates& inStates, oldpack::VString& outText);
void DescribeTabs(const xVergoDocument& inDocument, const xVergoTabs& inTabs, oldpack::VString& outText);
void DescribeStyleSheet(xVergoDocument& inDocument, const xVergoStyleSheet& inStyleSheet, oldpack::VString& outText);

oldpack::VText DescribeColor(int32_t inColor); // empty for one that has no name

enum class xVergoSample : uint8_t { kCharacters, kParagraph, kStyleSheet };
// Characters fill the frame, in their true size.
std::unique_ptr<oldpack::VPicture> MakeSamplePicture(xVergoDocument& inDocument, const xVergoProperties& inProperties,
                                                     const xVergoPropertiesStates& inStates, xVergoSample inKind,
                                                     const oldpack::VRect& inFrame = {});
// Styled text as the body shows it, as wide as its column.
std::unique_ptr<oldpack::VPicture> MakeTextPicture(xVergoDocument& inDocument, std::u16string_view inText,
                                                   int32_t inMargin);
