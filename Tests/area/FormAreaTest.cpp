// Vergo's areas on forms, as the host opens, fills, prints and closes them.
#include "Host/Areas.h"
#include "area/xVergoMain.h"
#include "area/xVergoOutputPlugIn.h"
#include "area/xVergoPlugIn.h"
#include "support/Package.h"
#include "support/Pixels.h"
#include "support/Preferences.h"
#include "text/xVergoTextExtraction.h"

#include <gtest/gtest.h>

using namespace oldpack;
using host::Area;

namespace {

// Gives a test a plug-in and a table of its own with two records. The document behind an area is
// looked up in the package by the area's reference, so a test can write and read its text without
// sending keys.
class FormAreaTest : public testing::Test {
protected:
    FormAreaTest() {
        // The random name keeps one test's records apart from another's, as the host and its
        // tables can outlast a test.
        Run(R"(
            letters = host.table("Letters" .. math.random(1e9), {"Name text", "Body_ blob", "Page_ picture"})
            letters:add{Name = "first"}
            letters:add{Name = "second"}
        )");
        table = int16_t(std::stoi(host.GetLanguage().Evaluate("letters.number")));
    }

    Area::Description On(const char16_t* inName, int32_t inHeight = 100) const {
        // These are edges, not sizes: the area starts at 10, 20 and is 400 wide.
        return {.name = inName, .table = table, .bounds = {10, 20, 410, 20 + inHeight}};
    }
    void Run(const std::string& inProgram) { host.GetLanguage().Run(inProgram); }

    static void Type(const Area& inArea, std::u16string_view inText) {
        xVergoDocument& document = DocumentOf(inArea);
        const xVergoUpdate update(document);
        document.GetEngine().Insert(ConvertTextToData(inText));
        // Set by hand because the text goes straight to the engine, and Save should find a changed
        // document.
        document.GetFiling().SetModified(true);
    }
    static std::string TextOf(const Area& inArea) {
        VText text;
        WritePlainText(DocumentOf(inArea).GetEngine(), text, false, false);
        return text.ToUTF8();
    }
    static xVergoDocument& DocumentOf(const Area& inArea) {
        // The cast to a reference throws if the area found is not one of Vergo's, so a wrong area
        // ends the test at once.
        return dynamic_cast<xVergoArea&>(*gPackage->FindArea(inArea.GetRef())).GetDocument();
    }

    Preferences preferences;
    host::StandInHost& host = *host::StandInHost::Current();
    host::PlugIn plugIn{host, EnterPackage};
    int16_t table;
};

} // namespace

TEST_F(FormAreaTest, ARecordKeepsItsDocument) {
    // The two names let the same steps run with a BLOB field and with a picture field. Each round
    // starts by reading record 1 again, since the round before may have left another one current.
    for (const char16_t* name : {u"Body", u"$Page"}) {
        Run("letters:read(1)");
        Area area(plugIn, Area::kForInput, On(name));
        EXPECT_EQ(TextOf(area), "");
        Type(area, u"Dear Ada");
        area.Save();
        EXPECT_FALSE(DocumentOf(area).GetFiling().IsModified());
        Run("letters:read(2)");
        // Record 2 has no document, so loading it must empty the area and not leave the text of
        // record 1 standing.
        area.Load();
        EXPECT_EQ(TextOf(area), "");
        Run("letters:read(1)");
        area.Load();
        EXPECT_EQ(TextOf(area), "Dear Ada");
        EXPECT_TRUE(area.Close());
        // A second area, opened for output after the first was closed, can have the text only from
        // the record.
        EXPECT_EQ(TextOf(Area(plugIn, Area::kForOutput, On(name))), "Dear Ada");
    }
    // Saving must fill the document's field and leave the record's other fields as they were.
    Run("letters:read(1) assert(#letters:read().Body_.blob > 100 and letters:read().Name == 'first')");
}

