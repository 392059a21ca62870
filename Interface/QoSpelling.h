// How a plug-in has spelling checked: by a library that the host lends, or by a service of the host itself.
//
// The library has three functions, which are found in its module under the names that C++ gives them. Both answer 0 on
// success. Texts are UTF-16; single words are UTF-8 and end with 0.
#pragma once

#include "Interface/QoHost.h"

enum SpellMode : uint32_t {
    kSpellCheck = 0,          // seeks the first wrong word of the input
    kSpellSuggest = 1,        // the input is one word: answers what may have been meant
    kSpellSuggestFurther = 2, // and more of that, until the status is kSpellNoSuggestions
};

enum SpellStatus : int16_t {
    kSpellAllRight = 0,
    kSpellReplace = 2, // the word, by the suggestion, as was said for all of its kind
    kSpellNoSuggestions = 7,
    kSpellWrong = 8,
};

struct SIS { // the input
    const char16_t* text = nullptr;
    int32_t length = 0;
    int32_t from = 0; // what lies before it was checked; it tells whether a word belongs to an address
};

struct SRS {                        // the result
    int32_t offset = 0, length = 0; // where the word stands in the input
    int16_t status = kSpellAllRight;
    int16_t count = 0;           // of the suggestions
    char suggestions[4096] = {}; // one after the other, each with its 0
};

int32_t Spell_Check(unsigned long session, unsigned long mode, SIS* input, SRS* result);

// Dictionaries that words are added to. Any other number is the user's own, which stays.
enum SpellDictionary : uint16_t {
    kSpellChanges = 65533, // words and what replaces them, until they are cleared
    kSpellIgnored = 65534, // while the session lasts
};

int32_t Spell_Add_User_Dictionary(unsigned long session, unsigned short dictionary, const unsigned char* word,
                                  const unsigned char* replacement);                   // null but for changes
int32_t Spell_Clear_User_Dictionary(unsigned long session, unsigned short dictionary); // changes alone

// ---- The service of a host ----

// It reads a text that it is given and calls back for what it wants done. Its texts are Mac Roman, a character a byte,
// but what computed objects show is longer than the one character that they count as.

enum QoSpellingOccasion : int16_t {
    kQoSpellCommand = 0,    // the user asked for it: the selection, or everything
    kQoSpellTyping = 1,     // the paragraph that was typed in
    kQoSpellClick = 2,      // the same, with the marked word that was clicked
    kQoSpellOffer = 0x5370, // the first call, without a request; it answers one of those below, or refuses
};

enum QoSpellingOffer : int16_t {
    kQoSpellsOnCommand = 0x4F4B,
    kQoSpellsAsTyped = 0x4C73, // too, in place of the library
};

struct QoSpellingCall {
    enum Action : int16_t { kSelect = 0, kReplace = 1, kMark = 2, kMarkGreen = 3 };
    int16_t action = kSelect;
    QoAreaRef area = 0;         // of the request
    int32_t start = 0, end = 0; // in characters of the document
    const char* text = nullptr; // the replacement
    int32_t length = 0;
};

struct QoSpellingRequest {
    QoAreaRef area = 0;
    int16_t (*callBack)(const QoSpellingCall& call) = nullptr; // answers 0 when it was done
    int32_t start = 0;                                         // where the text begins, in characters of the document
    const char* text = nullptr;
    int32_t size = 0;
    const int32_t* objects = nullptr; // places in the text where what a computed object shows begins and ends
    int32_t objectCount = 0;
    int32_t wordStart = 0, wordEnd = 0; // the word at the selection, in the text
    QoPoint click;
};

using QoSpellingService = int16_t (*)(int16_t occasion, const QoSpellingRequest* request);
