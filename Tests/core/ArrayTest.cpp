/*
 * Exercises the typed arrays: editing, sorting, searching, conversion, ownership of elements and
 * the stored form. Indices are 1-based, with 0 for no current element and -1 for a search without
 * result. Longs and Texts build the samples, Read turns a text array into plain strings for
 * comparison, and Stored returns the bytes that an array saves. Much of the checking concerns
 * input at the edges, such as indices outside the array, elements without an object and stored
 * counts that are too large.
 */
#include "core/VArrays.h"
#include "core/VMemoryStreams.h"
#include "core/VScalars.h"

#include <gmock/gmock.h>

#include <cmath>

using namespace oldpack;
using testing::ElementsAre;

namespace {

VArrayLong Longs(std::initializer_list<int32_t> inValues) {
    VArrayLong array;
    array.FromLongs(inValues.begin(), int32_t(inValues.size()));
    return array;
}

// "-" stands for an element without a text.
VArrayString Texts(std::initializer_list<const char*> inTexts) {
    VArrayString array(int32_t(inTexts.size()));
    int32_t index = 0;
    // The index advances for "-" too, so that element is skipped and stays null, while "" gives an
    // element with an empty text.
    for (const char* text : inTexts)
        if (index++; *text != '-') array.FromString(VStr<80>(text), index);
    return array;
}

std::vector<std::string> Read(const VArrayString& inArray) {
    std::vector<std::string> texts;
    for (const auto& text : inArray.GetElements()) texts.push_back(text ? text->ToUTF8() : "-");
    return texts;
}

// A value that can't be ordered or compared, to fill image arrays; the number tells whether a
// clone carries the same content.
struct Picture : VValueSingle {
    explicit Picture(int32_t inNumber) : number(inNumber) {}
    std::unique_ptr<VValue> Clone() const override { return std::make_unique<Picture>(number); }
    bool IsSortable() const override { return false; }
    int32_t GetValueKind() const override { return kImageValue; }
    int32_t CompareTo(const VValue&, int32_t = 0, int32_t = -1) const override { return kNotComparable; }
    int32_t number;
};

} // namespace

TEST(Arrays, InsertAndDeleteElements) {
    VArrayLong array = Longs({10, 20, 30});
    // An index past the end is brought back to the last element, here 3.
    array.SetCurrent(5);
    EXPECT_EQ(array.GetCurrent(), 3);
    array.Delete(2, 1);
    EXPECT_EQ(array.GetCurrent(), 2);
    array.Insert(2, 2);
    EXPECT_THAT(array.GetElements(), ElementsAre(10, 0, 0, 30));
    array.Insert(9, 1);
    // A count that is too large deletes up to the end, and a start past the end deletes nothing.
    array.Delete(4, 100);
    array.Delete(7, 1);
    EXPECT_THAT(array.GetElements(), ElementsAre(10, 0, 0));
    array.SetCount(-5);
    EXPECT_EQ(array.GetCount(), 0);
    array.SetCurrent(-2);
    EXPECT_EQ(array.GetCurrent(), 0);
}

TEST(Arrays, SortAndKeepTheirCurrentElement) {
    VArrayLong array = Longs({3, 1, 2});
    // The current index follows its element: the 1 moves from place 2 to place 3.
    array.SetCurrent(2);
    array.Sort(true);
    EXPECT_THAT(array.GetElements(), ElementsAre(3, 2, 1));
    EXPECT_EQ(array.GetCurrent(), 3);
    array.SetSorted(true);
    // Setting the sorted flag has already put the array in ascending order, so place 3 holds the 3
    // and not the 1.
    array.Delete(3, 1);
    EXPECT_THAT(array.GetElements(), ElementsAre(1, 2));
    array.SetCurrent(1);
    // In a sorted array an appended element goes to its place in the order, and the returned index
    // says where.
    EXPECT_EQ(array.AppendLong(0), 1);
    EXPECT_EQ(array.GetCurrent(), 1);
    // Writing an element sorts anew as well: 0, 1, 2 becomes 9, 1, 2 and then 1, 2, 9.
    array.SetLong(9, 1);
    EXPECT_THAT(array.GetElements(), ElementsAre(1, 2, 9));
    array.Reverse();
    EXPECT_THAT(array.GetElements(), ElementsAre(9, 2, 1));
}

