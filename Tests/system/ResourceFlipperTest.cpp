/*
 * Checks FlipResource, which turns the byte order of the numbers inside resource data, against a
 * second and much simpler turner. A table gives a type, a size, the counts in the data and the
 * fields to be turned. Random bytes get these counts, Turned reverses the listed fields, and
 * FlipResource must give the same bytes and then undo them. Further tests feed it data of
 * arbitrary length and a type that needs gPackageFlipProc.
 */
#include "system/VResourceFlipper.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <random>
#include <sstream>

using namespace oldpack;

namespace {

// Offsets count from 0, and the end of a row is where its last word starts: "w8-12" turns the
// words at 8, 10 and 12. Bytes that are not listed must stay as they are.
struct Case {
    const char* type;
    size_t size;
    const char* counts; // "at=value ...": words that say how the data go on
    const char* fields; // "l0 w52 ...": what is turned, "w8-12" a row of words
};

// Neighbouring literals are joined as they stand, so whatever is added after this needs a space in
// front.
#define CONTROL "l0 l4 l8 l12 l16 w52"

// Every layout, with two records where there is a count, and some bytes after the last field.
const Case kCases[] = {
    {"XCHK", 60, "", CONTROL},
    {"XRAD", 60, "", CONTROL},
    {"XBUT", 60, "", CONTROL " w54"},
    {"XEDT", 60, "", CONTROL " w54 w56"},
    {"XMBU", 64, "", CONTROL " w54 l56 w60"},
    {"XICO", 61, "", CONTROL " w54-58"},
    {"XDRP", 202, "64=2", CONTROL " w54 w56 l58 w64 w66 w132"},
    {"XKLI", 24, "", "l0 l4 l8 l12 l16 w20"},
    {"XTXT", 26, "", "l0 l4 l8 l12 l16 w20 w22"},
    {"XCCH", 28, "", "l0 l4 l8 l12 l16 w20 w22 w24"},
    {"XEBT", 10, "", "l0 l4"},
    {"XDRE", 12, "", "l0 l4 w8"},
    {"XBAR", 58, "42=2", "l2 l6 w42 l44 w48 l50 w54"},
    {"XMBA", 122, "106=2", "l2 l6 w106 l108 w112 l114 w118"},
    {"XMNU", 136, "36=2", "l32 w36 w70 w72 l74 l78 w84 w118 w120 l122 l126 w132"},
    {"XMBR", 71, "", "w64-68"},
    {"XTHM", 60, "36=2", "w32 w34 w36 l38 l42 w46 l48 l52 w56"},
    {"XPRO", 44, "32=2", "w32 l34 l38"},
    {"XPRF", 24, "4=2", "l0 w4 l6 w10 w12 l14 w18 w20"},
    {"XKEY", 16, "0=2", "w0 l2 l8"},
    {"XCOM", 76, "0=2", "w0 l2 l38"},
    {"XCAT", 88, "0=2 34=1 74=1", "w0 w34 l36 w40 w74 l76 w80"},
    {"XDLC", 48, "0=2", "w0 l2 w6-14 l16 l20 l24 w28-36 l38 l42"},
    {"XDLN", 20, "0=2 6=768", "w0 l2 l10"}, // the first name has 3 characters
    {"TIPS", 12, "0=2", "w0 w2 w4 w6 w8"},
    {"BLFI", 16, "0=2", "w0 l4 l10"},
    {"FMAP", 32, "0=2", "w0 l2 l6 l10 l16 l20 l24"},
    {"FPUT", 132, "40=2", "w2 w4 w38 w40 l74 l78 l82 l118 l122 l126"},
    {"FGET", 132, "40=2 78=2 124=1", "w2 w4 w38 w40 l74 w78 l80 l84 l120 w124 l126"},
    {"QSAM", 6, "", "w0 w2"},
    {"DOCK", 6, "", ""},
    {"xVER", 6, "", "l0"},
    {"xVER", 3, "", ""},
    {"XDVE", 6, "", "l0"},
    {"XIC#", 7, "", "w0-4"},
    {"uset", 6, "", "w0-4"},
    {"umac", 22, "0=1 2=2 4=10 6=12 14=5 16=5", "w0 w2 w4 w6 w14 w16"}, // widths are even: three entries take 6 bytes
    {"uwin", 14, "0=2 2=1 4=10 6=10", "w0 w2 w4 w6"},
    {"macu", 520, "0=1", "w0-512"},
    {"winu", 18, "0=3 2=2", "w0 w2 w4 w10"},
    {"MACU", 524, "8=1", "l0 w6-520"},
    {"WINU", 131084, "8=2", "l0 w6-131080"},
    {"UMAC", 131084, "8=2", "l0 w6-131080"},
    {"UWIN", 20, "8=1", "l0 w6 w8"},
};

// The first character ends up in the highest byte. The cast keeps characters above 0x7F from
// spreading their sign over the others.
VCode Code(const char* inText) {
    VCode code = 0;
    while (*inText) code = code << 8 | uint8_t(*inText++);
    return code;
}

// The generator is static and has its default seed, so the bytes differ from call to call but
// repeat when the same calls are made in a new run.
std::string RandomBytes(size_t inSize) {
    static std::minstd_rand random;
    std::string bytes(inSize, 0);
    std::ranges::generate(bytes, [] { return char(random()); });
    return bytes;
}

std::string Turned(std::string inBytes, const char* inFields) {
    std::istringstream fields(inFields);
    for (std::string field; fields >> field;) {
        const size_t width = field[0] == 'l' ? 4 : 2, dash = field.find('-');
        const size_t first = std::stoul(field.substr(1));
        const size_t last = dash == std::string::npos ? first : std::stoul(field.substr(dash + 1));
        for (size_t at = first; at <= last; at += width)
            std::reverse(inBytes.begin() + at, inBytes.begin() + at + width);
    }
    return inBytes;
}

} // namespace

