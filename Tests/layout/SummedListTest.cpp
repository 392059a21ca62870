/*
 * Makes the same random replacements in a summed list and in a vector, and compares count, items,
 * indices and running sums after each. The vector is the measure: the sums are added up along it
 * and compared with what the list gives for each place. A search by sum ends each round.
 */
#include "layout/xVergoSummedList.h"

#include <gtest/gtest.h>

#include <random>

struct Sum {
    int64_t value = 0;
    Sum& operator+=(int inItem) { return value += inItem, *this; }
    Sum& operator+=(const Sum& inOther) { return value += inOther.value, *this; }
};

TEST(SummedList, AnswersAsAPlainListDoes) {
    std::mt19937 random(3);
    xVergoSummedList<int, Sum> list;
    std::vector<int> plain;
    for (int round = 0; round < 2000; round++) {
        const size_t first = random() % (plain.size() + 1);
        // Every fiftieth round may remove or insert hundreds of items, the others only a few.
        const size_t removed = std::min<size_t>(random() % (round % 50 ? 5 : 400), plain.size() - first);
        std::vector<int> items(random() % 4 ? removed : random() % (round % 50 ? 6 : 1000));
        for (int& item : items) item = int(random() % 9);
        plain.erase(plain.begin() + ptrdiff_t(first), plain.begin() + ptrdiff_t(first + removed));
        plain.insert(plain.begin() + ptrdiff_t(first), items.begin(), items.end());
        list.Replace(int32_t(first), int32_t(removed), items);

        ASSERT_EQ(list.GetCount(), int32_t(plain.size()));
        int64_t total = 0;
        auto place = list.At(0);
        // Next is called once more after the last item, which has to make the place false.
        for (size_t i = 0; i < plain.size(); i++, list.Next(place)) {
            ASSERT_TRUE(place);
            ASSERT_EQ(*place, plain[i]);
            ASSERT_EQ(place.index, int32_t(i));
            ASSERT_EQ(place.before.value, total);
            total += plain[i];
        }
        EXPECT_FALSE(place);
        EXPECT_EQ(list.GetTotal().value, total);

        // Items may be 0 and then add nothing: with 3, 0, 4 and 3 sought, the sums 3, 3, 7 lead to
        // the third item. Without a total no sum exceeds 0, so nothing is found.
        const int64_t sought = total ? int64_t(random() % uint64_t(total)) : 0;
        const auto found = list.Find([=](const Sum& upToEnd) { return upToEnd.value > sought; });
        if (total) {
            ASSERT_TRUE(found);
            EXPECT_LE(found.before.value, sought);
            EXPECT_GT(found.before.value + *found, sought);
        } else
            EXPECT_FALSE(found);
    }
}
