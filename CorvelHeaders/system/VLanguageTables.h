// What the library knows of languages, keyboards and their names, as plain data. Languages are Windows language
// identifiers: the primary language in the low 10 bits, the country above.
#pragma once

#include <cstdint>

namespace oldpack {

// One row ties a language, whatever its country, to its code and its English name. The number is
// what remains of a full identifier after masking with 0x3FF, so 3084 (French as written in
// Canada) has to be reduced to 12 before it can match a row.
struct VLanguageName {
    // Not a unique key: 26 stands in both the Croatian and the Serbian row, because those two
    // differ only in the country bits. A search by this number alone that stops at the first match
    // ends at Croatian.
    int32_t primaryLanguage;
    // Upper case, and two or three letters long, as "DIV" and "KOK" show, so no fixed width may be
    // assumed. Hebrew and Indonesian carry the older codes "IW" and "IN", where current ISO 639
    // lists have "he" and "id".
    const char* isoCode;
    // The full text is the key, country remark included: "English - American" is one name, and a
    // comparison for equality with "English" finds nothing.
    const char* name;
};

// The rows follow neither number nor name strictly, and the codes are out of order too (SQ comes
// second), so a binary search would miss entries. Being inline, the table exists once in the
// program however many sources include it.
inline constexpr VLanguageName kLanguageNames[] = {
    {54, "AF", "Afrikaans"},
    {28, "SQ", "Albanian"},
    {1, "AR", "Arabic"},
    {77, "AS", "Assamese"},
    {44, "AZ", "Azerbaijani"},
    {35, "BE", "Byelorussian"},
    {2, "BG", "Bulgarian"},
    {69, "BN", "Bengali - Bangla"},
    {3, "CA", "Catalan"},
    {5, "CS", "Czech"},
    {6, "DA", "Danish"},
    {7, "DE", "German"},
    {101, "DIV", "Divehi"},
    {8, "EL", "Greek"},
    {9, "EN", "English - American"},
    {10, "ES", "Spanish"},
    {37, "ET", "Estonian"},
    {45, "EU", "Basque"},
    {56, "FO", "Faeroese"},
    {11, "FI", "Finnish"},
    {12, "FR", "French"},
    {41, "FA", "Persian"},
    {86, "GL", "Galician"},
    {71, "GU", "Gujarati"},
    {57, "HI", "Hindi"},
    {26, "HR", "Croatian"},
    {14, "HU", "Hungarian"},
    {43, "HY", "Armenian"},
    {33, "IN", "Indonesian"},
    {15, "IS", "Icelandic"},
    {16, "IT", "Italian"},
    {13, "IW", "Hebrew"},
    {17, "JA", "Japanese"},
    {55, "KA", "Georgian"},
    {63, "KK", "Kazakh"},
    {75, "KN", "Kannada"},
    {18, "KO", "Korean"},
    {96, "KS", "Kashmiri"},
    {87, "KOK", "Konkani"},
    {64, "KY", "Kirghiz"},
    {39, "LT", "Lithuanian"},
    {38, "LV", "Latvian - Lettish"},
    {47, "MK", "Macedonian"},
    {76, "ML", "Malayalam"},
    {88, "MNI", "Manipuri"},
    {80, "MN", "Mongolian"},
    {78, "MR", "Marathi"},
    {62, "MS", "Malay"},
    {97, "NE", "Nepali"},
    {19, "NL", "Dutch"},
    {20, "NO", "Norwegian"},
    {72, "OR", "Oriya"},
    {70, "PA", "Punjabi"},
    {21, "PL", "Polish"},
    {22, "PT", "Portuguese"},
    {24, "RO", "Romanian"},
    {25, "RU", "Russian"},
    {79, "SA", "Sanskrit"},
    {89, "SD", "Sindhi"},
    {27, "SK", "Slovak"},
    {36, "SL", "Slovenian"},
    {26, "SR", "Serbian"},
    {29, "SV", "Swedish"},
    {65, "SW", "Swahili"},
    {90, "SYR", "Syriac"},
    {73, "TA", "Tamil"},
    {74, "TE", "Tegulu"},
    {30, "TH", "Thai"},
    {31, "TR", "Turkish"},
    {68, "TT", "Tatar"},
    {34, "UK", "Ukrainian"},
    {32, "UR", "Urdu"},
    {67, "UZ", "Uzbek"},
    {42, "VI", "Vietnamese"},
    {4, "ZH", "Chinese"},
};

// Pairs a full identifier, country included, with a Mac language code. The relation is many to
// one: 2070 and 1046 both have code 8, so going from code to language depends on the order of the
// rows, while going from language to code does not.
struct VMacLanguage {
    int32_t language;
    // 0 is a real code, that of 1033, so a missing language needs another sign, such as the -1 of
    // kNoMacLanguage.
    int16_t macLanguage;
};

// Of several languages with one Mac code, the first is the one that the code stands for.
inline constexpr VMacLanguage kMacLanguages[] = {
    {1025, 12}, {1026, 44}, {1027, 130}, {1028, 19}, {1029, 38},  {1030, 7},   {1031, 2},  {1032, 14},
    {1033, 0},  {1035, 13}, {1036, 1},   {1037, 10}, {1038, 26},  {1039, 15},  {1040, 3},  {1041, 11},
    {1042, 23}, {1043, 4},  {1044, 9},   {1045, 25}, {1048, 37},  {1049, 32},  {1050, 18}, {1051, 39},
    {1052, 36}, {1053, 5},  {1054, 22},  {1055, 17}, {1057, 81},  {1058, 45},  {1059, 46}, {1060, 40},
    {1062, 28}, {1063, 24}, {1065, 31},  {1066, 80}, {1069, 129}, {1078, 141}, {1080, 30}, {2052, 33},
    {2070, 8},  {3082, 6},  {3098, 42},  {1046, 8},  {1034, 6},   {2074, 42},
};

// The encoding of a language: which conversion tables it takes.
struct VLanguageEncoding {
    // A full identifier. A country needs a row of its own only where its encoding differs from
    // that of the default country: 2092 has 8, while its default, 1068, has 0.
    int32_t language;
    // An index into kMacEncodings, from 0 to 16. No row uses 12, whose place there is held by a
    // pair of -1.
    int8_t encoding;
};

// Grouped by encoding, not sorted by language, so it is searched from end to end. Each language
// occurs once; with a second row for the same language, the earlier one would win.
inline constexpr VLanguageEncoding kLanguageEncodings[] = {
    {1027, 0},  {1030, 0},  {1031, 0},  {1033, 0},  {1034, 0},  {1035, 0},  {1036, 0},  {1040, 0},
    {1043, 0},  {1044, 0},  {1046, 0},  {1052, 0},  {1053, 0},  {1057, 0},  {1068, 0},  {1069, 0},
    {1078, 0},  {2108, 0},  {5146, 0},  {1041, 1},  {1028, 2},  {2052, 3},  {1042, 4},  {1025, 5},
    {1065, 5},  {1037, 6},  {1032, 7},  {1026, 8},  {1049, 8},  {1058, 8},  {1059, 8},  {1064, 8},
    {1092, 8},  {1104, 8},  {2092, 8},  {2115, 8},  {3098, 8},  {7194, 8},  {1029, 9},  {1038, 9},
    {1045, 9},  {1051, 9},  {1061, 9},  {1062, 9},  {1063, 9},  {1091, 9},  {2074, 9},  {6170, 9},
    {1050, 10}, {1060, 10}, {1039, 11}, {1080, 11}, {1048, 13}, {1054, 14}, {1066, 15}, {1055, 16},
};

// Keeps the primary language and sets the country bits to 1: 3084 is 0xC0C, its low 10 bits are
// 12, and 12 | 0x400 gives 1036. The special values aren't resolved here: 0 becomes 1024 and -2
// becomes 2046, neither of which has an encoding row.
constexpr int32_t DefaultCountry(int32_t inLanguage) { return (inLanguage & 0x3FF) | 0x400; }

// A language of its own, else as its default country writes it, else as English.
constexpr int32_t EncodingOfLanguage(int32_t inLanguage) {
    // The whole table is searched for the exact language before the default country gets its turn.
    // With the loops exchanged, 2052 would stop at the earlier row of its default, 1028, and get 2
    // instead of 3. 4100 has no row, so its second pass finds 1028 and gives 2.
    for (int32_t language : {inLanguage, DefaultCountry(inLanguage)})
        for (const VLanguageEncoding& row : kLanguageEncodings)
            if (row.language == language) return row.encoding;
    // Also the regular answer for 1033, so a caller can't tell an unknown language from one that
    // has encoding 0.
    return 0;
}

// What the Mac calls each encoding's script and character set; -1 for the one that no language uses.
struct VMacEncoding {
    // Several encodings share script 0, among them 0, 10 and 16, so the script alone doesn't lead
    // back to an encoding.
    int16_t script;
    // Differs in every row, and so tells apart the encodings that share a script: 10 has 36 and 16
    // has 35.
    int16_t textEncoding;
};

// The position is the encoding number: 1055 has encoding 16 and so takes the last pair, {0, 35}. A
// row put in or taken out before the end would shift all the later ones; the -1 pair at 12 keeps
// 13 to 16 in place.
inline constexpr VMacEncoding kMacEncodings[] = {
    {0, 0},   {1, 1},  {2, 2},  {25, 25}, {3, 3},  {4, 4},   {5, 5},   {6, 6},  {7, 7},
    {29, 29}, {0, 36}, {0, 37}, {-1, -1}, {0, 38}, {21, 21}, {30, 30}, {0, 35},
};

// One row gives the layout for one language and country. Different countries may share a layout,
// and countries of one language may differ: 1036 has "French", 4108 has "Swiss French".
struct VBuiltInKeyboard {
    const char* name;
    int32_t language;
    // Test this for emptiness, not the number for zero: "U.S." is a real layout whose number is 0,
    // the same number that the rows without a layout carry.
    const char16_t* layout; // empty: the language has none
    // Signed, and negative for many layouts, so a value below zero is no error mark. It isn't
    // unique either: 19 belongs to both "Swiss French" and "Swiss German", which only the layout
    // name tells apart.
    int16_t number;
};

// Each language identifier occurs once, so an exact search doesn't depend on the order. The
// default country need not come first among its language's rows: 2057 stands far below 1033, and
// 3082 comes after 1034 and 2058.
inline constexpr VBuiltInKeyboard kBuiltInKeyboards[] = {
    {"DC_AFRIKAANS", 1078, u"U.S.", 0},
    {"DC_ENGLISH_US", 1033, u"U.S.", 0},
    {"DC_ENGLISH_CANADA", 4105, u"U.S.", 0},
    {"DC_ENGLISH_NEWZEALAND", 5129, u"U.S.", 0},
    {"DC_ENGLISH_EIRE", 6153, u"U.S.", 0},
    {"DC_ENGLISH_SOUTH_AFRICA", 7177, u"U.S.", 0},
    {"DC_ENGLISH_JAMAICA", 8201, u"U.S.", 0},
    {"DC_ENGLISH_CARIBBEAN", 9225, u"U.S.", 0},
    {"DC_ENGLISH_BELIZE", 10249, u"U.S.", 0},
    {"DC_ENGLISH_TRINIDAD", 11273, u"U.S.", 0},
    {"DC_ALBANIAN", 1052, u"", 0},
    {"DC_BASQUE", 1069, u"", 0},
    {"DC_BELARUSIAN", 1059, u"", 0},
    {"DC_CATALAN", 1027, u"", 0},
    {"DC_INDONESIAN", 1057, u"", 0},
    {"DC_ARABIC_SAUDI_ARABIA", 1025, u"Arabic", -17920},
    {"DC_ARABIC_IRAQ", 2049, u"Arabic", -17920},
    {"DC_ARABIC_EGYPT", 3073, u"Arabic", -17920},
    {"DC_ARABIC_LIBYA", 4097, u"Arabic", -17920},
    {"DC_ARABIC_ALGERIA", 5121, u"Arabic", -17920},
    {"DC_ARABIC_MOROCCO", 6145, u"Arabic", -17920},
    {"DC_ARABIC_TUNISIA", 7169, u"Arabic", -17920},
    {"DC_ARABIC_OMAN", 8193, u"Arabic", -17920},
    {"DC_ARABIC_YEMEN", 9217, u"Arabic", -17920},
    {"DC_ARABIC_SYRIA", 10241, u"Arabic", -17920},
    {"DC_ARABIC_JORDAN", 11265, u"Arabic", -17920},
    {"DC_ARABIC_LEBANON", 12289, u"Arabic", -17920},
    {"DC_ARABIC_KUWAIT", 13313, u"Arabic", -17920},
    {"DC_ARABIC_UAE", 14337, u"Arabic", -17920},
    {"DC_ARABIC_BAHRAIN", 15361, u"Arabic", -17920},
    {"DC_ARABIC_QATAR", 16385, u"Arabic", -17920},
    {"DC_FARSI", 1065, u"Arabic", -17920},
    {"DC_BULGARIAN", 1026, u"Bulgarian", 19528},
    {"DC_CHINESE_TRADITIONAL", 1028, u"TRADITIONAL CHINESE", 16896},
    {"DC_CHINESE_HONGKONG", 3076, u"TRADITIONAL CHINESE", 16896},
    {"DC_CHINESE_SINGAPORE", 4100, u"TRADITIONAL CHINESE", 16896},
    {"DC_CHINESE_SIMPLIFIED", 2052, u"SIMPLIFIED CHINESE", 28672},
    {"DC_CROATIAN", 1050, u"Croatian", -68},
    {"DC_CZECH", 1029, u"Czech", 30776},
    {"DC_DANISH", 1030, u"Danish", 9},
    {"DC_DUTCH", 1043, u"Dutch", 26},
    {"DC_DUTCH_BELGIAN", 2067, u"Dutch", 26},
    {"DC_ENGLISH_UK", 2057, u"British", 2},
    {"DC_ENGLISH_AUSTRALIA", 3081, u"Australian", 15},
    {"DC_ESTONIAN", 1061, u"Estonian", 30764},
    {"DC_FAEROESE", 1080, u"Faroese", -47},
    {"DC_FINNISH", 1035, u"Finnish", 17},
    {"DC_FRENCH", 1036, u"French", 1},
    {"DC_FRENCH_CANADIAN", 3084, u"French", 1},
    {"DC_FRENCH_LUXEMBOURG", 5132, u"French", 1},
    {"DC_FRENCH_BELGIAN", 2060, u"Belgian", 6},
    {"DC_FRENCH_SWISS", 4108, u"Swiss French", 19},
    {"DC_GERMAN", 1031, u"German", 3},
    {"DC_GERMAN_LUXEMBOURG", 4103, u"German", 3},
    {"DC_GERMAN_LIECHTENSTEIN", 5127, u"German", 3},
    {"DC_GERMAN_SWISS", 2055, u"Swiss German", 19},
    {"DC_GERMAN_AUSTRIAN", 3079, u"Austrian", 92},
    {"DC_GREEK", 1032, u"Greek", -18944},
    {"DC_HEBREW", 1037, u"Hebrew", -18432},
    {"DC_HUNGARIAN", 1038, u"Hungarian", 30763},
    {"DC_ICELANDIC", 1039, u"Icelandic", -21},
    {"DC_ITALIAN", 1040, u"Italian - Pro", 223},
    {"DC_ITALIAN_SWISS", 2064, u"Italian - Pro", 223},
    {"DC_JAPANESE", 1041, u"KANA", 16384},
    {"DC_KOREAN_WANSUNG", 1042, u"KOREAN", 17408},
    {"DC_KOREAN_JOHAB", 2066, u"KOREAN", 17408},
    {"DC_LATVIAN", 1062, u"Latvian", 30765},
    {"DC_LITHUANIAN", 1063, u"Lithuanian", 30761},
    {"DC_NORWEGIAN", 1044, u"Norwegian", 12},
    {"DC_NORWEGIAN_NYNORSK", 2068, u"Norwegian Extended", -12},
    {"DC_POLISH", 1045, u"Polish", 30762},
    {"DC_PORTUGUESE", 2070, u"Portuguese", 10},
    {"DC_PORTUGUESE_BRAZILIAN", 1046, u"Brazilian", 71},
    {"DC_ROMANIAN", 1048, u"Romanian", -39},
    {"DC_RUSSIAN", 1049, u"Russian", 19456},
    {"DC_SERBIAN_LATIN", 2074, u"Serbian-Latin", -19521},
    {"DC_SERBIAN_CYRILLIC", 3098, u"Serbian", 19521},
    {"DC_SLOVAK", 1051, u"Slovak", 30777},
    {"DC_SLOVENIAN", 1060, u"Slovenian", -66},
    {"DC_SPANISH_CASTILLAN", 1034, u"Spanish", 8},
    {"DC_SPANISH_MEXICAN", 2058, u"Spanish", 8},
    {"DC_SPANISH_MODERN", 3082, u"Spanish", 8},
    {"DC_SPANISH_GUATEMALA", 4106, u"Spanish", 8},
    {"DC_SPANISH_COSTA_RICA", 5130, u"Spanish", 8},
    {"DC_SPANISH_PANAMA", 6154, u"Spanish", 8},
    {"DC_SPANISH_DOMINICAN_REPUBLIC", 7178, u"Spanish", 8},
    {"DC_SPANISH_VENEZUELA", 8202, u"Spanish", 8},
    {"DC_SPANISH_COLOMBIA", 9226, u"Spanish", 8},
    {"DC_SPANISH_PERU", 10250, u"Spanish", 8},
    {"DC_SPANISH_ARGENTINA", 11274, u"Spanish", 8},
    {"DC_SPANISH_ECUADOR", 12298, u"Spanish", 8},
    {"DC_SPANISH_CHILE", 13322, u"Spanish", 8},
    {"DC_SPANISH_URUGUAY", 14346, u"Spanish", 8},
    {"DC_SPANISH_PARAGUAY", 15370, u"Spanish", 8},
    {"DC_SPANISH_BOLIVIA", 16394, u"Spanish", 8},
    {"DC_SPANISH_EL_SALVADOR", 17418, u"Spanish", 8},
    {"DC_SPANISH_HONDURAS", 18442, u"Spanish", 8},
    {"DC_SPANISH_NICARAGUA", 19466, u"Spanish", 8},
    {"DC_SPANISH_PUERTO_RICO", 20490, u"Spanish", 8},
    {"DC_SWEDISH", 1053, u"Swedish", 224},
    {"DC_SWEDISH_FINLAND", 2077, u"Swedish", 224},
    {"DC_THAI", 1054, u"Thai", -26624},
    {"DC_TURKISH", 1055, u"Turkish", -24},
    {"DC_UKRAINIAN", 1058, u"Ukrainian", 19518},
    {"DC_VIETNAMESE", 1066, u"Vietnamese", -31232},
};

} // namespace oldpack
