-- Style sheets: formats with a name. Those who use one change together.
local BOLD, SIZE = 0, 8

local area = NewOffscreenArea()
InsertText(area, "First chapter\rIt was a dark night.\rSecond chapter\rThe morning was no better.")

local heading = CmdCreateStyleSheet(area, "Heading", 1, "")  -- for whole paragraphs, without a key
CmdSetStyleSheetProperty(area, heading, BOLD, 1, 1)
CmdSetStyleSheetProperty(area, heading, SIZE, 16, 1)
for _, paragraph in ipairs{1, 3} do
    SelectByKind(area, 2, paragraph, paragraph)
    CmdApplyStyleSheet(area, heading)
end

CmdSetStyleSheetProperty(area, heading, SIZE, 20, 1)
CmdReapplyStyleSheet(area, heading)
assert(CmdGetTextProperty(area, SIZE) == 20)
assert(CmdGetStyleSheetInfo(area, heading) == "Heading")
DeleteOffscreenArea(area)
