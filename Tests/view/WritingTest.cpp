// A person writes in a document.
#include "DocumentWindow.h"

#include <gtest/gtest.h>

TEST(Writing, TextGoesWhereThePersonClicks) {
    DocumentWindow window;
    window.Run(R"(
        form:click(100, 100)
        form:type("The quick brown fox")
        form:key("return")
        form:type("jumps over the lazy dog")
        form:key("home")
        form:type("and ")
        form:key("up")
        form:key("end")
        form:key("left", "command")
        form:key("left", "command shift")
        form:type("red ")
        form:key("a", "command")
        form:key("c", "command")
        form:key("end", "command")
        form:key("return")
        form:key("v", "command")
        form:key("z", "command")
        form:key("z", "command")
        form:key("z", "command shift")
    )");
    EXPECT_EQ(window.GetText(), "The quick red fox\nand jumps over the lazy dog\n");
}

// What is typed while a method of the host waits comes behind it.
TEST(Writing, LettersKeepTheirOrder) {
    DocumentWindow window;
    window.Run(R"(
        function wait() host.idle(20) end
        SetEventMethod(form.letter, 0, "wait")
        form:type("Dear Ada")
    )");
    EXPECT_EQ(window.GetText(), "Dear Ada");
}
