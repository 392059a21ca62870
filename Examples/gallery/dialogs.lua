-- Snapshots of the dialogs as users have them, over a letter. First argument: the folder.

local folder = arg[1]
local letter = NewOffscreenArea()
OpenDocumentFile(letter, "../letter.rtf", "RTF ")
assert(GetLastError(letter) == 0, GetErrorText(GetLastError(letter)))
for page = 2, 5 do
    SetSelection(letter, 99999, 99999)
    CmdExecuteMenuCommand(letter, 406)
    InsertText(letter, "This is page " .. page .. ", wich follows.")
end
local customers = host.table("Customers", {"Name alpha", "City alpha", "Since date", "Balance real"})
for _, name in ipairs{"Ada Wren", "Joaquín Ferrer", "Łucja Nowak"} do customers:add{Name = name} end
customers:select()
variables.logo = CmdGetPageImage(letter, 1)
SetSelection(letter, 0, 40)

local function snapshot(dialog, what) dialog:snapshot(folder .. "/" .. dialog.form .. " " .. what .. ".png") end

-- Each by its command. What it is given shows it at work; dialogs that it opens are drawn, too.
local dialogs = {
    {751, function(dialog)
        dialog.chkBold = true
        dialog.popTextColor = "Blue"
    end},
    {752, function(dialog)
        dialog.droBullet = "Square"
        dialog.vLeftIndent = 1
    end},
    {753, function(dialog)
        dialog:click("butAdd")
        dialog:click("butAdd")
        dialog.arbDecimal = true
    end},
    {754, function(dialog) dialog.chkAll = true end},
    {756, function(dialog)
        dialog.droNbColumns = 3
        dialog.VerticalSeparator = true
    end},
    {724},
    {801, function(dialog) dialog.vTitle = "Letter to a Customer" end},
    {105, function(dialog) dialog.ckbOppositePages = true end},

    {208, function(dialog)
        dialog.cboFindList = "account"
        dialog:click("butFindStyleSheet")
    end},
    {210, function(dialog)
        dialog.cboFindList = "account"
        dialog.cboReplaceList = "balance"
        dialog:click("butReplaceCharacters")
    end},
    {107, function(dialog)
        snapshot(dialog, "whole page")
        dialog.ddZoom = "150 %"
        dialog.p1 = 1
    end},
    {807},
    {408, function(dialog)
        dialog.droTemplate = "Blue Stripes"
        dialog.tabSettings = "Lines"
        dialog.rbLineValue2 = true
        snapshot(dialog, "lines")
        dialog.tabSettings = "Columns"
        dialog.rbValue2 = true
        dialog.droColumn = 2
        dialog:click("butQoField")
        snapshot(dialog, "columns")
        dialog.tabSettings = "Table"
    end},
    {409, function(dialog)
        dialog.droSubset = "Greek and Coptic"
        dialog.vCurText = "αβγ"
    end},
    {1028, function(dialog) snapshot(dialog, "symbols") end},
    {401, function(dialog) dialog.ListHour = 3 end},
    {402},
    {407, function(dialog) dialog.vFields = "[Customers]Since" end},
    {413, function(dialog)
        dialog.vTitle = "Our shop"
        dialog.rb2 = true
    end},
    {414, function(dialog) dialog.vTitle = "<hr class=\"fold\">" end},
    {106},
    {108},
    {109, function(dialog)
        dialog:click("butFind")
        dialog:click("butSort")
    end},
    {10},
    {802},
    {805},
    {407, function(dialog)
        dialog.vTab = "Expression"
        dialog:click("bEdit")
        dialog.vFormula = "logo"
    end, true},
    {755, function(dialog)
        dialog:click("butNew")
        dialog.ListStyles = "Normal"
        dialog:click("butEdit")
        dialog.ListStyles = "Quotation"
    end},
}
local drawn = {} -- a dialog that opens from others, too, is shown as its own command has it
local nested = {
    vgChooseFont = function(dialog) dialog.chkBold = true end,
    vgPastePicture = function(dialog) dialog.aWhere2 = true end,
    vgNewStyle = function(dialog) dialog.rbChoice3 = true end,
    vgEditStyle = function(dialog)
        if dialog.vStyleName == "Normal" then return end
        dialog.vStyleName = "Quotation"
        dialog.ckbUseTabulations = true
    end,
}

local function show(command, use, accepts)
    local first
    host.answer(function(dialog)
        first = first or dialog.form
        if dialog.form == first then
            if use then use(dialog) end
        elseif nested[dialog.form] then
            nested[dialog.form](dialog)
        end
        if not drawn[dialog.form] then dialog:snapshot(folder .. "/" .. dialog.form .. ".png") end
        drawn[dialog.form] = true
        return accepts or dialog.form ~= first
    end)
    CmdExecuteMenuCommand(letter, command)
end
for _, entry in ipairs(dialogs) do show(table.unpack(entry)) end

-- A picture in the text, and the one that went onto the page.
SetSelection(letter, 0, 0)
CmdInsertPicture(letter, variables.logo, 0, 0, 0, 0, 0)
SetSelection(letter, 0, 1)
show(757)
CmdSelectPagePicture(letter, 1)
show(757)

-- What a person is asked while documents are opened, printed and closed.
local function chunk(tag, data) return tag .. string.pack(">s4", data) end
local paragraph = chunk("PARA", ("\0"):rep(4)) .. chunk("TEXT", "Dear Ada") .. chunk("STYL", "")
local older = chunk("FORM", "QVRT" .. chunk("FORM", "PARA" .. paragraph))
local damaged = folder .. "/damaged.rtf"
host.writeFile(damaged, "{\\rtf1 Dear Ada")
host.table("Letters", {"Letter_ blob"}):add{Letter_ = {blob = older}}

host.answer(function(dialog)
    if dialog.form == "File" then dialog.path = damaged return end
    if dialog.form == "Print" then dialog.paper = "A5" return end
    if dialog.form == "vgReplace" then
        dialog.cboFindList, dialog.cboReplaceList = "Ada", "Bob"
        return dialog:click("butAll")
    end
    dialog:snapshot(folder .. "/" .. dialog.form .. ".png")
    if dialog.form == "vgCanDelete" or dialog.form == "vgReplaceLetter" then dialog:click("butNo") end
    return dialog.form ~= "vgPaperSize"
end)
local form = host.form{areas = {letter = {0, 0, 600, 400}}, fields = {letter = "Letters.Letter"}}
for _, command in ipairs{110, 110, 102, 108, 210} do CmdExecuteMenuCommand(form.letter, command) end
InsertText(form.letter, "My ")
CmdExecuteMenuCommand(form.letter, 101)
InsertText(form.letter, "My ")
form:key("n", "command")
InsertText(form.letter, "My ")
local other = host.form{areas = {letter = {0, 0, 600, 400}}, fields = {letter = "Letters.Letter"}}
InsertText(form.letter, "My ")
InsertText(other.letter, "Our ")
form:close()
other:close()
os.remove(damaged)
os.remove(arg[0]:match(".*/") .. "Letter_.QVT") -- the template