TEST(Arrays, SortLargeOnesAsTheStandardLibraryDoes) {
    VArrayLong array;
    // The remainders take 101 different values, each 9 or 10 times, so the sort has to cope with
    // many duplicates.
    for (int32_t i = 0; i < 1000; i++) array.AppendLong(i * 7919 % 101);
    std::vector<int32_t> expected = array.GetElements();
    std::ranges::sort(expected);
    array.Sort();
    EXPECT_EQ(array.GetElements(), expected);
}

TEST(Arrays, FollowEachOtherWhenSynchronised) {
    VArrayLong numbers = Longs({3, 1, 2, 1});
    VArrayString names = Texts({"three", "one", "-", "uno"});
    VArrayBoolean flags(4);
    flags.SetBoolean(true, 3);
    // The arrays form a chain, numbers to names to flags, so sorting the first must reorder the
    // third through the second.
    names.SynchronizeWith(&numbers);
    flags.SynchronizeWith(&names);
    numbers.Sort();
    // Equal numbers keep their order: "one" stays before "uno".
    EXPECT_THAT(Read(names), ElementsAre("one", "uno", "-", "three"));
    EXPECT_TRUE(flags.GetBoolean(3));

    EXPECT_EQ(numbers.AppendLong(0, true), 5);
    EXPECT_EQ(names.GetCount(), 5);
    EXPECT_EQ(flags.GetCount(), 5);
    // With one array of the chain shorter, sorting is refused as a whole and the appended 0 stays
    // last.
    flags.SetCount(4);
    numbers.Sort();
    EXPECT_EQ(numbers.GetLong(5), 0) << "counts differ";

    // Once the short array has left the chain, numbers and names sort together again, and the new
    // null text comes first with the 0.
    flags.SynchronizeWith(nullptr);
    numbers.Sort();
    EXPECT_THAT(Read(names), ElementsAre("-", "one", "uno", "-", "three"));
    names.SynchronizeWith(nullptr);
    numbers.Sort(true);
    EXPECT_EQ(Read(names)[1], "one");
}

TEST(Arrays, ConvertWhatIsReadAndWritten) {
    VArrayWord words(1);
    // A word keeps the low 16 bits: 70000 - 65536 = 4464. Reals lose their fraction towards zero
    // instead.
    words.FromLong(70000, 1);
    EXPECT_EQ(words.GetLong(1), 4464);
    words.FromReal(-2.7, 1);
    EXPECT_EQ(words.GetLong(1), -2);
    // Reading outside the array gives 0, and writing there neither fails nor adds an element.
    EXPECT_EQ(words.GetLong(2), 0);
    words.FromLong(1, 2);
    EXPECT_EQ(words.GetCount(), 1);
    EXPECT_EQ(words.GetMax(), -2);
    EXPECT_EQ(VArrayWord().GetMax(), INT16_MIN);

    EXPECT_EQ(Longs({65537}).GetWord(1), 1);

    VArrayReal reals(1);
    // A real too large for a long is limited to the largest long, unlike the wrapping between
    // whole numbers above.
    reals.FromReal(1.0e12, 1);
    EXPECT_EQ(reals.GetLong(1), INT32_MAX);

    VArrayString texts = Texts({"3.9", "-"});
    // A text is read as a whole number even when a real is asked for, so "3.9" gives 3.
    EXPECT_EQ(texts.GetReal(1), 3);
    EXPECT_EQ(texts.GetLong(2), 0);
    VStr<20> text("x");
    // An element without a text empties the target, so the earlier "x" must not survive.
    texts.GetString(text, nullptr, 2);
    EXPECT_TRUE(text.IsEmpty());
    texts.SetCurrent(1);
    VLong number(0);
    texts.CopyTo(number);
    EXPECT_EQ(number.GetLong(), 3);

    VArrayDate dates(1);
    dates.FromDate({1, 2, 2003}, 1);
    VDate date;
    dates.CopyTo(date, 1);
    EXPECT_EQ(date.GetDate(), (VDateRecord{1, 2, 2003}));
}

