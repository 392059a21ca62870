/*
 * Checks the bytes that values are stored as, and what reading makes of sound, unknown and damaged
 * bytes. Stored writes values through a VHandleStream and returns the bytes; the reading tests put
 * a VPtrStream over bytes, open it and call GetValue, which gives null when no value can be read.
 */
#include "core/VBlob.h"
#include "core/VMemoryStreams.h"
#include "core/VScalars.h"
#include "core/VString.h"

#include <gtest/gtest.h>

using namespace oldpack;

// With inTagged, four bytes with the value's kind, highest byte first, precede its contents.
static std::string Stored(const std::vector<const VValue*>& inValues, bool inTagged = true) {
    VBlockID block = 0;
    VHandleStream stream(&block);
    stream.DoOpenWriting();
    for (const VValue* value : inValues) stream.PutValue(*value, inTagged);
    EXPECT_EQ(stream.DoCloseWriting(true), VE_OK);
    const VBlockLock lock(block);
    const std::string bytes(lock.Bytes().begin(), lock.Bytes().end());
    gMemory->DisposeHandle(block);
    return bytes;
}

static std::string Bytes(std::initializer_list<uint8_t> inBytes) { return {inBytes.begin(), inBytes.end()}; }

TEST(ValueStream, ValuesHaveTheStoredFormOfTheirKind) {
    EXPECT_EQ(Stored({std::make_unique<VLong>(7).get()}), Bytes({0, 0, 0, 3, 0, 0, 0, 7}));
    EXPECT_EQ(Stored({std::make_unique<VLong>(7).get()}, false), Bytes({0, 0, 0, 7}));
    EXPECT_EQ(Stored({std::make_unique<VBoolean>(true).get()}, false), Bytes({0, 1}));
    EXPECT_EQ(Stored({std::make_unique<VEmpty>().get()}), Bytes({0, 0, 0, 0}));
    // The parts are stored in reverse, two bytes each: 3, 2, 1 becomes 1, 2, 3.
    EXPECT_EQ(Stored({std::make_unique<VDate>(VDateRecord{3, 2, 1}).get()}, false), Bytes({0, 1, 0, 2, 0, 3}));
    VPtrStream stream("", 0);
    EXPECT_EQ(VBlob("x", 1).WriteToStream(stream), VE_NOT_IMPLEMENTED);
}

struct Sample {
    Sample() { null.SetNull(true); }
    // The pointers lead into this Sample, which has to outlive their use.
    std::vector<const VValue*> All() const {
        return {&empty, &boolean, &word, &number, &wide, &real, &hour, &date, &text, &ansi, &null};
    }

    VEmpty empty;
    VBoolean boolean{true};
    VWord word{-2};
    VLong number{3}, null{9};
    VLong8 wide{1ll << 40};
    VReal real{2.5};
    VHour hour{3600};
    VDate date{VDateRecord{1, 2, 2003}};
    VText text{u"Größe"};
    VAnsiText ansi{VText(u"ansi")};
};

TEST(ValueStream, EveryStoredValueComesBack) {
    const Sample sample;
    const std::string bytes = Stored(sample.All());
    VPtrStream stream(bytes.data(), uint32_t(bytes.size()));
    stream.DoOpenReading();
    for (const VValue* value : sample.All()) {
        const std::unique_ptr<VValue> read = stream.GetValue();
        ASSERT_TRUE(read) << value->GetValueKind();
        EXPECT_EQ(read->GetValueKind(), value->GetValueKind());
        // An empty value can't be compared, even with another. The null one equals what comes
        // back, a plain 9.
        EXPECT_EQ(read->CompareTo(*value, 1), value == &sample.empty ? kNotComparable : 0) << value->GetValueKind();
        EXPECT_EQ(read->IsNull(), value == &sample.empty); // being null is not stored
    }
    EXPECT_EQ(stream.GetRemaining(), 0u);
    EXPECT_EQ(stream.GetValue(), nullptr);
}

TEST(ValueStream, AnUnknownKindGivesNoValueAndOnlyItsCodeIsRead) {
    for (uint8_t kind : {4, 9, 11, 13, 102, 255}) {
        const std::string bytes = Bytes({0, 0, 0, kind, 0, 0, 0, 0});
        VPtrStream stream(bytes.data(), 8);
        stream.DoOpenReading();
        EXPECT_EQ(stream.GetValue(), nullptr);
        // The four bytes after the code stay unread.
        EXPECT_EQ(stream.DoGetPos(), 4);
    }
}

TEST(ValueStream, PicturesComeFromTheirOwnFactory) {
    const std::string bytes = Bytes({0, 0, 0, 10, 0, 0, 0, 42, 0, 0, 0, 5});
    VPtrStream stream(bytes.data(), 12);
    stream.DoOpenReading();
    // The VLong starts out with the kind it is given, so the 5 found below shows that it then read
    // its contents from the stream.
    SetImageValueFactory([](int32_t inKind) -> std::unique_ptr<VValue> { return std::make_unique<VLong>(inKind); });
    const std::unique_ptr<VValue> picture = stream.GetValue();
    // This comes before the assertion, which would leave the test at once and the factory in place
    // for others.
    SetImageValueFactory(nullptr);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->GetLong(), 5);
}

// Whatever the bytes say, reading ends, and claims no memory that they don't fill.
TEST(ValueStream, DamagedValuesAreReadWithinBounds) {
    const auto& memory = static_cast<VMemoryMgr_Slot&>(*gMemory);
    // The temporary Sample lives until this statement ends, long enough for Stored to use its
    // pointers.
    const std::string bytes = Stored(Sample().All());
    const size_t blocks = memory.CountBlocks();
    const auto read = [](const std::string& inBytes) {
        VPtrStream stream(inBytes.data(), uint32_t(inBytes.size()));
        stream.DoOpenReading();
        int count = 0;
        while (const std::unique_ptr<VValue> value = stream.GetValue()) {
            EXPECT_LE(value->GetSpace(), 1024u);
            // Sample has eleven values, so a count beyond 50 means that reading doesn't end.
            if (++count > 50) break;
        }
        EXPECT_LE(count, 50);
    };
    for (size_t i = 0; i < bytes.size(); i++) {
        read(bytes.substr(0, i));
        for (const char* damage : {"\x7F\xFF\xFF\xFF", "\xFF\xFF\xFF\xFF", "\0\0\0\x08"}) {
            std::string damaged = bytes;
            // The length is given because one pattern starts with zeros. Near the end fewer than
            // four bytes are replaced, so the string grows: by three at the last byte.
            damaged.replace(i, 4, damage, 4);
            read(damaged);
        }
    }
    EXPECT_EQ(memory.CountBlocks(), blocks);
}
