/*
 * Keeps the size fields of a picture and their form objects in step, and also serves its
 * expression and page choice. ShowSize() writes the fields to the form and remembers the limits;
 * ChangeSize() reads one object back and lets the other side follow if proportions are kept. The
 * fields are references, so ChangeSize() alters the caller's picture directly. ShowSize() has to
 * come first, since the limits start at zero.
 */
#include "dialogs/xVergoPictureDialog.h"

#include "document/xVergoHostReference.h"
#include "host/VEngineObjectDialog.h"
#include "text/xVergoResources.h"

#include <algorithm>
#include <cmath>

using namespace oldpack;

// A picture without a natural size has the one that it is shown in.
static int32_t Scale(int32_t inLength, int32_t inTo, int32_t inFrom) {
    // The product is formed in 64 bits so that it cannot overflow, and the result stays between 1
    // and INT16_MAX. With a natural size of 400 x 200, a width of 300 gives a height of 300 * 200
    // / 400 = 150.
    return inFrom > 0 && inTo > 0 ? int32_t(std::clamp<int64_t>(int64_t(inLength) * inTo / inFrom, 1, INT16_MAX))
                                  : inLength;
}

void xVergoPictureDialog::ShowSize(const xVergoPictureSize& inSize, int32_t inMaxWidth, int32_t inMaxHeight) {
    struct Side {
        const char* name;
        int32_t length, natural, max;
    };
    fMaxWidth = inMaxWidth;
    fMaxHeight = inMaxHeight;
    SetObjectLong("cbProportionnal", fProportional);
    SetObjectLong("cbRelative", fRelative);
    SetObjectEnabled("cbRelative", inSize.naturalWidth > 0 && inSize.naturalHeight > 0);
    SetObjectLong("droMode", inSize.mode);
    for (const auto& [name, length, natural, max] :
         {Side{"vWidth", inSize.width, inSize.naturalWidth, inMaxWidth},
          Side{"vHeight", inSize.height, inSize.naturalHeight, inMaxHeight}}) {
        // The limits must be in what the object shows: percent from 1 to 10000, or lengths in the
        // document's unit.
        SetObjectMinValue(name, fRelative ? 1 : fDocument.GetParams().GetSmallestLength());
        SetObjectMaxValue(name, fRelative ? 10000 : fDocument.GetParams().FromPoints(max));
        if (!fRelative) {
            ShowLength(name, length);
            continue;
        }
        SetObjectFormat(name, VStr<15>(u"####0 %"));
        // Needs a natural length above zero, which is why cbRelative is disabled without one. A
        // length of 150 with a natural 200 shows as 75.
        SetObjectLong(name, int32_t(std::lround(length * 100.0 / natural)));
    }
}

void xVergoPictureDialog::ChangeSize(std::string_view inName, const xVergoPictureSize& ioSize) {
    // Turns percent or a length into points, and never gives less than 1, so a side cannot vanish.
    const auto read = [&](int32_t natural) {
        const auto scaled = [&] { return int32_t(std::lround(GetObjectReal(inName) * natural / 100)); };
        return std::max(fRelative ? scaled() : GetLength(inName), 1);
    };
    const auto fitWidth = [&] { ioSize.width = Scale(ioSize.height, ioSize.naturalWidth, ioSize.naturalHeight); };
    const auto fitHeight = [&] { ioSize.height = Scale(ioSize.width, ioSize.naturalHeight, ioSize.naturalWidth); };
    if (inName == "cbRelative") fRelative = GetObjectLong(inName) != 0;
    if (inName == "cbKeepSize") ioSize.keeps = GetObjectLong(inName) != 0;
    if (inName == "droMode") ioSize.mode = int16_t(GetObjectLong(inName));
    if (inName == "cbProportionnal") fProportional = GetObjectLong(inName) != 0;
    if (inName == "vWidth") ioSize.width = read(ioSize.naturalWidth);
    if (inName == "vHeight") ioSize.height = read(ioSize.naturalHeight);
    if (!fProportional || (inName != "cbProportionnal" && inName != "vWidth" && inName != "vHeight")) return;

    // The side that was typed stays and the other follows. Switching proportions on keeps the
    // width and adapts the height.
    inName == "vHeight" ? fitWidth() : fitHeight();
    if (fRelative) return;
    // The side that followed has its limit, too.
    if (ioSize.width > fMaxWidth) {
        ioSize.width = fMaxWidth;
        fitHeight();
    }
    if (ioSize.height > fMaxHeight) {
        ioSize.height = fMaxHeight;
        fitWidth();
    }
}

// ---- Expressions ----

void xVergoPictureDialog::ShowExpression(const std::unique_ptr<xVergoExpression>& inExpression,
                                         const xVergoPictureSize& inSize) {
    for (const char* name : {"cbKeepSize", "butEdit"}) SetObjectVisible(name, inExpression != nullptr);
    SetObjectLong("cbKeepSize", inExpression && inSize.keeps);
}

void xVergoPictureDialog::EditExpression(std::unique_ptr<xVergoExpression>& ioExpression) {
    WhileHidden([&] {
        // The user works on a copy made from the saved expression, so cancelling leaves the old
        // one as it was. ioExpression must not be null; butEdit is hidden when it is.
        auto edited = std::make_unique<xVergoHostReference>(ioExpression->Save());
        if (EditEngineObject(fDocument.GetOwner().GetFrame(), edited->object)) ioExpression = std::move(edited);
    });
}

// ---- Pages ----

// The first page may have a header and pictures of its own.
void xVergoPictureDialog::ShowPages(int32_t inPageCode, bool inEnabled) {
    const xVergoDocParams& params = fDocument.GetParams();
    const auto setTitle = [&](const char* name, int32_t item) {
        VText title;
        // firstPageSpecial adds 0 or 1, so each title has its variant in the next item. With
        // different left and right pages and a special first page, bpage2 gets item 4 and bpage3
        // item 6.
        GetPlugInText(kPageTexts, item + params.firstPageSpecial, title);
        SetObjectTitle(name, title);
    };
    setTitle("bpage2", params.leftRightDifferent ? 3 : 1);
    setTitle("bpage3", 5);
    SetObjectVisible("bpage3", params.leftRightDifferent);
    // Zero or more means a single page, and the negative codes mean groups of pages. When
    // disabled, none of the three is lit.
    SetObjectLong("bpage1", inEnabled && inPageCode >= 0);
    SetObjectLong("bpage2", inEnabled && inPageCode == -1);
    SetObjectLong("bpage3", inEnabled && inPageCode == -2);
    for (const char* name : {"bpage1", "bpage2", "bpage3"}) SetObjectEnabled(name, inEnabled);
}
