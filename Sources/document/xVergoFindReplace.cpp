/*
 * Searches the current text of a document and replaces matches, by text, by formatting or by both.
 * FindNext selects a match, and Replace works on the selection that it leaves. ReplaceAll collects
 * its matches before it changes anything and then sends each through the same ReplaceOnce.
 * FindInNativeData stands apart: it decodes the body out of stored bytes and needs no document.
 */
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
    // The newest entry stands at 1. An empty text isn't noted, and one that is already in the
    // history keeps its place.
    if (inText.IsEmpty() || ioHistory.Find(inText) > 0) return;
    ioHistory.Insert(1, 1);
    ioHistory.FromString(inText, 1);
}

static xVergoSearch GetSearch(const xVergoFindReplaceParameters& inParameters) {
    return {inParameters.searchText.CreateCFString(), &inParameters.searchProperties, &inParameters.searchStates,
            inParameters.wholeWord, inParameters.matchCase};
}

bool FindNext(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters) {
    const xVergoSearch search = GetSearch(inParameters);
    xVergoEngine& text = ioDocument.GetEngine();
    const int32_t from = text.GetSelectionEnd(), end = text.GetNbChars();
    auto match = Find(text, from, end, search);
    // The second search runs past the old starting place by the length of the search text, so that
    // a match lying across it is found: from 10 with 4 characters, it covers 0 to 14. The sum is
    // made in 64 bits so that it can't overflow before it is cut to the end.
    if (!match && inParameters.wrap)
        match = Find(text, 0, int32_t(std::min<int64_t>(int64_t(from) + int64_t(search.text.size()), end)), search);
    if (match) text.Select(match->start, match->end);
    return match.has_value();
}

static int32_t ReplaceOnce(xVergoEngine& ioText, xVergoCharacterRange inMatch,
                           const xVergoFindReplaceParameters& inParameters, std::u16string_view inReplacement) {
    if (!inParameters.searchText.IsEmpty() || !inReplacement.empty()) { // else it is about formatting alone
        if (const int32_t error = ioText.Replace(inMatch, inReplacement)) return error;
        // The formatting below must cover the new text and not the old. The replacement is in the
        // form of data, so its characters are counted rather than its units.
        inMatch.end = inMatch.start + CountNbChars(inReplacement);
    }
    if (inParameters.replacementStates == xVergoPropertiesStates()) return kDone; // as it was
    return ioText.SetProperties(ioText.DescribeCharacters(inMatch.start, inMatch.end),
                                inParameters.replacementProperties, inParameters.replacementStates);
}

static std::u16string GetReplacement(const xVergoFindReplaceParameters& inParameters) {
    return ConvertTextToData(inParameters.replacementText.CreateCFString());
}

int32_t Replace(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters, int32_t& outCount) {
    outCount = 0;
    if (!FindNext(ioDocument, inParameters)) return kDone;
    xVergoEngine& text = ioDocument.GetEngine();
    const xVergoUpdate update(ioDocument);
    const int32_t error = text.WithUndo(kReplaceAction, 0, [&] {
        return ReplaceOnce(text, {text.GetSelectionStart(), text.GetSelectionEnd()}, inParameters,
                           GetReplacement(inParameters));
    });
    CheckParagraphSpelling(ioDocument);
    outCount = !error;
    return error;
}

