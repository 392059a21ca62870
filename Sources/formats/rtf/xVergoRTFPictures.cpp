/*
 * Reads pictures and shapes from RTF and decides whether they go into the text or onto the paper.
 * ReadPicture collects the data of one picture, for InsertPicture as well as for ReadShape, which
 * adds the shape's parts and calls PlacePicture. That one puts the picture into the text, keeps it
 * for the result group that follows, or has PutOnPaper queue it with a mark in the text.
 * AddPagePictures takes up the queue when the text can be measured, because FindPlace needs to
 * know where the marks lie on their pages.
 */
#include "document/xVergoGeometry.h"
#include "formats/rtf/xVergoImportRTF.h"
#include "formats/xVergoFormatData.h"
#include "formats/xVergoFormatPictures.h"
#include "formats/xVergoLineSpace.h"
#include "text/xVergoTextPictures.h"

#include <algorithm>

using namespace oldpack;

// Its data, in digits or as they are.
struct RTFPicture {
    void TakeDigits(std::string_view inText);
    std::unique_ptr<VImageData> MakePicture() const;
    int32_t GetSize(xVergoRTFPictureSize inGoal, xVergoRTFPictureSize inScale, int32_t inNatural) const;

    int32_t format = kNoPictureFormat;
    // Zero stands for a size that wasn't given; GetSize then takes 100 percent or the natural
    // size.
    std::array<int32_t, kPictureSizeCount> sizes{};
    std::vector<uint8_t> data;
    int32_t digit = -1; // waits for its second one
};

void RTFPicture::TakeDigits(std::string_view inText) {
    for (const char c : inText) {
        // The first digit of a pair may come from an earlier call, as data can be split over
        // several texts: 4 waits in the field, and f makes it 0x4F. Characters that aren't digits,
        // such as line ends, don't break up a pair.
        const int32_t value = GetHexDigit(c);
        if (value < 0) continue;
        if (digit >= 0) data.push_back(uint8_t(digit << 4 | value));
        digit = digit >= 0 ? -1 : value;
    }
}

std::unique_ptr<VImageData> RTFPicture::MakePicture() const {
    if (format == kNoPictureFormat || data.empty()) return nullptr;
    return MakeFormatPicture({reinterpret_cast<const char*>(data.data()), data.size()},
                             format == kDeviceIndependentBitmap ? kDibImage : kHostImage);
}

int32_t RTFPicture::GetSize(xVergoRTFPictureSize inGoal, xVergoRTFPictureSize inScale, int32_t inNatural) const {
    constexpr int64_t twips = 20, longest = INT16_MAX;
    const int64_t scale = sizes[inScale] > 0 ? sizes[inScale] : 100;
    const int64_t goal = sizes[inGoal] > 0 ? sizes[inGoal] : inNatural * twips;
    // A goal of 2880 at 50 percent gives 2880 * 50 / 100 / 20 = 72 points. Without a goal, a
    // picture that can't be drawn and has no natural width still gets 1.
    return int32_t(std::clamp(goal * scale / 100 / twips, int64_t(1), longest));
}

// Up to the brace that closes its group.
static RTFPicture ReadPicture(xVergoRTFScanner& ioScanner) {
    RTFPicture picture;
    for (auto kind = ioScanner.Next(); kind != xVergoRTFScanner::kClose; kind = ioScanner.Next()) {
        // Data that break off before the closing brace give no picture at all.
        if (kind == xVergoRTFScanner::kEnd) return {};
        if (kind == xVergoRTFScanner::kText) picture.TakeDigits(ioScanner.GetText());
        if (kind == xVergoRTFScanner::kOpen) {
            // SkipGroup stops before the closing brace of the inner group. Next takes it, or the
            // loop would end there as if the picture were over.
            ioScanner.SkipGroup();
            ioScanner.Next();
        }
        if (kind != xVergoRTFScanner::kWord) continue;
        const xVergoRTFWord* word = FindRTFWord(ioScanner.GetText());
        if (!word) continue;
        const int32_t number = ioScanner.HasNumber() ? ioScanner.GetNumber() : 0;
        if (word->meaning == xVergoRTFMeaning::kPictureFormat) picture.format = word->number;
        if (word->meaning == xVergoRTFMeaning::kPictureSize) picture.sizes[size_t(word->code)] = number;
        if (word->meaning == xVergoRTFMeaning::kBinary) {
            // Taken at once, before the scanner goes on: raw bytes may look like braces or
            // backslashes. Without a number, none are taken.
            const std::string_view bytes = ioScanner.TakeBytes(number);
            picture.data.insert(picture.data.end(), bytes.begin(), bytes.end());
        }
    }
    // The brace belongs to the caller, who closes the group with it.
    ioScanner.PutBackBrace();
    return picture;
}

