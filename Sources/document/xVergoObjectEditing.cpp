// Computed objects and links in the texts of a document.
#include "document/xVergoEditing.h"

#include "document/xVergoDocumentFiles.h"
#include "document/xVergoScopes.h"
#include "document/xVergoSpelling.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFolder.h"
#include "text/xVergoObjects.h"

#include <filesystem>

using namespace oldpack;

// Selects the objects of some kind one after the other.
template <typename Visit>
static void ForEachObject(xVergoEngine& ioText, uint16_t inTag, Visit inVisit) {
    auto where = xVergoEngine::Where::kEverywhere;
    for (int32_t object; (object = ioText.FindObject(inTag, where)) >= 0;
         where = xVergoEngine::Where::kAfterSelection) {
        ioText.Select(object, object + 1);
        inVisit();
    }
}

void FreezeObjects(xVergoDocument& ioDocument) {
    xVergoPicturesInPage& pictures = ioDocument.GetPicturesInPage();
    if (pictures.HasSelection()) return pictures.FreezeExpressions();
    const xVergoUpdate update(ioDocument);

    // Objects that show their references show their values first.
    const auto freeze = [](xVergoEngine& text) {
        const bool references = text.ShowsReferences();
        text.SetShowsReferences(false);
        if (references) ApplyObjectDisplayMode(text, text.GetSelectionDataStart(), text.GetSelectionDataEnd());
        FreezeObjects(text);
        text.SetShowsReferences(references);
        if (references) ApplyObjectDisplayMode(text, text.GetSelectionDataStart(), text.GetSelectionDataEnd());
    };
    if (ioDocument.GetEngine().HasRangeSelected()) return freeze(ioDocument.GetEngine());

    pictures.FreezeExpressions();
    const StUndoGroup group(ioDocument.GetUndo(), kFreezeAllGroup);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        ForEachObject(area.engine, xVergoEngine::kExpressionsAndDates, [&] { freeze(area.engine); });
        area.engine.Select(area.engine.GetSelectionEnd(), area.engine.GetSelectionEnd());
    });
}

void SetObjectDisplayModeAllAreas(xVergoDocument& ioDocument, bool inReferences) {
    const xVergoUpdate update(ioDocument);
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        const StSelection selection(area.engine);
        area.engine.SetShowsReferences(inReferences);
        ApplyObjectDisplayMode(area.engine, 0, area.engine.GetDataSize());
    });
}

void RecomputeExpressions(xVergoDocument& ioDocument) {
    const xVergoUndoPause pause(ioDocument.GetUndo());
    ioDocument.ForEachArea([&](xVergoTextArea& area) {
        constexpr int32_t recomputeEvent = 9;
        if (ioDocument.GetOwner()) ioDocument.GetOwner()->CallEventMethod(recomputeEvent, area.number);
        ioDocument.SetCurrentArea(area.number); // the method may have chosen another

        const xVergoUpdate update(ioDocument);
        const StSelection selection(area.engine);
        area.engine.ClearPictureCache();
        ForEachObject(area.engine, xVergoEngine::kDatesAndExpressions, [&] {
            RecomputeSelectedObject(area.engine);
            CheckParagraphSpelling(ioDocument);
        });
    });
    ioDocument.GetPicturesInPage().RefreshExpressions();
}

// ---- Links ----

// The same characters as in any URL, everything else by its bytes.
static std::string MakeFileURL(const std::string& inPath) {
    std::string url = "file://";
    for (const char c : inPath) {
        constexpr std::string_view plain = "/-._~!$&'()*+,;=:@";
        constexpr std::string_view digits = "0123456789ABCDEF";
        if (std::isalnum(uint8_t(c)) || plain.find(c) != plain.npos)
            url += c;
        else
            url += {'%', digits[uint8_t(c) >> 4], digits[c & 15]};
    }
    return url;
}

static void OpenURL(const xVergoDocument& inDocument, const VString& inTarget) {
    const std::string target = inTarget.ToUTF8();
    if (target.find("://") != target.npos || target.starts_with("mailto:"))
        return gEngine->OpenURL(inTarget, !target.starts_with("file:///"));

    constexpr int32_t linkFolder = 3;
    const VFile* file = inDocument.GetFile();
    const std::unique_ptr<VFolder> folder = file ? file->GetParentFolder() : gEngine->GetFolderByKind(linkFolder);
    if (!folder) return;
    const std::filesystem::path path = std::filesystem::path(folder->GetRef().Path()) / target;
    VText url;
    url.FromUTF8(MakeFileURL(path.lexically_normal()));
    gEngine->OpenURL(url, false);
}

// The first link's look within the selected object becomes that of a visited one.
static bool MarkAsVisited(xVergoEngine& ioText) {
    constexpr int32_t link = 1, visited = 2;
    for (auto cursor =
             ioText.Walk(ioText.GetSelectionDataStart(), ioText.GetSelectionDataEnd(), xVergoTextCursor::kShownText);
         cursor.Next();) {
        if (!cursor.IsProperty() || cursor.GetTag() != PROP_HIGHLIGHT || cursor.GetValue() != link) continue;
        std::u16string property;
        AppendProperty(property, PROP_HIGHLIGHT, visited);
        return ioText.ReplaceData(cursor.GetPosition(), cursor.GetEnd(), property) == kDone;
    }
    return false;
}

bool FollowHyperlink(xVergoDocument& ioDocument, const xVergoHyperlink& inLink) {
    xVergoEngine& text = ioDocument.GetEngine();
    {
        const xVergoUpdate update(ioDocument);
        if (inLink.GetFlag()) MarkAsVisited(text);
        text.Select(text.GetSelectionStart(), text.GetSelectionStart());
    }
    ioDocument.Redraw();
    switch (inLink.GetKind()) {
    case xVergoHyperlink::kMethod:
        if (ioDocument.GetOwner()) ioDocument.GetOwner()->FollowMethod(inLink);
        break;
    case xVergoHyperlink::kURL: OpenURL(ioDocument, inLink.GetTarget()); break;
    case xVergoHyperlink::kDocument:
        if (auto file = std::make_unique<VFile>(inLink.GetTarget(), inLink.GetFileType()); file->Exists())
            OpenDocumentFile(ioDocument, std::move(file), inLink.GetFileType());
        break;
    case xVergoHyperlink::kNone: break;
    }
    return inLink.GetFlag();
}
