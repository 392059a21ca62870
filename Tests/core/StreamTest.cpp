/*
 * Tests reading and writing through streams over fixed memory and over blocks. The fixture's Write
 * fills a block through one stream, and a test then looks at the raw bytes or reads them through a
 * second stream. Python's struct module packs and unpacks the same data, so the stored form is
 * checked independently of the code that reads it back. Other tests cover what happens at the end
 * of the data, after a wrong call, under a listener's refusal and with damaged lengths. An error
 * stays with the stream and stops later transfers until something such as a new position clears
 * it.
 */
#include "core/VArrays.h"
#include "core/VMemoryStreams.h"
#include "core/VTools.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <numeric>
#include <sstream>

using namespace oldpack;
using testing::ElementsAre;

static std::string Hex(const std::string& inBytes) {
    std::string text;
    char pair[3];
    // Taking each byte as uint8_t keeps values above 0x7F from being sign-extended to eight
    // digits. pair has room for two digits and the terminator.
    for (uint8_t byte : inBytes) text.append(pair, size_t(std::snprintf(pair, sizeof pair, "%02x", byte)));
    return text;
}

// A block that is written through one stream and read through the next.
struct Streams : testing::Test {
    // Tests may replace the block as long as they dispose of the old one; the one left at the end
    // is freed here.
    ~Streams() override { gMemory->DisposeHandle(block); }

    // Runs inWrite on an open stream and returns the result of closing, which also reports an
    // error met while writing. Writing starts at the front and does not shorten the block, so a
    // shorter second Write leaves the old tail behind it.
    template <typename F>
    VResult Write(F inWrite, int16_t inOrder = kBigEndian) {
        VHandleStream stream(&block);
        // The first order is for reading, the second for writing; the readers in these tests pass
        // theirs the other way round.
        stream.SetByteOrders(kBigEndian, inOrder);
        EXPECT_EQ(stream.DoOpenWriting(), VE_OK);
        inWrite(stream);
        return stream.DoCloseWriting(true);
    }
    std::string Bytes() const {
        // The lock has to last until the bytes are copied. The copy goes by range, so zeros inside
        // the block are kept.
        const VBlockLock lock(block);
        return {lock.Bytes().begin(), lock.Bytes().end()};
    }

    VBlockID block = 0;
};