TEST_F(FormAreaTest, WhatCannotBeReadStaysInItsField) {
    // These bytes are no document, so opening the area raises one alert. From then on the field
    // must keep them: neither the save of an untouched area nor the one after typing may write
    // over them, and the two saves together show one alert.
    Run("letters:write{Body_ = {blob = 'something else'}}");
    Area area(plugIn, Area::kForInput, On(u"Body"));
    EXPECT_EQ(host.TakeAlerts().size(), 1);
    area.Save();
    Run("assert(letters:read().Body_.blob == 'something else')");
    Type(area, u"new");
    area.Save();
    EXPECT_EQ(host.TakeAlerts().size(), 1);
    Run("assert(letters:read().Body_.blob == 'something else')");
}

TEST_F(FormAreaTest, MethodsHearOfFocusAndEnd) {
    // The notes are joined in the order of arrival as event:extra, so the final comparison checks
    // order as well as content. The second argument of assert shows the notes received if it
    // fails.
    Run(R"(
        events = ""
        function note(area, shift, option, command, event, extra) events = events .. event .. ":" .. extra .. " " end
        SetEventMethod(0, -1, "note")
    )");
    Area area(plugIn, Area::kForInput, On(u"Body"));
    EXPECT_TRUE(area.Activate(true));
    EXPECT_TRUE(area.Activate(false));
    area.Idle();
    area.Close();
    Run("assert(events == '5:1 5:0 5:0 10:0 ', events)");
}

TEST_F(FormAreaTest, KeysOfDisabledCommandsMayBeTheHosts) {
    Area area(plugIn, Area::kForInput, On(u"Body"));
    dynamic_cast<xVergoPlugIn&>(*gPackage->FindArea(area.GetRef())).SetCommandEnabled(VCommandMgr::kSelectAll, false);
    const platform::Event key{
        .kind = platform::Event::kKeyDown, .modifiers = platform::kCommandModifier, .key = 0}; // A
    // Select All is disabled in both rounds; the mode the host reports decides. In mode 2 the key
    // is handed back as not handled, in mode 0 the area consumes it.
    for (const auto& [mode, answer] : {std::pair(2, kQoNotHandled), std::pair(0, kQoConsumed)}) {
        // The mode is copied into the function under its own name, because structured bindings
        // could not be captured directly before C++20.
        host.GetServices().Offer(kQoGetMode, [mode = mode](QoCallExBlock& block) { block.param1 = mode; });
        EXPECT_EQ(area.HandleInput(key, {}), answer);
    }
}

TEST_F(FormAreaTest, AnswersTheQuestionsOfAHostThatKnowsIt) {
    struct Answering : VPlugIn {
        using VPlugIn::VPlugIn;
        bool AnswerQuery(int32_t inWhen, int32_t inMessage) override { return inWhen == 6 && inMessage == 7; }
    } area(1);
    for (const int32_t message : {7, 8}) {
        // The answer comes back in modifiers. Starting from 5 shows that a refusal is really
        // written as 0 and not just left alone.
        QoEventRecord event{.what = kQoQuery, .message = message, .when = 6, .modifiers = 5};
        QoAreaBlock block{.event = &event};
        area.HandleAreaEvent(block);
        EXPECT_EQ(event.modifiers, message == 7);
    }
}

TEST_F(FormAreaTest, FollowsItsRectangleAtOnce) {
    Area area(plugIn, Area::kForInput, On(u"Body"));
    const auto& frame = dynamic_cast<xVergoPlugIn&>(*gPackage->FindArea(area.GetRef()));
    area.SetBounds({10, 20, 310, 220});
    // The host gives edges and the frame keeps position and size, so 10, 20, 310, 220 becomes 300
    // by 200. No event or drawing comes between, so SetBounds itself must pass the change on.
    EXPECT_EQ(frame.GetBounds(), VRect(10, 20, 300, 200));
}

TEST_F(FormAreaTest, TellsWhatItDoesNotHandle) {
    VPlugIn area(1);
    // The answer is read from the event's message. For kQoDraw it depends on when: 1 and 2 are
    // handled, 5 is not. An unknown event such as 40 must be reported as not handled, while
    // kQoIgnored counts as dealt with.
    const struct {
        uint16_t what;
        int32_t when, answer;
    } cases[] = {
        {kQoDraw, 1, 0}, {kQoDraw, 2, 0}, {kQoDraw, 5, kQoNotHandled}, {kQoIgnored, 0, 0}, {40, 0, kQoNotHandled}};
    for (const auto& [what, when, answer] : cases) {
        QoEventRecord event{.what = what, .when = when};
        QoAreaBlock block{.event = &event};
        area.HandleAreaEvent(block);
        EXPECT_EQ(event.message, answer) << what << ", " << when;
    }
}

