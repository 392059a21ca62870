// What clicks in a document do to its pictures and links.
#include "Host/StandInHost.h"
#include "Platform/text/Unicode.h"
#include "controls/VClic.h"
#include "document/FakeOwner.h"
#include "document/xVergoEditing.h"
#include "document/xVergoPictureEditing.h"
#include "graphics/VPainter.h"
#include "graphics/VPicture.h"
#include "support/Folders.h"
#include "support/RunCommand.h"
#include "system/VFile.h"
#include "text/xVergoObjects.h"
#include "text/xVergoTextPictures.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using namespace std::string_literals;
using testing::ElementsAre;

// Holds a document in page view at zoom 2 with a picture of 40 by 20, so distances on the screen
// are twice those in the document.
struct Clicks : testing::Test {
    Clicks() {
        VPictureRecorder recorder(0, 0, 40, 20);
        recorder.FrameRect(0, 0, 40, 20);
        picture = recorder.GetPictData();
        document.SetDisplayMode(xVergoDocParams::kPageView);
        document.SetZoom(2);
    }
    // Sets the frame as if the picture had been drawn selected. Handle 3 is a square of 8 centred
    // on the bottom right corner: for the frame 200, 208, 80, 40 it surrounds the point 280, 248,
    // which the tests click to resize.
    void SetFrame(const VRect& inFrame) {
        auto& frame = shown.emplace();
        frame.frame = inFrame;
        frame.handles[3] = {inFrame.GetRight() - 4, inFrame.GetBottom() - 4, 8, 8};
    }

    // The callback stands in for the user's dragging: it notes which edges were taken, hands back
    // the frame in pulled and reports success. Set pulled before a click that should move or
    // resize.
    bool Click(const VPoint& inPoint, uint32_t inModifiers = 0) {
        return EditPicture(document, VClic(inPoint, 0, false, inModifiers), shown,
                           [this](int32_t horizontalEdge, int32_t verticalEdge, VRect& frame) {
                               edges = {horizontalEdge, verticalEdge};
                               frame = pulled;
                               return true;
                           });
    }

    FakeOwner owner;
    xVergoDocument document{&owner};
    std::optional<xVergoPictureFrame> shown;
    std::pair<int32_t, int32_t> edges;
    VRect pulled; // what the user pulls the picture to
    std::unique_ptr<VPictData> picture;
};

TEST_F(Clicks, PullPicturesOnPages) {
    xVergoPicturesInPage& pictures = document.GetPicturesInPage();
    pictures.AddPicture(*picture, {.left = 100, .top = 100});
    pictures.Select(0);
    SetFrame({200, 208, 80, 40});
    EXPECT_FALSE(Click({0, 0}));

    pulled = {220, 198, 80, 40};
    // A click inside the frame moves the whole picture, with both edges 0. The frame goes 20 right
    // and 10 up on the screen, which at zoom 2 is 10 and 5 in the document: 100 becomes 110 and
    // 95.
    EXPECT_TRUE(Click({230, 220}));
    EXPECT_EQ(edges, std::pair(0, 0));
    EXPECT_EQ(pictures.GetPicture(0).left, 110);
    EXPECT_EQ(pictures.GetPicture(0).top, 95);

    pulled = {200, 208, 120, 60};
    // At the corner the edges are 3 and 4 and the size changes: a width of 120 on the screen is
    // stored as 60.
    EXPECT_TRUE(Click({280, 248}));
    EXPECT_EQ(edges, std::pair(3, 4));
    EXPECT_EQ(pictures.GetPicture(0).width, 60);
    // Two of the three clicks so far hit the picture, and those two alone are reported to the
    // owner.
    EXPECT_THAT(owner.events, ElementsAre(xVergoHostEvent::kClick, xVergoHostEvent::kClick));

    document.GetInfos().locked = true;
    EXPECT_FALSE(Click({280, 248}));
}

