// Computed objects in a text: page numbers, fields and variables of the host, dates, links, HTML and RTF expressions.
// Each shows its value, or a reference that names it.
#pragma once

#include "core/VScalars.h"
#include "text/xVergoEngine.h"
#include "text/xVergoHyperlink.h"

class xVergoExpression;

// How a picture value is to be shown; -1 leaves it to the picture.
struct xVergoPictureInfo {
    int32_t width = -1, height = -1, mode = -1;
    bool keep = false, isGiven = false; // to the one before, by somebody
    bool operator==(const xVergoPictureInfo&) const = default;
};

// Making them. An expression's picture takes over the size and mode of the one before.
xVergoComputedObject MakePageNumber(uint32_t inFormat);
xVergoComputedObject MakeExpression(const xVergoExpression& inExpression, const oldpack::VValue* inValue = nullptr,
                                    const xVergoPictureObject* inBefore = nullptr);
xVergoComputedObject MakeDateTime(const oldpack::VDate& inDate, const oldpack::VHour& inTime, uint16_t inFormat);
xVergoComputedObject MakeHyperlink(const xVergoHyperlink& inLink);
xVergoComputedObject MakeObjectExpression(uint16_t inTag, const oldpack::VString& inExpression); // HTML or RTF

// In place of the selection, as the text shows others.
int32_t InsertObject(xVergoEngine& ioText, xVergoComputedObject inObject);
// A link without a label shows its target; kNoExpression when it has neither.
int32_t InsertHyperlink(xVergoEngine& ioText, xVergoHyperlink inLink);

// The object at the start of the selection; false or null when another stands there, or none.
bool GetSelectedPageNumberFormat(const xVergoEngine& inText, uint32_t& outFormat);
bool GetSelectedDateFormat(const xVergoEngine& inText, uint16_t& outFormat);
bool GetSelectedHyperlink(const xVergoEngine& inText, xVergoHyperlink& outLink);
bool GetSelectedObjectExpression(const xVergoEngine& inText, uint16_t inTag, oldpack::VString& outExpression);
bool ReadObjectExpression(std::span<const uint8_t> inReference, oldpack::VString& outExpression);
std::unique_ptr<xVergoExpression> GetSelectedExpression(const xVergoEngine& inText);

// What an expression's value looks like in a text, and the references that stand for objects.
std::u16string EvaluateExpression(const xVergoExpression& inExpression, const oldpack::VValue* inValue = nullptr,
                                  const xVergoPictureObject* inBefore = nullptr);
std::u16string MakeLabelData(std::u16string_view inLabel, int32_t inHighlight, bool inWithMarks);
// What a page number shows where it stands now: the text doesn't have it. Empty for other objects, and for references.
// May lay the text out, which moves parts of it (xVergoTextStore::Get).
std::u16string GetPageNumberText(const xVergoEngine& inText, const xVergoTextCursor& inObject);

// Changing them.
void ApplyObjectDisplayMode(xVergoEngine& ioText, int32_t inFrom, int32_t inTo); // in the data; not recorded
// Dates and expressions of a text that was read; inSwapped when it was written little-endian.
void RecomputeObjects(std::u16string& ioText, xVergoTextOwner& inOwner, bool inSwapped);
bool RecomputeObjects(xVergoEngine& ioText, int32_t inFrom, int32_t inTo); // in the data; answers whether there are any
int32_t RecomputeSelectedObject(xVergoEngine& ioText); // the first date or expression, from now on selected alone
// What they show becomes plain text; without links, that of dates and expressions alone.
int32_t FreezeObjects(xVergoEngine& ioText, const xVergoTextRange& inRange, bool inWithLinks = true);

// Numbers from 1: digits, letters, capital letters, Roman numerals small and large, days, months. Empty outside a
// style.
std::u16string FormatNumber(int32_t inNumber, int32_t inStyle);
void FormatDateTime(const oldpack::VDate& inDate, const oldpack::VHour& inTime, uint16_t inFormat,
                    oldpack::VString& outText);

// A page-number object's format: a style in the low bits, and whether it gives the count of pages.
constexpr uint32_t kPageCountFlag = 0x80000000;