TEST(Arrays, OwnTheirObjects) {
    VArrayString texts = Texts({"a", "b"});
    VArrayString copy(texts);
    EXPECT_EQ(copy.GetCurrent(), 2);
    // Copies are deep: a change to the copy's text must not show in the source.
    copy.GetStringRef(1)->AppendUniChar('!');
    EXPECT_THAT(Read(texts), ElementsAre("a", "b"));
    texts.Assign(copy);
    texts.Assign(texts);
    EXPECT_THAT(Read(texts), ElementsAre("a!", "b"));
    EXPECT_NE(texts.GetStringRef(1), copy.GetStringRef(1));

    EXPECT_EQ(texts.AdoptString(std::make_unique<VStr<3>>("abc")), 3);
    // Place 17 doesn't exist, so the array stays at three elements.
    texts.SetStringAt(std::make_unique<VText>(), 17);
    // The adopted element had room for three characters, yet the whole text must come back.
    texts.FromString(VStr<80>("longer than three"), 3);
    EXPECT_EQ(Read(texts)[2], "longer than three");

    UniChar buffer[5];
    // This string works on a buffer that it doesn't own. Copying the array must copy the
    // characters, or the later write to the buffer would show in the copy.
    auto borrowed = std::make_unique<VStrInMem>(buffer, 3, true);
    borrowed->FromLong(12);
    texts.SetStringAt(std::move(borrowed), 1);
    const VArrayString safe(texts);
    buffer[1] = 'X';
    EXPECT_EQ(Read(safe)[0], "12");

    VArrayImage images(2);
    images.FromValue(Picture(5), 1);
    images.FromValue(Picture(6), 2);
    // A value that isn't an image leaves the element null, in place of the picture that was there.
    images.FromValue(VReal(1), 2);
    const VArrayImage album(images);
    images.Delete(1, 1);
    EXPECT_EQ(static_cast<Picture*>(album.GetImageRef(1))->number, 5);
    EXPECT_EQ(album.GetImageRef(2), nullptr);
    EXPECT_EQ(images.FindValue(Picture(5)), -1);
}

TEST(Arrays, FindTheFirstElementThatMeetsTheMode) {
    // With numbers, mode 0 looks for an equal element, positive modes for a smaller one and
    // negative modes for a larger one; from 2 and -2 on, an equal one will do as well. For 5 from
    // place 1, mode 1 passes 5, 9 and 9 and stops at the 3 in place 4. A start outside the array
    // finds nothing.
    const VArrayLong numbers = Longs({5, 9, 9, 3});
    const struct {
        int32_t value, start;
        bool forward;
        int32_t mode, found;
    } kSearches[] = {
        {9, 4, false, 0, 3}, {5, 1, true, 1, 4},  {9, 2, true, -1, -1},        {9, 1, true, 7, 1},  {5, 2, true, -2, 2},
        {4, 1, true, 2, 4},  {9, 5, true, 0, -1}, {9, 0, true, INT32_MIN, -1}, {7, 1, true, 0, -1},
    };
    for (const auto& search : kSearches)
        EXPECT_EQ(numbers.Find(search.value, search.start, search.forward, search.mode), search.found)
            << search.value << " from " << search.start << " by " << search.mode;

    const VArrayString texts = Texts({"b", "-", "a"});
    // Texts use the signs the other way round: mode 1 finds "b", which is larger than "A", and
    // mode -1 finds the null element, which ranks below any text. Mode 0 ignores case and finds
    // "a".
    const int32_t found[] = {2, 2, 3, 1, 1}; // modes -2 to 2
    for (int32_t mode = -2; mode <= 2; mode++) EXPECT_EQ(texts.Find(VStr<9>("A"), 1, true, mode), found[mode + 2]);
    EXPECT_EQ(texts.Find(VStr<9>("x"), 2, true, INT32_MIN), 2);

    VArrayReal reals(2);
    // NaN must not pass for equal to 0, so the search goes on to the second element.
    reals.FromReal(std::nan(""), 1);
    EXPECT_EQ(reals.Find(0), 2);
}