void xVergoImportRTF::InsertPicture() {
    if (fState.destination != Destination::kText) return SkipGroup();
    // FindResult left the position just behind the word of the picture that older programs show.
    // It must be compared before ReadPicture moves the scanner.
    const bool isResult = fScanner.GetPosition() == fResult;
    const RTFPicture picture = ReadPicture(fScanner);
    auto image = picture.MakePicture();
    // The result can't be drawn, so the shape's own picture, kept by PlacePicture, takes its
    // place. The size still comes from the result's words.
    if (isResult && image && image->GetWidth() <= 0) image = std::move(fShapePicture);
    if (image) {
        xVergoPictureInfo info;
        info.width = picture.GetSize(kGoalWidth, kScaleX, image->GetWidth());
        info.height = picture.GetSize(kGoalHeight, kScaleY, image->GetHeight());
        const std::u16string block = StoreTextPicture(*image, info);
        if (!block.empty()) InsertBlock(block);
    }
}

// ---- In shapes ----

constexpr int32_t kNoneBeside = 1, kOverText = 3; // how text goes on at a picture: below it, or as if it weren't there
constexpr int32_t kLeftPages = -2;                // with whose headers a picture stands

void xVergoImportRTF::ReadShape() {
    fIsShapeShown = false;
    if (!TakesText()) return SkipGroup();
    ShapeParts parts{};
    parts[kAcross] = parts[kDown] = kFromPaper;
    parts[kBehindText] = fState.area == kBody ? 0 : -1; // those of headers lie there where nothing is said
    std::unique_ptr<VImageData> data;
    std::string_view property;
    // The loop runs over all inner groups and ends when the depth falls below that of the shape's
    // own group.
    const int32_t depth = fScanner.GetDepth();
    for (auto kind = fScanner.Next(); fScanner.GetDepth() >= depth; kind = fScanner.Next()) {
        if (kind == xVergoRTFScanner::kEnd) return;
        if (kind == xVergoRTFScanner::kText) {
            // Names and values both come as text, so each text is first taken as the value of the
            // one before it and then kept as a possible name. A part's name followed by "2" stores
            // 2; a longer value, or one that isn't a hex digit, stores 0.
            const xVergoRTFWord* part = FindRTFWord(property);
            property = fScanner.GetText();
            if (!part || part->meaning != xVergoRTFMeaning::kShapePart) continue;
            parts[size_t(part->code)] = property.size() == 1 ? std::max(GetHexDigit(property[0]), 0) : 0;
            if (parts[kAcross] != kFromPaper && part->code == kAcross && parts[kDown] == kFromPaper)
                parts[kDown] = kFromText; // it may be left out
        }
        const xVergoRTFWord* word = kind == xVergoRTFScanner::kWord ? FindRTFWord(fScanner.GetText()) : nullptr;
        if (!word) continue;
        if (word->meaning == xVergoRTFMeaning::kShapePart) parts[size_t(word->code)] = GetNumber(*word);
        if (word->meaning == xVergoRTFMeaning::kBinary) fScanner.TakeBytes(GetNumber(*word));
        // Those of a group have places within that, which is enough on the paper alone.
        const bool isOnPaper = !MovesWithText(parts);
        if (word->meaning == xVergoRTFMeaning::kShapeText || (word->meaning == xVergoRTFMeaning::kShape && !isOnPaper))
            fScanner.SkipGroup();
        // The name read last is still in property when its value opens, so only the picture given
        // as "pib" counts.
        if (word->meaning == xVergoRTFMeaning::kPicture && property == "pib")
            data = ReadPicture(fScanner).MakePicture();
    }
    fScanner.PutBackBrace();
    if (data) PlacePicture(std::move(data), parts);
}

