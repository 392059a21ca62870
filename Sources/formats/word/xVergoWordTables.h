// The parts of a Word document that say what holds for all of it.
#pragma once

#include "document/xVergoDocument.h"

std::string MakeWordSection(const xVergoDocument& inDocument);           // the page
std::string MakeWordSections(uint32_t inSection, uint32_t inCharacters); // the place of the one that there is
std::string MakeWordPieces(uint32_t inTextStart, uint32_t inCharacters);
std::string MakeWordFonts(const xVergoFontTable& inFonts);
std::string MakeWordProperties(xVergoDocument& inDocument);
std::string MakeWordInfos(const xVergoDocInfos& inInfos);
std::string MakeWordSavers(); // which programs saved it last