TEST_F(Streams, StoreNumbersAsOthersDo) {
    // Order 1 goes with Python's ">" and order 2 with "<". Subtracting half the range from the
    // random bits gives signed numbers, negative ones included, and Python prints reals with
    // enough digits to read back the same double.
    std::istringstream samples(RunPython(R"(
import random, struct
random.seed(1)
for i in range(40):
    values = [random.getrandbits(bits) - 2 ** (bits - 1) for bits in (16, 32, 64)] + [random.uniform(-1e9, 1e9)]
    print(1 + i % 2, *values, struct.pack("><"[i % 2] + "hiqd", *values).hex())
)"));
    int16_t order, word;
    int32_t number;
    int64_t wide;
    double real;
    std::string bytes;
    int count = 0;
    for (; samples >> order >> word >> number >> wide >> real >> bytes; count++) {
        const auto write = [&](VStream& out) {
            out.PutWord(word);
            out.PutLong(number);
            out.PutLong8(wide);
            out.PutReal(real);
        };
        // Each sample takes 2 + 4 + 8 + 8 = 22 bytes, so it fully covers the one before it in the
        // block.
        ASSERT_EQ(Write(write, order), VE_OK);
        EXPECT_EQ(Hex(Bytes()), bytes);
        VHandleStream in(&block);
        in.SetByteOrders(order, kBigEndian);
        in.DoOpenReading();
        EXPECT_EQ(in.GetWord(), word);
        EXPECT_EQ(in.GetLong(), number);
        EXPECT_EQ(in.GetLong8(), wide);
        EXPECT_EQ(in.GetReal(), real);
        EXPECT_EQ(in.DoCloseReading(), VE_OK);
    }
    EXPECT_EQ(count, 40);
}

TEST_F(Streams, TextsAndArraysAreReadByOthers) {
    VArrayReal reals(2);
    // Elements count from 1. The first real is left at 0.0, which the output below shows ahead of
    // -0.1.
    reals.FromReal(-0.1, 2);
    VArrayWord words(1);
    words.FromWord(-2, 1);
    VArrayString texts;
    texts.AppendString(VMacText(u"é"));
    for (const int16_t order : {kBigEndian, kLittleEndian}) {
        const auto write = [&](VStream& out) {
            out.PutValue(VText(u"Größe 漢"), true);
            out.PutValue(VMacText(u"Größe"), true);
            out.PutValue(VAnsiText(u"5 €"), true);
            out.PutValue(reals, true);
            out.PutValue(words, true);
            out.PutValue(texts, true);
        };
        ASSERT_EQ(Write(write, order), VE_OK);
        // Python walks through the data with a running offset. A text gives its length in
        // characters and its encoding, then its characters and a terminator: "Größe 漢" has 7, so
        // (7 + 1) * 2 = 16 bytes are taken and the last character is dropped. The final len(data)
        // - at must be 0, which proves that nothing unexplained was written.
        const std::string program =
            "data, order = bytes.fromhex('" + Hex(Bytes()) + "'), '><'[" + std::to_string(order - 1) + "]" + R"(
import struct
at = 0
def take(form):
    global at
    values = struct.unpack_from(order + form, data, at)
    at += struct.calcsize(order + form)
    return values
def text():
    length, kind = take("ii")
    codec = ["mac_roman", "cp1252", "utf-16-be" if order == ">" else "utf-16-le"][kind]
    size = (length + 1) * (2 if kind == 2 else 1)
    return take("%ds" % size)[0].decode(codec)[:-1]
for _ in range(3):
    print(take("ii"), text())
print(take("ii2d"), take("iih"), take("iii"), text(), len(data) - at)
)";
        EXPECT_EQ(RunPython(program).str(), "(8, 2) Größe 漢\n(8, 4) Größe\n(8, 6) 5 €\n"
                                            "(104, 2, 0.0, -0.1) (101, 1, -2) (107, 1, 2) é 0\n")
            << order;
    }
}

TEST_F(Streams, KeepOldRealsInTenBytes) {
    constexpr double infinity = std::numeric_limits<double>::infinity();
    // The ten bytes are sign and exponent in two, then a mantissa with its leading 1 written out.
    // 44100 is 0xAC44, between 2^15 and 2^16, so the exponent is 16383 + 15 = 0x400E and the
    // mantissa starts with AC44. The smallest double, 2^-1074, becomes an ordinary number here
    // with exponent 16383 - 1074 = 0x3BCD.
    const struct {
        double value;
        const char* bytes;
    } cases[] = {{44100, "400eac44000000000000"},
                 {-2.5, "c000a000000000000000"},
                 {0, "00000000000000000000"},
                 {-0.0, "80000000000000000000"},
                 {infinity, "7fff8000000000000000"},
                 {0x1p-1074, "3bcd8000000000000000"},
                 {0x1.fffffffffffffp1023, "43fefffffffffffff800"}};
    for (const auto& [value, bytes] : cases) {
        Write([&, value = value](VStream& out) { out.PutReal(value); }, k68kOrder);
        EXPECT_EQ(Hex(Bytes()), bytes);
        VHandleStream in(&block);
        in.SetByteOrders(k68kOrder, kBigEndian);
        in.DoOpenReading();
        const double read = in.GetReal();
        EXPECT_EQ(read, value);
        // 0 and -0.0 compare equal, so the sign needs a check of its own.
        EXPECT_EQ(std::signbit(read), std::signbit(value));
    }
}

TEST_F(Streams, ArraysOfAnyLengthArriveWhole) {
    std::vector<int32_t> values(3000), read(3001);
    std::iota(values.begin(), values.end(), -5);
    Write([&](VStream& out) { out.PutLongs(values.data(), 3000); }, kLittleEndian);
    EXPECT_EQ(Hex(Bytes()).substr(0, 8), "fbffffff");
    VHandleStream in(&block);
    in.SetByteOrders(kLittleEndian, kBigEndian);
    in.DoOpenReading();
    int32_t count = 3001;
    // One number more than there is gets asked for; count comes back as the 3000 that arrived, and
    // the unfilled last element is removed before comparing.
    EXPECT_EQ(in.GetLongs(read.data(), count), VE_STREAM_EOF);
    ASSERT_EQ(count, 3000);
    read.pop_back();
    EXPECT_EQ(read, values);
}