// Where a picture for older programs follows, which is in the text. 0: there is none.
static size_t FindResult(xVergoRTFScanner inScanner) {
    using enum xVergoRTFScanner::Kind;
    // The scanner is a copy, so looking ahead doesn't move the reader. The result has to follow
    // right behind the brace that ends the shape's instructions.
    if (inScanner.Next() != kClose || inScanner.Next() != kOpen) return 0;
    const int32_t depth = inScanner.GetDepth();
    if (inScanner.Next() != kWord || inScanner.GetText() != "shprslt") return 0;
    for (auto kind = inScanner.Next(); kind != kEnd && inScanner.GetDepth() >= depth; kind = inScanner.Next()) {
        const xVergoRTFWord* word = kind == kWord ? FindRTFWord(inScanner.GetText()) : nullptr;
        if (word && word->meaning == xVergoRTFMeaning::kPicture) return inScanner.GetPosition();
    }
    return 0;
}

static int32_t GetLength(int32_t inStart, int32_t inEnd) { // in points
    // Each edge is cut to whole points before they are subtracted, as where places are computed:
    // at 20 to a point, 1439 and 2881 give 144 - 71 = 73. Edges in the wrong order give 1.
    return std::clamp(inEnd / kTwips - inStart / kTwips, 1, INT16_MAX);
}

// Whether a picture stands at its paragraph of the body, without text beside it, and not elsewhere on the page.
bool xVergoImportRTF::StandsAlone(const ShapeParts& inParts, const xVergoDocParams& inPage) const {
    constexpr int32_t far = 200;
    const bool isKnown = inParts[kDown] == kFromText || !Text().HasText(); // where the paragraph is
    const bool isApart = inParts[kWrapping] == kOverText || (!inParts[kWrapping] && inParts[kBehindText] > 0);
    if (fState.area != kBody || isApart || !isKnown) return false;
    // A place on the paper gets here only while no text came before, so the paragraph is taken to
    // begin at the top margin.
    const int32_t textTop = inParts[kDown] == kFromPaper ? inPage.topMargin : 0;
    const int32_t top = inParts[kShapeTop] / kTwips - textTop, bottom = inParts[kShapeBottom] / kTwips - textTop;
    // From -30 to 20 the sum is -10, so more than half lies above the paragraph; from -10 to 40 it
    // is 30, which passes.
    if (top >= far || top + bottom <= 0) return false; // below, or more than half above

    const xVergoProperties& text = Text().format.properties;
    const int32_t width = GetLength(inParts[kShapeLeft], inParts[kShapeRight]), height = bottom - top;
    const int32_t room = inPage.GetTextWidth(false), indent = text.GetProperty(PROP_LEFT_INDENT);
    // A little too wide is allowed, but the height must leave some of the page: with room for 500,
    // width and indent may reach 550, and of a text height of 700 the picture may take 630.
    const bool fits = (width + indent) * 10 <= room * 11 && height * 10 <= inPage.GetTextHeight(0) * 9;
    // Anything no taller than a line is left out. Where text may stand beside it, the picture has
    // to fill nine tenths of the width, 450 of 500.
    return fits && height > GetUsualLineHeight(text) && (inParts[kWrapping] == kNoneBeside || width * 10 >= room * 9);
}