// From the last match to the first, so that places hold. The last one stays selected.
int32_t ReplaceAll(xVergoDocument& ioDocument, const xVergoFindReplaceParameters& inParameters, int32_t& outCount) {
    xVergoEngine& text = ioDocument.GetEngine();
    const xVergoSearch search = GetSearch(inParameters);
    const int32_t size = text.GetNbChars();
    VProgressCallBack progress; // finding is its first half
    // All matches are known before the first replacement, so a replacement that contains the
    // search text isn't found again.
    std::vector<xVergoCharacterRange> matches;
    const auto find = [&] {
        progress = ioDocument.GetWork().NewProgress(kReplacingProgress, size);
        auto match = Find(text, inParameters.wrap ? 0 : text.GetSelectionEnd(), size, search);
        for (; match; match = Find(text, match->end, size, search)) {
            matches.push_back(*match);
            if (progress) progress(match->end / 2);
        }
        return int32_t(kDone);
    };
    outCount = 0;
    if (const int32_t stopped = ioDocument.GetWork().Run(find)) return stopped;
    if (matches.empty()) return kDone;

    const auto count = int32_t(matches.size());
    const std::u16string replacement = GetReplacement(inParameters);
    const StUndoGroup group(ioDocument.GetUndo(), kReplaceAllGroup);
    const xVergoUpdate update(ioDocument); // every paragraph is laid out once
    const auto replace = [&] {
        text.Select(matches.back().start, matches.back().end);
        for (int32_t left = count; left > 0; left--) {
            if (const int32_t failed = ReplaceOnce(text, matches[size_t(left) - 1], inParameters, replacement))
                return failed;
            // The second half grows as the places fall. With a size of 1000, a match that ends at
            // 400 showed 200 while finding; replacing one that starts at 400 shows 800, and one at
            // 0 shows 1000.
            if (progress) progress(size - matches[size_t(left) - 1].start / 2);
        }
        return int32_t(kDone);
    };
    const int32_t error = text.WithUndo(kReplaceAction, 0, [&] {
        // Run can end with a stop, so it is used only while undo is recording; otherwise the
        // replacements go straight through.
        return ioDocument.GetUndo().IsRecording() ? ioDocument.GetWork().Run(replace) : replace();
    });
    progress = nullptr;
    if (error) return error;
    // Nothing ahead of the first match has changed, so its start still holds. The end of the last
    // one may have moved, and is taken from the selection.
    CheckParagraphSpelling(ioDocument, {matches.front().start, text.GetSelectionEnd()});
    const int32_t result = ioDocument.LayOutOrUndo();
    if (!result) outCount = count;
    return result;
}

// ---- In stored documents ----

// They begin with a mark and the size of all that stands before the text of the body. The first of that is the text's
// version, in four digits behind a tag.
int32_t FindInNativeData(std::span<const uint8_t> inData, const VString& inText, bool inWholeWord, bool inMatchCase) {
    constexpr uint32_t mark = 0x8F8E, swappedMark = 0x8E8F;
    constexpr size_t sizeAt = 4, headAt = 12, versionAt = 16;
    // Past the end of the data this gives 0, so data too short for a mark are answered with -2,
    // like those with another mark. No match, or a size that doesn't fit, gives -1.
    const auto getLong = [&](size_t at) { return at + 4 <= inData.size() ? platform::GetU32(&inData[at]) : 0; };
    if (getLong(0) != mark && getLong(0) != swappedMark) return -2;
    const bool isSwapped = getLong(0) == swappedMark;
    const uint32_t headSize = isSwapped ? __builtin_bswap32(getLong(sizeAt)) : getLong(sizeAt);
    // The length is tested first, since the subtraction would wrap around for fewer than 12 bytes.
    // The size counts from there: with 500, the text begins at 512.
    if (inData.size() < versionAt + 4 || headSize > inData.size() - headAt) return -1;
    int32_t version = 0;
    // Swapped data have the four digits in reverse, so they are read from the last to the first:
    // "1520" there and "0251" otherwise both give 251.
    for (size_t digit = 0; digit < 4; digit++)
        version = version * 10 + inData[versionAt + (isSwapped ? 3 - digit : digit)] - '0';

    const xVergoTextLimits anything{INT32_MAX, {2}}; // the look doesn't matter
    const std::u16string body =
        DecodeDocumentText(inData.subspan(headAt + headSize),
                           isSwapped ? xVergoByteOrder::kLittle : xVergoByteOrder::kBig, version, anything)
            .text;
    const auto match =
        FindInText(body, {.text = inText.CreateCFString(), .wholeWord = inWholeWord, .matchCase = inMatchCase});
    return match ? match->start : -1;
}
