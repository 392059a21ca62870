/*
 * Makes controls from resource bytes and checks that incomplete ones do no harm. ControlBytes
 * builds a resource field by field, a table pairs such bytes with the control to make and the
 * bounds to expect, and MakeFrom gives the different classes one signature. The bytes go into a
 * resource file in memory, cut to every length from nothing to complete; the control is made under
 * a ResourceOwner, which supplies its command, and is drawn. Bounds and command are compared for
 * complete resources alone.
 */
#include "controls/VCheckBox.h"
#include "controls/VMenuButton.h"
#include "controls/VPushButton.h"
#include "controls/VSmallControls.h"
#include "controls/VTextDropDown.h"
#include "core/VMemoryMgr.h"
#include "graphics/VPainter.h"
#include "system/VMemResFile.h"

#include "Platform/Bytes.h"

#include <gtest/gtest.h>

using namespace oldpack;

namespace {

// A resource's bytes, field by field.
struct ControlBytes : std::vector<uint8_t> {
    // The controls' resources share this head of 20 bytes: the command number and the four numbers
    // of the bounds.
    ControlBytes(int32_t inCommand, const VRect& inBounds) {
        Long(inCommand).Long(inBounds.left).Long(inBounds.top).Long(inBounds.width).Long(inBounds.height);
    }
    // Just the lower 16 bits are kept, which Long relies on for its second half: 1 << 16 | 900 is
    // written as the words 1 and 900.
    ControlBytes& Word(int32_t inValue) {
        resize(size() + 2);
        platform::PutU16(&end()[-2], uint16_t(inValue));
        return *this;
    }
    ControlBytes& Long(int32_t inValue) { return Word(inValue >> 16).Word(inValue); }
    // The size includes the length byte, so the usual 32 hold at most 31 characters. A longer text
    // would be cut while its length byte still gave the full length.
    ControlBytes& Text(std::string_view inText, size_t inSize = 32) {
        const size_t begin = size();
        push_back(uint8_t(inText.size()));
        insert(end(), inText.begin(), inText.end());
        resize(begin + inSize);
        return *this;
    }
};

struct ResourceOwner : VView {
    ResourceOwner() : VView(nullptr, {0, 0, 300, 300}) {}
    VCommand* GetCommand(int32_t inNumber) const override { return inNumber == 50 ? &command : nullptr; }
    // GetCommand is const but has to hand out a command that can be changed, hence mutable.
    mutable VCommand command{50, VStr<31>("Size")};
};

using MakeControl = VControl& (*)(VView&, VResourceFile&);

template <typename T>
VControl& MakeFrom(VView& ioParent, VResourceFile& inFile) {
    return ioParent.Make<T>(inFile, 128);
}

struct ControlCase {
    const char* type;
    MakeControl make;
    ControlBytes bytes;
    VRect bounds; // a width or height of 0 is as large as the content asks for
};

const VRect kPlace(10, 20, 90, 24);

ControlBytes ListBytes() {
    ControlBytes bytes(50, kPlace);
    bytes.Text("Size").Long(0).Word(-2).Long("LONG"_code).Word(0x0480).Word(3).Word(0);
    // Each choice takes 66 bytes, its length byte included.
    for (const char* each : {"9", "12", "24"}) bytes.Text(each, 66);
    return bytes;
}

// Where the resource gives no size, the control finds its own, as the radio button does with 120
// by 20. The menu button ignores its place altogether: it is expected at 0, 0 with a size of its
// own.
const ControlCase kControls[] = {
    {"XBUT", MakeFrom<VPushButton>, ControlBytes(50, kPlace).Text("Print").Word(0).Word(0).Word(0x4000), kPlace},
    {"XBUT",
     MakeFrom<VPushButton>,
     ControlBytes(50, {10, 20, 0, 0}).Text("Print").Word(0).Word(0).Word(0),
     {10, 20, 0, 0}},
    {"XCHK", MakeFrom<VCheckBox>, ControlBytes(50, kPlace).Text("Bold").Word(0).Word(0x8000), kPlace},
    {"XCHK", MakeFrom<VRadioButton>, ControlBytes(50, {1, 2, 0, 0}).Text("").Word(0).Word(0), {1, 2, 120, 20}},
    {"XICO", MakeFrom<VIconControl>,
     ControlBytes(50, kPlace).Word(0).Text("Left").Word(2).Long(1 << 16 | 900).Long(2 << 16 | 901), kPlace},
    {"XMBU",
     MakeFrom<VMenuButton>,
     ControlBytes(50, kPlace).Text("Colour").Long(0).Long("HCOL"_code).Word(0),
     {0, 0, 0, 0}},
    {"XCCH", MakeFrom<VColorChooser>, ControlBytes(50, kPlace).Word(0).Word(0).Word(0), kPlace},
    {"XCCH", MakeFrom<VPatternChooser>, ControlBytes(50, kPlace).Word(0).Word(0).Word(0), kPlace},
    {"XCCH", MakeFrom<VLineWidthChooser>, ControlBytes(50, kPlace).Word(0).Word(0).Word(999), kPlace},
    {"XDRP", MakeFrom<VTextDropDown>, ListBytes(), kPlace},
    {"XEDT", MakeFrom<VEditBox>, ControlBytes(50, kPlace).Text("").Word(0).Word(-3), kPlace},
    {"XTXT", MakeFrom<VTextBox>, ControlBytes(50, kPlace).Word(0).Word(60), kPlace},
    {"XKLI", MakeFrom<VKeyListener>, ControlBytes(-900, kPlace).Word(0).Text("Caps Lock"), kPlace},
};

} // namespace

