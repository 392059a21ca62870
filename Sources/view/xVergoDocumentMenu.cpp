#include "view/xVergoDocumentMenu.h"

#include "controls/VTextMenu.h"
#include "host/VPackage.h"
#include "spelling/xVergoWordCheck.h"
#include "system/VResourceFile.h"
#include "text/xVergoResources.h"
#include "text/xVergoSpellingMarks.h"

using namespace oldpack;
using M = xVergoMenuCommand;

// The commands for a marked word. Those with the suggestions are there as long as the menu, which may outlive the area.
class SpellingItems {
public:
    SpellingItems(VTextMenu& ioMenu, xVergoPlugIn& inArea) : fArea(inArea.GetRef()) {
        ioMenu.AddLine();
        ioMenu.AddItem(M::kIgnoreWord);
        ioMenu.AddItem(M::kAddWord);
        const std::vector<std::u16string> suggestions = GetSpellingSuggestions(inArea.GetDocument());
        if (!suggestions.empty()) ioMenu.AddLine();
        for (int32_t i = 0; i < int32_t(suggestions.size()) && M::kFirstSuggestion + i <= M::kLast; i++) {
            const int32_t number = M::kFirstSuggestion + i;
            VCommand* command = inArea.GetCommandMgr().CreateCommand(number, VStr<255>(suggestions[size_t(i)]));
            if (command) command->SetState(!inArea.GetCommandStates().HasLock(M::kEditingLock), kNoRedraw);
            ioMenu.AddItem(number);
        }
    }
    SpellingItems(const SpellingItems&) = delete;
    SpellingItems& operator=(const SpellingItems&) = delete;
    ~SpellingItems() {
        auto* area = dynamic_cast<xVergoPlugIn*>(gPackage->FindArea(fArea));
        for (int32_t number = M::kFirstSuggestion; area && number <= M::kLast; number++)
            area->GetCommandMgr().DeleteCommand(number);
    }

private:
    const QoAreaRef fArea;
};

void PopUpDocumentMenu(VFrame& inView, xVergoPlugIn& inArea, const VPoint& inWhere, bool inOnPicture) {
    enum : int16_t { kBodyMenu = 15, kHeaderMenu = 16, kPictureMenu = 17 };
    const xVergoDocument& document = inArea.GetDocument();
    const xVergoEngine& text = document.GetEngine();
    const bool isForPicture =
        inOnPicture && (document.GetPicturesInPage().HasSelection() || text.GetSelectionLength() <= 1);
    const bool isWrongWord = !isForPicture && FindMarkedWord(text);
    if (isWrongWord && GetSpeller().ChecksAsTyped())
        return GetSpeller().CheckRange(inArea.GetRef(), kQoSpellClick, {inWhere.x, inWhere.y});

    const int16_t menuID = isForPicture ? kPictureMenu : document.IsBodyCurrent() ? kBodyMenu : kHeaderMenu;
    VTextMenu menu(inView, *gPlugInResFile, int16_t(GetResourceBase() + menuID));
    std::optional<SpellingItems> spelling;
    if (isWrongWord) spelling.emplace(menu, inArea);
    inArea.UpdateCommands(); // the click may have selected something else
    menu.PopUpSelect(inWhere);
}
