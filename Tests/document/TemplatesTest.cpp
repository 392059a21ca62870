#include "document/xVergoDocumentFiles.h"

#include "FakeOwner.h"
#include "Host/StandInHost.h"
#include "host/VEngine.h"
#include "support/Folders.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace oldpack;
using testing::ElementsAre;

struct NamedOwner : FakeOwner {
    void GetAreaName(VString& outName) const override { outName.FromUTF8(name); }
    // The file is named after the area, so "Invoice" is kept as "Invoice_.QVT".
    std::string name = "Invoice";
};

// The host's document is in a folder of its own, and so are the shared ones when it has some.
struct Templates : testing::Test {
    explicit Templates(uint32_t inFlags = 0) {
        // Asked before Start puts its own answer in place, so that the destructor can return to
        // the flags found here.
        host.GetServices().Run(kQoStartupInfo, startup);
        Start(int32_t(inFlags));
        OfferPath(kQoGetPathA, folder.File("host.db"));
        OfferPath(kQoGetPathB, folder.File("host.db"));
        OfferPath(kQoGetPathC, folder.Ref());
    }
    ~Templates() override {
        Answer("true");
        Start(startup.param1);
    }

    void Start(int32_t inFlags) {
        // The info is captured as a copy because the host keeps this function after the fixture is
        // gone. It has to be offered before Init, or the engine would start with the earlier
        // flags.
        host.GetServices().Offer(kQoStartupInfo, [info = startup, inFlags](QoCallBlock& block) {
            block = info;
            block.param1 = inFlags;
        });
        gEngine->Init();
    }
    void OfferPath(QoCallExSelector inSelector, const platform::FileRef& inPath) {
        host.GetServices().Offer(inSelector, [path = platform::ToColonPath(inPath)](QoCallExBlock& block) {
            block.text = host::StandInHost::Current()->GetValues().NewText(path);
        });
    }
    // The answer is an expression in the host's language, put into a function that the host calls
    // when it asks something.
    void Answer(const std::string& inAnswer) {
        host.GetLanguage().Run("host.answer(function() return " + inAnswer + " end)");
    }
    bool Save(std::u16string_view inText) {
        document.GetEngine().SetText(inText);
        document.GetEngine().SelectStart();
        return SaveAsTemplate(document);
    }
    std::u16string Open() {
        // Emptied first, so that the text returned can only come from the template.
        document.MakeEmpty();
        const int32_t result = OpenTemplate(document);
        return result ? u"error" : std::u16string(document.GetEngine().GetData());
    }

    host::StandInHost& host = *host::StandInHost::Current();
    QoCallBlock startup;
    TemporaryFolder folder;
    // Declared before the document, which holds its address and so has to go first.
    NamedOwner owner;
    xVergoDocument document{&owner};
};

TEST_F(Templates, LieBesideTheHostsDocument) {
    EXPECT_EQ(Open(), u"error");
    EXPECT_TRUE(Save(u"one"));
    EXPECT_TRUE(folder.File("Invoice_.QVT").Exists());
    EXPECT_EQ(Open(), u"one");

    // A template of that name exists by now, so saving asks. A refusal makes Save fail and leaves
    // "one" in the file.
    Answer("false");
    EXPECT_FALSE(Save(u"two"));
    EXPECT_EQ(Open(), u"one");
    Answer("true");
    EXPECT_TRUE(Save(u"two"));
    EXPECT_EQ(Open(), u"two");
    owner.offscreen = true;
    EXPECT_EQ(Open(), u"error");
    // Takes the alerts raised on the way out of the shared host, so that a later test doesn't find
    // them.
    host.TakeAlerts();
}

TEST_F(Templates, StayInTheirFolder) {
    owner.name = "../a:b";
    EXPECT_TRUE(Save(u"text"));
    // The leading dot, the slash and the colon each become a hyphen, so "../a:b" can't lead out of
    // the folder.
    EXPECT_TRUE(folder.File("-.-a-b_.QVT").Exists());
}

TEST_F(Templates, TellWhenTheyCantBeSaved) {
    // No folder called "missing" was made, so the file can't be written there.
    OfferPath(kQoGetPathB, folder.File("missing/host.db"));
    EXPECT_FALSE(Save(u"text"));
    EXPECT_THAT(host.TakeAlerts(), ElementsAre(u"The template could not be saved."));
}

struct SharedTemplates : Templates {
    // The flag goes through the constructor because the engine is started in there.
    SharedTemplates() : Templates(kQoSharedFolders) {}
};

TEST_F(SharedTemplates, LieInAFolderOfTheHostProgram) {
    EXPECT_TRUE(Save(u"shared"));
    EXPECT_TRUE(folder.File("Vergo Templates/Shared.rsrc/Invoice_.QVT").Exists());
    EXPECT_EQ(Open(), u"shared");
}

TEST_F(SharedTemplates, MayLieInTheHost) {
    // Saving and opening have an option each, and both are needed for the text to come back.
    document.GetOptions().saveTemplateInHost = document.GetOptions().openTemplateInHost = true;
    EXPECT_EQ(Open(), u"error");
    EXPECT_TRUE(Save(u"kept"));
    EXPECT_EQ(Open(), u"kept");
    Answer("false");
    EXPECT_FALSE(Save(u"other"));
    host.TakeAlerts();
}
