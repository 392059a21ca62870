// Spelling in documents: who checks it, and what the user does with a marked word.
//
//     VSpellingSession        the spelling library, at work in one language
//     VNLSAPISpellChecker     walks through a text with it, from one wrong word to the next
//     VNLSAPISpellCheckerCom  what that needs of a text
//     xVergoNLSAPI            is it for the current text of a document
//     xVergoSpeller           the service that a host may offer in place of all this
#pragma once

#include "spelling/xVergoSpeller.h"

#include <string>
#include <string_view>
#include <vector>

class xVergoDocument;

void StartSpelling(); // from now on documents have a checker
const xVergoSpeller& GetSpeller();

// The marked word at the selection. The last two hold for all like it, and take their marks away.
std::vector<std::u16string> GetSpellingSuggestions(xVergoDocument& ioDocument); // the likeliest first
int32_t CorrectWord(xVergoDocument& ioDocument, std::u16string_view inText);
int32_t IgnoreWord(xVergoDocument& ioDocument); // until the host ends
int32_t LearnWord(xVergoDocument& ioDocument);  // for good
