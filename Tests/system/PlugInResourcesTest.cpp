// What was written into the plug-in's resources holds together.
#include "core/VArrays.h"
#include "system/VFileDialogFilter.h"
#include "system/VMacResFile.h"
#include "system/VSystem.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <sstream>

using namespace oldpack;

// Opens the built resource file from the working directory and makes it and a fresh VSystem the
// global ones for the length of a test.
class PlugInResources : public testing::Test {
protected:
    PlugInResources()
        : fFile(VText(platform::ToColonPath(platform::FileRef(std::filesystem::absolute("Vergo.rsrc")))), false),
          fOldFile(std::exchange(gPlugInResFile, &fFile)), fOldSystem(std::exchange(gSystem, &fSystem)),
          fBase(fFile.GetIDByIndex("QBNX"_code, 1)) {
        fSystem.LoadFileKindMap();
    }
    // Runs before the members are destroyed, so the globals never point at dead objects.
    ~PlugInResources() override { gSystem = fOldSystem, gPlugInResFile = fOldFile; }

    // A string that does not exist comes back empty, which the tests use to tell a gap from a
    // text.
    std::string GetText(int32_t inList, int32_t inIndex) {
        VStr<255> text;
        fFile.GetString(text, int16_t(inList), inIndex);
        return text.ToUTF8();
    }

    // Members are initialized in the order of declaration: the file has to be open before its
    // address becomes global and before fBase, the ID of its first QBNX resource, is read from it.
    VMacResFile fFile;
    VResourceFile* fOldFile;
    VSystem fSystem, *fOldSystem;
    int16_t fBase;
};

TEST_F(PlugInResources, SayWhatEveryErrorOfACommandMeans) {
    std::ifstream commands(std::filesystem::path(__FILE__).parent_path() / "../../Resources/Commands.txt");
    int found = 0;
    for (std::string line; std::getline(commands, line);) {
        if (!line.starts_with("    errors: ")) continue;
        // Skips the 12 characters of the prefix just matched.
        std::istringstream words(line.substr(12));
        for (std::string word; words >> word;) {
            if (word[0] != '1') continue; // "those of ..."
            found++;
            // Error 1000 has the first string of the list, hence the 999.
            EXPECT_NE(GetText(fBase + 22, std::stoi(word) - 999), "") << word;
        }
    }
    // A list that was moved or laid out differently would otherwise pass without a single check.
    EXPECT_GT(found, 100);
}

TEST_F(PlugInResources, NumberTheRoutinesAsTheirCommands) {
    // A "-" holds the place of numbers 6 and 99, so the later names keep theirs. 999 lies beyond
    // the end.
    const std::pair<int, const char*> names[] = {
        {1, "_Vergo"}, {2, "GetSelection"},         {6, "-"}, {94, "SetPrintSettings"},
        {99, "-"},     {177, "CmdGetDropPosition"}, {999, ""}};
    for (const auto& [number, name] : names) EXPECT_EQ(GetText(fBase, number), name) << number;
}

TEST_F(PlugInResources, DescribeFilesAndTheirDialogs) {
    const VGetFileDialogFilter open(fFile, fBase), styles(fFile, int16_t(fBase + 3));
    const struct {
        const char* name;
        VCode kind;
        bool opens, givesStyles;
    } cases[] = {{"a.qvr", "QVR7"_code, true, true},   {"a.QVT", "QVT7"_code, true, true},
                 {"a.html", "HTML"_code, true, false}, {"a.doc", "DOC8"_code, true, false},
                 {"a.txt", "TEXT"_code, true, false},  {"a.jpeg", "JPEG"_code, false, false}};
    for (const auto& [name, kind, opens, givesStyles] : cases) {
        const VStr<31> file(name);
        // The Mac type is passed as 0, so the kind has to come from the name's ending, and a.QVT
        // shows that capitals do not matter. JPEG is a known kind that neither dialog takes.
        EXPECT_EQ(fSystem.GetVirtualKindFromMacKind(0, false, &file), kind) << name;
        EXPECT_EQ(open.GetChosenFilter()->AcceptsKind(file, 0, open), opens) << name;
        EXPECT_EQ(styles.GetChosenFilter()->AcceptsKind(file, 0, styles), givesStyles) << name;
    }
    // These are the kinds chosen before a user has touched the dialog.
    EXPECT_EQ(open.GetChosenKind(), "WANY"_code);
    EXPECT_EQ(VPutFileDialogFilter(fFile, fBase).GetChosenKind(), "QVR7"_code);
}
