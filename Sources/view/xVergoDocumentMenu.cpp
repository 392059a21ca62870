/*
 * Runs one pop-up menu for the place of a click, which decides the menu resource. A marked word
 * either goes to the speller, and no menu opens here, or it adds items of its own. Their commands
 * exist just for this menu: SpellingItems creates them before it opens and deletes them when the
 * function returns.
 */
#include "view/xVergoDocumentMenu.h"

#include "controls/VTextMenu.h"
#include "document/xVergoCommandNumber.h"
#include "host/VPackage.h"
#include "host/VPlugIn.h"
#include "spelling/xVergoWordCheck.h"
#include "system/VResourceFile.h"
#include "text/xVergoResources.h"
#include "text/xVergoSpellingMarks.h"

using namespace oldpack;
using N = xVergoCommandNumber;

static VPlugIn* FindPlugIn(QoAreaRef inArea) { return dynamic_cast<VPlugIn*>(gPackage->FindArea(inArea)); }

// The commands for a marked word. Those with the suggestions are there as long as the menu, which may outlive the area.
class SpellingItems {
public:
    SpellingItems(VTextMenu& ioMenu, VPlugIn& ioArea, xVergoDocument& ioDocument) : fArea(ioArea.GetRef()) {
        ioMenu.AddLine();
        ioMenu.AddItem(N::kIgnoreWord);
        ioMenu.AddItem(N::kAddWord);
        const std::vector<std::u16string> suggestions = GetSpellingSuggestions(ioDocument);
        if (!suggestions.empty()) ioMenu.AddLine();
        // The numbers up to kLast are the limit; suggestions beyond them are left out.
        for (int32_t i = 0; i < int32_t(suggestions.size()) && N::kFirstSuggestion + i <= N::kLast; i++) {
            const int32_t number = N::kFirstSuggestion + i;
            VCommand* command = ioArea.GetCommandMgr().CreateCommand(number, VStr<255>(suggestions[size_t(i)]));
            if (command) command->SetState(ioDocument.IsEditable(), kNoRedraw);
            ioMenu.AddItem(number);
        }
    }
    SpellingItems(const SpellingItems&) = delete;
    SpellingItems& operator=(const SpellingItems&) = delete;
    ~SpellingItems() {
        // Looked up anew by its reference, as a pointer kept from the constructor could dangle by
        // now. Null skips the loop.
        VPlugIn* area = FindPlugIn(fArea);
        for (int32_t number = N::kFirstSuggestion; area && number <= N::kLast; number++)
            area->GetCommandMgr().DeleteCommand(number);
    }

private:
    const QoAreaRef fArea;
};

void PopUpDocumentMenu(VFrame& inView, xVergoDocument& ioDocument, const VPoint& inWhere, bool inOnPicture) {
    enum : int16_t { kBodyMenu = 15, kHeaderMenu = 16, kPictureMenu = 17 };
    VPlugIn* area = FindPlugIn(ioDocument.GetOwner().GetAreaRef());
    if (!area) return;
    const xVergoEngine& text = ioDocument.GetEngine();
    // A picture in the text is a single character there. With a longer selection around it, the
    // click is meant for the text and gets the text's menu.
    const bool isForPicture =
        inOnPicture && (ioDocument.GetPicturesInPage().HasSelection() || text.GetSelectionLength() <= 1);
    const bool isWrongWord = !isForPicture && FindMarkedWord(text);
    if (isWrongWord && GetSpeller().ChecksAsTyped())
        return GetSpeller().CheckRange(area->GetRef(), kQoSpellClick, {inWhere.x, inWhere.y});

    const int16_t menuID = isForPicture ? kPictureMenu : ioDocument.IsBodyCurrent() ? kBodyMenu : kHeaderMenu;
    area->UpdateCommands(); // the click may have selected something else
    VTextMenu menu(inView, *gPlugInResFile, int16_t(GetResourceBase() + menuID));
    // Declared after the menu and so destroyed before it, but not until PopUpSelect has returned.
    std::optional<SpellingItems> spelling;
    if (isWrongWord) spelling.emplace(menu, *area, ioDocument);
    menu.PopUpSelect(inWhere);
}
