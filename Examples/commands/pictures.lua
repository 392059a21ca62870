-- Pictures: in the text, where they count as one character, and on pages, where they are counted from 1.
local area = NewOffscreenArea()
CmdSetDocumentProperty(area, 21, 2)                         -- lengths are points
InsertText(area, "The first page as a picture: ")
local picture = CmdGetPageImage(area, 0)

CmdInsertPicture(area, picture, 0, 0, 0, 0, 0)              -- page 0: into the text
SelectByKind(area, 4, 1, 1)                                 -- the first picture
CmdSetPictureSize(area, 105, 148)
assert(CmdGetPictureSize(area) == 105)

CmdInsertPicture(area, picture, 1, 300, 400, 1, 0)          -- on page 1, behind the text
CmdSetPagePicture(area, 1, 1, -1, -1, -1, -1, 210, 297)     -- scales it, and keeps the rest
local page, behind, _, left, top, width = CmdGetPagePicture(area, 1)
assert(page == 1 and behind == 1 and left == 300 and top == 400 and width == 210)
assert(CmdCount(area, 3) == 1 and CmdCount(area, 13) == 1)
DeleteOffscreenArea(area)