TEST(ResourceFlipper, TurnsTheNumbersOfEachTypeAndNothingElse) {
    for (const Case& test : kCases) {
        std::string ours = RandomBytes(test.size);
        std::istringstream counts(test.counts);
        int at, value;
        // Counts go in with the high byte first. "6=768" thus sets byte 6 to 3 and byte 7 to 0,
        // which makes byte 6 the length of a name.
        for (char equals; counts >> at >> equals >> value;) ours[at] = char(value >> 8), ours[at + 1] = char(value);
        const std::string theirs = Turned(ours, test.fields);

        std::string data = ours;
        EXPECT_TRUE(FlipResource(0, Code(test.type), uint32_t(data.size()), data.data())) << test.type;
        EXPECT_EQ(data, theirs) << test.type << " to the other order";
        // On this way the counts are still turned when the data arrive, and yet they have to lead
        // to the same fields.
        EXPECT_TRUE(FlipResource(1, Code(test.type), uint32_t(data.size()), data.data()));
        EXPECT_EQ(data, ours) << test.type << " to ours";
    }
}

// Random counts often promise more than the data hold. The results are ignored, since short data
// may be refused; what matters is that both ways together change nothing. At size 0 the pointer
// may even be null.
TEST(ResourceFlipper, StaysInsideDataOfAnySizeAndComesBack) {
    for (const Case& test : kCases) {
        for (size_t size = 0; size < 140; size++) {
            const std::string bytes = RandomBytes(size);
            std::vector<char> data(bytes.begin(), bytes.end()); // its end is watched
            FlipResource(1, Code(test.type), uint32_t(size), data.data());
            FlipResource(0, Code(test.type), uint32_t(size), data.data());
            EXPECT_TRUE(std::ranges::equal(data, bytes)) << test.type << " of " << size;
        }
    }
}

TEST(ResourceFlipper, AsksThePackageForTypesThatItDoesNotKnow) {
    char data[] = "abcd";
    EXPECT_FALSE(FlipResource(1, "ABCD"_code, 4, data));
    gPackageFlipProc = [](int32_t inDirection, VCode inType, uint32_t inSize, void* ioData) {
        std::reverse(static_cast<char*>(ioData), static_cast<char*>(ioData) + inSize);
        return inDirection == 1 && inType == "ABCD"_code;
    };
    EXPECT_TRUE(FlipResource(1, "ABCD"_code, 4, data));
    EXPECT_STREQ(data, "dcba");
    // The proc is global and would otherwise answer in later tests too.
    gPackageFlipProc = nullptr;
}
