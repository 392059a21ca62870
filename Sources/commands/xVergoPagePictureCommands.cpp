// Pictures that stand on pages, by their number from 1, and pages as pictures. Lengths are in the document's unit.
#include "commands/xVergoCommandResults.h"
#include "commands/xVergoCommands.h"

#include "document/xVergoEditing.h"
#include "document/xVergoPageDrawing.h"
#include "graphics/VPicture.h"
#include "host/VEngine.h"
#include "text/xVergoTextPictures.h"

using namespace oldpack;

// Where a picture goes, for host programs, in place of the number of a page. Those from -3 to -1 have the older meaning
// that documents may still hold, and stand for the first page and before when they are read.
enum : int32_t { kIntoText = 0, kPageOfCaret = -4, kCodeOffset = -10 };

static bool IsOldCode(int32_t inPage) { return inPage >= -3 && inPage <= -1; }
// The present codes are -11 and -12. Taking kCodeOffset away gives the -1 and -2 that a picture
// stores.
static bool IsCode(int32_t inPage) { return inPage == kCodeOffset - 1 || inPage == kCodeOffset - 2; }

// A page by the number that it shows; -1 for none.
static int32_t FindPage(const xVergoDocument& inDocument, int32_t inNumber) {
    // The difference is taken in 64 bits, so an extreme number from the caller cannot overflow.
    // With a first page number of 5 and three pages, 5 gives 0, 7 gives 2, and both 4 and 8 give
    // -1.
    const int64_t page = int64_t(inNumber) - inDocument.GetParams().firstPageNumber;
    return page >= 0 && page < inDocument.GetPages().GetPageCount() ? int32_t(page) : -1;
}

static const xVergoPictureInPage* FindPicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    // Callers count from 1 and the list from 0. The pointer refers to the list's own entry, and
    // null means that the number is out of range.
    const int32_t number = inCall.GetLong(1);
    return number >= 1 && number <= pictures.GetCount() ? &pictures.GetPicture(number - 1) : nullptr;
}

// ---- Inserting ----

static int32_t InsertIntoText(xVergoDocument& ioDocument, const VImageData& inPicture) {
    const std::u16string text = StoreTextPicture(inPicture);
    // No returns are added around the picture, so unlike InsertPicture this leaves it within the
    // line. A failure to store it is reported with the same code as a missing page.
    if (text.empty()) return kNoPageForPicture;
    return InsertCharacters(ioDocument, text);
}

static int32_t InsertPagePicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const std::unique_ptr<VImageData> picture = inCall.GetPicture(1);
    if (!picture) return kPictureMissing;
    const int32_t where = inCall.GetLong(2);
    // Decided before the placement is read, so the remaining parameters have no effect for a
    // picture in the text.
    if (where == kIntoText) return InsertIntoText(ioDocument, *picture);

    xVergoPictureInPage placement;
    // Codes are tried before page numbers, so a page that shows one of these numbers cannot be
    // reached by it. Of the old codes, -3 and -2 both become -2 and -1 stays; of the present ones,
    // -11 becomes -1 and -12 becomes -2. What is left must be the number of an existing page.
    if (where == kPageOfCaret)
        placement.pageCode = GetCaretPosition(ioDocument).page;
    else if (IsOldCode(where))
        placement.pageCode = std::max(where, -2); // left pages have had two codes
    else if (IsCode(where))
        placement.pageCode = where - kCodeOffset;
    else if (placement.pageCode = FindPage(ioDocument, where); placement.pageCode < 0)
        return kNoPageForPicture;

    const xVergoDocParams& params = ioDocument.GetParams();
    placement.left = params.ConvertToPoints(inCall.GetReal(3));
    placement.top = params.ConvertToPoints(inCall.GetReal(4));
    // Only the top left corner has to lie on the paper, with the right and bottom edges excluded.
    // The size of the picture plays no part in this check.
    if (placement.left < 0 || placement.left >= params.paperRect.width || placement.top < 0 ||
        placement.top >= params.paperRect.height)
        return kOutsidePage;
    placement.behind = inCall.GetFlag(5);
    placement.notOnFirstPage = inCall.GetFlag(6);
    return ioDocument.GetPicturesInPage().AddPicture(*picture, placement);
}

// ---- Their places ----

static int32_t GetPagePicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoPictureInPage* picture = FindPicture(inCall, ioDocument);
    if (!picture) return kNoSuchPagePicture;
    const xVergoDocParams& params = ioDocument.GetParams();
    // A negative pageCode has two meanings, and oldCodes tells them apart. Old ones are shown as
    // page numbers: -1 with a first page number of 1 gives 0. The others get the offset, so -2
    // gives -12, which SetPagePicture takes back as the same code.
    const bool isNumber = picture->oldCodes || picture->pageCode >= 0;
    inCall.SetLong(2, picture->pageCode + (isNumber ? params.firstPageNumber : int32_t(kCodeOffset)));
    inCall.SetInteger(3, picture->behind);
    // The -1 says that the flag doesn't apply. Passed on to SetPagePicture, it means "leave it",
    // so what is read here can be written back.
    inCall.SetInteger(4, picture->oldCodes ? picture->notOnFirstPage : -1);
    // Parameters 5 to 10 follow the order of the list. The first four are the ones that
    // SetPagePicture takes in the same places.
    int32_t parameter = 5;
    for (const int32_t length :
         {picture->left, picture->top, picture->width, picture->height, picture->naturalWidth, picture->naturalHeight})
        inCall.SetReal(parameter++, params.FromPoints(length));
    return kDone;
}