TEST(Arrays, FindInSortedOnesWhateverWasChangedMeanwhile) {
    VArrayString texts = Texts({"d", "b", "a", "c"});
    texts.SetSorted(true);
    EXPECT_EQ(texts.Find(VStr<9>("c")), 3);
    texts.AppendLong(0); // a number in a new element doesn't sort anew
    EXPECT_THAT(Read(texts), ElementsAre("a", "b", "c", "d", "0"));
    // The "0" stands last although it belongs first, so a search that relied on the sorted flag
    // alone would miss it.
    EXPECT_EQ(texts.Find(VStr<9>("0")), 5);
    // Appending a text restores the order 0, a, b, bb, c, d, which makes the new index 4.
    EXPECT_EQ(texts.AppendString(VStr<9>("bb")), 4);
    EXPECT_EQ(texts.Find(VStr<9>("nothing")), -1);
}

static std::string Stored(const VArrayValue& inArray, intptr_t inTag = 0) {
    VBlockID block = 0;
    EXPECT_EQ(inArray.SaveToHandle(block, inTag), VE_OK);
    // The bytes are copied within this statement because the temporary lock ends with it.
    const std::string bytes(reinterpret_cast<char*>(VBlockLock(block).Data()), gMemory->GetHandleSize(block));
    gMemory->DisposeHandle(block);
    return bytes;
}

TEST(Arrays, AreStoredAndReadBack) {
    VArrayBoolean flags(20);
    flags.SetBoolean(true, 12);
    EXPECT_EQ(flags.Find(true), 12);
    // A big-endian count of four bytes comes first, then eight flags to a byte, lowest bit first.
    // Flag 12 is bit 3 of the second byte, hence 0x08, and 20 flags need three bytes.
    EXPECT_EQ(Stored(flags), std::string("\0\0\0\x14\0\x08\0", 7));
    EXPECT_EQ(Stored(Longs({1, -2}), VValue::kTag), std::string("\0\0\0\x66\0\0\0\x02\0\0\0\1\xFF\xFF\xFF\xFE", 16));
    VArrayDate dates(1);
    dates.FromDate({1, 2, 2003}, 1);
    EXPECT_EQ(Stored(dates), std::string("\0\0\0\1\0\1\0\2\x07\xD3", 10));

    const VArrayString texts = Texts({"a", "-", "", "long enough"});
    const std::string stored = Stored(texts, VValue::kTag);
    EXPECT_EQ(stored.substr(0, 12), std::string("\0\0\0\x6B\0\0\0\4\0\0\0\2", 12));
    // A null element is written with the mark NULL, so that it can be told from an empty text on
    // reading.
    EXPECT_NE(stored.find("NULL"), std::string::npos);

    // Saving again must give identical bytes, which also catches what a comparison of elements
    // might overlook.
    const auto readBack = [](VArrayValue& ioArray, const std::string& inBytes) {
        EXPECT_EQ(ioArray.LoadFromMemory(inBytes.data(), uint32_t(inBytes.size())), VE_OK);
        return Stored(ioArray) == inBytes;
    };
    VArrayBoolean readFlags;
    VArrayDate readDates;
    VArrayString readTexts;
    VArrayReal reals(3), readReals;
    reals.FromReal(-0.1, 2);
    EXPECT_TRUE(readBack(readFlags, Stored(flags)));
    EXPECT_TRUE(readBack(readDates, Stored(dates)));
    EXPECT_TRUE(readBack(readReals, Stored(reals)));
    EXPECT_TRUE(readBack(readTexts, Stored(texts)));
    EXPECT_EQ(Read(readTexts), Read(texts));
}

TEST(Arrays, RefuseCountsThatTheDataCannotHold) {
    // In order: a huge count with four bytes of data, a count of -1, two elements with one byte of
    // data, and no count at all. Lengths are given because the strings contain zero bytes.
    const std::string counts[] = {{"\x7F\xFF\xFF\xFF\0\0\0\0", 8}, {"\xFF\xFF\xFF\xFF", 4}, {"\0\0\0\x02\0", 5}, ""};
    for (const std::string& bytes : counts) {
        VArrayBoolean flags(1);
        VArrayLong numbers(1);
        VArrayDate dates(1);
        VArrayString texts(1);
        for (VArrayValue* array : std::initializer_list<VArrayValue*>{&flags, &numbers, &dates, &texts}) {
            if (array == &flags && bytes.size() == 5) continue; // two flags fit in a byte
            EXPECT_GT(array->LoadFromMemory(bytes.data(), uint32_t(bytes.size())), 0);
            // A refused load also drops the element that the array had before.
            EXPECT_EQ(array->GetCount(), 0);
        }
    }
}
