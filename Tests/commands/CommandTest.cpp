/*
 * Runs Lua programs against the package's commands and checks their values, error codes, options
 * and installed methods. A failed assert raises a program error, which the fixture's Run turns
 * into a test failure. Where a program cannot see enough, a test calls the package or a document
 * directly, on the same state the program has just changed. Reference 0 stands for no area, or for
 * all of them where a method or option is set.
 */
#include "commands/CommandFixture.h"

using namespace oldpack;

// A name that is not installed still gets a number that leads back to it. Colours keep only the
// high byte of each 16-bit part: 65535 becomes 0xFF, which splits into 255 * 256 = 65280, so the
// way back is not exact.
TEST_F(CommandTest, FontsAndColours) {
    Run(R"(
        local number = GetFontNumber("No Such Font")
        assert(GetFontName(number) == "No Such Font")
        local names = GetFontList()
        assert(#names > 0 and GetFontName(GetFontNumber(names[1])) == names[1])

        assert(MakeColor(65535, 32768, 0) == 0xFF8000)
        local red, green, blue = SplitColor(0xFF8000)
        assert(red == 65280 and green == 32768 and blue == 0)
    )");
}

// The handler is called five times: for the four commands that need an area and for
// GetLastError(0), which itself fails and reports. GetSelection inside the handler fails too but
// is not reported, or the handler would call itself without end. The commands still return values,
// such as -1 for a search that found nothing.
TEST_F(CommandTest, WithoutAnAreaCommandsFailWithTheirFirstValues) {
    Run(R"(
        assert(GetErrorText(999) == "" and GetErrorText(1103) == "" and #GetErrorText(1102) > 0)
        assert(#GetErrorText(1022) > 0)

        local count = 0
        function OnError(area, code, text)
            assert(area == 0 and code == 1022 and text == GetErrorText(1022))
            count = count + 1
            GetSelection(4711) -- fails again, but nobody is told
        end
        SetErrorMethod("OnError")
        assert(CmdGetErrorMethod(0) == "OnError")

        assert(CmdFind(0, "text", 0, 0, 0) == -1)
        assert(GetLastError(0) == 1022)
        assert(CmdGetTextProperty(0, 8) == 0.0)
        local kind, flag, target, label, parameter = CmdGetHyperlink(0)
        assert(kind == -1 and flag == 0 and target == "" and label == "" and parameter == 0)
        local info = table.pack(CmdGetDocumentInfo(0))
        assert(info[1] == "" and info[6].year == 0 and info[10] == 0)
        assert(count == 5, count)

        SetErrorMethod("")
        GetSelection(0)
        assert(count == 5)
        assert(GetPageOfCharacter(0, 1) == 0 and GetPrintingPage() == 1 and Reserved91() == 0)
    )");
}

// Each command is first called without values, and the number it takes is read from the message of
// that error. Then it gets the unknown reference 4711 and zeros, except for a picture, where nil
// is needed. The codes are strung together, so a command that reports twice fails as well. The
// final count guards against a loop that matches nothing.
TEST_F(CommandTest, EveryCommandAsksForItsArea) {
    Run(R"(
        local withoutArea = {CmdFindInDocumentData = true, CmdGetErrorMethod = true}
        local codes
        function OnError(area, code) codes = codes .. code end
        SetErrorMethod("OnError")
        local count = 0
        for name, command in pairs(_G) do
            if name:find("^Cmd") and not withoutArea[name] then
                local takes = tonumber(select(2, pcall(command)):match("takes (%d+) values"))
                local values = {4711}
                for i = 2, takes do values[i] = 0 end
                if name == "CmdInsertPicture" then values[2] = nil end
                codes = ""
                command(table.unpack(values, 1, takes))
                if codes ~= "1022" then error(name .. ": " .. codes) end
                count = count + 1
            end
        end
        assert(count > 70)
    )");
}

// The text of option 6 is kept only while its value is not 0. Each of the four invalid numbers
// fails once when set and once when read, which makes the eight codes.
TEST_F(CommandTest, OptionsOfNewDocuments) {
    Run(R"(
        local function option(number)
            local value, text = CmdGetOption(0, number)
            return value, text
        end
        assert(option(8) == 170 and option(17) == 3600 and option(16) == 0)
        CmdSetOption(0, 6, 1, "kept")
        local flag, text = option(6)
        assert(flag == 1 and text == "kept")
        CmdSetOption(0, 6, 0, "dropped")
        flag, text = option(6)
        assert(flag == 0 and text == "")

        SetOptions(0, 0, 0, 1, 1, 1)
        assert(option(0) == 0 and option(1) == 1 and option(2) == 0)
        SetOptions(0, 0, 2, 0, 0, -1)
        assert(option(0) == 0 and option(2) == 0)

        local codes = {}
        function OnError(area, code) codes[#codes + 1] = code end
        SetErrorMethod("OnError")
        for _, number in ipairs{-1, 3, 13, 19} do
            CmdSetOption(0, number, 1, "")
            assert(option(number) == 0)
        end
        assert(#codes == 8 and codes[1] == 1089 and codes[8] == 1089)
    )");
    VStr<1> none;
    int16_t low = 0;
    EXPECT_EQ(Package().SetOption(8, 70000, none), 0);
    EXPECT_EQ(Package().GetOption(8, low, none), 0);
    // GetOption hands out only 16 bits, so 70000 arrives as 4464, while GetOptionValue below gives
    // the whole number.
    EXPECT_EQ(low, int16_t(70000));
    EXPECT_EQ(Package().GetOptionValue(8), 70000);
    // Option 0, unlike option 8, does not keep the whole number: the low 16 bits of 65536 are 0.
    Package().SetOption(0, 65536, none);
    EXPECT_EQ(Package().GetOptionValue(0), 0);
}

// Methods can be set for events up to 14 but asked for only from -1 to 10, so 11 gives an empty
// name although it was set. -1 has a name of its own, which the later numbers do not overwrite.
TEST_F(CommandTest, MethodsForAllAreasCanBeAskedFor) {
    Run(R"(
        CmdSetCommandMethod(0, "Command")
        assert(CmdGetCommandMethod(0) == "Command")
        for event = -2, 15 do SetEventMethod(0, event, "Event" .. event) end
        for event, name in pairs{[-2] = "", [-1] = "Event-1", [10] = "Event10", [11] = "", [15] = ""} do
            assert(CmdGetEventMethod(0, event) == name)
        end
    )");
}

// The area's own method for an event comes before the one set for all areas, and -1 covers every
// event without its own. The result is what the method returns: the call with area 0 reaches All,
// but from differs from area, so it is false.
TEST_F(CommandTest, EventsGoToTheFirstMethodThatIsFree) {
    xVergoPlugIn& added = AddArea("area");
    added.GetMethods().events[0].SetName(VStr<31>("Own"));
    const QoAreaRef area = added.GetRef();
    Run(R"(
        called = {}
        local function note(name)
            return function(from, shift, option, command, event, extra)
                called[#called + 1] = name .. event .. ":" .. extra
                return from == area
            end
        end
        Own, All = note "own", note "all"
        SetEventMethod(0, -1, "All")
    )");
    // Characters reach the method in Mac Roman, where é is 142.
    EXPECT_TRUE(Package().CallEventMethod(area, xVergoHostEvent::kKey, u'é'));
    EXPECT_TRUE(Package().CallEventMethod(area, xVergoHostEvent::kActivation, 1));
    EXPECT_FALSE(Package().CallEventMethod(0, xVergoHostEvent::kActivation, 0));
    Run(R"(assert(table.concat(called, " ") == "own0:142 all5:1 all5:0", table.concat(called, " ")))");

    // With too little stack the method is not called, which counts as not handled and brings one
    // alert.
    freeStack = 15999;
    EXPECT_FALSE(Package().CallEventMethod(area, xVergoHostEvent::kKey, 1));
    EXPECT_EQ(host.TakeAlerts().size(), 1);
}

// The loop variable hides the global area, so the same checks run for 0 and for the new area.
TEST_F(CommandTest, MethodsAreInstalledForOneAreaOrAll) {
    AddArea("area");
    Run(R"(
        for _, area in ipairs{0, area} do
            CmdSetCommandMethod(area, "Command" .. area)
            assert(CmdGetCommandMethod(area) == "Command" .. area)
            for _, event in ipairs{-1, 10} do
                SetEventMethod(area, event, "Event" .. area)
                assert(CmdGetEventMethod(area, event) == "Event" .. area)
            end
            SetActionMethod(area, "Action")
        end
        for event, code in pairs{[-2] = 1044, [14] = 0, [15] = 1044} do
            SetEventMethod(area, event, "Event")
            assert(GetLastError(area) == code)
        end
        CmdGetEventMethod(area, 11)
        assert(GetLastError(area) == 1044)
    )");
}

// Asking for the error calls the handler again, hence seen is 2. The handler's own command on
// second succeeds and must neither clear the 1044 of first nor leave either document marked as in
// a command.
TEST_F(CommandTest, ErrorsStayWithTheirDocument) {
    xVergoDocument &first = AddArea("first").GetDocument(), &second = AddArea("second").GetDocument();
    Run(R"(
        function OnError(area, code)
            assert(area == first and code == 1044)
            seen = (seen or 0) + 1
            SetActionMethod(second, "Other")
        end
        SetErrorMethod("OnError")
        SetEventMethod(first, 99, "")
        assert(seen == 1)
        GetLastError(first)
        assert(seen == 2)
    )");
    EXPECT_EQ(first.GetLastError(), 1044);
    EXPECT_EQ(second.GetLastError(), 0);
    EXPECT_FALSE(first.IsInCommand());
    EXPECT_FALSE(second.IsInCommand());
}

// Each with values from the edges of its kinds, on a document that has something of everything.
TEST_F(CommandTest, NoValueBreaksACommand) {
    Run("host.printTo([[" + preferences.folder.Path("printed.pdf") + "]])");
    // The program contains a bracket followed by a quote, which would end a raw string without its
    // own delimiter.
    Run(R"lua(
        local names, signatures = {}, {}
        for line in host.readFile("Resources/Routines.txt"):gmatch("[^\n]+") do
            local signature, name = line:match('^        "(.*)"$'), line:match("^        ([%w_-]+)$")
            if signature then signatures[#signatures + 1] = signature elseif name then names[#names + 1] = name end
        end
        assert(#names > 170 and #names == #signatures)

        local picture, bytes = GetDocumentPicture(area), CmdSaveToHandle(area, 0)
        local values = {
            i = {-32768, -1, 0, 1, 2, 7, 300, 32767}, l = {-2147483648, -1, 0, 1, 5, 2147483647},
            r = {-1e300, -1, 0, 0.5, 72, 1e300, 0/0, 1/0}, t = {"", "a", ("text "):rep(99), "a\rb\t\u{AD}😀"},
            p = {nil, picture}, b = {"", bytes, picture}, h = {"", bytes, bytes:sub(1, 50)}, v = {{blob = ""}},
        }
        local counts = {i = 8, l = 6, r = 8, t = 4, p = 2, b = 3, h = 3, v = 1}
        math.randomseed(1)
        local function fill()
            area = NewOffscreenArea()
            InsertText(area, "one two\rthree\u{AD}\tfour")
            InsertPicture(area, picture)
            CmdInsertPicture(area, picture, 1, 10, 10, 0, 0)
            CmdInsertDateTime(area, 3, 0)
            CmdInsertHyperlink(area, 1, 1, "http://example.org", "link", 0)
            SetSelection(area, math.random(0, 25), math.random(0, 25))
        end
        for i, name in ipairs(names) do
            for _ = 1, _G[name] and name ~= "PrintDocument" and 3 or 0 do -- which would make 32767 copies
                fill()
                local given, count = {}, 0
                for direction, kind in signatures[i]:gsub("=.*", ""):gmatch("([>&]?)(%a)") do
                    if direction ~= ">" then
                        count = count + 1
                        given[count] = area
                        if kind ~= "a" then given[count] = values[kind][math.random(counts[kind])] end
                    end
                end
                _G[name](table.unpack(given, 1, count))
                if name ~= "DeleteOffscreenArea" then
                    GetSelectedText(area)
                    DeleteOffscreenArea(area)
                end
            end
        end
        host.printTo(nil)
    )lua");
    // How many alerts come up depends on the values drawn, so they are discarded uncounted.
    host.TakeAlerts();
}