TEST_F(Clicks, PullPicturesInTheText) {
    xVergoEngine& text = document.GetEngine();
    InsertCharacters(document, StoreTextPicture(*picture));
    text.Select(0, 1);
    SetFrame({200, 208, 80, 40});
    EXPECT_FALSE(Click({230, 220})); // a place for the insertion point
    EXPECT_TRUE(Click({230, 220}, platform::kControlModifier));
    pulled = {200, 208, 160, 80};
    EXPECT_TRUE(Click({280, 248}));
    // The information is about the selected picture, so the picture is selected again before it is
    // read. It is pulled to 160 by 80, which gives 80 by 40, and the line has to grow to hold it.
    text.Select(0, 1);
    EXPECT_EQ(GetSelectedTextPictureInfo(text)->width, 80);
    EXPECT_GE(document.GetLines().GetLine(0)->height, 40);
}

TEST_F(Clicks, FollowLinks) {
    xVergoHyperlink link;
    link.SetKind(xVergoHyperlink::kURL);
    link.SetLabel(VText(u"here"));
    link.SetTarget(VText(u"https://example.org/ß"));
    xVergoEngine& text = document.GetEngine();
    InsertHyperlink(text, link);
    text.Select(0, 1);
    EXPECT_TRUE(FollowHyperlink(document, link));
    // Tells whether a property with this value occurs in the text as shown. Following the link
    // must turn its look from 1 to 2.
    const auto hasLook = [&](int32_t look) {
        for (auto cursor = text.Walk(0, text.GetDataSize(), xVergoTextCursor::kShownText); cursor.Next();)
            if (cursor.IsProperty() && cursor.GetValue() == look) return true;
        return false;
    };
    EXPECT_TRUE(hasLook(2));
    EXPECT_FALSE(hasLook(1));
    host::StandInHost& host = *host::StandInHost::Current();
    // Web addresses reach the host as they were written, the ß included. TakeOpened also empties
    // the list, so each check sees just what was opened since the last one.
    EXPECT_THAT(host.TakeOpened(), ElementsAre(u"https://example.org/ß"));

    // Beside the document's file, in the form that others give to its URL.
    document.GetFiling().SetFile(std::make_unique<VFile>(platform::FileRef("/tmp/Größe/letter.qvr")), false);
    // The target is relative to the folder of the document's file, so ".." leads from /tmp/Größe
    // to /tmp. Here % and # belong to the names and must be escaped, as %25 and %23. Python works
    // out the expected URL independently.
    link.SetTarget(VText(u"../50% off/a b#1.html"));
    FollowHyperlink(document, link);
    std::string expected;
    std::getline(RunPython("import pathlib; print(pathlib.Path('/tmp/50% off/a b#1.html').as_uri())"), expected);
    EXPECT_THAT(host.TakeOpened(), ElementsAre(std::u16string(expected.begin(), expected.end())));

    // Whole paths, and names as web pages have them.
    const TemporaryFolder folder;
    WriteContents(folder.Path("a b.html"), "");
    document.GetFiling().SetFile(std::make_unique<VFile>(folder.File("letter.qvr")), false);
    // All three spellings must end in the same URL: a space becomes %20, an existing %20 is not
    // escaped a second time, and "#end" is dropped from the file's URL.
    for (const std::string& target : {"a%20b.html#end"s, folder.Path("a b.html"), folder.Path("a%20b.html")}) {
        link.SetTarget(VText(platform::ToUTF16(target)));
        FollowHyperlink(document, link);
        EXPECT_THAT(host.TakeOpened(), ElementsAre(platform::ToUTF16("file://" + folder.Path("a%20b.html")))) << target;
    }

    link.SetTarget(VText(u"#end")); // in the page that the text was
    FollowHyperlink(document, link);
    EXPECT_THAT(host.TakeOpened(), ElementsAre());

    link.SetTarget(VText(u"example.org/prices")); // as people type it
    FollowHyperlink(document, link);
    EXPECT_THAT(host.TakeOpened(), ElementsAre(u"http://example.org/prices"));
}
