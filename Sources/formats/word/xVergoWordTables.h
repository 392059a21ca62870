// The parts of a Word document that say what holds for all of it.
#pragma once

#include "document/xVergoDocument.h"

std::string BuildSepGrpprl(xVergoDocument& inDocument);              // the page
std::string WritePlcfsed(uint32_t inSection, uint32_t inCharacters); // the place of the one that there is
std::string MakeWordPieces(uint32_t inTextStart, uint32_t inCharacters);
std::string WriteFontTable(const xVergoFontTable& inFonts);
std::string WriteDop(xVergoDocument& inDocument);
std::string MakeWordInfos(const xVergoDocInfos& inInfos);
std::string MakeWordSavers(); // which programs saved it last