// On the paper, or in the text that it moves with. There, some would lie under other words or push them away, and those
// that can't be drawn would leave a hole where text stands beside them.
void xVergoImportRTF::PlacePicture(std::unique_ptr<VImageData> inPicture, const ShapeParts& inParts) {
    const int32_t width = GetLength(inParts[kShapeLeft], inParts[kShapeRight]);
    const int32_t height = GetLength(inParts[kShapeTop], inParts[kShapeBottom]);
    const auto area = xVergoAreaNumber(fState.area);
    const xVergoDocParams page = GetPage();

    constexpr int32_t tall = 150;
    const bool isOver = inParts[kWrapping] == kOverText, isTall = height > tall;
    const bool isSeen = inPicture->GetWidth() > 0;
    // Photos are known by their position in the source, the same number that AddPagePictures gives
    // back when it wants them in the text.
    const bool isInText = isSeen ? fSettings.IsPhotoInText(fScanner.GetPosition()) : StandsAlone(inParts, page);
    const bool isBehind = inParts[kBehindText] > 0 && !isInText;
    // Only when a whole document is read do pictures behind the text, and those that can't be
    // drawn and don't stand alone, go to the paper.
    const bool isAside = fSettings.isWholeDocument && (isBehind || !(isSeen || isInText));
    if (MovesWithText(inParts) && !isAside && !(IsHeader(area) && (isOver || isTall))) {
        const bool fillsPage = width >= page.GetTextWidth(true) && height >= page.GetTextHeight(0);
        // These are dropped, and fIsShapeShown stays false.
        if (isBehind || (isOver && fillsPage) || (isTall && area != kBody)) return;
        const std::u16string block = StoreTextPicture(*inPicture, {.width = width, .height = height});
        if (!block.empty()) InsertBlock(block);
        fIsShapeShown = true;
        return;
    }

    // A photo behind the text of the body waits in fShapePicture if a result group follows, and
    // InsertPicture decides which of the two is used. Zero means there is none, and the picture
    // goes to the paper.
    fResult = MovesWithText(inParts) && isBehind && isSeen && !IsHeader(area) && !isTall ? FindResult(fScanner) : 0;
    if (fResult) {
        fShapePicture = std::move(inPicture);
        return;
    }
    xVergoPictureInPage place{.width = width, .height = height};
    // For a photo, the -1 that headers start with counts as behind, too. One that can't be drawn
    // goes behind only if text passes over it.
    place.behind = isBehind || (isSeen ? inParts[kBehindText] != 0 : isOver);
    PutOnPaper(std::move(inPicture), inParts, place, page);
}

void xVergoImportRTF::PutOnPaper(std::unique_ptr<VImageData> inPicture, const ShapeParts& inParts,
                                 xVergoPictureInPage inPlace, const xVergoDocParams& inPage) {
    const auto area = xVergoAreaNumber(fState.area);
    const bool isOnFirstPage = area == kFirstHeader || area == kFirstFooter;
    // Without a special first page, its header isn't shown, and neither are the pictures in it.
    if (isOnFirstPage && !inPage.firstPageSpecial) return;
    if (area == kLeftHeader || area == kLeftFooter) inPlace.pageCode = kLeftPages;
    if (isOnFirstPage) inPlace.pageCode = 0;
    inPlace.left = inParts[kShapeLeft] / kTwips;
    inPlace.top = inParts[kShapeTop] / kTwips;
    // Places given from the text count from the cell within a table, so the cell's own place is
    // added.
    if (IsInTable() && inParts[kAcross] >= kFromText) inPlace.left += fRows.GetCellLeft(inPage.GetTextWidth(false));
    if (IsInTable() && inParts[kDown] >= kFromText)
        inPlace.top -= fRows.GetCellTop(); // all cells begin at the top of their row
    // The number of marks is taken before the next line adds one, so it is the index of that new
    // mark. In the other order, FindPlace would look up the wrong one.
    fPagePictures.push_back(
        {inPlace, std::move(inPicture), area, Text().GetMarks().size(), inParts, fScanner.GetPosition()});
    MovesWithText(inParts) ? Text().MarkParagraph() : Text().Mark();
    fIsShapeShown = true;
}

static xVergoCoveredText FindCoveredText(xVergoDocument& ioDocument, const xVergoPictureInPage& inPicture) {
    constexpr int32_t enough = 20; // pages that have the same header
    // Negative codes stand for several pages, so the search begins at the first page and skips
    // those without the picture. At most 20 pages are looked at, and their words are added up.
    const int32_t first = std::max(inPicture.pageCode, 0);
    const int32_t end = std::min(ioDocument.GetPages().GetPageCount(), first + enough);
    const VRect place{inPicture.left, inPicture.top, inPicture.width, inPicture.height};
    xVergoCoveredText all;
    for (int32_t page = first; page < end; page++) {
        if (!inPicture.IsOnPage(ioDocument.GetParams(), page)) continue;
        const xVergoCoveredText text = FindCoveredText(ioDocument, place, page);
        all.words += text.words;
        all.isHidden |= text.isHidden;
    }
    return all;
}

