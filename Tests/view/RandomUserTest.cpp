// Somebody who clicks, drags, types and chooses without any sense, on forms that may close at any moment. Whatever
// comes of it, documents stay sound, windows show them right, and host and plug-in keep to what they have agreed on.
//
// random_user.lua is that user. Each thing they do comes from a number of its own; random-user.log beside the tests has
// the numbers of the last run. What is left of that file, without the lines that don't matter, can be done again:
//
//     SEED=12 ACTIONS=5000 view-tests --gtest_filter=*BreaksNothing*
//     REPLAY=random-user.log view-tests --gtest_filter=*BreaksNothing*
#include "DocumentWindow.h"

#include "Host/Scripts.h"
#include "Platform/desktop/Clock.h"

#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>
#include <random>

using namespace oldpack;
using platform::Desktop;
using platform::Event;

static std::string GetSetting(const char* inName, const char* inDefault) {
    const char* const value = std::getenv(inName);
    return value ? value : inDefault;
}

struct RandomUser : testing::TestWithParam<int32_t> {
    RandomUser() {
        platform::SetClock({2024, 5, 17, 12, 30, 0}); // dates change when they are read
        host::Script().SetScale(GetParam());          // of the windows to come
        DefineFunctions();
        const std::filesystem::path here = absolute(std::filesystem::path(__FILE__)).parent_path();
        window.host.GetLanguage().Run("example = [[" + (here / "../../Examples/letter.rtf").string() + "]]\n" +
                                      "kept = [[" + folder.Path("kept.qvr") + "]]\n" + "host.printTo([[" +
                                      folder.Path("printed.pdf") + "]])");
        window.host.GetLanguage().RunFile(here / "random_user.lua", {});
    }
    ~RandomUser() override {
        window.host.GetLanguage().Run("host.answer(nil)");
        host::Script().SetScale(1);
        platform::RunClock();
    }

    void Do(const std::string& inNumber) {
        host::Language& language = window.host.GetLanguage();
        language.Run("act(" + inNumber + ") host.idle(20) host.idle(20)"); // an open list may use up the first pause
        const std::string step = inNumber + " " + language.Evaluate("did");
        EXPECT_EQ(language.TakeMethodError(), "") << step;
        const std::span<platform::Window* const> windows = Desktop::Current().GetWindows();
        for (platform::Window* const shown : std::vector(windows.begin(), windows.end()))
            if (shown->IsVisible() && !HasFailure()) CheckPixels(*shown, step);
        language.Run("forEachArea(checkDocument)");
    }

    static void CheckDocument(xVergoDocument& inDocument) {
        for (const xVergoAreaNumber number : kAreaOrder) {
            const xVergoTextArea& area = inDocument.GetArea(number);
            EXPECT_TRUE(area.engine.CheckConsistency()) << "text " << number;
            EXPECT_TRUE(area.lines.CheckConsistency()) << "text " << number;
        }
    }

    // What the user does that forms have no word for, in the window of an area.
    void DefineFunctions() {
        const auto define = [this](const char* name, auto function) {
            window.host.GetLanguage().Define(name, [=](lua_State* lua, int arguments) {
                const auto area = dynamic_cast<xVergoPlugIn*>(gPackage->FindArea(QoAreaRef(lua_tointeger(lua, 1))));
                std::vector<int32_t> numbers;
                for (int i = 2; i <= arguments; i++) numbers.push_back(int32_t(lua_tointeger(lua, i)));
                if (area) function(*area, numbers);
                lua_pushboolean(lua, area != nullptr);
                return 1;
            });
        };
        const auto find = [](xVergoPlugIn& area) {
            return Desktop::Current().FindWindow(area.GetParentWindow()->GetWindowRef());
        };
        define("isOpen", [](xVergoPlugIn&, const std::vector<int32_t>&) {});
        define("checkDocument",
               [](xVergoPlugIn& area, const std::vector<int32_t>&) { CheckDocument(area.GetDocument()); });
        define("resize", [=](xVergoPlugIn& area, const std::vector<int32_t>& size) {
            platform::Window* const own = find(area);
            const platform::Rect& old = own->GetBounds();
            own->SetBounds({old.left, old.top, old.left + size[0], old.top + size[1]});
            host::Script().Post({.kind = Event::kResized, .window = own->GetRef()});
        });
        // One soon after the other, so that menus that open are there for the next one.
        define("clicks", [=](xVergoPlugIn& area, const std::vector<int32_t>& points) {
            const platform::Rect bounds = find(area)->GetBounds();
            for (size_t i = 0; i + 1 < points.size(); i += 2)
                host::ClickAt({bounds.left + points[i], bounds.top + points[i + 1]}, 0);
        });
    }

    TemporaryFolder folder;
    DocumentWindow window;
};

INSTANTIATE_TEST_SUITE_P(OnScreensWithPixelsInAPoint, RandomUser, testing::Values(1, 2));

TEST_P(RandomUser, BreaksNothing) {
    if (const char* const file = std::getenv("REPLAY")) {
        std::ifstream steps(file);
        for (std::string line; !HasFailure() && std::getline(steps, line);) Do(line.substr(0, line.find(' ')));
        return;
    }
    window.host.GetLanguage().Run("log = io.open('random-user.log', 'w')");
    std::mt19937 random(uint32_t(std::stoul(GetSetting("SEED", "1"))));
    for (int32_t i = std::stoi(GetSetting("ACTIONS", "150")); i > 0 && !HasFailure(); i--) Do(std::to_string(random()));
}