// Lines on a form lie one below the other; on paper each slice goes on where the last one ended.
TEST_F(FormAreaTest, LinesAreDrawnAndPrinted) {
    const auto port = platform::NewImagePort(500, 300);
    {
        Area area(plugIn, Area::kForOutput, On(u"Other", 30));
        Type(area, u"one\rtwo\rthree\rfour");
        for (const int32_t command : {502, 753}) // for people, whom it doesn't have
            Run("CmdExecuteMenuCommand(" + std::to_string(area.GetRef()) + ", " + std::to_string(command) + ")");
        // Commands sent to an output area must not change its document.
        EXPECT_EQ(DocumentOf(area).GetEngine().GetCurrentProperty(PROP_BOLD), 0);
        area.Draw(*port);
        const platform::Rect ink = InkOf(*port);
        // The area's top is at 20. Ink has to begin within ten pixels of it and reach below 40, so
        // the lines run downwards and not just the first is drawn.
        EXPECT_GE(ink.left, 10);
        EXPECT_GE(ink.top, 20);
        EXPECT_LT(ink.top, 30);
        EXPECT_GT(ink.bottom, 40);
        EXPECT_LT(ink.bottom, 70);
    }
    Area area(plugIn, Area::kForPrinting, On(u"Other"));
    // An empty document has nothing to print, so its height is 0 and not that of one blank line.
    EXPECT_TRUE(area.BeginPrinting());
    EXPECT_EQ(area.GetPrintHeight(), 0);
    Type(area, u"one\rtwo\rthree");
    const int32_t line = DocumentOf(area).GetLines().GetTotalHeight() / 3;
    // The second pass shows that BeginPrinting starts again from the first line after everything
    // was printed.
    for (int32_t pass = 0; pass < 2; pass++) {
        area.BeginPrinting();
        EXPECT_EQ(area.GetPrintHeight(), 3 * line);
        // Room for two lines and one pixel more: the third line doesn't fit, is not cut, and
        // remains as the height still to print.
        area.Print(*port, {0, 0, 400, 2 * line + 1});
        EXPECT_EQ(area.GetPrintHeight(), line);
        area.Print(*port, {0, 0, 400, line / 2}); // too small: what fits is printed
        // Even a slice lower than a line uses that line up. If the height stayed at one line, a
        // host that prints until it reaches 0 would not come to an end.
        EXPECT_EQ(area.GetPrintHeight(), 0);
    }
}

TEST_F(FormAreaTest, TheFormEditorTellsWhereDocumentsAreKept) {
    const std::pair<const char16_t*, const char*> labels[] = {
        {u"Body", "Body: Vergo is kept in the field Body_."},
        {u"<>Name", "Name: Vergo is not kept. Name a picture or BLOB field Name_ to keep it."},
    };
    // The field is looked for under the area's name with an underscore added. Body finds Body_;
    // for <>Name the leading signs are dropped, and as the table has no Name_, the label says
    // which field to add.
    for (const auto& [name, text] : labels) {
        QoEventRecord event;
        event.what = kQoOpenDesign;
        // For this event, when carries the number of the form's table.
        event.when = table;
        const QoRect bounds{0, 0, 300, 40};
        const HostText nameText{int32_t(std::char_traits<char16_t>::length(name)), name};
        xVergoDesignPlugIn area({.event = &event, .bounds = &bounds, .name = &nameText});
        VText label;
        area.BuildLabel(label);
        EXPECT_EQ(label.ToUTF8(), text);
    }
}

// ---- What is set for an area in the form editor ----

