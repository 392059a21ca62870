/*
 * Stores style sheets, fonts and document infos in a resource file that lives in a memory block,
 * and reads them back. Container owns the block and the file, and StyledContainer adds a font
 * table and a list of style sheets that work on them. Font numbers hold only within one table, so
 * what moves between containers has to carry the names of its fonts.
 */
#include "Platform/text/Fonts.h"
#include "document/xVergoStyleSheets.h"

#include "document/xVergoDocInfos.h"
#include "system/VMemResFile.h"

#include <gtest/gtest.h>

using namespace oldpack;

struct Container {
    // The file can use block here because members are set up in the order of their declaration,
    // and block stands before file.
    Container() : file(std::make_unique<VMemResFile>(block, true)) {}
    ~Container() {
        // Members would be destroyed only after this body, so the file is closed by hand before
        // the block beneath it is disposed of.
        file = nullptr;
        gMemory->DisposeHandle(block);
    }

    VBlockID block = gMemory->NewHandle();
    std::unique_ptr<VMemResFile> file;
};

struct StyledContainer : Container {
    // The fonts come before the list that is built with them. Both are gone before the destructor
    // of Container closes the file.
    xVergoFontTable fonts{VStr<31>("Liberation Serif")};
    xVergoStyleSheets styleSheets{file, fonts};
};

TEST(StyleSheets, AreListedAndNumbered) {
    StyledContainer document;
    xVergoStyleSheets& list = document.styleSheets;
    xVergoStyleSheet styleSheet;
    for (const int16_t id : {1, 2, 5}) EXPECT_EQ(list.AddResource(styleSheet, VStr<31>("Some"), id), id);
    styleSheet.shortcut = 'q';
    // Without an id the one above the highest is taken, so 6 follows 5 although 3 and 4 are free.
    EXPECT_EQ(list.AddResource(styleSheet, VStr<31>("Quote")), 6);
    EXPECT_EQ(list.FindStyleSheetIndex(6), 4);
    EXPECT_TRUE(list.RemoveStyleSheet(2));
    // Ids stay, but indices close up: 6 moves from fourth to third place once 2 is gone.
    EXPECT_EQ(list.FindStyleSheetIndex(6), 3);
    EXPECT_EQ(list.FindStyleSheetIndex(2), -1);

    int16_t id = 0;
    // Indices count from 1, so with three sheets left both 0 and 4 are refused.
    EXPECT_FALSE(list.GetStyleSheetId(0, id));
    EXPECT_FALSE(list.GetStyleSheetId(4, id));
    EXPECT_TRUE(list.GetStyleSheetId(3, id));
    EXPECT_EQ(id, 6);

    VArrayString names;
    list.GetStyleSheetNames(names, true);
    ASSERT_EQ(names.GetCount(), 3);
    EXPECT_EQ(names.GetStringRef(3)->ToUTF8(), "Quote (q)");

    const VStr<63> longName("A name that is longer than a container can keep");
    // The kept name is shorter than the one asked for. The second call must still find it, or each
    // call would add another sheet and the count below would be 5.
    const int16_t added = list.FindOrAdd(styleSheet, longName);
    EXPECT_EQ(list.FindOrAdd(styleSheet, longName), added);
    // Case makes no difference, so this finds "Quote".
    EXPECT_EQ(list.FindOrAdd(styleSheet, VStr<31>("quote")), 6);
    EXPECT_EQ(list.CountStyleSheets(), 4);

    uint32_t counter = 3;
    VText name;
    list.MakeNewStyleSheetName(counter, name);
    EXPECT_EQ(name.ToUTF8(), "Style Sheet 4");
}

TEST(StyleSheets, TakeTheirFontAlong) {
    StyledContainer source, target;
    xVergoStyleSheet styleSheet;
    styleSheet.format.properties.SetProperty(PROP_FONT, source.fonts.GetFontNumber(VStr<31>("Nowhere Sans")));
    source.styleSheets.AddResource(styleSheet, VStr<31>("Title"), 1);
    const StResource resource(*source.file, "wSTL"_code, 1);
    // Just the bytes of the resource are carried over, not the font table of the source.
    target.file->AddResource("wSTL"_code, 1, nullptr, resource.Data(), resource.Size());

    // This takes number 2, which "Nowhere Sans" has in the source. A number read as it stands
    // would now mean the wrong font, so the sheet gets 3.
    target.fonts.GetFontNumber(VStr<31>("Liberation Mono"));
    xVergoStyleSheet read;
    ASSERT_TRUE(target.styleSheets.LoadResource(1, read));
    EXPECT_EQ(read.format.properties.GetProperty(PROP_FONT), 3);
    VStr<63> name;
    // The result is false for a font the system lacks, but the name is filled in all the same.
    EXPECT_FALSE(target.fonts.GetFontName(3, name));
    EXPECT_EQ(name.ToUTF8(), "Nowhere Sans");
}

TEST(FontTable, KeepsNamesOfMissingFonts) {
    Container container;
    xVergoFontTable fonts{VStr<31>("Liberation Serif")};
    xVergoFontTable other{VStr<31>("Liberation Mono")};
    // An empty container has no table to read, and the fonts already known stay.
    EXPECT_FALSE(other.ReadFontTable(*container.file));
    EXPECT_EQ(other.CountFonts(), 1);
    fonts.GetFontNumber(VStr<31>("Nowhere Sans"));
    ASSERT_TRUE(fonts.WriteFontTable(*container.file));
    ASSERT_TRUE(other.ReadFontTable(*container.file));

    VStr<63> name;
    // What is read replaces the table: number 1 was "Liberation Mono" before.
    EXPECT_TRUE(other.GetFontName(1, name));
    EXPECT_EQ(name.ToUTF8(), "Liberation Serif");
    EXPECT_FALSE(other.GetFontName(2, name));
    EXPECT_EQ(name.ToUTF8(), "Nowhere Sans");
    EXPECT_EQ(other.GetFamily(2), platform::FontNumber(u"Nowhere Sans"));
}

TEST(DocInfos, ReadBackAndRefuseOtherVersions) {
    Container container;
    xVergoDocInfos infos;
    infos.creationDate.FromDate({.day = 3, .month = 2, .year = 2001});
    infos.modificationDate.FromDate({.day = 3, .month = 2, .year = 2001});
    infos.title.FromCString("Title", kMacChars);
    infos.notes.FromUTF8("Notes of any length \xC3\xA9");
    infos.locked = true;
    ASSERT_TRUE(infos.WriteChunk(*container.file));
    // Writing sets the modification date in infos itself, while the creation date is stored as
    // given.
    EXPECT_NE(infos.modificationDate.GetDate().year, 2001);

    xVergoDocInfos read;
    ASSERT_TRUE(read.ReadChunk(*container.file));
    EXPECT_EQ(read.creationDate.GetDate().year, 2001);
    EXPECT_EQ(read.title.ToUTF8(), "Title");
    EXPECT_EQ(read.notes.ToUTF8(), infos.notes.ToUTF8());
    EXPECT_TRUE(read.locked);

    const VBlockID chunk = container.file->GetResource("wINF"_code, 0);
    // One changed byte is enough to have the chunk refused. The lock ends with this statement,
    // before the handle is released.
    VBlockLock(chunk).Data()[7]++;
    container.file->ReleaseResourceHandle(chunk);
    // Emptied first, so that a title filled in by the refused reading would show.
    read.title.ClearText(true);
    EXPECT_FALSE(read.ReadChunk(*container.file));
    EXPECT_TRUE(read.title.IsEmpty());
}
