/*
 * Checks signed whole numbers of a size chosen in bytes. Random calculations are compared as
 * decimal text with the results of a Python script, since the larger ones fit no built-in type. A
 * second test covers conversion from and to texts, reals and other values, including what is cut
 * off or limited.
 */
#include "core/VBigLong.h"

#include "core/VScalars.h"
#include "core/VString.h"
#include "support/RunCommand.h"

#include <gtest/gtest.h>

#include <cmath>
#include <sstream>

using namespace oldpack;

static std::string Text(const VBigLongInMem& inNumber) {
    VText text;
    inNumber.GetString(text);
    return text.ToUTF8();
}

static VBigLong Number(size_t inSize, const std::string& inText) {
    VText text;
    text.FromUTF8(inText);
    VBigLong number(inSize);
    number.FromString(text);
    return number;
}

TEST(BigLong, CalculatesLikePython) {
    // Python's numbers don't overflow, so the script wraps results itself: in one byte, 127 + 127
    // = 254 becomes -2. It divides absolute values because // rounds down, whereas the quotient
    // must be cut towards zero. Division by 0 is expected to give -1, or 1 for a negative
    // dividend.
    std::istringstream samples(RunPython(R"(
import random
random.seed(3)
for i in range(400):
    size = random.choice((1, 12, 16))
    half = 2 ** (8 * size - 1)
    a, b = (random.choice((-half, half - 1, 0, random.getrandbits(random.randint(1, 8 * size - 1)) * random.choice((1, -1)))) for k in range(2))
    quotient = abs(a) // abs(b) if b else -1
    if (a < 0) != (b < 0): quotient = -quotient
    print(size, a, b, *((x + half) % (2 * half) - half for x in (a + b, a - b, a * b, quotient)), (a > b) - (a < b))
)"));
    size_t size;
    std::string a, b, sum, difference, product, quotient;
    int32_t order;
    int count = 0;
    for (; samples >> size >> a >> b >> sum >> difference >> product >> quotient >> order; count++) {
        SCOPED_TRACE(a + " and " + b);
        const VBigLong first = Number(size, a), second = Number(size, b);
        // The operations change the number they are called on, so each works on a fresh copy of
        // the first operand.
        const auto result = [&](void (VBigLongInMem::*inOperation)(const VBigLongInMem&)) {
            VBigLong number(first);
            (number.*inOperation)(second);
            return Text(number);
        };
        EXPECT_EQ(Text(first), a);
        EXPECT_EQ(result(&VBigLong::Add), sum);
        EXPECT_EQ(result(&VBigLong::Subtract), difference);
        EXPECT_EQ(result(&VBigLong::Multiply), product);
        EXPECT_EQ(result(&VBigLong::Divide), quotient);
        EXPECT_EQ(first.CompareTo(second), order);
    }
    // Without this the test would pass if the script printed nothing.
    EXPECT_EQ(count, 400);
}

TEST(BigLong, ConvertsFromAndToOtherValues) {
    // Characters other than digits are skipped, and a minus sign counts even after the first
    // digit.
    EXPECT_EQ(Text(Number(12, "1-2a3")), "-123");
    EXPECT_EQ(Text(Number(12, "")), "0");
    const VLong12 minusOne(-1);
    EXPECT_EQ(minusOne.GetLong(), -1);
    EXPECT_EQ(minusOne.GetReal(), -1);
    // Comparison respects the sign across different sizes, so -1 in 12 bytes equals -1 in 16.
    EXPECT_EQ(minusOne.CompareTo(VLong16(VLong(-1))), 0);
    EXPECT_EQ(minusOne.CompareTo(VWord(-2)), 1);
    EXPECT_EQ(Text(VLong16(minusOne)), "79228162514264337593543950335"); // copies get zeros on top
    // Two bytes keep just the low half of the initial value.
    VBigLong small(2, 0x12345678);
    EXPECT_EQ(small.GetLong(), 0x5678);

    // Reals are cut towards zero and limited to the range of 12 bytes, -2^95 to 2^95 - 1; NaN
    // gives the lower limit.
    const std::pair<double, const char*> reals[] = {{2.5, "2"},
                                                    {-1e20, "-100000000000000000000"},
                                                    {1e300, "39614081257132168796771975167"},
                                                    {NAN, "-39614081257132168796771975168"}};
    VLong12 number(0);
    for (const auto& [real, text] : reals) {
        number.FromReal(real);
        EXPECT_EQ(Text(number), text);
    }
    VLong target;
    // The number is still -2^95 from the last round, and its low 32 bits are all zero.
    number.GetValue(target); // a value of another kind takes the low bits
    EXPECT_EQ(target.GetLong(), 0);
}
