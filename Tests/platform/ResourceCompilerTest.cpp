/*
 * Runs the resource compiler on short descriptions and compares the resources it writes, or the
 * message it prints, with what is expected. Each description goes through a file in a temporary
 * folder, and the output is read back as a resource map. Data are compared byte by byte, with
 * big-endian numbers and texts in Mac Roman.
 */
#include "Platform/files/Resources.h"
#include "support/Folders.h"
#include "support/RunCommand.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

using namespace platform;

// What the compiler says of a description; the resources it makes are read into outResources.
static std::string Compile(const std::string& inDescription, ResourceMap& outResources) {
    const TemporaryFolder folder;
    const std::string source = folder.Path("Description.txt"), output = folder.Path("compiled.rsrc");
    WriteContents(source, inDescription);
    // The program is looked for in the current folder. It is silent when all went well, so any
    // output counts as a failure, and the caller's map is then left as it was.
    const std::string message = RunCommand("./resource-compiler " + output + " base=100 " + source + " 2>&1");
    if (!message.empty()) return message;
    const std::string bytes = Contents(output);
    outResources.Read({reinterpret_cast<const uint8_t*>(bytes.data()), bytes.size()});
    return message;
}

TEST(ResourceCompiler, WritesFieldsAsTheyStand) {
    // Data with zeros need their length given, or they would end at the first one. A text8 fills 8
    // bytes: the length, "abc" and four zeros, to which "zeros 2" adds two more. Lists start with
    // a count of two bytes. A deeper line continues the entry above it, so "byte 2 records"
    // belongs to the first record. Numbered lists fill gaps with empty texts: 10 to 13 make four
    // entries, of which 10 and 12 are empty.
    const std::pair<const char*, std::string> cases[] = {
        {"word 1 -2 long 'XBUT'+1 byte 0xFF",
         {"\0\1\xFF\xFE"
          "XBUU\xFF",
          9}},
        {"text \"é{base+1}\" chars \"ab\"  # a remark", "\4\x8E"
                                                        "101ab"},
        {"text8 \"abc\" zeros 2 hex 0a FF", {"\3abc\0\0\0\0\0\0\x0A\xFF", 12}},
        {"real 1.5", {"\x3F\xF8\0\0\0\0\0\0", 8}},
        {"byte 7 records\n        byte 1\n            byte 2 records\n                byte 3\n        byte 4",
         {"\7\0\2\1\2\0\1\3\4", 9}},
        {"texts\n        one\n        # nothing\n        two\n            words\n        \" # \"",
         {"\0\3\3one\11two words\3 # ", 20}},
        {"numbered 10\n        11 b\n        13 d", {"\0\4\0\1b\0\1d", 8}},
    };
    for (const auto& [fields, data] : cases) {
        ResourceMap resources;
        EXPECT_EQ(Compile("'TEST' base+5 \"Name\"\n    " + std::string(fields), resources), "");
        // The compiler was told base=100, so base+5 is 105.
        const Resource* resource = resources.Find(0x54455354, 105);
        ASSERT_TRUE(resource) << fields;
        EXPECT_EQ(resource->data, data) << fields;
        EXPECT_EQ(resource->name, u"Name");
    }
}

TEST(ResourceCompiler, SaysWhereAMistakeStands) {
    // 70000 is more than the 65535 that a word can hold. The line counted is the one with the
    // mistake, and empty lines count too.
    const std::pair<const char*, const char*> cases[] = {
        {"\n'TEST' 1\n    word 70000", "Description.txt:3: 70000 does not fit"},
        {"'TEST' 1\n    word size", "Description.txt:2: \"size\" is neither"},
        {"'TEST' 1\n\n'TEST' 1", "Description.txt:3: this resource is already described at"},
        {"'STR#' 1\n    texts\n        Ω≈ŵ", "Description.txt:3: resource texts are Mac Roman"},
        {"'TEST' 1\n    text \"open", "Description.txt:2: the closing quote"},
        {"include \"nowhere\"", "can't read nowhere"},
        {"'TEST'", "Description.txt:1: expected"},
    };
    for (const auto& [description, message] : cases) {
        ResourceMap resources;
        EXPECT_THAT(Compile(description, resources), testing::HasSubstr(message));
    }
}

TEST(ResourceCompiler, FillsInShapes) {
    ResourceMap resources;
    // The shape swaps its first two values, so "pair 1 2" gives the bytes 2 and 1, then the text
    // with its length.
    const std::string description = "shape pair  byte $2 $1 text $3\n'TEST' 1\n    records\n        pair 1 2 \"a\"\n"
                                    "        pair 3 4 \"b\"";
    EXPECT_EQ(Compile(description, resources), "");
    EXPECT_EQ(resources.Find(0x54455354, 1)->data, std::string("\0\2\2\1\1a\4\3\1b", 10));
    EXPECT_THAT(Compile("shape one  byte $1\n'TEST' 1\n    one", resources), testing::HasSubstr("one needs $1"));
    EXPECT_THAT(Compile("shape one  byte $1\n'TEST' 1\n    one 1 2", resources), testing::HasSubstr("too much"));
}