TEST(PtrStream, TheEndOfTheDataStopsReadingUntilThePositionIsSet) {
    VPtrStream stream("\0\1\0\2\0\3\0", 7);
    EXPECT_EQ(stream.GetLong(), 0);
    EXPECT_EQ(stream.GetLastError(), VE_NOT_OPEN);
    ASSERT_EQ(stream.DoOpenReading(), VE_OK);
    EXPECT_EQ(stream.DoOpenReading(), VE_IN_USE);
    int16_t words[5];
    int32_t count = 5;
    EXPECT_EQ(stream.GetWords(words, count), VE_STREAM_EOF);
    EXPECT_EQ(count, 3);
    EXPECT_EQ(words[2], 3);
    // The seventh byte, half a word, was consumed by the failed read, so the position is 7 and
    // this move leads back to the start.
    stream.DoMovePos(-7);
    EXPECT_EQ(stream.GetWord(), 1);
    // From position 2 this would lead to -1. The move is refused, and the next read gives 0
    // because the error stands.
    EXPECT_EQ(stream.DoMovePos(-3), VE_STREAM_EOF);
    EXPECT_EQ(stream.GetWord(), 0);
    EXPECT_EQ(stream.DoSetPos(8), VE_STREAM_EOF);
    EXPECT_EQ(stream.DoCloseReading(), VE_OK);
    EXPECT_EQ(stream.DoGetPos(), -1);
    EXPECT_EQ(stream.DoOpenWriting(), VE_FIXED_SIZE);
}

TEST(PtrStream, FindsValuesAsTheyAreStored) {
    VPtrStream stream("\1\2\3\4\1\2", 6);
    EXPECT_EQ(stream.FindByte(1), 0u);
    stream.DoOpenReading();
    // Results count from 1 at the start of the data, which leaves 0 for "not found", the answer a
    // closed stream gave above.
    EXPECT_EQ(stream.FindByte(1), 1u);
    EXPECT_EQ(stream.FindWord(0x0203), 2u);
    EXPECT_EQ(stream.FindLong(0x01020304), 1u);
    // The last three bytes of the data are 4, 1, 2: a match may not run past the end.
    EXPECT_EQ(stream.FindLong(0x04010203), 0u);
    stream.DoSetPos(1);
    // The search starts at the current position, passing over the match at the front, yet the
    // result is still counted from the start; the position itself does not move.
    EXPECT_EQ(stream.FindWord(0x0102), 5u);
    EXPECT_EQ(stream.DoGetPos(), 1);
}

TEST_F(Streams, RewritingKeepsTheOldTailAndAJumpLeavesZeros) {
    Write([](VStream& out) {
        out.PutData("0123456789", 10);
        EXPECT_EQ(out.DoSetPos(-1), VE_STREAM_EOF);
        // After the refused position this byte must not land anywhere, least of all over the
        // digits.
        EXPECT_EQ(out.PutByte('x'), VE_STREAM_EOF);
    });
    EXPECT_EQ(Bytes(), "0123456789");
    Write([](VStream& out) { out.PutCString("ab"); });
    EXPECT_EQ(Bytes(), "ab23456789");
    Write([](VStream& out) {
        out.DoSetSize(3);
        // The size is 3, so bytes 3 and 4 are skipped. They must read as zeros, not as the "34"
        // that stood there before the cut.
        out.DoSetPos(5);
        out.PutByte('c');
    });
    EXPECT_EQ(Bytes(), std::string("ab2\0\0c", 6));
}

TEST_F(Streams, ABlockInUseOrWithoutDataIsNotOpened) {
    VHandleStream stream(&block);
    EXPECT_EQ(stream.DoOpenReading(), VE_BLOCK_EMPTY);
    gMemory->SetHandleSize(block, 4);
    {
        const VBlockLock lock(block);
        // A lock held by someone else prevents writing; once it ends with this scope, the same
        // stream opens.
        EXPECT_EQ(stream.DoOpenWriting(), VE_LOCKED);
    }
    ASSERT_EQ(stream.DoOpenWriting(), VE_OK);
    // A stream open for writing refuses both the wrong way of closing and any reading, and GetByte
    // answers 0.
    EXPECT_EQ(stream.DoCloseReading(), VE_WRITING);
    EXPECT_EQ(stream.GetByte(), 0);
    EXPECT_EQ(stream.GetLastError(), VE_WRITING);
}

