// An area of the plug-in on a dialog's form: it draws, takes clicks and keys, and may close the dialog.
#include "controls/VClic.h"
#include "dialogs/DialogFixture.h"
#include "host/VDialQo.h"
#include "support/Folders.h"

#include <filesystem>

using namespace oldpack;

namespace {

// The view refers to the dialog and the dialog creates the view, so the view's methods are defined
// after both.
class ColorDialog;

// Writes what happens to it into the dialog, where the test can read it after the modal loop. It
// keeps a plain reference, so the dialog must outlive it.
struct ColorView : VView {
    ColorView(VView* inParent, ColorDialog& inDialog) : VView(inParent), dialog(inDialog) { SetFocusable(true); }

    void Draw(VPainter&) override;
    bool MouseDown(VClic& ioClick) override;
    KeyAnswer KeyDown(VKeySwitch& ioKey) override;

    ColorDialog& dialog;
};

class ColorDialog : public VDialQo {
public:
    ColorDialog() : VDialQo(nullptr, "colors") {}

    int32_t drawn = 0, clicked = 0; // its width; where
    std::u16string typed;

private:
    bool FillLists() override {
        // The name must be the one that the form file gives its area.
        InstallUserObject("usrColor");
        return true;
    }
    std::unique_ptr<VArea> CreateUserArea(std::string_view inName, const QoAreaBlock& inBlock) override {
        auto area = std::make_unique<VPlugIn>(1, inBlock);
        area->SetFocusable(true);
        // Make creates the view inside the area, and the area then gets it as its client view; the
        // caller receives the area with the view in it.
        area->SetClientView(&area->Make<ColorView>(*this));
        return area;
    }
};

void ColorView::Draw(VPainter&) { dialog.drawn = GetWidth(); }

bool ColorView::MouseDown(VClic& ioClick) {
    dialog.clicked = ioClick.x;
    return true;
}

VFrame::KeyAnswer ColorView::KeyDown(VKeySwitch& ioKey) {
    dialog.typed += ioKey.GetCharacter();
    // The character is appended before this, so typed includes the "!" that accepts the dialog.
    if (ioKey.GetCharacter() == u'!') dialog.Accept();
    return kKeyHandled;
}

} // namespace

TEST_F(DialogTest, AreasOnForms) {
    const TemporaryFolder folder;
    // The form has to exist before the dialog named "colors" is built from it. It lies outside the
    // temporary folder and is therefore removed by hand at the end.
    WriteContents("Forms/colors.txt", "form colors\n"
                                      "    area usrColor width=100 height=50\n"
                                      "    field vName\n"
                                      "    buttons\n"
                                      "        button butOK \"OK\" accept default\n");
    // The handler is set beforehand because DoModal doesn't return until the dialog is closed,
    // which the "!" typed last brings about.
    Run("host.answer(function(d) d:click(70, 30) d:type('ab') d:snapshot('" + folder.Path("dialog.png") +
        "') d:type('!') end)");
    ColorDialog dialog;
    EXPECT_TRUE(dialog.DoModal());
    EXPECT_EQ(dialog.drawn, 100);
    // The click at 70 on the form arrives as 50, counted from the left edge of the area, which
    // lies 20 further in.
    EXPECT_EQ(dialog.clicked, 50);
    EXPECT_EQ(dialog.typed, u"ab!");
    Run("host.answer(nil)");
    std::filesystem::remove("Forms/colors.txt");
}