static void SetPage(const xVergoCall& inCall, xVergoDocument& ioDocument, xVergoPictureInPage& ioPicture) {
    // Here 0 means the page of the caret, where InsertPagePicture takes it to mean the text. A
    // number that no page shows leaves the picture where it is, without an error.
    const int32_t where = inCall.GetLong(2);
    if (IsOldCode(where) || IsCode(where)) {
        // The flag has to change together with the code: -2 is stored as -2 with oldCodes set, and
        // -12 is stored as -2 without it.
        ioPicture.oldCodes = IsOldCode(where);
        ioPicture.pageCode = ioPicture.oldCodes ? where : where - kCodeOffset;
    } else if (where == 0)
        ioPicture.pageCode = GetCaretPosition(ioDocument).page;
    else if (const int32_t page = FindPage(ioDocument, where); page >= 0)
        ioPicture.pageCode = page;
}

// What is negative stays. So does what would leave the paper; everything else is set all the same.
static int32_t SetPagePicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    const xVergoPictureInPage* before = FindPicture(inCall, ioDocument);
    if (!before) return kNoSuchPagePicture;
    // All changes go into a copy, and the list learns of them only through ChangePicture at the
    // end.
    xVergoPictureInPage picture = *before;
    SetPage(inCall, ioDocument, picture);
    if (inCall.GetInteger(3) >= 0) picture.behind = inCall.GetFlag(3);
    if (inCall.GetInteger(4) >= 0) picture.notOnFirstPage = inCall.GetFlag(4);

    int32_t result = kDone;
    const xVergoDocParams& params = ioDocument.GetParams();
    // The order of the four calls below matters. The room for width and height is measured from
    // left and top, which must have their new values by then. If several lengths are refused, the
    // code of the last one is returned.
    const auto set = [&](int32_t parameter, int32_t& length, int32_t start, int32_t paper, int32_t error) {
        const int32_t points = params.ConvertToPoints(inCall.GetReal(parameter));
        if (points < 0) return;
        // A length may just reach the edge: on paper 600 wide with left at 200, a width of 400 is
        // set and 401 is refused. The 64 bits keep the difference from overflowing.
        if (points > int64_t(paper) - start)
            result = error;
        else
            length = points;
    };
    set(5, picture.left, 0, params.paperRect.width, kOutsidePage);
    set(6, picture.top, 0, params.paperRect.height, kOutsidePage);
    set(7, picture.width, picture.left, params.paperRect.width, kPictureTooLarge);
    set(8, picture.height, picture.top, params.paperRect.height, kPictureTooLarge);
    // Reached even when a length was refused, so an error code does not mean that nothing has
    // changed.
    ioDocument.GetPicturesInPage().ChangePicture(inCall.GetLong(1) - 1, picture);
    return result;
}

static int32_t DeletePagePicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // FindPicture serves only as the range check here. After it, the number less 1 is a valid
    // index.
    if (!FindPicture(inCall, ioDocument)) return kNoSuchPagePicture;
    ioDocument.GetPicturesInPage().RemovePicture(inCall.GetLong(1) - 1);
    return kDone;
}

static int32_t SelectPagePicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    if (!FindPicture(inCall, ioDocument)) return kNoSuchPagePicture;
    ioDocument.GetPicturesInPage().Select(inCall.GetLong(1) - 1);
    return kDone;
}

// ---- Pictures for the host ----

static int32_t AnswerPicture(const xVergoCall& inCall, std::unique_ptr<VValue> inPicture, int32_t inError) {
    // Null both for a missing value and for one that is not a picture. The value belongs to this
    // function and is gone when it returns, so the host picture has to be made before that.
    auto* picture = dynamic_cast<VImageData*>(inPicture.get());
    const QoPicture answer = picture ? gEngine->MakeHostPicture(*picture) : 0;
    // The answer is given in each case, so the caller gets 0 along with the error.
    inCall.AnswerLong(answer);
    return answer ? int32_t(kDone) : inError;
}

// The one on a page, or else the one in the text, whose number is 0.
static int32_t GetSelectedPicture(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    // Read even when nothing is selected on a page, because the number for the text picture is
    // derived from it, too.
    const int32_t selected = pictures.GetSelection();
    const int32_t result =
        AnswerPicture(inCall,
                      pictures.HasSelection() ? pictures.ReadPictureData(pictures.GetPicture(selected))
                                              : GetSelectedTextPicture(ioDocument.GetEngine()),
                      kNoPicture);
    // A selected picture at index 0 gives 1. The 0 for the text picture relies on GetSelection
    // being -1 without a selection. After an error the parameter is left alone.
    if (!result) inCall.SetLong(1, selected + 1);
    return result;
}

static int32_t GetPageImage(const xVergoCall& inCall, xVergoDocument& ioDocument) {
    // 0 stands for the first page whatever number that page shows; other numbers go through
    // FindPage.
    const int32_t number = inCall.GetLong(1), page = number == 0 ? 0 : FindPage(ioDocument, number);
    if (page < 0) return kNoSuchPage;
    return AnswerPicture(inCall, MakePagePicture(ioDocument, page), kNoMemory);
}

static constexpr xVergoCommand kPagePictureRows[] = {
    {119, "", xVergoCommand::kArea, InsertPagePicture},   {121, "-liirrrrrr", xVergoCommand::kArea, GetPagePicture},
    {122, "", xVergoCommand::kArea, SetPagePicture},      {123, "", xVergoCommand::kArea, DeletePagePicture},
    {124, "", xVergoCommand::kArea, SelectPagePicture},   {136, "=l", xVergoCommand::kArea, GetPageImage},
    {165, "L", xVergoCommand::kArea, GetSelectedPicture},
};
constinit const std::span<const xVergoCommand> kPagePictureCommands(kPagePictureRows);
