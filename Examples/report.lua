-- Builds a report of several pages with no file to begin with: style sheets, tab stops, bullets, borders, pictures,
-- links, and headers and footers that know their page and the date. Shows what programs can ask of a document.

local BOLD, ITALIC, FONT_SIZE, COLOUR = 0, 1, 8, 9
local ALIGNMENT, SPACING, BULLET, LEFT, FIRST_LINE, BACKGROUND = 32, 33, 34, 35, 36, 38
local BORDER_COLOUR, BORDER_KIND, BORDER_LEFT, BORDER_TOP, BORDER_BOTTOM, BORDER_SPACE = 39, 40, 41, 46, 47, 45
local BLUE, GREY, PALE = 0x2A60B0, 0x707070, 0xEEF3FA
local TAB_LEFT, TAB_CENTRE, TAB_RIGHT, TAB_DECIMAL, TAB_BAR = 1, 2, 3, 4, 5

local report = NewOffscreenArea()

local function check()
    local code = GetLastError(report)
    if code ~= 0 then error(GetErrorText(code), 3) end
end

local END = 0x7FFFFFFF -- selections are cut to the text
local function goToEnd()
    SetSelection(report, END, END)
    return (GetSelection(report))
end

-- Adds a text at the end and formats it; its tab stops are {position, kind, leader}.
local function add(text, properties, tabs)
    local start = goToEnd()
    InsertText(report, text)
    check()
    SetSelection(report, start, END)
    CmdSetTextProperty(report, FIRST_LINE, 0) -- which may not reach beyond the left indent that comes
    for property = BOLD, BORDER_BOTTOM do
        if properties[property] then CmdSetTextProperty(report, property, properties[property]) end
        check()
    end
    for _, tab in ipairs(tabs or {}) do
        CmdAddTab(report, tab[1], tab[2], tab[3] or "")
        check()
    end
end

local plain = {[BOLD] = 0, [ITALIC] = 0, [FONT_SIZE] = 11, [COLOUR] = 0, [ALIGNMENT] = 0, [SPACING] = 1.0, [BULLET] = 0,
               [LEFT] = 0, [FIRST_LINE] = 0, [BACKGROUND] = -1, [BORDER_LEFT] = 0, [BORDER_TOP] = 0, [BORDER_BOTTOM] = 0}
local function styled(changes)
    local properties = {}
    for property, value in pairs(plain) do properties[property] = value end
    for property, value in pairs(changes) do properties[property] = value end
    return properties
end

-- Headings have a style sheet, so that all of them can change at once.
local headingStyle = CmdCreateStyleSheet(report, "Heading", 1, "")
for property, value in pairs(styled{[BOLD] = 1, [FONT_SIZE] = 15, [COLOUR] = BLUE, [SPACING] = 1.3}) do
    CmdSetStyleSheetProperty(report, headingStyle, property, value, 1)
    check()
end
local function addHeading(text)
    add(text .. "\r", plain)
    CmdApplyStyleSheet(report, headingStyle)
    check()
end

local body = styled{[ALIGNMENT] = 3, [SPACING] = 1.2}
local point = styled{[BULLET] = string.byte("l"), [LEFT] = 18, [FIRST_LINE] = -12, [SPACING] = 1.2}

-- Lengths in points, A4, room for headers.
for _, setting in ipairs{{21, 2}, {37, 595}, {38, 842}, {29, 64}, {30, 64}, {31, 92}, {32, 92}} do
    CmdSetDocumentProperty(report, setting[1], setting[2])
    check()
end

add("Harbour Works\r", styled{[BOLD] = 1, [FONT_SIZE] = 30, [COLOUR] = BLUE})
add("Report on the third quarter\r", styled{[FONT_SIZE] = 14, [COLOUR] = GREY, [BORDER_BOTTOM] = 1, [BORDER_KIND] = 0,
                                             [BORDER_COLOUR] = BLUE, [BORDER_SPACE] = 6})

