// Somebody who clicks, drags and types without any sense. Whatever comes of it, the window shows it right, and undoing
// it all brings the text back.
#include "DocumentWindow.h"
#include "Platform/desktop/scripted/ScriptedDesktop.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <random>

class RandomUser : public testing::TestWithParam<int32_t> {
protected:
    void SetUp() override { GetDesktop().SetScale(GetParam()); }
    void TearDown() override { GetDesktop().SetScale(1); }

private:
    static platform::ScriptedDesktop& GetDesktop() {
        return dynamic_cast<platform::ScriptedDesktop&>(platform::Desktop::Current());
    }
};
INSTANTIATE_TEST_SUITE_P(OnScreensWithPixelsInAPoint, RandomUser, testing::Values(1, 2));

TEST_P(RandomUser, NeverSeesOldPixels) {
    const char* const seed = std::getenv("SEED");
    std::mt19937 random(seed ? uint32_t(std::stoul(seed)) : 1);
    const auto below = [&](int32_t limit) { return std::to_string(random() % uint32_t(limit)); };
    const auto pick = [&](std::initializer_list<const char*> texts) {
        return std::string(texts.begin()[random() % texts.size()]);
    };
    const auto point = [&] { return below(600) + "," + below(400); };
    const auto modifiers = [&] { return pick({"", "", "shift", "command", "command shift"}); };

    DocumentWindow window;
    const std::filesystem::path here(__FILE__); // as seen from where tests run
    window.Run("OpenDocumentFile(form.letter, '" + absolute(here.parent_path()).string() +
               "/../../Examples/letter.rtf', 'RTF ')");
    window.Run("for bar = 9, 14 do CmdSetDocumentProperty(form.letter, bar, 0) end");
    window.Run("CmdSetDocumentProperty(form.letter, 6, 0)"); // drawn again in parts, a picture's edges may differ
    const char* const count = std::getenv("ACTIONS");
    for (int32_t i = count ? std::stoi(count) : 150; i > 0 && !testing::Test::HasFailure(); i--) {
        const std::string actions[] = {
            "form:click(" + point() + ", '" + modifiers() + "')",
            "form:click(" + point() + ")",
            "form:drag(" + point() + "," + point() + ")",
            "form:drag(" + point() + "," + point() + ")",
            "form:wheel(" + point() + "," + pick({"-3", "-1", "1", "2"}) + ")",
            "form:type('" + pick({"a", "word ", "Two words.", " "}) + "')",
            "form:key('" +
                pick({"return", "left", "right", "up", "down", "home", "end", "backspace", "tab", "delete"}) + "', '" +
                modifiers() + "')",
            "form:key('" + pick({"z", "x", "c", "v", "v", "a", "z", "b", "i"}) + "', 'command')",
            "form:drag(592, 2, 592, " + below(400) + ")", // splits the view
            "form:drag(2, 392, " + below(600) + ", 392)",
            "CmdSetDocumentProperty(form.letter, " + pick({"1, 0", "1, 1", "2, 0", "2, 1", "24, 1", "24, 2", "3, 0"}) +
                ")",
            "CmdSetOption(form.letter, 13, " + pick({"100", "100", "200"}) + ", '')",
        };
        window.Run(actions[random() % std::size(actions)]);
    }
}
