/*
 * Fills a document from a stream in the older format: xVergoV2document takes the bytes apart, and
 * the functions here carry the parts over. The settings come first, because the printable width
 * they establish is needed for the indents of the texts. Style sheets follow, then the body, the
 * header and the footer, each text through an xVergoV2textReader of its own. The texts share one
 * xVergoV2looks, whose fonts grow as header and footer are opened. A body that can't be read
 * returns its error before the document is changed, while a text that fails later gives kDamaged.
 */
#include "core/VStream.h"
#include "document/xVergoEditing.h"
#include "document/xVergoNativeFile.h"
#include "formats/native/xVergoV2text.h"

#include <algorithm>

using namespace oldpack;

// Declarations are evaluated from left to right, so the order of the names is the order of the
// words in the data.
static VRect ReadRect(xVergoV2fields& ioFields) {
    const int32_t top = ioFields.GetWord(), left = ioFields.GetWord();
    const int32_t bottom = ioFields.GetWord(), right = ioFields.GetWord();
    return {left, top, right - left, bottom - top};
}

// The paper is told from the corner of what can be printed on it, which is where the text area lies.
static void ReadPaper(xVergoDocument& ioDocument, xVergoDocParams& params, xVergoV2fields inPrint) {
    inPrint.Get(8);
    VRect printable = ReadRect(inPrint);
    const VRect paper = ReadRect(inPrint);
    // Both rectangles count from the same origin, so a paper that reaches beyond the printable
    // area starts at 0 or less. With the paper from -36, -36 to 576, 756 and a printable area of
    // 540 by 720, the area moves to 36, 36 and leaves 36 on each side.
    printable.SetPosition(-paper.left, -paper.top);
    const bool fits = printable.left >= 0 && printable.top >= 0 && printable.width > 0 && printable.height > 0 &&
                      printable.GetRight() <= paper.width && printable.GetBottom() <= paper.height;
    // An empty print record reads as zeros, so it has no width and ends here, with the paper and
    // margins left as they were.
    if (!fits) return;
    params.paperRect = {0, 0, paper.width, paper.height};
    ioDocument.GetPrintableRect() = printable;
    params.leftMargin = printable.left;
    params.rightMargin = paper.width - printable.GetRight();
    params.headerTopMargin = printable.top;
    params.footerBottomMargin = paper.height - printable.GetBottom();
}

enum FirstPage : uint8_t { kAsOthers, kWithoutHeader, kAloneWithHeader };

static FirstPage GetFirstPage(const xVergoV2document& inBody) {
    constexpr size_t place = 32;
    return inBody.settings.size() > place ? FirstPage(inBody.settings[place]) : kAsOthers;
}

static int32_t GetZoneHeight(xVergoBytes inZone, bool inSwapped) {
    xVergoV2fields fields(inZone, inSwapped);
    // The height is the fourth word. A missing zone reads as 0.
    fields.Get(6);
    return std::max<int32_t>(fields.GetWord(), 0);
}

static void ReadZones(xVergoDocParams& p, const xVergoV2document& inBody, bool inSwapped) {
    constexpr int32_t emptyZone = 50;
    const int32_t header = GetZoneHeight(inBody.header, inSwapped), footer = GetZoneHeight(inBody.footer, inSwapped);
    p.hasHeader = !inBody.header.empty();
    p.hasFooter = !inBody.footer.empty();
    // With a margin of 36 and a header of 40, headerBodyTop and topMargin are both 76. Without a
    // header they are 86 and 36: the 50 never push the body down.
    p.headerBodyTop = p.headerTopMargin + (header ? header : emptyZone);
    p.footerBodyBottom = p.footerBottomMargin + (footer ? footer : emptyZone);
    p.topMargin = p.headerTopMargin + header;
    p.bottomMargin = p.footerBottomMargin + footer;
    // Copies the zones just computed, so it has to come after them and before one of the two sets
    // is emptied below.
    p.firstPage = p;

    const FirstPage firstPage = GetFirstPage(inBody);
    p.firstPageSpecial = firstPage != kAsOthers;
    if (firstPage == kAsOthers) return;
    // The set without header and footer gets the bare margins, so that no room is kept for them.
    xVergoPageZones& plain = p.GetZones(firstPage == kWithoutHeader);
    plain.hasHeader = plain.hasFooter = false;
    plain.topMargin = plain.headerTopMargin;
    plain.bottomMargin = plain.footerBottomMargin;
}

