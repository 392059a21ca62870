-- Opens a letter in a window, ready to be written in. With --window it is a real one; an argument names a file for its
-- picture. The program takes part in what the menus do: whatever is begun or opened here has headings to choose from.

local NEW, OPEN = 101, 102                                -- menu commands
local VIEW, FRAMES = 1, 3                                 -- properties of documents
local UNDO, MODIFIED, ZOOM = 2, 3, 13                     -- options
local BOLD, ITALIC, SIZE, COLOUR, BULLET, LEFT = 0, 1, 8, 9, 34, 35 -- properties of text
local NORMAL, HEADING_1, HEADING_2 = 1, 2, 3              -- style sheets
local STYLE_SHEETS = 12                                   -- counted
local BLUE, DISC, TAB_LEFT, END = 0x2A60B0, 108, 1, 0x7FFFFFFF

local form = host.form{width = 1100, height = 820, areas = {letter = {0, 0, 1100, 820}}}
local letter = form.letter

local function prepare()
    if CmdCount(letter, STYLE_SHEETS) > 1 then return end -- it has its own, or the user thought better of it
    local modified = CmdGetOption(letter, MODIFIED)
    CmdSetDocumentProperty(letter, VIEW, 0) -- pages, as they will be printed
    CmdSetDocumentProperty(letter, FRAMES, 0)
    CmdSetOption(letter, ZOOM, 130, "")
    for level, size in ipairs{18, 14, 12} do
        local heading = CmdCreateStyleSheet(letter, "Heading " .. level, 1, "")
        for property, value in pairs{[BOLD] = 1, [SIZE] = size, [COLOUR] = BLUE} do
            CmdSetStyleSheetProperty(letter, heading, property, value, 1)
        end
    end
    CmdSetOption(letter, MODIFIED, modified, "")
end

function OnCommand(area, command)
    CmdExecuteMenuCommand(area, command)
    if command == NEW or command == OPEN then prepare() end
end
CmdSetCommandMethod(letter, "OnCommand")

-- Head and foot of the letter come from a file, the text between them from here.
SetAutoRedraw(letter, 0)
OpenDocumentFile(letter, "letter.rtf", "RTF ")
if GetLastError(letter) ~= 0 then error("letter.rtf: " .. GetErrorText(GetLastError(letter))) end
prepare()
FindText(letter, "[Name]", 0, 1)
SetSelection(letter, GetSelection(letter), END)
CmdDeleteSelection(letter)

local function add(text, sheet, properties, tab)
    SetSelection(letter, END, END)
    local start = GetSelection(letter)
    InsertText(letter, (text or "") .. "\r")
    SetSelection(letter, start, END)
    CmdApplyStyleSheet(letter, sheet or NORMAL)
    for property, value in pairs(properties or {}) do CmdSetTextProperty(letter, property, value) end
    if tab then CmdAddTab(letter, tab, TAB_LEFT, "") end
end

add "Ada Wren\r4 Harbour Row\rWhitby YO21 3PU\r"
add("Welcome aboard", HEADING_1)
add "\rDear Ada,\r"
add "this letter is yours to change. Click anywhere and write, or choose New from the File menu for an empty page.\r"
add("Worth a try", HEADING_2)
add("give a line the look of a heading: the first list above the page has three\r" ..
    "drop a picture where it belongs, or paste it\rinsert a table, and write into its cells",
    NORMAL, {[BULLET] = DISC, [LEFT] = 0.5})
add()
add("Good to know", HEADING_2)
add("Ctrl+F\tfinds a word\rCtrl+K\tmakes a link\rCtrl+Z\ttakes back what went wrong\r", NORMAL, {}, 3)
add "With kind regards,\r\r"
add("Edith Marsh", NORMAL, {[ITALIC] = 1})

SetSelection(letter, 0, 0)
FindText(letter, "this letter is yours to change.", 0, 1)
CmdSetOption(letter, UNDO, 0, "") -- forgets what was done here
CmdSetOption(letter, UNDO, 1, "")
CmdSetOption(letter, MODIFIED, 0, "")
SetAutoRedraw(letter, 1)

if arg[1] then form:snapshot(arg[1]) end
