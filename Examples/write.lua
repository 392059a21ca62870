-- Opens a letter in a window, ready to be written in. With --window it is a real one. It also shows how a program takes
-- part in what the menus do: every document that is made or opened here has headings to choose from.

local NEW, OPEN = 101, 102                                          -- menu commands
local VIEW, FRAMES = 1, 3                                           -- properties of a document
local MODIFIED, ZOOM = 3, 13                                        -- options
local BOLD, SIZE, COLOUR, SPACING, BULLET, LEFT, FIRST_LINE = 0, 8, 9, 33, 34, 35, 36 -- properties of text
local STYLE_SHEETS, BLUE, DISC = 12, 0x2A60B0, 108

local form = host.form{width = 1100, height = 820, areas = {letter = {0, 0, 1100, 820}}}
local letter = form.letter

local function prepare()
    local modified = CmdGetOption(letter, MODIFIED)
    CmdSetDocumentProperty(letter, VIEW, 0) -- pages, as they will be printed
    CmdSetDocumentProperty(letter, FRAMES, 0)
    CmdSetOption(letter, ZOOM, 130, "")
    if CmdCount(letter, STYLE_SHEETS) == 1 then
        for level, size in ipairs{18, 14, 12} do
            local heading = CmdCreateStyleSheet(letter, "Heading " .. level, 1, "")
            for property, value in pairs{[BOLD] = 1, [SIZE] = size, [COLOUR] = BLUE} do
                CmdSetStyleSheetProperty(letter, heading, property, value, 1)
            end
        end
    end
    CmdSetOption(letter, MODIFIED, modified, "")
end

function OnCommand(area, command)
    CmdExecuteMenuCommand(area, command)
    if command == NEW or command == OPEN then prepare() end
end
CmdSetCommandMethod(letter, "OnCommand")

-- The letter: head and foot come from a file, the rest is written here.
OpenDocumentFile(letter, "letter.rtf", "RTF ")
prepare()

