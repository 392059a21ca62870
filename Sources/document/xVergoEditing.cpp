// Typing, inserting and formatting.
#include "document/xVergoEditing.h"

#include "Platform/desktop/TypedNumber.h"
#include "document/xVergoExchange.h"
#include "document/xVergoSpelling.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextExtraction.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

// What is inserted shows its computed objects as the others do.
int32_t InsertBy(xVergoDocument& ioDocument, const std::function<int32_t(xVergoEngine&)>& inOperation) {
    // The start is read before the operation, which moves the selection; what was inserted then
    // lies between the two. It is a character position, so DescribeCharacters turns it into a data
    // offset where one is needed. An error returns before the display mode and the spelling are
    // touched.
    return Edit(ioDocument, [&](xVergoEngine& text) {
        const int32_t start = text.GetSelectionStart();
        if (const int32_t error = text.WithUndo(kInsertAction, 0, [&] { return inOperation(text); })) return error;
        ApplyObjectDisplayMode(text, text.DescribeCharacters(start, start).dataStart, text.GetSelectionDataStart());
        CheckParagraphSpelling(ioDocument, {start, text.GetSelectionEnd()});
        // The cast keeps both returns of the lambda at the type int32_t.
        return int32_t(kDone);
    });
}

int32_t InsertCharacters(xVergoDocument& ioDocument, std::u16string_view inText) {
    return InsertBy(ioDocument, [&](xVergoEngine& text) { return text.Insert(inText); });
}

int32_t InsertNative(xVergoDocument& ioDocument, std::span<const uint8_t> inData, bool inComputed) {
    return InsertBy(ioDocument, [&](xVergoEngine&) { return ImportNative(ioDocument, inData, false, inComputed); });
}

int32_t InsertObject(xVergoDocument& ioDocument, const xVergoComputedObject& inObject) {
    return Edit(ioDocument, [&](xVergoEngine& text) { return InsertObject(text, inObject); });
}

int32_t InsertSoftHyphen(xVergoDocument& ioDocument) {
    return Edit(ioDocument, [](xVergoEngine& text) { return text.Insert(ConvertTextToData({&kSoftHyphen, 1})); });
}

// Breaks go into the body alone: elsewhere the call does nothing. The update object lives to the
// end of the function and so spans the insertion.
void InsertBreak(xVergoDocument& ioDocument, uint16_t inTag) {
    if (!ioDocument.IsBodyCurrent()) return;
    const xVergoUpdate update(ioDocument);
    std::u16string text;
    AppendBreak(text, inTag);
    ioDocument.GetEngine().Insert(text);
}

// A selected picture goes before selected text, and having nothing selected counts as success.
int32_t DeleteSelection(xVergoDocument& ioDocument) {
    if (ioDocument.GetPicturesInPage().HasSelection()) {
        ioDocument.GetPicturesInPage().RemovePicture();
        return kDone;
    }
    if (!ioDocument.GetEngine().HasRangeSelected()) return kDone;
    return Edit(ioDocument, [](xVergoEngine& text) { return text.DeleteSelection(); });
}

// ---- Formatting ----

int32_t ApplyProperty(xVergoDocument& ioDocument, int32_t inProperty, int32_t inValue) {
    // Takes the value in stored units, as ConvertPropertyValue leaves it, and hands it on without
    // a check of its own.
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ApplyProperty(inProperty, inValue); });
}

std::optional<int32_t> ReadFontSize(const VString& inTyped) {
    constexpr double largest = 255;
    const double size = platform::ReadTypedNumber(inTyped.CreateCFString(), u"0.0 pt").value_or(0);
    // Clamped before rounding, so huge input cannot overflow: 300 gives 255 and 12.5 gives 13.
    // Unreadable text, and sizes below 0.5, end as 0 and thus as no size.
    const auto nearest = int32_t(std::lround(std::clamp(size, 0.0, largest)));
    return nearest ? std::optional(nearest) : std::nullopt;
}

int32_t SetProperties(xVergoDocument& ioDocument, std::span<const xVergoSetting> inSettings) {
    if (inSettings.empty()) return kDone;
    return Edit(ioDocument, [&](xVergoEngine& text) {
        const auto set = [&] {
            int32_t result = kDone;
            // After the first error the remaining settings are skipped.
            for (const auto& [id, value] : inSettings)
                if (!result) result = text.SetProperty(id, value);
            return result;
        };
        const auto isForTyping = [&](const xVergoSetting& setting) { return IsCharacterProperty(setting.id); };
        // Character properties at a mere insertion point affect only what is typed next, so they
        // get no undo action. A range, or a single setting that is not a character property, makes
        // it a change of the text.
        const bool changesText = text.HasRangeSelected() || !std::ranges::all_of(inSettings, isForTyping);
        return changesText ? text.WithUndo(kStyleAction, 0, set) : set();
    });
}

int32_t SetBorders(xVergoDocument& ioDocument, bool inOn, bool inInside) {
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.SetBorders(inOn, inInside); });
}

int32_t ChangeTabs(xVergoDocument& ioDocument, const xVergoTabs& inFrom, const xVergoTabs& inTo) {
    return Edit(ioDocument, [&](xVergoEngine& text) { return text.ChangeTabs(inFrom, inTo); });
}