namespace {

// Creator and version that saved settings are measured against: data of another creator or of a
// version above 2 is turned down.
struct TestManager : VPlugInDocMgr {
    VCode GetCreator() const override { return "TEST"_code; }
    uint32_t GetVersion() const override { return 2; }
};

class DesignedArea : public VDesignPlugIn {
public:
    DesignedArea(const QoAreaBlock& inBlock, std::string inSet) : VDesignPlugIn(1, inBlock), fSet(std::move(inSet)) {}

protected:
    std::unique_ptr<VPlugInDocMgr> CreateDocMgr() override { return std::make_unique<TestManager>(); }
    // The result is filled in beforehand and Run does nothing, which acts like a dialog that was
    // closed with these settings. The bytes are copied by length because they contain zeros.
    std::unique_ptr<VPlugInProperties> CreateProperties() override {
        struct Properties : VPlugInProperties {
            explicit Properties(const std::string& inSet) {
                fResult.Resize(inSet.size());
                inSet.copy(reinterpret_cast<char*>(fResult.Data()), inSet.size());
            }
            void Run() override {}
        };
        return std::make_unique<Properties>(fSet);
    }

private:
    std::string fSet;
};

struct BegunArea : VOutputPlugIn {
    using VOutputPlugIn::VOutputPlugIn;
    std::unique_ptr<VPlugInDocMgr> CreateDocMgr() override { return std::make_unique<TestManager>(); }
    void InitArea(std::span<const uint8_t> inData) override { data.assign(inData.begin(), inData.end()); }
    void Draw(VPainter&) override {}

    // Differs from an empty string, so a test can tell that InitArea was called with no data from
    // its not being called.
    std::string data = "not yet";
};

} // namespace

TEST_F(FormAreaTest, BeginsWithWhatTheFormEditorHasSet) {
    using namespace std::string_literals;
    // Settings begin with four bytes of creator and four of version, then the content. TSET with 2
    // 0 0 0 is the same header with both parts reversed and must be read too. Version 3 is too
    // new, seven bytes are too short for a header, and KIND is another creator. The s suffix keeps
    // the zero bytes.
    const struct {
        std::string set;
        bool isRead;
    } cases[] = {
        {"TEST\0\0\0\2red"s, true},  {"TSET\2\0\0\0red"s, true}, // in the other byte order
        {"TEST\0\0\0\3red"s, false}, {"TEST\0\0\0"s, false},     {"KIND\0\0\0\1red"s, false}, {"", false},
    };
    const QoRect bounds{0, 0, 100, 40};
    for (const auto& [set, isRead] : cases) {
        SCOPED_TRACE(set);
        const size_t handles = platform::CountHandles();
        // One state passes through three events: editing fills it, restoring reads it, disposing
        // frees it. The count of handles must then be back where it began, also for settings that
        // were turned down.
        QoSavedState state;
        QoEventRecord event{.what = kQoEditProperties, .savedState = &state};
        QoAreaBlock block{.event = &event, .bounds = &bounds};
        DesignedArea designed(block, set);
        designed.HandleAreaEvent(block);
        EXPECT_EQ(event.modifiers, set.empty() ? 0 : kQoReady);

        event.what = kQoRestoreArea;
        BegunArea begun(1, block);
        begun.HandleAreaEvent(block);
        // What is accepted arrives whole, header included and in its own byte order. Otherwise
        // InitArea is still called, with nothing.
        EXPECT_EQ(begun.data, isRead ? set : "");

        event.what = kQoDisposeProperties;
        designed.HandleAreaEvent(block);
        EXPECT_EQ(platform::CountHandles(), handles);
    }
}

TEST_F(FormAreaTest, MayHaveNothingToSet) {
    QoSavedState state;
    QoEventRecord event{.what = kQoEditProperties, .savedState = &state};
    const QoRect bounds{0, 0, 100, 40};
    QoAreaBlock block{.event = &event, .bounds = &bounds};
    // The base class has no properties to offer: it says so in an alert and leaves modifiers at 0,
    // so the host has nothing to store.
    VDesignPlugIn(1, block).HandleAreaEvent(block);
    EXPECT_EQ(event.modifiers, 0);
    EXPECT_EQ(host.TakeAlerts(), std::vector{std::u16string(u"This area has no properties to set.")});
    xVergoDesignPlugIn(block).HandleAreaEvent(block); // Vergo's don't offer any
    EXPECT_TRUE(host.TakeAlerts().empty());
}
