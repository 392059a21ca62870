/*
 * Checks how file dialogs are described in resources, which files their filters accept and what
 * the desktop is asked in the end. The fixture writes the resources field by field into a file in
 * memory. It puts that file and a system object of its own in place of the global ones, and gives
 * the old ones back afterwards. The tests add a description, build a dialog from it and question
 * its filters; the last one goes through the system object to a scripted desktop, which notes the
 * question and supplies the answer.
 */
#include "Platform/Bytes.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"
#include "core/VMemoryMgr.h"
#include "support/Folders.h"
#include "system/VFile.h"
#include "system/VFileDialogFilter.h"
#include "system/VFolder.h"
#include "system/VMemResFile.h"
#include "system/VSystem.h"

#include <concepts>
#include <gtest/gtest.h>
#include <string>

using namespace oldpack;

namespace {

using Word = uint16_t;

// Writes the high byte first, in as many bytes as the type has. Callers must therefore write
// Word(3): a plain 3 is an int and would take four bytes.
void Append(std::string& ioBytes, std::integral auto inNumber) {
    char bytes[sizeof inNumber];
    platform::PutBE(bytes, inNumber);
    ioBytes.append(bytes, sizeof bytes);
}

void Append(std::string& ioBytes, const std::string& inText) { // a field of 32 bytes
    // "Web" becomes the byte 3, its three letters and 28 zeros. A text of more than 31 bytes would
    // make the subtraction wrap around.
    ioBytes += char(inText.size()) + inText + std::string(31 - inText.size(), '\0');
}

// Strings the fields together in the order of the arguments, so a call reads like the layout of
// the resource.
template <typename... T>
void AddResource(VResourceFile& inFile, VCode inType, int16_t inID, const T&... inFields) {
    std::string bytes;
    (Append(bytes, inFields), ...);
    inFile.AddResource(inType, inID, nullptr, bytes.data(), uint32_t(bytes.size()));
}

class FileFilterTest : public testing::Test {
protected:
    // The old pointers are declared last, so file and system are complete before the globals point
    // to them.
    FileFilterTest() : fOldFile(std::exchange(gPlugInResFile, &fFile)), fOldSystem(std::exchange(gSystem, &fSystem)) {
        // Three kinds, each with its type and its extension. HTML shares the type TEXT with plain
        // text, which the matching tests make use of. The map must be in the file before
        // LoadFileKindMap reads it.
        AddResource(fFile, "FMAP"_code, 128, Word(3), "TEXT"_code, "TEXT"_code, "TXT "_code, Word(0), "HTML"_code,
                    "TEXT"_code, "HTML"_code, Word(0), "RTF "_code, "RTF "_code, "RTF "_code, Word(0));
        fSystem.LoadFileKindMap();
    }
    ~FileFilterTest() override {
        gPlugInResFile = fOldFile;
        gSystem = fOldSystem;
    }

    // Four filters: one for anything, one with a kind from the map, one with a known and a new
    // kind, and one that claims 60000 kinds although the data ends after the first.
    void AddOpenDialog(uint16_t inFlags, uint16_t inDefault) {
        AddResource(fFile, "FGET"_code, 200, inFlags, Word(10), Word(-5), "Which one?", inDefault, Word(4), "Any",
                    "????"_code, Word(0), "Web", "HTML"_code, Word(0), "Own", VCode(0), Word(2), "RTF "_code,
                    "OWN1"_code, "Cut off", VCode(0), Word(60000), "TEXT"_code);
    }

    struct Image {
        ~Image() { gMemory->DisposeHandle(block); }
        const VBlockID block = gMemory->NewHandle();
    };

    // Declared before the file that is kept in its block, so it is disposed of after that file.
    Image fImage;
    VMemResFile fFile{fImage.block, true};
    VSystem fSystem;
    VResourceFile* fOldFile;
    VSystem* fOldSystem;
};

} // namespace

TEST_F(FileFilterTest, AnOpenDialogReadsItsFiltersAndRegistersNewKindsWhileItLives) {
    AddOpenDialog(0x0100, 99);
    VCode made = 0;
    {
        VGetFileDialogFilter dialog(fFile, 200);
        ASSERT_EQ(dialog.GetFilterCount(), 4);
        EXPECT_EQ(dialog.GetMessage().CreateCFString(), u"Which one?");
        EXPECT_EQ(dialog.GetPosition(), VPoint(10, -5));
        EXPECT_TRUE(dialog.AllowsMultipleFiles());
        // The description asks for filter 99 of 4, so the first one is taken.
        EXPECT_EQ(dialog.GetDefaultFilter(), 1);
        EXPECT_EQ(dialog.GetChosenKind(), VSystem::kAnyFile);
        // OWN1 isn't in the map of the fixture, so the dialog had to register a kind for it, which
        // goes when the dialog does.
        made = dialog.GetNthFilter(3)->GetNthVirtualKind(2);
        EXPECT_EQ(fSystem.GetMacKindFromVirtualKind(made), "OWN1"_code);
        // The count is cut from 60000 to what the data holds.
        EXPECT_EQ(dialog.GetNthFilter(4)->GetKindCount(), 1);
    }
    EXPECT_FALSE(fSystem.IsKnownKind(made));
}