xVergoPictureInPage xVergoImportRTF::FindPlace(xVergoDocument& ioDocument, const PagePicture& inPicture) const {
    xVergoPictureInPage place = inPicture.place;
    const bool isInBody = inPicture.area == kBody, staysOnPaper = isInBody && MovesWithText(inPicture.parts);
    // Moves the start by from and cuts off what lies before zero: -10 with a size of 50 becomes 0
    // with 40. What moves with the body's text is also pushed back onto the paper: at 580 with a
    // size of 100 on a paper of 612, it starts at 512.
    const auto move = [=](int32_t& start, int32_t& size, int32_t from, int32_t paper) {
        const int32_t end = std::clamp(start + size + from, 0, INT16_MAX);
        start = std::clamp(start + from, 0, INT16_MAX);
        size = std::max(end - start, 1);
        if (staysOnPaper) start = std::clamp(paper - size, 0, start);
    };
    // The mark counts within the text of its own area, so that area has to be current before the
    // spot is looked up. AddPagePictures goes back to the body when all places are found.
    ioDocument.SetCurrentArea(inPicture.area);
    const size_t mark = fTexts[size_t(inPicture.area)].GetMarks()[inPicture.mark];
    const xVergoLineSpot spot = LocateOnPage(ioDocument, int32_t(mark), place.pageCode == kLeftPages);
    const xVergoDocParams& page = ioDocument.GetParams();
    const int32_t across = inPicture.parts[kAcross], down = inPicture.parts[kDown];
    move(place.left, place.width,
         across == kFromPaper    ? 0
         : across == kFromMargin ? page.GetPageLeftMargin(spot.page)
                                 : int32_t(spot.left),
         page.paperRect.width);
    move(place.top, place.height,
         down == kFromPaper                ? 0
         : down == kFromMargin && isInBody ? page.GetTopMargin(spot.page)
                                           : spot.top,
         page.paperRect.height);
    // Set before the covered text is looked for below, which depends on the page.
    if (isInBody) place.pageCode = spot.page;
    const bool hasRoomBeside = inPicture.data->GetWidth() <= 0 && place.width < page.GetTextWidth(true);
    const bool mayGiveWay = inPicture.parts[kWrapping] != kOverText && !hasRoomBeside; // else text makes room for it
    place.behind = place.behind || (mayGiveWay && FindCoveredText(ioDocument, place).isHidden);
    return place;
}

// Photos that text flows around lie on the paper here, unless fewer words lie on photos when they are in the text. That
// is tried.
std::optional<xVergoImportRTF::PhotosInText> xVergoImportRTF::AddPagePictures(xVergoDocument& ioDocument) const {
    if (fPagePictures.empty()) return {};
    const xVergoUndoPause pause(ioDocument.GetUndo());
    // Places are read from the layout, so it has to be up to date before the first FindPlace.
    ioDocument.UpdateMeasuring();
    std::vector<xVergoPictureInPage> places;
    PhotosInText photos;
    for (const PagePicture& picture : fPagePictures) {
        // Done before pictures that can't be drawn are passed over, so that places keeps the same
        // indices as the queue.
        places.push_back(FindPlace(ioDocument, picture));
        if (picture.data->GetWidth() <= 0) continue;
        // Word says of those that text flows around that they are behind it, too. In headers, LibreOffice means it.
        const int32_t wrapping = picture.parts[kWrapping];
        const bool flowsAround = wrapping && wrapping != kOverText && MovesWithText(picture.parts);
        const xVergoCoveredText text = FindCoveredText(ioDocument, places.back());
        photos.wordsOtherwise += text.words;
        if (flowsAround && picture.area == kBody && text.isHidden) photos.sources.push_back(picture.source);
    }
    ioDocument.SelectBodyArea();
    const auto& tried = fSettings.photosInText;
    // On the first try nothing is added yet if some photos hide text: their sources are returned,
    // with the words that lie under photos now, so that they can be tried in the text.
    if (!tried && !photos.sources.empty()) return photos;
    // The try has to leave fewer words covered: after 40 words, 39 will do and 40 won't. Otherwise
    // the empty answer asks for none in the text, and with that as the setting both tests let the
    // pictures be added.
    if (tried && !tried->sources.empty() && photos.wordsOtherwise >= tried->wordsOtherwise) return PhotosInText();
    for (size_t i = 0; i < places.size(); i++)
        ioDocument.GetPicturesInPage().AddPicture(*fPagePictures[i].data, places[i]);
    return {};
}