// Each is made and drawn; from a resource that ends too early, too.
TEST(ControlResources, AreReadAsFarAsTheyGo) {
    for (const ControlCase& wanted : kControls) {
        const VCode type = VCode(platform::GetU32(wanted.type));
        for (size_t size = 0; size <= wanted.bytes.size(); size++) {
            const VBlockID image = gMemory->NewHandle();
            {
                VMemResFile file(image, true);
                // At size 0 no resource is added, so the control must also cope with a missing
                // one.
                if (size) file.AddResource(type, 128, nullptr, wanted.bytes.data(), uint32_t(size));
                ResourceOwner owner;
                VControl& control = wanted.make(owner, file);
                const auto port = platform::NewImagePort(300, 300);
                VPainter painter(port.get());
                owner.DrawTree(painter);
                // A shortened resource has to get through making and drawing; what becomes of its
                // bounds is left open.
                if (size < wanted.bytes.size()) continue;
                const VRect& bounds = control.GetBounds();
                EXPECT_EQ(VPoint(bounds.left, bounds.top), VPoint(wanted.bounds.left, wanted.bounds.top))
                    << wanted.type;
                EXPECT_TRUE(wanted.bounds.width ? bounds.width == wanted.bounds.width : bounds.width > 30)
                    << wanted.type;
                EXPECT_TRUE(wanted.bounds.height ? bounds.height == wanted.bounds.height : bounds.height > 14)
                    << wanted.type;
                // The owner knows command 50 alone, so the key listener with -900 must stay
                // without one.
                EXPECT_EQ(control.GetBoundCommand() == &owner.command, platform::GetI32(wanted.bytes.data()) == 50);
            }
            gMemory->DisposeHandle(image);
        }
    }
}

TEST(ControlResources, FillDropDowns) {
    const ControlBytes bytes = ListBytes();
    const VBlockID image = gMemory->NewHandle();
    {
        // The file and the owner end with this block, before the handle under the file is
        // disposed.
        VMemResFile file(image, true);
        file.AddResource("XDRP"_code, 128, nullptr, bytes.data(), uint32_t(bytes.size()));
        ResourceOwner owner;
        const auto& size = owner.Make<VTextDropDown>(file, int16_t(128));
        ASSERT_TRUE(size.HasList());
        EXPECT_EQ(owner.command.GetChoiceList()->GetLong(3), 24);
        // Nothing has set the command yet, so it takes the first choice of the new list.
        EXPECT_EQ(owner.command.GetValueLong(), 9);
        ASSERT_TRUE(size.GetField());
        EXPECT_TRUE(size.GetField()->GetInputFilter());
    }
    gMemory->DisposeHandle(image);
}