TEST_F(FileFilterTest, FiltersMatchByTypeOrExtension) {
    constexpr uint16_t kMatchExtensions = 0x4000;
    struct Case {
        int32_t filter;
        uint16_t flags;
        const char16_t* name;
        VCode type;
        bool accepted;
    };
    // Without the flag a type decides where there is one: letter.txt passes as RTF, and letter.rtf
    // of type TEXT doesn't. With the flag the extension decides, so the same letter.rtf passes. A
    // type of 0 leaves just the name to go by.
    for (const Case& test : {Case{1, 0, u"anything", "XXXX"_code, true},
                             {2, 0, u"page.html", 0, true},
                             {2, 0, u"page.txt", 0, false},
                             {2, 0, u"page", "TEXT"_code, true},
                             {2, kMatchExtensions, u"page", "TEXT"_code, false},
                             {2, kMatchExtensions, u"page.html", "TEXT"_code, true},
                             {3, 0, u"letter.txt", "RTF "_code, true},
                             {3, 0, u"letter.rtf", "TEXT"_code, false},
                             {3, kMatchExtensions, u"letter.rtf", "TEXT"_code, true},
                             {3, 0, u"own", "OWN1"_code, true}}) {
        // Each round has other flags under the same number, so the resource of the round before
        // has to go first.
        fFile.RemoveResource("FGET"_code, 200);
        AddOpenDialog(test.flags, 1);
        const VGetFileDialogFilter dialog(fFile, 200);
        EXPECT_EQ(
            dialog.GetNthFilter(test.filter)->AcceptsKind(VText(std::u16string_view(test.name)), test.type, dialog),
            test.accepted)
            << test.filter << " " << VText(std::u16string_view(test.name)).ToUTF8();
    }
}

TEST_F(FileFilterTest, PicturesAreAllThatCanBeImported) {
    // The filter lists no kinds, its count is 0, and the map of the fixture has no pictures. What
    // it accepts follows from the code grip alone.
    AddResource(fFile, "FGET"_code, 202, Word(0), Word(0), Word(0), "", Word(1), Word(1), "Pictures", "grip"_code,
                Word(0));
    for (int i = 0; i < 2; i++) { // the second time the kinds are there
        const VGetFileDialogFilter dialog(fFile, 202);
        const VFileFilter& pictures = *dialog.GetNthFilter(1);
        EXPECT_TRUE(pictures.AcceptsKind(VText(u"photo.jpg"), 0, dialog));
        EXPECT_TRUE(pictures.AcceptsKind(VText(u"drawing.PNG"), 0, dialog));
        EXPECT_FALSE(pictures.AcceptsKind(VText(u"page.html"), 0, dialog));
    }
}

TEST_F(FileFilterTest, AFileWithoutATypeGetsItsKindFromItsName) {
    const VText page(u"page.html"), unknown(u"page.xyz");
    EXPECT_EQ(fSystem.GetVirtualKindFromMacKind(0, false, &page), "HTML"_code);
    EXPECT_EQ(fSystem.GetVirtualKindFromMacKind(0, false, &unknown), 0u);
}

TEST_F(FileFilterTest, ASaveDialogGivesTheKindToSave) {
    // Unlike in an open dialog, no count of kinds comes after the name and code of a filter: one
    // kind and one creator follow.
    AddResource(fFile, "FPUT"_code, 201, Word(0x8000), Word(0), Word(0), "", Word(1), Word(1), "Web", "HTML"_code,
                "TEXT"_code, "ABCD"_code);
    const VPutFileDialogFilter dialog(fFile, 201);
    EXPECT_TRUE(dialog.AllowsStationery());
    EXPECT_TRUE(dialog.ShowsFilters());
    EXPECT_EQ(dialog.GetChosenKind(), "HTML"_code);
    EXPECT_EQ(dialog.GetChosenFilter()->GetNthVirtualKind(1), "TEXT"_code);
    EXPECT_EQ(dialog.GetChosenFilter()->GetNthCreator(1), "ABCD"_code);
}

TEST_F(FileFilterTest, DialogsOfferWhatTheirDescriptionsAllow) {
    const TemporaryFolder folder;
    const VFolder start(folder.Ref());
    auto& desktop = dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    platform::FileQuestion asked;
    desktop.AnswerFiles([&](const platform::FileQuestion& question) {
        asked = question;
        // The file in front and the list of further ones make the two that SelectFilesToOpen
        // returns.
        return platform::FileAnswer{folder.File("a"), 0, {folder.File("b")}, question.stationery};
    });
    VCode kind = 0;
    AddOpenDialog(0x2100, 1);
    EXPECT_EQ(fSystem.SelectFilesToOpen(fFile, 200, kind, &start).size(), 2u);
    EXPECT_TRUE(asked.several && asked.previews && asked.showsTypes && !asked.stationery);
    EXPECT_EQ(asked.folder, folder.Ref());
    // The description allows several files, but this call asks for one. It also names no folder to
    // start in, so the question has none.
    EXPECT_TRUE(fSystem.SelectFileToOpen(fFile, 200, kind));
    EXPECT_FALSE(asked.several || asked.folder.IsSet());

    // The save dialog in the test before has 0x8000 and shows its types; the added 0x2000 hides
    // them here. In the open dialog above, the same bit leaves them visible.
    AddResource(fFile, "FPUT"_code, 201, Word(0xA000), Word(0), Word(0), "", Word(1), Word(1), "Web", "HTML"_code,
                "TEXT"_code, "ABCD"_code);
    const auto saved = fSystem.SelectFileToSave(VText(u"a"), fFile, 201, kind);
    // The script refers to variables of this test, so it must not outlast them.
    desktop.AnswerFiles(nullptr);
    EXPECT_FALSE(asked.showsTypes);
    ASSERT_EQ(saved->Create(true), VE_OK);
    ASSERT_EQ(saved->Close(), VE_OK);
    platform::FileInfo info;
    EXPECT_EQ(platform::GetFileInfo(saved->GetRef(), info), platform::kNoError);
    EXPECT_TRUE(info.stationery || !info.type); // where the disk keeps such things
}