TEST_F(Streams, AListenerRefusesAndTheBlockIsFreeAfterwards) {
    struct Listener : VStreamListener {
        // The comma notes the count first and then returns the comparison, so refused transfers
        // are recorded too.
        bool RefusesTransfer(uint32_t inByteCount) override { return asked.push_back(inByteCount), inByteCount > 10; }
        std::vector<uint32_t> asked;
    } listener;
    VHandleStream stream(&block);
    stream.SetListener(&listener);
    stream.DoOpenWriting();
    const int32_t numbers[] = {1, 2, 3};
    EXPECT_EQ(stream.PutLongs(numbers, 2), VE_OK);
    EXPECT_EQ(stream.PutLongs(numbers, 3), VE_REFUSED);
    // The listener is not asked again, as the list 8, 12 shows: the earlier refusal already stops
    // this byte. Closing reports it once more but still unlocks the block, which keeps the first 8
    // bytes.
    EXPECT_EQ(stream.PutByte(0), VE_REFUSED);
    EXPECT_EQ(stream.DoCloseWriting(true), VE_REFUSED);
    EXPECT_THAT(listener.asked, ElementsAre(8, 12));
    EXPECT_EQ(gMemory->GetHandleSize(block), 8u);
    EXPECT_FALSE(gMemory->IsLocked(block));
}

TEST_F(Streams, HexadecimalDigitsBecomeBytes) {
    Write([](VStream& out) { out.PutHexDump("\x01\xAB", 2); });
    EXPECT_EQ(Bytes(), "01AB");
    // Line breaks are skipped, even inside a pair: "4\r\na" is 0x4A, "J". A single digit left
    // before the terminator or the end is dropped.
    const struct {
        const char *text, *bytes;
        VResult result;
        uint8_t next; // what stands behind the terminator
    } cases[] = {{"4a\r\n4B}x", "JK", VE_OK, 'x'}, {"4\r\na4}x", "J", VE_OK, 'x'}, {"4a4", "J", VE_STREAM_EOF, 0}};
    for (const auto& [text, bytes, result, next] : cases) {
        VPtrStream stream(text, uint32_t(strlen(text)));
        stream.DoOpenReading();
        // ReadHexData leaves a new block in this variable, so the old one has to be freed first.
        gMemory->DisposeHandle(block);
        EXPECT_EQ(stream.ReadHexData(block, '}'), result) << text;
        EXPECT_EQ(Bytes(), bytes) << text;
        EXPECT_EQ(stream.GetByte(), next) << text;
    }
}

TEST_F(Streams, ABlockClaimsNoMoreThanThereIs) {
    VBlockID inner = gMemory->NewHandleFromData("abc", 3);
    Write([&](VStream& out) { out.PutBlock(inner); });
    gMemory->DisposeHandle(inner);
    EXPECT_EQ(Bytes(), std::string("\0\0\0\3abc", 7));
    VHandleStream stream(&block);
    stream.DoOpenReading();
    inner = stream.GetBlock();
    EXPECT_EQ(gMemory->GetHandleSize(inner), 3u);
    gMemory->DisposeHandle(inner);
    // The lengths claim 0x7FFFFFFF, 0xFFFFFFFF and 4 bytes where 3 follow. The literals are split
    // because a hexadecimal escape would otherwise take the letters abc as further digits.
    for (const char* damaged : {"\x7F\xFF\xFF\xFF"
                                "abc",
                                "\xFF\xFF\xFF\xFF"
                                "abc",
                                "\0\0\0\4"
                                "abc"}) {
        VPtrStream in(damaged, 7);
        in.DoOpenReading();
        EXPECT_EQ(in.GetBlock(), 0u);
        EXPECT_EQ(in.GetLastError(), VE_STREAM_EOF);
    }
}