static void ReadSettings(xVergoDocument& ioDocument, const xVergoV2document& inBody, bool inSwapped) {
    // Settings can be shorter than the place asked for, and then the usual value counts. Some
    // bytes are the reverse of the parameter: a 1 in place 1 turns referencesShown off.
    const auto get = [&](size_t place, uint8_t usual) {
        return place < inBody.settings.size() ? inBody.settings[place] : usual;
    };
    xVergoDocParams params = ioDocument.GetParams();
    params.styleSheetCounter = uint32_t(inBody.styleSheets.size());
    params.marginsShown = get(0, 1);
    params.referencesShown = !get(1, 1);
    params.invisiblesShown = get(16, 0);
    params.picturesShown = !get(18, 0);
    // The usual 1 and unknown values keep the unit that the document has.
    switch (get(29, 1)) {
    case 0: params.unit = xVergoDocParams::kInches; break;
    case 2:
    case 3: params.unit = xVergoDocParams::kPoints; break;
    }
    params.viewMode = get(30, 0) ? xVergoDocParams::kPageView : xVergoDocParams::kNormalView;
    params.framesShown = get(31, 1);
    params.defaultTab = 36;
    // Has to precede ReadZones, which adds the heights of the zones to the margins set here.
    ReadPaper(ioDocument, params, xVergoV2fields(inBody.print, inSwapped));
    ReadZones(params, inBody, inSwapped);
    params.Repair();
    ioDocument.ChangeParams([&](xVergoDocParams& changed) { changed = params; });
}

static void AddStyleSheets(xVergoDocument& ioDocument, const xVergoV2looks& inLooks) {
    // ApplyWithStyleSheet computes the same numbers from the index, the sheet at index 3 being
    // number 5. Leaving one out here would shift those after it.
    int16_t number = xVergoV2looks::kFirstStyleSheet;
    for (const xVergoV2styleSheet& old : inLooks.styleSheets) {
        xVergoStyleSheet styleSheet;
        inLooks.Apply(old.face, styleSheet.format.properties);
        for (const int32_t id : xVergoV2looks::kProperties) styleSheet.states[id] = true;
        ioDocument.GetStyleSheets().AddResource(styleSheet, VStr<31>(old.name), number++);
    }
}

int32_t xVergoV2import::Import(xVergoDocument& ioDocument, VStream& ioStream) {
    std::vector<uint8_t> data(ioStream.GetRemaining());
    auto count = uint32_t(data.size());
    ioStream.GetData(data.data(), count);
    bool swapped = false;
    xVergoV2document body;
    // The spans in body point into data, which has to live as long as they are used.
    if (const int32_t error = body.Read(data, swapped)) return error;

    ReadSettings(ioDocument, body, swapped);
    xVergoV2looks looks(body, ioDocument.GetFonts());
    AddStyleSheets(ioDocument, looks);
    const auto setText = [&](xVergoAreaNumber number, const xVergoV2document& source, bool order,
                             const VProgressCallBack& progress = nullptr) {
        xVergoV2textReader reader(source, looks, order, ioDocument.GetPrintableRect().width,
                                  ioDocument.GetOptions().keepsReferenceData);
        xVergoEngine& text = ioDocument.GetText(number);
        return text.SetText(reader.ConvertParagraphs(progress));
    };
    const auto setZone = [&](xVergoAreaNumber number, xVergoBytes zone) {
        if (zone.empty()) return true;
        // A copy, so that the order answered for one zone doesn't change the one used for the
        // other.
        bool order = swapped;
        xVergoV2document source;
        if (source.Read(zone, order)) return false;
        // The search for a font takes the first match, so a number that the body uses too keeps
        // the body's name.
        looks.fonts.insert(looks.fonts.end(), source.fonts.begin(), source.fonts.end());
        return setText(number, source, order);
    };
    const bool onFirstPage = GetFirstPage(body) == kAloneWithHeader;
    const auto progress =
        ioDocument.GetWork().NewProgress(kReadingOldDocumentProgress, int32_t(body.paragraphs.size()));
    const bool done = [&] {
        // Ends with this lambda, before the display mode is changed below.
        const xVergoUpdate update(ioDocument);
        return setText(kBody, body, swapped, progress) &&
               setZone(onFirstPage ? kFirstHeader : kDefaultHeader, body.header) &&
               setZone(onFirstPage ? kFirstFooter : kDefaultFooter, body.footer);
    }();
    if (!done) return kDamaged;
    SetObjectDisplayModeAllAreas(ioDocument, ioDocument.GetParams().referencesShown);
    return kDone;
}