add("\r", plain)
addHeading("What happened")
add("The quay was open on every day of the quarter, and more ships called than in any summer before. Repairs to the " ..
    "north wall took eleven days less than planned, since the weather held and the stone came by sea. The office moved " ..
    "into the old customs house in August; nobody who needed a berth had to wait for it.\r\r", body)
add("the north wall stands on new foundations\r", point)
add("two cranes were replaced, and the third was inspected\r", point)
add("the harbour pilots now share one office and one telephone\r", point)
add("\r", plain)

addHeading("Ships and goods")
local columns = {{90, TAB_BAR}, {150, TAB_CENTRE}, {290, TAB_DECIMAL}, {455, TAB_RIGHT, "."}}
add("Month\t\tShips\tTonnes\tDues\r", styled{[BOLD] = 1, [BACKGROUND] = PALE, [BORDER_TOP] = 1, [BORDER_BOTTOM] = 1,
                                          [BORDER_COLOUR] = BLUE, [BORDER_SPACE] = 2},
    {columns[1], columns[2], columns[3], {455, TAB_RIGHT}})
add("July\t\t148\t12840.5\t31,204\rAugust\t\t163\t9211.25\t33,870\rSeptember\t\t131\t14002.75\t29,455\r\r",
    styled{[SPACING] = 1.3}, columns)

-- A picture in the text: the first page of another document.
local plan = NewOffscreenArea()
for _, setting in ipairs{{4, 0}, {5, 0}, {21, 2}, {29, 18}, {30, 18}, {31, 18}, {32, 18}, {37, 300}, {38, 110}} do
    CmdSetDocumentProperty(plan, setting[1], setting[2])
end
InsertText(plan, "Berths 1 to 4: ferries\rBerths 5 to 9: freight\rBerth 10: pilots")
SetSelection(plan, 0, END)
CmdSetTextProperty(plan, FONT_SIZE, 18)
CmdSetTextProperty(plan, COLOUR, BLUE)
local picture = CmdGetPageImage(plan, 0)
DeleteOffscreenArea(plan)

addHeading("The berths")
goToEnd()
CmdInsertPicture(report, picture, 0, 0, 0, 0, 0)
check()
-- The same picture small, in the corner of the first page.
CmdInsertPicture(report, picture, 1, 440, 92, 0, 0)
CmdSetPagePicture(report, 1, 1, 0, 0, 440, 92, 91, 33)
check()
add("\rThe plan is kept at ", body)
goToEnd()
CmdInsertHyperlink(report, 1, 1, "https://harbour.example/plan", "harbour.example/plan", 0)
check()
add(".\r\r", body)

addHeading("From the log")
for day = 1, 30 do
    add(("%d September: "):format(day), styled{[BOLD] = 1, [ALIGNMENT] = 3})
    add(day % 3 == 0 and "fog until noon, and no traffic before it lifted; the ferry made up its time by the evening.\r"
        or "wind from the west, all berths taken, and the last ship cleared before dark.\r", styled{[ALIGNMENT] = 3})
end

-- Headers and footers are texts of their own.
CmdSetDocumentProperty(report, 4, 1)
CmdSetDocumentProperty(report, 5, 1)
CmdSelectArea(report, 1)
add("Harbour Works\tThird quarter\t", styled{[FONT_SIZE] = 9, [COLOUR] = GREY}, {{233, TAB_CENTRE}, {467, TAB_RIGHT}})
goToEnd()
CmdInsertDateTime(report, 3, 0)
check()
CmdSelectArea(report, 2)
add("Page ", styled{[FONT_SIZE] = 9, [COLOUR] = GREY, [ALIGNMENT] = 1})
goToEnd()
CmdInsertPageNumber(report, 0, 0)
add(" of ", styled{[FONT_SIZE] = 9, [COLOUR] = GREY, [ALIGNMENT] = 1})
goToEnd()
CmdInsertPageNumber(report, 0, 1)
check()
CmdSelectArea(report, 0)

local path = arg[1] or "report.pdf"
host.printTo(path)
PrintDocument(report, 0, 1)
check()
print(("%d pages are in %s"):format(CmdCount(report, 11), path))
DeleteOffscreenArea(report)
