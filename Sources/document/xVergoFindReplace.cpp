#include "document/xVergoFindReplace.h"

#include "Platform/Bytes.h"
#include "document/xVergoScopes.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoTextCodec.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>

using namespace oldpack;

void xVergoFindReplace::SetText(VText& outText, VArrayString& ioHistory, const VString& inText) {
    outText.FromString(inText);
    if (inText.IsEmpty() || ioHistory.Find(inText) > 0) return;
    ioHistory.Insert(1, 1);
    ioHistory.FromString(inText, 1);
}

bool FindNext(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters) {
    const xVergoSearch search{inParameters.searchText.CreateCFString(), &inParameters.searchProperties,
                              &inParameters.searchStates, inParameters.wholeWord, inParameters.matchCase};
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t from = text.GetSelectionEnd(), end = text.GetNbChars();
    if (Find(text, from, end, search)) return true;
    return inParameters.wrap &&
           Find(text, 0, int32_t(std::min<int64_t>(int64_t(from) + int64_t(search.text.size()), end)), search);
}

static int32_t SetProperties(xVergoEngine& ioText, const xVergoFindReplaceParameters& inParameters) {
    int32_t error = kDone;
    for (int32_t id = 0; id < kEndOfParagraphProperties && !error; id++)
        if (inParameters.replacementStates[id] && (IsCharacterProperty(id) || IsParagraphProperty(id)))
            error = ioText.SetProperty(id, inParameters.replacementProperties.GetProperty(id));
    return error;
}

// Finds the next match, and leaves its replacement selected. False, too, when there was no memory for it.
static bool ReplaceOnce(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters,
                        std::u16string_view inReplacement) {
    if (!FindNext(ioDocument, inParameters)) return false;
    const bool formattingAlone = inParameters.searchText.IsEmpty() && inReplacement.empty();
    xVergoEngine& text = ioDocument.GetEngine();
    const xVergoUpdate update(ioDocument);
    const int32_t error = text.WithUndo(kReplaceAction, 0, [&] {
        const int32_t inserted = formattingAlone ? kDone : text.InsertText(inReplacement);
        return inserted ? inserted : SetProperties(text, inParameters);
    });
    if (!formattingAlone) CheckParagraphSpelling(ioDocument);
    return !error;
}

static std::u16string GetReplacement(const xVergoFindReplaceParameters& inParameters) {
    return TextToEngineData(inParameters.replacementText.CreateCFString());
}

bool Replace(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters) {
    return ReplaceOnce(ioDocument, inParameters, GetReplacement(inParameters));
}

int32_t ReplaceAll(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters) {
    constexpr int32_t message = 13;
    const std::u16string replacement = GetReplacement(inParameters);
    xVergoFindReplaceParameters parameters = inParameters;
    parameters.wrap = false;

    xVergoEngine& text = ioDocument.GetEngine();
    const StUndoGroup group(ioDocument.GetUndo(), kReplaceAllGroup);
    const xVergoUpdate update(ioDocument); // every paragraph is laid out once
    const auto [start, end] = std::pair(text.GetSelectionStart(), text.GetSelectionEnd());
    if (inParameters.wrap) text.SelectStart();
    const int32_t first = text.GetSelectionEnd();
    const auto progress = ioDocument.NewProgress(message, text.GetNbChars() - first);
    int32_t count = 0;
    for (; ReplaceOnce(ioDocument, parameters, replacement); count++)
        if (progress) progress(text.GetSelectionStart() - first);
    if (count == 0) text.Select(start, end);
    return count;
}

// ---- In stored documents ----

// They begin with a mark and the size of all that stands before the text of the body. The first of that is the text's
// version, in four digits behind a tag.
int32_t FindInNativeData(std::span<const uint8_t> inData, const VString& inText, bool inWholeWord, bool inMatchCase) {
    constexpr uint32_t mark = 0x8F8E, swappedMark = 0x8E8F;
    constexpr size_t sizeAt = 4, headAt = 12, versionAt = 16;
    const auto getLong = [&](size_t at) { return at + 4 <= inData.size() ? platform::GetU32(&inData[at]) : 0; };
    if (getLong(0) != mark && getLong(0) != swappedMark) return -2;
    const bool isSwapped = getLong(0) == swappedMark;
    const uint32_t headSize = isSwapped ? __builtin_bswap32(getLong(sizeAt)) : getLong(sizeAt);
    if (inData.size() < versionAt + 4 || headSize > inData.size() - headAt) return -1;
    int32_t version = 0;
    for (size_t digit = 0; digit < 4; digit++)
        version = version * 10 + inData[versionAt + (isSwapped ? 3 - digit : digit)] - '0';

    const xVergoTextLimits anything{INT32_MAX, {2}}; // the look doesn't matter
    const std::u16string body =
        DecodeDocumentText(inData.subspan(headAt + headSize),
                           isSwapped ? xVergoByteOrder::kLittle : xVergoByteOrder::kBig, version, anything)
            .text;
    return FindInText(body, {.text = inText.CreateCFString(), .wholeWord = inWholeWord, .matchCase = inMatchCase});
}
