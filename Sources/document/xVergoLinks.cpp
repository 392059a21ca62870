// Following links.
#include "document/xVergoDocumentFiles.h"
#include "document/xVergoEditing.h"
#include "host/VEngine.h"
#include "system/VFile.h"
#include "system/VFolder.h"

#include <algorithm>
#include <filesystem>

using namespace oldpack;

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

// "example.org/prices"
static bool BeginsWithHost(std::string_view inTarget) {
    const std::string_view host = inTarget.substr(0, inTarget.find('/'));
    const auto isPart = [](char c) { return std::isalnum(uint8_t(c)) || c == '-' || c == '.'; };
    // A file name such as "prices.html" passes as well, so OpenURL looks for a file before it
    // believes in a host.
    return host.find('.') != host.npos && !host.starts_with('.') && std::ranges::all_of(host, isPart);
}

// Where relative targets begin.
static platform::FileRef FindBase(const xVergoDocument& inDocument) {
    constexpr int32_t linkFolder = 3;
    const VFile* file = inDocument.GetFiling().GetFile();
    const std::unique_ptr<VFolder> folder = file ? file->GetParentFolder() : gEngine->GetFolderByKind(linkFolder);
    return folder ? folder->GetRef() : platform::FileRef();
}

static void OpenURL(const xVergoDocument& inDocument, const VString& inTarget) {
    const std::string target = inTarget.ToUTF8();
    if (target.find("://") != target.npos || target.starts_with("mailto:"))
        return gEngine->OpenURL(inTarget, !target.starts_with("file://"));

    const std::string base = FindBase(inDocument).Path();
    if (base.empty() && !target.starts_with('/')) return;
    // An absolute target replaces the base here, as the path operator does with a right side that
    // begins at the root.
    std::filesystem::path path = std::filesystem::path(base) / target;
    std::error_code error;
    if (!std::filesystem::exists(path, error)) { // as web pages name files
        if (target.starts_with('#')) return;     // and places in the page itself
        // The target is taken as already escaped, so only the base is escaped: "my%20list.html"
        // then finds the file "my list.html". Escaping the target too would turn its "%" into
        // "%25".
        const std::string url = MakeFileURL(target.starts_with('/') ? "" : base + '/') + target;
        if (const platform::FileRef file = platform::FromFileURL(url); file.Exists()) path = file.Path();
    }
    VText url;
    if (BeginsWithHost(target) && !std::filesystem::exists(path, error)) {
        url.FromUTF8("http://" + target);
        return gEngine->OpenURL(url, true);
    }
    // Whether it exists or not, what is left counts as a path and is escaped from start to end.
    url.FromUTF8(MakeFileURL(platform::FromSystemPath(path).Path()));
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
        // The walk ends with the replacement, so the cursor is not used on data that have changed
        // under it. A link already visited has the value 2 and is passed over.
        return ioText.ReplaceData(cursor.GetPosition(), cursor.GetEnd(), property) == kDone;
    }
    return false;
}

bool FollowHyperlink(xVergoDocument& ioDocument, const xVergoHyperlink& inLink) {
    xVergoEngine& text = ioDocument.GetEngine();
    {
        const xVergoUpdate update(ioDocument);
        // Marking walks the selected data, so it must come before the selection shrinks to its
        // start. The block ends the update before the link is followed, so a host's method or an
        // opened document runs outside it.
        if (inLink.GetFlag()) MarkAsVisited(text);
        text.Select(text.GetSelectionStart(), text.GetSelectionStart());
    }
    switch (inLink.GetKind()) {
    case xVergoHyperlink::kMethod: ioDocument.GetOwner().FollowMethod(inLink); break;
    case xVergoHyperlink::kURL: OpenURL(ioDocument, inLink.GetTarget()); break;
    case xVergoHyperlink::kDocument: {
        const platform::FileRef target =
            platform::FromOutsidePath(inLink.GetTarget().CreateCFString(), FindBase(ioDocument));
        // A missing file is passed over silently; the answer remains the link's flag, whatever
        // came of following it.
        if (auto file = std::make_unique<VFile>(target, inLink.GetFileType()); file->Exists())
            OpenDocumentFile(ioDocument, std::move(file), inLink.GetFileType(), xVergoAsker::kPerson);
        break;
    }
    case xVergoHyperlink::kNone: break;
    }
    return inLink.GetFlag();
}
